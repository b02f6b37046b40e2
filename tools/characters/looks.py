"""The parts of each runner, as seen from their joints: limbs hang down from theirs, heads stand on the neck.

Players see them from behind: what tells one from the other stands on heads and backs.
"""
from dataclasses import dataclass

INK, WHITE = "#17304f", "#ffffff"


@dataclass
class Strand:
    """What hangs and lags behind. The links' meshes hang down from their joints."""
    name: str
    on: str  # "Look" (the head), "Chest" or "Hips"
    position: list
    length: float  # of one link
    links: list
    rotation: list = None
    stiffness: float = 120
    lightness: float = 1


def part(shape, position, scale, colour, **more):
    return {"shape": shape, "position": position, "scale": scale, "colour": colour, **more}


def box(position, scale, colour, **more):
    return part("RoundedBox", position, scale, colour, **{"radius": 0.2, "sides": 1, **more})


def ball(position, scale, colour, **more):
    return part("Sphere", position, scale if isinstance(scale, list) else [scale] * 3, colour, **{"sides": 10, **more})


def look(person):
    parts = common(person)
    trailing = []
    for name, more in OWN[person.name](person).items():
        if name == "trailing":
            trailing = more
        else:
            parts[name] = parts[name] + more
    return parts, trailing


def common(person):
    w, t = person.width, person.limbs
    return {
        "Hips": [box([0, 0.03, 0], [0.36 * w, 0.24, 0.27 + 0.04 * w], person.trousers),
                 box([0, 0.13, 0], [0.37 * w, 0.06, 0.29 + 0.04 * w], person.accent)],
        "Chest": [box([0, 0.2, 0], [0.4 * w, 0.46, 0.25 + 0.06 * w], person.outfit, bottomColour=person.shade, taper=1.15),
                  part("Cylinder", [0, 0.43, 0], [0.15, 0.1, 0.15], person.skin, sides=8)],
        "Head": [box([0, 0.2, 0.01], [0.42, 0.42, 0.4], person.skin, radius=0.32, sides=2),
                 ball([0.21, 0.17, 0.01], [0.08, 0.12, 0.09], person.skin, sides=6, mirror=True),
                 ball([0.095, 0.2, 0.2], [0.085, 0.13, 0.04], INK, sides=8, mirror=True),
                 ball([0.11, 0.235, 0.222], 0.03, WHITE, sides=5, glow=0.6, mirror=True)] + mouth(person),
        "Arm": [box([0, -0.12, 0], [0.13 * t, 0.34, 0.14 * t], person.outfit)],
        "Forearm": [box([0, -0.11, 0], [0.11 * t, 0.28, 0.12 * t], person.skin),
                    box([0, -0.28, 0.01], [0.14 * t, 0.15, 0.15 * t], person.accent, radius=0.3)],
        "Thigh": [box([0, -0.17, 0], [0.17 * t, 0.44, 0.19 * t], person.trousers)],
        "Shin": [box([0, -0.15, 0], [0.14 * t, 0.4, 0.15 * t], person.trousers)],
        "Foot": [box([0, -0.01, 0.05], [0.16 * t, 0.13, 0.33], person.accent),
                 box([0, -0.07, 0.055], [0.17 * t, 0.04, 0.35], WHITE)]}


def mouth(person):
    if person.name == "Korvo":  # he means it
        return [box([0, 0.08, 0.205], [0.11, 0.026, 0.03], INK, rotation=[0, 0, -8])]
    smile = [(-0.5, 0.28), (-0.3, -0.1), (0, -0.25), (0.3, -0.1), (0.5, 0.28)]
    opens = person.name in ("Wrenna", "Graff")
    upper = [(0.2, 0.3), (-0.2, 0.3)] if opens else [(0.26, 0.14), (0, 0), (-0.26, 0.14)]
    return [{**part("Outline", [0, 0.08, 0.205], [0.17, 0.17, 0.025], "#7c2233" if opens else INK, smooth=0), "outline": smile + upper}]


