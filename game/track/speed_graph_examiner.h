// For designers: writes the speed of a run over its progress to SpeedGraphLog.csv in the persistent folder. Put it on
// an object beside a speed profile and call LogOutGraph, from the driver for example.
#pragma once
#include "game/track/speed_descriptor.h"

namespace Krell {

class SpeedGraphExaminer : public Component {
    TYPE(SpeedGraphExaminer)
public:
    void LogOutGraph();

private:
    Ref<Velox::Utils::SpeedDescriptor> m_speedDescriptor;
};

} // namespace Krell
