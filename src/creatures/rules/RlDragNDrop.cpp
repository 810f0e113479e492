/*
 * Moves a touched creature along with its finger and hands it back to physics when it is let go.
 * InitTouch notes where finger and creature began, ManualUpdate adds the finger's travel to that
 * start, and TouchUp turns the recent positions into a throw. ManualStart and ManualEnd belong
 * together: the first switches off the physics of the creature and its chain, the second switches
 * it on again. The last part picks and plays a voice for a value.
 */
#include "creatures/rules/RlDragNDrop.h"
#include "creatures/Neighbours.h"
#include "creatures/Voice.h"
#include "creatures/animation/SWF_Animation.h"
#include "creatures/items/CustomFixedJoint.h"
#include "creatures/services/NumSceneDirectoryServices.h"
#include "shell/ProfileContextManager.h"
#include "creatures/world/FloorScrollScript.h"
#include "engine/drawing/Camera.h"
#include "engine/base/Clock.h"
#include "engine/Engine.h"
#include "engine/base/Format.h"
#include "engine/base/Random.h"
#include "foundation/sound/SoundMgr.h"
#include <algorithm>

namespace Veltrix::Duvorov {
RESETS(RlDragNDrop::currentclosest)

Vector3 RlDragNDrop::FingerPoint() const
{
    auto* camera = Camera::Main();
    return camera ? camera->ScreenToWorld(itm->GetMyTouchPosition()) : Vector3{};
}
void RlDragNDrop::Init() { itm = m_Transform->Get<BT_Generic_Item>(); }
void RlDragNDrop::InitTouch()
{
    DownPosition = itm->object().Position();
    // A rod that hangs from no other may be tilted with its stack, so the drag starts from its
    // upright place.
    if (auto* rod = dynamic_cast<BT_TetriBlock_Item*>(itm.get()); rod && !rod->m_JoinedFrom) DownPosition = rod->UprightPosition();
    finger = itm->m_ID;
    FingerDownPosition = FingerPoint();
    offset = WithZ((FingerDownPosition - DownPosition).XY(), 0);
    itm->ShowOnTop();
}
int RlDragNDrop::ManageJoint(bool on) { return itm->SetPhysic_ChainUp(on, 0) + itm->SetPhysic_ChainDown(on, 0); }
void RlDragNDrop::ManualStart()
{
    if (ITutoIntro::Instance) ITutoIntro::Instance->ClearText();
    ManageJoint(false);
    itm->SetPhysic(false);
    if (itm->m_JoinedFrom) itm->m_JoinedFrom->isPassive = true;
    if (itm->Joint()) itm->Joint()->isPassive = false;
    if (auto* body = itm->Animation()) body->ishold = true;
    // Collideball compares these times: the chain held last does the pushing, and a time above 0
    // marks a ball that was brought by hand.
    if (auto* ball = dynamic_cast<BT_Ball_Item*>(itm.get())) for (auto* b : ball->Chain()) b->m_LastHoldRelease = Now();
}
void RlDragNDrop::ManualEnd()
{
    ManageJoint(true);
    itm->SetPhysic(true);
    if (auto* body = itm->Animation()) body->ishold = false;
}

// ---- every frame ---------------------------------------------------------------------------------------
void RlDragNDrop::ManualUpdate()
{
    if (IGooseBoard::Instance)                             // the ladder board keeps the rod on its spotlight
        if (auto* lit = IGooseBoard::Instance->GetSpotLighted(); lit && (lit == itm || itm->ChainContains(lit))) return;
    // This must come before the finger's travel is measured, since the old start belongs to
    // another finger.
    if (finger != itm->m_ID) GoOnWithOtherFinger();
    FingerOverPosition = FingerPoint();
    PanAtTheEdge();
    // Counted from the start of the drag, not from the last frame, so errors do not add up: a
    // finger that went from x = 2 to 5 takes a creature from 1 to 4.
    OverPosition = DownPosition + (FingerOverPosition - FingerDownPosition);
    itm->object().SetPosition(OverPosition);
    // The distance to the rod below must be measured before UpdatePosition puts that rod back in
    // its place.
    LetGoOfPulledRod();
    // When no ball is found, the former one stays noted.
    if (auto* ball = dynamic_cast<BT_Ball_Item*>(itm.get())) if (auto* nearest = ball->getClosestBall(8)) currentclosest = nearest;
    // The rods below follow in this same frame.
    if (itm->Joint()) itm->Joint()->UpdatePosition();
    itm->SetKinematic();
}
void RlDragNDrop::GoOnWithOtherFinger()                    // from there, or it would jump; but to one that has wandered off it comes
{
    // The qualified name keeps a derived rule's own InitTouch from running here.
    RlDragNDrop::InitTouch();
    auto* camera = Camera::Main();
    if (!itm->m_ColliderPhysic || !camera) return;
    // A view size of 10 gives 0.83, while a size of 5 would give 0.415 and is raised to 0.6.
    float around = std::max(0.6f, 0.083f * camera->size);   // a creature feels fingers beside it, too: in a wide view from farther off
    auto box = itm->m_ColliderPhysic->WorldBounds();
    auto& at = FingerDownPosition;
    // Zero while the finger is within the widened box. With a right edge at x = 2 and a margin of
    // 0.6, a finger at 5 gives 5 - 2.6 = 2.4, and the creature moves that far towards it.
    Vector3 away{at.x - std::clamp(at.x, box.min.x - around, box.max.x + around), at.y - std::clamp(at.y, box.min.y - around, box.max.y + around), 0};
    DownPosition += away;
    // The offset is finger minus creature, so it shrinks by what the creature gains.
    offset -= away;
    itm->m_InertiaCalculator = {};                         // this leap is no throw
}
void RlDragNDrop::PanAtTheEdge()
{
    auto* camera = Camera::Main();
    if (!camera) return;
    float x = camera->WorldToView(FingerOverPosition).x;
    if (x < 0.05f) FloorScrollScript::move({0.15f, 0, 0}, false);
    else if (x > 0.95f) FloorScrollScript::move({-0.15f, 0, 0}, false);
}
// Two fingers pull a stack apart
void RlDragNDrop::LetGoOfPulledRod()
{
    auto* below = itm->Joint() ? itm->Joint()->Held() : nullptr;
    if (!below) return;
    auto apart = itm->object().Position() - below->object().Position();
    // The distance between centres when the two rods touch: heights 3 and 5 give 4.
    float touching = (below->object().LocalScale().y + itm->object().LocalScale().y) / 2;
    // The lower rod must be held as well. It parts when it is over 1 aside, or when the upright
    // distance is more than 1 off: below 3 or above 5 for those two rods.
    bool pulled = below->isHold && (std::fabs(apart.x) > 1 || std::fabs(std::fabs(apart.y) - touching) > 1);
    if (pulled || Input::KeyHeld(Key::Space)) itm->DestroyJoint_Down();
}
// Who is let go in the ground stands on it: what is built over that place would hold him down
void RlDragNDrop::LiftOutOfTheGround()
{
    auto* ground = Find("Cube_Down");
    auto* solid = ground && itm->m_NumType != NumType::BALL ? ground->Get<Collider>() : nullptr;
    if (!solid) return;
    float depth = 0;
    // The deepest member decides for all. As depth starts at 0, nothing is ever pushed down: a
    // floor top at 0 and a lowest edge at -1.5 give a lift of 1.5.
    for (auto* item : itm->GetItmListAndMe()) if (item->m_ColliderPhysic) depth = std::max(depth, solid->WorldBounds().max.y - item->m_ColliderPhysic->WorldBounds().min.y);
    itm->object().Move({0, depth, 0});
    if (itm->Joint()) itm->Joint()->UpdatePosition();
}
void RlDragNDrop::TouchUp()
{
    // Lifted while physics is still off, so the body does not wake up inside the floor.
    LiftOutOfTheGround();
    itm->EndTimedKinematic();
    ManualEnd();
    auto step = itm->m_InertiaCalculator.GetAverageSpeed();
    // The step is per frame, the velocity per second: 0.1 in a frame of 0.02 s gives 5. A frame
    // time of 0 gives no throw instead of a division by zero.
    if (itm->m_Rigidbody) itm->m_Rigidbody->velocity = FrameDuration() > 0 ? (step / FrameDuration()).XY() : Vector2{};
    if (itm->m_Rigidbody && itm->m_NumType == NumType::BALL)           // it joins its floating in full swing, or it would drift off
        itm->m_Rigidbody->velocity.y += 0.24f * std::sin(2 * Now() - 0.125f * float(itm->m_TenPow) + 0.25f);
    SoundMgr::PlaySoundOnCam("Sound/TouchUp", 0.4f);
    if (dynamic_cast<IScTetriBlock*>(ScBase::Instance.get())) if (auto* music = ScBase::Instance->object().Get<SoundSource>()) music->Stop();
}

// ---- its voice --------------------------------------------------------------------------------------------
void RlDragNDrop::PlaySound()
{
    // In a stack only the lowest rod may call its number; the others have just their reactions.
    auto path = RandomFileName(itm->m_Value, !itm->m_TetriTo);
    if (!path.empty()) Detach(PlayMozzleVoice(path));
}
std::string RlDragNDrop::GetReacFileName(int value, int reaction) { return Format("Sound/Characters/MOZZLE {0:00}_REAC {1:00}", value, reaction); }
static bool IsNumber(const std::string& voice) { return voice.find("/MOZZLES/") != voice.npos; }
static std::vector<std::string> VoicesOf(int value)         // they call their number, but not into a sum or a hint that is being said
{
    auto* speech = ProfileContextManager::Speech();
    auto hint = Voice::Hint();
    bool isQuiet = !Voice::IsSaying() && (hint.empty() || IsNumber(hint));
    return speech && isQuiet ? speech->ClipProvider().GetMozzlesReactionsResoucePaths(value) : std::vector<std::string>();
}
std::string RlDragNDrop::RandomFileName(int value, bool includeVoices)
{
    // The value is an index into ANumberReac, so anything outside 0 to 10 stays silent.
    if (value < 0 || value > 10) return "";
    auto voices = includeVoices ? VoicesOf(value) : std::vector<std::string>();
    int built = ANumberReac[value], all = built + int(voices.size());
    if (all == 0) return "";
    int r = Random::Shared().Int(0, all);
    // One draw covers both sources: with 3 reactions and 2 voices, 0 to 2 give reactions 1 to 3,
    // and 3 and 4 give voices 0 and 1.
    return r < built ? GetReacFileName(value, r + 1) : voices[size_t(r - built)];
}
std::string RlDragNDrop::RandomFileNameVoice(int value)
{
    auto voices = VoicesOf(value);
    return voices.empty() ? "" : voices[size_t(Random::Shared().Int(0, int(voices.size())))];
}
// The path is taken by value because the detached task can outlive the caller's string.
Task<> RlDragNDrop::PlayMozzleVoice(std::string path)
{
    if (IsNumber(path)) co_return co_await Voice::SayHint(path);       // it ends with the next one
    std::shared_ptr<Clip> clip;
    if (auto* speech = ProfileContextManager::Speech()) clip = co_await speech->ClipProvider().LoadAudioClip(path);
    else clip = co_await Content::LoadLater<Clip>(path);
    auto* source = clip ? SoundMgr::PlaySoundOnCam(clip, 1, false) : nullptr;
    // The clip is handed to the object that plays it, which is to unload it at its end.
    if (auto* end = source ? source->object().Get<TimedAutodestroy>() : nullptr) end->audioClipToUnload = clip;
}
Vector3 RlDragNDrop::GetAveragePos(const std::vector<Vector3>& points)
{
    Vector3 sum;
    for (auto& p : points) sum += p;
    // No points give the zero vector, not a division by zero.
    return points.empty() ? sum : sum / float(points.size());
}
}
