"""The packs of the ring store, drawn by make_pictures.py: the dearer, the more there is to see."""

COLOURS = {"gold": ("#ffe36b", "#f5b312", "#b97708"), "garnet": ("#ff7d9b", "#d3224f", "#8c0f32")}
CLOTH = ("#d9a06a", "#a4673a", "#5e3413")
WOOD = ("#c98146", "#8d4f24", "#4d260c")


def ring(p, colours, x, y, r=17, turn=0):
    """Seen a little from above."""
    light, dark, edge = colours
    p.ellipse(x, y, r * 0.8, r * 0.7, edge, r * 0.72, turn)
    p.ellipse(x, y, r * 0.8, r * 0.7, (light, dark), r * 0.5, turn)
    p.arc(x, y + r * 0.06, r * 0.88, 200, 268, "#ffffff", r * 0.13)


def rings(p, colours, places, r=15):
    for x, y, turn in places:
        ring(p, colours, x, y, r, turn)


def handful(p, colours):
    rings(p, colours, [(32, 62, 0), (68, 62, 0), (50, 38, 0)], 18)


def sack(p, colours, x, y, size):
    """Full to the brim; (x, y) is the middle of its mouth."""
    light, dark, edge = CLOTH
    s = size / 50
    rings(p, colours, [(x - 12 * s, y - 8 * s, 0), (x + 12 * s, y - 8 * s, 0), (x, y - 14 * s, 0), (x, y - 2 * s, 0)], 9.5 * s)
    for colour, line in ((edge, 6), ((light, dark), 0)):
        p.curve((x - 22 * s, y), [(x - 8 * s, y + 7 * s, x + 8 * s, y + 7 * s, x + 22 * s, y), (x + 18 * s, y + 12 * s),
                                  (x + 42 * s, y + 34 * s, x + 34 * s, y + 58 * s, x, y + 58 * s),
                                  (x - 34 * s, y + 58 * s, x - 42 * s, y + 34 * s, x - 18 * s, y + 12 * s)], colour, line)
    p.curve((x - 19 * s, y + 11 * s), [(x - 8 * s, y + 17 * s, x + 8 * s, y + 17 * s, x + 19 * s, y + 11 * s)], "#fff0c2", 4.5 * s,
            closed=False)


def pouch(p, colours):
    sack(p, colours, 50, 36, 46)
    ring(p, colours, 50, 72, 10)


def bag(p, colours):
    sack(p, colours, 50, 27, 54)
    ring(p, colours, 50, 66, 12)
    rings(p, colours, [(16, 82, 0), (84, 82, 0)], 11)


def chest(p, colours):
    light, dark, edge = WOOD
    p.curve((10, 42), [(10, 8, 90, 8, 90, 42)], edge, 8)
    p.curve((10, 42), [(10, 8, 90, 8, 90, 42)], (dark, edge))
    rings(p, colours, [(24, 42, 0), (50, 36, 0), (76, 42, 0), (37, 30, 0), (63, 30, 0), (37, 48, 0), (63, 48, 0)], 12)
    p.box(6, 50, 88, 44, 8, edge)
    p.box(10, 54, 80, 36, 5, (light, dark))
    for x in (19, 72):
        p.box(x, 51, 9, 42, 1, "#ffd44d")
    p.box(40, 48, 20, 24, 5, edge)
    p.box(43, 51, 14, 18, 3, ("#ffe36b", "#f5b312"))
    p.circle(50, 59, 3, edge)
    rings(p, colours, [(13, 88, 0), (88, 88, 0)], 10)


def pictures():
    for kind, colours in COLOURS.items():
        for size, draw in enumerate((handful, pouch, bag, chest), 1):
            yield f"{kind}_{size}", 256, lambda p, draw=draw, colours=colours: draw(p, colours)
