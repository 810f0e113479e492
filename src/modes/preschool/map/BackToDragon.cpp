/*
 * Points the way out of a scene back to the dragon's scene if the player came from there, directly
 * or through other such places.
 */
#include "modes/preschool/map/BackToDragon.h"
#include "creatures/services/ScLoading.h"
#include "engine/Engine.h"
#include "levels/world/TravelButtons.h"
#include "modes/preschool/saves/ScMenuSave.h"

namespace Veltrix::Duvorov::Core::Menus::Interface::Map {
RESETS(BackToDragon::m_Place)
RESETS(BackToDragon::m_FromDragon)
void BackToDragon::Created()
{
    static const std::string dragon = "ScPreSchool_Dragon";
    auto& left = ScLoading::sceneLeft;
    // Must run before m_Place is overwritten below, as it compares the scene just left with the
    // previous place.
    m_FromDragon = left == dragon || (m_FromDragon && left == m_Place);            // also from one such place to the next
    m_Place = object().InScene() ? object().InScene()->name : "";
    if (auto* way = object().Get<BT_OpenScene>(); way && m_FromDragon && Save::ScMenuSave::m_CurrentSaveTarget != -1) way->m_ToOpen = dragon;
}
DESCRIBE(BackToDragon, Component) {}
}
