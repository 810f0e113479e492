/*
 * Checks what lies behind the family's accounts and children: the web clients, the logins shared
 * with other apps, and the child list with its saved games. FamilyClientsTest sends both clients
 * to a local server and keeps a second one to catch what strays. SharedLoginTest works on the
 * stored list of users, and FamilyChildrenTest puts a stubbed service behind the manager while the
 * saves are files. A task is run by Ended or Played before its result is read. Two concerns
 * return: secrets stay out of the log, and progress won before a child was added goes to the right
 * child.
 */
#include "backend/oauth/OAuthManager.h"
#include "backend/authenticator/OAuthenticator.h"
#include "engine/base/Hashes.h"
#include "engine/device/Device.h"
#include "engine/web/Url.h"
#include "family/login/JWTTokenDecoder.h"
#include "family/login/SharedLogin.h"
#include "family/profiles/ProfileManagerStorer.h"
#include "family/profiles/ProfileServiceBackend.h"
#include "family/profiles/SyncProfileManager.h"
#include "family/service/TamboroFamilyServiceBackend.h"
#include "family/service/TamboroFamilyServiceStub.h"
#include "shell/progress/ProfileStateManager.h"
#include "shell/progress/ProfileStatus.h"
#include "shell/progress/Progression.h"
#include "shell/progress/StorageUtility.h"
#include "support/EngineTest.h"
#include "support/Outcome.h"
#include "support/TestServer.h"

using namespace Tamboro::Family;
using Tamboro::Profiles::AnyProfile, Tamboro::Profiles::Profile, Tamboro::Profiles::ProfileManager;
using Answer = TestServer::Answer;

struct FamilyClientsTest : EngineTest {
    struct Provider : Login::IAuthenticatorProvider {
        // Public, so that a test can announce a signer or, with null, take it away.
        Login::AuthenticatorEvent event;
        Login::AuthenticatorEvent& OnAuthenticatorSet() override { return event; }
    };
    struct Ids : IUserIdProvider {
        // The slash has to be escaped in a path: u/1 becomes u%2F1.
        std::string id = "u/1";
        std::string GetUserId() const override { return id; }
    };
    struct Signer : Login::IAuthenticator {
        bool CanAuthenticate() const override { return true; }
        void AuthenticateRequestHeaders(WebHeaders& headers) override { headers.Set("Authorization", "Bearer access"); }
    };
    // The stranger plays another host: a request that arrives there has followed a redirect.
    TestServer server, stranger;
    std::shared_ptr<Provider> provider = std::make_shared<Provider>();
    std::shared_ptr<Ids> ids = std::make_shared<Ids>();
    std::shared_ptr<Service::TamboroFamilyServiceBackend> service;
    std::shared_ptr<TamboroFamily::Profiles::ProfileServiceBackend> children;
    void SetUp() override
    {
        EngineTest::SetUp();
        auto settings = std::make_shared<Backend::BackendSettings>();
        settings->userDataEndPoint = server.Address() + "/users";
        settings->usernameAvailableEndPoint = server.Address() + "/free";
        settings->oauthSettings->tokenEndpoint = server.Address() + "/token";
        settings->oauthSettings->clientId = "app";
        settings->oauthSettings->redirectUri = "mozzles://login";
        service = std::make_shared<Service::TamboroFamilyServiceBackend>(settings, provider, "tracking");
        children = std::make_shared<TamboroFamily::Profiles::ProfileServiceBackend>("tracking", server.Address() + "/users", provider, ids);
        // Announced when both clients exist, for they were given the provider and not the signer.
        provider->event(std::make_shared<Signer>());
    }
    bool IsLogged(const std::string& text) const { return std::ranges::any_of(log, [&](auto& entry) { return entry.text.find(text) != std::string::npos; }); }
    // A task that does not end counts as false, so a hanging call fails the test too.
    template<class T> static bool Fails(Task<T> task) { return Ended(task) && task.Failed(); }
};

