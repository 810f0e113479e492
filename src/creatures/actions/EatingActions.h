#pragma once
#include "creatures/actions/CreationActions.h"

// How one creature eats another, in the order in which the child sees it
namespace Veltrix::Duvorov {
// The eater rises while cubes grow below it; a real rod of the new value takes their place; what is over ten goes on above
class Act_EatBlock : public ActionSerie {
public:
    // Cells eaten; the rods that the new one stands on and that stand on it; started by a player; seconds until the cubes begin
    Act_EatBlock(int cells, BT_Generic_Item* eater, BT_Generic_Item* prev, BT_Generic_Item* next, bool first, float timedelay);
    Ref<BT_Generic_Item> m_WhoIsEating;
    static constexpr float td1 = 0.6f;                     // seconds of a merge
};

class Act_BlockRiseAnim : public ActionBase {
public:
    Act_BlockRiseAnim(BT_Generic_Item* block, Vector3 from, Vector3 to, float duration) : m_Block(block), m_From(from), m_To(to), m_Duration(std::max(duration, 0.001f)) {}
    void StartAction() override;
    bool Update_LL() override;
    Ref<BT_Generic_Item> m_Block;
    Vector3 m_From, m_To;
    float m_Duration, StartTime = 0;
};

class Act_PoopN : public ActionSerie {
public:
    Act_PoopN(BT_Generic_Item* eater, int rise, BT_Generic_Item* prev, BT_Generic_Item* next, float dTime, int colorn, float timedelay, bool perfectten);
    std::shared_ptr<std::vector<Ref<SceneObject>>> m_LPop = std::make_shared<std::vector<Ref<SceneObject>>>();     // the cubes shown so far
    std::shared_ptr<Act_CreateNumbList> actc;              // makes the grown rod
};

class Act_PoopOne : public ActionBase {                    // one cube grows
public:
    Act_PoopOne(std::shared_ptr<Template> cube, Vector3 offset, int color, const Act_PoopN& owner, float from, float to)
        : offset(offset), m_CubePrefab(std::move(cube)), m_colorindex(color), m_LPop(owner.m_LPop), TimeFrom(from), TimeTo(to) {}
    void StartAction() override;
    bool Update_LL() override;
    Vector3 offset;
    std::shared_ptr<Template> m_CubePrefab;
    int m_colorindex;
    std::shared_ptr<std::vector<Ref<SceneObject>>> m_LPop;
    float TimeFrom, TimeTo;
    Ref<SceneObject> g;
};

class Act_PoopNFinalize : public ActionDelegate {          // the cubes go
public:
    explicit Act_PoopNFinalize(const Act_PoopN& owner);
};
class Act_CreateAndPoop : public ActionDelegate {
public:
    Act_CreateAndPoop(int rest, Vector3 at, std::shared_ptr<Act_CreateNumbList> grown, int power);
};

// After a cut: the upper piece takes in the rods that stood on the one that was cut
class Act_EatBlockLauncher : public ActionSerie {
public:
    Act_EatBlockLauncher(BT_Generic_Item* block, const Act_CreateNumbList& pieces, BT_Generic_Item* prev, BT_Generic_Item* next, bool first);
};

class Act_EatBall : public ActionSerie {
public:
    Act_EatBall(BT_Ball_Item* block, BT_Generic_Item* me); // who is eaten into, and who was dropped on it
};
}
