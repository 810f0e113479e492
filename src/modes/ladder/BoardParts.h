#pragma once
#include "creatures/items/BT_TetriBlock_Item.h"
#include "engine/base/Routine.h"
#include "modes/ladder/BoardPartConfig.h"

namespace Veltrix::Duvorov {
// What hangs on the ladder and does something to the rod that has grown up to it
class BoardPartBase : public Component {
    DESCRIBED(BoardPartBase)
public:
    Vector3 Vori;                                          // its size
    int NeedToSay = -1;
    virtual void Action(BT_TetriBlock_Item& rod);
    void say();                                            // called by its clips
    bool Trigger(const char* trigger);                     // of its animator
    void Created() override;
protected:
    static void Speak(std::vector<std::string> words, bool wins);
private:
    Routine SayInTurn();
};
class BoardPartSub : public BoardPartBase { DESCRIBED(BoardPartSub) public: void Action(BT_TetriBlock_Item&) override {} };
// Sews cushions on
class BoardPartAdd : public BoardPartBase {
    DESCRIBED(BoardPartAdd)
public:
    int m_ToAdd = 0;
    static inline int m_TotalAdded = 0;                    // since the board was cleared; the pipe doesn't count it
    Ref<BT_TetriBlock_Item> bti;                           // that is served
    void Init(int amount);
    void Created() override;
    void Action(BT_TetriBlock_Item& rod) override;
private:
    void Say(int value) const;
    void ShowCushions(bool all);
    void SewOn();
    Routine Add(int value);
};
// Cuts every rod of the stack into halves
class BoardPartCut : public BoardPartBase { DESCRIBED(BoardPartCut) public: void Action(BT_TetriBlock_Item& rod) override; };
// Blows the rod up into ones
class BoardPartBomb : public BoardPartBase {
    DESCRIBED(BoardPartBomb)
public:
    void Action(BT_TetriBlock_Item& rod) override;
private:
    Routine Explode(Ref<BT_TetriBlock_Item> rod, int value);
};
// Uncovers what hangs at other heights
class BoardPartKey : public BoardPartBase {
    DESCRIBED(BoardPartKey)
public:
    std::vector<int> m_KeyTarget;
    std::vector<Ref<SceneObject>> m_LLook;                 // on its tag, by the kind of the first thing: scissors, ball, cushions, flag
    static std::vector<int> Heights(const std::string& text);
    void Init(const std::string& text);
    static void UnlockOne(int height);
    void Action(BT_TetriBlock_Item& rod) override;
private:
    void ShowTheWay();
    Routine Turn();
    bool turned = false;
};
class BoardPartGoal : public BoardPartBase {
    DESCRIBED(BoardPartGoal)
public:
    bool m_done = false;
    void Created() override;
    void Action(BT_TetriBlock_Item& rod) override;
};
}
