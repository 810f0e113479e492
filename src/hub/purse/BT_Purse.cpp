/*
 * Shows the child's total as six stacks of coins and keeps the sum of what is on the way. Frame
 * compares the total and the held worth with those last shown, and calls Animate only when one
 * differs; Animate fills the stacks through ShowCoins and slides the columns. Worth announced with
 * Expect has to arrive through AddCoin or be cancelled with a negative Expect; what is left over
 * Settle pays in.
 */
#include "hub/purse/BT_Purse.h"
#include "engine/Engine.h"
#include "foundation/actions/Tweens.h"
#include "foundation/sound/SoundMgr.h"
#include "framework/persistence/DataStorageManager.h"
#include "hub/purse/BT_Coin.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov::Core::Menus::Puzzle {
RESETS(BT_Purse::Instance)

static int Digit(int amount, int column)
{
    while (column-- > 0) amount /= 10;
    return amount % 10;
}
BT_Purse::Stack& BT_Purse::StackOf(int column)
{
    Stack* all[] = {&m_LCoin1, &m_LCoin10, &m_LCoin100, &m_LCoin1000, &m_LCoin10000, &m_LCoin100000};
    return *all[column];
}
void BT_Purse::Created()
{
    Instance = this;
    if (auto& profile = ProfileContextManager::Instance) profileStatusManager = profile->ProfileStatusManager;
    // Kept because Animate scales from it each time; scaling the current value would shrink the
    // row further with each change.
    if (m_Row) m_RowScale = m_Row->LocalScale();
    actionManager.Start();
}
void BT_Purse::Frame()
{
    int total = Coins(), held = BT_Coin::m_ACoinIsInMouse;
    if (total != coinsCache || held != heldCache) Animate(total);
    coinsCache = total;
    heldCache = held;
    actionManager.Update();
}

// ---- what is on its way --------------------------------------------------------------------------
void BT_Purse::AddCoin(int value, bool playSound)
{
    onTheWay = std::max(0, onTheWay - value);
    SetCoins(Coins() + value);
    if (playSound && !m_SoundCaisse) m_SoundCaisse = SoundMgr::PlaySoundOnCam("Sound/moneydrop", 1);
}
void BT_Purse::Settle()
{
    if (!profileStatusManager || !profileStatusManager->profileStatus) return;
    // The exchange empties the sum, so Destroyed after Quitting adds nothing a second time.
    // Without a profile the return above leaves the sum as it is.
    SetCoins(Coins() + std::exchange(onTheWay, 0));
}
void BT_Purse::KeepAll()
{
    auto& context = ProfileContextManager::Instance;
    auto storages = context ? context->Services().TryGet<AccountServices::Storage::IDataStorageManager>() : nullptr;
    auto* status = ProfileContextManager::Status();
    if (!storages || !status || !status->profileStatus) return;
    int way = Instance ? Instance->onTheWay : 0;
    auto record = status->profileStatus;
    // With 120 in the purse and 15 on the way, 135 is written and memory goes back to 120. Without
    // the subtraction below, the 15 would count twice once they land.
    record->m_money += way;
    status->Save();
    storages->PersistChanges();
    record->m_money -= way;                                // they are still to land
}

// ---- what is seen ----------------------------------------------------------------------------------
Vector3 BT_Purse::GetPursePosition(int powerOfTen) const
{
    auto& first = const_cast<BT_Purse*>(this)->StackOf(std::clamp(powerOfTen, 0, Columns - 1));
    return first.empty() || !first[0] ? object().Position() : first[0]->Position();
}
float BT_Purse::CoinScale() const { return m_LCoin1.empty() || !m_LCoin1[0] ? 1 : m_LCoin1[0]->Scale().x; }
void BT_Purse::Animate(int amount)
{
    amount = std::clamp(amount, 0, 999999);
    for (int k = 0; k < Columns; ++k) ShowCoins(k, Digit(amount, k));
    // When a coin of 100 is taken from a purse of 100, amount is 0, but 0 + 100 has three digits:
    // last is 2 and three columns stay.
    int last = std::min(int(std::to_string(amount + BT_Coin::m_ACoinIsInMouse).size()) - 1, Columns - 1);      // a coin in the finger keeps its column
    // Four columns give 4.5 / 4, capped at 1; six give 0.75.
    if (m_Row) m_Row->SetLocalScale(m_RowScale * std::min(1.0f, 4.5f / float(last + 1)));     // more than the purse is wide
    actionManager.RemoveAll();                             // columns slide on from where they are
    for (int k = 0; k < int(m_APurse.size()); ++k) {
        auto column = m_APurse[size_t(k)];
        if (!column) continue;
        column->SetActive(k <= last);
        if (k > last) continue;
        auto slide = [column](float x) { if (column) column->SetLocalPosition({x, column->LocalPosition().y, column->LocalPosition().z}); };
        // Column 0 goes to the right and the row is centred on 0: with last = 2 the places are
        // 0.7, 0 and -0.7.
        actionManager.Add(Tween(InterpolateFct::Equations::ElasticEaseOut, column->LocalPosition().x, float(last) * 0.35f - float(k) * 0.7f, 1.5f, slide));
    }
}
void BT_Purse::ShowCoins(int column, int count)
{
    if (column < int(m_AText.size()) && m_AText[size_t(column)]) m_AText[size_t(column)]->text = std::to_string(count);
    auto& stack = StackOf(column);
    if (stack.empty() || !stack[0]) return;
    // Refers to the scene object, not to the Ref in the vector, so it still holds when push_back
    // moves the vector's storage.
    auto& first = *stack[0];
    float step = column < int(m_DecalYBetweenCoins.size()) ? m_DecalYBetweenCoins[size_t(column)] : 0;
    while (int(stack.size()) < count) {
        auto i = float(stack.size());
        auto* coin = Copy(first, first.Parent());
        coin->SetLocalPosition(first.LocalPosition() + Vector3{0, step * i, m_DecalZBetweenCoins * i});
        stack.push_back(coin);
    }
    // Spare copies are switched off and kept for the next rise: after 5 coins, a count of 3 leaves
    // indices 0 to 2 on.
    for (int i = 0; i < int(stack.size()); ++i) if (auto& coin = stack[size_t(i)]) coin->SetActive(i < count);
}
DESCRIBE(BT_Purse, Component)
{
    FIELDS(m_Row, m_LCoin1, m_LCoin10, m_LCoin100, m_LCoin1000, m_LCoin10000, m_LCoin100000, m_APurse, m_AText, m_DecalYBetweenCoins, m_DecalZBetweenCoins)
    PROPERTY(Coins, SetCoins)
    START_ORDER(-40)
}
}
