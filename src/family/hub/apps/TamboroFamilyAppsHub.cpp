/*
 * Fills the apps hub and connects the ways into and out of it. The controller hands its items to
 * the view, which puts this game first and gives each app a carousel entry and an island that
 * follows it. A tap on an entry brings it to the middle or opens its app; closing runs through
 * onClose to the controller, which leads back to the game. The buttons for other scenes ask the
 * same manager for the hub or the profile menu. These changes of scene begin only if none is under
 * way.
 */
#include "family/hub/apps/TamboroFamilyAppsHub.h"
#include "creatures/services/ScLoading.h"
#include "engine/device/Input.h"
#include "family/core/TamboroFamilyManager.h"
#include "family/screens/SceneTransitioner.h"
#include "foundation/touch/Touchable.h"
#include "framework/app/AppInfoUtility.h"
#include "menus/gate/AgeGatePopUp.h"

namespace Tamboro::Family::Hub {
// Two fingers can ask for two ways
static bool IsLeaving() { return Veltrix::Duvorov::ScLoading::loader || FindFirst<SceneTransitioner>(); }
DESCRIBE(AppHubItem, AppItem) { FIELDS(island) }

void TamboroFamilyAppsHubView::FindServices()
{
    // Called from Start and from Initialize, since the controller's Start may reach Initialize
    // before the view has started; a manager already set is kept.
    if (!manager) manager = FindFirst<TamboroFamilyManager>();
    if (manager) analytics = manager->Analytics;
}
void TamboroFamilyAppsHubView::Start()
{
    FindServices();
    backButton->Clicked.Add(this, [this] { OnCloseAppsHub(); });
    if (analytics) analytics->LogEvent("Reach AppsHub");
}
// While an age gate is open, Escape must not close the hub behind it.
void TamboroFamilyAppsHubView::Frame() { if (Input::KeyWentDown(Key::Escape) && !Veltrix::Duvorov::AgeGatePopUp::IsAnyOpen()) OnCloseAppsHub(); }
void TamboroFamilyAppsHubView::Initialize(const std::vector<AppHubItem>& items)
{
    FindServices();
    itemData = items;
    SortItemsToStartWithCurrentApp();
    AddItemsToCarousel();
}
void TamboroFamilyAppsHubView::SortItemsToStartWithCurrentApp()
{
    auto own = std::ranges::find(itemData, Veltrix::Analytics::AppInfoUtility::GetBundleId(), &AppItem::CurrentPlatformUri);
    // Moves the one item to the front and keeps the order of the rest: A, B, own, C becomes own,
    // A, B, C. If none matches, the list stays as it was.
    if (own != itemData.end()) std::rotate(itemData.begin(), own, own + 1);
}
void TamboroFamilyAppsHubView::AddItemsToCarousel()
{
    for (size_t i = 0; i < itemData.size(); ++i) {
        auto& item = itemData[i];
        auto* entry = Copy(carouselItemTemplate, &carousel->content->object());
        entry->SetName("item_" + std::to_string(i));
        // The handler keeps its own copy of the item, so it doesn't depend on itemData staying in
        // place.
        entry->Get<Button>()->Clicked.Add(this, [this, item] { OnLinearCarouselItemClicked(item); });
        carousel->AddLast(*entry, margin, margin);
        // The template's first child must be the text for the number; it is filled in but stays
        // hidden.
        auto* number = entry->Children().front();
        number->Get<TextWidget>()->text = std::to_string(i);
        number->SetActive(false);
        item.island->Initialize(entry->Get<WidgetRect>(), item.IsThisApp() || item.IsInstalled());
    }
}
void TamboroFamilyAppsHubView::OnLinearCarouselItemClicked(const AppHubItem& item)
{
    auto* entry = item.island->ReferenceItem();
    // Only an entry that is in the middle and within 100 units of rest opens its app; otherwise
    // the tap just brings it there. ReferenceItem is set by then, as Initialize ran when the entry
    // was made.
    if (carousel->ClosestItem() != entry || carousel->Flies()) return carousel->SnapTo(*entry);
    // For this game itself OpenApp only calls the callback, so choosing its island closes the hub.
    TamboroFamilyManagerAppSwitchExtension::OpenApp(manager, item, [this] { OnCloseAppsHub(); }, true);
}
DESCRIBE(TamboroFamilyAppsHubView, Component) { FIELDS(carousel, carouselItemTemplate, backButton, itemData, margin, manager) }

void TamboroFamilyAppsHubController::Start()
{
    manager = TamboroFamilyManager::Instance;
    view->Initialize(items);
    // Without a manager the hub stays open, as there is nobody to lead back to the game.
    view->onClose.Add(this, [this] { if (manager && !IsLeaving()) Detach(manager->GoToGame()); });
}
DESCRIBE(TamboroFamilyAppsHubController, Component) { FIELDS(view, items) }

// ---- ways from other scenes -----------------------------------------------------------------------------------
void TamboroFamilyAppsHubButton::Start()
{
    pivot = object().Child("PlanetPivot");
    auto manager = TamboroFamilyManager::Instance;
    // The count must exceed the setting: with a setting of 3 the planet is hidden in session 3 and
    // appears in session 4.
    bool isShown = manager && manager->Session && manager->Session->Data->sessionCount > manager->Settings->sessionsBeforeShowingAppsHub;
    object().SetActive(isShown);
    // IsLeaving is asked at the touch, not here, because another way may have been taken since the
    // button appeared.
    if (isShown) pivot->Child("Planet")->Get<Veltrix::Duvorov::Touchable>()->m_TouchUp += [manager] { if (manager && !IsLeaving()) Detach(manager->GoToAppsHubMenu()); };
}
// 10 degrees a second, so a full turn takes 36 seconds.
void TamboroFamilyAppsHubButton::Frame() { pivot->SetLocalRotation(pivot->LocalRotation() + Vector3{0, 0, 10 * FrameDuration()}); }
DESCRIBE(TamboroFamilyAppsHubButton, Component) {}

void TamboroFamilySettingsButton::Start()
{
    auto manager = TamboroFamilyManager::Instance;
    // Unlike the hub's button, this one needs only a manager; the number of sessions doesn't
    // matter.
    object().SetActive(bool(manager));
    object().Get<Button>()->Clicked.Add(this, [manager] { if (manager && !IsLeaving()) Detach(manager->GoToProfileMenu()); });
}
DESCRIBE(TamboroFamilySettingsButton, Component) {}
}
