#include "levels/world/TravelButtons.h"
#include "engine/device/Input.h"
#include "engine/drawing/Camera.h"
#include "levels/world/MapLoader.h"

namespace Veltrix::Duvorov::Core::Menus::Interface {
static Vector2 Finger() { return Camera::Main()->ScreenToWorld(WithZ(Input::PointerPosition(), 0)).XY(); }
void BT_OpenScene::Open() const
{
    MapLoader::NextScene = m_ToOpen;
    MapLoader::ExitScene(0);
}
void BT_OpenScene::PointerDown()
{
    pressedAt = Finger();
    if (!m_Stands) Open();
}
void BT_OpenScene::PointerUp() { if (m_Stands && (Finger() - pressedAt).Length() < 0.5f) Open(); }
void BT_OpenScene::Frame() { if (!m_Stands && Input::KeyWentDown(Key::Escape)) Open(); }
DESCRIBE(BT_OpenScene, Component) { FIELDS(m_ToOpen, m_Stands) }
}
