/*
 * Checks logins, play sessions and logouts by calling the controllers directly, mostly without the
 * screens. ComesNext decides whose token the account stub hands out, Plays logs that user in and
 * starts the session, and LogsOut ends it and waits for the login scene. Between these steps the
 * tests compare purse, name, language and the save file on the tablet, then break the network or
 * the cloud and look at what is left. The last test builds the app's container by itself for each
 * mode and asks it which services it got.
 */
#include "account/backend/BackendBinders.h"
#include "account/installers/AccountServicesScriptableInstaller.h"
#include "account/login/LoginAccessControllerExtensions.h"
#include "account/login/LoginAccessControllerMultiplexer.h"
#include "account/login/LoginAccessControllers.h"
#include "account/profiles/ProfileExtensions.h"
#include "account/teacher/TeacherMode.h"
#include "engine/objects/Scenes.h"
#include "menus/dialogs/UserChoiceDialog.h"
#include "shell/ProfileContextManager.h"
#include "support/EngineTest.h"
#include "support/SourceFolder.h"

using namespace Veltrix::AccountServices;
using namespace Veltrix::Duvorov;
using namespace Nimbal::LoginAccess;
using Login::Controllers::UserType;
using Nimbal::Backend::UserBackend::Testing::BackendScriptableStub;
using Tamboro::Profiles::Synchronization::ISyncProfileManager;
namespace Dialogs = Login::Utilities::LoginAccessControllerExtensions;
namespace Cloud = Tamboro::CloudStorage::Stubs;
namespace Servers = Nimbal::Backend::UserBackend::Testing;

// A school's tablet as it ships, with stand-ins of account server and cloud
class SchoolTest : public EngineTest {
protected:
    void SetUp() override
    {
        EngineTest::SetUp();
        Content::AddFolder(SourceFolder() / "tools/assets");
        Begin();
    }
    // Nothing that tells who a child is, or lets others in, may stand in the log: it goes into reports
    void TearDown() override
    {
        // The lines are copied before the base class tears down, and the check runs on the copy.
        // The last two words are the beginnings of all tokens made by Begin and ComesNext, so
        // "token-of-p1" is caught as well as any other user's.
        auto lines = log;
        school = nullptr;
        EngineTest::TearDown();
        for (auto& line : lines) for (auto* secret : {"Ida", "Tom", "Byron", "ada@school", "token-of", "refresh-of"}) EXPECT_EQ(line.text.find(secret), std::string::npos) << line.text;
    }
    std::shared_ptr<BackendScriptableStub> school;
    // Starts the app at the login, also after an engine reset. Each account gets a token made from
    // its id, p1 for example "token-of-p1", which must match what ComesNext puts into the account
    // stub.
    void Begin()
    {
        school = Content::Load<BackendScriptableStub>("Account/School");
        for (auto& s : school->stub->students) s->authorizationToken = "token-of-" + s->user->id;
        for (auto& t : school->stub->teachers) t->authorizationToken = "token-of-" + t->user->id;
        LoadScene("ScLoginAccess");
        Engine::Step(60);
    }
    template<class T> static std::shared_ptr<T> The() { return Scenes::AppServices()->Get<T>(); }
    static std::shared_ptr<ILoginAccessController> Logins() { return The<ILoginAccessController>(); }
    // Call it before the login: the token is changed in place, and the login after it is this
    // user's.
    static void ComesNext(const std::string& user)
    {
        auto& token = *The<Backend::OAuthManagerStub>()->token;
        token.access_token = "token-of-" + user;
        token.refresh_token = "refresh-of-" + user;
    }
    // Steps the engine until the task is done, at 60 steps a second, so 1200 steps unless told
    // otherwise. True says only that it ended: a task that failed has ended too, so callers also
    // ask Failed().
    template<class T> static bool Ends(Task<T>& task, int seconds = 20)
    {
        for (int i = 0; i < seconds * 60 && !task.Done(); ++i) Engine::Step();
        task.state->watched = true;
        return task.Done();
    }
    // The login comes first and the session second; false at whichever fails, or if no profile
    // context came up.
    static bool Plays(const std::string& user)
    {
        ComesNext(user);
        auto login = Logins()->Login({});
        if (!Ends(login) || login.Failed()) return false;
        auto play = The<UserSession::IUserPlaySessionManager>()->Start();
        return Ends(play) && !play.Failed() && ProfileContextManager::Instance;
    }
    // True only if the logout succeeded, the login scene is back and the profile context is gone.
    // The steps run even after a failure, so the scene has settled either way.
    static bool LogsOut()
    {
        auto logout = Logins()->Logout({}, false);
        bool isOut = Ends(logout) && !logout.Failed();
        Engine::Step(240);                                 // the wall closes and opens
        return isOut && Scenes::Active()->name == "ScLoginAccess" && !ProfileContextManager::Instance;
    }
    static std::string Language() { return The<Nimbal::Glocalization::LocaleManager>()->CurrentLocaleUI()->cultureName; }
    static std::string PlayerName() { return ProfileContextManager::Status()->profileStatus->m_PlayerName; }
    static int Coins() { return ProfileContextManager::Status()->Coins(); }
    // Sets the purse to this amount, it doesn't add to it; callers add to the old amount
    // themselves.
    static void Win(int coins) { ProfileContextManager::Status()->SetCoins(coins); ProfileContextManager::Status()->Save(); }
    bool HasSave(const std::string& id) { return std::filesystem::exists(data / ("data/profile_" + id + ".json")); }
};

