#pragma once
#include "engine/objects/Component.h"
#include "engine/base/Numbers.h"

namespace Veltrix::Duvorov {
// Moves the view along the floor between the objects "Min" and "Max", with a rubber band at the ends
class FloorScrollScript : public Component {
    DESCRIBED(FloorScrollScript)
public:
    static inline Vector3 MousePos, MousePosOld;           // pixels; zero: no pan
    static inline Ref<SceneObject> PosMin, PosMax;         // the floor's ends
    static inline Vector3 delta;                           // carried from frame to frame: the view glides on
    static inline Ref<FloorScrollScript> Instance;
    static inline bool activecol = false;                  // whether the side walls collide
    bool m_BlocScroll = false;

    static Vector3 move(Vector3 delta, bool isSimulation); // what was really moved; the view goes the other way
    void MouseDown();
    void MouseRelease();
    void Start() override;
    void Frame() override;
    void PointerOver() override;
private:
    static void SwitchWalls();
    void LeaveRoom();
};
}
