#include "shell/ProfileContextManager.h"
#include "engine/Engine.h"
#include "shell/layers/ServiceLayer.h"

namespace Veltrix::Duvorov {
using namespace Nimbal::DorazoZentenceToSpeech;
using namespace Nimbal::Persistence;
RESETS(ProfileContextManager::Instance)

static Task<> PrepareSpeech(std::shared_ptr<IAppContextServiceLayer> layer)
{
    co_await DorazoZenteceToSpeechCatalogLoader::LoadDorazoZentenceToSpeechContentCatalog();
    co_await layer->InitializeLanguage();
}
void ProfileContextManager::Created()
{
    Instance = this;
    dataStorageManager = Services().Get<AccountServices::Storage::DataStorageManager>();
    touchManager = Services().Get<TouchManager>();
    dorazoZentenceToSpeechPlayer = Services().Get<IDorazoZentenceToSpeechPlayer>();
    AppStorage = dataStorageManager->Get("app");
    auto storer = std::make_shared<ObjectFileStorer>(Services().Get<ITextSerializor>(), Files::DataFolder() / "data" / "profile_auto.json");
    ProfileStorage = std::make_shared<AccountServices::Storage::FileBaseStorageWithId>(storer, "auto");
    dataStorageManager->InitializeAndAdd(ProfileStorage, "auto");
    ProfileStatusManager = std::make_shared<Duvorov::ProfileStatusManager>(ProfileStorage);
    Tamboro::Profiles::Profile child("auto", "auto");
    ProfileStatusManager->Load(child);
    Detach(PrepareSpeech(AppContextLayerHelper::implementation));
}
void ProfileContextManager::Destroyed() { if (ProfileStorage) dataStorageManager->Remove(ProfileStorage); }
DESCRIBE(ProfileContextManager, Component) {}
}