def ribbon(colour, width, length, end=None):
    """Two links, the second one pointed like a pennant."""
    return [[box([0, -length / 2, 0], [width, length * 1.1, 0.03], colour)],
            [part("Cone", [0, -length / 2, 0], [width, length * 1.2, 0.04], end or colour, rotation=[180, 0, 0], sides=4)]]


def jorrin(p):
    # up from the middle, then ever further back and to the sides
    middle = [([0, 0.5, 0.04], 0.4, 12), ([0, 0.54, -0.08], 0.5, -22), ([0, 0.46, -0.22], 0.52, -58), ([0, 0.3, -0.28], 0.44, -92)]
    sides = [([0.15, 0.47, 0.02], 0.4, [0, 0, -34]), ([0.15, 0.46, -0.14], 0.46, [-42, 0, -34]),
             ([0.17, 0.3, -0.2], 0.4, [-80, 0, -34])]
    return {
        "Head": [box([0, 0.31, -0.04], [0.45, 0.26, 0.4], p.hair, radius=0.3, sides=2),
                 *[part("Cone", at, [0.25, size, 0.2], p.hair, rotation=[tilt, 0, 0], sides=5, smooth=0) for at, size, tilt in middle],
                 *[part("Cone", at, [0.22, size, 0.2], p.hair, rotation=turn, sides=5, smooth=0, mirror=True)
                   for at, size, turn in sides],
                 box([0, 0.29, -0.015], [0.475, 0.08, 0.45], p.accent, radius=0.3, sides=2),
                 ball([0, 0.29, -0.23], 0.1, p.accent, sides=6)],
        "Chest": [part("Torus", [0, 0.41, 0], [0.34, 0.34, 0.34], p.accent, radius=0.14, sides=10)],
        "trailing": [Strand(f"Band {side}", "Look", [x, 0.29, -0.24], 0.3, ribbon(p.accent, 0.1, 0.3), [30, 0, x * 200],
                            60, 1.3) for side, x in (("left", -0.05), ("right", 0.05))]}


def korvo(p):
    return {
        "Head": [box([0, 0.2, -0.06], [0.45, 0.3, 0.36], p.hair),
                 ball([0, 0.34, 0], [0.5, 0.48, 0.5], p.outfit, bottomColour=p.shade),
                 part("Torus", [0, 0.31, 0], [0.56, 0.5, 0.54], p.accent, radius=0.13, sides=12),
                 ball([0, 0.63, -0.01], 0.19, p.accent, sides=8),
                 box([0.09, 0.285, 0.215], [0.1, 0.03, 0.03], p.hair, rotation=[0, 0, 14], mirror=True)],
        "Chest": [box([0, 0.08, 0], [0.56, 0.13, 0.4], p.outfit), box([0, 0.22, 0], [0.6, 0.13, 0.41], p.outfit),
                  box([0, 0.35, 0], [0.58, 0.13, 0.38], p.outfit),
                  box([0, 0.2, -0.27], [0.44, 0.42, 0.22], p.trousers), box([0, 0.14, -0.39], [0.26, 0.18, 0.06], "#a8642a"),
                  part("Cylinder", [0, 0.46, -0.28], [0.19, 0.66, 0.19], p.accent, rotation=[0, 0, 90], sides=8),
                  part("Cylinder", [0.18, 0.46, -0.28], [0.205, 0.05, 0.205], "#a8642a", rotation=[0, 0, 90], sides=8,
                       mirror=True)]}


