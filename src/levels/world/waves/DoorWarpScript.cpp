/*
 * Leaving by a door keeps its name in a static, where the doors of the next scene can read it. On
 * start, the door with that name moves the camera to its own x, and height and depth stay.
 */
#include "levels/world/waves/DoorWarpScript.h"
#include "engine/Engine.h"
#include "engine/drawing/Camera.h"
#include "levels/world/MapLoader.h"
#include "sandbox/basket/Basket.h"

namespace Veltrix::Duvorov::Core::GameDesign {
RESETS(DoorWarpScript::CurrentDoor)

void DoorWarpScript::Leave()
{
    CurrentDoor = m_DoorName;
    MapLoader::NextScene = m_SceneToOpen;
    MapLoader::ExitScene(1);
}
void DoorWarpScript::Start()
{
    auto* camera = Camera::Main();
    if (m_DoorName.empty() || m_DoorName != CurrentDoor || !camera) return;
    float x = object().Position().x;
    // A mark that isn't there sets no limit.
    if (auto* min = Find("World/Min")) x = std::max(x, min->Position().x);
    if (auto* max = Find("World/Max")) x = std::min(x, max->Position().x);
    auto at = camera->object().Position();
    camera->object().SetPosition({x, at.y, at.z});
    Basket::StartScene();
}
DESCRIBE(DoorWarpScript, Touchable) { FIELDS(m_DoorName, m_SceneToOpen) }
}
