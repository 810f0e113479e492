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

static MonoTransitioner* Cover(const SceneTransitioner::Settings& settings)
{
    auto cover = settings.transitionTemplate;
    if (!cover) cover = Content::Load<Template>(settings.resourcePath);
    if (!cover) throw ContentError("there is no transition \"" + settings.resourcePath + "\"");
    auto* made = Copy(cover);
    KeepAcrossScenes(*made);
    return made->Below<MonoTransitioner>(true);
}
Task<> SceneTransitioner::Intro(CancellationToken token)
{
    transitioner = Cover(settings);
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
Task<> ScriptableSceneTransitioner::Intro(CancellationToken token)
{
    sceneTransitioner = Cover(settings);
    co_await sceneTransitioner->Intro(token);
}
Task<> ScriptableSceneTransitioner::Outro(CancellationToken token)
{
    if (!sceneTransitioner) throw Failure("an outro needs an intro before it");
    co_await sceneTransitioner->Outro(token);
    if (sceneTransitioner) Destroy(&sceneTransitioner->object().Root());
    if (settings.unloadAssets) co_await Content::ReleaseUnused();
}

Task<std::shared_ptr<AsyncDisposableTransitioner>> AsyncDisposableTransitioner::Create(std::shared_ptr<ITransitioner> transitioner, CancellationToken token)
{
    auto scope = std::make_shared<AsyncDisposableTransitioner>(transitioner, token);
    std::exception_ptr failure;
    try { co_await scope->Intro(token); } catch (...) { failure = std::current_exception(); }
    if (!failure) co_return scope;
    co_await scope->DisposeAsync();
    std::rethrow_exception(failure);
}
Task<> AsyncDisposableTransitioner::DisposeAsync()
{
    if (isDisposed) co_return;
    auto token = cancellationToken;
    if (token.IsCancelled()) token = CancellationToken();  // the screen is freed all the same
    co_await Outro(token);
    Dispose();
}
void AsyncDisposableTransitioner::Dispose() { if (!std::exchange(isDisposed, true)) transitioner = nullptr; }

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
void TransitionerMonoInstaller::Created() { if (monoTransitioner) Services().BindIfNone<ITransitioner, MonoTransitioner>(Container::Hold(monoTransitioner.get())); }
DESCRIBE(MonoTransitioner, Component) {}
DESCRIBE(AnimatorTransitioner, MonoTransitioner) { FIELDS(animator, introTrigger, outroTrigger, introDuration, outroDuration) METHOD(IntroTest) METHOD(OutroTest) }
DESCRIBE(ViewTransitioner, MonoTransitioner) { FIELDS(view, introDuration, outroDuration) METHOD(IntroTest) METHOD(OutroTest) }
DESCRIBE(SceneTransitioner::Settings) { FIELDS(resourcePath, transitionTemplate, unloadAssets) }
DESCRIBE(SceneMonoTransitioner, MonoTransitioner) { FIELDS(settings) METHOD(IntroTest) METHOD(OutroTest) }
DESCRIBE(ScriptableSceneTransitioner, ::Settings) { FIELDS(settings) }
DESCRIBE(TransitionerMonoInstaller, Component) { FIELDS(monoTransitioner) }
}
