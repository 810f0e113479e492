#pragma once
#include "engine/base/Events.h"
#include <memory>
#include <typeinfo>
#include <vector>

namespace Veltrix::Duvorov {
class ActionMgr;

// Every animation, delay, scripted sequence and tutorial step is one of these
class ActionBase : public std::enable_shared_from_this<ActionBase> {
public:
    virtual ~ActionBase() = default;
    virtual void StartAction() { m_ToTheEnd = false; }
    virtual bool Update_LL() { return true; }              // one frame's step; true while it runs on
    virtual bool FixedUpdate_LL() { return true; }
    virtual void OnGUI() {}
    virtual void EndAction() {}                            // the final state; may be called more than once
    virtual void Abort();
    virtual void ToTheEnd() { m_ToTheEnd = true; }

    // The steps as managers and series take them: at most one in a frame
    bool Update();
    bool FixedUpdate();
    bool IsAborted() const { return m_Aborted; }

    std::weak_ptr<ActionMgr> m_Root;                       // the manager that runs it, none for the child of a composite
    float m_UpdateTime = 0, m_FixedUpdateTime = 0;
    bool m_ToTheEnd = false, m_Aborted = false;
};
using Action = std::shared_ptr<ActionBase>;

// The running actions of one owner, who steps them in its own Frame
class ActionMgr {
public:
    ActionMgr() = default;
    ActionMgr(const ActionMgr&) = delete;
    void Start();
    void Add(Action action);                               // starts it inside the call
    void Remove(Action action);                            // at the end of the next pass
    void Update();
    void FixedUpdate();
    void OnGUI();
    void Clear();                                          // ends all: values jump to their end, but a series' pending callbacks are lost
    void RemoveAll();                                      // drops all silently
    void ToTheEnd();                                       // aborts all: every callback and end value still comes, in order
    int GetNbAction() const { return int(m_LAction.size()); }
    void PutOnTop(const Action& action);
    std::vector<Action> GetActionsOfType(const std::type_info& type) const;            // exactly this class
    std::vector<Action> GetActionsOfTypeRecursive(const std::type_info& type) const;   // in series and parallels too
    template<class T> std::vector<std::shared_ptr<T>> GetLActFromType() const {        // or derived from it
        std::vector<std::shared_ptr<T>> all;
        for (auto& a : m_LAction) if (auto t = std::dynamic_pointer_cast<T>(a)) all.push_back(t);
        return all;
    }
    const std::vector<Action>& Actions() const { return m_LAction; }
private:
    void Pass(bool (ActionBase::*step)());
    std::vector<Action> m_LAction, m_LActionToRemove;
    const std::shared_ptr<ActionMgr> self{this, [](ActionMgr*) {}};        // owns nothing: tells actions whether it still lives
};
}
