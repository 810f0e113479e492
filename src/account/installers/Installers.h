/*
 * Names the kinds of installer by the interface each has to bind. The bases add no code; they let
 * a field accept one kind only, so that a play session installer cannot be put where a login flow
 * is expected.
 */
#pragma once
#include "account/login/IScreenFlowController.h"
#include "account/login/IUserPlaySessionManager.h"
#include "cloud/profiles/IProfileStateManager.h"
#include "cloud/profiles/ProfileSessions.h"
#include "cloud/profiles/SyncProfileManager.h"
#include "framework/persistence/DataStorageManager.h"

// What the school's layer is put together from: each installs itself and must bind its main type
namespace Veltrix::AccountServices::Installers {
using StateManagerFactory = Tamboro::Synchronization::IFactory<Tamboro::Profiles::AnyProfile, std::shared_ptr<Tamboro::Profiles::Synchronization::State::IProfileStateManager>>;

struct LoginAccessFlowController : StandaloneScriptableInstallerFor<Login::Controllers::IScreenFlowController> {};
struct UserPlaySessionScriptableInstaller : StandaloneScriptableInstallerFor<UserSession::IUserPlaySessionManager> {};
// Binds a factory and not a manager, because each profile gets a state manager of its own.
struct ProfileStateManagerScriptableInstaller : StandaloneScriptableInstallerFor<StateManagerFactory> {};
struct ProfileSessionManagerScriptableInstaller : StandaloneScriptableInstallerFor<Tamboro::Profiles::Session::IProfileSessionManager> {};
}
