#include "creatures/world/WorldParts.h"
#include "creatures/items/BT_TetriBlock_Item.h"
#include "engine/Engine.h"

namespace Veltrix::Duvorov {
RESETS(CameraPositionner::Instance)
RESETS(GeneratorScript::Instance)

void CameraPositionner::Start()
{
    Instance = this;
    auto *camera = object().Get<Camera>();
    auto* floor = Find("Cube_Down");
    if (!camera || !floor) return;
    position = object().Position();
    position.y = floor->Position().y + 0.5f - camera->size / 7 + camera->size;
    object().SetPosition(position);
}
void ForceField::Start()
{
    auto* camera = Camera::Main();
    if (!camera || !m_BoxColliderMe) return;
    float stretch = m_BoxColliderMinMax ? m_BoxColliderMinMax->object().LocalScale().x : 1;
    if (camera->object().Position().x < object().Position().x + m_BoxColliderMe->centre.x * stretch) m_Force = -m_Force;
}
void ForceField::TriggerLasts(const Contact& c) { if (auto* body = c.object().Get<Body>()) body->AddForce(m_Force.XY()); }
SceneObject* GeneratorScript::Create(int i, float offset)
{
    if (i == 0) return nullptr;
    auto* made = Copy(m_LPrefab.at(size_t(std::abs(i)) - 1), object().Position() + Vector3{offset, 0, 0}, {}, Find("World"));
    if (i > 0) return made;
    made->Children().front()->SetLocalRotation({0, 0, 180});
    if (auto* rod = made->Below<BT_TetriBlock_Item>()) rod->m_Value = -rod->m_Value;
    return made;
}
DESCRIBE(CameraPositionner, Component) {}
DESCRIBE(ForceField, Component) { FIELDS(m_BoxColliderMinMax, m_BoxColliderMe, m_Force) }
DESCRIBE(GeneratorScript, Component) { FIELDS(m_LPrefab) }
}
