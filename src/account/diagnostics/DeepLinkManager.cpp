/*
 * Takes the link that launched the app and those opened later, and passes each to the listeners in
 * the order they were added.
 */
#include "account/diagnostics/DeepLinkManager.h"
#include "engine/device/Device.h"
#include <algorithm>

namespace Veltrix::AccountServices::Diagnostics {
std::string DeepLinkManager::ForLog(const std::string& url) { return url.substr(0, url.find_first_of("?#")); }
void DeepLinkManager::Initialize()
{
    std::string first = Device::LaunchLink();
    Log::Info("===> Deep link initialize: url " + ForLog(first) + " with " + std::to_string(listeners.size()) + " listeners");
    links += Device::LinkOpened() += [this](const std::string& url) { OnLink(url); };
    if (!first.empty()) OnLink(first);
}
void DeepLinkManager::RemoveListener(const Listener& listener)
{
    auto i = std::ranges::find(listeners, listener);
    if (i != listeners.end()) listeners.erase(i);
}
void DeepLinkManager::OnLink(const std::string& url)
{
    Log::Info("===> Deep link activated: url " + ForLog(url));
    // Goes through a copy, so a listener may add or remove listeners while it is called.
    for (auto& listener : std::vector(listeners)) {
        Log::Info("===> Deep link activated: url " + ForLog(url) + " for listener " + ShortNameOf(*listener));
        // A listener that throws is reported, and the rest still get the link.
        try { listener->OnDeepLinkActivated(url); } catch (...) { ReportFailure(std::current_exception()); }
    }
}
}
