/*
 * Leads between the family layer's scenes and the game, and holds the services these ways need.
 * Initialize runs the start-up steps in order and sets Initialized last, which the intro waits
 * for. GoToGame sends a family without a chosen child to its profiles; otherwise Play exchanges
 * the saved game within a time limit, starts the profile's session and lets further exchanges go
 * on behind it. The ways share two pieces of state: `fetching`, the search for a newer game that a
 * way out has to stop, and parentAccessGranted, which remembers that a grown-up has passed the
 * gate.
 */
#include "family/core/TamboroFamilyManager.h"
#include "creatures/services/GameExit.h"
#include "engine/Engine.h"
#include "engine/drawing/Screen.h"
#include "family/core/TamboroFamilyIntroController.h"
#include "family/dialogs/ParentsGateDialog.h"
#include "family/login/menu/TamboroFamilyLoginMenuController.h"
#include "family/profiles/ProfileSyncTriggers.h"
#include "family/profiles/SyncProfileManager.h"
#include "family/screens/SceneTransitioner.h"
#include "framework/app/AppInfoUtility.h"

namespace Tamboro::Family {
using namespace Tamboro::Profiles;
using Veltrix::Analytics::AppInfoUtility, Veltrix::Analytics::Properties, Veltrix::Duvorov::GameExit;
using Tamboro::Profiles::Synchronization::Triggers::longestTake;
namespace Sessions = Tamboro::Profiles::Session::IProfileSessionManagerExtensions;
RESETS(TamboroFamilyManager::Instance)

// ---- beginning and end ----------------------------------------------------------------------------------------
static Properties Counted(const TamboroFamilyManager& m) { Properties p; p["session_count"] = m.Session->Data->sessionCount; return p; }
// The count is read when the event is logged. With 4 sessions stored, "Open App" reports 4, as the
// intro hasn't entered yet; the "Start Game" that follows reports 5.
static Properties OfApp(const TamboroFamilyManager& m)
{
    Properties p;
    p["app_name"] = m.Settings->tamboroAppName;
    p["app_version"] = Device::AppVersion();
    p["session_count"] = m.Session->Data->sessionCount;
    return p;
}
// Without it the start goes on: the children want to play
static Task<> Attempt(Task<> step) { try { co_await step; } catch (...) { Log::Failure(std::current_exception()); } }

Task<> TamboroFamilyManager::Initialize()
{
    // The one step whose failure stops the start: Initialized then stays false, and the intro goes
    // on waiting. The lines below use Settings without a check.
    if (!Settings) throw Failure(std::string("No settings found with resource path ") + TamboroFamilyProductSettings::ResourcePath);
    co_await Attempt(LocalizationProvider->Initialize());
    if (LoginAccessController) try { LoginAccessController->LoadSession(); } catch (...) { Log::Failure(std::current_exception()); }
    Analytics->LogEvent("Open App", OfApp(*this));
    // The handler ends its own subscription first, so "Start Game" is logged for the first
    // onGoToGame only, however often the family comes back to the game.
    firstGame = onGoToGame += [this] {
        firstGame.End();
        Analytics->LogEvent("Start Game", Counted(*this));
    };
    // Has to be known before Initialized is set, since GoToGameOrAppsHub reads it. Without the
    // parameter it is empty, which means that no other app opened this one.
    ReferrerApp = AppInfoUtility::ExtractLaunchParameter(DeepLink::DeepLinkParameters::ReferrerApp).value_or("");
    co_await Attempt(DeepLinkManager->HandleLaunchUrl());
    // Set even when the texts, the session or the link have failed, because those failures are
    // only logged.
    Initialized = true;
}
// Initialized also proves that Settings exists, which OfApp uses without a check.
void TamboroFamilyManager::Quitting() { if (Initialized) Analytics->LogEvent("Close App", OfApp(*this)); }
void TamboroFamilyManager::Destroyed()
{
    // The list is emptied before the first Dispose, so whatever an entry does to Disposables can't
    // disturb the loop, and a second call finds nothing left to end.
    for (auto& d : std::exchange(Disposables, {})) d->Dispose();
    if (ProfileSynchronizerManager) Tamboro::Synchronization::ISynchronizerManagerExtensions::LetAllGo(*ProfileSynchronizerManager);
    if (Settings) Settings->profileSystemInstaller = nullptr;          // it holds these settings, too
}
std::string TamboroFamilyManager::LocalizeText(std::string key, Localization::Arguments arguments) const { return LocalizationProvider->LocalizeText(std::move(key), std::move(arguments)); }

// ---- into the game --------------------------------------------------------------------------------------------
static AnyProfile Current(const TamboroFamilyManager& m)
{
    // An empty profile stands in when no child is chosen, so callers can use the result without a
    // check for null.
    auto current = m.ProfileManager->Current();
    return current ? current : std::make_shared<Profile>();
}
Task<> TamboroFamilyManager::GoToGame(bool evenAsNobody)
{
    Analytics->SetUserProperty("is_stub_user", Session->Data->IsStubUser());
    // Told before the way is chosen, so listeners also hear it when the family is sent to its
    // profiles instead of the game.
    onGoToGame();
    if (Settings->orientationSettings.forceOrientationOnIntroFlowComplete) Settings->orientationSettings.Apply();
    auto id = Current(*this)->Id();
    // Two ids stand for nobody. With either of them a logged-in family goes to the profile menu,
    // while an anonymous account, or a tablet without a login, plays at once. evenAsNobody lets
    // the family play as well.
    bool isNobodys = id == "default_t_family_user" || id == Profile::DefaultId;
    bool isFamily = LoginAccessController && LoginAccessController->LoggedIn() && !Session->Data->IsStubUser();    // without an account children just play
    if (isNobodys && isFamily && !evenAsNobody) co_return co_await GoToProfileMenu();
    Log::Info("GoToGameStartProfile profile.Id:" + id);
    // Withdrawn only on the way into the game; a parent who is sent to the profile menu above
    // keeps the access.
    parentAccessGranted = false;
    SceneTransitioner::Work play = [this](CancellationToken token) { return Play(token); };
    co_await SceneTransitioner::Start(play);
}
Task<> TamboroFamilyManager::Play(CancellationToken token)
{
    // The exchange comes before the session starts, so that a newer game has a chance to arrive
    // before the child sees the old one.
    co_await SynchronizeProfileIfNecessary(ProfileManager->Current(), token);
    try {
        TamboroFamily::Runtime::Profiles::ProfileAutoStateTransferor(ProfileStateManagerFactory, ProfileSynchronizerManager).TryAutoStateTransfer(Current(*this));
    } catch (...) { Log::Failure(std::current_exception()); }
    // The current profile is asked for anew after the wait instead of being kept from before it. A
    // failed state transfer above is only logged and doesn't stop the session from starting.
    co_await Sessions::Start(ProfileSessionManager, Current(*this));
    FetchNewest();
    // What was won here without a network goes out, the siblings' too: they may play on another tablet next
    for (auto all = ProfileManager->Profiles(); auto& p : all) if (!ProfileManager->IsGameSynchronizing(p)) Detach(TrySynchronize(p, Token()));
}
void TamboroFamilyManager::FetchNewest()
{
    fetching.Cancel();
    // A new source for each search, because the old one stays cancelled. It is linked to the
    // manager's own token, so the search needs no separate end when the manager goes.
    fetching = CancellationSource::Linked({Token()});
    Detach(TamboroFamily::Profiles::FetchNewest(ProfileSessionManager, ProfileSynchronizerManager, fetching.Token()));
}
// The exchange may go on behind the play. A newer game that it has found is worth a longer wait.
Task<AnyProfile> TamboroFamilyManager::SynchronizeProfileIfNecessary(AnyProfile profile, CancellationToken token)
{
    // The exchange gets the manager's token and not the caller's, so a caller who gives up ends
    // only the wait and not the exchange.
    auto exchange = TrySynchronize(profile, Token());
    float begin = Now();
    // Asked again and again, since the limit moves. If the wait began at second 10, it ends at 15;
    // while a newer game is being pulled, it may last until 10 plus longestTake. If that pull
    // stops at second 17, the short limit counts again, has passed, and the wait ends at once.
    auto isOver = [&] {
        auto game = Tamboro::Profiles::Synchronization::State::OfGame(*ProfileSynchronizerManager, profile);
        bool isPulling = game && game->IsPulling();
        bool isDone = exchange.Done() && !(game && game->IsSynchronizing());       // an earlier one may be at it, which waited for the same renewal
        return token.IsCancelled() || Now() >= begin + (isPulling ? longestTake : longestSynchronization) || isDone;
    };
    // The caller's token is looked at inside isOver and isn't given to Until, so a cancelled wait
    // ends like any other and the profile is still returned. When nobody is logged in,
    // TrySynchronize returns at its first line, and there may be nothing to wait for.
    if (!isOver()) co_await Until(isOver);
    co_return profile;
}
Task<> TamboroFamilyManager::TrySynchronize(AnyProfile profile, CancellationToken token)
{
    if (!profile || !LoginAccessController || !LoginAccessController->LoggedIn()) co_return;
    Tamboro::Synchronization::ISynchronizerManagerExtensions::GetOrCreate(*ProfileSynchronizerManager, profile);       // with it the newest game comes later, even if this fails
    bool isExpired = LoginAccessController->SessionExpired();          // the app has been open for long
    if (isExpired && FindFirst<TamboroFamilyIntroController>()) co_return;         // or begins, and has just tried to renew it
    // A failed renewal and a failed exchange end alike: a cancellation is passed over in silence,
    // other standard exceptions are logged. Callers that detach this task or only watch whether it
    // is done rely on that.
    try {
        if (isExpired) {
            co_await LoginAccessController->RefreshSession(token);
            if (ProfileManager->IsGameSynchronizing(profile)) co_return;           // she plays by now, and her newest game may be on its way
        }
        co_await ProfileManager->Synchronize(profile, token);
    } catch (const Cancelled&) {
    } catch (const std::exception& e) {
        Log::Info(Format("Impossible to synchronize, start anyways {0}. Exception: {1}", profile->ToString(), e.what()));
    }
}
void TamboroFamilyManager::GoToGameOrAppsHub()
{
    // All three must hold: no other app opened this one, the product wants the hub, and enough
    // sessions have gone by. With sessionsBeforeShowingAppsHub at 3, the hub first appears in
    // session 4, as the intro has already counted the current one.
    bool hub = ReferrerApp.empty() && Settings->showAppsHubAtStart && Session->Data->sessionCount > Settings->sessionsBeforeShowingAppsHub;
    Detach(hub ? GoToAppsHubMenu() : GoToGame());
}

// ---- to the family's scenes -------------------------------------------------------------------------------------
Task<> TamboroFamilyManager::GoToTamboroFamilyIntro()
{
    Log::Info("GoToTamboroFamilyIntro");
    // The intro that this scene brings checks the account again and counts another session when it
    // enters.
    SceneTransitioner::Work change = [](CancellationToken) { return GameExit::Load("TamboroFamilyIntro"); };
    return SceneTransitioner::Start(change);
}
Task<> TamboroFamilyManager::GoToAppsHubMenu()
{
    Log::Info("GoToAppsHubMenu");
    fetching.Cancel();                                     // else the game opens over the hub
    SceneTransitioner::Work change = [this](CancellationToken token) { return OpenAppsHub(token); };
    return SceneTransitioner::Start(change);
}
Task<> TamboroFamilyManager::OpenAppsHub(CancellationToken token)
{
    DisablePortraitOrientation();                          // the screen turns behind the cover
    // The same limits hold as before a game, so a slow network can delay the hub only that long.
    co_await SynchronizeProfileIfNecessary(ProfileManager->Current(), token);
    co_await GameExit::Load("TamboroFamilyAppsHub");
    auto left = Sessions::GetCurrent(*ProfileSessionManager);
    if (left) co_await left->TearDown();                   // else a newer game opens over the hub after a rest
}
Task<> TamboroFamilyManager::GoToProfileMenu()
{
    Log::Info("GoToProfileMenu");
    fetching.Cancel();                                     // else the game opens as its child leaves
    SceneTransitioner::Work change = [this](CancellationToken) { return OpenProfileMenu(); };
    return SceneTransitioner::Start(change);
}
Task<> TamboroFamilyManager::OpenProfileMenu()
{
    auto playing = Sessions::GetCurrent(*ProfileSessionManager);
    // A running session is left through its own Quit; the menu scene is loaded from here only when
    // no session is running.
    if (playing) co_await playing->Quit();
    else co_await GameExit::Load("TamboroFamilyGameMenu");
}
Task<> TamboroFamilyManager::GoToTamboroFamilyLoginMenu(bool showSignupOrSkipDialog, bool skipSharedLogin, bool skipWebLogin, std::function<void()> onLoginSuccess, std::function<void()> onLoginFailed)
{
    Log::Info("GoToTamboroFamilyLoginMenu");
    SceneTransitioner::Work change = [](CancellationToken) { return GameExit::Load("TamboroFamilyLoginMenu"); };
    co_await SceneTransitioner::Start(change);
    // The menu can only be found after the change of scene, as it comes with the loaded scene. All
    // its fields have to be set before Initialize is called, and this task ends without waiting
    // for the login, which is reported through the two callbacks.
    auto* menu = FindFirst<Login::TamboroFamilyLoginMenuController>();
    menu->ShowLoginSignupOrSkipDialog = showSignupOrSkipDialog;
    menu->SkipSharedLogin = skipSharedLogin;
    menu->SkipWebLogin = skipWebLogin;
    menu->OnLoginSuccessCallback = std::move(onLoginSuccess);
    menu->OnLoginFailedCallback = std::move(onLoginFailed);
    menu->Initialize();
}
Task<> TamboroFamilyManager::GoToVideo()
{
    Log::Info("GoToVideo");
    SceneTransitioner::Work change = [](CancellationToken) { return GameExit::Load("TamboroFamilyVideo"); };
    return SceneTransitioner::Start(change);
}
void TamboroFamilyManager::GoToQuickGameMenu()
{
    Log::Info("GoToQuickGameMenu");
    fetching.Cancel();                                     // else the game opens over the question
    // Added to what is open instead of replacing it, and without the SceneTransitioner that the
    // other ways go through.
    LoadScene("TamboroFamilyQuickGameMenu", LoadMode::Added);
}

// ---- grown-ups --------------------------------------------------------------------------------------------------
void TamboroFamilyManager::GoTroughParentGate(std::function<void()> actionOnAgeVerified, std::function<void()> actionOnClose, bool showCloseButton)
{
    // The callbacks are moved only on the path that returns here, so the line below still has its
    // action. With access already granted, the close action and the button play no part.
    if (!parentAccessGranted) return Detach(AskForAge(std::move(actionOnAgeVerified), std::move(actionOnClose), showCloseButton));
    if (actionOnAgeVerified) actionOnAgeVerified();
}
// The actions are taken by value, so they live in this task while the dialog is open, even though
// the caller has long returned.
Task<> TamboroFamilyManager::AskForAge(std::function<void()> actionOnAgeVerified, std::function<void()> actionOnClose, bool showCloseButton)
{
    using namespace ParentsGateDialogProviderExtension;
    Analytics->LogEvent("Reach Parent Gate Screen");
    auto dialogs = UserDialogManager();
    auto gate = showCloseButton ? RequestCancellableParentsGateDialog(dialogs, Token()) : RequestParentsGateDialog(dialogs, Token());
    // Anything but AgeVerified counts as closed: access stays withheld and the close action runs.
    // Either action may be empty.
    parentAccessGranted = co_await gate == ParentsGateDialogResult::AgeVerified;
    auto& action = parentAccessGranted ? actionOnAgeVerified : actionOnClose;
    if (action) action();
}
// Whoever comes back from the page of the login is a parent
void TamboroFamilyManager::Paused(bool paused) { if (paused && !(LoginAccessController && LoginAccessController->LoggingIn())) parentAccessGranted = false; }
Task<> TamboroFamilyManager::ShowUIModal(Family::UICompatibilityManager::Source source, CancellationToken token, Veltrix::Commands::Progress progress)
{
    return UICompatibilityManager->ShowUIModal(std::move(source), std::move(token), std::move(progress));
}
Task<> TamboroFamilyManager::CloseUIModal(Family::UICompatibilityManager::Source source, CancellationToken token, Veltrix::Commands::Progress progress)
{
    return UICompatibilityManager->CloseUIModal(std::move(source), std::move(token), std::move(progress));
}
// Both landscape directions stay allowed, so the tablet can still be turned upside down.
void TamboroFamilyManager::DisablePortraitOrientation() { Screen::Allow({Orientation::LandscapeLeft, Orientation::LandscapeRight}); }
void TamboroFamilyManager::AllowPortraitOrientation() { Screen::Allow({Orientation::Portrait, Orientation::PortraitUpsideDown, Orientation::LandscapeLeft, Orientation::LandscapeRight}); }
DESCRIBE(TamboroFamilyManager, Component) { FIELDS(spinnerView, userDialogManager) }
}
