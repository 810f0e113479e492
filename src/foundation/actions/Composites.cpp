/*
 * Builds larger actions out of smaller ones, and supplies the callbacks, waits and counters they
 * are made of. A series steps only its current child and moves on when that child answers false; a
 * parallel steps all unfinished children and counts those that are done. Aborting a composite
 * passes the abort on to its children, so their end states and callbacks still come. Steps return
 * true while an action runs on, and that answer drives everything here.
 */
#include "foundation/actions/Composites.h"
#include "engine/base/Clock.h"

namespace Veltrix::Duvorov {
void CollectOfType(const std::vector<Action>& from, const std::type_info& type, std::vector<Action>& all)
{
    for (auto& a : from) {
        if (!a) continue;
        if (typeid(*a) == type) all.push_back(a);
        // A composite that matches is listed before its own children. A loop counts as a series
        // here, but the child of an ActionInsertAction is not searched.
        if (auto* s = dynamic_cast<ActionSerie*>(a.get())) s->GetActionOfType(type, all);
        else if (auto* p = dynamic_cast<ActionParallel*>(a.get())) p->GetActionOfType(type, all);
    }
}

// ---- series -------------------------------------------------------------------------------------
void ActionSerie::RemoveAllAction()
{
    AAction.clear();
    CurrentAction = -1;
    NbAction = 0;
}
void ActionSerie::RemoveLastAction()
{
    if (NbAction > 0) --NbAction;
    if (CurrentAction >= NbAction) CurrentAction = -1;
}
void ActionSerie::StartAction()
{
    if (NbAction <= 0) return;
    CurrentAction = 0;
    // The local pointer keeps the child alive even if its start empties the series.
    auto first = AAction[0];
    first->StartAction();
}
bool ActionSerie::Next(bool (ActionBase::*step)(), bool (ActionBase::*own)(), bool mayLoop)
{
    if (m_Aborted || CurrentAction < 0 || CurrentAction >= int(AAction.size())) return false;
    auto child = AAction[size_t(CurrentAction)];
    if (((*child).*step)()) return true;
    if (CurrentAction < 0) return false;                   // a callback emptied the series
    if (++CurrentAction < NbAction) {
        auto next = AAction[size_t(CurrentAction)];
        next->StartAction();
        // The next child is stepped in the same frame, so three counters in a row finish in one
        // update. The call is virtual: in a loop it enters ActionLoop::Update_LL() again.
        return (this->*own)();
    }
    if (!mayLoop) {
        RemoveAllAction();
        return false;
    }
    // A looping series keeps its children and waits for the next step, so children that end at
    // once cannot spin here forever.
    StartAction();
    return true;
}
bool ActionSerie::Update_LL() { return Next(&ActionBase::Update, &ActionBase::Update_LL, m_IsLooping); }
bool ActionSerie::FixedUpdate_LL() { return Next(&ActionBase::FixedUpdate, &ActionBase::FixedUpdate_LL, false); }
void ActionSerie::Abort()
{
    m_Aborted = true;
    // Walks a copy because callbacks may change the series. m_Aborted is set before, so a step
    // taken meanwhile does nothing.
    for (auto& a : std::vector(AAction)) a->Abort();
    ActionBase::Abort();
    Update_LL();
}

void ActionLoop::AddAction(Action child)
{
    children.push_back(child);
    ActionSerie::AddAction(std::move(child));
}
void ActionLoop::StartAction()
{
    m_CurrentLoop = 0;
    ActionSerie::StartAction();
}
bool ActionLoop::Update_LL()
{
    if (ActionSerie::Update_LL()) return true;
    // With m_NbLoop 3 the count goes to 1 and 2, each starting a new round, and 3 ends it. The
    // first test on the count keeps the outer calls of a nested step from raising it again.
    if (m_Aborted || m_CurrentLoop >= m_NbLoop || ++m_CurrentLoop >= m_NbLoop || children.empty()) return false;
    AAction = children;
    NbAction = int(children.size());
    // The base version on purpose: the loop's own StartAction() would set the count back to 0 and
    // never finish.
    ActionSerie::StartAction();
    return true;
}

// ---- parallel --------------------------------------------------------------------------------------
void ActionParallel::AddAction(Action child)
{
    if (!child) return;
    AAction.push_back(std::move(child));
    FinishedAction.push_back(false);
    ++NbAction;
}
void ActionParallel::StartAction() { for (int i = 0; i < NbAction; ++i) { auto a = AAction[size_t(i)]; a->StartAction(); } }
bool ActionParallel::Update_LL()
{
    if (m_Aborted) return false;
    for (int i = 0; i < NbAction; ++i) {
        if (FinishedAction[size_t(i)]) continue;
        auto a = AAction[size_t(i)];
        if (a->Update_LL()) continue;
        FinishedAction[size_t(i)] = true;
        ++NbFinishedAction;
    }
    // The step in which the last child finishes already answers false, and so does the first step
    // of an empty parallel.
    return NbFinishedAction < NbAction;
}
void ActionParallel::EndAction() { if (m_ForceAbort) NbFinishedAction = NbAction; }
void ActionParallel::Abort()
{
    if (m_ForceAbort) return ForceAbort();
    for (size_t i = 0; i < AAction.size(); ++i) if (!FinishedAction[i]) { auto a = AAction[i]; a->Abort(); }
    ActionBase::Abort();
    Update_LL();
}
void ActionParallel::ForceAbort()
{
    // Set before ActionBase::Abort(), whose call to EndAction() then counts all children as
    // finished. Unlike Abort(), this also reaches children that are already done.
    m_ForceAbort = true;
    for (auto& a : std::vector(AAction)) {
        if (auto* p = dynamic_cast<ActionParallel*>(a.get())) p->ForceAbort(); else a->Abort();
    }
    ActionBase::Abort();
}

// ---- callbacks ----------------------------------------------------------------------------------------
Subscription ActionDelegate::BoolEvent::operator+=(BoolDelegate f)
{
    // Functions cannot be compared, so the shared holder serves as the identity to erase by. The
    // weak list lets a subscription outlive its event.
    auto held = std::make_shared<BoolDelegate>(std::move(f));
    all->push_back(held);
    return Subscription([held, list = std::weak_ptr(all)] { if (auto l = list.lock()) std::erase(*l, held); });
}
bool ActionDelegate::BoolEvent::operator()() const
{
    bool last = false;
    // Runs over a copy, so a callback may subscribe or unsubscribe meanwhile. Without callbacks
    // the answer is false.
    for (auto& f : List(*all)) last = (*f)();
    return last;
}
void ActionDelegate::StartAction()
{
    StartActionEvent.CallOnce();
    m_DoAction = true;
}
bool ActionDelegate::Update_LL()
{
    // The end comes one step after the callbacks first answer false. EndAction() is called here
    // because a parallel does not call it for its children.
    if (!m_DoAction) { EndAction(); return false; }
    m_DoAction = DoActionEvent();
    return true;
}
void ActionDelegate::EndAction() { EndActionEvent.CallOnce(); }
void ActionDelegate::Abort()
{
    StartActionEvent.CallOnce();
    if (DoActionEvent) { DoActionEvent(); DoActionEvent.Clear(); }
    EndActionEvent.CallOnce();
    ActionBase::Abort();
}

ActionInsertAction::ActionInsertAction(ActDel func) : m_Func(std::move(func))
{
    DoActionEvent += [this] { return Step(); };
    EndActionEvent += [this] { if (m_ActToCreate) m_ActToCreate->EndAction(); };
}
bool ActionInsertAction::Step()
{
    if (!std::exchange(m_Started, true)) {
        m_ActToCreate = m_Func();
        m_ActToCreate->StartAction();
    }
    return m_ActToCreate->Update_LL();
}
void ActionInsertAction::Abort()
{
    // Set first, so that the last step made by ActionDelegate::Abort() does not build a second
    // child. A child not yet built is made now, only to have its end state applied.
    m_Started = true;
    if (!m_ActToCreate) m_ActToCreate = m_Func();
    m_ActToCreate->Abort();
    ActionDelegate::Abort();
}

// ---- waits and others -------------------------------------------------------------------------------------
void ActionWait::StartAction() { m_StartTime = PhysicsNow(); }
// The exact moment still waits: started at 2 with a length of 0.5, it ends at the first physics
// time beyond 2.5.
bool ActionWait::Update_LL() { return !(PhysicsNow() > m_StartTime + m_WaitLength); }
bool ActionWaitFor::Update_LL() { return !(Now() > m_WaitFor); }
bool ActionCounter::Update_LL()
{
    m_Counter->m_Value = m_DoRelative ? m_Counter->m_Value + (m_DoIncrease ? 1 : -1) : m_ValueToSet;
    return false;
}
const std::shared_ptr<ActionIdle> ActionIdle::actionIdle = std::make_shared<ActionIdle>();
}
