#pragma once
#include "engine/drawing/Camera.h"
#include "engine/objects/SceneObject.h"
#include "engine/device/Sound.h"
#include "foundation/records/IConfig.h"

namespace Veltrix::Duvorov {
// What many scenes do with their objects
namespace SceneObjectExtension {
    std::vector<IConfigurable*> GetConfigurables(const SceneObject& _go);       // in component order
    IConfigurable* GetConfigurable(const SceneObject& _go);                     // the first, or null
    std::vector<std::shared_ptr<IConfig>> GetConfigs(const SceneObject& _go);
    std::shared_ptr<IConfig> GetConfig(const SceneObject& _go);
    template<class T> bool IsTypeOf(const SceneObject& _go) { return _go.Get<T>() != nullptr; }
    void ClearAllChild(SceneObject& _go);                  // at once

    Bounds BoundsRender(const SceneObject& _go, bool _recurs = true);           // the drawn extent, of the whole subtree if asked
    Bounds BoundsCollider(const SceneObject& _go, bool _recurs = true);
    void BoundsRender_LL(Bounds& _bd, const SceneObject& _go, bool _recurs = true);
    void BoundsCollider_LL(Bounds& _bd, const SceneObject& _go, bool _recurs = true);
}
namespace CameraExtensions { Bounds OrthographicBounds(const Camera& camera); }
namespace BoundsExtension {
    // Does the second box lie within the first on the chosen axes, and by which factor must it shrink to fit
    bool BoundsContainsBounds(const Bounds& _bd, const Bounds& _bd2, float& _scl, bool _x = true, bool _y = true, bool _z = true);
}
namespace VectorExtensions {
    inline Vector3 SetX(Vector3 v, float x) { return {x, v.y, v.z}; }
    inline Vector3 SetY(Vector3 v, float y) { return {v.x, y, v.z}; }
    inline Vector3 SetZ(Vector3 v, float z) { return {v.x, v.y, z}; }
    inline Vector2 SetX(Vector2 v, float x) { return {x, v.y}; }
    inline Vector2 SetY(Vector2 v, float y) { return {v.x, y}; }
    inline Vector3 SetZ(Vector2 v, float z) { return {v.x, v.y, z}; }
}
namespace ComponentExtension {
    // On the component's own object; null when the clip does not exist
    SoundSource* PlaySound(Component& _mono, const std::string& _sound, float _vol = 1, bool _repeat = false);
    SoundSource* PlaySound(Component& _mono, const std::shared_ptr<Clip>& _sound, float _vol = 1, bool _repeat = false);
}
}
