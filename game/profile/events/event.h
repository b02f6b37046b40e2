// A timed event. So far only what others ask of one.
#pragma once
#include <string>

namespace Krell {

class Event {
public:
    std::string SpecialBoss; // empty: the usual one
};

} // namespace Krell
