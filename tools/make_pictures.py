#!/usr/bin/python3
"""Draws the pictures of the front end: icons, the runners' portraits, the logo and the landscape behind the menus.

    tools/make_pictures.py               # all of them
    tools/make_pictures.py jorrin gear   # only these
    tools/make_pictures.py companions    # those of companion_pictures.py
    tools/make_pictures.py missions      # those of mission_pictures.py
    tools/make_pictures.py events        # those of event_pictures.py
    tools/make_pictures.py store         # those of store_pictures.py
    tools/make_pictures.py developer     # those of developer_pictures.py

The results are checked in; run this after changing a drawing. It needs the package python3-cairo. Each picture is a
function with its name. Coordinates run from 0 to 100 across the picture, y downwards; icons are white, so that scenes can
colour them.
"""
import math
import sys
from pathlib import Path

import cairo

import companion_pictures
import developer_pictures
import event_pictures
import mission_pictures
import store_pictures

FOLDER = Path(__file__).resolve().parent.parent / "content/resources/UI/pictures"
PICTURES = {}


def picture(width, height=None):
    def remember(draw):
        PICTURES[draw.__name__] = (width, height or width, draw)
        return draw
    return remember


def rgb(text, alpha=1.0):
    return tuple(int(text[i:i + 2], 16) / 255 for i in (1, 3, 5)) + (alpha,)


class Pen:
    """Shapes on a canvas of 100 units across. Each takes a colour "#rrggbb", or two from top to bottom."""

    def __init__(self, width, height):
        self.surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, width, height)
        self.c = cairo.Context(self.surface)
        self.c.scale(width / 100, width / 100)
        self.c.set_line_cap(cairo.LINE_CAP_ROUND)
        self.c.set_line_join(cairo.LINE_JOIN_ROUND)

    def paint(self, colour, line=0, alpha=1.0):
        if isinstance(colour, tuple):
            _, top, _, bottom = self.c.path_extents()
            ramp = cairo.LinearGradient(0, top, 0, bottom)
            ramp.add_color_stop_rgba(0, *rgb(colour[0], alpha))
            ramp.add_color_stop_rgba(1, *rgb(colour[1], alpha))
            self.c.set_source(ramp)
        else:
            self.c.set_source_rgba(*rgb(colour, alpha))
        if line:
            self.c.set_line_width(line)
            self.c.stroke()
        else:
            self.c.fill()

    def ellipse(self, x, y, rx, ry, colour, line=0, turn=0, alpha=1.0):
        self.c.save()
        self.c.translate(x, y)
        self.c.rotate(math.radians(turn))
        self.c.scale(rx, ry)
        self.c.new_sub_path()
        self.c.arc(0, 0, 1, 0, 2 * math.pi)
        self.c.restore()
        self.paint(colour, line, alpha)

    def circle(self, x, y, r, colour, line=0, alpha=1.0):
        self.ellipse(x, y, r, r, colour, line, alpha=alpha)

    def box(self, x, y, width, height, radius, colour, line=0, alpha=1.0):
        radius = min(radius, width / 2, height / 2)
        self.c.new_sub_path()
        for i, (cx, cy) in enumerate([(x + width - radius, y + radius), (x + width - radius, y + height - radius),
                                      (x + radius, y + height - radius), (x + radius, y + radius)]):
            self.c.arc(cx, cy, radius, (i - 1) * math.pi / 2, i * math.pi / 2)
        self.c.close_path()
        self.paint(colour, line, alpha)

    def polygon(self, points, colour, line=0, alpha=1.0, closed=True):
        for point in points:
            self.c.line_to(*point)
        if closed:
            self.c.close_path()
        self.paint(colour, line, alpha)

    def curve(self, start, parts, colour, line=0, alpha=1.0, closed=True):
        """Parts have two points for a straight line, six for a Bezier curve."""
        self.c.move_to(*start)
        for part in parts:
            (self.c.line_to if len(part) == 2 else self.c.curve_to)(*part)
        if closed:
            self.c.close_path()
        self.paint(colour, line, alpha)

    def arc(self, x, y, r, start, end, colour, line):
        self.c.new_sub_path()
        self.c.arc(x, y, r, math.radians(start), math.radians(end))
        self.paint(colour, line)

    def erase(self, draw):
        self.c.set_operator(cairo.OPERATOR_DEST_OUT)
        draw()
        self.c.set_operator(cairo.OPERATOR_OVER)


# --- icons ---------------------------------------------------------------------------------------------------------------

WHITE = "#ffffff"
INK = "#17304f"


@picture(160)
def gear(p):
    for i in range(8):
        p.c.save()
        p.c.translate(50, 50)
        p.c.rotate(i * math.pi / 4)
        p.box(-9, -45, 18, 30, 5, WHITE)
        p.c.restore()
    p.circle(50, 50, 32, WHITE)
    p.erase(lambda: p.circle(50, 50, 13, WHITE))


@picture(28)
def dot(p):
    p.circle(50, 50, 50, WHITE)


@picture(28)
def dot_pale(p):
    p.c.push_group()
    p.circle(50, 50, 50, WHITE)
    p.c.pop_group_to_source()
    p.c.paint_with_alpha(0.4)


@picture(160)
def back(p):
    p.polygon([(60, 20), (30, 50), (60, 80)], WHITE, 15, closed=False)


