/*
 * Turns what the device or a test tells about fingers, mouse, keys and text into one picture per
 * frame, which the getters of Input return unchanged until the next. Most calls just queue their
 * news; Frame takes it from the queues at the start of a tick, and Pointer, after physics, tells
 * the scene object under the pointer. The first finger down and the mouse share that pointer, and
 * the finger also acts as the left button. Nothing here locks, so news has to come in on the
 * thread that runs the frames.
 */
#include "engine/Input.h"
#include "engine/Engine.h"
#include "engine/ObjectCare.h"
#include "engine/Physics.h"
#include "engine/PointerTaker.h"
#include "engine/Screen.h"
#include <deque>
#include <map>

// What was told since the last frame waits here: a tap shorter than a frame still begins in one and ends in the next
namespace {
// Stays in the map after it is lifted, so its number finds the last position again.
struct Finger {
    enum class News { Press, Move, Lift, Cancel };
    std::deque<std::pair<News, Vector2>> news;
    Touch touch;
    Vector2 now;                                           // where it is; the touch keeps the position last told
    bool down = false;
};
struct Button {
    std::deque<bool> news;
    bool held = false, wentDown = false, wentUp = false;
    // Takes one piece of news a frame. A press and release told together give wentDown in this
    // frame and wentUp in the next; two quick clicks take four frames.
    void Frame()
    {
        wentDown = wentUp = false;
        if (news.empty()) return;
        bool now = news.front();
        news.pop_front();
        // A key that repeats while it is held sends more presses; they don't count as going down
        // again.
        wentDown = now && !held;
        wentUp = !now && held;
        held = now;
    }
};
std::map<int, Finger> fingers;
std::vector<Touch> touches;
std::map<Key, Button> keys;
// touchButton gets no news of its own: PointerFrame derives it from the touches.
Button mouse[2], touchButton;
Vector2 mouseAt, pointer;
int pointerFinger = -1;
float wheel, wheelNews;
std::string typed, typedNews;
std::function<bool()> taker;
Ref<SceneObject> pressed;

// Small children's fingers tremble: a touch has moved only from 2 pixels at 160 dots per inch on
float Tremble() { return 2 * Screen::DotsPerInch() / 160; }

// Adds one touch at most for a finger in a frame. Moves told together shrink to the last one,
// while a press or a lift ends the frame for this finger and leaves the rest waiting.
void FingerFrame(int id, Finger& f)
{
    using News = Finger::News;
    bool moved = false;
    while (!f.news.empty()) {
        auto [news, at] = f.news.front();
        if (news == News::Press) {
            if (f.down) return;                            // its end was told in this frame; the new press waits
            f.news.pop_front();
            f.down = true;
            f.now = at;
            f.touch = {id, at, TouchPhase::Began};
            touches.push_back(f.touch);
            return;
        }
        f.news.pop_front();
        // Moves or lifts of a finger that isn't down are dropped, such as those after a cancel or
        // a Reset.
        if (!f.down) continue;
        f.now = at;
        if (news == News::Move) { moved = true; continue; }
        f.down = false;
        // A tap that trembles ends where it began: at 320 dots per inch the limit is 4 pixels, so
        // a press at 100 lifted at 103 ends at 100.
        if (Distance(at, f.touch.position) >= Tremble()) f.touch.position = at;
        f.touch.phase = news == News::Lift ? TouchPhase::Ended : TouchPhase::Cancelled;
        touches.push_back(f.touch);
        return;
    }
    if (!f.down) return;
    // Measured from the position last told, not from the last frame, so that slow movement adds
    // up: with a limit of 4, 3 pixels rest, and 3 more make 6 and move.
    bool far = moved && Distance(f.now, f.touch.position) >= Tremble();
    if (far) f.touch.position = f.now;
    f.touch.phase = far ? TouchPhase::Moved : TouchPhase::Resting;
    touches.push_back(f.touch);
}
void PointerFrame()
{
    for (auto& b : mouse) b.Frame();
    bool held = false;
    for (auto& t : touches) {
        // Of two that begin in the same frame the lower number wins, as touches follow the order
        // of the map. One that comes down while another leads doesn't take over when that one
        // lifts; it has to press anew.
        if (pointerFinger < 0 && t.phase == TouchPhase::Began) pointerFinger = t.finger;
        if (t.finger != pointerFinger) continue;
        pointer = t.position;
        held = t.phase != TouchPhase::Ended && t.phase != TouchPhase::Cancelled;
    }
    // Both compare with the last frame, so held must be overwritten after them.
    touchButton.wentDown = held && !touchButton.held;
    touchButton.wentUp = !held && touchButton.held;
    touchButton.held = held;
    if (!held) pointerFinger = -1;
}
void Frame()
{
    // Fingers come before PointerFrame, which reads the touches they leave here.
    touches.clear();
    for (auto& [id, f] : fingers) FingerFrame(id, f);
    for (auto& [key, b] : keys) b.Frame();
    PointerFrame();
    // Emptied while it is read, so each turn of the wheel counts in one frame.
    wheel = std::exchange(wheelNews, 0);
    typed = std::exchange(typedNews, "");
}

template<class F> void TellObject(SceneObject* o, F hook, uint32_t bit = ~0u)
{
    if (!o) return;
    auto& all = o->Components();
    // The size is read anew each time, since a hook may add components; whether one runs is asked
    // just before its call.
    for (size_t i = 0; i < all.size(); ++i)
        if (auto* c = all[i]; ObjectCare::Runs(*c) && ObjectCare::HasHook(*c, HookBits(bit))) ObjectCare::Call(*c, [&] { hook(*c); });
}
void Pointer()
{
    bool mouseIsHeld = mouse[0].held || mouse[0].wentUp, touching = touchButton.held || touchButton.wentUp;
    if (taker && taker()) return;                          // a widget has it
    bool looks = touching ? touchButton.held : true;       // a finger is over something only while it is down
    auto hit = looks ? Physics::Pick(pointer) : std::nullopt;
    SceneObject* under = hit ? &hit->collider->object() : nullptr;
    if (Input::ButtonWentDown()) { pressed = under; TellObject(under, [](Component& c) { c.PointerDown(); }); }
    if (under && (!touching || touchButton.held || mouseIsHeld)) TellObject(under, [](Component& c) { c.PointerOver(); }, HasPointerOver);
    // Goes to the object that was pressed, wherever the pointer is now. If the press hit nothing,
    // nobody hears of the release.
    if (Input::ButtonWentUp()) { TellObject(pressed.get(), [](Component& c) { c.PointerUp(); }); pressed = nullptr; }
}
}

