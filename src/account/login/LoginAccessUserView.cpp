#include "account/login/LoginAccessUserView.h"
#include "account/mainmenu/MainMenuController.h"
#include "foundation/scene/SceneObjectExtension.h"

namespace Veltrix::AccountServices::Login::Views {
void LoginAccessStatusView::Refresh()
{
    if (!animator || !object().IsActiveInTree()) return;
    std::pair<const char*, ViewState> all[] = {{"Ok", ViewState::Ok}, {"Error", ViewState::Error}, {"Progress", ViewState::Progress}};
    for (auto& [name, shown] : all) animator->SetBool(name, state == shown);
}
void LoginAccessUserView::Start()
{
    View::Start();
    if (button) button->Clicked.Add(this, [this] {
        onActioned();
        Punch(object(), 0.3f, 0.4f);
    });
}
DESCRIBE(LoginAccessStatusView, View) { FIELDS(animator) }
DESCRIBE(LoginAccessUserView, View) { FIELDS(explanation, userName, status, button) }
}
namespace Veltrix::AccountServices::Login::Controllers {
using ViewState = Views::LoginAccessStatusView::ViewState;
using Tamboro::Synchronization::SynchronizationState;
namespace Session = Nimbal::LoginAccess::LoginAccessControllerExtensions;

ViewState LoginAccessUserViewController::Status() const { return with.userView && with.userView->Status() ? with.userView->Status()->State() : ViewState::None; }
void LoginAccessUserViewController::SetStatus(ViewState to) { if (with.userView && with.userView->Status()) with.userView->Status()->SetState(to); }
void LoginAccessUserViewController::Refresh()
{
    if (own.IsCancelled() || !with.userView) return;
    auto user = with.loginAccess->CurrentUser();
    with.userView->SetExplanationEnabled(!user);
    with.userView->SetUserName(user ? user->UserName() : "");
    SetStatus(user ? ViewState::Ok : ViewState::Error);
}
void LoginAccessUserViewController::Initialize()
{
    Refresh();
    changes += with.loginAccess->OnCurrentUserChanged += [this](const Nimbal::LoginAccess::User&) { Refresh(); };
    for (auto& menu : with.menus) if (menu && menu->LogoutButton()) changes += menu->LogoutButton()->Clicked += [this] { Detach(RequestAccess()); };
    Detach(CheckSession());
}
Task<> LoginAccessUserViewController::CheckSession()
{
    try { co_await Session::CheckOrRefreshSession(with.loginAccess, own.Token()); }
    catch (const Cancelled&) { throw; }
    catch (const std::exception&) { co_return; }           // what was shown stays
    Refresh();
}
Task<> LoginAccessUserViewController::RequestAccess()
{
    requestAccessCancellation.Cancel();
    requestAccessCancellation = CancellationSource::Linked({own.Token()});
    auto asked = with.teacherAccess->RequestAccess(requestAccessCancellation.Token());
    auto access = co_await Quietly(asked);
    if (!access.cancelled) RefreshState();
}
Task<> LoginAccessUserViewController::RefreshStateAsync()
{
    requestCancellation.Cancel();
    requestCancellation = CancellationSource::Linked({own.Token()});
    auto token = requestCancellation.Token();
    SetStatus(ViewState::Progress);
    std::exception_ptr failure;
    try { if (with.loginAccess->LoggedIn()) co_await LogOut(token); } catch (...) { failure = std::current_exception(); }
    Refresh();
    if (failure) std::rethrow_exception(failure);
}
Task<> LoginAccessUserViewController::LogOut(CancellationToken token)
{
    if (with.loginAccess->SessionExpired()) {              // what was played can only be sent with a valid one
        try { co_await Session::CheckOrRefreshSession(with.loginAccess, token); }
        catch (const Cancelled&) { throw; }
        catch (const std::exception&) { Log::Warning("the session could not be renewed before the log-out: " + TextOf(std::current_exception())); }
    }
    if (with.simpleDialogView) {
        Profiles::Views::ProfileViewData user;
        user.name = with.loginAccess->CurrentUser() ? with.loginAccess->CurrentUser()->UserName() : "";
        with.simpleDialogView->SetProfile(std::move(user));
    }
    co_await Utilities::LoginAccessControllerExtensions::LogoutWithUserDialog(with.loginAccess, with.simpleDialogView, with.userDialog, 1, true, token);
}
void LoginAccessUserViewController::Dispose()
{
    changes.End();
    requestCancellation.Cancel();
    requestAccessCancellation.Cancel();
    own.Cancel();
}

void LoginAccessSynchronizedUserViewController::Initialize()
{
    LoginAccessUserViewController::Initialize();
    changes += Tamboro::Synchronization::ISynchronizerManagerExtensions::GetStateStream(synchronizers, [this](const SynchronizationState& state) { Apply(state); });
}
void LoginAccessSynchronizedUserViewController::Refresh()
{
    LoginAccessUserViewController::Refresh();
    Apply(Tamboro::Synchronization::ISynchronizerManagerExtensions::GetState(*synchronizers));
}
void LoginAccessSynchronizedUserViewController::Apply(SynchronizationState state)
{
    if (own.IsCancelled() || !with.userView || !with.loginAccess->LoggedIn()) return;
    bool fails = state == SynchronizationState::Faulted || state == SynchronizationState::NonSynchronized;
    SetStatus(fails ? ViewState::Error : state == SynchronizationState::Synchronized ? ViewState::Ok : ViewState::Progress);
}

void LoginAccessUserViewControllerInstaller::Created()
{
    auto& services = Services();
    auto mode = services.TryGet<Installers::LoginAccessMode>();
    if (!mode || (mode != fullLogin && mode != teacherOnly)) return;
    auto needs = [this](Container& c) {
        LoginAccessUserViewController::Needs all;
        all.loginAccess = c.Get<ILoginAccessController>();
        all.userView = userView;
        all.simpleDialogView = simpleDialogView;
        all.userDialog = c.Get<UserDialog::IUserDialogManager>();
        all.teacherAccess = c.Get<TeacherAccess::TeacherModeViewController>();
        all.menus = menus;
        return all;
    };
    using Synchronizers = Tamboro::Synchronization::ISynchronizerManager<Tamboro::Profiles::AnyProfile>;
    if (mode == fullLogin) services.Make<LoginAccessSynchronizedUserViewController>([needs](Container& c) { return std::make_shared<LoginAccessSynchronizedUserViewController>(needs(c), c.Get<Synchronizers>()); }, Made::AtOnce);
    else services.Make<LoginAccessUserViewController>([needs](Container& c) { return std::make_shared<LoginAccessUserViewController>(needs(c)); }, Made::AtOnce);
}
DESCRIBE(LoginAccessUserViewControllerInstaller, Component) { FIELDS(fullLogin, teacherOnly, userView, simpleDialogView, menus) }

void TitleLocalizer::Start()
{
    auto settings = Services().TryGet<MainMenu::MainMenuController::Settings>();
    if (!titleRoot || !settings) return;
    Duvorov::SceneObjectExtension::ClearAllChild(*titleRoot);
    Copy(Content::Load<Template>(settings->titleResourcePath), titleRoot.get());
}
Routine UITextCoordinatedScaler::Coordinate()
{
    for (auto& text : textsToCoordinate) if (text) { text->fits = true; text->fontSize = 1000; }
    co_yield Pause::Frame();
    float smallest = 1000;
    for (auto& text : textsToCoordinate) if (text) smallest = std::min(smallest, text->ChosenSize());
    for (auto& text : textsToCoordinate) if (text) text->fontSize = smallest;
}
DESCRIBE(TitleLocalizer, Component) { FIELDS(titleRoot) }
DESCRIBE(UITextCoordinatedScaler, Component) { FIELDS(textsToCoordinate) }
}
