// The frame as the game sees it: what comes before what, also on the way out and back.
#include "engine/app/app.h"
#include "engine/app/frame_plan.h"
#include "engine/app/main_thread.h"
#include "engine/files/preferences.h"
#include "tests/engine/game_loop.h"

namespace engine {
namespace {

using Lines = std::vector<std::string>;

// Each callback adds a line to one static list shared by all diaries, so the order across several
// objects can be compared as plain text. The list outlives a test, so a test empties it with Take
// before the part it wants to check.
class Diary : public Component {
    TYPE(Diary)
public:
    static inline Lines s_lines;
    static void Note(std::string line) { s_lines.push_back(std::move(line)); }
    static Lines Take() { return std::exchange(s_lines, {}); }

    void OnStart() override { Note("start"); }
    void OnStep() override { Note("step"); }
    void OnFrame() override { Note("frame"); }
    void OnAfterFrame() override { Note("after"); }
    void OnDisable() override { Note("disable " + Owner().Name()); }
    void OnFocus(bool focused) override { Note(focused ? "focus" : "no focus"); }
    void OnPause(bool paused) override
    {
        Note(paused ? "pause" : "resume");
        // Gives the preferences something to write, so that the test of the background can look
        // for the file afterwards.
        Preferences::Set("paused", paused ? "yes" : "no");
    }
    void OnQuit() override { Note("quit " + Owner().Name()); }
    void Soon() { Note("soon"); }
    void Later() { Note("later"); }

    // Both parameters are taken by value: the coroutine keeps its own copies while suspended,
    // where a reference to the caller's temporary would dangle.
    Routine Waits(Wait wait, std::string line)
    {
        co_await wait;
        Note(line);
    }
};
DESCRIBE(Diary, Component) { MEMBERS(Soon, Later) }

TEST(FrameTest, EachPhaseHasItsPlace)
{
    GameLoop loop;
    Diary::Take();
    auto& diary = SceneObject::Create("a").Add<Diary>();
    // The waits and calls are booked in another order than the one expected, so booking order
    // can't produce the result. Later (0.01 s) is booked before Soon (0 s), and both fall due
    // within one frame of 1/60 s.
    diary.StartRoutine(diary.Waits(EndOfFrame(), "end of frame"));
    diary.StartRoutine(diary.Waits(NextFrame(), "next frame"));
    diary.StartRoutine(diary.Waits(PhysicsStep(), "after the step"));
    CallLater(diary, "Later", 0.01);
    CallLater(diary, "Soon", 0);
    MainThread::Post([] { Diary::Note("posted"); });
    loop.Frames(1);
    EXPECT_EQ(Diary::Take(), (Lines{"start", "posted", "step", "after the step", "frame", "soon", "later", "next frame",
                                    "after", "end of frame"}));
}

TEST(FrameTest, NothingRunsInTheBackgroundAndNothingIsLostThere)
{
    GameLoop loop;
    SceneObject::Create("a").Add<Diary>();
    loop.Frames(1);
    Diary::Take();
    // Two pauses in a row must be heard as one, and the three frames that follow must bring no
    // step, frame or after.
    for (int twice = 0; twice < 2; ++twice) loop.engine->Post({HostEvent::Pause}); // hidden, then minimised
    loop.Frames(3);
    EXPECT_EQ(Diary::Take(), (Lines{"no focus", "pause"}));
    EXPECT_TRUE(std::filesystem::exists(loop.persistent.Path() / "preferences"))
        << "saved before the system may end us";
    loop.engine->Post({HostEvent::Resume});
    loop.Frames(1);
    EXPECT_EQ(Diary::Take(), (Lines{"focus", "resume", "step", "frame", "after"}));
    // The first frame back counts as one ordinary frame, without the time spent away.
    EXPECT_FLOAT_EQ(Time::UnscaledDelta(), 1 / 60.f);
}

TEST(FrameTest, AMachineThatSleptWasAway)
{
    EngineOptions options;
    auto own = std::make_unique<SimulatedClock>(DateTime(2030, 1, 1));
    // Ownership moves on into the loop, so this plain pointer is what is left to turn the clock
    // with.
    auto* clock = own.get();
    options.clock = std::move(own);
    GameLoop loop(std::move(options));
    SceneObject::Create("a").Add<Diary>();
    loop.Frames(1);
    Diary::Take();
    MainThread::Post([&] {
        clock->Advance(3600); // and the machine's own clock stood still meanwhile
        MainThread::Post([] { App::Quit(); });
    });
    loop.engine->RunLive();
    auto heard = Diary::Take();
    // How many ordinary frames RunLive gets through doesn't matter here, so their lines are
    // dropped.
    std::erase_if(heard, [](auto& line) { return line == "step" || line == "frame" || line == "after"; });
    EXPECT_EQ(heard, (Lines{"no focus", "pause", "focus", "resume", "quit a", "disable a"}));
}

TEST(FrameTest, AllHearOfTheEndBeforeAnythingGoes)
{
    GameLoop loop;
    for (auto* name : {"a", "b"}) SceneObject::Create(name).Add<Diary>();
    loop.Frames(1);
    Diary::Take();
    App::Quit();
    EXPECT_EQ(Diary::Take(), Lines());
    // Quit by itself calls nobody; the next step tells everyone and returns false. All quits come
    // before the first disable, and the disables run in reverse order of creation.
    EXPECT_FALSE(loop.engine->Step(1 / 60.0));
    EXPECT_EQ(Diary::Take(), (Lines{"quit a", "quit b", "disable b", "disable a"}));
}

// A screen shows a finished frame at its next beat, and the next frame begins then.
TEST(FramePlanTest, EachFrameIsShownForTheSameTime)
{
    struct Case {
        double rate;
        int beats, uneven; // of 3600
    };
    for (auto [rate, beats, allowed] :
         {Case{59.94, 1, 1}, {60, 1, 1}, {60.3, 1, 1}, {74.97, 1, 1}, {90, 1, 1}, {119.88, 2, 100}, {143.98, 2, 150}}) {
        double now = 0, frame = FramePlan::Length(60, std::floor(rate)); // windows tell whole numbers
        int64_t shown = 0;
        int uneven = 0;
        FramePlan plan(now);
        for (int i = 0; i < 3600; ++i) {
            if (double wait = plan.Wait(now, frame); wait > 0) now += wait + 0.0001 * (i % 7); // sleeps end late
            plan.Begin(now, frame);
            // A frame takes 4 ms to make and appears at the next beat: at 60 Hz, one begun at 0 is
            // done at 0.24 of a beat and is shown at beat 1.
            int64_t beat = int64_t((now + 0.004) * rate) + 1;
            uneven += beat - shown != beats;
            shown = beat;
            now = double(beat) / rate;
        }
        EXPECT_LE(uneven, allowed) << rate;
    }
    EXPECT_EQ(FramePlan::Length(30, 90), 1 / 30.0);
    EXPECT_EQ(FramePlan::Length(60, 50), 1 / 60.0);
}

} // namespace
} // namespace engine
