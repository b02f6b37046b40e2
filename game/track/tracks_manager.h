// TracksManager: owns the three tracks of a run and keeps them filled.
//
// So far only what the building blocks of the track ask of it.
#pragma once
#include "game/track/track_resources_manager.h"

namespace Velox::Track {

class TracksManager : public SceneSingleton<TracksManager> {
    TYPE(TracksManager)
public:
    bool IsRunning() const { return m_running; } // between "StartRunning" and "EndRunning"

    // Whether a spring to the rails, or a power-up of the grapple beam, may be put on the segment that is being built.
    bool CanSpawnRail() const { return true; }
    bool CanSpawnGrapnel() const { return true; }
    void SetRailOrGrapnelHasSpawnedThisSegmentFlag() {}

private:
    bool m_running = false;
};

} // namespace Velox::Track

namespace Krell {
using Velox::Track::TracksManager;
}
