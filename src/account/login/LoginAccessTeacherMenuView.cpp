#include "account/login/LoginAccessTeacherMenuView.h"
#include "engine/base/Container.h"
#include "engine/bodies/Physics.h"
#include "engine/content/Types.h"
#include "engine/objects/SceneObject.h"

namespace Veltrix::AccountServices::Login::Views {
using nimbal::ViewSystem::View;

void LoginAccessTeacherMenuView::Created() { Services().Bind(this); }      // for the flow, which its scene installs
void LoginAccessTeacherMenuView::Start()
{
    View::Start();
    if (loginButton) loginButton->m_TouchUp += [me = Ref(this)] { if (me) me->LoginClicked(); };
    if (cancelButton) cancelButton->Clicked.Add(this, [this] { CancelClicked(); });
    Show(false, false, true);                              // until it is known who is logged in
}
void LoginAccessTeacherMenuView::Show(bool login, bool cancel, bool busy)
{
    waiting.Stop();
    if (login && loginButton) loginButton->object().SetActive(true);       // whoever is still logged in never sees it
    if (auto* area = loginButton ? loginButton->object().Get<Collider>() : nullptr) area->SetOn(login);
    if (cancelButton) cancelButton->object().SetActive(cancel);
    if (spinner && spinner->Visible() != busy) spinner->SetVisible(busy);
}
void LoginAccessTeacherMenuView::LoginClicked()
{
    Show(false, false, true);
    waiting = Begin(Wait());
    onLoginClicked();
}
Routine LoginAccessTeacherMenuView::Wait()
{
    co_yield Pause::Time(2);
    Show(false, true, false);
}
void LoginAccessTeacherMenuView::CancelClicked()
{
    StartLogin();
    onCancelClicked();
}
DESCRIBE(LoginAccessTeacherMenuView, View) { FIELDS(loginButton, cancelButton, spinner) }
}
