#pragma once
#include "engine/content/Content.h"
#include "modes/biggerzone/ScBiggerZone.h"

namespace Veltrix::Duvorov {
// Between the top of the tower and all of it. One button for each way: the sign of its offset says which.
class BT_ZoomBiggerZone : public Component {
    DESCRIBED(BT_ZoomBiggerZone)
public:
    float m_ZoomOffset = 0.05f;                            // above 0: shown while all of the tower is
    Ref<SceneObject> m_ToolBox;                            // hidden meanwhile
    static inline ScBiggerZone::CamState m_LastState = ScBiggerZone::CamState::Down;
    bool lastState = false;
    void PointerDown() override;
    void Frame() override;
};
// Between the top of the tower and the ground
class BT_ArrowBiggerZone : public Component {
    DESCRIBED(BT_ArrowBiggerZone)
public:
    bool isDown = false;
    void PointerDown() override;
    void Frame() override;
};
// The next stage
class BT_NextStep : public Component { DESCRIBED(BT_NextStep) public: void PointerDown() override; };

// The tape from 0 to 100 at the screen's left edge
class BiggerGraduationPositionner : public Component {
    DESCRIBED(BiggerGraduationPositionner)
public:
    std::shared_ptr<Template> m_GraduationPrefab10, m_GraduationPrefab5;
    std::vector<Ref<SceneObject>> m_LGraduation;
    void Created() override;
    void Frame() override;
};
// One of its marks: it shows once a rod has grown that tall
class BiggerGraduationScript : public Component {
    DESCRIBED(BiggerGraduationScript)
public:
    bool m_IAmAFive = false;                               // no ten
    static inline float HighestHead = 0;
    void Created() override;
    void Frame() override;
private:
    int shown = -1;
};
// Sends back what is thrown out of the sky
class BiggerZoneCeilScript : public Component { DESCRIBED(BiggerZoneCeilScript) public: void TriggerLasts(const Contact& c) override; };
// A label that tells its own height
class BiggerZoneGoalViewer : public Component { DESCRIBED(BiggerZoneGoalViewer) public: void Frame() override; };
// Counts the time that the child spends here
class BZTimeCounter : public Component { DESCRIBED(BZTimeCounter) public: void PhysicsStep() override; };
}
