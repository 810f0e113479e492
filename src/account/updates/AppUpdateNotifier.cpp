/*
 * Compares the running version with the latest known one and shows the result on a button. Refresh
 * is the centre: it runs at the start, at each new release and after a click, sets the view's
 * state and stores which version has been seen. A click marks the news as seen and opens a dialog.
 * A separate helper follows teacher mode and switches the controller's reaction to clicks on and
 * off.
 */
#include "account/updates/AppUpdateNotifier.h"
#include "account/localization/LegacyLocalizationManager.h"
#include "engine/content/Types.h"
#include "framework/app/BuildEnv.h"
#include "framework/persistence/RecoveryReads.h"

namespace Veltrix::AccountServices::AppVersion::UpdateNotifier {
using enum AppUpdateNotifierViewState;

void AppUpdateNotifierView::SetState(AppUpdateNotifierViewState to)
{
    // The trigger is the enumerator's name, so renaming one means renaming it in the animator too.
    // Setting the same state again doesn't restart the animation.
    if (std::exchange(state, to) != to && animator) animator->Trigger(EnumName(KindOf<AppUpdateNotifierViewState>(), int(to)));
}
void AppUpdateNotifierView::Start()
{
    View::Start();
    if (button) button->Clicked.Add(this, [this] { OnClick(); });
}

// Without stored state the running version counts as seen, so a later one shows up as news.
AppUpdateNotifierViewController::State::State() : latestSeen(Nimbal::Build::BuildEnv::Instance().GetBuildVersion()) {}
void AppUpdateNotifierViewController::Initialize()
{
    state = Utilities::DataStorageRecoveryExtensions::GetOrCreateSafe<State>(*storage, storageKey);
    Refresh();
    // Subscribed before the version manager is asked to refresh, so that a release it finds isn't
    // missed.
    subscriptions += versionManager->onNewRelease += [this](const Version&) { Refresh(); };
    versionManager->Refresh();
    if (view) subscriptions += view->OnClick += [this] { OnAppUpdateNotifierClick(); };
}
void AppUpdateNotifierViewController::Dispose()
{
    subscriptions.Clear();
    dialog.Cancel();
}
void AppUpdateNotifierViewController::Refresh()
{
    Version current = versionManager->CurrentVersion().Get(), latest = versionManager->LatestVersion().Get();
    bool seen = state->LatestSeenVersion() == latest;
    if (current <= latest) {
        if (view) view->SetState(current == latest ? UpToDate : seen ? AvailableUpdateSeen : AvailableUpdate);
        // With 1.2 running, 1.3 out and 1.2 seen, the view shows AvailableUpdate and 1.2 is kept.
        // After a click 1.3 is seen, so the view shows AvailableUpdateSeen and 1.3 must stay. Once
        // 1.3 runs, both are equal and it is stored as seen. If the running version is ahead of
        // the latest, view and state are left alone.
        if (current == latest || !seen) state->latestSeen = current.ToText();
    }
    storage->Set(storageKey, state);
}
void AppUpdateNotifierViewController::OnAppUpdateNotifierClick()
{
    // The view needs no check for null here, because this is subscribed only when there is one.
    if (!Enabled || view->State() == UpToDate) return;
    state->latestSeen = versionManager->LatestVersion().Get().ToText();
    Refresh();
    dialog.Cancel();
    // A cancelled source stays cancelled, so each dialog needs a fresh one.
    dialog = CancellationSource();
    Detach(Tell(dialog.Token()));
}
Task<> AppUpdateNotifierViewController::Tell(CancellationToken token)
{
    using Localization::LegacyLocalizationManager;
    UserDialog::DialogRequest news;
    news.title = LegacyLocalizationManager::Get("Veltrix.AppUpdateNotifier.UpdateAvailable.Title");
    news.message = LegacyLocalizationManager::Get("Veltrix.AppUpdateNotifier.UpdateAvailable.Message", {versionManager->LatestVersion().Get().ToText()});
    news.ok = LegacyLocalizationManager::Get("Veltrix.Accept");
    co_await UserDialog::UserChoiceDialogExtension::RequestChoice(userDialog, news, token);
    versionManager->Refresh();
}
void AppUpdateNotifierTeacherMode::Initialize()
{
    // The event tells only of changes, so the present value has to be taken over first.
    controller->Enabled = teacherMode->Active();
    changes = teacherMode->onTeacherModeChanged += [this](bool active) { controller->Enabled = active; };
}

void AppUpdateNotifierInstaller::InstallBindings(Container& container)
{
    container.Make<AppUpdateNotifierViewController>([](Container& c) {
        return std::make_shared<AppUpdateNotifierViewController>(c.Get<Nimbal::Persistence::FileBaseDataStorage>(), c.Get<AppVersionManager>(), c.Get<UserDialog::IUserDialogManager>(), Ref<IAppUpdateNotifierView>(c.Get<IAppUpdateNotifierView>().get()));
    }, Made::AtOnce);
}
void AppUpdateNotifierMonoInstaller::Created()
{
    // Must come before the installer, whose controller asks for this view when it is made.
    Services().Bind<IAppUpdateNotifierView>(view.get());
    AppUpdateNotifierInstaller().InstallBindings(Services());
}
void AppUpdateNotifierTeacherModeMonoInstaller::AppUpdateNotifierTeacherModeInstaller::InstallBindings(Container& container)
{
    container.Make<AppUpdateNotifierTeacherMode>([](Container& c) { return std::make_shared<AppUpdateNotifierTeacherMode>(c.Get<AppUpdateNotifierViewController>(), c.Get<TeacherAccess::TeacherMode>()); }, Made::AtOnce);
}
DESCRIBE(AppUpdateNotifierViewController::State, Record) { FIELDS(latestSeen) }
DESCRIBE(AppUpdateNotifierView, nimbal::ViewSystem::View) { FIELDS(button, animator, state) }
DESCRIBE(AppUpdateNotifierMonoInstaller, Component) { FIELDS(view) }
DESCRIBE(AppUpdateNotifierTeacherModeMonoInstaller, Component) {}
}
