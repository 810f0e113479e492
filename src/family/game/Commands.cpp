/*
 * Carries out the commands by which the family layer moves the game between scenes, has progress
 * persisted and clears an old save folder. Scene names and the storage proxy come from the assets'
 * described fields; the session count and the hub setting come from the family manager.
 */
#include "family/game/Commands.h"
#include "creatures/services/GameExit.h"
#include "family/core/TamboroFamilyManager.h"

namespace Veltrix::Duvorov {
Task<> StartGameCommand::Execute(CancellationToken, Commands::Progress)
{
    auto* manager = Tamboro::Family::TamboroFamilyManager::Instance.get();
    if (!manager) throw Failure("there is no family that could play");
    int sessionCount = manager->Session->Data->sessionCount;
    auto scene = introSceneWithTitles;
    // Both conditions must hold: with the hub setting on, a count of 1 gives the intro scene and 2
    // the main menu; with it off, a count of 5 still gives the intro.
    if (sessionCount >= 2 && manager->Settings->showAppsHubAtStart) scene = mainMenuScene;
    Log::Info("StartGameCommand sessionCount:" + std::to_string(sessionCount) + "  scene:" + scene);
    co_await GameExit::Load(scene);
}
Task<> LoadGameSettingsMenuCommand::Execute(CancellationToken, Commands::Progress) { return GameExit::Load(scene); }
Task<> TeardownProfileMenuCommand::Execute(CancellationToken, Commands::Progress)
{
    dataStorageManagerScriptableProxy->PersistChanges();
    co_return;
}
Task<> ClearGameDataCommand::Execute(CancellationToken, Commands::Progress)
{
    Nimbal::Persistence::DataPersistence old("Nimbal_DATA/");
    for (auto& key : old.GetAllKeys()) {
        Log::Info("ClearGameDataCommand:" + key);
        old.DeleteKey(key);
    }
    co_return;
}
Task<> ClearGameDataCommandAsset::Execute(CancellationToken token, Commands::Progress progress)
{
    // Made at the first run and kept for later ones.
    if (!command) command = std::make_shared<ClearGameDataCommand>();
    return command->Execute(std::move(token), std::move(progress));
}
DESCRIBE(StartGameCommand, Commands::CommandAsset) { FIELDS(introSceneWithTitles, mainMenuScene) }
DESCRIBE(LoadGameSettingsMenuCommand, Commands::CommandAsset) { FIELDS(scene) }
DESCRIBE(TeardownProfileMenuCommand, Commands::CommandAsset) { FIELDS(dataStorageManagerScriptableProxy) }
DESCRIBE(ClearGameDataCommandAsset, Commands::CommandAsset) {}
}
