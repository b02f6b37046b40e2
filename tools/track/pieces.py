"""The lanes that a zone is built of, and the common ones: tunnel, rails, beam."""
import math
from random import Random

from .curves import Path
from shapes import Faces, ball, blend, box, prism, row, sweep, use

WIDTH, LENGTH, LEVEL = 1.6, 30, 2
TILE = 5  # two shades in turn: what makes speed felt. At full speed bright ones that differ by much would flicker
BOARD = TILE / 4
LANES = ("Left", "Middle", "Right")
DEPTH = 1.4  # of the deck, seen at gaps

STRAIGHT = Path([(0, 0, 0), (0, 0, LENGTH)])
GAP = Path([(0, 0, 0), (0, 0, 12), (0, 0, 18), (0, 0, LENGTH)], gaps=(1,))


def slope(levels):
    """Level at both ends, with the way up or down in the middle."""
    return Path([(0, 0, 0), (0, 0, 7.5), (0, LEVEL * levels, 22.5), (0, LEVEL * levels, LENGTH)])


def turn(side):
    """From the outer lane to 8 units beside the middle one, where a tunnel may begin."""
    return Path([(0, 0, 0), (side * (8 - WIDTH), 0, LENGTH)])


def deck_outline(depth):
    h = WIDTH / 2
    return [(-h, -depth), (-h, -0.07), (-h + 0.07, 0), (h - 0.07, 0), (h, -0.07), (h, -depth)]


def tiles(zone, start, end, depth):
    """Flat deck between two distances; both are whole tiles from the start of the piece, or cut one short."""
    parts, outline = [], deck_outline(depth)[::-1]
    for shade in (0, 1):
        cuts, z = [], start
        while z < end - 1e-6:
            next_z = min((int(z / TILE + 1e-6) + 1) * TILE, end)
            if int(z / TILE + 1e-6) % 2 == shade:
                cuts.append((z, next_z))
            z = next_z
        whole = [c for c in cuts if c[1] - c[0] == TILE]
        if whole:
            parts.append(row(prism(outline, (0, 0, whole[0][0] + TILE / 2), TILE, zone.deck[shade],
                                   bottomColour=zone.side), len(whole), (0, 0, 2 * TILE)))
        for a, b in cuts:
            if b - a != TILE:
                parts.append(prism(outline, (0, 0, (a + b) / 2), b - a, zone.deck[shade], bottomColour=zone.side))
    return parts + [grain(zone, start, end)]


