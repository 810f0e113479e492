/*
 * Places, draws and presses the widgets on the screen. Rectangles are worked out through the
 * ancestors up to a ScreenLayer, in units that count upward, and then turned into pixels.
 * Widgets::Open registers an overlay that walks the layers from back to front with DrawTree, and
 * Pointer, which finds the front widget by the reverse walk in FrontAt. Pointer sends that widget
 * its press, drags and release, and keeps pressed, focused and otherFinger in statics from frame
 * to frame. The controls turn these calls into events, and routines swing or fade objects over
 * several frames.
 */
#include "engine/widgets/Widget.h"
#include "engine/base/Clock.h"
#include "engine/Engine.h"
#include "engine/device/Input.h"
#include "engine/device/PointerTaker.h"
#include "engine/base/Routine.h"
#include "engine/objects/SceneObject.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/TextLayout.h"
#include "engine/content/Types.h"
#include "engine/base/Unicode.h"
#include <SDL.h>
#include <algorithm>

// ---- where widgets are --------------------------------------------------------------------------
// A screen that lies is low: its units shrink until 5 of them stand upright for each 6 of the reference, or menus would not fit
float ScreenLayer::PixelsPerUnit() const { return std::min(float(Screen::Width()) / referenceWidth, float(Screen::Height()) / referenceHeight) * scaleFactor; }
// One side is often longer than its reference: 1536 by 1024 pixels with 768 by 640 give min(2,
// 1.6) = 1.6 pixels a unit, so the size is 960 by 640.
Vector2 ScreenLayer::Size() const { return Vector2{float(Screen::Width()), float(Screen::Height())} / PixelsPerUnit(); }

// Works the place out afresh at each call, by recursion through the ancestors, so a change above
// shows at once. Objects that have neither a WidgetRect nor a ScreenLayer are passed over.
Rect WidgetRect::Area() const
{
    Rect p;
    auto* above = object().Parent();
    while (above && !above->Get<WidgetRect>() && !above->Get<ScreenLayer>()) above = above->Parent();
    // Where an ancestor has both, its WidgetRect counts and not the whole layer.
    if (auto* r = above ? above->Get<WidgetRect>() : nullptr) p = r->Area();
    else if (auto* l = above ? above->Get<ScreenLayer>() : nullptr) { auto s = l->Size(); p = {0, 0, s.x, s.y}; }
    // With a parent at x 100 and 200 wide, both anchors at 0.5 and offsets of -30 and 30, left is
    // 170 and right 230.
    float left = p.x + p.width * anchorMin.x + offsetMin.x, right = p.x + p.width * anchorMax.x + offsetMax.x;
    float low = p.y + p.height * anchorMin.y + offsetMin.y, high = p.y + p.height * anchorMax.y + offsetMax.y;
    auto scale = object().LocalScale(), moved = object().LocalPosition();          // by animators
    float width = (right - left) * scale.x, height = (high - low) * scale.y;
    // The scale leaves the pivot where it is: a width of 100 scaled by 0.5 frees 50 units, and a
    // pivot of 0.5 puts 25 of them on the left, a pivot of 0 none.
    return {left + (right - left - width) * pivot.x + moved.x, low + (high - low - height) * pivot.y + moved.y, width, height};
}
Rect WidgetRect::Pixels() const
{
    auto* layer = object().Above<ScreenLayer>();
    // Without a layer above, a unit counts as one pixel.
    float k = layer ? layer->PixelsPerUnit() : 1;
    auto a = Area();
    return {a.x * k, a.y * k, a.width * k, a.height * k};
}
void WidgetRect::SetSize(Vector2 size)
{
    // Compares with the offsets alone, so between spread anchors the size is what is added to the
    // parent's share. Offsets of -50 and 50 set to 60 around a pivot of 0.5 become -30 and 30.
    Vector2 grows = size - (offsetMax - offsetMin);
    offsetMin -= Vector2{grows.x * pivot.x, grows.y * pivot.y};
    offsetMax = offsetMin + size;
}
void WidgetRect::SetPlace(Vector2 at)
{
    Vector2 size = offsetMax - offsetMin;
    offsetMin = at - Vector2{size.x * pivot.x, size.y * pivot.y};
    offsetMax = offsetMin + size;
}
void WidgetRect::LateFrame()
{
    // Looks once a frame, so several moves within a frame raise one event, and so does a change
    // that came from a parent.
    auto now = Area();
    if (now == last) return;
    // Stored before the event, or a listener that fails or moves things would be measured against
    // the old place.
    last = now;
    Changed.FireSafely();
}
void Grid::LayOut()
{
    auto* own = object().Get<WidgetRect>();
    // Below one column the divisions further down would have no meaning.
    if (!own || columns < 1) return;
    // An own width of 210 with sides of 5, a spacing of 10 and 2 columns leaves (210 - 10 - 10) /
    // 2 = 95 for each cell.
    float width = cell.x > 0 ? cell.x : (own->Area().width - 2 * side - spacing.x * float(columns - 1)) / float(columns);
    int n = 0;
    // Inactive children take no cell: those after them move up.
    for (auto* child : object().Children()) if (auto* r = child->Get<WidgetRect>(); r && child->IsActive()) {
        // y is negative because the cells hang from the upper left corner. With 3 columns, the
        // child with n = 4 stands in column 1 of row 1.
        Vector2 at{side + float(n % columns) * (width + spacing.x), -top - float(n / columns) * (cell.y + spacing.y)};
        r->anchorMin = r->anchorMax = {0, 1};
        r->offsetMin = {at.x, at.y - cell.y};
        r->offsetMax = {at.x + width, at.y};
        ++n;
    }
    // The upper edge stays and the lower one moves. The division rounds up, so 7 children in 3
    // columns make 3 rows; with cells of 60 and a spacing of 10 these take 3 * 70 - 10 = 200, as
    // no spacing follows the last row.
    if (growsDown) own->offsetMin.y = own->offsetMax.y - top - bottom - float((n + columns - 1) / columns) * (cell.y + spacing.y) + spacing.y;
}
Rect Widget::Pixels() const { auto* r = object().Get<WidgetRect>(); return r ? r->Pixels() : Rect{}; }
float Widget::PixelsPerUnit() const { auto* l = object().Above<ScreenLayer>(); return l ? l->PixelsPerUnit() : 1; }
bool Widget::CanBePressed() const
{
    // One group that blocks or is invisible is enough, at whatever height, also above the widget's
    // layer.
    for (auto* o = &object(); o; o = o->Parent()) if (auto* g = o->Get<Group>(); g && (!g->interactable || g->alpha <= 0)) return false;
    return true;
}

