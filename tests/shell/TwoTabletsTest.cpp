#include "cloud/profiles/ProfileSynchronizers.h"
#include "shell/progress/ProfileStateManager.h"
#include "shell/progress/ProfileStatusManager.h"
#include "shell/progress/StorageUtility.h"
#include "support/EngineTest.h"
#include "support/Outcome.h"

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
        void Login(std::shared_ptr<CloudStorageServiceStubWithRefresh> store)
        {
            sync = std::make_shared<Synchronizer>(child, App::Synchronization::ProfileStateManager::Factory(sessions, storages, serializer).Create(child), store, Tamboro::Synchronization::Triggers(), CloudStorageSynchronizer<>::Settings());
        }
        int Play(int coins, int levels = 0)                // a whole game; answers the coins at its end
        {
            auto save = std::make_shared<FileBaseStorageWithId>(std::make_shared<ObjectFileStorer>(serializer, File()), child->Id());
            storages->InitializeAndAdd(save, child->Id());
            Detach(Session::IProfileSessionManagerExtensions::Start(sessions, child));
            ProfileStatusManager status(save);
            status.Load(*child);
            if (coins) status.SetCoins(status.Coins() + coins);
            if (levels) status.Save();
            int now = status.Coins();
            Detach(Session::IProfileSessionManagerExtensions::Quit(*sessions, child));
            storages->Remove(save);
            return now;
        }
        SynchronizationState Sync()
        {
            auto run = Tamboro::Synchronization::SynchronizerExtensions::Synchronize(*sync);
            EXPECT_TRUE(Played(run));
            return *run.state->value;
        }
        void LogOut() { sync->Dispose(); }
    };
    std::shared_ptr<CloudStorageServiceStubWithRefresh> store = std::make_shared<CloudStorageServiceStubWithRefresh>("ada", std::make_shared<Memory::NetworkStub>(0.01f), std::make_shared<Memory::CloudStorageStub>());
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
    a.Sync();

    a.LogOut();
    EXPECT_FALSE(Files::Exists(a.File()));                 // the tablet forgets the child
    a.Login(store);
    a.Sync();
    EXPECT_EQ(a.Play(0), 5);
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
