#pragma once
#include "foundation/actions/ActionBase.h"
#include <functional>

namespace Veltrix::Duvorov {
void CollectOfType(const std::vector<Action>& from, const std::type_info& type, std::vector<Action>& all);

// Runs its children one after another. Each starts when its turn comes; a finished series is empty.
class ActionSerie : public ActionBase {
public:
    virtual void AddAction(Action child) { AAction.push_back(std::move(child)); ++NbAction; }
    void RemoveAllAction();
    void RemoveLastAction();
    int GetNbAction() const { return int(AAction.size()); }
    int GetCurrentAction() const { return CurrentAction; }
    void GetActionOfType(const std::type_info& type, std::vector<Action>& all) const { CollectOfType(AAction, type, all); }
    void StartAction() override;
    bool Update_LL() override;
    bool FixedUpdate_LL() override;
    void Abort() override;                                 // fast-forwards: every end state and callback comes, in order

    std::vector<Action> AAction;
    int CurrentAction = -1, NbAction = 0;
    bool m_IsLooping = false;
private:
    bool Next(bool (ActionBase::*step)(), bool (ActionBase::*own)(), bool mayLoop);
};

// Runs a series several times
class ActionLoop : public ActionSerie {
public:
    explicit ActionLoop(int count) : m_NbLoop(count) {}
    void AddAction(Action child) override;
    void StartAction() override;
    bool Update_LL() override;
    int m_NbLoop, m_CurrentLoop = 0;
private:
    std::vector<Action> children;                          // a finished series is empty: these begin the next round
};

// Runs its children together, stepping them directly: it never ends them, and one that ran once ends at once
class ActionParallel : public ActionBase {
public:
    void AddAction(Action child);
    void GetActionOfType(const std::type_info& type, std::vector<Action>& all) const { CollectOfType(AAction, type, all); }
    void ForceAbort();
    void StartAction() override;
    bool Update_LL() override;
    void EndAction() override;
    void Abort() override;

    std::vector<Action> AAction;
    std::vector<char> FinishedAction;
    int NbAction = 0, NbFinishedAction = 0;
    bool m_ForceAbort = false;
};

using BoolDelegate = std::function<bool()>;
using VoidDelegate = std::function<void()>;

// Callbacks as an action: at its start, in each step while one answers true, at its end
class ActionDelegate : public ActionBase {
public:
    ActionDelegate() = default;
    static std::shared_ptr<ActionDelegate> AtStart(VoidDelegate f) { auto a = std::make_shared<ActionDelegate>(); a->StartActionEvent += std::move(f); return a; }

    // All are called; the last one's answer counts
    class BoolEvent {
    public:
        Subscription operator+=(BoolDelegate f);
        explicit operator bool() const { return !all->empty(); }
        bool operator()() const;
        void Clear() { all->clear(); }
    private:
        using List = std::vector<std::shared_ptr<BoolDelegate>>;
        std::shared_ptr<List> all = std::make_shared<List>();
    };
    BoolEvent DoActionEvent;
    Event<> StartActionEvent, EndActionEvent;
    bool m_DoAction = false;

    void StartAction() override;
    bool Update_LL() override;
    void EndAction() override;
    void Abort() override;
};

// Builds its child only when its first step comes
class ActionInsertAction : public ActionDelegate {
public:
    using ActDel = std::function<Action()>;
    explicit ActionInsertAction(ActDel func);
    void Abort() override;
    ActDel m_Func;
    Action m_ActToCreate;
    bool m_Started = false;
private:
    bool Step();
};

// Waits on the physics clock, which stands still between steps
class ActionWait : public ActionBase {
public:
    explicit ActionWait(float seconds = 0) : m_WaitLength(seconds) {}
    void StartAction() override;
    bool Update_LL() override;
    void ToTheEnd() override { m_WaitLength = 0; }
    float m_StartTime = 0, m_WaitLength;
};
// Until a moment of game time
class ActionWaitFor : public ActionBase {
public:
    explicit ActionWaitFor(float time = 0) : m_WaitFor(time) {}
    void StartAction() override {}
    bool Update_LL() override;
    void ToTheEnd() override { m_WaitFor = 0; }
    float m_WaitFor;
};

struct Counter { int m_Value = 0; };
class ActionCounter : public ActionBase {
public:
    ActionCounter(bool increase, std::shared_ptr<Counter> counter) : m_DoRelative(true), m_DoIncrease(increase), m_Counter(std::move(counter)) {}
    ActionCounter(int value, std::shared_ptr<Counter> counter) : m_ValueToSet(value), m_Counter(std::move(counter)) {}
    bool Update_LL() override;
    bool m_DoRelative = false, m_DoIncrease = false;
    int m_ValueToSet = 0;
    std::shared_ptr<Counter> m_Counter;
};
class ActionIdle : public ActionBase {                     // until someone aborts it
public:
    static const std::shared_ptr<ActionIdle> actionIdle;
};
}
