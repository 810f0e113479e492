/*
 * Runs the status menu, from choosing its size to filling it and acting on its buttons. The
 * selector picks a menu by teacher mode and user type and makes it visible. That change makes
 * StatusMenuUser fill all menus and, for anyone but a student, ask the server for the classes.
 * Each SetProfile reaches the dialogs through Refresh. Most buttons swap the menu for a dialog,
 * while leaving a profile and showing a single class's code go as events to the controller.
 */
#include "account/statusmenu/LoginAccessStatusMenuView.h"
#include "account/installers/AccountServicesScriptableInstaller.h"
#include "account/login/LoginAccessControllerExtensions.h"
#include "account/profiles/ProfileExtensions.h"
#include "cloud/profiles/ProfileAvatarBundle.h"
#include "cloud/profiles/SyncProfileManager.h"
#include "creatures/services/ScLoading.h"
#include "engine/device/Input.h"
#include "framework/commands/Commands.h"
#include <algorithm>

namespace Veltrix::AccountServices::StatusMenu::Views {
using Login::Controllers::UserType;

void LoginAccessButton::Start()
{
    View::Start();
    if (button) button->Clicked.Add(this, [this] { onClick(); });
}
DESCRIBE(LoginAccessButton, View) { FIELDS(button) }

void LoginAccessStatusMenuView::Start()
{
    View::Start();
    userTypeManager = Services().Get<Login::IUserTypeManager>();
    teacherMode = Services().Get<TeacherAccess::TeacherMode>();
    if (loginAccessButton) loginAccessButton->onClick.Add(this, [this] { OnOpen(); });
    // The new mode passed in is ignored, because FitFrame asks teacherMode itself.
    teacherMode->onTeacherModeChanged.Add(this, [this](bool) { FitFrame(); });
    if (closeButton) closeButton->Clicked.Add(this, [this] { SetVisible(false); });
    if (changeProfileButton) changeProfileButton->Clicked.Add(this, [this] { OnChangeProfile(); });
    if (displayClassCodeButton) displayClassCodeButton->Clicked.Add(this, [this] {
        // With exactly one class there is nothing to choose: the menu stays up under its waiting
        // view, and the controller hides both once the code dialog is there. With none or several,
        // the menu gives way to the list of classes.
        if (profile.groups.size() == 1) {
            DisplayWaitingView(true);
            return OnDisplayClassCode(profile.groups[0]);
        }
        SetVisible(false);
        if (classesListDialog) classesListDialog->SetVisible(true);
    });
    // The target is captured by value because the click comes long after this helper has returned.
    // A missing target merely closes the menu.
    auto lead = [this](const Ref<Button>& button, Ref<View> to) {
        if (button) button->Clicked.Add(this, [this, to] {
            SetVisible(false);
            if (to) to->SetVisible(true);
        });
    };
    lead(goToClassManagementButton, classManagementDialog);
    lead(goToAccountManagementButton, accountManagementDialog);
    lead(goToTeacherGuideButton, teacherGuideDialog);
    lead(joinNewClassButton, joinANewClassDialog);
    lead(applicationQuitButton, applicationQuitDialog);
    lead(logoutButton, logoutDialog);
    lead(settingMenuButton, settingsMenuView);
    lead(accessibilityMenuButton, accessibilityMenuView);
    // Remembers the layout the frame came with. This has to come before the FitFrame call at the
    // end, which writes these values back.
    if (frame) {
        initialFrameAnchorMin = frame->anchorMin;
        initialFrameAnchorMax = frame->anchorMax;
        initialFrameOffsetMin = frame->offsetMin;
        initialFrameOffsetMax = frame->offsetMax;
    }
    auto sessions = Services().TryGet<Tamboro::Profiles::Session::IProfileSessionManager>();
    // Asked once, at the start: without a running session there is no profile to leave and no
    // progress to reset.
    bool plays = sessions && Tamboro::Profiles::Session::IProfileSessionManagerExtensions::GetCurrent(*sessions);
    if (changeProfileButton) changeProfileButton->object().SetActive(plays);
    // Switches the button off but not on, so one that was already inactive stays so.
    if (settingMenuButton && (!settingsMenuView || !plays)) settingMenuButton->object().SetActive(false);
    FitFrame();
}
// A menu without a frame counts as having rows. With a frame, one active child is enough; if all
// are inactive, the selector treats the menu as not there.
bool LoginAccessStatusMenuView::HasRows() const { return !frame || std::ranges::any_of(frame->object().Children(), [](auto* row) { return row->IsActive(); }); }
// Skipped while the object is inactive in the tree, so a click on the login button does not open a
// menu that is switched off.
void LoginAccessStatusMenuView::OnOpen() { if (object().IsActiveInTree()) SetVisible(true); }
void LoginAccessStatusMenuView::Refresh()
{
    for (auto& dialog : {classManagementDialog, accountManagementDialog, teacherGuideDialog, applicationQuitDialog}) if (dialog) dialog->SetProfile(profile);
    // The list is held as a plain view, so the cast finds out whether it can take a profile; if
    // not, it is left alone.
    if (auto* list = dynamic_cast<ProfileView*>(classesListDialog.get())) list->SetProfile(profile);
}
void LoginAccessStatusMenuView::FitFrame()
{
    // The remembered layout is put back only in teacher mode and for users other than students. In
    // all other cases the frame stays as it is.
    if (!frame || userTypeManager->UserType() == UserType::Student || !teacherMode->Active()) return;
    frame->anchorMin = initialFrameAnchorMin;
    frame->anchorMax = initialFrameAnchorMax;
    frame->offsetMin = initialFrameOffsetMin;
    frame->offsetMax = initialFrameOffsetMax;
}
void LoginAccessStatusMenuView::LateFrame() { if (Visible() && Input::KeyWentDown(Key::Escape)) SetVisible(false); }
DESCRIBE(LoginAccessStatusMenuView, ProfileView)
{
    FIELDS(loginAccessButton, closeButton, displayClassCodeButton, changeProfileButton, goToClassManagementButton, goToAccountManagementButton, goToTeacherGuideButton, joinNewClassButton, logoutButton)
    FIELDS(settingMenuButton, accessibilityMenuButton, applicationQuitButton, classManagementDialog, accountManagementDialog, teacherGuideDialog, applicationQuitDialog, logoutDialog)
    FIELDS(waitingView, classesListDialog, joinANewClassDialog, accessibilityMenuView, settingsMenuView, frame)
}

void SettingMenuView::Start()
{
    View::Start();
    if (closeButton) closeButton->Clicked.Add(this, [this] { SetVisible(false); });
    // The reset hangs on the end of the button's timer, not on a click. The command is looked up
    // at that moment and may be missing, in which case nothing happens.
    if (resetProgression) resetProgression->TimerEnd.Add(this, [this](Utilities::TimedButton&) { if (auto reset = Services().TryGet<Commands::IResetProgressionCommand>()) Detach(reset->Execute()); });
}
void SettingMenuView::LateFrame() { if (Visible() && Input::KeyWentDown(Key::Escape)) SetVisible(false); }
DESCRIBE(SettingMenuView, View) { FIELDS(resetProgression, closeButton) }
}
namespace Veltrix::AccountServices::StatusMenu::Controllers {
using namespace Login::Utilities::LoginAccessControllerExtensions;
using Login::Controllers::UserType;
using Profiles::Views::ProfileViewData;

void LoginAccessStatusMenuSelector::Created()
{
    teacherMode = Services().Get<TeacherAccess::TeacherMode>();
    userTypeManager = Services().Get<Login::IUserTypeManager>();
}
LoginAccessStatusMenuView* LoginAccessStatusMenuSelector::Selected() const
{
    // Outside teacher mode everybody gets the small menu, teachers too. Inside it a teacher gets
    // the big one and any other user type the medium one.
    auto& menu = !teacherMode->Active() ? smallStatusMenu : userTypeManager->UserType() == UserType::Teacher ? bigStatusMenu : mediumStatusMenu;
    // If the chosen menu can't be used the result is null, not another size, and DisplayStatusMenu
    // then does nothing.
    return menu && menu->IsOn() && menu->object().IsActiveInTree() && menu->HasRows() ? menu.get() : nullptr;
}
DESCRIBE(LoginAccessStatusMenuSelector, Component) { FIELDS(bigStatusMenu, mediumStatusMenu, smallStatusMenu) METHOD(DisplayStatusMenu) }

void LoginAccessStatusMenuController::Start()
{
    profileSession = Services().TryGet<Tamboro::Profiles::Session::IProfileSessionManager>();
    if (!loginAccessStatusMenuView) return;
    loginAccessStatusMenuView->OnChangeProfile.Add(this, [this] { ChangeProfile(); });
    loginAccessStatusMenuView->OnDisplayClassCode.Add(this, [this](const ProfileViewData::Group& group) { Detach(DisplayClassCode(group)); });
}
void LoginAccessStatusMenuController::ChangeProfile()
{
    // Both the session manager and the current session may be missing; the menu then stays open
    // and nothing is quit.
    auto current = profileSession ? Tamboro::Profiles::Session::IProfileSessionManagerExtensions::GetCurrent(*profileSession) : nullptr;
    if (!current) return;
    loginAccessStatusMenuView->SetVisible(false);
    Detach(current->Quit());
}
Task<> LoginAccessStatusMenuController::DisplayClassCode(ProfileViewData::Group group)
{
    auto menu = loginAccessStatusMenuView;
    co_await Seconds(0.25f);
    if (classCodeDialogController) co_await classCodeDialogController->DisplayClassCode(group, Ref<nimbal::ViewSystem::View>(menu.get()));
    // The menu may have gone during the waits above, so it is tested again before use.
    if (!menu) co_return;
    // Hidden only now, when the code dialog has taken over. The menu was passed along as the view
    // to return to, so dismissing that dialog by the overlay or Escape shows it again.
    menu->SetVisible(false);
    // Takes back the waiting view that the click on the class code button put up.
    menu->DisplayWaitingView(false);
}
DESCRIBE(LoginAccessStatusMenuController, Component) { FIELDS(loginAccessStatusMenuView, classCodeDialogController) }

// IsOpen has already made sure that there is a view beside this component, so Get needs no test of
// its own.
void ClosesWithBackKey::LateFrame() { if (IsOpen() && Input::KeyWentDown(Key::Escape)) object().Get<nimbal::ViewSystem::View>()->SetVisible(false); }
DESCRIBE(ClosesWithBackKey, Component) {}
// Written anew in every frame, so an alpha set on this group elsewhere does not last.
void HidesBehindCurtain::Frame() { if (auto* group = object().Get<Group>()) group->alpha = Duvorov::ScLoading::loader ? 0 : 1; }
DESCRIBE(HidesBehindCurtain, Component) {}

void StatusMenuUser::Start()
{
    login = Services().Get<Nimbal::LoginAccess::ILoginAccessController>();
    userTypeManager = Services().Get<Login::IUserTypeManager>();
    groupService = Services().Get<Nimbal::Backend::UserBackend::IGroupService>();
    // Drops the former user's name and classes. As the list is then empty, Fill gathers the
    // classes from the local profiles again.
    login->OnCurrentUserChanged.Add(this, [this](const Nimbal::LoginAccess::User&) { user = {}; Fill(); });
    // The event comes for hiding as well, hence the test. Each opening first shows what is already
    // known and then asks the server, so the menu does not stand empty meanwhile.
    for (auto& menu : menus) if (menu) menu->OnVisibleChange.Add(this, [this](nimbal::ViewSystem::View& view) {
        if (!view.Visible()) return;
        Fill();
        if (userTypeManager->UserType() != UserType::Student) Detach(AskForClasses());
    });
    Fill();
}
void StatusMenuUser::Show(const ProfileViewData& data) { for (auto& menu : menus) if (menu) menu->SetProfile(data); }
// Until the server has answered: those of the children on this tablet
static std::vector<ProfileViewData::Group> ClassesOf(const Tamboro::Profiles::IProfileManager& profiles)
{
    std::vector<ProfileViewData::Group> all;
    // Classes without a code are left out, and one shared by several children is taken once: two
    // children in the same class give a single entry, at the place where it was first met.
    for (auto& profile : profiles.Profiles())
        for (auto& group : Profiles::ProfileExtensions::GetGroupViewDatas(*profile)) if (!group.code.empty() && !std::ranges::count(all, group)) all.push_back(group);
    return all;
}
void StatusMenuUser::Fill()
{
    auto profiles = Services().TryGet<Tamboro::Profiles::Synchronization::ISyncProfileManager>();
    auto bundle = Services().TryGet<Profiles::Views::ProfileAvatarBundle>();
    auto current = profiles ? profiles->Current() : nullptr;
    // A student with a current profile sees that profile, and the stored user stays untouched. If
    // the profile or the avatar bundle is missing, the account's own data is shown instead.
    if (userTypeManager->UserType() == UserType::Student && current && bundle) return Show(Profiles::ProfileExtensions::ToViewData(*current, *bundle, false));
    if (auto who = login->CurrentUser()) {
        user.id = who->Id();
        user.name = who->UserName();
    }
    // Local classes only fill an empty list, so that those already received from the server are
    // not replaced by them.
    if (profiles && user.groups.empty()) user.groups = ClassesOf(*profiles);
    Show(user);
}
Task<> StatusMenuUser::AskForClasses()
{
    // Opening the menu again replaces a question still under way. The source is renewed as well,
    // because the token of a cancelled one stays cancelled and would stop the new request too.
    asking.Cancel();
    asking = CancellationSource();
    auto token = asking.Token();
    user.trouble = "…";                                    // nobody knows yet whether there are any
    Show(user);
    std::vector<std::shared_ptr<Nimbal::Backend::UserBackend::GroupInfo>> classes;
    // A cancellation is passed on before the general handler can touch user.trouble, which by then
    // may belong to a newer question.
    try { classes = co_await groupService->GetGroupsInfo(token); }
    catch (const Cancelled&) { throw; }
    catch (const std::exception&) {
        Log::Warning("the classes could not be asked for: " + TextOf(std::current_exception()));
        // A lost connection gets its own message; every other failure shares the general one.
        user.trouble = IsConnectionLost(std::current_exception()) ? NoConnexion_Message() : SomethingWrong_Message();
        co_return Show(user);                              // those known from the last time stay
    }
    user.trouble.clear();
    // The old classes go only after the answer has arrived, so a failed request leaves them in
    // place. Each entry of the answer is dereferenced below and must not be null.
    user.groups.clear();
    for (auto& group : classes) user.groups.emplace_back(*group);
    Show(user);
}
DESCRIBE(StatusMenuUser, Component) { FIELDS(menus) }
}
