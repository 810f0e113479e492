/*
 * Connects the game to the account services: who is playing, how play is left, which language is
 * used and how progress is reset. The layer object answers from the services it was given, and
 * SelectedProfile is its route to the current session. The reset command instead looks its
 * services up in the app container and works on the game's own status. The static entry registers
 * the function that installs the account settings and then binds the layer.
 */
#include "account/game/VeltrixAccountServiceLayer.h"
#include "shell/ProfileContextManager.h"
#include "shell/progress/ProfileStateManager.h"

namespace Veltrix::Duvorov {
using namespace Tamboro::Profiles::Session;
using Localization::TextManager;

std::shared_ptr<Tamboro::Profiles::IProfile> VeltrixAccountServiceLayer::SelectedProfile()
{
    auto session = IProfileSessionManagerExtensions::GetCurrent(*services.profileSessionManager);
    return session ? session->Profile() : nullptr;
}
// There is no parent area to open here, so the playing profile's session is quit instead. The quit
// runs detached, and the caller returns before it is done.
void VeltrixAccountServiceLayer::GoToParentArea()
{
    auto profile = SelectedProfile();
    if (!profile) throw Failure("nobody plays");
    Detach(IProfileSessionManagerExtensions::Quit(*services.profileSessionManager, profile));
}
// Not a coroutine, so the exception comes out of the call itself and not out of awaiting the task.
Task<> VeltrixAccountServiceLayer::RequestRateApp() { throw Failure("schools are asked for no rating"); }
Task<std::string> VeltrixAccountServiceLayer::InitializeLanguage()
{
    auto& preferences = *services.preferences;
    auto [language, region] = TextManager::GetLanguageFromCultureInfo(services.localeManager->CurrentLocaleUI()->CultureInfo());
    preferences.SetCurrentLanguage(language, region);
    // The culture is built from what the preferences hold after the update, so speech and stored
    // preferences use the same language pair.
    return services.player->InitializeLanguage(TextManager::GetCultureInfoFromLanguagePair(preferences.CurrentLanguage, preferences.CurrentSubLanguage));
}

Task<> DorazozResetProgressionCommand::Execute(CancellationToken, Commands::Progress)
{
    auto app = Scenes::AppServices();
    auto session = IProfileSessionManagerExtensions::GetCurrent(*app->Get<IProfileSessionManager>());
    auto* status = ProfileContextManager::Status();
    // Both are checked before anything is changed, so a refused reset leaves the progress as it
    // was.
    if (!session || !status) throw Failure("nobody plays whose progress could be reset");
    auto id = session->Profile()->Id();
    Log::Info("===> Reset progression for profile " + session->Profile()->ToString());
    status->Reset();
    // The emptied status is saved before the profile's storage is marked dirty and persisted. The
    // session reloads last, when the new state is already in place.
    status->Save();
    auto storages = app->Get<AccountServices::Storage::DataStorageManager>();
    storages->SetDirty(id, true);
    storages->PersistChanges();
    co_await session->Reload();
}
void ProfileStateManagerInstaller::InstallBindings(Container& c)
{
    c.Make<AccountServices::Installers::StateManagerFactory>([](Container& c) {
        return std::make_shared<App::Synchronization::ProfileStateManager::Factory>(c.Get<IProfileSessionManager>(), c.Get<AccountServices::Storage::IDataStorageManager>(), c.Get<Nimbal::Persistence::ITextSerializor>());
    });
}
// Developers play without a server: their settings, if they are there, go before those that ship
static const ServiceLayers::Entry entry(ServiceLayer::Veltrix, [](Container& c) {
    auto root = Content::Load<::Settings>("Account/Trial");
    // The second asset is loaded only when the first is absent; the two are never merged.
    if (!root) root = Content::Load<::Settings>("Account/Root");
    // A cast to a reference throws std::bad_cast if the asset is not an installer, so a wrong
    // asset stops the setup here.
    dynamic_cast<IInstaller&>(*root).InstallBindings(c);
    c.Make<IAppContextServiceLayer>([](Container& c) {
        return std::make_shared<VeltrixAccountServiceLayer>(VeltrixAccountServiceLayer::Services{c.Get<IProfileSessionManager>(), c.Get<Tamboro::Profiles::Synchronization::ISyncProfileManager>(), c.Get<Analytics::IAnalytics>(),
            c.Get<App::AppPrefManager>(), c.Get<Nimbal::DorazoZentenceToSpeech::IDorazoZentenceToSpeechPlayer>(), c.Get<Nimbal::Glocalization::LocaleManager>()});
    });
});
DESCRIBE(DorazozResetProgressionCommand, AccountServices::Commands::ResetProgressionCommand) {}
DESCRIBE(ProfileStateManagerInstaller, AccountServices::Installers::ProfileStateManagerScriptableInstaller) {}
}
