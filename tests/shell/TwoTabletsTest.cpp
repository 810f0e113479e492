/*
 * Plays one child's game on two simulated tablets that share a cloud kept in memory, and checks
 * that the better game survives whatever the network, the disk or the order of events does. A
 * tablet plays whole games into its save file and synchronizes, logs out or logs in again; a login
 * without a log-out stands for a killed program. The store in between can lose or falsify single
 * requests. Tests with several rounds give their tablets new ids each time, because files of
 * earlier rounds may still lie in the folder, while the cloud's copy can carry over.
 */
#include "cloud/profiles/ProfileSynchronizers.h"
#include "engine/base/Random.h"
#include "shell/progress/ProfileStateManager.h"
#include "shell/progress/ProfileStatusManager.h"
#include "shell/progress/Progression.h"
#include "shell/progress/StorageUtility.h"
#include "support/EngineTest.h"
#include "support/Outcome.h"
#include <unistd.h>

using namespace Veltrix::Duvorov;
using namespace Nimbal::Persistence;
using namespace Tamboro::Profiles;
using Tamboro::Synchronization::CloudStorageSynchronizer;
using Tamboro::Synchronization::SynchronizationState;
using Tamboro::Synchronization::Stubs::CloudStorageServiceStubWithRefresh;
using Veltrix::AccountServices::Storage::DataStorageManager;
using Veltrix::AccountServices::Storage::FileBaseStorageWithId;
namespace Memory = Tamboro::CloudStorage::Stubs;

// One child, one cloud, two tablets: each has a profile id of its own here, so that both saves fit into one folder; in the cloud both are "7"
class TwoTabletsTest : public EngineTest {
protected:
    struct Synchronizer : Synchronization::State::ProfileStateCloudSynchronizer {
        using ProfileStateCloudSynchronizer::ProfileStateCloudSynchronizer;
        std::string RemoteResourcePath() const override { return "7/state"; }
    };
    // What one device has for itself. Storages, profiles and sessions outlast a login, while the
    // synchronizer and its state manager are made anew by each one.
    struct Tablet {
        std::shared_ptr<DataStorageManager> storages = std::make_shared<DataStorageManager>(DataStorageManager::Settings(), std::vector<std::shared_ptr<IFullDataStorage>>());
        std::shared_ptr<ProfileManager> profiles = std::make_shared<ProfileManager>(3);
        std::shared_ptr<Profile> child;
        std::shared_ptr<Session::ProfileSessionManagerStub> sessions;
        std::shared_ptr<Synchronizer> sync;
        std::shared_ptr<ITextSerializor> serializer = std::make_shared<JsonUtilitySerializor>();
        Files::Path File() const { return Veltrix::Duvorov::Storage::StorageUtility::GetProfileSavePath(child->Id()); }

