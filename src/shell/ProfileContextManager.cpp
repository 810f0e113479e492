#include "shell/ProfileContextManager.h"
#include "engine/Engine.h"
#include "shell/layers/ServiceLayer.h"

namespace Veltrix::Duvorov {
using namespace Nimbal::DorazoZentenceToSpeech;
using namespace Nimbal::Persistence;
using namespace Core::Progression;
RESETS(ProfileContextManager::Instance)

// ---- progress ---------------------------------------------------------------------------------------------
void ProfileStatusManager::KnowledgeIncrease(std::string_view name) { if (auto* counter = knowledge.Get<KnowledgeValueI>(name)) counter->Increase(1); }
void ProfileStatusManager::Count(std::string_view name, int a)
{
    auto* status = ProfileContextManager::Status();
    auto* cells = status ? status->knowledge.Get<KnowledgeArrayI>(name) : nullptr;
    if (cells && a >= 1) cells->Increase(std::min(a, cells->GetLength()) - 1, 1);
}
void ProfileStatusManager::Count(std::string_view name, int a, int b)
{
    auto* status = ProfileContextManager::Status();
    auto* cells = status ? status->knowledge.Get<KnowledgeArray2I>(name) : nullptr;
    if (cells && a >= 1 && b >= 1) cells->Increase(std::min(a, cells->GetLength(0)) - 1, std::min(b, cells->GetLength(1)) - 1, 1);
}

// ---- the playing child --------------------------------------------------------------------------------------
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
    ProfileStatusManager = std::make_shared<Duvorov::ProfileStatusManager>();
    Detach(PrepareSpeech(AppContextLayerHelper::implementation));
}
void ProfileContextManager::Destroyed() { if (ProfileStorage) dataStorageManager->Remove(ProfileStorage); }
DESCRIBE(ProfileContextManager, Component) {}
}