@picture(160)
def close(p):
    p.polygon([(25, 25), (75, 75)], WHITE, 15, closed=False)
    p.polygon([(75, 25), (25, 75)], WHITE, 15, closed=False)


@picture(160)
def plus(p):
    p.polygon([(50, 22), (50, 78)], WHITE, 16, closed=False)
    p.polygon([(22, 50), (78, 50)], WHITE, 16, closed=False)


@picture(160)
def check(p):
    p.polygon([(20, 52), (41, 73), (80, 28)], WHITE, 15, closed=False)


@picture(160)
def envelope(p):
    p.box(10, 22, 80, 56, 9, WHITE)
    p.erase(lambda: p.polygon([(19, 33), (50, 56), (81, 33)], WHITE, 6.5, closed=False))


@picture(160)
def flag(p):
    """Events."""
    p.polygon([(24, 14), (24, 88)], WHITE, 9, closed=False)
    p.curve((29, 16), [(48, 6, 62, 30, 86, 17), (86, 55), (62, 68, 48, 44, 29, 54)], WHITE)


@picture(160)
def globe(p):
    """Events of the whole world."""
    p.circle(50, 50, 37, WHITE, 8)
    p.ellipse(50, 50, 16, 37, WHITE, 6.5)
    for y, reach in ((35, 33), (65, 33)):
        p.polygon([(50 - reach, y), (50 + reach, y)], WHITE, 6.5, closed=False)


@picture(160)
def sun(p):
    """Events of one day."""
    p.circle(50, 50, 20, WHITE)
    for i in range(8):
        a = i * math.pi / 4
        p.polygon([(50 + math.cos(a) * r, 50 + math.sin(a) * r) for r in (30, 41)], WHITE, 9, closed=False)


@picture(160)
def clock(p):
    """How much time is left."""
    p.circle(50, 50, 36, WHITE, 10)
    p.polygon([(50, 30), (50, 52), (65, 60)], WHITE, 9, closed=False)


@picture(160)
def checklist(p):
    """Missions."""
    p.box(16, 18, 68, 74, 11, WHITE)
    p.box(34, 8, 32, 19, 7, WHITE)
    p.erase(lambda: (p.polygon([(34, 27), (66, 27)], WHITE, 5, closed=False), p.polygon([(26, 48), (33, 55), (45, 41)], WHITE, 6.5, closed=False),
                     p.polygon([(54, 49), (74, 49)], WHITE, 6.5, closed=False), p.polygon([(26, 72), (33, 79), (45, 65)], WHITE, 6.5, closed=False),
                     p.polygon([(54, 73), (74, 73)], WHITE, 6.5, closed=False)))


@picture(160)
def podium(p):
    """Leaderboards."""
    p.box(37, 38, 26, 48, 4, WHITE)
    p.box(8, 55, 25, 31, 4, WHITE)
    p.box(67, 63, 25, 23, 4, WHITE)
    star(p, 50, 21, 14)


def star(p, x, y, r, colour=WHITE):
    points = [(x + math.sin(i * math.pi / 5) * (r if i % 2 == 0 else r * 0.5),
               y - math.cos(i * math.pi / 5) * (r if i % 2 == 0 else r * 0.5)) for i in range(10)]
    p.polygon(points, colour)
    p.polygon(points, colour, r * 0.2)


@picture(160)
def companion(p):
    """A companion: a small round thing with wings."""
    p.ellipse(17, 44, 16, 9, WHITE, turn=30)
    p.ellipse(83, 44, 16, 9, WHITE, turn=-30)
    p.circle(50, 56, 27, WHITE)
    p.polygon([(42, 31), (36, 14)], WHITE, 5, closed=False)
    p.polygon([(58, 31), (64, 14)], WHITE, 5, closed=False)
    p.circle(36, 13, 5.5, WHITE)
    p.circle(64, 13, 5.5, WHITE)
    p.erase(lambda: (p.circle(41, 53, 5, WHITE), p.circle(59, 53, 5, WHITE), p.arc(50, 60, 9, 20, 160, WHITE, 4)))


@picture(160)
def padlock(p):
    p.arc(50, 42, 19, 180, 360, WHITE, 10)
    p.polygon([(31, 42), (31, 55)], WHITE, 10, closed=False)
    p.polygon([(69, 42), (69, 55)], WHITE, 10, closed=False)
    p.box(20, 46, 60, 42, 9, WHITE)
    p.erase(lambda: (p.circle(50, 63, 6, WHITE), p.box(47, 63, 6, 14, 3, WHITE)))


@picture(160)
def note(p):
    """Music."""
    p.polygon([(38, 72), (38, 24), (78, 16), (78, 64)], WHITE, 9, closed=False)
    p.ellipse(28, 74, 14, 11, WHITE, turn=-15)
    p.ellipse(68, 66, 14, 11, WHITE, turn=-15)


@picture(160)
def speaker(p):
    p.polygon([(16, 38), (30, 38), (50, 20), (50, 80), (30, 62), (16, 62)], WHITE)
    p.polygon([(16, 38), (30, 38), (50, 20), (50, 80), (30, 62), (16, 62)], WHITE, 7)
    p.arc(52, 50, 18, -42, 42, WHITE, 8)
    p.arc(52, 50, 34, -42, 42, WHITE, 8)


