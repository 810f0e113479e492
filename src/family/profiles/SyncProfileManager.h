#pragma once
#include "cloud/profiles/ProfileSynchronizers.h"
#include "framework/persistence/DataStorage.h"

namespace TamboroFamily::Profiles {
using Tamboro::Profiles::AnyProfile;
using StateManagerFactory = Tamboro::Profiles::Synchronization::State::ProfileStateSynchronizerFactory::StorageFactory;
using Synchronizers = std::shared_ptr<Tamboro::Synchronization::ISynchronizerManager<AnyProfile>>;

// The family's children. The first one goes on with what was played before any child had a name.
class SyncProfileManager : public Tamboro::Profiles::Synchronization::SyncProfileManager {
public:
    // `manager` has no limit of its own: a family that has more children on another tablet has them all here. `capacity` is what a
    // parent may add up to. `profileStateManagerFactory` may be null: nothing is carried over then.
    SyncProfileManager(std::shared_ptr<Tamboro::Profiles::IProfileManager> manager, std::shared_ptr<Tamboro::Profiles::Service::IProfileService> service, Synchronizers synchronizerManager,
                       StateManagerFactory profileStateManagerFactory, int capacity, std::shared_ptr<Nimbal::Persistence::IDataStorage> store)
        : Tamboro::Profiles::Synchronization::SyncProfileManager(std::move(manager), std::move(service), std::move(synchronizerManager)), profileStateManagerFactory(std::move(profileStateManagerFactory)), capacity(capacity), store(std::move(store)) {}
    Task<std::vector<AnyProfile>> Synchronize(CancellationToken cancellationToken, Tolerates catchException) override;
    Task<AnyProfile> Synchronize(AnyProfile profile, CancellationToken cancellationToken) override;    // fails when it takes too long
    Task<AnyProfile> SynchronizedCreate(std::string nickname, CancellationToken cancellationToken = {}) override;
    int Capacity() const override { return capacity; }
private:
    static constexpr float longestExchange = 8;            // seconds; a parent who logs in or out waits for it
    void CarryOverTo(const AnyProfile& first, bool isKnown = false) const;
    StateManagerFactory profileStateManagerFactory;
    int capacity;
    // There stands what the first child is called while nobody has told whether it was added: the app may end meanwhile
    static constexpr const char* unanswered = "Unanswered";
    std::shared_ptr<Nimbal::Persistence::IDataStorage> store;          // the family's
};
}
namespace TamboroFamily::Runtime::Profiles {
using namespace TamboroFamily::Profiles;

// Carries what was won as nobody ("auto", or the default profile of older versions) over to a child
class ProfileAutoStateTransferor {
public:
    static constexpr const char* DefaultProfileId = "default_t_family_user";
    // With the synchronizers: a child's own keeps the state it has read, and has to hear of a new one
    explicit ProfileAutoStateTransferor(StateManagerFactory profileStateManagerFactory, Synchronizers synchronizers = nullptr) : profileStateManagerFactory(std::move(profileStateManagerFactory)), synchronizers(std::move(synchronizers)) {}
    void TryAutoStateTransfer(const AnyProfile& profile) const;        // fails while that child plays; nothing is lost then
private:
    std::shared_ptr<Tamboro::Profiles::Synchronization::State::IProfileStateManager> StateManagerOf(const AnyProfile& profile) const;
    StateManagerFactory profileStateManagerFactory;
    Synchronizers synchronizers;
};
}
