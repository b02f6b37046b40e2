"""How Vorbald moves, and when he fires. Times are seconds, turns degrees."""
from .vorbald import FOLDER

FIGURE, PILOT = "Figure", "Figure/Pilot"
AT_REST = {"Left arm": [-40, 0, -25], "Right arm": [-40, 0, 25], "Head": [0, 0, 0]}


def clip(output, name, length, loop=False, **parts):
    """`parts`: turns of each part at equal distances; `at`: where the figure is, its height alone or all three."""
    names = {"lean": FIGURE, "head": f"{PILOT}/Head", "left": f"{PILOT}/Left arm", "right": f"{PILOT}/Right arm",
             "cannon": f"{FIGURE}/Cannon", "left_wing": f"{FIGURE}/Left wing", "right_wing": f"{FIGURE}/Right wing"}

    def track(target, member, values):
        last = max(len(values) - 1, 1)
        return {"target": target, "member": member, "keys": [[length * i / last, value] for i, value in enumerate(values)]}
    tracks = [track(names[part], "rotation", values) for part, values in parts.items() if part in names]
    if "at" in parts:
        tracks.append(track(FIGURE, "position", [v if isinstance(v, list) else [0, v, 0] for v in parts["at"]]))
    if "recoil" in parts:
        tracks.append(track(f"{FIGURE}/Cannon", "position", [[0, -0.95, 0.55 - back] for back in parts["recoil"]]))
    output.write(f"resources/{FOLDER}/{name}.clip.json", {"length": length, "loop": loop, "tracks": tracks})


def flap(*angles):
    """Of both wings: up is positive. The left one is turned around."""
    return {"right_wing": [[0, -a * 0.5, a] for a in angles], "left_wing": [[0, 180 + a * 0.5, a] for a in angles]}


def still(limb, *others):
    return [AT_REST[limb], *others, AT_REST[limb]]


def motions(output):
    clip(output, "hover", 1.8, True, at=[0, 0.22, 0, -0.18, 0], lean=[[0, 0, 3], [-3, 0, 0], [0, 0, -3], [3, 0, 0], [0, 0, 3]],
         left=still("Left arm", [-55, 0, -20]), right=still("Right arm", [-25, 0, 30]), head=still("Head", [6, 0, 0]),
         **flap(0, 14, 0, -10, 0))
    clip(output, "taunt", 2.2, at=[0, 0.7, 0.3, 0.6, 0.3, 0.6, 0],
         lean=[[0, 0, 0], [-16, 0, 0], [-10, 0, 6], [-16, 0, -6], [-10, 0, 6], [-14, 0, 0], [0, 0, 0]],
         head=still("Head", [-24, 0, 0], [-10, 0, 8], [-24, 0, -8], [-10, 0, 8], [-20, 0, 0]),
         left=still("Left arm", [-60, 0, -150], [-60, 0, -125], [-60, 0, -155], [-60, 0, -125], [-60, 0, -150]),
         right=still("Right arm", [-60, 0, 150], [-60, 0, 125], [-60, 0, 155], [-60, 0, 125], [-60, 0, 150]),
         **flap(0, 28, 6, 28, 6, 24, 0))
    clip(output, "fire", 0.36, lean=[[0, 0, 0], [-14, 0, 0], [10, 0, 0]], cannon=[[14, 0, 0], [-8, 0, 0], [24, 0, 0]],
         recoil=[0, 0.5, -0.15], right=[AT_REST["Right arm"], [-150, 0, 20], [-88, 0, 0]], **flap(0, 20, -12))
    clip(output, "recoil", 0.3, lean=[[10, 0, 0], [-6, 0, 0], [0, 0, 0]], cannon=[[24, 0, 0], [14, 0, 0]], recoil=[-0.15, 0.4, 0],
         right=[[-88, 0, 0], [-80, 0, 0], AT_REST["Right arm"]], **flap(-12, 6, 0))
    despair = dict(left=still("Left arm", [-150, 0, -30], [-170, 0, 20], [-150, 0, -30]),
                   right=still("Right arm", [-150, 0, 30], [-170, 0, -20], [-150, 0, 30]),
                   head=still("Head", [-30, 20, 0], [10, -20, 0]))
    clip(output, "hit_spin", 0.9, lean=[[0, 0, 0], [-20, 120, 10], [-10, 240, -10], [0, 360, 0]], at=[0, 0.8, 0.3, 0], **despair)
    clip(output, "hit_roll", 0.9, lean=[[0, 0, 0], [0, 0, 120], [0, 0, 240], [0, 0, 360]], at=[0, 1.0, 0.6, 0], **despair)
    clip(output, "hit_back", 0.9, lean=[[0, 0, 0], [-50, 0, 8], [-24, 0, -8], [6, 0, 0], [0, 0, 0]],
         at=[[0, 0, 0], [0, 1.0, -1.6], [0, 0.4, -1.0], [0, 0, 0]], **despair)
    clip(output, "hit_shake", 0.9, lean=[[0, 0, 0], [10, 0, 26], [10, 0, -26], [8, 0, 20], [6, 0, -16], [0, 0, 8], [0, 0, 0]],
         at=[0, -0.7, -0.3, 0], **despair)
    clip(output, "defeat", 2.4, lean=[[0, 0, 0], [-30, 60, 30], [-10, 200, -40], [20, 420, 30], [30, 700, 60]],
         at=[[0, 0, 0], [0, 1.2, 0], [1, 0, -1], [3, 3, -8], [9, 16, -30]], **despair)
    clip(output, "intro", 3, at=[[-1.2, 10, 24], [0.4, 3.4, 12], [0.6, 4.0, 11.4], [0.6, 3.4, 11.4], [0.4, 3.9, 12], [-6, 26, 46]],
         lean=[[20, 165, 0], [-8, 168, 0], [-16, 168, 4], [-10, 168, -4], [0, 150, 10], [20, 20, 20]],
         left=still("Left arm", [-60, 0, -150], [-60, 0, -125], [-60, 0, -155], [-60, 0, -125]),
         right=still("Right arm", [-60, 0, 150], [-60, 0, 125], [-60, 0, 155], [-60, 0, 125]),
         head=still("Head", [-20, 0, 0], [-8, 0, 6], [-20, 0, -6], [0, 0, 0]), **flap(0, 24, 4, 24, 4, 0))
    controllers(output)