@picture(320)
def hand(p):
    """Shows the finger's move in the tutorial; the fingertip is at (38, 8)."""
    p.c.translate(50, 50)
    p.c.rotate(math.radians(-12))
    p.c.translate(-50, -50)

    def glove(grow, light, low):
        def part(x, y, width, height, radius):
            p.box(x - grow, y - grow, width + 2 * grow, height + 2 * grow, radius + grow, (light, low))
        part(36, 7, 17, 60, 8.5)     # the finger that points
        for x, y in ((51, 37), (64, 41), (76, 46)):
            part(x, y, 14, 28, 7)
        p.polygon([(24, 55), (42, 73)], light, 14 + 2 * grow, closed=False)  # the thumb
        part(36, 50, 54, 38, 15)
    glove(4.2, INK, INK)
    glove(0, "#ffffff", "#e3eefa")
    for x in (52, 65, 77):
        p.polygon([(x, 50), (x, 62)], "#b9cbe0", 2.6, closed=False)
    p.box(40, 85, 46, 11, 5, INK)
    p.box(43, 87.5, 40, 6, 3, ("#ffd44d", "#ffab26"))


@picture(480, 160)
def arrow(p):
    """The way of a swipe, from a thin tail to the point."""
    for colour, line in ((INK, 7), (("#ffd44d", "#ffab26"), 0)):
        p.curve((7, 16.7), [(30, 12, 50, 10.5, 66, 10.5), (66, 5), (92, 16.7), (66, 28.4), (66, 22.9), (50, 22.9, 30, 21.4, 7, 16.7)],
                colour, line)


@picture(320)
def phone(p):
    """Shows how the grapple beam is steered: a phone that is tilted, and the ways it turns."""
    p.box(27, 12, 46, 76, 10, INK)
    p.box(30, 15, 40, 70, 7.5, ("#ffffff", "#e3eefa"))
    p.box(34, 22, 32, 53, 3, ("#59b8f5", "#2f86d8"))
    p.box(44, 78, 12, 3.4, 1.7, "#b9cbe0")
    for side in (-1, 1):
        for colour, line in ((INK, 9), ("#ffc02e", 5)):
            x = lambda off: 50 + side * off
            p.polygon([(x(32), 26), (x(38), 37), (x(39), 50)], colour, line, closed=False)
            p.polygon([(x(34), 45), (x(39), 52), (x(45), 46)], colour, line, closed=False)


def ring(p, light, dark, edge):
    p.circle(50, 50, 33, edge, 26)
    p.circle(50, 50, 33, (light, dark), 20)
    p.arc(50, 50, 36, 195, 280, "#ffffff", 5)


@picture(160)
def bolt(p):
    """The lunge."""
    p.polygon([(58, 8), (24, 56), (46, 56), (38, 92), (76, 40), (53, 40)], WHITE)
    p.polygon([(58, 8), (24, 56), (46, 56), (38, 92), (76, 40), (53, 40)], WHITE, 6)


@picture(160)
def video(p):
    """On whatever is paid by watching one."""
    p.box(8, 20, 84, 60, 15, WHITE)
    p.erase(lambda: p.polygon([(40, 33), (67, 50), (40, 67)], WHITE))


@picture(160)
def magnet(p):
    p.arc(50, 46, 26, 0, 180, WHITE, 20)
    p.polygon([(24, 47), (24, 18)], WHITE, 20, closed=False)
    p.polygon([(76, 47), (76, 18)], WHITE, 20, closed=False)
    p.erase(lambda: (p.box(8, 28, 34, 6, 0, WHITE), p.box(58, 28, 34, 6, 0, WHITE)))


@picture(160)
def shield(p):
    p.curve((50, 10), [(62, 20, 74, 23, 84, 23), (84, 58, 72, 78, 50, 90), (28, 78, 16, 58, 16, 23), (26, 23, 38, 20, 50, 10)], WHITE)


@picture(160)
def crown(p):
    """The best score."""
    outline = [(14, 30), (33, 50), (50, 20), (67, 50), (86, 30), (79, 76), (21, 76)]
    p.polygon(outline, WHITE)
    p.polygon(outline, WHITE, 7)


def medal(p, light, dark, edge):
    """The first places of a leaderboard; the number stands on it."""
    for side in (-1, 1):
        p.polygon([(50 + side * 6, 50), (50 + side * 34, 92), (50 + side * 22, 91), (50 + side * 16, 99), (50 - side * 6, 60)],
                  ("#4fa3e8", "#2467b0"))
    p.circle(50, 44, 40, edge)
    p.circle(50, 42, 38, (light, dark))
    p.circle(50, 42, 29, edge, 2.5, alpha=0.6)


@picture(160)
def gold_medal(p):
    medal(p, "#ffe680", "#ffb21f", "#c9780c")


@picture(160)
def silver_medal(p):
    medal(p, "#f2f6fb", "#b9c7d8", "#8395ab")


@picture(160)
def bronze_medal(p):
    medal(p, "#f5bf92", "#cf7f48", "#935021")


@picture(160)
def golden_star(p):
    star(p, 50, 55, 45, "#c9780c")
    star(p, 50, 51, 43, ("#ffe680", "#ffb21f"))