// Asked in each frame; while it says yes, scene objects hear nothing of the pointer. Reset leaves
// it in place.
void SetPointerTaker(std::function<bool()> f) { taker = std::move(f); }

namespace Input {
const std::vector<Touch>& Touches() { return touches; }
Vector2 PointerPosition() { return pointer; }
static Button& Of(MouseButton b) { return mouse[int(b)]; }
// A finger counts as the left button, so code written for the mouse works with touch.
bool ButtonHeld(MouseButton b) { return Of(b).held || (b == MouseButton::Left && touchButton.held); }
bool ButtonWentDown(MouseButton b) { return Of(b).wentDown || (b == MouseButton::Left && touchButton.wentDown); }
bool ButtonWentUp(MouseButton b) { return Of(b).wentUp || (b == MouseButton::Left && touchButton.wentUp); }
float Wheel() { return wheel; }
bool KeyHeld(Key k) { return keys[k].held; }
bool KeyWentDown(Key k) { return keys[k].wentDown; }
bool KeyWentUp(Key k) { return keys[k].wentUp; }
const std::string& Typed() { return typed; }

void PressFinger(int finger, Vector2 at) { fingers[finger].news.push_back({Finger::News::Press, at}); }
void MoveFinger(int finger, Vector2 to) { fingers[finger].news.push_back({Finger::News::Move, to}); }
void LiftFinger(int finger, bool cancelled)
{
    auto& f = fingers[finger];
    // A lift has no position of its own: it takes that of the last news still waiting, else where
    // the finger is.
    Vector2 at = f.news.empty() ? f.now : f.news.back().second;
    f.news.push_back({cancelled ? Finger::News::Cancel : Finger::News::Lift, at});
}
// Not queued, unlike the buttons: the new position shows at once, even within a frame.
void MoveMouse(Vector2 to) { mouseAt = pointer = to; }
void PressMouse(MouseButton b) { Of(b).news.push_back(true); }
void LiftMouse(MouseButton b) { Of(b).news.push_back(false); }
void TurnWheel(float by) { wheelNews += by; }
void PressKey(Key k) { keys[k].news.push_back(true); }
void LiftKey(Key k) { keys[k].news.push_back(false); }
void Type(std::string text) { typedNews += text; }

void Open()
{
    Engine::AddPart(Engine::Place::Input, Frame);
    // This place comes after the physics steps, so Pick finds bodies where this tick has put them.
    Engine::AddPart(Engine::Place::Pointer, Pointer);
    Engine::AddPart(Engine::Place::Reset, Reset);
}
void Reset()
{
    // Forgets fingers that are still down, too; their further moves are ignored until a new press.
    fingers.clear();
    touches.clear();
    keys.clear();
    for (auto& b : mouse) b = {};
    touchButton = {};
    mouseAt = pointer = {};
    pointerFinger = -1;
    wheel = wheelNews = 0;
    typed.clear(); typedNews.clear();
    pressed = nullptr;
}
}
