#pragma once
#include "engine/drawing/Camera.h"
#include "engine/content/Content.h"
#include "engine/bodies/Physics.h"

namespace Veltrix::Duvorov {
class BT_Ball_Item;
class BT_Generic_Item;
// Puts the camera at its height over the floor
class CameraPositionner : public Component {
    DESCRIBED(CameraPositionner)
public:
    static inline Ref<CameraPositionner> Instance;
    Vector3 position;                                      // where it put the camera
    void Start() override;
};
// Ends the world where the view can go: whatever is thrown or let go at the edge stays within reach.
// Follows "Min" and "Max", and the view itself where that cannot scroll. Balls don't stay behind what hangs in the view:
// whatever can be touched below a GUIAnchor and is no deeper than the creatures.
class WorldBorder : public Component {
    DESCRIBED(WorldBorder)
public:
    bool m_FirstView = false;                              // it stays there, however far the view climbs or zooms out
    bool m_WallsStand = false;                             // the scene moves its own walls: only balls are kept between them
    Ref<SceneObject> m_LeftWall, m_RightWall;              // a scene that takes one away later brings it; else they are made
    Rect Reach() const;                                    // what the view can show
    void Start() override;
    void PhysicsStep() override;
private:
    Vector3 firstAt;                                       // of the camera
    float firstSize = 0;
    Rect ReachOf(BT_Ball_Item& ball, Rect reach) const;
    static void KeepInside(BT_Ball_Item& ball, Rect reach);
    std::vector<Bounds> HangingInTheView() const;
    static void LeadOut(BT_Ball_Item& ball, const std::vector<Bounds>& hanging);
    static void SlideOut(BT_Generic_Item& rod, const std::vector<Bounds>& hanging);
};
// A zone that pushes bodies, towards the middle of the first view
class ForceField : public Component {
    DESCRIBED(ForceField)
public:
    Ref<BoxCollider> m_BoxColliderMinMax, m_BoxColliderMe;
    Vector3 m_Force{2, 0, 0};
    void Start() override;
    void TriggerBegan(const Contact& c) override { TriggerLasts(c); }
    void TriggerLasts(const Contact& c) override;
};
// Makes rods on demand; below zero they stand on their heads
class GeneratorScript : public Component {
    DESCRIBED(GeneratorScript)
public:
    static inline Ref<GeneratorScript> Instance;
    std::vector<std::shared_ptr<Template>> m_LPrefab;      // the first makes a one
    SceneObject* Create(int i, float offset);
    void Start() override { Instance = this; }
};
}
