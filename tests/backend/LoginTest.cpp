/*
 * Runs the real login client against a local server, with the test in the role of the browser. A
 * login opens a page, browse answers it by calling the redirect address, and the client exchanges
 * the code for a token and then fetches the user. Begin() builds the client anew over the same
 * account file, which is how the tests restart the app. Tests swap browse or the server's replies
 * to bring about failures, and must step frames while they wait, because the server works in real
 * time on its own.
 */
#include "backend/loginaccess/LoginAccessController.h"
#include "backend/oauth/Browsers.h"
#include "backend/oauth/OAuthRxManager.h"
#include "engine/content/Content.h"
#include "engine/device/Device.h"
#include "engine/device/LocalPort.h"
#include "engine/web/Url.h"
#include "support/EngineTest.h"
#include "support/TokenEndpoint.h"
#include <thread>

using namespace Nimbal::LoginAccess;
using namespace Nimbal::Backend;
using namespace Nimbal::Backend::UserBackend;

// The real client against a server; the test is the browser
class LoginTest : public EngineTest {
protected:
    struct Pupils : Shared, IUserService<IUserInfo>, IAuthenticable {
        explicit Pupils(const std::string& at) : service(std::make_shared<Stubs::UserStudentService>(at, std::make_shared<Nimbal::Persistence::JsonSerializor>())) {}
        std::shared_ptr<Stubs::UserStudentService> service;
        std::shared_ptr<IAuthenticator> Authenticator() const override { return service->Authenticator(); }
        void SetAuthenticator(std::shared_ptr<IAuthenticator> a) override { service->SetAuthenticator(std::move(a)); }
        Task<std::shared_ptr<IUserInfo>> GetUserInfo(CancellationToken token) override
        {
            // Awaited and returned again because a task of the concrete user type is not a task of
            // IUserInfo; the pointer converts on the way out.
            auto user = co_await service->GetUserInfo(token);
            co_return user;
        }
    };
    struct Disk : Nimbal::Persistence::FileBaseDataStorage {
        using FileBaseDataStorage::FileBaseDataStorage;
        bool full = false;
        // Throws before anything is written, so the file keeps its last good content.
        void Save() override { if (full) throw FileError("the disk is full"); FileBaseDataStorage::Save(); }
    };
    TestServer server;
    TokenEndpoint tokens{server};
    std::shared_ptr<Disk> disk;
    // The app's own callback address. SetUp takes its port from a server that it opens and closes
    // at once, so the port is free for the app.
    std::string redirect;
    std::vector<std::string> pages;                        // that the browser was asked to open
    // The usual browser, which answers straight away with a valid code. Tests that replace it keep
    // a copy when they need it again.
    std::function<void(const std::string& page)> browse = [this](auto& page) { Return(page, "code=" + Url::Encode(tokens.CodeFor(page))); };
    OAuth::OAuthManager* oauth = nullptr;
    std::shared_ptr<Pupils> users;
    std::shared_ptr<LoginAccessController> login;
    Subscription browsing;

