#pragma once
#include "engine/drawing/Animator.h"
#include "engine/base/Events.h"
#include "engine/bodies/Physics.h"
#include "engine/base/Routine.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/Widget.h"

// Parts of the screen that appear and vanish, with motions that other components on the same object add
namespace nimbal::ViewSystem {
class View;
// An interface for a special view derives from it virtually, so that the view is found as either
struct IView {
    virtual ~IView() = default;
    Event<View&> OnVisibleChange;
    virtual bool Visible() const = 0;
    virtual void SetVisible(bool visible) = 0;
    virtual Routine SetVisibleAsync(bool visible) = 0;
};
struct IViewHandler {
    virtual ~IViewHandler() = default;
    virtual bool IsHandling() const = 0;
    virtual Routine SetVisibleAnimation(bool visible) = 0; // stepped once a frame, whatever it waits for
};
struct IViewInitializer {
    virtual ~IViewInitializer() = default;
    virtual void Initialize(bool visible) = 0;
};
class ViewHandler : public Component, public IViewHandler {
public:
    bool IsHandling() const override { return IsOn(); }
};

class View : public ViewHandler, public virtual IView, public IViewInitializer {
    DESCRIBED(View)
public:
    Ref<SceneObject> root;                                 // switched on and off when no handler does it
    bool invisibleOnStart = false;

    bool Visible() const override { return visible; }
    void SetVisible(bool visible) override;
    Routine SetVisibleAsync(bool visible) override;
    Routine SetVisibleAnimation(bool visible) override;
    void Initialize(bool visible) override;
    void Enabled() override;
    void Start() override { Initialize(visible && (!invisibleOnStart || wasChosen)); }
    // For controls
    void Show() { SetVisible(true); }
    void Hide() { SetVisible(false); }
private:
    void Store(bool visible);
    Routine Drive(bool visible);
    void Settle();
    bool visible = true, initialized = false;
    bool wasChosen = false;                                // shown or hidden by someone, maybe before its start
    bool isChanging = false;
    std::vector<Ref<IViewHandler>> handlers;               // others of the same object
};

// Tells an animator whether the view is visible
class ViewAnimator : public ViewHandler, public IViewInitializer {
    DESCRIBED(ViewAnimator)
public:
    Ref<Animator> animator;
    void Initialize(bool visible) override;
    Routine SetVisibleAnimation(bool visible) override;
};
// Shows and hides other views along with its own
class ViewCompositor : public ViewHandler {
    DESCRIBED(ViewCompositor)
public:
    struct ViewComposite {
        enum class Mode { RespectState, ForceState };      // the first remembers what was there
        Ref<View> view;
        Mode mode = Mode::RespectState;
        bool refresh = false, remembered = false;
    };
    Ref<View> source;
    std::vector<ViewComposite> includes, excludes;
    void Start() override { initialized = true; }
    Routine SetVisibleAnimation(bool visible) override;
private:
    bool initialized = false;
};
class ViewToggler : public Component {
    DESCRIBED(ViewToggler)
public:
    Ref<View> target;
    Ref<Toggle> toggle;
    void Start() override;
    void Destroyed() override { links.End(); }
private:
    Subscriptions links;
    bool selfChange = false;
};
// A press beside a dialog closes it
class ViewOverlay : public Component {
    DESCRIBED(ViewOverlay)
public:
    Ref<Button> overlay;
    void Start() override;
};
}
namespace Veltrix::Duvorov::App::ServiceLayers::VeltrixAccount {
// Its box takes touches only while the view is visible
class ViewColliderHandler : public nimbal::ViewSystem::ViewHandler, public nimbal::ViewSystem::IViewInitializer {
    DESCRIBED(ViewColliderHandler)
public:
    Ref<BoxCollider> collider;
    void Start() override { if (!collider) collider = object().Get<BoxCollider>(); }
    void Initialize(bool visible) override;
    Routine SetVisibleAnimation(bool visible) override;
};
}
