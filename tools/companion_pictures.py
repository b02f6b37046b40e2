"""The companions' pictures for make_pictures.py: one shape for all, and on each the thing that it is called after.

A durable companion is drawn in three ages. `pen` is make_pictures.Pen."""
import math

from make_companions import CONSUMABLE, DURABLE, name_of

INK, WHITE, GOLD, RED, LEAF = "#2b2d42", "#ffffff", "#ffc93c", "#e8433f", "#5fa845"


def shade(colour, share):
    return "#" + "".join(f"{int(int(colour[i:i + 2], 16) * share):02x}" for i in (1, 3, 5))


# --- what each is called after. They draw around the body's middle (50, 56), its radius being 24; n counts the mark. -------


def purse(p, n, a, b):
    p.arc(50, 33, 9, 180, 360, shade(b, 0.7), 4)
    p.box(33, 32, 34, 8, 4, b)
    p.circle(50, 36, 4 + n, GOLD)


def pocket(p, n, a, b):
    p.curve((36, 64), [(64, 64), (64, 74, 58, 79, 50, 79), (42, 79, 36, 74, 36, 64)], b)
    p.polygon([(36, 65), (64, 65)], shade(b, 0.6), 2.5, closed=False)
    p.circle(50, 63, 5, GOLD, 3)


def clock(p, n, a, b):
    p.circle(50, 32, 11, shade(b, 0.75))
    p.circle(50, 32, 8.5, WHITE)
    turn = math.radians(-60 + 60 * n)
    p.polygon([(50, 25), (50, 32), (50 + 5 * math.cos(turn), 32 + 5 * math.sin(turn))], INK, 2, closed=False)


def metronome(p, n, a, b):
    p.polygon([(39, 40), (45, 14), (55, 14), (61, 40)], b)
    p.polygon([(50, 37), (60, 12)], INK, 2.5, closed=False)
    p.circle(57, 19, 4, GOLD)


def bells(p, n, a, b):
    for i in range(n):
        x = 50 + (i - (n - 1) / 2) * 15
        p.curve((x - 8, 38), [(x - 4, 34, x - 6, 22, x, 22), (x + 6, 22, x + 4, 34, x + 8, 38)], (GOLD, "#e89a1c"))
        p.circle(x, 39, 2.6, shade(GOLD, 0.6))


def springs(p, n, a, b):
    for i in range(n):
        x = 50 + (i - (n - 1) / 2) * 20
        points = [(x + (6 if k % 2 else -6), 78 + k * 3.4) for k in range(6)]
        p.polygon(points, shade(b, 0.6), 3, closed=False)


def flame(p, n, a, b):
    for x, height, colour in ((40, 17, a), (60, 17, a), (50, 27, GOLD)):
        p.curve((x - 8, 37), [(x - 9, 30, x - 2, 26, x, 37 - height), (x + 2, 26, x + 9, 30, x + 8, 37)], colour)


def long_arm(p, n, a, b):
    p.curve((70, 62), [(88, 70, 94, 50, 84, 30)], shade(a, 0.8), 5.5, closed=False)
    p.circle(84, 27, 6.5, b)


def hook(p, n, a, b):
    p.polygon([(50, 34), (50, 22)], "#8b93a7", 5, closed=False)
    p.arc(57, 16, 7, 20, 250, "#8b93a7", 5)


def wind(p, n, a, b):
    for y, length in ((44, 20), (57, 27), (70, 18)):
        p.polygon([(20 - length / 2, y), (22, y)], b, 4, closed=False)
    p.curve((38, 36), [(40, 18, 62, 18, 60, 30), (59, 36, 50, 34, 52, 29)], shade(a, 0.8), 4.5, closed=False)


def kettle(p, n, a, b):
    p.polygon([(72, 58), (88, 44), (92, 48), (74, 70)], shade(a, 0.85))
    p.box(36, 31, 28, 6, 3, b)
    p.circle(50, 28, 4.5, INK)
    p.circle(92, 34, 4, WHITE, alpha=0.9)
    p.circle(87, 25, 5.5, WHITE, alpha=0.7)


def magnet(p, n, a, b):
    p.arc(50, 22, 12, 0, 180, RED, 8)
    for x in (38, 62):
        p.polygon([(x, 21), (x, 13)], "#dfe4ee", 8, closed=False)
    if n == 2:
        for x in (28, 72):
            p.polygon([(x, 14), (x, 25)], GOLD, 3, closed=False)


def pie(p, n, a, b):
    for i, colour in enumerate(("#ff6b6b", "#ffd93d", "#6bcb77", "#4d96ff")):
        p.c.move_to(50, 24)
        p.c.arc(50, 24, 13, i * math.pi / 2, (i + 1) * math.pi / 2)
        p.c.close_path()
        p.paint(colour)


def doubled(p, n, a, b):
    p.box(33, 14, 34, 20, 9, b)
    p.polygon([(40, 20), (48, 28)], INK, 3, closed=False)
    p.polygon([(48, 20), (40, 28)], INK, 3, closed=False)
    p.curve((53, 21), [(54, 16, 62, 18, 60, 23), (53, 29), (61, 29)], INK, 3, closed=False)


def twin(p, n, a, b):
    p.circle(66, 33, 12, (b, shade(b, 0.85)))
    p.circle(62, 32, 2, INK)
    p.circle(70, 32, 2, INK)
    p.arc(66, 35, 4, 20, 160, INK, 1.6)


