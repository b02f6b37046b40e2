#!/usr/bin/python3
"""Writes the rivals that every player has: their scores and pictures.

    tools/make_friends.py            # writes content/resources/friends
    tools/make_friends.py --check    # only tells whether the template is what it makes

A first run brings some 2,000 points, a usual one 10,000, one of ten minutes 45,000; levels, runners and companions make
up to fifteen times as much of it within some weeks. So the first rivals are beaten in the first runs, half of them on the
first day, and the last ones after weeks."""
import json
import sys

from output import ROOT, finish

if "--check" not in sys.argv:  # which works without the package for drawing
    from make_pictures import INK, WHITE, Pen, body, darker, eyes, face, smile, star

FOLDER = ROOT / "resources/friends"
FIRST, GROWTH = 1000, 1.6379  # points of the first rival; each of the next has so many times those of the one before
LAST = [800000, 2000000, 5000000]  # points of the last three
RIVALS = []


def rival(*sky):
    """The functions below draw them, from easy to hard, before a `sky` of two colours. Their names are texts:
    TEXT_RIVAL_DORA."""
    def remember(draw):
        RIVALS.append((sky, draw))
        return draw
    return remember


# --- who they are --------------------------------------------------------------------------------------------------------


@rival("#8f9be8", "#5c66bf")
def dora(p):
    skin = "#f4c9a4"
    body(p, "#c9d4ff", "#8f9fdf", WHITE, skin)
    p.curve((24, 66), [(14, 30, 30, 18, 50, 18), (70, 18, 86, 30, 76, 66)], "#7a4a2c")
    face(p, skin)
    p.curve((22, 36), [(26, 12, 60, 2, 90, 30), (92, 40, 86, 40, 84, 36), (74, 26, 76, 30, 78, 36)], ("#ffe27a", "#f0b93a"))
    p.circle(87, 40, 6, WHITE)
    p.box(21, 31, 58, 9, 4.5, WHITE)
    for x in (40, 60):
        p.arc(x, 47, 5, 20, 160, INK, 2.6)
    p.ellipse(50, 61, 4, 5, "#7c2233")


@rival("#f6d9a0", "#dba85c")
def plod(p):
    skin = "#e8a982"
    body(p, "#7d9a58", "#4d6a33", "#e9dcb8", skin, broad=6)
    p.box(25, 34, 50, 18, 6, "#b9b4ac")
    face(p, skin, 25, 25)
    p.curve((22, 35), [(24, 12, 76, 12, 78, 35)], ("#8a6a4a", "#6a4d33"))
    p.box(16, 31, 60, 7, 3.5, "#5a412b")
    eyes(p, y=47, brow="#b9b4ac")
    p.ellipse(50, 53, 5.5, 4.5, "#d98a68")
    for turn, x in ((-14, 41), (14, 59)):
        p.ellipse(x, 60, 11, 5, "#d5d0c8", turn=turn)


@rival("#a6e6c4", "#55bd8d")
def tibb(p):
    skin = "#c98d62"
    body(p, "#ff8fa8", "#e0527a", "#fff2c9", skin, broad=-6)
    face(p, skin, 25, 23, 50)
    p.curve((44, 28), [(38, 16, 48, 10, 50, 18), (52, 8, 64, 14, 56, 28)], "#3a241a")
    eyes(p, y=50, apart=11, brow=None, size=5)
    smile(p, y=61, r=6, open_mouth=True)
    p.box(47.5, 61, 5, 4, 1, WHITE)
    for x in (30, 70):
        p.circle(x, 59, 4, "#f08a7a", alpha=0.5)


@rival("#ffd27a", "#f29b3d")
def pim(p):
    skin = "#f2b98c"
    body(p, "#3f78c9", "#234f94", "#ffd44d", skin)
    p.box(26, 32, 48, 20, 8, "#b5541f")
    face(p, skin)
    p.curve((23, 33), [(20, 8, 80, 8, 77, 33)], ("#4a86dc", "#2d5ea8"))
    p.curve((20, 34), [(34, 26, 66, 26, 80, 34), (68, 39, 32, 39, 20, 34)], "#1c3866")
    p.box(41, 17, 18, 11, 2, WHITE)
    p.polygon([(42, 18), (50, 24), (58, 18)], "#2d5ea8", 2, closed=False)
    eyes(p, brow="#b5541f")
    smile(p, r=8)


