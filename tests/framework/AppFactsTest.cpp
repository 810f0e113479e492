/*
 * Checks what the app knows and tells about itself: build values and launch links, store pages,
 * version changes, log files, analytics events, the releases server and diagnostics reports.
 * Storage is kept in memory or in the fixture's data folder, and network code talks to a small
 * server inside the test. Requests finish while frames pass, so tests start them, step the engine
 * through Until and only then look at the result. Several tests build a second client on the same
 * storage, which amounts to a restart of the app.
 */
#include "engine/device/Device.h"
#include "engine/Engine.h"
#include "framework/analytics/AmplitudeWeb.h"
#include "framework/app/AppInfoUtility.h"
#include "framework/app/AppVersionManager.h"
#include "framework/app/BuildEnv.h"
#include "framework/app/StoreService.h"
#include "framework/diagnostics/ApplicationLogger.h"
#include "framework/diagnostics/DiagnosticsReporter.h"
#include "support/EngineTest.h"
#include "support/TestServer.h"
#include <algorithm>

using namespace Veltrix;
using Nimbal::Persistence::MemoryDataStorage;

class AppFactsTest : public EngineTest {
protected:
    // Tests write into the shared build values; reading them afresh keeps one test's entries out
    // of the next.
    void SetUp() override { EngineTest::SetUp(); Nimbal::Build::BuildEnv::Refresh(); }
    // Undoes the pretended platform and launch link before the engine goes down.
    void TearDown() override { Device::Reset(); EngineTest::TearDown(); }
    // Steps the engine until the condition holds, with a pause of a millisecond so that the
    // network gets real time as well. It gives up after 3000 rounds, at least three seconds,
    // without failing, so the caller has to assert what it waited for.
    template<class F> static void Until(F f) { for (int i = 0; i < 3000 && !f(); ++i) { Engine::Step(); usleep(1000); } }
};
TEST_F(AppFactsTest, KnowsItsBuildAndItsLink)
{
    using Analytics::AppInfoUtility;
    EXPECT_EQ(AppInfoUtility::GetVersion(), Device::AppVersion());
    EXPECT_TRUE(AppInfoUtility::GetFullVersion().starts_with(AppInfoUtility::GetVersion()));
    EXPECT_THROW(Nimbal::Build::BuildEnv::Instance().GetPref("NONE"), Failure);
    EXPECT_TRUE(Nimbal::Build::AppInstalledChecker::IsAppInstalled(AppInfoUtility::GetBundleId()));
    EXPECT_FALSE(Nimbal::Build::AppInstalledChecker::IsAppInstalled("other.app"));
    // Names are found whatever their case, "userid" for userId, but only whole. A parameter
    // without a value gives an empty text, which differs from nothing for one that is not there.
    Device::SetLaunch("game://open?userId=42&QA=1&last=", {});
    EXPECT_EQ(AppInfoUtility::ExtractLaunchParameter("userid"), "42");
    EXPECT_EQ(AppInfoUtility::ExtractLaunchParameter("qa"), "1");
    EXPECT_EQ(AppInfoUtility::ExtractLaunchParameter("last"), "");
    EXPECT_EQ(AppInfoUtility::ExtractLaunchParameter("id"), std::nullopt);          // the end of another name
}
TEST_F(AppFactsTest, BuildValuesReadAsText)
{
    Nimbal::Build::BuildEnv build;
    build.Dict = JsonTree::Parse(R"({"n":1.5,"yes":true,"none":null,"t":"x"})");
    // A number keeps its plain form, true is written with a capital and null becomes empty text.
    // The key with null still counts as present.
    EXPECT_EQ(build.GetPref("n") + build.GetPref("yes") + build.GetPref("none") + build.GetPref("t"), "1.5Truex");
    EXPECT_TRUE(build.ContainsPref("none"));
}
TEST_F(AppFactsTest, OpensTheStoresPages)
{
    using namespace Nimbal::Store;
    std::string opened;
    // The listener writes into a local variable, so it has to be ended before that goes out of
    // scope.
    auto listening = Device::AddressOpened() += [&](const std::string& a) { opened += a; };
    AppConfig app;
    app.m_AppIdIOS = "11";
    app.m_AppIdAndroid = "a.b";
    app.m_AppIdOSX = "22";
    // On Android the build value ANDROID_STORE picks the address, and its case matters: "amazon"
    // is not known, is logged as an error and falls back to the address GooglePlay gets. On the
    // Apple platforms the value plays no part. An empty text means that nothing is opened, as for
    // buying on iOS and for both calls on Linux.
    struct { Platform platform; const char* store; bool isOnStore; std::string rate, buy; } cases[] = {
        {Platform::Ios, "GooglePlay", true, "itms-apps://apps.apple.com/app/id11?at=7rTqWe", ""},
        {Platform::Mac, "GooglePlay", true, "macappstore://apps.apple.com/app/id22", "macappstore://apps.apple.com/app/id22"},
        {Platform::Android, "GooglePlay", true, "market://details?id=a.b", "market://details?id=a.b"},
        {Platform::Android, "Amazon", true, "http://www.amazon.com/gp/mas/dl/android?p=a.b", "http://www.amazon.com/gp/mas/dl/android?p=a.b"},
        {Platform::Android, "AndroidPit", true, "appcenter://package/a.b", "appcenter://package/a.b"},
        {Platform::Android, "amazon", true, "market://details?id=a.b", "market://details?id=a.b"},
        {Platform::Linux, "GooglePlay", false, "", ""}};
    StoreService store;
    for (auto& c : cases) {
        Device::Pretend(c.platform);
        Nimbal::Build::BuildEnv::Instance().Dict.Set("ANDROID_STORE", c.store);
        EXPECT_EQ(store.IsOnStore(app), c.isOnStore);
        EXPECT_FALSE(store.IsOnStore(AppConfig()));
        store.OpenRateDialog(app);
        // Reads the address and empties the text in one go, so the next call is judged by its own
        // address alone.
        EXPECT_EQ(std::exchange(opened, ""), c.rate);
        store.OpenBuyAppDialog(app);
        EXPECT_EQ(std::exchange(opened, ""), c.buy);
    }
    listening.End();
    EXPECT_EQ(Take(LogType::Error), (std::vector<std::string>(2, "Couldn't read or convert storepref 'amazon' to AndroidStore enum: amazon not a known AndroidStore")));
    AppConfigService service;
    EXPECT_NE(service.GetAppConfig(), service.GetAppConfig());
}
TEST_F(AppFactsTest, NoticesUpdatesAndNewReleases)
{
    using namespace AccountServices::AppVersion;
    Nimbal::Build::BuildEnv::Instance().Dict.Set("BUILD_VERSION", "1.0.0");
    // The build says 1.0.0. With nothing stored it is a first start, not an update. In the second
    // row 0.9.0 is stored, so this start counts as new, and the published 1.2.0 is above the
    // latest known 1.0.0 and is told. In the third the stored 2.5.0 is above the build and stays
    // current, and the published "2.5" counts as equal to it, so nothing is told.
    struct { const char *stored, *latest, *published, *now, *told; bool isNew; } cases[] = {
        {"", "", "1.0.0", "1.0.0", "", false}, {"0.9.0", "1.0.0", "1.2.0", "1.0.0", "1.2.0", true}, {"2.5.0", "2.5.0", "2.5", "2.5.0", "", false}};
    for (auto& c : cases) {
        auto storage = std::make_shared<MemoryDataStorage>();
        // An empty text leaves the storage without an entry, as on a first start.
        if (*c.stored) storage->Set("AppVersion", std::make_shared<AppVersionManager::State>(c.stored, c.latest));
        Releases::AppReleaseServiceSettings settings;
        settings.stubVersions = {c.published};
        AppVersionManager manager(storage, std::make_shared<Releases::AppReleaseServiceStub>(settings));
        manager.Initialize();
        std::string told;
        manager.onNewRelease += [&](const Version& v) { told += v.ToText(); };
        // Two refreshes are under way before a frame passes; the release must still be told only
        // once.
        Detach(manager.RefreshAsync());
        Detach(manager.RefreshAsync());
        Engine::Step();
        EXPECT_EQ(manager.CurrentVersion().Get().ToText(), c.now);
        EXPECT_EQ(told, c.told);
        EXPECT_EQ(manager.NewVersionStartup, c.isNew);
    }
}
TEST_F(AppFactsTest, LogsRotateAndHeldLinesComeInOrder)
{
    using namespace Diagnostics::Logs;
    // A limit of 10 is refused when the logger is made, before a file is touched.
    EXPECT_THROW(FileLogger({data / "log", 10}), std::invalid_argument);
    auto file = std::make_shared<FileLogger>(FileLogger::Settings{data / "logs" / "debugger.log", 200});
    auto logger = std::make_shared<ApplicationLogger>(std::vector<std::shared_ptr<ILogAppender>>{file}, ApplicationLogger::Settings{true, true});
    Log::Info("first");
    Log::Warning("second");
    // Lines logged before Initialize are held in memory; once it has run they reach the file in
    // their old order.
    EXPECT_FALSE(Files::Exists(data / "logs" / "debugger.log"));
    logger->Initialize();
    Engine::Step(2);
    auto text = Files::ReadText(data / "logs" / "debugger.log");
    EXPECT_LT(text.find("Log: first\n"), text.find("Warning: second\n"));
    for (int i = 0; i < 9; ++i) Log::Info("line " + std::to_string(i));
    logger->Dispose();
    // The size is looked at before an entry is written, not after. The file that was moved aside
    // has therefore gone past 200, and the current one may do so by no more than an entry.
    EXPECT_LT(Files::Size(data / "logs" / "debugger.log"), 300);
    EXPECT_GT(Files::Size(data / "logs" / "debugger-prev.log"), 200);
    EXPECT_NE(Files::ReadText(data / "logs" / "debugger.log").find("line 8"), std::string::npos);

    // A file of just its greatest size takes one more entry. Only plain lines and exceptions bring their trace.
    FileLogger exact({data / "exact.log", 100});
    Files::WriteText(data / "exact.log", std::string(100, 'x'));
    // The file stands at exactly 100 and takes this entry. Now it is above the limit, so the next
    // one first moves it to exact-prev.log and then begins a new file.
    exact.Log("a", "trace", LogType::Warning);
    exact.Log("b", "trace", LogType::Log);
    EXPECT_TRUE(Files::ReadText(data / "exact-prev.log").ends_with("Z] Warning: a\n\n"));
    EXPECT_TRUE(Files::ReadText(data / "exact.log").ends_with("Z] Log: b\nStackTrace: trace\n\n"));
}
TEST_F(AppFactsTest, StoredEventsKeepTheirValuesAndADamagedOneHoldsUpNone)
{
    using namespace Analytics::AmplitudeWeb;
    Analytics::Properties all;
    all["flag"] = true;
    // This number does not fit into 32 bits, and the text below holds semicolons that must not
    // split it.
    all["whole"] = int64_t(1) << 40;
    all["float"] = 3.5f;
    all["text"] = "a;b;c";
    auto storage = std::make_shared<MemoryDataStorage>();
    auto state = std::make_shared<AmplitudeWebUnsentEventStorer::State>();
    AmplitudeEvent event{{}, "e", all, 7};
    state->unsentEvents = {AmplitudeEventConversion::ToUnsentEvent(event), AmplitudeEventConversion::ToUnsentEvent(event)};
    // Spoils the first event after its conversion. It comes before the good one, so a reader that
    // stopped at the first failure would lose both.
    state->unsentEvents[0].eventProperties = {"cut"};
    storage->Set("amplitudeQueue", state);
    AmplitudeWebUnsentEventStorer storer(storage);
    storer.Initialize();
    auto restored = storer.GetUnsentEvents();
    ASSERT_EQ(restored.size(), 1u);
    // The damaged event is logged once as an exception and left out.
    EXPECT_EQ(Take(LogType::Exception).size(), 1u);
    EXPECT_EQ(restored[0].time, 7);
    for (auto& [key, value] : all) {
        // Comparing the kind as well as the written value shows a number that came back as text.
        EXPECT_EQ(restored[0].eventProperties[key].Is(), value.Is()) << key;
        EXPECT_EQ(restored[0].eventProperties[key].Write(), value.Write());
    }
}
TEST_F(AppFactsTest, TheVendorsKitHearsWhatCameTooEarly)
{
    using namespace Analytics;
    struct Kit : NativeAnalytics {
        std::string heard;
        // Logs an event while the kit is still starting, and through another instance, so what has
        // to be held back cannot belong to a single object.
        void Start(const std::string& key, bool logging) override { heard += (logging ? "debug " : "") + ("start " + key); AmplitudeAnalytics().LogEvent("early"); }
        void LogEvent(const std::string& name, const Properties&) override { heard += ", " + name; }
        void SetUserProperties(const Properties& p) override { heard += ", " + p.begin()->first; }
        void SetUserID(const std::string& id) override { heard += ", " + id; }
    };
    auto kit = std::make_shared<Kit>();
    AnalyticsHelper::kit = kit;
    AmplitudeAnalytics analytics;
    // What comes before Initialize is dropped, the user id included. The second Initialize below
    // changes nothing: "other" never reaches the kit.
    analytics.LogEvent("lost");
    analytics.SetUserID("lost");
    analytics.Initialize("key", "Game");
    analytics.Initialize("other", "Game");
    analytics.SetUserID("me");
    // The pointer is static and would carry this kit into later tests.
    AnalyticsHelper::kit = nullptr;
    // The event from within Start is held until app_name has been set, so it comes third.
    EXPECT_EQ(kit->heard, "start key, app_name, early, me");
}
TEST_F(AppFactsTest, EarlyEventsWaitBehindTheStoredOnesAndEachHasItsIds)
{
    using namespace Analytics::AmplitudeWeb;
    TestServer server;
    server.On("POST", "/", TestServer::Answer{});
    AmplitudeWebService::Settings settings;
    settings.endpoint = server.Address() + "/";
    auto storage = std::make_shared<MemoryDataStorage>();
    // Clients made here share one storage, so the second finds what the first left there.
    auto make = [&] { return std::make_shared<AmplitudeWebAnalytics>(std::make_shared<AmplitudeWebUnsentEventStorer>(storage), std::make_shared<AmplitudeWebService>(settings), settings); };
    auto state = std::make_shared<AmplitudeWebUnsentEventStorer::State>();
    AmplitudeEvent old{{}, "stored", {}, 7};
    state->unsentEvents = {AmplitudeEventConversion::ToUnsentEvent(old)};
    storage->Set("amplitudeQueue", state);
    // Disposing of a client that was never initialized must leave the stored event in place; the
    // count of two below would show its loss.
    make()->Dispose();                                     // one that never began costs nothing
    auto client = make();
    client->SetUserID("Ada");
    client->LogEvent("early");
    client->Initialize("", "Game");
    Until([&] { return !server.Requests().empty(); });
    auto body = JsonTree::Parse(server.Requests().at(0).body);
    auto& events = body["events"];
    ASSERT_EQ(events.Size(), 2u);
    EXPECT_EQ(events.At(0)["event_type"].Text() + events.At(1)["event_type"].Text(), "storedearly");
    // A stored event goes out with the id it was given when it was made. The service uses
    // insert_id to recognise repeats, so a new id on a second attempt would count the event twice.
    EXPECT_EQ(events.At(0)["insert_id"].Text(), old.insertId);
    EXPECT_NE(events.At(1)["insert_id"].Text(), old.insertId);
    EXPECT_EQ(events.At(1)["user_id"].Text(), "Ada");
    // No device id is set in this test; the client has to supply one by itself.
    EXPECT_FALSE(events.At(1)["device_id"].Text().empty());
}
TEST_F(AppFactsTest, EventsArriveOnceWhateverTheNetworkDoes)
{
    using namespace Analytics::AmplitudeWeb;
    TestServer server;
    server.On("POST", "/2/httpapi", TestServer::Answer{});
    auto storage = std::make_shared<MemoryDataStorage>();
    AmplitudeWebService::Settings settings;
    settings.ApiKey = "key";
    settings.endpoint = server.Address() + "/2/httpapi";
    // One second lets a failed attempt end within the three that Until waits at least.
    settings.timeout = 1;
    // Starts the app anew: another storer and client, but the same storage.
    auto begin = [&] {
        auto storer = std::make_shared<AmplitudeWebUnsentEventStorer>(storage);
        storer->Initialize();
        auto client = std::make_shared<AmplitudeWebAnalytics>(storer, std::make_shared<AmplitudeWebService>(settings), settings);
        client->Initialize("", "Game");
        return client;
    };
    // Lists the events in the order the server got them, over all requests, so that losses,
    // repeats and swaps show alike.
    auto names = [&] {
        std::vector<std::string> all;
        for (auto& r : server.Requests()) {
            auto body = JsonTree::Parse(r.body);
            for (auto& e : body["events"].Elements()) all.push_back(e["event_type"].Text() + "=" + e["event_properties"]["n"].Write());
        }
        return all;
    };
    auto client = begin();
    for (int i = 1; i <= 5; ++i) {
        // No frame passes in this loop, and logging by itself must not have sent anything.
        EXPECT_TRUE(server.Requests().empty());
        Analytics::Properties p;
        p["n"] = i == 5 ? JsonTree("a;b") : JsonTree(i);
        client->LogEvent("e", p);
    }
    Until([&] { return !server.Requests().empty(); });
    // Twenty more frames give a repeated request the time to arrive before the list is compared.
    Engine::Step(20);
    EXPECT_EQ(names(), (std::vector<std::string>{"e=1", "e=2", "e=3", "e=4", "e=\"a;b\""}));
    EXPECT_EQ(JsonTree::Parse(server.Requests()[0].body)["api_key"].Text(), "key");

    // Waits for a line in the log, since a failed batch leaves no trace at the server. Take
    // removes what it returns, so a line is looked at only once.
    auto isKept = [&](const char* batch) { return std::ranges::any_of(Take(LogType::Log), [&](auto& line) { return line.find(batch) != line.npos; }); };
    // Status 200 alone does not prove delivery: this answer comes from a page in between, so the
    // batch has to be kept.
    server.On("POST", "/2/httpapi", TestServer::Answer{200, "<html>Log in to the school's network</html>"});
    for (int i = 0; i < 10; ++i) client->LogEvent("behind a login page");
    Until([&] { return isKept("batch of 10 not sent, Error=200"); });
    server.On("POST", "/2/httpapi", TestServer::Answer{});
    server.Stop();
    // Forgets the requests so far, which include the batch behind the login page; from here on
    // names() counts only what arrives after the restart.
    server.Clear();
    for (int i = 0; i < 12; ++i) client->LogEvent("offline");
    // Ten events from before and twelve new ones are waiting. The batch takes 20 of these 22, so
    // the rest needs another request.
    Until([&] { return isKept("batch of 20 not sent"); });
    client->Dispose();
    // The old client is gone before a new one opens the same storage.
    client = nullptr;
    server.Start();
    client = begin();
    Until([&] { return names().size() == 22; });
    // A count of 22 could still grow; it must be the same twenty frames later.
    Engine::Step(20);
    EXPECT_EQ(names().size(), 22u);
}
TEST_F(AppFactsTest, AFullQueueDropsTheOldestAlsoWhileABatchIsOnItsWay)
{
    using namespace Analytics::AmplitudeWeb;
    TestServer server;
    server.On("POST", "/", {200, "", {}, 0.05f, -1});
    AmplitudeWebService::Settings settings;
    settings.endpoint = server.Address() + "/";
    settings.maxUnsentEventStorage = 6;
    auto storer = std::make_shared<AmplitudeWebUnsentEventStorer>(std::make_shared<MemoryDataStorage>());
    storer->Initialize();
    auto client = std::make_shared<AmplitudeWebAnalytics>(storer, std::make_shared<AmplitudeWebService>(settings), settings);
    client->Initialize("", "Game");
    auto kept = [&] { std::string all; for (auto& e : storer->GetUnsentEvents()) all += e.eventType; return all; };
    // Eight events for six places: 1 and 2 are dropped as the oldest.
    for (auto* name : {"1", "2", "3", "4", "5", "6", "7", "8"}) client->LogEvent(name);
    EXPECT_EQ(kept(), "345678");
    Until([&] { return kept() != "345678"; });
    // When the batch is answered, 3, 4 and 5 leave and the later ones stay. Removing by mere count
    // would go wrong for a batch whose first events have been dropped meanwhile, as it would take
    // newer, unsent ones in their place.
    EXPECT_EQ(kept(), "678");
}
TEST_F(AppFactsTest, ReadsTheReleasesServer)
{
    using namespace AccountServices::AppVersion::Releases;
    TestServer server;
    // The member "more" is not part of a release and must be passed over. The date carries seven
    // decimals and an offset, and both have to be read.
    auto one = [](std::string version) { return R"({"more":1,"version":")" + version + R"(","bundle_id":"b","operating_system":"ios","released_at":"2021-06-01T10:00:00.0000000+02:00"})"; };
    TestServer::Answer latest, all, broken;
    latest.body = one("2.0.0");
    all.body = "[" + one("1.0.0") + "," + one("2.0.0") + "]";
    broken.status = 500;
    server.On("GET", "/releases/b/ios/latest.json", latest);
    server.On("GET", "/releases/b.json", all);
    server.On("GET", "/releases/b/ios/3.json", broken);
    auto service = std::make_shared<AppReleaseService>(server.Address() + "/releases");
    // Four requests run at the same time and are looked at when the last has ended. Version 4 has
    // no answer on the server, version 3 gives an error.
    auto release = service->GetRelease("b", "ios", "latest");
    auto releases = service->GetReleases("b", "ios");
    auto none = service->GetRelease("b", "ios", "4"), failed = service->GetRelease("b", "ios", "3");
    Until([&] { return release.Done() && releases.Done() && none.Done() && failed.Done(); });
    EXPECT_EQ(release.state->value->ToString(), "b: release 2.0.0 for ios (06/01/2021)");
    ASSERT_EQ(releases.state->value->size(), 2u);
    // Writes the list and reads it back; the first entry shows that the order is kept.
    EXPECT_EQ(JsonArrayUtility::FromJsonArray<AppReleaseInfo>(JsonArrayUtility::ToJsonArray(*releases.state->value, true))[0].version, "1.0.0");
    auto missing = FindFailure<NoReleaseException>(none.state->failure);
    ASSERT_NE(missing, nullptr);
    EXPECT_TRUE(std::string(missing->what()).starts_with("No release found: "));
    EXPECT_EQ(missing->platform, "ios");
    // A release that does not exist and a server that fails must stay distinguishable: only the
    // first gives NoReleaseException, the second keeps its status error.
    EXPECT_EQ(FindFailure<NoReleaseException>(failed.state->failure), nullptr);
    EXPECT_NE(FindFailure<ErrorStatus>(failed.state->failure), nullptr);
    // Nothing awaits these two, and their failures are expected, so they are marked as watched.
    none.state->watched = failed.state->watched = true;
}
TEST_F(AppFactsTest, AReportLeavesLoginsAndNamesAtHome)
{
    using namespace Diagnostics::Reports;
    TestServer server;
    server.On("POST", "/report", TestServer::Answer{});
    Files::MakeFolder(data / "data");
    // Key and value belong together by their index. The values under the login and profile keys
    // hold SECRET and must not be sent, while the one under "x" has to arrive.
    Files::WriteText(data / "data" / "app.json", R"({"dataKeys":["LoginAccess.Save","x","profileManagerState","profileInfo"],"dataValues":[{"token":"SECRET"},{"wrapped":"kept"},{"profiles":["SECRET"]},{"m_PlayerName":"SECRET","m_Coins":3}]})");
    Files::WriteText(data / "data" / "app.json.damaged-1", "SECRET");
    // The lists differ in length and the login lies under an index without a key. Dropping only
    // the value at the key's own index would let it through.
    Files::WriteText(data / "data" / "shifted.json", R"({"dataKeys":["LoginAccess.Save"],"dataValues":[{},{"token":"SECRET"}]})");
    // Even the key is cut off here, so neither parsing nor a search for its full name finds the
    // login.
    Files::WriteText(data / "data" / "app.json.new-12", R"({"dataKeys":["Login)" "SECRET");
    Files::WriteText(data / "data" / "cut.json", R"({"dataKeys":["LoginAccess.Save"],"dataValues":["SECRET)");
    // Another layout, with the login inside a profile: the login must go, the rest of the profile
    // stays.
    Files::WriteText(data / "data" / "old.json", R"({"profiles":[{"LoginAccess.Save":"SECRET","name":"Ada"}]})");
    Files::WriteText(data / "data" / "drawing.txt", "a line of a drawing");
    // An empty file must not stop the report.
    Files::WriteText(data / "data" / "empty.txt", "");
    // This file and the preferences lie outside the folder "data", and the login below sits in the
    // bridge's own store; none of the three may turn up in the archive.
    Files::WriteText(data / ".hidden", "SECRET");
    Files::WriteText(data / "preferences.json", R"({"a":"SECRET"})");
    TheBridges().logins->Write("SECRET");
    Files::WriteText(data / "data" / "debugger.log", "a line");
    auto builder = std::make_shared<DiagnosticsFolderReportBuilder>(DiagnosticsFolderReportBuilder::Settings{});
    DiagnosticsReporter::Settings settings{server.Address() + "/report"};
    auto reporter = std::make_shared<DiagnosticsReporter>(settings, builder);
    auto sent = reporter->Report("help", {}, nullptr);
    Until([&] { return sent.Done(); });
    ASSERT_FALSE(sent.Failed());
    auto body = server.Requests().at(0).body;
    size_t at = 0;
    // The search goes on from the last hit, so the parts must also come in this order.
    for (auto* part : {"name=\"File\"; filename=\"DiagnosticsReport.zip\"", "name=\"message\"", "help", "name=\"version\"", "name=\"bundleId\"", "name=\"graphicsDeviceType\""}) {
        at = body.find(part, at);
        ASSERT_NE(at, std::string::npos) << part;
    }
    // Unpacked, it holds the log and the save file without its login
    auto zip = body.substr(body.find("PK"));
    // The archive sits in the middle of the request body. It ends with its end record, which is 22
    // bytes long when it has no comment; anything behind that belongs to the next part and is cut
    // away.
    Files::WriteText(data / "report.zip", zip.substr(0, zip.rfind("PK\x05\x06") + 22));
    auto shown = data / "shown.txt";
    // Unpacks with Python rather than with the code that packed it, so a mistake made on both
    // sides cannot hide. The machine needs python3; without it the exit code is not 0 and the test
    // stops here.
    ASSERT_EQ(std::system(("python3 -c \"import zipfile; z = zipfile.ZipFile('" + (data / "report.zip").string() + "'); [print(n, z.read(n)) for n in sorted(z.namelist())]\" > " + shown.string()).c_str()), 0);
    auto text = Files::ReadText(shown);
    EXPECT_EQ(text.find("SECRET"), std::string::npos) << text;
    for (auto* packed : {"kept", "Ada", "a line of a drawing"}) EXPECT_NE(text.find(packed), std::string::npos) << packed << text;
    // Python prints bytes as b'...', hence the form of this text.
    EXPECT_NE(text.find("data/debugger.log b'a line'"), std::string::npos) << text;
    // The packed file must be gone once the report has been sent.
    EXPECT_FALSE(Files::Exists(data / "DiagnosticsReport.zip"));

    // Signed if someone can, and its failures told apart
    struct Signer : Nimbal::Backend::Authenticator::IAuthenticator {
        bool can = false;
        bool CanAuthenticate() const override { return can; }
        void AuthenticateRequestHeaders(WebHeaders& headers) override { headers.Set("Authorization", "Bearer me"); }
    };
    auto signer = std::make_shared<Signer>();
    server.On("POST", "/broken", {500, "", {}, 0, -1});
    settings.endPoint = server.Address() + "/broken";
    reporter = std::make_shared<DiagnosticsReporter>(settings, builder);
    reporter->SetAuthenticator(signer);
    auto fail = [&] {
        auto failed = reporter->Report("help", {}, nullptr);
        Until([&] { return failed.Done(); });
        failed.state->watched = true;
        return failed.state->failure;
    };
    // Gives -1 for a failure of another type, so that a missing exception shows up as a wrong
    // number.
    auto status = [](std::exception_ptr e) { auto* known = FindFailure<DiagnosticsReporterException>(e); return known ? known->StatusCode : -1; };
    EXPECT_EQ(status(fail()), 500);
    signer->can = true;
    EXPECT_EQ(status(fail()), 500);
    // Request 0 was the successful report, 1 the unsigned failure and 2 the signed one. Joined,
    // the two headers equal "Bearer me" only if one of them is empty.
    EXPECT_EQ(server.Requests()[1].Header("Authorization") + server.Requests()[2].Header("Authorization"), "Bearer me");
    server.Stop();
    // With the server stopped there is no status to report, so this failure has a type of its own.
    auto unreachable = fail();
    ASSERT_NE(FindFailure<DiagnosticsReporterNetworkException>(unreachable), nullptr);
    EXPECT_TRUE(std::string(FindFailure<DiagnosticsReporterNetworkException>(unreachable)->what()).starts_with("Network Error: "));
}
