#include "levels/world/TravelButtons.h"
#include "engine/device/Input.h"
#include "levels/world/MapLoader.h"

namespace Veltrix::Duvorov::Core::Menus::Interface {
void BT_OpenScene::PointerDown()
{
    MapLoader::NextScene = m_ToOpen;
    MapLoader::ExitScene(0);
}
void BT_OpenScene::Frame() { if (Input::KeyWentDown(Key::Escape)) PointerDown(); }
DESCRIBE(BT_OpenScene, Component) { FIELDS(m_ToOpen) }
}
