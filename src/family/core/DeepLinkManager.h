#pragma once
#include "engine/base/Container.h"
#include "engine/base/Events.h"
#include "engine/base/Log.h"

// Links that start the app, or reach it while it runs
namespace Tamboro::Family::DeepLink {
struct IDeepLinkListener : IDisposable {
    virtual Task<> OnLaunchWithDeepLink(std::string url) = 0;
    virtual void OnDeepLinkActivated(const std::string& url) = 0;
    void Dispose() override {}
};
struct DeepLinkException : Failure { using Failure::Failure; };        // a listener rejects a link

namespace DeepLinkParameters {
    constexpr const char *ReferrerApp = "referrerApp", *ReferrerProfile = "referrerProfile", *TestDomain = "testDomain", *DeleteSharedLoginData = "deleteSharedLoginData",
                         *EnableQAGUI = "QA", *DeleteDeviceSecret = "DeleteDeviceSecret", *SendDiagnostics = "send-diagnostics", *BypassSharedLoginStorage = "bypass-sls";
}

// Hands them to its listeners, in the order added
class DeepLinkManager : public Shared, public IDisposable {
public:
    DeepLinkManager();
    void AddListener(std::shared_ptr<IDeepLinkListener> listener) { deepLinkListeners.push_back(std::move(listener)); }
    Task<> HandleLaunchUrl();                              // until all are done; fails if one does
    void OnDeepLinkActivated(const std::string& url);      // a failure ends the round
    void Dispose() override;
private:
    std::vector<std::shared_ptr<IDeepLinkListener>> deepLinkListeners;
    Slot listening;
};
}
