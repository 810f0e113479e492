/*
 * Fills the container with the app's services in two installers. The first binds the device's
 * storage, the manager of storages and the service layer that fits the active scene; the second
 * binds the game's own services. Bind hands over a finished object, while Make hands over a
 * function that builds one from the container, so a service may be described before those it
 * needs. The default service layer relies on this: it needs the preferences and the speech player,
 * which the second installer provides.
 */
#include "shell/layers/AppInstallers.h"
#include "engine/base/Unicode.h"
#include "engine/objects/Scenes.h"
#include "foundation/touch/TouchManager.h"
#include "framework/app/BuildEnv.h"
#include "framework/app/StoreService.h"
#include "shell/AnalyticsManager.h"
#include "shell/AppPrefManager.h"
#include "shell/AppRateManager.h"
#include "shell/layers/AccountContracts.h"
#include "shell/progress/StorageUtility.h"
#include "speech/SpeechPlayer.h"

namespace Veltrix::Duvorov {
using namespace Nimbal::DorazoZentenceToSpeech;
using namespace Nimbal::Persistence;
using AccountServices::Storage::FileBaseStorageWithId;
using AccountServices::Storage::IDataStorageManager;

static void BindDevelopersBackend(Container& c)
{
    // Looks for "dev" anywhere in the lowered product id, so "GameDEV" counts as well. Without it
    // no settings are bound here, and the choice is left to others.
    if (Unicode::Lower(Nimbal::Build::BuildEnv::Instance().GetBuildProductId()).find("dev") == std::string::npos) return;
    auto settings = std::make_shared<AccountServices::Installers::BackendScriptableInstallerSettings>();
    settings->isDev = true;
    c.Bind(settings);
}
static void BindStorage(Container& c)
{
    auto serializer = std::make_shared<JsonUtilitySerializor>();
    // The storage made from this gets the id "app", the one by which ProfileContextManager asks
    // the storage manager for it.
    auto storer = std::make_shared<ObjectFileStorer>(serializer, Storage::StorageUtility::GetAppSavePath());
    // Under its own class too: another room binds a second storage
    c.Bind<FileBaseStorageWithId, IFullDataStorage, IDataStorage>(std::make_shared<FileBaseStorageWithId>(storer, "app"));
    // The storer and the container share this serializer; ProfileContextManager takes it from the
    // container to write the child's file.
    c.Bind<ITextSerializor>(serializer);
}
void AppContextScriptableInstaller::InstallBindings(Container& c)
{
    // Comes first because backend settings that are already bound speak for the whole app.
    BindDevelopersBackend(c);
    BindStorage(c);
    // The storages are gathered when this function runs, not now, so those bound later by other
    // installers can be among them. The settings are copied into the function, which therefore
    // does not depend on this installer.
    c.Make<DataStorageManager, IDataStorageManager>([settings = settings](Container& c) { return std::make_shared<DataStorageManager>(settings, c.All<IFullDataStorage>()); }, Made::AtOnce);
    // The first selection that lists the active scene wins, so their order matters when a scene
    // stands in two of them. If none lists it, the installer's own serviceLayer is used.
    auto chosen = std::ranges::find_if(serviceLayerSelections, [](auto& s) { return s.IsSelected(Scenes::Active()->name); });
    ServiceLayers::Bind(chosen == serviceLayerSelections.end() ? serviceLayer : chosen->serviceLayer, c);
    c.Make([](Container& c) { return std::make_shared<AppContextServiceLayerLifecycle>(c.Get<IAppContextServiceLayer>()); }, Made::AtOnce);
    // The proxy is optional, and nothing after this line may be needed by an app without one.
    if (!dataStorageManagerScriptableProxy) return;
    c.Make([proxy = dataStorageManagerScriptableProxy](Container& c) {
        // The proxy receives the real manager before it is handed out by the container.
        proxy->SetImplementation(c.Get<IDataStorageManager>());
        return proxy;
    }, Made::AtOnce);
}
void AppDorazozSpecificInstaller::InstallBindings(Container& c)
{
    // Bound under its class and its interface, so both names lead to the same player.
    c.Bind<DorazoZentenceToSpeechPlayer, IDorazoZentenceToSpeechPlayer>(std::make_shared<DorazoZentenceToSpeechPlayer>(std::make_shared<DorazoZenteceToSpeechSoundMgrBridge>()));
    c.Make<Nimbal::Store::IAppConfigService>([](Container&) { return std::make_shared<Nimbal::Store::AppConfigService>(); });
    c.Make<Nimbal::Store::IStoreService>([](Container&) { return std::make_shared<Nimbal::Store::StoreService>(); });
    c.Make([](Container&) { return std::make_shared<Localization::TextManager>(); });
    // Asks for the storage by its class, which leads to the app's file even where another
    // IFullDataStorage is bound.
    c.Make([](Container& c) { return std::make_shared<App::AppPrefManager>(c.Get<FileBaseStorageWithId>(), c.Get<Localization::TextManager>()); }, Made::AtOnce);
    c.Make([](Container& c) { return std::make_shared<App::AppInfoManager>(c.Get<FileBaseStorageWithId>()); }, Made::AtOnce);
    c.Make([](Container& c) { return std::make_shared<App::AppRateManager>(c.Get<Nimbal::Store::IStoreService>(), c.Get<Nimbal::Store::IAppConfigService>()); });
    c.Make([](Container& c) { return std::make_shared<Analytics::AnalyticsManager>(c.Get<App::AppInfoManager>()); });
    c.Bind(std::make_shared<TouchManager>());
    // An analytics service that is already bound stays. Otherwise the service layer supplies its
    // own, and it is asked only when the function runs, so the layer need not exist yet at this
    // line.
    if (!c.IsBound<Analytics::IAnalytics>()) c.Make<Analytics::IAnalytics>([](Container& c) { return c.Get<IAppContextServiceLayer>()->Analytics(); });
}
DESCRIBE(ServiceLayerSelection) { FIELDS(scenes, serviceLayer) }
DESCRIBE(AppContextScriptableInstaller, ::Settings, IInstaller) { FIELDS(firstScene, serviceLayer, serviceLayerSelections, settings, dataStorageManagerScriptableProxy) }
DESCRIBE(AppDorazozSpecificInstaller, ::Settings, IInstaller) {}
}
