/*
 * Runs the screen on which a grown-up manages the children. Created fetches the services, Start
 * fills the list and begins to listen, and Destroyed ends what could outlast the screen. The
 * profile manager holds the truth: making a child only adds it there, and the manager's event then
 * leads to RefreshList, which brings rows, order and buttons in line. Presses on a row go to
 * PerformProfileAction, which runs as a task of its own.
 */
#include "account/teacher/ProfileManagement.h"
#include "account/localization/ProfileLocaleManager.h"
#include "account/login/LoginAccessControllerExtensions.h"
#include "account/profiles/ProfileExtensions.h"
#include "account/teacher/TeacherModeViewController.h"
#include "account/utilities/SortedBy.h"
#include "engine/base/Hashes.h"
#include "engine/content/Types.h"
#include "engine/device/Input.h"
#include "foundation/widgets/Buttons.h"

namespace Veltrix::AccountServices::Profiles::Controller {
using Synchronization::View::ISynchronizationStatusView;
using Synchronization::View::SynchronizationStatusViewController;
using Views::IProfileView;

void ProfileManagementController::Created()
{
    auto& services = Services();
    settings = services.TryGet<Settings>();
    // Settings may be absent. The defaults then hold, with localProfilesEnabled false, and Start
    // hides the create button.
    if (!settings) settings = std::make_shared<Settings>();
    loginAccess = services.Get<Nimbal::LoginAccess::ILoginAccessController>();
    userDialog = services.Get<UserDialog::IUserDialogManager>();
    localeManager = services.Get<Nimbal::Glocalization::LocaleManager>();
    profileManager = services.Get<Tamboro::Profiles::Synchronization::ISyncProfileManager>();
    profileSynchronizerManager = services.Get<Tamboro::Synchronization::ISynchronizerManager<AnyProfile>>();
    stateManagers = services.Get<Installers::StateManagerFactory>();
    profileAvatarBundle = services.Get<Views::ProfileAvatarBundle>();
    analytics = services.Get<Analytics::IAnalytics>();
    spinner = services.Get<::Veltrix::Views::Spinners::SpinnerView>();
    transitioner = services.Get<Transitions::ITransitioner>();
    // May be absent too, so both here and in Destroyed it is tested before use.
    languages = services.TryGet<Localization::ProfileLocaleManager>();
    if (languages) languages->SpeakToTeacher(services.Get<TeacherAccess::TeacherMode>()->Language());      // whom he adds gets his language, too
}
void ProfileManagementController::Start()
{
    createProfileButton->object().SetActive(settings->localProfilesEnabled);
    // Children who are there already raise no event, so the first rows must come from this call.
    RefreshList();
    Utilities::WhenClicked(backButton, this, 0.25f, [this] { GoBack(); });
    Utilities::WhenClicked(createProfileButton, this, 0.25f, [this] { Create(); });
    // The task can outlive this call, so it gets its own handle to the row and its own copy of the
    // name instead of the two references.
    profileList->onProfileAction.Add(this, [this](Views::ProfileListItemView& row, const std::string& action) { Detach(PerformProfileAction(&row, action)); });
    importController->onProfileImport.Add(this, [this] {
        analytics->LogEvent("Import Profile");
        RefreshList();
    });
    loginAccess->OnCurrentUserChanged.Add(this, [this](const Nimbal::LoginAccess::User&) { RefreshList(); });
    // The manager is a shared service and can outlive this screen, so both subscriptions are kept
    // in changes for Destroyed to end.
    changes += profileManager->onAdded().Add(this, [this](const AnyProfile&) { RefreshList(); });
    changes += profileManager->onUpdated().Add(this, [this](const AnyProfile& profile) { OnUpdated(profile); });
}
void ProfileManagementController::Destroyed()
{
    changes.End();
    creating.End();
    CancelSynchronizations();
    if (languages) languages->SpeakToTeacher("");
    // An action that is still waiting may have put up the spinner, which is shared with other
    // screens and would stay after this one has gone.
    if (spinner) spinner->SetVisible(false, this);
}

// ---- the list ----------------------------------------------------------------------------------------------------------
static std::string FirstClassOf(const AnyProfile& profile)
{
    // A child in several classes is placed by the class whose name sorts first: one in "2B" and
    // "1A" counts as "1A". Without a class the key is empty, and front() isn't touched.
    auto groups = SortedBy(ProfileExtensions::GetGroups(*profile), [](auto& g) { return g->name; });
    return groups.empty() ? "" : groups.front()->name;
}
// Makes missing rows and puts all known children in order. A row that exists is kept with the data
// it shows, since new data comes through OnUpdated, and taking rows out is left to Forget.
void ProfileManagementController::RefreshList()
{
    // Sorting by name first and by class second gives names in order within each class, provided
    // that SortedBy keeps equal keys in their order. Cem of 1A, Ada of 2B and Ben of 1A become
    // Ada, Ben, Cem, and then Ben, Cem, Ada.
    auto byName = SortedBy(profileManager->Profiles(), [](auto& p) { return p->Nickname(); });
    int place = 0;
    for (auto& profile : SortedBy(byName, FirstClassOf)) {
        auto& id = profile->Id();
        auto& row = profileList->ContainsProfileItem(id) ? profileList->GetProfileItem(id) : profileList->CreateProfileItem(ProfileExtensions::ToViewData(*profile, *profileAvatarBundle, true));
        RefreshSynchronizationStatus(profile, row);
        row.object().PutAt(place++);
    }
    RefreshCapacity();
}
void ProfileManagementController::RefreshCapacity()
{
    int count = profileManager->Count();
    // With a capacity of 30, a count of 29 still leaves room and 30 doesn't. Making and importing
    // are barred together, as both add a profile.
    bool hasRoom = count < profileManager->Capacity();
    createProfileButton->interactable = hasRoom;
    importController->SetOn(hasRoom);
    if (profileCount) profileCount->text = count > 0 ? std::to_string(count) : "";
}
// One that is on this tablet only has nothing to send
void ProfileManagementController::RefreshSynchronizationStatus(const AnyProfile& profile, Views::ProfileListItemView& row)
{
    // The old controller goes first, so that two never drive the same status view, and a child who
    // is no longer online keeps none.
    CancelRefreshStatus(profile->Id());
    bool isOnline = ProfileExtensions::IsOnline(*profile);
    if (auto* action = row.GetAction("synchronize"); action && !isOnline) action->object().SetActive(false);
    auto* status = row.object().Below<ISynchronizationStatusView>(true);
    if (!status) return;
    status->SetVisible(isOnline);
    if (!isOnline) return;
    auto synchronizer = Tamboro::Synchronization::ISynchronizerManagerExtensions::GetOrCreate(*profileSynchronizerManager, profile);
    auto shown = std::make_unique<SynchronizationStatusViewController>(synchronizer, status);
    shown->Initialize();
    profileCancellationMap[profile->Id()] = std::move(shown);
}
// Renews the one row in place, without sorting again. The manager may also report a child who has
// no row, hence the first test.
void ProfileManagementController::OnUpdated(const AnyProfile& profile)
{
    if (!profileList->ContainsProfileItem(profile->Id())) return;
    auto& row = profileList->GetProfileItem(profile->Id());
    row.SetProfile(ProfileExtensions::ToViewData(*profile, *profileAvatarBundle, row.Interactable()));
}

// ---- a child that no account knows ---------------------------------------------------------------------------------------
void ProfileManagementController::Create()
{
    // A second tap while the form is open would empty it and subscribe twice, so that one
    // confirmation made two children.
    if (creatorView->Visible()) return;
    creatorView->SetProfile({});
    creatorView->SetVisible(true);
    creating += creatorView->onValidate.Add(this, [this](IProfileView& view) {
        // Both ways of closing drop the two handlers, so the next Create starts with none left
        // over.
        creating.Clear();
        creatorView->SetVisible(false);
        OnCreated(view.Profile());
    });
    creating += creatorView->onClose.Add(this, [this](IProfileView&) { creating.Clear(); });
}
void ProfileManagementController::OnCreated(const ViewData& made)
{
    auto profile = std::make_shared<Tamboro::Profiles::Profile>(Hashes::NewId(), made.name);
    if (made.avatar) ProfileExtensions::SetAvatar(*profile, made.avatar->name);
    ProfileExtensions::SetCulture(*profile, localeManager->CurrentLocaleUI()->CultureInfo());
    ProfileExtensions::AddLocalGroup(*profile);
    // Comes last, so that whoever hears of the new profile finds its picture, language and group
    // already set. The row is made by the onAdded handler from Start.
    profileManager->Add(profile);
}

// ---- the way out ------------------------------------------------------------------------------------------------------------
void ProfileManagementController::GoBack() { if (!std::exchange(leaves, true)) Detach(TeacherAccess::ChangeScene(transitioner, "MainMenu")); }
void ProfileManagementController::Frame() { if (Input::KeyWentDown(Key::Escape)) OnEscape(); }
// Each press undoes one layer: with a form open, the first press closes it and the second leaves
// the screen. An open dialog or a running import keeps the screen where it is.
void ProfileManagementController::OnEscape()
{
    if (userDialog->RequestCount() > 0) return;
    for (auto& editor : {creatorView, editorView}) if (editor->Visible()) return editor->Hide();
    if (!importController->Importing()) GoBack();
}
DESCRIBE(ProfileManagementController, Component) { FIELDS(importController, backButton, createProfileButton, profileCount, profileList, creatorView, editorView, removeProfileAudioClip) }
DESCRIBE(ProfileManagementControllerSettings) { FIELDS(localProfilesEnabled) }
}
