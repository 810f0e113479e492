/*
 * Hides scene changes behind a cover. Each Start copies a cover from the template, keeps it across
 * scene loads and hands it to the transitioner together with the work. Intro shows the spinner;
 * Outro waits, hides it and destroys the cover's object, so a cover serves for one change.
 */
#include "family/screens/SceneTransitioner.h"

namespace Tamboro::Family {
static SceneTransitioner* Cover(float pause)
{
    auto* made = Copy(Content::Load<Template>(SceneTransitioner::ResourcePath));
    KeepAcrossScenes(*made);
    auto* cover = made->Get<SceneTransitioner>();
    cover->pause = pause;
    return cover;
}
Task<> SceneTransitioner::Start(Work task, CancellationToken cancellationToken, float pause)
{
    auto* cover = Cover(pause);
    auto both = CancellationSource::Linked({cancellationToken, cover->Token()});
    return Veltrix::Transitions::TransitionerExtensions::Transition(Container::Hold(cover), std::move(task), both.Token());
}
Task<> SceneTransitioner::Start(std::function<Pause()> operation, float pause)
{
    auto* cover = Cover(pause);
    Work task = [cover = Ref(cover), operation](CancellationToken token) { return cover->Run(operation, token); };
    return Veltrix::Transitions::TransitionerExtensions::Transition(Container::Hold(cover), std::move(task), cover->Token());
}
static Routine Steps(std::function<Pause()> operation) { co_yield operation(); }
Task<> SceneTransitioner::Run(std::function<Pause()> operation, CancellationToken token)
{
    auto steps = Begin(Steps(std::move(operation)));
    auto over = [&] { return !steps.IsRunning(); };
    co_await Until(over, token);
}
void SceneTransitioner::Created() { spinnerScreen->SetVisible(false); }
Task<> SceneTransitioner::Intro(CancellationToken token)
{
    float asked = Now();
    co_await NextFrame(token);                             // it starts hidden, so that it can fade in
    spinnerScreen->SetVisible(true);
    // The frame waited above counts towards the 0.35 seconds: if it took 0.02, then 0.33 are left.
    co_await Seconds(0.35f - (Now() - asked), token);
}
// The screen is freed even if nobody wants the change any more
Task<> SceneTransitioner::Outro(CancellationToken)
{
    // Waits on the cover's own token, since the caller's may be cancelled already and would end
    // this before the object is destroyed.
    co_await Seconds(pause, Token());
    spinnerScreen->SetVisible(false);
    // Leaves the view time to hide before its object goes.
    co_await Seconds(0.3f, Token());
    Destroy(&object());
}
DESCRIBE(SceneTransitioner, Component) { FIELDS(spinnerScreen, pause) }
}
