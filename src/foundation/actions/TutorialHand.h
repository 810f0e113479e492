#pragma once
#include "engine/drawing/Animator.h"
#include "foundation/actions/Tweens.h"

// A pointing hand shows what to do: it appears, glides, taps, presses and goes
namespace Veltrix::Duvorov {
class GUIAnchor;

class ActionTutobase : public ActionDelegate {
public:
    explicit ActionTutobase(SceneObject* hand);
    Ref<SceneObject> m_Hand;
    Ref<Animator> m_Anim;
protected:
    bool IsIn(const char* state) const { return m_Anim && m_Anim->IsIn(state); }
};
class ActionTutoAD : public ActionTutobase {               // appears or goes
public:
    ActionTutoAD(SceneObject* hand, bool appear);
    bool m_Appear;
};
class ActionTutoClic : public ActionTutobase {             // taps
public:
    explicit ActionTutoClic(SceneObject* hand);
    bool m_HasStartClic = false;
};
class ActionTutoClicDownUp : public ActionTutobase {       // presses, or lets go
public:
    ActionTutoClicDownUp(SceneObject* hand, bool down);
    bool m_IsDown;
};
// Glides in the world, 10 units a second times its factor; without a start from wherever the hand is
class ActionTutoMove : public ActionTutobase {
public:
    ActionTutoMove(SceneObject* hand, Vector3 start, Vector3 end, float speedFactor = 1);
    ActionTutoMove(SceneObject* hand, Vector3 end, float speedFactor = 1);
    void ComputeAction();
    Vector3 m_StartPos, m_EndPos;
    std::shared_ptr<ActionInterpolateVec> m_ActIntV;
    float m_SpeedFactor;
};
// Glides over the screen in one second
class ActionTutoMoveAnchor : public ActionTutobase {
public:
    ActionTutoMoveAnchor(SceneObject* hand, Vector3 start, Vector3 end, float speedFactor = 1);
    ActionTutoMoveAnchor(SceneObject* hand, Vector3 end, float speedFactor = 1);
    void ComputeAction();
    Vector3 m_StartPos, m_EndPos;
    std::shared_ptr<ActionInterpolateVec3> m_ActIntV;
    float m_SpeedFactor;
};
}
