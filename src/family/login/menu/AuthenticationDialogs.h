#pragma once
#include "engine/widgets/Widget.h"
#include "family/dialogs/UserChoiceDialogExtension.h"
#include "menus/dialogs/UserDialog.h"

namespace Tamboro::Family::Login {
enum class AuthenticationChoicesDialogResult { Login, Signup, Skip };
enum class AuthenticationBenefitsDialogResult { Login, SignUp, Skip };

// Three ways on, of which one has to be chosen: neither the back key nor a tap beside it closes the dialog
template<class T> class AuthenticationDialog : public Veltrix::AccountServices::UserDialog::UserDialog {
public:
    Ref<Button> loginButton, skipButton, overlayButton;
    const std::type_info& RequestType() const override { return typeid(T); }
protected:
    virtual Ref<Button> ButtonToSignUp() const = 0;
    void OnRequestSubscribed(const UserDialogSystem::DialogRequest&) override
    {
        overlayButton->interactable = false;
        int choice = 0;
        for (auto& button : {loginButton, ButtonToSignUp(), skipButton}) button->Clicked.Add(this, [this, choice = choice++] { Answer(T(choice)); });
    }
    void OnRequestDisposed() override { for (auto& button : {loginButton, ButtonToSignUp(), skipButton, overlayButton}) button->Clicked.Clear(); }
    void OnRequestEscaped() override {}
};
// How to go on without an account
class AuthenticationChoicesDialog : public AuthenticationDialog<AuthenticationChoicesDialogResult> {
    DESCRIBED(AuthenticationChoicesDialog)
public:
    Ref<Button> signupButton;
protected:
    Ref<Button> ButtonToSignUp() const override { return signupButton; }
};
// What an account is good for, told to those who wanted none
class AuthenticationBenefitsDialog : public AuthenticationDialog<AuthenticationBenefitsDialogResult> {
    DESCRIBED(AuthenticationBenefitsDialog)
public:
    Ref<Button> signUpButton;
protected:
    Ref<Button> ButtonToSignUp() const override { return signUpButton; }
};
struct AuthenticationChoicesDialogProvider : Veltrix::AccountServices::UserDialog::UserDialogProvider { const std::type_info& RequestType() const override { return typeid(AuthenticationChoicesDialogResult); } };
struct AuthenticationBenefitsDialogProvider : Veltrix::AccountServices::UserDialog::UserDialogProvider { const std::type_info& RequestType() const override { return typeid(AuthenticationBenefitsDialogResult); } };

namespace AuthenticationChoicesDialogExtension {
    inline Task<AuthenticationChoicesDialogResult> RequestAuthenticationChoices(UserDialogSystem::AnyManager manager, CancellationToken token = {})
    {
        return UserDialogSystem::Request<AuthenticationChoicesDialogResult>(std::move(manager), {}, std::move(token));
    }
}
namespace AuthenticationBenefitsDialogExtension {
    inline Task<AuthenticationBenefitsDialogResult> RequestAuthenticationBenefits(UserDialogSystem::AnyManager manager, CancellationToken token = {})
    {
        return UserDialogSystem::Request<AuthenticationBenefitsDialogResult>(std::move(manager), {}, std::move(token));
    }
}
}
