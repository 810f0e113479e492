#include "engine/device/Input.h"
#include "engine/Engine.h"
#include "engine/objects/ObjectCare.h"
#include "engine/bodies/Physics.h"
#include "engine/device/PointerTaker.h"
#include "engine/drawing/Screen.h"
#include <deque>
#include <map>

// What was told since the last frame waits here: whatever is pressed and released between two frames is still pressed in one and released in the next
namespace {
struct Finger {
    enum class News { Press, Move, Lift, Cancel };
    std::deque<std::pair<News, Vector2>> news;
    Touch touch;                                           // keeps the position last told
    Vector2 now;                                           // where it is
    bool down = false;
};
struct Button {
    bool held = false, wentDown = false, wentUp = false;
    void Rest() { wentDown = wentUp = false; }
    bool HasTurned() const { return wentDown || wentUp; }
    void Turn(bool down)
    {
        wentDown = down && !held;
        wentUp = !down && held;
        held = down;
    }
};
struct KeyNews { Key key; bool down; };
struct MouseNews { Vector2 at; std::optional<MouseButton> button; bool down; };

std::map<int, Finger> fingers;
std::vector<Touch> touches;
std::map<Key, Button> keys;
std::deque<KeyNews> keyNews;
std::string typed, typedNews;

Button mouse[2], touchButton;
std::deque<MouseNews> mouseNews;
Vector2 mouseAt, pointer;
std::optional<int> leader, next;                           // the finger that leads the pointer
bool mouseLeads = false;                                   // it told something later than the last finger
float wheel = 0, wheelNews = 0;

std::function<bool()> taker;
std::function<bool(int)> fingerTaker;
Ref<SceneObject> pressed;
std::map<int, Ref<SceneObject>> pressedByOthers;           // than the leader

// ---- touches ------------------------------------------------------------------------------------
// Small children's fingers tremble: a touch has moved only from 2 pixels at 160 dots per inch on
float Tremble() { return 2 * Screen::DotsPerInch() / 160; }

bool Follow(Finger& f)                                     // tells whether the finger left the position last told
{
    if (Distance(f.now, f.touch.position) < Tremble()) return false;
    f.touch.position = f.now;
    return true;
}
// What the touch is in this frame; no phase if it is none
std::optional<TouchPhase> NextPhase(int id, Finger& f)
{
    using News = Finger::News;
    for (; !f.news.empty(); f.news.pop_front()) {
        auto [news, at] = f.news.front();
        if (news == News::Press && f.down) {               // its end was never told; the new press waits
            f.down = false;
            return TouchPhase::Cancelled;
        }
        if (news != News::Press && !f.down) continue;
        f.now = at;
        if (news == News::Move) continue;
        f.news.pop_front();
        f.down = news == News::Press;
        if (f.down) { f.touch = {id, at, TouchPhase::Began}; return TouchPhase::Began; }
        Follow(f);
        return news == News::Lift ? TouchPhase::Ended : TouchPhase::Cancelled;
    }
    if (!f.down) return std::nullopt;
    return Follow(f) ? TouchPhase::Moved : TouchPhase::Resting;
}
void TouchFrame()
{
    touches.clear();
    for (auto& [id, f] : fingers) if (auto phase = NextPhase(id, f)) {
        f.touch.phase = *phase;
        touches.push_back(f.touch);
    }
}

// ---- pointer ------------------------------------------------------------------------------------
void MouseFrame()
{
    for (auto& b : mouse) b.Rest();
    while (!mouseNews.empty()) {
        auto news = mouseNews.front();
        mouseNews.pop_front();
        pointer = news.at;
        mouseLeads = true;
        if (!news.button) continue;
        mouse[int(*news.button)].Turn(news.down);
        return;                                            // what follows waits: a press is where the mouse was
    }
}
// The first finger moves the pointer and is its left button, in the same frames as its touch. One that goes down as the first
// ends leads from the next frame on.
void LeaderFrame()
{
    touchButton.Rest();
    auto waiting = std::exchange(next, std::nullopt);
    bool isFree = !leader;
    for (auto& t : touches) {
        bool began = t.phase == TouchPhase::Began, over = t.phase == TouchPhase::Ended || t.phase == TouchPhase::Cancelled;
        if (isFree && !leader && (began || (t.finger == waiting && !over))) leader = t.finger;
        else if (began && !next) next = t.finger;
        if (t.finger != leader) continue;
        pointer = t.position;
        mouseLeads = false;
        touchButton.Turn(!over);
    }
    if (touchButton.wentUp) leader.reset(); else next.reset();
}
void KeyFrame()
{
    for (auto& [key, b] : keys) b.Rest();
    for (; !keyNews.empty() && !keys[keyNews.front().key].HasTurned(); keyNews.pop_front()) keys[keyNews.front().key].Turn(keyNews.front().down);
}
void Frame()
{
    TouchFrame();
    MouseFrame();
    LeaderFrame();
    KeyFrame();
    wheel = std::exchange(wheelNews, 0);
    typed = std::exchange(typedNews, "");
}

// ---- pointer hooks --------------------------------------------------------------------------------
void Tell(SceneObject* o, void (Component::*hook)())
{
    if (!o) return;
    auto& all = o->Components();
    for (size_t i = 0; i < all.size(); ++i) if (auto* c = all[i]; ObjectCare::Runs(*c)) ObjectCare::Call(*c, [&] { (c->*hook)(); });
}
// Other fingers press too, as if they led: the leader may be a palm that lies on the glass
void OtherFingers()
{
    auto tell = [](SceneObject* o, Vector2 at, void (Component::*hook)()) {
        auto kept = std::exchange(pointer, at);
        Tell(o, hook);
        pointer = kept;
    };
    for (auto& t : std::vector(touches)) {
        if (t.phase == TouchPhase::Began && t.finger != leader && t.finger != next && !(fingerTaker && fingerTaker(t.finger))) {
            auto hit = Physics::Pick(t.position);
            if (!hit) continue;
            pressedByOthers[t.finger] = &hit->collider->object();
            tell(pressedByOthers[t.finger].get(), t.position, &Component::PointerDown);
        } else if (t.phase == TouchPhase::Ended || t.phase == TouchPhase::Cancelled)
            if (auto was = pressedByOthers.extract(t.finger)) tell(was.mapped().get(), t.position, &Component::PointerUp);
    }
}
void Pointer()
{
    bool taken = taker && taker();
    bool isOver = mouseLeads || touchButton.held;          // a finger is over something only while it is down
    if (Input::ButtonWentDown()) pressed = nullptr;
    if (!taken && isOver) if (auto hit = Physics::Pick(pointer)) {
        Ref<SceneObject> under = &hit->collider->object();
        if (Input::ButtonWentDown()) {
            pressed = under;
            Tell(under.get(), &Component::PointerDown);
        }
        Tell(under.get(), &Component::PointerOver);
    }
    if (Input::ButtonWentUp()) Tell(std::exchange(pressed, nullptr).get(), &Component::PointerUp);
    OtherFingers();
}
}

