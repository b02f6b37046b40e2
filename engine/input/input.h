// Input: touches, keys, typed text and tilt. A host (the window, the test driver) feeds events at any time; they are
// sampled once at the beginning of a frame, so that every reader of the frame sees the same.
//
// Nothing is lost when a finger or key goes down and up between two frames: what would hide an earlier change waits for
// the next frame. On the desktop the mouse is finger 0. An arrow key that goes down also swipes a finger across the
// middle of the screen, and left and right tilt the device for as long as they are held.
#pragma once
#include "engine/maths/vector.h"
#include "engine/reflect/enumeration.h"
#include <span>
#include <string>
#include <string_view>

namespace engine {

enum class TouchPhase { Began, Moved, Stationary, Ended, Cancelled };
ENUM(TouchPhase, Began, Moved, Stationary, Ended, Cancelled)

struct TouchEvent {
    int finger;
    Vector2 position; // pixels, y upwards
    TouchPhase phase; // Stationary is never fed
};

struct Touch {
    int finger;
    Vector2 position, delta; // delta: since the frame before
    TouchPhase phase;        // an ended or cancelled touch is there for one frame more
    bool IsOver() const { return phase == TouchPhase::Ended || phase == TouchPhase::Cancelled; }
};

// clang-format off
#define ENGINE_KEYS                                                                                                    \
    Escape, Enter, Tab, Space, Backspace, Delete, Left, Right, Up, Down, Home, End,                                    \
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,                                      \
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12
// clang-format on
enum class Key { ENGINE_KEYS }; // Escape is also the back key of a phone
ENUM(Key, ENGINE_KEYS)
inline constexpr int kKeyCount = int(Key::F12) + 1;

namespace Input {
// --- for readers
std::span<const Touch> Touches(); // in the order in which the fingers went down
bool WentDown(Key key);           // in this frame
bool IsDown(Key key);
bool WentUp(Key key);
void Consume(Key key);      // nobody after this hears that it went down
// In this frame, without control characters but for '\b': one taken back. While no text is edited, a window gives
// digits alone.
const std::string& Typed();
Vector3 Tilt();             // acceleration of the device in units of gravity; (0, -1, 0) when held upright
bool HasGyroscope();
void EnableGyroscope(bool enabled);
bool IsGyroscopeEnabled();

// --- for hosts; main thread
void Feed(TouchEvent event);
void Feed(Key key, bool down); // down again while it is held: a Backspace that repeats
void FeedText(std::string_view text);
void FeedTilt(Vector3 acceleration);
void SetEditing(bool editing); // a text is being edited: the arrow keys are its own and don't swipe
bool IsEditing();
void CancelTouches();          // the window has lost the fingers: each ends as cancelled, every key goes up
} // namespace Input

} // namespace engine
