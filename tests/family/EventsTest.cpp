/*
 * Checks that milestone events stay in a file until the server has properly accepted them, and
 * that they go out in order. The fixture builds a bare manager with a session and a token and
 * loads no scene; Start puts an event manager on top of it, and a second Start plays the next
 * launch, since the queue survives in the data folder. The tests compare that file, the unsent
 * list and the requests the local server recorded. Two other tests leave the queue alone: one
 * checks which ids analytics hears, one feeds subtitle texts to the VTT and SRT parsers.
 */
#include "cloud/profiles/ProfileManager.h"
#include "family/events/AnalyticsIds.h"
#include "family/events/TamboroEventManager.h"
#include "family/video/Subtitles.h"
#include "support/EngineTest.h"
#include "support/TestServer.h"

using namespace Tamboro::Family;
using Events::TamboroEventManager;

struct EventsTest : EngineTest {
    TestServer server;
    TamboroFamilyManager* manager = nullptr;
    void SetUp() override
    {
        EngineTest::SetUp();
        manager = (new SceneObject("Family"))->Add<TamboroFamilyManager>();
        manager->Session = std::make_shared<Session>(std::make_shared<Nimbal::Persistence::DataPersistence>("Test"));
        // The id and the token set by hand here come back in the first test as user_id "auto_1"
        // and the header "Bearer secret".
        manager->Session->Data->defaultUserId = "auto_1";
        manager->Session->Data->token = std::make_shared<AuthorizationToken>();
        manager->Session->Data->token->access_token = "secret";
    }
    std::shared_ptr<TamboroEventManager> Start()
    {
        auto events = std::make_shared<TamboroEventManager>(manager, server.Address() + "/events");
        events->Begin();
        return events;
    }
    // "none" means that no file was ever written, which differs from "[]", the queue after all has
    // been sent.
    std::string InFile() const { return Files::Exists(data / TamboroEventManager::fileName) ? Files::ReadText(data / TamboroEventManager::fileName) : "none"; }
    static std::string Names(const std::string& json)
    {
        std::string names;
        auto tree = JsonTree::Parse(json);
        for (auto& event : tree.Elements()) names += event["event_properties"]["milestone_name"].Text() + " ";
        return names;
    }
    // Steps the engine up to 500 times with a short real pause, because the server answers in real
    // time and not in frames. The condition is asked once more at the end, so it must bear being
    // called again.
    bool WaitFor(const std::function<bool()>& condition) { for (int i = 0; i < 500 && !condition(); ++i) { Engine::Step(); std::this_thread::sleep_for(std::chrono::milliseconds(2)); } return condition(); }
};

