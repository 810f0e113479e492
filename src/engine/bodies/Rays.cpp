/*
 * Answers ray and point questions against the shared list of collider shapes. The two ray
 * functions hand Nearest a test from Shapes.h, get back the collider, normal and distance, and
 * then work out the hit point themselves. Each shape's place is fetched through PhysicsCare::Fresh
 * just before it is tested. A screen pick is a ray along z from the main camera, and finds nothing
 * while there is none.
 */
#include "engine/drawing/Camera.h"
#include "engine/bodies/PhysicsCare.h"
#include "engine/objects/SceneObject.h"
#include <algorithm>

// Asks all colliders that are on; their places are kept, so even thousands take microseconds
template<class F> static std::optional<RayHit> Nearest(float length, uint32_t layers, const Collider* only, F enter)
{
    std::optional<RayHit> best;
    long number = 0;
    auto ask = [&](PhysicsCare::Shape& s) {
        if (!s.on || !(layers >> s.collider->object().Layer() & 1)) return;
        auto entry = enter(PhysicsCare::Fresh(s).at);
        if (!entry || entry->distance > length) return;
        // On equal distances the lower number wins, so the order of the list does not matter: at
        // distance 3, number 4 replaces number 7, but 9 does not.
        if (best && (entry->distance > best->distance || (entry->distance == best->distance && s.number > number))) return;
        best = RayHit{s.collider, {}, entry->normal, entry->distance};
        number = s.number;
    };
    if (!only) for (auto& s : PhysicsCare::shapes) ask(s);
    else if (auto* s = PhysicsCare::Of(*only)) ask(*s);
    return best;
}

namespace Physics {
std::optional<RayHit> RayZ(Vector3 from, float length, uint32_t layers, const Collider* only)
{
    // The sign of the length picks the direction: -5 searches 5 units towards lower z.
    bool towardsViewer = length < 0;
    auto hit = Nearest(std::fabs(length), layers, only, [&](const Placed& p) { return EnterAlongZ(p, from, towardsViewer); });
    if (hit) hit->point = {from.x, from.y, from.z + (towardsViewer ? -hit->distance : hit->distance)};
    return hit;
}
std::optional<RayHit> RayXY(Vector3 from, Vector2 direction, float length, uint32_t layers, const Collider* only)
{
    // With a direction of length 1, distances come out in world units and can be held against
    // length.
    direction = direction.Normalized();
    auto hit = Nearest(length, layers, only, [&](const Placed& p) { return EnterInPlane(p, from, direction); });
    if (hit) hit->point = from + WithZ(direction * hit->distance, 0);
    return hit;
}
std::vector<Collider*> At(Vector3 point, uint32_t layers)
{
    std::vector<PhysicsCare::Shape*> found;
    for (auto& s : PhysicsCare::shapes) if (s.on && layers >> s.collider->object().Layer() & 1 && PhysicsCare::Fresh(s).at.Contains(point)) found.push_back(&s);
    // Lowest number first, the same preference Nearest has for ties.
    std::ranges::sort(found, {}, &PhysicsCare::Shape::number);
    std::vector<Collider*> all;
    for (auto* s : found) all.push_back(s->collider);
    return all;
}
std::optional<RayHit> Pick(Vector2 screenPoint, uint32_t layers)
{
    auto* camera = Camera::Main();
    return camera ? RayZ(camera->ScreenToWorld(screenPoint), 10000, layers) : std::nullopt;
}
uint32_t TouchableLayers()
{
    static const uint32_t layers = ~LayerMask({"Puzzle", "Ground", "Ignore Raycast"});
    return layers;
}
std::optional<RayHit> Pick(Vector2 screenPoint) { return Pick(screenPoint, TouchableLayers()); }
}
