/*
 * Declares the update button in three layers: a view that shows one of three states, a controller
 * that decides on the state and answers clicks, and a helper that ties the controller to teacher
 * mode. The controller knows the view only through its interface and hears clicks through the
 * interface's event. Two components bind these parts for a scene; the one for teacher mode is
 * optional, and without it the button works for everybody.
 */
#pragma once
#include "account/teacher/TeacherMode.h"
#include "engine/drawing/Animator.h"
#include "engine/widgets/Widget.h"
#include "framework/app/AppVersionManager.h"
#include "framework/views/View.h"
#include "menus/dialogs/IUserDialogManager.h"

// A small button that shows whether there is a newer version of the app, and whether somebody has looked at that news
namespace Veltrix::AccountServices::AppVersion::UpdateNotifier {
using Nimbal::Persistence::IFullDataStorage;
// The names double as animator triggers, see AppUpdateNotifierView::SetState.
enum class AppUpdateNotifierViewState { UpToDate, AvailableUpdate, AvailableUpdateSeen };

struct IAppUpdateNotifierView {
    virtual ~IAppUpdateNotifierView() = default;
    // Raised by the view for each click, in whatever state; the controller decides whether it
    // matters.
    Event<> OnClick;
    virtual AppUpdateNotifierViewState State() const = 0;
    virtual void SetState(AppUpdateNotifierViewState state) = 0;
};
class AppUpdateNotifierView : public nimbal::ViewSystem::View, public IAppUpdateNotifierView {
    DESCRIBED(AppUpdateNotifierView)
public:
    AppUpdateNotifierViewState State() const override { return state; }
    void SetState(AppUpdateNotifierViewState to) override; // pulls the animator's trigger of that name
    void Start() override;
private:
    Ref<Button> button;
    Ref<Animator> animator;
    // Starts as UpToDate, for which the controller ignores clicks, so a button that hasn't been
    // refreshed yet opens no dialog.
    AppUpdateNotifierViewState state = AppUpdateNotifierViewState::UpToDate;
};

class AppUpdateNotifierViewController : public Shared, public IInitializable, public IDisposable {
public:
    // Kept as text, so LatestSeenVersion has to parse it at each call.
    struct State : Record {                                // as stored
        std::string latestSeen;                            // the latest version when the user looked
        State();
        explicit State(std::string latestSeen) : latestSeen(std::move(latestSeen)) {}
        // Text that can't be read counts as 0.0.0. That matches no real release, so an available
        // update shows as unseen rather than being missed.
        Version LatestSeenVersion() const { return Version::Parse(latestSeen).value_or(*Version::Parse("0.0.0")); }
        bool operator==(const State& o) const { return latestSeen == o.latestSeen; }
    };
    // Changing this loses track of what users have already seen.
    static constexpr const char* storageKey = "AppUpdateNotifierState";
    // Has no effect on what the view shows: releases still change its state while this is false.
    bool Enabled = true;                                   // else nobody hears its clicks
    AppUpdateNotifierViewController(std::shared_ptr<IFullDataStorage> storage, std::shared_ptr<AppVersionManager> versionManager, std::shared_ptr<UserDialog::IUserDialogManager> userDialog, Ref<IAppUpdateNotifierView> view)
        : storage(std::move(storage)), versionManager(std::move(versionManager)), userDialog(std::move(userDialog)), view(std::move(view)) {}
    void Initialize() override;
    void Dispose() override;
    // Null until Initialize has run.
    const std::shared_ptr<State>& MyState() const { return state; }
private:
    void Refresh();
    void OnAppUpdateNotifierClick();
    Task<> Tell(CancellationToken token);
    std::shared_ptr<IFullDataStorage> storage;
    std::shared_ptr<AppVersionManager> versionManager;
    std::shared_ptr<UserDialog::IUserDialogManager> userDialog;
    // May be empty; the controller then still keeps its stored state up to date, but shows nothing
    // and gets no clicks.
    Ref<IAppUpdateNotifierView> view;
    std::shared_ptr<State> state;
    Subscriptions subscriptions;
    // Belongs to the dialog opened last. A new click or Dispose cancels it, so at most one stays
    // open.
    CancellationSource dialog;
};
// Lets only teachers press the button
class AppUpdateNotifierTeacherMode : public IInitializable, public IDisposable {
public:
    AppUpdateNotifierTeacherMode(std::shared_ptr<AppUpdateNotifierViewController> controller, std::shared_ptr<TeacherAccess::TeacherMode> teacherMode) : controller(std::move(controller)), teacherMode(std::move(teacherMode)) {}
    void Initialize() override;
    void Dispose() override { changes.End(); }
private:
    std::shared_ptr<AppUpdateNotifierViewController> controller;
    std::shared_ptr<TeacherAccess::TeacherMode> teacherMode;
    // Must end with this helper, since the handler behind it uses `this`.
    Slot changes;
};

// For the scene that has such a button, bound as `IAppUpdateNotifierView`
struct AppUpdateNotifierInstaller : IInstaller { void InstallBindings(Container& container) override; };
class AppUpdateNotifierMonoInstaller : public Component {
    DESCRIBED(AppUpdateNotifierMonoInstaller)
public:
    // Has to be set before Created, which binds it.
    Ref<AppUpdateNotifierView> view;
    void Created() override;
};
// Needs the controller and TeacherMode to be bound, since its helper gets both from the container.
struct AppUpdateNotifierTeacherModeMonoInstaller : Component {         // after the one above
    struct AppUpdateNotifierTeacherModeInstaller : IInstaller { void InstallBindings(Container& container) override; };
    void Created() override { AppUpdateNotifierTeacherModeInstaller().InstallBindings(Services()); }
};
}
