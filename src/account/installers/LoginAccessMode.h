#pragma once
#include "account/installers/Installers.h"
#include "shell/layers/AccountContracts.h"

namespace Veltrix::AccountServices::Installers {
struct ProfileManagerScriptableInstaller;

// Which login a build offers: "Full", "Teachers" or "Offline". Its file's name tells it.
struct LoginAccessMode : ::Settings {
    SceneFieldUtility::SceneField defaultStartScene;
    std::shared_ptr<LoginAccessFlowController> defaultStartSceneController;
    std::shared_ptr<ProfileManagerScriptableInstaller> defaultProfileManagerInstaller;
    Login::Controllers::UserType firstUserType = Login::Controllers::UserType::Teacher;        // who logs in, until somebody says otherwise
    const SceneFieldUtility::SceneField& DefaultStartScene() const { return defaultStartScene; }
    const std::shared_ptr<LoginAccessFlowController>& DefaultStartSceneController() const { return defaultStartSceneController; }
    const std::shared_ptr<ProfileManagerScriptableInstaller>& DefaultProfileManagerInstaller() const { return defaultProfileManagerInstaller; }
};
}
