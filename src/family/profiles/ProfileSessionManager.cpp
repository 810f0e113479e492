/*
 * Runs a session's steps as awaited commands and keeps the play session in order around them:
 * Setup comes before the start command, Resume before and Setup after the reload command, and the
 * play session is dropped after the quit command. A command that throws ends its step there, so
 * what follows it isn't done.
 */
#include "family/profiles/ProfileSessionManager.h"

namespace TamboroFamily::Profiles {
ProfileSessionManager::ProfileSessionManager(std::shared_ptr<Tamboro::Profiles::IProfileManager> profileManager, AnyCommand startProfile, AnyCommand quitProfile, AnyCommand reloadProfile, AnyCommand teardownProfile)
    : Tamboro::Profiles::Session::ProfileSessionManager(std::move(profileManager)), startProfile(std::move(startProfile)), quitProfile(std::move(quitProfile)), reloadProfile(std::move(reloadProfile)),
      teardownProfile(std::move(teardownProfile))
{
    // Stands here and not in the base's constructor: while that one runs, a virtual call can't
    // reach the CreateProfileContext below, and the commands aren't stored yet.
    Begin();
}
AnySession ProfileSessionManager::CreateProfileContext(const AnyProfile& profile) { return std::make_shared<Session>(profile, startProfile, quitProfile, reloadProfile, teardownProfile); }

Task<AnyPlaySession> ProfileSessionManager::Session::Start()
{
    Setup();
    // Taken before the command runs, so the answer is this play session even if the command
    // changes the current one.
    auto started = PlaySession();
    co_await start->Execute();
    co_return started;
}
Task<AnyPlaySession> ProfileSessionManager::Session::Reload()
{
    if (!PlaySession()) throw Failure("no play session");
    PlaySession()->Resume();                               // the game that opens asks who plays
    co_await reload->Execute();
    Setup();
    co_return PlaySession();
}
Task<AnyPlaySession> ProfileSessionManager::Session::Quit()
{
    co_await quit->Execute();
    auto ended = PlaySession();
    // Only now, so the play session is still set while the quit command runs, and stays set if
    // that throws.
    SetPlaySession(nullptr);
    co_return ended;
}
Task<AnyPlaySession> ProfileSessionManager::Session::TearDown()
{
    if (teardown) co_await teardown->Execute();
    co_return co_await ProfileSession::TearDown();
}
}
