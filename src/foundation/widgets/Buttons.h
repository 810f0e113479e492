#pragma once
#include "engine/base/Routine.h"
#include "engine/widgets/Widget.h"

namespace Veltrix::AccountServices::Utilities {
// Clicks that follow too soon are dropped
inline void WhenClicked(const Ref<Button>& button, const Object* owner, float pause, std::function<void()> act) { button->Clicked.Add(owner, Throttle(pause, std::move(act))); }

// Springs when it is tapped
class ButtonPunchScale : public Component {
    DESCRIBED(ButtonPunchScale)
public:
    Ref<Button> button;                                    // else the one on the same object
    float scaleBump = 0.3f, duration = 0.4f;
    int vibrato = 2;                                       // swings
    float elasticity = 1;                                  // how far it swings back
    void Start() override;
private:
    Routine Swing(Vector3 size);
    RoutineHandle swinging;
    Vector3 size;
};
// Another picture while it can't be pressed, or a paler one
class ButtonLook : public Component {
    DESCRIBED(ButtonLook)
public:
    std::shared_ptr<Picture> off;
    void Start() override;
    void LateFrame() override;
private:
    std::shared_ptr<Picture> on;
};
// Has to be held. Let go too early, it drains as slowly as it was filled.
class TimedButton : public Widget {
    DESCRIBED(TimedButton)
public:
    TimedButton() { takesPresses = true; }
    Event<TimedButton&> TimerStart, TimerEnd, TimerReset;
    Ref<ImageWidget> background;                           // fills up
    bool resetOnEnd = false;
    float duration = 1;
    void Frame() override;
    void PressBegan(Vector2) override;
    void PressEnded(Vector2, bool) override;
    bool TakesDrags() const override { return true; }      // a finger that trembles goes on holding
private:
    float elapsed = 0;
    bool pointerDown = false, fired = false;
};
namespace FullScreenToggle {
// Hides itself where there is no full screen to switch
class FullScreenToggle : public Component {
    DESCRIBED(FullScreenToggle)
public:
    static constexpr bool IsSupported = false;
    Ref<Button> button;
    std::vector<Ref<WidgetRect>> corners;                  // turned about in full screen
    Ref<SceneObject> hint;
    bool hintEnabled = false;
    void Start() override { if (!IsSupported) object().SetActive(false); }
    void OnClick();
private:
    Routine TurnCorners();
    bool isFullScreen = false;
};
}
namespace Quit {
struct AppQuitButtonController : Component {
    Ref<Button> button;
    void Start() override;
};
}
}
