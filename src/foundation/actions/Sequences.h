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
}
