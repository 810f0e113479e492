#pragma once
#include "engine/drawing/Canvas.h"
#include "engine/objects/Component.h"
#include "engine/base/Events.h"
#include "engine/base/Numbers.h"
#include "engine/drawing/Text.h"

// Widgets are scene objects below a ScreenLayer, drawn after all cameras. Siblings draw in order, later in front.

// A plane of the screen, in units of its own: so many of them make the screen's width.
// One below another is drawn in its place there, or by itself if its order is higher.
class ScreenLayer : public Component {
    DESCRIBED(ScreenLayer)
public:
    int order = 0;                                         // higher ones in front
    float referenceWidth = 768;
    float referenceHeight = 640;                           // at least so many of them fit from bottom to top
    float scaleFactor = 1;
    float PixelsPerUnit() const;
    Vector2 Size() const;                                  // in its units
};

// A widget's place: a share of its parent's rectangle, and offsets from there. Units count upward from the lower left.
class WidgetRect : public Component {
    DESCRIBED(WidgetRect)
public:
    Vector2 anchorMin, anchorMax{1, 1};                    // 0 to 1 in the parent
    Vector2 offsetMin, offsetMax;                          // of the lower left and the upper right corner
    Vector2 pivot{0.5f, 0.5f};                             // what scales and turns stay with

    Rect Area() const;                                     // in the layer's units, scales included
    Rect Pixels() const;                                   // on the screen, from its lower left
    void SetSize(Vector2 size);                            // around the pivot
    void SetPlace(Vector2 at);                             // of the pivot, from the anchors' middle
    Event<> Changed;
    void LateFrame() override;
private:
    Rect last;
};

// Fades or blocks all below it
class Group : public Component {
    DESCRIBED(Group)
public:
    float alpha = 1;
    bool interactable = true, takesPresses = true;
};

// The base of all that is drawn or pressed
class Widget : public Component {
    DESCRIBED(Widget)
public:
    bool takesPresses = false;                             // the front one under the pointer takes the press
    virtual void DrawWidget(Canvas&, Rect /*pixels from the upper left*/, float /*alpha*/) {}
    virtual void PressBegan(Vector2) {}                    // pixels from the lower left
    virtual void Dragged(Vector2) {}
    virtual void PressEnded(Vector2, bool /*inside: a click*/) {}
    virtual void WheelTurned(float) {}
    virtual bool TakesDrags() const { return false; }      // else the scroll view around it does
    Rect Pixels() const;
    float Alpha() const;                                   // of its groups
    bool CanBePressed() const;                             // no group forbids it
    float PixelsPerUnit() const;
};

// Code can send a press to another object
void SendPress(SceneObject& widget);
void SendRelease(SceneObject& widget);

class ImageWidget : public Widget {
    DESCRIBED(ImageWidget)
public:
    std::shared_ptr<Picture> picture;
    Colour colour;
    float fill = 1;                                        // from the left
    bool keepsRatio = false;
    float slice = 0;                                       // a border of this share is not stretched: panels
    std::string PictureName() const { return picture ? picture->name : ""; }
    void DrawWidget(Canvas&, Rect, float) override;
};

class TextWidget : public Widget {
    DESCRIBED(TextWidget)
public:
    std::string text;
    Colour colour{0.18f, 0.165f, 0.23f, 1};
    std::shared_ptr<WidgetFont> font;
    float fontSize = 28;
    bool bold = false, fits = false, wraps = true;         // fits: shrinks into its box
    Anchor anchor = Anchor::MiddleCentre;
    float ChosenSize() const;
    int Lines() const;
    float PreferredWidth() const;
    void DrawWidget(Canvas&, Rect, float) override;
    struct Kept;
private:
    const Kept& Layout() const;
    mutable std::shared_ptr<Kept> kept;
};

// A method that a scene file has called at some moment: when a button is clicked, when a spinner begins
struct SceneCall { Ref<SceneObject> object; std::string method; std::optional<int> value; };
void CallAll(std::vector<SceneCall> calls, const Object* from);

class Button : public Widget {
    DESCRIBED(Button)
public:
    Button() { takesPresses = true; }
    std::vector<SceneCall> calls;                          // set in the scene file
    Event<> Clicked;                                       // Clicked.Clear() spares those above
    Event<> Pressed;                                       // it takes its present size for its usual one: who swings it stops
    bool interactable = true;
    void Click();
    void PressBegan(Vector2) override;
    void PressEnded(Vector2, bool) override;
private:
    Vector3 size{1, 1, 1};
    bool isDown = false;
};

