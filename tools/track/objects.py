"""What the object pools hold: one template for each kind of thing that stands on the track besides obstacles."""
from obstacles import AVOID, THICK
from shapes import ball, box, cone, lathe, part, post, prism, row

GOLD, GOLD_2 = "#ffd23f", "#fff3b8"
FOLDER = "Track/objects"


def movable():
    return [{"type": "TrackMovable", "enabled": False}, {"type": "SpeedDescriptor"}]


def trigger(at, size):
    return {"type": "BoxCollider", "trigger": True, "centre": at, "size": size}


def star(points, outer, inner):
    import math
    return [((outer if i % 2 == 0 else inner) * math.sin(math.pi * i / points),
             (outer if i % 2 == 0 else inner) * math.cos(math.pi * i / points)) for i in range(2 * points)][::-1]


# --- models of power-ups: each a big plain sign inside the same pale ring ---------------------------------------------
HALO = part("Torus", (0, 1, 0), (1.5, 1.2, 1.5), "#ffffff", rotation=[90, 0, 0], radius=0.045, sides=18, glow=0.7)
MODELS = {
    "m_magnetModel": [prism([(-0.42, 0.35), (-0.42, -0.1), (-0.25, -0.4), (0.25, -0.4), (0.42, -0.1), (0.42, 0.35),
                             (0.16, 0.35), (0.16, -0.05), (0.08, -0.14), (-0.08, -0.14), (-0.16, -0.05), (-0.16, 0.35)],
                            (0, 1, 0), 0.24, "#e8413c"),
                      box((-0.29, 1.22, 0), (0.28, 0.2, 0.26), "#f4f6fa", mirror=True)],
    "m_shieldModel": [prism([(0, -0.48), (0.4, -0.05), (0.4, 0.36), (0, 0.46), (-0.4, 0.36), (-0.4, -0.05)], (0, 1, 0), 0.2,
                            "#34b6ff"),
                      prism([(0, -0.3), (0.24, -0.02), (0.24, 0.24), (0, 0.3), (-0.24, 0.24), (-0.24, -0.02)], (0, 1, 0), 0.28,
                            "#e6f7ff")],
    "m_scoreDoublerModel": [prism([(-0.46, -0.3), (-0.3, -0.3), (-0.18, -0.1), (-0.06, -0.3), (0.1, -0.3), (-0.1, 0), (0.1, 0.3),
                                   (-0.06, 0.3), (-0.18, 0.1), (-0.3, 0.3), (-0.46, 0.3), (-0.26, 0)], (-0.02, 1, 0), 0.24, "#a45bff"),
                            prism([(0.14, -0.3), (0.5, -0.3), (0.5, -0.17), (0.33, -0.17), (0.5, 0.04), (0.5, 0.3), (0.14, 0.3),
                                   (0.14, 0.17), (0.36, 0.17), (0.36, 0.08), (0.14, -0.14)], (-0.02, 1, 0), 0.24, "#ffffff")],
    "m_grapnelModel": [part("Cylinder", (0, 1, 0), (0.14, 1.0, 0.14), "#9dfff0", sides=6, glow=1),
                       prism([(0, 0.5), (-0.34, 0.12), (-0.14, 0.12), (-0.14, -0.2), (0.14, -0.2), (0.14, 0.12), (0.34, 0.12)],
                             (0, 1.02, 0), 0.24, "#19c3a6")],
    "m_smashModeModel": [prism(star(8, 0.5, 0.24), (0, 1, 0), 0.24, "#ff7a2f")],
    "m_orbMagnetModel": [ball((0, 1, 0), 0.6, "#3f7bff", sides=10, glow=0.5)],
    "m_ringsSmallModel": [part("Torus", (0, 0.9, 0), (0.62, 0.7, 0.62), GOLD, rotation=[90, 0, 0], radius=0.08, sides=14),
                          part("Torus", (0.2, 1.15, 0.12), (0.62, 0.7, 0.62), GOLD_2, rotation=[90, 0, 0], radius=0.08, sides=14)],
    "m_ringsLargeModel": [part("Torus", (x, y, z), (0.66, 0.8, 0.66), colour, rotation=[90, 0, 0], radius=0.08, sides=14)
                          for x, y, z, colour in ((-0.28, 0.8, 0, GOLD), (0.28, 0.8, 0.05, GOLD), (0, 1.25, 0.1, GOLD_2))],
    "m_grnModel": [lathe([(0, -0.5), (0.34, 0.08), (0.24, 0.3), (0, 0.3)], (0, 1.05, 0), "#d3173c", sides=6, glow=0.25)],
}


def power_up(output):
    children, fields = [], {}
    for field, parts in MODELS.items():
        name = field[2:-5].capitalize()
        fields[field] = name
        mesh = output.mesh(f"{FOLDER}/PowerUp {name}", parts + [HALO])
        children.append({"name": name, "active": False, "components": [{"type": "MeshRenderer", "mesh": mesh}]})
    return [{"type": "PowerUp", **fields}, trigger([0, 1, 0], [1.3, 1.8, THICK])], children, None


# --- enemies: dark bodies, a red light as an eye -----------------------------------------------------------------------
BODY, BODY_2, EYE = "#5b3f8c", "#c9b6ff", "#ff4d4d"


