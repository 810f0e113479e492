#pragma once
#include "engine/base/TextMap.h"
#include "engine/content/Types.h"
#include <functional>

namespace Tamboro::Family {
class TamboroFamilyManager;

// An app of the family's platform. One without ids is this game, whatever its build calls it.
struct AppItem {
    std::string iOSBundleId, androidPackageName, iOSAppId;
    std::string path;                                      // what to open inside the app, or nothing
    std::string deepLink;                                  // or nothing: it has the app's own name

    std::string CurrentPlatformUri() const;
    std::string DeepLink() const;
    std::string AppInstalledComparisonString() const;      // what the system knows it by
    bool IsThisApp() const;
    bool IsInstalled() const;
};
namespace TamboroFamilyManagerAppSwitchExtension {
    using Parameters = TextMap<std::string>;
    // Leads to the app, or to its page in the store, which a parent has to allow. For this app itself only the callback is called.
    void OpenApp(const Ref<TamboroFamilyManager>& manager, const AppItem& item, const std::function<void()>& onCurrentApp, bool useParentGate, const Parameters& more = {});
    void OnParentGateVerified(const TamboroFamilyManager& manager, const AppItem& item);
    void OpenStorePage(const AppItem& item);
    // The other app is told which app and which child come to it
    void TaskSwitchToApp(const TamboroFamilyManager& manager, std::string url, const std::string& path, const Parameters& more = {});
}
}
