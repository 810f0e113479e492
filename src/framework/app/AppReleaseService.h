#pragma once
#include "engine/base/Container.h"
#include "engine/content/Content.h"
#include "engine/base/DateTime.h"
#include "engine/content/Json.h"
#include "engine/device/Device.h"
#include "engine/web/Web.h"

// Which versions of the app have been published
namespace Veltrix::AccountServices::AppVersion::Releases {
struct AppReleaseInfo : Record {
    std::string bundle_id, version, released_at, operating_system;
    DateTime released_at_datetime;
    AppReleaseInfo() = default;
    AppReleaseInfo(std::string bundleId, std::string version, DateTime releasedAt, std::string operatingSystem)
        : bundle_id(std::move(bundleId)), version(std::move(version)), operating_system(std::move(operatingSystem)), released_at_datetime(releasedAt) {}
    const std::string& BundleId() const { return bundle_id; }
    const std::string& Version() const { return version; }
    DateTime ReleasedAt() const { return released_at_datetime; }
    const std::string& OperatingSystem() const { return operating_system; }
    void BeforeWriting() { released_at = released_at_datetime.FullIsoText(); }
    void AfterReading();
    std::string ToString() const;
};
struct NoReleaseException : Failure {
    NoReleaseException(const std::string& message, std::string bundleId = "", std::string platform = "", std::exception_ptr inner = nullptr)
        : Failure(message, inner), bundleId(std::move(bundleId)), platform(std::move(platform)) {}
    std::string bundleId, platform;
};
struct AppReleaseServiceSettings : Record {
    bool stub = false;
    std::vector<std::string> stubVersions;
    std::string endPoint;                                  // of the releases server, with "/releases"
};

struct IAppReleaseService {
    using Releases = std::vector<AppReleaseInfo>;
    virtual ~IAppReleaseService() = default;
    virtual Task<Releases> GetReleases(std::string bundleId, std::string platform = "") = 0;
    virtual Task<AppReleaseInfo> GetRelease(std::string bundleId, std::string platform, std::string version) = 0;     // "latest": the newest
};
namespace AppReleaseServiceExtensions {
    using Service = std::shared_ptr<IAppReleaseService>;
    Task<IAppReleaseService::Releases> GetReleases(Service service, std::string bundleId, Platform platform);
    Task<AppReleaseInfo> GetRelease(Service service, std::string bundleId, Platform platform, std::string version);
    Task<AppReleaseInfo> GetLatestRelease(Service service, std::string bundleId, std::string platform);
    Task<AppReleaseInfo> GetLatestRelease(Service service);            // of this app on this platform
}

class AppReleaseService : public Shared, public IAppReleaseService {
public:
    explicit AppReleaseService(std::string endPoint) : EndPoint(std::move(endPoint)) {}
    Task<Releases> GetReleases(std::string bundleId, std::string platform) override;
    Task<AppReleaseInfo> GetRelease(std::string bundleId, std::string platform, std::string version) override;
private:
    Task<std::string> Send(std::string bundleId, std::string platform, std::string route);
    std::string EndPoint;
};
// Answers from its settings
class AppReleaseServiceStub : public Shared, public IAppReleaseService {
public:
    explicit AppReleaseServiceStub(AppReleaseServiceSettings settings) : settings(std::move(settings)) {}
    Task<Releases> GetReleases(std::string bundleId, std::string platform) override;
    Task<AppReleaseInfo> GetRelease(std::string bundleId, std::string platform, std::string version) override;
private:
    AppReleaseServiceSettings settings;
};
struct AppReleaseServiceInstaller : IInstaller {
    AppReleaseServiceSettings settings;
    explicit AppReleaseServiceInstaller(AppReleaseServiceSettings settings = {}) : settings(std::move(settings)) {}
    void InstallBindings(Container& container) override;
};
struct AppReleaseServiceMonoInstaller : Component {
    AppReleaseServiceSettings settings;
    void Created() override { AppReleaseServiceInstaller(settings).InstallBindings(Services()); }
};

// The save form knows objects only: a list is wrapped on its way
struct JsonArrayUtility {
    template<class T> static std::vector<T> FromJsonArray(const std::string& json)
    {
        std::vector<T> all;
        auto list = JsonForElements(json);
        for (auto& element : list) all.push_back(FromJson<T>(element, JsonForm::Save));
        return all;
    }
    template<class T> static std::string ToJsonArray(const std::vector<T>& array, bool prettyPrint = false)
    {
        std::string text = "[";
        for (auto& element : array) text += (text.size() > 1 ? "," : "") + ToJson(element, JsonForm::Save, prettyPrint);
        return text + "]";
    }
private:
    static std::vector<std::string> JsonForElements(const std::string& json);      // fails for anything but a list
};
}
