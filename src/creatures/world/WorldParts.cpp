#include "creatures/world/WorldParts.h"
#include "creatures/items/BT_Ball_Item.h"
#include "creatures/items/BT_TetriBlock_Item.h"
#include "creatures/world/FloorScrollScript.h"
#include "creatures/world/WorldContent.h"
#include "engine/Engine.h"
#include "foundation/widgets/Layout.h"
#include <algorithm>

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

// ---- the border -----------------------------------------------------------------------------------------
constexpr float WallWidth = 50, WallHeight = 200;          // wide enough to push back who lay at the edge of a wider view
Rect WorldBorder::Reach() const
{
    auto* camera = Camera::Main();
    auto at = camera->object().Position();
    if (m_WallsStand) {
        float from = m_LeftWall->Get<Collider>()->WorldBounds().max.x, to = m_RightWall->Get<Collider>()->WorldBounds().min.x;
        return {from, at.y - camera->size, to - from, camera->Height()};
    }
    if (m_FirstView) return {firstAt.x - firstSize * camera->Aspect(), firstAt.y - firstSize, 2 * firstSize * camera->Aspect(), 2 * firstSize};
    auto *min = Find("Min"), *max = Find("Max");
    auto* scroller = FloorScrollScript::Instance.get();
    bool scrolls = scroller && !scroller->m_BlocScroll && min && max;
    float half = camera->Width() / 2, from = scrolls ? min->Position().x : at.x, to = scrolls ? max->Position().x : at.x;
    return {from - half, at.y - camera->size, to - from + 2 * half, camera->Height()};
}
void WorldBorder::Start()
{
    if (auto* camera = Camera::Main()) {
        firstAt = camera->object().Position();
        firstSize = camera->size;
    }
    if (!m_WallsStand) for (auto* wall : {&m_LeftWall, &m_RightWall}) {
        if (!*wall) *wall = new SceneObject("Wall", &object());
        (*wall)->SetLayer(LayerNamed("Ground"));
        (*wall)->Add<BoxCollider>()->size = {WallWidth, WallHeight, 4};
    }
    PhysicsStep();
}
void WorldBorder::PhysicsStep()
{
    if (!Camera::Main() || !m_LeftWall || !m_RightWall) return;
    auto reach = Reach();
    auto place = [this](SceneObject& wall, float x) { if (!m_WallsStand && wall.Position().x != x) wall.SetPosition({x, WallHeight / 4, 1}); };
    place(*m_LeftWall, reach.x - WallWidth / 2);
    place(*m_RightWall, reach.x + reach.width + WallWidth / 2);
    if (auto* floor = Find("Cube_Down")) {
        float top = reach.y + reach.height;
        if (reach.y > floor->Position().y + reach.height) return;      // the view has gone up to a shelf
        reach.y = std::max(reach.y, floor->Position().y + 0.5f);
        reach.height = top - reach.y;
    }
    std::optional<std::vector<Bounds>> hanging;
    for (auto* item : WorldContent::All<BT_Generic_Item>()) {
        if (item->m_IsTaken || !item->m_Rigidbody || item->IsHoldRecurs()) continue;
        auto* ball = dynamic_cast<BT_Ball_Item*>(item);
        if (ball && !ball->m_Follow) {
            KeepInside(*ball, ReachOf(*ball, reach));
            if (!hanging) hanging = HangingInTheView();
            LeadOut(*ball, *hanging);
        }
        if (!ball && !item->m_TetriFrom && item->object().Position().y > reach.Centre().y) {
            if (!hanging) hanging = HangingInTheView();
            SlideOut(*item, *hanging);
        }
        auto& rise = item->m_Rigidbody->velocity.y;        // a quick hand would throw a rod up for half a minute
        if (!ball && item->object().Position().y > reach.y + reach.height) rise = std::min(rise, 0.0f);
    }
}
// Who floats in the first view stays there until somebody moves it
Rect WorldBorder::ReachOf(BT_Ball_Item& ball, Rect reach) const
{
    float half = Camera::Main()->Width() / 2, from = std::max(reach.x, firstAt.x - half), to = std::min(reach.x + reach.width, firstAt.x + half);
    bool wasSeen = ball.StartPosition.x > from && ball.StartPosition.x < to;
    if (m_WallsStand || !wasSeen || ball.WasMoved()) return reach;
    return {from, reach.y, to - from, reach.height};
}
// Balls float: they also need a ceiling, which rods that fall in from above must not meet. The lower digits trail to the right.
void WorldBorder::KeepInside(BT_Ball_Item& ball, Rect reach)
{
    if (!ball.m_Rigidbody) return;
    auto at = ball.object().Position();
    auto& v = ball.m_Rigidbody->velocity;
    auto turnBack = [](float& speed, float at, float low, float high) {
        if (at > high) speed = std::min(speed, std::max(-10.0f, (high - at) * 5));
        if (at < low) speed = std::max(speed, std::min(10.0f, (low - at) * 5));
    };
    float trail = float(ball.Chain().size()) - 1;
    turnBack(v.x, at.x, reach.x + 0.5f, reach.x + reach.width - 0.5f - trail);
    turnBack(v.y, at.y, reach.y + 0.5f, reach.y + reach.height - 0.5f);
    if (at.y > reach.y + reach.height - 0.2f) v = {std::copysign(3.0f, std::fabs(v.x) > 0.1f ? v.x : reach.Centre().x - at.x), std::min(v.y, -1.0f)};  // a tower may hold it up: it leaves by the side
}

