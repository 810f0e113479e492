/*
 * Declares a panel of pupils to import and the controller that drives it. The panel only displays
 * records and raises events; the fetching, adding and telling of failures lie with the controller,
 * which listens to the panel while it is open. Services are taken in Created(), before Start() or
 * a launch needs them. Wishes to fetch again are only noted as flags and acted upon in Frame().
 */
#pragma once
#include "account/backend/BackendSettings.h"
#include "account/teacher/ProfileList.h"
#include "account/teacher/ProfileManagementSettings.h"
#include "cloud/profiles/ProfileAvatarBundle.h"
#include "cloud/profiles/SyncProfileManager.h"
#include "framework/localization/Locales.h"
#include "framework/views/Spinners.h"
#include "menus/dialogs/IUserDialogManager.h"

// Brings the pupils of a class to this tablet
namespace Veltrix::AccountServices::Profiles::Views {
// The import mode decides which of the two becomes the row of the list.
struct ProfileImportViewSettings { std::shared_ptr<Template> importSingleItemPrefab, importMultipleItemPrefab; };

// Its settings are filled in Start(), and Address() relies on them, so the link can't be opened
// before that.
class ProfileImportView : public View {
    DESCRIBED(ProfileImportView)
public:
    // Waiting shows the waiting view and holds back the message about an empty list; it doesn't
    // block the buttons.
    enum class State { Ready, Waiting };
    Event<const std::vector<ProfileViewData>&> onProfileImport;
    Event<> onLinkOpened;
    State ViewState() const { return state; }
    void SetViewState(State to);
    void Populate(std::vector<ProfileViewData> records) { profileList->Populate(std::move(records)); }
    void Clear() { profileList->Clear(); }
    std::vector<ProfileListItemView*> ProfileItems() const { return profileList->ProfileItems(); }
    void OpenLink();
    void Start() override;
    void Frame() override;
private:
    std::string Address() const;                           // of the page with the classes
    std::vector<ProfileViewData> Chosen() const;
    // May be null; the address is then built with an empty host.
    std::shared_ptr<Backend::BackendSettings> backendSettings;
    std::shared_ptr<ProfileImportSettings> settings;
    ProfileImportViewSettings viewSettings;
    Ref<ProfileMultiList> profileList;
    Ref<Button> importMultiple;
    Ref<TextWidget> importCount;
    State state = State::Ready;
    Ref<View> waiting;
    Ref<Button> link;
    Ref<TextWidget> linkDisplay;
};
}
namespace Veltrix::AccountServices::Profiles::Controller {
using Dialogs = std::shared_ptr<UserDialog::IUserDialogManager>;
using Tamboro::Profiles::AnyProfile;
// Says what went wrong, by its cause
Task<> TellFailure(Dialogs userDialog, std::string title, std::exception_ptr why, CancellationToken token);

// While it is off, because the tablet is full, the panel can't be opened
class ProfileImportController : public Component {
    DESCRIBED(ProfileImportController)
public:
    Event<> onProfileImport;                               // at the end of each import
    // Two flags, because they overlap: the panel closes when an import begins, while the adding
    // goes on for some time after.
    bool Importing() const { return isOpen || isAdding; }
    Task<> LaunchImportView();
    // Cancels the fetch or import before it, and a fetch that was itself cancelled leaves the
    // panel's state alone.
    Task<> GetGroups();
    void RefreshGroups();
    Task<> Import(std::vector<Views::ProfileViewData> records);
    // True hides the panel as well; false is for one that is hidden already.
    Task<> SetDown(bool setVisible);
    void OnEscape();
    void Created() override;
    void Start() override;
    void Enabled() override { if (importLaunchButton) importLaunchButton->interactable = true; }
    void Disabled() override { if (importLaunchButton) importLaunchButton->interactable = false; }
    void Frame() override;
    // Set whether or not the panel is open: Frame() drops the wish if it isn't.
    void Paused(bool paused) override { if (!paused) refresh = true; }
    void Focused(bool focused) override;
    void Destroyed() override;
private:
    CancellationToken Renew();
    // Throws when the adding fails; AddAll catches that and goes on to the next child.
    Task<> Add(Views::ProfileViewData record, CancellationToken token);
    Task<> AddAll(std::vector<Views::ProfileViewData> records, CancellationToken token);
    std::shared_ptr<Nimbal::Backend::UserBackend::IGroupService> groupService;
    Dialogs userDialog;
    std::shared_ptr<Tamboro::Profiles::Synchronization::ISyncProfileManager> profileManager;
    std::shared_ptr<Tamboro::Synchronization::ISynchronizerManager<AnyProfile>> synchronizers;
    std::shared_ptr<Nimbal::Glocalization::LocaleManager> localeManager;
    std::shared_ptr<::Veltrix::Views::Spinners::SpinnerView> spinnerView;
    std::shared_ptr<Views::ProfileAvatarBundle> profileAvatarBundle;
    Ref<Button> importLaunchButton;
    Ref<Views::ProfileImportView> importView;
    Subscriptions listening;                               // to the open panel
    // The first is a wish that Frame() uses up, the second lasts from opening the link until the
    // focus returns.
    bool refresh = false, visitsSite = false;
    bool isOpen = false, isAdding = false;
    CancellationSource cancellation;                       // of the present fetch or import
};
}
