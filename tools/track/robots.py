"""The robots in the runner's way: their parts, how these move, and the wrecks that fly to pieces.

Each has an outline of its own, readable from afar: the crab is low and raises its claws like a W, the roller is an H of
two toothed wheels, the bee a V of wings in the air, the bomber a T under its rotor. Red like all that is to be avoided,
with a pale rim and a bright eye, so that no ground swallows them.
"""
import math

from shapes import ball, box, cone, part, post, prism, row

FOLDER = "Track/objects"
RED, DEEP, PALE, DARK, EYE, GLOW = "#f0382f", "#b01c2c", "#fff1e4", "#2c2148", "#fffbd0", "#ff5a2a"


def ring_of(points, outer, inner):
    """The outline of a toothed wheel."""
    corners = []
    for i in range(points * 4):
        reach, angle = (outer, outer, inner, inner)[i % 4], math.tau * i / (points * 4)
        corners.append((reach * math.cos(angle), reach * math.sin(angle)))
    return corners


def eyes(at, size=1.0):
    """Two angry ones on a dark visor."""
    slit = [(0.03, -0.07), (0.2, -0.07), (0.23, 0.1), (0.03, 0)]
    return [box((at[0], at[1] - 0.13 * size, at[2] + 0.04), (0.54 * size, 0.28 * size, 0.1), DARK),
            prism([(x * size, y * size) for x, y in slit], at, 0.1, EYE, glow=1, mirror=True)]