def broad_arrow(p, y):  # y: turns a height into the picture's
    p.polygon([(50, y(20)), (86, y(62)), (14, y(62))], WHITE)
    p.polygon([(50, y(20)), (86, y(62)), (14, y(62))], WHITE, 10)
    p.polygon([(39, y(60)), (61, y(60)), (61, y(82)), (39, y(82))], WHITE)
    p.polygon([(39, y(60)), (61, y(60)), (61, y(82)), (39, y(82))], WHITE, 10)


@picture(160)
def upwards(p):
    broad_arrow(p, lambda y: y)


@picture(160)
def downwards(p):
    broad_arrow(p, lambda y: 100 - y)


@picture(160)
def pencil(p):
    p.c.save()
    p.c.translate(50, 50)
    p.c.rotate(math.radians(45))
    p.box(-11, -44, 22, 14, 5, WHITE)
    p.box(-11, -26, 22, 46, 0, WHITE)
    p.polygon([(-11, 24), (11, 24), (0, 44)], WHITE)
    p.c.restore()


@picture(160)
def gold_ring(p):
    ring(p, "#ffe36b", "#f5b312", "#b97708")


@picture(160)
def garnet_ring(p):
    ring(p, "#ff7d9b", "#d3224f", "#8c0f32")


@picture(160)
def ticket(p):
    p.c.save()
    p.c.translate(50, 50)
    p.c.rotate(math.radians(-14))
    p.c.translate(-50, -50)
    p.box(6, 25, 88, 50, 9, "#0f6d74")
    p.box(9, 28, 82, 44, 7, ("#5fe0d0", "#22aeb0"))
    star(p, 42, 50, 13)
    for y in (36, 46, 56, 66):
        p.circle(71, y, 2.6, "#0f6d74")
    p.c.restore()


# --- prizes --------------------------------------------------------------------------------------------------------------

def prize_box(p, light, dark, edge, ribbon, emblem=None):
    """A box with a lid and a ribbon; the emblem is drawn around (50, 66), some 20 units wide."""
    p.box(13, 41, 74, 51, 9, edge)
    p.box(17, 44, 66, 44, 6, (light, dark))
    p.box(43, 42, 14, 48, 0, ribbon)
    for side in (-1, 1):
        p.curve((50, 25), [(50 + side * 10, 2, 50 + side * 36, 4, 50 + side * 27, 18), (50 + side * 22, 26, 50 + side * 12, 26, 50, 25)],
                edge, 5)
        p.curve((50, 25), [(50 + side * 10, 2, 50 + side * 36, 4, 50 + side * 27, 18), (50 + side * 22, 26, 50 + side * 12, 26, 50, 25)],
                ribbon)
    p.box(7, 23, 86, 24, 8, edge)
    p.box(11, 26, 78, 17, 5, (light, light))
    p.box(42, 26, 16, 17, 0, ribbon)
    p.box(15, 28.5, 22, 4, 2, "#ffffff", alpha=0.6)
    if emblem:
        p.circle(50, 67, 16, edge)
        p.circle(50, 67, 13, "#ffffff")
        emblem()


@picture(256)
def bronze_box(p):
    prize_box(p, "#e9a873", "#b86a35", "#71370f", "#ffe2bd")


@picture(256)
def silver_box(p):
    prize_box(p, "#eef4fa", "#a9bccf", "#4d6580", "#4fb3f0")


@picture(256)
def gold_box(p):
    prize_box(p, "#ffe36b", "#f5a512", "#a05c05", "#ef4b5d")


@picture(256)
def platinum_box(p):
    prize_box(p, "#d9c8ff", "#8a63e6", "#452793", "#ffd44d", lambda: star(p, 50, 67, 9, "#8a63e6"))


@picture(256)
def garnet_box(p):
    prize_box(p, "#ff8fa9", "#d3224f", "#7d0b2b", "#ffffff", lambda: p.circle(50, 67, 6.5, "#d3224f", 5))


@picture(256)
def companion_box(p):
    def face():
        p.ellipse(40, 63, 4, 2.4, "#2fa23c", turn=30)
        p.ellipse(60, 63, 4, 2.4, "#2fa23c", turn=-30)
        p.circle(50, 68, 7, "#2fa23c")
        p.circle(47.5, 67, 1.4, "#ffffff")
        p.circle(52.5, 67, 1.4, "#ffffff")
    prize_box(p, "#a6e887", "#48ab3c", "#1d6420", "#fff6cc", face)


@picture(256)
def friendship_box(p):
    prize_box(p, "#8fd0ff", "#2b8bd6", "#134b80", "#ffffff", lambda: p.curve(
        (50, 75), [(36, 65, 42, 57, 50, 63), (58, 57, 64, 65, 50, 75)], "#ef4b5d"))


@picture(256)
def runner_box(p):
    def runner():
        p.circle(50, 62, 4, "#0b6a70")
        p.curve((42, 75), [(42, 67, 58, 67, 58, 75)], "#0b6a70")
    prize_box(p, "#7fe6dd", "#1fa3a0", "#0b4c50", "#ffd44d", runner)


@picture(160)
def experience(p):
    star(p, 50, 52, 40, "#1c5fa8")
    star(p, 50, 52, 33, "#62c5ff")
    star(p, 50, 50, 17, "#e4f6ff")


