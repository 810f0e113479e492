/*
 * Shares out the links that open the app among listeners, which receive the full link while the
 * log gets a shortened one. Delivery starts with Initialize and ends for system links with
 * Dispose.
 */
#pragma once
#include "engine/base/Container.h"
#include "engine/base/Events.h"

// Links that open the app, or bring it back
namespace Veltrix::AccountServices::Diagnostics {
struct IDeepLinkListener {
    virtual ~IDeepLinkListener() = default;
    virtual void OnDeepLinkActivated(const std::string& url) = 0;
};
class DeepLinkManager : public Shared, public IInitializable, public IDisposable {
public:
    using Listener = std::shared_ptr<IDeepLinkListener>;
    explicit DeepLinkManager(std::vector<Listener> listeners = {}) : listeners(std::move(listeners)) {}
    void Initialize() override;
    void Dispose() override { links.Clear(); }
    // A listener added after Initialize misses the launch link. One added twice is called twice,
    // and RemoveListener takes away one entry at a time.
    void AddListener(Listener listener) { listeners.push_back(std::move(listener)); }
    void RemoveListener(const Listener& listener);
    void SimulateDeepLink(const std::string& url) { OnLink(url); }
    static std::string ForLog(const std::string& url);     // a login's way back bears its code
private:
    void OnLink(const std::string& url);
    std::vector<Listener> listeners;
    Subscriptions links;
};
}
