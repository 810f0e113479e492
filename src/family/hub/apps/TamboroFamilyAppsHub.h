#pragma once
#include "engine/content/Content.h"
#include "family/hub/apps/AppItem.h"
#include "family/hub/apps/RadialCarouselItem.h"

namespace Veltrix::Analytics { struct IAnalytics; }
// A planet with an island for each app of the platform, and the ways there
namespace Tamboro::Family::Hub {
struct AppHubItem : AppItem { Ref<RadialCarouselItem> island; };

class TamboroFamilyAppsHubView : public Component {
    DESCRIBED(TamboroFamilyAppsHubView)
public:
    Event<> onClose;                                       // the child wants back into this game
    void Start() override;
    void Frame() override;
    void Initialize(const std::vector<AppHubItem>& items);
    void OnLinearCarouselItemClicked(const AppHubItem& item);
    void OnCloseAppsHub() { onClose(); }
    const std::vector<AppHubItem>& Items() const { return itemData; }              // this game's is the first
private:
    void FindServices();
    void SortItemsToStartWithCurrentApp();
    void AddItemsToCarousel();
    Ref<SnappingCarousel> carousel;
    std::shared_ptr<Template> carouselItemTemplate;
    Ref<Button> backButton;
    std::vector<AppHubItem> itemData;
    float margin = 175;                                    // on both sides of an entry
    Ref<TamboroFamilyManager> manager;
    std::shared_ptr<Veltrix::Analytics::IAnalytics> analytics;
};
class TamboroFamilyAppsHubController : public Component {
    DESCRIBED(TamboroFamilyAppsHubController)
public:
    void Start() override;
private:
    Ref<TamboroFamilyAppsHubView> view;
    std::vector<AppHubItem> items;
    Ref<TamboroFamilyManager> manager;
};

// Leads from another scene to the hub: a small planet that turns. A family that has just begun doesn't see it.
class TamboroFamilyAppsHubButton : public Component {
    DESCRIBED(TamboroFamilyAppsHubButton)
public:
    void Start() override;
    void Frame() override;
private:
    Ref<SceneObject> pivot;
};
// For parents: leads to the children's menu
class TamboroFamilySettingsButton : public Component {
    DESCRIBED(TamboroFamilySettingsButton)
public:
    void Start() override;
};
}
