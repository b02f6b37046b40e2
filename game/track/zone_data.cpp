/*
 * Registers the fields of the three zone asset types by name; no logic of its own is here.
 */
#include "game/track/zone_data.h"

namespace Krell {

DESCRIBE(TrackResourcesZoneData, AssetObject)
{
    MEMBERS(m_zoneObstacles, m_skyboxController, m_zoneLighting, m_normalClip, m_bendAnimation)
}
DESCRIBE(TrackResourcesTrackData, AssetObject) { MEMBERS(m_zonePieces) }
DESCRIBE(TrackResourcesScenicData, AssetObject) { MEMBERS(m_zoneScenics) }

} // namespace Krell
