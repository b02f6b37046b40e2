// RunnerTriggers: switches the objects below it on and off by what the runner above does, for the effects and sounds
// that have them as their triggers.
//
// A child named after a state of the movement machine ("Rolling") or a mode ("Lunge") is active while it lasts. With
// "After " before that name it is active for a moment at its end: "After Air" is a landing.
#pragma once
#include "game/runner/character/character.h"
#include "game/runner/movement/main_track_movement_controller.h"

namespace Krell {

class RunnerTriggers : public Component {
    TYPE(RunnerTriggers)
public:
    using Question = bool (*)(const Character&);

    void OnStart() override;
    void OnFrame() override;

private:
    struct Trigger {
        Ref<SceneObject> object;
        Question question = nullptr; // none: the name is that of a state
        Velox::Player::MainTrackMovementController::State state{};
        bool isAfterwards = false, holds = false;
        float secondsLeft = 0;
    };
    bool Holds(const Trigger& trigger) const;
    Ref<Character> m_character;
    std::vector<Trigger> m_triggers;
};

} // namespace Krell
