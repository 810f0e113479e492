/*
 * Keeps decorations in step with the items they point at. Shadows, signs and links work out their
 * place anew in every frame instead of being moved by the items. RigidLink and FXSnapScript first
 * pass through StillJoined, which removes a sign whose items or join are gone. FXNoEat needs a
 * call of Init, which fits it to an item and starts its clock.
 */
#include "creatures/effects/ItemEffects.h"
#include "creatures/animation/FlashManager.h"
#include "creatures/items/CustomFixedJoint.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"

namespace Veltrix::Duvorov::Core {
void Shadow::SetAlpha(float a) { if (m_SprtRdr) m_SprtRdr->colour.a = a; }
void Shadow::SetHauteurBase(float h)
{
    m_Hauteur = h;
    Place();
}
void Shadow::SetWidth(float w) { object().SetLocalScale({w, object().LocalScale().y, object().LocalScale().z}); }
// Pins the world height only; x and z stay as they are.
void Shadow::Place()
{
    auto at = object().Position();
    object().SetPosition({at.x, m_Hauteur, at.z});
}
void Shadow::Start()
{
    SetAlpha(m_Alpha);
    Place();
}
void Shadow::Frame()
{
    Place();
    // With the defaults, a root at 4.8 is 4 above the shadow and gives 1 - 4 / 10 = 0.6; at 10
    // above, the shadow is gone.
    if (m_ComputeAlpha && m_Root) SetAlpha(1 - (m_Root->Position().y - m_Hauteur) / m_HauteurTreshold);
}

static bool Holds(const BT_Generic_Item& upper, const BT_Generic_Item& lower) { return upper.Joint() && upper.Joint()->Held() == &lower; }
// What all signs between two items do first; false when there is nothing left to sit on
static bool StillJoined(SceneObject& sign, BT_Generic_Item* a, BT_Generic_Item* b)
{
    if (!a || !b) {
        DestroyNow(&sign);
        return false;
    }
    // Either item may be the holder. The result is still true here, so the caller places the sign
    // once more.
    if (!Holds(*a, *b) && !Holds(*b, *a)) Destroy(&sign);
    if (FlashManager::m_Instance) FlashManager::m_Instance->ShowOnTop(sign.Below<SWF_Animation>());
    return true;
}
Vector3 RigidLink::SnapFeedBack() const
{
    // Halfway between the bottom of the first block and the top of the second, so the first has to
    // be the upper one. Heights of 2 at y 3.2 and 1 give faces at 2.2 and 2, and the sign goes to
    // 2.1.
    auto a = m_Block1->object().Position(), b = m_Block2->object().Position();
    return {(a.x + b.x) / 2, (a.y - m_Block1->object().LocalScale().y / 2 + b.y + m_Block2->object().LocalScale().y / 2) / 2, (a.z + b.z) / 2};
}
void RigidLink::Frame() { if (StillJoined(object(), m_Block1.get(), m_Block2.get())) object().SetPosition(SnapFeedBack()); }

void NumFloorRestore::Frame()
{
    auto* floor = Find("Cube_Down");
    if (!floor) return;
    float top = floor->Position().y + 0.5f;
    for (auto* rod : FindAll<BT_TetriBlock_Item>()) {
        auto at = rod->object().Position();
        // A rod is as tall as its value and placed by its middle. With the floor's top at 0, a rod
        // of 4 at y 1.5 reaches down to -0.5 and is lifted to 2. A held rod is left to the hand.
        if (!rod->isHold && top > at.y - 0.5f * float(rod->m_Value)) rod->object().SetPosition({at.x, top + 0.5f * float(rod->m_Value), at.z});
    }
}
DESCRIBE(Shadow, Component) { FIELDS(m_Hauteur, m_SprtRdr, m_HauteurTreshold, m_Alpha, m_ComputeAlpha, m_Root) }
DESCRIBE(RigidLink, Component) { FIELDS(m_Block1, m_Block2) }
DESCRIBE(NumFloorRestore, Component) {}

namespace Furniture::MozzleStuff {
void FXNoEat::Init(BT_Generic_Item* item)
{
    // Only a rod passes on its value; other items count as 1. A rod of 4 gets a flash 6 high.
    int n = dynamic_cast<BT_TetriBlock_Item*>(item) ? item->m_Value : 1;
    if (auto* drawn = object().Get<Renderer>()) drawn->material = Content::Load<Material>(Format("NoEat/Materials/{0:00}flash", n));
    object().SetLocalScale({3, float(n) + 2, 3});
    object().SetParent(&item->object());
    // Without this, TimeStart stays 0 and Frame removes the flash once the clock is past
    // TimeDuration.
    TimeStart = Now();
}
void FXNoEat::Frame() { if (Now() > TimeStart + TimeDuration) DestroyNow(&object()); }

Vector3 FXSnapScript::SnapFeedBack() const
{
    auto& upper = m_Block1->object();
    // The offset turns with the upper item, so the sign stays on its bottom face when the stack
    // tilts.
    return upper.Position() + upper.DirectionToWorld({0, -upper.LocalScale().y / 2, 0});
}
void FXSnapScript::LateFrame() { if (StillJoined(object(), m_Block1.get(), m_Block2.get())) object().SetPosition(SnapFeedBack()); }

Vector3 Ball_Link_Script::SnapFeedBack() const { return (m_Ball1->object().Position() + m_Ball2->object().Position()) * 0.5f; }
void Ball_Link_Script::Frame()
{
    if (!m_Ball1 || !m_Ball2) return Destroy(&object());
    auto middle = SnapFeedBack();
    if (auto* drawn = m_Ball1->Animation()) object().SetPosition({middle.x, middle.y, drawn->object().Position().z + 4.999f});
    auto d = m_Ball1->object().Position() - m_Ball2->object().Position();
    // The angle of the line between the balls: side by side, d = (1, 0) gives 90 - 90 = 0; one
    // above the other, (0, 1) gives 90. The scale below then stretches the link along that line to
    // their distance.
    object().SetAngle(90 - std::atan2(d.x, d.y) * ToDegrees);
    object().SetLocalScale({d.Length(), 1, 1});
}

void Ball_fire_controller::Setup(int tenPow)
{
    // Spreads the flames evenly: three stand at 0, 120 and 240 degrees. For power 0 the loop
    // doesn't run, so nothing is divided by zero.
    for (int i = 0; i < tenPow; ++i) Copy(m_PrefabBase, object().Position(), {0, 0, 360.0f / float(tenPow) * float(i)}, &object());
}
void Ball_fire_controller::Display(bool on) { for (auto* c : object().Children()) if (auto* drawn = c->Get<Renderer>()) drawn->SetOn(on); }
void AutoRotate::Start() { m_StartTime = Now(); }
// The angle comes from the clock rather than from the last angle, so the speed doesn't depend on
// the frame rate.
void AutoRotate::Frame() { if (Now() > m_StartTime + 1) object().SetLocalRotation({0, 0, -100 * Now()}); }

DESCRIBE(FXNoEat, Component) { FIELDS(TimeDuration) }
DESCRIBE(FXSnapScript, Component) { FIELDS(m_Block1, m_Block2) }
DESCRIBE(Ball_Link_Script, Component) { FIELDS(m_Ball1, m_Ball2) }
DESCRIBE(Ball_fire_controller, Component) { FIELDS(m_PrefabBase) }
DESCRIBE(AutoRotate, Component) {}
}
}
