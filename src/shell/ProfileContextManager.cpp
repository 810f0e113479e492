#include "shell/ProfileContextManager.h"
#include "engine/Engine.h"
#include "engine/base/Log.h"

namespace Veltrix::Duvorov {
using namespace Nimbal::DorazoZentenceToSpeech;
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
void ProfileContextManager::Created()
{
    Instance = this;
    touchManager = Services().TryGet<TouchManager>();
    dorazoZentenceToSpeechPlayer = Services().TryGet<IDorazoZentenceToSpeechPlayer>();
    ProfileStatusManager = std::make_shared<Duvorov::ProfileStatusManager>();
    if (dorazoZentenceToSpeechPlayer) Detach(PrepareSpeech());
}
Task<> ProfileContextManager::PrepareSpeech()
{
    auto player = dorazoZentenceToSpeechPlayer;
    co_await DorazoZenteceToSpeechCatalogLoader::LoadDorazoZentenceToSpeechContentCatalog();
    auto culture = Culture::OfDevice();
    auto english = Culture::Named("en");
    bool speaks = true;
    try { co_await player->InitializeLanguage(culture); } catch (const LanguageSupportException&) { speaks = false; }
    if (!speaks) co_await player->InitializeLanguage(english);
}

void BlockWorldInstaller::InstallBindings(Container& c)
{
    if (!c.IsBound<TouchManager>()) c.Bind(std::make_shared<TouchManager>());
    if (!c.IsBound<IDorazoZentenceToSpeechPlayer>())
        c.Bind<IDorazoZentenceToSpeechPlayer>(std::make_shared<DorazoZentenceToSpeechPlayer>(std::make_shared<DorazoZenteceToSpeechSoundMgrBridge>()));
}
DESCRIBE(ProfileContextManager, Component) {}
DESCRIBE(BlockWorldInstaller, IInstaller) {}
}
