#pragma once
#include "engine/base/Version.h"
#include "engine/widgets/Widget.h"
#include "framework/app/AppReleaseService.h"
#include "framework/persistence/DataStorage.h"

namespace Veltrix::AccountServices::AppVersion {
// Knows the version that runs and the latest one published
class AppVersionManager : public Shared, public IInitializable, public IDisposable {
public:
    struct State : Record {
        std::string currentVersion, latestVersion;         // as stored
        ::State<Version> CurrentVersion, LatestVersion;
        State();
        State(const std::string& current, const std::string& latest);
        void BeforeWriting();
        void AfterReading();
        bool operator==(const State& o) const { return currentVersion == o.currentVersion && latestVersion == o.latestVersion; }
    };
    static constexpr const char* storageKey = "AppVersion";
    Event<const Version&> onNewRelease;

    AppVersionManager(std::shared_ptr<Nimbal::Persistence::IFullDataStorage> dataStorage, std::shared_ptr<Releases::IAppReleaseService> service) : dataStorage(std::move(dataStorage)), service(std::move(service)) {}
    void Initialize() override;
    void Dispose() override { Save(); }
    ::State<Version>& CurrentVersion() const { return state->CurrentVersion; }
    ::State<Version>& LatestVersion() const { return state->LatestVersion; }
    bool AvailableUpdate() const { return CurrentVersion().Get() < LatestVersion().Get(); }
    const std::shared_ptr<State>& GetState() const { return state; }
    Task<> RefreshAsync();
    void Refresh() { Detach(RefreshAsync()); }
    bool NewVersionStartup = false;                        // the first start of this build after an update
private:
    void Save() { dataStorage->Set(storageKey, state); }
    std::shared_ptr<Nimbal::Persistence::IFullDataStorage> dataStorage;
    std::shared_ptr<Releases::IAppReleaseService> service;
    std::shared_ptr<State> state;
};
struct AppVersionInstaller : IInstaller { void InstallBindings(Container& container) override; };
// For a scene of its own
struct AppVersionMonoInstaller : Component { void Created() override { AppVersionInstaller().InstallBindings(Services()); } };

// Shows the version in a label
class AppVersionDisplayer : public Component {
    DESCRIBED(AppVersionDisplayer)
public:
    enum class Mode { Version, FullVersion };
    Ref<TextWidget> text;
    Mode mode = Mode::FullVersion;
    void Start() override;
};
}
