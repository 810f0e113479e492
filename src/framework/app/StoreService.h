#pragma once
#include "engine/content/Content.h"
#include "engine/device/Device.h"
#include <optional>

namespace Nimbal::Store {
struct IApp {
    virtual ~IApp() = default;
    virtual std::string GetAppName() const = 0;
    virtual std::string GetAppIdIOS() const = 0;           // empty where the app is not on that store
    virtual std::string GetAppIdAndroid() const = 0;
    virtual std::string GetAppIdOSX() const = 0;
    virtual std::string GetAppIdWinRT() const = 0;
};
struct AppConfig : Settings, IApp {
    std::string m_AppName, m_ProductFullName, m_StandardProductFullName, m_AppIdIOS, m_AppIdAndroid, m_AppIdOSX, m_AppIdMetro;
    // Of the stores' web pages
    std::string appleHost, amazonHost, affiliateToken;
    std::string GetAppName() const override { return m_AppName; }
    std::string GetAppIdIOS() const override { return m_AppIdIOS; }
    std::string GetAppIdAndroid() const override { return m_AppIdAndroid; }
    std::string GetAppIdOSX() const override { return m_AppIdOSX; }
    std::string GetAppIdWinRT() const override { return m_AppIdMetro; }
    std::string GetProductFullName() const { return m_ProductFullName; }
    std::string GetStandardProductFullName() const { return m_StandardProductFullName; }
    std::shared_ptr<AppConfig> Clone() const { return std::make_shared<AppConfig>(*this); }
};
struct IAppConfigService { virtual ~IAppConfigService() = default; virtual std::shared_ptr<AppConfig> GetAppConfig() = 0; };
class AppConfigService : public IAppConfigService {
public:
    static constexpr const char* RESOURCE_PATH = "Nimbal_Store/AppConfig";
    AppConfigService();
    std::shared_ptr<AppConfig> GetAppConfig() override { return m_AppConfig->Clone(); }        // a copy each time
private:
    std::shared_ptr<AppConfig> m_AppConfig;
};

enum class AndroidStore { GooglePlay, Amazon, AndroidPit };
struct ResourceBasedAndroidStoreService {
    static inline std::optional<std::string> m_AndroidStore;           // instead of the build's
    static AndroidStore GetAndroidStore();
    static AndroidStore ToAndroidStore(const std::string& text);
    static AndroidStore IdentifyAndroidStore();
    static std::optional<std::string> ReadResource(const std::string& path);
    static void OverrideAndroidStore(std::string text) { m_AndroidStore = std::move(text); }
};

struct OSes {
    static std::string GetOperatingSystemVersion();
    static std::string GetIOSVersionAsString();            // fails elsewhere, as the next does
    static int CompareIOSVersionTo(const std::string& version);        // below 0: the device's is older
};
struct IStoreService {
    virtual ~IStoreService() = default;
    virtual bool IsOnStore(const IApp& app) = 0;
    virtual void OpenRateDialog(const IApp& app) = 0;
    virtual void OpenBuyAppDialog(const IApp& app) = 0;
};
// Opens pages of the app stores
class StoreService : public IStoreService {
public:
    bool IsOnStore(const IApp& app) override;
    void OpenRateDialog(const IApp& app) override;
    void OpenBuyAppDialog(const IApp& app) override;
    static void OpenURL(const std::string& url);
    static void OpenRateDialogIOS(const std::string& appId);
    static void OpenRateDialogOSX(const std::string& appId);
    static void OpenAppstoreSiteIOS(const std::string& appId);
    static void OpenRateDialogMetro(const std::string& packageFamilyName);
    void OpenRateDialogAndroid(const std::string& appName);            // in the store of this build
    static void OpenRateDialogAndroidGooglePlay(const std::string& appName);
    static void OpenRateDialogAndroidAmazon(const std::string& appName);
    static void OpenRateDialogAndroidAndroidPit(const std::string& appName);
    static void AndroidStartActionViewActivity(const std::string& uri);
};
}