// ---- drawing and pressing all of them ---------------------------------------------------------------
// A layer below another one is part of it, unless its order lifts it out
static bool StandsAlone(const ScreenLayer& l)
{
    auto* parent = l.object().Parent();
    // The search starts at the parent, so that the layer does not find itself. An equal order
    // still counts as part of the layer around it.
    auto* around = parent ? parent->Above<ScreenLayer>() : nullptr;
    return !around || l.order > around->order;
}
// Both tree walks ask this of each child, so that a layer lifted out is met once, through
// Layers(), and not a second time in its parent's tree.
static bool IsInPlace(const SceneObject& o)
{
    auto* l = o.Get<ScreenLayer>();
    return !l || (l->IsOn() && !StandsAlone(*l));
}
static bool IsSeen(const ScreenLayer& l)
{
    // A layer that is off also hides those lifted out of it, which DrawTree would not reach from
    // above.
    for (auto* o = &l.object(); o; o = o->Parent()) if (auto* around = o->Get<ScreenLayer>(); around && !around->IsOn()) return false;
    return true;
}
static std::vector<ScreenLayer*> Layers()
{
    std::vector<ScreenLayer*> all;
    for (auto* l : FindAll<ScreenLayer>()) if (IsSeen(*l) && StandsAlone(*l)) all.push_back(l);
    // Back to front. The sort is stable, so layers of equal order do not change places from frame
    // to frame.
    std::ranges::stable_sort(all, {}, &ScreenLayer::order);
    return all;
}
static float AlphaOf(const SceneObject* o)                  // of its groups and those above
{
    float a = 1;
    for (; o; o = o->Parent()) if (auto* g = o->Get<Group>()) a *= g->alpha;
    return a;
}
float Widget::Alpha() const { return AlphaOf(&object()); }
static void DrawTree(Canvas& canvas, const SceneObject& o, float alpha)
{
    // An object's own widgets are drawn before its children, which therefore stand in front.
    // FrontAt has to go through the same order backwards, or a press would reach something other
    // than what is seen.
    if (!o.IsActiveInTree()) return;
    if (auto* g = o.Get<Group>()) alpha *= g->alpha;
    if (alpha <= 0) return;
    for (auto* c : o.Components()) if (auto* w = dynamic_cast<Widget*>(c); w && w->IsActive()) {
        auto p = w->Pixels();
        // On whole pixels: between them, all would be blurred
        float left = std::round(p.x), top = std::round(canvas.size.y - p.y - p.height);
        // The edges are rounded, not the width, so neighbours meet without a gap: from 10.4 with a
        // width of 20.4 it runs from 10 to 31, and the next one, at 30.8, begins at 31. The canvas
        // counts y downward, hence the subtraction.
        w->DrawWidget(canvas, {left, top, std::round(p.x + p.width) - left, std::round(canvas.size.y - p.y) - top}, alpha);
    }
    auto* view = o.Get<ScrollView>();                      // shows of its content what fits
    auto before = canvas.clip;
    if (view) { auto p = view->Pixels(); canvas.Clip(Rect{p.x, canvas.size.y - p.y - p.height, p.width, p.height}); }
    for (auto* child : o.Children()) if (IsInPlace(*child)) DrawTree(canvas, *child, alpha);
    // Put back, or the siblings drawn next would be cut to this view as well.
    if (view) canvas.SetClip(before);
}
static bool LetsThrough(const SceneObject& o)               // what is not seen takes no touch
{
    auto* g = o.Get<Group>();
    return !g || (g->takesPresses && g->alpha > 0);
}
static Widget* FrontAt(const SceneObject& o, Vector2 at)
{
    if (!o.IsActiveInTree()) return nullptr;
    if (!LetsThrough(o)) return nullptr;
    auto* view = o.Get<ScrollView>();
    // Content that has been scrolled out of the view takes no press, just as it is not drawn.
    // Other parents do not limit their children like this.
    if (!view || view->Pixels().Contains(at)) for (size_t i = o.Children().size(); i-- > 0;) if (auto& c = *o.Children()[i]; IsInPlace(c)) if (auto* w = FrontAt(c, at)) return w;
    for (size_t i = o.Components().size(); i-- > 0;) if (auto* w = dynamic_cast<Widget*>(o.Components()[i]); w && w->IsActive() && w->takesPresses && w->Pixels().Contains(at)) return w;
    return nullptr;
}
static Widget* FrontAt(Vector2 at)
{
    auto layers = Layers();
    for (size_t i = layers.size(); i-- > 0;) {
        bool isReached = true;
        // The walk down begins at the layer's own object, so the groups above it have to be asked
        // here.
        for (auto* o = layers[i]->object().Parent(); o; o = o->Parent()) isReached = isReached && LetsThrough(*o);
        if (auto* w = isReached ? FrontAt(layers[i]->object(), at) : nullptr) return w;
    }
    return nullptr;
}
// The widget that has the present press, from its beginning to its end, and the text field that
// gets the typing. There is one of each for all layers.
static Ref<Widget> pressed, focused;
static Vector2 pressedAt;
// A sixteenth of an inch: 10 pixels at 160 dots per inch, 20 at 320.
static bool AreApart(Vector2 a, Vector2 b) { return Distance(a, b) >= 10 * Screen::DotsPerInch() / 160; }
static bool WentFar(Vector2 at) { return AreApart(at, pressedAt); }
// A list is scrolled from its buttons too, also from blocked ones: the finger that goes far enough has left the button
static void HandToScrollView(Vector2 at)
{
    if (pressed->TakesDrags() || !WentFar(at)) return;
    auto* view = pressed->object().Above<ScrollView>();
    if (!view || !view->IsActive() || !view->CanBePressed()) return;
    // Ends without a click, so a button gets its size back and does nothing.
    pressed->PressEnded(at, false);
    pressed = view;
    // Begins where the finger came down, not where it is now: the Dragged that follows in Pointer
    // then moves the content by the whole way, and it stays under the finger.
    view->PressBegan(pressedAt);
}
static std::vector<int> fingersTaken;
static bool buttonTaken = false;
static void NotePresses()                                  // before a press can close the dialog that takes it
{
    fingersTaken.clear();
    // FrontAt does not ask whether a widget is blocked, so a disabled button or a panel that takes
    // presses also keeps the touch from what lies behind.
    for (auto& t : Input::Touches()) if (t.phase == TouchPhase::Began && FrontAt(t.position)) fingersTaken.push_back(t.finger);
    buttonTaken = Input::ButtonWentDown() && FrontAt(Input::PointerPosition());
}
bool Widgets::Took(int finger) { return std::ranges::find(fingersTaken, finger) != fingersTaken.end(); }
bool Widgets::Took() { return buttonTaken; }
// The pointer; or while a palm holds it, on a game or resting on a widget, the finger that then comes down on a widget
static Vector2 restsAt;
static float restsSince = 0;
struct Press { Vector2 at; bool began, held, ended, cancelled, isPointers; };
static std::optional<int> otherFinger;
// A slider, or a button that has to be held, stays with its finger however still that lies
static bool MayOthersPress()
{
    // With nothing pressed, a first other finger may come at once; a further one has to wait until
    // the present press has rested for 0.6 seconds.
    if (!pressed) return !otherFinger || Now() - restsSince > 0.6f;
    // A scroll view takes drags too but may be left, since a palm at rest on a list does not
    // scroll it.
    return Now() - restsSince > 0.6f && (!pressed->TakesDrags() || dynamic_cast<ScrollView*>(pressed.get()));
}
// On a panel a finger presses nothing: a palm lies on it with several
static bool IsPressable(Vector2 at)
{
    auto* w = FrontAt(at);
    return w && !dynamic_cast<ImageWidget*>(w);
}
static Press PressOfNow()
{
    auto& touches = Input::Touches();
    auto comesDown = [](auto& t) { return t.phase == TouchPhase::Began && IsPressable(t.position); };
    // In the frame in which the button goes down, the touch that begins may be the pointer's own,
    // so none is taken over then.
    if (MayOthersPress() && Input::ButtonHeld() && !Input::ButtonWentDown())
        if (auto t = std::ranges::find_if(touches, comesDown); t != touches.end()) {
            otherFinger = t->finger;
            // Cleared before the call, so whatever the widget sets off finds no press under way.
            if (auto was = std::exchange(pressed, nullptr)) was->PressEnded(restsAt, false);
        }
    if (otherFinger) if (auto t = std::ranges::find(touches, *otherFinger, &Touch::finger); t != touches.end()) {
        bool isOver = t->phase == TouchPhase::Ended || t->phase == TouchPhase::Cancelled;
        // Forgotten in the frame in which it ends, while the result still reports that end. From
        // the next frame on the pointer counts again.
        if (isOver) otherFinger.reset();
        return {t->position, t->phase == TouchPhase::Began, !isOver, isOver, t->phase == TouchPhase::Cancelled, false};
    }
    // A finger no longer in the list is given up, or the pointer would stay locked out.
    otherFinger.reset();
    // A cancel of any touch counts for the pointer, and a release in the same frame then makes no
    // click.
    bool cancelled = std::ranges::any_of(touches, [](auto& t) { return t.phase == TouchPhase::Cancelled; });
    return {Input::PointerPosition(), Input::ButtonWentDown(), Input::ButtonHeld(), Input::ButtonWentUp(), cancelled, true};
}
static bool Pointer()
{
    // Has to come first: PressOfNow and the calls below can already change which widgets are in
    // front.
    NotePresses();
    auto press = PressOfNow();
    Vector2 at = press.at;
    if (press.began) {
        // A blocked widget is kept as well, though it gets no PressBegan: it still takes the
        // press, and the list around it can be scrolled from it.
        pressed = FrontAt(at);
        pressedAt = at;
        if (focused && focused != pressed) if (auto* field = dynamic_cast<TextField*>(focused.get())) field->LoseFocus();
        if (pressed && pressed->CanBePressed()) pressed->PressBegan(at);
    }
    // Measured from where the rest began, not from the last frame, so a slow drift adds up and in
    // the end starts the time anew.
    if (press.began || AreApart(at, restsAt)) {
        restsAt = at;
        restsSince = Now();
    }
    // Noted before the release below clears pressed, so the frame of the release still belongs to
    // the widget.
    bool took = pressed && press.isPointers;
    if (pressed && press.held && !press.began) {
        HandToScrollView(at);
        if (pressed->CanBePressed()) pressed->Dragged(at);
    }
    if (pressed && press.ended) {                          // one that was blocked or hidden meanwhile ends without a click
        auto was = std::exchange(pressed, nullptr);
        // A finger that went far still clicks if it is over the same widget at the end, as on a
        // wide button.
        was->PressEnded(at, !press.cancelled && was->IsActive() && was->CanBePressed() && (!WentFar(at) || FrontAt(at) == was));
    }
    if (Input::Wheel() != 0) if (auto* w = FrontAt(Input::PointerPosition())) { w->WheelTurned(Input::Wheel()); took = true; }
    return took;
}
// Goes straight to the widget, past FrontAt, the groups and the shared pressed. A Button needs
// this call before SendRelease, for it ignores a release without a press.
void SendPress(SceneObject& o) { if (auto* w = o.Get<Widget>()) w->PressBegan(w->Pixels().Centre()); }
void SendRelease(SceneObject& o) { if (auto* w = o.Get<Widget>()) w->PressEnded(w->Pixels().Centre(), true); }
void Widgets::Open()
{
    // Static, so a second Open adds no second overlay. DrawTree starts at the layer's object and
    // therefore has to be given the alpha of the groups above it.
    static auto drawing = Drawing::AddOverlay(0, [](Canvas& canvas) { for (auto* l : Layers()) DrawTree(canvas, l->object(), AlphaOf(l->object().Parent())); });
    SetPointerTaker(Pointer, [](int finger) { return Took(finger); });
}

