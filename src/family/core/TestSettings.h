#pragma once
#include "family/core/BackendSettings.h"
#include "family/profiles/ProfileSystemInstaller.h"

namespace Tamboro::Family::Testing {
enum class IOSBrowserTestSettings { Default = -1, VisibleStatusBars, Fullscreen };
enum class AndroidBrowserTestSettings { Default = -1, ExternalBrowserApp, Fullscreen };

// What testers choose before the family layer begins. Players' builds have no such file.
struct TestSettings : ::Settings {
    static constexpr const char* ResourcePath = "Family/TestSettings";
    bool TestEnvironment = false;                          // started from the testers' screen: the others count
    bool freshStart = false;
    bool useTestAnalytics = false;                         // counts always
    std::string amplitudeTestAPIKey;
    Family::BackendEnvironment backendEnvironment = Family::BackendEnvironment::production;
    TamboroFamily::Profiles::SyncMode profileSystemInstallationSyncMode = TamboroFamily::Profiles::SyncMode::Synchronized;
    std::shared_ptr<TextAsset> sharedLoginJsonUsersList;
    std::shared_ptr<Template> tools;                       // hang on the family layer's root
    IOSBrowserTestSettings iosBrowserSettings = IOSBrowserTestSettings::Default;
    AndroidBrowserTestSettings androidBrowserSettings = AndroidBrowserTestSettings::Default;
    void Reset();                                          // all but key, list and tools
};
}
