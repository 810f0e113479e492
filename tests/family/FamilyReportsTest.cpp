/*
 * Checks what a diagnostics report contains, how a parent is asked before one is sent, and which
 * builds obey links that steer the app. Begin loads the real intro scene and then points the
 * manager's reporter at a local server, so that a report takes its usual way up to the network.
 * From there the tests work the dialogs by their buttons, count what the server received, or build
 * the report directly and read it.
 */
#include "cloud/profiles/ProfileManager.h"
#include "engine/device/Device.h"
#include "engine/widgets/Widget.h"
#include "family/diagnostics/DiagnosticsManager.h"
#include "family/events/TamboroEventManager.h"
#include "menus/dialogs/UserChoiceDialog.h"
#include "support/EngineTest.h"
#include "support/SourceFolder.h"
#include "support/TestServer.h"
#include <thread>

using namespace Tamboro::Family;
using Veltrix::AccountServices::UserDialog::Choice::UserChoiceDialog;

// What a report tells, and how a parent sends one
struct FamilyReportsTest : EngineTest {
    TestServer support;
    static TamboroFamilyManager& Family() { return *TamboroFamilyManager::Instance; }
    // The link has to be set before the scene loads, as the app is to find it at its launch.
    // SendTo comes after the first step because it needs the manager that the scene brings.
    void Begin(const std::string& link = "")
    {
        Device::SetLaunch(link, {});
        LoadScene("TamboroFamilyIntro");
        Engine::Step();
        support.On("POST", "/report", TestServer::Answer());
        SendTo(support.Address() + "/report");
        Engine::Step(300);
    }
    // Replaces the whole diagnostics manager, so a test may call it again to send the next report
    // elsewhere; the report builder stays the real one.
    static void SendTo(std::string address)
    {
        auto reporter = std::make_shared<Reports::DiagnosticsReporter>(Reports::DiagnosticsReporter::Settings{std::move(address)}, std::make_shared<DiagnosticsFolderReportBuilder>(Reports::DiagnosticsFolderReportBuilder::Settings{}));
        Family().DiagnosticsManager = std::make_shared<DiagnosticsManager>(reporter);
    }
    // Up to 900 steps with a real pause in each, as the server's answer does not follow the game's
    // clock. False means that the time ran out.
    static bool WaitFor(const std::function<bool()>& condition) { for (int i = 0; i < 900 && !condition(); ++i) { Engine::Step(); std::this_thread::sleep_for(std::chrono::milliseconds(1)); } return condition(); }
    static UserChoiceDialog* Dialog() { for (auto* d : FindAll<UserChoiceDialog>()) if (d->IsOpen()) return d; return nullptr; }
    // Takes the first four entries by position, so their order in the metadata matters to the
    // tests here.
    static std::string Facts()
    {
        std::string told;
        auto all = DiagnosticsFolderReportBuilder(Reports::DiagnosticsFolderReportBuilder::Settings{}).GetMetadata();
        for (size_t i = 0; i < 4; ++i) told += all[i].first + "=" + all[i].second + " ";
        return told;
    }
};

