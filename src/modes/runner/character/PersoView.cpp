/*
 * Draws the runner from what the movement leaves behind: its picture, shadow and lines, the zoom,
 * the tower of cubes, the bubble and the cloud. Nothing here changes where the runner goes.
 * EnterJump fills the tower's data, ComputeCubes reads it step by step, and ShowCube places the
 * cube that is due. Bubble and cloud use the same finger count and base height, so their numbers
 * agree.
 */
#include "modes/runner/character/NewPerso.h"
#include "creatures/animation/SWF_Animation.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/drawing/Camera.h"
#include "foundation/sound/SoundMgr.h"
#include "modes/runner/character/RunnerEffects.h"
#include "modes/runner/level/RunnerLevelGenerator.h"
#include "modes/runner/ScRunner.h"

// What is seen of the runner
namespace Veltrix::Duvorov::Core::Runner {
// ---- itself, and what flies about -------------------------------------------------------------------------------
void NewPerso::ShowPlace()
{
    auto at = object().Position();
    float seen = SeenX();
    if (m_Picture) m_Picture->SetPosition({seen, at.y, at.z});
    if (m_Shadow) {
        // Fainter with height: 0.75 at 5, gone from 20 up.
        m_Shadow->colour.a = Clamp01(1 - at.y / 20);
        m_Shadow->object().SetPosition({seen, 0.5f, m_Shadow->object().Position().z});
    }
    if (auto* line = object().Get<LineRenderer>()) line->from = {seen, at.y, at.z};
    if (auto* line = m_Cloud->Get<LineRenderer>()) {
        auto cloud = m_Cloud->Position();
        line->from = {cloud.x, cloud.y + 0.2f, cloud.z};
        line->to = {seen, at.y - 0.5f, cloud.z};
    }
}
void NewPerso::AutoZoom(float w)
{
    auto* levels = RunnerLevelGenerator::Instance.get();
    auto* scene = ScRunner::Instance.get();
    if (!levels || !scene) return;
    int x = Truncate(object().Position().x);
    // A running mean: with w = 59 each step takes over 1/60 of the difference, so the view glides
    // where the level's height jumps.
    smoothedHeight = (smoothedHeight * w + levels->GetTop(x)) / (w + 1);
    smoothedFloor = (smoothedFloor * w + float(levels->GetFloor(x))) / (w + 1);
    if (auto* follower = scene->object().Get<CamFollow>()) follower->ZoomState = (smoothedHeight - smoothedFloor) / 2;
}
void NewPerso::Effect(const std::shared_ptr<Template>& effect, Vector3 at) { if (effect) DestroyAfter(Copy(effect, at), 10); }
void NewPerso::LandingEffect()
{
    auto at = object().Position();
    // The effect needs a drop of more than 0.95 from where EnterFall began it; a smaller one gives
    // just the sound.
    if (StartFallY > at.y + 0.95f) Effect(GroundEffectL, at + Vector3{0.2f, -0.4f, -10});
    SoundMgr::PlaySoundOnCam("Sound/INTNUM_rebondv2_02", 0.1f);
}
void NewPerso::StarParticles(Vector3 at) const
{
    float v = Random::Shared().Float();
    // The ranges differ in width: 0.8 gives 4, 0.5 gives 1, 0.2 gives 2 and 0.05 gives 3.
    int n = v > 0.7f ? 4 : v > 0.3f ? 1 : v > 0.1f ? 2 : 3;
    if (auto sparks = Content::Load<Template>("Particles/Particule_" + std::to_string(n))) Copy(sparks, at - Vector3{0, 0, 5});
}

// ---- the tower of cubes -----------------------------------------------------------------------------------------------
void NewPerso::ComputeCubes()
{
    auto& tower = m_JumpAnim;
    int k = tower.m_NbFingerCurrent;
    // Waits grow with k * k, counted from the start of the jump. At most one cube comes per call,
    // and none once the tower has the count it was started with.
    if (k >= tower.m_NbFingerJump || Now() <= tower.m_TimeStart + tower.m_TimeDelay * float(k * k)) return;
    ++tower.m_NbFingerCurrent;
    ShowCube(k);
}
void NewPerso::ShowCube(int k)
{
    auto at = object().Position();
    int value = m_NbFinger > 0 ? m_NbFinger : m_JumpAnim.m_NbFingerJump;           // after a short tap it grows on
    float h = m_JumpAnim.m_HeightStart + float(k), half = float(value) / 2;
    // Digits stand at the middle cube only: value 5 has half 2.5 and value 4 has half 2, and both
    // give k = 2. Faces stand at each cube.
    bool isHead = m_InputStyle == InputStyle::HeadKeyboard, isMiddle = half < float(k + 1) && half >= float(k);
    if (m_PrefabShowValue && (isHead || (m_InputStyle == InputStyle::NumberKeyboard && isMiddle)))
        Copy(m_PrefabShowValue, {at.x, h, at.z + 0.1f})->Get<SpriteSelecter>()->SetValue(value, isHead);
    if (m_FakeOne) Copy(m_FakeOne, {at.x, h, at.z + 1.1f})->Get<FakeOneAnimJump>()->m_Color = SWF_Ball::getColor(value);
}
void NewPerso::AnimJump() { Begin(Staircase()); }
Routine NewPerso::Staircase()
{
    int from = Truncate(m_GroundHeight), to = Truncate(std::min(GetTarget(), CeilProbe()));
    auto at = object().Position();
    for (int h = from; h <= to; ++h) {
        // Each cube comes 0.05 s later, and as far to the right as m_SpeedX goes in that time.
        // From 2 to 5 there are four cubes, in the colour of 3.
        if (m_FakeOne) Copy(m_FakeOne, {at.x + float(h - from) * 0.05f * m_SpeedX, float(h), at.z + 1.1f})->Get<FakeOneAnimJump>()->m_Color = SWF_Ball::getColor(to - from);
        co_yield Pause::Time(0.05f);
    }
}

// ---- bubble and base height ---------------------------------------------------------------------------------------------
std::string NewPerso::PrintGraduation_GetText() const
{
    if (m_State == State::Run || m_State == State::Fall) return std::to_string(Round(m_GroundHeight - 1));
    // A height of 1 counts as 0. With a base of 3, three fingers give "2+3" and no fingers give
    // "2".
    int base = Round(m_StartingJump_GroundHeight - 1);
    if (base == 0) return std::to_string(m_NbFinger);
    return std::to_string(base) + (m_NbFinger != 0 ? "+" + std::to_string(m_NbFinger) : "");
}
int NewPerso::PrintGraduation_GetHeight() const { return Floor((m_State == State::Run || m_State == State::Fall ? m_GroundHeight : GetTarget()) - 1); }
void NewPerso::ShowBubble()
{
    auto text = PrintGraduation_GetText();
    auto* camera = Camera::Main();
    // With the root the bubble grows more slowly than the view: size 20 is four times size 5 but
    // only doubles the scale.
    float zoom = std::sqrt(camera->size / 5), scale = 1.25f * zoom;
    m_Phylact->SetLocalScale({scale, scale, 1});
    if (m_State == State::Run) m_HasTouchedGroundOnce = true;
    bool isSeen = text != "0" && m_HasTouchedGroundOnce;
    m_Phylact->SetActive(isSeen);
    if (!isSeen) return;
    float length = float(text.size());
    m_TxtShowTarget->text = text;
    m_Phylact128->SetActive(length <= 2);
    m_Phylact256->SetActive(length > 2);
    if (length > 2) {
        auto size = m_Phylact256_Quad->LocalScale();
        auto at = m_Phylact256_Quad->LocalPosition();
        m_Phylact256_Quad->SetLocalScale({length / 1.75f, size.y, size.z});
        m_Phylact256_Quad->SetLocalPosition({(length / 1.75f - 1.5f) * -0.3f - 1.45f, at.y, at.z});
    }
    // Below the upper edge of the view; the tail goes on pointing at the runner
    float c = std::min(0.0f, camera->object().Position().y + camera->size - 2.5f * zoom - object().Position().y);
    auto* parts = m_Phylact->Parent();
    parts->SetLocalPosition({parts->LocalPosition().x, c, parts->LocalPosition().z});
    // The parts have taken the whole shift, but the tail turns by 40 degrees at most; a shift of
    // -1.5 gives 30.
    c = std::max(c, -2.0f);
    for (auto* tail : {m_Phylact128_Patt.get(), m_Phylact256_Patt.get()}) {
        tail->SetLocalPosition({tail->LocalPosition().x, -0.25f * c + 0.68f, c < -1 ? 0.01f : -0.01f});        // turned far, only its tip is seen
        tail->SetLocalRotation({0, 0, -20 * c});
    }
}
void NewPerso::ShowCloud()
{
    auto at = m_Cloud->Position();
    float base = m_StartingJump_GroundHeight, y = object().Position().y;
    m_Cloud->SetActive(base > 1);
    if (base <= 1) return m_Cloud->SetPosition({at.x, -2, at.z});
    if (at.Length() < 0.1f) at = object().Position();
    // While running it closes half the gap each step: from -2, with a base of 3, it goes to 0.05,
    // then 1.075. In other states it is there at once.
    at.y = m_State == State::Run ? (at.y + base - 0.9f) / 2 : base - 0.9f;
    m_Cloud->SetPosition(at);
    m_CloudTxt->text = std::to_string(Round(base - 1));
    bool between = m_NbFinger > 0 && y > at.y + 1;
    m_CloudInterTxt->object().SetActive(between);
    if (!between) return;
    m_CloudInterTxt->text = "+" + std::to_string(m_NbFinger);
    m_CloudInterTxt->object().SetPosition({at.x + 0.35f, (at.y + y) / 2, m_CloudInterTxt->object().Position().z});
}
void NewPerso::DeclareAnimation()
{
    // Indexed by the number of the State, so the order has to follow that enum. The old flag goes
    // off before the new one comes on: two states share StateJump, and the other order would leave
    // it off.
    static const char* const names[] = {"StateJump", "StateRun", "StateJump", "StateFall", "StateGoBack", nullptr};
    if (m_State == m_LastState) return;
    auto set = [&](State s, bool on) { if (auto* name = names[int(s)]; name && m_Animator) m_Animator->SetBool(name, on); };
    set(m_LastState, false);
    set(m_State, true);
    m_LastState = m_State;
}
}
