// Clip: how values of an object tree change over time, and what is called on the way. Files end in ".clip.json":
//
//     { "length": 1.5, "loop": true,
//       "tracks": [
//         { "target": "Arm/Hand", "member": "position", "keys": [[0, [0, 0, 0]], [1.5, [0, 2, 0]]] },
//         { "target": "Label:Text", "member": "colour", "keys": [[0, "#ffffff00"], [0.2, "#ffffffff"]] },
//         { "target": "Glow", "member": "active", "keys": [[0, false], [0.5, true]] } ],
//       "events": [ { "time": 0.5, "call": "StartMoving" }, { "time": 1, "call": "TriggerEvent", "value": "open" } ] }
//
// A target is a path from the animated object, as in scenes: "" for the object itself, ":Type" for a component. Members
// are the declared ones of the component. Objects have position, rotation (degrees) and scale below their parent, and
// active; those on a canvas also rect.position, rect.size, rect.pivot, rect.anchorMin and rect.anchorMax.
//
// A key is [time, value] or [time, value, slope in, slope out]; without slopes the keys are joined by straight lines,
// flags change at their keys. Instead of keys a single number may have a "curve": keys with ends, or the path of one.
#pragma once
#include "engine/json/json.h"
#include "engine/maths/curve.h"
#include "engine/reflect/declare.h"

namespace engine {

struct ClipTrack {
    std::string target, member;
    std::vector<Curve> curves; // one for each number of the value
    bool isFlag = false;
};

struct ClipEvent {
    struct Constant {
        std::shared_ptr<const Json> json; // none: the call is without a value
    };
    float time = 0;
    std::string call;
    Constant value;
};
RECORD(ClipEvent, time, call, value)

class Clip final : public AssetObject {
    TYPE(Clip)
public:
    static constexpr float kShortestLoop = 0.001f; // a shorter one plays once
    float length = 0;                              // seconds; up to the last key or event when the file doesn't tell
    bool loop = false;
    std::vector<ClipTrack> tracks;
    std::vector<ClipEvent> events; // in order of time

    std::string_view ShortName() const; // without the folders of its path
    void Settle();                      // after the fields have been written: orders the events, finds the length
};

// Where a clip stands, in seconds. Fresh: not even what lies at this moment has been told yet.
struct ClipClock {
    double time = 0;
    bool isFresh = true;
};
// Moves on and tells every event passed, in order, however long the way is. True when the clip's end was reached.
bool AdvanceClip(const Clip& clip, ClipClock& clock, double seconds, const std::function<void(const ClipEvent&)>& tell);

} // namespace engine
