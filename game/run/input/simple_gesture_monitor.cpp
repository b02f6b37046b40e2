#include "game/run/input/simple_gesture_monitor.h"
#include "engine/app/random.h"
#include "engine/device/device.h"
#include "game/foundation/game_clock.h"
#include "game/run/pause_system.h"
#include "game/runner/team/current_runner.h"
#include "game/track/tracks_manager.h"

namespace Krell {

DESCRIBE(InputController, Component)
{
    ORDER(-100) // before everybody who reads gestures
    MEMBERS(m_doubleTapTimeLimit)
}

static Session<SimpleGestureMonitor> s_instance;
SimpleGestureMonitor& SimpleGestureMonitor::Instance() { return *s_instance; }

SimpleGestureMonitor::SimpleGestureMonitor()
{
    m_tapData.reserve(c_maxTapTouchesToProcess);
    SetSwipeDistanceScales(1, 1);
    RequestGyroDisabled();
}

void SimpleGestureMonitor::SetSwipeDistanceScales(float horizontal, float vertical)
{
    constexpr float threeMillimetres = 0.11811024f; // inches
    float length = Device().dpi * threeMillimetres;
    if (length < 1) length = float(Device().screenWidth) * 0.1f;
    TapDeactivationLengthInPixels = length * 0.9f;
    GestureActivationLengthInPixelsHorizontal = length * horizontal;
    GestureActivationLengthInPixelsVertical = length * vertical;
}

void SimpleGestureMonitor::SwitchGyroscope(bool on)
{
    if (Input::HasGyroscope()) Input::EnableGyroscope(on);
}

void SimpleGestureMonitor::Update()
{
    ResetGestureFlags();
    m_stateTimer = m_nextState == m_currentState ? m_stateTimer + TimeDelta::Independent() : 0;
    m_currentState = m_nextState;
    ReadTouches();
    if (m_currentState == State::Idle)
        m_nextState = StepIdle();
    else if (m_currentState == State::TrackingActiveTouch)
        m_nextState = StepActive();
    else if (NumRawTouches() < m_prevNumTouches || m_numContinuousGestures < MaxNumContinuousGestures) {
        m_nextState = State::Idle;
        EndGesture();
    }
    KeepEarlySwipe();
    DetectTaps();
    HandleTilt();
    m_prevNumTouches = NumRawTouches();
}

// --- the finger that is followed -------------------------------------------------------------------------------------

void SimpleGestureMonitor::ReadTouches()
{
    if (Input::Touches().empty()) {
        m_touched = false;
        m_touchPosition = {};
        return;
    }
    if (NumRawTouches() != m_prevNumTouches) m_gestureTime = 0;
    auto hasGone = [](auto& left) {
        auto touch = std::ranges::find(Input::Touches(), left.finger, &Touch::finger);
        return touch == Input::Touches().end() || touch->phase == TouchPhase::Began; // another one has its number
    };
    std::erase_if(m_leftFingers, hasGone);
    auto& touch = m_touched ? ChooseTouch() : Input::Touches().front();
    bool isAnother = !m_touched || touch.finger != m_fingureIdForCurrentTouch || touch.phase == TouchPhase::Began;
    if (isAnother) FollowFinger(touch);
    m_touchPosition = touch.position;
    m_touchDelta = touch.delta;
    m_fingureIdForCurrentTouch = touch.finger;
    m_touched = true;
}

// It begins a gesture at once: a quick thumb has moved on by the next frame. Where two thumbs take turns, a finger that
// is followed again still knows what it has swiped, or one swipe would count twice. And its gesture goes on when the
// other one, which rests, has only trembled.
void SimpleGestureMonitor::FollowFinger(const Touch& touch)
{
    constexpr double kTremble = 0.1; // seconds
    LeftFinger next;
    if (auto left = std::ranges::find(m_leftFingers, touch.finger, &LeftFinger::finger); left != m_leftFingers.end()) {
        next = *left;
        m_leftFingers.erase(left);
    }
    if (m_touched && touch.finger != m_fingureIdForCurrentTouch) {
        bool isUnderWay = m_currentState == State::TrackingActiveTouch;
        m_leftFingers.push_back({m_fingureIdForCurrentTouch, m_numContinuousGestures, m_lastGestureDirection,
                                 m_lastGestureLength, m_gestureStartPosition - m_gestureStartPositionDelta,
                                 isUnderWay ? Time::Real() + kTremble : 0});
    }
    m_numContinuousGestures = next.swipes;
    m_lastGestureDirection = next.lastDirection;
    if (next.swipes) m_lastGestureLength = next.lastWay;
    bool maySwipe = m_numContinuousGestures < MaxNumContinuousGestures;
    m_currentState = m_nextState = maySwipe ? State::Idle : State::WaitingForNoTouch;
    if (Time::Real() >= next.goesOnUntil) return;
    m_currentState = State::TrackingActiveTouch;
    m_gestureStartPosition = next.start;
    m_gestureStartPositionDelta = {};
}

const Touch& SimpleGestureMonitor::ChooseTouch() const
{
    auto touches = Input::Touches();
    auto wayOf = [](auto& touch) { return touch.delta.SquaredLength(); };
    auto same = std::ranges::find(touches, m_fingureIdForCurrentTouch, &Touch::finger);
    auto fastest = std::ranges::max_element(touches, {}, wayOf);
    // Where the screen tells of fingers less often than there are frames, in many of them nobody moves.
    bool mayStay = same != touches.end() && (DontSwapTouches || wayOf(*same) >= wayOf(*fastest));
    return mayStay ? *same : *fastest;
}

// --- swipes ----------------------------------------------------------------------------------------------------------

SimpleGestureMonitor::State SimpleGestureMonitor::StepIdle()
{
    ChangeLanesAtRandom();
    if (!m_touched) return State::Idle;
    BeginGesture();
    RecogniseSwipe(m_touchDelta);
    return GestureDetected() ? State::WaitingForNoTouch : State::TrackingActiveTouch;
}

SimpleGestureMonitor::State SimpleGestureMonitor::StepActive()
{
    RecogniseSwipe(m_gestureStartPositionDelta + m_touchPosition - m_gestureStartPosition);
    if (!m_touched) return State::Idle;
    return GestureDetected() || GestureTimedOut() ? State::WaitingForNoTouch : State::TrackingActiveTouch;
}

// For runs that play by themselves.
void SimpleGestureMonitor::ChangeLanesAtRandom()
{
    auto tracks = TracksManager::Instance();
    if (!tracks || !tracks->m_debugAutoRunResetDiffAndAutoSelectChar || !tracks->IsRunning()) return;
    m_debugAutoChangeLaneTimer += Time::Delta();
    if (m_debugAutoChangeLaneTimer <= 3) return;
    m_debugAutoChangeLaneTimer = 0;
    auto runner = RunnerView::Current();
    bool isInTheMiddle = runner && runner->CurrentLane() == TrackPiece::Lane::Middle;
    int choice = Random::Int(0, isInTheMiddle ? 2 : 3);
    m_swipeLeft = choice == 0;
    m_swipeRight = choice == 1;
}

static SimpleGestureMonitor::GestureDirection DirectionOf(Vector2 way)
{
    using enum SimpleGestureMonitor::GestureDirection;
    float across = std::abs(way.x);
    if (-way.y > across) return Down;
    if (way.y > across) return Up;
    return way.x < 0 ? Left : way.x > 0 ? Right : None;
}

// A thumb draws a bow, so a slanting flick may end beyond 45 degrees. That is no turn yet.
static bool IsTurn(Vector2 before, Vector2 now)
{
    constexpr float kClearly = 0.84f; // 40 degrees
    float across = std::abs(before.x * now.y - before.y * now.x);
    return across > kClearly * Dot(before, now);
}

void SimpleGestureMonitor::RecogniseSwipe(Vector2 way)
{
    using enum GestureDirection;
    auto direction = DirectionOf(way);
    bool isUpright = direction == Up || direction == Down;
    float needed = isUpright ? GestureActivationLengthInPixelsVertical : GestureActivationLengthInPixelsHorizontal;
    bool isLongEnough = std::max(std::abs(way.x), std::abs(way.y)) > needed;
    if (m_touched && isLongEnough) {
        bool isAnother = direction != m_lastGestureDirection && IsTurn(m_lastGestureLength, way);
        if (m_numContinuousGestures == 0 || isAnother)
            Swipe(direction);
        else { // the last one goes on, and some way behind it the next begins: a thumb that lifts late hooks back
            m_gestureStartPosition = m_touchPosition - way * std::min(1.f, 2 * needed / way.Length());
            m_gestureStartPositionDelta = {};
        }
    }
    m_gestureTime += TimeDelta::Independent();
    if (!AnySwipe()) return;
    m_lastGestureLength = way;
    m_lastGestureDirection = direction;
    ++m_numContinuousGestures;
}

void SimpleGestureMonitor::Swipe(GestureDirection direction)
{
    m_swipeUp = direction == GestureDirection::Up;
    m_swipeDown = direction == GestureDirection::Down;
    m_swipeLeft = direction == GestureDirection::Left;
    m_swipeRight = direction == GestureDirection::Right;
}

// Nobody's thumb meets the very moment in which a countdown ends.
void SimpleGestureMonitor::KeepEarlySwipe()
{
    constexpr float kEarly = 0.2f; // seconds
    m_earlySwipeTimer -= TimeDelta::Independent();
    if (AnySwipe()) {
        auto pause = PauseSystem::Instance();
        m_earlySwipe = m_lastGestureDirection;
        m_earlySwipeTimer = pause && pause->IsUnpausing() ? kEarly : 0;
    } else if (auto runner = CurrentRunner(); m_earlySwipeTimer > 0 && runner && runner->EnableInput()) {
        Swipe(m_earlySwipe);
        m_earlySwipeTimer = 0;
    }
}

void SimpleGestureMonitor::ResetGesture()
{
    m_gestureTime = 0;
    m_gestureStartPosition = m_touchPosition;
    m_gestureStartPositionDelta = m_touchDelta;
}
void SimpleGestureMonitor::BeginGesture()
{
    ResetGesture();
    m_currentGestureIdentifier = m_nextGestureIdentifier++;
}

void SimpleGestureMonitor::ResetGestureFlags()
{
    ConsumeTap();
    m_doubleTap = m_swipeLeft = m_swipeRight = m_swipeUp = m_swipeDown = false;
}
void SimpleGestureMonitor::Reset()
{
    ResetGestureFlags();
    m_stateTimer = 0;
    m_currentState = m_nextState = State::Idle;
    m_fingureIdForCurrentTouch = -1;
    m_touched = false;
    m_prevNumTouches = 0;
    EndGesture();
}

// --- taps ------------------------------------------------------------------------------------------------------------

void SimpleGestureMonitor::DetectTaps()
{
    m_doubleTapTimer -= TimeDelta::Independent();
    FollowTaps();
    FinishTaps();
    if (Input::WentDown(Key::Space)) {
        Tap({float(Device().screenWidth) / 2, float(Device().screenHeight) / 2});
        m_doubleTap = true;
    }
    if (m_consumeTapsNumUpdates <= 0) return;
    ConsumeTap();
    --m_consumeTapsNumUpdates;
}

void SimpleGestureMonitor::FollowTaps()
{
    for (auto& tap : m_tapData) tap.m_tapFinished = true;
    for (auto& touch : Input::Touches()) {
        auto tap = std::ranges::find(m_tapData, touch.finger, &TapDetectionData::m_fingerID);
        bool isNew = tap == m_tapData.end();
        if (isNew) {
            if (m_tapData.size() >= c_maxTapTouchesToProcess) continue;
            tap = m_tapData.insert(tap, {touch.finger, touch.position - touch.delta});
        }
        // Also in the frame in which it ends: a quick swipe is over within one or two.
        if (Distance(touch.position, tap->m_fingerDownPoint) > TapDeactivationLengthInPixels) tap->m_tapInvalid = true;
        if (isNew || touch.IsOver()) continue;
        tap->m_tapFinished = false;
        tap->m_fingerDownTime += Time::Delta();
        if (tap->m_fingerDownTime > TapDeactivationTimeInSeconds) tap->m_tapHold = true;
    }
}

void SimpleGestureMonitor::FinishTaps()
{
    for (auto& tap : m_tapData)
        if (tap.m_tapFinished) {
            if (!tap.m_tapInvalid && !m_tap) Tap(tap.m_fingerDownPoint);
        } else if (!tap.m_tapHold)
            m_tapDuration = tap.m_fingerDownTime;
        else if (!m_hold) {
            m_hold = true;
            m_holdPosition = tap.m_fingerDownPoint;
            m_holdDuration = tap.m_fingerDownTime;
        }
    std::erase_if(m_tapData, [](auto& tap) { return tap.m_tapFinished; });
}

void SimpleGestureMonitor::Tap(Vector2 position)
{
    m_tap = true;
    m_tapPosition = position;
    m_doubleTap = m_doubleTapTimer > 0;
    if (!m_doubleTap) m_doubleTapTimer = DoubleTapTimeLimit;
}

void SimpleGestureMonitor::ConsumeTap()
{
    m_tap = m_hold = false;
    m_tapDuration = m_holdDuration = 0;
}
void SimpleGestureMonitor::ConsumeTaps(int numUpdates)
{
    ConsumeTap();
    m_consumeTapsNumUpdates = numUpdates;
}

} // namespace Krell
