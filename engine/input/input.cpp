#include "engine/input/input.h"
#include "engine/app/frame.h"
#include "engine/app/session.h"
#include "engine/app/time.h"
#include "engine/device/device.h"
#include <algorithm>
#include <array>
#include <bitset>
#include <vector>

namespace engine {

namespace {
constexpr int kArrowFinger = 100; // far from those of hosts
// A click takes two frames. On a slow machine they would pile up and go on long after the player has stopped.
constexpr double kLongestWait = 0.5;

struct KeyEvent {
    Key key;
    bool down;
};

struct QueuedTouch : TouchEvent {
    double since; // Time::Real
};

struct InputState {
    std::vector<QueuedTouch> touchQueue;
    std::vector<KeyEvent> keyQueue;
    std::string textQueue;

    std::vector<Touch> touches;
    std::bitset<kKeyCount> down, wentDown, wentUp;
    std::string typed;
    Vector3 tilt{0, -1, 0};
    bool gyroscope = false;

    std::vector<Key> swipes; // arrow keys that wait for their swipe; the first is under way
    int swipeFrame = 0;
    bool isEditing = false;
};
Session<InputState> s_input;

// Moves of one finger are gathered; any other change that meets one of this frame has to wait, and all behind it.
void SampleTouches(InputState& in)
{
    std::erase_if(in.touches, [](auto& t) { return t.IsOver(); });
    for (auto& touch : in.touches) {
        touch.delta = {};
        touch.phase = TouchPhase::Stationary;
    }
    size_t kept = 0;
    for (size_t i = 0; i < in.touchQueue.size(); ++i) {
        QueuedTouch event = in.touchQueue[i];
        bool waits = std::any_of(in.touchQueue.begin(), in.touchQueue.begin() + kept,
                                 [&](auto& earlier) { return earlier.finger == event.finger; });
        auto touch =
            std::find_if(in.touches.begin(), in.touches.end(), [&](auto& t) { return t.finger == event.finger; });
        bool known = touch != in.touches.end();
        if (event.phase == TouchPhase::Began) {
            if (Time::Real() - event.since > kLongestWait) continue; // what follows of it finds no finger
            if (!known && !waits) {
                in.touches.push_back({event.finger, event.position, {}, TouchPhase::Began});
                continue;
            }
            if (known && !waits && !touch->IsOver()) continue; // is down already
        } else {
            if (!known && !waits) continue; // never went down
            if (known && !waits && (touch->phase == TouchPhase::Stationary || touch->phase == TouchPhase::Moved)) {
                Vector2 step = event.position - touch->position;
                touch->delta += step;
                touch->position = event.position;
                if (event.phase != TouchPhase::Moved)
                    touch->phase = event.phase;
                else if (step != Vector2())
                    touch->phase = TouchPhase::Moved;
                continue;
            }
        }
        in.touchQueue[kept++] = event;
    }
    in.touchQueue.resize(kept);
}

void SampleKeys(InputState& in)
{
    in.wentDown.reset();
    in.wentUp.reset();
    size_t kept = 0;
    for (size_t i = 0; i < in.keyQueue.size(); ++i) {
        KeyEvent event = in.keyQueue[i];
        size_t key = size_t(event.key);
        bool waits = in.wentDown[key] || in.wentUp[key];
        if (waits)
            in.keyQueue[kept++] = event;
        else if (in.down[key] != event.down) {
            in.down[key] = event.down;
            (event.down ? in.wentDown : in.wentUp)[key] = true;
        }
    }
    in.keyQueue.resize(kept);
}

// One finger goes down, across, and up, a frame each. Swipes of several keys follow one another.
void SwipeByArrows(InputState& in)
{
    for (Key key : {Key::Left, Key::Right, Key::Up, Key::Down})
        if (in.wentDown[size_t(key)] && !in.isEditing && in.swipes.size() < 4) in.swipes.push_back(key);
    if (in.swipes.empty()) return;
    auto& device = Device();
    Vector2 centre(device.screenWidth / 2.f, device.screenHeight / 2.f);
    float length = std::max(device.screenWidth * 0.15f, device.dpi * 0.2f); // clearly more than what counts as a tap
    Key key = in.swipes.front();
    Vector2 way = key == Key::Left    ? Vector2(-1, 0)
                  : key == Key::Right ? Vector2(1, 0)
                  : key == Key::Up    ? Vector2(0, 1)
                                      : Vector2(0, -1);
    static constexpr TouchPhase phases[] = {TouchPhase::Began, TouchPhase::Moved, TouchPhase::Ended};
    Input::Feed(TouchEvent{kArrowFinger, in.swipeFrame ? centre + way * length : centre, phases[in.swipeFrame]});
    if (++in.swipeFrame < 3) return;
    in.swipeFrame = 0;
    in.swipes.erase(in.swipes.begin());
}

void Sample()
{
    auto& in = *s_input;
    SampleKeys(in);
    SwipeByArrows(in);
    SampleTouches(in);
    in.typed.swap(in.textQueue);
    in.textQueue.clear();
}
const FramePart s_sample(Phase::Clock, "input", &Sample);
} // namespace

namespace Input {
std::span<const Touch> Touches() { return s_input->touches; }
bool WentDown(Key key) { return s_input->wentDown[size_t(key)]; }
bool IsDown(Key key) { return s_input->down[size_t(key)]; }
bool WentUp(Key key) { return s_input->wentUp[size_t(key)]; }
void Consume(Key key) { s_input->wentDown[size_t(key)] = false; }
const std::string& Typed() { return s_input->typed; }

Vector3 Tilt()
{
    Vector3 tilt = s_input->tilt;
    tilt.x += (IsDown(Key::Right) ? 0.6f : 0) - (IsDown(Key::Left) ? 0.6f : 0);
    return tilt;
}
bool HasGyroscope() { return true; }
void EnableGyroscope(bool enabled) { s_input->gyroscope = enabled; }
bool IsGyroscopeEnabled() { return s_input->gyroscope; }

void Feed(TouchEvent event) { s_input->touchQueue.push_back({event, Time::Real()}); }
void Feed(Key key, bool down)
{
    s_input->keyQueue.push_back({key, down});
    if (down && key == Key::Backspace) s_input->textQueue += '\b'; // at its place among the letters
}
void FeedText(std::string_view text)
{
    for (char c : text)
        if (uint8_t(c) >= 32 && c != 127) s_input->textQueue += c;
}
void SetEditing(bool editing) { s_input->isEditing = editing; }
bool IsEditing() { return s_input->isEditing; }
void FeedTilt(Vector3 acceleration) { s_input->tilt = acceleration; }

void CancelTouches()
{
    auto& in = *s_input;
    auto queue = in.touchQueue; // some have just gone down
    for (auto& event : queue)
        if (event.phase == TouchPhase::Began) Feed(TouchEvent{event.finger, event.position, TouchPhase::Cancelled});
    for (auto& touch : in.touches)
        if (!touch.IsOver()) Feed(TouchEvent{touch.finger, touch.position, TouchPhase::Cancelled});
    for (int key = 0; key < kKeyCount; ++key)
        if (in.down[key]) Feed(Key(key), false);
}
} // namespace Input

} // namespace engine
