/*
 * Sends the player to a browser and waits for the address with which the page comes back. Visit
 * chooses by how that address begins: a loopback port opened here, or a link that arrives through
 * Device::LinkOpened. Either way the listening is set up before the browser opens, so a quick
 * answer isn't missed, and an answer that accepts refuses is passed over.
 */
#include "engine/device/Device.h"
#include "engine/device/LocalPort.h"
#include "engine/base/Log.h"
#include "engine/web/Url.h"

static void Open(std::string address) { if (!Device::OpenAddress(std::move(address))) throw Failure("this device opens no browser"); }
using Accepts = std::function<bool(const std::string&)>;
static Task<std::string> VisitFromPort(std::string address, Url back, CancellationToken token, BrowserWishes wishes)
{
    auto root = "http://" + back.host + ":" + std::to_string(back.port);
    LocalPort::Page page;
    if (wishes.page) page = [root, choose = wishes.page](const std::string& target) { return choose(root + target); };
    LocalPort port(back.port, back.path, page);
    Open(std::move(address));
    auto accepts = wishes.accepts;
    std::string answer;
    auto isAnswered = [&] {
        // An empty target means that nothing waits now, and Until asks again later.
        for (auto target = port.Next(); !target.empty(); target = port.Next())
            if (answer = root + target; !accepts || accepts(answer)) return true;
        return false;
    };
    co_await Until(isAnswered, token);
    co_return answer;
}
static Task<std::string> VisitFromLink(std::string address, std::string begins, CancellationToken token, Accepts accepts)
{
    Completion<std::string> answer;
    std::function<void(const std::string&)> heard = [answer, begins, accepts](const std::string& link) mutable {
        if (link.starts_with(begins) && (!accepts || accepts(link))) answer.Set(link);
    };
    auto listening = Device::LinkOpened().Add(heard);
    std::string link;
    try {
        Open(std::move(address));
        // A throw from here or from Open ends the listening too, so no listener outlives its
        // visit.
        link = co_await answer.Wait(token);
    } catch (...) { listening.End(); throw; }
    listening.End();
    co_return link;
}
Task<std::string> InAppBrowser::Visit(std::string address, std::string begins, CancellationToken token, BrowserWishes wishes)
{
    auto back = Url::Parse(begins);
    if (back && back->scheme == "http" && back->IsLoopback() && back->port) return VisitFromPort(std::move(address), *back, std::move(token), std::move(wishes));
    return VisitFromLink(std::move(address), begins, std::move(token), std::move(wishes.accepts));
}
