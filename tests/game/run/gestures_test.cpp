// Gestures as the run's readers see them, frame by frame.
#include "game/run/input/simple_gesture_monitor.h"
#include "tests/engine/game_loop.h"

namespace Krell {
namespace {

// A finger at x, y for each frame; {-1} is none. The screen has 320 dots an inch: 3 mm are 37.8.
struct Finger {
    float x, y = 0;
};
std::string Seen(const std::vector<Finger>& frames)
{
    EngineOptions options;
    options.device.dpi = 320;
    GameLoop loop(std::move(options));
    SceneObject::Create("Input").Add<InputController>();
    std::string seen;
    bool isDown = false;
    for (auto& finger : frames) {
        Vector2 place = Vector2(500, 500) + Vector2(finger.x, finger.y);
        bool wantsDown = finger.x != -1;
        if (wantsDown)
            Input::Feed(TouchEvent{7, place, isDown ? TouchPhase::Moved : TouchPhase::Began});
        else if (isDown)
            Input::Feed(TouchEvent{7, Input::Touches()[0].position, TouchPhase::Ended});
        isDown = wantsDown;
        loop.Frames(1);
        auto& g = SimpleGestureMonitor::Instance();
        seen += g.SwipeLeftDetected()    ? 'l'
                : g.SwipeRightDetected() ? 'r'
                : g.SwipeUpDetected()    ? 'u'
                : g.SwipeDownDetected()  ? 'd'
                : g.DoubleTapDetected()  ? 'T'
                : g.TapDetected()        ? 't'
                : g.HoldDetected()       ? 'h'
                                         : '.';
    }
    return seen;
}

TEST(GesturesTest, CountAtTheMomentTheyAreLongEnough)
{
    constexpr Finger none{-1};
    EXPECT_EQ(Seen({{0}, {37}, {37}, none, none}), ".....") << "neither a swipe nor a tap";
    EXPECT_EQ(Seen({{0}, {39}, {60}, none, none}), ".r...");
    EXPECT_EQ(Seen({{0}, {50, 50}, none}), ".r.") << "across wins on the diagonal";
    EXPECT_EQ(Seen({{0}, {50, 51}, none}), ".u.");
    EXPECT_EQ(Seen({{0}, {-40}, {-40}, {-40}, {40}, {40}, {40}, {-60}, {-60}, {-60}, none, none}), ".l..r.......");
    EXPECT_EQ(Seen({{0}, {-40}, {-80}, {-120}, {-160}, {-200}, {-80}, none}), ".l....r.") << "the way back is shorter";
    EXPECT_EQ(Seen({{0}, {-40}, {-80}, {-120}, {-160}, {-200}, {-145}, none}), ".l......") << "a thumb that lifts late";
    EXPECT_EQ(Seen({{0}, {-40}, {-80}, {-120}, {-160}, {-200}, {-200, 50}, none}), ".l......") << "and slips aside";
    EXPECT_EQ(Seen({{0}, {63, 49}, {93, 75}, {122, 103}, {149, 132}, {176, 163}, {200, 194}, {223, 227}, none}),
              ".r.......")
        << "a slanting flick; a thumb draws a bow";
    EXPECT_EQ(Seen({{0}, {40}, {80}, {126}, {139, 35}, {152, 70}, {165, 105}, none}), ".r....u.") << "up, and onwards";
    EXPECT_EQ(Seen({{0}, {60}, {60}, {20, 50}, none}), ".r.u.") << "up, and a little back";
    EXPECT_EQ(Seen({{0}, {-40}, none, {0}, {-40}, none}), ".l..l.") << "the next touch may follow at once";
}

// The second comes down before the first is up, or as soon as it is.
TEST(GesturesTest, ThumbsThatTakeTurnsSwipeOnceEach)
{
    struct Case {
        int finger, start; // of the second swipe
    };
    for (auto& c : {Case{2, 3}, {2, 5}, {2, 6}, {1, 6}, {1, 7}}) {
        GameLoop loop;
        SimpleGestureMonitor monitor;
        std::string seen;
        auto move = [](int finger, int frame, float way) { // goes on after it has counted
            if (frame < 0 || frame > 6) return;
            auto phase = frame == 0 ? TouchPhase::Began : frame == 6 ? TouchPhase::Ended : TouchPhase::Moved;
            Input::Feed(TouchEvent{finger, {500 + way * float(std::min(frame, 5)), 500}, phase});
        };
        for (int frame = 0; frame < 18; ++frame) {
            move(1, frame, -90);
            move(c.finger, frame - c.start, 90);
            loop.Frames(1);
            monitor.Update();
            if (monitor.SwipeLeftDetected()) seen += 'l';
            if (monitor.SwipeRightDetected()) seen += 'r';
        }
        EXPECT_EQ(seen, "lr") << "finger " << c.finger << " from frame " << c.start;
    }
}

// Whoever holds a phone in both hands often touches the glass with the other thumb. The next finger that comes down
// gets the number of the last one that has left.
TEST(GesturesTest, AThumbThatRestsTakesNoSwipeFromTheOther)
{
    GameLoop loop;
    SimpleGestureMonitor monitor;
    std::string seen;
    auto touch = [&](int finger, float x, TouchPhase phase) {
        Input::Feed(TouchEvent{finger, {x, finger * 300.f}, phase});
        loop.Frames(1);
        monitor.Update();
        if (monitor.SwipeLeftDetected()) seen += 'l';
        if (monitor.SwipeRightDetected()) seen += 'r';
        if (monitor.SwipeUpDetected() || monitor.SwipeDownDetected()) seen += '!';
    };
    touch(1, 60, TouchPhase::Began);
    for (float way : {90, 90, -90, -90, 90}) {
        touch(2, 500, TouchPhase::Began);
        touch(2, 500 + way, TouchPhase::Moved);
        touch(2, 500 + way, TouchPhase::Ended);
    }
    EXPECT_EQ(seen, "rrllr");

    for (bool trembles : {true, false}) { // between what the screen tells of a slow swipe
        seen.clear();
        touch(2, 500, TouchPhase::Began);
        for (int i = 1; i <= 5; ++i) {
            touch(2, 500 + 4.f * float(i), TouchPhase::Moved);
            touch(1, trembles ? 60 + float(i % 2) : 60, TouchPhase::Moved);
        }
        touch(2, 520, TouchPhase::Ended);
        EXPECT_EQ(seen, "r") << trembles;
    }

    seen.clear();
    touch(2, 500, TouchPhase::Began);
    for (float x : {590, 590, 590, 500, 500}) touch(2, x, TouchPhase::Moved);
    touch(1, 62, TouchPhase::Moved);
    for (float x : {503, 500, 503}) touch(2, x, TouchPhase::Moved); // it only trembles
    EXPECT_EQ(seen, "rl");
}

// Two of them would start a lunge.
TEST(GesturesTest, AQuickFlickIsNoTap)
{
    for (int frames : {1, 2}) {
        GameLoop loop;
        SimpleGestureMonitor monitor;
        int swipes = 0, taps = 0;
        auto step = [&] {
            loop.Frames(1);
            monitor.Update();
            swipes += monitor.SwipeRightDetected();
            taps += monitor.TapDetected();
        };
        Input::Feed(TouchEvent{1, {100, 100}, TouchPhase::Began});
        if (frames == 2) step();
        Input::Feed(TouchEvent{1, {250, 100}, TouchPhase::Moved});
        Input::Feed(TouchEvent{1, {250, 100}, TouchPhase::Ended});
        for (int i = 0; i < 5; ++i) step();
        EXPECT_EQ(swipes, 1) << frames;
        EXPECT_EQ(taps, 0) << frames;
    }
}

TEST(GesturesTest, TapsHoldsAndDoubleTaps)
{
    constexpr Finger none{-1};
    std::vector<Finger> taps{{0}, {5}, none};
    taps.insert(taps.end(), 20, none);
    taps.insert(taps.end(), {{0}, {0}, none, none});
    EXPECT_EQ(Seen(taps), "..t" + std::string(22, '.') + "T.");

    std::vector<Finger> held(20, {0});
    held.push_back(none);
    EXPECT_EQ(Seen(held), std::string(16, '.') + "hhhht");
}

} // namespace
} // namespace Krell
