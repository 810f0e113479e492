/*
 * Declares an observer that writes each profile state it hears of under one storage key.
 * Initialize restores and subscribes, OnNext stores, and Dispose ends the subscription. The storer
 * has to be owned by a shared pointer, because it subscribes itself through shared_from_this.
 */
#pragma once
#include "cloud/profiles/ProfileManager.h"
#include "framework/persistence/DataStorage.h"

namespace Tamboro::Profiles::Storage {
// Gives the stored profiles back when the app starts, and puts every change into the storage
class ProfileManagerStorer : public Shared, public IObserver<ProfileManagerState>, public IInitializable, public IDisposable {
public:
    // Profiles saved under one key are not found under another, so a change here leaves the old
    // saves behind.
    static constexpr const char* storageKey = "profileManagerState";
    struct Settings { std::string storageKey = ProfileManagerStorer::storageKey; };
    ProfileManagerStorer(std::shared_ptr<Nimbal::Persistence::IStateable<ProfileManagerState>> stateable, std::shared_ptr<IObservable<ProfileManagerState>> observable,
                         std::shared_ptr<Nimbal::Persistence::IFullDataStorage> storage, Settings settings);
    ProfileManagerStorer(const std::shared_ptr<IProfileManager>& manager, std::shared_ptr<Nimbal::Persistence::IFullDataStorage> storage);
    const std::string& StorageKey() const { return settings.storageKey; }
    void Initialize() override;
    // The exchange makes a second call, or one before Initialize, do nothing.
    void Dispose() override { if (auto s = std::exchange(subscription, nullptr)) s->Dispose(); }
    void OnNext(const std::shared_ptr<ProfileManagerState>& state) override { storage->Set(StorageKey(), state); }
    void OnError(std::exception_ptr) override { throw std::logic_error("not implemented"); }
    void OnCompleted() override { throw std::logic_error("not implemented"); }
private:
    std::shared_ptr<Nimbal::Persistence::IStateable<ProfileManagerState>> stateable;
    std::shared_ptr<IObservable<ProfileManagerState>> observable;
    std::shared_ptr<Nimbal::Persistence::IFullDataStorage> storage;
    Settings settings;
    std::shared_ptr<IDisposable> subscription;
};
}
