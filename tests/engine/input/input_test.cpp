// What readers of a frame see of the events that a host feeds.
#include "engine/input/input.h"
#include "tests/engine/game_loop.h"

namespace engine {
namespace {

std::string Seen()
{
    std::string all;
    for (auto& touch : Input::Touches())
        all += std::to_string(touch.finger) + " " + std::string(NameOf(touch.phase)) + " " +
               std::to_string(int(touch.position.x)) +
               (touch.delta.x ? " by " + std::to_string(int(touch.delta.x)) : "") + "; ";
    return all;
}

TEST(InputTest, NothingIsLostBetweenFrames)
{
    GameLoop loop;
    auto feed = [](int finger, float x, TouchPhase phase) { Input::Feed(TouchEvent{finger, {x, 0}, phase}); };
    feed(0, 10, TouchPhase::Began);
    feed(1, 50, TouchPhase::Began);
    feed(0, 15, TouchPhase::Moved);
    feed(0, 20, TouchPhase::Moved);
    feed(0, 20, TouchPhase::Ended);
    feed(0, 30, TouchPhase::Began);
    feed(7, 30, TouchPhase::Ended); // never went down
    std::vector<std::string> frames;
    for (int i = 0; i < 4; ++i) {
        loop.Frames(1);
        frames.push_back(Seen());
    }
    EXPECT_EQ(frames,
              (std::vector<std::string>{"0 Began 10; 1 Began 50; ", "0 Ended 20 by 10; 1 Stationary 50; ",
                                        "1 Stationary 50; 0 Began 30; ", "1 Stationary 50; 0 Stationary 30; "}));

    Input::Feed(Key::W, true);
    Input::Feed(Key::W, false);
    loop.Frames(1);
    EXPECT_TRUE(Input::WentDown(Key::W) && Input::IsDown(Key::W) && !Input::WentUp(Key::W));
    loop.Frames(1);
    EXPECT_TRUE(!Input::WentDown(Key::W) && !Input::IsDown(Key::W) && Input::WentUp(Key::W));
}

TEST(InputTest, ArrowKeysSwipeOneAfterTheOther)
{
    GameLoop loop; // 1080 x 1920 at 100 dots per inch
    Input::Feed(Key::Left, true);
    Input::Feed(Key::Up, true);
    std::string all;
    for (int i = 0; i < 7; ++i) {
        loop.Frames(1);
        for (auto& touch : Input::Touches()) {
            if (touch.phase == TouchPhase::Began) all += "down ";
            if (touch.delta.x < -100) all += "left ";
            if (touch.delta.y > 100) all += "up ";
            if (touch.IsOver()) all += "over ";
        }
    }
    EXPECT_EQ(all, "down left over down up over ");
    EXPECT_LT(Input::Tilt().x, -0.5f); // for as long as the key is held

    Input::SetEditing(true); // a text: its arrows don't swipe
    Input::Feed(Key::Right, true);
    loop.Frames(1);
    EXPECT_TRUE(Input::Touches().empty());
}

TEST(InputTest, OldClicksDoNotGoOnForAges)
{
    GameLoop loop;
    for (int click = 0; click < 100; ++click)
        for (auto phase : {TouchPhase::Began, TouchPhase::Ended}) Input::Feed(TouchEvent{1, {}, phase});
    int clicks = 0;
    for (int frame = 0; frame < 20; ++frame) {
        loop.Frames(1, 0.1); // a slow machine
        clicks += std::ranges::count(Input::Touches(), TouchPhase::Began, &Touch::phase);
    }
    EXPECT_GE(clicks, 2);
    EXPECT_LE(clicks, 4);
    EXPECT_TRUE(Input::Touches().empty());
}

TEST(InputTest, NoFingerStaysDownWhenTheWindowLosesThem)
{
    GameLoop loop;
    auto press = [](TouchPhase phase) { Input::Feed(TouchEvent{0, {10, 0}, phase}); };
    press(TouchPhase::Began); // nobody has seen it yet
    Input::CancelTouches();
    std::string all;
    for (int frame = 0; frame < 3; ++frame) {
        loop.Frames(1);
        all += Seen();
    }
    EXPECT_EQ(all, "0 Began 10; 0 Cancelled 10; ");
    press(TouchPhase::Began);
    loop.Frames(1);
    EXPECT_EQ(Seen(), "0 Began 10; ");

    Input::Feed(Key::Left, true); // nor a key: it would tilt the phone for ever
    loop.Frames(1);
    Input::CancelTouches();
    loop.Frames(1);
    EXPECT_FALSE(Input::IsDown(Key::Left));
}

} // namespace
} // namespace engine
