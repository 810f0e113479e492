/*
 * Loads the scene that belongs to the start or the end of a profile's play. Starting picks between
 * two scenes by how many starts have succeeded, and quitting picks by user type.
 */
#include "account/game/ProfileSessionCommands.h"
#include "cloud/profiles/ProfileManager.h"
#include "creatures/services/GameExit.h"
#include "shell/layers/AccountContracts.h"

namespace Veltrix::Duvorov {
Task<> ProfileSessionStartCommand::Execute(CancellationToken, Commands::Progress)
{
    if (!Scenes::AppServices()->Get<Tamboro::Profiles::IProfileManager>()->Current()) throw Cancelled();   // refused while the cover closed
    auto& scene = count == 0 ? firsTimeScene : otherTimeScene;
    co_await GameExit::Load(scene);
    // Counted only after the load has finished, so a load that throws leaves count at 0 and the
    // next try still opens firsTimeScene.
    ++count;
}
Task<> ProfileQuitCommand::Execute(CancellationToken, Commands::Progress)
{
    using namespace AccountServices::Login;
    // Read before the load starts, so the choice rests on the user type at the moment of quitting.
    bool teaches = Scenes::AppServices()->Get<IUserTypeManager>()->UserType() == Controllers::UserType::Teacher;
    return GameExit::Load(teaches ? "MainMenu" : "ScLoginAccess");
}
DESCRIBE(ProfileSessionStartCommand, Commands::CommandAsset) { FIELDS(firsTimeScene, otherTimeScene) }
DESCRIBE(ProfileQuitCommand, Commands::CommandAsset) {}
}
