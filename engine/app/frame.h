// The order of a frame. Modules hang their part of the work into a phase, once, by a static object:
//
//     static const FramePart s_part(Phase::Animation, "animators", &AdvanceAnimators);
//
// Parts of one phase run in the order of their number, then of their name. Hooks of components are called by the
// objects module in the phases named after them.
#pragma once
#include <string_view>

namespace engine {

enum class Phase {
    Clock,       // time advances, input is sampled
    HostEvents,  // focus, pause, low memory, quit
    Scenes,      // every load requested in an earlier frame comes alive
    Start,       // OnStart of all that is due; runs again before each step and before Frame
    Queue,       // native messages, answers of workers, real-time timers
    Pointer,     // pointer and text events of the canvas, OnInput
    Step,        // OnStep, once each physics step
    StepMoves,   // requested moves of bodies take effect
    StepContacts,
    StepRoutines,
    StepsDone,   // once, after the last step: interpolated bodies write their transforms
    Frame,       // OnFrame
    Delayed,     // delayed calls by name
    Routines,
    Animation,   // animators, clips, particles, sounds
    AfterFrame,  // OnAfterFrame
    Layout,
    Rebuild,     // meshes of the canvas
    Gui,         // OnGui
    Draw,        // pre-draw hooks, then the picture
    EndOfFrame,  // routines that wait for it
    Destruction,
    Saving,      // preferences and other files that collect changes
};

struct FramePart {
    FramePart(Phase phase, std::string_view name, void (*run)(), int order = 0);
    Phase phase;
    std::string_view name;
    void (*run)();
    int order;
    FramePart* next;
    static inline constinit FramePart* first = nullptr;
};

// Work at the start and the end of an engine: order as above. `end` runs in reverse.
struct EnginePart {
    EnginePart(std::string_view name, void (*begin)(), void (*end)(), int order = 0);
    std::string_view name;
    void (*begin)();
    void (*end)();
    int order;
    EnginePart* next;
    static inline constinit EnginePart* first = nullptr;
};

} // namespace engine