// ---- pictures and texts -----------------------------------------------------------------------------
static void Stretch(Canvas& canvas, Picture& p, Rect r, Rect part, Colour c)
{
    // Leaves out empty parts, such as the middle of a panel that is no wider than its two borders.
    if (r.width <= 0 || r.height <= 0) return;
    Vector2 corners[4] = {{r.x, r.y}, {r.x + r.width, r.y}, {r.x + r.width, r.y + r.height}, {r.x, r.y + r.height}};
    canvas.Quad(p, corners, part, c);
}
void ImageWidget::DrawWidget(Canvas& canvas, Rect r, float alpha)
{
    Colour c = colour.WithAlpha(colour.a * alpha);
    if (!picture) { if (c.a > 0) canvas.Box({r.x, r.y, r.width * fill, r.height}, c); return; }
    float w = float(picture->Width()), h = float(picture->Height());
    if (keepsRatio) {
        // A picture of 50 by 50 in 200 by 100 pixels gets k = min(4, 2) = 2 and stands 100 by 100
        // in the middle, 50 from the left.
        float k = std::min(r.width / w, r.height / h);
        r = {r.x + (r.width - w * k) / 2, r.y + (r.height - h * k) / 2, w * k, h * k};
    }
    // The fill cuts the place and the picture by the same share, so the picture is uncovered and
    // not squeezed.
    if (slice <= 0) return Stretch(canvas, *picture, {r.x, r.y, r.width * fill, r.height}, {0, 0, fill, 1}, c);
    // The limit of half the width and height keeps opposite corners from overlapping: a picture 64
    // wide with a slice of 0.25 at 2 pixels a unit has borders of 32 pixels, but 20 in a panel 40
    // high. sy is the share of the height that makes the border as many picture pixels high as it
    // is wide.
    float border = std::min({w * slice * PixelsPerUnit(), r.width / 2, r.height / 2}), sy = slice * w / h;
    // v falls from 1 to 0 while y grows, because the picture is counted from below and the canvas
    // from above.
    float x[] = {0, border, r.width - border, r.width}, y[] = {0, border, r.height - border, r.height}, u[] = {0, slice, 1 - slice, 1}, v[] = {1, 1 - sy, sy, 0};
    for (int j = 0; j < 3; ++j) for (int i = 0; i < 3; ++i)
        Stretch(canvas, *picture, {r.x + x[i], r.y + y[j], x[i + 1] - x[i], y[j + 1] - y[j]}, {u[i], v[j + 1], u[i + 1] - u[i], v[j] - v[j + 1]}, c);
}
// The last layout, with the values it was made from. Layout compares these to save measuring the
// text again in each frame.
struct TextWidget::Kept {
    std::string text;
    Vector2 box;
    float wanted;
    bool bold, fits, wraps;
    float size;
    TextLayout lines;
};
// The reference holds until a later call finds a changed value and replaces kept.
const TextWidget::Kept& TextWidget::Layout() const
{
    float k = PixelsPerUnit();
    auto p = Pixels();
    Vector2 box = Vector2{p.width, p.height} / k;
    if (kept && kept->text == text && kept->box == box && kept->wanted == fontSize && kept->bold == bold && kept->fits == fits && kept->wraps == wraps) return *kept;
    kept = std::make_shared<Kept>(Kept{text, box, fontSize, bold, fits, wraps, fontSize, {}});
    auto face = font ? font->face : Fonts::House();
    // Each try is 8 percent smaller: 28, 25.76, 23.7 and so on. The width goes in as a multiple of
    // the size, so a box of 280 at size 28 holds 10.
    for (;; kept->size *= 0.92f) {
        kept->lines = TextLayout::Of(text, face, bold, kept->size, 1, wraps && box.x > 0 ? box.x / kept->size : 0);
        auto& l = kept->lines;
        // Without fits the first try stands. Below 6 the search stops even if the text is still
        // too big, or an empty box would keep it going for ever. The factor 1.001 forgives
        // rounding.
        if (!fits || kept->size < 6 || (!l.breaksWords && l.width * kept->size <= box.x * 1.001f && l.height * kept->size <= box.y * 1.001f)) return *kept;
    }
}
float TextWidget::ChosenSize() const { return Layout().size; }
int TextWidget::Lines() const { return int(Layout().lines.lines.size()); }
// Measured at the full fontSize and without regard to the box, so it can be asked before the box
// gets its width.
float TextWidget::PreferredWidth() const { return TextLayout::Of(text, font ? font->face : Fonts::House(), bold, fontSize).width * fontSize; }
void TextWidget::DrawWidget(Canvas& canvas, Rect r, float alpha)
{
    auto& l = Layout();
    float em = Fonts::SizeWritten(l.size * PixelsPerUnit());   // or it would not stand in the middle
    // Relies on anchors numbered row by row, three to a row: 5 is row 1 and column 2, so half of
    // the free height goes above the text and all of the free width to its left.
    float y = r.y + (r.height - l.lines.height * em) * float(int(anchor) / 3) / 2;
    auto face = font ? font->face : Fonts::House();
    for (auto& line : l.lines.lines) {
        float x = r.x + (r.width - line.width * em) * float(int(anchor) % 3) / 2;
        for (auto& p : line.pieces) {
            Colour c = p.colour.value_or(colour);
            // Smaller pieces are moved down so that all of a line end at the same lower edge.
            Fonts::Draw(canvas, face, p.bold, p.text, em * p.size, {x + p.x * em, y + (line.height - Fonts::LineHeight * p.size) * em}, c.WithAlpha(c.a * alpha));
        }
        y += line.height * em;
    }
}

