/*
 * Carries out the answers given in the status menu's dialogs. The base controller finds its
 * dialog, subscribes to yes and maybe, and sends each to a virtual method that the derived
 * controllers fill in. Those note the event and then quit the application or open a web page. The
 * last component hides whatever leads to a page without an address.
 */
#include "account/statusmenu/DialogControllers.h"
#include "account/backend/BackendSettings.h"
#include "engine/device/Device.h"
#include "framework/app/AppQuitUtility.h"

namespace Veltrix::AccountServices::StatusMenu::Controllers {
void SimpleDialogController::Start()
{
    // A view that was assigned beforehand wins over the one on the same object. With neither,
    // nothing is subscribed.
    if (!simpleDialogView) simpleDialogView = object().Get<Views::LoginAccessSimpleDialogView>();
    if (!simpleDialogView) return;
    // Analytics are optional: without them Tell does nothing and the answers still work.
    analytics = Services().TryGet<Analytics::IAnalytics>();
    simpleDialogView->OnValidate.Add(this, [this] { Validated(); });
    simpleDialogView->OnHesitate.Add(this, [this] { Hesitated(); });
}
void SimpleDialogController::Tell(const char* event) { if (analytics) analytics->LogEvent(event); }
void SimpleDialogController::Visit(const std::string& address)
{
    // A yes leaves the dialog open, so it has to be hidden here before the browser takes over.
    simpleDialogView->SetVisible(false);
    Device::OpenAddress(address);
}
// Empty when there are no settings; ShownWithAddress relies on that to tell that the account pages
// have no address.
static std::string Host(Container& services) { auto settings = services.TryGet<Backend::BackendSettings>(); return settings ? settings->host : ""; }

void ApplicationQuitDialogController::Validated()
{
    // Noted before quitting, since nothing after Quit can be counted on to run.
    Tell("Quit Application");
    Utilities::Quit::AppQuitUtility::Quit();
}
void GoToAccountManagementLoginAccessDialogController::Validated()
{
    Tell("Open Account Management");
    Visit(Host(Services()) + "/users/edit");
}
void GoToClassManagementLoginAccessDialogController::Validated()
{
    Tell("Open Class Management");
    Visit(Host(Services()) + "/classes");
}
void GoToTeacherGuideLoginAccessDialogController::Validated()
{
    Tell("Open Teacher Guide");
    if (auto settings = Services().TryGet<TeacherWeb::Settings>()) Visit(settings->teacherGuide);
}
void ChangeClassLoginAccessDialogController::Validated() { Log::Error("OnValidated"); }
void ChangeClassLoginAccessDialogController::Hesitated() { Log::Error("OnHesitated"); }
void JoinNewClassLoginAccessDialogController::Validated() { Log::Error("OnValidated"); }
DESCRIBE(SimpleDialogController, Component) { FIELDS(simpleDialogView) }
DESCRIBE(ApplicationQuitDialogController, SimpleDialogController) {}
DESCRIBE(GoToAccountManagementLoginAccessDialogController, SimpleDialogController) {}
DESCRIBE(GoToClassManagementLoginAccessDialogController, SimpleDialogController) {}
DESCRIBE(GoToTeacherGuideLoginAccessDialogController, SimpleDialogController) {}
DESCRIBE(ChangeClassLoginAccessDialogController, SimpleDialogController) {}
DESCRIBE(JoinNewClassLoginAccessDialogController, SimpleDialogController) {}

void ShownWithAddress::Start()
{
    auto guide = Services().TryGet<TeacherWeb::Settings>();
    // The guide needs settings, the switch turned on and an address: with an address but
    // enableTeacherGuide false the result is false. The account pages need a host and nothing
    // else. This is decided once, at the start.
    bool isThere = of == Page::TeacherGuide ? guide && guide->enableTeacherGuide && !guide->teacherGuide.empty() : !Host(Services()).empty();
    object().SetActive(isThere);
}
DESCRIBE(ShownWithAddress, Component) { FIELDS(of) }
}
namespace Veltrix::AccountServices::TeacherWeb { DESCRIBE(Settings) { FIELDS(teacherGuide, enableTeacherGuide) } }
