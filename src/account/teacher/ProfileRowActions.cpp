/*
 * Carries out what a grown-up asks of one row: editing, removing or synchronizing a child.
 * PerformProfileAction finds the profile and hands it to one of three tasks, which bar the pressed
 * button while they work. Editing changes the profile first and puts the old values back if
 * sending fails. Removing asks first, asks again if the cloud can't be reached, and touches the
 * row only once the profile is gone. Waits take the screen's token, so leaving the screen can end
 * them.
 */
#include "account/localization/LegacyLocalizationManager.h"
#include "account/login/LoginAccessControllerExtensions.h"
#include "account/profiles/ProfileExtensions.h"
#include "account/teacher/ProfileManagement.h"
#include "engine/base/Format.h"
#include "foundation/sound/SoundMgr.h"

// What the buttons of a row do
namespace Veltrix::AccountServices::Profiles::Controller {
using Localization::LegacyLocalizationManager;
using Tamboro::Profiles::Synchronization::ProfileSynchronizationException;
using UserDialog::UserChoiceDialogExtension::RequestChoice;
using Views::IProfileView;
namespace Sync = Tamboro::Profiles::Synchronization::ISyncProfileManagerExtensions;
static std::string Text(const char* key, const std::vector<Argument>& arguments = {}) { return LegacyLocalizationManager::Get(key, arguments); }

// A button that can't be pressed while its work goes on
struct Busy {
    Ref<Views::ProfileListItemActionView> action;
    // The destructor also runs when a task ends by an exception, so the button comes back on each
    // way out. Delete takes the row away while its Busy still lives, which is why the destructor
    // tests the button again.
    explicit Busy(Ref<Views::ProfileListItemActionView> a) : action(a) { if (action) action->SetOn(false); }
    // A copy would switch the button on as soon as the first of the two ended.
    Busy(const Busy&) = delete;
    ~Busy() { if (action) action->SetOn(true); }
};
bool ProfileManagementController::IsInnerNetwork(const std::exception_ptr& failure) { return Login::Utilities::LoginAccessControllerExtensions::IsConnectionLost(failure); }

Task<> ProfileManagementController::PerformProfileAction(Row row, std::string name)
{
    auto data = row->Profile();
    Action action = row->GetAction(name);
    // The row shows only a copy of the data, so the profile itself is looked up by id. It may have
    // left the manager since, and then there is nothing to do.
    auto profile = profileManager->Get(data.id);
    if (!profile) co_return;
    if (name == "edit") co_await Edit(data, action, profile);
    else if (name == "delete") co_await Delete(data, action, profile);
    else if (name == "synchronize") co_await Synchronize(action, profile);
}

// ---- another name, another picture -------------------------------------------------------------------------------------
Task<Views::ProfileViewData> ProfileManagementController::Edited(ViewData data)
{
    // The handlers hold copies that must stand for the same answer, or the wait below would never
    // end.
    Completion<ViewData> answer;
    Subscriptions listening;
    editorView->SetProfile(data);
    editorView->SetVisible(true);
    editorView->SetWaiting(false);
    editorView->SetNameInputEnabled(true);
    listening += editorView->onValidate.Add(this, [answer](IProfileView& view) mutable { answer.Set(view.Profile()); });
    // Closing the form ends the wait as cancelled. That reaches Edit as an exception, where it
    // counts as a change of mind and not as an error to show.
    listening += editorView->onClose.Add(this, [answer](IProfileView&) mutable { answer.Cancel(); });
    auto edited = co_await answer.Wait(Token());
    co_return edited;
}
Task<> ProfileManagementController::Edit(ViewData data, Action action, AnyProfile profile)
{
    // All rows share one editor, so a second edit must not take it over while the first is
    // waiting.
    if (editorView->Visible()) co_return;
    Busy busy(action);
    // Taken before anything changes, since these are the values to go back to on failure.
    std::string name = profile->Nickname(), avatar = ProfileExtensions::GetAvatar(*profile);
    bool isSent = false;
    // C++ allows no co_await inside a catch block, so the exception is carried out of it and the
    // dialog is shown further down.
    std::exception_ptr failure;
    try {
        auto editing = Edited(data);
        auto edited = co_await editing;
        editorView->SetVisible(false);
        spinner->SetVisible(true, this);
        profile->SetNickname(edited.name);
        if (edited.avatar) ProfileExtensions::SetAvatar(*profile, edited.avatar->name);
        // Set before sending, because a send that fails halfway may already have marked the
        // profile as changed. Closing the form leaves it false.
        isSent = true;
        auto sending = Sync::SynchronizedUpdate(profileManager, profile, Token());
        co_await sending;
    } catch (...) { failure = std::current_exception(); }
    if (editorView) editorView->SetVisible(false);
    spinner->SetVisible(false, this);
    if (!failure) co_return;

    // Reached only on failure. If "Ada" was renamed "Eve" and the cloud refuses, the name becomes
    // "Ada" again before the message appears. After a mere close, this sets the same values once
    // more.
    profile->SetNickname(name);
    ProfileExtensions::SetAvatar(*profile, avatar);
    if (isSent) profile->InternalUpdate();                 // or the next synchronization would send what was refused
    // The child may have been removed during the wait, and updating must not concern a profile
    // that the manager no longer has.
    if (profileManager->Contains(profile)) profileManager->Update(profile);
    if (FindFailure<Cancelled>(failure)) {
        Log::Info("Edit cancelled");
        co_return;
    }
    auto told = TellFailure(userDialog, Text("Veltrix.Profiles.Edit.Title"), failure, Token());
    co_await told;
}

// ---- off this tablet ------------------------------------------------------------------------------------------------------
Task<bool> ProfileManagementController::Confirmed(std::string title, std::string message, std::string yes)
{
    UserDialog::DialogRequest request{title, message, yes, Text("Veltrix.No")};
    auto asking = Quietly(RequestChoice(userDialog, request, Token()));
    auto answer = co_await asking;
    // A cancelled question counts as no. The order matters, as the value is read only when there
    // is an answer.
    co_return !answer.cancelled && *answer.value;
}
// A pupil of a class only leaves the tablet; a child that is nowhere else is gone, with its game
Task<> ProfileManagementController::Delete(ViewData data, Action action, AnyProfile profile)
{
    bool isOnline = ProfileExtensions::IsOnline(*profile);
    auto title = Text(isOnline ? "Veltrix.Profiles.TakeOff.Title" : "Veltrix.Profiles.Delete.Warn.Title");
    auto question = Text(isOnline ? "Veltrix.Profiles.TakeOff.Message" : "Veltrix.Profiles.Delete.Warn.Message", {data.name});
    auto asking = Confirmed(title, question, Text("Veltrix.Yes"));
    bool isSure = co_await asking;
    if (!isSure) co_return;
    co_await Seconds(0.3f, Token());

    Busy busy(action);
    // Removing takes at least a second in all, so that the spinner doesn't just flash: after 0.4
    // seconds of work the code below waits another 0.6, and after 1.5 it doesn't wait.
    float begin = Now();
    bool isGone = false;
    std::exception_ptr failure;
    auto removing = Removed(profile, title);
    // The failure is kept until the spinner is hidden and the buttons are renewed, then thrown on.
    // isGone stays false, so the row remains.
    try { isGone = co_await removing; } catch (...) { failure = std::current_exception(); }
    if (isGone) Forget(profile);
    if (!Token().IsCancelled() && Now() < begin + 1) co_await Seconds(begin + 1 - Now());
    spinner->SetVisible(false, this);
    // After a cancelled token the screen may be gone, with the widgets that this would change.
    if (!Token().IsCancelled()) RefreshCapacity();
    if (failure) std::rethrow_exception(failure);
}
// Gives true once the profile is removed and false if the grown-up gives up at the second
// question. Only synchronization failures lead to that question; others go through to Delete.
Task<bool> ProfileManagementController::Removed(AnyProfile profile, std::string title)
{
    std::shared_ptr<Tamboro::Profiles::Synchronization::State::IProfileStateManager> game;
    if (!ProfileExtensions::IsOnline(*profile)) game = stateManagers->Create(profile);
    bool isOutOfReach = false;
    spinner->SetVisible(true, this);
    auto removing = Sync::SynchronizedRemove(profileManager, profile, Token());
    try { co_await removing; } catch (const ProfileSynchronizationException&) { isOutOfReach = true; }
    if (isOutOfReach) {
        // Hidden for as long as the question stands, since now the screen waits for the grown-up
        // and not for the cloud.
        spinner->SetVisible(false, this);
        auto asking = Confirmed(title, Text("Veltrix.Profiles.Delete.Warn.DeleteNonSync", {profile->Nickname()}), Text("Veltrix.Profiles.Delete.Warn.DeleteAnyways"));
        bool isSure = co_await asking;
        if (!isSure) co_return false;
        // Removes it from the manager without the synchronized call that has just failed.
        profileManager->Remove(profile);
    }
    // Comes after the removal, so that a no to the second question leaves the saved game
    // untouched.
    if (game) {
        game->Delete();
        game->Dispose();
    }
    Log::Info(Format(isOutOfReach ? "===> deleted profile {0} from menu even if not synchronized" : "===> deleted profile {0} from menu", profile->ToString()));
    co_return true;
}
void ProfileManagementController::Forget(const AnyProfile& profile)
{
    // The controller drives a view inside the row, so it ends before the row does.
    CancelRefreshStatus(profile->Id());
    if (profileList && profileList->ContainsProfileItem(profile->Id())) profileList->RemoveProfileItem(profile->Id());
    if (removeProfileAudioClip) Duvorov::SoundMgr::PlaySoundOnCam(removeProfileAudioClip, 1);
    // If this leaves no current child, the first one remaining takes over. With nobody left there
    // is none, and front() isn't called on an empty list.
    if (!profileManager->Current() && profileManager->Count() > 0) profileManager->SetCurrent(AnyProfile(profileManager->Profiles().front()));
}

// ---- in step with the cloud, now ---------------------------------------------------------------------------------------------
Task<> ProfileManagementController::Synchronize(Action action, AnyProfile profile)
{
    Busy busy(action);
    auto running = profileManager->Synchronize(profile, Token());
    try {
        co_await running;
        // Skipped when synchronizing fails. That failure is only logged, without a dialog, and the
        // button can be pressed again.
        profileManager->Update(profile);
    } catch (const ProfileSynchronizationException& e) { Log::Info(std::string("Problem while synchronizing a profile from menu: ") + e.what()); }
}
}
