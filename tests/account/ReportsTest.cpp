#include "account/analytics/AnalyticsManager.h"
#include "account/diagnostics/CrashReports.h"
#include "account/diagnostics/DiagnosticsReports.h"
#include "account/updates/AppUpdateNotifier.h"
#include "engine/device/Device.h"
#include "engine/objects/Scenes.h"
#include "framework/app/BuildEnv.h"
#include "account/Fakes.h"
#include "support/EngineTest.h"
#include "support/TestServer.h"
#include <unistd.h>

namespace Veltrix::AccountServices {
using namespace Nimbal::LoginAccess;
using Nimbal::Backend::UserBackend::UserStudentInfo;
using Nimbal::Persistence::MemoryDataStorage;

class ReportsTest : public EngineTest {
protected:
    void SetUp() override { EngineTest::SetUp(); Nimbal::Build::BuildEnv::Refresh(); }
    void TearDown() override { Device::Reset(); EngineTest::TearDown(); }
    // Sleeps a millisecond per step, because a server needs real time and not just engine steps.
    // It gives up after 3000 rounds without a word, so the checks that follow have to notice.
    template<class F> static void Until(F f) { for (int i = 0; i < 3000 && !f(); ++i) { Engine::Step(); usleep(1000); } }
    // Counts log entries that contain the text, not how often it occurs within one entry.
    int Logged(std::string_view text) const { return int(std::ranges::count_if(log, [&](auto& e) { return e.text.find(text) != e.text.npos; })); }
    std::shared_ptr<FixedLogin> login = std::make_shared<FixedLogin>();
    std::shared_ptr<FixedUserType> userType = std::make_shared<FixedUserType>();
    std::shared_ptr<FixedDialogs> dialogs = std::make_shared<FixedDialogs>();
    std::shared_ptr<Tamboro::Profiles::ProfileManager> profiles = std::make_shared<Tamboro::Profiles::ProfileManager>(5);
    std::shared_ptr<Tamboro::Profiles::Session::ProfileSessionManagerStub> sessions = std::make_shared<Tamboro::Profiles::Session::ProfileSessionManagerStub>(profiles);
    std::shared_ptr<Tamboro::Profiles::Profile> ada = std::make_shared<Tamboro::Profiles::Profile>("p1", "Ada");
};

TEST_F(ReportsTest, LinksSendReportsOnlyWhenTheyAreOursAndAreWantedAndLeaveNoSecretInTheLog)
{
    using namespace Diagnostics;
    TestServer server;
    Files::MakeFolder(data / "data");
    server.On("POST", "/report", TestServer::Answer{});
    // Gives the data folder a log file with a line in it before a report is asked for.
    Files::WriteText(data / "data" / "debugger.log", "a line");
    auto builder = std::make_shared<Diagnostics::DiagnosticsFolderReportBuilder>(Reports::DiagnosticsFolderReportBuilder::Settings{}, login, userType, sessions);
    auto reporter = std::make_shared<Reports::DiagnosticsReporter>(Reports::DiagnosticsReporter::Settings{server.Address() + "/report"}, builder);
    auto* spinner = Copy(Content::Load<Template>("Prefab/Menu/Spinner"))->Get<::Veltrix::Views::Spinners::SpinnerView>();
    auto view = std::make_shared<DiagnosticsReporterViewController>(reporter, dialogs, Container::Hold(spinner));
    int reported = 0;
    auto listening = view->OnSendDiagnosticReport += [&] { ++reported; };
    struct Failing : IDeepLinkListener { void OnDeepLinkActivated(const std::string&) override { throw Failure("no"); } };
    // The listener that throws stands first, so the reporter is reached only if one listener's
    // failure doesn't stop the others.
    std::vector<DeepLinkManager::Listener> listeners{std::make_shared<Failing>(), std::make_shared<DiagnosticsReporterDeepLinker>(view)};
    auto links = std::make_shared<DeepLinkManager>(listeners);
    links->Initialize();
    auto own = DiagnosticsReporterDeepLinker::Link();
    // Asked counts the dialogs and sent the requests. Links of another kind, and our own with
    // something added, cause neither; our own link answered with no gives 1 and 0, with yes 2 and
    // 1.
    struct { std::string link; bool yes; size_t asked, sent; } cases[] = {
        {"duvorov://oauth?code=SECRET&state=1", true, 0, 0}, {"duvorov://oauth#token=SECRET", true, 0, 0}, {"https://example.org/diagnostics?x=SECRET", true, 0, 0},
        {own + "/more", true, 0, 0}, {own, false, 1, 0}, {own, true, 2, 1}};                       // question and thanks
    for (auto& c : cases) {
        dialogs->said.clear();
        dialogs->yes = c.yes;
        server.Clear();
        Device::OpenedBy(c.link);
        Until([&] { return dialogs->said.size() >= c.asked && server.Requests().size() >= c.sent; });
        // For a link that should do nothing, Until returns at once, so these steps give an
        // unwanted dialog or request the chance to show up.
        Engine::Step(5);
        EXPECT_EQ(dialogs->said.size(), c.asked) << c.link;
        EXPECT_EQ(server.Requests().size(), c.sent) << c.link;
    }
    EXPECT_EQ(reported, 1);
    EXPECT_GT(Logged("duvorov://oauth"), 0);
    // The link may be logged up to its address, as the line before demands, but not its query or
    // fragment, where the codes are.
    EXPECT_EQ(Logged("SECRET"), 0);
    // One from the throwing listener for each link, six in all, and none from the reporter.
    EXPECT_EQ(Take(LogType::Exception).size(), std::size(cases));
    // With the server gone, the next report must fail to get through.
    server.Stop();
    dialogs->said.clear();
    auto failing = view->SendReport("x", false);
    // The spinner has to be busy as soon as SendReport returns, and free again once the task is
    // done, even though sending failed.
    EXPECT_FALSE(spinner->Sources().empty());
    Until([&] { return failing.Done(); });
    // A lost connection is told in a dialog and not thrown, so the task ends normally, and
    // reported stays at 1.
    EXPECT_FALSE(failing.Failed());
    EXPECT_TRUE(spinner->Sources().empty());
    EXPECT_EQ(dialogs->said, (std::vector<std::string>{"Veltrix.Dialog.NoConnexion.Message"}));
    EXPECT_EQ(reported, 1);
}

struct KeptNotes : CrashNotes {
    // A later note replaces the one under the same key, so the map shows what a crash report would
    // carry at this moment.
    std::map<std::string, std::string> notes;
    void Note(std::string_view key, std::string_view value) override { notes[std::string(key)] = value; }
};
struct KeptEvents : ::Veltrix::Analytics::IAnalytics {
    std::string sent;
    // Writes one line per event, the name first and then key=value pairs. Values are written as
    // JSON, which is why texts stand in quotes in the expected result: scene_name="TestRoom".
    void Add(const std::string& name, const ::Veltrix::Analytics::Properties& properties)
    {
        sent += name;
        for (auto& [key, value] : properties) sent += " " + key + "=" + value.Write();
        sent += "\n";
    }
    void Initialize(std::string, std::string) override {}
    void LogEvent(std::string name) override { Add(name, {}); }
    void LogEvent(std::string name, ::Veltrix::Analytics::Properties properties) override { Add(name, properties); }
    void SetUserProperty(std::string name, JsonTree value) override { sent += name + "=" + value.Write() + "\n"; }
    void SetUserProperties(::Veltrix::Analytics::Properties properties) override { Add("", properties); }
    void SetUserID(std::string id) override { sent += "id " + id + "\n"; }
};
TEST_F(ReportsTest, EventsAndCrashNotesFollowUsersAndProfilesWithoutTheirNames)
{
    auto notes = std::make_shared<KeptNotes>();
    // Put in place before the updater starts, so that its first notes already land here.
    TheBridges().crashNotes = notes;
    auto events = std::make_shared<KeptEvents>();
    auto view = std::make_shared<Diagnostics::DiagnosticsReporterViewController>(nullptr, dialogs, nullptr);
    auto reader = std::make_shared<::Veltrix::Accessibility::AccessibilityManager>(nullptr, false, true, true, false, false);
    Analytics::AnalyticsManager::Settings settings{"key", "app", {{"TestRoom"}}};
    auto manager = std::make_shared<Analytics::AnalyticsManager>(events, settings, Analytics::AnalyticsManager::Watched{userType, profiles, login, view, reader});
    manager->Initialize();
    auto updater = std::make_shared<Utilities::CrashReportMetadataUpdater>(userType, login, std::make_shared<Tamboro::Profiles::Synchronization::SyncProfileManager>(profiles, nullptr, nullptr));
    updater->Initialize();
    using Notes = std::map<std::string, std::string>;
    EXPECT_EQ(notes->notes, (Notes{{"userid", "none"}, {"usertype", "none"}, {"currentProfile", "none"}}));
    login->Set(std::make_shared<UserStudentInfo>("u7", "Ada"));
    Tamboro::Profiles::IProfileManagerExtensions::AddAndSelect(*profiles, ada);
    // User and profile appear by their ids, u7 and p1; the name Ada, which both have, must not
    // turn up.
    EXPECT_EQ(notes->notes, (Notes{{"userid", "u7"}, {"usertype", "Student"}, {"currentProfile", "p1"}}));
    LoadScene("TestRoom");
    Engine::Step(3);
    profiles->Remove(ada);
    login->Set(nullptr);
    EXPECT_EQ(notes->notes["userid"], "none");
    // Both stop listening before Ada is added again. The expected text ends with Remove Profile,
    // so an event for this last Add would make the test fail.
    manager->Dispose();
    updater->Dispose();
    profiles->Add(ada);
    // The order counts too: the new profile_count goes out before the event that caused it, 1
    // before Add Profile and 0 before Remove Profile.
    EXPECT_EQ(events->sent, "Launch With Accessibility\nid u7\nuser_type=\"Student\"\nprofile_count=1\nAdd Profile\nSelect Profile\nLoad Scene scene_name=\"TestRoom\"\nprofile_count=0\nRemove Profile\n");
}

TEST_F(ReportsTest, TheUpdateButtonTellsNewsOnce)
{
    using namespace AppVersion;
    using namespace UpdateNotifier;
    using enum AppUpdateNotifierViewState;
    struct FixedView : Component, IAppUpdateNotifierView {
        AppUpdateNotifierViewState state = UpToDate;
        AppUpdateNotifierViewState State() const override { return state; }
        void SetState(AppUpdateNotifierViewState to) override { state = to; }
    };
    auto* room = new SceneObject("Room");
    auto* button = room->Add<FixedView>();
    // Shared by all the starts below, so it is what carries the news already seen from one to the
    // next.
    auto storage = std::make_shared<MemoryDataStorage>();
    // Plays one start of the app with a single published version: new version manager, new
    // controller, same storage and same button. Dispose the controller before the next call, so
    // that two don't work on one button.
    auto publish = [&](const char* version) {
        Releases::AppReleaseServiceSettings settings;
        settings.stubVersions = {version};
        auto versions = std::make_shared<AppVersionManager>(storage, std::make_shared<Releases::AppReleaseServiceStub>(settings));
        versions->Initialize();
        auto controller = std::make_shared<AppUpdateNotifierViewController>(storage, versions, dialogs, Ref<IAppUpdateNotifierView>(button));
        controller->Initialize();
        Engine::Step(3);
        return controller;
    };
    // Returns how many dialogs this press caused and empties the list, so each press is counted by
    // itself.
    auto press = [&] { button->OnClick(); Engine::Step(3); return std::exchange(dialogs->said, {}).size(); };
    auto now = publish("0.0.1");
    EXPECT_EQ(button->state, UpToDate);
    EXPECT_EQ(press(), 0u);
    now->Dispose();
    now = publish("99.0.0");
    EXPECT_EQ(button->state, AvailableUpdate);
    // A press while disabled must say nothing and must not use up the news, which is still told
    // once enabled.
    now->Enabled = false;
    EXPECT_EQ(press(), 0u);
    now->Enabled = true;
    EXPECT_EQ(press(), 1u);
    EXPECT_EQ(button->state, AvailableUpdateSeen);
    now->Dispose();
    now = publish("99.0.0");                               // the next start
    // The controller is new, so that this version was seen has to come from the storage.
    EXPECT_EQ(button->state, AvailableUpdateSeen);
    now->Dispose();
    now = publish("99.1.0");
    // Seen holds for one version: 99.1.0 is higher than the 99.0.0 that was told, so the button
    // has news again.
    EXPECT_EQ(button->state, AvailableUpdate);
    now->Dispose();
}
}
