"""The missions' icons for make_pictures.py: one for each thing that can be counted, white on a plate in its group's colour.

A glyph is drawn from 0 to 100; what it erases shows the plate. Names in quotes are icons of make_pictures.py."""
import math

WHITE = "#ffffff"
RUN, FIGHT, RINGS, POWER, FRIENDS = (("#5bc0f5", "#2682cf"), ("#ff8a6e", "#dc3b45"), ("#ffcf4a", "#f2941b"),
                                     ("#b79bff", "#7a50dd"), ("#8fdc72", "#3a9f3c"))


def lines(p, width, *ways):
    for way in ways:
        p.polygon(way, WHITE, width, closed=False)


def runner(p, x=0, y=0):
    p.circle(62 + x, 18 + y, 10, WHITE)
    lines(p, 11, [(55 + x, 36 + y), (46 + x, 58 + y)])
    lines(p, 9, [(54 + x, 37 + y), (70 + x, 48 + y), (82 + x, 40 + y)], [(52 + x, 35 + y), (34 + x, 38 + y), (27 + x, 52 + y)],
          [(46 + x, 58 + y), (64 + x, 68 + y), (60 + x, 88 + y)], [(45 + x, 58 + y), (36 + x, 75 + y), (16 + x, 75 + y)])


def arrow_head(p, x, y, turn, size=15):
    a = math.radians(turn)
    points = [(x + size * math.cos(a + k), y + size * math.sin(a + k)) for k in (0, 2.2, -2.2)]
    p.polygon(points, WHITE)
    p.polygon(points, WHITE, 5)


def leap(p, below):
    p.arc(50, 62, 34, 195, 318, WHITE, 10)
    arrow_head(p, 79, 45, 62)
    below()


def jump(p):
    leap(p, lambda: lines(p, 9, [(14, 86), (86, 86)]))


def jump_obstacle(p):
    leap(p, lambda: (p.box(34, 56, 32, 32, 5, WHITE), lines(p, 8, [(12, 87), (88, 87)])))


def robot(p, x=50, y=50, size=1.0):
    p.c.save()
    p.c.translate(x, y)
    p.c.scale(size, size)
    p.c.translate(-50, -50)
    lines(p, 7, [(50, 30), (50, 14)])
    p.circle(50, 13, 7, WHITE)
    p.box(17, 28, 66, 56, 15, WHITE)
    p.erase(lambda: (p.circle(36, 52, 8, WHITE), p.circle(64, 52, 8, WHITE), p.box(34, 68, 32, 6, 3, WHITE)))
    p.c.restore()


def jump_enemy(p):
    leap(p, lambda: robot(p, 50, 74, 0.46))


def roll(p):
    p.arc(56, 50, 30, 0, 300, WHITE, 10)
    p.arc(56, 50, 13, 120, 400, WHITE, 9)
    lines(p, 8, [(6, 36), (20, 36)], [(4, 52), (18, 52)], [(6, 68), (20, 68)])


def lanes(p):
    lines(p, 7, [(50, 92), (50, 74)], [(50, 58), (50, 48)])
    for side in (-1, 1):
        p.curve((50 + side * 16, 88), [(50 + side * 16, 60, 50 + side * 34, 66, 50 + side * 34, 34)], WHITE, 10, closed=False)
        arrow_head(p, 50 + side * 34, 24, -90, 13)


def swap(p):
    for turn in (0, 180):
        p.c.save()
        p.c.translate(50, 50)
        p.c.rotate(math.radians(turn))
        p.arc(0, 0, 31, 200, 325, WHITE, 10)
        arrow_head(p, 30, -9, 75)
        p.c.restore()
    p.circle(50, 44, 8, WHITE)
    p.curve((36, 64), [(36, 52, 64, 52, 64, 64)], WHITE)


def spring(p):
    lines(p, 8, [(26, 84), (74, 84)], [(30, 74), (70, 66), (30, 56), (70, 48), (30, 38)], [(26, 30), (74, 30)])
    arrow_head(p, 50, 15, -90, 11)


def pad(p):
    lines(p, 12, [(20, 46), (50, 18), (80, 46)], [(20, 66), (50, 38), (80, 66)], [(20, 86), (50, 58), (80, 86)])


