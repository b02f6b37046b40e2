"""How each of them runs. While a foot is on the ground it moves back exactly as fast as the runner moves ahead, and the
animator plays the clip faster the faster he is: so nobody slides, at any speed."""
import math

from .poses import clip, stand

RUN, SPRINT = 24, 45  # units a second for which the clips are made
FRONT, BACK = 0.2, -0.42  # where a foot comes down and leaves, from below the hips

# After it has left: share of the way through the air, ahead, up, toe down.
SWING = [(0, BACK, 0.11, 48), (0.16, -0.56, 0.3, 78), (0.36, -0.34, 0.44, 66), (0.56, 0.12, 0.38, 24), (0.74, 0.42, 0.32, 0),
         (0.9, 0.38, 0.12, -12), (1, FRONT, 0, 0)]


def through(points, at):
    """A smooth way through points whose first number is the time."""
    i = max(k for k in range(len(points) - 1) if points[k][0] <= at) if at > 0 else 0
    a, b = points[i], points[i + 1]
    before, after = points[max(i - 1, 0)], points[min(i + 2, len(points) - 1)]
    span = b[0] - a[0]
    t = (at - a[0]) / span
    made = []
    for axis in range(1, len(a)):
        m0 = (b[axis] - before[axis]) / (b[0] - before[0]) * span
        m1 = (after[axis] - a[axis]) / (after[0] - a[0]) * span
        made.append((2 * t ** 3 - 3 * t ** 2 + 1) * a[axis] + (t ** 3 - 2 * t ** 2 + t) * m0
                    + (3 * t ** 2 - 2 * t ** 3) * b[axis] + (t ** 3 - t ** 2) * m1)
    return made


def foot(phase, share, wide):
    phase %= 1
    if phase < share:
        part = phase / share
        return stand(FRONT + (BACK - FRONT) * part, 0.11 * max(0, part * 2 - 1) ** 2, 48 * max(0, part * 2 - 1))
    ahead, up, toe = through(SWING, (phase - share) / (1 - share))
    return stand(ahead * wide, up * wide, toe)


def gait(output, person, name, speed, length, lean, wide, dip=0, taunts=0):
    """dip: how far he gives way in the first steps, after a fall. taunts: so many steps with a gesture, then he runs on."""
    g = person.gait
    length /= g.tempo
    share = (FRONT - BACK) * person.size / (speed * length)
    sprints = speed > RUN
    marks = sorted({round(i / 20, 4) for i in range(21)} |
                   {round((edge + side) % 1, 4) for edge in (0, share / 2, share) for side in (0, 0.5)})

    def pose(phase):
        wave = 2 * math.pi * (phase + 0.18)  # 1 when the left leg is lifted most
        left = math.cos(wave)
        sunk = dip * (1 - phase) ** 3
        up = -0.085 - sunk + g.bounce * (1 - math.cos(4 * math.pi * (phase - share / 2))) / 2
        arms = [(-g.arms * side * (1.2 if sprints else 1) + 4, g.apart + sunk * 160, g.elbow - 22 * side) for side in (left, -left)]
        if sprints and g.trailing:  # left behind, and shaking a little
            arms = [(-46 + 9 * side, 20 + 4 * side, 6) for side in (left, -left)]
        pitch = lean + sunk * 80
        turned = -left * g.sway * 1.2
        if taunts:  # over his shoulder at whoever is after him, a fist in the air
            shown = math.sin(math.pi * min(phase / taunts, 1)) ** 0.5
            turned += -95 * shown
            fist = 150 + 22 * math.sin(2 * wave)
            arms[1] = tuple(a + (b - a) * shown for a, b in zip(arms[1], (fist, 22, 40)))
        return dict(hips=(up, -0.02, pitch * 0.4, left * g.sway * 0.5, -left * g.sway),
                    chest=(pitch * 0.6, -left * g.sway * 0.6, left * g.sway * 2.2 + turned * 0.3), head=(-pitch * 0.85, 0, turned * 0.7),
                    left=foot(phase, share, wide), right=foot(phase + 0.5, share, wide), arms=arms)
    if taunts:
        marks = sorted({cycle + mark for cycle in range(taunts) for mark in marks})
    steps = [(round((step / 2 + 0.02) * length, 4), "Step") for step in range(2 * max(taunts, 1))]  # each foot comes down
    return clip(output, f"{person.folder}/{name}", [(phase * length, pose(phase)) for phase in marks],
                loop=not dip and not taunts, straight=True, events=steps)


def gaits(output, person):
    lean = person.gait.lean
    gait(output, person, "run", RUN, 0.36, lean, 0.94)
    gait(output, person, "sprint", SPRINT, 0.27, lean * 2, 1)
    gait(output, person, "land", RUN, 0.36, lean, 0.94, dip=0.1)
    gait(output, person, "intro", RUN, 0.36, lean, 0.94, taunts=4)
    idle(output, person)


def idle(output, person):
    """Each waits for the start as he is."""
    def at(breath, shift, turn, arms):
        return dict(hips=(-0.03 - 0.015 * breath, 0, 2, shift, 0), chest=(2 - 3 * breath, -shift, turn * 0.3),
                    head=(0, -shift, turn), left=stand(0.05), right=stand(-0.05, 0, 0), arms=arms)
    hips, down = (-25, 42, 95), (4, person.gait.apart * 0.6 + 6, 18)
    arms = {"Jorrin": (down, hips), "Korvo": ((38, 4, 100), (38, 4, 100)), "Brund": (hips, hips), "Lira": ((10, 40, 10),) * 2,
            "Wrenna": (down, (70, 10, 105)), "Ossik": ((42, 2, 70), (42, 2, 70)), "Graff": ((-10, 20, 20), (150, 30, 60))}
    pair = arms[person.name]
    clip(output, f"{person.folder}/idle", [(0, at(0, 3, 0, pair)), (0.6, at(1, 4, 14, pair)), (1.2, at(0, 0, 12, pair)),
                                           (1.8, at(1, -4, -14, pair)), (2.4, at(0, 3, 0, pair))], loop=True)
