#pragma once
#include "cloud/profiles/Observers.h"
#include "cloud/profiles/Profile.h"
#include "framework/persistence/IStateable.h"

namespace Tamboro::Profiles {
namespace Storage {
// All profiles at one moment, as they are stored
struct ProfileManagerState : Record {
    std::vector<std::shared_ptr<Profile>> profiles;
    std::string current;                                   // id
    int capacity = 0;                                      // written, never read
    void OnAfterDeserialize() { std::erase(profiles, nullptr); }
};
}
using Storage::ProfileManagerState;

// The profiles of this device, and which one is current. Refusals are `ProfileException`s.
struct IProfileManager : Nimbal::Persistence::IStateable<ProfileManagerState>, IObservable<ProfileManagerState> {
    virtual ProfileEvent& onAdded() = 0;
    virtual ProfileEvent& onRemoved() = 0;
    virtual ProfileEvent& onUpdated() = 0;
    virtual ProfileEvent& onSelected() = 0;
    virtual int Capacity() const = 0;
    virtual AnyProfile Current() const = 0;                // or null
    virtual void SetCurrent(const AnyProfile& profile) = 0;            // one that is held
    virtual void Update(const AnyProfile& profile) = 0;    // tells that its data changed
    virtual AnyProfile Get(std::string_view id) const = 0; // or null

    virtual const std::vector<AnyProfile>& Profiles() const = 0;       // in the order added
    virtual void Add(const AnyProfile& profile) = 0;
    virtual bool Remove(const AnyProfile& profile) = 0;
    virtual void Clear() = 0;                              // raises no `onRemoved`
    int Count() const { return int(Profiles().size()); }
    bool Contains(const AnyProfile& profile) const { return profile && Get(profile->Id()); }
};
namespace IProfileManagerExtensions {
    inline void AddAndSelect(IProfileManager& manager, const AnyProfile& profile) { manager.Add(profile); manager.SetCurrent(profile); }
}

class ProfileManager final : public Shared, public IProfileManager {
public:
    static constexpr int DefaultCapacity = 10;
    ProfileManager() = default;                            // without room
    explicit ProfileManager(int capacity) : capacity(capacity) {}
    explicit ProfileManager(std::vector<AnyProfile> profiles) : profiles(std::move(profiles)), capacity(Count()) {}
    ProfileEvent& onAdded() override { return added; }
    ProfileEvent& onRemoved() override { return removed; }
    ProfileEvent& onUpdated() override { return updated; }
    ProfileEvent& onSelected() override { return selected; }
    int Capacity() const override { return capacity; }
    AnyProfile Current() const override { return Get(current); }
    void SetCurrent(const AnyProfile& profile) override;
    void Update(const AnyProfile& profile) override;
    AnyProfile Get(std::string_view id) const override;
    const std::vector<AnyProfile>& Profiles() const override { return profiles; }
    void Add(const AnyProfile& profile) override;
    bool Remove(const AnyProfile& profile) override;
    void Clear() override;
    // Puts the profiles themselves in place; nobody is told. There is always room for them.
    void SetState(std::shared_ptr<ProfileManagerState> state) override;
    std::shared_ptr<ProfileManagerState> GetState() override;
    std::shared_ptr<IDisposable> Subscribe(const std::shared_ptr<IObserver<ProfileManagerState>>& observer) override;  // hears the present state at once
private:
    void Demand(const AnyProfile& profile, const char* refusal) const;
    void Notify() { if (observers.Any()) observers.Tell(GetState()); }
    std::vector<AnyProfile> profiles;
    int capacity = 0;
    std::string current;
    ProfileEvent added, removed, updated, selected;
    Observers<ProfileManagerState> observers;
};
}
