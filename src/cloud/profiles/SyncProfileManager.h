/*
 * Adds synchronization to the list of profiles and declares who owns the synchronizers.
 * SyncProfileManager wraps a plain manager and passes simple calls on to it, but takes part where
 * a profile comes, goes or is exchanged. It gets each synchronizer from
 * ProfileSynchronizerManager, which has a factory join several into one composite. The free
 * functions tie a change of the list to an exchange and work through the interface alone. Stubs
 * stand in where nothing is to be exchanged.
 */
#pragma once
#include "cloud/profiles/ProfileManager.h"
#include "cloud/profiles/ProfileService.h"
#include "cloud/sync/Synchronizers.h"

namespace Tamboro::Profiles {
// Two nulls are the same and a null differs from any profile, so Equals is called only when both
// exist.
inline bool SameEntity(const AnyProfile& a, const AnyProfile& b) { return a == b || (a && b && a->Equals(*b)); }       // by id
}
namespace Tamboro::Profiles::Synchronization {
using namespace Tamboro::Synchronization;
using AnyProfileSynchronizer = std::shared_ptr<ISynchronizer<AnyProfile>>;
using IProfileSynchronizerFactory = IFactory<AnyProfile, AnyProfileSynchronizer>;

// Whose synchronization failed
struct ProfileSynchronizationException : SynchronizationException {
    // Takes over the state of `e` and keeps a copy of it as the cause, so whoever catches this can
    // still search for what lay beneath.
    ProfileSynchronizationException(AnyProfile profile, const SynchronizationException& e) : SynchronizationException(e.State, std::make_exception_ptr(e)), Profile(std::move(profile)) {}
    AnyProfile Profile;
};

// The default arguments stand only here. Calls through SyncProfileManager itself must give the
// token, and for the whole list the tolerance too. `Tolerates` answers true for a failure that is
// to be passed over.
struct ISyncProfileManager : virtual IProfileManager {
    using Tolerates = std::function<bool(const AnyProfile&, const std::exception_ptr&)>;
    // The whole list: profiles that the server knows no more go, new ones come, and all are synchronized
    virtual Task<std::vector<AnyProfile>> Synchronize(CancellationToken cancellationToken = {}, Tolerates catchException = {}) = 0;
    // Returns the profile it was given. A fault is thrown as a ProfileSynchronizationException.
    virtual Task<AnyProfile> Synchronize(AnyProfile profile, CancellationToken cancellationToken = {}) = 0;
    virtual Task<AnyProfile> SynchronizedCreate(std::string nickname, CancellationToken cancellationToken = {}) = 0;
    virtual bool IsGameSynchronizing(const AnyProfile& profile) const = 0;         // a new request would end that one, and begin anew
};
// Change the list only after the synchronization has succeeded
namespace ISyncProfileManagerExtensions {
    using Manager = std::shared_ptr<ISyncProfileManager>;
    // On failure, a profile that isn't in the list also loses the synchronizer that was made for
    // the attempt.
    Task<AnyProfile> SynchronizedAdd(Manager manager, AnyProfile profile, CancellationToken token = {});
    // The profile becomes the current one only after it has been added, so a failure leaves the
    // selection as it was.
    Task<AnyProfile> SynchronizedAddAndSelect(Manager manager, AnyProfile profile, CancellationToken token = {});
    Task<AnyProfile> SynchronizedRemove(Manager manager, AnyProfile profile, CancellationToken token = {});
    // Marks the profile as changed, exchanges it, and only then tells the list. After a failure
    // the object keeps its changes, but the list's Update hasn't run.
    Task<AnyProfile> SynchronizedUpdate(Manager manager, AnyProfile profile, CancellationToken token = {});
    // Fails unless all are safe in the cloud. One that refuses a game has a newer one: nothing here is worth keeping the user in.
    Task<> SynchronizeBeforeLogout(Manager manager, std::vector<AnyProfile> profiles, CancellationToken token);
}

// The list of this device, in step with the server's and with the copies in the cloud
class SyncProfileManager : public Shared, public ISyncProfileManager {
public:
    // All three are used without a null check and must be given.
    SyncProfileManager(std::shared_ptr<IProfileManager> manager, std::shared_ptr<Service::IProfileService> service, std::shared_ptr<ISynchronizerManager<AnyProfile>> synchronizerManager)
        : manager(std::move(manager)), service(std::move(service)), synchronizerManager(std::move(synchronizerManager)) {}
    Task<std::vector<AnyProfile>> Synchronize(CancellationToken cancellationToken, Tolerates catchException) override;
    Task<AnyProfile> Synchronize(AnyProfile profile, CancellationToken cancellationToken) override;
    Task<AnyProfile> SynchronizedCreate(std::string nickname, CancellationToken cancellationToken) override;
    bool IsGameSynchronizing(const AnyProfile& profile) const override;
    // Not part of the interface, so it is reached only through this class. A profile that the list
    // doesn't hold is refused before the server is asked.
    virtual Task<AnyProfile> SynchronizedDelete(AnyProfile profile, CancellationToken cancellationToken = {});   // with what is left of it here

