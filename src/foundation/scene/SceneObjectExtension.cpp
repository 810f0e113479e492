/*
 * Collects the records of an object's configurables, measures boxes around objects and plays
 * sounds on them. Render and collider bounds share one pair of templates: Extent picks the
 * starting box, and Grow widens it over the object and, if asked, its subtree. The _LL forms call
 * Grow directly, so a caller can gather several objects into one box.
 */
#include "foundation/scene/SceneObjectExtension.h"
#include "engine/bodies/Physics.h"
#include "engine/drawing/Renderer.h"
#include "foundation/sound/SoundMgr.h"

namespace Veltrix::Duvorov {
namespace SceneObjectExtension {
std::vector<IConfigurable*> GetConfigurables(const SceneObject& o) { return o.GetAll<IConfigurable>(); }
IConfigurable* GetConfigurable(const SceneObject& o) { return o.Get<IConfigurable>(); }
std::vector<std::shared_ptr<IConfig>> GetConfigs(const SceneObject& o)
{
    std::vector<std::shared_ptr<IConfig>> all;
    for (auto* c : GetConfigurables(o)) all.push_back(c->GetConfig());
    return all;
}
std::shared_ptr<IConfig> GetConfig(const SceneObject& o) { auto* c = GetConfigurable(o); return c ? c->GetConfig() : nullptr; }
// Walks a copy, as destroying a child at once can change the list of children.
void ClearAllChild(SceneObject& o) { for (auto* c : std::vector(o.Children())) DestroyNow(c); }

// An empty start does not pull the result towards the object's position
template<class T> static void Grow(Bounds& b, const SceneObject& o, bool recurs)
{
    // A box of zero size counts as empty, so the first one found replaces it, wherever it was
    // placed.
    if (auto* t = o.Get<T>()) {
        if (b.Size() == Vector3{}) b = t->WorldBounds(); else b.Include(t->WorldBounds());
    }
    if (recurs) for (auto* c : o.Children()) Grow<T>(b, *c, true);
}
template<class T> static Bounds Extent(const SceneObject& o, bool recurs)
{
    // Where no T is found, the result is a zero-sized box at the object's position.
    Bounds b{o.Position(), o.Position()};
    if (auto* t = o.Get<T>()) b = t->WorldBounds();
    if (recurs) Grow<T>(b, o, true);
    return b;
}
Bounds BoundsRender(const SceneObject& o, bool recurs) { return Extent<Renderer>(o, recurs); }
Bounds BoundsCollider(const SceneObject& o, bool recurs) { return Extent<Collider>(o, recurs); }
void BoundsRender_LL(Bounds& b, const SceneObject& o, bool recurs) { Grow<Renderer>(b, o, recurs); }
void BoundsCollider_LL(Bounds& b, const SceneObject& o, bool recurs) { Grow<Collider>(b, o, recurs); }
}
Bounds CameraExtensions::OrthographicBounds(const Camera& camera)
{
    // The camera's size is half the height of its view: size 5 and aspect 2 give a box 20 wide and
    // 10 high, flat at the camera's z.
    Vector3 at = camera.object().Position(), half{camera.size * camera.Aspect(), camera.size, 0};
    return {at - half, at + half};
}
bool BoundsExtension::BoundsContainsBounds(const Bounds& outer, const Bounds& inner, float& scale, bool x, bool y, bool z)
{
    bool inside = true;
    scale = 1;
    // The factor shrinks the box about its centre. With size 4 standing out by 0.5 it is 1 - 0.5 /
    // 2 = 0.75: the half size falls from 2 to 1.5, which brings that side back to the edge.
    auto side = [&](float out, float size, float room) {   // how far it stands out, here or beyond the opposite side
        bool isOut = out > 0 || out < -room;
        if (isOut && inside) scale = std::min(scale, 1 - out / (size / 2));
        inside = inside && !isOut;
    };
    auto size = inner.Size(), room = outer.Size();
    if (x) { side(inner.max.x - outer.max.x, size.x, room.x); side(outer.min.x - inner.min.x, size.x, room.x); }
    if (y) { side(inner.max.y - outer.max.y, size.y, room.y); side(outer.min.y - inner.min.y, size.y, room.y); }
    if (z) { side(inner.max.z - outer.max.z, size.z, room.z); side(outer.min.z - inner.min.z, size.z, room.z); }
    return inside;
}
SoundSource* ComponentExtension::PlaySound(Component& c, const std::string& sound, float volume, bool repeat) { return SoundMgr::PlaySound(sound, c.object(), volume, repeat); }
SoundSource* ComponentExtension::PlaySound(Component& c, const std::shared_ptr<Clip>& sound, float volume, bool repeat) { return SoundMgr::PlaySound(sound, c.object(), volume, repeat); }
}
