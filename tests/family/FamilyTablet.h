/*
 * Plays the family edition of the game in tests, with a service, a cloud and a browser that the
 * test controls. FamilyService answers the web requests from its own memory of tokens and
 * children, and its mood decides whether it answers at all. FamilyTablet writes the service's
 * addresses into the settings, loads the intro scene and then steps the engine until something has
 * happened. It can also put its data folder aside and go on with another one; service and cloud
 * stay the same, so two tablets can meet in one account. Store, if used, comes before Start, and
 * whatever needs Family() comes after it.
 */
#pragma once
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
#include "menus/dialogs/UserChoiceDialog.h"
#include "shell/ProfileContextManager.h"
#include "support/EngineTest.h"
#include "support/TestServer.h"
#include <set>

using namespace Tamboro::Family;
using Veltrix::Duvorov::ProfileContextManager, Veltrix::Duvorov::ScLoading;
using Answer = TestServer::Answer;
// An ordinary answer ends in 0 and -1. The moods below change just these two: Silent puts 2.5 in
// the first, Cut puts 0 in the second.
inline Answer Says(int status, std::string body) { return {status, std::move(body), {}, 0, -1}; }

// The family service, with a memory for accounts and their children. A refresh token counts once.
class FamilyService {
public:
    // CutAfterToken still serves /token and cuts the other routes that ask InMood, so a login gets
    // its tokens and then fails on what follows.
    enum Mood { Fine, Silent, Broken, Nonsense, CutAfterToken, Cut };
    // Routes exist only for the six users listed and for child1 to child19. A test that needs a
    // fourth new anonymous account or a twentieth child without Forget has to extend these loops.
    FamilyService()
    {
        web.On("POST", "/token", [this](auto& r) { return InMood([&] { return Token(r); }, true); });
        web.On("POST", "/revoke", [this](auto&) { return InMood([&] { return Says(refusesRevocation ? 400 : 200, "{}"); }); });
        web.On("POST", "/users/stub", [this](auto&) { return InMood([&] { return Anonymous(); }); });
        // A deleted account shows itself by its name being free again.
        web.On("GET", "/username", [this](auto&) { return InMood([&] { return Says(200, isDeleted ? R"({"isUsernameAvailable":true})" : R"({"isUsernameAvailable":false})"); }); });
        for (auto id : {"parent", "father", "anon0", "anon1", "anon2", "anon3"}) {
            auto path = "/users/" + std::string(id);
            // Names starting with a are anonymous accounts and get a prefix: anon0 becomes
            // stub_user_anon0, while parent stays parent.
            web.On("GET", path + "/data", [this, id](auto& r) { return InMood([&] { return Signed(r, id, R"({"user":{"uuid":")" + std::string(id) + R"(","username":")" + (id[0] == 'a' ? "stub_user_" : "") + id + "\"}}"); }); });
            web.On("GET", path + "/family", [this, id](auto& r) { return isListSilent ? Answer{200, "", {}, 2.5f, -1} : InMood([&] { return Signed(r, id, Children()); }); });
            // With losesAnswer set the child is stored first and only the answer is spoilt, so the
            // tablet can't know that it exists. The exchange clears the flag, and the next attempt
            // is answered in full.
            web.On("POST", path + "/family", [this, id](auto& r) { return InMood([&] { auto added = Signed(r, id, Add(JsonTree::Parse(r.body)["nickname"].Text())); return losesAnswer.exchange(false) ? Answer{200, "{}", {}, 0, 30} : added; }); });
            for (int child = 1; child < 20; ++child) {
                auto name = "child" + std::to_string(child);
                web.On("GET", path + "/family/" + name, [this, name](auto&) { return InMood([&] { return children.contains(name) ? Says(200, Child(name)) : Says(404, "{}"); }); });
                // Deleting does not depend on the mood, and it answers 200 for an unknown child as
                // well.
                web.On("DELETE", path + "/family/" + name, [this, name](auto&) { children.erase(name); return Says(200, "{}"); });
            }
        }
    }
    // Has the three parts of a JWT but no real signature. The number n goes into the payload, so
    // two tokens for one user differ. The header starts with a brace and a quote, which Base64
    // turns into "eyJ"; ExpectNoSecrets looks for that.
    static std::string Jwt(const std::string& user, int n)
    {
        auto part = [](const std::string& text) { return Hashes::Base64Url(Bytes(text.begin(), text.end())); };
        return part(R"({"alg":"none"})") + "." + part(R"({"sub":")" + user + R"(","jti":")" + std::to_string(n) + "\"}") + ".c2ln";
    }
    // Earlier tokens stay in owners, so a login on one tablet does not throw out the other; access
    // and refresh hold just the newest. It must not take the lock itself, because Token calls it
    // while InMood already holds it and a std::mutex can't be locked twice by one thread.
    std::string Grant(const std::string& user)
    {
        auto n = ++given;
        access[user] = Jwt(user, n);
        refresh[user] = "refresh-" + user + std::to_string(n);
        owners[access[user]] = owners[refresh[user]] = user;
        return R"({"access_token":")" + access[user] + R"(","expires_in":3600,"token_type":"Bearer","refresh_token":")" + refresh[user] + R"(","id_token":"id-)" + user + R"(","device_secret":"secret-)" + user + "\"}";
    }
    // Starts the ids again at child1 and anon1. Tokens and their counter remain, so tablets stay
    // logged in and no token is given out a second time.
    void Forget()
    {
        children.clear();
        names.clear();
        born = anonymous = 0;
    }
    TestServer web;
    // Atomic, like the flags below, because a test may change it while the server is answering.
    std::atomic<int> mood{Fine};
    std::atomic<bool> isDeleted{false}, refusesRevocation{false}, losesAnswer{false}, isListSilent{false};
    std::map<std::string, std::string> access, refresh;    // the latest
    std::map<std::string, std::string> owners;             // of all tokens that the server still takes: each tablet has its own
    std::set<std::string> children;
    std::map<std::string, std::string> names;              // the others are called Ottokar
    int anonymous = 0;
