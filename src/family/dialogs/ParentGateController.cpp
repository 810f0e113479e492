/*
 * Runs the parent gate as a screen: passing it completes the screen, and closing it sends the
 * player to the game.
 */
#include "family/dialogs/ParentGateController.h"
#include "family/core/TamboroFamilyManager.h"

namespace Tamboro::Family {
void ParentGateController::LaunchScreen(const AnyData& data)
{
    // A second launch would otherwise react twice to each event.
    listening.Clear();
    listening += Screen()->OnInstructionAchieved += [this] {
        listening.Clear();
        Complete();
    };
    listening += Screen()->OnClose += [this] { if (Manager) Detach(Manager->GoToGame()); };
    // The data must be a ParentGateScreenLaunchData; the cast to a reference throws for other
    // types.
    Screen()->ToggleCloseButton(dynamic_cast<ParentGateScreenLaunchData&>(*data).ShowCloseButton);
}
void ParentGateController::Destroyed()
{
    listening.End();
    ScreenController::Destroyed();
}
DESCRIBE(ParentGateController, ScreenController) {}
}
