/*
 * Declares the screen on which a child is picked or made: picture buttons in a list, a form for
 * the nickname, and a controller that has references to both views and shares the profile manager.
 * Clicks and validated names leave the button and the views as events that carry ProfileViewData,
 * so these need no profile of the manager; the controller is the one that deals in AnyProfile, and
 * announces it in OnProfileLaunched. Its Manager is given from outside. The analytics component at
 * the end holds a reference to that controller.
 */
#pragma once
#include "cloud/profiles/ProfileAvatarBundle.h"
#include "cloud/profiles/SyncProfileManager.h"
#include "engine/content/Content.h"
#include "family/dialogs/UserChoiceDialogExtension.h"
#include "foundation/touch/IHasBackKey.h"
#include "framework/views/View.h"

namespace Veltrix::Analytics { struct IAnalytics; }
namespace TamboroFamily::Profiles::View { class TamboroAccountManagementViewController; }

// Who is playing? Each child of the family has a bag with a picture on the line
namespace TamboroFamily::Profiles::View {
using Tamboro::Profiles::AnyProfile;
using Tamboro::Profiles::Synchronization::ISyncProfileManager;

struct ProfileViewData { std::string id, nickname; };      // no id: one that is being made

class GameProfileButton : public Component {
    DESCRIBED(GameProfileButton)
public:
    Event<const ProfileViewData&> OnClicked;
    // The reference is to the button's own field: copy it if it must outlast the next SetProfile
    // or the button itself.
    const ProfileViewData& Profile() const { return profile; }
    void SetProfile(ProfileViewData to);
    void Start() override;
    Ref<ImageWidget> picture;                              // by the child's id: nobody has to read
private:
    ProfileViewData profile;
    Ref<Button> button;
    Ref<TextWidget> text;
};

class GameProfileListView : public nimbal::ViewSystem::View {
    DESCRIBED(GameProfileListView)
public:
    Event<const ProfileViewData&> OnGameProfileClicked;
    Event<> OnGameProfileCreationRequest;
    // A plain field, like places: writing to it redraws nothing by itself, while SetProfiles calls
    // Refresh.
    bool creationEnabled = true;
    int places = 10;                                       // and more if the family has more children
    const std::vector<ProfileViewData>& Profiles() const { return profiles; }
    // Replaces the whole list and adds nothing to the old one. An empty list goes on to Refresh
    // like any other.
    void SetProfiles(std::vector<ProfileViewData> to) { profiles = std::move(to); Refresh(); }
    void Refresh();
    void Start() override;
    void LateFrame() override;
private:
    void Arrange();
    void Fill(size_t place);
    std::shared_ptr<Template> gameProfileLaunchButtonPrefab, gameProfileCreateButtonPrefab, linePrefab;
    std::shared_ptr<Veltrix::AccountServices::Profiles::Views::ProfileAvatarBundle> pictures;
    Ref<WidgetRect> content;
    std::vector<Ref<SceneObject>> slots, lines;
    std::vector<ProfileViewData> profiles;
    Vector2 arrangedFor;
};

class GameProfileCreatorView : public nimbal::ViewSystem::View, public Veltrix::Duvorov::IHasBackKey {
    DESCRIBED(GameProfileCreatorView)
public:
    Event<const ProfileViewData&> OnGameProfileValidated;
    Event<> OnGameProfileCancelled;
    // The check of the reference lets this, FocusInput and SetCancellable be called while their
    // widget isn't bound: nothing happens then.
    void ClearInput() { if (input) input->SetText(""); }
    void FocusInput() { if (input) input->Focus(); }
    bool IsValidNickName(const std::string& nickname) const;
    void SetCancellable(bool can) { if (cancel) cancel->object().SetActive(can); }
    // The answer is read from the visibility itself, so there is no second flag that could get out
    // of step with it.
    bool IsOpen() const override { return Visible(); }
    void Start() override;
    void Frame() override;
    void LateFrame() override;
    Routine SetVisibleAnimation(bool visible) override;
private:
    void Validate();
    Ref<TextField> input;
    Ref<Button> validate, cancel;
    int nicknameMaxLength = 0;
    std::string lastInputText;
};

class GameProfileManagementViewController : public Component {
    DESCRIBED(GameProfileManagementViewController)
public:
    Event<const AnyProfile&> OnProfileLaunched;
    Event<> OnProfileCreated;
    std::shared_ptr<ISyncProfileManager> Manager;
    Task<> Refresh(CancellationToken cancellationToken = {});
    void Close();
    void Start() override;
private:
    void Show();
    void Follow();
    void Choose(const ProfileViewData& chosen);
    void SetProfileCreatorActive(bool active);
    // The name comes by value, as in FindLost: a task can go on after the caller's string is gone.
    Task<> CreateProfileAsync(std::string nickname);
    Task<AnyProfile> FindLost(std::string nickname, CancellationToken token);
    void SetSpinner(bool visible);
    // Returns a list of its own, which can be moved into SetProfiles.
    std::vector<ProfileViewData> Data() const;
    Ref<GameProfileListView> gameProfileListView;
    Ref<GameProfileCreatorView> gameProfileCreatorView;
    Ref<SceneObject> titleFirstUser, titleReturningUser;
    Ref<nimbal::ViewSystem::View> spinner, spinnerSmall;
    Ref<TamboroAccountManagementViewController> accountManagement;
    bool refreshOnStart = false, offlineMode = false, autoSelectNewlyCreatedProfile = true;
    bool initialized = false, chosen = false, isListStale = false;
    CancellationSource refreshing;
};
}
namespace Tamboro::Family::Analytics {
class GameProfileAnalyticsHandler : public Component {
    DESCRIBED(GameProfileAnalyticsHandler)
public:
    void Start() override;
private:
    Ref<TamboroFamily::Profiles::View::GameProfileManagementViewController> gameProfileManagementViewController;
};
}