private:
    // The mood is looked at before the answer is worked out, so a request that meets a bad mood
    // changes nothing: a refresh token sent then is not used up. In the Fine mood the lock lets
    // one answer at a time touch the maps.
    template<class F> Answer InMood(F answer, bool isToken = false)
    {
        if (mood == Silent) return {200, "", {}, 2.5f, -1};
        if (mood == Broken) return Says(500, "{}");
        if (mood == Nonsense) return Says(200, "<html>Welcome to our hotel</html>");
        if (mood == Cut || (mood == CutAfterToken && !isToken)) return {200, "{}", {}, 0, 0};
        std::scoped_lock held(lock);
        return answer();
    }
    Answer Token(const TestServer::Request& request)
    {
        // The body is a form, which is written like a query, so behind a made-up address the URL
        // parser can read it.
        auto form = Url::Parse("http://form/?" + request.body);
        auto field = [&](const char* name) { return form->Query(name).value_or(""); };
        // extract takes the token out of the map as it finds it, so it counts once. A second use
        // finds nothing here, has no code either, and ends in invalid_grant.
        if (auto known = owners.extract(field("refresh_token"))) return Says(200, Grant(known.mapped()));
        auto code = field("code");
        // The code is simply the user's name: code=parent logs the parent in, and the anon1 that
        // Anonymous gave out is exchanged here for real tokens.
        if (code.starts_with("anon") || code == "parent" || code == "father") return Says(200, Grant(code));
        if (field("subject_token") == "id-parent") return Says(200, Grant("parent"));  // by another app's login
        return Says(400, R"({"error":"invalid_grant"})");
    }
    Answer Anonymous() { return Says(200, R"({"access_token":"anon)" + std::to_string(++anonymous) + "\"}"); }
    Answer Signed(const TestServer::Request& request, const std::string& user, std::string body)
    {
        auto token = request.Header("Authorization");
        // The min keeps substr within the text when the header is missing or short. What is left
        // is then empty, no owner is found, and the answer is 401.
        auto known = owners.find(token.substr(std::min(token.size(), std::strlen("Bearer "))));
        return known != owners.end() && known->second == user ? Says(200, body) : Says(401, "{}");
    }
    std::string Child(const std::string& id) const { return R"({"id":")" + id + R"(","nickname":")" + (names.contains(id) ? names.at(id) : "Ottokar") + "\"}"; }
    std::string Add(const std::string& name)
    {
        auto id = "child" + std::to_string(++born);
        children.insert(id);
        names[id] = name;
        return Child(id);
    }
    // The set sorts ids as text, so child10 comes before child2; the list is not in the order of
    // creation.
    std::string Children() const
    {
        std::string all;
        for (auto& id : children) all += (all.empty() ? "" : ",") + Child(id);
        return R"({"profiles":[)" + all + "]}";
    }
    std::mutex lock;
    int given = 0, born = 0;
};

