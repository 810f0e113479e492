#include "shell/ProfileContextManager.h"
#include "engine/Engine.h"
#include "engine/base/Log.h"

namespace Veltrix::Duvorov {
using namespace Nimbal::DorazoZentenceToSpeech;
RESETS(ProfileContextManager::Instance)

void ProfileContextManager::Created()
{
    Instance = this;
    touchManager = Services().TryGet<TouchManager>();
    dorazoZentenceToSpeechPlayer = Services().TryGet<IDorazoZentenceToSpeechPlayer>();
    ProfileStatusManager = std::make_shared<Duvorov::ProfileStatusManager>(std::make_shared<Nimbal::Persistence::MemoryDataStorage>());
    Tamboro::Profiles::Profile child("auto", "auto");
    ProfileStatusManager->Load(child);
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
