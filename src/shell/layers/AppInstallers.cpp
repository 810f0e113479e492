#include "shell/layers/AppInstallers.h"
#include "engine/objects/Scenes.h"
#include "foundation/touch/TouchManager.h"
#include "framework/app/StoreService.h"
#include "speech/SpeechPlayer.h"

namespace Veltrix::Duvorov {
using namespace Nimbal::DorazoZentenceToSpeech;
using namespace Nimbal::Persistence;
using AccountServices::Storage::FileBaseStorageWithId;
using AccountServices::Storage::IDataStorageManager;

static void BindStorage(Container& c)
{
    auto serializer = std::make_shared<JsonUtilitySerializor>();
    auto storer = std::make_shared<ObjectFileStorer>(serializer, Files::DataFolder() / "data" / "app.json");
    // Under its own class too: another room binds a second storage
    c.Bind<FileBaseStorageWithId, IFullDataStorage, IDataStorage>(std::make_shared<FileBaseStorageWithId>(storer, "app"));
    c.Bind<ITextSerializor>(serializer);
}
void AppContextScriptableInstaller::InstallBindings(Container& c)
{
    BindStorage(c);
    c.Make<DataStorageManager, IDataStorageManager>([settings = settings](Container& c) { return std::make_shared<DataStorageManager>(settings, c.All<IFullDataStorage>()); }, Made::AtOnce);
    auto chosen = std::ranges::find_if(serviceLayerSelections, [](auto& s) { return s.IsSelected(Scenes::Active()->name); });
    ServiceLayers::Bind(chosen == serviceLayerSelections.end() ? serviceLayer : chosen->serviceLayer, c);
    c.Make([](Container& c) { return std::make_shared<AppContextServiceLayerLifecycle>(c.Get<IAppContextServiceLayer>()); }, Made::AtOnce);
}
void AppDorazozSpecificInstaller::InstallBindings(Container& c)
{
    c.Bind<DorazoZentenceToSpeechPlayer, IDorazoZentenceToSpeechPlayer>(std::make_shared<DorazoZentenceToSpeechPlayer>(std::make_shared<DorazoZenteceToSpeechSoundMgrBridge>()));
    c.Make<Nimbal::Store::IAppConfigService>([](Container&) { return std::make_shared<Nimbal::Store::AppConfigService>(); });
    c.Make<Nimbal::Store::IStoreService>([](Container&) { return std::make_shared<Nimbal::Store::StoreService>(); });
    c.Bind(std::make_shared<TouchManager>());
    if (!c.IsBound<Analytics::IAnalytics>()) c.Make<Analytics::IAnalytics>([](Container& c) { return c.Get<IAppContextServiceLayer>()->Analytics(); });
}
DESCRIBE(ServiceLayerSelection) { FIELDS(scenes, serviceLayer) }
DESCRIBE(AppContextScriptableInstaller, ::Settings, IInstaller) { FIELDS(serviceLayer, serviceLayerSelections, settings, dataStorageManagerScriptableProxy) }
DESCRIBE(AppDorazozSpecificInstaller, ::Settings, IInstaller) {}
}
