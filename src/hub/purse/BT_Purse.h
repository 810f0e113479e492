#pragma once
#include "engine/device/Sound.h"
#include "engine/drawing/Text.h"
#include "foundation/actions/ActionBase.h"
#include "shell/progress/ProfileStatusManager.h"

namespace Veltrix::Duvorov::Core::Menus::Puzzle {
// The child's coins, one stack for each digit of their number.
// Coins in a finger, in the air, on the floor or still to be popped are on their way to it: they are counted apart, and whoever
// leaves the scene or the app has them at once.
class BT_Purse : public Component {
    DESCRIBED(BT_Purse)
public:
    static constexpr int Columns = 6;
    using Stack = std::vector<Ref<SceneObject>>;
    static inline Ref<BT_Purse> Instance;
    std::shared_ptr<ProfileStatusManager> profileStatusManager;
    Stack m_LCoin1, m_LCoin10, m_LCoin100, m_LCoin1000, m_LCoin10000, m_LCoin100000;       // the scene brings the first of each
    ActionMgr actionManager;
    std::vector<Ref<SceneObject>> m_APurse;                // the columns,
    Ref<SceneObject> m_Row;                                // and what holds them all: it shrinks for more than four
    Vector3 m_RowScale{1, 1, 1};
    std::vector<Ref<TextLabel>> m_AText;                   // their counts
    std::vector<float> m_DecalYBetweenCoins = std::vector<float>(Columns, 0.1f);
    float m_DecalZBetweenCoins = 0.05f;
    Ref<SoundSource> m_SoundCaisse;                        // coins that land together ring once
    int coinsCache = -1;                                   // the total last shown

    int Coins() const { return profileStatusManager ? profileStatusManager->Coins() : 0; }
    void SetCoins(int coins) { if (profileStatusManager) profileStatusManager->SetCoins(coins); }
    void AddCoin(int value, bool playSound);               // one that was on its way arrives
    Vector3 GetPursePosition(int powerOfTen) const;
    float CoinScale() const;                               // in the world: coins that fly to it are as large
    void Animate(int amount);
    void ShowCoins(int column, int count);

    static void Expect(int value) { if (Instance) Instance->onTheWay += value; }           // below 0: it won't come after all
    int OnTheWay() const { return onTheWay; }
    // Writes the child's game, with the coins on their way as if they had landed: the app may be killed at any time. After each win and purchase.
    static void KeepAll();

    void Created() override;
    void Frame() override;
    void Paused(bool paused) override { if (paused) KeepAll(); }
    void Focused(bool focused) override { if (!focused) KeepAll(); }
    void Quitting() override { Settle(); }
    void Destroyed() override { Settle(); }
private:
    Stack& StackOf(int column);
    void Settle();
    int onTheWay = 0;
    int heldCache = 0;
};
}