@rival("#e6b8f0", "#b074cc")
def gallop(p):
    skin = "#f0c0a0"
    body(p, "#e85d75", "#b02e55", "#fff0dc", skin)
    p.circle(50, 12, 12, ("#f4f2f6", "#cfcad8"))
    p.curve((24, 50), [(16, 14, 84, 14, 76, 50)], ("#f4f2f6", "#cfcad8"))
    face(p, skin, 22, 24.5)
    p.curve((27, 42), [(30, 20, 70, 20, 73, 42), (64, 30, 36, 30, 27, 42)], "#f4f2f6")
    eyes(p, y=49, apart=10, brow=None, size=3.2)
    for x in (40, 60):
        p.circle(x, 49, 8.5, "#c99a2e", 2.6)
    p.polygon([(48, 48), (52, 48)], "#c99a2e", 2.6, closed=False)
    smile(p, y=62, r=8)


@rival("#c9e88a", "#83b83f")
def moss(p):
    skin = "#a86f48"
    body(p, "#f2e3c0", "#c7a97a", "#5f8f3a", skin)
    p.curve((22, 52), [(8, 20, 30, 10, 40, 14), (48, 4, 60, 6, 64, 12), (84, 10, 92, 30, 78, 52)], "#3f5e2a")
    face(p, skin)
    p.curve((27, 40), [(34, 22, 66, 22, 73, 40), (60, 30, 56, 36, 50, 30), (44, 36, 40, 30, 27, 40)], "#3f5e2a")
    eyes(p, brow="#2c421c", tilt=-1)
    smile(p, r=9, open_mouth=True)
    for x, y, r in ((32, 58, 4), (37, 63, 2.2), (68, 42, 3.2), (30, 88, 7), (66, 92, 9), (76, 86, 4)):
        p.ellipse(x, y, r * 1.2, r, "#5a3b22")


@rival("#ff9d8a", "#e0574a")
def zoom(p):
    skin = "#f6c9a8"
    body(p, WHITE, "#d8e0ea", "#ef4b5d", skin, broad=5)
    face(p, skin, 24, 24, 50)
    for x, y, r in ((34, 18, 13), (50, 12, 14), (66, 18, 13)):
        p.circle(x, y, r, WHITE)
    p.box(29, 20, 42, 18, 3, (WHITE, "#d8e0ea"))
    eyes(p, y=49, brow="#2b2d42", tilt=1.4)
    p.curve((50, 58), [(42, 54, 36, 58, 32, 53), (34, 64, 46, 64, 50, 60), (54, 64, 66, 64, 68, 53), (64, 58, 58, 54, 50, 58)], "#2b2d42")
    p.arc(50, 62, 6, 35, 145, INK, 2.4)


@rival("#7fd4ea", "#2d93bd")
def kelp(p):
    skin = "#d99a70"
    body(p, "#23407a", "#12264f", "#ffd44d", skin, broad=8)
    face(p, skin, 24, 24)
    p.curve((25, 48), [(30, 58, 38, 54, 50, 55), (62, 54, 70, 58, 75, 48), (84, 74, 66, 92, 50, 92), (34, 92, 16, 74, 25, 48)],
            ("#57b08a", "#2b7a62"))
    p.curve((43, 64), [(46, 69, 54, 69, 57, 64)], "#0f3d35", 3, closed=False)
    p.curve((20, 30), [(16, 6, 84, 6, 80, 30)], (WHITE, "#dce6f0"))
    p.curve((20, 32), [(32, 24, 68, 24, 80, 32), (66, 38, 34, 38, 20, 32)], "#12264f")
    star(p, 50, 19, 6, "#ffc93c")
    eyes(p, y=45, brow="#2b7a62", size=3.4)