TEST_F(EventsTest, EachArrivesOnceAndInOrderWhateverFails)
{
    auto fails = std::make_shared<int>(-1);
    auto count = std::make_shared<int>(0);
    // The handler copies the shared pointers, so it stays valid as long as the server, which
    // outlives the test body, and still sees a later change of *fails.
    server.On("POST", "/events", [=](const TestServer::Request&) { 
        TestServer::Answer answer;
        int number = (*count)++;
        if (number == *fails) answer.status = 503;
        // The request after the failing one gets status 200 with a web page as its body; this must
        // not count as delivered either.
        if (number == *fails + 1) answer.body = "<html>Welcome to our hotel</html>";
        return answer;
    });
    auto events = Start();
    Engine::Step(10);
    EXPECT_EQ(InFile(), "none");
    EXPECT_TRUE(server.Requests().empty());

    *fails = 1;                                            // the second of three
    for (auto* name : {"a", "b", "c"}) events->TriggerMilestoneEvent(name);
    // Both conditions are needed: the server counts a request before the client has dealt with its
    // answer. Here a has left the queue, b got the 503 and c was never tried.
    ASSERT_TRUE(WaitFor([&] { return *count == 2 && events->UnsentEvents().size() == 2; }));
    Engine::Step(30);
    EXPECT_EQ(Names(InFile()), "b c ");
    EXPECT_EQ(*count, 2) << "not before the next start";
    // The new manager begins before the assignment releases the old one. It sends b again as
    // request number 2, gets the web page, and so keeps b and c.
    events = Start();
    ASSERT_TRUE(WaitFor([&] { return *count == 3; }));
    Engine::Step(30);
    EXPECT_EQ(Names(InFile()), "b c ");
    events = Start();
    ASSERT_TRUE(WaitFor([&] { return events->UnsentEvents().empty(); }));
    EXPECT_EQ(InFile(), "[]");
    std::string sent;
    for (auto& request : server.Requests()) sent += JsonTree::Parse(request.body)["event_properties"]["milestone_name"].Text();
    // a went once, b three times (503, web page, accepted), c once: five requests, and c never
    // overtook b.
    EXPECT_EQ(sent, "abbbc");
    EXPECT_EQ(server.Requests()[0].Header("Authorization"), "Bearer secret");
    EXPECT_EQ(JsonTree::Parse(server.Requests()[0].body)["user_id"].Text(), "auto_1");

    manager->Session->Data->token->access_token = "";      // as a session is read back in which nobody was logged in
    events->TriggerMilestoneEvent("d");
    Engine::Step(30);
    EXPECT_EQ(Names(InFile()), "d ");
    EXPECT_EQ(server.Requests().size(), 5u) << "it waits for a login";
}
TEST_F(EventsTest, ADamagedQueueIsSetAsideUnread)
{
    // The array is cut off, so it can't be parsed. The new event must still be stored, and the
    // name in the damaged text must not slip into an error message.
    Files::WriteText(data / TamboroEventManager::fileName, "[{\"player_name\": \"Ida\"");
    auto events = Start();
    events->TriggerMilestoneEvent("a");
    EXPECT_EQ(Names(InFile()), "a ");
    for (auto& entry : Take(LogType::Error)) EXPECT_EQ(entry.find("Ida"), std::string::npos);
    // Valid JSON this time, but only one of the four entries is kept; the others must not stop the
    // load.
    Files::WriteText(data / TamboroEventManager::fileName, R"([null, {}, 7, {"event_type": "x"}])");
    EXPECT_EQ(Start()->UnsentEvents().size(), 1u);
}
TEST_F(EventsTest, ReportsNameAccountAndChild)
{
    // Writes down the calls in one string, so the comparison below checks their order and number
    // as well as their values.
    struct Ids : Veltrix::Analytics::DebugLogAnalytics {
        std::string told;
        void SetUserProperty(std::string name, JsonTree value) override { told += name + "=" + value.Text() + " "; }
        void SetUserID(std::string id) override { told += "user=" + id + " "; }
    };
    auto ids = std::make_shared<Ids>();
    auto profiles = std::make_shared<Tamboro::Profiles::ProfileManager>(3);
    Analytics::AnalyticsProfileIdSetter profile(profiles, ids);
    Analytics::AnalyticsUserIdSetter user(manager->Session, ids);
    Tamboro::Profiles::IProfileManagerExtensions::AddAndSelect(*profiles, std::make_shared<Tamboro::Profiles::Profile>("7", "Ida"));
    manager->Session->OnUserIdModified("mother");
    // The profile setter reports not_set before a child is selected, while the user setter says
    // nothing until the id changes.
    EXPECT_EQ(ids->told, "profile_id=not_set profile_id=7 user=mother ");
}

TEST_F(EventsTest, SubtitlesAreReadAsTheyStand)
{
    using namespace Video;
    struct Case { const char *text, *blocks; };
    auto write = [](auto& blocks) { std::string all; for (auto& b : blocks) all += Format("{0}-{1} {2};", float(b->From), float(b->To), b->Text); return all; };
    // Covers line ends of both kinds, a cue with a number, text over two lines joined to "Hello
    // there", and a last cue without a line end. 01:00:03 becomes 3603 seconds. In the last case a
    // cue with settings after its times and a cue without text both yield nothing.
    for (auto& c : std::initializer_list<Case>{
        {"", ""}, {"WEBVTT\n\n00:00.000 --> 00:03.500\nHello\n\n", "0-3.5 Hello;"},
        {"WEBVTT\r\n\r\n1\r\n00:01.000 --> 00:02.000\r\nHello \r\nthere\r\n\r\n01:00:03.000 --> 01:00:04.000\r\nlast", "1-2 Hello there;3603-3604 last;"},
        {"00:01.000 --> 00:02.000 align:start\nstyled\n\n00:03.000 --> 00:04.000", ""}}) {
        auto blocks = VTTParser().LoadText(c.text);
        EXPECT_EQ(write(blocks), c.blocks) << c.text;
    }
    // SRT writes the fraction after a comma. The stray line between number and times is skipped,
    // yet the block keeps its own number 8.
    auto blocks = SRTParser().LoadText("7\n00:00:01,500 --> 00:00:02,000\nHello\n\n8\nnonsense\n00:00:03,000 --> 00:00:04,000\nyou");
    EXPECT_EQ(write(blocks), "1.5-2 Hello;3-4 you;");
    EXPECT_EQ(blocks[1]->Index, 8);

    VTTParser film;
    film.LoadFromString("00:01.000 --> 00:02.000\na\n\n00:02.000 --> 00:03.000\nb\n\n");
    // Before the first cue comes the blank block, after the last one null, so a caller can tell
    // "not yet" from "over". A start belongs to its cue and an end does not: at 2 it is already b,
    // at 3 nothing is left.
    EXPECT_EQ(film.GetForTime(0.5), VTTSubtitleBlock::Blank());
    EXPECT_EQ(film.GetForTime(1.5)->Text, "a");
    EXPECT_EQ(film.GetForTime(2)->Text, "b");
    EXPECT_EQ(film.GetForTime(3), nullptr);
}
