/*
 * Acts as the server's list of profiles in memory: every request first waits for the delay, then
 * works on the list as it stands by that time. An unknown id makes Find throw, which fails the
 * request.
 */
#include "cloud/profiles/ProfileService.h"
#include <algorithm>

namespace Tamboro::Profiles::Service {
ProfileServiceStub::ProfileServiceStub(std::vector<std::shared_ptr<Profile>> p, float delay) : profiles(std::move(p)), delay(delay)
{
    for (auto& profile : profiles) given.insert(profile->Id());
}
std::shared_ptr<Profile> ProfileServiceStub::Find(const std::string& id) const
{
    auto found = std::ranges::find_if(profiles, [&](auto& p) { return p->Id() == id; });
    if (found == profiles.end()) throw std::invalid_argument("This should be a status code");
    return *found;
}
Task<AnyProfile> ProfileServiceStub::Create(std::string nickname, CancellationToken token)
{
    co_await Seconds(delay, token);
    // The search starts at the number of profiles and goes up past ids already given. After 0, 1
    // and 2 with 2 deleted, the size is 2, that id is taken, and the new one is 3.
    auto id = profiles.size();
    while (!given.insert(std::to_string(id)).second) ++id;
    auto made = std::make_shared<Profile>(std::to_string(id), nickname);
    profiles.push_back(made);
    co_return made;
}
Task<AnyProfile> ProfileServiceStub::Delete(AnyProfile profile, CancellationToken token)
{
    co_await Seconds(delay, token);
    // A copy of the id, since erase_if may destroy the profile that a reference would point into.
    auto id = Find(profile->Id())->Id();
    std::erase_if(profiles, [&](auto& p) { return p->Id() == id; });
    co_return profile;
}
Task<AnyProfile> ProfileServiceStub::Update(AnyProfile profile, CancellationToken token)
{
    co_await Seconds(delay, token);
    Find(profile->Id())->SetNickname(profile->Nickname());
    co_return profile;
}
Task<AnyProfile> ProfileServiceStub::Get(std::string id, CancellationToken token)
{
    co_await Seconds(delay, token);
    co_return Find(id);
}
Task<std::vector<AnyProfile>> ProfileServiceStub::GetProfiles(CancellationToken token)
{
    co_await Seconds(delay, token);
    std::vector<AnyProfile> all;
    // Copies without metadata, whereas Create and Get hand out the held profile itself.
    for (auto& p : profiles) all.push_back(std::make_shared<Profile>(p->Id(), p->Nickname()));
    co_return all;
}
}
