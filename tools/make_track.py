#!/usr/bin/env python3
"""Makes the content of the track: zones, sections, pools, the scene s_tracks. See docs/track_content.md.

    tools/make_track.py            # writes what has changed
    tools/make_track.py --check    # only tells whether anything has
"""
from output import Output
from track import course
from track.common import common_pieces
from track.objects import pool_templates
from track.obstacles import zone_obstacles
from track.pieces import zone_pieces
from track.scene import tracks_scene
from track.scenery import zone_scenery
from track.zones import ZONES

OWNED = ["resources/zones", "resources/Track"]


def main():
    output = Output()
    # Weak devices ask for lighter sets under these names; so far they get the same.
    def zone_asset(name, kind, fields, variants=("", "_low", "_ultralow")):
        for variant in variants:
            output.asset(f"zones/{name}{variant}", kind, fields)

    zone_asset("Common_data", "TrackResourcesZoneData", {"m_zoneObstacles": []}, [""])
    zone_asset("Common_tracks_data", "TrackResourcesTrackData", {"m_zonePieces": common_pieces(output)}, ["", "_low"])
    output.asset("zones/Common/Backdrop", "Material", {"shader": "Backdrop"})
    output.asset("zones/Common/Darkness", "Material", {"shader": "Lit", "blend": "Transparent"})
    output.asset("zones/Common/Cloud", "Material", {"shader": "Spot", "blend": "Transparent"})
    output.asset("zones/Common/Shine", "Material", {"shader": "Backdrop", "blend": "Additive"})
    for zone in ZONES:
        zone.make(output)
        zone_asset(f"{zone.name}_tracks_data", "TrackResourcesTrackData", {"m_zonePieces": zone_pieces(output, zone)},
                   ["", "_low"])
        zone_asset(f"{zone.name}_scenic_data", "TrackResourcesScenicData", {"m_zoneScenics": zone_scenery(output,
                                                                                                          zone)})
        zone_asset(f"{zone.name}_data", "TrackResourcesZoneData", {
            "m_zoneObstacles": zone_obstacles(output, zone), "m_zoneLighting": zone.zone_lighting,
            "m_skyboxController": zone.zone_skybox, "m_bendAnimation": zone.bend, "m_normalClip": zone.music})
    tracks_scene(output, course.write(output), pool_templates(output))
    output.finish(OWNED)


if __name__ == "__main__":
    main()
