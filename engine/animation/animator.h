// Animator: plays the clips of a controller on its object and all below, led by parameters that the game sets.
//
// States change in the animation phase of the frame. There, in the order in which they came due, hooks of states and
// events of clips are called: an event calls the method on every component of the animator's object, with its value
// where the component takes one. Switching the object off takes everything back to the start; what is set while it is
// off counts when it comes back.
//
// A state blends in from the values as they stand, so that one may follow another at any moment. What only the states
// before moved gets back its value from before them, unless the game has set it since.
#pragma once
#include "engine/animation/animator_controller.h"
#include "engine/animation/clip_binding.h"
#include "engine/objects/live_list.h"

namespace engine {

class Animator final : public Component, public LiveMember<Animator> {
    TYPE(Animator)
public:
    bool unscaled = false; // goes on while the game is paused
    float speed = 1;
    bool warnings = true; // about unknown parameters and states

    void SetController(Asset<AnimatorController> newController); // begins anew

    // By name or by the name's hash, which callers may keep. What the controller doesn't have does nothing.
    static int Hash(std::string_view name);
    void SetTrigger(int parameter) { Set(parameter, 1); }
    void SetBool(int parameter, bool value) { Set(parameter, value); }
    void SetFloat(int parameter, float value) { Set(parameter, value); }
    void SetInteger(int parameter, int value) { Set(parameter, value); }
    bool GetBool(int parameter) { return Read(parameter) != 0; }
    float GetFloat(int parameter) { return float(Read(parameter)); }
    void SetTrigger(std::string_view parameter) { SetTrigger(Hash(parameter)); }
    void SetBool(std::string_view parameter, bool value) { SetBool(Hash(parameter), value); }
    void SetFloat(std::string_view parameter, float value) { SetFloat(Hash(parameter), value); }
    void SetInteger(std::string_view parameter, int value) { SetInteger(Hash(parameter), value); }

    // From a share of the clip's length on, also when the state is playing already. Layer -1: the first that has it.
    void Play(std::string_view state) { Play(state, -1); }
    void Play(std::string_view state, int layer, float share = 0);
    std::string_view CurrentState(int layer = 0) const; // as of the last animation phase; empty before the first

    std::vector<Asset<Clip>> Clips() const;            // of all states, each once
    Asset<Clip> FindClip(std::string_view name) const; // by its path or the last part of it

    void OnEnable() override;
    void OnDisable() override;
    void Advance(double seconds); // the animation phase

private:
    using Numbers = AnimatedMember::Numbers;
    struct Moved { // a member that a layer moves or gives back
        AnimatedMember member;
        const ClipTrack* track; // of the present state's clip; none: on its way back
        Numbers before;         // the value from before any state moved it
        Numbers from;           // where the present blend began
        Numbers written;        // and how it stood after the last writing
    };
    struct Layer {
        int state = -1;
        ClipClock clock;
        bool hasEnded = false;  // the clip has just come to its end, or stays there
        bool isSettled = false; // the values of its end have been written
        float blendLeft = 0, blend = 0;
        std::vector<Moved> moved;
    };
    struct Request {
        int layer, state;
        float share;
    };
    struct MemberWrite {
        AnimatedMember member;
        Numbers value;
        int layer;
        size_t place; // among what the layer moves
    };
    void Begin();
    void Set(int parameter, double value);
    double Read(int parameter);
    int FindParameter(int hash);
    const AnimatorState& StateOf(int layer, int state) const { return controller->layers[layer].states[state]; }
    void Enter(int layer, int state, float blend, double time);
    bool TakeTransition(int layer);
    double PaceOf(const AnimatorState& state) const;
    void AdvanceLayer(int layer, double seconds);
    void LetGo(Layer& layer);
    void TakeOver(Layer& layer, const Asset<Clip>& clip);
    void PrepareWrites(int layer, double seconds);
    void Write(const MemberWrite& write);
    ClipBinding& Bind(const Asset<Clip>& clip);

    Asset<AnimatorController> controller;
    bool m_hasBegun = false;
    std::vector<double> m_values; // of the controller's parameters
    std::vector<Layer> m_layers;
    std::vector<Request> m_requests;
    std::vector<std::unique_ptr<ClipBinding>> m_bindings; // kept: states come again
    std::vector<MemberWrite> m_writes;
};

} // namespace engine