# --- parts: meshes by name -------------------------------------------------------------------------------------------
MESHES = {
    "Crab body": [ball((0, 0.1, 0), (1.0, 0.62, 0.85), RED, sides=9, bottomColour=DEEP),
                  part("Cylinder", (0, 0.02, 0), (1.09, 0.1, 0.94), PALE, sides=9, smooth=0),
                  cone((0.24, 0.34, 0), 0.16, 0.26, PALE, sides=4, mirror=True), cone((0, 0.38, 0), 0.18, 0.32, PALE,
                                                                                       sides=4),
                  *eyes((0, 0.14, -0.45), 1.1)],
    "Crab claw": [box((0, -0.02, 0), (0.13, 0.4, 0.13), DARK),
                  prism([(0, 0.3), (0.2, 0.36), (0.28, 0.62), (0.16, 0.92), (0.14, 0.62), (0, 0.52), (-0.14, 0.62),
                         (-0.16, 0.92), (-0.28, 0.62), (-0.2, 0.36)], (0, 0, 0), 0.24, RED, bottomColour=DEEP),
                  prism([(-0.14, 0.34), (0.14, 0.34), (0.1, 0.46), (-0.1, 0.46)], (0, 0, 0), 0.3, PALE)],
    "Crab legs": [row(box((0.44, -0.38, -0.2), (0.12, 0.42, 0.1), DARK, rotation=[0, 0, 18], mirror=True), 2,
                      (0, 0, 0.4))],
    "Bee body": [ball((0, 0, 0), (0.62, 0.6, 1.0), RED, sides=8, bottomColour=DEEP),
                 ball((0, 0, 0.12), (0.66, 0.64, 0.2), PALE, sides=8),
                 part("Cone", (0, -0.12, 0.66), (0.18, 0.5, 0.18), DARK, rotation=[110, 0, 0], sides=5, smooth=0),
                 cone((0.14, 0.22, -0.3), 0.07, 0.34, DARK, sides=4, rotation=[-20, 0, -20], mirror=True),
                 *eyes((0, 0.04, -0.5), 0.95)],
    "Bee wing": [prism([(0, -0.05), (0.4, -0.14), (0.72, -0.06), (0.78, 0.1), (0.56, 0.26), (0.2, 0.16), (0, 0.07)],
                       (0, 0, 0), 0.05, PALE),
                 prism([(0.5, -0.13), (0.74, -0.07), (0.81, 0.1), (0.57, 0.28)], (0, 0, 0), 0.07, RED)],
    "Bomber body": [ball((0, 0, 0), (0.74, 0.8, 0.74), RED, sides=8, bottomColour=DEEP),
                    part("Cylinder", (0, 0, 0), (0.82, 0.1, 0.82), PALE, sides=8, smooth=0),
                    post((0, 0.36, 0), 0.12, 0.34, DARK), post((0, -0.66, 0), 0.34, 0.34, DARK, sides=6),
                    ball((0, -0.68, 0), 0.3, GLOW, sides=6, glow=1), *eyes((0, 0.06, -0.4))],
    "Bomber rotor": [prism([(-0.95, -0.09), (0.95, -0.09), (0.95, 0.09), (-0.95, 0.09)], (0, 0, 0), 0.05, PALE,
                           rotation=[90, 0, 0]),
                     prism([(-0.09, -0.95), (0.09, -0.95), (0.09, 0.95), (-0.09, 0.95)], (0, 0, 0), 0.05, RED,
                           rotation=[90, 0, 0]),
                     part("Torus", (0, 0, 0), (2.0, 1.0, 2.0), RED, radius=0.035, sides=14)],
    "Bomber attack": [ball((0, 0, 0), 0.5, "#fff3c0", sides=6, glow=1),
                      *[part("Cone", (0.42 * math.cos(a), 0.42 * math.sin(a), 0), (0.2, 0.5, 0.2), GLOW, sides=4,
                             smooth=0, glow=1, rotation=[0, 0, math.degrees(a) - 90])
                        for a in (math.tau * i / 8 for i in range(8))]],
    "Roller body": [box((0, -0.24, 0), (0.66, 0.46, 0.62), RED, bottomColour=DEEP), post((0, 0.2, 0), 0.3, 0.12, PALE),
                    part("Cylinder", (0, 0, 0), (0.16, 1.1, 0.16), DARK, rotation=[0, 0, 90], sides=6, smooth=0),
                    *eyes((0, 0.0, -0.36), 1.1)],
    "Roller wheel": [prism(ring_of(8, 0.7, 0.54), (0, 0, 0), 0.26, RED, rotation=[0, 90, 0], bottomColour=RED),
                     part("Cylinder", (0, 0, 0), (0.8, 0.32, 0.8), PALE, rotation=[0, 0, 90], sides=8, smooth=0),
                     part("Cylinder", (0, 0, 0), (0.4, 0.36, 0.4), DARK, rotation=[0, 0, 90], sides=6, smooth=0)],
}

# --- how they are put together: part, mesh, place, turn --------------------------------------------------------------
BUILT = {
    "Crab": (0.5, [("Shell", "Crab body", (0, 0, 0), (0, 0, 0)), ("Left claw", "Crab claw", (-0.5, 0.1, -0.1),
                                                                  (0, 0, 12)),
                   ("Right claw", "Crab claw", (0.5, 0.1, -0.1), (0, 0, -12)),
                   ("Front legs", "Crab legs", (0, 0, -0.1), (0, 0, 0)),
                   ("Back legs", "Crab legs", (0, 0, 0.1), (0, 0, 0))]),
    "Rollik": (0.7, [("Shell", "Roller body", (0, 0, 0), (0, 0, 0)), ("Left wheel", "Roller wheel", (-0.52, 0, 0),
                                                                      (0, 0, 0)),
                     ("Right wheel", "Roller wheel", (0.52, 0, 0), (0, 0, 0))]),
    "Bee": (1.2, [("Shell", "Bee body", (0, 0, 0), (0, 0, 0)), ("Left wing", "Bee wing", (-0.14, 0.2, 0.05),
                                                                (0, 180, 25)),
                  ("Right wing", "Bee wing", (0.14, 0.2, 0.05), (0, 0, 25))]),
    "Bomber": (1.35, [("Shell", "Bomber body", (0, 0, 0), (0, 0, 0)), ("Rotor", "Bomber rotor", (0, 0.72, 0),
                                                                       (0, 0, 0))]),
}


