/*
 * Keeps the runner's screen up to date: counters, camera, backdrop strips, side card, and coins
 * from touched scenery. Most of it is not told of changes but looks them up in each frame, from
 * the runner, the win animation or the curtain, through their static instances. CamFollow sets the
 * view's size and place from the runner and the flag, then raises its event; strips and labels
 * take their own size and place from the main camera. The card's slides are returned as actions
 * for the caller to run.
 */
#include "modes/runner/ScRunner.h"
#include "creatures/Neighbours.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/base/Random.h"
#include "foundation/actions/Tweens.h"
#include "hub/curtain/BT_Tirette.h"
#include "hub/purse/CoinManager.h"
#include "modes/runner/character/NewPerso.h"
#include "modes/runner/RunnerWinAnim.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov::Core::Runner {
RESETS(ScRunner::Instance)
RESETS(CamFollow::Instance)
RESETS(SousTirette::Instance)

// ---- what is counted ----------------------------------------------------------------------------------------
void ScRunner::Created()
{
    Instance = this;
    BaseStart();
    LastUpdateTime = 0;
}
void ScRunner::Frame()
{
    // The figure is the time since the last frame in milliseconds: a frame of 0.02 s shows 20.00.
    if (m_Fps) m_Fps->text = "FPS/" + ToText((Now() - LastUpdateTime) * 1000, "0.00");
    LastUpdateTime = Now();
    auto* perso = NewPerso::Instance.get();
    if (!perso) return;
    if (m_PV) m_PV->text = "PV : " + std::to_string(perso->m_PV);
    bool isWon = RunnerWinAnim::Instance && RunnerWinAnim::Instance->isPlaying;
    // Stays as it was while the win is playing, and without a level, which would give a maximum of
    // 0.
    if (m_Bonus && !isWon && perso->m_Level) m_Bonus->text = std::to_string(perso->m_Bonus) + " / " + std::to_string(perso->GetMaxBonus());
}
void ScRunner::SetDecors(int chapter)
{
    // Without a sheet the upper bound below would be -1, under the lower one, which std::clamp
    // does not allow.
    if (m_LDecors.empty()) return;
    for (auto& sheet : m_LDecors) sheet->object().SetActive(false);
    // A chapter out of range gets the nearest sheet: with three sheets, chapter 7 shows the last,
    // index 2.
    auto& shown = *m_LDecors[size_t(std::clamp(chapter, 0, int(m_LDecors.size()) - 1))];
    shown.object().SetActive(true);
    if (m_MapMaterial) m_MapMaterial->picture = shown.m_TextureLevel;
}

// ---- the view -------------------------------------------------------------------------------------------------
void CamFollow::Refresh()
{
    // With ZoomState 5, OffsetX 1 and an aspect of 1.5, ahead is 5, half the view's width 9 and w
    // 7. At the start a is at least 4, so the centre is at 9 and the left edge at 0. With the flag
    // at 100, a is at most 86, the centre 91, and the right edge stops at the flag.
    auto* camera = object().Get<Camera>();
    auto* perso = NewPerso::Instance.get();
    float a = perso ? perso->SeenX() : 0, ahead = OffsetX * ZoomState;
    if (perso) {
        float w = ZoomState * 1.2f * camera->Aspect() - 2, flag = perso->GetPosFlag().x;
        a = std::max(a, w - 3);
        // The flag's limit comes last, so it wins over the one for the start when a level is very
        // short.
        if (flag > 0) a = std::min(a, flag - w - ahead - 2);
    }
    camera->size = ZoomState * 1.2f;
    // At ZoomState 5 the view reaches from 2.5 below the smoothed floor to 9.5 above it.
    object().SetPosition({a + ahead, ZoomState * 0.8f - 0.5f + (perso ? perso->smoothedFloor : 0), -50});
    // Raised at every refresh, even if the size is the same, and only after size and position are
    // set.
    OrthographicSizeChanged();
}
// Grows with the view, so the text keeps its size on the screen: 0.18 at a camera size of 6.
void RunnerTextAutoSize::Frame() { if (auto* label = object().Get<TextLabel>()) label->characterSize = Camera::Main()->size / 6 * 0.18f; }
void PassingStrip::LateFrame()
{
    auto* camera = Camera::Main();
    // The left edge drives the strip. With share 0.25, width 12 and scale 1, an edge at 60 gives
    // 15, which wraps to 3, so the strip begins at 57, three units outside the view.
    float scale = keepsSize ? camera->size / 5 : 1, left = camera->object().Position().x - camera->Width() / 2;
    auto at = object().Position();
    object().SetLocalScale({scale, scale, 1});
    object().SetPosition({left - Repeat(left * share, width * scale), hangs ? camera->object().Position().y + camera->size : at.y, at.z});
}
void RaisedHem::LateFrame()
{
    using Menus::Puzzle::BT_Tirette;
    // The hem follows the curtain's height: 0 when it is down, the full way when up, half of it
    // midway. The clamp holds it there if the curtain swings past either end.
    float up = BT_Tirette::HeightOf(BT_Tirette::State::Up), down = BT_Tirette::HeightOf(BT_Tirette::State::Down), now = object().Parent()->LocalPosition().y;
    auto at = object().LocalPosition();
    object().SetLocalPosition({at.x, way * Clamp01((now - down) / (up - down)), at.z});
}

