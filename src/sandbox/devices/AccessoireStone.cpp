/*
 * Runs the beams that are stacked on a grid, and the feet with which rods stand on them. A beam
 * enters the shared StoneManager in Start and leaves it in Destroyed; in between, the manager
 * snaps its place in the hand, tells which places are free and whether the beam lies on a support.
 * A touch makes the body kinematic, letting go makes it fall, and Frame fixes it again once it
 * rests. The beams' Frame also sees to it that rods get a RodFoot.
 */
#include "sandbox/devices/AccessoireStone.h"
#include "creatures/designs/DesignFactories.h"
#include "creatures/world/WorldContent.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/content/Content.h"
#include "foundation/sound/SoundMgr.h"

namespace Veltrix::Duvorov::Core::Furniture::Accessoire {
constexpr float DepthOfBeams = 5, DepthOfPlanks = 2.5f;

// ---- life ---------------------------------------------------------------------------------------------------------
void AccessoireStone::Start()
{
    stones = Services().Get<StoneManager>();
    stones->m_LStone.emplace_back(this);
    object().SetPosition(WithZ(object().Position().XY(), DepthOfBeams));
    CreatePlanchette(m_IsVertical);
}
// Empty references go out along with this beam, so the list also sheds beams that are already
// gone.
void AccessoireStone::Destroyed() { if (stones) std::erase_if(stones->m_LStone, [this](auto& stone) { return !stone || stone == this; }); }
void AccessoireStone::CreatePlanchette(bool vertical)
{
    m_IsVertical = vertical;
    // The old plank goes first, so a beam that is laid anew carries one plank and not two.
    if (plank) DestroyNow(plank);
    float n = float(m_StoneSize);
    if (m_Renders) m_Renders->SetLocalScale({vertical ? 1.f : -1.f, 1, 1});
    plank = object().Add<BoxCollider>();
    plank->surface = Content::Load<Surface>("Mozzles/MatMozzlesStone");
    if (vertical) {
        // The upper face lies n / 2 above the beam's middle: for n = 3 the centre is at 1.3 and
        // half the thickness is 0.2, which makes 1.5.
        plank->centre = {0, n / 2 - 0.2f, -DepthOfPlanks};
        plank->size = {1, 0.4f, 1};
        return;
    }
    object().SetAngle(90);
    // After the turn by 90 degrees the beam's own x axis stands upright, so the thickness is in x
    // and the length in y. The outer face lies at 0.3 + 0.2 = 0.5.
    plank->centre = {0.3f, 0, -DepthOfPlanks};
    plank->size = {0.4f, n, 1};
}
void AccessoireStone::Frame()
{
    RodFoot::GiveToAll();
    auto* body = object().Get<Body>();
    // A held beam is left out, since the touch has made it kinematic and this line could undo
    // that. The test is repeated in each frame, so a beam that loses its support becomes dynamic
    // again and falls.
    if (body && stones && m_DgbItm && !m_DgbItm->IsHold())
        body->kinematic = body->velocity.Length() < 0.001f && stones->IsOverStone(object().Position(), m_StoneSize, m_IsVertical, this);
    if (m_IsOrientable) Update_ChangeOrientation();
}

// ---- in the child's hand -------------------------------------------------------------------------------------------
void AccessoireStone::Init()
{
    AccessoireBase::Init();
    m_DgbItm->m_TouchDown += [this] {
        // The place it is taken from is the first fallback for AdaptPositionToMouse, should
        // nothing near the pointer be free.
        m_LastPos = object().Position();
        object().Get<Body>()->kinematic = true;
    };
    m_DgbItm->m_TouchUp += [this] {
        auto* body = object().Get<Body>();
        body->velocity = {};
        body->kinematic = false;
        SoundMgr::PlaySoundOnCam("Sound/Blok1", 1);
    };
}
void AccessoireStone::HitBegan(const Contact&) { SoundMgr::PlaySoundOnCam(Random::Shared().Int(0, 2) ? "Sound/Blok2" : "Sound/Blok3", 1); }
Vector3 AccessoireStone::AdaptPositionToMouse(Vector3 position)
{
    if (!stones) return position;
    auto snapped = stones->SnapPos(m_StoneSize, m_IsVertical, position);
    // Places are tried from the snapped one outwards; the first free one wins and is remembered.
    // With none free the beam stays where it fitted last.
    for (auto& aside : GetAllPositions(m_StoneSize, m_IsVertical))
        if (stones->PositionIsFree(snapped + aside, m_StoneSize, m_IsVertical, this)) return m_LastPos = snapped + aside;
    return m_LastPos;
}
std::vector<Vector3> AccessoireStone::GetAllPositions(int n, bool vertical)
{
    std::vector<Vector3> all{{}};
    Vector3 along = vertical ? Vector3{0, 0.5f, 0} : Vector3{0.5f, 0, 0};
    // For n = 4 the offsets are 0, 0.5, -0.5, 1 and -1 along the beam; for n up to 2 there is only
    // 0. The order counts, as the caller takes the first that fits.
    for (int k = 1; k <= n - 2; ++k) for (int way : {k, -k}) all.push_back(along * float(way));
    return all;
}

// ---- records ----------------------------------------------------------------------------------------------------------
bool AccessoireStone::CanConfig_LL(const IConfig* config) const { return dynamic_cast<const AccessoireStoneConfig*>(config); }
void AccessoireStone::Configure_LL(const std::shared_ptr<IConfig>& config)
{
    AccessoireBase::Configure_LL(config);
    auto record = std::dynamic_pointer_cast<AccessoireStoneConfig>(config);
    if (!record) return;
    // Only the fields change here; Start lays the plank from them.
    m_IsVertical = record->IsVertical;
    if (record->StoneSize > 0) m_StoneSize = record->StoneSize;
}
std::shared_ptr<IConfig> AccessoireStone::GetConfig_LL() const
{
    auto record = std::make_shared<AccessoireStoneConfig>();
    Describe(*record);
    record->IsVertical = m_IsVertical;
    record->StoneSize = m_StoneSize;
    return record;
}

// The scene's manager of beams
static const FactoryRDesign::Entry manager(0, [](FactoryRDesign&, const Instantiator& services) { services->BindIfNone(std::make_shared<StoneManager>()); });

// ---- rods on beams ------------------------------------------------------------------------------------------------------
static float feetGiven = -1;
RESETS(feetGiven)
void RodFoot::GiveToAll()
{
    // The first call at a given time does the work and later ones return, however many beams ask
    // in one frame. The start value -1 lets a first call at time 0 through.
    if (std::exchange(feetGiven, Now()) == Now()) return;
    for (auto* rod : WorldContent::All<BT_TetriBlock_Item>()) if (!rod->object().Get<RodFoot>()) rod->object().Add<RodFoot>();
}
void RodFoot::Frame()
{
    auto* rod = object().Get<BT_TetriBlock_Item>();
    auto* solid = rod ? dynamic_cast<BoxCollider*>(rod->m_ColliderPhysic.get()) : nullptr;
    if (!solid) return;
    if (!foot) {
        foot = object().Add<BoxCollider>();
        foot->size = {0.2f, 0, 0.4f};
        foot->surface = Content::Load<Surface>("Mozzles/MatMozzlesStone");
        // The foot does not collide with the floor "Cube_Down"; it is there for planks.
        if (auto* ground = Find("Cube_Down")) if (auto* floor = ground->Get<Collider>()) Physics::Ignore(*foot, *floor);
    }
    // Follows the rod's own collider in each frame: with centre 0 and height 4 the foot lies at
    // -2. Its depth of 2.6 to 3 falls within a plank's 2 to 3 when the rod is at depth 0.
    foot->centre = {0, solid->centre.y - solid->size.y / 2, 2.8f};
    foot->SetOn(!rod->m_TetriFrom && !rod->IsHoldRecurs() && !rod->m_IsTaken);
}
DESCRIBE(AccessoireStoneConfig, AccessoireBaseConfig) { FIELDS(IsVertical, StoneSize) }
DESCRIBE(AccessoireStone, AccessoireBase) { FIELDS(m_StoneSize, m_IsVertical) }
DESCRIBE(RodFoot, Component) {}
}
