#include "engine/Device.h"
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
    void SetUp() override { EngineTest::SetUp(); Nimbal::Build::BuildEnv::Refresh(); }
    void TearDown() override { Device::Reset(); EngineTest::TearDown(); }
    template<class F> static void Until(F f) { for (int i = 0; i < 3000 && !f(); ++i) { Engine::Step(); usleep(1000); } }
};
TEST_F(AppFactsTest, KnowsItsBuildAndItsLink)
{
    using Analytics::AppInfoUtility;
    EXPECT_EQ(AppInfoUtility::GetVersion(), Device::AppVersion());
    EXPECT_TRUE(AppInfoUtility::GetFullVersion().starts_with(AppInfoUtility::GetVersion()));
    EXPECT_THROW(Nimbal::Build::BuildEnv::Instance().GetPref("NONE"), Failure);
    Device::SetLaunch("game://open?userId=42&QA=1&last=", {});
    EXPECT_EQ(AppInfoUtility::ExtractLaunchParameter("userid"), "42");
    EXPECT_EQ(AppInfoUtility::ExtractLaunchParameter("qa"), "1");
    EXPECT_EQ(AppInfoUtility::ExtractLaunchParameter("last"), "");
    EXPECT_EQ(AppInfoUtility::ExtractLaunchParameter("id"), std::nullopt);          // the end of another name
}
TEST_F(AppFactsTest, OpensTheStoresPages)
{
    using namespace Nimbal::Store;
    std::vector<std::string> opened;
    auto listening = Device::AddressOpened() += [&](const std::string& a) { opened.push_back(a); };
    StoreService store;
    for (auto* name : {"GooglePlay", "Amazon", "AndroidPit"}) {
        ResourceBasedAndroidStoreService::OverrideAndroidStore(name);
        store.OpenRateDialogAndroid("a.b");
    }
    StoreService::OpenRateDialogMetro("f");
    listening.End();
    EXPECT_EQ(opened, (std::vector<std::string>{"market://details?id=a.b", "http:///gp/mas/dl/android?p=a.b", "appcenter://package/a.b", "ms-windows-store:REVIEW?PFN=f"}));
    EXPECT_THROW(ResourceBasedAndroidStoreService::ToAndroidStore("amazon"), Failure);
    AppConfigService service;
    EXPECT_NE(service.GetAppConfig(), service.GetAppConfig());
}
TEST_F(AppFactsTest, NoticesUpdatesAndNewReleases)
{
    using namespace AccountServices::AppVersion;
    struct { const char *stored, *latest, *published, *now, *told; bool isNew; } cases[] = {
        {"", "", "1.0.0", "1.0.0", "", false}, {"0.9.0", "1.0.0", "1.2.0", "1.0.0", "1.2.0", true}, {"2.5.0", "2.5.0", "2.5", "2.5.0", "", false}};
    for (auto& c : cases) {
        auto storage = std::make_shared<MemoryDataStorage>();
        if (*c.stored) storage->Set("AppVersion", std::make_shared<AppVersionManager::State>(c.stored, c.latest));
        Releases::AppReleaseServiceSettings settings;
        settings.stubVersions = {c.published};
        AppVersionManager manager(storage, std::make_shared<Releases::AppReleaseServiceStub>(settings));
        manager.Initialize();
        std::string told;
        manager.onNewRelease += [&](const Version& v) { told += v.ToText(); };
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
    EXPECT_THROW(FileLogger({data / "log", 10}), std::invalid_argument);
    auto file = std::make_shared<FileLogger>(FileLogger::Settings{data / "logs" / "debugger.log", 200});
    auto logger = std::make_shared<ApplicationLogger>(std::vector<std::shared_ptr<ILogAppender>>{file}, ApplicationLogger::Settings{true, true});
    Log::Info("first");
    Log::Warning("second");
    EXPECT_FALSE(Files::Exists(data / "logs" / "debugger.log"));
    logger->Initialize();
    Engine::Step(2);
    auto text = Files::ReadText(data / "logs" / "debugger.log");
    EXPECT_LT(text.find("Log: first\n"), text.find("Warning: second\n"));
    for (int i = 0; i < 9; ++i) Log::Info("line " + std::to_string(i));
    logger->Dispose();
    EXPECT_LT(Files::Size(data / "logs" / "debugger.log"), 300);
    EXPECT_GT(Files::Size(data / "logs" / "debugger-prev.log"), 200);
    EXPECT_NE(Files::ReadText(data / "logs" / "debugger.log").find("line 8"), std::string::npos);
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
    settings.timeout = 1;
    auto begin = [&] {
        auto storer = std::make_shared<AmplitudeWebUnsentEventStorer>(storage);
        storer->Initialize();
        auto client = std::make_shared<AmplitudeWebAnalytics>(storer, std::make_shared<AmplitudeWebService>(settings), settings);
        client->Initialize("", "Game");
        return client;
    };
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
        EXPECT_TRUE(server.Requests().empty());
        Analytics::Properties p;
        p["n"] = i == 5 ? JsonTree("a;b") : JsonTree(i);
        client->LogEvent("e", p);
    }
    Until([&] { return !server.Requests().empty(); });
    Engine::Step(20);
    EXPECT_EQ(names(), (std::vector<std::string>{"e=1", "e=2", "e=3", "e=4", "e=\"a;b\""}));
    EXPECT_EQ(JsonTree::Parse(server.Requests()[0].body)["api_key"].Text(), "key");

    server.Stop();
    server.Clear();
    for (int i = 0; i < 12; ++i) client->LogEvent("offline");
    Until([&] { return std::ranges::any_of(Take(LogType::Log), [](auto& line) { return line.find("batch of 10 not sent") != line.npos; }); });
    client->Dispose();
    client = nullptr;
    server.Start();
    client = begin();
    Until([&] { return names().size() == 12; });
    Engine::Step(20);
    EXPECT_EQ(names().size(), 12u);
}
TEST_F(AppFactsTest, AReportLeavesLoginsAtHome)
{
    using namespace Diagnostics::Reports;
    TestServer server;
    server.On("POST", "/report", TestServer::Answer{});
    Files::MakeFolder(data / "data");
    Files::WriteText(data / "data" / "app.json", R"({"dataKeys":["LoginAccess.Save","x"],"dataValues":[{"token":"SECRET"},{"wrapped":"kept"}]})");
    Files::WriteText(data / "data" / "app.json.damaged-1", "SECRET");
    Files::WriteText(data / "preferences.json", R"({"a":"SECRET"})");
    Files::WriteText(data / "data" / "debugger.log", "a line");
    auto builder = std::make_shared<DiagnosticsFolderReportBuilder>(DiagnosticsFolderReportBuilder::Settings{});
    DiagnosticsReporter::Settings settings{server.Address() + "/report"};
    auto reporter = std::make_shared<DiagnosticsReporter>(settings, builder);
    auto sent = reporter->Report("help", {}, nullptr);
    Until([&] { return sent.Done(); });
    ASSERT_FALSE(sent.Failed());
    auto body = server.Requests().at(0).body;
    size_t at = 0;
    for (auto* part : {"name=\"File\"; filename=\"DiagnosticsReport.zip\"", "name=\"message\"", "help", "name=\"version\"", "name=\"bundleId\"", "name=\"graphicsDeviceType\""}) {
        at = body.find(part, at);
        ASSERT_NE(at, std::string::npos) << part;
    }
    // Unpacked, it holds the log and the save file without its login
    auto zip = body.substr(body.find("PK"));
    Files::WriteText(data / "report.zip", zip.substr(0, zip.rfind("PK\x05\x06") + 22));
    auto shown = data / "shown.txt";
    ASSERT_EQ(std::system(("python3 -c \"import zipfile; z = zipfile.ZipFile('" + (data / "report.zip").string() + "'); [print(n, z.read(n)) for n in sorted(z.namelist())]\" > " + shown.string()).c_str()), 0);
    auto text = Files::ReadText(shown);
    EXPECT_EQ(text.find("SECRET"), std::string::npos) << text;
    EXPECT_NE(text.find("kept"), std::string::npos) << text;
    EXPECT_NE(text.find("data/debugger.log b'a line'"), std::string::npos) << text;
    EXPECT_FALSE(Files::Exists(data / "DiagnosticsReport.zip"));
    settings.endPoint = server.Address() + "/none";
    auto failed = std::make_shared<DiagnosticsReporter>(settings, builder)->Report("help", {}, nullptr);
    Until([&] { return failed.Done(); });
    ASSERT_TRUE(failed.Failed());
    EXPECT_NE(FindFailure<DiagnosticsReporterException>(failed.state->failure), nullptr);
    failed.state->watched = true;
}
