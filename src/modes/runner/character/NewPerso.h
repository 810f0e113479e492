#pragma once
#include "engine/base/Routine.h"
#include "engine/content/Content.h"
#include "engine/drawing/Animator.h"
#include "engine/drawing/Text.h"
#include "foundation/sound/SoundAmbiance.h"
#include "modes/runner/level/RN_Level.h"

namespace Veltrix::Duvorov::Core::Runner {
class BT_ChangeInputFinger;

// The runner. It runs by itself; the child gives the number of units that it flies above the ground it jumped from.
class NewPerso : public Component {
    DESCRIBED(NewPerso)
public:
    enum class State { Start, Run, Jump, Fall, GoBack, Win };
    enum class InputStyle { MultiTouch, HeadKeyboard, NumberKeyboard };
    // The tower of cubes that grows under a new jump
    struct JumpAnim {
        float m_TimeStart = 0, m_TimeDelay = 0.005f, m_TimeDelayRef = 0.4f, m_HeightStart = 0;
        int m_NbFingerJump = 0, m_NbFingerCurrent = 0;
    };
    static inline Ref<NewPerso> Instance;
    static constexpr float Threshold1 = 0.75f, Threshold2 = 0.85f;     // shares of the stars that win one and two

    State m_State = State::Start, m_LastState = State::Win;
    bool m_Pause = false;
    std::shared_ptr<Template> ChocEffect, GroundEffectL, FireWorks;
    Ref<SpriteRenderer> m_Shadow;
    Ref<SoundAmbiance> m_ambiance;
    int m_StartingPV = 100;
    float m_SpeedX = 4, m_SpeedYMax = 3, m_AccY = 0.5f, m_DelayToTargetY = 1, GoBack_Distance = 3;
    Ref<SceneObject> m_Crown, m_Phylact;
    Ref<TextLabel> m_TxtShowTarget;
    Ref<SceneObject> m_Phylact256, m_Phylact256_Quad, m_Phylact256_Patt, m_Phylact128, m_Phylact128_Patt;
    int m_PV = 0, m_Bonus = 0;
    float m_SpeedY = 0;
    bool m_ImpactTriggered = false;
    float m_GroundHeight = 0;
    int m_NbFingerUpdate = 0, m_NbFinger = 0;
    float m_LastJumpHeight = 0, m_StartingJump_GroundHeight = 0;
    bool ImpactEnCours = true, GoBackCanStop = false;
    float OldPosition_GoBack = 0;
    bool m_HasTouchedGroundOnce = false, m_hasJustJumped = false;
    float m_DurationOfANewJump = 0;                        // when the jump began, 0 between jumps
    Ref<SceneObject> m_Cloud;
    Ref<TextLabel> m_CloudTxt, m_CloudInterTxt;
    float StartFallY = 1000;
    Ref<Animator> m_Animator;
    std::shared_ptr<RN_Level> m_Level;
    InputStyle m_InputStyle = InputStyle::NumberKeyboard;
    int m_Keyboard_NbFinger = 0;                           // the key that is held, 0 for none
    bool isCeilLocked = false, isFloorLocked = false;
    std::vector<Ref<BT_ChangeInputFinger>> m_BTInput;      // one for each style
    std::shared_ptr<Template> m_FakeOne, m_PrefabShowValue;
    JumpAnim m_JumpAnim;
    std::vector<std::shared_ptr<Material>> m_MatLine;
    bool m_IntroAnimIsPlaying = false;
    float m_ForwardSpeedCoeff = 1, m_ForwardSpeedCoeffSmoothed = 1;
    float smoothedHeight = 0, smoothedFloor = 0;           // of what lies around, for the camera
    Ref<SceneObject> m_Picture;                            // all that is seen of it

    void Restart();
    void TogglePause() { m_Pause = !m_Pause; }
    void SetPause(bool pause) { m_Pause = pause; }
    void SetLevel(std::shared_ptr<RN_Level> level) { m_Level = std::move(level); }
    int GetMaxBonus() const { return m_Level ? m_Level->m_MaxBonus : 0; }
    int GetBonus() const { return m_Bonus; }
    int GetPV() const { return m_PV; }
    Vector2 GetPosFlag() const { return m_Level ? m_Level->m_PosFlag : Vector2{}; }
    float GetFinalSpeed() const;
    float GetTarget() const { return m_StartingJump_GroundHeight + float(m_NbFinger); }
    bool Impact() { return std::exchange(m_ImpactTriggered, false); }
    std::string PrintGraduation_GetText() const;           // "2+3"
    int PrintGraduation_GetHeight() const;
    int GetNbStarWin() const;
    // A level's stars at all four difficulties in one number: 9399 says 3 at the second, none yet at the others
    static int GetNbrStarFromStarCode(int code, int difficulty);
    static int SetNbrStarToStarCode(int code, int difficulty, int stars);

    void AutoZoom(float weight);
    void AnimJump();
    int CountFingerMouse();
    float SeenX() const;                                   // between two steps it has gone on
    void Created() override;
    void Start() override;
    void Frame() override;
    void PhysicsStep() override;
    void Disabled() override;
    void TriggerBegan(const Contact& c) override;
    void TriggerLasts(const Contact& c) override;
private:
    int CountFinger() const;
    void LoadLastLevel();
    void SelectStoredInput();
    // Where ground and ceiling are, and what comes
    float GroundProbe() const;
    float CeilProbe() const;
    SceneObject* ForwardProbe() const;
    void LookAhead();
    // One step
    void Step();
    void StepRun();
    void StepJump();
    void StepFall();
    void StepGoBack();
    bool Landed() const;
    void EnterRun();
    void EnterFall();
    void EnterJump();
    void JumpAgain();
    void Advance(float direction = 1);
    void FallDown();
    void JumpToTargetY();
    void StartImpact();
    bool MoveBack();
    void LandingEffect();
    void ComputeCubes();
    void ShowCube(int k);
    void ShowPlace();
    void ShowBubble();
    void ShowCloud();
    void DeclareAnimation();
    Routine RestartAfterImpact();
    Routine Staircase();
    // Caught things
    template<class Item> bool Take(const SceneObject& o, const char* sound, float volume);
    void StarParticles(Vector3 at) const;
    void StartStateWIn();
    static void Effect(const std::shared_ptr<Template>& effect, Vector3 at);

    void SetHeight(float y) const;
    float stepX = 0;                                       // how far the last physics step led
    RoutineHandle restart;
    int mouseFingers = 0;
    float mouseTime = 0, m_Mouse_DelayForZero = 0.2f;
};
}
