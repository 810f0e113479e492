/*
 * Dresses the menu scene and lets a chosen profile into the game. Start fetches the services,
 * fills the scene from the settings, subscribes, and then sets off a delayed refresh of the
 * selector. A launch event leads to Play, which drops the subscriptions and awaits the session's
 * start; a failure brings them back. Apart from this, a small ticking controller quits the app on
 * Escape.
 */
#include "account/mainmenu/MainMenuController.h"
#include "account/login/UserPlaySessions.h"
#include "engine/device/Input.h"
#include "engine/objects/Scenes.h"
#include "foundation/scene/SceneObjectExtension.h"
#include "foundation/sound/SoundMgr.h"
#include "framework/app/AppQuitUtility.h"
#include "menus/gate/AgeGatePopUp.h"

namespace Veltrix::AccountServices::MainMenu {
void MainMenuController::Start()
{
    auto& services = Services();
    // These come before everything else because Listen subscribes to loginAccess, and the arrow,
    // the synchronization and Play ask profileManager.
    profileSessionManager = services.Get<Tamboro::Profiles::Session::IProfileSessionManager>();
    loginAccess = services.Get<Nimbal::LoginAccess::ILoginAccessController>();
    profileManager = services.Get<Tamboro::Profiles::Synchronization::ISyncProfileManager>();
    auto settings = services.TryGet<Settings>();
    // With no settings bound the defaults of the struct hold, so there is still a title to load
    // and the decor is left out.
    if (!settings) settings = std::make_shared<Settings>();
    if (pedestal) pedestal->colour = settings->pedestalColor;
    if (customDecorContainer && !settings->customDecorResourcePath.empty()) Copy(Content::Load<Template>(settings->customDecorResourcePath), customDecorContainer.get());
    if (titleContainer) {
        // Whatever stood in the container goes first, or the loaded title would be added beside
        // it.
        Duvorov::SceneObjectExtension::ClearAllChild(*titleContainer);
        Copy(Content::Load<Template>(settings->titleResourcePath), titleContainer.get());
    }
    Listen();
    // Both must hold: there is no profile yet, and the ProfileManagement scene exists.
    if (tutorArrow) tutorArrow->SetActive(profileManager->Profiles().empty() && Scenes::Exists("ProfileManagement"));
    Detach(RefreshSelector());
    if (auto child = profileManager->Current()) UserSession::SynchronizeBehind(profileManager, child);     // what she did last, on her way out
}
void MainMenuController::Listen()
{
    listening += profileSelector->onProfileLaunched.Add(this, [this](const std::string& id) { Detach(Play(id)); });
    listening += loginAccess->OnCurrentUserChanged.Add(this, [this](const Nimbal::LoginAccess::User&) { Detach(RefreshSelector()); });
}
Task<> MainMenuController::RefreshSelector()
{
    co_await Seconds(0.2f);
    if (profileSelector) profileSelector->SetVisible(!profileSelector->Profiles().empty());
}
// The id is taken by value, so the coroutine has its own copy of a string that the event passes by
// reference.
Task<> MainMenuController::Play(std::string id)
{
    // This drops the user-change subscription too, so a change of user during the start does not
    // refresh the selector.
    listening.Clear();                                     // one tap is enough
    if (start) Duvorov::SoundMgr::PlaySoundOnCam(start, startVolume);
    auto child = profileManager->Get(id);
    UserSession::FetchBehind(profileManager, child);
    try { co_await Tamboro::Profiles::Session::IProfileSessionManagerExtensions::Start(profileSessionManager, child); }
    catch (...) {
        // The subscriptions were cleared above, so Listen does not double them. The rethrow passes
        // the failure on to whoever runs the task.
        if (profileSelector) Listen();                     // the game did not start: somebody may try again
        throw;
    }
}
DESCRIBE(MainMenuController, Component) { FIELDS(titleContainer, tutorArrow, customDecorContainer, profileSelector, pedestal, start, startVolume) }

// While an age gate pop-up is open, the key press does not quit the app.
void QuitApplicationOnEscapeController::Tick() { if (Input::KeyWentDown(Key::Escape) && !Duvorov::AgeGate::Scripts::AgeGatePopUp::IsAnyOpen()) Utilities::Quit::AppQuitUtility::Quit(); }
void QuitApplicationOnEscapeControllerInstaller::Created() { Services().Make<QuitApplicationOnEscapeController>([](Container&) { return std::make_shared<QuitApplicationOnEscapeController>(); }, Made::AtOnce); }
DESCRIBE(QuitApplicationOnEscapeControllerInstaller, Component) {}
DESCRIBE(MainMenuController::Settings) { FIELDS(titleResourcePath, pedestalColor, customDecorResourcePath) }
}
