#pragma once
#include "engine/drawing/Camera.h"
#include "engine/drawing/Text.h"

namespace Veltrix::Duvorov {
// A number beside the line. The rounder it is, the farther away it can still be read.
class SubTextScript : public Component {
    DESCRIBED(SubTextScript)
public:
    Ref<TextLabel> tm;
    Ref<SceneObject> m_Graduation;                         // its tick
    float v = 0, m_clampSize = 0;
    static inline float coeff = 0;                         // grows as the view zooms out
    float s = 0, r = 1;                                    // size and opacity now
    std::string oristring;

    void Init(float n);
    static std::string Format(const std::string& digits);  // in groups of three
    void ColorText(float alpha);
    static std::string ColorToHex(Colour c);
    void Frame() override;
private:
    Vector3 textAt;                                        // seen from the tick's end, at size 0.1
    std::vector<Ref<SpriteRenderer>> ticks;
};
// Keeps the numbers at their place across the screen
class GraduationPositionner : public Component {
    DESCRIBED(GraduationPositionner)
public:
    Vector3 m_ViewportPosition;
    Ref<Camera> m_Cam;
    void Frame() override;
};
}
