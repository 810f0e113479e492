#pragma once
#include "creatures/Neighbours.h"
#include "engine/content/Content.h"
#include "engine/drawing/Renderer.h"
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov {
// Carries a number exactly as high as it is worth, waits there, and brings it home when it is tapped
class RocketScript : public Touchable, public IRocketScript {
    DESCRIBED(RocketScript)
public:
    enum Paid { Rod, Ball };
    float m_Distance = 0, m_TimeStart = 0, m_Duration = 7;
    static inline std::vector<Ref<RocketScript>> m_LShop;
    int m_Type = Rod;
    float inity = 0;                                       // its home
    bool AllowBackward = false, isOnTop = false;
    float isOntopTimeStamp = 0, AllowBackwardTimeStamp = 0;
    Ref<SceneObject> m_Idle, m_Flying, m_Waiting;          // how it looks
    Ref<SpriteRenderer> m_Pilot;

    void OnUserPay(SceneObject& item) override;
    void Launch(float distance);
    bool IsUnder(Vector3 finger) const;                    // on the screen
    void ComeHome();                                       // if it waits at the top
    void OnTouchDown() override;
    void Created() override;
    void Frame() override;
    void Destroyed() override;
private:
    float Progress() const;
    void Fly(float t);
    void Land();
    void Show();
};
// The ribbon that a flight leaves behind
class RocketTrailScript : public Component { DESCRIBED(RocketTrailScript) public: void Frame() override; };
class TrailManager : public Component {
    DESCRIBED(TrailManager)
public:
    static inline Ref<TrailManager> Instance;
    std::vector<Ref<RocketTrailScript>> m_LTrail;
    std::shared_ptr<Template> m_TrailPrefab;
    void NewTrail();
    void Created() override { Instance = this; }
};
}
