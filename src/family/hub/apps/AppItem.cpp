/*
 * Decides what happens when an app in the hub is chosen. An item is known by its platform id,
 * which also yields a deep link where none is set. OpenApp tries the cases in order: this app
 * calls back, an installed one is opened by its link, and another leads to its store page, behind
 * the parent gate if asked. Switching apps adds the referrer and further parameters to the link.
 */
#include "family/hub/apps/AppItem.h"
#include "engine/web/Url.h"
#include "family/core/TamboroFamilyManager.h"
#include "framework/app/AppInfoUtility.h"
#include "framework/app/BuildEnv.h"

namespace Tamboro::Family {
using Veltrix::Analytics::AppInfoUtility, Veltrix::Analytics::Properties;

std::string AppItem::CurrentPlatformUri() const
{
    // With both ids empty the item stands for the running app, so IsThisApp is true for it.
    if (androidPackageName.empty() && iOSBundleId.empty()) return AppInfoUtility::GetBundleId();
    return Device::Kind() == Platform::Android ? androidPackageName : iOSBundleId;
}
std::string AppItem::DeepLink() const { return deepLink.empty() ? CurrentPlatformUri() + "://" : deepLink; }
std::string AppItem::AppInstalledComparisonString() const
{
    auto link = DeepLink();
    return Device::Kind() == Platform::Android ? androidPackageName : link.substr(0, link.find("://"));
}
// A prefix is enough: while "com.a.game" runs, an item with the id "com.a.game.lite" counts as
// this app too.
bool AppItem::IsThisApp() const { return CurrentPlatformUri().starts_with(AppInfoUtility::GetBundleId()); }
bool AppItem::IsInstalled() const { return Nimbal::Build::AppInstalledChecker::IsAppInstalled(AppInstalledComparisonString()); }
DESCRIBE(AppItem) { FIELDS(iOSBundleId, androidPackageName, iOSAppId, path, deepLink) }

namespace TamboroFamilyManagerAppSwitchExtension {
static void Note(const TamboroFamilyManager& manager, const char* event, const AppItem& item)
{
    if (!manager.Analytics) return;
    Properties p;
    p["app"] = item.DeepLink();
    manager.Analytics->LogEvent(event, p);
}
void OpenApp(const Ref<TamboroFamilyManager>& manager, const AppItem& item, const std::function<void()>& onCurrentApp, bool useParentGate, const Parameters& more)
{
    if (item.IsThisApp()) return onCurrentApp();
    if (item.IsInstalled()) {
        Note(*manager, "AppsHub Open Installed App", item);
        return TaskSwitchToApp(*manager, item.DeepLink(), item.path, more);
    }
    if (!useParentGate) return OnParentGateVerified(*manager, item);
    // The gate may answer later, so the callback holds its own copy of the item and checks that
    // the manager still exists.
    manager->GoTroughParentGate([manager, item] { if (manager) OnParentGateVerified(*manager, item); }, nullptr, true);
}
void OnParentGateVerified(const TamboroFamilyManager& manager, const AppItem& item)
{
    Note(manager, "AppsHub See Uninstalled App", item);
    OpenStorePage(item);
}
void OpenStorePage(const AppItem& item)
{
    if (Device::Kind() == Platform::Ios) Device::OpenAddress("itms-apps://apps.apple.com/app/id" + item.iOSAppId);
    else Device::OpenAddress("https://play.google.com/store/apps/details?id=" + Url::Encode(item.CurrentPlatformUri()));
}
void TaskSwitchToApp(const TamboroFamilyManager& manager, std::string url, const std::string& path, const Parameters& more)
{
    namespace Links = DeepLink::DeepLinkParameters;
    std::string query;
    auto add = [&](std::string_view name, std::string_view value) { query += (query.empty() ? "?" : "&") + std::string(name) + "=" + Url::Encode(value); };
    add(Links::ReferrerApp, AppInfoUtility::GetBundleId());
    if (auto child = manager.ProfileManager->Current()) add(Links::ReferrerProfile, child->Id());
    if (manager.isTestersOverlayShown) add(Links::EnableQAGUI, "true");
    for (auto& [name, value] : more) add(name, value);
    bool hasPath = path.find_first_not_of(" \t\r\n") != std::string::npos;
    if (hasPath && url.ends_with("://")) url += path + (path.ends_with("/") ? "" : "/");
    if (Device::Kind() == Platform::Ios || Device::Kind() == Platform::Android) Device::OpenAddress(url + query);
    else Log::Warning(Format("Not available on this platform {0}", EnumName(KindOf<Platform>(), int(Device::Kind()))));
}
}
}
