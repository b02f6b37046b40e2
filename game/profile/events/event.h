// A timed event. So far only what others ask of one.
#pragma once
#include "game/views/event_view.h"
#include <string>

namespace Krell {

class Event : public EventView {
public:
    bool HasSpecialBoss() const override { return !SpecialBoss.empty(); }
    std::string SpecialBoss; // empty: the usual one
};

} // namespace Krell
