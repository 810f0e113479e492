#pragma once
#include "account/backend/BackendBinders.h"
#include "engine/widgets/Widget.h"

// A developer is a whole school: no login page asks who comes
namespace Veltrix::AccountServices::Trial {
// Tells the stand-ins who logs in: the teacher, the parent, or the pupil whose turn it is
class TrialUsers : public Login::IUserTypeObserver {
public:
    TrialUsers(std::shared_ptr<Backend::OAuthManagerStub> loginPage, std::vector<std::string> pupils) : loginPage(std::move(loginPage)), pupils(std::move(pupils)) {}
    void OnUserType(Login::Controllers::UserType type) override;
    void NextPupil();
    const std::string& Pupil() const { return pupils[pupil]; }
private:
    void Tell();
    std::shared_ptr<Backend::OAuthManagerStub> loginPage;
    std::vector<std::string> pupils;                       // their tokens
    size_t pupil = 0;
    Login::Controllers::UserType type = Login::Controllers::UserType::Student;
};
// Two buttons in a corner of every scene
class TrialButtons : public Component {
    DESCRIBED(TrialButtons)
public:
    Ref<TextWidget> pupil;                                 // who logs in next
    void Start() override { ShowPupil(); }
    void NextPupil();
    void OtherTablet();                                    // on which the playing child wins a level
private:
    void ShowPupil();
};
}
