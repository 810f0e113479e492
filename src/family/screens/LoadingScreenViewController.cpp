/*
 * Describes the loading screen's view, with its spinner, and its controller, which adds no fields.
 */
#include "family/screens/LoadingScreenViewController.h"
#include "engine/content/Types.h"

namespace Tamboro::Family {
DESCRIBE(LoadingScreenView, nimbal::ViewSystem::View) { FIELDS(spinner) }
DESCRIBE(LoadingScreenViewController, ScreenController) {}
}