@picture(160)
def boost(p):
    """VIP time: a crown."""
    points = [(12, 76), (8, 30), (30, 50), (50, 18), (70, 50), (92, 30), (88, 76)]
    p.polygon(points, "#a05c05", 9)
    p.polygon(points, ("#ffe36b", "#f5a512"))
    p.circle(50, 62, 6, "#ef4b5d")


@picture(512)
def rays(p):
    """Light behind something won; scenes colour and turn it."""
    for i in range(12):
        p.c.save()
        p.c.translate(50, 50)
        p.c.rotate(i * math.pi / 6)
        ramp = cairo.LinearGradient(0, 0, 0, -50)
        ramp.add_color_stop_rgba(0, 1, 1, 1, 0.9)
        ramp.add_color_stop_rgba(1, 1, 1, 1, 0)
        p.c.move_to(0, 0)
        p.c.line_to(-7, -50)
        p.c.line_to(7, -50)
        p.c.close_path()
        p.c.set_source(ramp)
        p.c.fill()
        p.c.restore()


# --- the runners ---------------------------------------------------------------------------------------------------------
# Head and shoulders, cut off by the lower edge.


def body(p, shirt, shade, collar, skin, broad=0):
    p.box(40, 62, 20, 24, 8, darker(skin, 0.82))
    p.curve((10 - broad, 104), [(10 - broad, 82, 24, 76, 38, 75), (62, 75), (76, 76, 90 + broad, 82, 90 + broad, 104)],
            (shirt, shade))
    p.curve((37, 74), [(41, 86, 59, 86, 63, 74)], collar, 5, closed=False)


def face(p, skin, width=23, height=25, y=46):
    p.circle(50 - width, y + 3, 5.5, darker(skin, 0.9))
    p.circle(50 + width, y + 3, 5.5, darker(skin, 0.9))
    p.ellipse(50, y, width, height, skin)


def eyes(p, y=47, apart=9.5, colour=INK, brow=INK, tilt=0.0, size=3.8):
    for side in (-1, 1):
        x = 50 + side * apart
        p.ellipse(x, y, size, size * 1.3, colour)
        p.circle(x + 1.2, y - 1.8, size * 0.33, WHITE)
        if brow:
            p.polygon([(x - 5, y - 9.5 + side * tilt), (x + 5, y - 9.5 - side * tilt)], brow, 2.8, closed=False)


def smile(p, y=57, r=7, open_mouth=False):
    if open_mouth:
        p.curve((50 - r, y), [(50 + r, y), (50 + r, y + r * 1.4, 50 - r, y + r * 1.4, 50 - r, y)], "#7c2233")
        p.box(50 - r * 0.7, y, r * 1.4, 2.4, 1, WHITE)
    else:
        p.arc(50, y - r * 0.6, r, 30, 150, INK, 2.6)


def darker(colour, share):
    return "#" + "".join(f"{round(int(colour[i:i + 2], 16) * share):02x}" for i in (1, 3, 5))


@picture(512)
def jorrin(p):
    """The swift one: hair in the wind, a headband."""
    skin, hair = "#f2b98c", "#24345f"
    body(p, "#2f6bd0", "#0d3b8c", "#ff8a2b", skin)
    p.polygon([(26, 47), (12, 36), (24, 35), (11, 22), (27, 25), (22, 9), (39, 17), (46, 5), (57, 15), (72, 9), (70, 21),
               (78, 30), (75, 47)], hair)
    face(p, skin)
    p.curve((27, 39), [(33, 27, 66, 26, 73, 38), (73, 31), (64, 18, 35, 18, 27, 32)], "#ff8a2b")
    p.curve((28, 31), [(32, 12, 68, 10, 72, 30), (60, 21, 42, 22, 28, 31)], hair)
    eyes(p, tilt=1.0)
    smile(p, r=8)


@picture(512)
def korvo(p):
    """The stubborn one: a woollen hat, a plaster, a frown that means it."""
    skin, hat = "#c98656", "#f39a1c"
    body(p, "#f7a928", "#d0700a", "#7b3f12", skin)
    p.box(26, 30, 48, 22, 8, "#4a2816")
    face(p, skin, 23, 24)
    p.curve((24, 37), [(22, 6, 78, 6, 76, 37)], (hat, "#dd7a0c"))
    p.circle(50, 11, 7, "#fff1d6")
    p.box(22, 30, 56, 11, 5.5, "#fff1d6")
    for x in range(29, 76, 7):
        p.polygon([(x, 33), (x, 38)], "#dcc7a2", 1.6, closed=False)
    eyes(p, y=50, tilt=2.2, brow="#4a2816")
    p.c.save()
    p.c.translate(66, 59)
    p.c.rotate(-0.5)
    p.box(-7, -2.6, 14, 5.2, 2.6, "#ffe3c2")
    p.box(-2, -2.6, 4, 5.2, 0.5, "#f0c49a")
    p.c.restore()
    p.polygon([(44, 62), (55, 60)], INK, 2.6, closed=False)


