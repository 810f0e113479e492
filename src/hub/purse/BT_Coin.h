#pragma once
#include "foundation/actions/Tweens.h"
#include "foundation/touch/Touchable.h"
#include "hub/purse/BT_Purse.h"

namespace Veltrix::Duvorov::Core::Menus::Puzzle {
class BT_ListPuzzle;

// The coin that a child takes from a stack of the purse and drops on a level to pay
class BT_Coin : public Touchable {
    DESCRIBED(BT_Coin)
public:
    static inline int m_ACoinIsInMouse = 0;                // worth of what fingers hold
    int value = 1;
    Ref<BT_Purse> m_Purse;
    Ref<BT_ListPuzzle> m_ListPuzzle;
    Vector3 m_LocalPos, m_GlobalPos;                       // at rest; at the start
    bool m_CoinIsTaken = false;
    void Created() override;
    void Start() override;
    void Destroyed() override;
    void OnTouchDown() override;
    void OnTouchOver() override;
    void OnTouchUp() override;
    void ReturnToPurse();                                  // no level took it
private:
    void LetGo();
    void FlyBack(int coins, Vector3 from, bool noDelay) const;
    void Show(bool shown);
};

// Coins that fly back into the purse, one for each unit of each digit, and count when they land
class BT_CoinAnim : public Component {
    DESCRIBED(BT_CoinAnim)
public:
    class ActionMoveCoin : public ActionBase {
    public:
        ActionMoveCoin(std::shared_ptr<ActionInterpolateVec> move, SceneObject* coin, int value, BT_Purse* purse) : m_ActMove(std::move(move)), m_Coin(coin), m_Value(value), m_Purse(purse) {}
        void StartAction() override;
        bool Update_LL() override;
        void EndAction() override;                         // pays, however it ends, and once
        std::shared_ptr<ActionInterpolateVec> m_ActMove;
        Ref<SceneObject> m_Coin;
        float m_Z = 0;
        int m_Value;
        Ref<BT_Purse> m_Purse;
    private:
        bool paid = false;
    };
    static inline Ref<BT_CoinAnim> Inst;
    Ref<BT_Purse> m_Purse;
    std::vector<Ref<SpriteRenderer>> Coins;                // to copy; index: power of ten
    Ref<SceneObject> m_Dir;                                // parent of those that fly
    ActionMgr m_ActionMgr;
    void CreateAnimCoins(int value, Vector3 position, bool noDelay);
    void CreateAnimCoin_LL(int powerOfTen, Vector3 start, Vector3 end, bool noDelay);
    void Start() override;
    void Frame() override { m_ActionMgr.Update(); }
};
}
