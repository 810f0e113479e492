/*
 * Starts and quits play for whoever is logged in, and synchronizes profiles without making anybody
 * wait. The kind of user decides the way in: a pupil's current profile goes to the profile session
 * manager, while a grown-up gets the main menu. Both ways quit to the login scene.
 */
#include "account/login/UserPlaySessions.h"
#include "creatures/services/GameExit.h"

namespace Veltrix::AccountServices::UserSession {
using Duvorov::GameExit;
using Login::Controllers::UserType;

// Manager and profile are taken by value: the detached coroutine outlives its caller, so
// references could dangle.
static Task<> SynchronizeAlone(ProfileManager manager, Tamboro::Profiles::AnyProfile profile)
{
    try { co_await Quietly(manager->Synchronize(profile, CancellationToken())); }
    catch (const Tamboro::Profiles::Synchronization::ProfileSynchronizationException& e) { Log::Info(std::string("Problem while synchronizing behind the play: ") + e.what()); }
}
void SynchronizeBehind(const ProfileManager& manager, const Tamboro::Profiles::AnyProfile& profile) { Detach(SynchronizeAlone(manager, profile)); }
void FetchBehind(const ProfileManager& manager, const Tamboro::Profiles::AnyProfile& profile) { if (!manager->IsGameSynchronizing(profile)) SynchronizeBehind(manager, profile); }
// Runs over a copy, so that a change to the manager's list meanwhile can't upset the loop.
void SynchronizeBehind(const ProfileManager& manager) { for (auto& profile : std::vector(manager->Profiles())) SynchronizeBehind(manager, profile); }

Task<> BackToLogin::Quit() { return GameExit::Load("ScLoginAccess", transitioner); }
Task<> UserStudentPlaySessionManager::Start()
{
    auto profile = profileManager->Current();
    if (!profile) throw Failure("nobody is there to play");
    co_await Tamboro::Profiles::Session::IProfileSessionManagerExtensions::Start(profileSessionManager, profile);
}
Task<> UserTeacherPlaySessionManager::Start() { return GameExit::Load("MainMenu", transitioner); }
UserPlaySessionManager::Manager UserPlaySessionManager::Select() const
{
    // Asked anew at each Start and Quit, so a changed user type counts at once.
    switch (userTypeManager->UserType()) {
    case UserType::Student: return studentSessionManager;
    case UserType::Teacher:
    case UserType::Parent: return teacherSessionManager;
    }
    throw std::out_of_range("UserType");
}
}
