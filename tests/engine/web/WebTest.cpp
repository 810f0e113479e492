/*
 * Sends requests to a small server inside the test and checks what arrives there and what comes
 * back. Ask turns every outcome, be it a reply, a failure or a cancelling, into one line of text,
 * so most tests compare strings; where two requests must overlap or headers matter, Web::Send is
 * used directly. Replies are taken in while frames are stepped, so each wait is a loop around
 * Engine::Step. The server keeps its requests in order, and the tests read them afterwards.
 */
#include "engine/web/Web.h"
#include "support/EngineTest.h"
#include "support/TestServer.h"
#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <thread>
#include <unistd.h>

class WebTest : public EngineTest {
protected:
    TestServer server;
    // "200 body", or the failure's class, text, status and body
    std::string Ask(WebRequest r, CancellationToken token = {})
    {
        std::string got;
        // A coroutine's frame holds its parameters but not the captures of its lambda, so
        // everything is passed in and nothing captured.
        auto ask = [](WebRequest r, CancellationToken t, std::string* got) -> Task<> {
            try { auto reply = co_await Web::Send(std::move(r), t); *got = std::to_string(reply.status) + " " + reply.Text(); }
            catch (const WebError& e) { *got = ShortNameOf(e) + ": " + e.what() + " " + std::to_string(e.reply.status) + " " + e.reply.Text(); }
            catch (const Cancelled&) { *got = "cancelled"; }
        };
        Detach(ask(std::move(r), token, &got));
        // Each way out of the coroutine writes some text, so an empty string means that it is
        // still on its way.
        for (int i = 0; i < 3000 && got.empty(); ++i) Engine::Step();
        return got;
    }
};
TEST_F(WebTest, SendsWhatItIsTold)
{
    auto at = server.Address();
    // The answer's body is the method, so the reply itself shows which one reached the server.
    // HEAD brings no body, and its line is just "200 ".
    for (auto* m : {"GET", "POST", "PUT", "DELETE", "HEAD"}) server.On(m, "/a", {200, m, {}, 0, -1});
    // The query must arrive letter for letter: mixed case in %3D%3d and the "/../" would show any
    // tidying up.
    auto get = WebRequest::Get(at + "/a?sig=a%2Fb%3D%3d&x=1/../2");
    get.Header("X-B", "1").Header("x-a", "2").Header("X-b", "3");
    auto multi = WebRequest::Post(at + "/a");
    multi.parts = {{"note", "hi", "", ""}, {"file", "data", "log.txt", "text/plain"}};
    struct { WebRequest request; std::string body; } cases[] = {{get, ""}, {WebRequest::Post(at + "/a").Json("{}"), "{}"}, {WebRequest::Put(at + "/a").Form({{"a", "b c"}, {"ü", "&"}}), "a=b%20c&%C3%BC=%26"}, {WebRequest::Delete(at + "/a").Text("x", "text/plain"), "x"}, {WebRequest::Delete(at + "/a"), ""},
        {WebRequest::Post(at + "/a"), ""}, {WebRequest::Get(at + "/a").Text("y", "text/plain"), "y"}, {WebRequest::Head(at + "/a"), ""}};
    for (auto& c : cases) {
        EXPECT_EQ(Ask(c.request), "200 " + (c.request.method == "HEAD" ? "" : c.request.method));
        EXPECT_EQ(server.Requests().back().method, c.request.method);
        EXPECT_EQ(server.Requests().back().body, c.body);
    }
    auto first = server.Requests()[0];
    EXPECT_EQ(first.target, "/a?sig=a%2Fb%3D%3d&x=1/../2");
    std::string order;
    for (auto& h : first.headers) if (h[0] == 'X' || h[0] == 'x') order += h + ";";
    // Names are compared without regard to case: the third call replaces the first in its place,
    // with its own spelling, and x-a stays second.
    EXPECT_EQ(order, "X-b: 3;x-a: 2;");
    EXPECT_EQ(Ask(multi), "200 POST");
    auto body = server.Requests().back().body;
    EXPECT_LT(body.find("name=\"note\""), body.find("name=\"file\"; filename=\"log.txt\""));
}
TEST_F(WebTest, TellsItsFailuresApart)
{
    auto at = server.Address();
    server.On("GET", "/half", {200, "0123456789", {}, 0, 48});
    server.On("GET", "/slow", {200, "late", {}, 5, -1});
    auto slow = WebRequest::Get(at + "/slow");
    slow.timeout = 0.05f;
    // Class, text, status and body. Where no reply came, the status is 0 and the body empty, so
    // those lines end in "0 ".
    EXPECT_EQ(Ask(WebRequest::Get(at + "/none")), "ErrorStatus: 404 NotFound 404 nothing here");
    EXPECT_TRUE(Ask(WebRequest::Get(at + "/half")).starts_with("BadReply: "));
    EXPECT_EQ(Ask(slow), "NoAnswer: Request timeout 0 ");
    EXPECT_EQ(Ask(WebRequest::Get("http://example.com/")), "NoAnswer: only https is spoken 0 ");
    // Written out as it is, the value would end its line, and "Y: 2" would become a header of its
    // own.
    EXPECT_EQ(Ask(WebRequest::Get(at + "/none").Header("X", "1\r\nY: 2")), "NoAnswer: a line break in the header X 0 ");
    CancellationSource source;
    // Takes the source by value, so the coroutine has its own handle while it waits.
    auto cancel = [](CancellationSource s) -> Task<> { co_await Seconds(0.05f); s.Cancel(); };
    Detach(cancel(source));
    EXPECT_EQ(Ask(WebRequest::Get(at + "/slow"), source.Token()), "cancelled");
    server.On("GET", "/away", {302, "", {"Location: http://[::ffff:127.0.0.1]" + at.substr(at.rfind(':')) + "/none"}, 0, -1});
    EXPECT_TRUE(Ask(WebRequest::Get(at + "/away")).starts_with("BadReply: a redirect to plain http"));       // written so, it counts as another machine
    server.Stop();
    EXPECT_TRUE(Ask(WebRequest::Get(at + "/none")).starts_with("NoAnswer: "));
}
TEST_F(WebTest, ProgressGrowsAndItsListenersMayFailOrCancel)
{
    server.On("POST", "/big", {200, std::string(3'000'000, 'a'), {}, 0, -1});
    std::vector<float> told;
    auto big = WebRequest::Post(server.Address() + "/big").Text(std::string(1'000'000, 'b'), "text/plain");
    big.progress = [&](float p) { told.push_back(p); if (told.size() == 1) throw std::runtime_error("a listener's fault"); };
    // 3,000,000 letters and the four of "200 ". The exception from the first progress call is
    // logged and doesn't stop the request.
    EXPECT_EQ(Ask(big).size(), 3'000'004u);
    EXPECT_EQ(Take(LogType::Exception).size(), 1u);
    // One scale serves the whole exchange: it may not fall back when sending is over and receiving
    // begins.
    EXPECT_TRUE(std::ranges::is_sorted(told));
    EXPECT_EQ(told.back(), 1);
    CancellationSource source;
    // Cancels from inside the request's own progress call.
    big.progress = [&](float) { source.Cancel(); };
    EXPECT_EQ(Ask(big, source.Token()), "cancelled");
}
TEST_F(WebTest, RequestsRunSideBySide)
{
    std::atomic<int> here = 0;
    auto meet = [&](const TestServer::Request&) {          // answers only once both are there
        ++here;
        // Waits about a second at most. Sent one after the other, the first request would find
        // here at 1 all that time and get a 500.
        for (int i = 0; i < 1000 && here < 2; ++i) usleep(1000);
        return TestServer::Answer{here == 2 ? 200 : 500, "", {}, 0, -1};
    };
    server.On("GET", "/meet", meet);
    // Nobody awaits it yet; it has to be under way while Ask runs the second one.
    auto first = Web::Send(WebRequest::Get(server.Address() + "/meet"));
    EXPECT_EQ(Ask(WebRequest::Get(server.Address() + "/meet")), "200 ");
    for (int i = 0; i < 1000 && !first.Done(); ++i) Engine::Step();
    EXPECT_TRUE(first.Done() && !first.Failed());
}
TEST_F(WebTest, APostThatIsSentElsewhereGoesOnAsAGet)
{
    server.On("POST", "/a", {303, "", {"Location: /b"}, 0, -1});
    // Only GET is answered here, so a POST sent on to /b wouldn't bring "there".
    server.On("GET", "/b", {200, "there", {}, 0, -1});
    EXPECT_EQ(Ask(WebRequest::Post(server.Address() + "/a").Json("{}")), "200 there");
}
TEST_F(WebTest, APostIsSentOnceThoughItsLineDies)
{
    server.On("POST", "/a", TestServer::Answer());
    Ask(WebRequest::Post(server.Address() + "/a"));        // the line is kept
    server.On("POST", "/a", {200, "", {}, 0, 0});
    EXPECT_TRUE(Ask(WebRequest::Post(server.Address() + "/a")).starts_with("NoAnswer"));
    // A silent second try would make three. The server may have acted on the POST before the line
    // broke, so it mustn't be repeated.
    EXPECT_EQ(server.Requests().size(), 2u);
}
TEST_F(WebTest, AServerThatNobodyVouchesForIsRefused)
{
    auto port = server.Address().substr(server.Address().rfind(':') + 1);
    // Frees the port, which openssl then takes over.
    server.Stop();
    // Makes a certificate signed by itself, then starts a server in the background that ends after
    // 20 s at the latest. Its process number goes into the file id, for the kill below.
    auto begin = "cd " + data.string() + " && openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -keyout key -out cert -days 1 -subj /CN=localhost 2>/dev/null"
        " && { timeout 20 openssl s_server -quiet -www -accept " + port + " -cert cert -key key >/dev/null 2>&1 & echo $! >id; }";
    ASSERT_EQ(std::system(begin.c_str()), 0);
    std::string got;
    // Goes on as long as the failure speaks of connecting, that is, until the server listens; the
    // first round runs in any case.
    for (int i = 0; i < 500 && (i == 0 || got.find("connect") != got.npos); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(20));        // it takes a moment to open
        got = Ask(WebRequest::Get("https://localhost:" + port + "/"));
    }
    EXPECT_EQ(std::system(("kill $(cat " + (data / "id").string() + ")").c_str()), 0);
    EXPECT_TRUE(got.starts_with("NoAnswer: ") && got.find("certificate") != got.npos) << got;
}
TEST_F(WebTest, ALoginStaysWithItsHost)
{
    TestServer other;
    other.On("GET", "/b", {200, "there", {"ETag: \"5\""}, 0, -1});
    auto elsewhere = other.Address();
    // The same machine under another name, which is enough to make it another host.
    elsewhere.replace(elsewhere.find("127.0.0.1"), 9, "localhost");
    server.On("GET", "/a", {302, "", {"Location: " + elsewhere + "/b"}, 0, -1});
    auto r = WebRequest::Get(server.Address() + "/a").Header("Authorization", "Bearer secret");
    EXPECT_EQ(Ask(r), "200 there");
    EXPECT_EQ(server.Requests()[0].Header("Authorization"), "Bearer secret");
    EXPECT_EQ(other.Requests()[0].Header("Authorization"), "");
    r.followsRedirects = false;
    // With redirects off, the 302 is an ordinary reply and no ErrorStatus.
    EXPECT_EQ(Ask(r), "302 ");
    auto tagged = Web::Send(WebRequest::Get(other.Address() + "/b"));
    for (int i = 0; i < 1000 && !tagged.Done(); ++i) Engine::Step();
    // Ask gives only status and text, so this one reads the reply itself; the header is found in
    // spite of its other spelling.
    EXPECT_EQ(tagged.state->value->headers.Get("etag"), "\"5\"");
}
