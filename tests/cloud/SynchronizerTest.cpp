/*
 * Drives profile synchronizers against stubbed servers and checks which requests they make, the
 * state they end in and whose change survives. Store takes its answers from a queue and writes
 * each request into a text, so a test fills the queue, empties the text, calls Run and compares.
 * Two profiles with the same id, each with its own synchronizer, meet in one store to play the
 * same child in two places. The later tests put a profile service stub beside the store, for
 * nicknames and for the list of profiles.
 */
#include "cloud/profiles/ProfileSynchronizers.h"
#include "engine/base/Clock.h"
#include "engine/content/Json.h"
#include "support/EngineTest.h"
#include "support/Outcome.h"

using namespace Tamboro::CloudStorage;
using namespace Tamboro::Profiles;
using namespace Tamboro::Profiles::Synchronization;
using Tamboro::Synchronization::Stubs::CloudStorageServiceStubWithRefresh;
using enum SynchronizationState;
namespace Memory = Tamboro::CloudStorage::Stubs;

namespace {
struct Outfit : Metadata::IProfileCloudMetadata {
    std::string name;
    explicit Outfit(std::string n = "") : name(std::move(n)) {}
    // The cast of a pointer gives null for metadata of another class, so that counts as unequal
    // instead of throwing.
    bool Equals(const IProfileMetadata& o) const override { auto* a = dynamic_cast<const Outfit*>(&o); return a && a->name == name; }
};
DESCRIBE(Outfit, Metadata::IProfileCloudMetadata) { FIELDS(name) }

// A store whose next answers a test chooses; it notes what it was asked, and answers also who waits no longer
struct Store : CloudStorageServiceStubWithRefresh {
    using CloudStorageServiceStubWithRefresh::CloudStorageServiceStubWithRefresh;
    std::vector<std::function<void()>> next;               // each throws, or lets the request pass
    std::string asked;
    std::function<void()> after;                           // the next update
    // Called at the start of each request. With an empty queue the request simply passes, so a
    // test lists answers only up to the last one that matters.
    void Ask(const char* what)
    {
        // Noted before the answer is looked up, so a refused request shows in the text as well.
        asked += what;
        if (next.empty()) return;
        // Taken off the queue before it is called: f may throw, and a refusal still at the front
        // would then meet the next request too.
        auto f = next.front();
        next.erase(next.begin());
        f();
    }
    // The caller's token is dropped and a fresh one handed on, so a request once asked is carried
    // out even if its run has been cancelled since. When Ask throws, the stub isn't reached and
    // nothing is read or stored.
    Task<MetadataResult> GetMetadata(std::string path, Progress p, CancellationToken) override { Ask("peek "); return CloudStorageServiceStub::GetMetadata(path, p, {}); }
    Task<ReadResult> Read(std::string path, Progress p, CancellationToken) override { Ask("read "); return CloudStorageServiceStub::Read(path, p, {}); }
    Task<UpdateResult> Create(CreateRequest c, std::string path, Progress p, CancellationToken) override { Ask("create "); return CloudStorageServiceStub::Create(c, path, p, {}); }
    Task<UpdateResult> Update(UpdateRequest u, std::string path, Progress p, CancellationToken) override
    {
        Ask("update ");
        // A token that nobody else holds: cancelling the run can't stop an update that has begun.
        // That is how a late answer comes about.
        CancellationToken toTheEnd;
        auto stored = co_await CloudStorageServiceStub::Update(u, path, p, toTheEnd);
        // Runs when the stub has already stored the data, so a throw here loses the answer but not
        // the change. The exchange empties the field first, so one setting strikes one update.
        if (auto f = std::exchange(after, nullptr)) f();
        co_return stored;
    }
    // Unlike the other requests this one keeps the caller's token. Its place in the queue comes
    // after the request that was refused with 401.
    Task<> RefreshToken(CancellationToken t) override { Ask("refresh "); return CloudStorageServiceStubWithRefresh::RefreshToken(t); }
};
}
class SynchronizerTest : public EngineTest {
protected:
    // Must be declared before store, whose initializer uses it: members are initialized in the
    // order of their declaration.
    std::shared_ptr<Memory::CloudStorageStub> cloud = std::make_shared<Memory::CloudStorageStub>();
    std::shared_ptr<Store> store = std::make_shared<Store>("ada", std::make_shared<Memory::NetworkStub>(0.01f), cloud);
    std::shared_ptr<Profile> child = std::make_shared<Profile>("7", "Ada");
    using Synchronizer = std::shared_ptr<Metadata::ProfileMetadataCloudSynchronizer>;
    // Binds the store that the fixture holds at this moment. A test that wants another store has
    // to replace it before it calls this.
    Synchronizer Make(AnyProfile profile) { return std::make_shared<Metadata::ProfileMetadataCloudSynchronizer>(profile, store, Triggers(), CloudStorageSynchronizer<>::Settings()); }
    // Plays one synchronization to its end and returns the state it ended in. A refused request
    // comes back as the value Faulted, with the cause in Fault(), and not as a failed task. A
    // cancelled run ends in a failure instead, so ANewerRequestCancelsTheOlder starts its runs
    // itself.
    SynchronizationState Run(const Synchronizer& s)
    {
        auto run = SynchronizerExtensions::Synchronize(*s);
        EXPECT_TRUE(Played(run));
        return *run.state->value;
    }
    // The status is captured by value, since the function is called long after this one has
    // returned.
    static std::function<void()> Refused(int status) { return [status] { throw CloudStorageBackendException(status, "no"); }; }
    // Holds a place in the queue, so that the refusal behind it meets a later request: {Passes(),
    // Refused(404)} lets the peek through and refuses the update.
    static std::function<void()> Passes() { return [] {}; }
    // A profile without an outfit gives the empty name; asking doesn't create one.
    static std::string NameOf(Profile& p) { auto a = ProfileExtensions::Get<Outfit>(p); return a ? a->name : ""; }
    // Creates the outfit if there is none. The name is set before InternalUpdate, so whoever
    // reacts to that call finds the new one.
    static void Choose(Profile& p, std::string name) { ProfileExtensions::GetOrCreate<Outfit>(p)->name = std::move(name); p.InternalUpdate(); }
};

