#pragma once
#include "creatures/items/BT_Generic_Item.h"

class TextLabel;

namespace Veltrix::Duvorov {
class BT_Ball_Item;
namespace Core::Furniture::MozzleStuff { class Ball_Link_Script; }
using Core::Furniture::MozzleStuff::Ball_Link_Script;

// A decoration that follows its ball
class PositionSync : public Component {
    DESCRIBED(PositionSync)
public:
    Ref<BT_Ball_Item> ball;
    void SetupHead();
    void Frame() override;
};

// A digit of a written number. The ball of the highest place leads; the others trail behind it.
class BT_Ball_Item : public BT_Generic_Item {
    DESCRIBED(BT_Ball_Item)
public:
    Ref<BT_Ball_Item> m_Follow, m_FollowedBy;              // of the next higher and the next lower place
    std::vector<Ref<BT_Ball_Item>> m_LIgnoringBall;        // first balls of other chains that it touches
    static inline std::vector<Ref<BT_Ball_Item>> tab;      // every ball of the world, gathered once a physics step
    bool isWandering = true;                               // false on one: the whole chain stands still
    Vector3 LastPosition, LastDirection;
    bool IsFold = false;                                   // a flame ball: its flames tell its place
    float m_LastHoldRelease = 0;
    Ref<Ball_Link_Script> m_Link_Next, m_Link_Previous;
    bool m_RegisterToFlashMgr = true;
    float m_ClickCountTimer = 0.25f, m_ClickTimeStamp = 0;
    int m_ClickCount = 0;
    bool m_IsSliting = false;
    Ref<PositionSync> m_Head, m_Tie;
    Ref<BallCollider> m_ColliderTouch;

    BT_Ball_Item* GetRoot() const;
    BT_Ball_Item* GetFirst() const { return GetRoot(); }
    BT_Ball_Item* GetLast() const;
    int GetTotalValueRecursivly() { return GetFullValue(); }
    bool OneIsHold() const { return IsHoldRecurs(); }
    bool AllIsWandering() const;
    void SetWanderingRecursivly(bool on);
    void Fold();
    BT_Ball_Item* UnFold();
    void CountClick();
    void UpdateClickCount();
    bool BrotherIsSpliting() const;
    void PopOne();
    BT_Ball_Item* getClosestBall(float threshold);
    Vector3 Separation() const;
    static std::vector<SceneObject*> GetLGo(BT_Ball_Item* ball, bool addLink);
    void SetSWFAnimPos(Vector3 position);
    std::vector<BT_Ball_Item*> Chain() const;              // from the first to the last

    void ManualStart() override;
    void CustomUpdate() override;
    void PhysicsStep() override;
    void Collide(SceneObject& o) override;
    void TriggerEnded(const Contact& c) override;
    void DestroyAllChain() override;
    bool IsHoldRecurs() const override;
    Items GetItmRecursivlyUP() override;
    Items GetItmRecursivlyDOWN() override;
    BT_Generic_Item* GetGenericRoot() override { return GetRoot(); }
    void SetPhysic(bool on) override;
    int SetPhysic_ChainDown(bool on, int n) override;
    int SetPhysic_ChainUp(bool on, int n) override;
    int GetFullValue() override;
    std::shared_ptr<NumConfig> GenerateConfig() const override;
    bool IsHeldByAnother() const override { return bool(m_Follow); }
protected:
    bool LeadsItsChain() const override { return !m_Follow; }
private:
    int SetPhysicOfOthers(const Items& others, bool on);
    void FollowOrBob();
    Ref<TextLabel> label;                                  // its number, if its template writes it
};
}
