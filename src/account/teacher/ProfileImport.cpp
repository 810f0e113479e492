/*
 * Shows the pupils of a teacher's classes and adds the chosen ones to the profiles on this device.
 * The controller opens the panel, fetches the groups, turns them into records and fills the panel;
 * the panel sends back the records to import. Fetch and import share one cancellation source, so
 * starting either ends the one before. An import closes the panel, adds the children one after
 * another behind a spinner, and announces its end once the component's own token has survived it.
 */
#include "account/teacher/ProfileImport.h"
#include "account/localization/LegacyLocalizationManager.h"
#include "account/login/LoginAccessControllerExtensions.h"
#include "account/profiles/ProfileExtensions.h"
#include "account/utilities/SortedBy.h"
#include "engine/content/Types.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "foundation/widgets/Buttons.h"

namespace Veltrix::AccountServices::Profiles::Views {
using Localization::LegacyLocalizationManager;

// ---- the panel -------------------------------------------------------------------------------------------------------
void ProfileImportView::Start()
{
    View::Start();
    backendSettings = Services().TryGet<Backend::BackendSettings>();
    settings = Services().TryGet<ProfileImportSettings>();
    // The defaults stand in, since the mode below and Address() read the settings without a test.
    if (!settings) settings = std::make_shared<ProfileImportSettings>();
    bool isMultiple = settings->importMode == ProfileImportMode::Multiple;
    // Changed in a copy and handed back, because SetSetting also passes the new values on to the
    // inner list.
    auto list = profileList->Setting();
    list.listSettings.profileListItemPrefab = isMultiple ? viewSettings.importMultipleItemPrefab : viewSettings.importSingleItemPrefab;
    profileList->SetSetting(list);
    // In single mode a row's own button imports just that child, sent as a list of one; in
    // multiple mode the common button sends all that are ticked.
    if (!isMultiple) profileList->onProfileAction.Add(this, [this](ProfileListItemView& row, const std::string& action) { if (action == "import") onProfileImport({row.Profile()}); });
    if (importMultiple) {
        importMultiple->object().SetActive(isMultiple);
        Utilities::WhenClicked(importMultiple, this, 0.2f, [this] { onProfileImport(Chosen()); });
    }
    if (linkDisplay) linkDisplay->text = Address();
    if (link) Utilities::WhenClicked(link, this, 0.1f, [this] { OpenLink(); });
    SetViewState(State::Waiting);
}
std::string ProfileImportView::Address() const
{
    auto address = (backendSettings ? backendSettings->host : "") + "/" + settings->importPath;
    return address.starts_with("https://") ? address : "https://" + address;
}
void ProfileImportView::OpenLink()
{
    // Told first, so that the controller knows of the visit before the browser takes the focus.
    onLinkOpened();
    Device::OpenAddress(Address());
}
void ProfileImportView::SetViewState(State to)
{
    state = to;
    if (waiting) waiting->SetVisible(state == State::Waiting);
}
std::vector<ProfileViewData> ProfileImportView::Chosen() const
{
    auto chosen = profileList->Profiles();
    // Children who are here already are shown ticked but blocked, so the tick alone doesn't mean
    // that they were chosen.
    std::erase_if(chosen, [](auto& p) { return !p.selected || !p.interactable; });
    return chosen;
}
void ProfileImportView::Frame()
{
    if (!Visible()) return;
    size_t count = Chosen().size();
    if (importMultiple) importMultiple->interactable = count > 0;
    if (importCount) importCount->text = count > 0 ? LegacyLocalizationManager::Get("Veltrix.Profiles.AddCount", {int(count)}) : LegacyLocalizationManager::Get("Veltrix.Profiles.Add");
    auto list = profileList->Setting();
    // While the answer is awaited an empty list means nothing, so the message about it is held
    // back until then.
    list.listSettings.emptyMessageEnabled = state != State::Waiting;
    profileList->SetSetting(list);
}
using ImportViewSettings = ProfileImportViewSettings;
DESCRIBE(ProfileImportSettings) { FIELDS(importMode, importPath) }
DESCRIBE(ImportViewSettings) { FIELDS(importSingleItemPrefab, importMultipleItemPrefab) }
DESCRIBE(ProfileImportView, View) { FIELDS(viewSettings, profileList, importMultiple, importCount, waiting, link, linkDisplay) METHOD(OpenLink) }
}

