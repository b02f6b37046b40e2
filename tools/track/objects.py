"""What the object pools hold: one template for each kind of thing that stands on the track besides obstacles."""
import math

from .obstacles import AVOID, THICK
from .robots import enemy, wrecks
from shapes import ball, box, lathe, part, prism, row

GOLD, GOLD_2 = "#ffd23f", "#fff3b8"
FOLDER = "Track/objects"


def movable():
    return [{"type": "TrackMovable", "enabled": False}, {"type": "SpeedDescriptor"}]


def trigger(at, size):
    return {"type": "BoxCollider", "trigger": True, "centre": at, "size": size}


def star(points, outer, inner):
    corners = []
    for i in range(2 * points):
        reach, angle = (outer, inner)[i % 2], -math.pi * i / points
        corners.append((reach * math.sin(angle), reach * math.cos(angle)))
    return corners


# --- models of power-ups: each a big plain sign inside the same pale ring
HALO = part("Torus", (0, 1, 0), (1.5, 1.2, 1.5), "#ffffff", rotation=[90, 0, 0], radius=0.045, sides=18, glow=0.7)
MODELS = {
    "m_magnetModel": [prism([(-0.42, 0.35), (-0.42, -0.1), (-0.25, -0.4), (0.25, -0.4), (0.42, -0.1), (0.42, 0.35),
                             (0.16, 0.35), (0.16, -0.05), (0.08, -0.14), (-0.08, -0.14), (-0.16, -0.05), (-0.16, 0.35)],
                            (0, 1, 0), 0.24, "#e8413c"),
                      box((-0.29, 1.22, 0), (0.28, 0.2, 0.26), "#f4f6fa", mirror=True)],
    "m_shieldModel": [prism([(0, -0.48), (0.4, -0.05), (0.4, 0.36), (0, 0.46), (-0.4, 0.36), (-0.4, -0.05)], (0, 1, 0),
                            0.2,
                            "#34b6ff"),
                      prism([(0, -0.3), (0.24, -0.02), (0.24, 0.24), (0, 0.3), (-0.24, 0.24), (-0.24, -0.02)],
                            (0, 1, 0), 0.28,
                            "#e6f7ff")],
    "m_scoreDoublerModel": [prism([(-0.46, -0.3), (-0.3, -0.3), (-0.18, -0.1), (-0.06, -0.3), (0.1, -0.3), (-0.1, 0),
                                   (0.1, 0.3),
                                   (-0.06, 0.3), (-0.18, 0.1), (-0.3, 0.3), (-0.46, 0.3), (-0.26, 0)],
                                   (-0.02, 1, 0), 0.24, "#a45bff"),
                            prism([(0.14, -0.3), (0.5, -0.3), (0.5, -0.17), (0.33, -0.17), (0.5, 0.04), (0.5, 0.3),
                                   (0.14, 0.3),
                                   (0.14, 0.17), (0.36, 0.17), (0.36, 0.08), (0.14, -0.14)],
                                   (-0.02, 1, 0), 0.24, "#ffffff")],
    "m_grapnelModel": [part("Cylinder", (0, 1, 0), (0.14, 1.0, 0.14), "#9dfff0", sides=6, glow=1),
                       prism([(0, 0.5), (-0.34, 0.12), (-0.14, 0.12), (-0.14, -0.2), (0.14, -0.2), (0.14, 0.12),
                              (0.34, 0.12)],
                             (0, 1.02, 0), 0.24, "#19c3a6")],
    "m_smashModeModel": [prism(star(8, 0.5, 0.24), (0, 1, 0), 0.24, "#ff7a2f")],
    "m_orbMagnetModel": [ball((0, 1, 0), 0.6, "#3f7bff", sides=10, glow=0.5)],
    "m_ringsSmallModel": [part("Torus", (0, 0.9, 0), (0.62, 0.7, 0.62), GOLD, rotation=[90, 0, 0], radius=0.08,
                               sides=14),
                          part("Torus", (0.2, 1.15, 0.12), (0.62, 0.7, 0.62), GOLD_2, rotation=[90, 0, 0], radius=0.08,
                               sides=14)],
    "m_ringsLargeModel": [part("Torus", (x, y, z), (0.66, 0.8, 0.66), colour, rotation=[90, 0, 0], radius=0.08,
                               sides=14)
                          for x, y, z, colour in ((-0.28, 0.8, 0, GOLD), (0.28, 0.8, 0.05, GOLD),
                                                  (0, 1.25, 0.1, GOLD_2))],
    "m_grnModel": [lathe([(0, -0.5), (0.34, 0.08), (0.24, 0.3), (0, 0.3)], (0, 1.05, 0), "#d3173c", sides=6,
                          glow=0.25)],
}


def power_up(output):
    children, fields = [], {}
    for field, parts in MODELS.items():
        name = field[2:-5].capitalize()
        fields[field] = name
        mesh = output.mesh(f"{FOLDER}/PowerUp {name}", parts + [HALO])
        children.append({"name": name, "active": False, "components": [{"type": "MeshRenderer", "mesh": mesh}]})
    return [{"type": "PowerUp", **fields}, trigger([0, 1, 0], [1.3, 1.8, THICK])], children, None


# --- furniture -------------------------------------------------------------------------------------------------------
def moving_part(output, name, look, at, length, *scales):
    """A part that the runner sets in motion by touching the thing."""
    output.write(f"resources/{FOLDER}/{name}.clip.json", {"length": length, "tracks": [
        {"target": "", "member": "scale",
         "keys": [[length * i / (len(scales) - 1), scale] for i, scale in enumerate(scales)]}]})
    return {"name": "Moving part", "position": at, "components": [
        {"type": "MeshRenderer", "mesh": output.mesh(f"{FOLDER}/{name} part", look)},
        {"type": "ClipPlayer", "clip": f"{FOLDER}/{name}"}]}


