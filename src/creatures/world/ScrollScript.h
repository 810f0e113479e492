#pragma once
#include "engine/drawing/Camera.h"

namespace Veltrix::Duvorov {
// Lets a child drag a tall world up and down. It shares the finger with the cutting of creatures: what shows first gets it.
class ScrollScript : public Component {
    DESCRIBED(ScrollScript)
public:
    static inline Ref<ScrollScript> Instance;
    Vector3 MousePos, MousePosOld;                         // pixels; zero: no pan
    Ref<Camera> cam;
    Ref<SceneObject> m_Min, m_Max;                         // corners of the scene
    Vector3 MousePosDown, m_CamOriPos, delta;
    int lastNumberTouch = 0;

    void Reset();
    void LiteReset();
    Rect GetSceneRect() const;
    float GetMaxCamSize() const { return GetSceneRect().height / 2; }
    Vector3 MoveIsCorrect(Vector3 delta) const;            // what keeps the view within the scene
    static bool OneIsHold();
    static bool AngleIsVertical(float degrees);

    void Start() override;
    void Frame() override;
    void PointerDown() override;
    void PointerUp() override;
private:
    void Pan();
};
}
