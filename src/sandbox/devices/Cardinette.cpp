/*
 * Counts what lies in a glass and builds that number as a rod, as balls or as both. CardiDropArea
 * gathers the things anew in each frame and calls CardiScript::Refresh when their count changes;
 * that sets Value, rebuilds the creatures and speaks the number. Touching a finished creature
 * hands it over to the world and throws everything out of the glass, which brings the count back
 * to 0 and so clears the machine. The glass follows the height of the pile in its own Frame.
 */
#include "sandbox/devices/Cardinette.h"
#include "creatures/NumFactory.h"
#include "creatures/actions/CreationActions.h"
#include "creatures/designs/DesignFactories.h"
#include "creatures/Voice.h"
#include "creatures/world/WorldContent.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/base/Routine.h"
#include "engine/drawing/Camera.h"
#include "foundation/scene/SceneObjectExtension.h"
#include "foundation/sound/SoundMgr.h"
#include "sandbox/accessories/Accessoire.h"
#include "sandbox/devices/HandOver.h"
#include "sandbox/props/MovableProps.h"
#include "sandbox/receptors/CatchAbove.h"
#include <algorithm>

namespace Veltrix::Duvorov::Core::Furniture::Cardinette {
// Bounds the rod and the spoken number, but not the balls: with 12 things the rod stays at 9, two
// balls' cups show 12 and nothing is said.
constexpr int LongestRod = 9;

// ---- the glass ----------------------------------------------------------------------------------------------------
static std::vector<Ref<SceneObject>> Drawings(const std::vector<Ref<SceneObject>>& parts)
{
    std::vector<Ref<SceneObject>> all;
    for (auto& part : parts) all.emplace_back(part->Child("Render"));
    return all;
}
float StretchedPart::GetHeight(int i) const { return m_LPart[size_t(i)]->Child("Render")->LocalScale().y; }
void StretchedPart::Stretch(float h, Vector3 middleScale) const
{
    // For h = 5 the middle is scaled by 4 and the top piece sits 4 middle heights above the bottom
    // piece. For h = 1 the middle vanishes and the ends meet.
    if (h >= 1) h -= 1;                                    // the ends make up the first unit
    auto bottom = m_LPart[0]->LocalPosition();
    m_LPart[1]->SetLocalPosition(bottom + Vector3{0, GetHeight(0), 0});
    // GetHeight reads the scale of the child "Render", not of the part scaled here, so repeated
    // calls do not add up.
    m_LPart[1]->SetLocalScale({middleScale.x, middleScale.y * h, middleScale.z});
    m_LPart[2]->SetLocalPosition(bottom + Vector3{0, GetHeight(0) + h * GetHeight(1), 0});
}
void CardiBenne::Init(CardiDropArea& area)
{
    m_CardiDropArea = &area;
    m_LRenderPart = Drawings(m_LPart);
    // Kept from before the first SetSize, which multiplies this scale; taken later, it would
    // already hold a stretch.
    m_StartScale = m_LPart[1]->LocalScale();
    SetSize(3);
}
void CardiBenne::SetSize(float h)
{
    auto middle = m_LPart[0]->LocalPosition() + Vector3{0, m_LRenderPart[0]->LocalScale().y, 0};
    m_LPart[1]->SetLocalPosition(middle);
    m_LPart[1]->SetLocalScale({m_StartScale.x, m_StartScale.y * h, m_StartScale.z});
    m_LPart[2]->SetLocalPosition(middle + Vector3{0, m_LRenderPart[1]->LocalScale().y * h, 0});
}
void CardiBenne::SetAutoSize()
{
    float pile = m_CardiDropArea->GetPartBoundaries();
    m_DebugStartPosInfo = object().Position();
    m_DebugEndPosInfo = m_DebugStartPosInfo + Vector3{0, pile, 0};
    if (m_DebugLine) {
        m_DebugLine->from = m_DebugStartPosInfo;
        m_DebugLine->to = m_DebugEndPosInfo;
    }
    // A pile up to height 5 gives size 0. One that reaches 5.3 gives 0.3 / 0.03 * 0.5 = 5, and 5.6
    // gives 10.
    SetSize(std::max(pile - 5, 0.0f) / 0.03f * 0.5f);      // its empty rim lies at height 5
}

// ---- what lies in it --------------------------------------------------------------------------------------------
void CardiDropArea::Init(CardiScript& machine)
{
    m_CardiScript = &machine;
    auto& glass = machine.m_CardiBenne->m_LPart;
    m_PartDown = glass[0];
    m_PartUp = glass[2];
    // The first height is the measure for the zone's scale in Frame, so it must be taken before
    // CardiBenne::Init sets a new size.
    m_InitCoeff = m_NewCoeff = Height();
}
float CardiDropArea::Height() const
{
    auto* rim = m_PartUp->Below<Renderer>(true);
    // From the foot of the bottom piece to the upper edge of the top one; without a renderer the
    // top piece adds no height of its own.
    return m_PartUp->LocalPosition().y + (rim ? rim->object().LocalScale().y : 0) - m_PartDown->LocalPosition().y;
}
template<class T> std::vector<SceneObject*> CardiDropArea::FindObjectInArea() const
{
    std::vector<SceneObject*> found;
    auto area = object().Get<Collider>()->WorldBounds();
    for (auto* thing : WorldContent::All<T>()) {
        auto* item = dynamic_cast<BT_Generic_Item*>(thing);
        if (item ? item->IsHoldRecurs() || HandOver::IsMerging(*item) : thing->IsHold()) continue;       // it lies there once it is let go
        // Things just thrown out may still be inside the area, and must not count again on their
        // way.
        if (std::ranges::count(m_Flying, &thing->object(), &Ref<SceneObject>::get)) continue;
        // The thing's depth is replaced by the area's own, so only x and y decide. It is the
        // position that has to be inside, not the whole outline.
        if (area.Contains(WithZ(thing->object().Position().XY(), area.Centre().z))) found.push_back(&thing->object());
    }
    return found;
}
void CardiDropArea::AddOrReject(const std::vector<SceneObject*>& found, bool accept)
{
    std::vector<Ref<SceneObject>> all(found.begin(), found.end());
    // What is not accepted flies out at once and is not entered in m_Flying, so it is thrown again
    // if it still lies inside in the next frame.
    if (accept) m_LOwned.insert(m_LOwned.end(), all.begin(), all.end()); else Clean_LL(all);
}
void CardiDropArea::Frame()
{
    constexpr float onTheWay = 0.8f;
    if (Now() > m_CleanedAt + onTheWay) m_Flying.clear();
    // Built from nothing in each frame, so what was taken out or destroyed drops out by itself.
    m_LOwned.clear();
    AddOrReject(FindObjectInArea<Accessoire::Accessoire>(), true);
    AddOrReject(FindObjectInArea<MovableItem>(), true);
    AddOrReject(FindObjectInArea<BT_TetriBlock_Item>(), m_CardiScript->m_AcceptRod);
    AddOrReject(FindObjectInArea<BT_Ball_Item>(), m_CardiScript->m_AcceptOsmose);
    AddOrReject(FindObjectInArea<BT_Blob_Item>(), m_CardiScript->m_AcceptBlob);
    // m_LastCountInArea starts at -1, so the first frame refreshes even with an empty glass. Only
    // the number is compared: one thing exchanged for another within a frame changes nothing.
    if (int count = int(m_LOwned.size()); count != m_LastCountInArea) {
        m_CardiScript->Refresh();
        m_LastCountInArea = count;
    }
    m_NewCoeff = Height();
    auto* zone = object().Parent();
    auto scale = zone->LocalScale();
    // The zone grows with the glass: at twice the first height its y scale is twice 0.5319149. The
    // area hangs below the zone and is stretched with it.
    zone->SetLocalScale({scale.x, m_NewCoeff / m_InitCoeff * 0.5319149f, scale.z});
}
void CardiDropArea::PhysicsStep()
{
    if (!m_PartUp) return;
    auto rim = m_PartUp->Position() + Vector3{0, 0.5f, 0};
    auto draw = [&](Touchable& thing) {
        auto *body = thing.object().Get<Body>();
        auto* solid = thing.object().Get<Collider>();
        // Measured at the thing's lowest edge, under its middle. Things in the hand or without a
        // body or collider are passed over.
        if (body && solid && !thing.IsHold()) CatchAbove(rim, *body, {thing.object().Position().x, solid->WorldBounds().min.y, 0});
    };
    for (auto* thing : WorldContent::All<MovableItem>()) draw(*thing);
    for (auto* thing : WorldContent::All<Accessoire::Accessoire>()) draw(*thing);
}
void CardiDropArea::Clean()
{
    Clean_LL(m_LOwned);
    // The list moves to m_Flying only after the throw, and the time is noted with it: for 0.8
    // seconds FindObjectInArea overlooks these things. The next Frame thus finds them gone and
    // refreshes.
    m_Flying = std::exchange(m_LOwned, {});
    m_CleanedAt = Now();
}
void CardiDropArea::Clean_LL(const std::vector<Ref<SceneObject>>& thrown) const
{
    auto* camera = Camera::Main();
    float middle = camera ? camera->object().Position().x : 0;
    for (auto& thing : thrown) if (thing) {
        // The height of the glass is in local units, hence the factor of the zone's parent; the
        // extra 1 lifts the thing clear above the rim.
        thing->Move({0, m_NewCoeff * object().Parent()->Parent()->Scale().y + 1, 0});
        // The sideways force is 100 to 250, towards the camera's middle, or towards x = 0 without
        // a camera.
        float aside = Random::Shared().Float(0.2f, 0.5f) * (thing->Position().x < middle ? 500.0f : -500.0f);        // never back into the glass, nor out of sight
        if (auto* body = thing->Get<Body>()) body->AddForce({aside, 500});
    }
}
float CardiDropArea::GetPartBoundaries() const
{
    float top = 0;
    // The result is a height in the world, not above the glass's foot, and 0 when nothing lies
    // inside. A rod counts one unit lower than it is drawn: a top at 6.4 gives 5.4.
    for (auto& thing : m_LOwned) if (thing) for (auto* drawn : thing->AllBelow<Renderer>())
        top = std::max(top, drawn->WorldBounds().max.y - (thing->Get<BT_TetriBlock_Item>() ? 1.0f : 0.0f));
    return top;
}

// ---- the rod that it builds ----------------------------------------------------------------------------------------
void CardiGrip::SetSize(float h)
{
    Stretch(h, {1, 1, 1});
    // For h = 6 the middle piece has scale 5, which gives a part height of 0.5.
    if (auto* tape = m_LPart[1]->Below<SpriteRenderer>(true)) tape->part.height = m_LPart[1]->LocalScale().y / 10;       // it is unrolled, not stretched
}
void CardiOutput::Init()
{
    // Has to come before SetSize(0), which sets the middle's y scale to 0; read afterwards, the
    // ribbon could never grow again.
    m_StartScale = m_LPart[1]->LocalScale();
    m_LRenderPart = Drawings(m_LPart);
    for (auto* drawn : object().AllBelow<Renderer>(true)) m_ARenderer.emplace_back(drawn);
    for (auto* collider : object().AllBelow<Collider>(true)) m_ACollider.emplace_back(collider);
    SetSize(0);
}
void CardiOutput::SetSize(float h)
{
    // At 0 the end pieces would still show, so drawing and colliders are switched off altogether.
    SetVisible(h != 0);
    Stretch(h, m_StartScale);
}
void CardiOutput::SetVisible(bool on)
{
    for (auto& drawn : m_ARenderer) if (drawn) drawn->SetOn(on);
    for (auto& collider : m_ACollider) if (collider) collider->SetOn(on);
}
void CardiSpot::Init(CardiScript& machine)
{
    m_CardiScript = &machine;
    Refresh(0);
}
void CardiSpot::Refresh(int v)
{
    // Beyond 10 the rod that stands there is kept. From here on the old one goes first, and 0
    // leaves the spot empty.
    if (v > 10) return;
    if (m_Bti) m_Bti->Destroy(false);
    m_Bti = nullptr;
    if (v <= 0) return;
    auto foot = object().Position();
    // The position is the rod's middle, so a rod of 4 is placed 2 above the foot.
    m_Bti = NumFactory::Instance().Create<BT_TetriBlock_Item>(v, foot + Vector3{0, float(v) / 2, 0}, false);
    m_Bti->SetRootName("/");                               // nobody's yet
    m_Bti->m_AllowOnlyMove = true;
    m_Bti->SetKinematic();
    m_Bti->m_TouchDown += [this] { ItemTouchDown(); };
}
void CardiSpot::Destroyed() { Refresh(0); }
static void IntoTheWorld(BT_Generic_Item& item)
{
    item.SetRootName("World");
    item.ApplyRoot(nullptr);
}
void CardiSpot::ItemTouchDown()
{
    auto* rod = m_Bti.get();
    if (!rod) return;
    // Let go of before the glass is emptied: the Refresh that follows destroys whatever m_Bti
    // still holds, and that would be the rod just taken.
    m_Bti = nullptr;
    // From now on a touch is an ordinary one and does not empty the glass again.
    rod->m_TouchDown = nullptr;
    IntoTheWorld(*rod);
    m_CardiScript->Clean();
}

// ---- the balls that it builds ----------------------------------------------------------------------------------------
void CardiGpOsmose::Start() { for (auto& side : {m_RenderFront, m_RenderBack}) if (side) side->SetLocalScale({m_Size, m_Size, m_Size}); }
void CardiGripOsmose::Refresh(int v)
{
    // The order matters: the cups must exist before they are placed, and the balls are created at
    // the last cup's position.
    ComputeLGpO(v);
    ComputeGripPos();
    ComputeBalls(v);
}
void CardiGripOsmose::ComputeLGpO(int v)
{
    // One cup for each decimal digit: 7 needs one and 12 two. Zero gets none, though its text
    // would have one character.
    size_t digits = v == 0 ? 0 : std::to_string(v).size();
    while (m_LOsGp.size() < digits) {
        auto* cup = Copy(m_OsmoseGripBase->object());
        cup->SetParent(&object(), SceneObject::Keep::Local);
        cup->SetActive(true);
        m_LOsGp.emplace_back(cup);
    }
    while (m_LOsGp.size() > digits) {
        Destroy(m_LOsGp.front());
        m_LOsGp.erase(m_LOsGp.begin());
    }
}
void CardiGripOsmose::ComputeGripPos() const
{
    int n = int(m_LOsGp.size());
    float step = 0.8f * m_OsmoseGripBase->m_Size;
    auto at = object().Position();
    // Centres the row on this object: two cups stand at -0.5 and 0.5 steps, three at -1, 0 and 1.
    // An even count needs the extra half step.
    for (int i = 0; i < n; ++i) m_LOsGp[size_t(i)]->SetPosition({at.x + step * (float(i - n / 2) + (n % 2 ? 0 : 0.5f)), at.y, at.z});
}
void CardiGripOsmose::ComputeBalls(int v)
{
    if (m_Balls) m_Balls->DestroyAllChain();
    m_Balls = nullptr;
    // Must return here, as for 0 there is no cup left whose position could be asked below.
    if (v == 0) return;
    m_Balls = Act_CreateBallList::Action(v, WithZ(m_LOsGp.back()->Position().XY(), 0), false);
    for (auto* ball : m_Balls->Chain()) ball->SetRootName("/");
    m_Balls->SetWanderingRecursivly(false);
    m_Balls->m_TouchDown += [this] { ItemTouchDown(); };
}
void CardiGripOsmose::Frame()                              // each digit sits in its cup
{
    if (!m_Balls) return;
    auto digits = m_Balls->Chain();
    // Set in each frame, so the balls stay in their cups whatever else moves them. The smaller of
    // the two counts keeps the index within both lists.
    for (size_t i = 0; i < std::min(digits.size(), m_LOsGp.size()); ++i) digits[i]->object().SetPosition(WithZ(m_LOsGp[i]->Position().XY(), 0));
}
void CardiGripOsmose::Destroyed() { ComputeBalls(0); }
void CardiGripOsmose::ItemTouchDown()
{
    auto* first = m_Balls.get();
    if (!first) return;
    // As with the rod, the reference is dropped first, or the Refresh after the throw would
    // destroy the balls in the child's hand.
    m_Balls = nullptr;
    first->m_TouchDown = nullptr;
    first->SetWanderingRecursivly(true);
    for (auto* ball : first->Chain()) IntoTheWorld(*ball);
    m_CardiScript->Clean();
}

// ---- the machine -------------------------------------------------------------------------------------------------------
void CardiScript::Init()
{
    m_CardiGrip->SetSize(1);
    m_CardiOutput->Init();
    // The area comes before the glass, as it must measure the height that the template gives. The
    // glass in turn asks the area for the pile in each frame.
    m_CardiDropArea->Init(*this);
    m_CardiBenne->Init(*m_CardiDropArea);
    m_CardiSpot->Init(*this);
    m_CardiGripOsmose->Init(*this);
}
void CardiScript::ShowWhatItBuilds()
{
    // A machine that builds both shows the parts for rods; the parts for balls appear when it
    // builds nothing else.
    bool onlyBalls = m_ModeBall && !m_ModeRod;
    for (auto& part : m_ForRods) if (part) part->SetActive(!onlyBalls);
    for (auto& part : m_ForBalls) if (part) part->SetActive(onlyBalls);
    if (onlyBalls) m_CardiGripOsmose->object().SetPosition(m_CardiSpot->object().Position() + Vector3{0.5f, 0.55f, 2});       // where the rod would stand
}
void CardiScript::Refresh()
{
    Value = int(m_CardiDropArea->m_LOwned.size());
    if (m_ModeBall) m_CardiGripOsmose->Refresh(Value);
    if (m_ModeRod) {
        int shown = std::min(Value, LongestRod);
        m_CardiSpot->Refresh(shown);
        m_CardiGrip->SetSize(float(shown));
        m_CardiOutput->SetSize(float(shown));
    }
    // Say runs on over several frames by itself, so each change of the count starts a routine of
    // its own.
    if (Value >= 1 && Value <= LongestRod) Begin(Say(Value));
}
Routine CardiScript::Say(int count)
{
    constexpr float together = 0.15f;                      // another thing may fall in with it
    for (Silence silence(together, m_Said); !silence.IsThere();) {     // a child may be counting at the pipe: "1, 2, 3"
        co_yield Pause::Frame();
        // If the count has changed meanwhile, this routine gives up and the one begun by the newer
        // Refresh speaks. Three things falling in quickly are thus heard as "3" and not as "1, 2,
        // 3".
        if (count != Value) co_return;
    }
    if (Voice::IsSaying(count)) co_return;                 // it has only bounced at the rim
    Voice::Say({std::to_string(count)}, Voice::Option::BASE, count);
    m_Said = Voice::m_LastSoundSequenceID;
}
void CardiScript::Clean()
{
    // Value is not touched here; it follows when the area's next Frame finds the count changed.
    m_CardiDropArea->Clean();
    if (m_Particles) Copy(m_Particles, m_CardiDropArea->object().Position());
    ComponentExtension::PlaySound(*this, "Sound/explosionSourde");
}

// ---- records -------------------------------------------------------------------------------------------------------------
void CardiScript::Configure(const std::shared_ptr<IConfig>& config)
{
    auto record = std::dynamic_pointer_cast<CardinetteConfig>(config);
    if (!record) return;
    m_ModeRod = record->ModeRod;
    m_ModeBall = record->ModeBall;
    m_AcceptRod = record->AcceptRod;
    m_AcceptOsmose = record->AcceptBall;
    m_AcceptBlob = record->AcceptBlob;
    // The parent is set before scale and position, so the recorded world position holds under the
    // new parent. A missing or empty name, or one that is not found, leaves the parent as it is.
    if (auto* root = record->RootObject.value_or("").empty() ? nullptr : Find(*record->RootObject)) object().SetParent(root);
    // A scale of zero means that none was recorded, and the template's stays.
    if (record->Scale != Vector3{}) object().SetLocalScale(record->Scale);
    object().SetPosition(record->Position);
    ShowWhatItBuilds();
}
std::shared_ptr<IConfig> CardiScript::GetConfig() const
{
    auto record = std::make_shared<CardinetteConfig>();
    // Position is in the world and scale is local, just as Configure applies them.
    record->Position = object().Position();
    record->Scale = object().LocalScale();
    record->ModeRod = m_ModeRod;
    record->ModeBall = m_ModeBall;
    record->AcceptRod = m_AcceptRod;
    record->AcceptBall = m_AcceptOsmose;
    record->AcceptBlob = m_AcceptBlob;
    if (auto* parent = object().Parent()) record->RootObject = parent->Name();
    return record;
}
class FactoryCardinette : public IFactory<IConfigurable> {
public:
    explicit FactoryCardinette(Instantiator instantiator) : instantiator(std::move(instantiator)) {}
    IConfigurable* FindOrInstantiate(const std::shared_ptr<IConfig>& config) override
    {
        // The name is the key: a machine already in the scene is configured anew, and a second one
        // is not made. A new one gets that name so that the next search finds it.
        auto* machine = Find("Cardinette");
        if (!machine) {
            machine = Instantiate("Prefab/Cardinette", instantiator);
            machine->SetName("Cardinette");
        }
        auto* script = machine->Get<CardiScript>();
        if (script) script->Configure(config);
        return script;
    }
private:
    Instantiator instantiator;
};
static const FactoryRDesign::Entry machines(3, [](FactoryRDesign& registry, const Instantiator& services) {
    registry.RegisterFactory<CardinetteConfig>(std::make_shared<FactoryCardinette>(services));
});

DESCRIBE(CardinetteConfig, IConfig) { FIELDS(PrefabName, RootObject, Position, Scale, ModeRod, ModeBall, AcceptRod, AcceptBall, AcceptBlob) }
DESCRIBE(StretchedPart, Component) { FIELDS(m_LPart) }
DESCRIBE(CardiDropArea, Component) {}
DESCRIBE(CardiBenne, StretchedPart) { FIELDS(m_DebugLine) }
DESCRIBE(CardiGrip, StretchedPart) {}
DESCRIBE(CardiOutput, StretchedPart) {}
DESCRIBE(CardiSpot, Component) {}
DESCRIBE(CardiGpOsmose, Component) { FIELDS(m_RenderFront, m_RenderBack, m_Size) }
DESCRIBE(CardiGripOsmose, Component) { FIELDS(m_OsmoseGripBase) }
DESCRIBE(CardiScript, Component, IConfigurable)
{
    // The modes and the parts are kept, but not Value, which the first count sets.
    FIELDS(m_ModeRod, m_ModeBall, m_AcceptRod, m_AcceptOsmose, m_AcceptBlob)
    FIELDS(m_CardiGrip, m_CardiOutput, m_CardiDropArea, m_CardiBenne, m_CardiSpot, m_CardiGripOsmose, m_Particles, m_ForRods, m_ForBalls)
}
}
