/*
 * Tests how a child's save file becomes a state for the cloud, and how a state from the cloud
 * becomes the save file. The fixture has one profile with the id 7; its save is opened and closed
 * through the storage manager while the state manager works on the same file, and a session
 * decides whether the child counts as playing. Order matters: what is set on the status reaches
 * the state when the storage is persisted or closed, and a state from the cloud shows in the game
 * only after the save is opened again.
 */
#include "shell/progress/ProfileStateManager.h"
#include "shell/progress/ProfileStatusManager.h"
#include "shell/progress/StorageUtility.h"
#include "support/EngineTest.h"

using namespace Veltrix::Duvorov;
using namespace Nimbal::Persistence;
using namespace Tamboro::Profiles;
using Veltrix::AccountServices::Storage::DataStorageManager;
using Veltrix::AccountServices::Storage::FileBaseStorageWithId;
using App::Synchronization::ProfileStateManager;
using Refusal = Synchronization::State::ProfileStateSynchronizationException;
using Tamboro::Synchronization::AnyCommit;
using Tamboro::Synchronization::Commit;
using Tamboro::Synchronization::ICommit;

// One child that plays, and what the cloud sees of it
class CloudStateTest : public EngineTest {
protected:
    void SetUp() override
    {
        EngineTest::SetUp();
        profiles->Add(child);
        sessions = std::make_shared<Session::ProfileSessionManagerStub>(profiles);
        state = ProfileStateManager::Factory(sessions, storages, serializer).Create(child);
    }
    void TearDown() override
    {
        // The state manager was made from the sessions, so it goes before them, and both go before
        // the engine is torn down.
        state->Dispose();
        sessions->Dispose();
        EngineTest::TearDown();
    }
    static std::shared_ptr<FileBaseStorageWithId> Save() { return std::make_shared<FileBaseStorageWithId>(std::make_shared<ObjectFileStorer>(std::make_shared<JsonUtilitySerializor>(), File()), "7"); }
    static Files::Path File() { return Veltrix::Duvorov::Storage::StorageUtility::GetProfileSavePath("7"); }
    void Open()                                            // as the child's context does
    {
        open = Save();
        // The manager loads the storage before the status reads the profile from it. The other way
        // round the status would begin without the saved record.
        storages->InitializeAndAdd(open, "7");
        status = std::make_shared<ProfileStatusManager>(open);
        status->Load(*child);
    }
    void Close() { storages->Remove(open); }
    void Play() { Detach(Session::IProfileSessionManagerExtensions::Start(sessions, child)); }
    void Quit() { Detach(Session::IProfileSessionManagerExtensions::Quit(*sessions, child)); }
    // Reads the coins out of the commit's own bytes and not from the open game, so it shows what
    // would be sent.
    int CoinsOf(const ICommit& commit) const
    {
        auto model = serializer->Deserialize<DataPersistenceObjectModel>(std::string(commit.Data().begin(), commit.Data().end()));
        return std::dynamic_pointer_cast<Core::Progression::ProfileStatus>(model.GetData()["profileInfo"])->m_money;
    }
    // Builds what another device could have sent: the same object model with just a profile record
    // in it, and metadata with a progression of 0.
    AnyCommit FromCloud(int coins)
    {
        auto file = std::make_shared<Core::Progression::ProfileStatus>();
        file->m_money = coins;
        file->version = 1;
        DataPersistenceObjectModel model;
        model.GetData()["profileInfo"] = file;
        auto text = serializer->Serialize(model);
        TextMap<std::string> metadata;
        metadata["data_generation"] = "1";
        metadata["progression"] = "0";
        return std::make_shared<Commit>(Bytes(text.begin(), text.end()), metadata);
    }
    std::shared_ptr<ITextSerializor> serializer = std::make_shared<JsonUtilitySerializor>();
    std::shared_ptr<DataStorageManager> storages = std::make_shared<DataStorageManager>(DataStorageManager::Settings(), std::vector<std::shared_ptr<IFullDataStorage>>());
    std::shared_ptr<ProfileManager> profiles = std::make_shared<ProfileManager>(3);
    std::shared_ptr<Profile> child = std::make_shared<Profile>("7", "Ada");
    std::shared_ptr<Session::ProfileSessionManagerStub> sessions;
    std::shared_ptr<Synchronization::State::IProfileStateManager> state;
    std::shared_ptr<FileBaseStorageWithId> open;
    std::shared_ptr<ProfileStatusManager> status;
};
struct Listener : IObserver<Tamboro::Synchronization::ICommit> {
    int heard = 0;
    void OnNext(const AnyCommit&) override { ++heard; }
    void OnError(std::exception_ptr) override {}
    void OnCompleted() override {}
};

