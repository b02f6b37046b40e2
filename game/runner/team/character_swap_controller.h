// CharacterSwapController: moves the members who aren't running while the player chooses the next runner: they come
// from behind and run beside the active one. Their own movement machines are off meanwhile.
#pragma once
#include "game/foundation/state_machine.h"
#include "game/runner/character/character_parameters.h"
#include "game/runner/namespaces.h"
#include "game/util/curve_runner.h"

namespace Velox::Player::Components {

class CharacterSwapController : public Component {
    TYPE(CharacterSwapController)
public:
    enum class State { Idle, Prepare, Running, Following, Leaving, Arriving, OffScreen, SmoothIntoInactive };

    // They count from the next physics step.
    void StartSwap() { Request(State::Prepare); }
    void StartArriving() { Request(State::Arriving); }
    void StartLeaving() { Request(State::Leaving); }
    void Activate() { Request(State::Running); }
    void Deactivate() { Request(State::Idle); }

    State CurrentState() const { return m_stateMachine->State(); }
    bool hasFinishedSwapping() const; // he runs, or runs along

    void OnCreate() override;
    void OnStep() override;

private:
    struct Place {              // beside the active runner
        Vector3 middle, follow; // of the middle lane, and where he runs along
        Quaternion lane, runner;
        float speed;
    };
    void Request(State state) { m_stateMachine->SetState(state); }
    bool FindPlace(Place& place) const;
    void PutAt(Vector3 position, Quaternion rotation);
    void SwitchOwnMachinesOff();

    void Enter_Prepare();
    void Enter_Running();
    void Enter_Arriving();
    void Enter_Following();
    void Enter_Leaving();
    void Enter_OffScreen();
    void Enter_SmoothIntoInactive() { m_timer = 0; }
    void Update_Arriving();
    void Update_Following();
    void Update_Leaving();
    void Update_SmoothIntoInactive();
    void Event_StartRunning() { Deactivate(); }

    std::unique_ptr<StateMachine<State>> m_stateMachine;
    float m_timer = 0; // seconds of the glide into his place
    CurveRunner m_leavingPattern, m_arrivingPattern;
    ParametersOf<CharacterSwapControllerParameters> m_parameters;
    Ref<Character> m_character;
};
ENUM(CharacterSwapController::State, Idle, Prepare, Running, Following, Leaving, Arriving, OffScreen,
     SmoothIntoInactive)

} // namespace Velox::Player::Components
