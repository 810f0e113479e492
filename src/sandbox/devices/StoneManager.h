#pragma once
#include "engine/base/Container.h"
#include "engine/objects/SceneObject.h"

namespace Veltrix::Duvorov::Core::Furniture {
namespace Accessoire { class AccessoireStone; }
using Accessoire::AccessoireStone;

// The grid on which beams are built, and what stands on it. Ask the scene's services for it.
class StoneManager : public Shared {
public:
    std::vector<Ref<AccessoireStone>> m_LStone;
    bool m_GroundFound = false;
    float m_GroundZero = 0;

    static float DetectGround_LL();
    void DetectGround();
    Vector3 SnapPos(int n, bool vertical, Vector3 position);
    static Vector3 SnapPos_LL(int n, bool vertical, Vector3 position, float ground);
    static Rect GetRect(Vector3 position, int n, bool vertical, float margin);
    bool PositionIsFree(Vector3 position, int n, bool vertical, const AccessoireStone* stone) const;       // for that one
    bool IsOverStone(Vector3 position, int n, bool vertical, const AccessoireStone* stone) const;          // or on the ground
};

// A place on the same grid
class StoneAnchor : public Component { DESCRIBED(StoneAnchor) public: void Snap(); };
}
namespace Veltrix::Duvorov {
using Core::Furniture::StoneAnchor;
using Core::Furniture::StoneManager;
}
