/*
 * Runs the backend services against an HTTP server in this process, where request line, body and
 * headers are compared, and against stubs in memory that decide by token who may do what. Outcome_
 * serves both: it steps the engine until a task ends and turns value or failure into one string,
 * so tables of calls can be held against plain text. The stub rows share one backend, and later
 * ones rest on what earlier ones changed. The last tests check report JSON, teachers' names,
 * netstat parsing and the local login listener.
 */
#include "backend/oauth/Browsers.h"
#include "backend/oauth/OAuthHttpListener.h"
#include "backend/userbackend/ActivityReport.h"
#include "engine/content/Json.h"
#include "support/EngineTest.h"
#include "support/TestServer.h"
#include <thread>

using namespace Nimbal::Backend;
using namespace Nimbal::Backend::UserBackend;
using namespace Nimbal::Backend::UserBackend::Testing;

class ServicesTest : public EngineTest {
protected:
    // What came, as text, or how it failed
    template<class T> std::string Outcome_(Task<T> task)
    {
        task.state->watched = true;
        // Nothing else in the test steps the engine while a task waits. 5000 rounds of at least 1
        // ms mean that a task that hangs shows up as text after some seconds instead of blocking
        // the run.
        for (int i = 0; i < 5000 && !task.Done(); ++i) { Engine::Step(); std::this_thread::sleep_for(std::chrono::milliseconds(1)); }
        if (!task.Done()) return "waits for ever";
        if (!task.Failed()) return Text(*task.state->value);
        // BackendException comes first so that its status is kept: a 404 whose message is "404
        // NotFound" and the reply reads "404 404 NotFound", the number once from StatusCode and
        // once from what().
        try { std::rethrow_exception(task.state->failure); }
        catch (const BackendException& e) { return std::to_string(e.StatusCode) + " " + e.what(); }
        catch (const std::exception& e) { return e.what(); }
    }
    static std::string Text(const std::string& s) { return s; }
    static std::string Text(bool b) { return b ? "true" : "false"; }
    template<class T> static std::string Text(const std::shared_ptr<T>& o) { return o ? ToJson(*o, JsonForm::Save) : "none"; }
    template<class T> static std::string Text(const std::vector<T>& all) { std::string s = std::to_string(all.size()); for (auto& o : all) s += " " + Text(o); return s; }
};

