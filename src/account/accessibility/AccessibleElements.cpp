/*
 * Keeps the screen reader's own elements in step with the real interface. Buttons pass their
 * clicks on, a label joins the texts below an object, and a group root decides whether its
 * container is active. For a group, the view adapter notes visibility and asks for a refresh, and
 * the root works out the result in its next Frame. The settings menu shows the manager's state and
 * writes the user's changes back to it.
 */
#include "account/accessibility/AccessibleElements.h"
#include "framework/analytics/Analytics.h"

namespace Veltrix::Accessibility {
void AccessibleBypassComponent::Start()
{
    manager = Services().TryGet<AccessibilityManager>();
    // The whole object goes, not just this component, so the reader finds nothing there to stop
    // at.
    if (!manager || manager->UseStub()) object().SetActive(false);
}
DESCRIBE(AccessibleBypassComponent, Component) {}

void AccessibleBypassPointerClickHandlerButton::Start()
{
    // A button that is its own target would pass each click back to itself.
    if (target.get() == &object()) throw std::runtime_error("The target of " + object().Name() + " must be different from this object");
    AccessibleBypassComponent::Start();
    // The target is tested again at each click, since it may have gone after Start. Forward is
    // virtual, so a derived class changes what is sent without adding a handler of its own.
    if (Element()) Element()->Clicked.Add(this, [this] { if (target) Forward(*target); });
}
void AccessibleBypassPointerClickHandlerButton::Forward(SceneObject& to) { if (auto* button = to.Get<Button>()) button->Click(); }
DESCRIBE(AccessibleBypassPointerClickHandlerButton, AccessibleBypassComponent) { FIELDS(target) }
DESCRIBE(AccessibleByPassPointerDownUpHandlerButton, AccessibleBypassPointerClickHandlerButton) {}
DESCRIBE(AccessibleBypassLocalizedText, AccessibleBypassComponent) { FIELDS(localizer) }

void AccessibleBypassLocalizedTextContainerLabel::Frame()
{
    if (!parent) return;
    auto texts = parent->AllBelow<AccessibleBypassLocalizedText>();
    // The count decides whether to join again. It starts at 0, so a parent without texts at first
    // leaves the label as it is.
    if (int(texts.size()) == localizedTextsCount) return;
    localizedTextsCount = int(texts.size());
    std::string all;
    // A space goes in once something stands before it: "Play" and "Exit" give "Play Exit".
    for (auto* text : texts) if (text->Element()) all += (all.empty() ? "" : " ") + text->Element()->text;
    if (Element()) Element()->text = all;
}
DESCRIBE(AccessibleBypassLocalizedTextContainerLabel, AccessibleBypassComponent) { FIELDS(parent) }

void AccessibleUIGroupRoot::Frame()
{
    // The request is cleared before the callback runs, so a refresh asked for inside it is kept
    // for the next frame.
    if (!std::exchange(refresh, false)) return;
    containerActive = !activatesContainer || activatesContainer();
}
DESCRIBE(AccessibleUIGroupRoot, Component) {}

void AccessibleUIGroupRootViewAdapter::Listen()
{
    // Comes here from Created and from Initialize. If the view and root are not set yet in
    // Created, Reads stops it, and Initialize does the work later.
    if (!manager) manager = Services().TryGet<AccessibilityManager>();
    if (!Reads()) return;
    changes = view->OnVisibleChange.Add([this](nimbal::ViewSystem::View& changed) { EnableGroup(changed.Visible()); });
    groupRoot->activatesContainer = [this] { return view && view->Visible() && enableGroup; };
}
void AccessibleUIGroupRootViewAdapter::Start()
{
    // A view that is visible already may have changed before anyone listened, so its group is
    // enabled here. One with invisibleOnStart waits for its next change.
    if (!Reads() || !view->Visible() || view->invisibleOnStart) return;
    enableGroup = true;
    groupRoot->RefreshNextUpdate();
}
void AccessibleUIGroupRootViewAdapter::EnableGroup(bool on)
{
    enableGroup = on;
    if (!groupRoot) return;
    groupRoot->RefreshNextUpdate();
    // Switching off does not wait for the frame. The refresh asked for above then finds
    // enableGroup false and keeps the container inactive.
    if (!on) groupRoot->DeactivateContainer();
}
void AccessibleUIGroupRootViewAdapter::Destroyed()
{
    changes.End();
    // The callback holds this adapter's address, so it must not outlive it in the root.
    if (groupRoot) groupRoot->activatesContainer = nullptr;
}
DESCRIBE(AccessibleUIGroupRootViewAdapter, Component) { FIELDS(view, groupRoot) }
}
namespace Veltrix::AccountServices::Accessibility {
void AccessibilitySettingMenuView::Start()
{
    View::Start();
    accessibilityManager = Services().TryGet<::Veltrix::Accessibility::AccessibilityManager>();
    if (!accessibilityManager) return;
    auto allowReader = [this](bool on) { if (accessibilityReaderToggler) accessibilityReaderToggler->takesPresses = on; };
    // The controls are set silently and before the handlers are added, so showing the present
    // state is not reported as a change.
    accessibilityToggler->SetSilently(accessibilityManager->IsEnabled());
    allowReader(accessibilityToggler->IsSet());
    accessibilityReaderToggler->SetSilently(accessibilityManager->IsReaderEnabled());
    speechRatioSlider->SetSilently(float(accessibilityManager->SpeechRate()));
    auto report = [this](const char* event, bool on) {
        ::Veltrix::Analytics::Properties properties;
        properties["enable"] = on;
        if (auto analytics = Services().TryGet<::Veltrix::Analytics::IAnalytics>()) analytics->LogEvent(event, properties);
    };
    accessibilityToggler->Changed.Add(this, [this, allowReader, report](bool on) {
        accessibilityManager->SetEnable(on);
        allowReader(on);
        report("Toggle Accessibility Navigation", on);
        // Set rather than SetSilently, so that the reader's own handler below turns reading aloud
        // off as well.
        if (!on) accessibilityReaderToggler->Set(false);
    });
    accessibilityReaderToggler->Changed.Add(this, [this, report](bool on) {
        report("Toggle Accessibility Reader", on);
        accessibilityManager->SetReaderEnabled(on);
    });
    // The slider gives fractions and the rate is whole: 1.4 becomes 1, and 1.5 becomes 2.
    speechRatioSlider->Changed.Add(this, [this](float rate) { accessibilityManager->SetSpeechRate(int(std::lround(rate))); });
}
DESCRIBE(AccessibilitySettingMenuView, nimbal::ViewSystem::View) { FIELDS(accessibilityToggler, accessibilityReaderToggler, speechRatioSlider) }
}
