#pragma once
#include "family/hub/GameProfileScreenController.h"

namespace Tamboro::Family {
// The parents' area: behind the gate a family chooses who plays. Who has no account yet comes to the login menu.
class TamboroFamilyProfileMenuController : public Component {
    DESCRIBED(TamboroFamilyProfileMenuController)
public:
    Ref<GameProfiles::GameProfileScreenController> gameProfileScreen;
    Ref<SceneObject> accountArea;                          // for parents who have passed the gate
    void Start() override;
    void Paused(bool paused) override { if (paused && accountArea) accountArea->SetActive(false); }        // a child may have the tablet next
private:
    void Play();
    void AfterParentGate();
    Task<> Leave();
    void GateClosed();
    Task<> LaunchProfileMenu();
    bool IsFamily() const;                                 // a parent is logged in
    Ref<TamboroFamilyManager> manager;
    bool leaves = false;
};
}
