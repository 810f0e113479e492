/*
 * Provides the service layer for the game on its own and registers it for ServiceLayer::Default.
 */
#include "shell/layers/DefaultServiceLayer.h"

namespace Veltrix::Duvorov {
void DefaultServiceLayer::GoToParentArea() { throw Failure("the game on its own has no parents' area outside it"); }
// No coroutine, so it throws at the call itself and not when the task is awaited.
Task<> DefaultServiceLayer::RequestRateApp() { throw Failure("the game on its own asks for no rating"); }
Task<std::string> DefaultServiceLayer::InitializeLanguage()
{
    // Reads the preferences at each call, so a language changed since then is used.
    return player->InitializeLanguage(Localization::TextManager::GetCultureInfoFromLanguagePair(preferences->CurrentLanguage, preferences->CurrentSubLanguage));
}
// Registers itself while static objects are built, before any installer asks for the layer.
static const ServiceLayers::Entry entry(ServiceLayer::Default, [](Container& c) {
    c.Make<IAppContextServiceLayer>([](Container& c) { return std::make_shared<DefaultServiceLayer>(c.Get<App::AppPrefManager>(), c.Get<DefaultServiceLayer::Player>()); });
});
}
