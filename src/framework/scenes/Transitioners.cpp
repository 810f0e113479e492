/*
 * Covers the screen while work runs and frees it afterwards, with an animator, a view or a cover
 * copied from a template. Each kind counts its holders, so overlapping transitions share one
 * cover: the first intro closes it and the last outro opens it. Every intro therefore needs its
 * outro. The scope and the Transition helper pair the two, also when the intro or the work fails.
 */
#include "framework/scenes/Transitioners.h"
#include "engine/content/Types.h"

namespace Veltrix::Transitions {
Task<> AnimatorTransitioner::Intro(CancellationToken token)
{
    // Closes() stands first because it also counts; with the animator tested first, an intro
    // without one would go uncounted. Later intros do not trigger again but still wait the full
    // duration.
    if (holders.Closes() && animator) animator->Trigger(introTrigger);
    co_await Seconds(introDuration, token);
}
Task<> AnimatorTransitioner::Outro(CancellationToken token)
{
    if (!holders.Opens()) co_return;
    if (animator) animator->Trigger(outroTrigger);
    co_await Seconds(outroDuration, token);
}
Task<> ViewTransitioner::Intro(CancellationToken)
{
    if (holders.Closes() && view) view->SetVisible(true);
    // Waits on the component's Token(), so cancelling the caller's token does not cut the wait
    // short.
    co_await Seconds(introDuration, Token());
}
Task<> ViewTransitioner::Outro(CancellationToken)
{
    if (!holders.Opens()) co_return;
    if (view) view->SetVisible(false);
    co_await Seconds(outroDuration, Token());
}

static MonoTransitioner* Cover(const SceneTransitioner::Settings& settings)
{
    auto cover = settings.transitionTemplate;
    // The template from the settings goes first, and the path is used only without one.
    if (!cover) cover = Content::Load<Template>(settings.resourcePath);
    if (!cover) throw ContentError("there is no transition \"" + settings.resourcePath + "\"");
    auto* made = Copy(cover);
    auto* transitioner = made->Below<MonoTransitioner>(true);
    if (!transitioner) {
        Destroy(made);
        throw ContentError(cover->path + " has no transitioner");
    }
    // The cover must outlast the scene it was made in, since scenes may be unloaded while it is
    // closed.
    KeepAcrossScenes(*made);
    return transitioner;
}
Task<> SceneTransitioner::Intro(CancellationToken token)
{
    if (Ref<MonoTransitioner> shared = transitioner) {
        // Counted before the wait, so an intro that is cancelled while waiting still needs its
        // outro. The wait also ends if the cover is destroyed.
        ++holders;
        while (shared && !isClosed) co_await NextFrame(token);
        co_return;
    }
    transitioner = Cover(settings);
    holders = 1;
    isClosed = false;
    struct Closing { bool& isClosed; ~Closing() { isClosed = true; } } closing{isClosed};      // also when it fails: others wait for it
    co_await transitioner->Intro(token);
}
// A cover whose outro fails goes all the same, or it would hide the screen for ever
Task<> SceneTransitioner::Outro(CancellationToken token)
{
    if (!transitioner) throw Failure("an outro needs an intro before it");
    // With two overlapping intros holders is 2: the first outro brings it to 1 and returns at
    // once, the second brings it to 0 and opens.
    if (--holders > 0) co_return;
    Ref<MonoTransitioner> cover = std::exchange(transitioner, nullptr);    // the next intro makes its own, even now
    std::exception_ptr failure;
    try { co_await cover->Outro(token); } catch (...) { failure = std::current_exception(); }
    // The cover is tested again after each wait, as it may have been destroyed meanwhile. Without
    // destroysFirst it goes only after the assets are released.
    if (destroysFirst && cover) Destroy(&cover->object().Root());
    if (settings.unloadAssets) co_await Content::ReleaseUnused();
    if (!destroysFirst && cover) Destroy(&cover->object().Root());
    if (failure) std::rethrow_exception(failure);
}

Task<std::shared_ptr<AsyncDisposableTransitioner>> AsyncDisposableTransitioner::Create(std::shared_ptr<ITransitioner> transitioner, CancellationToken token)
{
    auto scope = std::make_shared<AsyncDisposableTransitioner>(transitioner, token);
    // The failure is carried out of the handler because co_await is not allowed inside a catch
    // block.
    std::exception_ptr failure;
    try { co_await scope->Intro(token); } catch (...) { failure = std::current_exception(); }
    if (!failure) co_return scope;
    try { co_await scope->DisposeAsync(); } catch (...) {} // the first failure tells more
    std::rethrow_exception(failure);
}
Task<> AsyncDisposableTransitioner::DisposeAsync()
{
    if (isDisposed) co_return;
    auto token = cancellationToken;
    if (token.IsCancelled()) token = CancellationToken();  // the screen is freed all the same
    co_await Outro(token);
    // Comes after the outro, because Dispose lets go of the transitioner that Outro calls.
    Dispose();
}
// The exchange makes a second call do nothing.
void AsyncDisposableTransitioner::Dispose() { if (!std::exchange(isDisposed, true)) transitioner = nullptr; }

Task<> TransitionerExtensions::Transition(std::shared_ptr<ITransitioner> transitioner, std::function<Task<>(CancellationToken)> work, CancellationToken token)
{
    std::exception_ptr failure;
    try {
        co_await transitioner->Intro(token);
        co_await work(token);
    } catch (...) { failure = std::current_exception(); }
    // Runs without the caller's token, so cancelled work still gets its outro. A failure here is
    // kept only if none came before it.
    try { co_await transitioner->Outro(); } catch (...) { if (!failure) failure = std::current_exception(); }
    if (failure) std::rethrow_exception(failure);
}
void TransitionerMonoInstaller::InstallBindings(Container& container) { if (monoTransitioner) container.BindIfNone<ITransitioner, MonoTransitioner>(Container::Hold(monoTransitioner.get())); }
DESCRIBE(MonoTransitioner, Component) {}
DESCRIBE(AnimatorTransitioner, MonoTransitioner) { FIELDS(animator, introTrigger, outroTrigger, introDuration, outroDuration) METHOD(IntroTest) METHOD(OutroTest) }
DESCRIBE(ViewTransitioner, MonoTransitioner) { FIELDS(view, introDuration, outroDuration) METHOD(IntroTest) METHOD(OutroTest) }
DESCRIBE(SceneTransitioner::Settings) { FIELDS(resourcePath, transitionTemplate, unloadAssets) }
DESCRIBE(SceneMonoTransitioner, MonoTransitioner) { FIELDS(settings) METHOD(IntroTest) METHOD(OutroTest) }
DESCRIBE(ScriptableSceneTransitioner, ::Settings) { FIELDS(settings) }
DESCRIBE(TransitionerMonoInstaller, Component, IInstaller) { FIELDS(monoTransitioner) }
}
