#pragma once
#include "creatures/rules/RlDragNDrop.h"
#include "speech/NumberInfo.h"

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
    static inline int m_LastSoundSequenceID = -1, m_LastV1 = 0, m_LastV2 = 0;      // of what was said last
    static inline bool m_LastWasSum = false;               // or a task, "9 plus 5"; one number that goes on has an addend
    static inline Ref<SoundSource> m_Hint;                 // that is being said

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
    // Says a number or a sum, and ends the one before: two at once can't be understood. An addition to before + added goes on from it.
    // What is taken away counts as added below 0: only the ladder goes on from there.
    static void Say(const std::vector<std::string>& words, Nimbal::DorazoZentenceToSpeech::Option ending, int before = -1, int added = 0);
    // What no finger asks for: the sum that is being said goes on if it ends with `before`; another one is heard to its end first
    static void SayNext(const std::vector<std::string>& words, Nimbal::DorazoZentenceToSpeech::Option ending, int before, int added);
    static Task<> SayHint(std::string path, float volume = 1);         // the same with a recorded sentence
    static bool IsSaying();                                // a number or a sum: what no finger asks for waits for its end
    static bool IsSaying(int total);                       // what is being said ends with it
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
