// RateUsDialog: asks whether the player likes the game.
#pragma once
#include "game/ui/gui_group.h"

namespace Krell {

class RateUsDialog : public DialogPage {
    TYPE(RateUsDialog)
public:
    void Rate_Yes();
    void Rate_No();
    void Rate_Later();
};

} // namespace Krell
