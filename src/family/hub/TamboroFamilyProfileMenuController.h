#pragma once
#include "framework/views/View.h"

namespace Tamboro::Family {
class TamboroFamilyManager;
// The parents' area: behind the gate a page, from which the way leads back to the game
class TamboroFamilyProfileMenuController : public Component {
    DESCRIBED(TamboroFamilyProfileMenuController)
public:
    Ref<nimbal::ViewSystem::View> page;
    void Start() override;
    void Play();                                           // its button
private:
    void AfterParentGate();
    Ref<TamboroFamilyManager> manager;
    bool leaves = false;
};
}
