// ProgressLadder: the page that takes the player up the levels that he has earned, and hands out what they bring.
//
// So far it only hands out, one level after the other, with their dialogs; rows and bars follow.
#pragma once
#include "engine/objects/component.h"
#include "game/namespaces.h"

namespace Krell {

class ProgressLadder : public Component {
    TYPE(ProgressLadder)
public:
    void OnShow(const Value&) { StartRoutine(Climb()); } // from the page stack

private:
    Routine Climb();
};

} // namespace Krell
