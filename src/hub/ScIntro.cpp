/*
 * Readies the intro scene: portrait orientations, the puzzle editor mode off, and the player's
 * name in its label.
 */
#include "hub/ScIntro.h"
#include "creatures/services/ScLoading.h"
#include "hub/puzzle/ScPuzzle.h"
#include "shell/ProfileContextManager.h"
#include "shell/texts/TextManager.h"

namespace Veltrix::Duvorov::Core::Menus {
void ScIntro::Created()
{
    BaseStart();
    ScUtil::SetAllowedOrientations(ScLoading::ORIENTATIONS_PORTRAITS);
    ScPuzzle::m_EditorMode = false;
}
void ScIntro::Frame()
{
    auto* status = ProfileContextManager::Status();
    // first is cleared before the other two are tested, so the name is tried on the first frame
    // only.
    if (!std::exchange(first, false) || !m_PlayerNameText || !status) return;
    m_PlayerNameText->text = Services().Get<Localization::TextManager>()->Get("Intro.Player", status->PlayerName());
}
DESCRIBE(ScIntro, Component) { FIELDS(m_PlayerNameText) }
}