@picture(512)
def brund(p):
    """The mighty one: broad, with a beard like a scarf."""
    skin, hair = "#f0b28a", "#a8281f"
    body(p, "#ee3b62", "#a80b3f", "#ffd9a0", skin, broad=8)
    p.curve((22, 46), [(18, 14, 82, 14, 78, 46)], hair)
    face(p, skin, 26, 25)
    p.curve((24, 46), [(26, 54, 34, 52, 38, 54), (44, 57, 56, 57, 62, 54), (66, 52, 74, 54, 76, 46), (83, 70, 66, 84, 50, 84),
                       (34, 84, 17, 70, 24, 46)], (hair, "#7d160f"))
    p.curve((23, 40), [(22, 14, 78, 14, 77, 40), (70, 30, 62, 27, 50, 29), (38, 27, 30, 30, 23, 40)], hair)
    p.curve((43, 63), [(46, 68, 54, 68, 57, 63)], "#ffd9c0", 3.4, closed=False)
    eyes(p, y=44, apart=10, brow="#7d160f", size=3.5)
    p.ellipse(50, 51, 5, 4, darker(skin, 0.88))


@picture(512)
def lira(p):
    """The light one: two buns, a star on the cheek."""
    skin, hair = "#8d5a3b", "#e667ab"
    body(p, "#f58cc5", "#c24a90", "#fff0f8", skin)
    for x in (24, 76):
        p.circle(x, 19, 13, (hair, "#b93c82"))
        p.box(x - 8, 27, 16, 5, 2.5, "#ffe27a")
    p.curve((24, 52), [(16, 12, 84, 12, 76, 52)], hair)
    face(p, skin, 22, 25)
    p.curve((27, 42), [(30, 18, 70, 18, 73, 42), (68, 30, 58, 28, 52, 27), (46, 34, 36, 34, 27, 42)], (hair, "#d4539a"))
    eyes(p, tilt=-0.8, brow="#4d2a18", size=4.2)
    star(p, 66, 57, 3.6, "#ffe27a")
    smile(p, r=7)


@picture(512)
def wrenna(p):
    """The bright one: goggles on her hair, freckles, always an idea."""
    skin, hair = "#f7cba4", "#e08a2c"
    body(p, "#6fae3a", "#3a6a17", "#f7e6b0", skin)
    p.curve((24, 74), [(8, 58, 16, 12, 50, 12), (84, 12, 92, 58, 76, 74), (70, 60), (30, 60)], (hair, "#b5621a"))
    face(p, skin, 22, 24.5)
    p.curve((27, 44), [(30, 20, 70, 20, 73, 44), (70, 33, 62, 31, 60, 30), (46, 36, 36, 34, 27, 44)], hair)
    p.box(21, 20, 58, 7, 3, "#33481f")
    for x in (38, 62):
        p.circle(x, 23, 11, "#33481f")
        p.circle(x, 23, 8, ("#c9f2ff", "#62bfe6"))
        p.arc(x, 23, 5, 190, 260, WHITE, 2)
    eyes(p, y=48, brow=None, colour="#2f4d18")
    for x, y in ((35, 55), (39, 57.5), (34, 59), (65, 55), (61, 57.5), (66, 59)):
        p.circle(x, y, 1.1, "#d98f5c")
    smile(p, y=58, r=7, open_mouth=True)


@picture(512)
def ossik(p):
    """The careful one: helmet, chin strap, round glasses."""
    skin, shell = "#d9a273", "#1fa3a0"
    body(p, "#27b3ad", "#0b6a70", "#f4f4f4", skin)
    face(p, skin, 22, 24.5)
    p.curve((30, 44), [(32, 62, 42, 70, 50, 71), (58, 70, 68, 62, 70, 44)], "#2b3d55", 3, closed=False)
    p.curve((21, 41), [(18, 4, 82, 4, 79, 41), (70, 37, 30, 37, 21, 41)], (shell, "#0d7276"))
    p.curve((44, 13.4), [(43, 22, 43, 30, 44, 38), (56, 38), (57, 30, 57, 22, 56, 13.4), (52, 12.8, 48, 12.8, 44, 13.4)], "#f4f4f4")
    p.box(19, 37, 62, 6, 3, "#0b5559")
    eyes(p, y=51, apart=10, brow=None, size=3.3)
    for x in (40, 60):
        p.circle(x, 51, 8.5, "#2b3d55", 2.8)
    p.polygon([(48.5, 50), (51.5, 50)], "#2b3d55", 2.8, closed=False)
    smile(p, y=63, r=5)


@picture(512)
def graff(p):
    """The loud one: a crest, headphones, the mouth open."""
    skin, hair = "#b97a4c", "#8a4be0"
    body(p, "#8d63e6", "#4e2aa6", "#ffe14d", skin)
    p.curve((38, 32), [(26, 20, 30, 12, 36, 5), (42, 11), (49, 2), (55, 10), (65, 6), (71, 16, 70, 24, 62, 32)],
            ("#b987ff", hair))
    face(p, skin, 23, 25)
    p.curve((28, 38), [(34, 25, 66, 25, 72, 38), (66, 24, 60, 20, 50, 20), (40, 20, 34, 24, 28, 38)], darker(skin, 0.7))
    p.curve((39, 27), [(44, 20, 56, 20, 61, 27), (56, 32, 44, 32, 39, 27)], hair)
    p.arc(50, 45, 28, 195, 345, "#2b2452", 5)
    for x in (18, 71):
        p.box(x, 38, 11, 21, 5.5, "#ffe14d")
        p.box(x + (0 if x < 50 else 7), 41, 4, 15, 2, "#2b2452")
    eyes(p, tilt=1.6, brow="#3a2152")
    smile(p, y=56, r=9, open_mouth=True)


