/*
 * Pops a reward as loose coins and sees each one to the purse. GetCoin announces the worth as on
 * the way when the coin appears; a touch runs Collect, which hands the coin to the menu, while
 * DestroyAllCoins pays it in directly. The list of coins may hold empty references to destroyed
 * ones, so its users test each entry.
 */
#include "hub/purse/CoinManager.h"
#include "engine/Engine.h"
#include "engine/base/Random.h"
#include "foundation/sound/SoundMgr.h"
#include "hub/curtain/MenuP.h"
#include "hub/purse/BT_Purse.h"
#include <algorithm>

namespace Veltrix::Duvorov {
namespace Core::PreSchool {
void Coin::SetValue(int value)
{
    m_Value = std::max(1, value);
    if (!m_SptRnd || m_LCoinSprite.empty()) return;
    // Longer values share the last picture: with two pictures, 100 takes min(3, 2) - 1 = 1. The
    // test for an empty list above keeps the index from wrapping below 0.
    m_SptRnd->picture = m_LCoinSprite[std::min(size_t(Digits()), m_LCoinSprite.size()) - 1];
    if (!m_BxCollider || !m_SptRnd->picture) return;
    auto size = m_SptRnd->size == Vector2{} ? m_SptRnd->picture->WorldSize() : m_SptRnd->size;
    m_BxCollider->size = {size.x * 1.5f, size.y * 1.5f, m_BxCollider->size.z};
    // For a picture 1 high the box is 1.5 high and centred at 0.3, so it reaches from -0.45 to
    // 1.05, further above than below.
    m_BxCollider->centre = {0, m_BxCollider->size.y / 5, 0};
    if (m_Shadow) m_Shadow->SetWidth(m_BxCollider->size.x * 0.5f);
}
DESCRIBE(Coin, Component) { FIELDS(m_Value, m_LCoinSprite, m_SptRnd, m_BxCollider, m_Shadow, m_TchBle) }
}

namespace Core::Menus {
RESETS(CoinManager::Instance)

CoinManager::CoinManager(std::shared_ptr<Template> coinPrefab, Puzzle::MenuP* puzzleMenu) : coinPrefab(std::move(coinPrefab)), puzzleMenu(puzzleMenu) { Instance = this; }
// A newer manager may have taken Instance over and must keep it.
CoinManager::~CoinManager() { if (Instance == this) Instance = nullptr; }

void CoinManager::PlopCoin(int count, Vector3 position)
{
    if (count <= 0) return;
    SoundMgr::PlaySoundOnCam("Sound/moneyDrop", 1);
    bool few = count < 15;                                 // more fun than a ten
    // 12 pops twelve ones; 15 pops five ones and a ten.
    struct { int value, number; } all[] = {{1, few ? count : count % 10}, {10, few ? 0 : count / 10 % 10}, {100, count / 100 % 10}, {1000, count / 1000 % 10}};
    for (auto& [value, number] : all) for (int i = 0; i < number; ++i) coins.emplace_back(GetCoin(value, position));
    for (auto& a : coins) for (auto& b : coins) if (a && b && a != b && a->m_BxCollider && b->m_BxCollider) Physics::Ignore(*a->m_BxCollider, *b->m_BxCollider);
}
Core::PreSchool::Coin* CoinManager::GetCoin(int value, Vector3 position)
{
    auto& chance = Random::Shared();
    auto* coin = Copy(coinPrefab, position)->Get<Coin>();
    if (auto* body = coin->object().Get<Body>()) body->AddForce({float(chance.Int(-100, 100)), float(chance.Int(200, 400))});
    // The handler may outlive this manager, so Instance is compared before any member is used
    // through this.
    if (coin->m_TchBle) coin->m_TchBle->m_TouchDown += [this, c = Ref<Coin>(coin)] { if (Instance == this && c) Collect(*c); };
    coin->SetValue(value);
    Puzzle::BT_Purse::Expect(value);
    return coin;
}
void CoinManager::Collect(Coin& coin)
{
    SoundMgr::PlaySoundOnCam("Sound/ting4Ok", 1);
    // The coin is still in the list during this call, so GetNbCoin counts it.
    if (puzzleMenu) puzzleMenu->AddCoin(coin);             // that asks whether it is the last
    Destroy(coin.m_TchBle);
    coin.m_TchBle = nullptr;
    std::erase_if(coins, [&](auto& c) { return !c || c == &coin; });
}
void CoinManager::GetAll()
{
    // Goes through a copy, since a touch makes Collect erase from coins.
    for (auto& coin : std::vector(coins)) if (coin && coin->m_TchBle) coin->m_TchBle->OnTouchDown();
    coins.clear();
}
void CoinManager::DestroyAllCoins()
{
    for (auto& coin : std::exchange(coins, {})) {
        if (!coin) continue;
        if (auto& purse = Puzzle::BT_Purse::Instance) purse->AddCoin(coin->m_Value, false);
        Destroy(&coin->object());
    }
}
int CoinManager::GetNbCoin() const { return int(std::ranges::count_if(coins, [](auto& c) { return bool(c); })); }
}
}