TEST_F(SchoolTest, TwoPupilsOneAfterTheOtherHaveTheirOwnPurseNameAndLanguage)
{
    ASSERT_TRUE(Plays("p1"));
    EXPECT_EQ(PlayerName(), "Ida");
    EXPECT_EQ(Language(), "en-US");
    // What a new purse holds. Tom must start with the same amount, not with Ida's seven more.
    int first = Coins();
    Win(first + 7);
    The<Nimbal::Glocalization::LocaleManager>()->SetLocaleUI("fr-FR");
    Engine::Step(60);
    ASSERT_TRUE(LogsOut());
    EXPECT_FALSE(HasSave("p1")) << "the tablet has forgotten the child";
    EXPECT_EQ(The<ISyncProfileManager>()->Count(), 0);
    EXPECT_EQ(The<ISyncProfileManager>()->GetState()->current, "");

    ASSERT_TRUE(Plays("p2"));
    EXPECT_EQ(PlayerName(), "Tom");
    EXPECT_EQ(Language(), "en-US") << "not Ida's";
    EXPECT_EQ(Coins(), first);
    Win(first + 3);
    ASSERT_TRUE(LogsOut());

    ASSERT_TRUE(Plays("p1"));
    EXPECT_EQ(PlayerName(), "Ida");
    EXPECT_EQ(Coins(), first + 7);
    EXPECT_EQ(Language(), "fr-FR");

    ASSERT_TRUE(Plays("p3"));                              // Ida's session had come to nothing: she didn't log out
    EXPECT_EQ(Language(), "en-US");

    The<Nimbal::Glocalization::LocaleManager>()->SetLocaleUI("fr-FR");
    The<Login::IUserTypeManager>()->SetUserType(UserType::Teacher);
    ComesNext("t1");
    // No session is started here: the login alone has to put the language back.
    auto login = Logins()->Login({});
    ASSERT_TRUE(Ends(login) && !login.Failed());
    EXPECT_EQ(Language(), "en-US") << "or all pupils whom she adds would speak French";
}
// Closed and opened again
TEST_F(SchoolTest, AChildIsStillThereAfterARestart)
{
    ASSERT_TRUE(Plays("p2"));
    int coins = Coins() + 5;
    Win(coins);
    // Stands for closing the app. The files in the data folder are what is left of Tom, as the
    // test neither names him to the account stub nor calls Login again.
    Engine::Reset();
    Content::AddFolder(SourceFolder() / "tools/assets");
    Begin();
    Engine::Step(240);
    Find("Welcome back/Column/Bag")->Get<Button>()->Click();
    for (int i = 0; i < 900 && !ProfileContextManager::Instance; ++i) Engine::Step();
    ASSERT_TRUE(ProfileContextManager::Instance) << "with one tap";
    EXPECT_EQ(PlayerName(), "Tom");
    EXPECT_EQ(Coins(), coins);
    EXPECT_TRUE(The<Nimbal::Persistence::FileBaseDataStorage>()->HasKey("AppVersion")) << "the accounts keep it, not the game";
}