    // Not a mere call to the wrapped manager: the synchronizer is removed too. A profile removed
    // from that manager directly would leave its synchronizer behind.
    bool Remove(const AnyProfile& profile) override;
    void Clear() override;
    ProfileEvent& onAdded() override { return manager->onAdded(); }
    ProfileEvent& onRemoved() override { return manager->onRemoved(); }
    ProfileEvent& onUpdated() override { return manager->onUpdated(); }
    ProfileEvent& onSelected() override { return manager->onSelected(); }
    int Capacity() const override { return manager->Capacity(); }
    AnyProfile Current() const override { return manager->Current(); }
    void SetCurrent(const AnyProfile& profile) override { manager->SetCurrent(profile); }
    void Update(const AnyProfile& profile) override { manager->Update(profile); }
    AnyProfile Get(std::string_view id) const override { return manager->Get(id); }
    const std::vector<AnyProfile>& Profiles() const override { return manager->Profiles(); }
    // Makes no synchronizer. The first Synchronize for the profile does.
    void Add(const AnyProfile& profile) override { manager->Add(profile); }
    // The synchronizers aren't told. If the list now holds other objects for the same profiles,
    // Synchronize replaces a synchronizer once it is asked for such an object.
    void SetState(std::shared_ptr<ProfileManagerState> state) override { manager->SetState(std::move(state)); }
    std::shared_ptr<ProfileManagerState> GetState() override { return manager->GetState(); }
    std::shared_ptr<IDisposable> Subscribe(const std::shared_ptr<IObserver<ProfileManagerState>>& observer) override { return manager->Subscribe(observer); }
protected:
    std::shared_ptr<IProfileManager> manager;
    std::shared_ptr<Service::IProfileService> service;
    std::shared_ptr<ISynchronizerManager<AnyProfile>> synchronizerManager;
private:
    void LetGo(const AnyProfile& profile);
    // Takes the profiles by value, as the coroutine still reads them after its waits, when the
    // manager's own list may have changed.
    Task<> SynchronizeAll(std::vector<AnyProfile> profiles, Tolerates tolerates, CancellationToken token);
};

// One synchronizer for each profile, made when it is first needed. Initializes none: who wants triggers does.
class ProfileSynchronizerManager : public SynchronizerManager<AnyProfile> {
public:
    explicit ProfileSynchronizerManager(std::shared_ptr<IProfileSynchronizerFactory> factory) : factory(std::move(factory)) {}
    // Throws if the profile already has one, and passes a failure of the factory on without adding
    // an entry.
    AnyProfileSynchronizer Create(AnyProfile profile) override;
private:
    std::shared_ptr<IProfileSynchronizerFactory> factory;
};
// Joins one synchronizer from each given factory into a composite, so the rest of the code deals
// with a single one per profile. State::OfGame relies on this form to find the game's.
class ProfileSynchronizerFactory : public IProfileSynchronizerFactory {
public:
    ProfileSynchronizerFactory(std::vector<std::shared_ptr<IProfileSynchronizerFactory>> synchronizerFactories, std::shared_ptr<IFactory<Triggers>> triggerFactory)
        : synchronizerFactories(std::move(synchronizerFactories)), triggerFactory(std::move(triggerFactory)) {}
    AnyProfileSynchronizer Create(AnyProfile profile) override;
private:
    // Their order becomes the order of the composite's children.
    std::vector<std::shared_ptr<IProfileSynchronizerFactory>> synchronizerFactories;
    std::shared_ptr<IFactory<Triggers>> triggerFactory;
};
// Reports success at once without exchanging anything, and has no triggers. As it isn't a
// composite, State::OfGame finds no game in it.
class ProfileSynchronizerStub : public SynchronizerBase<AnyProfile> {
public:
    explicit ProfileSynchronizerStub(AnyProfile profile) : SynchronizerBase(std::move(profile), {}, {true, {0, 1, 1, 1}}) {}
    std::string ToString() const override { return SynchronizerBase::ToString() + "(" + Entity()->Id() + ")"; }
protected:
    Task<SynchronizationState> SynchronizeState(SynchronizationState, int, CancellationToken) override;
};
struct ProfileSynchronizerFactoryStub : IProfileSynchronizerFactory { AnyProfileSynchronizer Create(AnyProfile profile) override { return std::make_shared<ProfileSynchronizerStub>(std::move(profile)); } };
}
