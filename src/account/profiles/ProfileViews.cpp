/*
 * Draws a profile's picture and its list of classes. Refresh copies the held data into the parts
 * of the scene and skips what is absent; the class list waits for Start and then rebuilds its rows
 * from a hidden template, giving each row one group.
 */
#include "account/profiles/ProfileViews.h"
#include "account/localization/LegacyLocalizationManager.h"

namespace Veltrix::AccountServices::Profiles::Views {
void ProfileAvatarView::Refresh()
{
    if (!image) return;
    image->picture = profile.avatar ? profile.avatar : nobody;
    image->SetOn(image->picture != nullptr);
}
void ProfileAvatarView::Start()
{
    View::Start();
    if (launch) launch->Clicked.Add(this, [this] { Launch(); });
    Refresh();
}
void ProfileAvatarView::Launch()
{
    if (!onLaunched.HasListeners()) return;
    if (image) Punch(image->object(), 0.4f, 0.5f);
    onLaunched(profile);
}

void GroupView::SetGroupViewData(ProfileViewData::Group to)
{
    if (to == groupViewData) return;
    groupViewData = std::move(to);
    Refresh();
}
void GroupView::Refresh() { if (classText) classText->text = groupViewData.name; }
void GroupView::Start()
{
    View::Start();
    if (refreshOnStart) Refresh();
}

void ProfileClassesView::Start()
{
    View::Start();
    if (groupViewPrefab) groupViewPrefab->object().SetActive(false);
    isAvailable = true;
    Refresh();
}
void ProfileClassesView::Refresh()
{
    if (!isAvailable || !content || !groupViewPrefab || !layout) return;
    // Children is copied because destroying a row changes it; the template may lie among the rows
    // and has to survive for the copies below.
    for (auto* row : std::vector(content->object().Children())) if (row != &groupViewPrefab->object()) DestroyNow(row);
    float height = layout->cell.y, count = float(profile.groups.size());
    content->SetSize({content->Area().width, (height + layout->spacing.y) * count + layout->top + layout->bottom});
    float room = viewport ? viewport->Area().height - layout->top - layout->bottom : 0;
    // With cells 40 high, spacing 10, no padding and 3 classes, the content is 150 high; a
    // viewport of 120 gives 3 - 120 / 60 = 1 step. More room than rows gives 0.
    if (scrollbar) scrollbar->steps = std::max(0, Round(count - room / (height + 2 * layout->spacing.y)));
    for (auto& group : profile.groups) {
        auto* chip = Copy(groupViewPrefab->object(), &content->object());
        // The template was switched off in Start, so its copy has to be switched on.
        chip->SetActive(true);
        chip->Get<GroupView>()->SetGroupViewData(group);
    }
    layout->LayOut();
    if (!nothing) return;
    nothing->text = profile.trouble.empty() ? Localization::LegacyLocalizationManager::Get("Veltrix.StatusMenu.NoClassCodes") : profile.trouble;
    // The text is set in any case but shown just when there are no classes, so a trouble beside
    // existing classes stays hidden.
    nothing->object().SetActive(profile.groups.empty());
}
DESCRIBE(ProfileView, View) {}
DESCRIBE(ProfileNameView, ProfileView) { FIELDS(text) }
DESCRIBE(ProfileAvatarView, ProfileView) { FIELDS(nobody, image, launch) }
DESCRIBE(GroupView, View) { FIELDS(refreshOnStart, classText) }
DESCRIBE(ProfileClassesView, ProfileView) { FIELDS(viewport, content, groupViewPrefab, scrollbar, layout, nothing) }
}