def grain(zone, start, end):
    """What the ground looks like up close: a few stones of another shade in each tile, or the boards of a pier."""
    faces, random = Faces(), Random("slabs")
    for tile in range(LENGTH // TILE):
        z, colour = tile * TILE, blend(zone.deck[tile % 2], zone.deck[1 - tile % 2], 0.55)
        seam = blend(zone.deck[tile % 2], zone.side, 0.35)
        spots = [(-0.72, 0.72, 0, 0.07, seam)]
        if zone.grain == "boards":
            spots = [(-0.72, 0.72, i * BOARD, i * BOARD + 0.05, seam) for i in range(4)]
            pale = random.randrange(4) * BOARD
            spots.append((-0.72, 0.72, pale + 0.05, pale + BOARD, blend(zone.deck[tile % 2], "#ffffff", 0.07)))
        for i in range(3 if zone.grain == "slabs" else 0):
            x, near = random.uniform(-0.7, 0.1), 0.5 + i * 1.5 + random.uniform(0, 0.4)
            spots.append((x, x + random.uniform(0.35, 0.6), near, near + random.uniform(0.6, 1.0), colour))
        for left, right, near, far, shade in spots:
            if start <= z + near and z + far <= end:
                y, near, far = 0.012, z + near, z + far
                faces.quad((left, y, near), (left, y, far), (right, y, far), (right, y, near), shade)
    return faces.part()


SLAB, CORE = 0.5, 0.66  # thickness of raised decks; half the width of what carries them


def pillars(zone, path, bottom):
    """What carries a raised deck, with a pier for each tile."""
    colour = blend(zone.edge, zone.side, 0.5)  # on a tablet brighter ones would flash beside a fast lunge
    parts = [box((0, bottom, LENGTH / 2), (WIDTH, 0.36, LENGTH), zone.side)]
    for i in range(LENGTH // TILE):
        z = (i + 0.5) * TILE
        top = path.at(z)[0][1] - SLAB + 0.05
        if top - bottom > 0.3:
            parts.append(box((0, bottom, z), (WIDTH - 0.04, top - bottom, 0.9), colour, bottomColour=zone.side))
    return parts


def ramp(zone, path, bottom):
    """The deck along any other path, on a body that stands at that height."""
    h = WIDTH / 2
    outline = [(-CORE, 0), (-CORE, -SLAB), (-h, -SLAB), *deck_outline(SLAB)[1:-1], (h, -SLAB), (CORE, -SLAB), (CORE, 0)]
    parts = []
    for i in range(LENGTH // TILE):
        top = zone.deck[i % 2]
        colours = [zone.side, zone.side, zone.edge, zone.edge, top, zone.edge, zone.edge, zone.side, zone.side]
        parts.append(sweep(path, i * TILE, (i + 1) * TILE, outline, colours, 3, bottom).part())
    return parts + pillars(zone, path, bottom)


def raised(zone, levels, deck):
    """A level deck that stands so many levels above the ground."""
    bottom = -levels * LEVEL - 0.4
    core = box((0, bottom, LENGTH / 2), (2 * CORE, -SLAB - bottom + 0.05, LENGTH), zone.side)
    return deck(SLAB) + [core] + pillars(zone, STRAIGHT, bottom)


def warning(zone, start, end):
    """Stripes across the lane before a gap."""
    return [row(box((0, 0.01, start + 0.3), (WIDTH - 0.14, 0.02, 0.6), zone.warn), int((end - start) / 1.2),
                (0, 0, 1.2))]


def gap_deck(zone, depth):
    """A dark hole. Its far edge, which the runner sees, is bright; the warning lies before the near one."""
    edge = box((0, -0.42, 18.06), (WIDTH - 0.04, 0.4, 0.14), zone.warn)
    lining = [box((-0.77, -depth, 15), (0.05, depth - 0.08, 6), zone.hole, mirror=True),
              box((0, -depth, 18.02), (WIDTH - 0.08, depth - 0.3, 0.1), zone.hole)]
    return tiles(zone, 0, 12, depth) + tiles(zone, 18, LENGTH, depth) + warning(zone, 8.4, 12) + [edge] + lining


def arch(radius, height, sides=9):
    """Points of a vault from left below to right below."""
    top = height - radius
    points = [(-radius, 0)]
    for i in range(sides + 1):
        angle = math.pi * i / sides
        points.append((-radius * math.cos(angle), top + radius * math.sin(angle)))
    return points + [(radius, 0)]


def mouth(x, z):
    """The rock around a tunnel that will begin there. It stays clear of the lanes that go on beside it."""
    faces, inner, outer = Faces(), arch(3.9, 6.2), arch(5.1, 8.2)
    for n, (p, q, r, s) in enumerate(zip(inner, inner[1:], outer, outer[1:])):
        colour = ("#8d96b5", "#7c85a6")[n % 2]
        p, q, r, s = ((a + x, b) for a, b in (p, q, r, s))
        faces.quad((*r, z), (*s, z), (*q, z - 0.3), (*p, z - 0.3), colour)
        faces.quad((*r, z + 6), (*s, z + 6), (*s, z), (*r, z), colour)
    lamps = [ball((x + side * 4.4, 3.2, z - 0.4), 0.5, "#ffd36b", glow=1) for side in (-1, 1)]
    foot = prism([(-6.6, -9), (6.6, -9), (5.1, -0.06), (-5.1, -0.06)], (x, 0, z + 3), 6, "#6a7396", bottomColour="#2f3459")
    return [faces.part(), foot, *lamps]


def darkness(x, z):
    """What is seen inside while there is no tunnel yet. Then it fades, and hides floor, walls and first lamp until it is gone."""
    faces, inner, rim, near, far = Faces(), arch(3.86, 6.16), arch(4, 6.3), z - 0.5, z + 4.4
    for p, q, r, s in zip(inner, inner[1:], rim, rim[1:]):
        faces.quad((r[0] + x, r[1], near), (s[0] + x, s[1], near), (q[0] + x, q[1], far), (p[0] + x, p[1], far), "#2b2d4a")
    return [faces.part(), box((x, -0.08, z + 1.95), (7.7, 0.2, 4.9), "#33365a"), box((x, 0, far), (7.7, 6.2, 0.1), "#10111f")]


class Pieces:
    def __init__(self, output, folder, prefix):
        self.output, self.folder, self.prefix, self.names = output, folder, prefix, []

    def add(self, name, fields, path, mesh, layer="Track", components=(), **more):
        """`mesh`: its parts, or the path of one that is there."""
        title = f"{self.prefix} {name}"
        file = f"{self.folder}/{title}"
        if isinstance(mesh, list):
            mesh = self.output.mesh(file, mesh)
        renderer = [{"type": "MeshRenderer", "mesh": mesh, "castsShadow": False}] if mesh else []
        root = {"name": title, "layer": layer,
                "components": [{"type": "TrackPiece", **fields}, path.component(), *renderer, *components], **more}
        self.names.append(self.output.template(file, root))


def zone_pieces(output, zone):
    """Every type that templates ask for, on every lane, and for each height at which it stands."""
    folder = f"zones/{zone.name}/pieces"
    pieces = Pieces(output, folder, zone.name)
    decks = {
        # name: type, path, body, levels above the ground, flags
        "Straight": ("Straight", STRAIGHT, tiles(zone, 0, LENGTH, DEPTH), 0, {}),
        "Straight Raised": ("Straight", STRAIGHT, raised(zone, 1, lambda depth: tiles(zone, 0, LENGTH, depth)), 1,
                            {"m_isOnlyOverGround": True}),
        "Straight High": ("Straight", STRAIGHT, raised(zone, 2, lambda depth: tiles(zone, 0, LENGTH, depth)), 2,
                          {"m_isOnlySecondLevel": True}),
        "Gap": ("Gap", GAP, gap_deck(zone, DEPTH), 0, {}),
        "Gap Raised": ("Gap", GAP, gap_deck(zone, DEPTH + LEVEL), 1, {"m_isOnlyOverGround": True}),
        "HalfUp": ("HalfUp", slope(1), ramp(zone, slope(1), -0.4), 0, {"m_isOnlyOverGround": True}),
        "HalfDown": ("HalfDown", slope(-1), ramp(zone, slope(-1), -0.4 - LEVEL), 1, {"m_isOnlyOverGround": True}),
        "Up": ("Up", slope(2), ramp(zone, slope(2), -0.4), 0, {"m_isOnlySecondLevel": True}),
        "Down": ("Down", slope(-2), ramp(zone, slope(-2), -0.4 - 2 * LEVEL), 2, {"m_isOnlySecondLevel": True}),
    }
    verges = {(side, variant): output.mesh(f"{folder}/Verge {LANES[1 + side]} {variant}", zone.verge(side, variant))
              for side in (-1, 1) for variant in zone.verges}
    for name, (kind, path, body, level, flags) in decks.items():
        mesh = output.mesh(f"{folder}/Deck {name}", body)
        for side, lane in zip((-1, 0, 1), LANES):
            fields = {"m_type": kind, "m_lane": lane, **flags}
            if side == 0:
                pieces.add(f"{name} {lane}", fields, path, mesh)
                continue
            for variant in zone.verges if name == "Straight" else zone.verges[:1]:
                title = f"{name} {lane}" + (f" {variant}" if name == "Straight" else "")
                verge = use(verges[side, variant], (0, -LEVEL * level, 0))
                pieces.add(title, fields, path, [use(mesh, scale=[-1, 1, 1]), verge])  # not the middle's twin
    for kind, side in (("TurnLeft", -1), ("TurnRight", 1)):
        path = turn(side)
        arrows = Faces()
        for z in (5, 10, 15, 20, 25):
            (x, _, _), slant, _ = path.at(z)
            for half in (-1, 1):  # a chevron that points along the path
                a, b = (x + half * 0.5, 0.02, z - 0.4 - half * 0.5 * slant), (x + slant * 0.5, 0.02, z + 0.5)
                c, d = (x + slant * 0.1, 0.02, z - 0.1), (x + half * 0.5, 0.02, z - 1 - half * 0.5 * slant)
                corners = (a, b, c, d) if half < 0 else (d, c, b, a)
                arrows.quad(*corners, zone.warn)
        end = side * (8 - WIDTH)
        dark = output.mesh(f"{folder}/Darkness {kind}", darkness(end, LENGTH))
        pieces.add(kind, {"m_type": kind, "m_lane": LANES[1 + side]}, path,
                   ramp(zone, path, -DEPTH) + [arrows.part(glow=0.6)] + mouth(end, LENGTH - 0.2),
                   layer="JunctionTrack", components=[{"type": "TunnelMouth", "m_darkness": "Darkness"}],
                   children=[{"name": "Darkness", "layer": "JunctionTrack",
                              "components": [{"type": "MeshRenderer", "mesh": dark, "material": "zones/Common/Darkness",
                                              "castsShadow": False}]}])
    return pieces.names