def track(target, member, length, *values):
    return {"target": target, "member": member,
            "keys": [[length * i / (len(values) - 1), list(value)] for i, value in enumerate(values)]}


def spin(target, length, axis, degrees=360, steps=6):
    turn = [[degrees * i / steps if n == axis else 0 for n in range(3)] for i in range(steps + 1)]
    return track(target, "rotation", length, *turn)


def flutter(length, low, high, count=1):
    return [track(f"{side} wing", "rotation", length, *([(0, yaw, low), (0, yaw, high)] * count + [(0, yaw, low)]))
            for side, yaw in (("Left", 180), ("Right", 0))]


def claws(length, *angles):
    return [track(f"{side} claw", "rotation", length, *[(lean, 0, sign * angle) for lean, angle in angles])
            for side, sign in (("Left", 1), ("Right", -1))]


def legs(length, lift):
    steps = [(0, 0, 0), (0, lift, 0), (0, 0, 0), (0, -lift, 0), (0, 0, 0)]
    return [track("Front legs", "rotation", length, *steps),
            track("Back legs", "rotation", length, *[(x, -y, z) for x, y, z in steps])]


# Motions by robot: length, tracks. "rest" while the runner is far, "wake" once he is near, "go" from then on, "strike"
# when it has hurt him, "fire" for the one that shoots.
MOTIONS = {
    "Crab": {
        "rest": (0.8, claws(0.8, (0, 6), (-8, 20), (0, 6)) + legs(0.8, 8)
                 + [track("Shell", "position", 0.8, (0, 0, 0), (0, 0.07, 0), (0, 0, 0))]),
        "wake": (0.3, claws(0.3, (0, 12), (-20, -10), (0, 12))),
        "go": (0.32, claws(0.32, (0, 2), (-10, 20), (0, 2)) + legs(0.32, 20)
               + [track("Shell", "rotation", 0.32, (0, 0, -5), (0, 0, 5), (0, 0, -5))]),
        "strike": (0.4, claws(0.4, (0, 12), (-70, -20), (0, 12)) + [track("Shell", "position", 0.4, (0, 0, 0),
                                                                         (0, 0.4, -0.2), (0, 0, 0))])},
    "Rollik": {
        "rest": (1.0, [track("Shell", "rotation", 1.0, (0, 0, 0), (12, 0, 0), (0, 0, 0), (-8, 0, 0), (0, 0, 0)),
                       *[track(f"{side} wheel", "rotation", 1.0, (0, 0, 0), (-14, 0, 0), (0, 0, 0))
                         for side in ("Left", "Right")]]),
        "wake": (0.3, [spin("Left wheel", 0.3, 0, -360), spin("Right wheel", 0.3, 0, -360),
                       track("Shell", "rotation", 0.3, (0, 0, 0), (-30, 0, 0), (0, 0, 0))]),
        "go": (0.6, [spin("Left wheel", 0.6, 0, -360), spin("Right wheel", 0.6, 0, -360),
                     track("Shell", "position", 0.6, (0, 0, 0), (0, 0.06, 0), (0, 0, 0), (0, 0.06, 0), (0, 0, 0))]),
        "strike": (0.4, [spin("Left wheel", 0.4, 0, 360), spin("Right wheel", 0.4, 0, 360),
                         track("Shell", "rotation", 0.4, (0, 0, 0), (40, 0, 0), (0, 0, 0))])},
    "Bee": {
        "rest": (0.96, flutter(0.96, 4, 52, 6) + [track("Shell", "position", 0.96, (0, 0, 0), (0, 0.14, 0), (0, 0, 0)),
                                                 track("Shell", "rotation", 0.96, (0, 0, -8), (0, 0, 8), (0, 0, -8))]),
        "wake": (0.3, flutter(0.3, 4, 60, 2)),
        "go": (0.48, flutter(0.48, 4, 52, 4) + [track("Shell", "rotation", 0.48, (-16, 0, -6), (-16, 0, 6),
                                                     (-16, 0, -6))]),
        "strike": (0.4, flutter(0.4, 30, 70, 2) + [track("Shell", "rotation", 0.4, (0, 0, 0), (-90, 0, 0), (0, 0, 0))])},
    "Bomber": {
        "rest": (0.6, [spin("Rotor", 0.6, 1), track("Shell", "rotation", 0.6, (0, 0, -5), (0, 0, 5), (0, 0, -5))]),
        "wake": (0.3, [spin("Rotor", 0.3, 1)]),
        "go": (0.4, [spin("Rotor", 0.4, 1), track("Shell", "rotation", 0.4, (-12, 0, 0), (-12, 0, 0))]),
        "strike": (0.4, [spin("Rotor", 0.4, 1, -360), track("Shell", "rotation", 0.4, (0, 0, 0), (-50, 0, 0), (0, 0, 0))]),
        "fire": (0.4, [spin("Rotor", 0.4, 1), track("Shell", "position", 0.4, (0, 0, 0), (0, 0.35, 0.2), (0, 0, 0)),
                       track("Shell", "rotation", 0.4, (0, 0, 0), (-35, 0, 0), (0, 0, 0))])},
}


