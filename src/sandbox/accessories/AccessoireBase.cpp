/*
 * Gives a small thing its physics while a separate handle, m_DgbItm, does the moving. Created
 * hooks into the handle's events: a touch takes the body out of the simulation, and letting go
 * puts it back and throws it with the speed that Frame has gathered. Start adds a thin foot on
 * which the thing can stand. Derived classes replace the reaction to the handle through Init and
 * extend the records through the _LL methods.
 */
#include "sandbox/accessories/AccessoireBase.h"
#include "creatures/world/FloorScrollScript.h"
#include "engine/content/Content.h"
#include "engine/drawing/Camera.h"

namespace Veltrix::Duvorov::Core::Furniture::Accessoire {
// ---- life -------------------------------------------------------------------------------------------------
void AccessoireBase::Created()
{
    if (!m_DgbItm) return;
    Init();
    // Hooked here and not in Init, so that a class with its own Init still pans the floor.
    m_DgbItm->m_TouchOver += [this] { PanAtTheEdge(); };
}
void AccessoireBase::Start()
{
    m_PrecPos = object().Position();
    CreateBlockOnWall();
}
void AccessoireBase::PanAtTheEdge() const
{
    auto* camera = Camera::Main();
    if (!camera) return;
    float x = camera->WorldToView(camera->ScreenToWorld(m_DgbItm->GetMyTouchPosition())).x;
    if (x < 0.05f) FloorScrollScript::move({0.15f, 0, 0}, false);
    else if (x > 0.95f) FloorScrollScript::move({-0.15f, 0, 0}, false);
}
void AccessoireBase::Init()
{
    // In the hand the first collider turns into a trigger instead of going off, so it pushes
    // nobody but can still report contacts.
    auto setSolid = [this](bool solid) { if (auto* first = object().Get<Collider>()) first->trigger = !solid; };
    m_DgbItm->m_TouchDown += [=, this] {
        SetPhysics(true, false);
        setSolid(false);
    };
    m_DgbItm->m_TouchUp += [=, this] {
        SetPhysics(false, true);
        setSolid(true);
        object().Get<Body>()->velocity = Dragable_Item::ThrowSpeed(m_InertiaCalculator);
    };
}
void AccessoireBase::Frame()
{
    m_InertiaCalculator.Add(object().Position());
    if (m_IsOrientable) Update_ChangeOrientation();
}
// The two flags are independent: a thing can hang kinematic in the hand with its listed colliders
// on, to feel what is below it.
void AccessoireBase::SetPhysics(bool kinematic, bool colliders)
{
    if (auto* body = object().Get<Body>()) {
        body->kinematic = kinematic;
        body->gravity = !kinematic;
    }
    for (auto& collider : m_LCollider) if (collider) collider->SetOn(colliders);
    if (m_ColliderStone) m_ColliderStone->SetOn(!kinematic);           // else its wearer would stand on it
}
void AccessoireBase::Update_ChangeOrientation()
{
    // Measured from call to call, so steps of up to 0.01 leave the facing as it is. scale.x is
    // replaced by 1 or -1, and a width set on this object itself would be lost.
    float way = object().Position().x - m_PrecPos.x;
    m_PrecPos = object().Position();
    if (std::fabs(way) <= 0.01f) return;
    m_Inverted = way < 0;
    auto scale = object().LocalScale();
    object().SetLocalScale({m_Inverted ? -1.f : 1.f, scale.y, scale.z});
}
void AccessoireBase::CreateBlockOnWall()
{
    if (!m_BlockOnWall) return;
    auto boxes = object().GetAll<BoxCollider>();
    // The high start value lets the lowest solid box win: a centre at 1 with a height of 3 gives 1
    // - 1.5 = -0.5.
    float bottom = boxes.empty() ? 0 : 10000;
    for (auto* box : boxes) if (!box->trigger) bottom = std::min(bottom, box->centre.y - 0.5f * box->size.y);
    auto* foot = object().Add<BoxCollider>();
    // With its centre at 2.5 and a depth of 1, the foot reaches from 2 to 3 in z.
    foot->centre = {0, bottom, 2.5f};
    foot->size = {0.2f, 0, 1};
    foot->surface = Content::Load<Surface>("Mozzles/MatMozzlesStone");
    m_ColliderStone = foot;
}

// ---- records ----------------------------------------------------------------------------------------------
bool AccessoireBase::CanConfig_LL(const IConfig* config) const { return dynamic_cast<const AccessoireBaseConfig*>(config); }
void AccessoireBase::Configure_LL(const std::shared_ptr<IConfig>& config)
{
    if (auto* root = config->RootObject.value_or("").empty() ? nullptr : Find(*config->RootObject)) object().SetParent(root);
    object().SetName(config->PrefabName.value_or(""));
    object().SetPosition(config->Position);
}
void AccessoireBase::Describe(AccessoireBaseConfig& record) const
{
    record.PrefabName = WithoutClone(object().Name());
    record.Position = object().Position();
    if (auto* parent = object().Parent()) record.RootObject = parent->Name();
}
std::shared_ptr<IConfig> AccessoireBase::GetConfig_LL() const
{
    auto record = std::make_shared<AccessoireBaseConfig>();
    Describe(*record);
    return record;
}
DESCRIBE(AccessoireBaseConfig, IConfig) { FIELDS(PrefabName, RootObject, Position) }
DESCRIBE(AccessoireBase, Component, IConfigurable) { FIELDS(m_LCollider, m_DgbItm, m_Renders, m_IsOrientable, m_BlockOnWall) }
}
