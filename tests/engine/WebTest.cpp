/*
 * Sends real requests with Web::Send to a small server that the test runs itself, and checks
 * replies, failures and redirects. Ask starts the request as a detached task, steps the engine
 * until the task has written its outcome, and returns that as one string, so a test compares
 * status, text and body at once. What was really sent is read from the server's list of requests,
 * which grows in the order of the calls.
 */
#include "engine/Web.h"
#include "support/EngineTest.h"
#include "support/TestServer.h"

class WebTest : public EngineTest {
protected:
    TestServer server;
    // "200 body", or the failure's class, text, status and body
    std::string Ask(WebRequest r, CancellationToken token = {})
    {
        std::string got;
        auto ask = [](WebRequest r, CancellationToken t, std::string* got) -> Task<> {
            try { auto reply = co_await Web::Send(std::move(r), t); *got = std::to_string(reply.status) + " " + reply.Text(); }
            catch (const WebError& e) { *got = ShortNameOf(e) + ": " + e.what() + " " + std::to_string(e.reply.status) + " " + e.reply.Text(); }
            catch (const Cancelled&) { *got = "cancelled"; }
        };
        Detach(ask(std::move(r), token, &got));
        // The request only gets on while the engine steps. A reply, a WebError and a cancelling
        // each write a text that isn't empty, which ends the loop; 3000 steps bound the wait.
        for (int i = 0; i < 3000 && got.empty(); ++i) Engine::Step();
        return got;
    }
};
TEST_F(WebTest, SendsWhatItIsTold)
{
    auto at = server.Address();
    for (auto* m : {"GET", "POST", "PUT", "DELETE"}) server.On(m, "/a", {200, m, {}, 0, -1});
    // The escapes in mixed case and the /../ must arrive letter for letter: a client that tidied
    // %3d into %3D would spoil a signature made over the address.
    auto get = WebRequest::Get(at + "/a?sig=a%2Fb%3D%3d&x=1/../2");
    // Header names are compared without regard to case: X-b replaces X-B in its first place but
    // brings its own spelling, hence "X-b: 3;x-a: 2;" below.
    get.Header("X-B", "1").Header("x-a", "2").Header("X-b", "3");
    auto multi = WebRequest::Post(at + "/a");
    multi.parts = {{"note", "hi", "", ""}, {"file", "data", "log.txt", "text/plain"}};
    struct { WebRequest request; std::string body; } cases[] = {{get, ""}, {WebRequest::Post(at + "/a").Json("{}"), "{}"}, {WebRequest::Put(at + "/a").Form({{"a", "b c"}, {"ü", "&"}}), "a=b%20c&%C3%BC=%26"}, {WebRequest::Delete(at + "/a").Text("x", "text/plain"), "x"}, {WebRequest::Delete(at + "/a"), ""}};
    for (auto& c : cases) {
        EXPECT_EQ(Ask(c.request), "200 " + c.request.method);
        EXPECT_EQ(server.Requests().back().body, c.body);
    }
    auto first = server.Requests()[0];
    EXPECT_EQ(first.target, "/a?sig=a%2Fb%3D%3d&x=1/../2");
    std::string order;
    for (auto& h : first.headers) if (h[0] == 'X' || h[0] == 'x') order += h + ";";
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
    EXPECT_EQ(Ask(WebRequest::Get(at + "/none")), "ErrorStatus: 404 NotFound 404 nothing here");
    EXPECT_TRUE(Ask(WebRequest::Get(at + "/half")).starts_with("BadReply: "));
    EXPECT_EQ(Ask(slow), "NoAnswer: Request timeout 0 ");
    EXPECT_EQ(Ask(WebRequest::Get("http://example.com/")), "NoAnswer: only https is spoken 0 ");
    // Sent as it stands, the value would smuggle in a second header Y. Status 0 instead of the 404
    // of /none shows that no reply came.
    EXPECT_EQ(Ask(WebRequest::Get(at + "/none").Header("X", "1\r\nY: 2")), "NoAnswer: a line break in the header X 0 ");
    CancellationSource source;
    // The source is passed by value, yet cancelling the copy reaches the token of the original:
    // copies share one state.
    auto cancel = [](CancellationSource s) -> Task<> { co_await Seconds(0.05f); s.Cancel(); };
    Detach(cancel(source));
    EXPECT_EQ(Ask(WebRequest::Get(at + "/slow"), source.Token()), "cancelled");
    server.Stop();
    EXPECT_TRUE(Ask(WebRequest::Get(at + "/none")).starts_with("NoAnswer: "));
}
TEST_F(WebTest, ALoginStaysWithItsHost)
{
    TestServer other;
    other.On("GET", "/b", {200, "there", {"ETag: \"5\""}, 0, -1});
    auto elsewhere = other.Address();
    // Both servers run on this machine, so only the other name makes the second one a different
    // host to the client.
    elsewhere.replace(elsewhere.find("127.0.0.1"), 9, "localhost");
    server.On("GET", "/a", {302, "", {"Location: " + elsewhere + "/b"}, 0, -1});
    auto r = WebRequest::Get(server.Address() + "/a").Header("Authorization", "Bearer secret");
    EXPECT_EQ(Ask(r), "200 there");
    EXPECT_EQ(server.Requests()[0].Header("Authorization"), "Bearer secret");
    EXPECT_EQ(other.Requests()[0].Header("Authorization"), "");
    // Unfollowed, the redirect is a reply like others and no ErrorStatus.
    r.followsRedirects = false;
    EXPECT_EQ(Ask(r), "302 ");
}
