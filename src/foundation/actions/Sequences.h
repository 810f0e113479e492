#pragma once
#include "foundation/actions/Tweens.h"

// Short ways to write down what happens, in the order in which it is seen
namespace Veltrix::Duvorov {
inline Action Then(VoidDelegate f) { return ActionDelegate::AtStart(std::move(f)); }
inline Action Wait(float seconds) { return std::make_shared<ActionWait>(seconds); }
inline Action Later(ActionInsertAction::ActDel build) { return std::make_shared<ActionInsertAction>(std::move(build)); }       // built when its turn comes
inline Action While(BoolDelegate runs)
{
    auto action = std::make_shared<ActionDelegate>();
    action->DoActionEvent += std::move(runs);
    return action;
}
inline Action InOrder(const std::vector<Action>& all)
{
    auto serie = std::make_shared<ActionSerie>();
    for (auto& action : all) serie->AddAction(action);
    return serie;
}
inline Action Together(const std::vector<Action>& all)
{
    auto parallel = std::make_shared<ActionParallel>();
    for (auto& action : all) parallel->AddAction(action);
    return parallel;
}
inline Action Tween(InterpolateFct::Equations eq, float from, float to, float seconds, std::function<void(float)> show)
{
    auto tween = std::make_shared<ActionInterpolate>(eq, from, to, seconds);
    tween->m_UpdateValue += [t = tween.get(), show = std::move(show)] { show(t->GetValue()); };
    return tween;
}
inline Action Tween(InterpolateFct::Equations eq, Vector2 from, Vector2 to, float seconds, std::function<void(Vector2)> show)
{
    return Tween(eq, 0, 1, seconds, [from, to, show = std::move(show)](float t) { show(from + (to - from) * t); });       // some curves swing past the end
}
}