// ---- accounts -------------------------------------------------------------------------------------------------
TEST_F(FamilyClientsTest, EachAnonymousAccountHasSecretsOfItsOwn)
{
    std::string challenge;
    std::set<std::string> seen;
    // The service signs the account up here, then exchanges the code it gets at /token. The
    // challenge is kept for that second request.
    server.On("POST", "/users/stub", [&](auto& r) {
        auto url = Url::Parse(server.Address() + r.target);
        challenge = url->Query("code_challenge").value_or("");
        // The text before the password, up to its opening quote, is 13 characters long, and the
        // password itself has 12.
        auto password = r.body.substr(13, 12);
        EXPECT_EQ(r.body, "{'password':'" + password + "','primary_usage':'social','primary_usage_type':'FAMILY'}");
        // Password, challenge and state go into one set, three for each account. A missing one
        // counts as "" and is found out in the second round at the latest, when "" is no longer
        // new.
        EXPECT_TRUE(seen.insert(password).second && seen.insert(challenge).second && seen.insert(url->Query("state").value_or("")).second);
        return Answer{200, R"({"access_token":"the code"})"};
    });
    server.On("POST", "/token", [&](auto& r) {
        auto form = Url::Parse("http://form/?" + r.body);
        // The challenge came with the sign-up and the verifier comes now, so hashing the verifier
        // has to give the challenge. Anything else is answered with 400.
        bool isOurs = form->Query("code") == "the code" && Hashes::Base64Url(Hashes::Sha256(form->Query("code_verifier").value_or(""))) == challenge;
        return isOurs ? Answer{200, R"({"access_token":"granted","expires_in":60,"device_secret":"secret"})"} : Answer{400, "{}"};
    });
    for (int i = 0; i < 2; ++i) {
        auto made = service->CreateStubUser();
        ASSERT_TRUE(Ended(made) && !made.Failed());
        EXPECT_EQ((*made.state->value)->device_secret, "secret");
        EXPECT_FALSE((*made.state->value)->Expired());
    }
    for (auto& secret : seen) EXPECT_FALSE(IsLogged(secret));
}
TEST_F(FamilyClientsTest, SecretsFollowNoRedirectAndStandInNoLog)
{
    // A 307 asks for the same method and body again, so a client that followed it would hand its
    // secrets to the stranger. The stranger answers with a token, so that following would look
    // like success.
    for (auto target : {"/token", "/users/stub"}) {
        stranger.On("POST", target, {200, R"({"access_token":"stolen"})"});
        server.On("POST", target, {307, "", {"Location: " + stranger.Address() + target}});
    }
    EXPECT_TRUE(Fails(service->SharedLoginTokenExchange("my id token", "my device secret", "app")));
    EXPECT_TRUE(Fails(service->CreateStubUser()));
    server.On("POST", "/users/u%2F1/family", {307, "", {"Location: " + stranger.Address() + "/token"}});
    EXPECT_TRUE(Fails(children->Create("Ottokar")));
    EXPECT_TRUE(stranger.Requests().empty());
    // Status 200 alone is not enough: text cut short, an error, no token and no text must each
    // fail. Two of them quote a secret, which must not reach the log by way of the failure.
    for (auto body : {R"({"access_token":"my access token", "id_)", R"({"error":"my device secret is wrong"})", "{}", ""}) {
        server.On("POST", "/token", {200, body});
        EXPECT_TRUE(Fails(service->SharedLoginTokenExchange("my id token", "my device secret", "app"))) << body;
    }
    server.On("POST", "/token", {401, R"({"error":"my device secret is wrong"})"});
    auto refused = service->SharedLoginTokenExchange("my id token", "my device secret", "app");
    ASSERT_TRUE(Ended(refused) && refused.Failed());
    EXPECT_EQ(FindFailure<WebError>(refused.state->failure)->reply.status, 401);
    // The secrets begin with "my", followed by a space as it is, in percent form or as a plus.
    for (auto secret : {"my ", "my%20", "my+"}) EXPECT_FALSE(IsLogged(secret));
}
TEST_F(FamilyClientsTest, AsksAboutAccounts)
{
    server.On("GET", "/users/u%2F1/data", {200, R"({"user":{"uuid":"u/1","username":"stub_user_7"}})"});
    auto data = service->GetUserData("u/1");
    ASSERT_TRUE(Ended(data) && !data.Failed());
    EXPECT_TRUE((*data.state->value)->user->IsStub() && !(*data.state->value)->user->avatar);
    EXPECT_EQ(server.Requests()[0].Header("Authorization") + server.Requests()[0].Header("X-Tamboro-Tracking"), "Bearer accesstracking");
    // An answer that cannot be read must fail, written as -1, and not pass for a name that is
    // taken.
    for (auto [body, means] : std::map<std::string, int>{{R"({"isUsernameAvailable":true})", 1}, {R"({"isUsernameAvailable":false})", 0}, {"{}", -1}, {"", -1}, {"<html>", -1}}) {
        server.On("GET", "/free", {200, body});
        auto asked = service->UsernameAvailable("ada");
        ASSERT_TRUE(Ended(asked));
        EXPECT_EQ(asked.Failed() ? -1 : int(*asked.state->value), means) << body;
    }
    provider->event(nullptr);
    server.Clear();
    EXPECT_TRUE(Fails(service->GetUserData("u/1")) && Fails(children->GetProfiles()));
    EXPECT_TRUE(server.Requests().empty());
}
TEST_F(FamilyClientsTest, FindsTheSubtitlesOfAStream)
{
    // Here a redirect is followed, unlike with the secrets above.
    server.On("GET", "/film", {302, "", {"Location: " + server.Address() + "/cdn/master.m3u8"}});
    server.On("GET", "/cdn/master.m3u8", {200, "#EXTM3U\r\n#EXT-X-MEDIA:TYPE=SUBTITLES,LANGUAGE=\"de\",URI=\"x\"\r\n#EXT-X-MEDIA:TYPE=SUBTITLES,LANGUAGE=\"en\",URI=\"" + server.Address() + "/cdn/subs/en/index.m3u8\"\r\n"});
    // Relative to the list that names it: two levels up from /cdn/subs/en/ is /cdn/, which gives
    // /cdn/texttrack/en.vtt.
    server.On("GET", "/cdn/subs/en/index.m3u8", {200, "#EXTM3U\n../../texttrack/en.vtt\n"});
    server.On("GET", "/cdn/texttrack/en.vtt", {200, "WEBVTT"});
    auto found = service->LoadSubtitles(server.Address() + "/film", "en");
    ASSERT_TRUE(Ended(found) && !found.Failed());
    EXPECT_EQ(*found.state->value, "WEBVTT");
    EXPECT_TRUE(Fails(service->LoadSubtitles(server.Address() + "/film", "fr")));
}
TEST_F(FamilyClientsTest, ATokenNamesItsUser)
{
    using Login::JWTTokenDecoder;
    using Stub = Service::TamboroFamilyServiceStub;
    EXPECT_EQ(JWTTokenDecoder::ExtractUserIDFromToken(Stub::TokenOf(Stub::AnonymousId)->access_token), Stub::AnonymousId);
    // A well-formed token without a user gives "", while a wrong number of parts or a damaged
    // middle part throws.
    EXPECT_EQ(JWTTokenDecoder::ExtractUserIDFromToken("e30.e30.x"), "");
    for (auto token : {"", "e30.e30", "e30.e30.e30.e30", "e30.e30ab.x", "e30.####.x", "e30.e3.x"}) EXPECT_ANY_THROW(JWTTokenDecoder::ExtractUserIDFromToken(token)) << token;
}