namespace Veltrix::AccountServices::Profiles::Controller {
using Localization::LegacyLocalizationManager;
using UserDialog::DialogRequest;
using UserDialog::UserChoiceDialogExtension::RequestChoice;
using Views::ProfileViewData;
using State = Views::ProfileImportView::State;
namespace Texts = Login::Utilities::LoginAccessControllerExtensions;

Task<> TellFailure(Dialogs userDialog, std::string title, std::exception_ptr why, CancellationToken token)
{
    // A lost connection gets its own text and picture and is not logged as a failure.
    bool isOffline = Texts::IsConnectionLost(why);
    if (!isOffline) Log::Failure(why);
    DialogRequest request{std::move(title), isOffline ? Texts::NoConnexion_Message() : Texts::SomethingWrong_Message(), Texts::Ok(), "", false, isOffline ? "Pictures/Account/note-torn" : ""};
    auto answered = Quietly(RequestChoice(std::move(userDialog), std::move(request), std::move(token)));
    co_await answered;
}
static std::string Title() { return LegacyLocalizationManager::Get("Veltrix.Profiles.ImportButton"); }

// ---- which pupils there are --------------------------------------------------------------------------------------------
void ProfileImportController::Created()
{
    auto& services = Services();
    groupService = services.Get<Nimbal::Backend::UserBackend::IGroupService>();
    userDialog = services.Get<UserDialog::IUserDialogManager>();
    profileManager = services.Get<Tamboro::Profiles::Synchronization::ISyncProfileManager>();
    synchronizers = services.Get<Tamboro::Synchronization::ISynchronizerManager<AnyProfile>>();
    localeManager = services.Get<Nimbal::Glocalization::LocaleManager>();
    spinnerView = services.Get<::Veltrix::Views::Spinners::SpinnerView>();
    profileAvatarBundle = services.Get<Views::ProfileAvatarBundle>();
}
void ProfileImportController::Start()
{
    Utilities::WhenClicked(importLaunchButton, this, 0.1f, [this] { Detach(LaunchImportView()); });
    // Only remembered here: Focused() turns it into a refresh when the teacher comes back, and
    // Frame() carries that out.
    importView->onLinkOpened.Add(this, [this] { visitsSite = true; });
}
CancellationToken ProfileImportController::Renew()
{
    // The former fetch or import is cancelled before its source is replaced. The new source is
    // linked to the component's token, so that it ends with the component too.
    cancellation.Cancel();
    cancellation = CancellationSource::Linked({Token()});
    return cancellation.Token();
}
Task<> ProfileImportController::LaunchImportView()
{
    if (Importing()) co_return;
    isOpen = true;
    // A refresh asked for earlier is dropped, since the fetch below brings fresh groups anyway.
    refresh = false;
    importView->SetVisible(true);
    // Closing the panel from outside stops the fetch and clears up. The panel is hidden by then,
    // hence SetDown(false).
    listening += importView->OnVisibleChange.Add(this, [this](nimbal::ViewSystem::View& view) {
        if (view.Visible()) return;
        cancellation.Cancel();
        Detach(SetDown(false));
    });
    listening += importView->onProfileImport.Add(this, [this](const std::vector<ProfileViewData>& records) { Detach(Import(records)); });
    Detach(GetGroups());
}
static std::vector<ProfileViewData> RecordsOf(const std::vector<AnyGroup>& groups, const Tamboro::Profiles::IProfileManager& here)
{
    std::vector<ProfileViewData> records;
    for (auto& group : groups) for (auto& student : group->profiles) {
        // A child in two classes gets one record: the first class inserts it, the second finds it
        // by id and only adds its group.
        auto known = std::ranges::find(records, student->Id(), &ProfileViewData::id);
        bool isHere = ProfileExtensions::ContainsProfile(here, student->Id());
        // Who is here already starts as selected and not interactable, the others the opposite
        // way.
        if (known == records.end()) known = records.insert(known, {student->Id(), student->UserName(), nullptr, isHere, !isHere, {}});
        known->groups.emplace_back(*group);
    }
    return SortedBy(std::move(records), [](auto& r) { return r.name; });
}
Task<> ProfileImportController::GetGroups()
{
    auto token = Renew();
    importView->SetViewState(State::Waiting);
    // Kept until after the catch, because a cancelled fetch may end in an exception too and must
    // be sorted out before anyone is told of a failure.
    std::exception_ptr failure;
    try {
        auto groups = co_await groupService->GetGroupsInfo(token);
        // An answer that arrives in spite of the cancelling must not fill the list.
        token.ThrowIfCancelled();
        importView->Populate(RecordsOf(groups, *profileManager));
    } catch (...) { failure = std::current_exception(); }
    if (token.IsCancelled()) {                             // a newer one asks, or nobody wants to know any more
        Log::Info("The import operation was cancelled");
        // The state stays untouched: a newer fetch has already set it to Waiting.
        co_return;
    }
    importView->SetViewState(State::Ready);
    if (!failure) co_return;
    Detach(SetDown(true));
    Detach(TellFailure(userDialog, Title(), failure, Token()));
}
void ProfileImportController::RefreshGroups()
{
    // The old rows go at once, so none of them can be chosen while the new answer is on its way.
    importView->Clear();
    Detach(GetGroups());
}
Task<> ProfileImportController::SetDown(bool setVisible)
{
    // Must come before the hiding below. The visibility handler would otherwise cancel the very
    // import that closes the panel.
    listening.Clear();
    importView->Clear();
    if (setVisible) importView->SetVisible(false);
    co_await EndOfFrame();                                 // the key that closed the panel shall not leave the screen
    // Until here Importing() holds, so the panel can't be launched again in the frame that closed
    // it.
    isOpen = false;
}
// An open dialog keeps the key for itself. Hiding the panel sets off the handler from
// LaunchImportView, which does the rest.
void ProfileImportController::OnEscape() { if (userDialog->RequestCount() == 0 && importView->Visible()) importView->SetVisible(false); }
void ProfileImportController::Frame()
{
    // The request is used up even when the panel is closed, so it doesn't linger until the next
    // opening.
    if (std::exchange(refresh, false) && isOpen && importView->Visible()) RefreshGroups();
    if (Input::KeyWentDown(Key::Escape)) OnEscape();
}
// A desktop pauses nothing while its browser is in front
void ProfileImportController::Focused(bool focused) { if (focused && std::exchange(visitsSite, false)) refresh = true; }
void ProfileImportController::Destroyed()
{
    cancellation.Cancel();
    if (spinnerView) spinnerView->SetVisible(false, this);
}

// ---- bringing them here ----------------------------------------------------------------------------------------------------
Task<> ProfileImportController::Import(std::vector<ProfileViewData> records)
{
    auto token = Renew();
    // Raised before the panel goes down, so that Importing() has no gap when isOpen falls.
    isAdding = true;
    Detach(SetDown(true));
    float begin = Now();
    spinnerView->SetVisible(true, this);
    importView->SetViewState(State::Waiting);
    co_await AddAll(std::move(records), token);
    // Work begun at 10 and done at 10.3 waits another 0.7 seconds; work that took a second or
    // longer doesn't wait.
    if (!token.IsCancelled() && Now() < begin + 1) co_await Seconds(begin + 1 - Now());    // or it would only flicker
    // Asks the component's token, not the import's: after a mere cancelling the spinner must still
    // go and isAdding must still fall.
    if (Token().IsCancelled()) co_return;
    spinnerView->SetVisible(false, this);
    importView->SetViewState(State::Ready);
    isAdding = false;
    onProfileImport();
}
// What goes wrong is told once. The others are tried all the same, unless the network is gone.
Task<> ProfileImportController::AddAll(std::vector<ProfileViewData> records, CancellationToken token)
{
    bool isTold = false, wasLost = false;
    for (auto& record : records) {
        // Skipped before the room is checked, so a child who is here already never brings up the
        // message about a full device.
        if (ProfileExtensions::ContainsProfile(*profileManager, record.id)) continue;
        // Checked anew for each child: with three chosen and room for two, two are added and the
        // third ends the import with the message.
        if (profileManager->Count() >= profileManager->Capacity()) {
            DialogRequest request{Title(), LegacyLocalizationManager::Get("Veltrix.Profiles.NoRoom", {profileManager->Capacity()}), Texts::Ok(), ""};
            // Uses the component's token, so the message doesn't depend on the import that raised
            // it.
            if (!isTold) Detach(Quietly(RequestChoice(userDialog, request, Token())));
            co_return;
        }
        std::exception_ptr failure;
        auto adding = Add(record, token);
        try { co_await adding; } catch (...) { failure = std::current_exception(); }
        if (token.IsCancelled()) co_return;
        if (!failure) continue;
        if (!std::exchange(isTold, true)) Detach(TellFailure(userDialog, Title(), failure, Token()));
        // The first lost connection lets the next child be tried; the second one ends the import,
        // even if a child in between succeeded.
        if (Texts::IsConnectionLost(failure) && std::exchange(wasLost, true)) co_return;
    }
}
Task<> ProfileImportController::Add(ProfileViewData record, CancellationToken token)
{
    auto profile = std::make_shared<Tamboro::Profiles::Profile>(record.id, record.name);
    ProfileExtensions::SetAvatar(*profile, ProfileExtensions::FreeAvatar(*profileManager, *profileAvatarBundle)->name);
    ProfileExtensions::SetCulture(*profile, localeManager->CurrentLocaleUI()->CultureInfo());
    try { co_await Tamboro::Profiles::Synchronization::ISyncProfileManagerExtensions::SynchronizedAdd(profileManager, profile, token); }
    catch (...) {
        synchronizers->Replace(profile);                   // or it would go on fetching the game of a child that isn't here
        // Passed on, so that AddAll can tell of it and decide whether to continue.
        throw;
    }
}
DESCRIBE(ProfileImportController, Component) { FIELDS(importLaunchButton, importView) }
}
