/*
 * Fits stones to a grid of half units above the ground and tells whether a place is free and
 * whether something there bears a stone. The questions are answered with upright rectangles built
 * from each stone's position, length and direction. SnapPos has the ground looked up, and
 * IsOverStone relies on that height.
 */
#include "sandbox/devices/StoneManager.h"
#include "engine/base/Log.h"
#include "foundation/geometry/MathUtil.h"
#include "sandbox/devices/AccessoireStone.h"

namespace Veltrix::Duvorov::Core::Furniture {
// ---- the grid: half units, from the ground up -------------------------------------------------------------------
float StoneManager::DetectGround_LL()
{
    auto* ground = Find("Map/Cube_Down");
    auto* box = ground ? ground->Get<BoxCollider>() : nullptr;
    if (!box) Log::Info(ground ? "BoxCollider not found in Cube_Down" : "Cube_Down not found in scene");
    // The top face of the box: at y -1 with centre 0, size 1 and scale 2 it is 0. Without a box
    // the ground counts as 0.
    return box ? ground->LocalPosition().y + (box->centre.y + box->size.y / 2) * ground->LocalScale().y : 0;
}
void StoneManager::DetectGround()
{
    // Looked up once; a failed search is not repeated either.
    if (!std::exchange(m_GroundFound, true)) m_GroundZero = DetectGround_LL();
}
Vector3 StoneManager::SnapPos(int n, bool vertical, Vector3 position)
{
    DetectGround();
    return SnapPos_LL(n, vertical, position, m_GroundZero);
}
Vector3 StoneManager::SnapPos_LL(int n, bool vertical, Vector3 position, float ground)
{
    // A standing stone of 4 over ground 0 has its middle at 2 or higher: a wish for (1.3, 1.3)
    // becomes (1.5, 2.01).
    float lowest = ground + (vertical ? float(n) / 2 : 0.5f), y = std::max(position.y, lowest);
    return {float(Round(2 * position.x)) / 2, float(Round(2 * (y - ground))) / 2 + ground + 0.01f, position.z};
}
Rect StoneManager::GetRect(Vector3 p, int n, bool vertical, float margin)
{
    float width = (vertical ? 1 : float(n)) - margin, height = (vertical ? float(n) : 1) - margin;
    return {p.x - width / 2, p.y - height / 2, width, height};
}

// ---- who stands where -------------------------------------------------------------------------------------------
static float SpeedOf(const AccessoireStone& stone)
{
    auto* body = stone.object().Get<Body>();
    return body ? body->velocity.Length() : 0;
}
static Rect RectOf(const AccessoireStone& stone, float margin) { return StoneManager::GetRect(stone.object().Position(), stone.m_StoneSize, stone.m_IsVertical, margin); }

bool StoneManager::PositionIsFree(Vector3 position, int n, bool vertical, const AccessoireStone* stone) const
{
    // The margin lets neighbours touch: standing stones at x 0 and 1 do not cross, at 0 and 0.5
    // they do.
    auto wanted = GetRect(position, n, vertical, 0.4f);
    for (auto& other : m_LStone) {
        if (!other || other == stone || !RectUtil::RctCrossRct(RectOf(*other, 0.4f), wanted)) continue;
        // Stones that are held or moving do not block a place.
        if (!(other->m_DgbItm && other->m_DgbItm->IsHold()) && SpeedOf(*other) < 0.00001f) return false;
    }
    return true;
}
bool StoneManager::IsOverStone(Vector3 position, int n, bool vertical, const AccessoireStone* stone) const
{
    // Wide enough to accept the 0.01 that snapping adds.
    constexpr float near = 0.05f;
    auto own = GetRect(position, n, vertical, 0);
    if (std::fabs(own.y - m_GroundZero) < near) return true;
    for (auto& other : m_LStone) {
        auto* body = other && other != stone ? other->object().Get<Body>() : nullptr;
        if (!body || !body->kinematic) continue;
        auto below = RectOf(*other, 0);
        if (std::fabs(own.y - (below.y + below.height)) >= near) continue;
        // They overlap if both together span less than the sum of their widths: 0 to 4 and 3 to 7
        // span 7 of 8. Edges that merely meet do not bear.
        if (std::max(own.x + own.width, below.x + below.width) - std::min(own.x, below.x) < own.width + below.width) return true;
    }
    return false;
}
// Needs no manager, as it uses the static functions and finds the ground anew.
void StoneAnchor::Snap() { object().SetPosition(StoneManager::SnapPos_LL(1, true, object().Position(), StoneManager::DetectGround_LL())); }
DESCRIBE(StoneAnchor, Component) { METHOD(Snap) }
}
