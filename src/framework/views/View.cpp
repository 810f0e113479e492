/*
 * Drives the showing and hiding of views and of the components that follow them. SetVisible ends
 * the running motions, stores the state, tells listeners and begins Drive, which plays the view's
 * own motion and then steps the handlers together. Initialize must have run before that: it
 * gathers the handlers and puts everything into its state without motion. With no handlers the
 * root object is switched instead. Compositor, toggler and overlay build on these same calls.
 */
#include "framework/views/View.h"
#include "engine/content/Types.h"

namespace nimbal::ViewSystem {
void View::Initialize(bool now)
{
    if (!root) root = &object();
    handlers.clear();
    // The view is a handler itself; listed here, Drive would play its motion twice.
    for (auto* h : object().GetAll<IViewHandler>()) if (h != this && h->IsHandling()) handlers.push_back(h);
    visible = now;
    Settle();
    initialized = true;
    // A root that is to be visible is only switched on if someone chose so; otherwise it stays as
    // the scene has it.
    if (handlers.empty() && (!now || wasChosen)) root->SetActive(now);
}
void View::Settle() { for (auto* i : object().GetAll<IViewInitializer>()) if (i != this) i->Initialize(visible); }
// Motions end when the object is switched off: afterwards it looks as if they had come to their end
void View::Enabled() { if (initialized && !isChanging) Settle(); }
void View::Store(bool now)
{
    wasChosen = true;
    // The new state is stored before listeners run, so they read it from Visible, and setting the
    // same state again raises no event.
    if (std::exchange(visible, now) != now) OnVisibleChange(*this);
}
void View::SetVisible(bool now)
{
    EndRoutines();
    Store(now);
    isChanging = true;
    if (!object().IsActiveInTree()) object().SetActive(true);
    isChanging = false;
    if (IsActive()) Begin(Drive(now));
    else if (initialized && handlers.empty() && root) root->SetActive(now);        // below something that is switched off
}
Routine View::SetVisibleAsync(bool now)
{
    Store(now);
    co_yield Pause::For(Drive(now));
}
Routine View::SetVisibleAnimation(bool now)
{
    if (handlers.empty() && root) root->SetActive(now);
    co_yield Pause::Frame();
}
// The view's own motion first, then those of its handlers side by side. A handler may show or hide this very view:
// each drive has motions of its own.
Routine View::Drive(bool now)
{
    // Before Start only the stored state counts; Initialize applies it later.
    if (!initialized) co_return;
    struct Motion { Ref<IViewHandler> handler; Routine steps; };
    std::vector<Motion> enumerators;
    for (auto& h : handlers) if (h) enumerators.push_back({h, h->SetVisibleAnimation(now)});
    co_yield Pause::For(SetVisibleAnimation(now));
    for (bool goesOn = true; goesOn;) {
        goesOn = false;
        // The reference is tested each frame, so a handler that is gone by then is skipped and no
        // longer keeps the loop going.
        for (auto& [handler, steps] : enumerators) if (handler) {
            steps.Step();
            goesOn = goesOn || !steps.Done();
        }
        if (goesOn) co_yield Pause::Frame();
    }
}

void ViewAnimator::Initialize(bool visible)
{
    if (!animator) animator = object().Get<Animator>();
    if (animator) animator->SetBool("visible", visible);
}
Routine ViewAnimator::SetVisibleAnimation(bool visible)
{
    if (animator) animator->SetBool("visible", visible);
    co_yield Pause::EndOfFrame();
    co_yield Pause::Time(animator ? animator->CurrentLength() : 0);
}

// ---- companions ------------------------------------------------------------------------------------------
static void Apply(ViewCompositor::ViewComposite& c, bool shown, bool target)
{
    using Mode = ViewCompositor::ViewComposite::Mode;
    if (!c.view) return;
    if (c.mode == Mode::ForceState) return c.view->SetVisible(target);
    if (shown) {
        // Must be read before SetVisible overwrites it. A companion that was hidden before is thus
        // hidden again when this view goes.
        c.remembered = c.view->Visible();
        c.refresh = true;
        // Clearing the flag makes the restore happen once: a second hide, or a hide with no show
        // before it, leaves the companion alone.
        c.view->SetVisible(target);
    } else if (std::exchange(c.refresh, false)) c.view->SetVisible(c.remembered);
}
Routine ViewCompositor::SetVisibleAnimation(bool visible)
{
    if (initialized) {
        for (auto& c : includes) Apply(c, visible, visible);
        // Excluded views get the opposite target: hidden while this one is shown and, with
        // ForceState, shown when it goes.
        for (auto& c : excludes) Apply(c, visible, !visible);
    }
    co_yield Pause::Frame();
}
void ViewToggler::Start()
{
    if (!target || !toggle) return;
    links += target->OnVisibleChange += [this](View& v) { if (!selfChange && toggle) toggle->Set(v.Visible()); };
    links += toggle->Changed += [this](bool on) {
        // SetVisible raises OnVisibleChange before it returns; the flag keeps that event from
        // writing back into the toggle that caused it.
        selfChange = true;
        if (target) target->SetVisible(on);
        selfChange = false;
    };
}
void ViewOverlay::Start()
{
    Ref<IView> view(object().Get<IView>());
    if (view && overlay) overlay->Clicked.Add(this, [view] { if (view) view->SetVisible(false); });
}
DESCRIBE(View, Component) { FIELDS(root, invisibleOnStart) PROPERTY(Visible, SetVisible) METHOD(Show) METHOD(Hide) }
DESCRIBE(ViewAnimator, Component) { FIELDS(animator) }
DESCRIBE(ViewCompositor::ViewComposite) { FIELDS(view, mode) }
DESCRIBE(ViewCompositor, Component) { FIELDS(source, includes, excludes) }
DESCRIBE(ViewToggler, Component) { FIELDS(target, toggle) }
DESCRIBE(ViewOverlay, Component) { FIELDS(overlay) }
}
namespace Veltrix::Duvorov::App::ServiceLayers::VeltrixAccount {
void ViewColliderHandler::Initialize(bool visible)
{
    collider = object().Get<BoxCollider>();
    if (collider) collider->SetOn(visible);
}
Routine ViewColliderHandler::SetVisibleAnimation(bool visible)
{
    if (collider) collider->SetOn(visible);
    co_yield Pause::Frame();
}
DESCRIBE(ViewColliderHandler, Component) { FIELDS(collider) }
}
