// Magnetizer: draws rings and orbs to the runner.
//
// So far only the kinds of magnets.
#pragma once
#include "game/namespaces.h"

namespace Krell {

class Magnetizer {
public:
    enum class MagneticObject { Rings, All }; // gold rings only; whatever a magnet can draw
};
ENUM(Magnetizer::MagneticObject, Rings, All)

} // namespace Krell
