/*
 * Brings won coins into the purse and keeps the curtain at purse height meanwhile. AddCoin lowers
 * the curtain and queues the flight, ComputeAddCoin credits the purse on arrival, and Frame drives
 * these actions and raises the curtain once no coin has come for timer seconds. The pink button
 * speaks the same sum on touch. The extra camera follows the main one and draws only a strip of
 * the background.
 */
#include "hub/curtain/MenuP.h"
#include "creatures/Voice.h"
#include "engine/base/Clock.h"
#include "foundation/actions/Sequences.h"
#include "hub/curtain/BT_Tirette.h"
#include "hub/list/BT_LaunchPuzzle.h"
#include "hub/purse/CoinManager.h"
#include <algorithm>

namespace Veltrix::Duvorov::Core::Menus::Puzzle {
using State = IBT_Tirette::State;

static void SayCoins(const Ref<BT_Purse>& purse) { if (purse) BT_LaunchPuzzle::SayPrice(purse->Coins(), Nimbal::DorazoZentenceToSpeech::Option::WIN); }
static Action WaitForSilence() { return While([silence = Silence()]() mutable { return !silence.IsThere(); }); }
void MenuP::Start()
{
    actionManager.Start();
    auto& mode = ILevelMode::Instance;
    if (!mode || !mode->IsTrial()) return;
    (m_Whole ? *m_Whole : object()).SetActive(false);      // a designer tries one level: there is no list
    // Set directly and not through SetState, so there is no slide, sound or call to the mode.
    if (zipper) zipper->m_State = State::Up;
}
void MenuP::AddCoin(PreSchool::Coin& coin)
{
    // Counted while this coin still exists, so 1 means that it is the last.
    bool isLast = CoinManager::Instance && CoinManager::Instance->GetNbCoin() == 1;
    timeStamp = Now();
    if (zipper && (zipper->m_State == State::Up || zipper->m_State == State::GoingUp)) zipper->SetState(State::Coin);
    // The coin may be gone when its turn comes; an empty wait then takes the place of the flight.
    std::vector<Action> flight{Later([this, c = Ref<PreSchool::Coin>(&coin)] { return c ? ComputeAddCoin(*c) : Wait(0); })};
    if (isLast) {                                          // what there is now is named after the sum that has won them
        flight.push_back(Wait(0.6f));
        // Later makes the wait only when it is reached, so its Silence begins after the coin has
        // landed.
        flight.push_back(Later(WaitForSilence));
        flight.push_back(Then([purse = purse] { SayCoins(purse); }));
    }
    actionManager.Add(InOrder(flight));
}
Action MenuP::ComputeAddCoin(PreSchool::Coin& coin)
{
    // The number of digits picks the place in the purse, counted from 0. Without a purse the coin
    // flies to where it already is.
    auto from = coin.object().Position(), to = purse ? purse->GetPursePosition(coin.Digits() - 1) : from;
    Ref<PreSchool::Coin> c = &coin;
    if (auto* body = coin.object().Get<Body>()) body->kinematic = true;       // it falls no more
    auto move = Tween(InterpolateFct::Equations::QuadEaseOut, from.XY(), to.XY(), 0.25f, [c, z = to.z](Vector2 at) { if (c) c->object().SetPosition(WithZ(at, z)); });
    return InOrder({move, Then([c, purse = purse] {
        if (!c) return;
        if (purse) purse->AddCoin(c->m_Value, true);
        Destroy(&c->object());
    })});
}
void MenuP::Frame()
{
    actionManager.Update();
    // With timer at 2, a last coin at second 10 lets the curtain rise after second 12; each new
    // coin starts the wait again.
    if (!zipper || zipper->m_State != State::Coin || Now() <= timeStamp + timer) return;
    zipper->SetState(State::Up);
    if (auto& mode = ILevelMode::Instance) mode->CoinsAreIn();
}
void BT_PinkButton::OnTouchDown()
{
    Touchable::OnTouchDown();
    SayCoins(m_Purse);
}
void CameraCacheMenu::Frame()
{
    auto *own = object().Get<Camera>(), *main = Camera::Main();
    if (!own || !main) return;
    // With no panels listed, the camera's on state is left alone.
    if (!m_Panneau.empty()) own->SetOn(std::ranges::none_of(m_Panneau, [](auto& panel) { return panel && panel->IsActiveInTree(); }));
    own->size = main->size;
    if (!m_Fond) return;
    auto eye = main->object().Position();
    object().SetPosition({m_Fond->object().Position().x, eye.y, eye.z});
    auto bounds = m_Fond->WorldBounds();
    auto low = main->WorldToView(bounds.min), high = main->WorldToView(bounds.max);
    float width = high.x - low.x;
    // A background from 0 to 1 across the view gives a strip from 0.15 to 0.85.
    own->part = {low.x + 0.15f * width, low.y, 0.7f * width, high.y - low.y};      // without its sides
}
DESCRIBE(MenuP, Component) { FIELDS(zipper, purse, m_Whole, timer) }
DESCRIBE(MenuPuzzle, Component) {}
DESCRIBE(BT_PinkButton, Touchable) { FIELDS(m_Purse) }
DESCRIBE(CameraCacheMenu, Component) { FIELDS(m_Fond, m_Panneau) }
}
