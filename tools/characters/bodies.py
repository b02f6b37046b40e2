"""What is seen of a runner: his body, which an Animator moves, and the motions for it.

A body is the template "body" in the character's folder. Its Animator stands on the root and takes the controller
"Characters/runner"; below it runner.py looks for the objects of PLACES.
"""
import math
import re
from pathlib import Path

PLACES = {"m_headBone": "Figure/Head", "m_handBone": "Figure/Right arm/Hand", "m_skeletonRoot": "Figure"}

LIMBS = {"Left leg": (-0.12, 0.76, 0), "Right leg": (0.12, 0.76, 0), "Left arm": (-0.3, 1.28, 0),
         "Right arm": (0.3, 1.28, 0)}


def part(shape, position, scale, colour, **more):
    return {"shape": shape, "position": position, "scale": scale, "colour": colour, **more}


def body(output, person):
    torso = output.mesh(f"{person.folder}/Torso", [
        part("RoundedBox", [0, 1.06, 0], [0.46, 0.56, 0.3], person.outfit, bottomColour=person.dark, radius=0.1),
        part("RoundedBox", [0, 1.1, -0.21], [0.34, 0.4, 0.16], person.trousers, radius=0.06),
        part("RoundedBox", [0, 1.16, -0.3], [0.2, 0.12, 0.05], person.accent, radius=0.02),
        part("RoundedBox", [0, 0.76, 0], [0.42, 0.18, 0.28], person.trousers, radius=0.07),
        part("Sphere", [0, 1.56, 0.02], [0.4, 0.42, 0.4], person.skin),
        part("Sphere", [0, 1.62, -0.03], [0.44, 0.4, 0.42], person.hair),
        part("Cylinder", [0, 1.6, 0.01], [0.46, 0.07, 0.44], person.accent, rotation=[-8, 0, 0]),
        part("Cone", [0, 1.66, -0.28], [0.16, 0.34, 0.16], person.hair, rotation=[-110, 0, 0], sides=7)])
    leg = output.mesh(f"{person.folder}/Leg", [
        part("RoundedBox", [0, -0.3, 0], [0.17, 0.6, 0.19], person.trousers, radius=0.07),
        part("RoundedBox", [0, -0.66, 0.06], [0.2, 0.16, 0.36], person.accent, radius=0.07)])
    arm = output.mesh(f"{person.folder}/Arm", [
        part("RoundedBox", [0, -0.2, 0], [0.14, 0.44, 0.15], person.outfit, radius=0.06),
        part("Sphere", [0, -0.46, 0], [0.17, 0.17, 0.17], person.skin)])

    def limb(name):
        made = {"name": name, "position": LIMBS[name], "components": [
            {"type": "MeshRenderer", "mesh": leg if "leg" in name else arm}]}
        if name == "Right arm":
            made["children"] = [{"name": "Hand", "position": [0, -0.46, 0]}]
        return made

    output.template(f"{person.folder}/body", {
        "name": "Body", "components": [{"type": "Animator", "controller": "Characters/runner"}],
        "children": [{"name": "Figure", "components": [{"type": "MeshRenderer", "mesh": torso}],
                      "children": [{"name": "Head", "position": [0, 1.56, 0]}] + [limb(name) for name in LIMBS]}]})


# --- motions ----------------------------------------------------------------------------------------------------------

def tumble(height, middle=0.95, keys=12):
    """Head over heels about the middle of the body, at that height."""
    turns = [math.radians(360 * i / keys) for i in range(keys + 1)]
    return [[360 * i / keys for i in range(keys + 1)],
            [[0, height - middle * math.cos(turn), -middle * math.sin(turn)] for turn in turns]]


def clip(output, name, length, tilt, place, legs, arms, loop=True):
    """Values at the keys, at equal distances: how far the figure leans forward in degrees, where it is or how high, and
    how far each limb is lifted forward; a pair of lists has the left and the right one."""
    def keys(values):
        return [[length * i / max(len(values) - 1, 1), value] for i, value in enumerate(values)]

    def limb(name, angles, spread):
        return {"target": f"Figure/{name}", "member": "rotation", "keys": keys([[-a, 0, spread] for a in angles])}

    def both(angles):
        return angles if isinstance(angles, tuple) else (angles, angles)
    tilts = tilt if isinstance(tilt, list) else [tilt]
    places = [at if isinstance(at, list) else [0, at, 0] for at in (place if isinstance(place, list) else [place])]
    output.write(f"resources/Characters/motions/{name}.clip.json", {"length": length, "loop": loop, "tracks": [
        {"target": "Figure", "member": "rotation", "keys": keys([[degrees, 0, 0] for degrees in tilts])},
        {"target": "Figure", "member": "position", "keys": keys(places)},
        limb("Left leg", both(legs)[0], 0), limb("Right leg", both(legs)[1], 0),
        limb("Left arm", both(arms)[0], -8), limb("Right arm", both(arms)[1], 8)]})


