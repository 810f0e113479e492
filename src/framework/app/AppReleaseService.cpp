#include "framework/app/AppReleaseService.h"
#include "engine/content/JsonTree.h"
#include "framework/app/AppInfoUtility.h"
#include "framework/app/BuildEnv.h"

namespace Veltrix::AccountServices::AppVersion::Releases {
using Analytics::AppInfoUtility;

void AppReleaseInfo::AfterReading()
{
    auto date = DateTime::Parse(released_at);
    if (!date) throw JsonError("released_at is no date");
    released_at_datetime = *date;
}
std::string AppReleaseInfo::ToString() const { return bundle_id + ": release " + version + " for " + operating_system + " (" + released_at_datetime.DateText() + ")"; }
std::vector<std::string> JsonArrayUtility::JsonForElements(const std::string& json)
{
    auto tree = JsonTree::Parse(json);
    if (tree.Is() != JsonTree::Sort::List) throw JsonError("the whole: a list was expected");
    std::vector<std::string> all;
    for (auto& element : tree.Elements()) all.push_back(element.Write());
    return all;
}

// ---- the server ----------------------------------------------------------------------------------------
Task<std::string> AppReleaseService::Send(std::string bundleId, std::string platform, std::string route)
{
    try {
        auto request = WebRequest::Get(EndPoint + "/" + route + ".json");
        request.timeout = 10;                              // on a line that has died it would never end
        auto reply = co_await Web::Send(request);
        co_return reply.Text();
    } catch (const NoAnswer&) { throw; }
    catch (const WebError& e) {
        if (e.reply.status == 404) throw NoReleaseException(std::string("No release found: ") + e.what(), bundleId, platform, std::current_exception());
        throw;
    }
}
Task<IAppReleaseService::Releases> AppReleaseService::GetReleases(std::string bundleId, std::string platform)
{
    auto text = co_await Send(bundleId, platform, bundleId);
    co_return JsonArrayUtility::FromJsonArray<AppReleaseInfo>(text);
}
Task<AppReleaseInfo> AppReleaseService::GetRelease(std::string bundleId, std::string platform, std::string version)
{
    auto route = bundleId + "/" + platform + "/" + version;
    auto text = co_await Send(bundleId, platform, route);
    co_return FromJson<AppReleaseInfo>(text, JsonForm::Save);
}
namespace AppReleaseServiceExtensions {
Task<IAppReleaseService::Releases> GetReleases(Service service, std::string bundleId, Platform platform) { return service->GetReleases(std::move(bundleId), AppInfoUtility::GetPlatformName(platform)); }
Task<AppReleaseInfo> GetRelease(Service service, std::string bundleId, Platform platform, std::string version) { return service->GetRelease(std::move(bundleId), AppInfoUtility::GetPlatformName(platform), std::move(version)); }
Task<AppReleaseInfo> GetLatestRelease(Service service, std::string bundleId, std::string platform) { return service->GetRelease(std::move(bundleId), std::move(platform), "latest"); }
Task<AppReleaseInfo> GetLatestRelease(Service service) { return GetRelease(std::move(service), AppInfoUtility::GetBundleId(), Device::Kind(), "latest"); }
}

// ---- without one -------------------------------------------------------------------------------------------
Task<IAppReleaseService::Releases> AppReleaseServiceStub::GetReleases(std::string bundleId, std::string)
{
    Releases all;
    for (auto& version : settings.stubVersions) all.emplace_back(bundleId, version, DateTime::Now(), AppInfoUtility::GetPlatformName());
    co_return all;
}
Task<AppReleaseInfo> AppReleaseServiceStub::GetRelease(std::string bundleId, std::string platform, std::string)
{
    if (settings.stubVersions.empty()) throw Failure("there is no stub version");
    co_return AppReleaseInfo(bundleId, settings.stubVersions.back(), DateTime::Now(), platform);
}
void AppReleaseServiceInstaller::InstallBindings(Container& container)
{
    container.BindIfNone<AppReleaseServiceSettings>(std::make_shared<AppReleaseServiceSettings>(settings));
    if (settings.stub && settings.stubVersions.empty()) settings.stubVersions = {Nimbal::Build::BuildEnv::Instance().GetBuildVersion()};
    if (settings.stub) container.Bind<IAppReleaseService>(std::make_shared<AppReleaseServiceStub>(settings));
    else container.Bind<IAppReleaseService>(std::make_shared<AppReleaseService>(settings.endPoint));
}
DESCRIBE(AppReleaseInfo, Record) { FIELDS(bundle_id, version, released_at, operating_system) BEFORE_WRITING(BeforeWriting) AFTER_READING(AfterReading) }
DESCRIBE(AppReleaseServiceSettings, Record) { FIELDS(stub, stubVersions, endPoint) }
DESCRIBE(AppReleaseServiceMonoInstaller, Component) { FIELDS(settings) }
}
