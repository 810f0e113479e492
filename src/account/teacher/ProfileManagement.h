/*
 * Declares the controller behind the management screen, whose code is split into the list with the
 * making of children and the tasks started from a row. Both halves share the profile manager, the
 * list and the map of status controllers. The tasks wait for people and for the network, so they
 * take their arguments by value and must expect widgets to have gone when they go on.
 */
#pragma once
#include "account/installers/Installers.h"
#include "account/profiles/ProfileEditor.h"
#include "account/profiles/SynchronizationStatusView.h"
#include "account/teacher/ProfileImport.h"
#include "backend/loginaccess/LoginAccessController.h"
#include "framework/analytics/Analytics.h"
#include "framework/scenes/Transitioners.h"

namespace Veltrix::AccountServices::Localization { class ProfileLocaleManager; }
namespace Veltrix::AccountServices::Profiles::Controller {
// The screen on which a grown-up sees who is on this tablet, adds children and takes them off
class ProfileManagementController : public Component {
    DESCRIBED(ProfileManagementController)
public:
    using Settings = ProfileManagementControllerSettings;
    void RefreshList();
    void RefreshCapacity();
    void Created() override;
    void Start() override;
    void Frame() override;
    void Destroyed() override;
private:
    using Row = Ref<Views::ProfileListItemView>;
    using Action = Ref<Views::ProfileListItemActionView>;
    using ViewData = Views::ProfileViewData;
    void RefreshSynchronizationStatus(const AnyProfile& profile, Views::ProfileListItemView& row);
    // The map owns the controllers, so erasing an entry destroys its controller. An id without an
    // entry does no harm.
    void CancelRefreshStatus(const std::string& id) { profileCancellationMap.erase(id); }
    void CancelSynchronizations() { profileCancellationMap.clear(); }
    static bool IsInnerNetwork(const std::exception_ptr& failure);
    void OnUpdated(const AnyProfile& profile);
    void OnEscape();
    void GoBack();
    void Create();
    void OnCreated(const ViewData& made);

    // What the buttons of a row do
    Task<> PerformProfileAction(Row row, std::string action);
    // The action may be null in these three, when the row has no button of that name.
    Task<> Edit(ViewData data, Action action, AnyProfile profile);
    Task<> Delete(ViewData data, Action action, AnyProfile profile);
    Task<> Synchronize(Action action, AnyProfile profile);
    Task<ViewData> Edited(ViewData data);
    Task<bool> Confirmed(std::string title, std::string message, std::string yes);
    Task<bool> Removed(AnyProfile profile, std::string title);
    void Forget(const AnyProfile& profile);

    // Not null once Created has run, as defaults stand in for missing settings.
    std::shared_ptr<Settings> settings;
    std::shared_ptr<Nimbal::LoginAccess::ILoginAccessController> loginAccess;
    Dialogs userDialog;
    std::shared_ptr<Nimbal::Glocalization::LocaleManager> localeManager;
    std::shared_ptr<Localization::ProfileLocaleManager> languages;
    std::shared_ptr<Tamboro::Profiles::Synchronization::ISyncProfileManager> profileManager;
    std::shared_ptr<Tamboro::Synchronization::ISynchronizerManager<AnyProfile>> profileSynchronizerManager;
    std::shared_ptr<Installers::StateManagerFactory> stateManagers;
    std::shared_ptr<Views::ProfileAvatarBundle> profileAvatarBundle;
    std::shared_ptr<Analytics::IAnalytics> analytics;
    std::shared_ptr<::Veltrix::Views::Spinners::SpinnerView> spinner;
    std::shared_ptr<Transitions::ITransitioner> transitioner;
    Ref<ProfileImportController> importController;
    Ref<Button> backButton, createProfileButton;
    // Optional: RefreshCapacity leaves the number out when there is no such text.
    Ref<TextWidget> profileCount;
    Ref<Views::ProfileListView> profileList;
    Ref<Views::ProfileEditorView> creatorView, editorView;
    std::shared_ptr<Clip> removeProfileAudioClip;
    // Has entries only for online profiles whose row contains a status view.
    std::map<std::string, std::unique_ptr<Synchronization::View::SynchronizationStatusViewController>> profileCancellationMap;         // by profile
    // The first lasts from Start to Destroyed, the second only while the form for a new child is
    // open.
    Subscriptions changes, creating;
    // Set by the first GoBack and not reset, so that tapping back and pressing Escape together
    // start just one change of scene.
    bool leaves = false;
};
}
