"""The clips that all runners share, for all that isn't running. See poses.py for how a pose is written."""
from .bodies import CHEST
from .poses import bent, clip, mirrored, stand, track

SHARED = "Characters/motions"


def motions(output):
    in_the_air(output)
    low(output)
    rails_and_beam(output)
    hits(output)
    joys(output)
    layers(output)


def in_the_air(output):
    push = dict(hips=(-0.16, 0, 10, 0, 0), chest=(10, 0, 0), head=(-12, 0, 0), left=stand(0.14), right=stand(-0.16, 0.1, 40),
                arms=((-50, 14, 20), (-50, 14, 20)))
    rise = dict(hips=(0.06, 0, 2, 0, 0), chest=(-4, 0, 6), head=(-6, 0, 0), left=bent(82, 96, 20), right=bent(-24, 26, 50),
                arms=((60, 20, 70), (158, 14, 20)))
    top = dict(hips=(0.04, 0, 10, 0, 0), chest=(6, 0, 0), head=(4, 0, 0), left=bent(72, 84, 20), right=bent(8, 62, 40),
               arms=((70, 62, 30), (100, 62, 30)))
    clip(output, f"{SHARED}/jump", [(0, push), (0.1, rise), (0.3, rise), (0.4, top)])
    down = dict(hips=(0, 0, 8, 0, 0), chest=(8, 0, 0), head=(10, 0, 0), left=bent(46, 50, 6), right=bent(6, 40, 26),
                arms=((110, 70, 20), (110, 70, 20)))
    reach = dict(down, left=bent(34, 28, -8), right=bent(12, 26, 6), arms=((130, 58, 15), (120, 76, 15)))
    waver = dict(down, left=bent(28, 30, -4), right=bent(18, 34, 8), arms=((112, 76, 15), (138, 56, 15)))
    clip(output, f"{SHARED}/fall", [(0, reach), (0.16, waver), (0.32, reach)], loop=True)
    # up from a spring: like an arrow, then a turn over, then down with arms and legs apart
    arrow = dict(hips=(0.05, 0, -4, 0, 0), chest=(-8, 0, 0), head=(-16, 0, 0), left=bent(-4, 6, 60), right=bent(6, 14, 60),
                 arms=((172, 6, 5), (172, 6, 5)))
    sway = dict(arrow, left=bent(6, 14, 60), right=bent(-4, 6, 60), chest=(-8, 0, 12))
    clip(output, f"{SHARED}/spring", [(0, arrow), (0.25, sway), (0.5, arrow)], loop=True)
    star = dict(hips=(0, 0, 52, 0, 0), chest=(-14, 0, 0), head=(-34, 0, 0), left=bent(0, 40, 40), right=bent(-12, 24, 40),
                arms=((96, 78, 12), (110, 70, 12)))
    clip(output, f"{SHARED}/soar", [(0, star), (0.3, mirrored(star)), (0.6, star)], loop=True)
    # over the edge: he treads air for a moment, and then he sees it
    tread = dict(down, arms=((170, 30, 10), (120, 50, 30)), left=bent(70, 60), right=bent(-30, 60))
    drop = [(0.45 + t, dict(mirrored(tread) if i % 2 else tread, hips=(-24 * t * t, 0, 8 + 40 * t, 0, 0)))
            for i, t in enumerate((0, 0.15, 0.3, 0.45, 0.6, 0.75, 0.9))]
    clip(output, f"{SHARED}/lost", [(0, tread), (0.15, mirrored(tread)), (0.3, dict(tread, hips=(0.06, 0, 4, 0, 0))), *drop])


def low(output):
    curled = dict(hips=(-0.42, 0, 70, 0, 0), chest=(44, 0, 0), head=(40, 0, 0), left=bent(118, 128, 20), right=bent(118, 128, 20),
                  arms=((70, 6, 96), (70, 6, 96)))
    turns = track("Lean/Figure/Ball", "rotation", [0, 0.27], [[0, 0, 0], [360, 0, 0]], straight=True)
    clip(output, f"{SHARED}/roll", [(0, curled), (0.27, curled)], loop=True, more=[turns])
    dive = dict(hips=(0.05, 0, 20, 0, 0), chest=(12, 0, 0), head=(-8, 0, 0), left=bent(100, 110, 30), right=bent(-4, 6, 40),
                arms=((-60, 40, 10), (-60, 40, 10)))
    clip(output, f"{SHARED}/slam", [(0, dict(dive, right=bent(90, 100, 30), arms=((160, 20, 30), (160, 20, 30)))), (0.08, dive),
                                    (0.2, dive)])


