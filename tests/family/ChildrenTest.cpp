/*
 * Tries the family's dialogs and profile views with the intro scene loaded: logging out, checking
 * nicknames, keeping children's pictures and sending a review. Where a dialog is involved, the
 * test presses its buttons and steps the engine until the task behind it is done. The review goes
 * to a local server, which keeps what it was sent so that the form can be read back.
 */
#include "backend/loginaccess/LoginAccessController.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/web/Web.h"
#include "family/core/TamboroFamilyManager.h"
#include "family/dialogs/LogoutFlows.h"
#include "family/dialogs/RateAppDialog.h"
#include "family/login/LoginAccessController.h"
#include "family/login/LoginService.h"
#include "family/profiles/GameProfileViews.h"
#include "menus/dialogs/UserChoiceDialog.h"
#include "support/EngineTest.h"
#include "support/TestServer.h"
#include <set>
#include <thread>

using namespace Tamboro::Family;
using namespace TamboroFamily::Profiles::View;
using Veltrix::AccountServices::UserDialog::Choice::UserChoiceDialog;
namespace Flows = TamboroFamily::Runtime::Login::Utilities::LoginAccessControllerExtensions;

struct ChildrenTest : EngineTest {
    void SetUp() override
    {
        EngineTest::SetUp();
        LoadScene("TamboroFamilyIntro");
        Engine::Step(300);
    }
    static TamboroFamilyManager& Family() { return *TamboroFamilyManager::Instance; }
    // Gives up after 600 steps. The condition is asked again at the end, so it should change
    // nothing itself.
    static bool WaitFor(const std::function<bool()>& condition) { for (int i = 0; i < 600 && !condition(); ++i) Engine::Step(); return condition(); }
    // Skips closed dialogs, which may still be among the objects for a while after an answer.
    static UserChoiceDialog* Dialog() { for (auto* d : FindAll<UserChoiceDialog>()) if (d->IsOpen()) return d; return nullptr; }
};

TEST_F(ChildrenTest, AParentWhoLogsOutIsAskedAndHelped)
{
    struct Account : Login::LoginAccessControllerStub {
        using LoginAccessControllerStub::LoginAccessControllerStub;
        std::vector<std::exception_ptr> failures;
        std::string attempts;
        Task<std::string> Logout(CancellationToken, bool force) override
        {
            // A dot is a plain try and an exclamation mark a forced one. The length of attempts
            // picks the failure: the first try makes it 1 and throws failures[0], if there is one.
            // A forced try succeeds.
            attempts += force ? "!" : ".";
            if (!force && attempts.size() <= failures.size()) std::rethrow_exception(failures[attempts.size() - 1]);
            co_return "mother";
        }
    };
    using Nimbal::LoginAccess::LoginAccessException;
    // The two differ in the cause they carry: with NoAnswer inside, the parent reads about missing
    // internet, without it the general message.
    auto offline = std::make_exception_ptr(LoginAccessException("not sent", std::make_exception_ptr(NoAnswer("no network")))), refused = std::make_exception_ptr(LoginAccessException("refused"));
    auto other = std::make_exception_ptr(ErrorStatus("503"));
    // The answers: y agrees, n is the other button
    struct Case { const char* what; std::vector<std::exception_ptr> failures; const char *answers, *attempts; bool isLoggedOut; const char* second; };
    // In "never" the first yes starts the logout, the second tries again, and the third forces it
    // after two failures, which gives "..!". In "never, stays" the last answer is no, so the
    // forced try is left out.
    for (auto& c : std::vector<Case>{
        {"all well", {}, "y", ".", true, ""}, {"not sure", {}, "n", "", false, ""},
        {"offline, then not", {offline}, "yy", "..", true, "There is no internet right now."}, {"refused, gives up", {refused}, "yn", ".", false, "Something went wrong. Please try again."},
        {"never", {offline, offline}, "yyy", "..!", true, "There is no internet right now."}, {"never, stays", {other, other}, "yyn", "..", false, "Something went wrong. Please try again."}}) {
        SCOPED_TRACE(c.what);
        auto account = std::make_shared<Account>(nullptr, Family().Session);
        account->failures = c.failures;
        auto logout = Flows::LogoutWithUserDialog(account, Family().UserDialogManager(), "mother@example.com", 1, true);
        std::vector<std::string> said;
        for (char answer : std::string(c.answers)) {
            ASSERT_TRUE(WaitFor([] { return Dialog() != nullptr; }));
            said.push_back(Dialog()->message->text);
            (answer == 'y' ? Dialog()->okButton : Dialog()->cancelButton)->Click();
            // The answered dialog has to be closed before the next one is looked for.
            Engine::Step(2);
        }
        ASSERT_TRUE(WaitFor([&] { return logout.Done(); }));
        logout.state->watched = true;
        // The task fails whenever the parent stays logged in, also when the first question is
        // answered with no.
        EXPECT_EQ(!logout.Failed(), c.isLoggedOut);
        EXPECT_EQ(account->attempts, c.attempts);
        EXPECT_EQ(said[0], "Log out mother@example.com?");
        if (*c.second) { EXPECT_EQ(said[1], c.second); }
        EXPECT_TRUE(Family().Spinner()->Sources().empty());
        Engine::Step(60);
    }
    Take(LogType::Error);
}

