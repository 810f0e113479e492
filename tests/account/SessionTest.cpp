/*
 * Checks what becomes of a login, and of a child's running game, when the app starts, wakes up or
 * changes scenes while a server refuses, fails or keeps silent. The first two tests run the login
 * controller against a TestServer, and Begin has to open each of their rounds because it rebuilds
 * server, login and spinner. Tests about newer games use Cloudy instead, a synchronizer whose mood
 * decides how it answers, and compare how often it was asked and whether the play session was
 * replaced. Play runs frames until a condition holds or the time is up, and the spinner's sources
 * tell whether the user is still kept waiting.
 */
#include "account/Fakes.h"
#include "account/login/LoginRefreshController.h"
#include "account/login/TeacherStudentLoginFlowController.h"
#include "account/profiles/CloudTransport.h"
#include "account/profiles/ProfileExtensions.h"
#include "account/profiles/ProfileSyncTriggers.h"
#include "account/transitions/SceneContextLoaderSynchronizerTransitioner.h"
#include "account/utilities/ApplicationEventManager.h"
#include "engine/objects/Scenes.h"
#include "support/EngineTest.h"
#include "support/Outcome.h"
#include "support/TestServer.h"
#include <unistd.h>

namespace Veltrix::AccountServices {
using namespace Login;
using Controllers::TeacherStudentLoginFlowController;
using Controllers::UserType;
using Nimbal::Persistence::MemoryDataStorage;
using Tamboro::Profiles::Profile;
using Veltrix::Views::Spinners::SpinnerView;

// A pupil whose token has expired, the real client, and a server with moods
class SessionTest : public EngineTest {
protected:
    // Counts the starts instead of opening a game, so a test can see that the flow let the pupil
    // in, and that it did so once.
    struct Players : Shared, UserSession::IUserPlaySessionManager {
        int started = 0;
        std::function<void()> starts;
        Task<> Start() override { ++started; if (starts) starts(); co_return; }
        Task<> Quit() override { co_return; }
    };
    // Answers with the same pupil each time, so the outcome of a case depends on the token request
    // alone.
    struct Pupils : Shared, IUserService<IUserInfo> {
        Task<User> GetUserInfo(CancellationToken) override { co_return std::make_shared<Nimbal::Backend::UserBackend::UserStudentInfo>("p1", "Ada"); }
    };
    // The refresh token belongs to the case because an empty one ends the session whatever the
    // server would say. staysIn is the expected outcome at the start and on waking up alike.
    struct Case { const char* what; TestServer::Answer answer; const char* refreshToken; bool staysIn; };
    static std::vector<Case> Cases()
    {
        // Only a 400 with invalid_grant, or having no refresh token, puts the pupil out. A missing
        // network, silence and a page of HTML sent with status 200 say nothing about her session,
        // so she stays in.
        return {{"renewed", {200, R"({"access_token":"new","expires_in":3600,"refresh_token":"r2"})", {}, 0, -1}, "r1", true},
            {"refused", {400, R"({"error":"invalid_grant","error_description":"Invalid grant"})", {}, 0, -1}, "r1", false},
            {"no network", {0, "", {}, 0, 0}, "r1", true}, {"silence", {200, "{}", {}, 12, -1}, "r1", true},
            {"a page", {200, "<html>Log in to the school's network</html>", {}, 0, -1}, "r1", true}, {"no refresh token", {200, "{}", {}, 0, -1}, "", false}};
    }
    void Begin(const Case& c)
    {
        server = std::make_unique<TestServer>();
        server->On("POST", "/token", c.answer);
        // Status 0 stands for no server: it is stopped, and the token endpoint still points to its
        // address.
        if (c.answer.status == 0) server->Stop();
        auto* oauth = Copy(Content::Load<Template>("OAuthManager"))->Get<Nimbal::Backend::OAuth::OAuthManager>();
        auto settings = std::make_shared<Nimbal::Backend::OAuth::OAuthSettings>();
        settings->tokenEndpoint = server->Address() + "/token";
        oauth->OverrideSettings(settings);
        auto storage = std::make_shared<MemoryDataStorage>();
        login = std::make_shared<LoginAccessController>(Container::Hold(oauth), std::make_shared<Pupils>(), storage, LoginAccessController::Settings{});
        auto state = std::make_shared<LoginAccessController::State>();
        state->token = std::make_shared<Nimbal::Backend::OAuth::AuthorizationToken>();
        state->token->access_token = "old";
        state->token->refresh_token = c.refreshToken;
        state->userInfo = std::make_shared<Nimbal::Backend::UserBackend::UserStudentInfo>("p1", "Ada");
        // The state goes into the storage as JSON and comes back through LoadSession, the way a
        // saved login is found at a start. Setting it on the controller directly would leave that
        // reading untested.
        storage->SetString(LoginAccessController::Key, Nimbal::Persistence::JsonSerializor().Serialize(state));
        login->LoadSession();
        // The cases mean something only if she is logged in and her token counts as expired;
        // otherwise no renewal would be due.
        ASSERT_TRUE(login->LoggedIn() && login->SessionExpired());
        spinner = Copy(Content::Load<Template>("Prefab/Menu/Spinner"))->Get<SpinnerView>();
    }
    // Real and game time together, as long as it takes
    void Play(float seconds, const std::function<bool()>& isOver) { for (int i = 0; i < seconds * 60 && !isOver(); ++i) { Engine::Step(); usleep(server ? 2000 : 0); } }
    // Stays null in tests that do not call Begin, and Play then takes no real time. With a server
    // each frame sleeps 2 ms, so Play(8) gives it up to 480 frames, about a second of real time,
    // to answer.
    std::unique_ptr<TestServer> server;
    std::shared_ptr<LoginAccessController> login;
    Ref<SpinnerView> spinner;
};
TEST_F(SessionTest, OnWakingUpOnlyWhomTheServerRefusesIsLoggedOut)
{
    for (auto& c : Cases()) {
        Begin(c);
        // Login and spinner are passed as functions that read the fixture's members when called.
        // The controller is disposed at the end of the round, before Begin replaces both.
        auto controller = std::make_shared<LoginRefreshController>([this] { return login; }, [this] { return Container::Hold(spinner.get()); }, LoginRefreshController::Settings{});
        controller->OnApplicationResume(10);
        EXPECT_TRUE(spinner->Sources().empty());           // a short sleep is none
        // The limit is exclusive: exactly 10 seconds do nothing, 10.5 start a renewal, and the
        // spinner must be there as soon as the call returns.
        controller->OnApplicationResume(10.5);
        EXPECT_FALSE(spinner->Sources().empty()) << c.what;
        float begin = Now();
        Play(8, [&] { return spinner->Sources().empty(); });
        // The spinner may not wait for the server without end. Even in the case of silence it has
        // to be gone after about five seconds, and the pupil stays logged in.
        EXPECT_LT(Now() - begin, 5.2f) << c.what;
        Engine::Step(5);
        EXPECT_EQ(login->LoggedIn(), c.staysIn) << c.what;
        controller->Dispose();
        Engine::Step(5);
    }
    // Exceptions logged during the failing cases are taken from the log here and not looked at.
    Take(LogType::Exception);
}
TEST_F(SessionTest, AtTheStartOnlyWhomTheServerRefusesIsAskedWhoComes)
{
    for (auto& c : Cases()) {
        Begin(c);
        auto child = std::make_shared<Profile>("p1", "Ada");
        Profiles::ProfileExtensions::SetAvatar(*child, "bear");
        Profiles::ProfileExtensions::SetCultureName(*child, "en-US");
        auto profiles = std::make_shared<Tamboro::Profiles::ProfileManager>(3);
        Tamboro::Profiles::IProfileManagerExtensions::AddAndSelect(*profiles, child);
        using namespace Tamboro::Profiles::Synchronization;
        auto synchronizers = std::make_shared<ProfileSynchronizerManager>(std::make_shared<ProfileSynchronizerFactoryStub>());
        auto* who = (new SceneObject("Who"))->Add<Controllers::UserTypeSelectionMenuController>();
        who->screen = (new SceneObject("Screen"))->Add<Login::Views::UserTypeSelectionMenuView>();
        // Hidden at first, so that its being visible later can only mean that the flow has asked
        // who comes.
        who->screen->SetVisible(false);
        auto players = std::make_shared<Players>();
        TeacherStudentLoginFlowController::Needs needs;
        needs.spinnerView = Container::Hold(spinner.get());
        needs.userPlaySessionManager = players;
        needs.profileManager = std::make_shared<SyncProfileManager>(profiles, nullptr, synchronizers);
        needs.loginAccess = needs.plainLoginAccess = login;
        needs.userDialog = std::make_shared<FixedDialogs>();
        needs.analytics = std::make_shared<::Veltrix::Analytics::DebugLogAnalytics>();
        auto type = std::make_shared<FixedUserType>();
        needs.userTypeManager = type;
        // Of the five screens only the one that asks who comes exists. The flow must therefore end
        // either there or at a start of the game, and these are the two things Play waits for.
        auto flow = std::make_shared<TeacherStudentLoginFlowController>(needs, TeacherStudentLoginFlowController::Screens{who, nullptr, nullptr, nullptr, nullptr});
        float begin = Now();
        flow->Initialize();
        Play(12, [&] { return players->started || who->screen->Visible(); });
        // Comparing a count with a bool also demands that the game starts exactly once: true
        // becomes 1, and a second start would fail.
        EXPECT_EQ(players->started, c.staysIn) << c.what;
        EXPECT_EQ(who->screen->Visible(), !c.staysIn) << c.what;
        EXPECT_LT(Now() - begin, 8) << c.what;
        // A refused pupil is still logged in while the question is on the screen. Only the choice
        // of another user type ends her login, and giving up must lead back to the question.
        if (!c.staysIn) {                                  // somebody taps "teacher", then gives up
            EXPECT_TRUE(login->LoggedIn());
            who->Screen()->OnUserTypeSelection(UserType::Teacher);
            Engine::Step(30);
            EXPECT_FALSE(login->LoggedIn()) << "or the pupil would be a teacher at the next start";
            EXPECT_TRUE(who->screen->Visible());
        }
        flow->Dispose();
        // Checked after Dispose in each case, since a source left behind would keep the spinner
        // turning with nobody to remove it.
        EXPECT_TRUE(spinner->Sources().empty());
        Engine::Step(5);
    }
    Take(LogType::Exception);
}

// ---- another tablet has a newer game ------------------------------------------------------------------------
namespace {
using namespace Profiles::Synchronization::Triggers;
using namespace Tamboro::Synchronization;
using Tamboro::Profiles::Session::ProfileSessionManagerStub;

// Plays the cloud's part for one child. It asks the session manager at the time of the answer, so
// the same mood can refuse at first and succeed once the child's game has been closed.
struct Cloudy : SynchronizerBase<AnyProfile> {
    enum Mood { Fine, Newer, Offline, Silent, Late };     // Late: newer, but there is no network yet
    Mood mood;
    // Counted before the wait, so requests that are cancelled or never answered are included.
    int asked = 0;
    std::shared_ptr<Tamboro::Profiles::Session::IProfileSessionManager> sessions;
    Cloudy(AnyProfile child, Mood mood, std::shared_ptr<ProfileSessionManagerStub> sessions, std::shared_ptr<ISynchronizationTrigger> trigger)
        : SynchronizerBase(std::move(child), {trigger}, {}), mood(mood), sessions(std::move(sessions)) {}
    Task<SynchronizationState> SynchronizeState(SynchronizationState, int, CancellationToken token) override
    {
        ++asked;
        float time = mood == Silent ? 60 : 0.3f;
        // Waits on game time and with the token, so a caller that gives up can end the 60 seconds
        // of Silent early.
        co_await Seconds(time, token);
        // Late fails only on its first request. The second finds a newer game and is refused while
        // the child plays, and the third succeeds if the game has been closed by then.
        if (mood == Offline || (mood == Late && asked == 1)) throw SynchronizationException(SynchronizationState::None, std::make_exception_ptr(Failure("no network")));
        bool plays = Tamboro::Profiles::Session::IProfileSessionManagerExtensions::IsPlaying(*sessions, Entity());
        // Refuses because the child's state may not be replaced under a running game. The caller
        // has to close the game and ask again; without a session this line is passed and the state
        // counts as synchronized.
        if ((mood == Newer || mood == Late) && plays) throw SynchronizationException(SynchronizationState::None, std::make_exception_ptr(Tamboro::Profiles::Synchronization::State::ProfileStateSynchronizationException(Entity(), "not while it plays")));
        co_return SynchronizationState::Synchronized;
    }
};
}
TEST_F(SessionTest, WhatWasWonOnAnotherTabletComesWhenThisOneWakesUp)
{
    spinner = Copy(Content::Load<Template>("Prefab/Menu/Spinner"))->Get<SpinnerView>();
    // Five seconds of sleep are not enough, 5.1 are. Newer is asked twice, refused and then taken,
    // and the game is reloaded. Offline is tried three times and leaves the game alone. Silent is
    // asked once, and the spinner gives up after about five seconds although the answer would take
    // 60.
    struct { Cloudy::Mood mood; double slept; int asked; bool reloads; float longest; } cases[] = {
        {Cloudy::Newer, 5, 0, false, 0}, {Cloudy::Fine, 5.1, 1, false, 1.1f}, {Cloudy::Newer, 6, 2, true, 1.1f}, {Cloudy::Offline, 6, 3, false, 1.1f}, {Cloudy::Silent, 6, 1, false, 5.1f}, {Cloudy::Late, 6, 3, true, 1.1f}};
    for (auto& c : cases) {
        auto child = std::make_shared<Profile>("p1", "Ada");
        auto profiles = std::make_shared<Tamboro::Profiles::ProfileManager>(3);
        Tamboro::Profiles::IProfileManagerExtensions::AddAndSelect(*profiles, child);
        auto sessions = std::make_shared<ProfileSessionManagerStub>(profiles);
        auto events = std::make_shared<ApplicationEvents::ApplicationEventManager>();
        auto trigger = std::make_shared<ProfileSyncStorageOnResume>(events, Container::Hold(spinner.get()), sessions, ProfileSyncStorageOnResume::Settings{});
        auto synchronizer = std::make_shared<Cloudy>(child, c.mood, sessions, trigger);
        synchronizer->Initialize();
        // Long enough to count, but there is no session yet. If it led to a request, the first
        // case would not end with asked at 0.
        trigger->OnApplicationResume(60);                  // nobody plays
        Detach(Tamboro::Profiles::Session::IProfileSessionManagerExtensions::Start(sessions, child));
        Engine::Step(3);
        auto session = Tamboro::Profiles::Session::IProfileSessionManagerExtensions::GetCurrent(*sessions);
        // Kept for comparison: a reload gives the same session another play session, so a
        // different pointer means that the game was opened anew.
        auto before = session->PlaySession();
        float begin = Now();
        trigger->OnApplicationResume(c.slept);
        // The spinner has one source right after the call if the sleep was long enough, and none
        // otherwise. For 5 seconds Play then returns without running a frame, which is why longest
        // can be 0 there.
        EXPECT_EQ(spinner->Sources().size(), c.slept > 5);
        Play(8, [&] { return spinner->Sources().empty(); });
        EXPECT_LE(Now() - begin, c.longest);
        // Retries and the reload may go on after the spinner has gone, so the counts are compared
        // only after these frames.
        Engine::Step(240);
        EXPECT_EQ(session->PlaySession() != before, c.reloads) << c.mood;
        EXPECT_TRUE(session->PlaySession()->IsPlaying());
        EXPECT_EQ(synchronizer->asked, c.asked) << c.mood;
        // Ends what is still under way before the next round; the silent request, for one, has
        // most of its 60 seconds left.
        synchronizer->Release();
        Engine::Step(3);
    }
}
TEST_F(SessionTest, AfterALongSleepTheSessionIsRenewedBeforeAnythingIsSent)
{
    // Lets the test decide when the renewal is over, without a server or a token.
    struct Renewed : FixedLogin {
        bool isExpired = true;
        bool SessionExpired() const override { return isExpired; }
    };
    for (bool isRefused : {false, true}) {                 // then she has been logged out
        auto renewed = std::make_shared<Renewed>();
        auto trigger = std::make_shared<SynchronizeOnResumeTrigger>(std::make_shared<ApplicationEvents::ApplicationEventManager>(), SynchronizeOnResumeTrigger::Settings{}, [=] { return renewed; });
        auto sessions = std::make_shared<ProfileSessionManagerStub>(std::make_shared<Tamboro::Profiles::ProfileManager>(3));
        auto synchronizer = std::make_shared<Cloudy>(std::make_shared<Profile>("p1", "Ada"), Cloudy::Fine, sessions, trigger);
        synchronizer->Initialize();
        trigger->OnApplicationResume(121);
        // The trigger has fired, but while the session counts as expired nothing may be asked: a
        // request now would go out with the old token.
        Engine::Step(60);
        EXPECT_EQ(synchronizer->asked, 0);
        // A refused renewal ends with the synchronizer being released. The trigger must then stop
        // waiting, and asked stays 0 even after the 400 frames.
        if (isRefused) synchronizer->Release();
        else renewed->isExpired = false;
        Engine::Step(400);
        EXPECT_EQ(synchronizer->asked, !isRefused);
        if (!isRefused) synchronizer->Release();
    }
}

TEST_F(SessionTest, APageThatComesInPlaceOfAStorageTokenIsNotKept)
{
    struct Server : Shared, Nimbal::Backend::UserBackend::IExternalAuthorizationProviderService {
        std::string reply;
        Task<std::string> GetAuthorizationToken(std::string, CancellationToken) override { co_return reply; }
    };
    namespace Transport = Profiles::Synchronization::CloudStorage;
    namespace Memory = Tamboro::CloudStorage::Stubs;
    auto server = std::make_shared<Server>();
    auto client = std::make_shared<Transport::AuthenticableCloudStorageServiceStub>("p1", std::make_shared<Memory::NetworkStub>(), std::make_shared<Memory::CloudStorageStub>());
    auto service = std::make_shared<Transport::ProfileCloudStorageService>(std::make_shared<Profile>("p1", "Ada"), client, nullptr, server);
    // One service goes through all three replies, so their order matters. The first shows that the
    // line break is cut off, the page must leave "first" in place, and "second" shows that a
    // proper token still replaces the old one.
    std::pair<const char*, const char*> cases[] = {{"first\n", "first"}, {"<html>\n<body>Log in to the school's network</body>\n</html>\n", "first"}, {"second", "second"}};
    for (auto& [reply, token] : cases) {
        server->reply = reply;
        Played(service->RefreshToken({}));
        EXPECT_EQ(service->Token(), token);
    }
}

// By themselves they would find none of the services that they need
TEST_F(SessionTest, WhatStandsBehindTheLoginOpensOnlyThere)
{
    for (auto* scene : {"MainMenu", "ProfileManagement"}) {
        LoadScene(scene);
        Engine::Step(3);
        // Exactly one exception is expected, so the scene has to stop at the first service it
        // lacks and be unloaded, not go on and fail again and again.
        EXPECT_EQ(Take(LogType::Exception).size(), 1u) << scene;
        EXPECT_FALSE(Scenes::IsLoaded(scene)) << scene;
    }
}

// ---- before a scene begins --------------------------------------------------------------------------------------
TEST_F(SessionTest, ASceneGivesWayToANewerGameAndTheCoverOpensInEveryCase)
{
    // Counts instead of drawing. Both counts must be 1 in each case, as a cover that closes and
    // does not open would hide the app for good.
    struct Cover : Shared, Transitions::ITransitioner {
        int closed = 0, opened = 0;
        Task<> Intro(CancellationToken) override { ++closed; co_return; }
        Task<> Outro(CancellationToken) override { ++opened; co_return; }
    };
    using namespace SceneContextHierarchy;
    using Loader = Transitions::SceneContextLoaderSynchronizerTransitioner;
    LoadScene("ContextA");
    Engine::Step(5);
    // ContextD stands in neither list of the loader's settings and is loaded although a newer game
    // waits. ContextB stands in both: it is loaded if nothing is new, and otherwise gives way to a
    // reload. Nowhere does not exist, so its load has to fail.
    struct { Cloudy::Mood mood; const char* scene; bool loads, reloads, fails; } cases[] = {
        {Cloudy::Newer, "ContextD", true, false, false}, {Cloudy::Fine, "ContextB", true, false, false}, {Cloudy::Newer, "ContextB", false, true, false}, {Cloudy::Fine, "Nowhere", false, false, true}};
    for (auto& c : cases) {
        auto child = std::make_shared<Profile>("p1", "Ada");
        auto profiles = std::make_shared<Tamboro::Profiles::ProfileManager>(3);
        Tamboro::Profiles::IProfileManagerExtensions::AddAndSelect(*profiles, child);
        auto sessions = std::make_shared<ProfileSessionManagerStub>(profiles);
        Detach(Tamboro::Profiles::Session::IProfileSessionManagerExtensions::Start(sessions, child));
        auto synchronizer = std::make_shared<Cloudy>(child, c.mood, sessions, std::make_shared<ProfileSyncStorageOnStateChanged>(sessions));
        // Hands out the prepared synchronizer for whichever child is asked about, so the loader
        // meets the same Cloudy that has already been refused.
        struct One : SynchronizerManager<AnyProfile> {
            Synchronizer one;
            Synchronizer Create(AnyProfile) override { return one; }
        };
        auto all = std::make_shared<One>();
        all->one = synchronizer;
        Detach(SynchronizerExtensions::Synchronize(*synchronizer));    // while the child plays: refused if it is newer
        // Cloudy answers after 0.3 seconds, so its refusal is in before the scene is asked for.
        Engine::Step(60);
        auto before = Tamboro::Profiles::Session::IProfileSessionManagerExtensions::GetCurrent(*sessions)->PlaySession();
        auto cover = std::make_shared<Cover>();
        // ContextA is loaded once before the loop, and each round wraps its loader anew, with a
        // fresh cover and fresh sessions.
        auto enclosed = Scenes::Named("ContextA")->services->Get<ISceneContextLoader>();
        auto loader = std::make_shared<Loader>(Loader::Settings{{{"ContextB"}, {"Nowhere"}}, {{"ContextB"}}}, enclosed, cover, all, sessions);
        auto load = loader->LoadSceneAsync(c.scene, LoadMode::Single, SceneRelationship::Child, nullptr, nullptr, nullptr);
        Play(5, [&] { return load.Done(); });
        load.state->watched = true;
        ASSERT_TRUE(load.Done());
        EXPECT_EQ(load.Failed(), c.fails) << c.scene;
        // A failed load has no value, so it is tested before it is read. The scene that gives way
        // to a newer game ends without failure, but with false.
        EXPECT_EQ(load.state->value && *load.state->value, c.loads) << c.scene;
        auto session = Tamboro::Profiles::Session::IProfileSessionManagerExtensions::GetCurrent(*sessions);
        EXPECT_EQ(session->PlaySession() != before, c.reloads) << c.scene;
        EXPECT_EQ(cover->closed, 1);
        EXPECT_EQ(cover->opened, 1);
        if (c.loads) { EXPECT_EQ(Scenes::Active()->name, c.scene); }
    }
}
}
