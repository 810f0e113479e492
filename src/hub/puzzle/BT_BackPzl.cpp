/*
 * Leaves the puzzle for the scene that fits the mode, by touch or by the Escape key. Leaving
 * reports the current level as failed and clears its name before the next scene is loaded.
 */
#include "creatures/services/ScLoading.h"
#include "engine/device/Input.h"
#include "engine/objects/Scenes.h"
#include "foundation/touch/IHasBackKey.h"
#include "hub/curtain/BT_Tirette.h"
#include "hub/list/BT_LaunchPuzzle.h"
#include "hub/puzzle/ScPuzzle.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov::Core::Menus::Interface {
void BT_BackPzl::Created()
{
    if (!ScPuzzle::m_EditorMode) return;
    if (m_GUIAnchor) m_GUIAnchor->SetOn(true);
    if (m_CamOrtho) m_CamOrtho->SetOn(true);
    object().SetParent(nullptr);
}
void BT_BackPzl::OnTouchDown()
{
    Touchable::OnTouchDown();
    if (auto* reports = ProfileContextManager::Reports()) reports->FailCurrentLevel();
    Puzzle::BT_LaunchPuzzle::CurrentLevel = "";
    // Editor mode wins over whichever scene is active.
    ScLoading::LoadScene(ScPuzzle::m_EditorMode ? "ScPuzzleSettings" : Scenes::IsActive("ScQuizz") ? "ScNurtlet" : "ScIntroPuzzle");
}
void BT_BackPzl::ManualUpdate()
{
    if (!Input::KeyWentDown(Key::Escape) || IHasBackKey::IsAnyOpen()) return;
    auto* curtain = Puzzle::BT_Tirette::Instance.get();
    // A curtain that isn't up takes the key for itself: the first press sends it up, and a press
    // once it is there leaves.
    if (!curtain || curtain->m_State == IBT_Tirette::State::Up) OnTouchDown();
    else curtain->SetState(IBT_Tirette::State::Up);
}
DESCRIBE(BT_BackPzl, Touchable) { FIELDS(m_GUIAnchor, m_CamOrtho) }
}
