#pragma once
#include "account/statusmenu/LoginAccessSimpleDialogView.h"
#include "framework/analytics/Analytics.h"

namespace Veltrix::AccountServices::TeacherWeb { struct Settings { std::string teacherGuide; bool enableTeacherGuide = false; }; }
// What the status menu's small dialogs do when they are answered
namespace Veltrix::AccountServices::StatusMenu::Controllers {
class SimpleDialogController : public Component {
    DESCRIBED(SimpleDialogController)
public:
    Ref<Views::LoginAccessSimpleDialogView> simpleDialogView;
    void Start() override;
protected:
    virtual void Validated() {}
    virtual void Hesitated() {}
    void Tell(const char* event);
    void Visit(const std::string& address);
private:
    std::shared_ptr<Analytics::IAnalytics> analytics;
};
class ApplicationQuitDialogController : public SimpleDialogController { DESCRIBED(ApplicationQuitDialogController) void Validated() override; };
class GoToAccountManagementLoginAccessDialogController : public SimpleDialogController { DESCRIBED(GoToAccountManagementLoginAccessDialogController) void Validated() override; };
class GoToClassManagementLoginAccessDialogController : public SimpleDialogController { DESCRIBED(GoToClassManagementLoginAccessDialogController) void Validated() override; };
class GoToTeacherGuideLoginAccessDialogController : public SimpleDialogController { DESCRIBED(GoToTeacherGuideLoginAccessDialogController) void Validated() override; };
// These two only note the answer: classes are changed on the website
class ChangeClassLoginAccessDialogController : public SimpleDialogController { DESCRIBED(ChangeClassLoginAccessDialogController) void Validated() override; void Hesitated() override; };
class JoinNewClassLoginAccessDialogController : public SimpleDialogController { DESCRIBED(JoinNewClassLoginAccessDialogController) void Validated() override; };

// A button that opens a page is there only where that page has an address
class ShownWithAddress : public Component {
    DESCRIBED(ShownWithAddress)
public:
    enum class Page { AccountSite, TeacherGuide };
    Page of = Page::AccountSite;
    void Start() override;
};
}
