/*
 * Takes pupils and teachers from the start of the app to a play session. Play first lets Restore
 * try the login that is left: the session is checked and, for a pupil, the profile is synchronized
 * and the child greeted. If that doesn't lead into play, PlayUserTypeSelection asks who comes,
 * logs in, shows the screens an account still needs and starts the session, beginning again after
 * a failure. A token made from the caller's and from flowCancellation runs through the steps, so
 * Dispose stops them. Network steps on the way in have a time limit, as nobody should wait long to
 * play.
 */
#include "account/login/TeacherStudentLoginFlowController.h"
#include "account/localization/ProfileLocaleManager.h"
#include "account/login/LoginAccessControllerExtensions.h"
#include "account/login/UserPlaySessions.h"
#include "account/profiles/ProfileExtensions.h"
#include "engine/content/Types.h"

namespace Veltrix::AccountServices::Login::Controllers {
using namespace Utilities::LoginAccessControllerExtensions;
using Nimbal::LoginAccess::LoginAccessControllerExtensions::CheckOrRefreshSession;
namespace ProfileExtensions = Profiles::ProfileExtensions;

static std::string NameOf(UserType type) { return EnumName(KindOf<UserType>(), int(type)); }
// Added to the log lines, so those of one run can be told from those of another.
static std::string Token(const CancellationToken& token) { return ". Request Token " + std::to_string(token.Number()); }
// Answers whether the work ended in time; else it goes on alone
template<class T> static Task<bool> EndsBefore(Task<T> work, float until, CancellationToken token)
{
    // Holds references to the parameters; they live in the coroutine's frame, which lasts as long
    // as the wait.
    auto isOver = [&] { return work.Done() || Now() >= until; };
    // Work that is done, or a time that has passed, needs no wait at all.
    if (!isOver()) co_await Until(isOver, token);
    if (!work.Done()) co_return false;
    // The work is done here, so this doesn't wait; it lets a failure of the work reach the caller.
    co_await work;
    co_return true;
}

void LoginScreens::Created() { Services().Bind(this); }
DESCRIBE(LoginScreens, Component) { FIELDS(welcomeBack, avatarSelection, joinClass, unconventionalOnboarding) }

void TeacherStudentLoginFlowController::Dispose()
{
    // Cancelled first, so the steps that wait are stopped before the spinner goes.
    flowCancellation.Cancel();
    with.spinnerView->SetVisible(false, this);
}
void TeacherStudentLoginFlowController::Report(const char* event)
{
    Analytics::Properties properties;
    // Read from the manager at the time of the call, so the user type has to be set before
    // anything is reported.
    properties["user_type"] = NameOf(with.userTypeManager->UserType());
    with.analytics->LogEvent(event, properties);
}
Task<> TeacherStudentLoginFlowController::Tell(std::exception_ptr failure, CancellationToken token)
{
    co_await DisplayLoginAccessErrorMessage(with.userDialog, Utilities::LoginAccessControllerExtensions::LogIn(), failure, false, token);
}

// ---- who is still logged in ----------------------------------------------------------------------------------
Task<> TeacherStudentLoginFlowController::Play(CancellationToken cancellationToken)
{
    std::vector<CancellationToken> ends{cancellationToken, flowCancellation.Token()};
    auto either = CancellationSource::Linked(ends);
    auto token = either.Token();
    Log::Info("===> Play: flow start" + Token(token));
    with.spinnerView->SetVisible(true, this);
    // The value that stays if Restore throws: a failed restore leads to the login, not to an end
    // of the flow.
    auto result = Restored::AskWhoComes;
    std::exception_ptr failure;
    try { result = co_await Restore(token); } catch (...) { failure = std::current_exception(); }
    // Checked before the failure, as a cancelled flow must neither log an error nor open the
    // login.
    if (token.IsCancelled()) {
        Log::Info("===> Play: Cancelled" + Token(token));
        co_return;
    }
    if (failure && !FindFailure<Cancelled>(failure)) Log::Failure(std::make_exception_ptr(Nimbal::LoginAccess::LoginAccessException("===> Play: " + MessageOf(failure) + Token(token), failure)));
    if (result == Restored::Plays) co_return;              // until the next scene is there the spinner stays
    // Reached for AskWhoComes and WrongUser alike; both go on to the question who comes.
    with.spinnerView->SetVisible(false, this);
    co_await Seconds(0.2f, token);
    co_await PlayUserTypeSelection(token);
}
Task<TeacherStudentLoginFlowController::Restored> TeacherStudentLoginFlowController::Restore(CancellationToken token)
{
    // One time limit for the check and the synchronization together: if longestCheck were 5 and
    // the check took 3, the synchronization would have 2 left.
    float until = Now() + longestCheck;
    if (!with.loginAccess->LoggedIn()) {
        Log::Info("===> Play: No session to refresh, start login" + Token(token));
        // Nobody is logged in, so the language of the last child shouldn't stay for whoever comes
        // next.
        Localization::ForgetChildsLocale(*with.profileManager, *with.localeManager);
        co_return Restored::AskWhoComes;
    }
    std::exception_ptr failure;
    // Whether it ended in time is not looked at: a check that takes too long is no refusal, and
    // the user goes on with the session there is.
    try { co_await EndsBefore(CheckOrRefreshSession(with.loginAccess, token), until, token); } catch (...) { failure = std::current_exception(); }
    token.ThrowIfCancelled();
    // Other failures, such as a lost connection, let a user who is still logged in play on.
    if (failure && (IsRefusal(failure) || !with.loginAccess->LoggedIn())) {
        Log::Info("===> Play: Could not refresh token" + Token(token));
        co_return Restored::AskWhoComes;
    }
    Log::Info("===> user is already logged in " + with.loginAccess->CurrentUser()->Id());
    // Whoever isn't a student starts right away, without the greeting and the profile steps below.
    if (with.userTypeManager->UserType() != UserType::Student) {
        co_await StartTeacherSession(token);
        co_return Restored::Plays;
    }
    auto profile = with.profileManager->Current();
    // Caught in Play, which logs it and asks who comes.
    if (!profile) throw Failure("The current profile is null, forcing re-logging");
    co_await SynchronizeCurrent(profile, until, token);
    // Before the greeting, so the profile has an avatar and a language by the time the child sees
    // it.
    Repair(profile, token);
    bool isWelcomed = co_await PlayWelcomeBack(token);
    if (!isWelcomed) co_return Restored::WrongUser;
    UserSession::FetchBehind(with.profileManager, profile);
    co_await StartStudentSession(token);
    co_return Restored::Plays;
}
// Whatever comes of it, the child plays with what lies on the tablet
Task<> TeacherStudentLoginFlowController::SynchronizeCurrent(Profile profile, float until, CancellationToken token)
{
    // A cancel goes on to the caller only if the flow itself was cancelled; one from within the
    // synchronization is dropped, and other exceptions are logged.
    try {
        // The synchronization gets an empty token, so it isn't broken off when time runs out or
        // the flow ends; just the wait for it is limited.
        bool isDone = co_await EndsBefore(with.profileManager->Synchronize(profile, CancellationToken()), until, token);
        if (isDone) with.profileManager->Update(profile);
    }
    catch (const Cancelled&) { token.ThrowIfCancelled(); }
    catch (const std::exception& e) { Log::Info("Cannot synchronize after checkOrRefresh session, launch anyways. Exception(" + ShortNameOf(e) + "): " + e.what()); }
}
void TeacherStudentLoginFlowController::Repair(Profile profile, CancellationToken token)
{
    // Both are read before anything is filled in, as the end of the method needs to know what was
    // missing.
    bool hasAvatar = ProfileExtensions::HasAvatar(*profile), hasLanguage = !ProfileExtensions::GetCultureName(*profile).empty();
    if (!hasAvatar) {
        Log::Info("Falling back to a random avatar");
        if (auto avatar = with.profileAvatarBundle->GetRandomAvatar()) ProfileExtensions::SetAvatar(*profile, avatar->name);
    }
    if (!hasLanguage) {
        Log::Info("Falling back to default locale");
        ProfileExtensions::SetCultureName(*profile, with.localeManager->DefaultLocaleUI()->cultureName);
    }
    using Tamboro::Profiles::Synchronization::ISyncProfileManagerExtensions::SynchronizedUpdate;
    // Nothing is sent if nothing was missing. Detached, because the child needn't wait for it.
    if (!hasAvatar || !hasLanguage) Detach(SynchronizedUpdate(with.profileManager, profile, token));
}
// Nobody could log in then, the greeted child neither
Task<bool> TeacherStudentLoginFlowController::IsOffline(CancellationToken token)
{
    ::Veltrix::Views::Spinners::SpinnerHold busy(Ref(with.spinnerView.get()), this);
    // The synchronization serves as a test of the connection. If it ends in time the answer is
    // false; if it is still running at the limit the answer is true.
    try { co_return !co_await EndsBefore(with.profileManager->Synchronize(with.profileManager->Current(), CancellationToken()), Now() + longestCheck, token); }
    catch (...) {
        token.ThrowIfCancelled();
        // A failure counts as offline only if the connection was lost; one that the server
        // answered with shows that it can be reached.
        co_return IsConnectionLost(std::current_exception());
    }
}
Task<> TeacherStudentLoginFlowController::StayLoggedIn(CancellationToken token)
{
    // No request has failed here; the network exception is made so that Tell has a reason to show.
    co_await Tell(std::make_exception_ptr(Nimbal::Backend::BackendNetworkException("nobody else could log in")), token);
    co_await with.userPlaySessionManager->Quit();          // greets anew
}
Task<bool> TeacherStudentLoginFlowController::PlayWelcomeBack(CancellationToken token)
{
    // Without such a screen the child counts as the right one.
    if (!screens.welcomeBack) co_return true;
    Log::Info("===> PlayWelcomeBack" + Token(token));
    with.spinnerView->SetVisible(false, this);
    co_await Seconds(0.2f, token);
    auto greeting = co_await Quietly(screens.welcomeBack->Play(token));
    token.ThrowIfCancelled();
    if (!with.profileManager->Current()) co_return false;  // refused meanwhile: the login is on its way
    // The flow's own token was ruled out above, so a cancelled greeting means that the child said
    // it is someone else.
    if (!greeting.cancelled) co_return true;
    Log::Info("====> PlayWelcomeBack. User is not the welcomed one" + Token(token));
    // Offline the login is kept, since after a logout nobody could play; online the user is logged
    // out, so another can log in.
    if (co_await IsOffline(token)) co_await StayLoggedIn(token);
    else if (with.loginAccess->LoggedIn()) co_await ForceLogout(with.loginAccess);
    co_return false;
}

// ---- the login -------------------------------------------------------------------------------------------------
// Begins anew whenever it fails, with the question who comes
Task<> TeacherStudentLoginFlowController::PlayUserTypeSelection(CancellationToken token)
{
    // The screen is tested at every round, as it may disappear during the waits.
    while (!token.IsCancelled() && screens.userTypeSelection) {
        Log::Info("===> PlayUserTypeSelection" + Token(token));
        std::exception_ptr failure;
        try { co_await LogIn(token); } catch (...) { failure = std::current_exception(); }
        // Ends after a success or with the flow. A login that the user gave up is a failure
        // without a cancelled token, so it leads back to the question.
        if (!failure || token.IsCancelled()) co_return;
        Log::Info("===> PlayUserTypeSelection: Unexpected error, restart login" + Token(token) + ". Exception " + MessageOf(failure));
        if (screens.userTypeSelection) screens.userTypeSelection->Refresh();
    }
}
Task<> TeacherStudentLoginFlowController::LogIn(CancellationToken token)
{
    co_await Seconds(transitionDuration, token);
    auto type = co_await screens.userTypeSelection->Flow(token);
    // Waits for the logout before the new type is stored, so the old user is never logged in under
    // it.
    co_await LogOutWhoIsLeft(token);
    with.userTypeManager->SetUserType(type);
    Log::Info("===> PlayUserTypeSelection user type selected " + NameOf(type) + Token(token));
    Report("Try Login");
    // A failure here leaves the method at once and isn't told by the code below, which is for the
    // completion alone.
    co_await LoginWithUserDialog(with.loginAccess, with.userDialog, false, token);
    Report("Finish Login");
    auto completion = type == UserType::Student ? CompleteStudent(token) : CompleteTeacher(token);
    std::exception_ptr failure;
    try { co_await completion; } catch (...) { failure = std::current_exception(); }
    if (!failure) co_return;
    // Giving up needs no dialog; other failures are explained before the login starts over.
    if (!FindFailure<Cancelled>(failure)) co_await Tell(failure, token);
    // Thrown on, so the loop in PlayUserTypeSelection sees it and begins again.
    std::rethrow_exception(failure);
}
// Or giving up this login would leave the former user here as one of another kind
Task<> TeacherStudentLoginFlowController::LogOutWhoIsLeft(CancellationToken token)
{
    if (with.plainLoginAccess->LoggedIn()) co_await with.plainLoginAccess->Logout(token, true);
}
Task<> TeacherStudentLoginFlowController::CompleteStudent(CancellationToken token)
{
    auto profile = with.profileManager->Current();
    with.profileManager->Update(profile);
    // Both screens are shown only if their part is missing. PlayScreen swallows their failures, so
    // a pupil can get into play without a class or a picture.
    if (ProfileExtensions::GetGroups(*profile).empty()) co_await PlayScreen(screens.joinClass, "PlayClassCodeInput", token);
    if (!ProfileExtensions::HasAvatar(*profile)) co_await PlayScreen(screens.avatarSelection, "PlayAvatarSelection", token);
    co_await StartStudentSession(token);
}
Task<> TeacherStudentLoginFlowController::CompleteTeacher(CancellationToken token)
{
    // The groups are asked for only if there is a screen to show. A failure of this request ends
    // the login attempt, while one of the screen itself doesn't.
    if (screens.unconventionalOnboarding) {
        auto groups = co_await with.groupService->GetGroupsInfo(token);
        if (groups.empty()) co_await PlayScreen(screens.unconventionalOnboarding, "PlayUnconventionalOnBoarding", token);
    }
    co_await StartTeacherSession(token);
}
// What goes wrong in it doesn't end the login
Task<> TeacherStudentLoginFlowController::PlayScreen(Ref<IScreenFlowController> screen, std::string name, CancellationToken token)
{
    // A screen that isn't set up is skipped, and the login goes on.
    if (!screen) co_return;
    if (screens.userTypeSelection) screens.userTypeSelection->SetVisible(false);
    Log::Info("===> " + name + Token(token));
    std::exception_ptr failure;
    try {
        co_await Seconds(transitionDuration, token);
        co_await screen->Play(token);
    } catch (...) { failure = std::current_exception(); }
    // First the cancel: it has to stop the login, while other failures are just logged.
    token.ThrowIfCancelled();
    if (failure) Log::Failure(std::make_exception_ptr(Failure("===> " + name + ": Unexpected exception" + Token(token) + ". Exception: " + MessageOf(failure), failure)));
}

// ---- and play ----------------------------------------------------------------------------------------------------
Task<> TeacherStudentLoginFlowController::StartStudentSession(CancellationToken token)
{
    Log::Info("===> StartStudentSession" + Token(token));
    co_await with.userPlaySessionManager->Start();
}
Task<> TeacherStudentLoginFlowController::StartTeacherSession(CancellationToken token)
{
    Log::Info("===> StartTeacherSession" + Token(token));
    // Started before the session and not waited for; the student's way has no such call, as
    // Restore handles the profile itself.
    UserSession::SynchronizeBehind(with.profileManager);
    co_await with.userPlaySessionManager->Start();
}
}