def hoop(p):
    p.ellipse(42, 50, 20, 40, WHITE, 9)
    p.erase(lambda: lines(p, 22, [(50, 50), (80, 50)]))
    lines(p, 10, [(32, 50), (78, 50)])
    arrow_head(p, 82, 50, 0, 13)


def grapnel(p):
    lines(p, 8, [(10, 14), (90, 14)], [(50, 14), (50, 34)])
    p.circle(50, 42, 8, WHITE)
    lines(p, 8, [(50, 46), (40, 70), (28, 88)], [(40, 70), (58, 78), (62, 92)], [(50, 48), (66, 60)])


def rail(p):
    lines(p, 8, [(18, 88), (42, 12)], [(82, 88), (58, 12)], [(36, 30), (64, 30)], [(30, 50), (70, 50)], [(22, 74), (78, 74)])


def ring(p, x=50, y=50, r=26):
    p.circle(x, y, r, WHITE, r * 0.55)


def bank(p):
    ring(p, 50, 26, 14)
    p.box(14, 52, 72, 38, 9, WHITE)
    p.erase(lambda: p.box(32, 60, 36, 7, 3.5, WHITE))


def drop(p):
    for x, y, r in ((30, 26, 12), (68, 20, 9), (54, 50, 10)):
        ring(p, x, y, r)
    lines(p, 8, [(24, 56), (24, 72)], [(78, 46), (78, 72)])
    arrow_head(p, 24, 82, 90, 9)
    arrow_head(p, 78, 82, 90, 9)


def star(p, x=50, y=52, r=36, inner=0.5, points=5):
    outline = [(x + math.sin(i * math.pi / points) * (r if i % 2 == 0 else r * inner),
                y - math.cos(i * math.pi / points) * (r if i % 2 == 0 else r * inner)) for i in range(2 * points)]
    p.polygon(outline, WHITE)
    p.polygon(outline, WHITE, r * 0.18)


def orb(p):
    p.circle(50, 50, 22, WHITE)
    p.erase(lambda: p.arc(50, 50, 13, 190, 270, WHITE, 5))
    for i in range(8):
        a = i * math.pi / 4
        lines(p, 7, [(50 + 33 * math.cos(a), 50 + 33 * math.sin(a)), (50 + 42 * math.cos(a), 50 + 42 * math.sin(a))])


def flame(p):
    p.curve((52, 8), [(58, 28, 84, 38, 80, 64), (78, 82, 64, 92, 50, 92), (34, 92, 20, 82, 20, 62), (20, 48, 30, 42, 32, 30),
                      (40, 34, 44, 40, 44, 46), (52, 36, 54, 22, 52, 8)], WHITE)
    p.erase(lambda: p.curve((50, 56), [(54, 64, 63, 68, 62, 76), (61, 84, 40, 84, 39, 75), (38, 68, 48, 66, 50, 56)], WHITE))


def near_miss(p):
    p.box(12, 22, 22, 62, 7, WHITE)
    p.curve((50, 88), [(46, 62, 50, 42, 66, 30)], WHITE, 10, closed=False)
    arrow_head(p, 75, 22, -42)
    lines(p, 7, [(70, 60), (84, 60)], [(66, 76), (80, 76)])


def smash(p):
    star(p, 50, 50, 40, 0.52, 9)
    p.erase(lambda: star(p, 50, 50, 15, 0.5, 5))


def double(p):
    lines(p, 12, [(12, 40), (40, 72)], [(40, 40), (12, 72)])
    p.curve((56, 40), [(58, 20, 90, 22, 86, 44), (84, 54, 66, 60, 56, 76)], WHITE, 12, closed=False)
    lines(p, 12, [(56, 77), (88, 77)])


def heart(p, x=50, y=50, size=1.0):
    def at(dx, dy):
        return x + dx * size, y + dy * size
    p.curve(at(0, 36), [(*at(-52, 4), *at(-36, -34), *at(-18, -34)), (*at(-8, -34), *at(-2, -26), *at(0, -20)),
                        (*at(2, -26), *at(8, -34), *at(18, -34)), (*at(36, -34), *at(52, 4), *at(0, 36))], WHITE)


def mine(p):
    for i in range(8):
        a = i * math.pi / 4
        lines(p, 9, [(50, 50), (50 + 40 * math.cos(a), 50 + 40 * math.sin(a))])
    p.circle(50, 50, 28, WHITE)
    p.erase(lambda: p.circle(50, 50, 10, WHITE))


