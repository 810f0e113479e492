#include "shell/layers/DefaultServiceLayer.h"

namespace Veltrix::Duvorov {
using namespace Nimbal::DorazoZentenceToSpeech;

void DefaultServiceLayer::GoToParentArea() { throw Failure("the game on its own has no parents' area outside it"); }
Task<> DefaultServiceLayer::RequestRateApp() { throw Failure("the game on its own asks for no rating"); }
Task<std::string> DefaultServiceLayer::InitializeLanguage()
{
    auto culture = Culture::OfDevice();
    auto english = Culture::Named("en");
    bool speaks = true;
    std::string answer;
    try { answer = co_await player->InitializeLanguage(culture); } catch (const LanguageSupportException&) { speaks = false; }
    if (!speaks) answer = co_await player->InitializeLanguage(english);
    co_return answer;
}
static const ServiceLayers::Entry entry(ServiceLayer::Default, [](Container& c) {
    c.Make<IAppContextServiceLayer>([](Container& c) { return std::make_shared<DefaultServiceLayer>(c.Get<IDorazoZentenceToSpeechPlayer>()); });
});
}
