#include "account/dialogs/UserChoiceDialog.h"
#include "backend/oauth/Browsers.h"
#include "creatures/services/ScLoading.h"
#include "engine/Engine.h"
#include "engine/base/Hashes.h"
#include "engine/content/Json.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/web/Url.h"
#include "engine/widgets/Widget.h"
#include "family/core/TamboroFamilyManager.h"
#include "family/dialogs/ParentsGateDialog.h"
#include "family/game/ProfileSystemInstaller.h"
#include "family/login/LoginService.h"
#include "family/screens/SceneTransitioner.h"
#include "shell/ProfileContextManager.h"
#include "support/EngineTest.h"
#include "support/TestServer.h"
#include <gmock/gmock.h>
#include <set>

using namespace Tamboro::Family;
using Veltrix::Duvorov::ProfileContextManager, Veltrix::Duvorov::ScLoading;
using Answer = TestServer::Answer;
static Answer Says(int status, std::string body) { return {status, std::move(body), {}, 0, -1}; }

// The family service, with a memory for accounts and their children. A refresh token counts once.
class FamilyService {
public:
    enum Mood { Fine, Silent, Broken, Nonsense, CutAfterToken };
    FamilyService()
    {
        web.On("POST", "/token", [this](auto& r) { return InMood([&] { return Token(r); }, true); });
        web.On("POST", "/users/stub", [this](auto&) { return InMood([&] { return Anonymous(); }); });
        web.On("GET", "/username", [this](auto&) { return InMood([&] { return Says(200, isDeleted ? R"({"isUsernameAvailable":true})" : R"({"isUsernameAvailable":false})"); }); });
        for (auto id : {"parent", "anon0", "anon1", "anon2", "anon3"}) {
            auto path = "/users/" + std::string(id);
            web.On("GET", path + "/data", [this, id](auto& r) { return InMood([&] { return Signed(r, id, R"({"user":{"uuid":")" + std::string(id) + R"(","username":")" + (id[0] == 'a' ? "stub_user_" : "") + id + "\"}}"); }); });
            web.On("GET", path + "/family", [this, id](auto& r) { return InMood([&] { return Signed(r, id, Children()); }); });
            web.On("POST", path + "/family", [this, id](auto& r) { return InMood([&] { return Signed(r, id, Add()); }); });
            for (int child = 1; child < 6; ++child) {
                auto name = "child" + std::to_string(child);
                web.On("GET", path + "/family/" + name, [this, name](auto&) { return InMood([&] { return children.contains(name) ? Says(200, Child(name)) : Says(404, "{}"); }); });
                web.On("DELETE", path + "/family/" + name, [this, name](auto&) { children.erase(name); return Says(200, "{}"); });
            }
        }
    }
    static std::string Jwt(const std::string& user, int n)
    {
        auto part = [](const std::string& text) { return Hashes::Base64Url(Bytes(text.begin(), text.end())); };
        return part(R"({"alg":"none"})") + "." + part(R"({"sub":")" + user + R"(","jti":")" + std::to_string(n) + "\"}") + ".c2ln";
    }
    std::string Grant(const std::string& user)
    {
        auto n = ++given;
        access[user] = Jwt(user, n);
        refresh[user] = "refresh-" + user + std::to_string(n);
        owners[access[user]] = owners[refresh[user]] = user;
        return R"({"access_token":")" + access[user] + R"(","expires_in":3600,"token_type":"Bearer","refresh_token":")" + refresh[user] + R"(","id_token":"id-)" + user + R"(","device_secret":"secret-)" + user + "\"}";
    }
    TestServer web;
    std::atomic<int> mood{Fine};
    std::atomic<bool> isDeleted{false};
    std::map<std::string, std::string> access, refresh;    // the latest
    std::map<std::string, std::string> owners;             // of all tokens that the server still takes: each tablet has its own
    std::set<std::string> children;
    int anonymous = 0;
