// AnimatorController: which clips an Animator plays and what leads from one to the next. Files end in ".animator.json":
//
//     { "parameters": { "On_Land": "trigger", "Enable_Jump": false, "Speed_Value": 0.0, "Index": 0 },
//       "layers": [ {
//         "states": [
//           { "name": "Run", "clip": "Runner/run", "speed": 1.2,
//             "transitions": [ { "to": "Jump", "when": ["Enable_Jump", "Speed_Value > 2"], "blend": 0.1 } ] },
//           { "name": "Jump", "clip": "Runner/jump",
//             "hooks": [ { "type": "Game.Sparkles" } ],
//             "transitions": [ { "to": "Run", "afterClip": true } ] } ],
//         "any": [ { "to": "Run", "when": ["On_Land"] } ] } ] }
//
// A layer begins in its first state. Conditions: "Name", "!Name" for flags and triggers; "Name > 2", "<", "=", "!=" for
// numbers. All must hold; the first transition that does is taken, those of "any" before the state's own. A trigger
// stays set until a transition uses it. Without a name a state is called after its clip.
//
// A number may lead the clip of a state: "speedBy" is multiplied with its speed, so that steps keep up with the ground;
// "placeBy" shows it at a place instead, from -1 at its beginning to 1 at its end.
#pragma once
#include "engine/animation/clip.h"

namespace engine {

class Animator;

// Hears when a state begins and ends. One object serves all animators with the controller: keep nothing in it but
// declared fields.
class StateHook : public Object {
    TYPE(StateHook)
public:
    virtual void OnStateEnter(Animator&) {}
    virtual void OnStateExit(Animator&) {}
};

struct AnimatorParameter {
    enum Kind : uint8_t { Trigger, Bool, Float, Integer };
    std::string name;
    int hash = 0; // of the name, see Animator::Hash
    Kind kind = Trigger;
    double value = 0; // at the start
};

struct AnimatorCondition {
    enum Test : uint8_t { IsSet, IsNotSet, Greater, Less, Equal, NotEqual };
    int parameter = 0; // its place in the controller's list
    Test test = IsSet;
    double value = 0;
    bool Holds(double parameterNow) const;
};

struct AnimatorTransition {
    std::string to;
    std::vector<std::string> when; // as written in the file
    bool afterClip = false;        // only when the clip has come to its end
    float blend = 0;               // seconds from the old values to the new
    bool inStep = false;           // the new clip begins as far on as the old one is, as one gait follows another

    // Made of the texts when the controller is loaded.
    int target = 0;
    std::vector<AnimatorCondition> conditions;
};
RECORD(AnimatorTransition, to, when, afterClip, blend, inStep)

struct AnimatorState {
    std::string name;
    Asset<Clip> clip; // may be none
    float speed = 1;
    std::string speedBy, placeBy; // names of parameters
    std::vector<std::shared_ptr<StateHook>> hooks;
    std::vector<AnimatorTransition> transitions;

    // Made of the names when the controller is loaded; -1: none.
    int speedParameter = -1, placeParameter = -1;
};
RECORD(AnimatorState, name, clip, speed, speedBy, placeBy, hooks, transitions)

struct AnimatorLayer {
    std::string name;
    std::vector<AnimatorState> states;
    std::vector<AnimatorTransition> any;         // from every state
    int FindState(std::string_view state) const; // -1 when there is none
};
RECORD(AnimatorLayer, name, states, any)

class AnimatorController final : public AssetObject {
    TYPE(AnimatorController)
public:
    std::vector<AnimatorLayer> layers;

    const std::vector<AnimatorParameter>& Parameters() const { return m_parameters; }
    int FindParameter(int hash) const; // -1 when there is none
    // Makes one from the content of a file; what is wrong is told to the reader.
    static Asset<AnimatorController> Read(JsonReader& reader, const Json& json);

private:
    void ReadParameters(JsonReader& reader, const Json& json);
    int FindNumber(JsonReader& reader, const std::string& name, const std::string& path) const;
    void Connect(JsonReader& reader, AnimatorLayer& layer, AnimatorTransition& transition, const std::string& path);
    bool ReadCondition(AnimatorCondition& condition, std::string_view text, std::string& problem) const;

    std::vector<AnimatorParameter> m_parameters; // sorted by hash
};

} // namespace engine