TEST_F(ChildrenTest, NamesArePlainWords)
{
    auto* form = Copy(Content::Load<Template>("Prefab/Family/WhoPlays"))->Below<GameProfileCreatorView>(true);
    // Twenty characters pass and twenty-one do not. A fox alone is refused but passes with a
    // letter beside it, and a single space is enough.
    for (auto& [name, isValid] : std::initializer_list<std::pair<const char*, bool>>{{"Mia", true}, {"Zoë 2", true}, {"みあ", true}, {" ", true}, {"", false}, {"🦊", false}, {"🦊M", true}, {"12345678901234567890", true}, {"123456789012345678901", false}})
        EXPECT_EQ(form->IsValidNickName(name), isValid) << name;
}
TEST_F(ChildrenTest, PicturesStayWhenASiblingGoes)
{
    auto* list = Copy(Content::Load<Template>("Prefab/Family/WhoPlays"))->Below<GameProfileListView>(true);
    auto pictures = [list] {
        std::map<std::string, std::string> all;
        for (auto* child : list->object().AllBelow<GameProfileButton>(true)) all[child->Profile().id] = child->picture->PictureName();
        return all;
    };
    auto& children = *Family().ProfileManager;
    std::vector<ProfileViewData> family;
    for (int i = 0; i < 12; ++i) {
        family.push_back({"child-" + std::to_string(i), "Name"});
        children.Add(std::make_shared<Tamboro::Profiles::Profile>(family.back().id, "Name"));
    }
    list->SetProfiles(family);
    auto before = pictures();
    std::set<std::string> different;
    for (auto& [id, picture] : before) different.insert(picture);
    EXPECT_EQ(before.size(), 12u) << "more than places";
    EXPECT_EQ(different.size(), 12u);
    // The first three go, so the places of the other nine shift; their pictures must follow the id
    // and not the place.
    for (int i = 0; i < 3; ++i) children.Remove(children.Get(family[size_t(i)].id));
    family.erase(family.begin(), family.begin() + 3);
    list->SetProfiles(family);
    for (auto& [id, picture] : pictures()) EXPECT_EQ(picture, before[id]) << id;
}

TEST_F(ChildrenTest, WhoDoesntEnjoyTheGameMaySayWhy)
{
    using namespace RateApp;
    TestServer relay;
    relay.On("POST", "/review", TestServer::Answer());
    auto* form = static_cast<RateAppDialog*>(nullptr);
    auto ask = [&] {
        auto answer = RateAppeDialogExtension::RequestRateApp(Family().UserDialogManager());
        Engine::Step(30);
        form = FindFirst<RateAppDialog>();
        return answer;
    };
    auto skipped = ask();
    form->noButton->Click();                               // no address is set: nobody would read it
    Engine::Step(60);
    ASSERT_TRUE(skipped.Done());
    Family().SlackMessageSender = std::make_shared<SlackMessageSender>(&Family(), relay.Address() + "/review");
    auto sent = ask();
    form->noButton->Click();
    Engine::Step(5);
    // With an address set, the same button leads on to the text, and nothing can be sent until
    // something is typed.
    EXPECT_FALSE(form->submitButton->interactable);
    Input::Type("Too few dragons");
    Engine::Step(5);
    form->submitButton->Click();
    // The request travels in real time, so steps alone may run out too soon; a pause of 2 ms after
    // each gives it at least 600 ms.
    for (int i = 0; i < 300 && relay.Requests().empty(); ++i) { Engine::Step(); std::this_thread::sleep_for(std::chrono::milliseconds(2)); }
    ASSERT_TRUE(sent.Done());
    ASSERT_EQ(relay.Requests().size(), 1u);
    EXPECT_NE(relay.Requests()[0].body.find("Too few dragons"), std::string::npos);
    for (std::string field : {"review", "app", "appVersion", "os", "deviceModel", "deviceName", "processorType", "systemMemorySize", "graphicsMemorySize", "graphicsDeviceName", "graphicsDeviceVendor", "graphicsDeviceVersion", "graphicsDeviceType"})
        EXPECT_NE(relay.Requests()[0].body.find("name=\"" + field + "\""), std::string::npos) << field << ": the relay knows the whole form";
    // The field deviceName is sent, but its value must not be the name itself. A form value stands
    // between a blank line and a line end, hence the search text; an empty name would match an
    // empty field.
    if (auto name = Device::Name(); !name.empty()) { EXPECT_EQ(relay.Requests()[0].body.find("\r\n\r\n" + name + "\r\n"), std::string::npos) << "a device bears its owner's name"; }
}
