/*
 * Plays the end of a won level as actions on the scene's shared list: a fanfare, two figures who
 * come in during it, then music in a loop. `ComputeEndAction` queues fanfare and music, and the
 * fanfare calls `Cheer` once it is 3 seconds in. `Kill` may come in between: it destroys the
 * sound, which ends the fanfare's step, and a static flag keeps the music from starting. The
 * actions hold a `Ref` to this object and test it before use, as it may be gone when they run.
 */
#include "hub/AnimMozzleWin.h"
#include "creatures/services/NumSceneDirectoryServices.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/DrawAhead.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Screen.h"
#include "engine/Engine.h"
#include "foundation/actions/Sequences.h"
#include "foundation/sound/SoundMgr.h"

namespace Veltrix::Duvorov::Core {
using enum InterpolateFct::Equations;
RESETS(AnimMozzleWin::m_EndAnimHasBeenStarted)
RESETS(AnimMozzleWin::m_HasBeenKilled)

static bool InTheRunner() { return AnimMozzleWin::RunnerRuns && AnimMozzleWin::RunnerRuns(); }
Vector3 AnimMozzleWin::GetRValue() const { return InTheRunner() ? Vector3{0.87f, 0.3f, 7.5f} : Vector3{0.75f, 0.3f, 7.5f}; }
Vector3 AnimMozzleWin::GetLValue() const { return InTheRunner() ? Vector3{0.15f, 0.25f, 7.5f} : Vector3{0.22f, 0.25f, 7.5f}; }

// Tall as they are, the frame in which they come would be late
static void DrawWhoCheers(const Ref<GUIAnchor>& who)
{
    auto* camera = Camera::Main();
    if (!who || !camera) return;
    // The width is worked out in pixels: a picture 2 units wide at scale 1.5, on a screen 1080
    // pixels high that shows 10 units, needs 324. A mirrored part has a negative scale, hence
    // `fabs`.
    for (auto* part : who->object().AllBelow<SpriteRenderer>(true))
        if (part->picture) DrawAhead(part->picture, part->picture->WorldSize().x * std::fabs(part->object().Scale().x) * float(Screen::Height()) / camera->Height());
}
void AnimMozzleWin::ComputeEndAction()
{
    for (auto& who : {m_NumLeft, m_NumRight}) DrawWhoCheers(who);
    m_HasBeenKilled = false;                               // by a scene that was left during its fanfare
    m_EndAnimHasBeenStarted = true;
    if (m_ambiance) m_ambiance->FadeOut(false);
    auto* actions = NumSceneDirectoryServices::Actions();
    if (!actions) return;
    Ref<AnimMozzleWin> self(this);
    auto fanfare = std::make_shared<ActionDelegate>();
    fanfare->StartActionEvent += [self] { if (self) self->m_SndEnd = SoundMgr::PlaySoundOnCam("Sound/superWinn", 1, false); };
    fanfare->DoActionEvent += [self, cheered = false]() mutable {
        // False ends the step, so once `Kill` has destroyed the sound the music's turn comes
        // without further waiting.
        if (!self || !self->m_SndEnd) return false;
        if (!cheered && self->m_SndEnd->Position() > 3) {
            cheered = true;
            self->Cheer();
        }
        return self->m_SndEnd->IsPlaying();
    };
    auto music = Then([self] {
        if (self && !m_HasBeenKilled) self->m_SndBoucle = SoundMgr::PlaySoundOnCam("Sound/boucleGen", SoundMgr::Allowed(0.3f), true);
        // Cleared whether or not the music plays, so the next win starts afresh.
        m_HasBeenKilled = m_EndAnimHasBeenStarted = false;
    });
    actions->Add(InOrder({fanfare, music}));
}

// ---- the two who cheer ------------------------------------------------------------------------------------
void AnimMozzleWin::Show(bool on) { for (auto* one : {m_NumLeft.get(), m_NumRight.get()}) if (one) one->object().SetActive(on); }
static Action Walk(const Ref<GUIAnchor>& who, Vector3 from, Vector3 to, float seconds)
{
    // Only x and y are moved; z is that of the target throughout.
    return Tween(QuadEaseIn, from.XY(), to.XY(), seconds, [who, z = to.z](Vector2 at) { if (who) who->m_ViewportPosition = WithZ(at, z); });
}
// One whole screen aside and down: whoever stands at 0.75, 0.3 comes from 1.75, -0.7.
constexpr Vector3 OutRight{1, -1, 0}, OutLeft{-1, -1, 0};
void AnimMozzleWin::Cheer()
{
    Vector3 right = GetRValue(), left = GetLValue();
    Ref<AnimMozzleWin> self(this);
    // Takes 1.9 seconds in all: 0.25 to come, 1.5 to stay and 0.15 to leave.
    NumSceneDirectoryServices::Actions()->Add(InOrder({
        Then([self] { if (self) self->Show(true); }),
        Together({Walk(m_NumRight, right + OutRight, right, 0.25f), Walk(m_NumLeft, left + OutLeft, left, 0.25f)}),
        Wait(1.5f),
        Together({Walk(m_NumRight, right, right + OutRight, 0.15f), Walk(m_NumLeft, left, left + OutLeft, 0.15f)}),
        Then([self] { if (self) self->Show(false); })}));
}
void AnimMozzleWin::Kill()
{
    // Needed only while the music is still to come; once it plays, it is destroyed below.
    if (m_EndAnimHasBeenStarted) m_HasBeenKilled = true;
    if (m_SndEnd) Destroy(&m_SndEnd->object());
    // The closing sound is heard only if the music had begun, not when the fanfare is cut off.
    if (m_SndBoucle) {
        Destroy(&m_SndBoucle->object());
        SoundMgr::PlaySoundOnCam("Sound/GamePlay/Mozzles Virgule 2 Full", 1, false);
    }
    if (m_ambiance) m_ambiance->FadeIn();
    if (m_NumLeft) m_NumLeft->m_ViewportPosition = GetLValue() + OutLeft;
    if (m_NumRight) m_NumRight->m_ViewportPosition = GetRValue() + OutRight;
}
void AnimMozzleWin::CleatAnim()
{
    // With one of them missing, the other isn't hidden either.
    if (!m_NumLeft || !m_NumRight) return;
    for (auto* one : {m_NumLeft.get(), m_NumRight.get()}) {
        one->m_ViewportPosition = {};
        one->RefreshPos();
    }
    Show(false);
}
DESCRIBE(AnimMozzleWin, Component) { FIELDS(m_ambiance, m_NumLeft, m_NumRight) }
}
