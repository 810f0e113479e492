#pragma once
#include "creatures/rules/RlDragNDrop.h"

namespace Veltrix::Duvorov {
class BT_TetriBlock_Item;

// Addition: a creature that is dropped on another one of its power of ten is eaten by it
class RlEat : public RlDragNDrop {
public:
    Ref<BT_Generic_Item> m_Selected;                       // who would eat it
    float m_SelectedDistance = 1e8f;
    Ref<SoundSource> m_EatSound;
    bool EatingAnimationLaunched = false;
    static inline float LastTimeEat = 0;

    void ManualStart() override;
    void ManualUpdate() override;
    void ManualEnd() override;
    void TouchUp() override;
    bool WantToBeCurrent() override;

    static bool canEat(BT_Generic_Item* item);             // false while it takes part in a merge
    static std::vector<BT_Generic_Item*> GetEatingBlockList();
    static BT_TetriBlock_Item* WhoStandsOn(const BT_TetriBlock_Item& rod, float above = 0.15f);
    // Whom a finger has put there in the last seconds: small children build upwards
    static void EatFromHead(BT_TetriBlock_Item& eater, float justNow = 2);
    static void SayAddition(int eaten, int before, float targetStart, BT_Generic_Item* target);
    static void DeclareKnowledgeAddition(int a, int b);
    void ExploseMozzlePuttedOnMyHead();
    bool TestPos(Vector3 point) const;
    static bool isJustAssignation(BT_Ball_Item* b1, BT_Ball_Item* b2);
private:
    BT_Generic_Item* FindTarget();
    bool SamePower() const { return m_Selected && m_Selected->m_TenPow == itm->m_TenPow; }
    void StopGrowl();
    void ShowTarget(bool chosen);
    void Drop() { RlDragNDrop::TouchUp(); }
    void Refuse();
    void MergeBalls();
    void MergeIntoRod(int cells);
};
}
