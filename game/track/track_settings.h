// TrackSettings: measures of the track that everybody shares.
#pragma once
#include "engine/app/session.h"

namespace Krell {

struct TrackSettings {
    static TrackSettings& Instance() { return *s_instance; }
    static float GridSize() { return Instance().m_gridSize; }

    float m_gridSize = 1.5f; // along the track

private:
    static inline Session<TrackSettings> s_instance;
};

} // namespace Krell