// ---- buttons, toggles, sliders ------------------------------------------------------------------------
void Button::PressBegan(Vector2)
{
    if (!interactable) return;
    if (!std::exchange(isDown, true)) {
        // Comes before the size is read: PunchMotion listens here and puts the scale back, or a
        // size in mid-swing would be kept as the usual one.
        Pressed();
        size = object().LocalScale();
    }
    // Reckoned from the kept size, so a second press without a release does not shrink it further.
    object().SetLocalScale(size * 0.94f);
}
void Button::PressEnded(Vector2, bool inside)
{
    if (!std::exchange(isDown, false)) return;
    // Restored before the click, so a handler that punches the button starts from its full size.
    object().SetLocalScale(size);
    if (inside && interactable) Click();
}
// Takes the list by value, as a called method may change the list it came from.
void CallAll(std::vector<SceneCall> calls, const Object* from)
{
    for (auto& c : calls) {
        bool called = false;
        // The first component that has the method gets the call, the others do not. The components
        // are copied because the call may add or remove some.
        if (c.object) for (auto* k : std::vector(c.object->Components())) if (!called) called = c.value ? Call(*k, c.method, *c.value) : Call(*k, c.method);
        if (!called) Log::Error("the scene calls " + c.method + ", which nobody has", from);
    }
}
void Button::Click()
{
    CallAll(calls, this);
    Clicked.FireSafely();
}
// Brings the mark, and the others of the group, into line with the loaded isSet without raising
// events.
void Toggle::Created() { if (group) group->Join(*this); SetSilently(isSet); }
void Toggle::Destroyed() { if (group) group->Leave(*this); }
void Toggle::Show(bool on)
{
    isSet = on;
    if (mark) mark->SetActive(on);
}
void Toggle::SetSilently(bool on)
{
    Show(on);
    if (on && group) for (auto& t : group->toggles) if (t && t != this) t->Show(false);
}
void Toggle::Set(bool on)
{
    if (isSet == on) return;
    Show(on);
    // The others are off, and have raised their events, before this one's Changed(true).
    // Set(false) does not come back into this loop, and the copy allows handlers to change the
    // group.
    if (on && group) for (auto& t : std::vector(group->toggles)) if (t && t != this) t->Set(false);
    Changed(on);
}
void Toggle::PressEnded(Vector2, bool inside)
{
    // The toggle that is on cannot be pressed off unless the group allows none. Set(false) from
    // code is not held to that.
    if (inside && !(isSet && group && !group->mayBeOff)) Set(!isSet);
}
bool ToggleGroup::AnyOn() const { return std::ranges::any_of(toggles, [](auto& t) { return t && t->isSet; }); }
void ToggleGroup::Join(Toggle& t)
{
    t.group = this;
    // A toggle may have been joined by code before its Created does so again.
    if (std::ranges::find(toggles, Ref<Toggle>(&t)) == toggles.end()) toggles.push_back(&t);
}
void ToggleGroup::Leave(Toggle& t) { std::erase(toggles, Ref<Toggle>(&t)); }