// ---- beside the levels --------------------------------------------------------------------------------------------
void SousTirette::Created()
{
    Instance = this;
    // Stored before the card is moved away, since Show slides back to this place.
    oriPos = object().LocalPosition();
    hidePos = oriPos - Vector3{4.2f, 0, 0};
    object().SetLocalPosition(hidePos);
}
Action SousTirette::Slide(Vector3 from, Vector3 to, float seconds, bool comes)
{
    using enum InterpolateFct::Equations;
    // The action may outlast the card, hence the check at each step of the tween.
    return Tween(comes ? BounceEaseOut : QuadEaseOut, from, to, seconds, [self = Ref<SousTirette>(this)](Vector3 at) { if (self) self->object().SetLocalPosition(at); });
}
Action SousTirette::Show()
{
    auto* profile = ProfileContextManager::Status();
    if (m_QuestionMark) m_QuestionMark->SetActive(profile && profile->HasPlayMultitouchOnce());
    return Slide(hidePos, oriPos, 0.5f, true);
}
// Begins where the card is now, not at oriPos, so that a card still sliding in does not jump
// first.
Action SousTirette::Hide() { return Slide(object().LocalPosition(), hidePos, 0.2f, false); }
void CheckTiretteState::Created() { if (target) oripos = target->m_ViewportPosition; }
void CheckTiretteState::Frame()
{
    // A missing curtain counts as not shown. The offset is added to the stored place, not the
    // current one, or it would pile up frame by frame.
    bool levelsAreShown = IBT_Tirette::Instance && IBT_Tirette::Instance->m_State == IBT_Tirette::State::Down;
    if (target) target->m_ViewportPosition = oripos + Vector3{0, levelsAreShown ? 0.0f : 3.0f, 0};
}
void TouchTrigger::PointerDown()
{
    if (auto* animator = object().Get<Animator>()) animator->Trigger("triggerActivated");
    auto* decor = RootDecorsMgr::Instance.get();
    // The animation above plays for every touch; a coin also needs the decor's consent and a lucky
    // draw. A chance of 0 never drops one.
    if (!decor || !Menus::CoinManager::Instance || !decor->CanPlopCoin() || Random::Shared().Float() >= chanceForCoins) return;
    // Counted before the pause in Drop, so a second touch meanwhile already finds the new count.
    ++decor->m_PlopedCoinCount;
    Begin(Drop());
}
Routine TouchTrigger::Drop()
{
    co_yield Pause::Time(0.15f);                           // else the same touch takes it
    // Looked up again, as the manager may have gone during the pause. The coin lies 0.5 nearer to
    // the camera than the piece.
    if (auto* coins = Menus::CoinManager::Instance) coins->PlopCoin(1, object().Position() - Vector3{0, 0, 0.5f});
}

DESCRIBE(ScRunner, Component) { FIELDS(m_PV, m_Bonus, m_Fps, m_MapMaterial, m_LDecors) }
DESCRIBE(CamFollow, Component) { FIELDS(ZoomState, OffsetX) }
DESCRIBE(SousTirette, Component) { FIELDS(m_QuestionMark) }
DESCRIBE(CheckTiretteState, Component) { FIELDS(target) }
DESCRIBE(RunnerTextAutoSize, Component) {}
DESCRIBE(TouchTrigger, Component) { FIELDS(chanceForCoins) }
DESCRIBE(RaisedHem, Component) { FIELDS(way) }
DESCRIBE(PassingStrip, Component) { FIELDS(share, width, keepsSize, hangs) }
}
