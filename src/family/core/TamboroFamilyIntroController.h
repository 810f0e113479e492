#pragma once
#include "family/screens/LoadingScreenViewController.h"

namespace Tamboro::Family {
// Where the family's game begins: as soon as its services are ready, it leads on
class TamboroFamilyIntroController : public Component {
    DESCRIBED(TamboroFamilyIntroController)
public:
    Ref<ScreenController> loadingScreen;
    void Start() override;
protected:
    virtual void GoToGameOrAppsHub();
    Ref<TamboroFamilyManager> manager;
private:
    Task<> Initialize();
};
}