        Tablet(const std::string& id, std::shared_ptr<CloudStorageServiceStubWithRefresh> store) : child(std::make_shared<Profile>(id, "Ada"))
        {
            profiles->Add(child);
            sessions = std::make_shared<Session::ProfileSessionManagerStub>(profiles);
            Login(store);
        }
        // Replaces the synchronizer without disposing the old one. After LogOut this is a plain
        // login; without it, what the old one knew only in memory no longer counts, and the new
        // one has to go by the files.
        void Login(std::shared_ptr<CloudStorageServiceStubWithRefresh> store)
        {
            sync = std::make_shared<Synchronizer>(child, App::Synchronization::ProfileStateManager::Factory(sessions, storages, serializer).Create(child), store, Tamboro::Synchronization::Triggers(), CloudStorageSynchronizer<>::Settings());
        }
        // Opens the save, starts a session, adds the coins to those already there and closes
        // everything again. With 0 coins and 0 levels nothing is won, so tests use Play(0) to read
        // the coins. The levels given are the new total and not an addition, because the whole
        // list is replaced.
        int Play(int coins, int levels = 0)                // a whole game; answers the coins at its end
        {
            auto save = std::make_shared<FileBaseStorageWithId>(std::make_shared<ObjectFileStorer>(serializer, File()), child->Id());
            storages->InitializeAndAdd(save, child->Id());
            Detach(Session::IProfileSessionManagerExtensions::Start(sessions, child));
            ProfileStatusManager status(save);
            status.Load(*child);
            if (coins) status.SetCoins(status.Coins() + coins);
            if (levels) {
                auto won = std::make_shared<Core::Progression::LevelStatusCollection>();
                while (levels--) {
                    won->levels.push_back(std::make_shared<Core::Progression::LevelStatus>());
                    won->levels.back()->m_State = Core::Progression::LevelStatus::State::Done;
                }
                save->Set(Core::Progression::LevelStatusKey(Core::Progression::GameTypes[0]), won);
            }
            int now = status.Coins();
            Detach(Session::IProfileSessionManagerExtensions::Quit(*sessions, child));
            // Removing the storage is what writes the coins and levels just won. The session is
            // over by then.
            storages->Remove(save);
            return now;
        }
        // Runs one synchronization to its end. A failure comes back as Faulted and not as an
        // exception, so tests compare the answer.
        SynchronizationState Sync()
        {
            auto run = Tamboro::Synchronization::SynchronizerExtensions::Synchronize(*sync);
            EXPECT_TRUE(Played(run));
            return *run.state->value;
        }
        void LogOut() { sync->Dispose(); }
        std::pair<int, int> Standing()                     // levels and coins
        {
            auto state = sync->StateManager->GetState();
            // Pairs compare by levels first and by coins second. Having no state counts as -1
            // coins, so even a game with nothing won is better than none.
            return state ? StandingOf(*state) : std::pair(0, -1);
        }
    };
    // Works from the bytes of the state alone, so a commit with empty metadata will do.
    static std::pair<int, int> StandingOf(const Tamboro::Synchronization::ICommit& state)
    {
        auto model = JsonUtilitySerializor().Deserialize<DataPersistenceObjectModel>(std::string(state.Data().begin(), state.Data().end()));
        return {Core::Progression::ProgressionUtility::GetCompleteLevelsCount(model), Core::Progression::ProgressionUtility::GetCoins(model)};
    }
    // Its next write is lost on the way there or on the way back, or another tablet comes first
    struct Store : CloudStorageServiceStubWithRefresh {
        using CloudStorageServiceStubWithRefresh::CloudStorageServiceStubWithRefresh;
        // Each runs once, around the next update: before it is stored, or after it has been stored
        // and answered. A creation doesn't run them, so a test that needs them must have a copy in
        // the cloud first.
        std::function<void()> before, after;
        bool isDeaf = false;                               // the answer to its next write is lost, also a refusal
        bool namesFalseTag = false;                        // at the next peek
        // Stays in force until it is reset, unlike the flags above, which are used up by one
        // request.
        std::optional<std::string> instead;                // of what is there, with the right MD5
        // Counts downloads of the whole file, not peeks at its metadata.
        int reads = 0;
        Task<Tamboro::CloudStorage::MetadataResult> GetMetadata(std::string path, Tamboro::CloudStorage::Progress p, CancellationToken t) override
        {
            auto found = co_await CloudStorageServiceStub::GetMetadata(path, p, t);
            // Falsifies the answer alone; the copy in the cloud keeps its identifier.
            if (std::exchange(namesFalseTag, false)) found.metadata["identifier"] = "false";
            co_return found;
        }
        Task<Tamboro::CloudStorage::ReadResult> Read(std::string path, Tamboro::CloudStorage::Progress p, CancellationToken t) override
        {
            ++reads;
            auto read = co_await CloudStorageServiceStub::Read(path, p, t);
            if (!instead) co_return read;
            read.File.assign(instead->begin(), instead->end());
            // With a checksum that fits, nothing but the content can show that this is no save.
            read.metadata["content-md5"] = Tamboro::CloudStorage::Utilities::MD5Utility::CalculateBase64EncodedMD5(read.File);
            co_return read;
        }
        Task<Tamboro::CloudStorage::UpdateResult> Create(Tamboro::CloudStorage::CreateRequest c, std::string path, Tamboro::CloudStorage::Progress p, CancellationToken t) override
        {
            auto stored = co_await CloudStorageServiceStub::Create(c, path, p, t);
            // The copy is already stored here, and just the answer is missing.
            if (std::exchange(isDeaf, false)) Lost();
            co_return stored;
        }
        Task<Tamboro::CloudStorage::UpdateResult> Update(Tamboro::CloudStorage::UpdateRequest u, std::string path, Tamboro::CloudStorage::Progress p, CancellationToken t) override
        {
            // The function is taken out before it is called, so a later update doesn't run it
            // again. If it throws, this update is not stored.
            if (auto f = std::exchange(before, nullptr)) f();
            // Taken before the wait, so that the flag belongs to this update even if another one
            // starts meanwhile.
            bool isLost = std::exchange(isDeaf, false);
            Tamboro::CloudStorage::UpdateResult stored;
            // If the answer is to be lost, a refusal by the store is swallowed too. The caller
            // then sees the same network exception whether the write was stored or not.
            try { stored = co_await CloudStorageServiceStub::Update(u, path, p, t); }
            catch (const Tamboro::CloudStorage::CloudStorageBackendException&) { if (!isLost) throw; }
            if (isLost) Lost();
            if (auto f = std::exchange(after, nullptr)) f();
            co_return stored;
        }
    };
    // Can also be used as before or after. Thrown before, the write never arrives; thrown after,
    // it has arrived and the answer is lost.
    static void Lost() { throw Tamboro::CloudStorage::CloudStorageNetworkException("away"); }
    std::shared_ptr<Memory::CloudStorageStub> cloud = std::make_shared<Memory::CloudStorageStub>();
    std::shared_ptr<Store> store = std::make_shared<Store>("ada", std::make_shared<Memory::NetworkStub>(0.01f), cloud);
};

