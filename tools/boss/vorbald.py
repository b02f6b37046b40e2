"""What is seen of Vorbald: a tyrant on a winged throne that spits mines. He looks along +z; the origin is the throne's
middle. About 8 wide, 5 high: he has to fill the sky 20 units before the camera."""
from shapes import ball, box, cone, lathe, part, prism, row

FOLDER = "Boss/Vorbald"
HULL, DEEP, GOLD, BRASS, PALE, DARK = "#6a35b8", "#2e1466", "#ffc738", "#c9762a", "#fff0d8", "#20123a"
CAPE, CAPE_LOW, SKIN, GLOW, HOT = "#f0314e", "#8a1340", "#c4f2e4", "#fff27a", "#ff7a2a"

WING = [(0, -0.35), (0.5, 0), (1.0, -0.35), (1.45, 0.45), (2.1, 0.15), (2.45, 0.95), (3.05, 0.7), (3.1, 1.45), (3.6, 2.1),
        (2.1, 1.95), (0.9, 1.25), (0, 0.35)]
SAIL = [(0.5, 0.2), (0.95, 0.05), (1.4, 0.75), (1.95, 0.5), (2.25, 1.2), (2.65, 1.1), (2.65, 1.3), (2.9, 1.7), (2.1, 1.6),
        (1.05, 1.0), (0.35, 0.2)]

MESHES = {
    "Throne": [
        ball((0, 0, 0), (3.3, 1.5, 2.8), HULL, sides=12, bottomColour=DEEP),
        part("Cylinder", (0, 0.06, 0), (3.5, 0.2, 3.0), GOLD, sides=12, smooth=0, bottomColour=BRASS),
        # a mask of a face, so that the machine itself looks at the runner
        prism([(0.25, 0), (0.5, -0.12), (0.92, 0.02), (1.0, 0.34)], (0, -0.42, 1.16), 0.3, GLOW, glow=1, mirror=True),
        prism([(0.16, 0.06), (0.3, -0.08), (1.16, 0.34), (1.14, 0.52)], (0, -0.3, 1.2), 0.34, DARK, mirror=True),
        row(cone((-0.75, -0.98, 1.0), 0.26, 0.42, PALE, sides=4, rotation=[180, 0, 0]), 4, (0.5, 0, 0)),
        part("Cone", (1.42, -0.2, 1.1), (0.36, 1.3, 0.36), PALE, rotation=[70, 30, 0], sides=6, smooth=0, mirror=True),
        # the back of the throne
        prism([(-0.95, 0), (0.95, 0), (1.2, 1.6), (0.75, 1.35), (0.55, 2.5), (0.2, 1.9), (0, 3.0), (-0.2, 1.9),
               (-0.55, 2.5), (-0.75, 1.35), (-1.2, 1.6)], (0, 0.5, -0.75), 0.24, GOLD, bottomColour=BRASS),
        prism([(-0.7, 0.1), (0.7, 0.1), (0.8, 1.2), (0, 2.1), (-0.8, 1.2)], (0, 0.5, -0.6), 0.2, CAPE,
              bottomColour=CAPE_LOW),
        # nozzles
        lathe([(0.3, 0.5), (0.42, 0.1), (0.36, 0)], (1.05, -0.95, -0.5), DARK, mirror=True),
        part("Cylinder", (1.05, -0.93, -0.5), (0.6, 0.1, 0.6), HOT, sides=8, glow=1, mirror=True),
    ],
    "Wing": [
        prism(WING, (0, 0, 0), 0.16, GOLD, bottomColour=BRASS),
        prism(SAIL, (0, 0, 0), 0.26, HULL, bottomColour=CAPE_LOW),
        part("Torus", (1.62, 0.95, 0), (0.9, 3.4, 0.9), DARK, rotation=[90, 0, 0], radius=0.09, sides=12),
        part("Cylinder", (1.62, 0.95, 0), (0.7, 0.4, 0.7), HOT, rotation=[90, 0, 0], sides=8, glow=1),
    ],
    "Cannon": [
        part("Cylinder", (0, 0, 0.3), (0.72, 1.0, 0.72), DARK, rotation=[90, 0, 0], sides=8, smooth=0),
        part("Torus", (0, 0, 0.84), (0.95, 1.6, 0.95), GOLD, rotation=[90, 0, 0], radius=0.13, sides=12),
        part("Cylinder", (0, 0, 0.82), (0.6, 0.06, 0.6), HOT, rotation=[90, 0, 0], sides=8, glow=1),
    ],
    "Body": [
        lathe([(0.62, 0), (0.66, 0.35), (0.5, 0.7), (0.62, 1.05), (0.3, 1.3)], (0, 0, 0), DARK, bottomColour=HULL,
              scale=[1, 1, 0.8]),
        prism([(-0.2, 0), (0.2, 0), (0.26, 1.1), (-0.26, 1.1)], (0, 0.12, 0.44), 0.12, CAPE, bottomColour=CAPE_LOW),
        row(ball((0, 0.42, 0.52), 0.13, GOLD, sides=6), 3, (0, 0.25, -0.01)),
        ball((0.66, 1.12, 0), (0.62, 0.46, 0.62), GOLD, sides=8, bottomColour=BRASS, mirror=True),
        cone((0.8, 1.26, 0), 0.2, 0.44, PALE, sides=5, rotation=[0, 0, -28], mirror=True),
    ],
    "Head": [
        # collar
        prism([(0, -0.1), (0.34, -0.1), (0.95, 0.55), (0.78, 1.05), (0.4, 0.5), (0, 0.4)], (0, 0, -0.26), 0.1, CAPE,
              bottomColour=CAPE_LOW, mirror=True),
        ball((0, 0.42, 0), (0.66, 0.86, 0.66), SKIN, sides=10, bottomColour="#8fd0c0"),
        cone((0, 0.3, 0.42), 0.17, 0.4, SKIN, sides=4, rotation=[70, 0, 0]),
        part("Cone", (0, -0.22, 0.24), (0.3, 0.72, 0.24), PALE, rotation=[168, 0, 0], sides=5, smooth=0),
        prism([(0.05, 0), (0.26, -0.05), (0.3, 0.12)], (0, 0.44, 0.3), 0.08, GLOW, glow=1, mirror=True),
        prism([(0.03, 0.02), (0.06, -0.05), (0.36, 0.1), (0.4, 0.24)], (0, 0.53, 0.32), 0.12, DARK, mirror=True),
        box((0, 0.1, 0.28), (0.32, 0.07, 0.08), DARK),
        part("Cylinder", (0, 0.78, 0), (0.76, 0.2, 0.76), GOLD, sides=8, smooth=0, bottomColour=BRASS),
        cone((0, 0.84, 0.26), 0.2, 0.62, GOLD, sides=4), cone((0.3, 0.84, 0.02), 0.18, 0.5, GOLD, sides=4, mirror=True,
                                                              rotation=[0, 0, -14]),
        ball((0, 0.8, 0.38), 0.17, CAPE, sides=6, glow=0.8),
    ],
    "Arm": [  # hangs from its shoulder
        part("Capsule", (0, -0.34, 0), (0.26, 0.4, 0.26), HULL, sides=7, smooth=0),
        part("Cylinder", (0, -0.72, 0), (0.36, 0.3, 0.36), GOLD, sides=7, smooth=0, taper=0.8),
        ball((0, -0.98, 0), 0.34, PALE, sides=7),
        row(cone((-0.11, -1.3, 0.06), 0.1, 0.26, PALE, sides=4, rotation=[180, 0, 0]), 3, (0.11, 0, 0)),
    ],
}


