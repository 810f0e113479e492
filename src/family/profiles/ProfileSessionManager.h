/*
 * Declares a session manager that passes the same four commands to each session it makes, in
 * CreateProfileContext. A session awaits the command that belongs to the step it is told to take;
 * the command objects are shared by all the sessions, so anything a command remembers is shared
 * too.
 */
#pragma once
#include "cloud/profiles/ProfileSessions.h"
#include "framework/commands/Commands.h"

namespace TamboroFamily::Profiles {
using namespace Tamboro::Profiles::Session;
using Tamboro::Profiles::AnyProfile;
using AnyCommand = std::shared_ptr<Veltrix::Commands::ICommand>;

// Sessions whose steps are commands of the game
class ProfileSessionManager : public Tamboro::Profiles::Session::ProfileSessionManager {
public:
    ProfileSessionManager(std::shared_ptr<Tamboro::Profiles::IProfileManager> profileManager, AnyCommand startProfile, AnyCommand quitProfile, AnyCommand reloadProfile, AnyCommand teardownProfile);
    class Session : public ProfileSession {
    public:
        // Start, quit and reload are used without a check and must be given.
        Session(AnyProfile profile, AnyCommand start, AnyCommand quit, AnyCommand reload, AnyCommand teardown)
            : ProfileSession(std::move(profile)), start(std::move(start)), quit(std::move(quit)), reload(std::move(reload)), teardown(std::move(teardown)) {}
        Task<AnyPlaySession> Start() override;             // plays already when its command runs
        Task<AnyPlaySession> Reload() override;
        Task<AnyPlaySession> Quit() override;
        // The command comes first, if there is one, and then the base's own teardown in either
        // case.
        Task<AnyPlaySession> TearDown() override;
    private:
        AnyCommand start, quit, reload, teardown;          // the last may be none
    };
protected:
    AnySession CreateProfileContext(const AnyProfile& profile) override;
private:
    AnyCommand startProfile, quitProfile, reloadProfile, teardownProfile;
};
}
