/*
 * Writes each state that the observable announces to the store, as JSON, with the account's id in
 * a second entry. Initialize must load before it subscribes: the subscription is told the current
 * state at once and saves it, so the other order would overwrite the stored children before they
 * were read. It also needs this object to be held by a shared_ptr, since it hands a share to the
 * observable. Dispose ends the saving.
 */
#pragma once
#include "cloud/profiles/ProfileManager.h"
#include "framework/persistence/DataStorage.h"

namespace TamboroFamily::Profiles {
using Tamboro::Profiles::ProfileManagerState;

// Keeps the list of children in the family's store, from start to start, with the account that they belong to
class ProfileManagerStorer : public Shared, public Tamboro::Profiles::IObserver<ProfileManagerState>, public IInitializable, public IDisposable {
public:
    // One object may serve as both stateable and observable, as the installer does it. Without an
    // account function the owner is never compared.
    ProfileManagerStorer(std::string storageKey, std::shared_ptr<Nimbal::Persistence::IStateable<ProfileManagerState>> stateable,
                         std::shared_ptr<Tamboro::Profiles::IObservable<ProfileManagerState>> observable, std::shared_ptr<Nimbal::Persistence::IDataStorage> storage,
                         std::function<std::string()> account = [] { return std::string(); })
        : storageKey(std::move(storageKey)), stateable(std::move(stateable)), observable(std::move(observable)), storage(std::move(storage)), account(std::move(account)) {}
    void Initialize() override;
    void Load();                                           // a damaged entry counts as none: the service has the list
    void Save(const ProfileManagerState& state);
    void Save() { Save(*stateable->GetState()); }
    void OnNext(const std::shared_ptr<ProfileManagerState>& state) override { Save(*state); }
    void OnError(std::exception_ptr) override { throw std::logic_error("not implemented"); }
    void OnCompleted() override { throw std::logic_error("not implemented"); }
    // The field is emptied first, so a second call finds null and does nothing.
    void Dispose() override { if (auto s = std::exchange(subscription, nullptr)) s->Dispose(); }
private:
    // With owner "a" and account "b" it is true and Load leaves the list alone; with either of
    // them empty it is false and the list is loaded.
    bool IsAnothers() const;
    std::string OwnerKey() const { return storageKey + "Owner"; }
    std::string storageKey;
    std::shared_ptr<Nimbal::Persistence::IStateable<ProfileManagerState>> stateable;
    std::shared_ptr<Tamboro::Profiles::IObservable<ProfileManagerState>> observable;
    std::shared_ptr<Nimbal::Persistence::IDataStorage> storage;
    std::function<std::string()> account;                  // "" while nobody knows it
    std::shared_ptr<IDisposable> subscription;
};
}