def shape(name, mesh, position=(0, 0, 0), rotation=(0, 0, 0), children=(), scale=None, components=()):
    made = {"name": name, "position": list(position), "rotation": list(rotation),
            "components": [{"type": "MeshRenderer", "mesh": f"{FOLDER}/{mesh}"}, *components], "children": list(children)}
    return made | ({"scale": list(scale)} if scale else {})


def jet(x):
    flame = {"type": "ParticleSystem", "rate": 45, "loop": True, "playOnEnable": True,
             "lifetime": {"min": 0.2, "max": 0.34}, "speed": {"min": 5, "max": 8}, "size": {"min": 0.35, "max": 0.65},
             "spread": 8, "startColour": "#ff8a2a70", "endColour": "#ff2a6000", "endSize": 0.3, "material": "effects/Glow"}
    return {"name": "Jet", "position": [x, -1.0, -0.5], "rotation": [105, 0, 0], "components": [flame]}


def model(output):
    for name, parts in MESHES.items():
        output.mesh(f"{FOLDER}/{name}", parts)
    pilot = {"name": "Pilot", "position": [0, 0.55, -0.05], "scale": [1.12, 1.12, 1.12], "components": [
        {"type": "MeshRenderer", "mesh": f"{FOLDER}/Body"}], "children": [
        shape("Head", "Head", (0, 1.3, 0.02)),
        shape("Left arm", "Arm", (-0.72, 1.05, 0.05), (-40, 0, -25)),
        shape("Right arm", "Arm", (0.72, 1.05, 0.05), (-40, 0, 25))]}
    figure = shape("Figure", "Throne", scale=(0.85, 0.85, 0.85), children=[
        pilot, shape("Right wing", "Wing", (1.35, 0.1, -0.35)),
        shape("Left wing", "Wing", (-1.35, 0.1, -0.35), (0, 180, 0)),
        shape("Cannon", "Cannon", (0, -0.95, 0.55), (14, 0, 0), [{"name": "Muzzle", "position": [0, 0, 1.1]}]),
        jet(-1.05), jet(1.05)])
    output.template(f"{FOLDER}/model", {
        "name": "Model", "note": "All that is seen of him. The scene at the start of a run borrows it.",
        "components": [{"type": "Animator", "controller": f"{FOLDER}/boss"}], "children": [figure]})
