/*
 * Ties each profile to a session whose steps are commands chosen from outside. The manager gets
 * its sessions from a factory; a session holds the commands, the transitioner for the cover and
 * the synchronizers through which it finds its profile's game.
 */
#pragma once
#include "cloud/profiles/ProfileSessions.h"
#include "cloud/profiles/ProfileSynchronizers.h"
#include "framework/commands/Commands.h"
#include "framework/scenes/Transitioners.h"

namespace Veltrix::AccountServices::Profiles {
using Tamboro::Profiles::AnyProfile;
using Tamboro::Profiles::Session::AnyPlaySession;
using Tamboro::Profiles::Session::AnySession;

// Sessions that open and leave the game by commands, behind a cover
class ProfileSessionCommandManager : public Tamboro::Profiles::Session::ProfileSessionManager {
public:
    class Session;
    using Factory = Tamboro::Synchronization::IFactory<AnyProfile, AnySession>;
    // Begin is called in this body and not by the base constructor, because only here is factory
    // set and does a virtual call reach the CreateProfileContext below.
    ProfileSessionCommandManager(std::shared_ptr<Tamboro::Profiles::IProfileManager> profileManager, std::shared_ptr<Factory> factory)
        : ProfileSessionManager(std::move(profileManager)), factory(std::move(factory)) { Begin(); }
protected:
    AnySession CreateProfileContext(const AnyProfile& profile) override { return factory->Create(profile); }
private:
    std::shared_ptr<Factory> factory;
};
class ProfileSessionCommandManager::Session : public Tamboro::Profiles::Session::ProfileSession {
public:
    using Command = std::shared_ptr<Veltrix::Commands::ICommand>;
    // Only tearDown may be empty, as it is tested before use. The other three are executed without
    // a test, so each must be set before its step is asked for.
    struct Settings { Command start, reload, quit, tearDown; bool transitionEnabled = true; };
    using Synchronizers = std::shared_ptr<Tamboro::Synchronization::ISynchronizerManager<AnyProfile>>;
    Session(AnyProfile profile, Settings settings, std::shared_ptr<Transitions::ITransitioner> transitioner, Synchronizers synchronizers)
        : ProfileSession(std::move(profile)), transitioner(std::move(transitioner)), settings(std::move(settings)), synchronizers(std::move(synchronizers)) {}
    Task<AnyPlaySession> Start() override;
    Task<AnyPlaySession> Reload() override;
    Task<AnyPlaySession> Quit() override;
    Task<AnyPlaySession> TearDown() override;
private:
    using AnySynchronizer = Tamboro::Synchronization::AnySynchronizer;
    static constexpr float longestWait = 3;                // seconds, until it is known whether another tablet has sent a newer game
    // Throws InvalidOperation if nothing is being played; called first, so Reload and Quit then
    // change nothing.
    void NeedPlaySession() const;
    Task<> Begin(Command command);
    // Used by Start alone; Reload goes straight to Begin and doesn't wait for the cloud.
    Task<> BeginWithNewest(Command command);
    Task<> TakeLate(AnySynchronizer game);
    // Looked up afresh at each call, which is how TakeLate notices that the synchronizer was
    // exchanged. The result may be null, and BeginWithNewest then starts without waiting.
    auto Game() const { return Tamboro::Profiles::Synchronization::State::OfGame(*synchronizers, Profile()); }
    Task<> BehindCover(std::function<Task<>(CancellationToken)> work);
    std::shared_ptr<Transitions::ITransitioner> transitioner;
    Settings settings;
    Synchronizers synchronizers;
};
}
