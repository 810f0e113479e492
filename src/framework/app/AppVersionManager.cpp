#include "framework/app/AppVersionManager.h"
#include "framework/app/BuildEnv.h"
#include "framework/persistence/RecoveryReads.h"

namespace Veltrix::AccountServices::AppVersion {
using Nimbal::Build::BuildEnv;
static Version Read(const std::string& text)
{
    if (auto version = Version::Parse(text)) return *version;
    throw Failure("\"" + text + "\" is no version");
}

AppVersionManager::State::State() : State(BuildEnv::Instance().GetBuildVersion(), BuildEnv::Instance().GetBuildVersion()) {}
AppVersionManager::State::State(const std::string& current, const std::string& latest) : currentVersion(current), latestVersion(latest) { AfterReading(); }
void AppVersionManager::State::BeforeWriting()
{
    currentVersion = CurrentVersion.Get().ToText();
    latestVersion = LatestVersion.Get().ToText();
}
void AppVersionManager::State::AfterReading()
{
    CurrentVersion = Read(currentVersion);
    LatestVersion = Read(latestVersion);
}

void AppVersionManager::Initialize()
{
    if (!dataStorage) throw Nimbal::Persistence::InvalidOperation("dataStorage not initialized");
    state = Utilities::DataStorageRecoveryExtensions::GetOrCreateSafe<State>(*dataStorage, storageKey);
    auto running = Read(BuildEnv::Instance().GetBuildVersion());
    if (state->CurrentVersion.Get() < running) {
        state->CurrentVersion = running;
        NewVersionStartup = true;
    }
    Save();
}
Task<> AppVersionManager::RefreshAsync()
{
    std::optional<Releases::AppReleaseInfo> release;
    try { release = co_await Releases::AppReleaseServiceExtensions::GetLatestRelease(service); }
    catch (const Releases::NoReleaseException&) {}
    catch (const NoAnswer&) { Log::Info("AppVersionManager exception: no internet connection"); }
    catch (const WebError& e) { Log::Error("AppVersionManager exception. " + ShortNameOf(e) + ": " + e.what()); }
    if (!release) co_return;
    auto version = Read(release->version);
    if (version <= state->LatestVersion.Get()) co_return;
    state->LatestVersion = version;
    onNewRelease(version);
}
// The accounts' storage, where there is one: the first of all is the game's
static std::shared_ptr<Nimbal::Persistence::IFullDataStorage> StorageOf(Container& c)
{
    if (auto accounts = c.TryGet<Nimbal::Persistence::FileBaseDataStorage>()) return accounts;
    return c.Get<Nimbal::Persistence::IFullDataStorage>();
}
void AppVersionInstaller::InstallBindings(Container& container)
{
    container.Make<AppVersionManager>([](Container& c) { return std::make_shared<AppVersionManager>(StorageOf(c), c.Get<Releases::IAppReleaseService>()); }, Made::AtOnce);
    container.Bind(std::make_shared<Version>(Read(BuildEnv::Instance().GetBuildVersion())));
}
void AppVersionDisplayer::Start()
{
    auto& build = BuildEnv::Instance();
    if (text) text->text = mode == Mode::FullVersion ? build.GetFullVersionNumber() : build.GetBuildVersion();
}
DESCRIBE(AppVersionManager::State, Record) { FIELDS(currentVersion, latestVersion) BEFORE_WRITING(BeforeWriting) AFTER_READING(AfterReading) }
DESCRIBE(AppVersionMonoInstaller, Component) {}
DESCRIBE(AppVersionDisplayer, Component) { FIELDS(text, mode) }
}
