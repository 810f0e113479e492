/*
 * Books a win at once and then plays it out as a queue of actions: show the whole picture,
 * celebrate, pay the coins. The reward is announced to the purse before the queue starts, and
 * PayReward swaps that sum for real coins when its turn comes. ComeToNextLevel waits for the coins
 * and the puzzle's actions, then lowers the curtain or, without one, lets GoOn start another
 * level.
 */
#include "engine/base/Clock.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/DrawAhead.h"
#include "engine/drawing/Screen.h"
#include "foundation/actions/Sequences.h"
#include "hub/AnimMozzleWin.h"
#include "hub/curtain/BT_Tirette.h"
#include "hub/puzzle/FlechePuzzle.h"
#include "hub/puzzle/ScPuzzle.h"
#include "shell/ProfileContextManager.h"

// What follows the last piece
namespace Veltrix::Duvorov::Core::Menus {
using enum InterpolateFct::Equations;

// The first win pays the gain, each further one what is left of it after the price
static int RewardFor(int stars, int gain, int price) { return stars == 1 ? gain : stars > 1 ? gain - price : 0; }
void ScPuzzle::Win()
{
    if (auto* status = ProfileContextManager::Status()) {
        status->SetHasPlayedPuzzle(true);
        status->WinPuzzle();
    }
    canShowLevelListAt = Now() + 1;
    auto level = m_Pzl->object().Name();
    auto record = m_BTLP ? m_BTLP->GetStatus(level) : nullptr;
    // Read before the star is added below, so that Celebrate can be given the state from before
    // this win.
    auto before = m_BTLP ? m_BTLP->WonWith(level) : Puzzle::BT_ListPuzzle::Won();
    int stars = record ? ++record->m_NbrStars : 1;
    DestroyAllNums();
    ActiveToolBox(false);
    for (auto* arrow : {m_FlecheUP.get(), m_FlecheDOWN.get(), m_FlecheLEFT.get(), m_FlecheRIGHT.get()}) if (arrow) arrow->object().SetActive(false);
    SavePuzzleProgression(m_Pzl.get(), true);
    if (auto* reports = ProfileContextManager::Reports()) reports->WinCurrentLevel();

    auto row = Levels() ? Levels()->GetDataInfoFromLevelName(level) : nullptr;
    // A level without a row pays nothing. With gain 50 and price 20 the first win pays 50 and
    // later ones 30; a price above the gain makes this negative, which is cut to 0 before it is
    // announced or paid.
    int gain = row ? row->m_PzLPto->m_GainMoney : 0, price = row ? row->m_PzLPto->m_Price : 0, reward = RewardFor(stars, gain, price);
    auto series = std::make_shared<ActionSerie>();
    auto picture = m_Pzl->ComputeBoundPuzzle().Size();
    if (std::max(picture.x, picture.y) > 2 * m_Cam->size) {            // first show all of it
        auto from = m_Pzl->object().Position().XY();
        Vector2 to{m_Cam->object().Position().x - picture.x * 0.5f, 2};
        series->AddAction(Tween(CircEaseIn, from, to, 0.25f, [pzl = m_Pzl](Vector2 at) { if (pzl) pzl->object().SetPosition(WithZ(at, 0)); }));
        // Built when its turn comes, because it reads the puzzle's bounds and must see them after
        // the slide.
        series->AddAction(Later([this] { return ActionFitToPuzzle(); }));
    }
    // Called now, not in the queue: it shrinks the effect to nothing at once, so that it stays
    // unseen during the slide and the wait.
    auto celebration = ComputeActionWin();
    Puzzle::BT_Purse::Expect(std::max(0, reward));         // the child's from now on, whatever happens before it pops
    series->AddAction(Wait(0.6f));
    series->AddAction(Together({
        celebration,
        Then([pzl = m_Pzl] { if (pzl) pzl->ComputeEndAction(); }),
        InOrder({
            Then([=, this] { PayReward(reward); }),
            Later([this, gain, price]() -> Action {
                // The upper bound is not drawn, so the values are 0, 1 and 2, and one in three
                // brings a second payment of the gain less the price. It is announced before the
                // pause, like the reward.
                if (Random::Shared().Int(0, 3) != 2) return Wait(0);
                Puzzle::BT_Purse::Expect(std::max(0, gain - price));
                Puzzle::BT_Purse::KeepAll();
                return InOrder({Wait(3.5f), Then([this, gain, price] {
                    PayReward(gain - price);
                    if (m_ParticleBonus) Copy(m_ParticleBonus, m_Cam->object().Position() + Vector3{0, 0, 20});
                })});
            })})}));
    actionManager.Add(series);
    if (m_BTLP) m_BTLP->Celebrate(level, before, false);   // behind the curtain; what a row pays is the child's from now on, too
    else Puzzle::BT_Purse::KeepAll();
}
Action ScPuzzle::ComputeActionWin()
{
    // An empty wait gives the caller an action to run even without an effect.
    if (!m_Wineffect) return Wait(0);
    auto& o = m_Wineffect->object();
    // Has to be read before the scale is set to zero below, as it is the size the effect grows
    // back to.
    float size = o.LocalScale().x;
    // The width in screen pixels, from the largest down to just above 50. A width of 100 prepares
    // about 100, 83, 69 and 58.
    for (float width = m_Wineffect->picture->WorldSize().x * size * float(Screen::Height()) / m_Cam->Height(); width > 50; width /= 1.2f)
        DrawAhead(m_Wineffect->picture, width);            // all sizes through which it will grow
    o.SetActive(true);
    o.SetLocalScale({});
    m_Wineffect->colour.a = 0;
    return Together({
        Tween(BounceEaseOut, 0.0f, size, 2, [effect = m_Wineffect](float s) { if (effect) effect->object().SetLocalScale({s, s, s}); }),
        Tween(BounceEaseOut, 0.0f, 1.0f, 0.2f, [effect = m_Wineffect](float alpha) { if (effect) effect->colour.a = alpha; })});
}
// Zooms and moves together for one second. The target ignores the limit that Setup puts on the
// camera, so a picture that had to be scrolled now fits as a whole.
Action ScPuzzle::ActionFitToPuzzle()
{
    auto eye = m_Cam->object().Position();
    auto middle = m_Pzl->ComputeBoundPuzzle().Centre().XY();
    return Together({
        Tween(CubicEaseIn, m_Cam->size, SizeFor(5), 1, [camera = m_Cam](float size) { if (camera) camera->size = size; }),
        Tween(CubicEaseIn, eye.XY(), middle, 1, [camera = m_Cam](Vector2 at) { if (camera) camera->object().SetPosition(WithZ(at, -10)); })});
}
void ScPuzzle::PayReward(int coins)
{
    coins = std::max(0, coins);
    // Takes back the lump sum that was announced, or the coins would count twice.
    Puzzle::BT_Purse::Expect(-coins);                      // each coin is expected by itself
    auto eye = m_Cam->object().Position();
    // Without a coin manager the sum goes straight to the profile, with no coins to collect.
    if (coinManager) coinManager->PlopCoin(coins, {eye.x, eye.y, (m_Pzl ? m_Pzl->object().Position().z : 0) + 1});
    else if (auto* status = ProfileContextManager::Status()) status->SetCoins(status->Coins() + coins);
}
void ScPuzzle::ComeToNextLevel()
{
    auto* curtain = Puzzle::BT_Tirette::Instance.get();
    int coins = coinManager ? coinManager->GetNbCoin() : 0;
    // A lowered curtain collects the coins still lying about. The count was taken before, so this
    // call still stops at the next line and a later one goes on.
    if (curtain && coins > 0 && curtain->m_State == IBT_Tirette::State::Down) coinManager->GetAll();
    // A time of 0 means that no win is waiting. Otherwise a second must have passed, and the coins
    // and the puzzle's own actions must be done.
    if (canShowLevelListAt == 0 || Now() <= canShowLevelListAt || coins > 0 || m_Pzl->m_ActMgr.GetNbAction() > 0) return;
    if (!curtain) {
        if (actionManager.GetNbAction() == 0 && !AnimMozzleWin::m_EndAnimHasBeenStarted) GoOn();
    } else if (curtain->m_State == IBT_Tirette::State::Up) {
        curtain->SetState(IBT_Tirette::State::Down);
        // Ends the waiting, so that one win lowers the curtain once.
        canShowLevelListAt = 0;
    }
}
// Without a curtain that offers levels: the next one, after the last the first
void ScPuzzle::GoOn()
{
    if (!Levels() || m_EditorMode) return;
    auto& rows = Levels()->m_LPDI;
    // Looks up the current level by file name. The one after it follows; after the last, or if the
    // name is not found, it is the first. A list of one level starts that level again, and an
    // empty list starts nothing.
    auto now = std::ranges::find_if(rows, [&](auto& row) { return row->m_PzLPto->m_Filename == PuzzleName; });
    if (now != rows.end()) ++now;
    if (now == rows.end()) now = rows.begin();
    if (now != rows.end()) StartLevel((*now)->m_PzLPto->m_Filename);
}
}