def brund(p):
    return {
        "Head": [box([0, 0.31, -0.05], [0.46, 0.26, 0.4], p.hair, radius=0.3, sides=2),
                 box([0, 0.02, 0.1], [0.44, 0.26, 0.3], p.hair, taper=1.25, bottomColour="#7d160f"),
                 part("Cone", [0, -0.13, 0.16], [0.34, 0.24, 0.2], "#7d160f", rotation=[180, 0, 0], sides=6),
                 box([0.09, 0.285, 0.21], [0.11, 0.04, 0.04], "#7d160f", mirror=True),
                 box([0, 0.1, 0.26], [0.1, 0.03, 0.03], "#ffd9c0"), ball([0, 0.16, 0.22], [0.09, 0.08, 0.09], "#dd9f78")],
        "Chest": [box([0, 0.42, -0.01], [0.74, 0.16, 0.44], p.accent, radius=0.35, sides=2),
                  # the hammer on his back
                  part("Cylinder", [0.02, 0.26, -0.29], [0.07, 1.0, 0.07], "#8a5a34", rotation=[0, 0, -38], sides=6),
                  box([-0.29, 0.66, -0.29], [0.44, 0.26, 0.26], "#59627c", rotation=[0, 0, -38], radius=0.12),
                  box([-0.29, 0.66, -0.29], [0.1, 0.28, 0.28], "#ffcf4a", rotation=[0, 0, -38], radius=0.1)],
        "Forearm": [box([0, -0.12, 0], [0.24, 0.18, 0.24], p.shade), box([0, -0.04, 0], [0.26, 0.04, 0.26], "#ffcf4a")]}


def lira(p):
    bow = ribbon("#fff0f8", 0.12, 0.3, p.accent)
    return {
        "Head": [box([0, 0.29, -0.05], [0.46, 0.32, 0.4], p.hair, radius=0.32, sides=2),
                 ball([0.23, 0.47, -0.03], 0.27, p.hair, bottomColour="#b93c82", mirror=True),
                 part("Torus", [0.17, 0.39, -0.03], [0.22, 0.25, 0.22], p.accent, rotation=[0, 0, -45], radius=0.14,
                      sides=10, mirror=True),
                 ball([0.13, 0.12, 0.2], [0.05, 0.05, 0.02], p.accent, sides=5)],
        "Hips": [part("Cone", [0, 0.03, 0], [0.72, 0.36, 0.66], p.outfit, bottomColour="#ffd0ea", sides=10, smooth=0),
                 ball([0, 0.14, -0.17], 0.1, p.accent, sides=6),
                 ball([0.11, 0.16, -0.17], [0.2, 0.15, 0.07], "#fff0f8", rotation=[0, 0, 20], mirror=True)],
        "trailing": [Strand(f"Bow {side}", "Hips", [x, 0.12, -0.18], 0.3, bow, [35, 0, x * 250], 50, 1.3)
                     for side, x in (("left", -0.05), ("right", 0.05))]}


def wrenna(p):
    dark = "#b5621a"
    tail = [[ball([0, -0.1, 0], [0.28, 0.34, 0.24], p.hair)],
            [part("Cone", [0, -0.15, 0], [0.26, 0.42, 0.2], p.hair, bottomColour=dark, rotation=[180, 0, 0], sides=7)]]
    return {
        "Head": [box([0, 0.27, -0.05], [0.5, 0.36, 0.42], p.hair, radius=0.32, sides=2),
                 box([0.22, 0.1, -0.05], [0.11, 0.32, 0.26], p.hair, bottomColour=dark, mirror=True),
                 part("Cylinder", [0, 0.345, 0], [0.52, 0.06, 0.47], "#33481f", sides=12),
                 part("Cylinder", [0.11, 0.36, 0.22], [0.19, 0.08, 0.19], "#33481f", rotation=[80, 0, 0], sides=10, mirror=True),
                 part("Cylinder", [0.11, 0.365, 0.25], [0.14, 0.06, 0.14], "#8fe0ff", rotation=[80, 0, 0], sides=10, glow=0.4,
                      mirror=True),
                 ball([0, 0.33, -0.27], [0.13, 0.13, 0.1], "#33481f", sides=6)],
        "Chest": [box([0, 0.12, -0.2], [0.3, 0.26, 0.14], "#8a5a34"),
                  # a spanner looks out of the bag
                  box([0.14, 0.36, -0.21], [0.06, 0.4, 0.04], "#c8d4e4", rotation=[0, 0, -20]),
                  box([0.17, 0.56, -0.21], [0.05, 0.13, 0.05], "#c8d4e4", rotation=[0, 0, 10]),
                  box([0.27, 0.53, -0.21], [0.05, 0.13, 0.05], "#c8d4e4", rotation=[0, 0, -50])],
        "Hips": [box([0.19, 0, 0], [0.1, 0.18, 0.18], "#8a5a34", mirror=True)],
        "trailing": [Strand("Plait", "Look", [0, 0.33, -0.27], 0.25, tail, [40, 0, 0], 90, 0.7)]}


