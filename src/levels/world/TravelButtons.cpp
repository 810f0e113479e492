/*
 * Opens the scene named in m_ToOpen with a step of 0, so the journey through the rooms stays where
 * it is. A button standing in the world waits until the finger lifts and opens only if it moved
 * less than half a unit; others open at the press or with the back key.
 */
#include "levels/world/TravelButtons.h"
#include "engine/drawing/Camera.h"
#include "foundation/touch/IHasBackKey.h"
#include "levels/world/MapLoader.h"

namespace Veltrix::Duvorov::Core::Menus::Interface {
Vector2 BT_OpenScene::FingerPoint() const { return Camera::Main()->ScreenToWorld(GetMyTouchPosition()).XY(); }
void BT_OpenScene::Open() const
{
    MapLoader::NextScene = m_ToOpen;
    MapLoader::ExitScene(0);
}
void BT_OpenScene::OnTouchDown()
{
    Touchable::OnTouchDown();
    pressedAt = FingerPoint();
    if (!m_Stands) Open();
}
void BT_OpenScene::OnTouchUp()
{
    bool isTap = Distance(FingerPoint(), pressedAt) < 0.5f;
    Touchable::OnTouchUp();
    if (m_Stands && isTap) Open();
}
void BT_OpenScene::Frame()
{
    Touchable::Frame();
    if (!m_Stands && Input::KeyWentDown(Key::Escape) && !IHasBackKey::IsAnyOpen()) Open();
}
DESCRIBE(BT_OpenScene, Touchable) { FIELDS(m_ToOpen, m_Stands) }
}
