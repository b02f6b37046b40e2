#!/usr/bin/env python3
"""Makes the content of the track: zones, sections, pools, the scene s_tracks. See docs/track_content.md.

    tools/make_track.py            # writes what has changed
    tools/make_track.py --check    # only tells whether anything has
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
    if "--check" not in sys.argv:
        return output.save(OWNED)
    stale = sorted(sum(output.stale(OWNED), []))
    for path in stale[:10]:
        print(f"content/{path} is not what tools/make_track.py makes: run it, and change that in place of the file")
    sys.exit(bool(stale))


if __name__ == "__main__":
    main()