def ossik(p):
    flag = [[box([0, -0.14, 0], [0.02, 0.28, 0.16], "#ff7a3c")], [box([0, -0.1, 0], [0.02, 0.2, 0.1], "#ff7a3c")]]
    pad = [box([0, -0.02, 0.07], [0.17, 0.16, 0.1], p.accent)]
    return {
        "Head": [ball([0, 0.3, -0.02], [0.56, 0.46, 0.58], p.outfit, bottomColour="#0d7276"),
                 part("Cylinder", [0, 0.25, -0.01], [0.58, 0.06, 0.59], p.hair, sides=12),
                 part("Torus", [0, 0.3, -0.02], [0.62, 0.9, 0.5], p.accent, rotation=[0, 0, 90], radius=0.06, sides=14),
                 part("Torus", [0.095, 0.19, 0.215], [0.2, 0.1, 0.2], INK, rotation=[90, 0, 0], radius=0.07, sides=10, mirror=True)],
        "Chest": [ball([0, 0.16, -0.24], [0.58, 0.62, 0.44], p.shade, sides=8, smooth=0),
                  ball([0, 0.16, -0.38], [0.3, 0.34, 0.22], p.accent, sides=6, smooth=0),
                  part("Cylinder", [0.2, 0.66, -0.26], [0.025, 0.8, 0.025], p.accent, sides=5)],
        "Shin": pad, "Forearm": [box([0, 0, -0.05], [0.15, 0.14, 0.09], p.accent)],
        "trailing": [Strand("Flag", "Chest", [0.2, 0.98, -0.27], 0.24, flag, [80, 0, 0], 120, 0.5)]}


def graff(p):
    fins = [([0, 0.46, 0.17], 0.34, 22), ([0, 0.55, 0.08], 0.5, 4), ([0, 0.56, -0.05], 0.56, -18), ([0, 0.48, -0.19], 0.54, -46),
            ([0, 0.33, -0.28], 0.46, -78)]
    return {
        "Head": [box([0, 0.29, -0.04], [0.44, 0.28, 0.38], "#805535", radius=0.3, sides=2),
                 *[part("Cone", at, [0.17, size, 0.3], "#b987ff", bottomColour=p.hair, rotation=[tilt, 0, 0], sides=4, smooth=0)
                   for at, size, tilt in fins],
                 *[part("Cone", [0.09, 0.49, z], [0.17, 0.44, 0.22], "#b987ff", bottomColour=p.hair, rotation=[tilt, 0, -26],
                        sides=4, smooth=0, mirror=True) for z, tilt in ((0.08, 4), (-0.12, -30))],
                 part("Torus", [0, 0.24, 0], [0.56, 0.5, 0.56], "#2b2452", rotation=[90, 0, 0], radius=0.06, sides=14),
                 part("Cylinder", [0.26, 0.2, 0], [0.24, 0.12, 0.24], p.accent, rotation=[0, 0, 90], sides=10, mirror=True)],
        # a loudspeaker on his back
        "Chest": [box([0, 0.22, -0.24], [0.6, 0.36, 0.2], "#2b2452", radius=0.12),
                  part("Cylinder", [0.15, 0.22, -0.35], [0.25, 0.04, 0.25], p.accent, rotation=[90, 0, 0], sides=12, mirror=True),
                  part("Cylinder", [0.15, 0.22, -0.37], [0.15, 0.04, 0.15], "#5a4a9a", rotation=[90, 0, 0], sides=10, mirror=True),
                  part("Torus", [0, 0.4, -0.24], [0.36, 0.5, 0.24], p.accent, rotation=[90, 0, 0], radius=0.07, sides=10)],
        "Shin": [box([0, -0.2, 0], [0.24, 0.24, 0.26], p.trousers)]}


OWN = {"Jorrin": jorrin, "Korvo": korvo, "Brund": brund, "Lira": lira, "Wrenna": wrenna, "Ossik": ossik, "Graff": graff}
