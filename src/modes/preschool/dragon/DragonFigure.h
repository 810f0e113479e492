#pragma once
#include "engine/bodies/Physics.h"
#include "engine/drawing/Animator.h"
#include "engine/objects/SceneObject.h"

namespace Veltrix::Duvorov::Core::PreSchool {
class Dragon;

// The dragon as it is seen: the clips of its moods say how it holds itself, and its mouth opens as high as the wish
class DragonFigure : public Component {
    DESCRIBED(DragonFigure)
public:
    // Written by the present mood's clip in each frame; what it leaves out is at rest. Degrees counter-clockwise.
    float m_Open = 0, m_Gap = 0;                           // the mouth: part of the wish's height, and units besides
    float m_Rise = 0, m_Nod = 0, m_Wave = 0, m_Wag = 0, m_Droop = 0;      // arms and ears: outward on both sides
    float m_Squash = 0, m_Full = 0;                       // how much flatter the body, how much larger the belly
    int m_Eyes = 0, m_Extra = 0;                           // which of the lists below is shown; extras count from 1

    Ref<Dragon> m_Dragon;
    Ref<SceneObject> m_Head, m_Crown, m_Throat, m_Face, m_Belly, m_TailTip;
    std::vector<Ref<SceneObject>> m_LArm, m_LEar;          // left, right
    std::vector<Ref<SceneObject>> m_LEyes, m_LExtra;
    std::vector<Ref<SceneObject>> m_LNear, m_LFar;         // seen only while the feet are below the ground, or above it
    Ref<BoxCollider> m_HeadTouch;                          // goes up and down with the crown
    float m_Ground = 1.1f;

    void Frame() override;
    void LateFrame() override;
private:
    struct Soft {                                          // comes to rest after one overshoot
        float at = 0, speed = 0;
        float To(float goal);
    };
    void OpenMouth();
    void LookAtCreature();
    Soft lift, sink, aside, rise, head, arms, tail, ears, squash, belly;
};
}
