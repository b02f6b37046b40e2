#include "game/util/coroutine_utils.h"
#include "engine/app/time.h"

namespace Ostrel {

DESCRIBE(CoroutineUtils, SingletonComponent) {}

RoutineHandle CoroutineUtils::RunCoroutine(Routine routine) { return Instance()->StartRoutine(std::move(routine)); }

// --- once ------------------------------------------------------------------------------------------------------------

static Routine After(Wait wait, CoroutineUtils::Action action)
{
    co_await wait;
    action();
}
static Routine AfterFrames(int frames, CoroutineUtils::Action action)
{
    for (int i = 0; i < frames; ++i) co_await NextFrame();
    action();
}
static Routine Once(CoroutineUtils::Condition condition, CoroutineUtils::Action action)
{
    while (!condition()) co_await NextFrame();
    action();
}

void CoroutineUtils::OnNextFrame(Action action) { RunCoroutine(After(NextFrame(), std::move(action))); }
void CoroutineUtils::OnFrameEnd(Action action) { RunCoroutine(After(EndOfFrame(), std::move(action))); }
void CoroutineUtils::OnPhysicsStep(Action action) { RunCoroutine(After(PhysicsStep(), std::move(action))); }
void CoroutineUtils::WaitNumberOfFrames(Action action, int numberOfFramesToWait)
{
    RunCoroutine(AfterFrames(numberOfFramesToWait, std::move(action)));
}
RoutineHandle CoroutineUtils::WaitForUI(Action action) { return RunCoroutine(AfterFrames(2, std::move(action))); }
RoutineHandle CoroutineUtils::Delay(Action action, float seconds) { return Delay(std::move(action), Seconds(seconds)); }
RoutineHandle CoroutineUtils::Delay(Action action, Wait wait)
{
    return RunCoroutine(After(std::move(wait), std::move(action)));
}
RoutineHandle CoroutineUtils::OnPredicateActive(Action action, Condition predicate)
{
    return RunCoroutine(Once(std::move(predicate), std::move(action)));
}

// --- again and again -------------------------------------------------------------------------------------------------

static Routine While(CoroutineUtils::Condition condition, CoroutineUtils::Action action, Wait pause)
{
    while (!condition || condition()) {
        action();
        co_await pause;
    }
}
static Routine WhileAfter(CoroutineUtils::Condition before, CoroutineUtils::Condition condition,
                          CoroutineUtils::Action action, float interval)
{
    while (before()) co_await NextFrame();
    co_await Seconds(interval);
    co_await While(std::move(condition), std::move(action), Seconds(interval));
}

RoutineHandle CoroutineUtils::Update(Action action) { return RunCoroutine(While({}, std::move(action), NextFrame())); }
RoutineHandle CoroutineUtils::Interval(Action action, float interval)
{
    return RunCoroutine(While({}, std::move(action), Seconds(interval)));
}
RoutineHandle CoroutineUtils::Predicate(Action action, Condition predicate)
{
    return RunCoroutine(While(std::move(predicate), std::move(action), NextFrame()));
}
RoutineHandle CoroutineUtils::PredicateInterval(Action action, Condition predicate, float interval)
{
    return RunCoroutine(While(std::move(predicate), std::move(action), Seconds(interval)));
}
RoutineHandle CoroutineUtils::PredicateActiveInterval(Condition predicateToStart, Action action, Condition predicate,
                                                      float interval)
{
    return RunCoroutine(WhileAfter(std::move(predicateToStart), std::move(predicate), std::move(action), interval));
}

// --- waits -----------------------------------------------------------------------------------------------------------

Routine CoroutineUtils::WaitForSeconds(float time)
{
    while (time > 0) {
        time -= Time::Delta();
        co_await NextFrame();
    }
}
Routine CoroutineUtils::WaitForRealSeconds(float time)
{
    double end = Time::Real() + time;
    while (Time::Real() < end) co_await NextFrame();
}

void CoroutineUtils::StopUtilCoroutine(RoutineHandle& handle)
{
    if (auto instance = Instance()) SceneBehaviourExtensions::SafeStopCoroutine(*instance, handle);
}

} // namespace Ostrel
