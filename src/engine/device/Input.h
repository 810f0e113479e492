#pragma once
#include "engine/base/Numbers.h"
#include <string>
#include <vector>

enum class TouchPhase { Began, Moved, Resting, Ended, Cancelled };
struct Touch {
    int finger = 0;                                        // its id, from 0
    Vector2 position;                                      // pixels from the bottom left
    TouchPhase phase = TouchPhase::Began;
};
enum class MouseButton { Left, Right };
enum class Key {
    Escape, Return, KeypadEnter, Space, Left, Right, Up, Down, Backspace, Delete, Tab, Home, End,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z
};

// What fingers, mouse and keys do in this frame
namespace Input {
    const std::vector<Touch>& Touches();                   // in a fixed order; an ended one is still listed in the frame in which it ends

    // The mouse, or the first touch, which also counts as the left button. A mouse never appears as a touch.
    Vector2 PointerPosition();
    bool ButtonHeld(MouseButton b = MouseButton::Left);
    bool ButtonWentDown(MouseButton b = MouseButton::Left);
    bool ButtonWentUp(MouseButton b = MouseButton::Left);
    float Wheel();

    bool KeyHeld(Key k);
    bool KeyWentDown(Key k);
    bool KeyWentUp(Key k);
    const std::string& Typed();                            // text typed in this frame

    // What the system, a test or a script tells; it counts from the next frame on
    void PressFinger(int finger, Vector2 at);
    void MoveFinger(int finger, Vector2 to);
    void LiftFinger(int finger, bool cancelled = false);
    void MoveMouse(Vector2 to);
    void PressMouse(MouseButton b = MouseButton::Left);
    void LiftMouse(MouseButton b = MouseButton::Left);
    void TurnWheel(float by);
    void PressKey(Key k);
    void LiftKey(Key k);
    void Type(std::string text);

    void Open();
    void Reset();
}
