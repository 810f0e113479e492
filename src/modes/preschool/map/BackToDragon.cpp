#include "modes/preschool/map/BackToDragon.h"
#include "levels/world/TravelButtons.h"
#include "modes/preschool/saves/ScMenuSave.h"

namespace Veltrix::Duvorov::Core::Menus::Interface::Map {
void BackToDragon::Created() { if (auto* way = object().Get<BT_OpenScene>(); way && Save::ScMenuSave::m_CurrentSaveTarget != -1) way->m_ToOpen = "ScPreSchool_Dragon"; }
DESCRIBE(BackToDragon, Component) {}
}
