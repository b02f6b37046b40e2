// GameplayHud: the score, the rings, the lunge and the pause button over a run.
//
// So far only these, as plain values for the scene.
#pragma once
#include "engine/objects/component.h"
#include "game/namespaces.h"

namespace Krell {

class GameplayHud : public Component {
    TYPE(GameplayHud)
public:
    void Pause(); // not while the player is asked for a revive
    int64_t CurrentScore() const;
    int HeldRings() const;
    float LungeCharge() const; // 0 to 1
};

} // namespace Krell
