#pragma once
#include "family/hub/GameProfileScreenController.h"

namespace Tamboro::Family {
// The parents' area: behind the gate a family chooses who plays. Who has no account yet finds a page to log in.
class TamboroFamilyProfileMenuController : public Component {
    DESCRIBED(TamboroFamilyProfileMenuController)
public:
    Ref<nimbal::ViewSystem::View> page;
    Ref<GameProfiles::GameProfileScreenController> gameProfileScreen;
    Ref<SceneObject> accountArea;                          // for parents who have passed the gate
    void Start() override;
    void Play();                                           // these two are buttons
    void LogIn();
private:
    void AfterParentGate();
    void GateClosed();
    Task<> LaunchProfileMenu();
    Task<> LogInByPage();
    bool IsFamily() const;                                 // a parent is logged in
    Ref<TamboroFamilyManager> manager;
    bool leaves = false;
};
}
