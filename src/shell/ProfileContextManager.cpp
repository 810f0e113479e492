#include "shell/ProfileContextManager.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"

namespace Veltrix::Duvorov {
using namespace Nimbal::DorazoZentenceToSpeech;
using namespace Nimbal::Persistence;
RESETS(ProfileContextManager::Instance)

static Task<> PrepareSpeech(std::shared_ptr<IAppContextServiceLayer> layer)
{
    co_await DorazoZenteceToSpeechCatalogLoader::LoadDorazoZentenceToSpeechContentCatalog();
    co_await layer->InitializeLanguage();
}
static Files::Path SaveFileOf(std::string id)
{
    for (char& c : id) if (c == '/' || c == '\\') c = '_';
    return Files::DataFolder() / "data" / ("profile_" + id + ".json");
}
// Others rely on this order
void ProfileContextManager::Created()
{
    Instance = this;
    dataStorageManager = Services().Get<AccountServices::Storage::DataStorageManager>();
    touchManager = Services().Get<TouchManager>();
    dorazoZentenceToSpeechPlayer = Services().Get<IDorazoZentenceToSpeechPlayer>();
    AppStorage = dataStorageManager->Get("app");
    auto layer = AppContextLayerHelper::implementation;
    Profile = layer ? layer->SelectedProfile() : nullptr;
    if (!Profile) throw Failure("nobody was chosen to play");
    auto storer = std::make_shared<ObjectFileStorer>(Services().Get<ITextSerializor>(), SaveFileOf(Profile->Id()));
    ProfileStorage = std::make_shared<AccountServices::Storage::FileBaseStorageWithId>(storer, Profile->Id());
    dataStorageManager->InitializeAndAdd(ProfileStorage, Profile->Id());
    ProfileStatusManager = std::make_shared<Core::Progression::ProfileStatusManager>(ProfileStorage);
    ProfileStatusManager->Load(*Profile);
    Detach(PrepareSpeech(layer));
}
void ProfileContextManager::PhysicsStep()
{
    auto status = ProfileStatusManager ? ProfileStatusManager->profileStatus : nullptr;
    if (status) status->m_PlayerTotalTime += PhysicsDuration();
}
void ProfileContextManager::Destroyed() { if (ProfileStorage) dataStorageManager->Remove(ProfileStorage); }
DESCRIBE(ProfileContextManager, Component) {}
}