class ToggleGroup;
class Toggle : public Widget {
    DESCRIBED(Toggle)
public:
    Toggle() { takesPresses = true; }
    Ref<SceneObject> mark;                                 // shown while it is on
    Ref<ToggleGroup> group;
    Event<bool> Changed;
    bool IsSet() const { return isSet; }
    void Set(bool on);                                     // a different value raises the event, the same does not
    void SetSilently(bool on);
    void Created() override;
    void Destroyed() override;
    void PressEnded(Vector2, bool) override;
private:
    friend class ToggleGroup;
    void Show(bool on);
    bool isSet = false;
};
// At most one of its toggles is on
class ToggleGroup : public Component {
    DESCRIBED(ToggleGroup)
public:
    bool mayBeOff = false;
    bool AnyOn() const;
    void Join(Toggle& t);
    void Leave(Toggle& t);
    std::vector<Ref<Toggle>> toggles;
};

class Slider : public Widget {
    DESCRIBED(Slider)
public:
    Slider() { takesPresses = true; }
    float least = 0, most = 1;
    bool wholeNumbers = false;
    Ref<SceneObject> handle, filling;
    Event<float> Changed;
    float Value() const { return value; }
    void SetValue(float v);
    void SetSilently(float v);
    void Created() override;
    void PressBegan(Vector2 at) override { Dragged(at); }
    void Dragged(Vector2 at) override;
    bool TakesDrags() const override { return true; }
private:
    void Show();
    float value = 0;
};

// On a tablet the on-screen keyboard comes and goes with the focus
enum class ScreenKeyboard { None, Visible, Done, Hidden };             // None: a desktop
class TextField : public Widget {
    DESCRIBED(TextField)
public:
    TextField() { takesPresses = true; }
    Ref<TextWidget> label;
    std::string placeholder;
    int limit = 0;                                         // characters; 0: none
    bool hidden = false;                                   // a password
    bool interactable = true;
    Event<const std::string&> Changed, Ended;
    const std::string& Text() const { return text; }
    void SetText(std::string to);                          // a different one raises the event
    void SetSilently(std::string to);
    bool HasFocus() const;
    void Focus();
    void LoseFocus();
    ScreenKeyboard Keyboard() const;                       // Done: the child ended by the keyboard's own key
    void HideKeyboard();
    void Start() override;
    void Frame() override;
    void Disabled() override;
    void PressEnded(Vector2, bool) override;
private:
    void Show();
    Ref<SceneObject> caret;                                // an object of its own: NAME + " Input Caret"
    std::string text;
    bool isDone = false;
};

class ScrollView : public Widget {
    DESCRIBED(ScrollView)
public:
    ScrollView() { takesPresses = true; }
    Ref<WidgetRect> content;
    bool across = false, upright = true;
    int steps = 0;                                         // 0: anywhere
    Vector2 velocity;                                      // units a second
    Vector2 Position() const;                              // 0 to 1 from the lower left
    void SetPosition(Vector2 p);
    void PressBegan(Vector2) override;
    void Dragged(Vector2) override;
    void PressEnded(Vector2, bool) override;
    void WheelTurned(float by) override;
    bool TakesDrags() const override { return true; }
    void Frame() override;
private:
    void MoveBy(Vector2 units);
    Vector2 Room() const;
    Vector2 last;
    bool held = false;
};

// Lays its children out in rows, from the upper left on
class Grid : public Component {
    DESCRIBED(Grid)
public:
    int columns = 1;
    Vector2 cell{0, 60}, spacing;                          // a width of 0: as wide as there is room
    float top = 0, bottom = 0;                             // room before the first row and after the last
    float side = 0;                                        // and beside them
    bool growsDown = false;                                // its own height is that of its rows
    void LayOut();
    void LateFrame() override { LayOut(); }
};

// Ready motions: a new one stops the old one, and both end with the object
void Punch(SceneObject& o, float by = 0.2f, float seconds = 0.3f);
void FadeTo(Group& g, float alpha, float seconds = 0.25f);

namespace Widgets {
    void Open();
    // Whether a widget takes the press that begins in this frame: what lies behind must not have it too
    bool Took(int finger);
    bool Took();                                           // the mouse's
}
