/*
 * Ties a thing to a rod on contact and keeps the two together from frame to frame, and lets a
 * megaphone speak the number that lies before it. HitBegan sets m_numb, and ManualUpdate reads it
 * together with _isHold: a worn thing goes to its rod, while a vehicle pulls the rod to itself.
 * Megaphone notes its neighbours on contact, then PhysicsStep decides when to speak and stores the
 * time from which Frame draws the waves. The static entries connect things with their records and
 * with world files.
 */
#include "sandbox/accessories/Accessoire.h"
#include "creatures/Neighbours.h"
#include "creatures/NumFactory.h"
#include "creatures/actions/EatingActions.h"
#include "creatures/designs/DesignFactories.h"
#include "creatures/designs/Level_File.h"
#include "creatures/world/WorldContent.h"
#include "engine/base/Clock.h"
#include "sandbox/accessories/AccessoireMozzles.h"
#include "sandbox/buildings/BuildingBase.h"
#include "sandbox/devices/HandOver.h"

namespace Veltrix::Duvorov::Core::Furniture::Accessoire {
void Accessoire::Start()
{
    auto* world = Find("World");
    if (world && object().Parent() != world) object().SetParent(world);
    auto all = object().GetAll<Collider>();
    // The first collider is taken unless it is a trigger with others behind it; then it is the
    // second. A lone trigger is still used, so that there is something to switch on and off.
    if (!all.empty()) colliderPhysix = !all[0]->trigger || all.size() == 1 ? all[0] : all[1];
}

// ---- touch --------------------------------------------------------------------------------------------------
void Accessoire::OnTouchDown()
{
    Touchable::OnTouchDown();
    _isHold = true;
    Follow();
    object().Get<Body>()->gravity = true;
}
// Keeps the gap between thing and finger, so that the thing doesn't jump to the fingertip when
// another finger takes over.
void Accessoire::Follow()
{
    hand = m_ID;
    _holdOffset = object().Position() - Dragable_Item::FingerPoint(*this);
}
void Accessoire::OnTouchUp()
{
    auto finger = Dragable_Item::FingerPoint(*this).XY();
    Touchable::OnTouchUp();
    _isHold = false;
    if (!object().IsActive()) return;                      // a tap has sent it to the purse
    // FollowFinger has left the body kinematic; it is made dynamic again before it gets the speed
    // of the throw.
    ActivatePhysics();
    object().Get<Body>()->velocity = Dragable_Item::ThrowSpeed(m_InertiaCalculator);
    if (IRocketScript::CurrentSelected) IRocketScript::CurrentSelected->OnUserPay(object());
    if (BuildingManager::Instance) BuildingManager::Instance->Pay(object(), finger);
}
void Accessoire::ActivatePhysics()
{
    object().Get<Body>()->kinematic = false;
    if (colliderPhysix) colliderPhysix->SetOn(true);
}
void Accessoire::DeactivatePhysics()
{
    object().Get<Body>()->kinematic = true;
    if (colliderPhysix) colliderPhysix->SetOn(false);
}

// ---- with a rod -----------------------------------------------------------------------------------------------
void Accessoire::HitBegan(const Contact& c)
{
    auto* rod = c.object().Get<BT_TetriBlock_Item>();
    if (_isHold || IsTied() || !rod || rod->m_IsTaken) return;
    m_numb = rod->GetRoot();
    carried = isVehicule;
    ActivatePhysics();
}
// carried stays true while nobody has lifted the rod off a vehicle, so a lasting contact may tie a
// new one; otherwise a new contact has to begin.
void Accessoire::HitLasts(const Contact& c) { if (carried && !IsTied()) HitBegan(c); }       // its rod has been eaten: the eater stands there already
// Needs m_numb. With a rod of 3 on top of a stack of height 8, own is 1.5: FOOT gives 8 - 1.5 =
// 6.5, CENTER 4 - 1.5 = 2.5 and HEAD -1.5, which puts the thing at the bottom, middle and top of
// the stack.
float Accessoire::RodAbove() const
{
    float own = float(m_numb->m_Value) / 2, stack = float(m_numb->GetHeight());       // the tied rod is the top one
    return m_StickPoint == enumStickPoint::FOOT ? stack - own : m_StickPoint == enumStickPoint::CENTER ? stack / 2 - own : -own;
}
void Accessoire::StickNumb()
{
    if (!m_numb) return;
    m_numb->object().SetPosition(object().Position() + Vector3{0, RodAbove(), 0});
    if (auto* body = m_numb->object().Get<Body>()) body->velocity = {};
}
void Accessoire::StickToNumb() { if (m_numb) object().SetPosition(m_numb->object().Position() - Vector3{0, RodAbove(), 0}); }
// Mirrors the thing when it has moved more than 0.2 since the last call against the way it faces.
// With scale.x at -1 and lastX at 1.0, a step to 1.3 flips it, while one to 1.1 just renews lastX.
void Accessoire::Turn()
{
    float x = object().Position().x;
    auto scale = object().LocalScale();
    if ((x > lastX + 0.2f && scale.x < 0) || (x < lastX - 0.2f && scale.x > 0)) object().SetLocalScale({-scale.x, scale.y, scale.z});
    else lastX = x;
}
void Accessoire::FollowFinger()
{
    // A worn thing comes off its rod in the hand; a vehicle keeps its rod, and StickNumb below
    // takes it along.
    if (!isVehicule) m_numb = nullptr;
    DeactivatePhysics();
    if (hand != m_ID) Follow();                            // another one goes on
    object().SetPosition(WithZ((Dragable_Item::FingerPoint(*this) + _holdOffset).XY(), 0));
    StickNumb();
    m_InertiaCalculator.Add(object().Position());
}
void Accessoire::ManualUpdate()
{
    if (canChangeOrientation) Turn();
    if (_isHold) return FollowFinger();
    if (!IsTied()) return ActivatePhysics();
    if (!isVehicule) {
        StickToNumb();
        DeactivatePhysics();
    } else if (m_numb->IsHoldRecurs()) {
        // Whoever picks the rod up takes it off the vehicle. carried is cleared too, or HitLasts
        // could tie the rod again while the two still touch.
        m_numb = nullptr;
        carried = false;
    } else {
        StickNumb();
        ActivatePhysics();
    }
}

// ---- records --------------------------------------------------------------------------------------------------
void Accessoire::Configure(const std::shared_ptr<IConfig>& config)
{
    if (auto* root = config->RootObject.value_or("").empty() ? nullptr : Find(*config->RootObject)) object().SetParent(root);
    object().SetPosition(config->Position);
}
std::shared_ptr<IConfig> Accessoire::GetConfig() const
{
    auto record = std::make_shared<AccessoireConfig>();
    record->Position = object().Position();
    if (auto* parent = object().Parent()) record->RootObject = parent->Name();
    record->PrefabName = WithoutClone(object().Name());
    return record;
}
static const FactoryRDesign::Entry worn(7, [](FactoryRDesign& registry, const Instantiator& services) {
    registry.RegisterFactory<AccessoireConfig>(std::make_shared<FactoryAccessories>(services));
});
static const FactoryRDesign::Entry wornByCreatures(8, [](FactoryRDesign& registry, const Instantiator& services) {
    registry.RegisterFactory<AccessoireMozzlesConfig>(std::make_shared<FactoryAccessories>(services));
});
static const FactoryRDesign::Entry dragged(9, [](FactoryRDesign& registry, const Instantiator& services) {
    registry.RegisterFactory<AccessoireBaseConfig>(std::make_shared<FactoryAccessories>(services, "Accessoires"));
});

// World files keep them, too
static const Level_File::Entry kept(2, {
    [](File_Level& level) {
        // A tie to a rod is not written; after loading it has to come about anew by contact.
        for (auto* thing : FindAll<Accessoire>()) {
            auto element = std::make_shared<Menus::Teacher::Data_Accessoire>();
            element->m_Type = "Accessoire";
            element->m_PrefabName = WithoutClone(thing->object().Name());
            element->m_Position = thing->object().Position();
            level.m_LElement.push_back(element);
        }
    },
    [](const Menus::Teacher::Data_Element& element) {
        auto* thing = dynamic_cast<const Menus::Teacher::Data_Accessoire*>(&element);
        if (auto prefab = thing ? Content::Load<Template>("Accessoires/" + thing->m_PrefabName) : nullptr) Copy(prefab, thing->m_Position);
    }});

// ---- the megaphone ----------------------------------------------------------------------------------------------
void Megaphone::TriggerLasts(const Contact& c)             // whoever was let go last before it
{
    auto* item = c.object().Get<BT_Generic_Item>();
    if (!item) return;
    auto known = std::ranges::find(around, item, [](auto& one) { return one.first.get(); });
    bool comes = known == around.end();
    if (comes) around.emplace_back(item, PhysicsNow()); else known->second = PhysicsNow();
    if (lastItem && item->TouchUpTime <= lastItem->TouchUpTime) return;
    // An item that was here already and wins by being let go gets -1, so that PhysicsStep counts
    // from its TouchUpTime.
    lastEntry = comes ? PhysicsNow() : -1;
    lastItem = item;
}
void Megaphone::PhysicsStep()
{
    std::erase_if(around, [](auto& one) { return !one.first || PhysicsNow() > one.second + 0.1f; });   // contacts are told that often
    if (std::ranges::none_of(around, [this](auto& one) { return one.first.get() == lastItem.get(); })) lastItem = nullptr;
    if (!lastItem) lastEntry = -1;
    bool isQuiet = silence.IsThere();
    constexpr float growsOn = Act_EatBlock::td1 + 0.1f;    // above ten
    if (!lastItem || lastItem->IsHoldRecurs() || HandOver::IsMerging(*lastItem) || Now() < lastItem->m_CreationTime + growsOn) return;
    float since = std::max(lastEntry, lastItem->TouchUpTime);
    // Speaks once for an arrival or release: an item let go at 10.5 is due after 10.7 with the
    // default wait of 0.2, and from then on saidAt lies past 10.5 until it is let go again or
    // comes anew.
    if (since <= saidAt || Now() - since <= timeBeforeSound) return;
    int value = lastItem->GetFullValue();
    bool isNamed = Voice::IsSaying(value), isPut = lastItem->TouchUpTime > lastItem->StartTime;        // the sum that made it ends with it, too
    if (!isNamed && !isPut && !isQuiet) return;            // what was cut off there waits
    saidAt = Now();
    Log::Info("dire " + std::to_string(lastItem->m_Value));
    if (!isNamed) Voice::Say({std::to_string(value)}, Voice::Option::BASE, value);
}
// Two waves in 0.8 seconds grow from 0.7 towards 1.2: at t = 0.5 the remainder is 0.1, a quarter
// of the way, and the scale is 0.825.
void Megaphone::Frame()                                    // its waves go out one after the other
{
    Touchable::Frame();
    if (!m_Waves) return;
    float t = Now() - saidAt;
    m_Waves->SetActive(t < 0.8f);
    m_Waves->SetLocalScale({0.7f + 0.5f * std::fmod(t, 0.4f) / 0.4f, 0.7f + 0.5f * std::fmod(t, 0.4f) / 0.4f, 1});
}
DESCRIBE(AccessoireConfig, IConfig) { FIELDS(PrefabName, RootObject, Position) }
DESCRIBE(Accessoire, Touchable, IConfigurable) { FIELDS(m_StickPoint, canChangeOrientation, isVehicule) }
DESCRIBE(Megaphone, Touchable) { FIELDS(timeBeforeSound, m_Waves) }
}
