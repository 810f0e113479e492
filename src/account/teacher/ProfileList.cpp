/*
 * Shows profiles as rows, either in one plain list or divided into tabs by class. The plain list
 * holds no record of its rows: it reads them from the children of its container, so taking an
 * object out of there removes the row. The tabbed list holds all the records and gives the inner
 * list just those of the open class. Presses and ticks travel upwards by events, from action to
 * row to list to tabbed list. Ticks are copied into the held records on the way, since rows come
 * and go with the tabs.
 */
#include "account/teacher/ProfileList.h"
#include "account/utilities/SortedBy.h"
#include "engine/content/Types.h"

namespace Veltrix::AccountServices::Profiles::Views {
// Destroyed objects stay until the frame ends: they leave their list at once
static void TakeOut(SceneObject& o)
{
    o.SetActive(false);
    o.SetParent(nullptr);
    Destroy(&o);
}
void SideBySide::LateFrame()
{
    float x = side;
    for (auto* child : object().Children()) {
        auto* rect = child->Get<WidgetRect>();
        auto* words = child->Below<TextWidget>(true);
        // Inactive children and those without a text take no room and leave no gap.
        if (!rect || !words || !child->IsActive()) continue;
        // With margin 10, spacing 5 and side 8, texts 40 and 60 wide lie at 8 to 68 and 73 to 153;
        // the object itself becomes 158 - 5 + 8 = 161 wide.
        float width = words->PreferredWidth() + 2 * margin;
        // Anchored to the left edge and stretched over the full height, so that x counts from the
        // left.
        rect->anchorMin = {0, 0};
        rect->anchorMax = {0, 1};
        rect->offsetMin = {x, 0};
        rect->offsetMax = {x + width, 0};
        x += width + spacing;
    }
    auto* own = object().Get<WidgetRect>();
    // x already includes a spacing after the last child, which is taken off again; the result is
    // kept from falling below zero.
    own->offsetMax.x = own->offsetMin.x + std::max(0.0f, x - spacing + side);
}
DESCRIBE(SideBySide, Component) { FIELDS(margin, spacing, side) }

// ---- a row ---------------------------------------------------------------------------------------------------------
void ProfileListItemActionView::Start()
{
    View::Start();
    if (button) button->Clicked.Add(this, [this] { onProfileListItemAction(*this); });
}
DESCRIBE(ProfileListItemActionView, View) { FIELDS(action, button, icon) }

void ProfileListItemView::Start()
{
    View::Start();
    // Connects the actions that the row's template brought along; AddAction does the same for
    // later ones.
    for (auto* action : Actions()) AddAction(*action);
    if (selection) selection->Changed.Add(this, [this](bool selected) {
        // Written before the event goes out, because listeners read the new state from the row's
        // profile.
        profile.selected = selected;
        onProfileSelectionChanged(*this, selected);
    });
}
std::vector<ProfileListItemActionView*> ProfileListItemView::Actions() const
{
    std::vector<ProfileListItemActionView*> all;
    if (actionContainer) for (auto* child : actionContainer->object().Children()) if (auto* action = child->Get<ProfileListItemActionView>()) all.push_back(action);
    return all;
}
void ProfileListItemView::AddAction(ProfileListItemActionView& view)
{
    // Listeners further up get the row and the action's name, and never need to know the button.
    view.onProfileListItemAction.Add(this, [this](ProfileListItemActionView& pressed) { onProfileAction(*this, std::string(pressed.Action())); });
    auto& container = actionContainer->object();
    if (view.object().Parent() != &container) view.object().SetParent(&container);
}
ProfileListItemActionView* ProfileListItemView::GetAction(std::string_view name) const
{
    for (auto* action : Actions()) if (action->Action() == name) return action;
    return nullptr;
}
void ProfileListItemView::SetInteractable(bool interactable)
{
    if (canvasGroup) canvasGroup->interactable = interactable;
    if (open) open->SetActive(interactable);
    if (blocked) blocked->SetActive(!interactable);
    if (profileName) profileName->colour.a = interactable ? 1 : 0.55f;
}
void ProfileListItemView::Refresh()
{
    if (profileAvatar) {
        profileAvatar->picture = profile.avatar;
        profileAvatar->SetOn(profile.avatar != nullptr);
    }
    if (profileName) profileName->text = profile.name;
    if (groupContainer) ShowGroups();
    object().SetName(profile.id);
    SetInteractable(profile.interactable);
    SetSelected(profile.selected);
}
void ProfileListItemView::ShowGroups()
{
    auto& container = groupContainer->object();
    // Chips are reused: going from three groups to two rewrites two and takes one out, going from
    // one to three copies two more. The loop that takes them out ends only because TakeOut
    // detaches the chip at once; a mere Destroy would leave the count unchanged.
    for (size_t i = 0; i < profile.groups.size(); ++i) {
        auto* chip = i < container.Children().size() ? container.Children()[i] : Copy(groupViewPrefab, &container);
        chip->Get<GroupView>()->SetGroupViewData(profile.groups[i]);
    }
    while (container.Children().size() > profile.groups.size()) TakeOut(*container.Children().back());
}
DESCRIBE(ProfileListItemView, ProfileView)
{
    FIELDS(canvasGroup, background, profileAvatar, profileName, actionContainer, groupContainer, selection, open, blocked, groupViewPrefab)
}

// ---- a list of them --------------------------------------------------------------------------------------------------
static std::invalid_argument Refusal(std::string_view id, const char* why) { return std::invalid_argument("Profile item with id " + std::string(id) + why); }

std::vector<ProfileListItemView*> ProfileListView::ProfileItems() const
{
    // Gathered into a vector of its own, so callers may take rows out or move them while they go
    // through it.
    std::vector<ProfileListItemView*> all;
    for (auto* child : ItemContainer().Children()) if (auto* row = child->Get<ProfileListItemView>()) all.push_back(row);
    return all;
}
ProfileListItemView* ProfileListView::Find(std::string_view id) const
{
    for (auto* row : ProfileItems()) if (row->Profile().id == id) return row;
    return nullptr;
}
ProfileListItemView& ProfileListView::GetProfileItem(const std::string& id) const
{
    // For callers that rely on the row being there; Find() gives null instead.
    if (auto* row = Find(id)) return *row;
    throw Refusal(id, " does not exist");
}
ProfileListItemView& ProfileListView::CreateProfileItem(const ProfileViewData& record)
{
    // Tested before the copying, or a refusal would leave a stray row in the container.
    if (Find(record.id)) throw Refusal(record.id, " already exists");
    auto& row = *Copy(settings.profileListItemPrefab, &ItemContainer())->Get<ProfileListItemView>();
    AddProfileItem(record, row);
    return row;
}
void ProfileListView::AddProfileItem(const ProfileViewData& record, ProfileListItemView& row)
{
    if (Find(record.id)) throw Refusal(record.id, " already exists");
    row.SetProfile(record);
    row.onProfileAction.Add(this, [this](ProfileListItemView& r, const std::string& action) { onProfileAction(r, action); });
    row.onProfileSelectionChanged.Add(this, [this](ProfileListItemView& r, bool) { onProfileSelectionChanged(r); });
}
void ProfileListView::RemoveProfileItem(const std::string& id)
{
    auto& row = GetProfileItem(id);
    // The object lives on until the frame ends, so its listeners go first and it can't report
    // anything more.
    row.onProfileAction.Clear();
    row.onProfileSelectionChanged.Clear();
    TakeOut(row.object());
}
void ProfileListView::OrderBy(const std::function<std::string(const ProfileViewData&)>& key)
{
    int place = 0;
    // Sorted apart from the container, then put at places 0, 1, 2 and so on, so that moving rows
    // doesn't disturb the loop.
    for (auto* row : SortedBy(ProfileItems(), [&](auto* r) { return key(r->Profile()); })) row->object().PutAt(place++);
}
void ProfileListView::Clear() { for (auto* row : ProfileItems()) TakeOut(row->object()); }
void ProfileListView::Created()
{
    View::Created();
    // Goes through a copy, since TakeOut changes the container's children. All of them go, not
    // just the rows.
    if (cleanOnAwake) for (auto* child : std::vector(ItemContainer().Children())) TakeOut(*child);
}
void ProfileListView::Start()
{
    View::Start();
    if (populateOnStart) for (auto& record : profilesOnStart) CreateProfileItem(record);
}
void ProfileListView::Frame()
{
    auto* grid = ItemContainer().Get<Grid>();
    // One spacing is added because n columns have only n - 1 gaps. With a width of 1000, side 20,
    // spacing 10 and leastWidth 300 the room is 970, and 970 / 310 gives 3 columns.
    float room = scrollRect->content->Area().width - 2 * grid->side + grid->spacing.x;
    // A list narrower than leastWidth still gets one column, and so does a leastWidth of zero or
    // less.
    grid->columns = leastWidth > 0 ? std::max(1, int(room / (leastWidth + grid->spacing.x))) : 1;
}
void ProfileListView::LateFrame()
{
    // -1 stands for a message that is switched off: it differs from 0, so the content is shown
    // even when empty, and switching the message on counts as a change.
    int count = settings.emptyMessageEnabled ? int(ItemContainer().Children().size()) : -1;
    // Fades start only when the count changes, not anew in each frame.
    if (std::exchange(childCountCache, count) == count) return;
    if (fadeEmptyMessage) FadeTo(*fadeEmptyMessage, count == 0 ? 1 : 0);
    if (fadeContent) FadeTo(*fadeContent, count == 0 ? 0 : 1);
}
using ListSettings = ProfileListView::Settings;
DESCRIBE(ProfileViewData::Group) { FIELDS(id, name, code) }
DESCRIBE(ProfileViewData) { FIELDS(id, name, avatar, selected, interactable, groups) }
DESCRIBE(ListSettings) { FIELDS(profileListItemPrefab, emptyMessageEnabled) }
DESCRIBE(ProfileListView, View) { FIELDS(settings, scrollRect, fadeEmptyMessage, fadeContent, leastWidth, cleanOnAwake, populateOnStart, profilesOnStart) }

// ---- with tabs -------------------------------------------------------------------------------------------------------------
static std::invalid_argument RefusalInTabs(std::string_view id, const char* why) { return std::invalid_argument("The profile " + std::string(id) + why); }
static bool IsIn(const ProfileViewData& record, std::string_view className) { return std::ranges::count(record.groups, className, &ProfileViewData::Group::name) > 0; }

void ProfileMultiList::Created()
{
    View::Created();
    for (auto* tab : toggleGroup->object().AllBelow<Toggle>(true)) {
        // Leaves the group before it is destroyed, so that the group doesn't go on counting it
        // among its toggles.
        toggleGroup->Leave(*tab);
        TakeOut(tab->object());
    }
}
void ProfileMultiList::Start()
{
    View::Start();
    PropagateSettingsToListSubComponent();
    profileList->onProfileAction.Add(this, [this](ProfileListItemView& row, const std::string& action) { onProfileAction(row, action); });
    profileList->onProfileSelectionChanged.Add(this, [this](ProfileListItemView& row) {
        auto held = std::ranges::find(profiles, row.Profile().id, &ProfileViewData::id);
        // Rows are rebuilt from these records when a tab opens, and Profiles() is read from them
        // too; without the copy a tick would be lost on changing the class.
        if (held != profiles.end()) *held = row.Profile();
        onProfileSelectionChanged(row);
    });
}
void ProfileMultiList::SetSetting(Settings to)
{
    settings = std::move(to);
    PropagateSettingsToListSubComponent();
}
const std::string& ProfileMultiList::CurrentTab() const
{
    for (auto& tab : toggleGroup->toggles) if (tab && tab->IsSet()) return tab->object().Name();
    // Reached when no tab is on, so ask AnyOn() first, as RefreshRows does.
    throw Failure("no class is open");
}
bool ProfileMultiList::IsProfileInCurrentTab(const ProfileViewData& record) const { return IsIn(record, CurrentTab()); }
void ProfileMultiList::Populate(std::vector<ProfileViewData> records)
{
    profiles = std::move(records);
    // Tabs come first, because the rows depend on which one is open.
    RefreshTabs();
    RefreshRows();
}
void ProfileMultiList::Clear()
{
    // The tabs stay, so a class that is still there after the next Populate() remains open.
    profiles.clear();
    profileList->Clear();
}
void ProfileMultiList::CreateProfileItem(const ProfileViewData& record)
{
    if (ContainsProfileItem(record.id)) throw RefusalInTabs(record.id, " is already contained");
    profiles.push_back(record);
    // A child of another class gets no row yet; RefreshRows makes it when that tab opens.
    if (toggleGroup->AnyOn() && IsProfileInCurrentTab(record) && !profileList->ContainsProfileItem(record.id)) profileList->CreateProfileItem(record);
}
void ProfileMultiList::RemoveProfileItem(const std::string& id)
{
    if (!ContainsProfileItem(id)) throw RefusalInTabs(id, " is not contained");
    std::erase_if(profiles, [&](auto& p) { return p.id == id; });
    profileList->RemoveProfileItem(id);
}
void ProfileMultiList::RefreshTabs()
{
    std::vector<std::string> names;
    // Classes are told apart by name alone, in the order they are first met, so two groups with
    // the same name share a tab.
    for (auto& record : profiles) for (auto& group : record.groups) if (!std::ranges::count(names, group.name)) names.push_back(group.name);
    auto isThere = [&](const std::string& name) { return std::ranges::any_of(toggleGroup->object().Children(), [&](auto* tab) { return tab->Name() == name; }); };
    for (auto& name : names) if (!isThere(name)) AddTab(name);
    // With tabs A and B and records of B and C, C is added, A goes and B stays as it was. The loop
    // runs over a copy, because Leave changes the toggles.
    for (auto& tab : std::vector(toggleGroup->toggles)) if (tab && !std::ranges::count(names, tab->object().Name())) {
        toggleGroup->Leave(*tab);
        TakeOut(tab->object());
    }
    // If the open class has gone, the first remaining one is opened; with no tab left RefreshRows
    // empties the list.
    if (!toggleGroup->AnyOn() && !toggleGroup->toggles.empty()) toggleGroup->toggles.front()->Set(true);
}
void ProfileMultiList::AddTab(const std::string& name)
{
    auto* tab = Copy(settings.tabPrefab, &toggleGroup->object());
    tab->SetName(name);
    for (auto* label : tab->AllBelow<TextWidget>(true)) label->text = name;
    auto& toggle = *tab->Get<Toggle>();
    toggleGroup->Join(toggle);
    toggle.Changed.Add(this, [this](bool on) {
        // The tab that is switched off reports too; only the one switched on has rows to show.
        if (!on) return;
        RefreshRows();
        profileList->ScrollToTop();
    });
}
// Rows of the open class only: the others' would go at once
void ProfileMultiList::RefreshRows()
{
    if (!toggleGroup->AnyOn()) return profileList->Clear();
    auto tab = CurrentTab();
    for (auto* row : profileList->ProfileItems()) {
        // A copy, so that the id doesn't hang on the row that is being removed.
        auto record = row->Profile();
        if (!ContainsProfileItem(record.id) || !IsIn(record, tab)) profileList->RemoveProfileItem(record.id);
    }
    // Rows that stay are not built again; only those that the open class still lacks are made.
    for (auto& record : profiles) if (IsIn(record, tab) && !profileList->ContainsProfileItem(record.id)) profileList->CreateProfileItem(record);
    // Needed after the adding, since the new rows must be sorted in among those that stayed.
    profileList->OrderBy(&ProfileViewData::FullName);
}
using MultiSettings = ProfileMultiList::Settings;
DESCRIBE(MultiSettings) { FIELDS(tabPrefab, listSettings) }
DESCRIBE(ProfileMultiList, View) { FIELDS(settings, profileList, toggleGroup) }
}
