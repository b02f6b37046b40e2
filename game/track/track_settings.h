// TrackSettings: measures of the track that everybody shares.
#pragma once
#include "engine/app/session.h"

namespace Krell {

struct TrackSettings {
    static TrackSettings& Instance();
    static float GridSize() { return Instance().m_gridSize; }

    float m_gridSize = 1.5f; // along the track
};

inline TrackSettings& TrackSettings::Instance()
{
    static Session<TrackSettings> s_instance;
    return *s_instance;
}

} // namespace Krell
