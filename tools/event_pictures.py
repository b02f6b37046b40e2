"""The pictures of timed events for make_pictures.py: the badges of the leagues, and those that an event's banner names."""
import math

WHITE, INK = "#ffffff", "#17304f"
# From the lowest one up: light, dark, edge.
LEAGUES = {"steel": ("#b8c6d6", "#7c8ea3", "#55667a"), "bronze": ("#f0b587", "#c4743e", "#8a4a1d"),
           "silver": ("#f4f8fc", "#b3c3d6", "#7f93ab"), "gold": ("#ffe27a", "#ffad26", "#c4740b"),
           "platinum": ("#d8fbff", "#7fd3e6", "#3b93ad"), "ruby": ("#ff9aa8", "#e0344f", "#96142b"),
           "emerald": ("#9df0b0", "#1fab5e", "#0c6b38")}


def star(p, x, y, r, colour, line=0):
    points = [(x + math.sin(i * math.pi / 5) * (r if i % 2 == 0 else r * 0.5),
               y - math.cos(i * math.pi / 5) * (r if i % 2 == 0 else r * 0.5)) for i in range(10)]
    p.polygon(points, colour, line)


def badge(league, division):
    """A shield with a star for each division that was won; the three highest leagues wear wings."""
    light, dark, edge = LEAGUES[league]

    def shield(colour, grow):
        p.curve((50, 12 - grow), [(62, 21 - grow, 73 + grow, 24 - grow, 82 + grow, 24 - grow),
                                  (82 + grow, 58, 71, 78 + grow, 50, 91 + grow), (29, 78 + grow, 18 - grow, 58, 18 - grow, 24 - grow),
                                  (27 - grow, 24 - grow, 38, 21 - grow, 50, 12 - grow)], colour)

    def draw(pen):
        nonlocal p
        p = pen
        if list(LEAGUES).index(league) >= 4:
            for side in (-1, 1):
                for i, (y, reach) in enumerate(((34, 47), (47, 44), (60, 38))):
                    p.polygon([(50 + side * 20, y + 8), (50 + side * reach, y - 6), (50 + side * (reach - 6), y + 9)], edge, 3)
                    p.polygon([(50 + side * 20, y + 8), (50 + side * reach, y - 6), (50 + side * (reach - 6), y + 9)], (WHITE, light))
        shield(edge, 4)
        shield((light, dark), -2)
        p.curve((50, 20), [(60, 27, 68, 30, 75, 30), (75, 40), (60, 46, 40, 46, 25, 40), (25, 30), (32, 30, 40, 27, 50, 20)], WHITE, alpha=0.35)
        places = {1: [(50, 52, 19)], 2: [(37, 52, 14), (63, 52, 14)], 3: [(50, 40, 13), (35, 60, 12), (65, 60, 12)]}[division]
        for x, y, r in places:
            star(p, x, y, r, edge, 5)
            star(p, x, y, r, (WHITE, "#fff4c4"))
    p = None
    return draw


def rings(p):
    for x, y, size in ((32, 62, 0.62), (68, 62, 0.62), (50, 38, 0.78)):
        r = 33 * size
        p.circle(x, y, r, "#a85f05", 27 * size)
        p.circle(x, y, r, ("#ffe680", "#ffb21f"), 20 * size)
        p.arc(x, y, r + 3 * size, 195, 285, WHITE, 5 * size)


def mine(p):
    """Vorbald's: it looks as angry as he is."""
    for i in range(10):
        a = i * math.pi / 5
        tip = [(50 + math.cos(a + k) * r, 53 + math.sin(a + k) * r) for k, r in ((-0.2, 30), (0, 45), (0.2, 30))]
        p.polygon(tip, INK, 5)
        p.polygon(tip, ("#ffd44d", "#ffab26"))
    p.circle(50, 53, 34, INK)
    p.circle(50, 53, 31, ("#8d63d9", "#4a2a8f"))
    p.ellipse(39, 36, 12, 6, WHITE, turn=-30, alpha=0.35)
    for side in (-1, 1):
        p.ellipse(50 + side * 12, 52, 8, 9, WHITE)
        p.circle(50 + side * 9, 54, 4, INK)
        p.polygon([(50 + side * 4, 47), (50 + side * 23, 38)], INK, 6, closed=False)
    p.polygon([(36, 68), (43, 73), (50, 68), (57, 73), (64, 68)], INK, 4.5, closed=False)


def morning(p):
    """A new day, and the way into it."""
    for i in range(9):
        a = math.pi + i * math.pi / 8
        p.polygon([(50 + math.cos(a) * 31, 56 + math.sin(a) * 31), (50 + math.cos(a) * 43, 56 + math.sin(a) * 43)], "#ffab26", 7, closed=False)
    p.circle(50, 56, 26, ("#fff0a0", "#ffbe3b"))
    p.curve((4, 62), [(30, 50, 70, 50, 96, 62), (96, 84), (70, 96, 30, 96, 4, 84)], ("#7fd669", "#2f9a48"))
    p.polygon([(45, 54), (55, 54), (74, 92), (26, 92)], ("#5b7591", INK))
    for top, low, wide in ((58, 64, 1.2), (69, 77, 2), (82, 91, 3)):
        p.polygon([(50 - wide * 0.7, top), (50 + wide * 0.7, top), (50 + wide, low), (50 - wide, low)], WHITE)


def world(p):
    p.circle(50, 50, 42, INK)
    p.circle(50, 50, 39, ("#7fd3ff", "#1f86d6"))
    p.c.save()
    p.c.arc(50, 50, 39, 0, 2 * math.pi)
    p.c.clip()
    for land in ([(12, 22), (40, 14), (46, 30), (34, 40), (38, 52), (26, 58), (14, 42)],
                 [(56, 30), (74, 18), (92, 34), (84, 52), (70, 48), (60, 44)], [(44, 62), (62, 58), (70, 72), (56, 92), (46, 80)]):
        p.polygon(land, "#57c266", 8)
        p.polygon(land, "#57c266")
    p.c.restore()
    p.ellipse(35, 25, 14, 7, WHITE, turn=-35, alpha=0.4)
    for x, y, colour in ((24, 66, "#ffd44d"), (50, 42, "#ef4b5d"), (78, 62, "#ffffff")):  # runners everywhere
        p.circle(x, y, 7.5, INK)
        p.circle(x, y, 5.5, colour)


def pictures():
    for league in LEAGUES:
        for division in (1, 2, 3):
            yield f"rank_{league}_{division}", 160, badge(league, division)
    for draw in (rings, mine, morning, world):
        yield draw.__name__, 320, draw