def rails_and_beam(output):
    def ride(side):
        return dict(hips=(-0.2, -0.04, 8, 5 * side, 32), chest=(10, 9 * side, -6), head=(-14, -12 * side, -26),
                    left=stand(0.24, 0, 0), right=stand(-0.26, 0, 0),
                    arms=((58 + 10 * side, 64 + 12 * side, 12), (-30 + 8 * side, 66 - 12 * side, 14)))
    clip(output, f"{SHARED}/grind", [(0, ride(1)), (0.35, ride(-1)), (0.7, ride(1))], loop=True)
    hop = dict(hips=(0, 0, 4, 0, 20), chest=(4, 0, 0), head=(0, 0, -18), left=bent(66, 80, 20), right=bent(54, 84, 20),
               arms=((100, 66, 20), (90, 70, 20)))
    clip(output, f"{SHARED}/hop", [(0, ride(0)), (0.08, hop), (0.2, hop), (0.3, ride(0)), (0.36, ride(0))])

    def hang(side):
        return dict(hips=(0.04, 0.02 * side, 18 + 7 * side, -4, 0), chest=(-12, -10, 8), head=(-16, 0, -8),
                    left=bent(-12 - 18 * side, 32 + 10 * side, 50), right=bent(10 - 16 * side, 54 - 10 * side, 50),
                    arms=((24 + 14 * side, 44, 26), (174 - 7 * side, 2, 2)))
    clip(output, f"{SHARED}/hang", [(0, hang(1)), (0.45, hang(-1)), (0.9, hang(1))], loop=True)
    # He throws the rope, leaps after it and dangles until it pulls: as long as m_grapnelLaunchTime
    throw = dict(hips=(-0.24, 0, 16, 0, 0), chest=(12, 0, 20), head=(-24, 0, 0), left=stand(0.16), right=stand(-0.2, 0.06, 40),
                 arms=((50, 20, 30), (-70, 20, 20)))
    leap = dict(hips=(0.5, 0, -6, 0, 0), chest=(-8, 0, -10), head=(-20, 0, 0), left=bent(84, 96, 30), right=bent(-20, 20, 60),
                arms=((-40, 30, 20), (174, 4, 2)))
    clip(output, f"{SHARED}/catch", [
        (0, dict(throw, hips=(-0.1, 0, 8, 0, 0))), (0.12, throw), (0.28, leap), (0.5, dict(hang(-1), hips=(0.95, 0, 14, -4, 0))),
        (0.76, dict(hang(1), hips=(0.85, 0, 26, -4, 0))), (1, dict(hang(-1), hips=(1, -0.02, 11, -4, 0)))])


