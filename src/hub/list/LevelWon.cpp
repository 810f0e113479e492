/*
 * Plays what a win brings. Celebrate compares the state before with the state now, and
 * PuzzleIsDone strings whatever is new into one series for m_ActMgr: the block, its star, the row,
 * the column, the page, then the quilt and the hand. The caller must take WonWith before the win
 * is recorded, or nothing looks new. AddNewStar, GrowStars and PlopCoin read lastLevelWon when
 * they are called, so it must name the right level at that moment.
 */
#include "engine/base/Format.h"
#include "engine/base/Random.h"
#include "engine/drawing/Camera.h"
#include "foundation/actions/Sequences.h"
#include "foundation/sound/SoundMgr.h"
#include "foundation/widgets/Layout.h"
#include "hub/curtain/BT_Tirette.h"
#include "hub/curtain/MenuP.h"
#include "hub/list/BT_LaunchPuzzle.h"
#include "hub/list/BT_ListPuzzle.h"
#include "hub/list/BT_ShowPicture.h"
#include "hub/purse/CoinManager.h"

// What the child sees on the page after a win
namespace Veltrix::Duvorov::Core::Menus::Puzzle {
using enum InterpolateFct::Equations;

// ---- small steps -----------------------------------------------------------------------------------
static Action OneFrame() { return std::make_shared<ActionDelegate>(); }
// The clip starts when its turn in the series comes, not when the series is built.
static Action Sound(std::string name, float volume = 0.4f) { return Then([=] { SoundMgr::PlaySoundOnCam("Sound/" + name, volume); }); }
static Action Scale(const Ref<SceneObject>& o, InterpolateFct::Equations how, float from, float to, float seconds) { return Tween(how, from, to, seconds, [o](float s) { if (o) o->SetLocalScale({s, s, 1}); }); }
// Sets the angle outright, starting from 0, so only whole turns such as 360 or 1080 end upright.
static Action Turn(const Ref<SceneObject>& o, float degrees, InterpolateFct::Equations how, float seconds) { return Tween(how, 0.0f, degrees, seconds, [o](float a) { if (o) o->SetLocalRotation({0, 0, a}); }); }
static void SetAlpha(const Ref<SceneObject>& star, float alpha) { if (star) for (auto* r : star->AllBelow<SpriteRenderer>(true)) r->OwnMaterial().colour = {1, 1, 1, alpha}; }
static void LetLoose(SceneObject& o)                       // from the camera's size: it gets one of its own
{
    if (auto* sync = o.Get<CamOrthoSync>()) sync->SetOn(false);
}

// ---- the whole celebration ----------------------------------------------------------------------------
BT_ListPuzzle::Won BT_ListPuzzle::WonWith(const std::string& level) const
{
    auto s = GetStatus(level);
    return {s && s->m_State == LevelStatus::State::Done, IsCompete(level, true, false, false), IsCompete(level, false, true, false), IsCompete(level, false, false, true)};
}
void BT_ListPuzzle::Celebrate(const std::string& level, const Won& before, bool quiltAppears)
{
    auto now = WonWith(level);
    // A page is news only once: winning a level again on a page that was already complete brings
    // no second bonus. Rows and columns follow the same rule below.
    bool page = now.page && !before.page;
    PuzzleIsDone(level, !before.level, now.row && !before.row, now.column && !before.column, page, page && quiltAppears, page && m_CurrentCategorie == 0);
    // Follows PuzzleIsDone because the coins are announced through Expect while the series is
    // being built.
    BT_Purse::KeepAll();
}
void BT_ListPuzzle::PuzzleIsDone(const std::string& _filename, bool _pzl, bool _line, bool _colonne, bool _page, bool eyeappear, bool showtuto)
{
    auto s = GetStatus(_filename);
    int i = GetIndex(_filename);
    if (!s || i < 0 || i >= LEVELS_PER_PAGE) return;
    // Turning the page rebuilds the stars, so this must come before m_AStar is read below.
    TurnTo(_filename);
    lastLevelWon = _filename;
    auto all = std::make_shared<ActionSerie>();
    if (_pzl) all->AddAction(ComputeActPuzzleDone(i));
    all->AddAction(OneFrame());

    bool isRunner = m_CurrentGame == GameType::Runner;
    int stars = StarsOf(*s);
    auto& shown = m_AStar[size_t(i)];
    if (stars <= 3) {
        if (isRunner) for (auto& star : shown) if (star) star->SetLocalScale({1, 1, 1});
        // The newest star is hidden now and appears when the flying one lands on it in AddNewStar.
        if (!isRunner && !shown.empty()) SetAlpha(shown.back(), 0);
        all->AddAction(While([tab = m_Tirette] { return tab && !tab->IsFullDown; }));
        // Built only when its turn comes, after the curtain is down, so it uses the positions of
        // the camera and the star at that moment.
        if (!isRunner) all->AddAction(Later([this] { return AddNewStar(); }));
        if (stars == 3) all->AddAction(Later([this] { return GrowStars(); }));
    }
    auto finished = [&](std::vector<Ref<SpriteRenderer>>& links, int number, std::vector<int> slots) {
        auto link = number < int(links.size()) ? links[size_t(number)] : nullptr;
        // The stitch is hidden at once, as the refreshed page may already show it, and fades in
        // after the bonus.
        if (link) SetSpriteAlpha(*link, 0);
        all->AddAction(Bonus(slots, 2));
        if (link) all->AddAction(ActAppearLink(*link));
    };
    // Slots run in rows of three: slot 5 lies in row 5 / 3 = 1 and column 5 % 3 = 2.
    if (_line) finished(m_PZLLinkH, i / 3, GetBroIndex(_filename, true, false, false));
    if (_line && _colonne) all->AddAction(Wait(0.5f));
    if (_colonne) finished(m_PZLLinkV, i % 3, GetBroIndex(_filename, false, true, false));
    // The level just won is left out of the page check, as its own three stars are tested here.
    if (stars == 3 && IsPerfectPage(i)) {
        std::vector<Action> turning{Sound("MENU_Bonus_Line")};
        for (auto& slot : m_AStar) for (auto& star : slot) turning.push_back(Turn(star, 360, QuadEaseIn, 0.5f));
        all->AddAction(Together(turning));
        // Two bursts of six make twelve coins out of the middle block, provided that slot holds a
        // level.
        if (!GetFinaleName(4).empty()) for (int burst = 0; burst < 2; ++burst) {
            all->AddAction(Wait(0.1f));
            all->AddAction(ComputeActPuzzleCoin(4, true, 6));
        }
    }
    if (_page) {
        if (_colonne) all->AddAction(Wait(0.5f));
        all->AddAction(Bonus(GetBroIndex(_filename, false, false, true), 3));
    }
    all->AddAction(OneFrame());
    if (auto& picture = BT_ShowPicture::Instance; eyeappear && picture) all->AddAction(picture->OnAppear());
    if (showtuto) all->AddAction(Then([] { if (auto& hand = INextChapterHand::Instance) hand->Go(); }));
    m_ActMgr.Add(all);
}
// All blocks of a finished row squash, and coins pop out of its middle
Action BT_ListPuzzle::Bonus(const std::vector<int>& slots, int coins)
{
    std::vector<int> filled;
    for (int slot : slots) if (!GetFinaleName(slot).empty()) filled.push_back(slot);
    std::vector<Action> all{Sound("MENU_Bonus_Line")};
    // Only the middle block gives coins: index 1 of three, 4 of nine, 0 of two. With no blocks the
    // loop body doesn't run, so size() - 1 can't wrap around.
    for (size_t k = 0; k < filled.size(); ++k) all.push_back(ComputeActPuzzleCoin(filled[k], k == (filled.size() - 1) / 2, coins));
    return Together(all);
}
bool BT_ListPuzzle::IsPerfectPage(int exceptSlot) const
{
    for (int slot = 0; slot < LEVELS_PER_PAGE; ++slot) {
        auto entry = Entry(m_CurrentCategorie, slot);
        // Slots without a level or status don't count against the page.
        auto s = entry && slot != exceptSlot ? GetStatus(entry->m_Filename) : nullptr;
        if (s && StarsOf(*s) < 3) return false;
    }
    return true;
}

// ---- its parts -------------------------------------------------------------------------------------------
Action BT_ListPuzzle::ComputeActPuzzleDone(int _index)
{
    // A missing button still yields an action, so callers can add the result without a test.
    if (!Button(_index)) return OneFrame();
    Ref<SceneObject> button = &Button(_index)->object();
    // The block vanishes first and waits for the curtain to be down, so that its growth and three
    // full turns are seen on the open page.
    return InOrder({Then([button] { if (button) button->SetLocalScale({0, 0, 1}); }),
                  While([tab = m_Tirette] { return tab && tab->m_State != IBT_Tirette::State::Down; }), Wait(0.25f),
                  Together({Scale(button, BounceEaseOut, 0, 1, 1), Turn(button, 1080, QuadEaseOut, 1), Sound(Format("MOZZLE_REACTION_YEAH_0{0}", Random::Shared().Int(1, 4)), 1)})});
}
Action BT_ListPuzzle::AddNewStar()
{
    int i = GetIndex(lastLevelWon);
    auto* camera = Camera::Main();
    if (i < 0 || i >= LEVELS_PER_PAGE || m_AStar[size_t(i)].empty() || !camera || !m_StarPrefab) return OneFrame();
    auto target = m_AStar[size_t(i)].back();
    if (!target) return OneFrame();
    SetAlpha(target, 0);
    Ref<SceneObject> star = Copy(m_StarPrefab, camera->object().Position() + Vector3{0, 0, 1});
    // Taken off so that it doesn't interfere with the scale set next. The star begins at five
    // times the camera's size and shrinks to that of its target.
    Destroy(star->Get<CamOrthoSync>());
    float size = 5 * camera->size;
    star->SetLocalScale({size, size, size});
    star->SetLayer(LayerNamed("Front"), true);
    SetAlpha(star, 0);
    auto from = star->Position(), to = target->Position();
    auto goal = target->Scale();
    // Only x and y glide; z stays 0.5 below the target's.
    auto place = Tween(ExpoEaseOut, from.XY(), to.XY(), 0.75f, [star, z = to.z - 0.5f](Vector2 at) { if (star) star->SetPosition(WithZ(at, z)); });
    return InOrder({Together({Tween(BounceEaseOut, size, goal.x, 0.75f, [star](float s) { if (star) star->SetLocalScale({s, s, 1}); }), place,
                            Tween(QuadEaseIn, 0.0f, 1.0f, 0.35f, [star](float a) { SetAlpha(star, a); }), Turn(star, 360, QuadEaseIn, 0.75f), Sound("MENU_Add_Star")}),
                  Then([star, target] {
                      // The waiting star appears in the same step in which the flying one goes, so
                      // the two seem to be one.
                      SetAlpha(target, 1);
                      Destroy(star);
                  })});
}
Action BT_ListPuzzle::GrowStars()
{
    int i = GetIndex(lastLevelWon);
    std::vector<Action> all{OneFrame()};
    // An unknown level gives an empty list, which leaves just the one-frame action.
    for (auto& star : i < 0 || i >= LEVELS_PER_PAGE ? std::vector<Ref<SceneObject>>() : m_AStar[size_t(i)]) {
        if (!star) continue;
        LetLoose(*star);
        float s = star->LocalScale().x;
        // Each star doubles in half a second and is back at its own size 0.3 seconds later, all of
        // them together.
        all.push_back(InOrder({Scale(star, BounceEaseOut, s, 2 * s, 0.5f), Scale(star, QuadEaseIn, 2 * s, s, 0.3f)}));
    }
    return Together(all);
}
Action BT_ListPuzzle::ComputeActPuzzleCoin(int _index, bool _coin, int _nbrCoin)
{
    if (!Button(_index)) return OneFrame();
    Ref<SceneObject> button = &Button(_index)->object();
    std::vector<Action> pops{Wait(0.1f)};
    if (_coin) {
        // Called while the action is being built, before a coin is visible.
        BT_Purse::Expect(_nbrCoin);                        // the child's from now on
        // PlopCoin finds its block through lastLevelWon, so the name is lent to this block while
        // its coins pop and put back afterwards. The name to restore is the one held while
        // building.
        pops.push_back(Then([this, name = GetFinaleName(_index)] { lastLevelWon = name; }));
        for (int n = 0; n < _nbrCoin; ++n) pops.push_back(Later([this] { return PlopCoin(); }));
        pops.push_back(Then([this, won = lastLevelWon] { lastLevelWon = won; }));
    }
    // The block squashes for 0.4 seconds and springs back in 0.15. The coins wait 0.1 seconds of
    // that, so the first starts at about half a second.
    return InOrder({Scale(button, ExpoEaseOut, 1, 0.15f, 0.4f), Together({Scale(button, BounceEaseOut, 0.15f, 1, 0.15f), InOrder(pops)})});
}
Action BT_ListPuzzle::PlopCoin()
{
    auto* button = Button(GetIndex(lastLevelWon));
    auto* made = button && m_CoinPrefab && m_MP ? Copy(m_CoinPrefab, button->object().Position() + Vector3{0, 0, -1}) : nullptr;
    Ref<PreSchool::Coin> coin = made ? made->Get<PreSchool::Coin>() : nullptr;
    // If the coin can't be shown, it goes straight into the purse and is not lost with the
    // animation.
    if (!coin) {
        if (m_Purse) m_Purse->AddCoin(1, true);
        return OneFrame();
    }
    // Physics must not move the coin while the animation holds it in place.
    if (auto* body = made->Get<Body>()) { body->gravity = false; body->kinematic = true; }
    Destroy(coin->m_TchBle);
    coin->m_TchBle = nullptr;
    LetLoose(*made);
    coin->SetValue(1);
    float size = m_Purse ? m_Purse->CoinScale() : 1;
    made->SetLocalScale({0, 0, 1});
    // Each coin takes 0.4 seconds before the menu gets it, and as they pop in order, six take 2.4
    // seconds. The menu or the coin may be gone by then, so both are tested.
    return InOrder({Scale(made, BounceEaseOut, 0, size, 0.25f), Wait(0.15f), Then([menu = m_MP, coin] { if (menu && coin) menu->AddCoin(*coin); })});
}
Action BT_ListPuzzle::ActAppearLink(SpriteRenderer& link)
{
    // Ends at 0.5, the same alpha RefreshLink gives a stitch; if they differed, it would jump at
    // the next refresh.
    return Tween(SineEaseIn, 0.0f, 0.5f, 0.3f, [l = Ref<SpriteRenderer>(&link)](float a) { if (l) SetSpriteAlpha(*l, a); });
}
}