void Slider::Created() { SetSilently(value); }
void Slider::Show()
{
    // With an empty range the share is 0 instead of a division by zero. From 0 to 10, a value of 4
    // gives 0.4.
    float share = most > least ? (value - least) / (most - least) : 0;
    if (auto* r = handle ? handle->Get<WidgetRect>() : nullptr) { r->anchorMin.x = r->anchorMax.x = share; }
    if (auto* r = filling ? filling->Get<WidgetRect>() : nullptr) r->anchorMax.x = share;
}
void Slider::SetSilently(float v)
{
    // Rounded first and clamped after, so the value stays in range even if a limit is not whole.
    // least must not be above most, as std::clamp requires.
    value = std::clamp(wholeNumbers ? std::round(v) : v, least, most);
    Show();
}
void Slider::SetValue(float v)
{
    float was = value;
    SetSilently(v);
    // Compared after rounding and clamping, so a drag within one whole step raises nothing.
    if (value != was) Changed(value);
}
void Slider::Dragged(Vector2 at)
{
    auto p = Pixels();
    if (p.width > 0) SetValue(least + (most - least) * Clamp01((at.x - p.x) / p.width));
}

// ---- text field -----------------------------------------------------------------------------------------
void TextField::Start()
{
    if (label) {
        caret = new SceneObject(object().Name() + " Input Caret", &label->object());
        auto* r = caret->Add<WidgetRect>();
        r->anchorMin = {0.5f, 0.5f};
        r->anchorMax = {0.5f, 0.5f};
        caret->Add<ImageWidget>()->colour = label->colour;
        caret->SetActive(false);
    }
    Show();
}
bool TextField::HasFocus() const { return focused == this; }
void TextField::Focus()
{
    if (!interactable || HasFocus()) return;
    // The other field raises its Ended before this one has the focus.
    if (auto* other = dynamic_cast<TextField*>(focused.get())) other->LoseFocus();
    focused = this;
    isDone = false;
    if (SDL_HasScreenKeyboardSupport()) SDL_StartTextInput();
}
ScreenKeyboard TextField::Keyboard() const
{
    if (!SDL_HasScreenKeyboardSupport()) return ScreenKeyboard::None;
    if (HasFocus() && SDL_IsScreenKeyboardShown(SDL_GetKeyboardFocus())) return ScreenKeyboard::Visible;
    // isDone outlives the loss of focus and is cleared by the next Focus, so Done can still be
    // read afterwards.
    return isDone ? ScreenKeyboard::Done : ScreenKeyboard::Hidden;
}
void TextField::HideKeyboard() { if (SDL_HasScreenKeyboardSupport()) SDL_StopTextInput(); }
void TextField::LoseFocus()
{
    if (!HasFocus()) return;
    // Cleared first: Show then brings back the placeholder, and a handler of Ended that calls this
    // again returns at once.
    focused = nullptr;
    HideKeyboard();
    Show();
    Ended(text);
}
void TextField::Disabled() { LoseFocus(); }
void TextField::SetSilently(std::string to)
{
    if (limit > 0) to = Unicode::Cut(to, 0, size_t(limit));
    text = std::move(to);
    Show();
}
void TextField::SetText(std::string to)
{
    auto was = text;
    SetSilently(std::move(to));
    // Compared after the cut, so typing beyond the limit raises no event.
    if (text != was) Changed(text);
}
void TextField::PressEnded(Vector2, bool inside) { if (inside) Focus(); }
void TextField::Frame()
{
    if (!HasFocus()) { if (caret) caret->SetActive(false); return; }
    auto edited = text;
    if (!Input::Typed().empty()) edited += Input::Typed();
    // The maximum keeps an empty text at 0, where an unsigned length less 1 would wrap round to a
    // huge number.
    if (Input::KeyWentDown(Key::Backspace)) edited = Unicode::Cut(edited, 0, std::max<size_t>(1, Unicode::Length(edited)) - 1);
    if (edited != text) SetText(edited);
    if (caret) caret->SetActive(std::fmod(Now(), 1.f) < 0.6f);
    // Set before LoseFocus, so a handler of Ended already sees Done. Escape ends the typing too,
    // but keeps the text and does not count as done.
    isDone = Input::KeyWentDown(Key::Return) || Input::KeyWentDown(Key::KeypadEnter);
    if (isDone || Input::KeyWentDown(Key::Escape)) LoseFocus();
    else Show();
}
void TextField::Show()
{
    if (!label) return;
    bool empty = text.empty() && !HasFocus();
    std::string dots;
    if (hidden) for (size_t i = Unicode::Length(text); i > 0; --i) dots += "•";
    label->text = empty ? placeholder : hidden ? dots : text;
    label->colour.a = empty ? 0.5f : 1;
    if (auto* r = caret ? caret->Get<WidgetRect>() : nullptr) {
        float size = label->ChosenSize();                  // a long text may have shrunk, or broken into lines
        auto lines = TextLayout::Of(label->text, label->font ? label->font->face : Fonts::House(), label->bold, size, 1, label->wraps ? label->Pixels().width / label->PixelsPerUnit() / size : 0);
        // The caret stands behind the last line. Three lines of height 1.2 at size 20 put that
        // line's middle (3.6 - 1.2) * 20 / 2 = 24 units below the middle of the text.
        float half = lines.lines.back().width * size / 2, below = (lines.height - lines.lines.back().height) * size / 2;
        int column = int(label->anchor) % 3;
        // Counted from the label's left edge, middle or right edge, to 2 units past the end of the
        // text.
        float at = column == 0 ? half * 2 + 2 : column == 1 ? half + 2 : 2;
        // Text from right to left ends on the left: in the middle column half + 2 becomes -half -
        // 2.
        if (Unicode::IsRightToLeft(label->text)) at -= half * 2 + 4;
        r->anchorMin.x = r->anchorMax.x = float(column) / 2;
        r->offsetMin = {at - 1.5f, -below - size * 0.6f};
        r->offsetMax = {at + 1.5f, -below + size * 0.6f};
    }
}