private:
    template<class F> Answer InMood(F answer, bool isToken = false)
    {
        if (mood == Silent) return {200, "", {}, 2.5f, -1};
        if (mood == Broken) return Says(500, "{}");
        if (mood == Nonsense) return Says(200, "<html>Welcome to our hotel</html>");
        if (mood == CutAfterToken && !isToken) return {200, "{}", {}, 0, 0};
        std::scoped_lock held(lock);
        return answer();
    }
    Answer Token(const TestServer::Request& request)
    {
        auto form = Url::Parse("http://form/?" + request.body);
        auto field = [&](const char* name) { return form->Query(name).value_or(""); };
        if (auto known = owners.extract(field("refresh_token"))) return Says(200, Grant(known.mapped()));
        auto code = field("code");
        if (code.starts_with("anon") || code == "parent") return Says(200, Grant(code));
        if (field("subject_token") == "id-parent") return Says(200, Grant("parent"));  // by another app's login
        return Says(400, R"({"error":"invalid_grant"})");
    }
    Answer Anonymous() { return Says(200, R"({"access_token":"anon)" + std::to_string(++anonymous) + "\"}"); }
    Answer Signed(const TestServer::Request& request, const std::string& user, std::string body)
    {
        auto token = request.Header("Authorization");
        auto known = owners.find(token.substr(std::min(token.size(), std::strlen("Bearer "))));
        return known != owners.end() && known->second == user ? Says(200, body) : Says(401, "{}");
    }
    static std::string Child(const std::string& id) { return R"({"id":")" + id + R"(","nickname":"Ottokar"})"; }
    std::string Add()
    {
        auto id = "child" + std::to_string(++born);
        children.insert(id);
        return Child(id);
    }
    std::string Children() const
    {
        std::string all;
        for (auto& id : children) all += (all.empty() ? "" : ",") + Child(id);
        return R"({"profiles":[)" + all + "]}";
    }
    std::mutex lock;
    int given = 0, born = 0;
};

// A tablet whose cloud is the test's
using GameInstaller = Veltrix::Duvorov::App::Synchronization::ProfileSystemInstaller;
struct TabletInstaller : GameInstaller {
    TabletInstaller(const GameInstaller& shipped, std::shared_ptr<Tamboro::CloudStorage::Stubs::CloudStorageStub> storage) : GameInstaller(shipped), storage(std::move(storage)) {}
    std::shared_ptr<Tamboro::CloudStorage::Stubs::CloudStorageStub> storage;
    std::shared_ptr<TamboroFamily::Profiles::ProfileSystemInstaller> Copy() const override { return std::make_shared<TabletInstaller>(*this); }
    Tamboro::Profiles::Synchronization::Cloud ResolveProfileCloudStorageService() override
    {
        if (!cloud) cloud = std::make_shared<Tamboro::Synchronization::Stubs::CloudStorageServiceStubWithRefresh>("family", std::make_shared<Tamboro::CloudStorage::Stubs::NetworkStub>(0.05f), storage);
        return cloud;
    }
    Tamboro::Profiles::Synchronization::Cloud cloud;
};

struct StartsTest : EngineTest {
    FamilyService service;
    std::shared_ptr<TamboroFamilyProductSettings> settings;
    std::shared_ptr<Tamboro::CloudStorage::Stubs::CloudStorageStub> cloud = std::make_shared<Tamboro::CloudStorage::Stubs::CloudStorageStub>();
    static TamboroFamilyManager& Family() { return *TamboroFamilyManager::Instance; }
    static const std::string& Where() { return Scenes::Active()->name; }
    template<class F> static bool Wait(float seconds, F&& until)       // of the game; the service answers in real time
    {
        for (float end = Now() + seconds; Now() < end && !until(); std::this_thread::sleep_for(std::chrono::milliseconds(2))) Engine::Step();
        return until();
    }
    static bool IsFree() { return !ScLoading::loader && !FindFirst<SceneTransitioner>(); }
    void Start(bool online = true)
    {
        settings = TamboroFamilyProductSettings::Load();
        auto& b = *settings->backendSettings;
        b.backendEnvironment = BackendEnvironment::production;
        b.userDataEndPoint = service.web.Address() + "/users";
        b.usernameAvailableEndPoint = service.web.Address() + "/username";
        b.oauthSettings->tokenEndpoint = service.web.Address() + "/token";
        b.oauthSettings->clientId = "mozzles";
        settings->profileSystemInstaller = std::make_shared<TabletInstaller>(dynamic_cast<GameInstaller&>(*settings->profileSystemInstaller), cloud);
        LoadScene("TamboroFamilyIntro");
        Engine::Step();
        if (!online) Family().InternetReachabilityProvider = std::make_shared<Service::InternetReachabilityProvider>([] { return false; });
    }
    void Store(const std::string& user, bool expired, bool refused)
    {
        auto token = service.Grant(user);
        if (refused) service.owners.clear();
        auto issued = (DateTime::Now() + TimeSpan::Seconds(expired ? -7200 : 0)).ticks;
        token.insert(1, "\"issued_at\":" + std::to_string(issued) + ",");
        Nimbal::Persistence::DataPersistence store("TamboroFamily");
        store.SetString("Session", R"({"defaultUserId":"auto_1","sessionCount":3,"deviceSecret":"secret-)" + user + R"(","idToken":"id-)" + user + R"(","token":)" + token + R"(,"userData":{"user":{"uuid":")" + user + R"(","username":")"
            + (user[0] == 'a' ? "stub_user_" : "") + user + "\"}}}");
        if (user == "parent") store.SetString("Profiles", R"({"profiles":[{"id":"child1","nickname":"Ottokar"}],"current":"child1"})");
    }
};