void SetPointerTaker(std::function<bool()> f, std::function<bool(int)> finger)
{
    taker = std::move(f);
    fingerTaker = std::move(finger);
}

namespace Input {
const std::vector<Touch>& Touches() { return touches; }
Vector2 PointerPosition() { return pointer; }
static bool IsLeft(MouseButton b) { return b == MouseButton::Left; }
bool ButtonHeld(MouseButton b) { return mouse[int(b)].held || (IsLeft(b) && touchButton.held); }
bool ButtonWentDown(MouseButton b) { return mouse[int(b)].wentDown || (IsLeft(b) && touchButton.wentDown); }
bool ButtonWentUp(MouseButton b) { return mouse[int(b)].wentUp || (IsLeft(b) && touchButton.wentUp); }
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
    Vector2 at = f.news.empty() ? f.now : f.news.back().second;
    f.news.push_back({cancelled ? Finger::News::Cancel : Finger::News::Lift, at});
}
void MoveMouse(Vector2 to) { mouseNews.push_back({mouseAt = to, std::nullopt, false}); }
void PressMouse(MouseButton b) { mouseNews.push_back({mouseAt, b, true}); }
void LiftMouse(MouseButton b) { mouseNews.push_back({mouseAt, b, false}); }
void TurnWheel(float by) { wheelNews += by; }
void PressKey(Key k) { keyNews.push_back({k, true}); }
void LiftKey(Key k) { keyNews.push_back({k, false}); }
void Type(std::string text) { typedNews += text; }

void Open()
{
    Engine::AddPart(Engine::Place::Input, Frame);
    Engine::AddPart(Engine::Place::Pointer, Pointer);
    Engine::AddPart(Engine::Place::Reset, Reset);
}
void Reset()
{
    fingers.clear();
    touches.clear();
    keys.clear();
    keyNews.clear();
    typed.clear(); typedNews.clear();
    for (auto& b : mouse) b = {};
    touchButton = {};
    mouseNews.clear();
    mouseAt = pointer = {};
    leader = next = std::nullopt;
    mouseLeads = false;
    wheel = wheelNews = 0;
    pressed = nullptr;
    pressedByOthers.clear();
}
}
