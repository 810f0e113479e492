/*
 * Covers the screen during a scene change in two ways: a shield moved by animation clips and a
 * curtain of rods moved by tweens. Both begin to cover in Start, call m_ActFadeIn once the cover
 * is complete and stay until StartFadeOut is called; m_ActFadeOut then tells that the screen is
 * free. GOLoader finds the end of a clip by asking in each frame, while LoadAnimRod puts the
 * callbacks at the end of its action series. The flag m_IsLoading is shared by all loaders.
 */
#include "creatures/displays/LoadingScreens.h"
#include "engine/drawing/Animator.h"
#include "engine/Engine.h"
#include "engine/base/Random.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/Scenes.h"
#include "engine/drawing/Screen.h"
#include "foundation/actions/Sequences.h"
#include "foundation/sound/SoundMgr.h"
#include "foundation/widgets/Layout.h"

namespace Veltrix::Duvorov {
RESETS(GOLoader::m_IsLoading)
using enum InterpolateFct::Equations;

static void Tint(const Ref<SceneObject>& o, float alpha) { if (auto* drawn = o ? o->Get<Renderer>() : nullptr) drawn->OwnMaterial().tint = {0.5f, 0.5f, 0.5f, alpha}; }

// ---- a shield that opens and closes ---------------------------------------------------------------------
void GOLoader::ShowShield(bool on)
{
    if (!m_Bouclier) return;
    if (auto* drawn = m_Bouclier->Get<Renderer>()) drawn->SetOn(on);
    if (!on) m_Bouclier->SetLocalScale({});
}
void GOLoader::PlayClip(const std::shared_ptr<AnimationClip>& clip)
{
    auto* player = object().GetOrAdd<ClipPlayer>();
    player->clip = clip;
    player->Play();
}
bool GOLoader::ClipPlays() const { auto* player = object().Get<ClipPlayer>(); return player && player->IsPlaying(); }
void GOLoader::Start()
{
    KeepAcrossScenes(object().Root());
    Scenes::Loaded().Add(this, [this](Scene&) { FollowCamera(); });    // the new scene is covered in its first picture
    ShowShield(false);
    StartFadeIn();
}
void GOLoader::StartFadeIn()
{
    // The clip has to be playing when Frame next looks, or Frame takes the fade for finished and
    // calls m_ActFadeIn at once.
    PlayClip(fadeIn);
    m_IsFadingIn = m_IsLoading = true;
    ShowShield(true);
    Tint(m_Bouclier, 0.5f);
}
void GOLoader::StartFadeOut()
{
    PlayClip(fadeOut);
    m_IsFadingOut = true;
    if (m_Bouclier) m_ScStartV = m_Bouclier->LocalScale().y;
}
void GOLoader::FollowCamera() { if (auto* camera = Camera::Main()) object().SetPosition(camera->object().Position() + Vector3{0, 0, 1}); }
void GOLoader::Frame()
{
    FollowCamera();
    if (m_IsFadingIn && !ClipPlays()) {
        // Cleared before the call, so that the callback may itself start another fade. If it calls
        // StartFadeOut, the code below goes on with that in the same frame.
        m_IsFadingIn = false;
        m_ActFadeIn();
    }
    if (!m_IsFadingOut) return;
    // With a start height of 2, alpha is 0.25 at height 2 and 0.125 at height 4: the wider the
    // shield opens, the fainter it gets. Height is the divisor, so zero is skipped.
    if (m_Bouclier && m_Bouclier->LocalScale().y > 0) Tint(m_Bouclier, m_ScStartV / (2 * m_Bouclier->LocalScale().y) * 0.5f);
    if (ClipPlays()) return;
    m_IsFadingOut = m_IsLoading = false;
    ShowShield(false);
    m_ActFadeOut();
}

// ---- the curtain ---------------------------------------------------------------------------------------------
void LoadAnimRod::Start()
{
    // GOLoader::Start is not called, so no scene callback is added here; Frame follows the main
    // camera instead.
    KeepAcrossScenes(object().Root());
    m_ActMgr.Start();
    StartFadeIn();
}
void LoadAnimRod::Frame()
{
    m_ActMgr.Update();
    auto* main = Camera::Main();
    // If the curtain's own camera were the main one, the lines below would push it one unit
    // further in each frame.
    if (!main || !m_Cam || main == m_Cam) return;
    m_Cam->size = main->size;
    m_Cam->object().SetPosition(main->object().Position() + Vector3{0, 0, 1});
}
Action LoadAnimRod::Darken(float from, float to, float seconds, bool softly)
{
    auto shade = [this](float alpha) { if (auto* drawn = m_Background ? m_Background->Get<Renderer>() : nullptr) drawn->OwnMaterial().tint.a = alpha; };
    return Tween(softly ? QuartEaseIn : Linear, from, to, seconds, shade);
}
GUIAnchor* LoadAnimRod::MakeRod()
{
    auto* block = new SceneObject("Rod", &object());
    auto* rod = Copy(m_RodPrefab, block);
    rod->SetLocalPosition({0.25f, 0.5f, 0});
    rod->SetLocalScale({1, 1, 1});
    auto* anchor = block->Add<GUIAnchor>();
    anchor->camera = m_Cam;
    anchor->m_ViewportPosition = {50, 50, 0};              // out of sight
    anchor->RefreshPos();
    block->Add<CamOrthoSync>()->m_ForcedOri = 5;
    block->SetLayer(LayerNamed("Load"), true);
    if (auto* sprite = rod->Below<RodSprite>()) sprite->SetValue(Random::Shared().Int(1, 10));
    // Kept in the order of making, lower rows first, which is also the order in which StartFadeOut
    // lets them go.
    m_LGo.emplace_back(anchor);
    return anchor;
}
static float Aspect() { return float(Screen::Width()) / float(Screen::Height()); }
static Action Fall(GUIAnchor* rod, InterpolateFct::Equations how, Vector2 from, Vector2 to, float wait, float seconds)
{
    return InOrder({Wait(wait), Tween(how, from, to, seconds, [rod = Ref<GUIAnchor>(rod), aspect = Aspect()](Vector2 at) {
        // The x was worked out for the aspect at the time of Fall: 0.5 set at aspect 2 becomes 1
        // when the aspect is 1, the same distance measured in screen heights.
        if (rod) rod->m_ViewportPosition = {at.x * aspect / Aspect(), at.y, 0.35f};        // side by side also when the device is turned
    })});
}
void LoadAnimRod::StartFadeIn()
{
    m_IsLoading = true;
    m_EndSound = SoundMgr::PlaySound("Sound/LOAD_disappear", m_Cam->object().Position(), 1);
    if (m_EndSound) {                                      // heard when the curtain falls away
        KeepAcrossScenes(m_EndSound->object());
        m_EndSound->Stop();
        m_EndSound->object().SetActive(false);
    }
    float aspect = Aspect();
    // Rods stand a tenth of the screen height apart in both directions: at aspect 1.5 there are 15
    // columns, each a fifteenth of the width.
    int columns = Ceil(aspect * 10);
    auto rain = std::make_shared<ActionParallel>();
    rain->AddAction(Darken(0, 0.5f, 0.25f, true));
    for (int row = 0; row < 10; ++row) for (int column = 0; column < columns; ++column) {
        float x = float(column) / aspect * 0.1f;
        // Each column waits 0.01125 seconds longer and each row nine times that, so column 9 of
        // one row starts together with column 0 of the row above. With 15 columns the last rod
        // starts after about 1.07 seconds and lands at 1.32.
        rain->AddAction(Fall(MakeRod(), BounceEaseOut, {x, 1.2f}, {x, float(row) * 0.1f}, float(column + 9 * row) * 0.045f * 0.25f, 0.25f));
    }
    auto series = std::make_shared<ActionSerie>();
    series->AddAction(rain);
    series->AddAction(ActionDelegate::AtStart([this] { m_ActFadeIn(); }));
    m_ActMgr.Add(series);
    SoundMgr::PlaySoundOnCam("Sound/LOAD_appear", 1);
}
void LoadAnimRod::StartFadeOut()
{
    auto away = std::make_shared<ActionParallel>();
    away->AddAction(Darken(0.5f, 0, 0.5f, false));
    auto sound = std::make_shared<ActionSerie>();
    sound->AddAction(std::make_shared<ActionWait>(0.25f));
    sound->AddAction(ActionDelegate::AtStart([this] {
        if (!m_EndSound) return;
        m_EndSound->object().SetPosition(m_Cam->object().Position());
        m_EndSound->object().SetActive(true);
    }));
    away->AddAction(sound);
    for (size_t i = 0; i < m_LGo.size(); ++i) if (auto* rod = m_LGo[i].get()) {
        // The starting point is read now and not when the rod begins to fall, so the rain has to
        // be over before StartFadeOut is called.
        auto at = rod->m_ViewportPosition.XY();
        // A fall of 1.2 takes even the top row out of view, from 0.9 to -0.3. Of 150 rods the last
        // starts after 1.49 seconds and is gone at 1.99.
        away->AddAction(Fall(rod, QuadEaseIn, at, at - Vector2{0, 1.2f}, float(i) / 100, 0.5f));
    }
    auto series = std::make_shared<ActionSerie>();
    series->AddAction(away);
    series->AddAction(ActionDelegate::AtStart([this] {
        m_IsLoading = false;
        m_ActFadeOut();
    }));
    m_ActMgr.Add(series);
}
DESCRIBE(GOLoader, Component) { FIELDS(m_Bouclier, fadeIn, fadeOut) METHOD(StartFadeOut) }
DESCRIBE(LoadAnimRod, GOLoader) { FIELDS(m_RodPrefab, m_Background, m_Cam) METHOD(StartFadeOut) }
}