// ---- what goes wrong ------------------------------------------------------------------------------------------------
TEST_F(SchoolTest, AfterALoginThatFailsNobodyIsLoggedInAndTheNextTryWorks)
{
    // A way to break something, undone by calling it with false, and whether the message must
    // speak of the internet.
    struct Case { const char* what; std::function<void(bool)> fail; bool isOffline; };
    // One source serves all cases, and its token goes into each login. The cancelled case has to
    // stay last, since any login after it would start with a token that is already cancelled.
    CancellationSource cancel;
    auto cloud = The<Cloud::INetworkStub>();
    auto network = The<Servers::NetworkStub>();
    std::vector<Case> cases{
        {"no network", [&](bool on) { network->networkError = on; }, true},
        {"refused", [&](bool on) { network->internalError = on; }, false},
        {"the cloud is silent", [&](bool on) { cloud->networkError = on; }, true},
        {"the cloud refuses", [&](bool on) { cloud->httpStatusCode = on ? Nimbal::Backend::HttpStatusCode::Forbidden : Nimbal::Backend::HttpStatusCode::OK; }, false},
        {"cancelled", [&](bool on) { The<Backend::OAuthManagerStub>()->error = on; if (on) cancel.CancelAfter(1); }, false} };
    ComesNext("p1");
    for (auto& c : cases) {
        SCOPED_TRACE(c.what);
        c.fail(true);
        auto login = Dialogs::LoginWithUserDialog(Logins(), The<UserDialog::IUserDialogManager>(), false, cancel.Token());
        UserDialog::Choice::UserChoiceDialog* told = nullptr;
        for (int i = 0; i < 1200 && !told && !login.Done(); ++i) {
            Engine::Step();
            // The dialog that says a login is running is open too, so it's told apart by its text;
            // any other open dialog is the error message.
            for (auto* d : FindAll<UserDialog::Choice::UserChoiceDialog>()) if (d->IsOpen() && d->message->text != Dialogs::LoggingInMessage()) told = d;
        }
        if (told) {
            EXPECT_EQ(told->message->text.find("internet") != std::string::npos, c.isOffline) << told->message->text;
            // OK is clicked before the login is waited for. Only the cancelled case may end
            // without having shown a dialog.
            told->okButton->Click();
        } else EXPECT_STREQ(c.what, "cancelled");
        ASSERT_TRUE(Ends(login));
        EXPECT_TRUE(login.Failed());
        EXPECT_FALSE(Logins()->LoggedIn());
        EXPECT_EQ(The<ISyncProfileManager>()->Count(), 0);
        using Synchronizers = Tamboro::Synchronization::ISynchronizerManager<Tamboro::Profiles::AnyProfile>;
        EXPECT_EQ(Tamboro::Synchronization::ISynchronizerManagerExtensions::GetState(*The<Synchronizers>()), Tamboro::Synchronization::SynchronizationState::Synchronized) << "no red light stays";
        // Repaired before the next round, so that each case fails for its own reason only.
        c.fail(false);
    }
    Take(LogType::Exception);
    EXPECT_TRUE(Plays("p1"));
}
TEST_F(SchoolTest, AForcedLogoutWithoutANetworkKeepsTheSaveForTheNextLogin)
{
    ASSERT_TRUE(Plays("p1"));
    int coins = Coins() + 9;
    Win(coins);
    The<Cloud::INetworkStub>()->networkError = true;
    auto logout = Logins()->Logout({}, false);
    ASSERT_TRUE(Ends(logout));
    EXPECT_TRUE(logout.Failed());
    EXPECT_TRUE(Logins()->LoggedIn());
    EXPECT_TRUE(ProfileContextManager::Instance) << "the child plays on";
    // One coin more after the logout that failed. From a purse of 20 the amounts saved are 29 and
    // then 30, and the login at the end must bring 30, so an older state can't pass for the
    // newest.
    Win(++coins);
    auto forced = The<Login::Utilities::ILoginAccessForceLogoutController>()->ForceLogout();
    ASSERT_TRUE(Ends(forced));
    EXPECT_FALSE(Logins()->LoggedIn());
    EXPECT_TRUE(HasSave("p1"));
    The<Cloud::INetworkStub>()->networkError = false;
    ASSERT_TRUE(Plays("p1"));
    EXPECT_EQ(Coins(), coins);
    ASSERT_TRUE(LogsOut());
    // Now the cloud answers, so an ordinary logout can send the save and remove it, unlike the
    // forced one above.
    EXPECT_FALSE(HasSave("p1")) << "it was sent";
}
TEST_F(SchoolTest, TeacherModeFollowsWhoLogsIn)
{
    auto types = The<Login::IUserTypeManager>();
    auto mode = The<TeacherAccess::TeacherMode>();
    types->SetUserType(UserType::Teacher);
    ComesNext("t1");
    auto login = Logins()->Login({});
    ASSERT_TRUE(Ends(login) && !login.Failed());
    EXPECT_TRUE(mode->Active());
    auto forced = The<Login::Utilities::ILoginAccessForceLogoutController>()->ForceLogout();
    ASSERT_TRUE(Ends(forced));
    EXPECT_FALSE(mode->Active());
}

