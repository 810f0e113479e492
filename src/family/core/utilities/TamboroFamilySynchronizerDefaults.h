#pragma once
#include <string>
#include <vector>

namespace Tamboro::Family::Synchronization {
// For products that want them: what to say when the cloud can't be used, and where not to look into it
struct TamboroFamilySynchronizerDefaults {
    static const std::vector<std::string> OnApplicationResumedBlacklist;           // scenes
    static void DisplayOutdatedClientDialog();             // the app ends after either
    static void DisplayMandatorySynchronizationFailedPopup();
};
}
