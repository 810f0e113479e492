/*
 * Takes coins dropped on a level and gives them back if the price isn't fully paid. TryBuyPuzzle
 * finds the level under the drop, lowers m_CurrentPrice at once and leaves the visible part to
 * m_ActMgr. Refound returns what was paid on a page, and CreateActTutoHowToPay lets a hand show
 * the gesture. The price left runs from the entry's m_Price down to 0, which means paid.
 */
#include "foundation/actions/Sequences.h"
#include "foundation/sound/SoundMgr.h"
#include "hub/list/BT_LaunchPuzzle.h"
#include "hub/list/BT_ListPuzzle.h"

// Levels that cost coins: the child drops them on a picture, one by one
namespace Veltrix::Duvorov::Core::Menus::Puzzle {
bool BT_ListPuzzle::TryBuyPuzzle(int& HowMuchBack, Vector3 _Pos, int HowMuch)
{
    HowMuchBack = 0;
    // The ray starts far in front, so only x and y of the drop count. A missing or inactive
    // collider is not hit.
    auto isOn = [&](const Collider* c) { return c && c->IsActive() && Physics::RayZ({_Pos.x, _Pos.y, -100}, 1000, AllLayers, c); };
    for (int slot = 0; slot < LEVELS_PER_PAGE; ++slot) {
        auto* button = Button(slot);
        auto entry = Entry(m_CurrentCategorie, slot);
        if (!entry || !button) continue;
        auto* tag = size_t(slot) < pinkButtonColliders.size() ? pinkButtonColliders[size_t(slot)].get() : nullptr;
        if (!isOn(button->object().Get<BoxCollider>()) && !isOn(tag)) continue;
        auto s = GetStatus(entry->m_Filename);
        if (!s || (s->m_State != LevelStatus::State::Virgin && !AllOpen()) || s->m_CurrentPrice <= 0) continue;

        // A coin worth more than the rest gives change: with 3 left, a 10 pays the level and 7
        // come back. An exact coin takes the other branch and leaves 0.
        if (s->m_CurrentPrice < HowMuch) HowMuchBack = HowMuch - std::exchange(s->m_CurrentPrice, 0);
        else {
            s->m_CurrentPrice -= HowMuch;
            SoundMgr::PlaySoundOnCam("Sound/MENU_Coin_on_puzzle", 1);
        }
        Save();                                            // the purse is saved without this coin, too
        // Copied because the queued steps run later, when another coin may have lowered the price.
        // Only the coin that brought it to 0 sets off the celebration.
        int price = s->m_CurrentPrice;
        BT_LaunchPuzzle::SayPrice(price);
        m_ActMgr.Add(InOrder({button->ComputePayAct(price), Then([this, price, b = Ref<BT_LaunchPuzzle>(button)] {
            RefreshCurrentCat();
            Save();
            if (price > 0) return;
            BT_Purse::KeepAll();
            SoundMgr::PlaySoundOnCam("Sound/INGAME_Complete");
            if (!m_ParticlePuzzleBought || !b) return;
            CopyPlace place;
            place.position = b->object().Position();
            place.services = instantiator;
            Copy(m_ParticlePuzzleBought, place);
        })}));
        return true;
    }
    return false;
}
// Gives back what was paid on one page and restores the full prices: at a price of 10 with 4 left,
// 6 coins return. Answers true only if coins were given back.
bool BT_ListPuzzle::Refound(int _cat)
{
    int sum = 0;
    for (int slot = 0; _cat >= 0 && _cat < int(shownCategories.size()) && slot < int(shownCategories[size_t(_cat)].m_LOnePuzzle.size()); ++slot) {
        auto entry = Entry(_cat, slot);
        auto s = entry ? GetStatus(entry->m_Filename) : nullptr;
        if (!s || s->m_CurrentPrice <= 0) continue;
        sum += std::max(0, entry->m_Price - s->m_CurrentPrice);        // a price may have fallen since
        s->m_CurrentPrice = entry->m_Price;
    }
    if (sum <= 0) return false;
    if (auto* profile = ProfileStatus()) profile->SetCoins(profile->Coins() + sum);
    Save();
    return true;
}
void BT_ListPuzzle::CreateActTutoHowToPay(Vector3 _Pos)
{
    if (m_TutoHandIsRunning || !m_Purse || m_Purse->Coins() <= 0 || !m_TutoHand || !m_Coin1) return;
    m_TutoHandIsRunning = true;
    int lowest = 0;                                        // stack that has a coin
    // Counts the trailing zeros: 1200 gives 2, so the picture is "coin-1" followed by "00". The
    // test for an empty purse above is needed, as 0 would keep this loop going for ever.
    for (int coins = m_Purse->Coins(); coins % 10 == 0; coins /= 10) ++lowest;
    auto start = (lowest == 0 ? m_Coin1->object().Position() : m_Purse->GetPursePosition(lowest)) + Vector3{0, 0, -4};
    auto hand = m_TutoHand;
    auto coin = m_TutoCoin;
    m_ActMgr.Add(InOrder({
        Then([=] {
            if (!hand) return;
            hand->object().SetPosition(start);
            hand->Trigger("Apparition");
            if (!coin) return;
            coin->picture = Content::Load<Picture>("Pictures/coin-1" + std::string(size_t(lowest), '0'));
            coin->SetOn(true);
        }),
        Wait(1.5f), Then([=] { if (hand) hand->SetBool("Drag", true); }),
        Tween(InterpolateFct::Equations::CubicEaseIn, start.XY(), _Pos.XY(), 1, [hand, z = start.z](Vector2 at) { if (hand) hand->object().SetPosition(WithZ(at, z)); }),
        Wait(0.5f), Then([=] {
            if (hand) { hand->Trigger("Disparition"); hand->SetBool("Drag", false); }
            if (coin) coin->SetOn(false);
        }),
        Wait(0.5f), Then([this] { m_TutoHandIsRunning = false; })}));
}
}
