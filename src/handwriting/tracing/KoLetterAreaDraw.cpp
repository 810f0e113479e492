/*
 * Runs the lesson for one digit as a state machine: Tutor shows the path, Finger follows the
 * child's touch along it, Explosion cheers, and Empty is rest. SetLetter has to come before
 * StartTutor, which reads the glyph at once. ManualUpdate then advances the demonstration and the
 * queued actions frame by frame, while the touch handlers advance the tracing. Both walk the same
 * spline points of m_CurrentLetter, the demonstration by time and stroke, the finger by one index
 * through all strokes. The dots left by each are kept in two lists, which the final burst
 * consumes.
 */
#include "handwriting/tracing/KoLetterAreaDraw.h"
#include "creatures/Voice.h"
#include "shell/ProfileContextManager.h"
#include "engine/drawing/Camera.h"
#include "engine/base/Clock.h"
#include "engine/content/Content.h"
#include "engine/drawing/Particles.h"
#include "engine/bodies/Physics.h"
#include "engine/drawing/Screen.h"
#include "foundation/actions/TextAndSound.h"
#include "foundation/actions/Composites.h"
#include "foundation/geometry/MathUtil.h"
#include "foundation/sound/SoundMgr.h"
#include "handwriting/tracing/TutoWrite.h"

