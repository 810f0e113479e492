/*
 * Runs two screens that complete a pupil's account: one joins a class by its code, the other picks
 * an avatar. In both, a view turns presses into events and a controller does the work, changes the
 * profile through the profile manager and calls Complete, which ends the wait in
 * ScreenController::Play. A typed code goes through Join, ClassCodeValidation and Find; failures
 * end in Refuse, which explains them and opens the input again. The avatar screen starts from a
 * random picture and saves the chosen one even if the network is too slow.
 */
#include "account/login/PupilScreens.h"
#include "account/localization/LegacyLocalizationManager.h"
#include "account/login/LoginAccessControllerExtensions.h"
#include "account/login/LoginRefreshController.h"
#include "account/profiles/ProfileExtensions.h"
#include "backend/BackendException.h"
#include "engine/web/Web.h"

namespace Veltrix::AccountServices::Login::Views {
void JoinClassMenuView::Start()
{
    View::Start();
    // Runs on showing and on hiding, so the overlay of a successful join is gone before the screen
    // is shown again.
    OnVisibleChange.Add(this, [this](View&) { ReInitializeView(); });
    // Overlay and ring come before the event, so no second code can be sent while the controller
    // works on the first.
    if (codeInputView) codeInputView->OnValidateInputCode.Add(this, [this](const std::string& code) {
        if (ring) ring->SetActive(true);
        if (overlay) overlay->object().SetActive(true);
        OnJoin(code);
    });
    if (laterButton) laterButton->Clicked.Add(this, [this] { OnLater(); });
    if (overlay) overlay->object().SetActive(false);
}
void JoinClassMenuView::ReInitializeView()
{
    // While hidden, the input is left alone and just the overlay is taken away.
    if (Visible() && codeInputView) {
        codeInputView->Reinitialize();
        codeInputView->Focus();                            // the first sign can be typed at once
    }
    if (overlay) overlay->object().SetActive(false);
}
DESCRIBE(JoinClassMenuView, View) { FIELDS(overlay, ring, codeInputView, laterButton) }

void AvatarSelectionMenuView::Start()
{
    View::Start();
    // The editor is shown and hidden together with this view; the text is set here because
    // Translate does nothing while the view is hidden.
    OnVisibleChange.Add(this, [this](View&) {
        Translate();
        if (profileEditor) profileEditor->SetVisible(Visible());
    });
    // Kept as a member because Destroyed has to unregister this handler again. Without a locale
    // manager the text is still set on showing and on Refresh.
    localeManager = Services().TryGet<Nimbal::Glocalization::LocaleManager>();
    if (localeManager) localeManager->RegisterLocaleHandler(*this);
}
void AvatarSelectionMenuView::Refresh()
{
    Translate();
    if (profileEditor) profileEditor->Refresh();
}
void AvatarSelectionMenuView::Translate()
{
    // Built from the name in the current profile data, so it has to be set again after a change of
    // profile as well as of language.
    if (Visible() && welcomeMessage) welcomeMessage->text = Localization::LegacyLocalizationManager::Get("Veltrix.WelcomeMessage", {profile.name});
}
using Profiles::Views::ProfileView;
DESCRIBE(AvatarSelectionMenuView, ProfileView) { FIELDS(welcomeMessage, profileEditor) }
}
namespace Veltrix::AccountServices::Login::Controllers {
namespace Texts = Utilities::LoginAccessControllerExtensions;
using Localization::LegacyLocalizationManager;
using Nimbal::Backend::BackendException;
using Nimbal::Backend::BackendNetworkException;
using Profiles::Views::ProfileViewData;
namespace ProfileExtensions = Profiles::ProfileExtensions;

// ---- a class -------------------------------------------------------------------------------------------------------------
void JoinClassMenuController::Start()
{
    auto& services = Services();
    groupService = services.TryGet<Nimbal::Backend::UserBackend::IGroupService>();
    profileManager = services.TryGet<ISyncProfileManager>();
    userDialog = services.TryGet<UserDialog::IUserDialogManager>();
    userTypeManager = services.TryGet<IUserTypeManager>();
    // Without a view of the expected class there is nothing to listen to, and the services stay
    // unused.
    if (!Screen()) return;
    // The code arrives by reference but Join takes it by value: the coroutine outlives the event
    // and needs its own copy.
    Screen()->OnJoin.Add(this, [this](const std::string& code) { Detach(Join(code)); });
    // Going on without a class counts as done, and the profile stays as it is.
    Screen()->OnLater.Add(this, [this] { Complete(); });
}
Task<> JoinClassMenuController::Join(std::string code)
{
    // A short pause before the request; it ends early when the controller is destroyed, and then
    // nothing is sent.
    co_await Seconds(0.25f, cancellationTokenSource.Token());
    co_await ClassCodeValidation(code);
}
Task<JoinClassMenuController::Group> JoinClassMenuController::Find(std::string code, AnyProfile profile)
{
    auto token = cancellationTokenSource.Token();
    // A student joins with the code itself. For other users the code is looked up among the groups
    // the service lists for them, and the profile is added to the match by its id.
    if (userTypeManager->UserType() == UserType::Student) {
        auto joined = co_await groupService->JoinGroup(code, token);
        // An empty answer is turned into the same exception as an unknown code below, so Refuse
        // needs one case for both.
        if (!joined) throw InvalidClassCodeException(code);
        co_return joined;
    }
    auto classes = co_await groupService->GetGroupsInfo(token);
    auto meant = std::ranges::find(classes, code, [](auto& group) { return group->code; });
    if (meant == classes.end()) throw InvalidClassCodeException(code);
    auto id = (*meant)->id;
    co_return co_await groupService->AddStudentToGroup(profile->Id(), id, token);
}
Task<> JoinClassMenuController::ClassCodeValidation(std::string code)
{
    // Kept for after the handlers, since C++ allows no co_await inside a catch block and Refuse
    // has to wait for the dialog.
    std::exception_ptr failure;
    try {
        auto profile = profileManager->Current();
        // Ends in Refuse like other failures, with the general message, as it isn't about the
        // code.
        if (!profile) throw Failure("there is no profile to join a class");
        auto group = co_await Find(code, profile);
        ProfileViewData::Group entry(*group);
        auto held = ProfileExtensions::GetGroupViewDatas(*profile);
        // A class the profile already holds is not entered a second time, yet the screen completes
        // as after a new one.
        if (std::ranges::count(held, entry)) Log::Info("Is already a member of this group");
        else {
            // The profile gets a fresh entry with just id, name and code; the rest of what the
            // service sent is not taken over.
            auto joined = std::make_shared<Nimbal::Backend::UserBackend::GroupInfo>();
            joined->id = entry.id;
            joined->name = entry.name;
            joined->code = entry.code;
            ProfileExtensions::AddGroup(*profile, joined);
            profileManager->Update(profile);
        }
        Complete();
        co_return;
    } catch (const Cancelled&) { throw; }
    catch (...) { failure = std::current_exception(); }
    co_await Refuse(failure, code);
}
// A server's 401 is about the session; only the stand-ins, which send no answer, say so of a wrong code
static bool IsSessionRefused(const std::exception_ptr& failure)
{
    // No such answer in the failure gives a null pointer, which counts as not refused.
    auto* answer = FindFailure<ErrorStatus>(failure);
    return answer && answer->reply.status == 401;
}
// A 404 is a wrong code. A 401 is one too if no server answer came with it; with a real 401 answer
// this gives false, and so does a 500.
static bool MeansWrongCode(const BackendException& e, bool isSessionRefused) { return int(e.StatusCode) == 404 || (int(e.StatusCode) == 401 && !isSessionRefused); }
Task<> JoinClassMenuController::Refuse(std::exception_ptr failure, std::string code)
{
    // The ring stops at once, but the overlay stays until ReInitializeView below, so nothing can
    // be pressed behind the dialog.
    if (auto* view = Screen()) view->StopRing();
    bool isSessionRefused = IsSessionRefused(failure);
    UserDialog::DialogRequest request;
    request.title = LegacyLocalizationManager::Get("Veltrix.ClassCodeMenu.ClassCodeMessage");
    request.ok = Texts::TryAgain();
    // The general text is the default; the handlers below replace it where the cause is known and
    // log the failure where it isn't.
    request.message = Texts::SomethingWrong_Message();
    auto wrongCode = LegacyLocalizationManager::Get("Veltrix.ErrorMessage.InvalidClassCode") + " : " + code;
    // Thrown again just to sort it by type. The handlers are tried from top to bottom, so the
    // network case must stand before the general BackendException.
    try { std::rethrow_exception(failure); }
    catch (const InvalidClassCodeException&) { request.message = wrongCode; }
    catch (const BackendNetworkException&) {
        request.message = Texts::NoConnexion_Message();
        request.ok = Texts::Ok();
    }
    catch (const BackendException& e) { if (MeansWrongCode(e, isSessionRefused)) request.message = wrongCode; else Log::Failure(failure); }
    catch (...) { Log::Failure(failure); }
    auto answer = UserDialog::UserChoiceDialogExtension::RequestChoice(userDialog, request, cancellationTokenSource.Token());
    co_await Quietly(answer);
    // Asked for again, as the view may have gone while the dialog was open.
    if (auto* view = Screen()) view->ReInitializeView();
    // Passing true makes the check renew the session even if it looks valid here; with the delay
    // of 0 a refused user is logged out without a pause.
    if (isSessionRefused && !cancellationTokenSource.Token().IsCancelled()) Detach(Services().Get<LoginRefreshController>()->CheckLogoutRefresh(0, true));         // or no try would help
}
DESCRIBE(JoinClassMenuController, ScreenController) {}

// ---- a picture -----------------------------------------------------------------------------------------------------------
void AvatarSelectionMenuController::Start()
{
    profileManager = Services().TryGet<ISyncProfileManager>();
    profileAvatarBundle = Services().TryGet<Profiles::Views::ProfileAvatarBundle>();
    editor = Screen() ? Screen()->EditorView() : nullptr;
    // While an earlier choice is being saved the editor is waiting, and further presses are
    // dropped.
    if (editor) editor->onValidate.Add(this, [this](Profiles::Views::IProfileView& edited) { if (!editor->Waiting()) Detach(OnAvatarSelectionValidate(edited.Profile())); });
}
Task<> AvatarSelectionMenuController::Play(CancellationToken cancellationToken)
{
    // The profile gets a random avatar before the screen appears, so there is a picture to show
    // from the start; the child's choice replaces it later.
    if (auto profile = profileManager->Current(); profile && Screen()) {
        ProfileExtensions::SetAvatar(*profile, profileAvatarBundle->GetRandomAvatar()->name);
        auto data = ProfileExtensions::ToViewData(*profile, *profileAvatarBundle, false);
        Screen()->SetProfile(data);
        if (editor) {
            // Here the child picks a picture; the name can't be changed.
            editor->SetNameInputEnabled(false);
            editor->SetProfile(data);
        }
    }
    // Shows the screen and waits for Complete, so the data has to be set before this.
    co_await ScreenController::Play(cancellationToken);
}
Task<> AvatarSelectionMenuController::OnAvatarSelectionValidate(ProfileViewData chosen)
{
    // Looks for the profile that was edited, then for the current one; with neither there is
    // nothing to save and the screen stays open.
    auto profile = profileManager->Get(chosen.id);
    if (!profile) profile = profileManager->Current();
    if (!profile) co_return;
    // The choice comes first, then the avatar the profile already has, then a random one.
    auto avatar = chosen.avatar ? chosen.avatar : profileAvatarBundle->GetAvatar(ProfileExtensions::GetAvatar(*profile));
    if (!avatar) {
        Log::Error("BugFix: empty avatar selected " + profile->ToString());
        avatar = profileAvatarBundle->GetRandomAvatar();
    }
    // Copied, because the synchronization may hand back another profile and the choice must still
    // be known then.
    auto name = avatar->name;
    ProfileExtensions::SetAvatar(*profile, name);
    editor->SetWaiting(true);                              // nothing can be pressed: what is seen is what is sent
    // Ends with the controller or after 5 seconds, whichever comes first. The two are told apart
    // below: a timeout goes on, the end of the controller throws.
    auto patience = CancellationSource::Linked({cancellationTokenSource.Token()});
    patience.CancelAfter(5);                               // children want to play, however slow the network is
    try {
        // If this throws, nothing is assigned and profile is still the local one with the new
        // avatar.
        profile = co_await Tamboro::Profiles::Synchronization::ISyncProfileManagerExtensions::SynchronizedUpdate(profileManager, profile, patience.Token());
    } catch (...) { Log::Failure(std::current_exception()); }          // it is kept here, the next synchronization sends it
    if (editor) editor->SetWaiting(false);
    cancellationTokenSource.Token().ThrowIfCancelled();
    // The synchronized profile may name an avatar that the bundle doesn't have; then the choice is
    // written into it again.
    if (!profileAvatarBundle->GetAvatar(ProfileExtensions::GetAvatar(*profile))) {
        Log::Error("====> Avatar selected, profile " + profile->ToString() + ", avatar should not be null");
        ProfileExtensions::SetAvatar(*profile, name);
        profileManager->SetCurrent(profile);
    }
    // Also after a failed synchronization, so the local profile is updated before the flow goes
    // on.
    profileManager->Update(profile);
    Complete();
}
DESCRIBE(AvatarSelectionMenuController, ScreenController) {}
}
