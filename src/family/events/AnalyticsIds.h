#pragma once
#include "cloud/profiles/ProfileManager.h"
#include "engine/widgets/Widget.h"
#include "family/core/Session.h"
#include "framework/analytics/Analytics.h"

namespace Tamboro::Family::Analytics {
using AnyAnalytics = std::shared_ptr<Veltrix::Analytics::IAnalytics>;
// Reports name the child who plays,
class AnalyticsProfileIdSetter : public IDisposable {
public:
    AnalyticsProfileIdSetter(std::shared_ptr<Profiles::IProfileManager> profileManager, AnyAnalytics analytics);
    void Dispose() override { selections.End(); }
private:
    void OnProfileSelected(const std::string& id) { analytics->SetUserProperty("profile_id", id); }
    std::shared_ptr<Profiles::IProfileManager> profileManager;
    AnyAnalytics analytics;
    Slot selections;
};
// and the account, but no id that the tablet has thought up
class AnalyticsUserIdSetter : public IDisposable {
public:
    AnalyticsUserIdSetter(std::shared_ptr<IUserIdProvider> provider, AnyAnalytics analytics);
    void SetUserId(const std::string& id);
    void Dispose() override { changes.End(); }
private:
    std::shared_ptr<IUserIdProvider> provider;
    AnyAnalytics analytics;
    Slot changes;
};
}
namespace Tamboro::Family {
// Opens a page in the family's language, behind the gate
class URLButton : public Button {
    DESCRIBED(URLButton)
public:
    std::string url, location;                             // the latter follows the language
    void Start() override;
private:
    void OnParentGateVerified();
};
}
