#pragma once
#include "account/profiles/ProfileViews.h"
#include "backend/loginaccess/LoginAccessController.h"
#include "cloud/profiles/ProfileAvatarBundle.h"
#include "cloud/profiles/SyncProfileManager.h"

namespace Veltrix::AccountServices::Profiles::Views {
// One profile at a time: arrows lead to the others, a tap lets it play
class ProfileSelectorView : public View {
    DESCRIBED(ProfileSelectorView)
public:
    using ProfileSelectorEvent = Event<const std::string&>;            // its id
    ProfileSelectorEvent onProfileSelected, onProfileLaunched;
    const std::string& ProfileId() const { return profiles.at(size_t(profileIndex)).id; }
    const std::vector<ProfileViewData>& Profiles() const { return profiles; }
    bool ContainsProfile(const std::string& id) const { return IndexOf(id) >= 0; }
    void Populate(const std::vector<ProfileViewData>& records);
    void RemoveAllProfiles();
    void RemoveProfile(const std::string& id);
    void SelectProfile(const std::string& id);
    void SelectProfile(int index);
    void Refresh();
    void Launch() { if (profileIndex >= 0) onProfileLaunched(ProfileId()); }
    void Start() override;
private:
    int IndexOf(const std::string& id) const;
    void Step(int by);
    Ref<Button> launch, previous, next;
    Ref<ProfileAvatarView> avatar;
    Ref<ProfileNameView> name;
    std::vector<ProfileViewData> profiles;
    int profileIndex = -1;
    std::shared_ptr<Clip> profileSwitchAudio;
};
// Shows or hides the view on the same object, unless the finger dragged
class ViewSwitcher : public Component {
    DESCRIBED(ViewSwitcher)
public:
    Ref<Button> button;
    bool cancelOnDrag = true;
    void Start() override;
    void OnBeginDrag() { cancel = cancelOnDrag; }
    void OnEndDrag() { cancel = false; }
private:
    bool cancel = false;
};
class ViewLauncher : public Component {
    DESCRIBED(ViewLauncher)
public:
    Ref<View> view;
    void Start() override;
};
class ViewAudioHandler : public nimbal::ViewSystem::ViewHandler {
    DESCRIBED(ViewAudioHandler)
public:
    std::shared_ptr<Clip> visibleAudio, invisibleAudio;
    Routine SetVisibleAnimation(bool visible) override;
};
}
namespace Veltrix::AccountServices::Profiles::Controller {
// As readers expect a list of names; equal ones keep their order
std::vector<Tamboro::Profiles::AnyProfile> SortedByName(const std::vector<Tamboro::Profiles::AnyProfile>& profiles);

// Fills the selector with all profiles, by name; the one chosen there is the current one
class ProfileSelectorController : public Component {
    DESCRIBED(ProfileSelectorController)
public:
    void Start() override;
    void Refresh();
private:
    std::shared_ptr<Nimbal::LoginAccess::ILoginAccessController> loginAccess;
    std::shared_ptr<Tamboro::Profiles::Synchronization::ISyncProfileManager> profileManager;
    std::shared_ptr<Views::ProfileAvatarBundle> profileAvatarBundle;
    Ref<Views::ProfileSelectorView> profileSelectorView;
};
}