namespace Veltrix::Duvorov {
// The effects are optional: an unset reference, or an object without Particles, is passed over by
// the helpers below.
static Particles* ParticlesOf(const Ref<SceneObject>& o) { return o ? o->Get<Particles>() : nullptr; }
static void Emit(const Ref<SceneObject>& o, float rate) { if (auto* p = ParticlesOf(o)) p->rate = rate; }
static void Tint(const Ref<SceneObject>& o, Colour colour) { if (auto* p = ParticlesOf(o)) p->startColour = colour; }
static void Show(const Ref<SceneObject>& o, bool on) { if (o) o->SetActive(on); }

void KoLetterAreaDraw::Start()
{
    m_ActMgr.Start();
    ShowParticleTutor(false);
    // The trail objects are patterns: they stay switched off, and CopyOfColour makes an active
    // copy for each dot.
    Show(GOTutorTrail, false);
    ShowParticleFinger(false);
    Show(GOFingerTrail, false);
    ShowParticleExplosion(false);
}
void KoLetterAreaDraw::SetLetter(std::shared_ptr<KoLetterDraw> letter, int value)
{
    m_CurrentLetter = std::move(letter);
    m_Value = value;
}
void KoLetterAreaDraw::SetColor(Colour colour)
{
    m_Color = colour;
    // The heads keep this colour only until a stroke is shown or traced, and dots get their
    // stroke's colour when copied. The bursts read m_Color.
    for (auto* o : {&GOFingerHead, &GOTutorHead, &GOSubTutorHead, &GOTutorTrail, &GOFingerTrail}) Tint(*o, colour);
}

// ---- places: the glyph's middle is the pad's, and 130 of its units are 3 of the world's --------------------------
Vector3 KoLetterAreaDraw::PntInfoToWorld(float x, float y) const { return {scaleFactor * (x - 128) * 3 / 130, scaleFactor * (y - 158) * -3 / 130, -2}; }
// PntInfoToWorld gives an offset from the pad, with y turned upward; touches are compared in world
// places, so the pad's position is added. At scale 1, with the pad at (5, 0), glyph point (258,
// 28) is offset by (3, 3) and lands on (8, 3).
Vector2 KoLetterAreaDraw::WorldOfPoint(Vector2 glyph) const { return PntInfoToWorld(glyph.x, glyph.y).XY() + object().Position().XY(); }
std::vector<Vector3> KoLetterAreaDraw::GetLPnt() const
{
    std::vector<Vector3> all;
    for (auto& dot : m_LGOTutorTrail) if (dot) all.push_back(dot->Position());
    return all;
}

// ---- particles ----------------------------------------------------------------------------------------------------
void KoLetterAreaDraw::ShowParticleTutor(bool on) { Emit(GOTutorHead, on ? 250 : 0); }
void KoLetterAreaDraw::ShowParticleFinger(bool on) { Emit(GOFingerHead, on ? 500 : 0); }
void KoLetterAreaDraw::ShowParticleExplosion(bool on) { Show(GOExplosion, on); }
static SceneObject* CopyOfColour(const Ref<SceneObject>& dot, SceneObject* parent, Vector3 localPosition, Colour colour)
{
    // Dots go under GODirectory. Bursts get no parent, which makes their local position the same
    // as the world position they are given.
    CopyPlace place;
    place.parent = parent;
    place.active = true;
    place.prepare = [&](SceneObject& o) {
        o.SetLocalPosition(localPosition);
        if (auto* p = o.Get<Particles>()) p->startColour = colour;
    };
    return Copy(dot, place);
}
void KoLetterAreaDraw::AddParticleTutorTrail(Vector3 position, Colour colour) { m_LGOTutorTrail.push_back(CopyOfColour(GOTutorTrail, GODirectory.get(), position, colour)); }
void KoLetterAreaDraw::AddParticleFingerTrail(Vector3 position, Colour colour) { m_LGOFingerTrail.push_back(CopyOfColour(GOFingerTrail, GODirectory.get(), position, colour)); }
static void Clear(const Ref<SceneObject>& head, std::vector<Ref<SceneObject>>& trail)
{
    if (auto* p = ParticlesOf(head)) p->Clear();
    for (auto& dot : trail) Destroy(dot);
    trail.clear();
}
void KoLetterAreaDraw::ClearParticleTutor() { Clear(GOTutorHead, m_LGOTutorTrail); }
void KoLetterAreaDraw::ClearParticleFinger() { Clear(GOFingerHead, m_LGOFingerTrail); }

// ---- the demonstration ------------------------------------------------------------------------------------------------
void KoLetterAreaDraw::EndWhatStillRuns()                   // the cheer for the last digit, and its number
{
    for (auto& sound : m_ActMgr.GetActionsOfType(typeid(ActionPlaySound))) sound->EndAction();
    m_ActMgr.Start();
    StopPen();
}
void KoLetterAreaDraw::StartTutor()
{
    EndWhatStillRuns();
    m_IsComplete = false;
    // White remains only if the glyph has no first point, since GetFirstSplinePnt then leaves the
    // colour alone.
    Colour colour{1, 1, 1, 1};
    auto first = m_CurrentLetter->GetFirstSplinePnt(colour);
    if (GOTutorHead) GOTutorHead->SetLocalPosition(PntInfoToWorld(first.x, first.y));
    Show(GOTutorHead, true);
    Tint(GOSubTutorHead, colour);
    Tint(GOTutorHead, colour);

    m_State = State::Tutor;
    m_AnimTutorIsFinished = false;
    m_TimeStart = m_Tutor_TimeStartStroke = Now();
    m_Tutor_CurrentStroke = 0;
    m_Tutor_BetweenStroke = false;
    ShowParticleTutor(false);
    ClearParticleTutor();
    ShowParticleFinger(false);
    ClearParticleFinger();
    ShowParticleExplosion(false);

    auto* camera = Camera::Main();
    constexpr float tablet = 4 / 3.0f;                     // on a wider screen it would be higher than that
    // On a 4:3 screen with camera size 7 this is 4/3 * 4/3 = 1.78, and 16:9 is capped to the same;
    // a 3:4 portrait screen gives 1. The touch box, the drawn path and the finger's tolerance all
    // follow this factor.
    scaleFactor = std::min(float(Screen::Width()) / float(Screen::Height()), tablet) * 1.3333334f * (camera ? camera->size / 7 : 1);
    if (auto* area = object().Get<BoxCollider>()) area->size = {20 * scaleFactor, 20 * scaleFactor, area->size.z};

    auto* hand = object().GetOrAdd<Core::Tuto::TutoWrite>();
    hand->m_KLAD = this;
    hand->m_Hand = m_HandTuto;
    hand->Restart();
}
void KoLetterAreaDraw::ManualUpdate()
{
    // Stores this frame's number and compares the one before, so a second call in the same frame
    // does nothing and the actions aren't advanced twice.
    if (std::exchange(m_LastUpdate, FrameCount()) == FrameCount()) return;
    m_ActMgr.Update();
    switch (m_State) {
    case State::Tutor:
        if (!UpdateTutor()) EndTutor();
        break;
    case State::Finger:
        // Time still equals m_TimeStart in the frame that began the turn, so emission starts a
        // frame after the head was moved to the first point.
        if (Now() != m_TimeStart) ShowParticleFinger(true);
        break;
    case State::Explosion:
        // The lesson counts as complete only when the cheer, the number and the bursts are over.
        // PlayerHasFinishedDrawing is already true from the start of this state.
        if (m_ActMgr.GetNbAction() > 0) break;
        m_IsComplete = true;
        ShowParticleExplosion(false);
        m_TimeStart = Now();
        m_State = State::Empty;
        break;
    case State::Empty:
        break;
    }
}
bool KoLetterAreaDraw::UpdateTutor()
{
    // One clock serves both the drawing of a stroke and the pause after it, and restarts at each
    // change between them. The result is false only when the last stroke is done.
    float t = Now() - m_Tutor_TimeStartStroke;
    if (t == 0) return true;
    if (m_Tutor_BetweenStroke) {
        if (t > 0.1f) {
            m_Tutor_TimeStartStroke = Now();
            m_Tutor_BetweenStroke = false;
        }
        return true;
    }
    if (UpdateTutor_Stroke(m_Tutor_CurrentStroke, t)) {
        // The head is already on the new stroke by now, so its leap from the previous one leaves
        // no particles.
        if (t > 0.05f) ShowParticleTutor(true);
        return true;
    }
    ShowParticleTutor(false);
    if (++m_Tutor_CurrentStroke >= m_CurrentLetter->GetNbStroke()) return false;
    m_Tutor_BetweenStroke = true;
    m_Tutor_TimeStartStroke = Now();
    return true;
}
bool KoLetterAreaDraw::UpdateTutor_Stroke(int stroke, float t)
{
    int last = m_CurrentLetter->GetNbSplinePntInStroke(stroke) - 1;
    if (last < 0) return false;
    // The index comes from elapsed time, not from the frames: at 60 points a second, 0.5 s gives
    // point 30. A slow frame skips points, and the limit makes sure that the last one is still
    // drawn before false is returned.
    int reached = std::min(int(Round(m_Tutor_Speed * t)), last);
    auto point = m_CurrentLetter->GetSplinePntInStroke(stroke, reached);
    auto at = PntInfoToWorld(point.x, point.y);
    auto colour = m_CurrentLetter->GetStrokeColor(stroke);
    if (GOTutorHead) GOTutorHead->SetLocalPosition(at);
    AddParticleTutorTrail(at, colour);
    Tint(GOTutorHead, colour);
    Tint(GOSubTutorHead, colour);
    return reached < last;
}
void KoLetterAreaDraw::EndTutor()
{
    // An owner may call this early to cut the demonstration short. The dots shown so far stay on
    // the pad while the child traces.
    m_AnimTutorIsFinished = true;
    ShowParticleTutor(false);
    StartFinger();
}

// ---- the child's turn -------------------------------------------------------------------------------------------------
void KoLetterAreaDraw::StartFinger()
{
    Colour colour;
    auto first = m_CurrentLetter->GetFirstSplinePnt(colour);
    if (GOFingerHead) GOFingerHead->SetLocalPosition(PntInfoToWorld(first.x, first.y));
    Show(GOFingerHead, true);
    m_State = State::Finger;
    m_Finger_CurrentPoint = 0;
    m_TimeStart = Now();
    ShowParticleFinger(false);
    ClearParticleFinger();
}
static Vector3 TouchedPoint(const Touchable& t) { return Camera::Main()->ScreenToWorld(t.GetMyTouchPosition()); }
// A second touch is refused only if the first has made progress since it came down. Touched down
// at point 0 and now at 5, the first keeps the turn; a palm that has passed nothing gives way.
bool KoLetterAreaDraw::IsTracedByOther() const { return m_ID != m_Finger && IsFingerDown(m_Finger) && m_State == State::Finger && m_Finger_CurrentPoint > m_PointAtTouchDown; }
void KoLetterAreaDraw::OnTouchDown()
{
    if (IsTracedByOther()) {
        m_ID = m_Finger;                                   // a thumb that joins the tracing finger doesn't take over
        return;
    }
    Touchable::OnTouchDown();
    m_Finger = m_ID;
    // Starting from the touch itself makes the first segment a single point; otherwise a new touch
    // would seem to have swept across the pad from where the last one ended.
    m_LastMousePos = TouchedPoint(*this);
    if (m_State == State::Finger) OnEvtFinger();
    // Taken after OnEvtFinger, so points passed by the mere touch don't count as progress in
    // IsTracedByOther.
    m_PointAtTouchDown = m_Finger_CurrentPoint;
}
void KoLetterAreaDraw::OnDrag()
{
    Touchable::OnDrag();
    m_LastMove = Now();
    if (m_State != State::Finger || m_ID != m_Finger) {    // movement counts from where the finger is when its turn comes
        m_Finger = m_ID;
        m_LastMousePos = TouchedPoint(*this);
        return;
    }
    if (!m_SoundPen) m_SoundPen = SoundMgr::PlaySoundOnCam("Sound/INGAME_Loop_finger", 1, true);
    OnEvtFinger();
}
void KoLetterAreaDraw::OnStationnary()
{
    constexpr float Rest = 0.25f;                          // a slow finger stands still between its steps
    Touchable::OnStationnary();
    // After a last movement at 10.0 the sound goes on until 10.25, so short rests don't make the
    // loop start afresh.
    if (Now() > m_LastMove + Rest) StopPen();
}
void KoLetterAreaDraw::OnTouchUp()
{
    Touchable::OnTouchUp();
    StopPen();
}
void KoLetterAreaDraw::StopPen()
{
    // The whole object that carries the sound goes, and the empty reference lets the next OnDrag
    // start a new one.
    if (m_SoundPen) Destroy(&m_SoundPen->object());
    m_SoundPen = nullptr;
}
void KoLetterAreaDraw::OnEvtFinger()
{
    auto p = TouchedPoint(*this);
    bool isUnfinished = OnDragFinger(p);
    // Updated only after OnDragFinger, which needs the old position as the start of its segment.
    m_LastMousePos = p;
    if (!isUnfinished) EndFinger();
}
// One movement may pass several points; each has to be passed near enough, in order
bool KoLetterAreaDraw::OnDragFinger(Vector3 p)
{
    int last = m_CurrentLetter->GetNbSplinePnt() - 1;
    do {
        Colour colour;
        auto target = m_CurrentLetter->GetSplinePnt(m_Finger_CurrentPoint, colour);
        // The distance is taken to the whole segment since the last event, so a fast finger can't
        // jump over a point. At scale 1.78 the default tolerance is about 1.16 world units. True
        // means that the path is still unfinished.
        if (!(MathUtil::DistPntSegment(WorldOfPoint(target), m_LastMousePos.XY(), p.XY()) < m_DistToFinger * scaleFactor)) return true;
        // Passing the last point but one ends the path: of 5 points, 0 to 3 are tested, and the
        // index then reaches 4. A path of one point tests that point.
        m_Finger_CurrentPoint = std::min(m_Finger_CurrentPoint + 1, last);
        target = m_CurrentLetter->GetSplinePnt(m_Finger_CurrentPoint, colour);
        // The head goes ahead to the next point to reach, not to the finger, and keeps its own
        // depth.
        if (GOFingerHead) GOFingerHead->SetPosition(WithZ(WorldOfPoint(target), GOFingerHead->Position().z));
        Tint(GOFingerHead, colour);
        AddParticleFingerTrail(PntInfoToWorld(target.x, target.y), colour);
    } while (m_Finger_CurrentPoint < last);
    return false;
}

// ---- the end ------------------------------------------------------------------------------------------------------------
void KoLetterAreaDraw::EndFinger()
{
    ShowParticleFinger(false);
    // This leaves State::Finger, so later drags no longer reach OnEvtFinger and the digit is
    // counted once.
    StartExplosion();
    ProfileStatusManager::Count("HasDrawnNumber", m_Value);
}
void KoLetterAreaDraw::StartExplosion()
{
    m_TimeStart = Now();
    m_State = State::Explosion;
    auto steps = std::make_shared<ActionSerie>();
    steps->AddAction(ActionPlaySound::CreatePlaySoundDefault("Sound/MOZZLE_REACTION_YEAH_02"));
    steps->AddAction(ActionDelegate::AtStart([this] {
        if (m_Value != NoValue) Voice::Say({std::to_string(m_Value)}, Voice::Option::WIN);
    }));
    steps->AddAction(ComputEndAction());
    m_ActMgr.Add(steps);
}
Action KoLetterAreaDraw::ComputEndAction()
{
    Show(GOTutorHead, false);
    // The lists are copied now, but the burst runs after the cheer. If StartTutor clears the
    // trails in between, the copies refer to destroyed dots, which the check below skips.
    auto burst = [this, shown = m_LGOTutorTrail, traced = m_LGOFingerTrail] {
        for (size_t i = 0; i < traced.size(); ++i) {
            if (!traced[i]) continue;                      // another digit has begun meanwhile
            auto at = traced[i]->Position();
            Destroy(traced[i]);
            // Each traced dot takes a shown one with it. With 3 shown and 5 traced the indices are
            // 0, 1, 2, 2, 2.
            if (!shown.empty()) Destroy(shown[std::min(i, shown.size() - 1)]);
            if (!GOExplosion) continue;
            auto* sparks = CopyOfColour(GOExplosion, nullptr, at, m_Color);
            // Switched on in the copy alone; GOExplosion stays as it is for further bursts.
            if (auto* end = sparks->Get<TimedAutodestroy>()) end->SetOn(true);
        }
    };
    auto steps = std::make_shared<ActionSerie>();
    steps->AddAction(std::make_shared<ActionWait>(0.5f));
    steps->AddAction(ActionDelegate::AtStart(burst));
    steps->AddAction(std::make_shared<ActionWait>(0.3f));
    return steps;
}
DESCRIBE(KoLetterAreaDraw, Touchable)
{
    FIELDS(GOTutorTrail, GOTutorHead, GOSubTutorHead, GOFingerTrail, GOFingerHead, GOExplosion, GODirectory, m_HandTuto,
           m_Value, m_Color, m_Tutor_Speed, m_DistToFinger, scaleFactor)
    MARKED(NotStored, m_State, m_Finger_CurrentPoint)
    METHOD(StartTutor)
}
}