@rival("#b59aff", "#6a45d6")
def pebble(p):
    skin = "#7d4e33"
    body(p, "#ffe14d", "#f2a81d", "#2b2452", skin)
    for x, y in ((28, 26), (38, 15), (50, 11), (62, 15), (72, 26)):
        p.circle(x, y, 10, "#33207a")
    face(p, skin)
    p.arc(50, 42, 28, 190, 350, "#f5f7ff", 5)
    for x in (17, 72):
        p.box(x, 38, 11, 21, 5.5, "#ef4b9b")
    p.box(30, 42, 18, 11, 4, "#18122e")
    p.box(52, 42, 18, 11, 4, "#18122e")
    p.polygon([(46, 45), (54, 45)], "#18122e", 3, closed=False)
    for x in (34, 56):
        p.polygon([(x, 50), (x + 5, 44)], "#8b7fe0", 2, closed=False)
    smile(p, y=60, r=8)


@rival("#bdf0f0", "#5cbcc4")
def dash(p):
    skin = "#eab890"
    body(p, WHITE, "#cfe2ec", "#39a0a8", skin)
    p.curve((24, 50), [(14, 10, 86, 10, 76, 50)], "#1f2b3d")
    face(p, skin, 22, 25)
    p.curve((27, 42), [(32, 20, 74, 18, 73, 42), (70, 28, 44, 36, 27, 42)], "#1f2b3d")
    p.arc(50, 44, 26, 200, 340, "#33485f", 4)
    p.circle(50, 20, 9, ("#f2fbff", "#9fb9c9"))
    p.circle(50, 20, 3, "#33485f")
    eyes(p, y=49, brow="#1f2b3d", tilt=1)
    smile(p, y=60, r=7)
    p.curve((34, 76), [(36, 96, 64, 96, 66, 76)], "#33485f", 3, closed=False)


@rival("#3b4a9c", "#151d57")
def kim(p):
    skin = "#f3c8a0"
    for x, y, r in ((14, 16, 2.4), (86, 20, 3), (10, 56, 2), (91, 62, 2)):
        star(p, x, y, r, "#ffe27a")
    body(p, "#ff7a3d", "#c93f1a", "#ffe27a", skin)
    p.curve((24, 56), [(14, 16, 40, 6, 60, 12), (80, 8, 96, 0, 99, 6), (90, 18, 84, 30, 78, 56)], ("#ffd44d", "#ff7a2a"))
    face(p, skin, 22, 25)
    p.curve((27, 42), [(30, 20, 72, 16, 74, 38), (60, 30, 46, 30, 27, 42)], ("#ffd44d", "#ff9a2a"))
    eyes(p, brow="#b5541f", tilt=1.6, size=4.2)
    star(p, 34, 57, 4, "#ff5d3d")
    smile(p, r=8, open_mouth=True)


@rival("#ffe680", "#f5b31f")
def tess(p):
    skin = "#c58556"
    body(p, "#e23a3a", "#96161f", WHITE, skin)
    face(p, skin, 22, 24)
    p.curve((18, 58), [(10, 2, 90, 2, 82, 58), (74, 58), (76, 34, 60, 32, 50, 32), (40, 32, 24, 34, 26, 58)], ("#ff5a4d", "#c41f2c"))
    p.curve((45, 16), [(44, 24, 44, 28, 44, 32), (56, 32), (56, 28, 56, 24, 55, 16)], WHITE)
    p.curve((26, 30), [(30, 18, 70, 18, 74, 30), (70, 37, 30, 37, 26, 30)], ("#56687f", "#1d2b40"))
    p.arc(46, 34, 14, 215, 255, WHITE, 2)
    eyes(p, y=49, brow="#4a2816", tilt=1.8)
    p.curve((43, 60), [(48, 64, 56, 62, 58, 58)], INK, 2.6, closed=False)


@rival("#9fb4ca", "#4d6380")
def blur(p):
    skin = "#f4d3bd"
    body(p, "#3a2152", "#1b0f2b", WHITE, skin)
    face(p, skin, 20, 26)
    p.box(30, 1, 40, 28, 3, ("#3d3152", "#191225"))
    p.box(30, 20, 40, 6, 0, "#a8324a")
    p.box(20, 26, 60, 6, 3, "#191225")
    eyes(p, y=46, apart=9, brow="#191225", tilt=2.4, size=3.2)
    p.circle(59, 46, 7.5, "#e0b23a", 2.4)
    p.polygon([(66, 49), (69, 66)], "#e0b23a", 1.6, closed=False)
    for side in (-1, 1):
        p.curve((50, 58), [(50 + side * 8, 55, 50 + side * 14, 62, 50 + side * 20, 54)], "#191225", 3.2, closed=False)
    p.arc(50, 60, 5, 30, 150, INK, 2.2)


