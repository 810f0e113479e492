#pragma once

namespace Tamboro::Family {
// How the screen may turn once the family's menus give way to the game
struct OrientationSettings {
    enum class ScreenOrientation { Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight, AutoRotation };
    bool forceOrientationOnIntroFlowComplete = true;
    ScreenOrientation screenOrientation = ScreenOrientation::AutoRotation;
    bool autorotateToLandscapeLeftAllowed = true, autorotateToLandscapeRightAllowed = true, autorotateToPortraitAllowed = false, autorotateToPortraitUpsideDownAllowed = false;
    void Apply() const;
};
}