def animator(output, robot):
    for name, (length, tracks) in MOTIONS[robot].items():
        clip = {"length": length, "tracks": tracks}
        if name in ("rest", "go"):
            clip["loop"] = True
        if name == "wake":
            clip["events"] = [{"time": length - 0.05, "call": "StartMoving"}]
        output.write(f"resources/{FOLDER}/robots/{robot} {name}.clip.json", clip)

    def state(name, after=None):
        made = {"name": name, "clip": f"{FOLDER}/robots/{robot} {name}"}
        return made | ({"transitions": [{"to": after, "afterClip": True, "blend": 0.1}]} if after else {})
    triggers = {"On_Activate_Distance": "wake", "On_Hit_Runner": "strike"}
    if "fire" in MOTIONS[robot]:
        triggers["On_Attack"] = "fire"
    output.write(f"resources/{FOLDER}/robots/{robot}.animator.json", {
        "parameters": {name: "trigger" for name in triggers}, "layers": [{
            "any": [{"to": to, "when": [name], "blend": 0.05} for name, to in triggers.items()],
            "states": [state("rest"), state("wake", "go"), state("go"), state("strike", "go")]
            + ([state("fire", "go")] if "fire" in MOTIONS[robot] else [])}]})
    return f"{FOLDER}/robots/{robot}"


def figure(output, robot, controller):
    """Its parts below an object with the animator that moves them; only the shell throws a shadow."""
    height, parts = BUILT[robot]
    helper = [{"type": "TrackMovableAnimatorHelper"}] if "Wreck" not in controller else []
    children = []
    for name, mesh, at, turn in parts:
        if f"resources/{FOLDER}/robots/{mesh}.mesh.json" not in output.files:
            output.mesh(f"{FOLDER}/robots/{mesh}", MESHES[mesh])
        renderer = {"type": "MeshRenderer", "mesh": f"{FOLDER}/robots/{mesh}"}
        if name != "Shell":
            renderer["castsShadow"] = False
        children.append({"name": name, "position": at, "rotation": turn, "components": [renderer]})
    return {"name": "Body", "position": [0, height, 0],
            "components": [{"type": "Animator", "controller": controller}, *helper], "children": children}


