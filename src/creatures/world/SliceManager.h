#pragma once
#include "creatures/items/BT_Ball_Item.h"
#include "engine/device/Input.h"
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov {
class BT_Blob_Item;

// Subtraction: the surface behind all creatures. A swipe that begins on it cuts what it crosses.
class SliceManager : public Touchable {
    DESCRIBED(SliceManager)
public:
    bool isHold = false;
    Vector2 _down, _up;                                    // the finger in the last and in this frame, in pixels
    Rect r;                                                // around the present stroke, in the world
    Ref<SceneObject> particle;                             // the trail
    float LastStart = 0;                                   // time of the last cut between two balls
    static inline bool canbeSlided = false;                // a swipe goes on; the floor does not pan meanwhile
    Vector3 m_MousePos;
    std::shared_ptr<Template> ParticlePrefab;
    bool m_ForbidScroll = false;
    // Whether the gesture is a swipe or a pan is decided; shared with the scrolling of tall scenes
    static inline bool GestureIsChoose = false;
    static inline float m_LastTimeSlice = 0;
    int lastTouchID = -1;                                  // the finger that cuts
    Vector3 m_LastMousePos, _LastP;                        // where the next stroke begins; none when zero

    void Start() override;
    void OnTouchDown() override;
    void OnTouchOver() override;
    void OnTouchUp() override;
    void ManualUpdate() override;
    void Disabled() override;

    void InitParticle();
    void InitSlice();
    void ComputeSlice();
    static Vector3 findClosestPoint(const SceneObject& parent, Vector2 point);
    static void Explode(Vector3 direction, Vector3 centre, BT_Ball_Item* b1, BT_Ball_Item* b2);
    static SceneObject* CreateBlob(int x, int y, Vector3 position);
private:
    struct Stroke { Vector2 from, to; bool rightward, vertical; Vector3 way; };
    void EndStroke();
    bool SecondFingerPlays() const;
    bool CutJoins();
    bool CutRod(const Stroke& s);
    bool CutBalls(const Stroke& s);
    bool CutBlobs();
    Vector3 TouchPoint() const;
    std::vector<Touch> palms;                              // what lay on the glass when it came
};
}