// A tablet whose cloud, and the line to it, are the test's
using Line = Tamboro::CloudStorage::Stubs::NetworkStub;
using GameInstaller = Veltrix::Duvorov::App::Synchronization::ProfileSystemInstaller;
// Copies the shipped installer and replaces only the cloud, so the rest of the profile system runs
// as in the game.
struct TabletInstaller : GameInstaller {
    TabletInstaller(const GameInstaller& shipped, std::shared_ptr<Tamboro::CloudStorage::Stubs::CloudStorageStub> storage, std::shared_ptr<Line> line) : GameInstaller(shipped), storage(std::move(storage)), line(std::move(line)) {}
    std::shared_ptr<Tamboro::CloudStorage::Stubs::CloudStorageStub> storage;
    std::shared_ptr<Line> line;
    // A copy has to be a TabletInstaller again, or the test's cloud would be lost with it. It
    // shares storage and line with its source, and the cloud service too if that has been made.
    std::shared_ptr<TamboroFamily::Profiles::ProfileSystemInstaller> Copy() const override { return std::make_shared<TabletInstaller>(*this); }
    Tamboro::Profiles::Synchronization::Cloud ResolveProfileCloudStorageService() override
    {
        // Made on first demand and then kept, so later callers get the same service. An installer
        // from another Start makes its own, but over the same storage.
        if (!cloud) cloud = std::make_shared<Tamboro::Synchronization::Stubs::CloudStorageServiceStubWithRefresh>("family", line, storage);
        return cloud;
    }
    Tamboro::Profiles::Synchronization::Cloud cloud;
};

