#pragma once
#include "family/screens/ScreenController.h"

namespace Tamboro::Family {
class LoadingScreenView : public nimbal::ViewSystem::View {
    DESCRIBED(LoadingScreenView)
public:
    Ref<View> spinner;
};
// Shown by its scene; whoever leads on to another screen completes it
class LoadingScreenViewController : public ScreenControllerOf<LoadingScreenView> {
protected:
    void LaunchScreen(const AnyData&) override {}
};
}
