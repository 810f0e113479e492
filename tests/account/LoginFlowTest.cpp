/*
 * Loads the real login scene with the scripted school and a counted game behind it, and checks
 * when the game starts and when the login button can be used. Begin must run after the school is
 * set up, because the scene decides by itself whether a session lets the child play. From there a
 * test presses the button, reads any dialog and looks at game->started.
 */
#include "account/DialogRoom.h"
#include "account/login/ScreenTeacherFlowController.h"
#include "engine/objects/Scenes.h"
#include "engine/web/Web.h"

using Login::Controllers::IScreenFlowController;
using Login::Controllers::ScreenTeacherFlowController;
using Login::Views::LoginAccessTeacherMenuView;
using Tamboro::Profiles::Synchronization::SyncProfileManager;

// The real screen; what is behind it does as the test says
class LoginFlowTest : public DialogsTest {
protected:
    struct Game : Shared, UserSession::IUserPlaySessionManager {
        int started = 0;
        std::exception_ptr failure;
        Task<> Start() override
        {
            // Exchange empties the field before the throw, so one failure spoils one start, and
            // started counts the starts that succeeded.
            if (auto f = std::exchange(failure, nullptr)) std::rethrow_exception(f);
            ++started;
            co_return;
        }
        Task<> Quit() override { co_return; }
    };
    std::shared_ptr<Game> game;
    LoginAccessTeacherMenuView* view = nullptr;
    void Begin()
    {
        game = std::make_shared<Game>();
        SceneRequest request;
        // With app as parent, the scene uses the same dialog manager that Words and the tests look
        // at.
        request.parents = {app};
        request.bindings = [this](Container& c) {
            c.Bind<ILoginAccessController>(school);
            c.Bind<UserSession::IUserPlaySessionManager>(game);
            c.Make<IScreenFlowController>([](Container& c) {
                return std::make_shared<ScreenTeacherFlowController>(c.Get<UserSession::IUserPlaySessionManager>(), c.Get<ILoginAccessController>(), c.Get<LoginAccessTeacherMenuView>().get(), c.Get<IUserDialogManager>(),
                    c.Get<Veltrix::Views::Spinners::SpinnerView>().get(), std::make_shared<SyncProfileManager>(std::make_shared<Tamboro::Profiles::ProfileManager>(), nullptr, nullptr));
            }, Made::AtOnce);
        };
        LoadScene("ScLoginAccess", LoadMode::Single, request);
        Engine::Step(90);
        // Looked up again at each Begin, since the view belongs to the scene just loaded and the
        // pointer to an earlier one is of no more use.
        view = FindFirst<LoginAccessTeacherMenuView>();
    }
    void TearDown() override
    {
        game = nullptr;
        DialogsTest::TearDown();
    }
    // Both must hold: the button may be shown while its collider is off, and then a finger can't
    // reach it.
    bool CanLogIn() const { auto& satchel = view->loginButton->object(); return satchel.IsActiveInTree() && satchel.Get<Collider>()->IsOn(); }
    void PressLogin() { view->loginButton->OnTouchDown(); view->loginButton->OnTouchUp(); }
};

TEST_F(LoginFlowTest, OnlyARefusalKeepsAChildFromItsTablet)
{
    WebReply refused;
    refused.status = 401;
    auto wrap = [](std::exception_ptr e) { return Failing(LoginAccessException("Something went wrong when refreshing", std::move(e))); };
    // Refreshing fails in the last three cases, but the network error alone lets Ida play on. A
    // 401 or a refresh token that can't be used sends her back to the login button.
    struct { const char* state; User user; std::exception_ptr refresh; bool plays; } cases[] = {
        {"nobody is logged in", nullptr, nullptr, false},
        {"logged in", Ida(), nullptr, true},
        {"expired, no network", Ida(), wrap(Offline()), true},
        {"expired, refused", Ida(), wrap(Failing(ErrorStatus("401 Unauthorized", refused))), false},
        {"expired, can't be refreshed", Ida(), wrap(Failing(LoginException("Refresh token is null or not granted"))), false}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.state);
        school->user = c.user;
        // A case without a refresh error isn't expired and queues nothing, so no failure is left
        // over for the next pass.
        school->expired = bool(c.refresh);
        if (c.refresh) school->failures = {c.refresh};
        Begin();
        // Begin makes a new game each time, so the count is 0 or 1 and compares with the bool.
        EXPECT_EQ(game->started, c.plays);
        EXPECT_EQ(CanLogIn(), !c.plays);
        EXPECT_EQ(Words(), "none");
    }
}
TEST_F(LoginFlowTest, AfterWhateverGoesWrongTheNextTryWorks)
{
    Begin();
    auto refused = Failing(Cancelled());                   // a "no" on the login page
    struct { std::exception_ptr login, start; const char* words; } cases[] = {
        {Offline(), nullptr, "Log in: There is no internet right now.\nPlease try again later."},
        {Failing(LoginAccessException("wrong")), nullptr, "Log in: That didn’t work.\nPlease try again."},
        {refused, nullptr, "none"},
        {nullptr, Failing(Failure("no such scene")), "Log in: That didn’t work.\nPlease try again."}};
    // No case may start the game. In the fourth the school logs Ida in, and the start itself
    // throws, which must free the button just the same.
    for (auto& c : cases) {
        if (c.login) school->failures = {c.login};
        game->failure = c.start;
        PressLogin();
        // Checked before any step: the press itself has to lock the button, or a second press
        // could begin another login.
        EXPECT_FALSE(CanLogIn());
        EXPECT_EQ(Words(), c.words);
        if (Open()) PressBack();
        Engine::Step(3);
        EXPECT_TRUE(CanLogIn()) << c.words;
        EXPECT_EQ(game->started, 0);
    }
    // From the "wrong" login and the failed start; being offline and saying no are not logged.
    EXPECT_EQ(Take(LogType::Exception).size(), 2u);
    PressLogin();
    Engine::Step(60);
    EXPECT_EQ(game->started, 1);
}
TEST_F(LoginFlowTest, ALoginThatTakesLongCanBeCancelled)
{
    Begin();
    school->answers = false;
    PressLogin();
    Engine::Step(60);
    // The cancel button isn't offered at once: it is still off after 60 steps and is tapped after
    // 90 more.
    EXPECT_FALSE(view->cancelButton->IsActive());
    Engine::Step(90);
    Tap(view->cancelButton);
    EXPECT_TRUE(CanLogIn());
    // Lets a login that was not really cancelled finish now, which would show as a started game.
    school->answers = true;
    Engine::Step(60);
    EXPECT_EQ(game->started, 0);
    PressLogin();
    Engine::Step(60);
    EXPECT_EQ(game->started, 1);
    EXPECT_EQ(Words(), "none");
}