@picture(160)
def nobody(p):
    """Stands for players without a picture."""
    p.circle(50, 38, 20, WHITE)
    p.curve((12, 100), [(12, 74, 30, 66, 50, 66), (70, 66, 88, 74, 88, 100)], WHITE)


# --- logo and landscape --------------------------------------------------------------------------------------------------

def letter_paths(p):
    """KRELL in broad strokes; each letter is drawn from lines on a grid of its own."""
    strokes = {
        "K": [[(0, 0), (0, 30)], [(17, 0), (3, 15), (18, 30)]],
        "R": [[(0, 30), (0, 0), (10, 0)], [(0, 16), (10, 16), (17, 30)]],
        "E": [[(16, 0), (0, 0), (0, 30), (16, 30)], [(0, 15), (13, 15)]],
        "L": [[(0, 0), (0, 30), (15, 30)]],
    }
    size = 0.68
    for letter, x, y in (("K", 9, 12), ("R", 27.5, 9.5), ("E", 46.5, 8.5), ("L", 64, 9.5), ("L", 80, 12)):
        for stroke in strokes[letter]:
            p.c.new_sub_path()
            for px, py in stroke:
                p.c.line_to(x + px * size, y + py * size)
        if letter == "R":
            p.c.new_sub_path()
            p.c.arc(x + 10 * size, y + 8 * size, 8 * size, -math.pi / 2, math.pi / 2)


@picture(1200, 520)
def logo(p):
    for line, colour, dy in ((14, "#0f2a4d", 2.6), (14, "#1d4b80", 0), (9.6, "#ffffff", 0)):
        p.c.save()
        p.c.translate(0, dy)
        letter_paths(p)
        p.paint(colour, line)
        p.c.restore()
    letter_paths(p)
    p.paint(("#ffe063", "#ff961c"), 6.4)
    p.c.save()
    p.c.translate(-0.7, -1.1)
    letter_paths(p)
    p.paint("#fff6cc", 0.9, alpha=0.8)
    p.c.restore()


SEA = ("#3fb6d8", "#1b86b4")


@picture(2304, 864)
def landscape(p):
    """The coast at which the track lies. Its left and right edges are nothing but sea: that goes on beside it."""
    h = 37.5  # the picture's height in its units

    def hill(points, colours, alpha=1.0):
        p.polygon(points, colours, alpha=alpha)

    horizon = 10
    hill([(22, horizon), (30, 5.5), (34, 7), (41, 1.2), (47, 5), (50, 4), (56, 7.6), (60, 6.6), (66, horizon)],
         ("#7fa9cc", "#a9cbe2"))
    hill([(58, horizon), (67, 5), (72, 7.4), (77, 4.4), (86, horizon)], ("#8db4d3", "#b4d3e6"))
    hill([(41, 1.2), (47, 5), (44, 8), (41, horizon), (39, 6)], ("#6c98bf", "#98bdd8"), 0.7)
    p.c.rectangle(0, horizon, 100, h - horizon)
    p.paint(SEA)
    for x, y, w in ((12, 12.4, 6), (30, 11.6, 4), (84, 13, 7), (90, 18, 6), (6, 19, 5), (73, 11.4, 4), (18, 27, 7), (82, 28, 6)):
        p.box(x, y, w, 0.22, 0.1, WHITE, alpha=0.35)

    # Islands left and right of the track.
    def island(x, y, w):
        p.ellipse(x, y, w, w * 0.2, "#f0d9a4")
        p.ellipse(x, y - w * 0.04, w * 0.86, w * 0.16, ("#8fcf62", "#5fb04a"))
        p.curve((x - w * 0.7, y - w * 0.02), [(x - w * 0.4, y - w * 0.42, x + w * 0.25, y - w * 0.46, x + w * 0.6, y - w * 0.02)],
                ("#8fd166", "#5aa947"))

    def tree(x, y, s):
        p.box(x - s * 0.08, y - s * 0.3, s * 0.16, s * 0.35, 0, "#8a5a34")
        p.polygon([(x, y - s * 1.5), (x - s * 0.42, y - s * 0.2), (x + s * 0.42, y - s * 0.2)], "#2f8b55")
        p.polygon([(x, y - s * 1.5), (x, y - s * 0.2), (x + s * 0.42, y - s * 0.2)], "#237247")

    def house(x, y, s):
        p.box(x - s * 0.6, y - s * 0.7, s * 1.2, s * 0.7, 0, "#fdf6ea")
        p.box(x + s * 0.1, y - s * 0.7, s * 0.5, s * 0.7, 0, "#e3d8c8")
        p.polygon([(x - s * 0.75, y - s * 0.68), (x, y - s * 1.3), (x + s * 0.75, y - s * 0.68)], "#e2553f")
        p.box(x - s * 0.35, y - s * 0.42, s * 0.25, s * 0.42, 0, "#8a5a34")

    island(35.5, 14, 8)
    tree(30.6, 13.4, 1.3)
    tree(40, 13.6, 1.2)
    house(33.2, 12.3, 1.6)
    p.polygon([(36.3, 12.1), (36.7, 5.6), (38.1, 5.6), (38.5, 12.1)], "#fbfbf7")
    for y in (6.9, 9.1):
        p.polygon([(36.6 - (y - 5.6) * 0.05, y), (38.2 + (y - 5.6) * 0.05, y), (38.26 + (y - 5.6) * 0.07, y + 1.1),
                   (36.54 - (y - 5.6) * 0.07, y + 1.1)], "#e2553f")
    p.box(36.75, 4.5, 1.3, 1.1, 0.1, "#ffe27a")
    p.polygon([(36.4, 4.6), (37.4, 3.5), (38.4, 4.6)], "#35506f")
    island(66, 15.5, 9)
    for x, y, s in ((60.4, 14.9, 1.5), (63, 13.5, 1.3), (71.6, 14.6, 1.6), (73, 15.2, 1.2)):
        tree(x, y, s)
    house(67, 13.1, 1.5)

    # The track: grass, a white kerb and sandy slabs in three lanes, towards the horizon.
    def across(y, half):  # half: units from the middle at the lower edge
        return half * (y - horizon) / (h - horizon)

    def band(left, right, top, bottom, colour, alpha=1.0):
        p.polygon([(50 + across(top, left), top), (50 + across(top, right), top), (50 + across(bottom, right), bottom),
                   (50 + across(bottom, left), bottom)], colour, alpha=alpha)

    top, bottom = horizon + 0.9, h
    band(-33, 33, top, bottom, ("#9ad76c", "#62b54a"))
    band(-23.4, 23.4, top, bottom, "#f6f1e4")
    band(-22, 22, top, bottom, ("#e3bd8b", "#d3a56f"))
    y, step = top, 0.5
    while y < h:
        step *= 1.42
        p.polygon([(50 + across(y, -22), y), (50 + across(y, 22), y)], "#b98a58", 0.05 + step * 0.012, closed=False)
        band(-20, -10, y + step * 0.25, min(h, y + step * 0.6), "#ecc998", 0.5)
        band(9, 18, y + step * 0.45, min(h, y + step * 0.8), "#ecc998", 0.5)
        y += step
    for lane in (-7.3, 7.3):
        band(lane - 0.25, lane + 0.25, top, bottom, "#a67c50", 0.8)


