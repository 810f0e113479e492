/*
 * Keeps the objects that show something over the game, and runs one command before the first is
 * added and another once none is left. Both methods log the count afterwards.
 */
#include "family/screens/UICompatibilityManager.h"
#include "engine/base/Format.h"
#include <algorithm>

namespace Tamboro::Family {
static const Colour green{0, 1, 0, 1}, red{1, 0, 0, 1}, cyan{0, 1, 1, 1}, magenta{1, 0, 1, 1};

Task<> UICompatibilityManager::ShowUIModal(Source source, CancellationToken token, Progress progress)
{
    // An object that shows twice is listed once, so a single close removes it.
    if (!std::ranges::count(sources, source.object)) {
        // Runs before the object is listed: if the command fails, the list stays empty and the
        // next call runs it again.
        if (sources.empty() && beforeShowUIModalCommand) co_await beforeShowUIModalCommand->Execute(token, progress);
        sources.push_back(source.object);
        Log("Added source: " + source.name, green);
    }
    Log(Format("{0} sources: {1}", "ShowUIModal", sources.size()), cyan);
}
Task<> UICompatibilityManager::CloseUIModal(Source source, CancellationToken token, Progress progress)
{
    if (std::erase(sources, source.object)) Log("Removed source: " + source.name, red);
    if (sources.empty() && afterClosingUIModalCommand) co_await afterClosingUIModalCommand->Execute(token, progress);
    Log(Format("{0} sources: {1}", "CloseUIModal", sources.size()), magenta);
}
void UICompatibilityManager::Log(const std::string& message, Colour c)
{
    // Two hex digits hold 255 at most, hence the clamp. A share of 0.5 gives 127, which is 7F.
    auto part = [](float share) { return std::clamp(int(share * 255), 0, 255); };
    ::Log::Info(Format("<color=#{0:X2}{1:X2}{2:X2}>{3}</color>", part(c.r), part(c.g), part(c.b), message));
}
}
