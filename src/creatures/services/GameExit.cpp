/*
 * Takes the child to another scene, one exit at a time. A load waits for an earlier one and then
 * for ScLoading's curtain, checks that the scene exists, runs the exit callback, turns the screen
 * and loads. The overload with a cover runs that same load inside a transition.
 */
#include "creatures/services/GameExit.h"
#include "creatures/services/ScLoading.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov {
// A scene that can't be opened leaves the child where it is
static Task<> Enter(std::string scene)
{
    if (!Scenes::Exists(scene)) throw Failure("there is no scene \"" + scene + "\" to go to");
    // The slot is emptied before the call, so a callback registered while this one runs is kept
    // for the next change.
    std::exchange(ScLoading::onLevelExit, {})();
    ScUtil::SetAllowedOrientations(ScLoading::GetAllowedOrientations(scene));
    SceneRequest request;
    request.bindings = [](Container&) { if (auto* context = ProfileContextManager::Instance.get()) DestroyNow(&context->object()); };  // no scene stores in it any more
    auto load = ::LoadScene(scene, LoadMode::Single, std::move(request));
    co_await load->Wait();
}
Task<> GameExit::Load(std::string scene)
{
    while (ScLoading::isLeft) co_await NextFrame();        // one after another
    // The destructor clears the flag even when Enter throws; otherwise later loads would wait
    // forever.
    struct Leaving { Leaving() { ScLoading::isLeft = true; } ~Leaving() { ScLoading::isLeft = false; } } leaving;
    while (ScLoading::loader) co_await NextFrame();
    co_await Enter(scene);
}
Task<> GameExit::Load(std::string scene, std::shared_ptr<Transitions::ITransitioner> cover)
{
    auto load = [scene](CancellationToken) { return Load(scene); };
    co_await Transitions::TransitionerExtensions::Transition(cover, load);
}
}