def bee(p):
    p.ellipse(36, 28, 13, 19, WHITE, turn=-28)
    p.ellipse(62, 26, 13, 19, WHITE, turn=24)
    p.ellipse(50, 62, 36, 24, WHITE)
    p.erase(lambda: (lines(p, 8, [(42, 36), (42, 90)], [(60, 36), (60, 90)]), p.circle(24, 58, 4, WHITE)))


def crab(p):
    p.ellipse(50, 64, 30, 20, WHITE)
    for side in (-1, 1):
        p.curve((50 + side * 26, 56), [(50 + side * 40, 50, 50 + side * 42, 40, 50 + side * 36, 32)], WHITE, 8, closed=False)
        p.circle(50 + side * 32, 24, 13, WHITE)
        p.erase(lambda: p.polygon([(50 + side * 32, 26), (50 + side * 26, 6), (50 + side * 40, 6)], WHITE))
        lines(p, 7, [(50 + side * 22, 78), (50 + side * 34, 90)], [(50 + side * 28, 70), (50 + side * 42, 78)])
        p.erase(lambda: p.circle(50 + side * 11, 60, 5, WHITE))


def rollik(p):
    p.circle(50, 50, 34, WHITE)
    for i in range(10):
        a = i * math.pi / 5
        p.circle(50 + 36 * math.cos(a), 50 + 36 * math.sin(a), 7, WHITE)
    p.erase(lambda: (p.circle(50, 50, 20, WHITE, 6), p.circle(50, 50, 6, WHITE)))


def higher(p):
    star(p, 50, 30, 20)
    lines(p, 11, [(24, 74), (50, 56), (76, 74)], [(24, 92), (50, 74), (76, 92)])


def beaten(p):
    robot(p, 50, 54, 0.9)
    p.erase(lambda: lines(p, 9, [(20, 20), (80, 90)]))


ICONS = {
    "distance": (RUN, runner), "jumps": (RUN, jump), "jump_obstacles": (RUN, jump_obstacle), "jump_enemies": (RUN, jump_enemy),
    "rolls": (RUN, roll), "roll_distance": (RUN, roll), "lanes": (RUN, lanes), "springs": (RUN, spring), "lungepads": (RUN, pad),
    "hoops": (RUN, hoop), "grapnels": (RUN, grapnel), "grapnel_distance": (RUN, grapnel), "rail_distance": (RUN, rail),
    "near_misses": (RUN, near_miss), "no_damage": (RUN, "shield"), "revives": (FIGHT, heart),
    "collect_rings": (RINGS, ring), "bank_rings": (RINGS, bank), "drop_rings": (RINGS, drop), "score": (RINGS, star),
    "combo": (FIGHT, flame), "combo_sum": (FIGHT, flame), "enemies": (FIGHT, robot), "bees": (FIGHT, bee), "crabs": (FIGHT, crab),
    "rolliks": (FIGHT, rollik), "mines": (FIGHT, mine), "lunge_smashes": (FIGHT, smash), "vorbald": (FIGHT, beaten),
    "lunges": (POWER, "bolt"), "lunge_distance": (POWER, "bolt"), "orbs": (POWER, orb), "powerups": (POWER, star),
    "magnets": (POWER, "magnet"), "magnet_rings": (RINGS, "magnet"), "doublers": (POWER, double), "shields": (POWER, "shield"),
    "swaps": (FRIENDS, swap), "sprites": (FRIENDS, "companion"), "durable_sprites": (FRIENDS, "companion"),
    "consumable_sprites": (FRIENDS, "companion"), "evolved_sprites": (FRIENDS, higher), "character_level": (FRIENDS, higher)}


def pictures():
    """One for each look: name of the file, the plate's colours, and the glyph."""
    for plate, glyph in dict.fromkeys(ICONS.values()):
        yield name_of(plate, glyph), plate, glyph


def name_of(plate, glyph):
    name = glyph if isinstance(glyph, str) else glyph.__name__
    group = {RUN: "run", FIGHT: "fight", RINGS: "rings", POWER: "power", FRIENDS: "friends"}[plate]
    return f"{name}_{group}"


def picture_of(criterion):
    """The resource that shows what a criterion of make_progress.py counts."""
    return "UI/missions/" + name_of(*ICONS[criterion])
