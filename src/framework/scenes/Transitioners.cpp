#include "framework/scenes/Transitioners.h"
#include "engine/Types.h"

namespace Veltrix::Transitions {
Task<> AnimatorTransitioner::Intro(CancellationToken token)
{
    if (animator) animator->Trigger(introTrigger);
    co_await Seconds(introDuration, token);
}
Task<> AnimatorTransitioner::Outro(CancellationToken token)
{
    if (animator) animator->Trigger(outroTrigger);
    co_await Seconds(outroDuration, token);
}
Task<> ViewTransitioner::Intro(CancellationToken)
{
    if (view) view->SetVisible(true);
    co_await Seconds(introDuration, Token());
}
Task<> ViewTransitioner::Outro(CancellationToken)
{
    if (view) view->SetVisible(false);
    co_await Seconds(outroDuration, Token());
}

Task<> SceneTransitioner::Intro(CancellationToken token)
{
    auto cover = settings.transitionTemplate;
    if (!cover) cover = Content::Load<Template>(settings.resourcePath);
    if (!cover) throw ContentError("there is no transition \"" + settings.resourcePath + "\"");
    auto* made = Copy(cover);
    KeepAcrossScenes(*made);
    transitioner = made->Below<MonoTransitioner>(true);
    co_await transitioner->Intro(token);
}
Task<> SceneTransitioner::Outro(CancellationToken token)
{
    if (!transitioner) throw Failure("an outro needs an intro before it");
    co_await transitioner->Outro(token);
    if (settings.unloadAssets) co_await Content::ReleaseUnused();
    if (transitioner) Destroy(&transitioner->object().Root());
    transitioner = nullptr;
}

Task<> TransitionerExtensions::Transition(std::shared_ptr<ITransitioner> transitioner, std::function<Task<>(CancellationToken)> work, CancellationToken token)
{
    std::exception_ptr failure;
    try {
        co_await transitioner->Intro(token);
        co_await work(token);
    } catch (...) { failure = std::current_exception(); }
    try { co_await transitioner->Outro(); } catch (...) { if (!failure) failure = std::current_exception(); }
    if (failure) std::rethrow_exception(failure);
}
void TransitionerMonoInstaller::Created() { if (monoTransitioner) Services().BindIfNone<ITransitioner>(Container::Hold(monoTransitioner.get())); }
DESCRIBE(MonoTransitioner, Component) {}
DESCRIBE(AnimatorTransitioner, MonoTransitioner) { FIELDS(animator, introTrigger, outroTrigger, introDuration, outroDuration) METHOD(IntroTest) METHOD(OutroTest) }
DESCRIBE(ViewTransitioner, MonoTransitioner) { FIELDS(view, introDuration, outroDuration) METHOD(IntroTest) METHOD(OutroTest) }
DESCRIBE(SceneTransitioner::Settings) { FIELDS(resourcePath, transitionTemplate, unloadAssets) }
DESCRIBE(SceneMonoTransitioner, MonoTransitioner) { FIELDS(settings) METHOD(IntroTest) METHOD(OutroTest) }
DESCRIBE(ScriptableSceneTransitioner, ::Settings) { FIELDS(settings) }
DESCRIBE(TransitionerMonoInstaller, Component) { FIELDS(monoTransitioner) }
}
