/*
 * Shows the state of a synchronizer as an icon. The controller hands each state to the view, which
 * looks up the picture for it and redraws only when the state has changed.
 */
#include "account/profiles/SynchronizationStatusView.h"

namespace Veltrix::AccountServices::Profiles::Synchronization::View {
void SynchronizationStatusView::Start()
{
    nimbal::ViewSystem::View::Start();
    if (button) button->Clicked.Add(this, [this] { onTouch(); });
    Refresh();
}
void SynchronizationStatusView::SetState(SynchronizationState to)
{
    if (std::exchange(state, to) != to) Refresh();
}
void SynchronizationStatusView::Refresh()
{
    auto entry = std::ranges::find(stateIcons, state, &SynchronizationStateIcon::state);
    // Every state that can arrive needs an entry in stateIcons. So does the initial one,
    // Synchronized, because Start refreshes before any state is set.
    if (entry == stateIcons.end()) throw Failure("there is no icon for this state of a synchronization");
    if (image) image->picture = entry->icon;
}
void SynchronizationStatusViewController::Initialize()
{
    auto show = [view = statusView](SynchronizationState state) { if (view) view->SetState(state); };
    show(synchronizer->State());
    states = synchronizer->StateStream(show);
}
using SynchronizationStateIcon = SynchronizationStatusView::SynchronizationStateIcon;
DESCRIBE(SynchronizationStateIcon) { FIELDS(state, icon) }
DESCRIBE(SynchronizationStatusView, nimbal::ViewSystem::View) { FIELDS(stateIcons, image, button) }
}