def attack(output, height):
    """Flies from the bomber to the ground in front of it and burns there, low enough to be jumped."""
    length, way = 0.3, 5
    output.mesh(f"{FOLDER}/robots/Bomber attack", MESHES["Bomber attack"])
    output.write(f"resources/{FOLDER}/robots/Bomber shot.clip.json", {"length": length, "tracks": [
        track("", "position", length, (0, height - 1, way), (0, 0.9, way / 2), (0, 0.5, 0))]})
    output.write(f"resources/{FOLDER}/robots/Bomber blaze.clip.json", {
        "length": 0.4, "loop": True, "tracks": [
            track("Star", "rotation", 0.4, (0, 0, 0), (0, 0, 22), (0, 0, 45)),
            track("Star", "scale", 0.4, (1, 1, 1), (1.35, 1.35, 1.35), (1, 1, 1))]})
    output.write(f"resources/{FOLDER}/robots/Bomber shot.animator.json", {"layers": [{"states": [
        {"name": "shot", "clip": f"{FOLDER}/robots/Bomber shot"}]}, {"states": [
            {"name": "blaze", "clip": f"{FOLDER}/robots/Bomber blaze"}]}]})
    star = {"name": "Star", "components": [{"type": "MeshRenderer", "mesh": f"{FOLDER}/robots/Bomber attack",
                                            "castsShadow": False}]}
    return {"name": "Attack", "active": False, "position": [0, 0, -way],
            "components": [{"type": "EnemyAttack", "m_attackPreLoadTime": 1, "m_attackRepresentation": "Shot"},
                           {"type": "BoxCollider", "trigger": True, "centre": [0, 0.4, 0], "size": [1.1, 0.8, 1.5]}],
            "children": [{"name": "Shot", "position": [0, 0.5, 0], "components": [
                {"type": "Animator", "controller": f"{FOLDER}/robots/Bomber shot"}], "children": [star]}]}


def enemy(output, robot, kind, collider):
    """Components and children of the object in its pool."""
    children = [figure(output, robot, animator(output, robot))]
    if kind == "BeeWithAttack":
        children.append(attack(output, BUILT[robot][0]))
    glides = [{"type": "Body", "interpolation": "Interpolate"}] if kind == "Rollik" else []
    return [{"type": "Enemy", "m_kind": kind, "m_smashExplosionPoint": "Body"}, collider, *glides], children, None


def wreck(output, robot):
    """The parts of the robot fly ahead of the runner, who is as fast as they are, and dwindle."""
    length, way, tracks = 0.9, 22, []
    for i, (name, _, at, _) in enumerate(BUILT[robot][1]):
        aside = (at[0] * 4 if at[0] else (-1) ** i * 0.6 * i)
        rise = 2.6 - 0.5 * i
        path = [(at[0] + aside * t, at[1] + rise * 4 * t * (1 - t) - 0.6 * t * t, at[2] + (way + 8) * t - 8 * t * t)
                for t in (n / 6 for n in range(7))]
        turn = [[200 * n * (1 if i % 2 else -1), 70 * n * i, 0] for n in range(7)]
        tracks += [track(name, "position", length, *path), track(name, "rotation", length, *turn),
                   track(name, "scale", length, (1, 1, 1), (1, 1, 1), (0.5, 0.5, 0.5), (0, 0, 0))]
    output.write(f"resources/{FOLDER}/robots/{robot} Wreck.clip.json", {"length": length, "tracks": tracks})
    output.write(f"resources/{FOLDER}/robots/{robot} Wreck.animator.json", {"layers": [{"states": [
        {"name": "burst", "clip": f"{FOLDER}/robots/{robot} Wreck"}]}]})
    body = figure(output, robot, f"{FOLDER}/robots/{robot} Wreck")
    return output.template(f"{FOLDER}/{robot}Wreck", {
        "name": f"{robot} wreck", "components": [{"type": "EnemyWreck", "m_clipSpeed": round(way / length, 1)}],
        "children": [body]})


def wrecks(output):
    """Name of each pool and its template."""
    return {f"{robot}Wreck": wreck(output, robot) for robot in BUILT}