@rival("#ffb8c9", "#e2668c")
def mach(p):
    skin = "#8a563a"
    body(p, "#7a4a2a", "#4a2a16", "#fff2dc", skin)
    p.curve((24, 58), [(16, 10, 84, 10, 76, 58)], ("#9a6238", "#6a3f22"))
    face(p, skin, 21, 24)
    p.curve((28, 42), [(32, 24, 68, 24, 72, 42), (72, 30, 28, 30, 28, 42)], "#6a3f22")
    p.box(20, 22, 60, 6, 3, "#3a2415")
    for x in (38, 62):
        p.circle(x, 25, 11, "#c9a24a")
        p.circle(x, 25, 8, ("#d9fbff", "#3fb6d8"))
        p.arc(x, 25, 5, 190, 260, WHITE, 2)
    eyes(p, y=49, brow="#2a160c", tilt=1.2, size=4)
    p.ellipse(50, 61, 6, 2.8, "#d93a5c")
    p.curve((36, 76), [(44, 84, 56, 84, 64, 76), (76, 80, 96, 72, 99, 80), (90, 90, 66, 92, 50, 90), (40, 90, 34, 84, 36, 76)], ("#fff6e6", "#e6c9b0"))


@rival("#2c3350", "#0d1022")
def vix(p):
    skin = "#e9c2a2"
    body(p, "#c9d3e6", "#7585a3", "#ffd44d", skin)
    for side in (-1, 1):
        p.polygon([(50 + side * 28, 40), (50 + side * 30, 4), (50 + side * 6, 22)], ("#eef3fb", "#9dacc6"))
        p.polygon([(50 + side * 25, 32), (50 + side * 27, 13), (50 + side * 14, 23)], "#ff8fa8")
    face(p, skin, 23, 25)
    p.curve((25, 56), [(20, 14, 80, 14, 75, 56), (64, 60, 56, 54, 50, 62), (44, 54, 36, 60, 25, 56)], ("#eef3fb", "#a9b7d0"))
    for side in (-1, 1):
        p.ellipse(50 + side * 10.5, 46, 8.5, 5, "#141a33", turn=side * -14)
        p.circle(50 + side * 10, 46, 2.8, "#7ff0ff")
    star(p, 50, 30, 5, "#ffd44d")
    p.curve((43, 67), [(48, 70, 55, 69, 58, 64)], darker(skin, 0.4), 2.6, closed=False)


# --- writing -------------------------------------------------------------------------------------------------------------


def scores():
    """No round numbers: somebody has run them."""
    for i, score in enumerate([FIRST * GROWTH**i for i in range(len(RIVALS) - len(LAST))] + LAST):
        digits = 10 ** max(0, len(str(int(score))) - 3)
        yield int(score // digits * digits + (i * 7919 + 137) % digits)


def template():
    friends = [{"m_playerId": -2 - i, "m_name": f"TEXT_RIVAL_{draw.__name__.upper()}", "m_score": score,
                "m_image": f"friends/{draw.__name__}"}
               for i, ((_, draw), score) in enumerate(zip(RIVALS, scores()))]
    return {"note": "generated by tools/make_friends.py", "objects": [
        {"name": "Rivals", "components": [{"type": "FakeFriendsInfo", "m_fakeFriendsList": friends}]}]}


def main():
    finish({"resources/friends/Rivals.template.json": json.dumps(template(), indent=1, ensure_ascii=False) + "\n"})
    for (top, bottom), draw in RIVALS:
        pen = Pen(192, 192)
        pen.box(0, 0, 100, 100, 0, (top, bottom))
        draw(pen)
        pen.surface.write_to_png(str(FOLDER / f"{draw.__name__}.png"))


if __name__ == "__main__":
    main()