// ---- the three modes ----------------------------------------------------------------------------------------------------
TEST_F(SchoolTest, EachModeHasItsLoginsProfilesAndCloud)
{
    using namespace Installers;
    struct Case { const char* mode; bool useStubs; std::string login, profiles, account, cloud; };
    for (auto& c : std::vector<Case>{
        {"Full", false, "StudentLoginAccessController", "ProfileUserService", "OAuthManager", "real"}, {"Full", true, "StudentLoginAccessController", "ProfileUserService", "OAuthManagerStub", "stand-in"},
        {"Teachers", false, "TeacherLoginAccessController", "ProfileUserService", "OAuthManager", "real"}, {"Teachers", true, "TeacherLoginAccessController", "ProfileUserService", "OAuthManagerStub", "stand-in"},
        {"Offline", false, "LoginAccessController", "ProfileServiceStub", "OAuthManagerStub", "none"}, {"Offline", true, "LoginAccessController", "ProfileServiceStub", "OAuthManagerStub", "none"} }) {
        SCOPED_TRACE(std::string(c.mode) + (c.useStubs ? " with stand-ins" : ""));
        school = nullptr;
        Engine::Reset();
        Content::AddFolder(SourceFolder() / "tools/assets");
        // The root is copied so that the changes for one mode stay out of the loaded asset. The
        // copy still points to the same backend installer, which is why that is copied as well
        // before its address is changed.
        auto root = std::make_shared<AccountServicesScriptableInstaller>(*Content::Load<AccountServicesScriptableInstaller>("Account/Root"));
        root->loginAccessMode = Content::Load<LoginAccessMode>(std::string("Account/") + c.mode);
        if (c.useStubs) root->backendScriptableInstaller = Content::Load<BackendScriptableInstaller>("Account/TrialBackend");
        if (c.useStubs && std::string(c.mode) != "Offline") root->profileManagerInstaller = Content::Load<ProfileManagerScriptableInstaller>("Account/TrialProfiles");
        auto backend = std::make_shared<BackendScriptableInstaller>(*root->backendScriptableInstaller);
        if (std::string(c.mode) == "Offline") backend->connectionCheckerSettings.endpoint = "http://127.0.0.1:1/";      // nobody answers there, nor is asked
        root->backendScriptableInstaller = backend;
        auto app = std::make_shared<Container>("App");
        auto serializer = std::make_shared<Nimbal::Persistence::JsonUtilitySerializor>();
        // Serializer and storage are bound before the root's installers, and the container is
        // initialized only when all bindings are in.
        app->Bind<Nimbal::Persistence::ITextSerializor>(serializer);
        Storage::DataStorageManagerInstaller().InstallBindings(*app);
        root->InstallBindings(*app);
        app->Initialize();
        auto chosen = app->Get<Login::LoginAccessControllerMultiplexer>()->Delegate();
        EXPECT_EQ(ShortNameOf(typeid(*chosen)), c.login);
        auto service = app->Get<Tamboro::Profiles::Service::IProfileService>();
        EXPECT_EQ(ShortNameOf(typeid(*service)), c.profiles);
        auto account = app->Get<Nimbal::Backend::OAuth::IOAuthManager>();
        EXPECT_EQ(ShortNameOf(typeid(*account)), c.account);
        bool hasStandIn = app->IsBound<Cloud::ICloudStorageStub>(), hasCloud = app->IsBound<Profiles::Synchronization::CloudStorage::IProfileCloudResourcePathProvider>();
        EXPECT_EQ(hasStandIn ? "stand-in" : hasCloud ? "real" : "none", c.cloud);
        if (c.useStubs && c.mode != std::string("Full")) app->Get<Backend::OAuthManagerStub>()->token->access_token = "teacher";
        auto login = app->Get<ILoginAccessController>()->Login({});
        EXPECT_TRUE(Ends(login, 5)) << "without an address it fails at once";
        EXPECT_EQ(!login.Failed(), c.account == "OAuthManagerStub");
        EXPECT_EQ(app->Get<ISyncProfileManager>()->Count(), c.login[0] == 'S' && c.useStubs ? 1 : 0);
        Engine::Step(120);
        app->Dispose();
        // The next mode must not find the files of this one.
        std::filesystem::remove_all(data);
    }
}
