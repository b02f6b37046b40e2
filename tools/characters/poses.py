"""Poses of a runner, and clips made of them. All lengths are those of a runner of ordinary size.

A pose says where hips, chest and head are and what the limbs do:
    hips    (higher by, ahead by, degrees forward, to the right, turned right)
    chest, head    (degrees forward, to the right, turned right)
    a leg   stand(ahead, up, toe down): the foot is there on the ground, whatever the hips do
            bent(forward, knee, toe down): degrees as seen from the hips
    an arm  (forward, away from the body, elbow)
"""
import math

from .bodies import ANKLE, CHEST, HIPS, SHIN, THIGH

STRAIGHT = dict(hips=(0, 0, 0, 0, 0), chest=(0, 0, 0), head=(0, 0, 0), left=None, right=None, arms=((0, 8, 10), (0, 8, 10)))


def stand(ahead=0.0, up=0.0, toe=0.0):
    return ("stand", ahead, up, toe)


def bent(forward, knee, toe=0.0):
    return ("bent", forward, knee, toe)


def leg(spec, hips):
    """How far thigh, shin and foot turn. Knees bend forward only."""
    kind, a, b, toe = spec
    if kind == "bent":
        return -a, b, toe
    higher, ahead, pitch = hips[:3]
    down, forward = HIPS + higher - ANKLE - b, a - ahead
    reach = min(max(math.hypot(down, forward), 0.12), (THIGH + SHIN) * 0.9995)
    knee = math.acos((THIGH ** 2 + SHIN ** 2 - reach ** 2) / (2 * THIGH * SHIN))
    lift = math.acos(min(1, (THIGH ** 2 + reach ** 2 - SHIN ** 2) / (2 * THIGH * reach)))
    thigh = -math.degrees(math.atan2(forward, down) + lift) - pitch
    shin = 180 - math.degrees(knee)
    return thigh, shin, toe - (pitch + thigh + shin)


def tracks_of(pose):
    """Pose -> (target, member) -> three numbers."""
    p = {**STRAIGHT, **pose}
    hips = p["hips"]
    made = {("Lean/Figure/Hips", "position"): [0, HIPS + hips[0], hips[1]],
            ("Lean/Figure/Hips", "rotation"): [hips[2], hips[4], -hips[3]],
            (CHEST, "rotation"): [p["chest"][0], p["chest"][2], -p["chest"][1]],
            (f"{CHEST}/Neck", "rotation"): [p["head"][0], p["head"][2], -p["head"][1]]}
    for i, side in enumerate(("Left", "Right")):
        out = 2 * i - 1
        thigh, shin, foot = leg(p[side.lower()] or stand(0), hips)
        path = f"Lean/Figure/Hips/{side} thigh"
        made[path, "rotation"] = [thigh, 0, 4 * out]
        made[f"{path}/Shin", "rotation"] = [shin, 0, 0]
        made[f"{path}/Shin/Foot", "rotation"] = [foot, 0, -4 * out]
        forward, away, elbow = p["arms"][i]
        made[f"{CHEST}/{side} arm", "rotation"] = [-forward, 0, away * out]
        made[f"{CHEST}/{side} arm/Forearm", "rotation"] = [-elbow, 0, 0]
    return made


def mirrored(pose):
    """The same on the other side."""
    p = {**STRAIGHT, **pose}
    h, c, n = p["hips"], p["chest"], p["head"]
    return dict(hips=(h[0], h[1], h[2], -h[3], -h[4]), chest=(c[0], -c[1], -c[2]), head=(n[0], -n[1], -n[2]),
                left=p["right"], right=p["left"], arms=(p["arms"][1], p["arms"][0]))


def smooth(times, values, i, loop):
    """The slope of a curve through the points, level where it turns round."""
    last = len(times) - 1
    if loop and i in (0, last):
        before, after = (values[0] - values[-2]) / (times[-1] - times[-2]), (values[1] - values[0]) / (times[1] - times[0])
    elif i in (0, last):
        return 0
    else:
        before = (values[i] - values[i - 1]) / (times[i] - times[i - 1])
        after = (values[i + 1] - values[i]) / (times[i + 1] - times[i])
    return 0 if before * after <= 0 else 2 * before * after / (before + after)


def track(target, member, times, values, loop=False, straight=False):
    def key(i):
        value = [round(number, 3) for number in values[i]]
        if straight:
            return [round(times[i], 4), value]
        slope = [round(smooth(times, [v[axis] for v in values], i, loop), 2) for axis in range(3)]
        return [round(times[i], 4), value, slope, slope]
    if all(value == values[0] for value in values):
        return {"target": target, "member": member, "keys": [[0, [round(number, 3) for number in values[0]]]]}
    return {"target": target, "member": member, "keys": [key(i) for i in range(len(times))]}


def clip(output, name, keys, loop=False, straight=False, events=(), more=()):
    """Keys: (seconds, pose). The last one is the clip's end."""
    times = [time for time, _ in keys]
    poses = [tracks_of(pose) for _, pose in keys]
    output.write(f"resources/{name}.clip.json", {
        "length": round(times[-1], 4) or 0.1, "loop": loop,
        "tracks": [track(*path, times, [pose[path] for pose in poses], loop, straight) for path in poses[0]] + list(more),
        **({"events": [{"time": time, "call": call} for time, call in events]} if events else {})})
    return name