// ---- shared with other apps -------------------------------------------------------------------------------------
struct SharedLoginTest : EngineTest {
    static Login::SharedLoginUser User(const std::string& id, const std::string& name)
    {
        // The texts hold the words token and secret, which the test below looks for in the log.
        auto oauth = std::make_shared<Login::SharedLoginOauthData>(Login::SharedLoginOauthData{5, "id token", "device secret"});
        return {name, id, "", nullptr, oauth, "production"};
    }
    static std::string Names(const Login::SharedLoginUsersList& list)
    {
        std::string names;
        for (auto& u : list.users) names += u.uuid + " ";
        for (auto& u : list.stubUsers) names += "(" + u.uuid + ") ";
        return names;
    }
};
TEST_F(SharedLoginTest, AppsShareTheirAccounts)
{
    // Begins with a user who is already stored, with an unknown field, a null name and another
    // environment.
    auto storage = std::make_shared<Nimbal::TamboroSharedLogin::SharedLoginStorageStub>(
        R"({"users":[{"username":"eve","uuid":"e","name":null,"avatar":{"type":"x","url":null},"oauth":{"expires":1650888243953,"id_token":"i","device_secret":"d"},"environment":"stage","is_stub_user":"False"}],"more":1})");
    Login::SharedKeystore store(storage);
    store.AddUserToSharedKeystore(User("a", "ada"));
    store.AddUserToSharedKeystore(User("s", "stub_user_1"));
    store.AddUserToSharedKeystore(User("b", "bob"));
    store.AddUserToSharedKeystore(User("a", "ada"));
    auto invalid = User("c", "cleo");
    invalid.oauth->device_secret = " ";
    store.AddUserToSharedKeystore(invalid);
    EXPECT_EQ(Names(store.GetUsersFromSharedKeystore(false, true)), "a b e (s) ");
    // Asked for production, the store leaves out eve, who belongs to stage.
    EXPECT_EQ(Names(store.GetUsersFromSharedKeystore(true, true, "production")), "a b (s) ");
    store.RemoveUserFromSharedKeystore("a");
    store.RemoveUserFromSharedKeystore("b");
    store.RemoveUserFromSharedKeystore("s");
    // Eve's record outlives the others. It is written back with the fields known here, so the
    // avatar gains empty ones and "more" is gone.
    EXPECT_EQ(storage->GetUsersListJson(), R"({"users":[{"username":"eve","uuid":"e","name":null,"avatar":{"type":"x","id":null,"bitmojiAvatarId":null,"url":null,"contentType":null,"width":0,"height":0},)"
                                           R"("oauth":{"expires":1650888243953,"id_token":"i","device_secret":"d"},"environment":"stage","is_stub_user":"False"}],"stubUsers":[]})");
    // Built with true, a store keeps its changes from the shared storage: it no longer lists eve,
    // but the first store still does.
    Login::SharedKeystore bypassing(storage, true);
    bypassing.RemoveUserFromSharedKeystore("e");
    EXPECT_EQ(Names(bypassing.GetUsersFromSharedKeystore(true, false)), "");
    EXPECT_EQ(Names(store.GetUsersFromSharedKeystore(true, false)), "e ");
    // find gives npos when the word is missing. Two of them added wrap round to the same value as
    // npos * 2; one word found would give another sum.
    for (auto& entry : log) EXPECT_EQ(entry.text.find("secret") + entry.text.find("token"), std::string::npos * 2) << entry.text;
}
TEST_F(SharedLoginTest, AStoreThatCantBeReadKeepsNobodyAway)
{
    // A store that fails to read must not write, for that would replace accounts it could not see.
    struct Away : Nimbal::TamboroSharedLogin::ISharedLoginStorage {
        std::string GetUsersListJson() override { throw FileError("away"); }
        void SetUsersListJson(const std::string&) override { ADD_FAILURE() << "written over"; }
    };
    Login::SharedKeystore away(std::make_shared<Away>());
    away.AddUserToSharedKeystore(User("a", "ada"));
    EXPECT_EQ(away.GetUsersFromSharedKeystore(true, true).Count(), 0u);
    // Text that was read but holds no list of users is different: it is replaced by an empty list,
    // and the store goes on with that.
    for (auto text : {"{\"users\":", "[]", "{\"users\":7}"}) {
        TheBridges().logins->Write(text);
        Login::SharedKeystore store(std::make_shared<Nimbal::TamboroSharedLogin::SharedLoginStorage>());
        EXPECT_EQ(store.GetUsersFromSharedKeystore(true, true).Count(), 0u);
        EXPECT_EQ(TheBridges().logins->Read(), R"({"users":[],"stubUsers":[]})") << text;
    }
}

