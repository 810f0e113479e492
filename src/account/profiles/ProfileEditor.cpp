/*
 * Drives the form in which a profile gets its name and picture, and stores the result. The picture
 * part keeps an index into the avatar bundle and reports each selection through onAvatarChange;
 * the whole form copies that picture and the typed name into its own profile data. Validate hands
 * this data out through onValidate, where the controller writes it into the managed profile,
 * starts the update and hides the form.
 */
#include "account/profiles/ProfileEditor.h"
#include "account/profiles/ProfileExtensions.h"
#include "engine/base/Unicode.h"
#include "engine/device/Input.h"
#include "foundation/sound/SoundMgr.h"

namespace Veltrix::AccountServices::Profiles::Views {
// Takes white space off both ends, then makes one space of each longer run of spaces: "  Anna
// Maria " becomes "Anna Maria". A name of blanks alone comes out empty, which HasName relies on.
static std::string Trimmed(const std::string& text)
{
    static const Pattern ends("^\\s+|\\s+$"), runs(" {2,}");
    return runs.Replace(ends.Replace(text, ""), " ");
}

// ---- the picture ---------------------------------------------------------------------------------------------------------
void ProfileAvatarEditorView::Start()
{
    View::Start();
    if (!avatarBundle) avatarBundle = Services().TryGet<ProfileAvatarBundle>();
    if (next) next->Clicked.Add(this, [this] { Step(1); });
    if (previous) previous->Clicked.Add(this, [this] { Step(-1); });
    Refresh();
}
void ProfileAvatarEditorView::Refresh() { if (profile.avatar && avatarBundle) Select(avatarBundle->GetAvatarIndex(profile.avatar->name)); }
// An index outside the bundle ends at the nearest picture: with 5 pictures, 9 becomes 4. Raises
// onAvatarChange on each call, also when Refresh merely shows the stored picture. Needs the
// bundle, which both callers make sure of.
void ProfileAvatarEditorView::Select(int index)
{
    avatarIndex = std::clamp(index, 0, std::max(0, Count() - 1));
    profile.avatar = avatarBundle->GetAvatarAt(avatarIndex);
    if (avatar) avatar->picture = profile.avatar;
    onAvatarChange(*this);
}
void ProfileAvatarEditorView::Step(int by)
{
    if (Count() == 0) return;
    // Count is added because % keeps a negative sign in C++: from picture 0 of 5, a step back
    // gives (0 - 1 + 5) % 5 = 4, the last one.
    Select((avatarIndex + by + Count()) % Count());
    if (switchAvatarAudioClip) Duvorov::SoundMgr::PlaySoundOnCam(switchAvatarAudioClip, 1);
}
DESCRIBE(ProfileAvatarEditorView, ProfileView) { FIELDS(next, previous, avatar, switchAvatarAudioClip) }

// ---- the whole -----------------------------------------------------------------------------------------------------------
void ProfileEditorView::Refresh()
{
    if (profileName) profileName->SetText(profile.name);
    if (avatarEditor) avatarEditor->SetProfile(profile);
}
void ProfileEditorView::Start()
{
    View::Start();
    if (!avatarBundle) avatarBundle = Services().TryGet<ProfileAvatarBundle>();
    // Comes before the handlers below are attached, so changes raised by this first filling aren't
    // written back into profile.
    Refresh();
    if (overlay) overlay->Clicked.Add(this, [this] { Hide(); });
    if (validate) validate->Clicked.Add(this, [this] { Validate(); });
    if (close) close->Clicked.Add(this, [this] { Close(); });
    if (profileName) profileName->Changed.Add(this, [this](const std::string& name) { profile.name = name; });
    if (avatarEditor) avatarEditor->onAvatarChange.Add(this, [this](IProfileView& picker) { profile.avatar = picker.Profile().avatar; });
}
bool ProfileEditorView::HasName() const { return !Trimmed(profile.name).empty(); }
void ProfileEditorView::Frame()
{
    // Set anew in each frame, as the name changes with typing; the Return key below obeys the same
    // state.
    if (validate) validate->interactable = HasName();
    // Moves the object only when another sibling is first, so the order isn't touched in each
    // frame.
    if (inline_ && inline_->Parent() && inline_->Parent()->Children().front() != inline_.get()) inline_->PutFirst();
    if (Visible() && validate && validate->interactable && Input::KeyWentUp(Key::Return)) Validate();
}
void ProfileEditorView::Validate()
{
    if (!HasName()) return;
    profile.name = Trimmed(profile.name);
    onValidate(*this);
}
void ProfileEditorView::Close()
{
    SetVisible(false);
    if (validateOnClose && HasName()) onValidate(*this);   // without a name there is nothing to keep
    onClose(*this);
}
// Unlike Close, doesn't raise onValidate, whatever validateOnClose says.
void ProfileEditorView::Hide()
{
    SetVisible(false);
    onClose(*this);
}
Routine ProfileEditorView::SetVisibleAnimation(bool visible)
{
    // Picked before the animation begins, so the form already opens with the new picture, which
    // replaces the one in the data. Without a profile manager there is nobody to compare with, and
    // any picture will do.
    if (visible && randomizeAvatarOnOpen && avatarBundle) {
        auto profiles = Services().TryGet<Tamboro::Profiles::IProfileManager>();
        profile.avatar = profiles ? ProfileExtensions::FreeAvatar(*profiles, *avatarBundle) : avatarBundle->GetRandomAvatar();
        Refresh();
    }
    return View::SetVisibleAnimation(visible);
}
DESCRIBE(ProfileEditorView, ProfileView) { FIELDS(profileName, overlay, validate, close, avatarEditor, spinner, inline_, validateOnClose, randomizeAvatarOnOpen) }
}
namespace Veltrix::AccountServices::Profiles::Controller {
void ProfileEditorController::Start()
{
    profileManager = Services().Get<Tamboro::Profiles::Synchronization::ISyncProfileManager>();
    if (!view) return;
    auto listen = [this](bool visible) {
        if (visible) validations = view->onValidate.Add(this, [this](Views::IProfileView& edited) { OnValidate(edited); });
        else validations.End();
    };
    view->OnVisibleChange.Add(this, [listen](nimbal::ViewSystem::View& v) { listen(v.Visible()); });
    // The event tells only of changes, so a form that is visible already needs this call.
    listen(view->Visible());
}
void ProfileEditorController::OnValidate(Views::IProfileView& edited)
{
    auto& data = edited.Profile();
    // For an id the manager doesn't know nothing is stored, yet the form still closes. Data
    // without a picture leaves the stored one as it is.
    if (auto profile = profileManager->Get(data.id)) {
        profile->SetNickname(data.name);
        if (data.avatar) ProfileExtensions::SetAvatar(*profile, data.avatar->name);
        Detach(Tamboro::Profiles::Synchronization::ISyncProfileManagerExtensions::SynchronizedUpdate(profileManager, profile));
    }
    view->SetVisible(false);
}
DESCRIBE(ProfileEditorController, Component) { FIELDS(view) }
}
