#pragma once
#include "family/dialogs/ParentGateView.h"
#include "family/screens/ScreenController.h"

namespace Tamboro::Family {
struct ParentGateScreenLaunchData : ScreenLaunchData {
    explicit ParentGateScreenLaunchData(bool showCloseButton) : ShowCloseButton(showCloseButton) {}
    const bool ShowCloseButton;
};
// The gate of colours and shapes as a screen: complete when somebody has passed. Its cross leads to the game.
class ParentGateController : public ScreenControllerOf<ParentGateView> {
public:
    void Destroyed() override;
protected:
    void LaunchScreen(const AnyData& data) override;
private:
    Subscriptions listening;
};
}
