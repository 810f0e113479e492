#pragma once
#include "engine/base/Files.h"

namespace Veltrix::Duvorov::Storage {
// Where the game's save files lie
struct StorageUtility {
    static Files::Path GetAppSavePath() { return Files::DataFolder() / "data" / "app.json"; }
    static Files::Path GetProfileSavePath(std::string profileId)
    {
        for (auto& c : profileId) if (c == '/' || c == '\\') c = '_';  // it never leaves its folder
        return Files::DataFolder() / "data" / ("profile_" + profileId + ".json");
    }
};
}
