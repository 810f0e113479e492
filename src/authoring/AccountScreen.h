#pragma once
#include "backend/loginaccess/LoginAccessController.h"
#include "backend/oauth/OAuthStubs.h"
#include "backend/userbackend/BackendStubs.h"
#include "engine/widgets/Widget.h"

namespace Veltrix::Duvorov {
// A developer's screen on which a pupil and a teacher log in at a school server in memory
class AccountScreen : public Component {
    DESCRIBED(AccountScreen)
public:
    void Created() override;
    void Pupil() { Detach(Login("pupil")); }
    void Teacher() { Detach(Login("teacher")); }
    void LogOut() { Detach(Leave()); }
    void Join() { Detach(JoinClass()); }                   // with the code in the field
private:
    Task<> Login(std::string token);
    Task<> Leave();
    Task<> JoinClass();
    Task<> Tell(std::string news);                         // who is there, and the classes
    std::shared_ptr<Nimbal::Backend::UserBackend::Testing::BackendScriptableStub> school;
    Ref<TextWidget> greeting, classes;
    Ref<TextField> code;
    std::shared_ptr<Nimbal::Backend::UserBackend::Testing::AuthenticatorStub> who;
    std::shared_ptr<Nimbal::Backend::OAuth::OAuthManagerStub> oauth;
    std::shared_ptr<Nimbal::Backend::UserBackend::GroupServiceStub> groups;
    std::shared_ptr<Nimbal::LoginAccess::LoginAccessController> controller;
};
}
