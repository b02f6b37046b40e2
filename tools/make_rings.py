#!/usr/bin/python3
"""Draws the sheet of pictures by which rings and orbs turn: content/resources/run/rings.png.

Two rows of eight pictures for each type, from the bottom up: gold, green, pink, and the blue orb. The last one leads on
to the first; a ring needs only half a turn for that. The result is checked in.
"""
import math
from pathlib import Path

from make_pictures import Pen, rgb

CELL, COLUMNS = 128, 8
TARGET = Path(__file__).resolve().parent.parent / "content/resources/run/rings.png"
RINGS = [("#7a3b00", "#ffb300", "#ffe14d", "#fffbe0"), ("#0a5a34", "#21b866", "#7dffae", "#f0fff5"),
         ("#7a1450", "#ff4fa8", "#ff9ad0", "#fff0f8")]  # edge, shade, light, gleam


def mixed(a, b, share):
    return [x + (y - x) * share for x, y in zip(rgb(a), rgb(b))]


def dot(pen, x, y, radius, colour):
    pen.c.new_sub_path()
    pen.c.arc(x, y, radius, 0, 2 * math.pi)
    pen.c.set_source_rgba(*colour)
    pen.c.fill()


def star(pen, x, y, size):
    points = []
    for i in range(8):
        reach = size if i % 2 == 0 else size * 0.16
        points.append((x + reach * math.sin(i * math.pi / 4), y - reach * math.cos(i * math.pi / 4)))
    pen.polygon(points, "#ffffff")


def ring(pen, turn, colours):
    """A thick ring that turns about its upright axis, put together from beads, the far ones first."""
    edge, shade, light, gleam = colours
    radius, thick = 33.0, 10.0
    beads = []
    for i in range(240):
        angle = 2 * math.pi * i / 240
        side, up = math.cos(angle), -math.sin(angle)
        beads.append((side * math.sin(turn), 50 + radius * side * math.cos(turn), 50 + radius * up, side, up))
    beads.sort()
    for _, x, y, _, _ in beads:
        dot(pen, x, y, thick + 2.6, rgb(edge))
    for depth, x, y, _, up in beads:
        lit = 0.5 - 0.42 * up + 0.2 * depth
        dot(pen, x, y, thick, mixed(shade, light, min(max(lit, 0), 1)))
    for depth, x, y, side, up in beads:
        if up > 0.1 and side < 0.6 and depth > -0.3:
            dot(pen, x - 1, y - 3, thick * 0.3, mixed(light, gleam, min(1.4 * up, 1)))


def orb(pen, step):
    """A glowing ball with two sparks around it."""
    swell = 1 + 0.05 * math.sin(2 * math.pi * step)
    for i in range(12):
        dot(pen, 50, 50, (47 - i * 1.5) * swell, rgb("#2f8bff", 0.05))
    dot(pen, 50, 50, 29 * swell, rgb("#0a3fae"))
    for i in range(14):
        share = i / 13
        dot(pen, 50 - 6 * share, 50 - 7 * share, (26 - 20 * share) * swell, mixed("#1e78ff", "#d9fbff", share ** 1.3))
    for half in (0, 0.5):
        angle = 2 * math.pi * (step + half)
        if math.sin(angle) > -0.35:
            dot(pen, 50 + 36 * math.cos(angle), 50 + 12 * math.sin(angle), 4.5 + 1.5 * math.sin(angle), rgb("#e8ffff"))


def main():
    sheet = Pen(CELL * COLUMNS, CELL * COLUMNS)
    for row in range(COLUMNS):
        for column in range(COLUMNS):
            kind, step = row // 2, (row % 2 * COLUMNS + column) / 16
            cell = Pen(CELL, CELL)
            if kind < len(RINGS):
                ring(cell, math.pi * step, RINGS[kind])
                if 0.05 < step < 0.3:
                    star(cell, 27, 24, 17 * math.sin((step - 0.05) / 0.25 * math.pi))
            else:
                orb(cell, step)
            sheet.c.save()
            sheet.c.identity_matrix()
            sheet.c.set_source_surface(cell.surface, column * CELL, (COLUMNS - 1 - row) * CELL)
            sheet.c.paint()
            sheet.c.restore()
    sheet.surface.write_to_png(str(TARGET))


if __name__ == "__main__":
    main()
