/*
 * Moves the curtain between its heights and tells the level mode when it falls, rises and covers
 * the game. SetState is the way in for touches, coins and the runner's delayed fall: it sets a
 * passing state, clears m_ActMgr and queues a slide whose last step sets the state asked for.
 * ManualUpdate has to keep running for this to go on, since it drives the actions, swaps the tab's
 * signs and reports the pause.
 */
#include "hub/curtain/BT_Tirette.h"
#include "engine/Engine.h"
#include "engine/objects/Scenes.h"
#include "foundation/actions/Sequences.h"
#include "foundation/sound/SoundMgr.h"
#include "hub/curtain/MenuP.h"
#include "hub/list/BT_ListPuzzle.h"
#include "hub/list/BT_ParseCategories.h"
#include "hub/purse/BT_Purse.h"

namespace Veltrix::Duvorov::Core::Menus::Puzzle {
using enum InterpolateFct::Equations;
RESETS(BT_Tirette::Instance)

static ILevelMode* Mode() { return ILevelMode::Instance.get(); }
static bool IsUnderCurtain(const BT_ListPuzzle* list) { return Mode() && Mode()->HasUnderCurtain() && list && list->UseSousTirette(); }
float BT_Tirette::HeightOf(State state) { return state == State::Up || state == State::GoingUp ? -4.5f : state == State::Coin ? -7 : -13.5f; }

void BT_Tirette::Created()
{
    Instance = this;
    IBT_Tirette::Instance = this;
    m_ActMgr.Start();
}
void BT_Tirette::Start()                                   // the game behind has its level by now
{
    IsFullDown = m_State == State::Down;
    if (m_Root) m_Root->SetLocalPosition({m_Root->LocalPosition().x, HeightOf(m_State), m_Root->LocalPosition().z});
    auto* mode = Mode();
    if (!mode) return;
    // A scene that begins with the curtain at any other height than up tells the mode so, since no
    // SetState call does it here.
    if (m_State != State::Up) mode->CurtainFalls();
    if (mode->Kind() == ILevelMode::LevelStatus::GameType::Runner) DelayingTirette();
}
void BT_Tirette::DelayingTirette() { m_ActMgr.Add(InOrder({Wait(0.15f), Then([this] { SetState(State::Down); })})); }

void BT_Tirette::SetState(State state)
{
    // Down is taken only from Up, so a pull while the curtain rises or shows the purse does not
    // move it. The passing states cannot be asked for either.
    if (state == State::Down && m_State != State::Up) return;
    IsFullDown = false;
    if (state == State::GoingUp || state == State::GoingDown || !m_Root) return;
    auto* mode = Mode();
    bool hasPanel = IsUnderCurtain(m_BTLP.get());
    if (state == State::Up) {
        // The callback is left out when the curtain rises from the purse height.
        if (m_State != State::Coin) m_ActOnUp();
        SoundMgr::PlaySoundOnCam("Sound/MENU_Curtain_close_v3", 1);
        m_State = State::GoingUp;
        if (mode) mode->CurtainRises();
        if (m_BottomScreen && !(m_CacheRunnerWinAlpha && m_CacheRunnerWinAlpha->IsActiveInTree())) m_BottomScreen->SetActive(true);
    } else {
        if (state == State::Down) SoundMgr::PlaySoundOnCam("Sound/MENU_Curtain_open_v3", 1);
        m_State = State::GoingDown;
        if (mode) mode->CurtainFalls();
        if (state == State::Down) {
            ShowPageOfLevel();
            BT_Purse::KeepAll();                           // the child now sees what it has
        }
    }

    // Panel and tab move by the curtain's own actions: a level that is built meanwhile clears the scene's
    m_ActMgr.Clear();
    // Queued apart from the slide: the panel comes and the tab moves aside after 0.65 seconds,
    // while the slide of 1.4 seconds is still under way.
    if (state == State::Down && hasPanel) m_ActMgr.Add(InOrder({Wait(0.65f), Then([this] {
        if (auto show = Mode() ? Mode()->ShowUnderCurtain() : nullptr) m_ActMgr.Add(show);
        MainGoLeft();
    })}));
    auto serie = std::make_shared<ActionSerie>();
    if (hasPanel) serie->AddAction(ActionDelegate::AtStart([this] { if (m_CacheInput) m_CacheInput->SetActive(true); }));
    if (hasPanel && state == State::Up) {
        // mode needs no test here, because hasPanel is true only if there is a mode.
        if (auto hide = mode->HideUnderCurtain()) serie->AddAction(hide);
        MainGoRight();
    }
    // Slide reads the root's height now, so a curtain caught halfway starts from where it is.
    serie->AddAction(Slide(state));
    serie->AddAction(ActionDelegate::AtStart([this, state] {
        m_State = state;
        IsFullDown = state == State::Down;
        if (m_CacheInput) m_CacheInput->SetActive(false);
    }));
    m_ActMgr.Add(serie);
}
Action BT_Tirette::Slide(State last)
{
    float from = m_Root->LocalPosition().y, to = HeightOf(last);
    return Tween(ElasticEaseOut, from, to, last == State::Coin ? 0.5f : 1.4f, [this, from, to, last](float y) {
        if (!m_Root) return;
        float gone = std::abs(from - y), way = std::abs(from - to);
        m_Root->SetLocalPosition({m_Root->LocalPosition().x, y, m_Root->LocalPosition().z});
        // From -4.5 to -13.5 the way is 9. If the swing reaches -14, gone is 9.5 and m_State is
        // Down at once, while IsFullDown waits for the last step of the serie.
        if (gone > way) m_State = last;                    // it swings past its end: there it is
        float share = way > 0 ? gone / way : 1;
        // The shadow grows from 0 to 1 on the way down and fades from 1 to 0 on the way up.
        if (m_OmbreTirette) m_OmbreTirette->colour.a = to < from ? share : 1 - share;
    });
}
void BT_Tirette::ShowPageOfLevel()
{
    using GameType = ILevelMode::LevelStatus::GameType;
    // The runner opens the page of its loaded level and the quiz opens page 0; other modes keep
    // the page they had.
    bool isRunner = Mode() && Mode()->Kind() == GameType::Runner, isQuiz = Scenes::IsActive("ScQuizz");
    if (!m_BTLP || (!isRunner && !isQuiz)) return;
    int page = isRunner ? m_BTLP->PageOr(m_BTLP->GetCatIndex(Mode()->LoadedLevel())) : 0;
    ShowPage(page);
    if (isRunner) m_BTLP->SetCurrentCategory(page);
}
void BT_Tirette::ShowPage(int page)
{
    if (m_BTLP) m_BTLP->SetCategorie(page, true);
    if (auto& strip = BT_ParseCategories::Instance) {
        strip->CenterOn_Immediate(page);
        strip->m_CurrentCategorie = page;
    }
}

// Beside the panel and back, wherever a quick hand has left it
void BT_Tirette::MoveTab(float to)
{
    if (!m_RootTirette) return;
    // Only x is driven; y and z are read afresh at each step, so other changes to them last.
    auto place = [tab = m_RootTirette](float x) { if (tab) tab->SetLocalPosition({x, tab->LocalPosition().y, tab->LocalPosition().z}); };
    m_ActMgr.Add(Tween(BounceEaseOut, m_RootTirette->LocalPosition().x, to, 0.5f, place));
}
void BT_Tirette::MainGoLeft() { MoveTab(-2.2f); }
void BT_Tirette::MainGoRight() { MoveTab(0); }

// Reverses a curtain that is down or falling. In other states it asks for Down, which SetState may
// refuse; the mode hears of the pull either way.
void BT_Tirette::OnTouchUp()
{
    Touchable::OnTouchUp();
    if (auto* mode = Mode()) mode->CurtainIsPulled();
    SetState(m_State == State::Down || m_State == State::GoingDown ? State::Up : State::Down);
}
void BT_Tirette::ManualUpdate()
{
    m_ActMgr.Update();
    bool isUp = m_State == State::Up || m_State == State::GoingUp;
    if (m_PullsDown) m_PullsDown->SetActive(isUp);
    if (m_PullsUp) m_PullsUp->SetActive(!isUp);
    PauseGame();
}
// WhileCovered is called on every update while down, but Covered only on a change, which
// lastPauseState remembers. In the states between, neither branch runs, so a covered game stays
// covered until m_State is Up.
void BT_Tirette::PauseGame()
{
    auto* mode = Mode();
    if (!mode) return;
    if (m_State == State::Down) {
        mode->WhileCovered();
        if (!std::exchange(lastPauseState, true)) mode->Covered(true);
    }
    if (m_State == State::Up && std::exchange(lastPauseState, false)) mode->Covered(false);
}
DESCRIBE(BT_Tirette, Touchable)
{
    FIELDS(m_State, m_Menu, m_Root, m_OmbreTirette, m_BTLP, m_BottomScreen, m_CacheInput, m_CacheRunnerWinAlpha, m_RootTirette, m_PullsDown, m_PullsUp)
    START_ORDER(10)
}
}