    void SetUp() override
    {
        EngineTest::SetUp();
        { TestServer free; redirect = free.Address() + "/oauth/callback"; }
        LeadsTo("Ida");
        // Every opened page is noted, but only login pages are answered; the log-out page just
        // stays in the list.
        browsing = Device::AddressOpened().Add([this](auto& page) { pages.push_back(page); if (page.find("/login") != page.npos) browse(page); });
        Begin();
    }
    void TearDown() override { login = nullptr; browsing.End(); EngineTest::TearDown(); }
    void Begin()                                           // as the app does when it starts
    {
        oauth = Copy(Content::Load<Template>("OAuthManager"))->Get<OAuth::OAuthManager>();
        auto settings = std::make_shared<OAuth::OAuthSettings>();
        settings->authorizationEndpoint = server.Address() + "/login";
        settings->tokenEndpoint = server.Address() + "/token";
        settings->sessionDestructionEndpoint = server.Address() + "/goodbye";
        settings->redirectUri = redirect;
        oauth->OverrideSettings(settings);
        using namespace Nimbal::Persistence;
        disk = std::make_shared<Disk>(std::make_shared<ObjectFileStorer>(std::make_shared<JsonUtilitySerializor>(), data / "account.json"));
        // On the first start there is no file yet. The storage must be filled before LoadSession
        // asks it for a session.
        if (Files::Exists(data / "account.json")) disk->Load();
        login = std::make_shared<LoginAccessController>(Container::Hold(oauth), users = std::make_shared<Pupils>(server.Address()), disk, LoginAccessController::Settings{false});
        login->LoadSession();
    }
    void Return(const std::string& page, const std::string& answer, std::string state = "")
    {
        // The state has to match the one in the opened page. Passing another one imitates an
        // answer to a different login.
        if (state.empty()) state = Url::Parse(page)->Query("state").value_or("");
        // The address is taken by value and nothing is captured, because the visit goes on after
        // this call has returned.
        auto visit = [](std::string url) -> Task<> { co_await Web::Send(WebRequest::Get(url)); };
        Detach(visit(redirect + "?session_state=1&" + answer + "&state=" + state));
    }
    void LeadsTo(const std::string& name) { server.On("GET", "/api/v2/profiles/me", {200, R"({"id":"p1","identifier":")" + name + "\"}", {}, 0, -1}); }
    void Wait(const std::function<bool()>& condition)      // for the server, which works in its own time
    {
        // Up to 5000 rounds of a frame and a millisecond, so both engine time and real time pass.
        // Running out shows as a failed expectation.
        for (int i = 0; i < 5000 && !condition(); ++i) { Engine::Step(); std::this_thread::sleep_for(std::chrono::milliseconds(1)); }
        EXPECT_TRUE(condition());
    }
    // Counts 60 frames to the second and does not sleep: Play(0.1f) is 6 frames, and engine time
    // runs far ahead of the server's.
    void Play(float seconds) { for (int i = 0; i < int(seconds * 60); ++i) Engine::Step(); }
    // The name of who is there then, or the failures down to the cause
    template<class T> std::string Outcome_(Task<T> task, float within = 11)
    {
        // Marked before the wait, as many of these tasks are meant to fail and the failure is read
        // here.
        task.state->watched = true;
        // The limit is in real seconds. Giving up yields a text of its own, so a hanging task
        // fails the comparison and does not block the run.
        for (auto end = std::chrono::steady_clock::now() + std::chrono::duration<float>(within); !task.Done() && std::chrono::steady_clock::now() < end;) {
            Engine::Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        if (!task.Done()) return "waits for ever";
        if (!task.Failed()) return (*task.state->value)->UserName();
        // Asked before the chain is walked, so a cancellation buried in other failures still reads
        // as plain \"cancelled\".
        if (FindFailure<Cancelled>(task.state->failure)) return "cancelled";
        std::string all;
        for (auto e = task.state->failure; e; e = InnerOf(e)) {
            try { std::rethrow_exception(e); } catch (const std::exception& x) { all += (all.empty() ? "" : " < ") + std::string(x.what()); }
            // The walk goes from the outer failure to its cause. Once past the login's own
            // wrapper, a network failure ends it with a fixed remark, since the texts below would
            // depend on the system. A stopped server thus reads \"Something went wrong when
            // logging in < Error 0 -->  (no network)\".
            if (FindFailure<BackendNetworkException>(e) && !FindFailure<LoginAccessException>(e)) return all + " (no network)";
        }
        return all;
    }
    std::string Files_()                                   // what the app has written and logged, but for the account's file
    {
        std::string all;
        // The account's file is left out because the tokens have to be in there; anywhere else
        // they count as leaked.
        for (auto& f : std::filesystem::recursive_directory_iterator(data)) if (f.is_regular_file() && f.path().filename() != "account.json") all += Files::ReadText(f.path());
        for (auto& e : log) all += e.text;
        return all;
    }
};

