/*
 * Changes what a finger carries through a door and hands the finger over to the result.
 * TriggerLasts does the checks common to the doors, then TransformNum of the derived class makes
 * the new thing, or returns null to let the old one pass. The result is listed in m_Made until its
 * finger is outside, which keeps it from being changed straight back. Frame works out the
 * pointer's direction from the position that LateFrame stored one frame before; it drives both the
 * strings and the way new rods fly out.
 */
#include "sandbox/devices/Porte.h"
#include "creatures/rules/RlMgr.h"
#include "engine/base/Format.h"
#include "engine/device/Input.h"
#include "foundation/sound/SoundMgr.h"
#include "sandbox/accessories/Dragable_Item.h"
#include "sandbox/devices/AccessoireStone.h"
#include "sandbox/devices/HandOver.h"
#include <algorithm>

namespace Veltrix::Duvorov::Core::Furniture {
constexpr int LargestNumber = 9999;                        // that rods and balls can show

// ---- every door -------------------------------------------------------------------------------------------------
bool Porte::MouseInCollider(const Touchable& held) const
{
    auto* area = object().Get<Collider>();
    // The finger takes the depth of the area's centre, so only x and y decide.
    return area && area->Contains(WithZ(Dragable_Item::FingerPoint(held).XY(), area->WorldBounds().Centre().z));
}
void Porte::Frame()
{
    Touchable::Frame();
    // Entries that no longer exist are dropped too, or the door would never count as empty again.
    std::erase_if(m_Made, [this](auto& made) { return !made || !MouseInCollider(*made); });
    m_AllowTransformation = m_Made.empty();
    m_MouseDirection = (WithZ(Input::PointerPosition(), 0) - m_MousePrecPos).Normalized();
    Swing();
}
void Porte::LateFrame()
{
    Touchable::LateFrame();
    m_MousePrecPos = WithZ(Input::PointerPosition(), 0);
}
void Porte::Swing()
{
    // A damped spring: one part pulls back to 0, the other slows. From swing 10 at rest the speed
    // becomes -0.2 and the swing 9.8.
    swingSpeed += -0.02f * swing - 0.06f * swingSpeed;
    swing += swingSpeed;
    for (size_t i = 0; i < m_Strings.size(); ++i) if (m_Strings[i]) m_Strings[i]->SetLocalRotation({0, 0, swing * (i % 2 ? 1 : 0.7f)});
}
void Porte::TriggerLasts(const Contact& c)
{
    auto* held = c.object().Get<Touchable>();
    auto* item = dynamic_cast<BT_Generic_Item*>(held);
    // Touching the door is not enough: the thing must be held and its finger inside the area.
    if (!held || held == this || !(item ? item->isHold : held->IsHold()) || !MouseInCollider(*held)) return;
    swingSpeed += 0.25f * m_MouseDirection.x;
    // Only the listed things are refused; something else held by a second finger can still be
    // changed.
    if (!m_AllowTransformation && std::ranges::count(m_Made, held)) return;
    if (item && HandOver::IsMerging(*item)) return;
    auto* made = TransformNum(*held);
    if (!made) return;
    m_Made.emplace_back(made);
    m_AllowTransformation = false;
}
void Porte::PopBlock(const std::vector<BT_Generic_Item*>& rods, Vector3 position) const
{
    // A pointer at rest has no direction, so the rods go to the right.
    auto way = m_MouseDirection == Vector3{} ? Vector3{1, 0, 0} : m_MouseDirection;
    for (size_t i = 0; i < rods.size(); ++i) {
        // The last rod stays at the position, as it is the one the finger will hold; three rods
        // stand 4, 2 and 0 away.
        auto at = position + way * (2 * float(rods.size() - 1 - i));
        rods[i]->TemplateObject().SetPosition({at.x, std::max(at.y, 0.5f), at.z});
        if (auto* body = rods[i]->object().Get<Body>()) body->AddForce((way * 50).XY());
    }
}
void Porte::HoldNewNum(BT_Generic_Item& item, Vector3 position, BT_Generic_Item* old, Touchable& held) const
{
    // The new item is started and placed before it gets the finger, because Give calls its touch
    // methods at once. The old one is released first; it is null when the finger held a beam.
    item.ManualStart();
    item.m_RlMgr->ManualUpdate();
    item.TemplateObject().SetPosition(position);
    if (old) HandOver::LetGo(*old);
    HandOver::Give(held, item);
}
BT_Generic_Item* Porte::CreateRods(int value, Vector3 finger, float foot, BT_Generic_Item* old, Touchable& held) const
{
    Vector3 at{finger.x, foot, 0};
    auto rods = NumFactory::Instance().CreateL(value, NumType::BLOC, at, true);
    PopBlock(rods, at);
    HoldNewNum(*rods.back(), at, old, held);
    return rods.back();
}

// ---- rods and balls ---------------------------------------------------------------------------------------------
Touchable* Porte_Script::TransformNum(Touchable& held)
{
    auto* item = dynamic_cast<BT_Generic_Item*>(&held);
    // Null leaves the item as it is, still in the hand.
    if (!item || item->GetFullValue() < 1 || item->GetFullValue() > LargestNumber) return nullptr;
    auto *rod = dynamic_cast<BT_TetriBlock_Item*>(item);
    auto *ball = dynamic_cast<BT_Ball_Item*>(item);
    auto* made = rod ? CreateBallFromBlock(*rod) : ball ? CreateBlockFromBall(*ball) : nullptr;
    // Destroyed only after the new one exists, since that takes its value, place and finger from
    // the old one.
    if (made) item->DestroyAllChain();
    return made;
}
Touchable* Porte_Script::CreateBallFromBlock(BT_TetriBlock_Item& rod) const
{
    auto at = Dragable_Item::FingerPoint(rod);
    auto* first = NumFactory::Instance().Create<BT_Ball_Item>(rod.GetFullValue(), at, false);
    HoldNewNum(*first, at, &rod, rod);
    return first;
}
Touchable* Porte_Script::CreateBlockFromBall(BT_Ball_Item& ball) const
{
    auto at = Dragable_Item::FingerPoint(ball);
    // The foot lies half the ball's value below the finger: a ball of 4 held at height 6 gives
    // rods from 4.
    return CreateRods(ball.GetTotalValueRecursivly(), at, at.y - float(ball.m_Value) / 2, &ball, ball);
}

// ---- rods and beams ---------------------------------------------------------------------------------------------
void PorteStone::Frame()
{
    Porte::Frame();
    if (auto* sign = object().Child("transfoBarre")) sign->SetLocalRotation({0, 0, IsHorizontal ? 90.0f : 0.0f});
}
Touchable* PorteStone::TransformNum(Touchable& held)
{
    if (auto* rod = dynamic_cast<BT_TetriBlock_Item*>(&held)) {
        auto* made = CreateStoneFromBlock(*rod);
        if (made) rod->DestroyAllChain();
        return made;
    }
    auto* beam = held.object().Get<AccessoireBase>();
    auto* made = beam ? CreateBlockFromStone(*beam, held) : nullptr;
    if (made) Destroy(&beam->object());
    return made;
}
Touchable* PorteStone::CreateStoneFromBlock(BT_TetriBlock_Item& rod) const
{
    // A rod with m_TenPow 0 and value 7 loads "Accessoires/WoodRod_07_Movable". GetValue and
    // GetPow later read the number and the power back from such a name, so the pattern has to stay
    // the same in all three.
    auto prefab = Content::Load<Template>(Format("Accessoires/{0}Rod_{1:00}_Movable", rod.m_TenPow < 1 ? "Wood" : "Stone", rod.m_Value));
    if (!prefab || rod.m_TenPow > 1) return nullptr;       // no beam stands for hundreds
    auto at = WithZ(Dragable_Item::FingerPoint(rod).XY(), 5);
    auto* made = Copy(prefab, at, {}, Find("World"));
    SoundMgr::PlaySoundOnCam("Sound/RotationN", 1);
    made->Get<AccessoireStone>()->m_IsVertical = !IsHorizontal;
    auto* handle = made->Get<Touchable>();
    HoldNewStone(*handle, at, rod);
    return handle;
}
void PorteStone::HoldNewStone(Touchable& beam, Vector3 position, BT_TetriBlock_Item& rod) const
{
    beam.object().SetPosition(position);
    HandOver::LetGo(rod);
    HandOver::Give(rod, beam);
}
int PorteStone::GetValue(const AccessoireBase& beam)
{
    auto& name = beam.object().Name();
    auto digits = name.find('_');
    // Reading starts after the first underscore and stops at the next character that is no digit:
    // "WoodRod_07_Movable" gives 7.
    return name.find("Rod") == name.npos || digits == name.npos ? 0 : std::atoi(name.c_str() + digits + 1);
}
int PorteStone::GetPow(const AccessoireBase& beam) { return beam.object().Name().find("Stone") == std::string::npos ? 0 : 1; }
Touchable* PorteStone::CreateBlockFromStone(AccessoireBase& beam, Touchable& held) const
{
    int value = GetValue(beam);
    if (value < 1 || value > 10) return nullptr;
    auto at = Dragable_Item::FingerPoint(held);
    // A "StoneRod_03" beam gives 3 * 10, so rods worth 30.
    return CreateRods(value * PowerOfTen(GetPow(beam)), at, at.y, nullptr, held);
}

// ---- beams that turn ----------------------------------------------------------------------------------------------
Touchable* PorteRotate::TransformNum(Touchable& held)
{
    auto* beam = held.object().Get<AccessoireStone>();
    if (!beam) return nullptr;
    beam->object().SetAngle(beam->object().Angle() != 0 ? 0.0f : -90.0f);
    beam->CreatePlanchette(!beam->m_IsVertical);
    // The same beam comes back and is listed in m_Made, so it turns once and not at every contact
    // while the finger is inside.
    return &held;
}
DESCRIBE(Porte, Touchable) { FIELDS(m_Strings) }
DESCRIBE(Porte_Script, Porte) {}
DESCRIBE(PorteStone, Porte) { FIELDS(IsHorizontal) }
DESCRIBE(PorteRotate, Porte) {}
}