TEST_F(StartsTest, ChildrenPlayWhateverTheServiceSays)
{
    struct Case { const char *what, *who; bool expired, refused, online; int mood; const char* then; } cases[] = {
        {"a new tablet", "", false, false, true, FamilyService::Fine, "anon1"}, {"new, no network", "", false, false, false, FamilyService::Fine, ""},
        {"new, silence", "", false, false, true, FamilyService::Silent, ""}, {"new, 500", "", false, false, true, FamilyService::Broken, ""},
        {"new, a hotel's page", "", false, false, true, FamilyService::Nonsense, ""}, {"new, cut after the token", "", false, false, true, FamilyService::CutAfterToken, ""},
        {"anonymous", "anon0", false, false, true, FamilyService::Fine, "anon0"}, {"anonymous, expired", "anon0", true, false, true, FamilyService::Fine, "anon0"},
        {"anonymous, refused", "anon0", true, true, true, FamilyService::Fine, "anon1"}, {"anonymous, expired, silence", "anon0", true, false, true, FamilyService::Silent, "anon0"},
        {"anonymous, expired, no network", "anon0", true, false, false, FamilyService::Fine, "anon0"},
        {"parent", "parent", false, false, true, FamilyService::Fine, "parent"}, {"parent, expired", "parent", true, false, true, FamilyService::Fine, "parent"},
        {"parent, expired, no network", "parent", true, false, false, FamilyService::Fine, "parent"}, {"parent, silence", "parent", false, false, true, FamilyService::Silent, "parent"},
        {"parent, expired, silence", "parent", true, false, true, FamilyService::Silent, "parent"}, {"parent, 500", "parent", false, false, true, FamilyService::Broken, "parent"},
        {"parent, a hotel's page", "parent", true, false, true, FamilyService::Nonsense, "parent"}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.what);
        service.mood = FamilyService::Fine;
        service.anonymous = 0;
        service.children = {"child1"};
        std::string who = c.who;
        if (!who.empty()) Store(who, c.expired, c.refused);
        service.mood = c.mood;
        Start(c.online);
        EXPECT_TRUE(Wait(10, [] { return Where() == "ScIntroMarket" && IsFree(); })) << Where();
        EXPECT_EQ(ProfileContextManager::Instance ? ProfileContextManager::Instance->Profile->Id() : "nobody", who == "parent" ? "child1" : "auto");
        auto* game = ProfileContextManager::Instance.get();
        Wait(c.mood == FamilyService::Silent ? 24 : 2, [] { return false; });      // late answers
        EXPECT_EQ(ProfileContextManager::Instance.get(), game);
        EXPECT_FALSE(FindFirst<Veltrix::AccountServices::UserDialog::Choice::UserChoiceDialog>(true));
        EXPECT_TRUE(Family().Spinner()->Sources().empty());
        EXPECT_EQ(Family().LoginAccessController->CurrentUserID(), c.then);
        EXPECT_EQ(Family().ProfileManager->Count(), who == "parent" ? 1 : 0);
        if (c.mood != FamilyService::Fine && who.empty()) {            // the next start signs in
            service.mood = FamilyService::Fine;
            Kill();
            Start();
            Wait(10, [] { return Where() == "ScIntroMarket" && IsFree(); });
            EXPECT_TRUE(Family().LoginAccessController->CurrentUserIsStubUser());
        }
        for (auto& e : log) for (auto secret : {"secret-", "refresh-", "id-anon", "id-parent", "Ottokar", "eyJ"}) EXPECT_EQ(e.text.find(secret), std::string::npos) << e.text;
        TearDown();
        SetUp();
    }
}

