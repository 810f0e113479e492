/*
 * Declares the widgets from which lists of children are built: a button, a row, a list of rows,
 * and a list with tabs around it. The tabbed list keeps its own vector of records and passes calls
 * about rows on to one inner list. The row, the list and the tabbed list declare events that carry
 * the row, so a listener at the top can tell which child is meant, and for an action also its
 * name. Accessors of the button and the row allow for parts that the prefab doesn't have, whereas
 * those of the lists expect their scroll view and inner list to be there.
 */
#pragma once
#include "account/profiles/ProfileViews.h"
#include "cloud/profiles/Profile.h"
#include "cloud/sync/IFactory.h"

// Lists of children for grown-ups
namespace Veltrix::AccountServices::Profiles::Views {
// Lays its children out side by side, each as wide as its words
class SideBySide : public Component {
    DESCRIBED(SideBySide)
public:
    float margin = 0, spacing = 0, side = 0;               // beside the words; between two; before the first and after the last
    void LateFrame() override;
};

// One button of a row. Switched off, it can't be pressed.
class ProfileListItemActionView : public View {
    DESCRIBED(ProfileListItemActionView)
public:
    Event<ProfileListItemActionView&> onProfileListItemAction;
    const std::string& Action() const { return action; }
    void SetAction(std::string to) { action = std::move(to); }
    std::shared_ptr<Picture> Icon() const { return icon ? icon->picture : nullptr; }
    // Without an icon the picture is dropped silently, and Icon() goes on giving null.
    void SetIcon(std::shared_ptr<Picture> to) { if (icon) icon->picture = std::move(to); }
    void Start() override;
    // Switching the view on or off is passed on to the button, so code that holds only this view,
    // such as Busy, can bar presses.
    void Enabled() override { View::Enabled(); if (button) button->interactable = true; }
    void Disabled() override { if (button) button->interactable = false; }
private:
    // PerformProfileAction compares this text letter by letter with the names it knows, so another
    // spelling makes the press do nothing.
    std::string action;                                    // "edit", "delete", "synchronize" or "import"
    Ref<Button> button;
    Ref<ImageWidget> icon;
};

// A row: one child
class ProfileListItemView : public ProfileView {
    DESCRIBED(ProfileListItemView)
public:
    using Factory = Tamboro::Synchronization::IFactory<Tamboro::Profiles::AnyProfile, ProfileListItemView*>;
    Event<ProfileListItemView&, const std::string&> onProfileAction;
    Event<ProfileListItemView&, bool> onProfileSelectionChanged;
    // A row without a toggle counts as not ticked, and SetSelected then has no effect.
    bool Selected() const { return selection && selection->IsSet(); }
    void SetSelected(bool selected) { if (selection) selection->Set(selected); }
    // Without a group this is false. OnUpdated hands the answer on with the new data, so that an
    // update doesn't change whether the row can be used.
    bool Interactable() const { return canvasGroup && canvasGroup->interactable; }
    void SetInteractable(bool interactable);
    Colour BackgroundColor() const { return background ? background->colour : Colour(); }
    void SetBackgroundColor(Colour to) { if (background) background->colour = to; }
    std::vector<ProfileListItemActionView*> Actions() const;
    void AddAction(ProfileListItemActionView& view);
    // Callers must expect null: a prefab may lack a button, and both Busy and
    // RefreshSynchronizationStatus test for it.
    ProfileListItemActionView* GetAction(std::string_view name) const;             // or null
    void Refresh() override;
    void Start() override;
private:
    void ShowGroups();
    Ref<Group> canvasGroup;
    Ref<ImageWidget> background, profileAvatar;
    Ref<TextWidget> profileName;
    Ref<WidgetRect> actionContainer, groupContainer;
    Ref<Toggle> selection;
    Ref<SceneObject> open, blocked;                        // which of the two is seen tells whether the row can be changed
    std::shared_ptr<Template> groupViewPrefab;
};

class ProfileListView : public View {
    DESCRIBED(ProfileListView)
public:
    struct Settings { std::shared_ptr<Template> profileListItemPrefab; bool emptyMessageEnabled = false; };
    Event<ProfileListItemView&, const std::string&> onProfileAction;
    Event<ProfileListItemView&> onProfileSelectionChanged;
    // Needs both the scroll view and its content, since neither is tested here.
    SceneObject& ItemContainer() const { return scrollRect->content->object(); }
    std::vector<ProfileListItemView*> ProfileItems() const;
    Settings& Setting() { return settings; }
    bool EmptyMessageEnabled() const { return settings.emptyMessageEnabled; }
    void SetEmptyMessageEnabled(bool enabled) { settings.emptyMessageEnabled = enabled; }
    ProfileListItemView& CreateProfileItem(const ProfileViewData& record);
    void AddProfileItem(const ProfileViewData& record, ProfileListItemView& row);
    bool ContainsProfileItem(std::string_view id) const { return Find(id) != nullptr; }
    // A reference can't say that there is no such row, so ask ContainsProfileItem first, as
    // RefreshList, OnUpdated and Forget do.
    ProfileListItemView& GetProfileItem(const std::string& id) const;
    void RemoveProfileItem(const std::string& id);
    void OrderBy(const std::function<std::string(const ProfileViewData&)>& key);
    void Clear();
    // The second number is the height, where 1 is the top.
    void ScrollToTop() { scrollRect->SetPosition({0, 1}); }
    void Created() override;
    void Start() override;
    void Frame() override;
    void LateFrame() override;
private:
    ProfileListItemView* Find(std::string_view id) const;
    Settings settings;
    Ref<ScrollView> scrollRect;
    Ref<Group> fadeEmptyMessage, fadeContent;
    float leastWidth = 0;                                  // of a row: as many stand side by side as there is room for; 0: one
    bool cleanOnAwake = false, populateOnStart = false;
    std::vector<ProfileViewData> profilesOnStart;
    // No container can have -1 children, so this start value differs from each real count, 0
    // included.
    int childCountCache = -1;                              // while the message is off, too
};

// One tab for each class; the list shows the open one
class ProfileMultiList : public View {
    DESCRIBED(ProfileMultiList)
public:
    struct Settings { std::shared_ptr<Template> tabPrefab; ProfileListView::Settings listSettings; };
    Event<ProfileListItemView&, const std::string&> onProfileAction;
    Event<ProfileListItemView&> onProfileSelectionChanged;
    const std::vector<ProfileViewData>& Profiles() const { return profiles; }
    const Settings& Setting() const { return settings; }
    void SetSetting(Settings to);
    const std::string& CurrentTab() const;                 // fails while none is open
    void Populate(std::vector<ProfileViewData> records);
    void Clear();                                          // the tabs stay
    // This looks through the records, while GetProfileItem asks the inner list. A true answer
    // therefore doesn't promise that a row for the child is there.
    bool ContainsProfileItem(std::string_view id) const { return std::ranges::count(profiles, id, &ProfileViewData::id) > 0; }
    bool IsProfileInCurrentTab(const ProfileViewData& record) const;
    void CreateProfileItem(const ProfileViewData& record);
    void RemoveProfileItem(const std::string& id);
    ProfileListItemView& GetProfileItem(const std::string& id) const { return profileList->GetProfileItem(id); }
    std::vector<ProfileListItemView*> ProfileItems() const { return profileList->ProfileItems(); }
    // Copies the settings as a whole, so it also overwrites an emptyMessageEnabled that was set on
    // the inner list itself. Later changes to listSettings reach the list only when this is called
    // again.
    void PropagateSettingsToListSubComponent() { profileList->Setting() = settings.listSettings; }
    void Created() override;
    void Start() override;
private:
    void RefreshTabs();
    void AddTab(const std::string& name);
    void RefreshRows();
    Settings settings;
    Ref<ProfileListView> profileList;
    Ref<ToggleGroup> toggleGroup;
    std::vector<ProfileViewData> profiles;
};
}