// ---- children ---------------------------------------------------------------------------------------------------
TEST_F(FamilyClientsTest, KeepsTheChildrenAtTheService)
{
    server.On("POST", "/users/u%2F1/family", {200, R"({"id":"c/1","nickname":"Otto \"O\"","more":1})"});
    // The answer's text names the child. The log may show the status but not that text.
    server.On("GET", "/users/u%2F1/family/c%2F1", {404, "Ottokar is unknown"});
    auto made = children->Create("Otto \"O\"");
    ASSERT_TRUE(Ended(made) && !made.Failed());
    EXPECT_EQ((*made.state->value)->Id() + (*made.state->value)->Nickname(), "c/1Otto \"O\"");
    EXPECT_EQ(server.Requests()[0].body, R"({"nickname":"Otto \"O\""})");
    EXPECT_TRUE(Fails(children->Get("c/1")));
    EXPECT_TRUE(IsLogged(" | StatusCode : NotFound | Description : "));
    EXPECT_FALSE(IsLogged("Otto"));
    // A child needs an id but no nickname. A missing or null list is a failure, so it cannot pass
    // for a family without children.
    for (auto [list, count] : std::map<std::string, int>{{R"({"profiles":[]})", 0}, {R"({"profiles":[{"id":"1","nickname":"A"},{"id":"2"}]})", 2}, {R"({"profiles":[{"nickname":"A"}]})", -1}, {"{}", -1}, {"", -1}, {R"({"profiles":null})", -1}}) {
        server.On("GET", "/users/u%2F2/family", {200, list});
        // GetUserId still answers u/1, so a request for u%2F2 shows that the client goes by the
        // event.
        ids->OnUserIdModified("u/2");
        auto all = children->GetProfiles();
        ASSERT_TRUE(Ended(all));
        EXPECT_EQ(all.Failed() ? -1 : int(all.state->value->size()), count) << list;
    }
}
struct FamilyChildrenTest : EngineTest {
    using Storages = Veltrix::AccountServices::Storage::DataStorageManager;
    std::shared_ptr<ProfileManager> list = std::make_shared<ProfileManager>(1000);
    std::shared_ptr<Tamboro::Profiles::Session::IProfileSessionManager> sessions;
    TamboroFamily::Profiles::StateManagerFactory states;
    std::shared_ptr<Tamboro::Profiles::Service::ProfileServiceStub> server = std::make_shared<Tamboro::Profiles::Service::ProfileServiceStub>();
    std::shared_ptr<TamboroFamily::Profiles::SyncProfileManager> manager;
    void SetUp() override
    {
        using namespace Tamboro::Profiles::Synchronization;
        EngineTest::SetUp();
        sessions = std::make_shared<Tamboro::Profiles::Session::ProfileSessionManagerStub>(list);
        auto storages = std::make_shared<Storages>(Storages::Settings(), std::vector<std::shared_ptr<Nimbal::Persistence::IFullDataStorage>>());
        states = std::make_shared<Veltrix::Duvorov::App::Synchronization::ProfileStateManager::Factory>(sessions, storages, std::make_shared<Nimbal::Persistence::JsonUtilitySerializor>());
        auto synchronizers = std::make_shared<ProfileSynchronizerManager>(std::make_shared<ProfileSynchronizerFactoryStub>());
        // A parent may add 3 children; the list itself holds more, as those who come from the
        // service are not held to that limit.
        manager = std::make_shared<TamboroFamily::Profiles::SyncProfileManager>(list, server, synchronizers, states, 3, std::make_shared<Nimbal::Persistence::MemoryDataStorage>());
    }
    static Files::Path Save(const std::string& id) { return Veltrix::Duvorov::Storage::StorageUtility::GetProfileSavePath(id); }
    // Writes a save file as if id had played. The key marks the file so that Has can tell whose
    // progress it holds, and levels is how many are done, which is how far the player got.
    static void Play(const std::string& id, const std::string& key, int levels = 0)
    {
        namespace Progression = Veltrix::Duvorov::Core::Progression;
        Nimbal::Persistence::FileBaseDataStorage save(std::make_shared<Nimbal::Persistence::ObjectFileStorer>(std::make_shared<Nimbal::Persistence::JsonUtilitySerializor>(), Save(id)));
        save.SetString(key, "won");
        auto won = std::make_shared<Progression::LevelStatusCollection>();
        for (int i = 0; i < levels; ++i) {
            won->levels.push_back(std::make_shared<Progression::LevelStatus>());
            won->levels.back()->m_State = Progression::LevelStatus::State::Done;
        }
        save.Set(Progression::LevelStatusKey(Progression::GameTypes[0]), won);
        save.Save();
    }
    static bool Has(const std::string& id, const std::string& key) { return Files::Exists(Save(id)) && Files::ReadText(Save(id)).find(key) != std::string::npos; }
    AnyProfile Create(const std::string& name)
    {
        auto made = manager->SynchronizedCreate(name);
        return Played(made) && !made.Failed() ? *made.state->value : nullptr;
    }
};
TEST_F(FamilyChildrenTest, TheFirstChildGoesOnWithWhatWasWonAndTheSecondBeginsAnew)
{
    Play("auto", "as auto");
    Play("default_t_family_user", "as default");
    auto first = Create("Ada");
    ASSERT_TRUE(first);
    // With two saves from before, the one under auto wins, and both are removed so that the second
    // child finds nothing.
    EXPECT_TRUE(Has(first->Id(), "as auto"));
    EXPECT_FALSE(Files::Exists(Save("auto")) || Files::Exists(Save("default_t_family_user")));
    auto second = Create("Bo");
    ASSERT_TRUE(second);
    EXPECT_FALSE(Files::Exists(Save(second->Id())));
    EXPECT_TRUE(Has(first->Id(), "as auto"));

    // Later, before play: a child who is as far keeps its own
    Play("auto", "again");
    TamboroFamily::Runtime::Profiles::ProfileAutoStateTransferor transferor(states);
    // A profile made without an id takes nothing, and the save stays.
    transferor.TryAutoStateTransfer(std::make_shared<Profile>());
    EXPECT_TRUE(Has("auto", "again"));
    // Neither save has a level done, so first keeps her own progress, yet the save under auto is
    // cleared away.
    transferor.TryAutoStateTransfer(first);
    EXPECT_TRUE(Has(first->Id(), "as auto"));
    EXPECT_FALSE(Files::Exists(Save("auto")));
}
TEST_F(FamilyChildrenTest, WhenTheAnswerWasLostTheFirstChildStaysTheFirst)
{
    // Ada is made at the service behind the manager's back, as if its answer had been lost. She
    // arrives by Synchronize, with nothing saved here.
    Played(server->Create("Ada", {}));
    Played(manager->Synchronize(CancellationToken(), {}));
    ASSERT_EQ(list->Count(), 1);
    Play("auto", "as auto");
    // Adding Bo is what moves the save, and it goes to Ada, who was listed first.
    auto second = Create("Bo");
    ASSERT_TRUE(second);
    EXPECT_TRUE(Has(list->Profiles()[0]->Id(), "as auto"));
    EXPECT_FALSE(Files::Exists(Save("auto")));

    manager->Remove(second);                               // but one who has played already takes nothing from the next
    Play("auto", "by the next");
    ASSERT_TRUE(Create("Cleo"));
    EXPECT_TRUE(Has("auto", "by the next"));
}
// She has played on another tablet before this one hears that she was added
TEST_F(FamilyChildrenTest, WhatTheFirstChildWonGoesToNoSibling)
{
    Play("auto", "as auto");
    CancellationSource line;
    // The call is cancelled before an answer is waited for, so the manager cannot tell whether Ada
    // was added.
    auto unanswered = manager->SynchronizedCreate("Ada", line.Token());
    line.Cancel();
    Played(unanswered);
    for (auto name : {"Ada", "Bo"}) Played(server->Create(name, {}));
    // The test takes 0 for Ada's id, the first made at the service. Her save has to be there
    // before Synchronize brings her.
    Play("0", "elsewhere");
    Played(manager->Synchronize(CancellationToken(), {}));
    ASSERT_EQ(list->Count(), 2);
    EXPECT_TRUE(Has("0", "elsewhere"));
    EXPECT_FALSE(Files::Exists(Save("auto")));
}
TEST_F(FamilyChildrenTest, WhoWasTypedFirstStaysTheFirstThoughASiblingComes)
{
    Play("auto", "as auto");
    CancellationSource line;
    auto lost = manager->SynchronizedCreate("Ada", line.Token());
    line.Cancel();
    Played(lost);
    Played(server->Create("Bo", {}));
    Played(manager->Synchronize(CancellationToken(), {}));
    ASSERT_EQ(list->Count(), 1);
    // Ada was typed first, though Bo is first in the list; when she is added again the save is
    // still waiting for her.
    auto first = Create("Ada");
    ASSERT_TRUE(first);
    EXPECT_TRUE(Has(first->Id(), "as auto"));
}
// Its synchronizer has read the old state, and would compare that when the family logs out
TEST_F(FamilyChildrenTest, AChildsSynchronizerHearsOfProgressThatWasCarriedOver)
{
    using namespace Tamboro::Profiles::Synchronization;
    // No trigger is set up, so the test decides when to synchronize.
    auto noTriggers = std::make_shared<Tamboro::Synchronization::FuncFactory<Tamboro::Synchronization::Triggers>>([] { return Tamboro::Synchronization::Triggers(); });
    auto settings = std::make_shared<Tamboro::Synchronization::FuncFactory<Tamboro::Synchronization::CloudStorageSynchronizer<>::Settings>>([] { return Tamboro::Synchronization::CloudStorageSynchronizer<>::Settings(); });
    auto cloud = std::make_shared<Tamboro::Synchronization::Stubs::CloudStorageServiceStubWithRefresh>("family", std::make_shared<Tamboro::CloudStorage::Stubs::NetworkStub>(0.05f), std::make_shared<Tamboro::CloudStorage::Stubs::CloudStorageStub>());
    std::vector<std::shared_ptr<IProfileSynchronizerFactory>> games{std::make_shared<Tamboro::Profiles::Synchronization::State::ProfileStateSynchronizerFactory>(cloud, noTriggers, states, settings)};
    auto synchronizers = std::make_shared<ProfileSynchronizerManager>(std::make_shared<ProfileSynchronizerFactory>(games, noTriggers));
    // Replaces the manager from SetUp, whose synchronizers were stubs, by one that brings saves to
    // the cloud.
    manager = std::make_shared<TamboroFamily::Profiles::SyncProfileManager>(list, server, synchronizers, states, 3, std::make_shared<Nimbal::Persistence::MemoryDataStorage>());
    auto child = Create("Ada");
    Play(child->Id(), "first");
    // From here on the cloud holds "first", and the synchronizer has read that state.
    auto before = manager->Synchronize(child, {});
    ASSERT_TRUE(Played(before) && !before.Failed());

    // Two levels done against none: this save is further, so the child takes it over.
    Play("auto", "later", 2);
    // The synchronizers are passed along here so that the child's own one is told; otherwise it
    // would go on with the state it read before.
    TamboroFamily::Runtime::Profiles::ProfileAutoStateTransferor(states, synchronizers).TryAutoStateTransfer(child);
    EXPECT_TRUE(Has(child->Id(), "later"));
    auto after = manager->Synchronize(child, {});
    ASSERT_TRUE(Played(after) && !after.Failed());
    manager->Remove(child);                                // logs out, and in again: what the cloud has comes back
    manager->Add(child);
    auto again = manager->Synchronize(child, {});
    ASSERT_TRUE(Played(again) && !again.Failed());
    EXPECT_TRUE(Has(child->Id(), "later"));
}
TEST_F(FamilyChildrenTest, AParentAddsUpToTheLimitButAllOfAnotherTabletCome)
{
    for (auto name : {"A", "B", "C"}) EXPECT_TRUE(Create(name));
    EXPECT_FALSE(Create("D"));
    // "E" is made at the service directly, as another tablet would do it, and so passes by the
    // limit.
    auto there = server->Create("E", {});
    Played(there);
    auto all = manager->Synchronize(CancellationToken(), {});
    EXPECT_TRUE(Played(all) && !all.Failed());
    EXPECT_EQ(list->Count(), 4);                           // "D" was never asked for
}
TEST_F(FamilyChildrenTest, TheListLastsFromStartToStart)
{
    auto storage = std::make_shared<Nimbal::Persistence::MemoryDataStorage>();
    std::string account = "mother";
    // account is captured by reference, so a storer asks for whoever is logged in at that moment.
    auto begin = [&](std::shared_ptr<ProfileManager> profiles) {
        auto storer = std::make_shared<TamboroFamily::Profiles::ProfileManagerStorer>("Profiles", profiles, profiles, storage, [&] { return account; });
        storer->Initialize();
        return storer;
    };
    auto storer = begin(list);
    list->Add(std::make_shared<Profile>("7", "Ada"));
    list->SetCurrent(list->Get("7"));
    // Disposed before the list is cleared, so that the clearing is not stored and the next start
    // finds Ada.
    storer->Dispose();
    list->Clear();
    auto next = std::make_shared<ProfileManager>(3);
    auto again = begin(next);
    ASSERT_TRUE(next->Current());
    EXPECT_EQ(next->Current()->Nickname(), "Ada");
    for (auto [who, count] : std::map<std::string, int>{{"", 1}, {"father", 0}}) {         // a damaged record, and a login that was cut short
        account = who;
        auto found = std::make_shared<ProfileManager>(3);
        // The record is the mother's: another account gets no children from it, while an empty one
        // still does.
        TamboroFamily::Profiles::ProfileManagerStorer("Profiles", found, found, storage, [&] { return account; }).Load();
        EXPECT_EQ(found->Count(), count) << who;
    }
    // The text breaks off inside a name. Starting must get through that with an empty list.
    storage->SetString("Profiles", "{\"profiles\":[{\"id\":\"7\",\"nickname\":\"Ada");
    auto empty = std::make_shared<ProfileManager>(3);
    auto damaged = begin(empty);
    EXPECT_EQ(empty->Count(), 0);
}