def hits(output):
    lunge = dict(hips=(-0.06, 0, 58, 0, 0), chest=(6, 0, 0), head=(-48, 0, 0), left=bent(4, 10, 50), right=bent(58, 92, 40),
                 arms=((-20, 24, 20), (172, 4, 4)))
    shake = dict(lunge, hips=(-0.04, 0, 60, 5, 0), left=bent(-4, 16, 50))
    clip(output, f"{SHARED}/lunge", [(0, lunge), (0.1, shake), (0.2, lunge)], loop=True)
    clip(output, f"{SHARED}/punch", [
        (0, lunge), (0.07, dict(lunge, chest=(10, 0, 40), arms=((175, 6, 0), (-40, 20, 60)))), (0.22, lunge)])
    clip(output, f"{SHARED}/stumble", [
        (0, dict(hips=(-0.1, 0, 14, 0, 0), chest=(22, 0, 0), head=(-16, 0, 0), left=bent(50, 70), right=bent(-30, 60, 40),
                 arms=((120, 50, 20), (150, 40, 20)))),
        (0.12, dict(hips=(-0.2, 0.05, 36, 8, 0), chest=(30, 6, 12), head=(-40, 0, 0), left=bent(-20, 60, 40), right=bent(96, 60),
                    arms=((-60, 50, 10), (160, 50, 10)))),
        (0.26, dict(hips=(-0.16, 0.03, 28, -8, 0), chest=(18, -6, -12), head=(-30, 0, 0), left=bent(92, 62), right=bent(-16, 70, 40),
                    arms=((150, 60, 10), (-50, 60, 10)))),
        (0.42, dict(hips=(-0.1, 0, 12, 0, 0), chest=(10, 0, 0), head=(-16, 0, 0), left=bent(-30, 50, 40), right=bent(60, 70),
                    arms=((40, 30, 60), (-30, 30, 60))))])
    flung = dict(hips=(-0.06, -0.08, -34, 0, 0), chest=(30, 0, 0), head=(30, 0, 0), left=bent(78, 20, 0), right=bent(62, 34, 0),
                 arms=((112, 24, 5), (96, 30, 5)))
    back = dict(hips=(-0.46, -0.2, -72, 0, 0), chest=(6, 0, 0), head=(14, 0, 0), left=bent(50, 60, 0), right=bent(24, 30, 0),
                arms=((150, 62, 5), (120, 74, 5)))
    clip(output, f"{SHARED}/thrown", [(0, dict(flung, hips=(0, 0.05, 10, 0, 0))), (0.08, flung), (0.3, flung), (0.5, back)])
    headlong = dict(hips=(0, 0.05, 46, 0, 0), chest=(10, 0, 0), head=(-34, 0, 0), left=bent(-34, 40, 40), right=bent(-10, 70, 40),
                    arms=((150, 36, 10), (164, 30, 10)))
    front = dict(hips=(-0.58, 0.1, 84, 0, 0), chest=(4, 0, 0), head=(-30, 0, 10), left=bent(-4, 30, 60), right=bent(4, 12, 60),
                 arms=((166, 34, 20), (160, 40, 30)))
    clip(output, f"{SHARED}/tripped", [(0, dict(headlong, hips=(-0.06, 0, 18, 0, 0))), (0.14, headlong), (0.32, headlong),
                                       (0.5, front)])
    clip(output, f"{SHARED}/lying", [
        (0, dict(front, hips=(-0.5, 0.1, 80, 0, 0), left=bent(-4, 70, 60), right=bent(4, 50, 60))),
        (0.14, dict(front, hips=(-0.66, 0.1, 88, 0, 0))), (0.24, dict(front, hips=(-0.63, 0.1, 86, 0, 0))),
        (0.34, dict(front, hips=(-0.66, 0.1, 88, 0, 0)))])
    clip(output, f"{SHARED}/lying_back", [
        (0, dict(back, hips=(-0.5, -0.2, -70, 0, 0))), (0.14, dict(back, hips=(-0.66, -0.2, -86, 0, 0), left=bent(20, 30), right=bent(6, 10))),
        (0.24, dict(back, hips=(-0.62, -0.2, -84, 0, 0), left=bent(34, 40), right=bent(14, 16))),
        (0.34, dict(back, hips=(-0.66, -0.2, -87, 0, 0), left=bent(20, 40), right=bent(2, 6)))])
    kneel = dict(hips=(-0.42, 0, 40, 0, 0), chest=(20, 0, 0), head=(-30, 0, 0), left=stand(0.24, 0, 0), right=stand(-0.3, 0.04, 60),
                 arms=((60, 14, 10), (40, 24, 70)))
    clip(output, f"{SHARED}/get_up", [
        (0, kneel), (0.2, kneel),
        (0.45, dict(hips=(0.04, 0, -8, 0, 0), chest=(-12, 0, 0), head=(-6, 0, 0), left=stand(0.1), right=stand(-0.1),
                    arms=((150, 40, 10), (150, 40, 10)))),
        (0.65, dict(hips=(-0.12, 0, 14, 0, 0), chest=(12, 0, 0), head=(-20, 0, 0), left=stand(0.16), right=stand(-0.2, 0.05, 30),
                    arms=((50, 16, 80), (-40, 16, 80))))])
    # by himself, and proud of it: as long as m_reviveFromGroundAnimationLength
    flat, (ready, up) = dict(back, hips=(-0.66, -0.2, -87, 0, 0), left=bent(20, 40), right=bent(2, 6)), cheering()
    clip(output, f"{SHARED}/second_chance", [(0, flat), (0.45, flat), (0.75, kneel), (1.0, kneel), (1.25, ready), (1.45, up),
                                             (1.65, ready), (1.85, mirrored(up)), (2.05, ready), (2.25, up), (2.43, ready)])


def cheering():
    up = dict(hips=(0.2, 0, -4, 0, 0), chest=(-8, 0, 0), head=(-12, 0, 0), left=bent(30, 80, 40), right=bent(-4, 50, 50),
              arms=((168, 26, 6), (168, 26, 6)))
    ready = dict(hips=(-0.14, 0, 10, 0, 0), chest=(8, 0, 0), head=(-12, 0, 0), left=stand(0.06), right=stand(-0.06),
                 arms=((110, 34, 70), (110, 34, 70)))
    return ready, up


def joys(output):
    ready, up = cheering()
    clip(output, f"{SHARED}/cheer", [(0, ready), (0.2, up), (0.4, ready), (0.6, mirrored(up)), (0.8, ready)], loop=True)


def layers(output):
    """What goes on beside all that: leaning, giving way on landing, looking round."""
    def write(name, tracks, length, loop=False):
        output.write(f"resources/{SHARED}/{name}.clip.json", {"length": length, "loop": loop, "tracks": tracks})
    # from a lane change to the left to one to the right; his head stays upright
    write("lean", [
        track("Lean", "rotation", [0, 0.5, 1], [[4, -16, 20], [0, 0, 0], [4, 16, -20]], straight=True),
        track(f"{CHEST}/Neck/Look", "rotation", [0, 0.5, 1], [[0, 8, -14], [0, 0, 0], [0, -8, 14]], straight=True)], 1)
    write("squash", [track("Lean/Figure/Hips", "scale", [0, 0.05, 0.14, 0.24], [[1, 1, 1], [1.14, 0.8, 1.14], [0.96, 1.06, 0.96],
                                                                               [1, 1, 1]])], 0.24)
    write("look_round", [track(f"{CHEST}/Neck/Look", "rotation", [0, 0.3, 0.8, 1.2, 1.7, 2.1, 3], [
        [0, 0, 0], [0, -48, 0], [0, -48, 4], [0, 46, 0], [0, 46, -4], [0, 0, 0], [0, 0, 0]])], 3, loop=True)
