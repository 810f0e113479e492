/*
 * Keeps one session for each profile and follows the profile manager in two ways: its events
 * create and remove sessions one by one, and its states reveal profiles that left through Clear,
 * which raises no event. The extension functions search these sessions by profile id and start or
 * quit play through them. Start tears down the play sessions of all before it starts the wanted
 * one.
 */
#include "cloud/profiles/ProfileSessions.h"
#include "engine/Engine.h"
#include "framework/persistence/DataStorage.h"

namespace Tamboro::Profiles::Session {
using Nimbal::Persistence::InvalidOperation;
RESETS(ProfileSessionManagerStub::Session::nextId)

Task<AnyPlaySession> ProfileSession::TearDown() { co_return std::exchange(playSession, nullptr); }

// ---- one for each profile -----------------------------------------------------------------------------------
// A cleared manager raises no removals: its states tell who has left
struct ProfileSessionManager::Follower : IObserver<ProfileManagerState> {
    explicit Follower(ProfileSessionManager& owner) : owner(owner) {}
    void OnNext(const std::shared_ptr<ProfileManagerState>& state) override { owner.Follow(*state); }
    void OnError(std::exception_ptr) override {}
    void OnCompleted() override {}
    ProfileSessionManager& owner;
};
// Cannot run in the base constructor, because the loop below calls CreateProfileContext, which is
// pure virtual there.
void ProfileSessionManager::Begin()
{
    // GetOrCreate rather than Create, which would throw for a session made before its profile was
    // added.
    listening += profileManager->onAdded() += [this](const AnyProfile& p) { IProfileSessionManagerExtensions::GetOrCreate(*this, p); };
    listening += profileManager->onRemoved() += [this](const AnyProfile& p) { if (map.Has(p->Id())) Remove(p); };
    for (auto& p : profileManager->Profiles()) Create(p);
    // The manager's list holds its observers weakly, so this member keeps the follower alive.
    follower = std::make_shared<Follower>(*this);
    following = profileManager->Subscribe(follower);
}
void ProfileSessionManager::Follow(const ProfileManagerState& state)
{
    std::set<std::string> now;
    for (auto& p : state.profiles) now.insert(p->Id());
    // Only ids that were held before can leave. With 1 and 2 held and a state of 2 and 3, session
    // 1 goes; a session made for 4, never held, stays.
    for (auto& id : held) if (!now.contains(id)) map.Remove(id);       // a session may also stand before its profile
    held = std::move(now);
}
void ProfileSessionManager::Dispose()
{
    listening.Clear();
    if (auto f = std::exchange(following, nullptr)) f->Dispose();
    follower = nullptr;
    map.clear();
}
std::vector<AnySession> ProfileSessionManager::Sessions() const
{
    std::vector<AnySession> sessions;
    for (auto& [id, session] : map) sessions.push_back(session);
    return sessions;
}
AnySession ProfileSessionManager::Create(AnyProfile profile)
{
    if (map.Has(profile->Id())) throw InvalidOperation(profile->ToString() + " already added");
    // Made before the map is touched, so a failure here leaves no empty entry.
    auto session = CreateProfileContext(profile);
    map[profile->Id()] = session;
    return session;
}
void ProfileSessionManager::Remove(const AnyProfile& profile)
{
    if (!map.Remove(profile->Id())) throw InvalidOperation(profile->ToString() + " not added");
}

// ---- who plays ----------------------------------------------------------------------------------------------
namespace IProfileSessionManagerExtensions {
    using IProfileSessionExtensions::IsPlaying;
    AnySession GetCurrent(const IProfileSessionManager& manager)
    {
        // A paused play session does not count, so the answer is null while the one who plays has
        // paused.
        for (auto& s : manager.Sessions()) if (IsPlaying(*s)) return s;
        return nullptr;
    }
    bool TryGet(const IProfileSessionManager& manager, const AnyProfile& profile, AnySession& session)
    {
        for (auto& s : manager.Sessions()) if (s->Profile()->Equals(*profile)) { session = s; return true; }
        return false;
    }
    AnySession GetOrCreate(IProfileSessionManager& manager, const AnyProfile& profile)
    {
        AnySession session;
        return TryGet(manager, profile, session) ? session : manager.Create(profile);
    }
    bool IsPlaying(const IProfileSessionManager& manager, const AnyProfile& profile)
    {
        AnySession session;
        return TryGet(manager, profile, session) && IsPlaying(*session);
    }
    Task<AnyPlaySession> Start(std::shared_ptr<IProfileSessionManager> manager, AnyProfile profile)
    {
        // The list is a copy, so it stays valid if sessions come or go during the waits.
        auto sessions = manager->Sessions();
        for (auto& s : sessions) co_await s->TearDown();
        auto session = GetOrCreate(*manager, profile);
        co_return co_await session->Start();
    }
    Task<AnyPlaySession> Quit(IProfileSessionManager& manager, const AnyProfile& profile) { return GetOrCreate(manager, profile)->Quit(); }
}

// ---- without a game -----------------------------------------------------------------------------------------
Task<AnyPlaySession> ProfileSessionManagerStub::Session::Start()
{
    Setup();
    co_return PlaySession();
}
Task<AnyPlaySession> ProfileSessionManagerStub::Session::Quit()
{
    // Copied, because PlaySession gives a reference to the member that is set to null below.
    auto ended = PlaySession();
    if (ended) ended->End();
    SetPlaySession(nullptr);
    co_return ended;
}
}
