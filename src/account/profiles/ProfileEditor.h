/*
 * Splits the editing of a profile between two views and a controller. The views work on a
 * profile's view data and raise events; the controller answers the form's onValidate and is the
 * one that changes the managed profile. Widgets are tested before use, so a layout may leave some
 * out.
 */
#pragma once
#include "account/profiles/ProfileViews.h"
#include "cloud/profiles/ProfileAvatarBundle.h"
#include "cloud/profiles/SyncProfileManager.h"

// Where a profile gets its name and its picture
namespace Veltrix::AccountServices::Profiles::Views {
using ProfileViewDelegate = Event<IProfileView&>;

class ProfileAvatarEditorView : public ProfileView {
    DESCRIBED(ProfileAvatarEditorView)
public:
    ProfileViewDelegate onAvatarChange;
    void Refresh() override;
    void Start() override;
private:
    void Select(int index);
    void Step(int by);
    // Also 0 without a bundle, which lets Step return before it would divide by zero or use the
    // missing bundle.
    int Count() const { return avatarBundle ? int(avatarBundle->Avatars().size()) : 0; }
    Ref<Button> next, previous;
    Ref<ImageWidget> avatar;
    std::shared_ptr<Clip> switchAvatarAudioClip;
    std::shared_ptr<ProfileAvatarBundle> avatarBundle;
    // Place in the bundle of the picture shown; Select writes it, clamped, and Step counts from
    // it.
    int avatarIndex = 0;
};
class ProfileEditorView : public ProfileView {
    DESCRIBED(ProfileEditorView)
public:
    ProfileViewDelegate onValidate, onClose;
    void Refresh() override;
    // False also where the layout has no name field.
    bool NameInputEnabled() const { return profileName && profileName->interactable; }
    void SetNameInputEnabled(bool enabled) { if (profileName) profileName->interactable = enabled; }
    bool Waiting() const { return spinner && spinner->Visible(); }
    void SetWaiting(bool waits) { if (spinner) spinner->SetVisible(waits); }
    void Start() override;
    void Frame() override;
    Routine SetVisibleAnimation(bool visible) override;
    void Hide();                                           // as a tap beside it
private:
    bool HasName() const;
    void Validate();
    void Close();
    Ref<TextField> profileName;
    Ref<Button> overlay, validate, close;
    Ref<ProfileAvatarEditorView> avatarEditor;
    Ref<View> spinner;
    Ref<SceneObject> inline_;                              // stays first among its siblings
    // The first makes Close hand on the edits too, if there is a name; the second picks a new
    // picture at each opening and needs avatarBundle.
    bool validateOnClose = false, randomizeAvatarOnOpen = false;
    std::shared_ptr<ProfileAvatarBundle> avatarBundle;
};
}
namespace Veltrix::AccountServices::Profiles::Controller {
// Stores what was edited, and sends it
class ProfileEditorController : public Component {
    DESCRIBED(ProfileEditorController)
public:
    void Start() override;
private:
    void OnValidate(Views::IProfileView& edited);
    std::shared_ptr<Tamboro::Profiles::Synchronization::ISyncProfileManager> profileManager;
    Ref<Views::ProfileEditorView> view;
    // The subscription to the form's onValidate, taken when it shows and ended when it hides.
    Slot validations;
};
}
