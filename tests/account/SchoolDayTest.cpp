/*
 * Drives whole visits to the login scene: the tests tap buttons, step the engine and wait for the
 * next screen, dialog or scene, while stubs answer for the servers. Trouble is made on the stubs,
 * by an error flag, a delay, a lost network or a replaced group service. Before the first tap the
 * tests wait for Asks. Two of them reset the engine first, because what they set up has to be
 * there before the scene is loaded.
 */
#include "account/Fakes.h"
#include "account/analytics/AnalyticsManager.h"
#include "account/backend/BackendBinders.h"
#include "account/login/TeacherStudentLoginFlowController.h"
#include "account/profiles/ProfileExtensions.h"
#include "account/profiles/ProfileSessionInstaller.h"
#include "account/teacher/TeacherMode.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "menus/dialogs/UserChoiceDialog.h"
#include "shell/layers/ServiceLayer.h"
#include "support/TestServer.h"
#include <unistd.h>

namespace Veltrix::AccountServices {
using Login::Controllers::IScreenFlowController;

// Pupils and teachers share a tablet, on stand-ins of the servers
class SchoolDayTest : public TrialSchoolTest {
protected:
    // Waits until the screen exists and is visible, gives it 30 more steps and clicks the button
    // at that path below it. False means that it never showed and nothing was clicked.
    static bool Answers(const char* screen, const char* button)
    {
        auto isOpen = [&] { auto* o = Find(screen); return o && o->Get<nimbal::ViewSystem::View>()->Visible(); };
        if (!WaitFor(isOpen)) return false;
        Engine::Step(30);
        Find(screen)->Child(button)->Get<Button>()->Click();
        return true;
    }
    static UserDialog::Choice::UserChoiceDialog* Dialog() { for (auto* d : FindAll<UserDialog::Choice::UserChoiceDialog>()) if (d->IsOpen()) return d; return nullptr; }
};
TEST_F(SchoolDayTest, HoweverOftenTheLoginIsLeftOneFlowLives)
{
    // Weak pointers, so that the list itself keeps no flow alive.
    std::vector<std::weak_ptr<IScreenFlowController>> flows;
    auto page = The<Backend::OAuthManagerStub>();
    for (int i = 0; i < 20; ++i) {
        ASSERT_TRUE(WaitFor(Asks)) << i;
        flows.push_back(Scenes::Active()->services->Get<IScreenFlowController>());
        Engine::Step(30);
        // Odd rounds fail first: in round 1 the first tap ends in a dialog, and after OK the login
        // must ask again and let the second tap through. Round 0 gets in with one tap.
        page->error = i % 2;                               // the page never answers: the user gives up
        Touch("Teacher");
        if (page->error) {
            ASSERT_TRUE(WaitFor([] { return Dialog() != nullptr; }));
            Dialog()->okButton->Click();
            Engine::Step(90);
            EXPECT_TRUE(Asks());
            page->error = false;
            Touch("Teacher");
        }
        ASSERT_TRUE(WaitFor([] { return Scenes::Active()->name == "MainMenu"; })) << i;
        EXPECT_TRUE(The<TeacherAccess::TeacherMode>()->Active());
        Engine::Step(120);
        auto logout = The<Nimbal::LoginAccess::ILoginAccessController>()->Logout({}, false);
        ASSERT_TRUE(WaitFor([&] { return logout.Done(); }));
        EXPECT_FALSE(The<TeacherAccess::TeacherMode>()->Active());
    }
    ASSERT_TRUE(WaitFor(Asks));
    Engine::Step(60);
    // The login that asks now came after the last entry was stored, so all twenty entries must
    // have expired. A flow taken over from an earlier round would be counted just like one that
    // leaked.
    EXPECT_EQ(std::ranges::count_if(flows, [](auto& f) { return !f.expired(); }), 0);
    log.clear();
    Engine::Step(600);
    EXPECT_EQ(std::ranges::count_if(log, [](auto& e) { return e.text.starts_with("===> Play"); }), 0) << "nobody tries again by itself";
}
TEST_F(SchoolDayTest, APupilWhoIsStillLoggedInPlaysOnWithOneTap)
{
    auto login = The<Nimbal::LoginAccess::ILoginAccessController>();
    ASSERT_TRUE(WaitFor(Asks));
    Touch("Satchel");
    ASSERT_TRUE(Answers("Join class", "Later"));
    // Whatever the network does from now on, the game comes within eleven seconds: the greeting waits for it, and then her tap
    The<Tamboro::CloudStorage::Stubs::INetworkStub>()->delay = The<Nimbal::Backend::UserBackend::Testing::NetworkStub>()->delay = 60;
    // The clock starts before My picture is waited for, so that wait counts towards the limit too.
    float begin = Now();
    ASSERT_TRUE(Answers("My picture", "Column/Editor/Done"));
    // A reference to the widget's own field, while the next line takes a copy: if the finger on
    // Next still changed the picture after Done, the two would differ.
    auto& seen = Find("My picture/Column/Editor/Bag/Picture")->Get<ImageWidget>()->picture;
    auto sent = seen;
    Input::PressFinger(0, Find("My picture/Column/Editor/Next")->Get<Button>()->Pixels().Centre());
    Engine::Step(3);
    Input::LiftFinger(0);
    Engine::Step(3);
    EXPECT_EQ(seen, sent);
    ASSERT_TRUE(WaitFor([] { return Scenes::Active()->name == "ScIntroMarket"; }));
    EXPECT_LT(Now() - begin, 11);
    Engine::Step(240);
    EXPECT_FALSE(The<TeacherAccess::TeacherMode>()->Active());
    LoadScene("ScLoginAccess");
    ASSERT_TRUE(Answers("Welcome back", "Not me"));        // nobody else could log in now
    ASSERT_TRUE(WaitFor([] { return Dialog() != nullptr; }));
    begin = Now();
    Dialog()->okButton->Click();
    ASSERT_TRUE(Answers("Welcome back", "Column/Bag"));
    ASSERT_TRUE(WaitFor([] { return Scenes::Active()->name == "ScIntroPuzzle"; }));
    EXPECT_LT(Now() - begin, 11);
    EXPECT_TRUE(login->LoggedIn());
}
TEST_F(SchoolDayTest, TheRingTurnsOnlyUntilItIsKnownWhetherAClassHasTheCode)
{
    ASSERT_TRUE(WaitFor(Asks));
    Touch("Satchel");
    auto* screen = Find("Join class");
    auto* ring = screen->Child("Wait/Ring");
    ASSERT_TRUE(WaitFor([&] { return screen->Get<nimbal::ViewSystem::View>()->Visible(); }));
    // The ring must be off before the click and on directly after it, with no step in between, so
    // a ring that starts a frame late fails here.
    auto send = [&](const char* code) {
        Engine::Step(30);
        EXPECT_FALSE(ring->IsActiveInTree());
        screen->Child("Column/Typed")->Get<TextField>()->SetText(code);
        screen->Child("Column/Done")->Get<Button>()->Click();
        EXPECT_TRUE(ring->IsActiveInTree());
    };
    send("frogs");
    ASSERT_TRUE(WaitFor([] { return Dialog() != nullptr; }));
    EXPECT_FALSE(ring->IsActiveInTree());
    Dialog()->okButton->Click();
    send("foxes");
    ASSERT_TRUE(WaitFor([] { return Find("My picture")->Get<nimbal::ViewSystem::View>()->Visible(); }));
    EXPECT_FALSE(ring->IsActiveInTree());
}
TEST_F(SchoolDayTest, ACodeIsCalledWrongOnlyIfNoClassHasIt)
{
    using namespace Nimbal::Backend::UserBackend;
    struct Classes : GroupServiceStub {
        using GroupServiceStub::GroupServiceStub;
        WebReply reply;
        Task<std::shared_ptr<GroupInfo>> JoinGroup(std::string, CancellationToken) override
        {
            // ParseBackendException turns the status into the exception that the login would get
            // from the backend code. The co_return is never reached, but without it the function
            // would be no coroutine, and the throw would go straight to the caller instead of into
            // the task.
            std::rethrow_exception(BackendService::ParseBackendException(std::make_exception_ptr(ErrorStatus("no", reply))));
            co_return nullptr;
        }
    };
    auto classes = std::make_shared<Classes>(The<Testing::IBackendStub>(), The<Testing::IAuthenticatorStub>(), The<Testing::INetworkStub>());
    Scenes::AppServices()->Rebind<IGroupService>(std::static_pointer_cast<IGroupService>(classes));
    LoadScene("ScLoginAccess");
    ASSERT_TRUE(WaitFor(Asks));
    Engine::Step(30);
    Touch("Satchel");
    ASSERT_TRUE(WaitFor([] { return Find("Join class")->Get<nimbal::ViewSystem::View>()->Visible(); }));
    int renewals = 0;
    auto listening = The<Backend::OAuthManagerStub>()->AuthorizationTokenReady += [&](auto&) { ++renewals; };
    // The map sorts by status, so the rounds run 401, 404, 503 whatever the order written here.
    // Only 404 may be blamed on the code; the others get the general message.
    for (auto [status, said] : std::map<int, std::string>{{404, "No class has this code : FOXES"}, {401, "That didn’t work.\nPlease try again."}, {503, "That didn’t work.\nPlease try again."}}) {
        classes->reply.status = status;
        Engine::Step(60);
        Find("Join class/Column/Typed")->Get<TextField>()->SetText("foxes");
        Find("Join class/Column/Done")->Get<Button>()->Click();
        ASSERT_TRUE(WaitFor([] { return Dialog() != nullptr; }));
        EXPECT_EQ(Dialog()->message->text, said) << status;
        EXPECT_EQ(renewals, 0);
        Dialog()->okButton->Click();
        Engine::Step(60);
        // Exactly one renewal after a 401 and none otherwise. The exchange sets the counter back
        // to 0, or the renewal from 401 would still be counted in the round for 404.
        EXPECT_EQ(std::exchange(renewals, 0), status == 401) << status;
    }
    Take(LogType::Exception);
}
TEST_F(SchoolDayTest, WhoeverLosesTheNetworkRightAfterTheLoginIsToldSo)
{
    ASSERT_TRUE(WaitFor(Asks));
    Touch("Teacher");
    ASSERT_TRUE(WaitFor([] { return The<Nimbal::LoginAccess::ILoginAccessController>()->LoggedIn(); }));
    // The network goes only once the controller says logged in, so it's the steps after the login
    // that meet the error.
    The<Nimbal::Backend::UserBackend::Testing::NetworkStub>()->SetNetworkError(true);
    ASSERT_TRUE(WaitFor([] { return Dialog() && Dialog()->message->text.starts_with("There is no internet"); }));
    Dialog()->okButton->Click();
    Engine::Step(90);
    EXPECT_TRUE(Asks());
}

// Reports and events of a pupil with a class, as the servers get them
TEST_F(SchoolDayTest, WhatIsSentNamesNoChildAndNoClass)
{
    TestServer server;
    for (auto* path : {"/reports", "/events"}) server.On("POST", path, TestServer::Answer{});
    Engine::Reset();
    Content::AddFolder(SourceFolder() / "tools/assets");
    auto reports = Content::Load<Diagnostics::Installers::DiagnosticsScriptableInstaller>("Account/Reports");
    auto events = Content::Load<Analytics::AnalyticsScriptableInstaller>("Account/Analytics");
    reports->reporterSettings.endPoint = server.Address() + "/reports";
    events->amplitudeWebServiceSettings.endpoint = server.Address() + "/events";
    LoadScene("ScLoginAccess");
    ASSERT_TRUE(WaitFor(Asks));
    Find("NextPupil")->Get<Button>()->Click();             // Tom, of Class 1a
    Touch("Satchel");
    ASSERT_TRUE(Answers("My picture", "Column/Editor/Done"));
    ASSERT_TRUE(WaitFor([] { return Scenes::Active()->name == "ScIntroMarket"; }));
    Engine::Step(240);
    auto child = The<Tamboro::Profiles::IProfileManager>()->Current();
    ASSERT_EQ(child->Nickname(), "Tom");
    // Without a name and a class there would be nothing to find in the search at the end, and it
    // would pass for no reason.
    ASSERT_FALSE(Profiles::ProfileExtensions::GetGroups(*child).empty());
    Engine::Pause(true);                                   // the game is written
    Engine::Pause(false);
    auto sent = The<Diagnostics::DiagnosticsReporterViewController>()->SendReport("help", false);
    auto count = [&](const char* path) { return std::ranges::count(server.Requests(), path, &TestServer::Request::target); };
    for (int i = 0; i < 3000 && (!count("/reports") || !count("/events")); ++i) { Engine::Step(); usleep(1000); }
    std::string all;
    for (auto& r : server.Requests()) {
        all += r.body;
        if (r.target != "/reports") continue;
        // The archive is cut out of the request body, from the first PK to the end record, which
        // starts at the last such signature and is 22 bytes long if the archive has no comment.
        auto zip = r.body.substr(r.body.find("PK"));
        Files::WriteText(data / "report.zip", zip.substr(0, zip.rfind("PK\x05\x06") + 22));
        auto shown = data / "shown.txt";
        // Entries may be compressed, so a name could be in the archive without showing in the raw
        // body. Python prints them as text, which is searched too.
        ASSERT_EQ(std::system(("python3 -c \"import zipfile; z = zipfile.ZipFile('" + (data / "report.zip").string() + "'); [print(n, z.read(n).decode()) for n in sorted(z.namelist())]\" > " + shown.string()).c_str()), 0);
        all += Files::ReadText(shown);
    }
    EXPECT_GT(count("/reports"), 0);
    EXPECT_GT(count("/events"), 0);
    // The excerpt is built only when a secret was found: a find at 500 shows from 300 on, one at
    // 50 shows from 0.
    for (auto* secret : {"Tom", "Class 1a", "access_token", "Bearer"}) EXPECT_EQ(all.find(secret), std::string::npos) << secret << " in " << all.substr(all.find(secret) - std::min<size_t>(all.find(secret), 200), 300);
    EXPECT_NE(all.find("profileInfo"), std::string::npos);
    // Searched as a whole form field, between the blank line after the part's headers and the next
    // line break, since a short name may turn up by chance inside other text. An empty name is
    // skipped.
    if (auto name = Device::Name(); !name.empty()) { EXPECT_EQ(all.find("\r\n\r\n" + name + "\r\n"), std::string::npos) << "a device bears its owner's name"; }
}
TEST_F(SchoolDayTest, OnAPhoneTheAppsOwnLinkOffersAReport)
{
    Engine::Reset();
    Content::AddFolder(SourceFolder() / "tools/assets");
    Device::Pretend(Platform::Android);
    LoadScene("ScLoginAccess");
    ASSERT_TRUE(WaitFor(Asks));
    Device::OpenedBy("duvorov://diagnostics");
    ASSERT_TRUE(WaitFor([] { return Dialog() != nullptr; }));
    EXPECT_EQ(Dialog()->title->text, "Report a problem");
    Dialog()->cancelButton->Click();
    Engine::Step(60);
    EXPECT_EQ(Dialog(), nullptr);
    EXPECT_TRUE(Asks());
    Device::Reset();
}
TEST_F(SchoolDayTest, AGameThatIsOpenedByItselfHasSomebodyToPlay)
{
    ASSERT_TRUE(WaitFor(Asks));
    auto layer = The<Duvorov::IAppContextServiceLayer>();
    ASSERT_EQ(layer->SelectedProfile(), nullptr);
    // Adding the installer is enough: the layer has nobody before it and somebody directly after,
    // without a step.
    auto& who = *(new SceneObject("Who plays"))->Add<Profiles::Installers::ProfileSessionMonoInstaller>();
    auto child = layer->SelectedProfile();
    ASSERT_NE(child, nullptr);
    EXPECT_EQ(child->Id() + " " + child->Nickname(), "auto Auto");
    EXPECT_FALSE(Profiles::ProfileExtensions::IsOnline(*child));
    // The same object is expected everywhere, not a second profile with equal values.
    EXPECT_EQ(who.Services().Get<Tamboro::Profiles::IProfile>(), child);
    EXPECT_EQ(who.Services().Get<Tamboro::Profiles::Session::IProfileSession>()->Profile(), child);
}
}