def shell(p, n, a, b):
    p.curve((25, 47), [(28, 16, 72, 16, 75, 47)], (shade(a, 0.75), shade(a, 0.55)))
    for x in (38, 50, 62):
        p.circle(x, 34 - (4 if x == 50 else 0), 4.5, b)


def acorn(p, n, a, b):
    p.curve((24, 47), [(24, 24, 76, 24, 76, 47)], ("#8a5a2e", "#6b4220"))
    p.polygon([(50, 29), (53, 19)], "#6b4220", 5, closed=False)
    p.ellipse(62, 20, 9, 4.5, LEAF, turn=-20)


def beak(p, n, a, b):
    p.polygon([(44, 60), (56, 60), (50, 71)], "#ff8a2b")
    for x in (43, 50, 57):
        p.polygon([(50, 35), (x, 21)], shade(a, 0.85), 5, closed=False)


def pluses(p, n, a, b):
    for i in range(n):
        x = 50 + (i - (n - 1) / 2) * 21
        p.polygon([(x - 7, 22), (x + 7, 22)], b, 6, closed=False)
        p.polygon([(x, 15), (x, 29)], b, 6, closed=False)


def abacus(p, n, a, b):
    p.box(30, 11, 40, 25, 4, shade(a, 0.7), 4)
    for y, beads in ((19, (38, 45, 61)), (28, (39, 55, 62))):
        p.polygon([(32, y), (68, y)], shade(a, 0.7), 1.5, closed=False)
        for x in beads:
            p.circle(x, y, 3.6, GOLD if y == 19 else RED)


def fists(p, n, a, b):
    for x in (22, 78):
        p.circle(x, 72, 9, (b, shade(b, 0.7)))


MARKS = {
    "BANK_DROPPED_RINGS": (pocket, 1), "BANK_DROPPED_RINGS_10": (purse, 0), "BANK_DROPPED_RINGS_30": (purse, 3),
    "COMBO_WINDOW_1S": (clock, 1), "COMBO_WINDOW_2S": (clock, 2), "COMBO_WINDOW_3S": (metronome, 3),
    "DOUBLE_RINGS": (bells, 1), "TRIPLE_RINGS": (bells, 2), "QUAD_RINGS": (bells, 3),
    "EXTRA_REVIVE": (springs, 1), "EXTRA_REVIVE_X2": (springs, 2), "EXTRA_REVIVE_X3": (flame, 3),
    "GRAPNEL_DURATION": (long_arm, 1), "GRAPNEL_FREQUENCY": (hook, 1), "HEADSTART_DURATION": (beak, 1),
    "INCREASE_GLOBAL_MULTIPLIER_1": (pluses, 1), "INCREASE_GLOBAL_MULTIPLIER_2": (pluses, 2),
    "INCREASE_GLOBAL_MULTIPLIER_3": (abacus, 3), "LUNGE_DURATION": (wind, 1), "LUNGE_FILL": (kettle, 1),
    "MAGNET_DURATION": (magnet, 1), "MAGNET_FREQUENCY": (magnet, 2), "MAX_POWERUP_FREQ": (pie, 1),
    "MULTIPLIER_DURATION": (doubled, 1), "MULTIPLIER_FREQUENCY": (twin, 1), "SHIELD_DURATION": (shell, 1),
    "SHIELD_FREQUENCY": (acorn, 1), "BOSS_DOUBLER": (fists, 1)}


def wings(p, colour, adult):
    for side in (-1, 1):
        p.ellipse(50 + side * 33, 45, 16, 9, (colour, shade(colour, 0.88)), turn=side * -28)
        if adult:
            p.ellipse(50 + side * 32, 61, 13, 7, (colour, shade(colour, 0.85)), turn=side * 18)
        p.ellipse(50 + side * 33, 45, 16, 9, shade(colour, 0.6), 1.5, turn=side * -28)


def creature(p, key, a, b, age):
    scale = {"Child": 0.78, "Teen": 0.9, "Adult": 1}.get(age, 0.95)
    p.c.translate(50 - 50 * scale, 54 - 54 * scale)
    p.c.scale(scale, scale)
    wings(p, b, age == "Adult")
    if age == "Adult":
        p.polygon([(42, 82), (50, 95), (58, 82)], b)  # a tail
    p.circle(50, 56, 25.5, shade(a, 0.6))
    p.circle(50, 56, 24, (a, shade(a, 0.82)))
    p.ellipse(50, 68, 14, 10, b, alpha=0.55)
    if age in ("Teen", "Adult"):
        for x in (34, 66):
            p.circle(x, 62, 3.4, "#ff7d8f", alpha=0.6)
    mark, n = MARKS[key]
    mark(p, n, a, b)
    eye = 5.6 if age == "Child" else 4.6
    for x in (41, 59):
        p.circle(x, 53, eye + 1.6, WHITE)
        p.circle(x + 0.5, 53.5, eye - 0.6, INK)
        p.circle(x + 1.8, 51.6, 1.5, WHITE)
    if mark is not beak:
        p.arc(50, 60, 4.5, 20, 160, INK, 2.2)


def pictures():
    """Name of the file and how it is drawn."""
    def draw(key, colours, age=""):
        return lambda p: creature(p, key, *colours, age)
    for key, (*_, a, b) in DURABLE.items():
        for age in ("Child", "Teen", "Adult"):
            yield name_of(key) + age, draw(key, (a, b), age)
    for key, (*_, a, b) in CONSUMABLE.items():
        yield name_of(key), draw(key, (a, b))
