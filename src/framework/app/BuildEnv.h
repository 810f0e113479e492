#pragma once
#include "engine/content/JsonTree.h"
#include <string>

namespace Nimbal::Build {
// Values fixed when the app was built
class BuildEnv {
public:
    static BuildEnv& Instance();                           // reads the shipped file once a run; fails if there is none
    static void Refresh();
    static JsonTree ReadAsset();
    bool ContainsPref(std::string_view key) const;
    std::string GetPref(std::string_view key) const;       // "" for a stored null; a missing key fails
    std::string GetFullVersionNumber() const { return GetPref("BUILD_VERSION_AND_NUMBER"); }
    std::string GetBuildVersion() const { return GetPref("BUILD_VERSION"); }
    std::string GetBuildProductId() const { return GetPref("BUILD_PRODUCT_ID"); }
    JsonTree Dict;
};
struct AppInstalledChecker { static bool IsAppInstalled(std::string_view bundleID); };
}
