/*
 * Puts the stored choice of orientations into effect: Apply first tells the screen which ones it
 * may turn to, then turns it unless rotation is automatic. With the defaults both landscapes are
 * allowed and no turn is made.
 */
#include "family/screens/OrientationSettings.h"
#include "engine/content/Types.h"
#include "engine/drawing/Screen.h"

namespace Tamboro::Family {
void OrientationSettings::Apply() const
{
    std::vector<Orientation> allowed;
    if (autorotateToLandscapeLeftAllowed) allowed.push_back(Orientation::LandscapeLeft);
    if (autorotateToLandscapeRightAllowed) allowed.push_back(Orientation::LandscapeRight);
    if (autorotateToPortraitAllowed) allowed.push_back(Orientation::Portrait);
    if (autorotateToPortraitUpsideDownAllowed) allowed.push_back(Orientation::PortraitUpsideDown);
    Screen::Allow(allowed);
    // The cast goes by number, so the first four values here must stand in the same order as those
    // of Orientation.
    if (screenOrientation != ScreenOrientation::AutoRotation) Screen::Turn(Orientation(screenOrientation));
}
DESCRIBE(OrientationSettings)
{
    FIELDS(forceOrientationOnIntroFlowComplete, screenOrientation, autorotateToLandscapeLeftAllowed, autorotateToLandscapeRightAllowed, autorotateToPortraitAllowed, autorotateToPortraitUpsideDownAllowed)
}
}
