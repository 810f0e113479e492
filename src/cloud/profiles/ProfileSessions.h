#pragma once
#include "cloud/profiles/ProfileManager.h"
#include "cloud/sync/IFactory.h"
#include "engine/base/Clock.h"
#include "engine/base/DateTime.h"
#include <set>

// Who plays, and for how long
namespace Tamboro::Profiles::Session {
struct IProfilePlaySession {
    virtual ~IProfilePlaySession() = default;
    virtual bool IsPlaying() const = 0;                    // not while it is paused
    virtual void Pause() = 0;
    virtual void Resume() = 0;
    virtual void End() = 0;
};
using AnyPlaySession = std::shared_ptr<IProfilePlaySession>;

// Measures the time played, from its making on
class ProfilePlaySession : public IProfilePlaySession {
public:
    explicit ProfilePlaySession(AnyProfile profile) : Profile(std::move(profile)), StartDateTime(DateTime::UtcNow()) { Stopwatch.Start(); }
    const AnyProfile Profile;
    const DateTime StartDateTime;
    DateTime EndDateTime;
    ::Stopwatch Stopwatch;
    bool IsPlaying() const override { return Stopwatch.IsRunning(); }
    void Pause() override { Stopwatch.Stop(); }
    void Resume() override { Stopwatch.Start(); }
    void End() override { Stopwatch.Stop(); EndDateTime = DateTime::UtcNow(); }
};

// Starts, reloads and ends the game of one profile
struct IProfileSession {
    virtual ~IProfileSession() = default;
    virtual const AnyProfile& Profile() const = 0;
    virtual const AnyPlaySession& PlaySession() const = 0; // null while the profile does not play
    virtual Task<AnyPlaySession> Start() = 0;
    virtual Task<AnyPlaySession> Reload() = 0;
    virtual Task<AnyPlaySession> Quit() = 0;               // answers the one that ended
    virtual Task<AnyPlaySession> TearDown() = 0;           // lets go of the play session without ending it
    virtual void Setup() = 0;
};
using AnySession = std::shared_ptr<IProfileSession>;
namespace IProfileSessionExtensions {
    inline bool IsPlaying(const IProfileSession& session) { return session.PlaySession() && session.PlaySession()->IsPlaying(); }
}
class ProfileSession : public Shared, public IProfileSession {
public:
    const AnyProfile& Profile() const override { return profile; }
    const AnyPlaySession& PlaySession() const override { return playSession; }
    void Setup() override { playSession = std::make_shared<ProfilePlaySession>(profile); }
    Task<AnyPlaySession> TearDown() override;
protected:
    explicit ProfileSession(AnyProfile profile) : profile(std::move(profile)) {}
    void SetPlaySession(AnyPlaySession session) { playSession = std::move(session); }
private:
    AnyProfile profile;
    AnyPlaySession playSession;
};

struct IProfileSessionManager : Tamboro::Synchronization::IFactory<AnyProfile, AnySession>, IDisposable { virtual std::vector<AnySession> Sessions() const = 0; };

// One session for each profile of a profile manager, as long as that holds it
class ProfileSessionManager : public Shared, public IProfileSessionManager {
public:
    std::vector<AnySession> Sessions() const override;
    AnySession Create(AnyProfile profile) override;        // fails when there is one
    void Remove(const AnyProfile& profile);
    void Dispose() override;
protected:
    explicit ProfileSessionManager(std::shared_ptr<IProfileManager> profileManager) : profileManager(std::move(profileManager)) {}
    void Begin();                                          // called by the constructor of the class that makes the sessions
    virtual AnySession CreateProfileContext(const AnyProfile& profile) = 0;        // and nothing else
private:
    struct Follower;
    void Follow(const ProfileManagerState& state);
    std::shared_ptr<IProfileManager> profileManager;
    TextMap<AnySession> map;                               // by profile id
    std::set<std::string> held;                            // ids that the profile manager had
    Subscriptions listening;
    std::shared_ptr<Follower> follower;
    std::shared_ptr<IDisposable> following;
};
namespace IProfileSessionManagerExtensions {
    AnySession GetCurrent(const IProfileSessionManager& manager);      // the one that plays, or null
    bool TryGet(const IProfileSessionManager& manager, const AnyProfile& profile, AnySession& session);
    AnySession GetOrCreate(IProfileSessionManager& manager, const AnyProfile& profile);
    bool IsPlaying(const IProfileSessionManager& manager, const AnyProfile& profile);
    Task<AnyPlaySession> Start(std::shared_ptr<IProfileSessionManager> manager, AnyProfile profile);       // nobody else plays then
    Task<AnyPlaySession> Quit(IProfileSessionManager& manager, const AnyProfile& profile);
}

// Sessions that start no game
class ProfileSessionManagerStub : public ProfileSessionManager {
public:
    explicit ProfileSessionManagerStub(std::shared_ptr<IProfileManager> profileManager) : ProfileSessionManager(std::move(profileManager)) { Begin(); }
    class Session : public ProfileSession {
    public:
        explicit Session(AnyProfile profile) : ProfileSession(std::move(profile)), id(nextId++) {}
        Task<AnyPlaySession> Start() override;
        Task<AnyPlaySession> Reload() override { return Start(); }
        Task<AnyPlaySession> Quit() override;
        std::string ToString() const { return "Session(" + std::to_string(id) + ", " + Profile()->ToString(); }
        static inline int nextId = 0;
        const int id;
    };
protected:
    AnySession CreateProfileContext(const AnyProfile& profile) override { return std::make_shared<Session>(profile); }
};
}
