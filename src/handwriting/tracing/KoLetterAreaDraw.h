#pragma once
#include "engine/device/Sound.h"
#include "foundation/actions/ActionBase.h"
#include "foundation/touch/Touchable.h"
#include "handwriting/tracing/KoLetterDraw.h"
#include <limits>

namespace Veltrix::Duvorov {
// Teaches a child to write a digit: shows how it is written, follows the finger along it, cheers and says the number
class KoLetterAreaDraw : public Touchable {
    DESCRIBED(KoLetterAreaDraw)
public:
    enum class State { Empty, Tutor, Finger, Explosion };
    static constexpr int NoValue = std::numeric_limits<int>::max();        // nothing is said at the end

    Ref<SceneObject> GOTutorTrail, GOTutorHead, GOSubTutorHead;        // the demonstration: one dot of its trail, and what runs ahead
    Ref<SceneObject> GOFingerTrail, GOFingerHead;          // the same for the child's finger
    Ref<SceneObject> GOExplosion, GODirectory, m_HandTuto;
    std::vector<Ref<SceneObject>> m_LGOTutorTrail, m_LGOFingerTrail;
    std::shared_ptr<KoLetterDraw> m_CurrentLetter;
    int m_Value = NoValue;
    Colour m_Color{1, 0, 0, 1};                            // of the bursts at the end
    float m_Tutor_Speed = 60;                              // points a second
    float m_DistToFinger = 0.65f;                          // how near a finger must pass, at scale 1
    float scaleFactor = 1;
    State m_State = State::Empty;
    int m_Finger_CurrentPoint = -1;                        // to be reached next, through all strokes

    void SetLetter(std::shared_ptr<KoLetterDraw> letter, int value);
    void SetColor(Colour colour);
    void StartTutor();                                     // from the beginning, whatever went on
    void EndTutor();                                       // the child's turn at once
    State CurrentState() const { return m_State; }
    bool IsComplete() const { return m_IsComplete; }
    bool IsAnimTutorFinished() const { return m_AnimTutorIsFinished; }
    bool PlayerHasFinishedDrawing() const { return m_State == State::Empty || m_State == State::Explosion; }
    std::vector<Vector3> GetLPnt() const;                  // where the demonstration has left its trail
    Vector3 PntInfoToWorld(float x, float y) const;        // from the glyph's units to the pad's

    void Start() override;
    void ManualUpdate() override;                          // an owner may call it too
    void OnTouchDown() override;
    void OnTouchUp() override;
    void OnDrag() override;
    void OnStationnary() override;

    void ShowParticleTutor(bool on);
    void ShowParticleFinger(bool on);
    void ShowParticleExplosion(bool on);
    void AddParticleTutorTrail(Vector3 position, Colour colour);
    void AddParticleFingerTrail(Vector3 position, Colour colour);
    void ClearParticleTutor();
    void ClearParticleFinger();
private:
    bool UpdateTutor();
    bool UpdateTutor_Stroke(int stroke, float t);
    void StartFinger();
    void OnEvtFinger();
    bool OnDragFinger(Vector3 p);
    Vector2 WorldOfPoint(Vector2 glyph) const;
    void EndFinger();
    void StartExplosion();
    Action ComputEndAction();
    void StopPen();
    void EndWhatStillRuns();
    bool IsTracedByOther() const;

    bool m_AnimTutorIsFinished = false, m_Tutor_BetweenStroke = false, m_IsComplete = false;
    int m_Tutor_CurrentStroke = 0;
    float m_Tutor_TimeStartStroke = 0, m_TimeStart = -1;
    long m_LastUpdate = -1;
    int m_Finger = -1, m_PointAtTouchDown = 0;             // which one traces, and where it began
    float m_LastMove = 0;
    Vector3 m_LastMousePos;
    Ref<SoundSource> m_SoundPen;                           // heard while the finger moves
    ActionMgr m_ActMgr;
};
}