// A father who passed the gate
struct FamilyDayTest : StartsTest {
    int tablet = 0;
    std::filesystem::path Folder(int n) const { return data.string() + "-tablet" + std::to_string(n); }
    ~FamilyDayTest() override { for (int n : {0, 1}) std::filesystem::remove_all(Folder(n)); }
    void Take(int next)                                    // puts this tablet aside
    {
        Engine::Close();
        std::filesystem::rename(data, Folder(tablet));
        if (std::filesystem::exists(Folder(next))) std::filesystem::rename(Folder(next), data);
        else std::filesystem::create_directories(data);
        tablet = next;
        Engine::Reset();
    }
    void Play()
    {
        Start();
        ASSERT_TRUE(Wait(10, [] { return Where() == "ScIntroMarket" && IsFree(); })) << Where();
        Wait(1, [] { return Family().LoginAccessController->LoggedIn(); });
    }
    template<class T> bool Done(Task<T> task) { return Wait(20, [&] { return task.Done(); }) && !task.Failed(); }
    bool LogIn()
    {
        auto token = std::make_shared<AuthorizationToken>(FromJson<AuthorizationToken>(service.Grant("parent"), JsonForm::Save));
        return Done(Family().LoginService->LoginWithBrowserToken(token));
    }
    int Coins(const char* child)                           // that it finds when it plays
    {
        auto& profiles = *Family().ProfileManager;
        if (!profiles.Get(child)) return -1;
        EXPECT_TRUE(Done(Family().GoToProfileMenu()));
        profiles.SetCurrent(profiles.Get(child));
        EXPECT_TRUE(Done(Family().GoToGame()));
        EXPECT_TRUE(Wait(10, [] { return Where() == "ScIntroMarket" && IsFree(); }));
        EXPECT_EQ(ProfileContextManager::Instance->Profile->Id(), child);
        return ProfileContextManager::Status()->Coins();
    }
};
TEST_F(FamilyDayTest, EachChildFindsItsOwnOnEachTablet)
{
    Play();
    ProfileContextManager::Status()->SetHasPlayedPuzzle(true);
    ProfileContextManager::Status()->SetCoins(42);
    ASSERT_TRUE(Done(Family().GoToProfileMenu()));
    ASSERT_TRUE(LogIn());
    ASSERT_TRUE(Done(Family().ProfileManager->SynchronizedCreate("Ottokar")));
    ASSERT_TRUE(Done(Family().ProfileManager->SynchronizedCreate("Ottokar")));
    EXPECT_EQ(Coins("child1"), 42);
    EXPECT_EQ(Coins("child2"), 0);
    Kill();
    Play();
    EXPECT_EQ(Coins("child1"), 42);

    Take(1);                                               // new children come, with what they have won
    Play();
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(Coins("child1"), 42);
    EXPECT_EQ(Coins("child2"), 0);
    service.children.erase("child2");
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(Coins("child2"), -1);

    Take(0);                                               // deleted there, gone here; after a log-out all are back
    Play();
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(Family().ProfileManager->Count(), 1);
    ASSERT_TRUE(Done(Family().GoToProfileMenu()));
    ASSERT_TRUE(Done(Family().LoginAccessController->Logout()));
    EXPECT_EQ(Family().ProfileManager->Count(), 0);
    EXPECT_FALSE(Family().LoginAccessController->LoggedIn());
    ASSERT_TRUE(LogIn());
    EXPECT_EQ(Coins("child1"), 42);

    Engine::Focus(false);                                  // after a rest the cloud is asked again, for a moment
    Engine::SleepFor(6);
    Engine::Focus(true);
    EXPECT_FALSE(Family().Spinner()->Sources().empty());
    EXPECT_TRUE(Wait(6, [] { return Family().Spinner()->Sources().empty(); }));
}
TEST_F(FamilyDayTest, WhatIsRefreshedDuringPlayCountsAtTheNextStart)
{
    Store("parent", false, false);
    service.children = {"child1"};
    Play();
    auto old = service.refresh["parent"];
    auto refresh = Family().LoginAccessController->RefreshSession();
    ASSERT_TRUE(Done(refresh));
    EXPECT_NE(service.refresh["parent"], old);
    Kill();
    Play();
    EXPECT_EQ(Family().Session->Data->token->refresh_token, service.refresh["parent"]);
    EXPECT_TRUE(Done(Family().LoginAccessController->RefreshSession()));
}
struct Notes : CrashNotes {
    std::string user;
    void Note(std::string_view key, std::string_view value) override { if (key == "userid") user = value; }
};
TEST_F(FamilyDayTest, AFailedLoginChangesNothing)
{
    auto notes = std::make_shared<Notes>();
    TheBridges().crashNotes = notes;
    Store("parent", false, false);
    service.children = {"child1"};
    Play();
    EXPECT_EQ(notes->user, "parent");
    auto& data = *Family().Session->Data;
    auto token = data.token;
    for (auto mood : {FamilyService::Broken, FamilyService::CutAfterToken, FamilyService::Nonsense}) {
        auto stranger = std::make_shared<AuthorizationToken>(FromJson<AuthorizationToken>(service.Grant("anon2"), JsonForm::Save));
        service.mood = mood;
        auto login = Family().LoginService->LoginWithBrowserToken(stranger);
        ASSERT_TRUE(Wait(5, [] { return Family().UserDialogManager()->RequestCount() == 1; }));    // the parent reads it
        Family().UserDialogManager()->DestroyAllRequests();
        ASSERT_TRUE(Wait(5, [&] { return login.Done(); }));
        EXPECT_TRUE(login.Failed());
        login.state->watched = true;
        EXPECT_EQ(Family().LoginAccessController->CurrentUserID(), "parent");
        EXPECT_EQ(data.token, token);
        EXPECT_EQ(data.deviceSecret, "secret-parent");
        EXPECT_EQ(data.userId(), "parent");
        EXPECT_EQ(Family().ProfileManager->Count(), 1);
    }
}

