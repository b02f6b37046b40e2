#!/usr/bin/env python3
"""Makes the content of the track: zones, sections, pools and the scene s_tracks. docs/track_content.md tells how to add to it.

    tools/make_track.py
"""
import sys
from pathlib import Path

sys.path.insert(0, str(Path(__file__).resolve().parent / "track"))
sys.dont_write_bytecode = True

import course  # noqa: E402
from common import common_pieces  # noqa: E402
from objects import pool_templates  # noqa: E402
from obstacles import zone_obstacles  # noqa: E402
from output import Output  # noqa: E402
from pieces import zone_pieces  # noqa: E402
from scene import tracks_scene  # noqa: E402
from scenery import zone_scenery  # noqa: E402
from zones import ZONES  # noqa: E402


def main():
    output = Output()
    # Weak devices ask for lighter sets under these names; so far they get the same.
    def zone_asset(name, kind, fields, variants=("", "_low", "_ultralow")):
        for variant in variants:
            output.asset(f"zones/{name}{variant}", kind, fields)

    zone_asset("Common_data", "TrackResourcesZoneData", {"m_zoneObstacles": []}, [""])
    zone_asset("Common_tracks_data", "TrackResourcesTrackData", {"m_zonePieces": common_pieces(output)}, ["", "_low"])
    output.asset("zones/Common/Backdrop", "Material", {"shader": "Backdrop"})
    output.asset("zones/Common/Shine", "Material", {"shader": "Backdrop", "blend": "Additive"})
    for zone in ZONES:
        zone.make(output)
        zone_asset(f"{zone.name}_tracks_data", "TrackResourcesTrackData", {"m_zonePieces": zone_pieces(output, zone)}, ["", "_low"])
        zone_asset(f"{zone.name}_scenic_data", "TrackResourcesScenicData", {"m_zoneScenics": zone_scenery(output, zone)})
        zone_asset(f"{zone.name}_data", "TrackResourcesZoneData", {
            "m_zoneObstacles": zone_obstacles(output, zone), "m_zoneLighting": zone.zone_lighting,
            "m_skyboxController": zone.zone_skybox, "m_bendAnimation": zone.bend})
    tracks_scene(output, course.write(output), pool_templates(output))
    output.save(["resources/zones", "resources/Track"])


if __name__ == "__main__":
    main()
