#pragma once
#include "creatures/effects/ItemEffects.h"
#include "engine/bodies/Physics.h"
#include "engine/content/Content.h"
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov {
namespace Core::PreSchool {
// A reward that bounces about until the child touches it
class Coin : public Component {
    DESCRIBED(Coin)
public:
    int m_Value = 1;
    std::vector<std::shared_ptr<Picture>> m_LCoinSprite;   // by the number of digits of the value
    Ref<SpriteRenderer> m_SptRnd;
    Ref<BoxCollider> m_BxCollider;
    Ref<Shadow> m_Shadow;
    Ref<Touchable> m_TchBle;
    void SetValue(int value);
    int Digits() const { return int(std::to_string(m_Value).size()); }
};
}
namespace Core::Menus {
namespace Puzzle { class MenuP; }

// Pops rewards into a scene and sends them to the purse
class CoinManager {
public:
    using Coin = PreSchool::Coin;
    CoinManager(std::shared_ptr<Template> coinPrefab, Puzzle::MenuP* puzzleMenu);
    ~CoinManager();
    CoinManager(const CoinManager&) = delete;
    static inline CoinManager* Instance = nullptr;         // the last one made
    std::vector<Ref<Coin>> coins;                          // that lie about
    std::shared_ptr<Template> coinPrefab;
    Ref<Puzzle::MenuP> puzzleMenu;

    void PlopCoin(int count, Vector3 position);            // coins worth that much
    Coin* GetCoin(int value, Vector3 position);
    void GetAll();                                         // as if the child had touched each
    void DestroyAllCoins();                                // the child has them at once
    int GetNbCoin() const;
private:
    void Collect(Coin& coin);
};
}
}