def spring(output):
    head = moving_part(output, "Spring", coil(), [0, 0, 0], 0.5, [1, 0.4, 1], [1, 2.6, 1], [1, 0.7, 1], [1, 1.25, 1],
                       [1, 1, 1])
    return ([{"type": "Spring"}, trigger([0, 0.6, 0], [1.3, 1.2, THICK])], [head],
            [box((0, 0, 0), (1.2, 0.14, 1.2), "#384a86")])


def coil():
    return [row(part("Torus", (0, 0.22, 0), (0.8, 0.8, 0.8), "#dfe7ff", radius=0.07, sides=12), 3, (0, 0.13, 0)),
            part("Cylinder", (0, 0.62, 0), (1.25, 0.16, 1.25), "#ff4f9a", sides=12, smooth=0),
            part("Cylinder", (0, 0.71, 0), (0.7, 0.04, 0.7), "#fff2f8", sides=12, smooth=0, glow=0.4)]


def lunge_pad():
    arrow = [(-0.5, 0), (0, 0.42), (0.5, 0), (0.5, 0.26), (0, 0.68), (-0.5, 0.26)]
    return [box((0, 0, 0), (1.36, 0.05, 2.6), "#1f3f7a"),
            row(prism(arrow, (0, 0.06, -1.1), 0.04, "#58f0ff", rotation=[90, 0, 0], glow=1), 3, (0, 0, 0.75))]


def hoop(output):
    ring = moving_part(output, "ObjectHoop", ring_of_light(), [0, 2.6, 0], 0.35, [1, 1, 1], [1.5, 1.5, 1], [1, 1, 1])
    return [{"type": "Hoop"}, trigger([0, 2.6, 0], [1.7, 1.8, THICK])], [ring], None


def ring_of_light():
    return [part("Torus", (0, 0, z), (width, 1.4, width), colour, rotation=[90, 0, 0], radius=radius, sides=18, glow=0.4)
            for z, width, radius, colour in ((0, 2.2, 0.05, "#ff9d2e"), (0.16, 2.35, 0.03, "#ffffff"))]


def splitter():
    """A prow that parts the way, too high to jump, under a board with an arrow to each side."""
    prow, arrow = [(-0.72, 0), (0.72, 0), (0, 1.3)], [(0.1, -0.09), (0.36, -0.09), (0.36, -0.24), (0.68, 0),
                                                      (0.36, 0.24), (0.36, 0.09), (0.1, 0.09)]
    return [prism(prow, (0, 1.3, 0.6), 2.6, AVOID, rotation=[-90, 0, 0], bottomColour="#b8233d"),
            prism(prow, (0, 0.12, 0.66), 0.24, "#7f1d3a", rotation=[-90, 0, 0], scale=[1.1, 1.1, 0.24]),
            box((0, 2.6, 0.1), (1.56, 0.7, 0.16), "#fff0ee"), prism(arrow, (0, 2.95, 0), 0.06, AVOID, mirror=True)]


def marker(components, size=(4.8, 4, THICK)):
    return [*components, trigger([0, size[1] / 2, 0], list(size))], [], None


KINDS = {
    "Ring Streak": lambda _: ([{"type": "LightWeightRingStreak"}], [], None),
    "PowerUp": power_up,
    "EnemyBee": lambda output: enemy(output, "Bee", "Bee", trigger([0, 1, 0], [0.8, 1, THICK])),
    "EnemyCrab": lambda output: enemy(output, "Crab", "Crab", trigger([0, 0.5, 0], [1.1, 1, THICK])),
    "EnemyRollik": lambda output: enemy(output, "Rollik", "Rollik", trigger([0, 0.6, 0], [1.1, 1.1, THICK])),
    "EnemyBeeWithAttack": lambda output: enemy(output, "Bomber", "BeeWithAttack", trigger([0, 1, 0], [0.8, 1, THICK])),
    "Spring": spring,
    "Lungepad": lambda _: ([{"type": "Lungepad"}, trigger([0, 0.3, 0], [1.3, 0.6, 2.6])], [], lunge_pad()),
    "ObjectHoop": hoop,
    "Splitter": lambda _: ([{"type": "Splitter"}, trigger([0, 1.7, 0], [1.3, 3.4, THICK])], [], splitter()),
    "Reference": lambda _: ([{"type": "Reference"}], [], None),
    "OverlayTrigger": lambda _: marker([{"type": "OverlayTrigger"}]),
    "SlowdownCheckpoint": lambda _: marker([{"type": "SlowdownCheckpoint"}]),
    "RewindCheckpoint": lambda _: marker([{"type": "RewindCheckpoint"}]),
    "BossMine": lambda _: ([{"type": "BossMine"}], [], None),
}


def pool_templates(output):
    """Name of each object pool and its template."""
    pools = {}
    for name, make in KINDS.items():
        components, children, look = make(output)
        if look:
            components = components + [{"type": "MeshRenderer", "mesh": output.mesh(f"{FOLDER}/{name}", look)}]
        root = {"name": name, "layer": "Powerup" if name == "PowerUp" else "Default",
                "components": [{"type": "TrackObject"}, *movable(), *components]}
        if children:
            root["children"] = children
        pools[name] = output.template(f"{FOLDER}/{name}", root)
    return pools | wrecks(output)
