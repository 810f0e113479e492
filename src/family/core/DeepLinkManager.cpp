/*
 * Passes links from the device to the listeners: the one that started the app when HandleLaunchUrl
 * is called, later ones as the device reports them, from construction to Dispose.
 */
#include "family/core/DeepLinkManager.h"
#include "engine/device/Device.h"

namespace Tamboro::Family::DeepLink {
DeepLinkManager::DeepLinkManager() { listening = Device::LinkOpened() += [this](const std::string& url) { OnDeepLinkActivated(url); }; }
Task<> DeepLinkManager::HandleLaunchUrl()
{
    auto url = Device::LaunchLink();
    if (url.empty()) co_return;
    std::vector<Task<>> all;
    // Loops over a copy, so a listener may add another during the round without breaking the
    // iteration.
    for (auto& listener : std::vector(deepLinkListeners)) all.push_back(listener->OnLaunchWithDeepLink(url));
    co_await All(std::move(all));
}
void DeepLinkManager::OnDeepLinkActivated(const std::string& url)
{
    for (auto& listener : std::vector(deepLinkListeners)) listener->OnDeepLinkActivated(url);
}
void DeepLinkManager::Dispose()
{
    listening.End();
    for (auto& listener : std::exchange(deepLinkListeners, {})) listener->Dispose();
}
}
