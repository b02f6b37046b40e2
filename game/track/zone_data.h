// What a zone is made of: assets under "zones/", see docs/track.md.
#pragma once
#include "engine/audio/audio_clip.h"
#include "game/track/track_obstacle.h"

namespace Krell {

class TrackResourcesZoneData : public AssetObject {
    TYPE(TrackResourcesZoneData)
public:
    std::vector<Asset<Template>> m_zoneObstacles; // a TrackObstacle on each root
    Asset<Template> m_skyboxController;           // with a SkyboxController
    Asset<Template> m_zoneLighting;               // with a ZoneLighting
    Asset<AudioClip> m_normalClip;                // music
    Asset<Template> m_bendAnimation;              // with the clips that bend the world
};

class TrackResourcesTrackData : public AssetObject {
    TYPE(TrackResourcesTrackData)
public:
    std::vector<Asset<Template>> m_zonePieces; // a TrackPiece on each root
};

class TrackResourcesScenicData : public AssetObject {
    TYPE(TrackResourcesScenicData)
public:
    std::vector<Asset<Template>> m_zoneScenics; // a ScenicSegment on each root
};

} // namespace Krell