TEST_F(FamilyReportsTest, TellsWhoPlayedByTheirIds)
{
    EXPECT_EQ(Facts(), "userId=none username=none profileId=auto backendEnv=unknown ");
    auto& family = *(new SceneObject("Family"))->Add<TamboroFamilyManager>();
    TamboroFamilyManager::Instance = &family;
    family.Settings = TamboroFamilyProductSettings::Load()->Copy();
    EXPECT_EQ(Facts(), "userId=none username=none profileId=auto backendEnv=stub ");
    // The manager made by hand must go before Begin, so that Family() then means the one from the
    // scene.
    DestroyNow(&family.object());
    Begin();
    auto made = Family().ProfileManager->SynchronizedCreate("Zacharias");
    ASSERT_TRUE(WaitFor([&] { return made.Done(); }));
    // The task's value is there only once it is done, hence the wait before it is read.
    Family().ProfileManager->SetCurrent(*made.state->value);
    EXPECT_NE(Facts().find("profileId=" + (*made.state->value)->Id() + " "), std::string::npos) << Facts();
}
TEST_F(FamilyReportsTest, NamesAndTokensStayOnTheTablet)
{
    Begin();
    auto made = Family().ProfileManager->SynchronizedCreate("Zacharias");
    ASSERT_TRUE(WaitFor([&] { return made.Done(); }));
    Family().ProfileManager->SetCurrent(*made.state->value);
    Detach(Family().GoToGame());
    Engine::Step(400);
    Family().Session->Data->deviceSecret = "SECRET";
    Family().Session->Save();
    Family().TamboroEventManager->TriggerMilestoneEvent("first");
    // Makes sure that the name really lies in the data folder. Without this the search of the
    // report below would pass even if there were nothing to hide.
    ASSERT_NE(Files::ReadText(data / Events::TamboroEventManager::fileName).find("Zacharias"), std::string::npos);
    auto [zip, name] = DiagnosticsFolderReportBuilder(Reports::DiagnosticsFolderReportBuilder::Settings{}).GetData();
    Files::Write(data / name, zip);
    auto shown = data / "shown.txt";
    // The entries of a zip may be compressed, so a search in its raw bytes would prove nothing.
    // Python unpacks them and prints names and contents into one text; the test therefore needs
    // python3 on the path.
    ASSERT_EQ(std::system(("python3 -c \"import zipfile; z = zipfile.ZipFile('" + (data / name).string() + "'); [print(n, z.read(n)) for n in z.namelist()]\" > " + shown.string()).c_str()), 0);
    auto text = Files::ReadText(shown);
    // Shows that the report is not simply empty, which would satisfy the next check too.
    EXPECT_NE(text.find("debugger.log"), std::string::npos);
    for (auto* secret : {"Zacharias", "SECRET"}) EXPECT_EQ(text.find(secret), std::string::npos) << secret;
}
// The question, then the answer; each way the game goes on
TEST_F(FamilyReportsTest, AParentIsAskedAndHearsHowItWent)
{
    Begin();
    support.On("POST", "/page", TestServer::Answer{200, "<html>Welcome to our hotel</html>"});
    // One row for each way it can go: address, the parent's answer, requests expected at the
    // server, and the closing message. Nothing answers at port 1, so no request is counted there.
    // /nowhere has no handler but is still recorded, and /page gives a 200 with a web page, which
    // must not pass for an arrived report.
    struct { const char* what; std::string address; bool agrees; size_t sent; const char* told; } cases[] = {
        {"sent", support.Address() + "/report", true, 1, "Thank you. Your report has arrived."}, {"declined", support.Address() + "/report", false, 0, ""},
        {"no network", "http://127.0.0.1:1/report", true, 0, "There is no internet right now."}, {"refused", support.Address() + "/nowhere", true, 1, "Something went wrong. Please try again."},
        {"a login page", support.Address() + "/page", true, 1, "Something went wrong. Please try again."}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.what);
        // Drops the requests of the round before, so that c.sent counts this round alone; the
        // handlers stay.
        support.Clear();
        SendTo(c.address);
        auto report = Family().DiagnosticsManager->SendReportWithUserDialog("help");
        ASSERT_TRUE(WaitFor([] { return Dialog() != nullptr; }));
        EXPECT_EQ(Dialog()->message->text, "Send us a report? It helps us to find the mistake.");
        // While the question is open exactly one source is registered here, and after the report
        // none may be left, whichever way the round went.
        EXPECT_EQ(Family().UICompatibilityManager->Sources().size(), 1u);
        (c.agrees ? Dialog()->okButton : Dialog()->cancelButton)->Click();
        // An empty text stands for the parent who declined: no second dialog follows.
        if (*c.told) {
            ASSERT_TRUE(WaitFor([&] { return Dialog() && Dialog()->message->text == c.told; }));
            EXPECT_TRUE(Family().Spinner()->Sources().empty());
            Dialog()->okButton->Click();
        }
        ASSERT_TRUE(WaitFor([&] { return report.Done(); }));
        // A report that could not be delivered is told in the dialog; the task itself must not
        // fail.
        EXPECT_FALSE(report.Failed());
        EXPECT_EQ(support.Requests().size(), c.sent);
        EXPECT_TRUE(Family().UICompatibilityManager->Sources().empty());
        Engine::Step(60);
    }
    // Only the sum over the five rounds is checked, so another row in the table may change this
    // number.
    EXPECT_EQ(Take(LogType::Error).size(), 2u);
}
// Any page can open such a link: only testers' builds listen
TEST_F(FamilyReportsTest, LinksSteerOnlyTestersBuilds)
{
    for (bool isTester : {false, true}) {
        if (isTester) {
            // The second round needs a fresh engine. The extra asset folder is what turns it into
            // a testers' build, and it must be added before Begin loads the scene.
            TearDown();
            SetUp();
            Content::AddFolder(SourceFolder() / "tools/assets");
        }
        Begin("mozzles://open?qa=true");
        EXPECT_EQ(Family().isTestersOverlayShown, isTester);
        support.Clear();
        Device::OpenedBy("mozzles://open?Send-Diagnostics", 1);
        // The result is left unchecked on purpose: in the ordinary build no dialog may come, and
        // the full wait gives an unwanted request time to show up.
        WaitFor([&] { return Dialog() != nullptr; });
        // The flag counts as 0 or 1. The link sends at once, without asking, so the first dialog
        // to appear already follows the request.
        EXPECT_EQ(support.Requests().size(), isTester);
        if (auto* thanks = Dialog()) thanks->okButton->Click();
        Family().Session->Data->deviceSecret = "secret";
        Device::OpenedBy("mozzles://open?DELETEDEVICESECRET=1", 2);
        Engine::Step(60);
        EXPECT_EQ(Family().Session->DeviceSecret(), isTester ? "" : "secret");
    }
}