TEST_F(LoginTest, LastsUntilTheLogOut)
{
    ASSERT_EQ(Outcome_(login->Login({})), "Ida");
    EXPECT_FALSE(login->SessionExpired());
    EXPECT_EQ(server.Requests().back().Header("Authorization"), "Bearer " + oauth->CurrentToken()->AccessToken());

    // Makes the token expired at once, without waiting for its time to run out.
    oauth->CurrentToken()->expires_in = -1;
    auto old = oauth->CurrentToken()->RefreshToken();
    EXPECT_EQ(Outcome_(LoginAccessControllerExtensions::CheckOrRefreshSession(login, {})), "Ida");
    EXPECT_NE(oauth->CurrentToken()->RefreshToken(), old);

    Begin();                                               // killed, and started again
    ASSERT_TRUE(LoginAccessControllerExtensions::LoggedInAndSessionValid(*login));
    EXPECT_EQ(login->CurrentUser()->UserName(), "Ida");

    // Held on to beyond the log-out, so its secrets can be searched for at the end.
    auto token = oauth->CurrentToken();
    // An authenticator that somebody else put in has to survive the log-out, which may take away
    // only its own.
    auto theirs = std::make_shared<OAuth::OAuthenticator>(nullptr);
    users->SetAuthenticator(theirs);
    // A log-out yields the user who has left; with nobody logged in, the second one fails.
    EXPECT_EQ(Outcome_(login->Logout({}, false)), "Ida");
    EXPECT_EQ(users->Authenticator(), theirs);
    EXPECT_EQ(pages.back(), server.Address() + "/goodbye");
    EXPECT_FALSE(oauth->CurrentToken());
    EXPECT_EQ(Outcome_(login->Logout({}, false)), "No user to sign out");
    Begin();
    EXPECT_FALSE(login->LoggedIn());

    auto written = Files_();
    // The code is searched for as it is and as it looks inside an address.
    for (auto& secret : {token->access_token, token->refresh_token, std::string("code +&"), Url::Encode("code +&")}) EXPECT_EQ(written.find(secret), written.npos) << secret;
}
TEST_F(LoginTest, WhoSatThereUntilTheSessionRanOutCanGoOn)
{
    ASSERT_EQ(Outcome_(login->Login({})), "Ida");
    auto old = "Bearer " + oauth->CurrentToken()->AccessToken();
    // The server turns the first token away and gives another name to any other, so \"Ada\" proves
    // that a new token was used.
    server.On("GET", "/api/v2/profiles/me", [old](auto& request) { return request.Header("Authorization") == old ? TestServer::Answer{401, "", {}, 0, -1} : TestServer::Answer{200, R"({"id":"p1","identifier":"Ada"})", {}, 0, -1}; });
    // A 401 alone does not start a refresh while the token is still valid by its own times. Only
    // the expired one below is renewed before the call.
    EXPECT_TRUE(Outcome_(users->GetUserInfo({})).starts_with("401 "));
    EXPECT_EQ(tokens.refreshes, 0);
    oauth->CurrentToken()->expires_in = -1;
    EXPECT_EQ(Outcome_(users->GetUserInfo({})), "Ada");
    EXPECT_EQ(tokens.refreshes, 1);
    Begin();                                               // and is still logged in at the next start
    EXPECT_TRUE(LoginAccessControllerExtensions::LoggedInAndSessionValid(*login));
}
// The class code of a child who has left is sent nowhere, and nobody is told that a code is wrong because the network has gone
TEST_F(LoginTest, ASessionIsRenewedOnceForAllWhoStillWait)
{
    ASSERT_EQ(Outcome_(login->Login({})), "Ida");
    auto old = "Bearer " + oauth->CurrentToken()->AccessToken();
    server.On("GET", "/api/v2/profiles/me", [old](auto& request) { return request.Header("Authorization") == old ? TestServer::Answer{401, "", {}, 0, -1} : TestServer::Answer{200, R"({"id":"p1","identifier":"Ada"})", {}, 0, -1}; });
    oauth->CurrentToken()->expires_in = -1;
    // Both calls meet the same expired token and have to share one refresh; a second one might
    // present a refresh token that is already used up.
    auto first = users->GetUserInfo({}), second = users->GetUserInfo({});
    EXPECT_EQ(Outcome_(first) + Outcome_(second), "AdaAda");
    EXPECT_EQ(tokens.refreshes, 1);

    server.On("GET", "/api/v2/profiles/me", {401, "", {}, 0, -1});
    // The reply comes late and brings a token that is already expired, so there is time to leave
    // during the refresh and the next call has to refresh again.
    server.On("POST", "/token", {200, R"({"access_token":"t","expires_in":-1,"refresh_token":"r"})", {}, 2, -1});
    oauth->CurrentToken()->expires_in = -1;
    CancellationSource left;
    auto asking = users->GetUserInfo(left.Token());
    Wait([&] { return oauth->Refreshing(); });
    left.Cancel();
    // The one who left is let go within a second, while the refresh itself runs on and its result
    // \"r\" is kept.
    EXPECT_EQ(Outcome_(asking, 1), "cancelled");
    Wait([&] { return !oauth->Refreshing(); });
    EXPECT_EQ(oauth->CurrentToken()->RefreshToken(), "r");

    // The reply breaks off halfway. That must count as a network failure and not as a refusal.
    server.On("POST", "/token", {200, R"({"access_token":"u"})", {}, 0, 60});
    EXPECT_TRUE(Outcome_(users->GetUserInfo({})).ends_with("(no network)"));
}
TEST_F(LoginTest, EachWayToFailEndsItAndTheNextWorks)
{
    auto usual = browse;
    // The reply is copied into the returned function, which is called long after this parameter is
    // gone.
    auto answer = [&](TestServer::Answer a) { return [&, a] { server.On("POST", "/token", a); }; };
    const std::string wrong = "Something went wrong when logging in < ";
    // The outcomes are compared word for word down to the cause. For the page instead of JSON the
    // message gives only its size: \"<html>secret\" has 12 bytes, and none of them may appear.
    struct { const char* name; std::function<void()> arrange; std::string outcome; } cases[] = {
        {"refused", answer({400, R"({"error":"invalid_grant","error_description":"Invalid grant"})", {}, 0, -1}), wrong + "Error 400 --> Invalid grant < 400 BadRequest"},
        {"refused with 200", answer({200, R"({"error":"a","error_description":"b"})", {}, 0, -1}), wrong + "Error : a\nb"},
        {"a page instead", answer({200, "<html>secret", {}, 0, -1}), wrong + "OAuthAuthentication : Failed to parse data (12 bytes) into JsonError < not JSON at byte 1"},
        {"a page with 503", answer({503, "<html>secret", {}, 0, -1}), wrong + "Error 503 -->  < 503 ServiceUnavailable"},
        {"half a reply", answer({200, R"({"access_token":"abc"})", {}, 0, 60}), wrong + "Error 200 -->  (no network)"},
        {"server off", [&] { browse = [&](auto& page) { usual(page); server.Stop(); }; }, wrong + "Error 0 -->  (no network)"},
        {"\"no\"", [&] { browse = [&](auto& page) { Return(page, "error=access_denied"); }; }, "cancelled"},
        {"another error", [&] { browse = [&](auto& page) { Return(page, "error=server_error&error_description=busy"); }; }, wrong + "Error : server_error\nbusy"},
        {"an old tab first", [&] { browse = [&](auto& page) { Return(page, "code=old", "123"); usual(page); }; }, "Ida"}};
    for (auto& c : cases) {
        c.arrange();
        EXPECT_EQ(Outcome_(login->Login({})), c.outcome) << c.name;
        // Holds only because each round ends with a log-out; a user left over from before would
        // still count as logged in.
        EXPECT_EQ(login->LoggedIn(), c.outcome == "Ida") << c.name;
        EXPECT_FALSE(login->LoggingIn());
        if (c.name == std::string("server off")) server.Start();
        browse = usual;
        // Puts back a working token reply, as several cases have replaced it. The same client must
        // then log in without a restart.
        server.On("POST", "/token", [this](auto&) { return TestServer::Answer{200, R"({"access_token":"t","expires_in":9,"refresh_token":"r"})", {}, 0, -1}; });
        EXPECT_EQ(Outcome_(login->Login({})), "Ida") << "after " << c.name;
        Outcome_(login->Logout({}, false));
    }
    // Settings without any address fail at once with a message of their own.
    oauth->OverrideSettings(std::make_shared<OAuth::OAuthSettings>());
    EXPECT_EQ(Outcome_(login->Login({})), wrong + "there is no address of a login page");
}
// Codes, verifiers and refresh tokens are for the account server only
TEST_F(LoginTest, SecretsFollowNoRedirect)
{
    // Would hand out a valid token if asked, so a redirect that was followed would show as a
    // success as well as in its list of requests.
    TestServer stranger;
    ASSERT_EQ(Outcome_(login->Login({})), "Ida");
    oauth->Settings()->clientSecret = "xyzzy";
    oauth->Settings()->revokeTokenEndpoint = server.Address() + "/revoke";
    auto rx = oauth->object().Get<OAuth::OAuthRxManager>();
    for (int status : {301, 302, 307, 308}) {
        // Both methods, because clients commonly turn a POST into a GET on 301 and 302, while 307
        // and 308 repeat it with its body.
        for (auto* method : {"GET", "POST"}) stranger.On(method, "/token", {200, R"({"access_token":"t","expires_in":9,"refresh_token":"r"})", {}, 0, -1});
        for (auto* target : {"/token", "/revoke"}) server.On("POST", target, {status, "", {"Location: " + stranger.Address() + "/token"}, 0, -1});
        auto told = " < Error " + std::to_string(status) + " --> ";
        EXPECT_EQ(Outcome_(login->RefreshSession({})), "Something went wrong when refreshing" + told);
        EXPECT_EQ(Outcome_(login->Login({})), "Something went wrong when logging in" + told);
        auto revoked = rx->RevokeToken({});
        revoked.state->watched = true;
        Wait([&] { return revoked.Done(); });
        EXPECT_TRUE(revoked.Failed());
        EXPECT_TRUE(stranger.Requests().empty()) << status;
        // Neither the failed refresh nor the failed login may push out the user from before.
        EXPECT_EQ(login->CurrentUser()->UserName(), "Ida");
    }
}
TEST_F(LoginTest, ANoticeInPlaceOfTheUserIsNobody)
{
    ASSERT_EQ(Outcome_(login->Login({})), "Ida");
    // Three replies with status 200 that name no user: an object of another shape, one with an
    // empty id, and a bare null. The earlier user has to stay, in memory and after a restart.
    for (auto& [reply, why] : {std::pair{R"({"message":"maintenance"})", "what came is no UserStudentInfo"}, {R"({"id":"","identifier":"Tom"})", "the server knows no such user"}, {"null", "the server knows no such user"}}) {
        server.On("GET", "/api/v2/profiles/me", {200, reply, {}, 0, -1});
        EXPECT_EQ(Outcome_(login->RefreshSession({})), std::string("Something went wrong when refreshing < ") + why) << reply;
        EXPECT_EQ(login->CurrentUser()->Id(), "p1");
        Begin();
        EXPECT_EQ(login->CurrentUser()->Id(), "p1") << reply;
    }
}
TEST_F(LoginTest, WhatWasSetAsideGoesWithTheLogOut)
{
    ASSERT_EQ(Outcome_(login->Login({})), "Ida");
    auto secret = oauth->CurrentToken()->refresh_token;
    // One brace too many makes the file unreadable as JSON, though the refresh token is still in
    // it.
    Files::WriteText(data / "account.json", Files::ReadText(data / "account.json") + "}");
    Files::WriteText(data / "other.json.damaged-1", "stays");
    // Whether a damaged file makes the start throw does not matter here, only what is left on disk
    // afterwards.
    try { Begin(); } catch (const std::exception&) {}
    // Files_() skips the account's file, so finding the token means that the damaged content was
    // set aside elsewhere.
    ASSERT_NE(Files_().find(secret), std::string::npos);
    Take(LogType::Error);
    if (!login->LoggedIn()) { ASSERT_EQ(Outcome_(login->Login({})), "Ida"); }
    Outcome_(login->Logout({}, false));
    EXPECT_EQ(Files_().find(secret), std::string::npos);
    // The name looks like a set-aside file but belongs to another one, so the log-out must leave
    // it alone.
    EXPECT_TRUE(Files::Exists(data / "other.json.damaged-1"));
}
// The browser says what came of the login, on the page of the settings where there is one
TEST_F(LoginTest, TheBrowserTellsWhatCameOfIt)
{
    // Runs a login whose browser visits the redirect address with the given query and returns the
    // page it was shown. The state of the running login is added unless the query brings its own.
    auto page = [&](std::string query) {
        std::string shown;
        browse = [&](auto& opened) {
            auto state = Url::Parse(opened)->Query("state").value_or("");
            auto visit = [](std::string url, std::string* to) -> Task<> {
                auto reply = co_await Web::Send(WebRequest::Get(url));
                *to = reply.Text();
            };
            Detach(visit(redirect + "?" + query + (query.find("state=") == query.npos ? "&state=" + state : ""), &shown));
        };
        CancellationSource source;
        auto run = login->Login(source.Token());
        run.state->watched = true;
        Wait([&] { return !shown.empty(); });
        // With a code the client would go on to wait for the token, and with a foreign state for
        // the right answer. The login is therefore ended by hand, with a few frames to wind up
        // before the next.
        source.Cancel();
        Play(0.1f);
        return shown;
    };
    struct { const char *query, *text; bool isDone; } cases[] = {
        {"code=5", "You can close this page and go back to the game.", true}, {"error=access_denied", "You are not logged in.", false},
        {"error=server_error", "The login did not work.", false}, {"code=5&state=1", "This page belongs to an earlier login.", false}};
    // Held back for a minute, so the page must be delivered without waiting for the token
    // exchange.
    server.On("POST", "/token", {200, "", {}, 60, -1});
    for (auto* own : {"", "<h1>Mozzles</h1>{0}", "<h1>Mozzles</h1>"}) {
        oauth->Settings()->redirectHtmlPage = std::make_shared<TextAsset>();
        oauth->Settings()->redirectHtmlPage->text = own;
        for (auto& c : cases) {
            auto shown = page(c.query);
            bool hasPlace = std::string_view(own).find("{0}") != std::string_view::npos;
            // An own page with {0} is used for every result, with the text put in there. One
            // without it cannot tell a failure, so it appears only for a finished login and the
            // built-in page takes the other cases.
            EXPECT_EQ(shown.find("Mozzles") != shown.npos, *own && (hasPlace || c.isDone)) << own << c.query;
            EXPECT_EQ(shown.find(c.text) != shown.npos, !*own || hasPlace || !c.isDone) << own << c.query << shown;
        }
    }
}
TEST_F(LoginTest, ABrowserInsideTheAppHearsHowThePageIsToStand)
{
    struct Inside : InAppBrowser {
        std::string asked;
        Task<std::string> Visit(std::string, std::string, CancellationToken, BrowserWishes wishes) override
        {
            asked += std::string(wishes.fullscreen ? "fullscreen" : "small") + (wishes.autoClose ? " closes " : " stays ");
            // Ends the login as soon as the wishes are noted. The co_return behind it is never
            // reached but makes this a coroutine, so the failure arrives through the task and not
            // out of the call.
            throw Failure("no page");
            co_return "";
        }
    };
    auto inside = std::make_shared<Inside>();
    TheBridges().browser = inside;
    for (auto kind : {Platform::Android, Platform::Ios}) {
        Device::Pretend(kind);
        // Drops the browser set before, now that the device pretends to be another platform.
        Browser::BrowserUtils::SetPlatformBrowser(nullptr);
        for (bool fullscreen : {true, false}) {
            oauth->Settings()->androidBrowserSettings = fullscreen ? OAuth::AndroidBrowserSettings::Fullscreen : OAuth::AndroidBrowserSettings::ExternalBrowserApp;
            oauth->Settings()->iOSBrowserSettings = fullscreen ? OAuth::IOSBrowserSettings::Fullscreen : OAuth::IOSBrowserSettings::VisibleStatusBars;
            EXPECT_EQ(Outcome_(login->Login({})), "Something went wrong when logging in < no page");
        }
    }
    // Two platforms with two settings each give four visits, in the order of the loops.
    EXPECT_EQ(inside->asked, "fullscreen stays small stays fullscreen stays small stays ");
    // The bridges outlive the test, so the local browser is taken out again.
    TheBridges().browser = std::make_shared<InAppBrowser>();
}
TEST_F(LoginTest, TheBrowserInsideTheAppForgetsAUserOfAnEarlierRun)
{
    struct Inside : InAppBrowser { int cleared = 0; void ClearData() override { ++cleared; } };
    auto inside = std::make_shared<Inside>();
    ASSERT_EQ(Outcome_(login->Login({})), "Ida");
    // After this restart no login page has been opened, yet the log-out must still clear the
    // browser's data, once.
    Begin();
    TheBridges().browser = inside;
    Browser::BrowserUtils::SetPlatformBrowser(nullptr);
    Device::Pretend(Platform::Android);
    oauth->Settings()->androidBrowserSettings = OAuth::AndroidBrowserSettings::Fullscreen;
    Outcome_(login->Logout({}, false));
    EXPECT_EQ(inside->cleared, 1);
    TheBridges().browser = std::make_shared<InAppBrowser>();
}
TEST_F(LoginTest, OneLoginAtATimeAndACancelledOneLeavesNothing)
{
    auto usual = browse;
    // A browser that does not answer keeps the login open for as long as the test needs.
    browse = [](auto&) {};
    CancellationSource source;
    auto first = login->Login(source.Token());
    EXPECT_EQ(Outcome_(login->Login({})), "An Authentication Attempt is already running !");
    EXPECT_TRUE(login->LoggingIn());
    source.Cancel();
    // No frame has passed since the cancel, so the way must be clear immediately and not at the
    // next step.
    EXPECT_FALSE(login->LoggingIn());
    browse = usual;
    auto again = login->Login({});                         // in the same frame
    EXPECT_EQ(Outcome_(first), "cancelled");
    EXPECT_EQ(Outcome_(again), "Ida");
    Outcome_(login->Logout({}, false));

    // Cancelled while the code is exchanged: that token must not end the next login
    CancellationSource late;
    server.On("POST", "/token", {200, R"({"access_token":"stranger","expires_in":9})", {}, 0.2f, -1});
    auto second = login->Login(late.Token());
    // Steps until one more request has arrived, which is the code exchange; cancelling earlier
    // would miss the moment in question.
    for (size_t had = server.Requests().size(), i = 0; server.Requests().size() == had && i < 5000; ++i) { Engine::Step(); std::this_thread::sleep_for(std::chrono::milliseconds(1)); }
    late.Cancel();
    EXPECT_EQ(Outcome_(second), "cancelled");
    browse = [](auto&) {};
    auto third = login->Login({});
    // The source of the finished login is cancelled once more, which must not reach the one now
    // running.
    late.Cancel();
    // At least 400 ms, so the token reply held back for 0.2 seconds has had time to arrive and do
    // damage.
    for (int i = 0; i < 400; ++i) { Engine::Step(); std::this_thread::sleep_for(std::chrono::milliseconds(1)); }
    EXPECT_TRUE(login->LoggingIn());
    EXPECT_FALSE(oauth->CurrentToken());
}
TEST_F(LoginTest, RefreshesOnceAndKeepsWhatTheServerLeavesOut)
{
    EXPECT_EQ(Outcome_(login->RefreshSession({})), "Something went wrong when refreshing < Refresh token can only be done if a valid access token has already been received.");
    ASSERT_EQ(Outcome_(login->Login({})), "Ida");
    // The second call joins the refresh under way, hence one request for both.
    auto a = login->RefreshSession({}), b = login->RefreshSession({});
    EXPECT_EQ(Outcome_(b), "Ida");
    EXPECT_EQ(tokens.refreshes, 1);
    // The server now sends no new refresh token, and the one in hand has to be kept.
    tokens.renews = false;
    auto kept = oauth->CurrentToken()->RefreshToken();
    EXPECT_EQ(Outcome_(login->RefreshSession({})), "Ida");
    EXPECT_EQ(oauth->CurrentToken()->RefreshToken(), kept);

    // Cut off between token and user: the next start is logged in with the new token
    tokens.renews = true;
    // The token is renewed but the user cannot be fetched. The refresh fails, yet the new token
    // must already be saved, or a restart would go back to the replaced one.
    server.On("GET", "/api/v2/profiles/me", {503, "", {}, 0, -1});
    EXPECT_TRUE(Outcome_(login->RefreshSession({})).starts_with("Something went wrong when refreshing < 503"));
    auto fresh = oauth->CurrentToken()->RefreshToken();
    Begin();
    ASSERT_TRUE(login->LoggedIn());
    EXPECT_EQ(oauth->CurrentToken()->RefreshToken(), fresh);

    // A log-out ends a refresh under way: nobody comes back
    server.On("GET", "/api/v2/profiles/me", {200, R"({"id":"p1","identifier":"Ida"})", {}, 0, -1});
    // One refresh with two callers waiting: the log-out has to cancel both, and the wait below
    // gives a late reply its chance to bring the user back.
    auto late = login->RefreshSession({}), later = login->RefreshSession({});
    Outcome_(login->Logout({}, false));
    EXPECT_EQ(Outcome_(late), "cancelled");
    EXPECT_EQ(Outcome_(later), "cancelled");
    for (int i = 0; i < 200; ++i) { Engine::Step(); std::this_thread::sleep_for(std::chrono::milliseconds(1)); }
    EXPECT_FALSE(login->LoggedIn() || oauth->CurrentToken());
}
TEST_F(LoginTest, ARefreshInTheBackgroundIsNotTheAnswerToALogin)
{
    ASSERT_EQ(Outcome_(login->Login({})), "Ida");
    auto usual = browse;
    for (bool refused : {false, true}) {
        std::string open;
        // Keeps the login page open in the browser until the test answers it with usual(open).
        browse = [&](auto& page) { open = page; };
        auto next = login->Login({});
        Wait([&] { return !open.empty(); });
        auto alive = oauth->CurrentToken()->refresh_token;
        // A refresh token the server does not know, so the second round has the refresh fail while
        // the login is waiting.
        if (refused) oauth->CurrentToken()->refresh_token = "dead";
        EXPECT_EQ(Outcome_(login->RefreshSession({})), refused ? "Something went wrong when refreshing < Error 400 --> Invalid grant < 400 BadRequest" : "Ida");
        Play(0.1f);
        ASSERT_TRUE(login->LoggingIn());
        // The user changes only now, so \"Tom\" can come from the login alone and not from the
        // refresh before it.
        LeadsTo("Tom");
        usual(open);
        EXPECT_EQ(Outcome_(next), "Tom");
        LeadsTo("Ida");
    }
    Begin();
    EXPECT_EQ(login->CurrentUser()->UserName(), "Tom");
}
TEST_F(LoginTest, AnUnfinishedLoginLeavesTheUserFromBefore)
{
    ASSERT_EQ(Outcome_(login->Login({})), "Ida");
    auto token = oauth->CurrentToken();
    server.On("GET", "/api/v2/profiles/me", {503, "", {}, 0, -1});
    EXPECT_TRUE(Outcome_(login->Login({})).starts_with("Something went wrong when logging in < 503"));
    EXPECT_EQ(login->CurrentUser()->UserName(), "Ida");
    // The very same token object has to be back, although the unfinished login had already
    // received another.
    EXPECT_EQ(oauth->CurrentToken(), token);

    // Nobody comes in by a login that was under way at the log-out
    server.On("GET", "/api/v2/profiles/me", {200, R"({"id":"p2","identifier":"Tom"})", {}, 0.1f, -1});
    auto next = login->Login({});
    // The new token is in place and the profile still on its way: the gap in which a log-out could
    // be overtaken by the login.
    Wait([&] { return oauth->CurrentToken() != token; });
    Outcome_(login->Logout({}, false));
    EXPECT_EQ(Outcome_(next), "cancelled");
    EXPECT_FALSE(login->LoggedIn() || oauth->CurrentToken());
}
TEST_F(LoginTest, ARefreshedTokenIsKeptThoughNobodyWaitsForIt)
{
    ASSERT_EQ(Outcome_(login->Login({})), "Ida");
    CancellationSource source;
    auto old = oauth->CurrentToken()->refresh_token;
    auto refresh = login->RefreshSession(source.Token());
    // The request has been started by then. Its result must be kept all the same, as the server
    // may no longer take the old refresh token.
    source.Cancel();
    EXPECT_EQ(Outcome_(refresh), "cancelled");
    Wait([&] { return oauth->CurrentToken()->refresh_token != old; });
    // The restart shows that the new token also reached the disk.
    Begin();
    EXPECT_EQ(Outcome_(login->RefreshSession({})), "Ida");
}
TEST_F(LoginTest, AFullDiskStopsNeitherLoginNorLogOut)
{
    disk->full = true;
    EXPECT_EQ(Outcome_(login->Login({})), "Ida");
    EXPECT_TRUE(login->LoggedIn());
    // The failed save is logged once and the login still counts.
    EXPECT_EQ(Take(LogType::Exception).size(), 1u);
    disk->full = false;
    // Six seconds of frames without another login or save call, in which the session has to be
    // written after all; the restart then finds it.
    Play(6);
    Begin();
    ASSERT_TRUE(login->LoggedIn());

    disk->full = true;
    EXPECT_EQ(Outcome_(login->Logout({}, false)), "Ida");
    EXPECT_FALSE(login->LoggedIn() || oauth->CurrentToken() || users->Authenticator());
    EXPECT_EQ(pages.back(), server.Address() + "/goodbye");
    EXPECT_EQ(Take(LogType::Exception).size(), 1u);
    // The disk stays full for a while and is then freed. The log-out must still reach the file
    // later, or the next start would bring the user back.
    Play(6);
    disk->full = false;
    Play(6);
    Begin();
    EXPECT_FALSE(login->LoggedIn());
}
TEST_F(LoginTest, ASilentServerHoldsNobodyUp)
{
    auto rx = oauth->object().Get<OAuth::OAuthRxManager>();
    // With nobody logged in there is nothing to revoke, so the task ends without a failure and
    // yields false.
    auto revoked = rx->RevokeToken({});                    // nobody is there
    Play(0.1f);
    EXPECT_TRUE(revoked.Done() && !*revoked.state->value);
    ASSERT_EQ(Outcome_(login->Login({})), "Ida");

    oauth->Settings()->revokeTokenEndpoint = server.Address() + "/revoke";
    // Replies held back for a minute. Outcome_ waits 11 seconds, so the client has to give up by
    // itself before that.
    for (auto target : {"/revoke", "/token"}) server.On("POST", target, {200, "", {}, 60, -1});
    auto refresh = login->RefreshSession({});
    auto revoke = rx->RevokeToken({});
    EXPECT_EQ(Outcome_(refresh), "Something went wrong when refreshing < Error 0 -->  (no network)");
    revoke.state->watched = true;
    Wait([&] { return revoke.Done(); });
    ASSERT_TRUE(revoke.Failed());
    try { std::rethrow_exception(revoke.state->failure); } catch (const std::exception& e) { EXPECT_STREQ(e.what(), "Error revoking access_token 0 --> Request timeout"); }

    // The page that makes the browser forget the user may never lead back
    oauth->Settings()->sessionDestructionEndpoint += "?redirect_uri=" + Url::Encode(redirect);
    Outcome_(login->Logout({}, false));
    // Longer than a minute of engine time, after which the port of the redirect address must be
    // free to open again.
    Play(62);
    LocalPort free(Url::Parse(redirect)->port, "/");
}
TEST_F(LoginTest, TokensAgeByTheDevicesClock)
{
    using OAuth::AuthorizationToken;
    auto now = DateTime::Now();
    // A token with no time of issue counts as expired, and so does one issued an hour in the
    // future, as happens when the clock is set back. Of the two others, 61 seconds is past a life
    // of 60, and just now is not.
    struct { DateTime issued; int lasts; bool expired; } cases[] = {{{}, 60, true}, {now, 60, false}, {now + TimeSpan::Seconds(-61), 60, true}, {now + TimeSpan::Seconds(3600), 60, true}};
    for (auto& c : cases) {
        AuthorizationToken t("xyzzy", c.lasts, "xyzzy", "a  b", "Bearer");
        t.SetIssuedAt(c.issued);
        EXPECT_EQ(t.Expired(), c.expired) << c.issued.ToText();
        // The scope is split at each single space, so two in a row leave an empty entry between
        // them.
        EXPECT_EQ(t.Scope(), (std::vector<std::string>{"a", "", "b"}));
        EXPECT_EQ(t.ToString().find("xyzzy"), std::string::npos);
    }
}
