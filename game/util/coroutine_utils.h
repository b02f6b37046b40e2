// CoroutineUtils: runs a function later, for code that has no component of its own. It stands in a scene.
//
//     CoroutineUtils::OnNextFrame([] { ... });
//     m_poll = CoroutineUtils::Interval([] { ... }, 0.25f);        // until it is stopped:
//     CoroutineUtils::StopUtilCoroutine(m_poll);
//
// A function captures values and Refs, no bare `this`: nobody stops it when your object goes.
#pragma once
#include "game/core/scene_singleton.h"

namespace Ostrel {

class CoroutineUtils : public SceneSingleton<CoroutineUtils> {
    TYPE(CoroutineUtils)
public:
    using Action = std::function<void()>;
    using Condition = std::function<bool()>;

    static RoutineHandle RunCoroutine(Routine routine);

    // --- once --------------------------------------------------------------------------------------------------------
    static void OnNextFrame(Action action);
    static void OnFrameEnd(Action action);
    static void OnPhysicsStep(Action action);
    static void WaitNumberOfFrames(Action action, int numberOfFramesToWait);    // 0 or less: at once
    static RoutineHandle WaitForUI(Action action);                              // two frames: layouts have settled
    static RoutineHandle Delay(Action action, float seconds);                   // scaled time
    static RoutineHandle Delay(Action action, Wait wait);                       // after any wait
    static RoutineHandle OnPredicateActive(Action action, Condition predicate); // as soon as it is true

    // --- again and again, at first inside the call -------------------------------------------------------------------
    static RoutineHandle Update(Action action);                         // each frame
    static RoutineHandle Interval(Action action, float interval);       // scaled seconds
    static RoutineHandle Predicate(Action action, Condition predicate); // each frame, as long as it is true
    static RoutineHandle PredicateInterval(Action action, Condition predicate, float interval);
    // Waits while `predicateToStart` holds, then one interval, then as PredicateInterval.
    static RoutineHandle PredicateActiveInterval(Condition predicateToStart, Action action, Condition predicate,
                                                 float interval);

    // --- to wait for in another routine; a time of 0 waits for no frame ----------------------------------------------
    static Routine WaitForSeconds(float time); // scaled
    static Routine WaitForRealSeconds(float time);

    static void StopUtilCoroutine(RoutineHandle& handle); // and clears it; without the singleton nothing happens
};

namespace SceneBehaviourExtensions {
// Stops and clears a handle that is set.
inline void SafeStopCoroutine([[maybe_unused]] const Object& host, RoutineHandle& handle)
{
    if (handle) Routines::Stop(handle);
    handle = {};
}
} // namespace SceneBehaviourExtensions

} // namespace Ostrel
