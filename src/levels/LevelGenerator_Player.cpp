/*
 * Plays the catalogue one level per scene load. Start() moves the shared Index on to the next
 * written level and runs its script, and Next() raises Index and loads the scene again. Index
 * lives in LevelGenerator and so outlasts the scene; past the last item, Frame() leads to the
 * menu.
 */
#include "levels/LevelGenerator_Player.h"
#include "creatures/services/ScLoading.h"
#include "engine/Engine.h"
#include "engine/base/Log.h"
#include "levels/LevelGenerator.h"
#include "levels/catalogue/LevelBrowser.h"

namespace Veltrix::Duvorov::Core::GameDesign {
RESETS(LevelGenerator_Player::Instance)

void LevelGenerator_Player::Start()
{
    Instance = this;
    auto& levels = LevelGenerator::Instance();
    // Must come before the script runs, since its numbers and receptors are made through this
    // scene's services.
    levels.m_NSDS = FindFirst<NumSceneDirectoryServices>();
    Log::Info(std::to_string(levels.GetNbItems()));
    Log::Info("current " + std::to_string(levels.Index));
    // Checked before each look at the current level, because reading an item past the end throws.
    auto inside = [&] { return levels.Index >= 0 && levels.Index < levels.GetNbItems(); };
    while (inside() && !levels.GetCurrentLevel()) ++levels.Index;      // titles, folders, scenes, and what is not written yet
    m_IsOver = !inside();
    if (m_IsOver) return;
    ScIntroScript::LastPlayed = levels.GetCurrentItemName();
    ScIntroScript::LastPlayedIndex = levels.Index;
    levels.GetCurrentLevel()();
}
// Scenes don't change while the loading screen still shows
void LevelGenerator_Player::Frame() { if (m_IsOver && !ScLoading::loader) ScLoading::LoadScene("ScMenuProf"); }
void LevelGenerator_Player::Next()
{
    // Without this a second tap during loading would raise Index again and skip a level.
    if (ScLoading::loader || m_IsOver) return;             // a second tap
    ++LevelGenerator::Instance().Index;
    Replay();
}
void LevelGenerator_Player::Replay() { ScLoading::LoadScene("ScTest_Template"); }
DESCRIBE(LevelGenerator_Player, Component) { METHOD(Next) METHOD(Replay) }
}
