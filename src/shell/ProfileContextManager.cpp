/*
 * Sets up everything that belongs to the playing child when the component is created, and takes
 * the child's storage out of the manager when it ends. Created fetches the shared services, asks
 * the service layer for the chosen profile, opens that profile's storage and loads the progress
 * from it. In between, pauses are passed on to the services and the playing time is counted. Other
 * code reaches the services through the static Instance.
 */
#include "shell/ProfileContextManager.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "shell/EachChildAnew.h"
#include "shell/progress/StorageUtility.h"

namespace Veltrix::Duvorov {
using namespace Nimbal::DorazoZentenceToSpeech;
using namespace Nimbal::Persistence;
RESETS(ProfileContextManager::Instance)

static Task<> PrepareSpeech(std::shared_ptr<IAppContextServiceLayer> layer)
{
    // The content catalog is loaded before the language is initialized; the layer is held by
    // value, so it outlives both waits.
    co_await DorazoZenteceToSpeechCatalogLoader::LoadDorazoZentenceToSpeechContentCatalog();
    co_await layer->InitializeLanguage();
}
// Others rely on this order
void ProfileContextManager::Created()
{
    Instance = this;
    // Clears what was remembered of the previous child before anything of this one is loaded.
    EachChildAnew::Begin();
    dataStorageManager = Services().Get<AccountServices::Storage::DataStorageManager>();
    touchManager = Services().Get<TouchManager>();
    analyticsManager = Services().Get<Analytics::AnalyticsManager>();
    appInfoManager = Services().Get<App::AppInfoManager>();
    Engine::Paused().Add(this, [this](bool paused) { OnPause(paused); });
    dorazoZentenceToSpeechPlayer = Services().Get<IDorazoZentenceToSpeechPlayer>();
    AppStorage = dataStorageManager->Get("app");
    auto layer = AppContextLayerHelper::implementation;
    Profile = layer ? layer->SelectedProfile() : nullptr;
    // Reached without a layer as well as without a profile; at this point no profile storage
    // exists yet.
    if (!Profile) throw Failure("nobody was chosen to play");
    // The profile's id is part of what decides the path, and it also names the storage in the
    // manager.
    auto storer = std::make_shared<ObjectFileStorer>(Services().Get<ITextSerializor>(), Storage::StorageUtility::GetProfileSavePath(Profile->Id()));
    ProfileStorage = std::make_shared<AccountServices::Storage::FileBaseStorageWithId>(storer, Profile->Id());
    // The storage is initialized before the progress is read from it two steps below.
    dataStorageManager->InitializeAndAdd(ProfileStorage, Profile->Id());
    ProfileStatusManager = std::make_shared<Core::Progression::ProfileStatusManager>(ProfileStorage);
    ProfileStatusManager->Load(*Profile);
    // Created does not wait for the speech, so the scene may go on while the catalog and the
    // language are still loading.
    Detach(PrepareSpeech(layer));
}
void ProfileContextManager::OnPause(bool paused)
{
    if (paused) return analyticsManager->Pause();
    // The app info manager hears of the return before the analytics manager, which is built on it.
    appInfoManager->UnPause();
    analyticsManager->UnPause();
}
void ProfileContextManager::PhysicsStep()
{
    // Time counts only once a status is there; both pointers can be null before that.
    auto status = ProfileStatusManager ? ProfileStatusManager->profileStatus : nullptr;
    if (status) status->m_PlayerTotalTime += PhysicsDuration();
}
// ProfileStorage is still null when Created failed for want of a profile.
void ProfileContextManager::Destroyed() { if (ProfileStorage) dataStorageManager->Remove(ProfileStorage); }
DESCRIBE(ProfileContextManager, Component) {}
}