TEST_F(CloudStateTest, TheCoinWonLastGoesToTheCloud)
{
    auto listener = std::make_shared<Listener>();
    auto listening = state->Subscribe(listener);
    // The same listener a second time: one change must still be heard once, not twice.
    state->Subscribe(listener);
    Play();
    Open();
    status->SetCoins(5);
    storages->PersistChanges();
    EXPECT_EQ(listener->heard, 1);
    EXPECT_EQ(CoinsOf(*state->GetState()), 5);
    status->SetCoins(6);
    Quit();
    Close();                                               // writes what the child won last
    // The coin won after the last persist is written when the save closes. That raises no second
    // notice, but the state read afterwards holds it.
    EXPECT_EQ(listener->heard, 1);
    EXPECT_EQ(CoinsOf(*state->GetState()), 6);
    listening->Dispose();
}
TEST_F(CloudStateTest, AStateFromTheCloudSurvivesTheReload)
{
    Play();
    Open();
    status->SetCoins(5);
    storages->PersistChanges();
    EXPECT_THROW(state->SetState(FromCloud(50)), Refusal);             // while the child plays
    sessions->Sessions()[0]->PlaySession()->Pause();
    // A paused session no longer refuses a state. The comparison gives 1 where the other side has
    // 50 coins against 5 here.
    EXPECT_EQ(state->GetState()->CompareTo(*FromCloud(50)), 1);
    state->SetState(FromCloud(50));
    status->SetCoins(7);                                   // the old game is still open
    // The save that closes here got its 7 coins after the exchange. If it were written over the
    // new file, opening again would show 7 instead of 50.
    Close();
    Open();
    EXPECT_EQ(status->Coins(), 50);
    // The save opened anew belongs to the new file and is written as usual.
    status->SetCoins(51);
    Close();
    EXPECT_EQ(CoinsOf(*state->GetState()), 51);
}
TEST_F(CloudStateTest, ADamagedStateIsRefusedAndTheOldFileStays)
{
    Open();
    status->SetCoins(5);
    storages->PersistChanges();
    auto before = Files::ReadText(File());
    auto cut = FromCloud(50);
    // Half of the data is broken JSON, and no data at all is no save either. Both must be refused
    // before the file is touched.
    for (size_t length : {cut->Data().size() / 2, size_t(0)}) {
        Bytes data(cut->Data().begin(), cut->Data().begin() + long(length));
        EXPECT_THROW(state->SetState(std::make_shared<Commit>(data, cut->Metadata())), Refusal);
    }
    EXPECT_EQ(Files::ReadText(File()), before);
    status->SetCoins(6);                                   // and is written on
    Close();
    EXPECT_EQ(CoinsOf(*state->GetState()), 6);
    // A null state may remove the file only after Exchanged has noted that the cloud got this very
    // state. Before that it would take away the only copy.
    state->SetState(nullptr);
    EXPECT_TRUE(Files::Exists(File()));                    // the cloud doesn't have it yet
    state->Exchanged(*state->GetState(), "1");
    state->SetState(nullptr);
    EXPECT_FALSE(Files::Exists(File()));
}
TEST_F(CloudStateTest, WhoHasPlayedNothingHasNoState)
{
    EXPECT_EQ(state->GetState(), nullptr);
    // With no file there is nothing to remove, and this must pass without an exception.
    state->SetState(nullptr);
    state->SetState(FromCloud(50));
    EXPECT_EQ(CoinsOf(*state->GetState()), 50);
    state->Delete();
    EXPECT_EQ(state->GetState(), nullptr);
}
TEST_F(CloudStateTest, ACopyWithAsManyLevelsIsAheadOfADamagedSave)
{
    Open();
    Close();
    auto text = Files::ReadText(File());
    // Half a file can't be read as JSON. A state is made from it all the same, with a progression
    // of 0, so both sides are level there.
    Files::WriteText(File(), text.substr(0, text.size() / 2));
    auto local = state->GetState();
    EXPECT_EQ(*local->Metadata().Find("progression"), "0");
    auto metadata = local->Metadata();
    // Gives the copy an identifier of its own. With equal progression the answer 1 then puts the
    // copy ahead of the damaged save.
    metadata["identifier"] = "1";
    EXPECT_EQ(state->Compare(*local, Commit(metadata)), 1);
    EXPECT_FALSE(Take(LogType::Error).empty());
}