def motions(output):
    stride, back = [48, -2, -52, -2, 48], [-52, -2, 48, -2, -52]
    swing, swing_back = [-46, 0, 46, 0, -46], [46, 0, -46, 0, 46]
    bounce = [0.02, 0.12, 0.02, 0.12, 0.02]

    def wider(angles, factor):
        return [angle * factor for angle in angles]
    clip(output, "run", 0.56, 6, bounce, (stride, back), (swing, swing_back))
    clip(output, "sprint", 0.4, 16, bounce, (wider(stride, 1.2), wider(back, 1.2)), (wider(swing, 1.3), wider(swing_back, 1.3)))
    clip(output, "jump", 0.4, 4, 0, ([70], [-20]), ([150], [100]), loop=False)
    clip(output, "fall", 0.6, 8, 0, ([20, 35, 20], [-25, -10, -25]), [140, 160, 140])
    clip(output, "roll", 0.35, *tumble(height=0.5), [120], [100])
    clip(output, "slam", 0.3, 60, 0.1, [100], [-60])
    clip(output, "grind", 0.8, [-4, 4, -4], -0.12, ([25], [-25]), [80, 95, 80])
    clip(output, "hang", 1.2, [14, 20, 14], 0, ([-10, -25, -10], [-25, -10, -25]), ([20], [175]))
    clip(output, "lunge", 0.3, 40, 0, ([-20], [-45]), [170])
    clip(output, "stumble", 0.5, [6, 38, 6], 0, (stride, back), [90, 140, 20], loop=False)
    clip(output, "thrown", 0.4, [0, -60], 0, [40, 70], [60, 120], loop=False)
    clip(output, "tripped", 0.4, [10, 80], 0, [0, -30], [60, 160], loop=False)
    clip(output, "lying", 0.3, 88, 0.2, [0], [165], loop=False)
    clip(output, "get_up", 0.8, [88, 40, 6], [0.2, -0.3, 0], [0, 90, 0], [165, 60, 0], loop=False)
    clip(output, "cheer", 0.6, 0, [0, 0.25, 0], [0], [170, 150, 170])
    controller(output)


def controller(output):
    def to(state, *when, blend=0.1, **more):
        return {"to": state, "when": list(when), "blend": blend, **more}

    def motion(name):
        return f"Characters/motions/{name}"

    def state(name, *transitions, **more):
        return {"name": name, "clip": motion(name), "transitions": list(transitions), **more}

    def once(name):
        return state(name, to("run", afterClip=True))
    # Triggers stay set until a transition takes them: here only those that always are.
    moves = [to("hang", "On_Enable_Grapnel"), to("roll", "Enable_Roll", blend=0.05), to("jump", "Enable_Jump", blend=0.05),
             to("grind", "Enable_Grind"), to("soar", "Spring_Jump_Value > 0"), to("fall", "Falling_Value > 1"),
             to("lunge", "Enable_Lungeing")]
    triggers, flags, numbers = parameters()
    output.write("resources/Characters/runner.animator.json", {
        "parameters": {**{name: "trigger" for name in triggers}, **{name: False for name in flags},
                       **{name: 0.0 for name in numbers}},
        "layers": [{
            "any": [to("run", "On_Reset"), to("get_up", "On_Revive"), to("thrown", "On_Death_Rebound"),
                    to("tripped", "On_Death_Trip"), to("lying", "On_Death"), to("lost", "On_Run_Into_Gap"),
                    to("stumble", "On_Stumble", blend=0.05), to("slam", "On_Slam", blend=0.05),
                    to("cheer", "On_Celebrate")],
            "states": [
                state("run", *moves, to("sprint", "Speed_Value > 25", blend=0.3)),
                state("sprint", *moves, to("run", "Speed_Value < 24", blend=0.3)),
                state("jump", to("roll", "Enable_Roll"), to("fall", "Falling_Value > 1"), to("run", "!Enable_Jump")),
                state("fall", to("roll", "Enable_Roll"), to("grind", "Enable_Grind"), to("run", "Falling_Value < 1")),
                state("roll", to("jump", "Enable_Jump"), to("run", "!Enable_Roll")),
                state("slam", to("roll", "On_SlamEnd", "Enable_Roll"), to("run", "On_SlamEnd"), to("run", "!Enable_Roll")),
                state("grind", to("jump", "Enable_Jump"), to("run", "!Enable_Grind")),
                {**state("soar", to("grind", "Enable_Grind"), to("run", "Spring_Jump_Value = 0")), "clip": motion("fall")},
                state("hang", to("fall", "!On_Enable_Grapnel")),
                state("lunge", *moves[:-1], to("run", "!Enable_Lungeing")),
                {**state("lost"), "clip": motion("fall")},
                once("stumble"), state("thrown"), state("tripped"), state("lying"), once("get_up"), once("cheer")]}]})


def parameters():
    """The names that the game sets, from the one list that there is."""
    header = Path(__file__).resolve().parents[2] / "game/runner/character/animation_controller.h"
    text = header.read_text()
    return [re.findall(r"\w+", re.search(rf"#define ANIMATOR_{kind}((?:.*\\\n)*.*\n)", text).group(1))
            for kind in ("TRIGGERS", "BOOLS", "FLOATS")]