TEST_F(TwoTabletsTest, CoinsFollowTheChild)
{
    Tablet a("a", store), b("b", store);
    a.Play(3);
    EXPECT_EQ(a.Sync(), SynchronizationState::Synchronized);
    EXPECT_EQ(b.Sync(), SynchronizationState::Synchronized);
    EXPECT_EQ(b.Play(2), 5);                               // no level more: a coin counts too
    b.Sync();
    a.Sync();
    EXPECT_EQ(a.Play(0), 5);
    // Leaves nothing to be sent. A log-out keeps a file that holds something the cloud doesn't
    // have, and the check below would fail.
    a.Sync();

    a.LogOut();
    EXPECT_FALSE(Files::Exists(a.File()));                 // the tablet forgets the child
    a.Login(store);
    a.Sync();
    EXPECT_EQ(a.Play(0), 5);
}
TEST_F(TwoTabletsTest, ANewerGameThatComesWhileTheChildPlaysIsReadOnce)
{
    Tablet a("a", store), b("b", store);
    b.Play(3);
    b.Sync();
    Detach(Session::IProfileSessionManagerExtensions::Start(a.sessions, a.child));
    // The running session refuses a state from the cloud, so the newer game can be downloaded but
    // not put in its place.
    EXPECT_EQ(a.Sync(), SynchronizationState::Faulted);
    EXPECT_EQ(a.Sync(), SynchronizationState::Faulted);
    Detach(Session::IProfileSessionManagerExtensions::Quit(*a.sessions, a.child));
    EXPECT_EQ(a.Sync(), SynchronizationState::Synchronized);
    // Three runs on a have cost one download, so the copy read first was kept until the child had
    // stopped playing.
    EXPECT_EQ(store->reads, 1);                            // slow lines have no time for two
    EXPECT_EQ(a.Play(0), 3);
}
TEST_F(TwoTabletsTest, WhatWasWonOfflineStaysThoughTheOtherTabletWasFirst)
{
    for (int elsewhere : {-1, 0, 1}) {                     // coins won on the other one, or it was only looked at
        auto id = std::to_string(elsewhere);
        cloud->Remove(cloud->Get("7/state"));
        Tablet a("a" + id, store), b("b" + id, store);
        // Without a network a can't see the cloud before it wins its 50 coins, and b gets there
        // first.
        store->NetworkStub->networkError = true;
        EXPECT_EQ(a.Sync(), SynchronizationState::Faulted);
        a.Play(50);
        store->NetworkStub->networkError = false;
        EXPECT_EQ(b.Sync(), SynchronizationState::Synchronized);
        if (elsewhere >= 0) b.Play(elsewhere);
        EXPECT_EQ(b.Sync(), SynchronizationState::Synchronized);
        EXPECT_EQ(cloud->Get("7/state") != nullptr, elsewhere >= 0);       // who has played nothing sends nothing
        if (elsewhere >= 0) store->before = [&] { EXPECT_FALSE(a.sync->IsPulling()) << "she would wait until hers is sent"; };
        EXPECT_EQ(a.Sync(), SynchronizationState::Synchronized);
        EXPECT_EQ(b.Sync(), SynchronizationState::Synchronized);
        // The better game wins as a whole and coins are not added up: with 1 coin on the other
        // tablet the result is 50, not 51.
        EXPECT_EQ(a.Play(0), 50) << elsewhere;
        EXPECT_EQ(b.Play(0), 50) << elsewhere;
    }
}
TEST_F(TwoTabletsTest, WhatIsNoSaveReplacesNone)
{
    // The third tablet has no save at all. A bad reply must not create a file there either.
    Tablet a("a", store), b("b", store), fresh("c", store);
    a.Play(3);
    a.Sync();
    b.Sync();
    // Puts the cloud ahead of a, so that a has a reason to download in the runs below.
    b.Play(2);
    b.Sync();
    auto before = Files::ReadText(a.File());
    auto save = Files::ReadText(b.File());
    // The replies go from a web page, half a save and nothing at all to valid JSON of the wrong
    // shape. The last three name a profile record but bring no value for it.
    for (auto& reply : {std::string("<html>We'll be back soon"), save.substr(0, save.size() / 2), std::string(), std::string("{}"), std::string("[]"), std::string("null"), std::string(R"({"error":"maintenance"})"),
             std::string(R"({"dataKeys":["profileInfo"]})"), std::string(R"({"dataKeys":["profileInfo"],"dataValues":[]})"), std::string(R"({"dataKeys":["profileInfo"],"dataValues":[null]})")}) {
        store->instead = reply;
        EXPECT_EQ(a.Sync(), SynchronizationState::Faulted) << reply;
        EXPECT_EQ(fresh.Sync(), SynchronizationState::Faulted) << reply;
        EXPECT_EQ(Files::ReadText(a.File()), before) << reply;
        EXPECT_FALSE(Files::Exists(fresh.File())) << reply;
    }
    store->instead = R"({"dataKeys":[],"dataValues":[]})"; // a save, but of nobody's game
    a.Sync();
    EXPECT_EQ(Files::ReadText(a.File()), before);
    store->instead = std::nullopt;

    b.Play(1);
    b.Sync();
    // The cloud's own copy is changed through this reference, while its metadata with the old
    // checksum stays as it is.
    auto& there = *cloud->Get("7/state");
    auto whole = there.data;
    there.data = Files::ReadText(a.File());                // a save, but not the one of that MD5
    EXPECT_EQ(a.Sync(), SynchronizationState::Faulted);
    there.data = whole;
    // The refusal must not last: with the right data back, the next run takes the copy over.
    EXPECT_EQ(a.Sync(), SynchronizationState::Synchronized);
    EXPECT_EQ(a.Standing(), b.Standing());
}
// After a damaged save the levels that are there count; with as many the copy in the cloud is ahead, once
TEST_F(TwoTabletsTest, ADamagedSaveGoesOnFromWhatIsLeft)
{
    // The cloud has 2 levels and 9 coins, and a goes on from a damaged file with 4 coins and 1, 2
    // or 3 levels. With 1 the cloud has more and with 2 it wins the tie, so 2 and 9 come back.
    // With 3 the local game stays, though it has fewer coins.
    for (int levels : {1, 2, 3}) {
        auto id = std::to_string(levels);
        cloud->Remove(cloud->Get("7/state"));
        Tablet a("a" + id, store);
        a.Play(9, 2);
        a.Sync();
        // The first 60 characters are no whole JSON. The login that follows makes the tablet meet
        // the broken file as after a restart.
        Files::WriteText(a.File(), Files::ReadText(a.File()).substr(0, 60));
        a.Login(store);
        a.Play(4, levels);
        a.Sync();
        auto expected = levels > 2 ? std::pair(levels, 4) : std::pair(2, 9);
        EXPECT_EQ(a.Standing(), expected);
        // The cloud's copy has been ahead once and must not be so again, or this coin would be
        // lost. From 2 levels and 9 coins it has to become 2 and 10, here and in the cloud.
        a.Play(1);
        a.Login(store);
        a.Sync();
        ++expected.second;
        EXPECT_EQ(a.Standing(), expected);
        EXPECT_EQ(StandingOf(Tamboro::Synchronization::Commit(cloud->Get("7/state")->Data(), {})), expected);
    }
    EXPECT_FALSE(Take(LogType::Error).empty());
}
// Only wins: so the best game that stands anywhere may never get worse, and in the end all have it
TEST_F(TwoTabletsTest, WhateverHappensTheBestGameStays)
{
    // Each seed gives one story of 14 turns that can be repeated, since the choices come from this
    // one generator. A failure prints the seed and the turns so far, with ! after a turn without a
    // network.
    for (int seed = 0; seed < 15; ++seed) {
        Random chance(seed);
        auto id = std::to_string(seed);
        if (auto there = cloud->Get("7/state")) cloud->Remove(there);
        Tablet a("a" + id, store), b("b" + id, store);
        std::string story;
        // The best game in any of three places: on a, on b or in the cloud. An empty cloud counts
        // like a tablet without a save.
        auto best = [&] {
            auto there = cloud->Get("7/state");
            return std::max({a.Standing(), b.Standing(), there ? StandingOf(Tamboro::Synchronization::Commit(there->Data(), {})) : std::pair(0, -1)});
        };
        bool isAOffline = chance.Int(0, 2);                // until the sixth turn
        for (int turn = 0; turn < 14; ++turn) {
            auto& t = chance.Int(0, 2) ? a : b;
            auto before = best();
            store->NetworkStub->networkError = (&t == &a && isAOffline && turn < 6) || chance.Int(0, 8) == 0;
            // 0 to 2 play, and 0 wins a level as well; higher numbers synchronize. 3 loses the
            // answer to a write, 4 also falsifies the tag, and 5 logs out after synchronizing. 4,
            // 5 and 6 end with a new login, which for 4 and 6 is that of a killed program.
            int what = chance.Int(0, 8);
            story += std::string(&t == &a ? " a" : " b") + std::to_string(what) + (store->NetworkStub->networkError ? "!" : "");
            // Play sets the total number of levels, hence the present standing plus one.
            if (what < 3) t.Play(chance.Int(0, 4), what == 0 ? t.Standing().first + 1 : 0);
            if (what == 3) store->isDeaf = true;           // the answer to the next write is lost
            if (what == 4) store->namesFalseTag = store->isDeaf = true;
            if (what > 2) t.Sync();
            if (what == 5) t.LogOut();
            if (what > 3 && what < 7) t.Login(store);      // killed, and started again
            // Stops at the first turn that made the best game worse, so the last entry of the
            // story is the one that did it.
            ASSERT_GE(best(), before) << seed << story;
        }
        // A flag can be left over from a turn in which nothing was peeked at or written.
        store->NetworkStub->networkError = store->isDeaf = store->namesFalseTag = false;
        auto before = best();
        // One round isn't enough: if b holds the best game, a synchronizes before b has sent it
        // and gets it in the second round.
        for (int i = 0; i < 2; ++i) for (auto* t : {&a, &b}) EXPECT_EQ(t->Sync(), SynchronizationState::Synchronized) << seed << story;
        EXPECT_EQ(a.Standing(), before) << seed << story;
        EXPECT_EQ(b.Standing(), before) << seed << story;
    }
}
TEST_F(TwoTabletsTest, NothingIsLostWithoutANetwork)
{
    Tablet a("a", store);
    a.Play(1);
    a.Sync();
    a.Play(2);
    store->NetworkStub->networkError = true;
    EXPECT_EQ(a.Sync(), SynchronizationState::Faulted);
    a.LogOut();                                            // by force
    // The 2 coins won last are nowhere else, so this log-out must leave the file, unlike one after
    // a successful run.
    ASSERT_TRUE(Files::Exists(a.File()));
    store->NetworkStub->networkError = false;
    a.Login(store);                                        // the next login sends it
    EXPECT_EQ(a.Sync(), SynchronizationState::Synchronized);
    Tablet b("b", store);
    b.Sync();
    EXPECT_EQ(b.Play(0), 3);
    b.sync->Forget();
    EXPECT_FALSE(Files::Exists(b.File()));
}
// Its text changes when it is loaded and saved again here: that is no change of the game. Nor is it one when the program
// was killed as soon as the copy had come.
TEST_F(TwoTabletsTest, ACopyOfAnotherVersionIsNotTakenForOurs)
{
    for (bool killed : {false, true}) {
        Tablet a("a" + std::to_string(killed), store), b("b" + std::to_string(killed), store);
        // In the second round this brings in the game left in the cloud by the first, so the sums
        // below are counted from what b has then.
        a.Sync();
        a.Play(0);
        a.Sync();
        b.Sync();
        int before = b.Play(3);
        b.Sync();
        auto& copy = *cloud->All()[0];
        // Puts one more member right behind the opening brace. The text is still valid JSON, but
        // not the text that a tablet here writes for the same game.
        copy.data.insert(1, " \"new\": 1, ");
        auto metadata = copy.Metadata();
        // The checksum has to fit the changed text, or the copy would be refused as damaged.
        metadata["content-md5"] = Tamboro::CloudStorage::Utilities::MD5Utility::CalculateBase64EncodedMD5(copy.Data());
        copy.SetMetadata(metadata);
        // Does just the first part of a pull: the copy is written to the file, but the
        // synchronizer never gets to the end of its run.
        if (killed) a.sync->StateManager->SetState(std::make_shared<Tamboro::Synchronization::Commit>(copy.Data(), copy.Metadata()));
        else a.Sync();
        a.Login(store);
        b.Play(2);
        b.Sync();
        // If a took its own rewriting of the copy for a change of the game, it would hold on to it
        // or send it, and the 2 coins of b would be missing below.
        a.Sync();
        EXPECT_EQ(a.Play(0), before + 2) << killed;
        a.Sync();
    }
}
// The tablet had forgotten the child, and its coins could not come
TEST_F(TwoTabletsTest, AGameBegunWithoutTheCloudDoesNotReplaceTheOldOne)
{
    Tablet a("a", store);
    a.Play(3);
    a.Sync();
    a.LogOut();
    store->NetworkStub->networkError = true;
    a.Login(store);
    EXPECT_EQ(a.Sync(), SynchronizationState::Faulted);
    // Without its file and without the cloud a begins from nothing, so one coin makes 1.
    EXPECT_EQ(a.Play(1), 1);
    store->NetworkStub->networkError = false;
    EXPECT_EQ(a.Sync(), SynchronizationState::Synchronized);
    // The 3 coins in the cloud stand against 1 here: the old game comes back, and the two are not
    // added.
    EXPECT_EQ(a.Play(0), 3);
}
TEST_F(TwoTabletsTest, AWriteWhoseAnswerIsLostIsNotRepeatedOverNewerOnes)
{
    for (bool arrives : {true, false}) {
        auto id = std::to_string(arrives);
        Tablet a("a" + id, store), b("b" + id, store);
        a.Sync();
        int before = a.Play(1);
        // Makes sure that the cloud has a copy. The next write is then an update, for which before
        // and after are run, and not a creation.
        a.Sync();
        a.Play(2);
        (arrives ? store->after : store->before) = Lost;
        EXPECT_EQ(a.Sync(), SynchronizationState::Faulted);
        // If the write has arrived, b builds on it: 2 coins of a and 4 of b make 6 more than
        // before. The tablet a doesn't know that its write was stored and must not send its older
        // game over this one. If it never arrived, the run after the login has to send it, which
        // leaves 2 more.
        if (arrives) {
            b.Sync();
            EXPECT_EQ(b.Play(4), before + 6);
            b.Sync();
        }
        a.Login(store);
        EXPECT_EQ(a.Sync(), SynchronizationState::Synchronized);
        EXPECT_EQ(a.Play(0), before + (arrives ? 6 : 2));
        a.Sync();
    }
}
TEST_F(TwoTabletsTest, WhoWritesBetweenPeekAndPushIsSeen)
{
    for (int levels : {0, 2}) {                            // won on the other tablet: there the game may be further
        Tablet a("a" + std::to_string(levels), store), b("b" + std::to_string(levels), store);
        // Both tablets start from the same state, so each has a change of its own when their runs
        // meet.
        a.Sync();
        b.Sync();
        int before = a.Play(0);
        a.Play(1);
        b.Play(5, levels);
        // Begun but not waited for: b's run goes on while the run of a steps the engine, so the
        // two overlap.
        Task<SynchronizationState> other = Tamboro::Synchronization::SynchronizerExtensions::Synchronize(*b.sync);
        EXPECT_EQ(a.Sync(), SynchronizationState::Synchronized);
        EXPECT_TRUE(Played(other));
        // One more run for each, so that the tablet that came too late can catch up.
        a.Sync();
        b.Sync();
        EXPECT_EQ(a.Play(0), b.Play(0));
        // With 2 levels b's game is further, so its 5 coins count and not the 1 of a. Without
        // levels it is enough that both tablets agree.
        if (levels) { EXPECT_EQ(a.Play(0), before + 5); }
    }
}
TEST_F(TwoTabletsTest, ALogOutDuringAPushLosesNothing)
{
    Tablet a("a", store), b("b", store);
    a.Play(1);
    a.Sync();
    a.Play(2);
    bool begun = false;
    // Marks the moment when the write has reached the store but is not yet stored. The loop below
    // steps the engine up to there.
    store->before = [&] { begun = true; };
    auto push = Tamboro::Synchronization::SynchronizerExtensions::Synchronize(*a.sync);
    push.state->watched = true;
    while (!begun) Engine::Step();
    // Falls between the start of the write and its answer. Nobody has confirmed the 2 coins yet,
    // so the file has to stay.
    a.LogOut();
    EXPECT_TRUE(Files::Exists(a.File()));
    // Gives the write under way a second to arrive. After that b finds 1 + 2 = 3 coins and adds 4.
    Engine::Step(60);
    b.Sync();
    EXPECT_EQ(b.Play(4), 7);
    b.Sync();
    a.Login(store);
    a.Sync();
    EXPECT_EQ(a.Play(0), 7);
}
// Neither the game nor the note beside it can be written
TEST_F(TwoTabletsTest, AFullDiskLosesNothingAndClaimsNothing)
{
    // "json" blocks the save itself, "cloud" the note beside it.
    for (auto* ending : {"json", "cloud"}) {
        auto id = std::string(ending);
        Tablet a("a" + id, store), b("b" + id, store);
        auto blocked = a.File().replace_extension(ending);
        // A folder of this name stands in the way of the new file that is written beside the old
        // one. The name holds the process id, so it has to be built here.
        blocked += ".new-" + std::to_string(::getpid());
        a.Sync();
        int coins = a.Play(1);
        a.Sync();
        b.Sync();
        Files::MakeFolder(blocked);
        a.Play(2);
        // As long as the game or its note can't be written, the run must not answer that all is
        // synchronized.
        EXPECT_EQ(a.Sync(), SynchronizationState::Faulted) << ending;
        a.LogOut();
        EXPECT_TRUE(Files::Exists(a.File()));
        Files::DeleteFolder(blocked);
        a.Login(store);
        EXPECT_EQ(a.Sync(), SynchronizationState::Synchronized);
        b.Sync();
        // The 2 coins won while the disk was full have come through, and with the 3 of b they make
        // 5.
        EXPECT_EQ(b.Play(3), coins + 5) << ending;
        b.Sync();
        // Now the other direction: b's newer game can't be put down on a. It must still arrive
        // once there is room and the tablet has logged in again.
        Files::MakeFolder(blocked);
        EXPECT_EQ(a.Sync(), SynchronizationState::Faulted) << ending;  // a pull
        Files::DeleteFolder(blocked);
        a.Login(store);
        EXPECT_EQ(a.Sync(), SynchronizationState::Synchronized);
        EXPECT_EQ(a.Play(0), coins + 5) << ending;
        a.Sync();
        Take(LogType::Exception);
    }
}