// ---- scroll view -------------------------------------------------------------------------------------------
Vector2 ScrollView::Room() const                           // how far the content can go
{
    auto* own = object().Get<WidgetRect>();
    if (!own || !content) return {};
    auto a = own->Area(), c = content->Area();
    return {std::max(0.f, c.width - a.width), std::max(0.f, c.height - a.height)};
}
Vector2 ScrollView::Position() const
{
    auto* own = object().Get<WidgetRect>();
    auto room = Room();
    if (!own || !content) return {};
    auto a = own->Area(), c = content->Area();
    // Not clamped: content pulled past its end gives less than 0 or more than 1, which Frame uses
    // to bring it back. With a room of 600 and the content 150 below the view's lower edge, it is
    // 0.25.
    return {room.x > 0 ? (a.x - c.x) / room.x : 0, room.y > 0 ? (a.y - c.y) / room.y : 0};
}
void ScrollView::MoveBy(Vector2 by)
{
    if (!content) return;
    if (!across) by.x = 0;
    if (!upright) by.y = 0;
    // Both offsets move alike, so the content keeps its size.
    content->offsetMin += by;
    content->offsetMax += by;
}
void ScrollView::SetPosition(Vector2 p)
{
    auto now = Position(), room = Room();
    // 5 steps make stops at each quarter: 0.3 becomes round(1.2) / 4 = 0.25.
    if (steps > 1) p = {std::round(p.x * float(steps - 1)) / float(steps - 1), std::round(p.y * float(steps - 1)) / float(steps - 1)};
    // The content goes against the position: from 0.25 to 1 with a room of 600 it moves down by
    // 450, and its top comes into view.
    MoveBy({(now.x - Clamp01(p.x)) * room.x, (now.y - Clamp01(p.y)) * room.y});
}
void ScrollView::PressBegan(Vector2 at) { held = true; last = at; velocity = {}; }
void ScrollView::Dragged(Vector2 at)
{
    Vector2 by = (at - last) / PixelsPerUnit();
    last = at;
    MoveBy(by);
    // Half old and half new, so one uneven frame does not decide how fast the content slides on.
    // 10 units in 0.02 seconds add 250 to half of the former velocity.
    if (FrameDuration() > 0) velocity = velocity * 0.5f + by * (0.5f / FrameDuration());
}
void ScrollView::PressEnded(Vector2, bool) { held = false; }
void ScrollView::WheelTurned(float by) { MoveBy({0, -by * 40}); }
void ScrollView::Frame()
{
    if (held || !content) return;
    // Slides on only above 5 units a second, as 25 is the square of that.
    if (velocity.SquaredLength() > 25) MoveBy(velocity * FrameDuration());
    velocity *= 0.93f;
    auto p = Position();
    Vector2 inside{Clamp01(p.x), Clamp01(p.y)}, room = Room();
    // Waits until the slide is slower than 50 units a second, so a quick swipe can pass several
    // steps.
    if (steps > 1 && velocity.SquaredLength() < 2500) inside = {std::round(inside.x * float(steps - 1)) / float(steps - 1), std::round(inside.y * float(steps - 1)) / float(steps - 1)};
    // Covers a fifth of the remaining way in each frame: 100 units too far become 80, then 64.
    // Between the ends and without steps nothing is left to cover.
    MoveBy({(p.x - inside.x) * room.x * 0.2f, (p.y - inside.y) * room.y * 0.2f});
}

