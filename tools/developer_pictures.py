"""The icons of the developers' tools: white and simple, as they are shown small and coloured by what they stand for."""
WHITE = "#ffffff"


def log(p):
    for y, length in ((24, 64), (42, 46), (60, 58), (78, 34)):
        p.polygon([(18, y), (18 + length, y)], WHITE, 10, closed=False)


def info(p):
    p.circle(50, 50, 42, WHITE)
    p.erase(lambda: (p.circle(50, 30, 7, WHITE), p.polygon([(50, 48), (50, 72)], WHITE, 11, closed=False)))


def warning(p):
    p.polygon([(50, 14), (90, 84), (10, 84)], WHITE, 8)
    p.polygon([(50, 14), (90, 84), (10, 84)], WHITE)
    p.erase(lambda: (p.polygon([(50, 38), (50, 58)], WHITE, 9, closed=False), p.circle(50, 73, 6, WHITE)))


def error(p):
    p.circle(50, 50, 42, WHITE)
    p.erase(lambda: [p.polygon(line, WHITE, 11, closed=False) for line in ([(35, 35), (65, 65)], [(65, 35), (35, 65)])])


def assertion(p):
    p.polygon([(50, 6), (94, 50), (50, 94), (6, 50)], WHITE)
    p.erase(lambda: [p.polygon([(36, y), (64, y)], WHITE, 9, closed=False) for y in (42, 60)])


def exception(p):
    p.polygon([(58, 4), (20, 56), (46, 56), (38, 96), (80, 40), (54, 40)], WHITE)


def clear(p):
    p.polygon([(18, 26), (82, 26)], WHITE, 9, closed=False)
    p.polygon([(40, 14), (60, 14)], WHITE, 9, closed=False)
    p.polygon([(27, 38), (73, 38), (68, 88), (32, 88)], WHITE)


def settings(p):
    for y, knob in ((24, 66), (50, 34), (76, 58)):
        p.polygon([(14, y), (86, y)], WHITE, 7, closed=False)
        p.circle(knob, y, 11, WHITE)


def export(p):
    p.polygon([(50, 64), (50, 14)], WHITE, 10, closed=False)
    p.polygon([(30, 34), (50, 14), (70, 34)], WHITE, 10, closed=False)
    p.polygon([(14, 60), (14, 86), (86, 86), (86, 60)], WHITE, 10, closed=False)


def show(p):
    p.box(12, 18, 76, 64, 8, WHITE, 9)
    p.box(12, 18, 76, 20, 4, WHITE)


def hide(p):
    p.polygon([(18, 74), (82, 74)], WHITE, 11, closed=False)
    p.polygon([(30, 30), (50, 50), (70, 30)], WHITE, 10, closed=False)


def profiler(p):
    for x, height in ((18, 30), (40, 56), (62, 42), (84, 72)):
        p.polygon([(x, 86), (x, 86 - height)], WHITE, 13, closed=False)


def debug(p):
    p.ellipse(50, 56, 22, 30, WHITE)
    p.circle(50, 22, 12, WHITE)
    for y in (40, 58, 76):
        p.polygon([(12, y - 4), (50, y), (88, y - 4)], WHITE, 6, closed=False)


def pictures():
    return [(draw.__name__, 64, draw) for draw in
            (log, info, warning, error, assertion, exception, clear, settings, export, show, hide, profiler, debug)]
