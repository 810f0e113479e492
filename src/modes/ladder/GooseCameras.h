#pragma once
#include "engine/drawing/Camera.h"
#include "foundation/actions/Tweens.h"
#include "modes/ladder/BoardParts.h"

namespace Veltrix::Duvorov {
// The view travels along the ladder; meanwhile no finger scrolls it
class GooseCam : public ActionSerie {
protected:
    void ScrollCam(InterpolateFct::Equations easing, Vector3 from, Vector3 to, float seconds, float fromSize, float toSize);
    void Wait(float seconds) { AddAction(std::make_shared<ActionWait>(seconds)); }
    void Step(VoidDelegate f) { AddAction(ActionDelegate::AtStart(std::move(f))); }
    Ref<Camera> cam;
};
// Shows a new level: up to the flag and back
class Act_GooseIntroCam : public GooseCam {
public:
    Act_GooseIntroCam(Camera* camera, int max);
    static inline bool isPlaying = false;
    static inline Ref<BoardPartBase> m_BoardPartB;         // the flag
    static bool IsSomeThingPlaying();                      // any of these
private:
    void Appear();
};
// Visits what a key uncovers
class Act_GooseKeyCam : public GooseCam {
public:
    Act_GooseKeyCam(Camera* camera, BoardPartKey* key);
    static inline bool isPlaying = false;
    Ref<BoardPartKey> m_bpk;
};
// Up to the flag that was reached
class Act_GooseWinCam : public GooseCam {
public:
    Act_GooseWinCam(Camera* camera, float height);
    static inline bool isPlaying = false;
};
class Act_GooseBombCam : public GooseCam {
public:
    explicit Act_GooseBombCam(Camera* camera);
    static inline bool isPlaying = false;
};
}