def bee():
    return [ball((0, 1.15, 0), (0.75, 0.68, 0.95), "#f2a72e"), ball((0, 1.15, 0.1), (0.79, 0.72, 0.3), BODY),
            box((-0.16, 1.16, -0.44), (0.16, 0.16, 0.1), EYE, glow=1, mirror=True),
            part("Cone", (0, 1.1, 0.6), (0.2, 0.4, 0.2), BODY, rotation=[90, 0, 0], sides=5, smooth=0),
            box((0.62, 1.42, 0.05), (0.8, 0.05, 0.36), "#e9fbff", rotation=[0, 0, 18], mirror=True)]


def crab():
    return [ball((0, 0.5, 0), (1.15, 0.62, 0.8), AVOID), box((-0.2, 0.78, -0.2), (0.07, 0.26, 0.07), BODY, mirror=True),
            ball((-0.2, 1.08, -0.2), 0.2, "#ffffff", sides=6, glow=0.4, mirror=True),
            ball((0.68, 0.56, -0.34), (0.4, 0.34, 0.4), "#ff8a5c", mirror=True),
            row(box((0.46, 0, -0.22), (0.12, 0.34, 0.12), BODY, mirror=True), 3, (0.06, 0, 0.22))]


def roller():
    return [part("Cylinder", (0, 0.55, 0), (1.1, 1.0, 1.1), BODY, rotation=[0, 0, 90], sides=10, smooth=0),
            part("Torus", (0.3, 0.55, 0), (1.24, 0.9, 1.24), BODY_2, rotation=[0, 0, 90], radius=0.06, sides=10, mirror=True),
            box((0, 0.47, -0.54), (0.6, 0.14, 0.1), EYE, glow=1)]


def enemy(kind, look, height=1.0):
    return ([{"type": "Enemy", "m_kind": kind}, trigger([0, height, 0], [1.1, 1.0, THICK])], [], look)


# --- furniture ---------------------------------------------------------------------------------------------------------
def spring():
    return [box((0, 0, 0), (1.2, 0.14, 1.2), "#384a86"), row(part("Torus", (0, 0.22, 0), (0.8, 0.8, 0.8), "#dfe7ff", radius=0.07, sides=12), 3, (0, 0.13, 0)),
            part("Cylinder", (0, 0.62, 0), (1.25, 0.16, 1.25), "#ff4f9a", sides=12, smooth=0),
            part("Cylinder", (0, 0.71, 0), (0.7, 0.04, 0.7), "#fff2f8", sides=12, smooth=0, glow=0.4)]


def lunge_pad():
    arrow = [(-0.5, 0), (0, 0.42), (0.5, 0), (0.5, 0.26), (0, 0.68), (-0.5, 0.26)]
    return [box((0, 0, 0), (1.36, 0.05, 2.6), "#1f3f7a"),
            row(prism(arrow, (0, 0.06, -1.1), 0.04, "#58f0ff", rotation=[90, 0, 0], glow=1), 3, (0, 0, 0.75))]


def hoop():
    return [part("Torus", (0, 2.6, 0), (2.2, 1.6, 2.2), "#ff9d2e", rotation=[90, 0, 0], radius=0.05, sides=18, glow=0.4),
            row(part("Torus", (0, 2.6, 0.16), (2.35, 1.0, 2.35), "#ffffff", rotation=[90, 0, 0], radius=0.03, sides=18, glow=0.4), 1, (0, 0, 0))]


def splitter():
    """A prow that parts the way; too high to jump."""
    return [prism([(-0.72, 0), (0.72, 0), (0, 1.3)], (0, 0, 0), 3.4, AVOID, rotation=[-90, 0, 0]),
            prism([(-0.74, 0), (0.74, 0), (0, 1.34)], (0, 3.1, 0), 0.3, "#fff0ee", rotation=[-90, 0, 0], glow=0.3)]


def marker(components, size=(4.8, 4, THICK)):
    return [*components, trigger([0, size[1] / 2, 0], list(size))], [], None


KINDS = {
    "Ring Streak": lambda _: ([{"type": "LightWeightRingStreak"}], [], None),
    "PowerUp": power_up,
    "EnemyBee": lambda _: enemy("Bee", bee()),
    "EnemyCrab": lambda _: enemy("Crab", crab(), 0.5),
    "EnemyRollik": lambda _: enemy("Rollik", roller(), 0.55),
    "EnemyBeeWithAttack": lambda _: enemy("BeeWithAttack", bee() + [cone((0, 0.55, -0.1), 0.3, 0.3, EYE, glow=0.6)]),
    "Spring": lambda _: ([{"type": "Spring"}, trigger([0, 0.6, 0], [1.3, 1.2, THICK])], [], spring()),
    "Lungepad": lambda _: ([{"type": "Lungepad"}, trigger([0, 0.3, 0], [1.3, 0.6, 2.6])], [], lunge_pad()),
    "ObjectHoop": lambda _: ([{"type": "Hoop"}, trigger([0, 2.6, 0], [1.7, 1.8, THICK])], [], hoop()),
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
    return pools
