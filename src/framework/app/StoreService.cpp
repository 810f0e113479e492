#include "framework/app/StoreService.h"
#include "engine/Engine.h"
#include "engine/base/Version.h"
#include "framework/app/BuildEnv.h"

namespace Nimbal::Store {
RESETS(ResourceBasedAndroidStoreService::m_AndroidStore)

AppConfigService::AppConfigService() : m_AppConfig(Content::Load<AppConfig>(RESOURCE_PATH))
{
    if (!m_AppConfig) throw Failure("Resources/" + std::string(RESOURCE_PATH) + ".asset missing");
}

// ---- which Android store ---------------------------------------------------------------------------------
AndroidStore ResourceBasedAndroidStoreService::ToAndroidStore(const std::string& text)
{
    if (auto value = EnumValue(KindOf<AndroidStore>(), text)) return AndroidStore(*value);
    throw Failure(text + " not a known AndroidStore");
}
AndroidStore ResourceBasedAndroidStoreService::GetAndroidStore()
{
    if (!m_AndroidStore) return IdentifyAndroidStore();
    Log::Info("Returning overriden value: " + *m_AndroidStore);
    return ToAndroidStore(*m_AndroidStore);
}
AndroidStore ResourceBasedAndroidStoreService::IdentifyAndroidStore()
{
    auto result = AndroidStore::GooglePlay;
    std::string read;
    try {
        auto& build = Build::BuildEnv::Instance();
        if (build.ContainsPref("ANDROID_STORE")) result = ToAndroidStore(read = build.GetPref("ANDROID_STORE"));
        else Log::Info("No AndroidStore found. Assuming GooglePlay");
    } catch (const std::exception& e) { Log::Error("Couldn't read or convert storepref '" + read + "' to AndroidStore enum: " + e.what()); }
    if (ReadResource("Nimbal_Store/AndroidStore")) Log::Error("We haven't migrated the Nimbal_Store/AndroidStore generation. Clean up");
    if (ReadResource("AndroidStore")) Log::Error("We haven't migrated the AndroidStore generation. Clean up");
    return result;
}
std::optional<std::string> ResourceBasedAndroidStoreService::ReadResource(const std::string& path)
{
    auto asset = Content::Load<TextAsset>(path);
    if (!asset) return {};
    Log::Info("Found resource under " + path);
    auto from = asset->text.find_first_not_of(" \t\r\n"), to = asset->text.find_last_not_of(" \t\r\n");
    return from == std::string::npos ? "" : asset->text.substr(from, to - from + 1);
}

std::string OSes::GetOperatingSystemVersion() { return Device::SystemName(); }
std::string OSes::GetIOSVersionAsString()
{
    auto system = GetOperatingSystemVersion();
    if (Device::Kind() != Platform::Ios) throw Failure("Operation not meaningful on " + system);
    return system.substr(system.rfind(' ') + 1);
}
int OSes::CompareIOSVersionTo(const std::string& version)
{
    auto running = Version::Parse(GetIOSVersionAsString()), other = Version::Parse(version);
    return running < other ? -1 : other < running;
}

// ---- pages ---------------------------------------------------------------------------------------------------
static std::shared_ptr<AppConfig> Hosts() { return AppConfigService().GetAppConfig(); }
bool StoreService::IsOnStore(const IApp& app)
{
    if (Device::IsEditor()) return true;
    switch (Device::Kind()) {
    case Platform::Ios: return !app.GetAppIdIOS().empty();
    case Platform::Android: return !app.GetAppIdAndroid().empty();
    case Platform::Mac: return !app.GetAppIdOSX().empty();
    default: return false;
    }
}
void StoreService::OpenRateDialog(const IApp& app) { if (Device::Kind() == Platform::Ios) OpenRateDialogIOS(app.GetAppIdIOS()); else OpenBuyAppDialog(app); }
void StoreService::OpenBuyAppDialog(const IApp& app)
{
    if (Device::Kind() == Platform::Android) OpenRateDialogAndroid(app.GetAppIdAndroid());
    if (Device::Kind() == Platform::Mac) OpenRateDialogOSX(app.GetAppIdOSX());
}
void StoreService::OpenURL(const std::string& url)
{
    Log::Info("opening " + url);
    Device::OpenAddress(url);
}
void StoreService::OpenRateDialogIOS(const std::string& appId) { auto hosts = Hosts(); OpenURL("itms-apps://" + hosts->appleHost + "/app/id" + appId + "?at=" + hosts->affiliateToken); }
void StoreService::OpenRateDialogOSX(const std::string& appId) { OpenURL("macappstore://" + Hosts()->appleHost + "/app/id" + appId); }
void StoreService::OpenAppstoreSiteIOS(const std::string& appId)
{
    Log::Warning(Device::SystemName());
    OpenRateDialogIOS(appId);
}
void StoreService::OpenRateDialogMetro(const std::string& family) { OpenURL("ms-windows-store:REVIEW?PFN=" + family); }
void StoreService::OpenRateDialogAndroid(const std::string& appName)
{
    if (Device::Kind() != Platform::Android) return;
    switch (ResourceBasedAndroidStoreService::GetAndroidStore()) {
    case AndroidStore::GooglePlay: return OpenRateDialogAndroidGooglePlay(appName);
    case AndroidStore::Amazon: return OpenRateDialogAndroidAmazon(appName);
    case AndroidStore::AndroidPit: return OpenRateDialogAndroidAndroidPit(appName);
    }
}
void StoreService::OpenRateDialogAndroidGooglePlay(const std::string& appName) { AndroidStartActionViewActivity("market://details?id=" + appName); }
void StoreService::OpenRateDialogAndroidAmazon(const std::string& appName) { AndroidStartActionViewActivity("http://" + Hosts()->amazonHost + "/gp/mas/dl/android?p=" + appName); }
void StoreService::OpenRateDialogAndroidAndroidPit(const std::string& appName) { AndroidStartActionViewActivity("appcenter://package/" + appName); }
void StoreService::AndroidStartActionViewActivity(const std::string& uri) { if (!Device::OpenAddress(uri)) Log::Error("Exception occurred while attempting to start the activity"); }
DESCRIBE(AppConfig, Settings) { FIELDS(m_AppName, m_ProductFullName, m_StandardProductFullName, m_AppIdIOS, m_AppIdAndroid, m_AppIdOSX, m_AppIdMetro, appleHost, amazonHost, affiliateToken) }
}
