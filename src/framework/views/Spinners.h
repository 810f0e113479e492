/*
 * Declares a view that several holders can keep visible, an item carousel and a fading view
 * handler. A SpinnerHold adds its source to the view when made and removes it when destroyed, so
 * visibility follows scopes. The fader plugs into a View on the same object, which sets its first
 * state and then asks it for motions.
 */
#pragma once
#include "engine/drawing/Animator.h"
#include "framework/views/View.h"

namespace Veltrix::Views::Spinners {
using nimbal::ViewSystem::View;
using nimbal::ViewSystem::ViewHandler;

// Visible while anybody holds it
class SpinnerView : public View {
    DESCRIBED(SpinnerView)
public:
    using View::SetVisible;
    void SetVisible(bool visible, const void* source);
    const std::vector<const void*>& Sources() const { return sources; }
private:
    // Sources are only compared as addresses, never read through.
    std::vector<const void*> sources;
};
// Holds it as long as it lives itself
class SpinnerHold {
public:
    SpinnerHold(Ref<SpinnerView> view, const void* source) : spinner(view), source(source) { if (spinner) spinner->SetVisible(true, source); }
    // A copy would share the source, and the first of the two to die would release it for both.
    SpinnerHold(const SpinnerHold&) = delete;
    ~SpinnerHold() { if (spinner) spinner->SetVisible(false, source); }
private:
    Ref<SpinnerView> spinner;
    const void* source;
};
// Its items wander along the places that they had at first
class Spinner : public Component {
    DESCRIBED(Spinner)
public:
    std::vector<Ref<WidgetRect>> items;
    float duration = 0.5f, pause = 0.1f;
    bool loop = true;
    std::shared_ptr<Curve> ease;
    void Created() override;
    void Enabled() override { if (!places.empty()) Begin(Play()); }
private:
    Routine Play();
    Routine Move(WidgetRect* item, size_t place);
    struct Place { Vector2 min, max; };
    // Taken once in Created, index for index with items; empty means that Enabled starts nothing.
    std::vector<Place> places;
    size_t iteration = 0;
};
// Fades a view in and out
class CanvasGroupViewAnimator : public ViewHandler, public nimbal::ViewSystem::IViewInitializer {
    DESCRIBED(CanvasGroupViewAnimator)
public:
    float duration = 0.4f;
    std::shared_ptr<Curve> animationCurve;           // none: even
    void Initialize(bool visible) override;
    Routine SetVisibleAnimation(bool visible) override;
private:
    Routine FadeTo(bool visible);
    void SetDrawn(bool on);
    RoutineHandle animationRoutine;
};
}