// ---- ready motions -------------------------------------------------------------------------------------------
struct ReadyMotion : Component {
    RoutineHandle now;
    Vector3 size;
    Routine Punch(float by, float seconds)
    {
        for (float t = 0; t < 1; t += FrameDuration() / seconds) {
            // One and a half waves that die away: with by = 0.2 the first peak, at t = 1/6, is
            // about 1.17 times the size.
            object().SetLocalScale(size * (1 + by * std::sin(t * Pi * 3) * (1 - t)));
            co_yield Pause::Frame();
        }
        // The last frame seldom falls on t = 1, so the exact size is set at the end.
        object().SetLocalScale(size);
    }
    Routine Fade(float to, float seconds)
    {
        auto* g = object().Get<Group>();
        // Starts from the present alpha, so a fade that replaces another goes on without a jump.
        for (float from = g->alpha, t = 0; t < 1; t += FrameDuration() / seconds) { g->alpha = Lerp(from, to, t); co_yield Pause::Frame(); }
        g->alpha = to;
    }
};
struct PunchMotion : ReadyMotion {
    void Created() override { if (auto* b = object().Get<Button>()) b->Pressed.Add(this, [this] { Rest(); }); }
    void Rest() { if (now.IsRunning()) { now.Stop(); object().SetLocalScale(size); } }
};
// A type of its own, so that a fade and a punch on one object each have their own handle and do
// not stop each other.
struct FadeMotion : ReadyMotion {};
void Punch(SceneObject& o, float by, float seconds)
{
    auto* m = o.GetOrAdd<PunchMotion>();
    // Before the scale is read, or a punch during a punch would take the swung size for the usual
    // one and the object would slowly grow or shrink.
    m->Rest();
    m->size = o.LocalScale();
    m->now = m->Begin(m->Punch(by, seconds));
}
void FadeTo(Group& g, float alpha, float seconds)
{
    auto* m = g.object().GetOrAdd<FadeMotion>();
    m->now.Stop();
    // The least duration keeps Fade from dividing by zero when it should be immediate.
    m->now = m->Begin(m->Fade(alpha, std::max(seconds, 0.001f)));
}

