/*
 * Declares a view that stands for one synchronization state and the controller that feeds it from
 * a synchronizer. The view knows nothing of the synchronizer: states reach it through SetState,
 * and a touch leaves it as an event. Initialize starts the flow of states and Dispose ends it.
 */
#pragma once
#include "cloud/sync/Synchronizers.h"
#include "framework/views/View.h"

// Whether a profile is safe in the cloud
namespace Veltrix::AccountServices::Profiles::Synchronization::View {
using Tamboro::Synchronization::SynchronizationState;
struct ISynchronizationStatusView : virtual nimbal::ViewSystem::IView {
    virtual SynchronizationState State() const = 0;
    virtual void SetState(SynchronizationState to) = 0;
};
class SynchronizationStatusView : public nimbal::ViewSystem::View, public ISynchronizationStatusView {
    DESCRIBED(SynchronizationStatusView)
public:
    struct SynchronizationStateIcon { SynchronizationState state = SynchronizationState::Synchronized; std::shared_ptr<Picture> icon; };
    Event<> onTouch;
    SynchronizationState State() const override { return state; }
    void SetState(SynchronizationState to) override;
    void Start() override;
private:
    void Refresh();
    // Searched from the front, so with two entries for one state the first one wins.
    std::vector<SynchronizationStateIcon> stateIcons;
    Ref<ImageWidget> image;
    Ref<Button> button;
    SynchronizationState state = SynchronizationState::Synchronized;
};
class SynchronizationStatusViewController : public IInitializable, public IDisposable {
public:
    SynchronizationStatusViewController(std::shared_ptr<Tamboro::Synchronization::ISynchronizer<>> synchronizer, Ref<ISynchronizationStatusView> statusView) : synchronizer(std::move(synchronizer)), statusView(std::move(statusView)) {}
    void Initialize() override;
    void Dispose() override { states.End(); }
private:
    std::shared_ptr<Tamboro::Synchronization::ISynchronizer<>> synchronizer;
    Ref<ISynchronizationStatusView> statusView;
    // Holds the subscription made in Initialize, whose callback carries its own copy of the view's
    // Ref.
    Slot states;
};
}