HITS = ["hit_spin", "hit_roll", "hit_back", "hit_shake"]


def controllers(output):
    def to(name, *when, blend=0.12, **more):
        return {"to": name, "when": list(when), "blend": blend, **more}

    def state(name, *transitions, motion=None, **more):
        return {"name": name, "clip": f"{FOLDER}/{motion or name}", "transitions": list(transitions), **more}
    throws = {"hooks": [{"type": "SMBMineFiring"}]}
    swings_back = {"hooks": [{"type": "SMBPlayBossAudio", "m_playOnExitAudioClip": "sounds/whip_2"}]}
    again = [to("fire again", "CanFire", afterClip=True, blend=0.05), to("recoil", afterClip=True, blend=0.05)]
    output.write(f"resources/{FOLDER}/boss.animator.json", {
        "parameters": {"OnOutroTaunt": "trigger", "OnTakeHit": "trigger", "OnTakeHitIndex": 0, "OnFire": "trigger",
                       "OnIntro": "trigger", "CanFire": False, "CanFireMultiple": False},
        "layers": [{
            "any": [to("defeat", "OnOutroTaunt"), to("taunt", "OnIntro"),
                    *[to(hit, "OnTakeHit", f"OnTakeHitIndex = {i}", blend=0.05) for i, hit in enumerate(HITS)]],
            "states": [
                state("hover", to("fire", "OnFire", blend=0.05), to("fire", "CanFire", blend=0.05)),
                state("taunt", to("hover", afterClip=True)),
                # A mine leaves as the state ends; several that are due follow on each other.
                state("fire", {**again[0], "when": ["CanFireMultiple"]}, again[1], **throws),
                state("fire again", {**again[0], "to": "fire", "when": ["CanFireMultiple"]}, again[1], motion="fire", speed=1.4,
                      **throws),
                state("recoil", to("hover", afterClip=True)),
                *[state(hit, to("hover", afterClip=True), **swings_back) for hit in HITS], state("defeat")]}]})
    output.write(f"resources/{FOLDER}/intro.animator.json", {
        "layers": [{"states": [{"name": "Vorbald_Intro", "clip": f"{FOLDER}/intro"}]}]})
