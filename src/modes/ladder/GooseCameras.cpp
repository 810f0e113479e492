/*
 * Builds the ladder's camera moves as series of steps, put together in the constructors and played
 * later as actions. A series with steps raises its static isPlaying first and lowers it last, and
 * IsSomeThingPlaying joins the four flags. Places and sizes are read during construction, so a
 * move starts from where the view was then. A series that is cut off leaves its flag up, which is
 * why GooseBoard::AbortAnim lowers them all.
 */
#include "modes/ladder/GooseCameras.h"
#include "engine/Engine.h"
#include "foundation/sound/SoundMgr.h"
#include "hub/BubbleGoalScript.h"

namespace Veltrix::Duvorov {
using enum InterpolateFct::Equations;
RESETS(Act_GooseIntroCam::isPlaying)
RESETS(Act_GooseKeyCam::isPlaying)
RESETS(Act_GooseBombCam::isPlaying)
RESETS(Act_GooseWinCam::isPlaying)
constexpr int InView = 12;                                 // without moving

bool Act_GooseIntroCam::IsSomeThingPlaying() { return isPlaying || Act_GooseKeyCam::isPlaying || Act_GooseBombCam::isPlaying || Act_GooseWinCam::isPlaying; }
void GooseCam::ScrollCam(InterpolateFct::Equations easing, Vector3 from, Vector3 to, float seconds, float fromSize, float toSize)
{
    auto together = std::make_shared<ActionParallel>();
    // The lambdas hold their own Ref to the camera and do nothing once it is gone.
    together->AddAction(Tween(easing, from, to, seconds, [c = cam](Vector3 at) { if (c) c->object().SetPosition(at); }));
    together->AddAction(Tween(easing, fromSize, toSize, seconds, [c = cam](float size) { if (c) c->size = size; }));
    AddAction(together);
}
Act_GooseIntroCam::Act_GooseIntroCam(Camera* camera, int max)
{
    cam = camera;
    // With a task in the bubble there is no journey: the bubble tilts during construction and the
    // series stays empty.
    if (auto& bubble = BubbleGoalScript::Instance; bubble && !bubble->m_Goal.empty()) {
        bubble->Tilt();
        return;
    }
    if (!camera) return;
    auto from = camera->object().Position();
    // Wide enough for the whole way at its middle: a height of 20 gives (10 + 4) * 1.1 = 15.4.
    float size = camera->size, wide = (float(max) * 0.5f + 4) * 1.1f;
    Vector3 top{0, float(max), -10};
    Step([] { isPlaying = true; });
    if (max > InView) {
        auto middle = (from + top) / 2;
        ScrollCam(QuadEaseInOut, from, middle, 1, size, wide);
        ScrollCam(QuadEaseInOut, middle, top, 3, wide, size);
    } else Wait(1.5f);
    Step([this] { Appear(); });
    Wait(1.5f);
    if (max > InView) ScrollCam(QuadEaseInOut, top, from, 2, size, size);
    Step([] { isPlaying = false; });
}
void Act_GooseIntroCam::Appear()
{
    if (!m_BoardPartB) return;
    m_BoardPartB->Trigger("triggerIntro");
    SoundMgr::PlaySoundOnCam("Sound/StarsEffect", 1);
}
Act_GooseKeyCam::Act_GooseKeyCam(Camera* camera, BoardPartKey* key) : m_bpk(key)
{
    cam = camera;
    if (!camera || !key) return;
    auto home = camera->object().Position(), at = home;
    float homeSize = camera->size, size = homeSize;
    bool moved = false;
    Step([] { isPlaying = true; });
    for (int target : key->m_KeyTarget) {
        // Never goes lower than where the view already is.
        Vector3 there{home.x, std::max(float(target), home.y), home.z};
        if (target > InView) {
            ScrollCam(QuadEaseInOut, at, there, 1, size, 8);
            moved = true;
        }
        // Comes after the scroll, so the part appears when the view has arrived.
        Step([target] { BoardPartKey::UnlockOne(target); });
        Wait(0.5f);
        at = there;
        size = 8;
    }
    if (moved) ScrollCam(QuadEaseInOut, at, home, 2, 8, homeSize);
    Step([this] {
        isPlaying = false;
        // The key goes last, together with its parent, and may be gone already.
        if (m_bpk) Destroy(m_bpk->object().Parent());
    });
}
Act_GooseWinCam::Act_GooseWinCam(Camera* camera, float height)
{
    cam = camera;
    if (!camera) return;
    auto from = camera->object().Position();
    Step([] { isPlaying = true; });
    ScrollCam(QuadEaseInOut, from, {from.x, height, from.z}, 0.8f, camera->size, camera->size);
    Step([] { isPlaying = false; });
}
Act_GooseBombCam::Act_GooseBombCam(Camera* camera)
{
    cam = camera;
    if (!camera) return;
    auto at = camera->object().Position();
    float size = camera->size;
    Step([] { isPlaying = true; });
    // Only the size changes, as both places are the same: 8 swells to 8.8 and shrinks back.
    ScrollCam(ElasticEaseOut, at, at, 0.3f, size, size * 1.1f);
    ScrollCam(QuadEaseIn, at, at, 0.15f, size * 1.1f, size);
    Step([] { isPlaying = false; });
}
}