@picture(480, 160)
def cloud(p):
    p.ellipse(50, 24, 46, 6, "#dceefa")
    for x, y, rx, ry in ((26, 19, 18, 8), (50, 14, 20, 12.5), (72, 18.5, 17, 8.5)):
        p.ellipse(x, y, rx, ry, WHITE)
    p.box(5, 18.5, 90, 8, 4, WHITE)


@picture(480, 160)
def heart_cloud(p):
    """In place of the other one around Valentine's Day."""
    p.ellipse(50, 25, 44, 6, "#ffd3e4")
    for x, y, rx, ry in ((24, 20, 16, 7.5), (76, 20, 16, 7.5)):
        p.ellipse(x, y, rx, ry, "#fff2f7")
    p.box(8, 19, 84, 8, 4, "#fff2f7")
    p.curve((50, 29), [(38, 20, 32, 14, 36, 8), (39, 2, 47, 2, 50, 9), (53, 2, 61, 2, 64, 8), (68, 14, 62, 20, 50, 29)],
            ("#ff9cc0", "#f06a9c"))


def draw_companions():
    folder = FOLDER.parent / "companions"
    folder.mkdir(exist_ok=True)
    for name, draw in companion_pictures.pictures():
        pen = Pen(192, 192)
        draw(pen)
        pen.surface.write_to_png(str(folder / f"{name}.png"))


def draw_set(name, pictures):
    folder = FOLDER.parent / name
    folder.mkdir(exist_ok=True)
    for name, size, draw in pictures:
        pen = Pen(size, size)
        draw(pen)
        pen.surface.write_to_png(str(folder / f"{name}.png"))


def draw_missions():
    folder = FOLDER.parent / "missions"
    folder.mkdir(exist_ok=True)
    for name, plate, glyph in mission_pictures.pictures():
        pen, icon = Pen(192, 192), Pen(192, 192)
        (PICTURES[glyph][2] if isinstance(glyph, str) else glyph)(icon)
        pen.box(2, 2, 96, 96, 27, plate)
        pen.c.translate(17, 17)
        pen.c.scale(0.66 * 100 / 192, 0.66 * 100 / 192)
        pen.c.set_source_surface(icon.surface)
        pen.c.paint()
        pen.surface.write_to_png(str(folder / f"{name}.png"))


def main():
    FOLDER.mkdir(parents=True, exist_ok=True)
    sets = {"companions": draw_companions, "missions": draw_missions,
            "events": lambda: draw_set("events", event_pictures.pictures()),
            "store": lambda: draw_set("store", store_pictures.pictures()),
            "developer": lambda: draw_set("developer", developer_pictures.pictures())}
    wanted = sys.argv[1:] or [*PICTURES, *sets]
    for name in wanted:
        if name in sets:
            sets[name]()
            continue
        if name not in PICTURES:
            sys.exit(f"There is no picture {name}. There are: {', '.join(PICTURES)}")
        width, height, draw = PICTURES[name]
        pen = Pen(width, height)
        draw(pen)
        pen.surface.write_to_png(str(FOLDER / f"{name}.png"))


if __name__ == "__main__":
    main()
