/*
 * Steps the running actions of an owner and drops each one that reports it is done. Update() and
 * FixedUpdate() share Pass(), which calls every action, gathers the finished ones and erases them
 * only after the loop, together with those queued by Remove() or Abort(). An action knows its
 * manager through a weak pointer, so it can be aborted after the manager is gone.
 */
#include "foundation/actions/ActionBase.h"
#include "engine/base/Clock.h"
#include "foundation/actions/Composites.h"
#include <algorithm>

namespace Veltrix::Duvorov {
void ActionBase::Abort()
{
    m_Aborted = true;
    EndAction();
    if (auto manager = m_Root.lock()) manager->Remove(shared_from_this());
}
bool ActionBase::Update()
{
    float now = Now();
    // A second call in the same frame answers "still running" without a step. m_ToTheEnd passes by
    // this test and ends the action at once.
    if (!m_ToTheEnd && now == m_UpdateTime) return true;
    m_UpdateTime = now;
    if (!m_ToTheEnd && Update_LL()) return true;
    EndAction();
    return false;
}
bool ActionBase::FixedUpdate()
{
    float now = PhysicsNow();
    if (!m_ToTheEnd && now == m_FixedUpdateTime) return true;
    m_FixedUpdateTime = now;
    if (!m_ToTheEnd && FixedUpdate_LL()) return true;
    EndAction();
    return false;
}

void ActionMgr::Start()
{
    Clear();
    RemoveAll();
}
void ActionMgr::Add(Action action)
{
    // Root and list entry come before the start, so an action that aborts inside StartAction()
    // still finds its manager.
    action->m_Root = self;
    m_LAction.push_back(action);
    action->StartAction();
}
void ActionMgr::Remove(Action action) { m_LActionToRemove.push_back(std::move(action)); }
void ActionMgr::Pass(bool (ActionBase::*step)())
{
    for (size_t i = 0; i < m_LAction.size(); ++i) {        // callbacks may add to the list or replace it
        auto action = m_LAction[i];
        if (action && !((*action).*step)()) m_LActionToRemove.push_back(action);
    }
    // An action that aborted itself in its step is queued twice, by Abort() and by its false
    // answer; the second search finds nothing and is skipped.
    for (auto& gone : std::exchange(m_LActionToRemove, {}))
        if (auto f = std::ranges::find(m_LAction, gone); f != m_LAction.end()) m_LAction.erase(f);
}
void ActionMgr::Update() { Pass(&ActionBase::Update); }
void ActionMgr::FixedUpdate() { Pass(&ActionBase::FixedUpdate); }
void ActionMgr::OnGUI() { for (size_t i = 0; i < m_LAction.size(); ++i) if (auto a = m_LAction[i]) a->OnGUI(); }
void ActionMgr::Clear()
{
    for (size_t i = 0; i < m_LAction.size(); ++i) {        // what an end adds is ended in the same loop
        auto action = m_LAction[i];
        if (action) action->EndAction();
        // Ending an action may have shortened the list, hence the second check of the index.
        if (i < m_LAction.size()) m_LAction[i] = nullptr;
    }
    m_LAction.clear();
}
void ActionMgr::RemoveAll() { m_LAction.clear(); }
void ActionMgr::ToTheEnd()
{
    while (!m_LAction.empty()) {
        auto first = m_LAction.front();
        if (first) first->Abort();
        // Searched for anew, since callbacks may have moved or removed it.
        if (auto f = std::ranges::find(m_LAction, first); f != m_LAction.end()) m_LAction.erase(f);
    }
}
void ActionMgr::PutOnTop(const Action& action)
{
    auto f = std::ranges::find(m_LAction, action);
    // The others keep their order: A put on top of A, B, C gives B, C, A, so its OnGUI() comes
    // last.
    if (f != m_LAction.end()) std::rotate(f, f + 1, m_LAction.end());
}
std::vector<Action> ActionMgr::GetActionsOfType(const std::type_info& type) const
{
    std::vector<Action> all;
    for (auto& a : m_LAction) if (a && typeid(*a) == type) all.push_back(a);
    return all;
}
std::vector<Action> ActionMgr::GetActionsOfTypeRecursive(const std::type_info& type) const
{
    std::vector<Action> all;
    CollectOfType(m_LAction, type, all);
    return all;
}
}
