#include "family/login/menu/AuthenticationDialogs.h"

namespace Tamboro::Family::Login {
using Veltrix::AccountServices::UserDialog::UserDialog, Veltrix::AccountServices::UserDialog::UserDialogProvider;
DESCRIBE(AuthenticationChoicesDialog, UserDialog) { FIELDS(loginButton, signupButton, skipButton, overlayButton) }
DESCRIBE(AuthenticationBenefitsDialog, UserDialog) { FIELDS(loginButton, signUpButton, skipButton, overlayButton) }
DESCRIBE(AuthenticationChoicesDialogProvider, UserDialogProvider) {}
DESCRIBE(AuthenticationBenefitsDialogProvider, UserDialogProvider) {}
}