DESCRIBE(ScreenLayer, Component) { FIELDS(order, referenceWidth, referenceHeight, scaleFactor) }
DESCRIBE(WidgetRect, Component) { FIELDS(anchorMin, anchorMax, offsetMin, offsetMax, pivot) }
DESCRIBE(Grid, Component) { FIELDS(columns, cell, spacing, top, bottom, side, growsDown) METHOD(LayOut) }
DESCRIBE(Group, Component) { FIELDS(alpha, interactable, takesPresses) }
DESCRIBE(Widget, Component) { FIELDS(takesPresses) }
DESCRIBE(ImageWidget, Widget) { FIELDS(picture, colour, fill, keepsRatio, slice) }
DESCRIBE(TextWidget, Widget) { FIELDS(text, colour, font, fontSize, bold, fits, wraps, anchor) }
DESCRIBE(SceneCall) { FIELDS(object, method, value) }
DESCRIBE(Button, Widget) { FIELDS(calls, interactable) METHOD(Click) }
DESCRIBE(Toggle, Widget) { FIELDS(mark, group, isSet) METHOD(Set) }
DESCRIBE(ToggleGroup, Component) { FIELDS(mayBeOff) }
DESCRIBE(Slider, Widget) { FIELDS(least, most, wholeNumbers, handle, filling, value) PROPERTY(Value, SetValue) }
DESCRIBE(TextField, Widget) { FIELDS(label, placeholder, limit, hidden, interactable, text) PROPERTY(Text, SetText) }
DESCRIBE(ScrollView, Widget) { FIELDS(content, across, upright, steps, velocity) PROPERTY(Position, SetPosition) }
