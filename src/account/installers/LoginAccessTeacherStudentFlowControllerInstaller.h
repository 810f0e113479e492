#pragma once
#include "account/installers/Installers.h"

namespace Veltrix::AccountServices::Installers {
// The login that asks who comes. It takes the place of the scene's one-button login.
struct LoginAccessTeacherStudentFlowControllerInstaller : LoginAccessFlowController { void InstallBindings(Container& container) override; };
}