TEST_F(ServicesTest, SayAndUnderstandWhatTheServerDoes)
{
    TestServer server;
    auto serializer = std::make_shared<Nimbal::Persistence::JsonSerializor>();
    auto signs = std::make_shared<AuthenticatorStub>();
    signs->SetAuthToken("t1");
    auto at = server.Address();
    auto groups = std::make_shared<GroupService>(at, serializer);
    auto pupils = std::make_shared<Stubs::UserStudentService>(at, serializer);
    auto teachers = std::make_shared<UserTeacherService>(at, serializer);
    auto tokens = std::make_shared<ExternalAuthorizationProviderService>(at, serializer);
    EXPECT_EQ(Outcome_(groups->GetGroupsInfo({})), "Authenticator is null");
    for (IAuthenticable* s : std::initializer_list<IAuthenticable*>{groups.get(), pupils.get(), teachers.get(), tokens.get()}) s->SetAuthenticator(signs);
    signs->SetCanAuthenticate(false);
    EXPECT_EQ(Outcome_(groups->GetGroupsInfo({})), "Authentication is not ready");
    signs->SetCanAuthenticate(true);
    EXPECT_TRUE(server.Requests().empty());

    const std::string group = R"({"id":"g","name":"1a","code":"AB","profiles":[{"id":"p","identifier":"Ida"}]})", ida = R"({"id":"p","identifier":"Ida"})", teacher = R"({"id":"t","first_name":"A","last_name":"B","email":"c"})";
    // The rows cover the edges: an id is escaped as one path segment (a/b c becomes a%2Fb%20c),
    // null profiles read as an empty list, null entries drop out of lists, unknown fields are
    // ignored, and an empty reply gives a null group. A reply without the expected fields fails
    // for a group, yet gives a pupil with empty strings.
    struct { std::function<std::string()> call; std::string sent, body, reply, outcome; } cases[] = {
        {[&] { return Outcome_(groups->GetGroupInfo("a/b c", {})); }, "GET /api/v2/groups/a%2Fb%20c", "", group, group},
        {[&] { return Outcome_(groups->GetGroupInfo("g", {})); }, "GET /api/v2/groups/g", "", R"({"id":"g","name":"1a","code":"AB","profiles":null,"more":1})", R"({"id":"g","name":"1a","code":"AB","profiles":[]})"},
        {[&] { return Outcome_(groups->GetGroupsInfo({})); }, "GET /api/v2/groups", "", "[" + group + "]", "1 " + group},
        {[&] { return Outcome_(groups->GetGroupsInfo({})); }, "GET /api/v2/groups", "", "[]", "0"},
        {[&] { return Outcome_(groups->GetGroupsInfo({})); }, "GET /api/v2/groups", "", R"([null,{"id":"g","name":"1a","code":"AB","profiles":[null,{"id":"p","identifier":"Ida"}]}])", "1 " + group},
        {[&] { return Outcome_(groups->JoinGroup(" A\"B", {})); }, "POST /api/v2/groups/join", R"({ "group_code": " A\"B" })", group, group},
        {[&] { return Outcome_(groups->JoinGroup("AB", {})); }, "POST /api/v2/groups/join", R"({ "group_code": "AB" })", "", "none"},
        {[&] { return Outcome_(groups->JoinGroup("AB", {})); }, "POST /api/v2/groups/join", R"({ "group_code": "AB" })", R"({"message":"maintenance"})", "what came is no GroupInfo"},
        {[&] { return Outcome_(groups->AddStudentToGroup("p", "g", {})); }, "POST /api/v2/groups/g/profiles", R"({ "profile_id": "p" })", group, group},
        {[&] { return Outcome_(pupils->GetUserInfo({})); }, "GET /api/v2/profiles/me", "", ida, ida},
        {[&] { return Outcome_(pupils->GetStudent("p", {})); }, "GET /api/v2/profiles/p", "", ida, ida},
        {[&] { return Outcome_(pupils->GetStudent("p", {})); }, "GET /api/v2/profiles/p", "", R"({"identifier":"Ida"})", R"({"id":"","identifier":"Ida"})"},
        {[&] { return Outcome_(pupils->UpdateStudent(std::make_shared<UserStudentInfo>("p", ""), {})); }, "PUT /api/v2/profiles/p", R"({"id":"p","identifier":""})", ida, ida},
        {[&] { return Outcome_(pupils->UpdateStudent(std::make_shared<UserStudentInfo>("p", "Ida"), {})); }, "PUT /api/v2/profiles/p", ida, R"({"message":"saved"})", R"({"id":"","identifier":""})"},
        {[&] { return Outcome_(teachers->GetUserInfo({})); }, "GET /api/v2/users/me", "", teacher, teacher},
        {[&] { return Outcome_(tokens->GetAuthorizationToken("p", {})); }, "GET /api/v2/profiles/p/token", "", "abc\n", "abc\n"}};
    for (auto& c : cases) {
        auto space = c.sent.find(' ');
        server.On(c.sent.substr(0, space), c.sent.substr(space + 1), {200, c.reply, {}, 0, -1});
        EXPECT_EQ(c.call(), c.outcome) << c.sent;
        auto request = server.Requests().back();
        EXPECT_EQ(request.method + " " + request.target, c.sent);
        EXPECT_EQ(request.body, c.body);
        EXPECT_EQ(request.Header("Authorization"), "Bearer t1");
        EXPECT_EQ(request.Header("Content-Type"), c.body.empty() ? "" : "application/json");
        server.On(c.sent.substr(0, space), c.sent.substr(space + 1), {404, "no such", {}, 0, -1});
        EXPECT_EQ(c.call(), "404 404 NotFound\nno such");
    }
    server.Stop();
    EXPECT_TRUE(Outcome_(groups->GetGroupsInfo({})).starts_with("Network Error: "));
}
TEST_F(ServicesTest, TheServerInMemoryKnowsWhoMayDoWhat)
{
    auto backend = std::make_shared<BackendStub>();
    // Tom is in g1, Ida in no group, and the teacher t1 has g1 but not g2. "gone" is a member id
    // without a student behind it; the names expected below show that it is passed over rather
    // than reported.
    FillFromJson(*backend, R"({"students":[{"authorizationToken":"ida","user":{"id":"p1","identifier":"Ida"}},{"authorizationToken":"tom","user":{"id":"p2","identifier":"Tom"}}],
        "teachers":[{"authorizationToken":"t","user":{"id":"t1","first_name":"A","last_name":"B"}}],
        "groups":[{"id":"g1","name":"1a","code":"AB","teachers":["t1"],"students":["p2","gone"]},{"id":"g2","name":"1b","code":"CD","teachers":[],"students":[]}]})", JsonForm::Save);
    auto who = std::make_shared<AuthenticatorStub>();
    auto network = std::make_shared<NetworkStub>();
    network->delay = 0.02f;
    auto groups = std::make_shared<GroupServiceStub>(backend, who, network);
    auto pupils = std::make_shared<::UserBackend::Users::UserStudentServiceStub>(backend, who, network);
    auto teachers = std::make_shared<UserTeacherServiceStub>(backend, who, network);
    const std::string refused = " Emulated";
    auto names = [](std::shared_ptr<GroupInfo> g) { std::string all = g->name; for (auto& p : g->profiles) all += " " + p->identifier; return all; };
    // Outcome_ gets a copy of the task, but both copies look at one state, so value and failure
    // can be read here afterwards. Needs a call that fails or ends with a group, since names reads
    // through the pointer.
    auto group = [&](Task<std::shared_ptr<GroupInfo>> t) { auto text = Outcome_(t); return t.Failed() ? text : names(*t.state->value); };
    // Order matters: Ida's join in the fourth row is what lets the teacher see "1a Ida Tom" later.
    // Joining twice leaves her in once, and codes tell capitals apart, so "ab" gets 401. A pupil
    // gets 403 for reading even the group she has joined. For the teacher an unknown group or
    // pupil is 404, a group without that teacher 401.
    struct { const char* user; std::function<std::string()> call; std::string outcome; } cases[] = {
        {"nobody", [&] { return group(groups->JoinGroup("AB", {})); }, "401" + refused},
        {"nobody", [&] { return Outcome_(pupils->GetUserInfo({})); }, "404 User not found"},
        {"ida", [&] { return group(groups->JoinGroup("ab", {})); }, "401" + refused},
        {"ida", [&] { return group(groups->JoinGroup("AB", {})); }, "1a Ida Tom"},
        {"ida", [&] { return group(groups->JoinGroup("AB", {})); }, "1a Ida Tom"},
        {"ida", [&] { return group(groups->GetGroupInfo("g1", {})); }, "403" + refused},
        {"ida", [&] { return group(groups->AddStudentToGroup("p1", "g1", {})); }, "403" + refused},
        {"ida", [&] { return Outcome_(pupils->GetStudent("p2", {})); }, "403" + refused},
        {"ida", [&] { return Outcome_(teachers->GetUserInfo({})); }, "none"},
        {"t", [&] { return group(groups->JoinGroup("AB", {})); }, "403" + refused},
        {"t", [&] { return group(groups->GetGroupInfo("g1", {})); }, "1a Ida Tom"},
        {"t", [&] { return group(groups->GetGroupInfo("g3", {})); }, "404" + refused},
        {"t", [&] { return group(groups->AddStudentToGroup("p1", "g2", {})); }, "401" + refused},
        {"t", [&] { return group(groups->AddStudentToGroup("p9", "g1", {})); }, "404" + refused},
        {"t", [&] { return Outcome_(pupils->GetStudent("p9", {})); }, "404 user p9 not found"}};
    for (auto& c : cases) {
        who->SetAuthToken(c.user);
        EXPECT_EQ(c.call(), c.outcome) << c.user;
    }
    // The token is still the teacher's from the last row. The new name shows in the group because
    // the group holds its members as ids, not as copies of their names.
    Outcome_(pupils->UpdateStudent(std::make_shared<UserStudentInfo>("p1", "Ada"), {}));
    EXPECT_EQ(group(groups->GetGroupInfo("g1", {})), "1a Ada Tom");

    auto reports = std::make_shared<ActivityReportServiceStub>(backend, who, network);
    EXPECT_EQ(Outcome_(reports->PublishActivityReport({}, {})), "true");
    backend->internalServerError = true;
    EXPECT_EQ(Outcome_(reports->PublishActivityReport({}, {})), "false");
    // The switches stay on, so the next steps show which check comes first: the internal error
    // hides the network error, and an authenticator that isn't ready hides both.
    network->networkError = true;
    EXPECT_EQ(Outcome_(groups->GetGroupsInfo({})), "Emulated network error");
    network->internalError = true;
    EXPECT_EQ(Outcome_(groups->GetGroupsInfo({})), "500 Emulated internal server error");
    who->SetCanAuthenticate(false);
    EXPECT_EQ(Outcome_(groups->GetGroupsInfo({})), "Authentication is not ready");
}
TEST_F(ServicesTest, ReportsReadBackAsWritten)
{
    ActivityReport report;
    report.profileId = "p";
    report.errorsPerStep = {0, 2};
    report.reportedAt = DateTime::Of(2026, 12, 23, 5, 6, 7);
    report.achievements["ten"] = true;
    for (auto form : {JsonForm::Save, JsonForm::Typed}) {
        auto text = ToJson(report, form);
        EXPECT_NE(text.find(R"("serializableReportedAt":"2026-12-23T05:06:07.0000000Z","serializableAchievements":[{"achievementName":"ten","completed":true}])"), text.npos) << text;
        EXPECT_TRUE(FromJson<ActivityReport>(text, form) == report);
    }
    // A date that can't be parsed doesn't fail the reading: the report gets about the present
    // time, with a minute's leeway for a slow run, and one error is logged.
    EXPECT_GT(FromJson<ActivityReport>(R"({"serializableReportedAt":"soon"})", JsonForm::Save).reportedAt, DateTime::Now() + TimeSpan::Seconds(-60));
    EXPECT_EQ(Take(LogType::Error), std::vector<std::string>{"Impossible to parse date, string: soon"});
}
TEST_F(ServicesTest, TeachersNamesAreTwoWords)
{
    // last_name begins as "Old" to tell left alone from emptied. Spaces in front are dropped, but
    // two in the middle make an empty second word, hence the empty last name. One word leaves
    // "Old" in place, and a third is ignored.
    for (auto& [set, first, last] : {std::tuple{"  Ada  Byron ", "Ada", ""}, {"Ada", "Ada", "Old"}, {"Ada King Byron", "Ada", "King"}}) {
        UserTeacherInfo t;
        t.last_name = "Old";
        t.SetUserName(set);
        EXPECT_EQ(t.first_name + "/" + t.last_name, std::string(first) + "/" + last);
    }
}
TEST_F(ServicesTest, PortsOfThisMachine)
{
    using namespace Nimbal::Backend::OAuth;
    // Rows are kept by process id, so the one of process 12 drops out. A UDP row has no state
    // column: its id stands one place earlier and the state stays empty. The port comes from the
    // local address.
    auto ports = Utils::OSUtils::ParseNetstatOutput("Active Connections\r\n  TCP    [::]:135   [::]:0   LISTENING   999999\r\n  UDP    0.0.0.0:53   *:*   999999\r\n  TCP  1.2.3.4:80  5.6.7.8:9  CLOSED  12\r\n", {"999999"});
    ASSERT_EQ(ports.size(), 2u);
    EXPECT_EQ(ports[0].name() + " " + ports[0].state, "- (TCPv6 port 135) LISTENING");
    EXPECT_EQ(ports[1].name() + " " + ports[1].state, "- (UDPv4 port 53) ");

    // The server lives just long enough to lend its address: the block's end closes it, which
    // leaves the port free for the listener to take.
    std::string at, got;
    { TestServer free; at = free.Address(); }
    auto listener = std::make_shared<OAuthHttpListener>();
    listener->Initialize(at, "well done");
    EXPECT_THROW(listener->Initialize(at, ""), Failure);
    auto hearing = listener->AuthCodeReceived.Add([&](auto& code, auto& state) { got = code + "," + state; });
    listener->GetAuthCodeAsync();
    EXPECT_THROW(listener->GetAuthCodeAsync(), LoginException);
    auto visit = Web::Send(WebRequest::Get(at + "/?code=5&state=6"));
    // Code and page come back separately, so the loop waits for both; stopping at the code alone
    // could leave visit without a value for the check below.
    for (int i = 0; i < 3000 && (got.empty() || !visit.Done()); ++i) { Engine::Step(); std::this_thread::sleep_for(std::chrono::milliseconds(1)); }
    EXPECT_EQ(got, "5,6");
    EXPECT_EQ(visit.state->value->Text(), "well done");
    EXPECT_FALSE(listener->ListeningThreadIsWorking());
}
