/*
 * Tests what the device hands to the game: links that open it, answers that come back through a
 * browser, and logins kept in a file. The browser is played by a handler on AddressOpened, which
 * either opens a link or sends web requests to a local port. Visits finish while the engine steps,
 * so the tests step in a loop until a visit is done or 5000 rounds have passed.
 */
#include "engine/device/Device.h"
#include "engine/base/Files.h"
#include "engine/web/Web.h"
#include "support/EngineTest.h"
#include "support/TestServer.h"
#include <thread>

class DeviceTest : public EngineTest {};
TEST_F(DeviceTest, EachOpeningOfALinkIsToldOnce)
{
    std::vector<std::string> told;
    Device::LinkOpened().Add([&](auto& link) { told.push_back(link); });
    Device::SetLaunch("game://start", {}, 7);
    // The number tells openings apart. 7 was already given to SetLaunch and the second 8 is a
    // repeat, so neither is told; 8, 9 and both zeros are, which makes four.
    for (auto& [link, opening] : {std::pair{"game://start", 7L}, {"game://a", 8L}, {"game://a", 8L}, {"game://a", 9L}, {"game://a", 0L}, {"game://a", 0L}}) Device::OpenedBy(link, opening);
    EXPECT_EQ(told, std::vector<std::string>(4, "game://a"));
    EXPECT_EQ(Device::LaunchLink(), "game://start");
    Device::LinkOpened().Clear();
}
// The page comes back by a link of the app, or to a port of this device
TEST_F(DeviceTest, TheBrowserBringsAnAnswer)
{
    // Started only to learn a free port, and stopped so that the visit can listen there.
    TestServer free;
    auto port = free.Address();
    free.Stop();
    std::string page;
    auto browse = [&](auto& address) {
        // The first link does not begin as the visit expects and must not end it.
        if (address == "https://login/link") { Device::OpenedBy("game://other"); Device::OpenedBy("game://back?code=5"); return; }
        // Captures nothing and takes the port by value, because the coroutine runs on after this
        // lambda is gone.
        auto visit = [](std::string port, std::string* page) -> Task<> {
            // The request for the icon comes first and must not be taken for the answer; whether
            // it fails is of no interest.
            try { co_await Web::Send(WebRequest::Get(port + "/favicon.ico")); } catch (const ErrorStatus&) {}
            auto reply = co_await Web::Send(WebRequest::Get(port + "/back?code=5&state=a%20b"));
            *page = reply.Text();
        };
        Detach(visit(port, &page));
    };
    auto opened = Device::AddressOpened().Add(browse);
    auto waitFor = [](auto done) {                         // others work in their own time
        for (int i = 0; i < 5000 && !done(); ++i) {
            Engine::Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    };
    for (auto& [address, begins, answer] : {std::tuple{"https://login/link", std::string("game://back"), std::string("game://back?code=5")}, {"https://login/port", port + "/back", port + "/back?code=5&state=a%20b"}}) {
        auto visit = TheBridges().browser->Visit(address, begins, {});
        waitFor([&] { return visit.Done(); });
        ASSERT_TRUE(visit.Done() && !visit.Failed());
        EXPECT_EQ(*visit.state->value, answer);
    }
    // The visit can be done before its visitor has read the reply, so the page is awaited
    // separately.
    waitFor([&] { return !page.empty(); });
    EXPECT_NE(page.find("back to the game"), page.npos);
    opened.End();

    // The page comes although the game stands still
    auto visit = TheBridges().browser->Visit("https://login/none", port + "/back", {});
    // std::system blocks this thread, so no step runs until the page has been served. It needs
    // python3 on the path.
    auto ask = "python3 -c \"import urllib.request as u; assert b'back to the game' in u.urlopen('" + port + "/back?code=6', timeout=5).read()\"";
    EXPECT_EQ(std::system(ask.c_str()), 0);
    waitFor([&] { return visit.Done(); });
    ASSERT_TRUE(visit.Done());
    EXPECT_EQ(*visit.state->value, port + "/back?code=6");

    CancellationSource source;
    auto given = TheBridges().browser->Visit("https://login/none", port + "/back", source.Token());
    source.Cancel();
    Engine::Step(2);
    EXPECT_TRUE(given.Failed());
}
TEST_F(DeviceTest, SharedLoginsAreForThisUserOnly)
{
    auto& logins = *TheBridges().logins;
    EXPECT_EQ(logins.Read(), "");
    logins.Write("secret");
    EXPECT_EQ(logins.Read(), "secret");
    EXPECT_EQ(std::filesystem::status(data / "shared-logins.json").permissions(), std::filesystem::perms(0600));
}
