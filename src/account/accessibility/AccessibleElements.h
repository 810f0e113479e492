/*
 * Gives the screen reader buttons, texts and groups of its own beside the visible ones. The bypass
 * elements share one check for a manager, and a typed base finds the widget on their own object. A
 * group root holds the state of one container, and the view adapter feeds it through a callback
 * and requests for refresh. The settings menu keeps the manager, because its handlers use it after
 * Start.
 */
#pragma once
#include "account/accessibility/AccessibilityManager.h"
#include "framework/views/View.h"
#include "framework/localization/Localizers.h"

// Elements that exist only for the screen reader, and pass on to the real ones
namespace Veltrix::Accessibility {
class AccessibleBypassComponent : public Component {
    DESCRIBED(AccessibleBypassComponent)
public:
    void Start() override;                                 // goes when there is nobody to read it
protected:
    // Looked up in Start, so it is null before that, and stays null when none is bound.
    std::shared_ptr<AccessibilityManager> manager;
};
template<class T> class AccessibleBypassComponentOf : public AccessibleBypassComponent {
public:
    // Found at first use and then kept; while it is null each call looks again. Callers must test
    // the result, as the object may have no such widget.
    T* Element() const { if (!component) component = object().Get<T>(); return component.get(); }
private:
    mutable Ref<T> component;
};
class AccessibleBypassPointerClickHandlerButton : public AccessibleBypassComponentOf<Button> {
    DESCRIBED(AccessibleBypassPointerClickHandlerButton)
public:
    void Start() override;
protected:
    virtual void Forward(SceneObject& to);
    Ref<SceneObject> target;
};
class AccessibleByPassPointerDownUpHandlerButton : public AccessibleBypassPointerClickHandlerButton {
    DESCRIBED(AccessibleByPassPointerDownUpHandlerButton)
protected:
    // Sends a press and a release in place of Button::Click, for a target that listens to the
    // pointer itself.
    void Forward(SceneObject& to) override { SendPress(to); SendRelease(to); }
};
class AccessibleBypassLocalizedText : public AccessibleBypassComponentOf<TextWidget> {
    DESCRIBED(AccessibleBypassLocalizedText)
public:
    Nimbal::Glocalization::Localizer* Localizer() const { return localizer.get(); }
private:
    Ref<Nimbal::Glocalization::Localizer> localizer;
};
// One label with the texts of all that are below an object
class AccessibleBypassLocalizedTextContainerLabel : public AccessibleBypassComponentOf<TextWidget> {
    DESCRIBED(AccessibleBypassLocalizedTextContainerLabel)
public:
    void Frame() override;
private:
    Ref<SceneObject> parent;
    // How many texts were found at the last join, counting those without a widget.
    int localizedTextsCount = 0;
};

// What the reader walks through together
class AccessibleUIGroupRoot : public Component {
    DESCRIBED(AccessibleUIGroupRoot)
public:
    // Asked in Frame after a refresh was requested, not at each frame. When it is not set, a
    // refresh makes the container active.
    std::function<bool()> activatesContainer;
    void RefreshNextUpdate() { refresh = true; }
    // Works at once and leaves a waiting refresh in place, which may make the container active
    // again.
    void DeactivateContainer() { containerActive = false; }
    bool ContainerActive() const { return containerActive; }
    void Frame() override;
private:
    bool refresh = false, containerActive = false;
};
// Lets the reader walk through a view only while it can be seen
class AccessibleUIGroupRootViewAdapter : public Component {
    DESCRIBED(AccessibleUIGroupRootViewAdapter)
public:
    // For an adapter added by code: both references are set before Listen, which does nothing
    // without them.
    void Initialize(nimbal::ViewSystem::View& view, AccessibleUIGroupRoot& groupRoot) { this->view = &view; this->groupRoot = &groupRoot; Listen(); }
    void Created() override { Listen(); }
    void Start() override;
    void Destroyed() override;
    void EnableGroup(bool on);
private:
    void Listen();
    // Tested before the view or root is used, as either may be unset.
    bool Reads() const { return manager && !manager->UseStub() && view && groupRoot; }
    std::shared_ptr<AccessibilityManager> manager;
    Ref<nimbal::ViewSystem::View> view;
    Ref<AccessibleUIGroupRoot> groupRoot;
    Slot changes;
    // What the view last told, kept apart from the root's state because the root takes it over
    // only in its next Frame.
    bool enableGroup = false;
};
}
namespace Veltrix::AccountServices::Accessibility {
class AccessibilitySettingMenuView : public nimbal::ViewSystem::View {
    DESCRIBED(AccessibilitySettingMenuView)
public:
    void Start() override;
private:
    std::shared_ptr<::Veltrix::Accessibility::AccessibilityManager> accessibilityManager;
    Ref<Toggle> accessibilityToggler, accessibilityReaderToggler;
    Ref<Slider> speechRatioSlider;
};
}