// The family edition on a tablet, or on two that lie beside each other
struct FamilyTablet : EngineTest {
    FamilyService service;
    std::shared_ptr<TamboroFamilyProductSettings> settings;
    std::shared_ptr<Tamboro::CloudStorage::Stubs::CloudStorageStub> cloud = std::make_shared<Tamboro::CloudStorage::Stubs::CloudStorageStub>();
    std::shared_ptr<Line> line = std::make_shared<Line>(0.05f);
    static TamboroFamilyManager& Family() { return *TamboroFamilyManager::Instance; }
    static const std::string& Where() { return Scenes::Active()->name; }
    // The limit is in game seconds, while the short sleep gives the server real time to answer.
    // The condition is asked again at the end, so it should have no side effects.
    template<class F> static bool Wait(float seconds, F&& until)       // of the game; the service answers in real time
    {
        for (float end = Now() + seconds; Now() < end && !until(); std::this_thread::sleep_for(std::chrono::milliseconds(2))) Engine::Step();
        return until();
    }
    // A scene may already be active while its loading screen or transition still runs, so tests
    // ask for this as well as for Where().
    static bool IsFree() { return !ScLoading::loader && !FindFirst<SceneTransitioner>(); }
    void Start(bool online = true)
    {
        settings = TamboroFamilyProductSettings::Load();
        auto& b = *settings->backendSettings;
        b.backendEnvironment = BackendEnvironment::production;
        b.userDataEndPoint = service.web.Address() + "/users";
        b.usernameAvailableEndPoint = service.web.Address() + "/username";
        b.oauthSettings->tokenEndpoint = service.web.Address() + "/token";
        b.oauthSettings->revokeTokenEndpoint = service.web.Address() + "/revoke";
        b.oauthSettings->clientId = "mozzles";
        // The cast is to a reference, so it throws if the settings hold an installer of another
        // kind.
        settings->profileSystemInstaller = std::make_shared<TabletInstaller>(dynamic_cast<GameInstaller&>(*settings->profileSystemInstaller), cloud, line);
        LoadScene("TamboroFamilyIntro");
        Engine::Step();
        // This must wait for the first step, since the manager it changes comes with the scene.
        if (!online) Family().InternetReachabilityProvider = std::make_shared<Service::InternetReachabilityProvider>([] { return false; });
    }
    // Leaves a session behind as an earlier run would have done. An expired token was issued 7200
    // seconds ago and lasts 3600, so it ran out an hour ago. Refused makes the service forget the
    // tokens of all users, not only of this one.
    void Store(const std::string& user, bool expired, bool refused)
    {
        auto token = service.Grant(user);
        if (refused) service.owners.clear();
        auto issued = (DateTime::Now() + TimeSpan::Seconds(expired ? -7200 : 0)).ticks;
        // Position 1 is just behind the opening brace, so the new field becomes the first of the
        // token's object.
        token.insert(1, "\"issued_at\":" + std::to_string(issued) + ",");
        Nimbal::Persistence::DataPersistence store("TamboroFamily");
        store.SetString("Session", R"({"defaultUserId":"auto_1","sessionCount":3,"deviceSecret":"secret-)" + user + R"(","idToken":"id-)" + user + R"(","token":)" + token + R"(,"userData":{"user":{"uuid":")" + user + R"(","username":")"
            + (user[0] == 'a' ? "stub_user_" : "") + user + "\"}}}");
        // Only the tablet knows this child; the service's own set is not touched.
        if (user == "parent") store.SetString("Profiles", R"({"profiles":[{"id":"child1","nickname":"Ottokar"}],"current":"child1"})");
    }

    // ---- two of them: one lies aside
    int tablet = 0;
    std::filesystem::path Folder(int n) const { return data.string() + "-tablet" + std::to_string(n); }
    // The engine is closed before its folder is moved and reset after the other one is in place,
    // so it finds its files under the same path on either tablet. With next equal to tablet the
    // folder is moved away and back, which amounts to a restart.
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
        // Not asserted, because a test may want a tablet that stays logged out; it only gives the
        // login a moment.
        Wait(1, [] { return Family().LoginAccessController->LoggedIn(); });
    }
    // False covers both a task that failed and one that was not done within 20 game seconds.
    template<class T> bool Done(Task<T> task) { return Wait(20, [&] { return task.Done(); }) && !task.Failed(); }
    // Goes past the browser: the service grants the tokens directly, and the login service takes
    // them as if a page had returned them.
    bool LogIn()
    {
        auto token = std::make_shared<AuthorizationToken>(FromJson<AuthorizationToken>(service.Grant("parent"), JsonForm::Save));
        return Done(Family().LoginService->LoginWithBrowserToken(token));
    }
    void AddTwo()                                          // the first one has won something already; before the profile menu's gate
    {
        Play();
        // These must be set before the profile menu opens and the children are made, as this is
        // the progress that the first child is to take over.
        ProfileContextManager::Status()->SetTutorialDone(true);
        ProfileContextManager::Status()->SetHasPlayedPuzzle(true);
        ProfileContextManager::Status()->SetCoins(42);
        ASSERT_TRUE(Done(Family().GoToProfileMenu()));
        ASSERT_TRUE(LogIn());
        for (int i = 0; i < 2; ++i) ASSERT_TRUE(Done(Family().ProfileManager->SynchronizedCreate("Ottokar")));
    }
    int Coins(const char* child)                           // that it finds when it plays
    {
        auto& profiles = *Family().ProfileManager;
        // -1 tells a child that this tablet doesn't know from one that has no coins.
        if (!profiles.Get(child)) return -1;
        EXPECT_TRUE(Done(Family().GoToProfileMenu()));
        Family().UserDialogManager()->DestroyAllRequests();            // the gate
        profiles.SetCurrent(profiles.Get(child));
        EXPECT_TRUE(Done(Family().GoToGame()));
        EXPECT_TRUE(Wait(10, [] { return Where() == "ScIntroMarket" && IsFree(); }));
        // Otherwise the coins returned below could be those of another child.
        EXPECT_EQ(ProfileContextManager::Instance->Profile->Id(), child);
        return ProfileContextManager::Status()->Coins();
    }

    // ---- a parent's hands, and the page of the login
    struct Page : Nimbal::Backend::Browser::IBrowser {     // a browser whose pages the test fills in
        std::vector<std::string> opened;
        void OpenURL(const std::string& url, bool, bool) override { opened.push_back(url); }
        void Dismiss() override { Returned = nullptr; }
        void ClearBrowsingData() override {}
        void LeadBack(const std::string& answer) { Returned("mozzles://login?" + answer + "&state=" + Url::Parse(opened.back())->Query("state").value_or("")); }
    };
    std::shared_ptr<Page> page = std::make_shared<Page>();
    FamilyTablet() { Nimbal::Backend::Browser::BrowserUtils::SetPlatformBrowser(page); }
    // The browser is set for the whole program, so it must be taken back before the next test.
    // Only the folders of tablets 0 and 1 are removed; removing one that never existed does no
    // harm.
    ~FamilyTablet() override
    {
        Nimbal::Backend::Browser::BrowserUtils::SetPlatformBrowser(nullptr);
        for (int n : {0, 1}) std::filesystem::remove_all(Folder(n));
    }
    // Changes the settings of the running manager, so it belongs after Start. One address already
    // has a query and the other has none, which tries both ways of adding parameters.
    static void UsePages()
    {
        Family().BackendSettings()->loginEndPoint = "https://login.example.com/login?a=1";
        Family().BackendSettings()->signupEndPoint = "https://login.example.com/join";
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
        // Looks the widget up again after the fade, as it may have moved or been replaced
        // meanwhile. The steps between press and lift let the engine see the finger down before it
        // goes up.
        Input::PressFinger(0, Shown(path)->Get<WidgetRect>()->Pixels().Centre());
        Engine::Step(4);
        Input::LiftFinger(0);
        Engine::Step(4);
        return true;
    }
    // True means that the text was put in, not that the gate has opened.
    bool PassGate()
    {
        if (!Wait(5, [] { return FindFirst<ParentsGateDialog>(); })) return false;
        FindFirst<ParentsGateDialog>()->inputField->SetText("1985");
        return true;
    }
    bool Answers(bool agrees)                              // the question in front
    {
        using Veltrix::AccountServices::UserDialog::Choice::UserChoiceDialog;
        auto front = []() -> UserChoiceDialog* { for (auto* d : FindAll<UserChoiceDialog>()) if (d->IsOpen()) return d; return nullptr; };
        if (!Wait(30, [&] { return front() != nullptr; })) return false;
        Engine::Step(30);
        TapAt(*(agrees ? front()->okButton : front()->cancelButton));
        return true;
    }
    static void TapAt(const Widget& widget)
    {
        Input::PressFinger(0, widget.Pixels().Centre());
        Engine::Step(4);
        Input::LiftFinger(0);
        Engine::Step(4);
    }
    // What strangers may read: the log, which analytics and reports get, too
    void ExpectNoSecrets()
    {
        std::vector<std::string> texts;
        for (auto& e : log) texts.push_back(e.text);
        for (auto& f : std::filesystem::recursive_directory_iterator(data)) if (f.path().extension() == ".log") texts.push_back(Files::ReadText(f.path()));
        // The patterns follow what Grant, Jwt and Child write; whoever changes those must change
        // this list too. A child given another name than Ottokar would not be noticed here.
        for (auto& text : texts) for (auto secret : {"secret-", "refresh-", "id-anon", "id-parent", "Ottokar", "eyJ"}) EXPECT_EQ(text.find(secret), std::string::npos) << secret << ": " << text;
    }
    // Counts from 1 and wants exactly that many, so a page opened twice by mistake fails too.
    bool PageOpens(size_t nth) { return Wait(5, [&] { return page->opened.size() == nth; }); }
};
