#pragma once
#include "framework/commands/Commands.h"
#include "framework/persistence/DataStorageManager.h"

// What the family layer has the game do
namespace Veltrix::Duvorov {
// Into the game: with its title, or straight to the menu where the apps hub comes first
class StartGameCommand : public Commands::CommandAsset {
public:
    std::string introSceneWithTitles, mainMenuScene;
    Task<> Execute(CancellationToken token, Commands::Progress progress) override;
};
// Out of the game, to one of the family's scenes
class LoadGameSettingsMenuCommand : public Commands::CommandAsset {
public:
    std::string scene;
    Task<> Execute(CancellationToken token, Commands::Progress progress) override;
};
// Before another child plays: what was won is written. The load that follows ends the former child's context.
class TeardownProfileMenuCommand : public Commands::CommandAsset {
public:
    std::shared_ptr<AccountServices::Storage::DataStorageManagerScriptableProxy> dataStorageManagerScriptableProxy;
    Task<> Execute(CancellationToken token, Commands::Progress progress) override;
};
// Deletes saves of the oldest versions
struct ClearGameDataCommand : Shared, Commands::ICommand { Task<> Execute(CancellationToken token, Commands::Progress progress) override; };
class ClearGameDataCommandAsset : public Commands::CommandAsset {
public:
    Task<> Execute(CancellationToken token, Commands::Progress progress) override;
private:
    std::shared_ptr<ClearGameDataCommand> command;
};
}
