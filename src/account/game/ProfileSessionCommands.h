#pragma once
#include "framework/commands/Commands.h"
#include "framework/scenes/SceneField.h"

// What the play sessions of the school's profiles run
namespace Veltrix::Duvorov {
// Opens the game for the profile that plays now: with the title the first time in a run
struct ProfileSessionStartCommand : Commands::CommandAsset {
    SceneFieldUtility::SceneField firsTimeScene, otherTimeScene;
    int count = 0;
    Task<> Execute(CancellationToken token = {}, Commands::Progress progress = nullptr) override;
};
// The child stops playing: the login follows, or the teacher's menu
struct ProfileQuitCommand : Commands::CommandAsset {
    Task<> Execute(CancellationToken token = {}, Commands::Progress progress = nullptr) override;
};
}