// Balls float: one that came to rest behind a button, pad or pipe would be lost, and who reaches for it would press the button
std::vector<Bounds> WorldBorder::HangingInTheView() const
{
    constexpr float behindCreatures = 1;                   // there a button hides nobody
    auto middle = Camera::Main()->object().Position();
    std::vector<Bounds> all;
    for (auto* anchor : FindAll<GUIAnchor>()) {
        if (!anchor->IsOn() || anchor->object().InScene() != object().InScene()) continue;         // the loading curtain falls away
        for (auto* c : anchor->object().AllBelow<Collider>()) {
            if (!c->IsOn() || !(Physics::TouchableLayers() >> c->object().Layer() & 1) || c->object().Position().z > behindCreatures) continue;
            auto b = c->WorldBounds();
            if (!b.Contains({middle.x, middle.y, b.Centre().z})) all.push_back(b);     // behind a panel there is no way out
        }
    }
    return all;
}
void WorldBorder::LeadOut(BT_Ball_Item& ball, const std::vector<Bounds>& hanging)      // towards the middle of the view
{
    constexpr float pace = 2, room = 1;                    // half a ball, and as much for a finger that doesn't hit well
    auto first = ball.object().Position().XY(), last = ball.GetLast()->object().Position().XY();
    auto way = (Camera::Main()->object().Position().XY() - (first + last) / 2).Normalized();
    Vector2 low{std::min(first.x, last.x), std::min(first.y, last.y)}, high{std::max(first.x, last.x), std::max(first.y, last.y)};     // the lower digits of a thrown one lag behind
    auto& v = ball.m_Rigidbody->velocity;
    for (auto& b : hanging) {
        float covered = std::min({b.max.x - low.x, high.x - b.min.x, b.max.y - low.y, high.y - b.min.y}) + room;
        float missing = pace * std::min(covered, 1.0f) - Dot(v, way);
        if (covered > 0 && missing > 0) v += way * missing;
    }
}

// A rod that was put on a high tower, behind a button, slides off: who reaches for it would leave
void WorldBorder::SlideOut(BT_Generic_Item& rod, const std::vector<Bounds>& hanging)
{
    constexpr float pace = 2, atRest = 0.5f, push = 0.25f;             // in each step; pressed harder against another one, it would hang on its side
    auto at = rod.object().Position();
    float ends = float(std::abs(rod.m_Value) - 1) / 2;
    constexpr float gap = 0.1f;                            // between two pads nobody shows either
    auto isBehind = [&](auto& b) { return at.x > b.min.x - gap && at.x < b.max.x + gap && at.y - ends > b.min.y && at.y + ends < b.max.y; };
    if (rod.m_Rigidbody->velocity.Length() > pace + atRest || std::ranges::none_of(hanging, isBehind)) return;
    rod.EndTimedKinematic();
    auto& v = rod.m_Rigidbody->velocity;
    bool slides = std::fabs(v.x) > 0.1f && std::fabs(v.y) < 0.1f;         // who was thrown up there comes back
    float way = std::copysign(1.0f, slides ? v.x : Camera::Main()->object().Position().x - at.x);      // who slides goes on: pads may hang in the middle, too
    v.x += way * std::clamp(pace - way * v.x, 0.0f, push);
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
DESCRIBE(WorldBorder, Component) { FIELDS(m_FirstView, m_WallsStand, m_LeftWall, m_RightWall) }
DESCRIBE(ForceField, Component) { FIELDS(m_BoxColliderMinMax, m_BoxColliderMe, m_Force) }
DESCRIBE(GeneratorScript, Component) { FIELDS(m_LPrefab) }
}
