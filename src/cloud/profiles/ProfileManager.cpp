/*
 * Keeps the profiles in the order added and tells of an addition, removal, update or selection
 * twice: first through the event for it, then through Notify, which hands a snapshot to the
 * observers. Refused calls throw before anything has changed. The current profile is kept as an id
 * and looked up on demand.
 */
#include "cloud/profiles/ProfileManager.h"
#include "engine/content/Types.h"

namespace Tamboro::Profiles {
// ---- lookups ------------------------------------------------------------------------------------------------
AnyProfile ProfileManager::Get(std::string_view id) const
{
    for (auto& p : profiles) if (p->Id() == id) return p;
    return nullptr;
}
void ProfileManager::Demand(const AnyProfile& profile, const char* refusal) const
{
    if (Contains(profile)) return;
    // A null profile is refused too; the exception needs one to name, so this stands in and the
    // text begins with "Profile()".
    static const AnyProfile nobody = std::make_shared<Profile>("", "");
    throw ProfileException(*(profile ? profile : nobody), refusal);
}

// ---- changes ------------------------------------------------------------------------------------------------
void ProfileManager::Add(const AnyProfile& profile)
{
    // Tested before the duplicate: adding a held profile to a full manager is refused for its
    // capacity.
    if (Count() >= capacity) throw ProfileException(*profile, "{0} would provoke an excess of capacity");
    if (Contains(profile)) throw ProfileException(*profile, "{0} has already been added");
    profiles.push_back(profile);
    added(profile);
    Notify();
}
bool ProfileManager::Remove(const AnyProfile& profile)
{
    Demand(profile, "{0} has not been added");
    auto held = profile;                                   // the caller's may stand in the list itself
    std::erase_if(profiles, [&](auto& p) { return p->Equals(*held); });
    removed(held);
    Notify();
    return true;
}
void ProfileManager::Update(const AnyProfile& profile)
{
    Demand(profile, "{0} not added");
    updated(profile);
    Notify();
}
void ProfileManager::SetCurrent(const AnyProfile& profile)
{
    Demand(profile, "{0} not added");
    if (current == profile->Id()) return;
    current = profile->Id();
    selected(profile);
    Notify();
}
void ProfileManager::Clear()
{
    profiles.clear();
    current.clear();
    Notify();
}

// ---- snapshots ----------------------------------------------------------------------------------------------
std::shared_ptr<ProfileManagerState> ProfileManager::GetState()
{
    auto state = std::make_shared<ProfileManagerState>();
    // The snapshot has its own id and nickname, but shares the metadata entries with the live
    // profile, so later changes to an entry show in it.
    for (auto& p : profiles) state->profiles.push_back(std::make_shared<Profile>(p->Id(), p->Nickname(), p->Metadata()));
    state->current = current;
    return state;
}
void ProfileManager::SetState(std::shared_ptr<ProfileManagerState> state)
{
    profiles.assign(state->profiles.begin(), state->profiles.end());
    // Only grows: a capacity of 10 becomes 12 for 12 restored profiles and stays 10 for 3.
    capacity = std::max(capacity, Count());
    current = state->current;
}
std::shared_ptr<IDisposable> ProfileManager::Subscribe(const std::shared_ptr<IObserver<ProfileManagerState>>& observer)
{
    if (observers.Add(observer)) observer->OnNext(GetState());
    return observers.Handle(observer);
}
DESCRIBE(ProfileManagerState, Record)
{
    FIELDS(profiles, current, capacity)
    AFTER_READING(OnAfterDeserialize)
}
}
