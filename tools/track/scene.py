"""The scene s_tracks: the three tracks, what fills them, and the pools."""
from .bend import bend_clips
from .light import tunnel_lighting
from .sections import HARDEST

# Of each level: the speeds at its beginning and end, units a second, and how long it lasts. The first one is the warm-up:
# it has to last longer than the 20 seconds of track that are built ahead.
LEVELS = [(18, 19.2, 24), (19.2, 21, 36), (21, 24, 60), (24, 26, 60), (26, 28, 60), (28, 41, 460)]
assert len(LEVELS) == HARDEST


def pool(name, template, size):
    return {"m_poolName": name, "m_template": template, "m_initialSize": size, "m_behaviour": "ExpandIfFull"}


def tracks_scene(output, sections, object_templates):
    segment = output.template("Track/objects/PooledSegment",
                              {"name": "PooledSegment", "components": [{"type": "TrackSegment"}]})
    section = output.template("Track/objects/PooledSection",
                              {"name": "PooledSection", "components": [{"type": "TrackSection"}]})
    sound = output.template("Track/objects/AudioSource",
                            {"name": "AudioSource", "components": [{"type": "AudioSource", "output": "sfxVolume"}]})

    tracks = [{"name": name, "components": [{"type": "Track", "m_trackType": name}, {"type": "TrackGenerator"},
                                            {"type": "TrackGeneratorTemplates", "m_group": name}]}
              for name in ("Main", "Rails", "Grapnel")]
    track_pools = [pool("PooledSegment", segment, 28), pool("PooledSection", section, 28)]
    sizes = {"Ring Streak": 40}
    object_pools = [pool(name, template, sizes.get(name, 4 if name.endswith("Wreck") else 8))
                    for name, template in object_templates.items()]
    object_pools.append(pool("AudioSource", sound, 8))

    characters = [name for name in sections if not name.startswith("m_")]
    manager = {"type": "TracksManager", "m_tracks": [t["name"] for t in tracks],
               "m_trackGenerators": [t["name"] for t in tracks],
               **{name: template for name, template in sections.items() if name.startswith("m_")},
               "m_characterTutorialPairs": [{"m_character": name, "m_tutorialSection": sections[name]}
                                            for name in characters],
               "m_numSegmentsVisible": [12, 6, 6], "m_segmentRatioToDespawnPrevious": 0.5,
               "m_minTimeBeforeJuntcions": 25, "m_maxTimeBeforeJuntcions": 35, "m_maxJunctionsBeforeForceChangeZone": 2,
               "m_minTimeBeforeGroundRails": 15, "m_maxTimeBeforeGroundRails": 25}
    # Straight on, also beyond the last level's end, where it stays.
    levels = [{"m_ProgressCurve": {"keys": [[0, 0], [1, 1]]}, "m_minSpeed": low, "m_MaxSpeed": high,
               "m_Duration": seconds}
              for low, high, seconds in LEVELS]
    resources = {"type": "TrackResourcesManager", "m_trackPools": "Track Pools", "m_objectPools": "Object Pools",
                 "m_speedDescriptor": ":SpeedDescriptor"}
    # The main track has to stand at the origin, not turned: the world is moved back there now and then.
    output.write("scenes/s_tracks.json", {"objects": [
        {"name": "Track Resources", "components": [resources, {"type": "SpeedDescriptor", "m_speeds": levels}],
         "children": [
            {"name": "Track Pools", "components": [{"type": "zrTemplatePool", "m_poolProperties": track_pools}]},
            {"name": "Object Pools", "components": [{"type": "zrTemplatePool", "m_poolProperties": object_pools}]}]},
        {"name": "Tracks", "components": [manager], "children": tracks},
        {"name": "Scenery", "components": [{"type": "ScenicGenerator"}]},
        {"name": "World Bend", "components": [{"type": "GlobalBendShader", "VerticalOffset": -4},
                                              {"type": "ClipPlayer", "clips": bend_clips(output, "Common")}]},
        {"name": "Lighting", "components": [{"type": "LightingManager", "m_tunnelLight": tunnel_lighting(output)}]}]})