TEST_F(SynchronizerTest, EachFailureHasItsPause)
{
    auto network = [] { throw CloudStorageNetworkException("away"); };
    auto unreadable = [] { throw JsonError("not JSON"); };
    auto invalidGrant = [] { throw Failure("Error 400 --> Invalid grant"); };
    // Each case reads: the answers, then the state and status after the first run, then the
    // requests of three runs: the one with the answers, one straight after it, and one after 16 *
    // 60 steps. For 503 that is "peek ", then nothing during the pause, then "peek update " when
    // the pause is over. A 413 and a refresh refused for good stay silent in the third run too. A
    // status of 0 means that no backend exception lies behind the fault.
    struct { const char* what; std::vector<std::function<void()>> answers; SynchronizationState state; int fault; std::string asked, later, after15; } cases[] = {
        {"404 after the peek", {Passes(), Refused(404)}, Faulted, 404, "peek update ", "peek update ", "peek "},
        {"412 once", {Passes(), Refused(412)}, Synchronized, 0, "peek update peek update ", "peek ", "peek "},
        {"412 twice", {Passes(), Refused(412), Passes(), Refused(412)}, Faulted, 412, "peek update peek update ", "peek update ", "peek "},
        {"413", {Refused(413)}, Faulted, 413, "peek ", "", ""},
        {"429", {Refused(429)}, Faulted, 429, "peek ", "", "peek update "},
        {"503", {Refused(503)}, Faulted, 503, "peek ", "", "peek update "},
        {"401", {Refused(401)}, Synchronized, 0, "peek refresh peek update ", "peek ", "peek "},
        {"401, and the refresh is refused for good", {Refused(401), invalidGrant}, Faulted, 0, "peek refresh ", "", ""},
        {"unreadable", {unreadable}, Faulted, 0, "peek ", "peek update ", "peek "},
        {"no network", {network}, Faulted, 0, "peek ", "peek update ", "peek "},
        {"no network, and then no token", {network, Refused(401)}, Faulted, 0, "peek ", "peek refresh peek update ", "peek "}};
    for (auto& c : cases) {
        // A new synchronizer for each case: one that has fallen silent, as after 413, would ask
        // nothing in the next. The run that follows has an empty queue and sends what the case
        // before left unsent, so each case starts in step.
        auto s = Make(child);
        Run(s);
        Choose(*child, c.what);                            // something to send
        // Answers that the first run doesn't use up stay for the next one. In the last case the
        // network fails the first peek, and the 401 waits for the second run.
        store->next = c.answers;
        auto ask = [&] { store->asked = ""; Run(s); return store->asked; };
        EXPECT_EQ(ask(), c.asked) << c.what;
        EXPECT_EQ(s->State(), c.state) << c.what;
        auto fault = s->Fault();
        EXPECT_EQ(fault != nullptr, c.state == Faulted);
        // The cause may lie deeper in the chain of failures, so it is searched for. Network, JSON
        // and token failures aren't backend exceptions and count as 0.
        auto* refused = fault ? FindFailure<CloudStorageBackendException>(fault->inner) : nullptr;
        EXPECT_EQ(refused ? refused->StatusCode : 0, c.fault) << c.what;
        EXPECT_EQ(ask(), c.later) << c.what;
        Engine::Step(16 * 60);
        EXPECT_EQ(ask(), c.after15) << c.what;
        s->Release();
    }
    // The server fails in two runs, then refuses the token: one refresh a run, and it ends
    auto s = Make(child);
    Run(s);
    Choose(*child, "last");
    // In the third run the 401 meets the peek, the refresh passes, and the second 401 meets the
    // repeated peek.
    for (auto& answers : {std::vector{Refused(503)}, {Refused(503)}, {Refused(401), Passes(), Refused(401)}}) {
        store->next = answers;
        store->asked = "";
        Run(s);
        // A bound against asking round and round: "peek refresh peek " takes 18 characters, and
        // each further refresh and peek adds 13.
        EXPECT_LT(store->asked.size(), 40u) << store->asked;
        Engine::Step(16 * 60);
    }
    // Drops answers that weren't asked for, so that nothing refuses the last run. It must also
    // clear the fault of the runs before.
    store->next.clear();
    EXPECT_EQ(Run(s), Synchronized);
    EXPECT_EQ(s->Fault(), nullptr);
}
TEST_F(SynchronizerTest, TheLastChangeWinsWhateverTheClocksSay)
{
    for (int offset : {0, 3600, -3600}) {                  // of the store's clock
        // A new cloud for each offset, or the copy stamped by the clock of the round before would
        // still be there. It is replaced before Make, which binds it.
        store = std::make_shared<Store>("ada", std::make_shared<Memory::NetworkStub>(0.01f), std::make_shared<Memory::CloudStorageStub>());
        store->NowDateTimeOffset = TimeSpan::Seconds(offset);
        auto other = std::make_shared<Profile>("7", "Ada");
        auto here = Make(child), there = Make(other);
        // The child is kept from round to round, so the names carry the offset: a leftover "fox0"
        // can't pass for "fox3600".
        auto name = std::to_string(offset);
        Choose(*child, "bear" + name);
        Run(here);
        Run(there);
        EXPECT_EQ(NameOf(*other), "bear" + name);
        Choose(*other, "fox" + name);                      // right after the pull
        // The fox has to win over a bear whose stamp may lie an hour ahead of or behind the local
        // clock. Comparing the two clocks directly would fail at one of the offsets.
        Run(there);
        Run(here);
        EXPECT_EQ(NameOf(*child), "fox" + name);
        store->asked = "";
        Run(there);
        // Both sides hold the fox now, so a look at the metadata is enough; a read or an update
        // here would mean that they never come to rest.
        EXPECT_EQ(store->asked, "peek ");
    }
}
// The newer avatar stays, whatever was under way, whoever waits for it, and whatever the clocks say
TEST_F(SynchronizerTest, ALateAnswerUndoesNoNewerChange)
{
    for (int offset : {0, 3600, -3600})
        for (bool pulls : {true, false})
            for (bool asksAnew : {true, false}) {
                // The longer delay leaves frames between a request and its answer, in which the
                // newer choice is made.
                store = std::make_shared<Store>("ada", std::make_shared<Memory::NetworkStub>(0.1f), std::make_shared<Memory::CloudStorageStub>());
                store->NowDateTimeOffset = TimeSpan::Seconds(offset);
                auto other = std::make_shared<Profile>("7", "Ada");
                auto here = Make(child), there = Make(other);
                Choose(*child, "owl");
                Run(here);
                Run(there);
                // With pulls the bear comes from the other profile and is being read when the fox
                // is chosen; without, it is the child's own and is being sent.
                Choose(pulls ? *other : *child, "bear");
                if (pulls) Run(there);
                store->asked = "";
                // Started without being played to its end: the steps that follow stop as soon as
                // the read or the update has been asked, while its answer is still on the way.
                auto first = SynchronizerExtensions::Synchronize(*here);
                while (store->asked != (pulls ? "peek read " : "peek update ")) Engine::Step();
                Choose(*child, "fox");
                // This newer run cancels the first. Without it nobody asks for the fox to be sent,
                // and yet the other profile must find it in the store below.
                if (asksAnew) Run(here);
                EXPECT_TRUE(Played(first));
                // Time for whatever still comes late to arrive, before the name is checked.
                Engine::Step(60);
                EXPECT_EQ(NameOf(*child), "fox") << offset << pulls << asksAnew;
                EXPECT_EQ(here->State(), Synchronized);
                Run(there);
                EXPECT_EQ(NameOf(*other), "fox") << offset << pulls << asksAnew;
                // The child serves all twelve rounds, so its synchronizer is let go before the
                // next one is made.
                here->Release();
            }
}
TEST_F(SynchronizerTest, AnAvatarWhoseAnswerWasLostUndoesNoNewerOne)
{
    auto other = std::make_shared<Profile>("7", "Ada");
    auto here = Make(child), there = Make(other);
    Choose(*child, "owl");
    Run(here);
    for (bool changedThere : {false, true}) {
        auto name = std::to_string(changedThere);
        Choose(*child, "bear" + name);
        // The store keeps the bear, but the sender hears of a network failure and can't know that
        // it arrived.
        store->after = [] { throw CloudStorageNetworkException("away"); };
        EXPECT_EQ(Run(here), Faulted);
        Run(there);
        EXPECT_EQ(NameOf(*other), "bear" + name);
        if (changedThere) {
            Choose(*other, "fox");
            Run(there);
        }
        store->asked = "";
        EXPECT_EQ(Run(here), Synchronized);
        // If nothing changed there, the peek shows that the stored copy is its own and nothing is
        // sent again. If the fox has followed, it is read; sending "bear1" once more would undo
        // it.
        EXPECT_EQ(store->asked, changedThere ? "peek read " : "peek ");
        EXPECT_EQ(NameOf(*child), changedThere ? "fox" : "bear0");
    }
    // A notice instead of settings takes nothing away
    auto& copy = *cloud->All()[0];
    copy.SetData(Utilities::EncodingUtility::GetBytes(R"({"error":"maintenance"})"));
    auto metadata = copy.Metadata();
    // The checksum is made to fit the new data and the date is set 600 seconds ahead, so the
    // notice comes as a whole and newer copy, and only its content can give it away.
    metadata["content-md5"] = Utilities::MD5Utility::CalculateBase64EncodedMD5(copy.Data());
    metadata["last-modified"] = (DateTime::UtcNow() + TimeSpan::Seconds(600)).ToText();
    copy.SetMetadata(metadata);
    EXPECT_EQ(Run(here), Faulted);
    EXPECT_EQ(NameOf(*child), "fox");
}
TEST_F(SynchronizerTest, ANewNicknameStaysWhateverWasUnderWay)
{
    using Tamboro::Profiles::Synchronization::Service::ProfileServiceSynchronizer;
    auto known = std::make_shared<Profile>("7", "Ida");
    // The stub is given the very object known, so its nickname shows what the server holds.
    auto server = std::make_shared<Tamboro::Profiles::Service::ProfileServiceStub>(std::vector{known});
    auto s = std::make_shared<ProfileServiceSynchronizer>(child, server, Triggers(), DebugSettings());
    auto run = SynchronizerExtensions::Synchronize(*s);
    EXPECT_TRUE(Played(run));
    EXPECT_EQ(child->Nickname(), "Ida");
    for (bool asksAnew : {true, false}) {
        // The runs are kept, as a newer one cancels those before it; each must still come to an
        // end.
        std::vector runs{SynchronizerExtensions::Synchronize(*s)};
        for (auto* name : {"Eve", "Ivy"}) {                // the first while the server is asked, the second while it is told
            Engine::Step(4);
            // The suffix makes the names of the two rounds differ, "Ivy1" and then "Ivy0", so the
            // second can't pass on what the first left.
            child->SetNickname(name + std::to_string(asksAnew));
            if (asksAnew) runs.push_back(SynchronizerExtensions::Synchronize(*s));
        }
        for (auto& r : runs) { EXPECT_TRUE(Played(r)); }
        // In the round that doesn't ask anew, the last name has to reach the server without
        // another request from the test.
        Engine::Step(30);
        EXPECT_EQ(child->Nickname(), "Ivy" + std::to_string(asksAnew));
        EXPECT_EQ(known->Nickname(), child->Nickname());
    }
}
TEST_F(SynchronizerTest, ANewerRequestCancelsTheOlder)
{
    auto s = Make(child);
    auto first = SynchronizerExtensions::Synchronize(*s), second = SynchronizerExtensions::Synchronize(*s);
    // Played is true for the cancelled run as well: it tells that a run has ended, not that it
    // succeeded.
    EXPECT_TRUE(Played(first) && Played(second));
    EXPECT_TRUE(first.Failed() && FindFailure<Cancelled>(first.state->failure));
    EXPECT_EQ(*second.state->value, Synchronized);
    EXPECT_FALSE(s->IsSynchronizing());
    std::string told;
    auto watching = s->StateStream([&](const SynchronizationState& state) { told += ToText(state) + " "; });
    store->next = {Refused(404)};
    store->next = {Refused(503)};
    Run(s);
    Engine::Step(2);
    // One failed run tells one state: neither the Synchronized it started from nor a step between
    // is heard.
    EXPECT_EQ(told, "Faulted ");
    s = nullptr;                                           // who watches may stay longer
    Engine::Step(2);
    watching.End();
}
TEST_F(SynchronizerTest, TheListFollowsTheServersAndTwentyProfilesGoSideBySide)
{
    std::vector<std::shared_ptr<Profile>> known;
    for (int i = 1; i <= 20; ++i) known.push_back(std::make_shared<Profile>(std::to_string(i), "P" + std::to_string(i)));
    auto local = std::make_shared<ProfileManager>(30);
    local->Add(std::make_shared<Profile>("gone", ""));
    // Known to the server as "P2", so the empty nickname here must be filled in from there.
    local->Add(std::make_shared<Profile>("2", ""));
    auto server = std::make_shared<Tamboro::Profiles::Service::ProfileServiceStub>(known);
    store->NetworkStub->delay = 0.1f;
    auto noTriggers = std::make_shared<FuncFactory<Triggers>>([] { return Triggers(); });
    auto cloudSettings = std::make_shared<FuncFactory<CloudStorageSynchronizer<>::Settings>>([] { return CloudStorageSynchronizer<>::Settings(); });
    auto debug = std::make_shared<FuncFactory<DebugSettings>>([] { return DebugSettings(); });
    std::vector<std::shared_ptr<IProfileSynchronizerFactory>> factories{std::make_shared<Tamboro::Profiles::Synchronization::Service::ProfileServiceSynchronizerFactory>(server, noTriggers, debug), std::make_shared<Metadata::ProfileDataSynchronizerFactory>(store, noTriggers, cloudSettings)};
    auto synchronizers = std::make_shared<ProfileSynchronizerManager>(std::make_shared<ProfileSynchronizerFactory>(factories, noTriggers));
    auto manager = std::make_shared<SyncProfileManager>(local, server, synchronizers);

    float begun = Now();
    auto all = manager->Synchronize(CancellationToken(), {});
    ASSERT_TRUE(Played(all));
    // In a row, twenty profiles with just one request of 0.1 each would already take 2.
    EXPECT_LT(Now() - begun, 2);
    ASSERT_FALSE(all.Failed());
    EXPECT_EQ(local->Count(), 20);                         // whom the server doesn't know leaves
    EXPECT_EQ(local->Get("2")->Nickname(), "P2");
    for (bool tolerates : {true, false}) {
        // One failure in the queue, so one of the requests fails. The callback decides whether the
        // whole run fails with it.
        store->next = {[] { throw CloudStorageNetworkException("away"); }};
        auto run = manager->Synchronize({}, [=](auto&, auto&) { return tolerates; });
        Played(run);
        EXPECT_EQ(FindFailure<ProfileSynchronizationException>(run.state->failure) != nullptr, !tolerates);
    }

    auto twentieth = manager->SynchronizedDelete(local->Get("20"));
    EXPECT_TRUE(Played(twentieth) && !twentieth.Failed());
    auto made = manager->SynchronizedCreate("New", {});
    // Stops the test here if the creation never ends, as the value is read in the next line.
    ASSERT_TRUE(Played(made));
    EXPECT_EQ((*made.state->value)->Id(), "21");
    auto deleted = manager->SynchronizedDelete(*made.state->value);
    EXPECT_TRUE(Played(deleted) && !deleted.Failed());
    auto again = manager->SynchronizedCreate("Next", {});
    Played(again);
    EXPECT_EQ((*again.state->value)->Id(), "22");          // never that of a child who was here

    // After a failed login the next one's object is the one kept in step
    auto login = std::make_shared<Profile>("new", "");
    store->next = {[] { throw CloudStorageNetworkException("away"); }};
    auto ada = std::make_shared<Profile>("1", "Ada");
    local->Remove(local->Get("1"));
    auto second = manager->Synchronize(ada, {});
    Played(second);
    EXPECT_EQ(synchronizers->Get(ada)->Entity(), AnyProfile(ada));
}
