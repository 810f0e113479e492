#pragma once
#include "account/profiles/ProfileViewData.h"
#include "engine/device/Sound.h"

// Parts of the screen that show a profile
namespace Veltrix::AccountServices::Profiles::Views {
using nimbal::ViewSystem::View;

// Keeps the profile, and shows it anew whenever it is set
class ProfileView : public View, public IProfileView {
    DESCRIBED(ProfileView)
public:
    const ProfileViewData& Profile() const override { return profile; }
    void SetProfile(ProfileViewData to) override { profile = std::move(to); Refresh(); }
    virtual void Refresh() = 0;
protected:
    ProfileViewData profile;
};

class ProfileNameView : public ProfileView {
    DESCRIBED(ProfileNameView)
public:
    void Refresh() override { if (text) text->text = profile.name; }
    void Start() override { View::Start(); Refresh(); }
private:
    Ref<TextWidget> text;
};
// A child's picture. A tap lets it play.
class ProfileAvatarView : public ProfileView {
    DESCRIBED(ProfileAvatarView)
public:
    Event<const ProfileViewData&> onLaunched;
    void Refresh() override;
    void Start() override;
    void Launch();
private:
    std::shared_ptr<Picture> nobody;                       // stands there while there is no child
    Ref<ImageWidget> image;
    Ref<Button> launch;
};
// One class
class GroupView : public View {
    DESCRIBED(GroupView)
public:
    const ProfileViewData::Group& GroupViewData() const { return groupViewData; }
    void SetGroupViewData(ProfileViewData::Group to);
    void Refresh();
    WidgetRect& RectTransform() const { return *object().Get<WidgetRect>(); }
    void Start() override;
private:
    bool refreshOnStart = false;
    Ref<TextWidget> classText;
    ProfileViewData::Group groupViewData;
};
class ProfileClassesView : public ProfileView {
    DESCRIBED(ProfileClassesView)
public:
    void Refresh() override;
    void Start() override;
private:
    Ref<WidgetRect> viewport, content;
    Ref<GroupView> groupViewPrefab;                        // a sample in the same file: only so can what it carries name its neighbours
    Ref<ScrollView> scrollbar;
    Ref<Grid> layout;
    Ref<TextWidget> nothing;                               // stands there while there is no class
    bool isAvailable = false;
};
}
