/*
 * Shows one profile of a list at a time and keeps the choice in step with the profile manager. The
 * view holds the records and an index, which is -1 while the list is empty; arrows move it and
 * onProfileSelected tells of the change. The controller fills the view with the sorted profiles,
 * at its start and whenever the user changes, and makes the profile chosen there the current one.
 * Small components for showing, hiding and sounding views stand between the two.
 */
#include "account/profiles/ProfileSelector.h"
#include "account/profiles/ProfileExtensions.h"
#include "account/utilities/SortedBy.h"
#include "engine/base/Format.h"
#include "foundation/sound/SoundMgr.h"

namespace Veltrix::AccountServices::Profiles::Views {
void ProfileSelectorView::Start()
{
    View::Start();
    if (previous) previous->Clicked.Add(this, [this] { Step(-1); });
    if (next) next->Clicked.Add(this, [this] { Step(1); });
    if (launch) launch->Clicked.Add(this, [this] { Launch(); });
    Refresh();
}
int ProfileSelectorView::IndexOf(const std::string& id) const
{
    auto found = std::ranges::find(profiles, id, &ProfileViewData::id);
    return found == profiles.end() ? -1 : int(found - profiles.begin());
}
// Brings the index back into range after the list has changed: with 2 profiles left, index 4
// becomes 1, and -1 becomes 0. Arrows need at least two profiles, the other widgets one.
void ProfileSelectorView::Refresh()
{
    int count = int(profiles.size());
    profileIndex = count == 0 ? -1 : std::clamp(profileIndex, 0, count - 1);
    for (auto& arrow : {next, previous}) if (arrow) arrow->object().SetActive(count > 1);
    if (avatar) avatar->object().SetActive(count > 0);
    if (launch) launch->object().SetActive(count > 0);
    if (name) name->object().SetActive(count > 0);
}
// Records with a known id replace the old ones in place, others go to the end. Nothing is removed,
// so a full refill needs RemoveAllProfiles first.
void ProfileSelectorView::Populate(const std::vector<ProfileViewData>& records)
{
    for (auto& record : records)
        if (int i = IndexOf(record.id); i >= 0) profiles[size_t(i)] = record;
        else profiles.push_back(record);
    Refresh();
}
void ProfileSelectorView::RemoveAllProfiles()
{
    profiles.clear();
    Refresh();
}
void ProfileSelectorView::RemoveProfile(const std::string& id)
{
    // Asked before the erasing, because ProfileId looks up the list by index and would then find
    // another profile or none.
    bool wasSelected = profileIndex >= 0 && ProfileId() == id;
    std::erase_if(profiles, [&](auto& p) { return p.id == id; });
    if (wasSelected && !profiles.empty()) SelectProfile(0);
    Refresh();
}
void ProfileSelectorView::SelectProfile(const std::string& id)
{
    int i = IndexOf(id);
    if (i < 0) throw std::invalid_argument("Invalid profile identifier " + id);
    SelectProfile(i);
}
void ProfileSelectorView::SelectProfile(int index)
{
    if (index < 0 || index >= int(profiles.size())) throw std::invalid_argument(Format("Invalid profile index {0}", index));
    int before = std::exchange(profileIndex, index);
    // The id is copied, as a listener may refill the list while the event runs, and a reference
    // into it would dangle. A first choice, from -1, and choosing the same index again raise no
    // event.
    if (before != -1 && before != index) onProfileSelected(std::string(ProfileId()));
    Refresh();
}
void ProfileSelectorView::Step(int by)
{
    int count = int(profiles.size());
    if (count == 0) return;
    // Wraps at both ends: from the last of 3 profiles, a step on gives (2 + 1 + 3) % 3 = 0.
    SelectProfile((profileIndex + by + count) % count);
    if (profileSwitchAudio) Duvorov::SoundMgr::PlaySoundOnCam(profileSwitchAudio, 1);
}

void ViewSwitcher::Start()
{
    if (!button) button = object().Get<Button>();
    auto* view = object().Get<View>();
    // The view is held as a Ref and tested at each click. A click that arrives between the begin
    // and the end of a drag is ignored while cancelOnDrag is set.
    if (button && view) button->Clicked.Add(this, [this, view = Ref<View>(view)] { if (view && !(cancelOnDrag && cancel)) view->SetVisible(!view->Visible()); });
}
void ViewLauncher::Start() { if (auto* button = object().Get<Button>()) button->Clicked.Add(this, [this] { if (view) view->SetVisible(!view->Visible()); }); }
Routine ViewAudioHandler::SetVisibleAnimation(bool visible)
{
    // Starts the sound and returns without waiting for its end, so the clip's length doesn't hold
    // up the showing or hiding.
    if (auto& clip = visible ? visibleAudio : invisibleAudio) Duvorov::SoundMgr::PlaySoundOnCam(clip, 1);
    co_return;
}
DESCRIBE(ProfileSelectorView, View) { FIELDS(launch, previous, next, avatar, name, profileSwitchAudio) METHOD(Launch) }
DESCRIBE(ViewSwitcher, Component) { FIELDS(button, cancelOnDrag) METHOD(OnBeginDrag) METHOD(OnEndDrag) }
DESCRIBE(ViewLauncher, Component) { FIELDS(view) }
DESCRIBE(ViewAudioHandler, nimbal::ViewSystem::ViewHandler) { FIELDS(visibleAudio, invisibleAudio) }
}
namespace Veltrix::AccountServices::Profiles::Controller {
std::vector<Tamboro::Profiles::AnyProfile> SortedByName(const std::vector<Tamboro::Profiles::AnyProfile>& profiles) { return SortedBy(profiles, [](auto& p) { return p->Nickname(); }); }
void ProfileSelectorController::Start()
{
    auto& services = Services();
    loginAccess = services.Get<Nimbal::LoginAccess::ILoginAccessController>();
    profileManager = services.Get<Tamboro::Profiles::Synchronization::ISyncProfileManager>();
    profileAvatarBundle = services.Get<Views::ProfileAvatarBundle>();
    if (!profileSelectorView) profileSelectorView = object().Get<Views::ProfileSelectorView>();
    loginAccess->OnCurrentUserChanged.Add(this, [this](const Nimbal::LoginAccess::User&) { Refresh(); });
    // An id that the manager no longer knows is passed over.
    profileSelectorView->onProfileSelected.Add(this, [this](const std::string& id) { if (auto chosen = profileManager->Get(id)) profileManager->SetCurrent(chosen); });
    Refresh();
}
void ProfileSelectorController::Refresh()
{
    auto all = SortedByName(profileManager->Profiles());
    auto current = profileManager->Current();
    bool isThere = current && std::ranges::any_of(all, [&](auto& p) { return p->Equals(*current); });
    // Settles the current profile before the view is filled, because SelectProfile below throws
    // for an id that isn't in the list. With no profiles at all, the current one is left alone.
    if (!isThere && !all.empty()) profileManager->SetCurrent(all.front());
    auto& view = *profileSelectorView;
    view.RemoveAllProfiles();
    std::vector<Views::ProfileViewData> records;
    for (auto& profile : all) {
        records.push_back(ProfileExtensions::ToViewData(*profile, *profileAvatarBundle, false));
        // The selector gets its records without the classes; the profile itself keeps them.
        records.back().groups.clear();
    }
    if (!records.empty()) {
        view.Populate(records);
        // Populate has already moved the index from -1 to 0. With Ada, Ben and Cem listed and Cem
        // current, this goes from 0 to 2 and raises onProfileSelected, whose handler sets Cem, who
        // is current already.
        view.SelectProfile(profileManager->Current()->Id());
    }
    view.Refresh();
}
DESCRIBE(ProfileSelectorController, Component) { FIELDS(profileSelectorView) }
}
