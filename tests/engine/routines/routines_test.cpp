/*
 * Drives coroutines frame by frame and checks when they go on, how they end and what ends them.
 * The functions of Host write into its story whatever they reach, and the tests compare that
 * story, or the handle, which is true while the routine runs. A routine starts inside StartRoutine
 * and runs to its first wait; after that only the frames of the game loop move it on. Further
 * tests destroy or switch off hosts in the middle of a wait.
 */
#include "engine/routines/routine.h"
#include "tests/engine/game_loop.h"

namespace engine {
namespace {

class Host : public Component {
    TYPE(Host)
public:
    std::vector<std::string> story;
    // What Joins waits for; it has to be set before Joins starts.
    RoutineHandle other;
    bool open = false;

    Routine Tell(std::string what)
    {
        story.push_back(what);
        co_return;
    }
    Routine Waits(Wait first)
    {
        story.push_back("begins");
        co_await first;
        story.push_back("ends");
    }
    Routine CountsSteps(int* steps)
    {
        for (;;) {
            co_await PhysicsStep();
            // Freezes time from within the first step, while the rest of that frame's steps is
            // still due.
            if (++*steps == 1) Time::SetScale(0);
        }
    }
    Routine Nested(int count)
    {
        // Each of these ends at once. If every end resumed its parent by a nested call, the stack
        // would grow with the count.
        for (int i = 0; i < count; ++i) co_await Nothing();
        story.push_back("all");
    }
    // The co_return is what makes this a coroutine at all.
    Routine Nothing() { co_return; }
    Routine Fails()
    {
        // Waits first, so that the exception comes in a later frame and not inside the call that
        // started it.
        co_await NextFrame();
        throw std::runtime_error("broken");
    }
    Routine Catches()
    {
        try {
            co_await Fails();
        } catch (const std::exception& e) {
            story.push_back(e.what());
        }
    }
    Routine FailsAlone()
    {
        co_await Fails();
        story.push_back("never");
    }
    Routine Joins()
    {
        // Waiting on a handle tells how the other went: true if it ran to its end, false if it was
        // stopped.
        bool ended = co_await other;
        story.push_back(ended ? "ended" : "stopped");
    }
    Routine ShowsFromInside()
    {
        co_await NextFrame();
        // Stops this routine as well, but only from its next wait on: the lines up to there still
        // run. What is started after the stop isn't affected.
        StopRoutines();
        StartRoutine(Waits(NextFrame()));
        story.push_back("step goes on");
        co_await NextFrame();
        story.push_back("never");
    }
    // Its destructor shows when the locals of a routine are cleaned up, even if the routine never
    // reaches its end.
    struct Last {
        Host* host;
        explicit Last(Host* host) : host(host) {}
        ~Last() { host->story.push_back("tidied up"); }
    };
    Routine Holds()
    {
        Last last(this);
        co_await Seconds(100);
        story.push_back("never");
    }
};
DESCRIBE(Host, Component) { MEMBERS(Holds) }

using Lines = std::vector<std::string>;

struct RoutinesTest : testing::Test {
    // Stands first, because members are made in this order and the object needs a running loop; it
    // is also the last to go.
    GameLoop loop;
    SceneObject& object = SceneObject::Create("host");
    Host& host = object.Add<Host>();
};

TEST_F(RoutinesTest, EachWaitEndsWhenItShould)
{
    struct Case {
        const char* name;
        Wait wait;
        int frames; // of 0.1 s until it has ended
    } cases[] = {{"next frame", NextFrame(), 1}, {"end of frame", EndOfFrame(), 1}, {"step", PhysicsStep(), 1},
                 {"scaled", Seconds(0.25), 3},   {"no time at all", Seconds(0), 1}, {"real", RealSeconds(0.3), 3}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.name);
        host.story.clear();
        auto handle = host.StartRoutine(host.Waits(c.wait));
        EXPECT_EQ(host.story, Lines{"begins"}) << "the first step runs inside the call";
        // One frame short of the end the routine must still run, and the next one must finish it:
        // neither too early nor too late.
        loop.Frames(c.frames - 1, 0.1);
        EXPECT_TRUE(handle);
        loop.Frames(1, 0.1);
        EXPECT_FALSE(handle);
    }
}

TEST_F(RoutinesTest, FrozenTimeStopsStepsButNotRealTime)
{
    Time::SetScale(0);
    auto step = host.StartRoutine(host.Waits(PhysicsStep()));
    auto scaled = host.StartRoutine(host.Waits(Seconds(0.1)));
    auto frozen = host.StartRoutine(host.Waits(StepOrFrozenFrame()));
    auto real = host.StartRoutine(host.Waits(RealSeconds(0.1)));
    loop.Frames(2, 0.1);
    EXPECT_TRUE(step && scaled);
    // With time at a scale of 0 no step comes, so the wait that accepts a frozen frame ends and
    // the plain one doesn't; real time runs on.
    EXPECT_FALSE(frozen || real);
    Time::SetScale(1);
    loop.Frames(2, 0.1);
    EXPECT_FALSE(step || scaled);
}

TEST_F(RoutinesTest, APauseIsNotMadeUpFor)
{
    int steps = 0;
    host.StartRoutine(host.CountsSteps(&steps));
    loop.Frames(1, 0.1);
    EXPECT_EQ(steps, 1) << "the first step pauses the game";
    loop.Frames(5, 0.1);
    Time::SetScale(1);
    loop.Frames(1, 0.1);
    // One step before the pause and six in the 0.1 s after it. Neither the rest of the first frame
    // nor the five frozen ones are added later.
    EXPECT_EQ(steps, 7);
}

TEST_F(RoutinesTest, AMillionNestedOnesEndInOneStep)
{
    host.StartRoutine(host.Nested(1000000));
    EXPECT_EQ(host.story, Lines{"all"});
}

TEST_F(RoutinesTest, AFailureReachesTheParentAndIsLoggedOnceOtherwise)
{
    host.StartRoutine(host.Catches());
    host.StartRoutine(host.FailsAlone());
    loop.Frames(1);
    // The caught failure is in the story; the other passes through FailsAlone, skips its last line
    // and goes to the log.
    EXPECT_EQ(host.story, Lines{"broken"});
    loop.ExpectError("broken");
}

TEST_F(RoutinesTest, WaitingForAnotherTellsHowItEnded)
{
    host.other = host.StartRoutine(host.Waits(NextFrame()));
    host.StartRoutine(host.Joins());
    loop.Frames(1);
    // Joins goes on in the very frame in which the other ends.
    EXPECT_EQ(host.story, (Lines{"begins", "ends", "ended"}));
    host.story.clear();
    host.other = host.StartRoutine(host.Waits(Seconds(9)));
    host.StartRoutine(host.Joins());
    Routines::Stop(host.other);
    loop.Frames(1);
    EXPECT_EQ(host.story, (Lines{"begins", "stopped"}));
}

TEST_F(RoutinesTest, StoppingFromInsideSparesTheStepAndWhatIsStartedAfterwards)
{
    host.StartRoutine(host.ShowsFromInside());
    loop.Frames(3);
    EXPECT_EQ(host.story, (Lines{"begins", "step goes on", "ends"}));
}

TEST_F(RoutinesTest, EndWithDeactivationButNotWithDisabling)
{
    host.StartRoutine(host.Holds());
    host.SetEnabled(false);
    loop.Frames(1);
    // Still empty, so the routine holds its locals: disabling the component didn't end it.
    EXPECT_EQ(host.story, Lines());
    auto& child = SceneObject::Create("child", &object);
    // A function of the host, but hosted on the child object itself.
    auto onChild = Routines::Start(child, host.Waits(Seconds(9)));
    host.story.clear();
    object.SetActive(false);
    EXPECT_EQ(host.story, Lines{"tidied up"});
    EXPECT_FALSE(onChild) << "hosted on an object below, not on a component";
    // Starting on an inactive object is refused with an error and leaves no routine behind.
    host.StartRoutine(host.Holds());
    loop.ExpectError("switched off");
    EXPECT_EQ(Routines::Count(), 0u);
}

TEST_F(RoutinesTest, EndWithTheObjectWhoseFunctionTheyAre)
{
    auto& other = SceneObject::Create("other").Add<Host>();
    // Hosted by the other object but using this one as its own; going on after that was destroyed
    // would touch freed memory.
    auto handle = Routines::Start(other, host.Waits(Seconds(9)));
    DestroyNow(object);
    EXPECT_FALSE(handle);
}

struct Plain : Object {
    TYPE(Plain)
};
DESCRIBE(Plain) {}

static Routine EndsItsHost(Plain* host)
{
    co_await NextFrame();
    // Ends the host while its own routine is running, then fills the memory, so that any later
    // write to it changes the pattern.
    std::destroy_at(host);
    std::memset(static_cast<void*>(host), 0x55, sizeof *host);
}

TEST_F(RoutinesTest, MayEndTheObjectThatHostsThem)
{
    // The buffer belongs to the test and is still there to be read after the object has ended in
    // it.
    alignas(Plain) char memory[sizeof(Plain)]; // outlives him: whoever still writes there is seen
    auto plain = new (memory) Plain;
    plain->StartRoutine(EndsItsHost(plain));
    // The first frame resumes the routine and ends the host; the second gives anything left over a
    // chance to write.
    loop.Frames(2);
    EXPECT_EQ(std::string_view(memory, sizeof memory), std::string(sizeof memory, 0x55)) << "written after his end";
}

TEST_F(RoutinesTest, SayWhatTheyWaitFor)
{
    host.StartRoutine(host.Holds());
    auto all = Routines::Describe();
    ASSERT_EQ(all.size(), 1u);
    EXPECT_NE(all[0].function.find("Holds"), std::string::npos) << all[0].function;
    // The host reads as the object's name and the component's type, and the file comes without its
    // folders.
    EXPECT_EQ(all[0].host, "host:Host");
    EXPECT_EQ(all[0].file, "routines_test.cpp");
}

} // namespace
} // namespace engine
