#pragma once
#include "cloud/profiles/Profile.h"
#include "engine/base/Tasks.h"
#include "framework/analytics/Analytics.h"
#include <map>

namespace Veltrix::Duvorov {
// All that the game asks of the world outside it: who plays, where parents go, how use is reported.
// One layer is chosen when the app starts.
struct IAppContextServiceLayer {
    virtual ~IAppContextServiceLayer() = default;
    virtual std::shared_ptr<Analytics::IAnalytics> Analytics() = 0;
    virtual std::shared_ptr<Tamboro::Profiles::IProfile> SelectedProfile() = 0;    // who plays; its id names the save file
    virtual bool ManagesProfiles() = 0;                    // the menu then hides its own profile bubble
    virtual void GoToParentArea() = 0;
    virtual Task<> RequestRateApp() = 0;                   // until the request is over
    virtual bool DoAnalyticsWinCurrentLevel() = 0;
    virtual bool CanShowTeacherAvatar() = 0;
    virtual bool CanShowParentArea() = 0;
    virtual bool CanShowMozzleIntroAtStart() = 0;
    virtual bool CanShowRateAppDialogAfterTutorial() = 0;
    virtual bool CanShowProfileSessionMenu() = 0;
    virtual bool UsesExternalParentGate() = 0;             // the layer guards its parents' area itself
    virtual Task<std::string> InitializeLanguage() = 0;    // of the voice
};
enum class ServiceLayer { Veltrix, Tamboro, Default };

// The layer at work, for code that no container builds; null before the app has started and after its end
struct AppContextLayerHelper {
    static inline std::shared_ptr<IAppContextServiceLayer> implementation;
    static IAppContextServiceLayer* API() { return implementation.get(); }
};
class AppContextServiceLayerLifecycle : public IInitializable, public IDisposable {
public:
    explicit AppContextServiceLayerLifecycle(std::shared_ptr<IAppContextServiceLayer> layer) : appContextServiceLayer(std::move(layer)) {}
    void Initialize() override { AppContextLayerHelper::implementation = appContextServiceLayer; }
    void Dispose() override { AppContextLayerHelper::implementation = nullptr; }
private:
    std::shared_ptr<IAppContextServiceLayer> appContextServiceLayer;
};

// How each layer is bound. A room that brings a layer adds it: static const ServiceLayers::Entry family(ServiceLayer::Tamboro, [](Container& c) { ... });
struct ServiceLayers {
    using Binder = std::function<void(Container&)>;
    struct Entry { Entry(ServiceLayer layer, Binder bind) { Binders()[layer] = std::move(bind); } };
    static void Bind(ServiceLayer layer, Container& container);        // fails for one that no room brings
private:
    static std::map<ServiceLayer, Binder>& Binders();
};
}