// ---- the login menu -----------------------------------------------------------------------------------------------
struct LoginMenuTest : FamilyDayTest {
    struct Page : Nimbal::Backend::Browser::IBrowser {     // a browser whose pages the test fills in
        std::vector<std::string> opened;
        void OpenURL(const std::string& url, bool, bool) override { opened.push_back(url); }
        void Dismiss() override { Returned = nullptr; }
        void ClearBrowsingData() override {}
        void LeadBack(const std::string& answer) { Returned("mozzles://login?" + answer + "&state=" + Url::Parse(opened.back())->Query("state").value_or("")); }
    };
    std::shared_ptr<Page> page = std::make_shared<Page>();
    int succeeded = 0, failed = 0;
    LoginMenuTest() { Nimbal::Backend::Browser::BrowserUtils::SetPlatformBrowser(page); }
    ~LoginMenuTest() override { Nimbal::Backend::Browser::BrowserUtils::SetPlatformBrowser(nullptr); }
    static void UsePages()
    {
        Family().BackendSettings()->loginEndPoint = "https://login.example.com/login?a=1";
        Family().BackendSettings()->signupEndPoint = "https://login.example.com/join?a=1";
    }
    void Open(bool asks, bool skipShared, bool skipWeb)
    {
        UsePages();
        succeeded = failed = 0;
        ASSERT_TRUE(Done(Family().GoToTamboroFamilyLoginMenu(asks, skipShared, skipWeb, [this] { ++succeeded; }, [this] { ++failed; })));
    }
    bool Ends()                                            // telling it once
    {
        Wait(8, [this] { return succeeded + failed > 0; });
        Wait(1, [] { return false; });
        return succeeded + failed == 1;
    }
    static SceneObject* Shown(const char* path)
    {
        auto* found = Find(path);
        return found && found->IsActiveInTree() ? found : nullptr;
    }
    bool Tap(const char* path)
    {
        if (!Wait(6, [&] { return Shown(path); })) return false;
        Engine::Step(30);                                  // it has faded in
        Input::PressFinger(0, Shown(path)->Get<WidgetRect>()->Pixels().Centre());
        Engine::Step(4);
        Input::LiftFinger(0);
        Engine::Step(4);
        return true;
    }
    bool PassGate()
    {
        if (!Wait(5, [] { return FindFirst<ParentsGateDialog>(); })) return false;
        FindFirst<ParentsGateDialog>()->inputField->SetText("1985");
        return true;
    }
    bool PageOpens(size_t nth) { return Wait(5, [&] { return page->opened.size() == nth; }); }
};
TEST_F(LoginMenuTest, AccountsOfOtherAppsComeFirst)
{
    Play();
    Login::SharedLoginUser ada{"Ada", "parent", "Ada", nullptr, std::make_shared<Login::SharedLoginOauthData>(), Family().LoginService->Environment()};
    ada.oauth->id_token = "id-parent";
    ada.oauth->device_secret = "secret-parent";
    Family().LoginService->SharedLogins()->AddUserToSharedKeystore(ada);
    Open(false, false, true);
    EXPECT_TRUE(Tap("Known account/Play"));                // a child
    EXPECT_TRUE(Ends() && failed);
    EXPECT_TRUE(Family().LoginAccessController->CurrentUserIsStubUser());

    bool online = false;
    Family().InternetReachabilityProvider = std::make_shared<Service::InternetReachabilityProvider>([&] { return online; });
    Open(false, false, true);
    EXPECT_TRUE(Tap("Known account/Account"));
    EXPECT_TRUE(Tap("ChoiceDialog(Clone)/Hanging/Panel/Close"));       // no network: the account stays on offer
    online = true;
    EXPECT_TRUE(Tap("Known account/Account"));
    EXPECT_TRUE(Ends() && succeeded);
    EXPECT_EQ(Family().LoginAccessController->CurrentUserID(), "parent");
}
TEST_F(LoginMenuTest, ThePageLogsInHoweverOftenItIsOpened)
{
    Play();
    Open(false, true, false);
    ASSERT_TRUE(PassGate() && PageOpens(1));
    auto& data = *Family().Session->Data;
    auto address = page->opened[0];
    EXPECT_TRUE(address.starts_with("https://login.example.com/login?a=1&appName=Mozzles&appVersion=" + Device::AppVersion())) << address;
    EXPECT_NE(address.find("&prompt=login&stubUser=true&stubUserId=" + data.userId() + "&stubUserToken=" + data.token->access_token), std::string::npos) << address;
    auto refresh = Family().LoginAccessController->RefreshSession();   // is no login
    ASSERT_TRUE(Done(refresh));
    EXPECT_EQ(succeeded + failed, 0);

    ASSERT_TRUE(Tap("Log in/Card/Cancel") && PageOpens(2));
    page->LeadBack("error=access_denied");
    ASSERT_TRUE(Tap("Log in/Card/Retry") && PageOpens(3));
    service.mood = FamilyService::CutAfterToken;
    page->LeadBack("code=parent");
    ASSERT_TRUE(Wait(5, [] { return Shown("ChoiceDialog(Clone)"); }));
    EXPECT_FALSE(Shown("Log in/Card/Cancel"));
    service.mood = FamilyService::Fine;
    ASSERT_TRUE(Tap("ChoiceDialog(Clone)/Hanging/Panel/Yes") && PageOpens(4));
    page->LeadBack("code=parent");
    EXPECT_TRUE(Ends() && succeeded);
    EXPECT_EQ(Family().LoginAccessController->CurrentUserID(), "parent");
    for (auto& e : log) EXPECT_EQ(e.text.find("eyJ"), std::string::npos) << e.text;
}
TEST_F(LoginMenuTest, WhoWantsNoAccountIsAskedTwice)
{
    Play();
    Open(true, true, false);
    ASSERT_TRUE(PassGate());
    ASSERT_TRUE(Tap("AuthenticationChoices(Clone)/Panel/Skip"));
    ASSERT_TRUE(Tap("AuthenticationBenefits(Clone)/Panel/Sign up") && PageOpens(1));
    EXPECT_TRUE(page->opened[0].starts_with("https://login.example.com/join?a=1"));
    EXPECT_EQ(page->opened[0].find("prompt=login"), std::string::npos);
    ASSERT_TRUE(Tap("Log in/Card/Cancel"));
    Input::PressKey(Key::Escape);                          // an answer is needed
    Engine::Step(2);
    Input::LiftKey(Key::Escape);
    ASSERT_TRUE(Tap("AuthenticationChoices(Clone)/Panel/Skip"));
    ASSERT_TRUE(Tap("AuthenticationBenefits(Clone)/Panel/Skip"));
    EXPECT_TRUE(Ends() && failed);
}
TEST_F(LoginMenuTest, ARefusedParentLogsInAnewAndFindsTheChildren)
{
    Store("parent", false, true);
    service.children = {"child1"};
    Start();
    UsePages();
    ASSERT_TRUE(Wait(10, [] { return Where() == "TamboroFamilyLoginMenu" && IsFree(); })) << Where();
    EXPECT_FALSE(Family().LoginAccessController->LoggedIn());
    EXPECT_EQ(Family().ProfileManager->Count(), 1);
    ASSERT_TRUE(PassGate() && PageOpens(1));
    page->LeadBack("code=parent");
    EXPECT_TRUE(Wait(10, [] { return Where() == "ScIntroMarket" && IsFree(); })) << Where();
    EXPECT_EQ(ProfileContextManager::Instance->Profile->Id(), "child1");
}
