// SimpleGestureMonitor: turns touches into the gestures of a run: swipes, taps, double taps, holds, and the device's
// tilt.
//
//     auto& gestures = SimpleGestureMonitor::Instance();
//     if (gestures.SwipeLeftDetected()) ...
//
// What it finds counts for one frame. InputController steps it before everybody who reads it, so that each sees
// each gesture once. A swipe counts as soon as the finger has moved 3 mm, not when it lifts; one touch makes at
// most two, in different directions. One that comes shortly before a countdown ends is told again when the runner goes
// on. The space bar is a double tap.
#pragma once
#include "engine/app/session.h"
#include "engine/input/input.h"
#include "game/core/scene_singleton.h"

namespace Krell {

class SimpleGestureMonitor {
public:
    enum class State { Null, Idle, TrackingActiveTouch, WaitingForNoTouch };
    enum class GestureDirection { None, Up, Down, Left, Right };
    static constexpr int c_maxTapTouchesToProcess = 5, MaxNumContinuousGestures = 2;

    static SimpleGestureMonitor& Instance(); // there is only this one
    SimpleGestureMonitor();
    void Update(); // once a frame

    // --- gestures of this frame
    bool SwipeUpDetected() const { return m_swipeUp; }
    bool SwipeDownDetected() const { return m_swipeDown; }
    bool SwipeLeftDetected() const { return m_swipeLeft; }
    bool SwipeRightDetected() const { return m_swipeRight; }
    bool TapDetected() const { return m_tap; }
    bool DoubleTapDetected() const { return m_doubleTap; }
    bool HoldDetected() const { return m_hold; } // again in each frame, from a quarter of a second on
    bool GestureDetected() const { return AnySwipe() || m_tap || m_hold; }
    Vector2 TapPosition() const { return m_tapPosition; } // where the finger went down
    Vector2 HoldPosition() const { return m_holdPosition; }
    float TapX() const { return m_tapPosition.x; }
    float TapY() const { return m_tapPosition.y; }
    float HoldX() const { return m_holdPosition.x; }
    float HoldY() const { return m_holdPosition.y; }
    float TapDuration() const { return m_tapDuration; } // seconds, of a finger that is still down
    float HoldDuration() const { return m_holdDuration; }

    // --- the finger that is followed
    int NumRawTouches() const { return int(Input::Touches().size()); }
    Vector2 TouchPosition() const { return m_touchPosition; }
    Vector2 TouchDelta() const { return m_touchDelta; }
    Vector2 TouchVector() const { return m_lastGestureLength; } // of the last swipe
    Vector2 GestureStartPosition() const { return m_gestureStartPosition; }
    Vector2 GestureStartPositionDelta() const { return m_gestureStartPositionDelta; }
    int CurrentGestureIdentifier() const { return m_currentGestureIdentifier; } // 0: none
    bool GestureTimedOut() const { return m_gestureTime > GestureTimeout; }

    // --- tilt
    Vector3 Tilt() const { return m_tilt; }
    void HandleTilt() { m_tilt = Input::Tilt(); }
    void RequestGyroEnabled() { SwitchGyroscope(true); }
    void RequestGyroDisabled() { SwitchGyroscope(false); }

    // --- for those who act on a gesture, so that nobody else does
    void ConsumeTap();
    void ConsumeTaps(int numUpdates); // and those of so many frames more
    void ConsumeSwipeLeft() { m_swipeLeft = false; }
    void ConsumeSwipeRight() { m_swipeRight = false; }
    void Reset();
    void ResetGestureFlags();
    void ResetGesture(); // it begins anew where the finger is
    void BeginGesture();
    void EndGesture() { m_currentGestureIdentifier = 0; }

    // --- settings
    void SetSwipeDistanceScales(float horizontal, float vertical);
    float DoubleTapTimeLimit = 0; // seconds from the first tap to the second
    bool DontSwapTouches = false; // stay with one finger; else the fastest one counts
    float GestureActivationLengthInPixelsHorizontal = 0, GestureActivationLengthInPixelsVertical = 0;
    float TapDeactivationLengthInPixels = 0;    // a finger that moves farther is no tap
    float TapDeactivationTimeInSeconds = 0.25f; // one that stays longer holds
    float GestureTimeout = 2;                   // seconds after which a touch without a swipe begins anew

private:
    struct TapDetectionData {
        int m_fingerID = 0;
        Vector2 m_fingerDownPoint;
        float m_fingerDownTime = 0; // seconds held
        bool m_tapInvalid = false, m_tapFinished = false, m_tapHold = false;
    };

    bool AnySwipe() const { return m_swipeLeft || m_swipeRight || m_swipeUp || m_swipeDown; }
    static void SwitchGyroscope(bool on);
    void ReadTouches();
    void FollowFinger(const Touch& touch);
    const Touch& ChooseTouch() const;
    State StepIdle();
    State StepActive();
    void ChangeLanesAtRandom();
    void RecogniseSwipe(Vector2 way);
    void Swipe(GestureDirection direction);
    void KeepEarlySwipe();
    void DetectTaps();
    void FollowTaps();
    void FinishTaps();
    void Tap(Vector2 position);

    State m_currentState = State::Idle, m_nextState = State::Idle;
    float m_stateTimer = 0;
    bool m_touched = false;
    int m_fingureIdForCurrentTouch = -1, m_prevNumTouches = 0;
    Vector2 m_touchPosition, m_touchDelta;
    Vector2 m_gestureStartPosition, m_gestureStartPositionDelta;
    float m_gestureTime = 0;
    bool m_swipeLeft = false, m_swipeRight = false, m_swipeUp = false, m_swipeDown = false;
    int m_nextGestureIdentifier = 1, m_currentGestureIdentifier = 0;
    int m_numContinuousGestures = 0; // swipes of this touch
    GestureDirection m_lastGestureDirection = GestureDirection::None;
    Vector2 m_lastGestureLength;
    struct LeftFinger {
        int finger = -1, swipes = 0;
        GestureDirection lastDirection = GestureDirection::None;
        Vector2 lastWay;
        Vector2 start;          // of its gesture, which goes on
        double goesOnUntil = 0; // if it is followed again before this Time::Real
    };
    std::vector<LeftFinger> m_leftFingers; // that were followed and are still down
    GestureDirection m_earlySwipe = GestureDirection::None;
    float m_earlySwipeTimer = 0; // seconds for which it is kept

    std::vector<TapDetectionData> m_tapData;
    bool m_tap = false, m_doubleTap = false, m_hold = false;
    Vector2 m_tapPosition, m_holdPosition;
    float m_tapDuration = 0, m_holdDuration = 0, m_doubleTapTimer = 0;
    int m_consumeTapsNumUpdates = 0;
    Vector3 m_tilt;
    float m_debugAutoChangeLaneTimer = 0;
};

class InputController : public Component {
    TYPE(InputController)
public:
    void OnCreate() override { SimpleGestureMonitor::Instance().DoubleTapTimeLimit = m_doubleTapTimeLimit; }
    void OnInput() override { SimpleGestureMonitor::Instance().Update(); }

private:
    float m_doubleTapTimeLimit = 0.5f;
};

} // namespace Krell
