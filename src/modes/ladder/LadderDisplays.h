#pragma once
#include "engine/drawing/Text.h"
#include "engine/objects/SceneObject.h"

namespace Veltrix::Duvorov {
// The beam over the spot: it blinks until a level stands, then grows as high as the ladder
class LightAnimator : public Component {
    DESCRIBED(LightAnimator)
public:
    Vector3 ScaleTarget;
    Ref<SceneObject> OnOff;
    void Init(float x, float y, float z);
    void Reset() { Init(0, 0, 0); }
    void UpdateOnOff();
    void Frame() override;
};
// The hills behind it grow with the view, and stay on the ground when that climbs
class StandsOnGround : public Component {
    DESCRIBED(StandsOnGround)
public:
    float m_Height = 0;                                    // of the ground, in the first view
    void LateFrame() override;
};
// A number beside the ladder. As the view zooms out the tens grow and the others fade.
class BoardPartValue : public Component {
    DESCRIBED(BoardPartValue)
public:
    Vector3 oriscale;
    int m_Value = 0;
    void Created() override;
    void LateFrame() override;
};
// Two fingers or the wheel zoom the ladder, between 8 and all of it; a pinch may go a little farther and springs back
class SpaceBG_StateZoom2 : public Component {
    DESCRIBED(SpaceBG_StateZoom2)
public:
    static inline Ref<SpaceBG_StateZoom2> Instance;
    float m_DistRef = 0, m_ScaleRef = 0, m_LastDelta = 0, m_ZoomTarget = 8, m_ZoomReal = 8;
    int lastNumberTouchCount = 0;
    void Reset();
    void ManualStart();
    void ManualUpdate();
    void Created() override { Instance = this; }
    void Frame() override { ManualUpdate(); }
private:
    void Pinch(float largest);
};
}
