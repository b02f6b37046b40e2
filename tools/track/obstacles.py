"""Obstacles. Their colours mean the same in every zone, and so do their silhouettes:

- yellow, low and wide: jump over it;
- blue, a bar on posts with clear room below: roll under it; in a strong red frame it is the end for who doesn't;
- red and tall: take another lane.
"""
from .pieces import LEVEL, WIDTH
from shapes import ball, box, cone, part, post, prism, row

JUMP, JUMP_2 = "#ffc62e", "#3a3350"
DUCK, DUCK_2 = "#2f9bff", "#e9f5ff"
AVOID, AVOID_2 = "#ef3f4a", "#fff0ee"
THICK = 1.5  # of colliders along the way; thinner ones are jumped over between two physics steps

# Placement: where the lanes that it takes up begin and end, counted in lanes from its middle.
WIDE = {"Single": [0], "DoubleLeft": [-0.5, 0.5], "DoubleRight": [-0.5, 0.5], "DoubleSides": [-1, 1],
        "Triple": [-1, 0, 1]}


def stripes(x, y, z, width, height, depth, colour, count=3):
    """Slanted bands on the front of a box."""
    step = width / count
    slant = min(height * 0.6, step * 0.6)
    band = [(-step * 0.25 - slant / 2, 0), (step * 0.2 - slant / 2, 0), (step * 0.25 + slant / 2, height),
            (-step * 0.2 + slant / 2, height)]
    return row(prism(band, (x - width / 2 + step / 2, y, z - depth / 2), 0.06, colour), count, (step, 0, 0))


def low(lanes):
    parts = []
    for lane in lanes:
        x = lane * WIDTH
        parts += [prism([(-0.68, 0), (0.68, 0), (0.6, 0.62), (-0.6, 0.62)], (x, 0, 0), 0.5, JUMP),
                  stripes(x, 0.08, 0, 1.1, 0.44, 0.5, JUMP_2),
                  box((x, 0.6, 0), (1.34, 0.09, 0.62), "#fff6d8")]
    return parts


def bar(lanes, bottom, top, isDeadly=False):
    """No higher than half a unit, under an open frame up to its top: it may hide neither the runner nor the next row."""
    frame, beam, strength = (AVOID, AVOID, 0.26) if isDeadly else (DUCK_2, DUCK, 0.13)
    board = min(top, bottom + 0.5)
    width = (max(lanes) - min(lanes) + 1) * WIDTH
    middle = (max(lanes) + min(lanes)) / 2 * WIDTH
    ends = [middle - width / 2 + 0.1, middle + width / 2 - 0.1]
    parts = [post((x, 0, 0), strength, top + 0.12, frame) for x in ends]
    parts += [box((middle, bottom, 0), (width - 0.1, board - bottom, 0.34), DUCK),
              box((middle, top + 0.05 - strength, 0), (width - 0.1, strength, strength), beam),
              box((middle, bottom, 0), (width - 0.08, 0.09, 0.4), DUCK_2, glow=0.5)]
    # Chevrons that point down: this way.
    arrow = [(-0.3, 0.34), (0, 0.1), (0.3, 0.34), (0.3, 0.5), (0, 0.26), (-0.3, 0.5)]
    for lane in lanes:
        parts.append(row(prism(arrow, (lane * WIDTH, bottom + 0.02, -0.18), 0.05, DUCK_2), 1, (0, 0, 0)))
    return parts


def block(lanes):
    """A steel crate as tall as the runner and a half."""
    parts = []
    for lane in lanes:
        x = lane * WIDTH
        parts += [box((x, 0, 0), (1.24, 2.4, 0.98), AVOID, bottomColour="#b8233d"),
                  *[box((x + side * 0.62, 0, 0), (0.2, 2.2, 1.14), "#d92f45", bottomColour="#8c1a38") for side in (-1, 1)],
                  box((x, 2.3, 0), (1.44, 0.26, 1.16), "#ff6a62"),
                  box((x, 2.56, 0), (1.3, 0.12, 1.02), "#d98a8c"),  # white ones would flash when he runs past
                  box((x, 0, 0), (1.5, 0.3, 1.24), "#6d1836"),
                  *[box((x, 1.15, -0.52), (1.22, 0.27, 0.06), AVOID_2, rotation=[0, 0, angle], glow=0.55)
                    for angle in (45, -45)],
                  *[ball((x + side * 0.58, 2.43, -0.6), 0.13, "#ffe08a", sides=6, glow=1) for side in (-1, 1)]]
    return parts


def trap(lanes):
    parts = []
    for lane in lanes:
        x = lane * WIDTH
        parts += [box((x, 0, 0), (1.36, 0.07, 1.5), "#6b2340"),
                  row(cone((x - 0.45, 0.05, -0.45), 0.3, 0.42, AVOID, sides=4), 3, (0.45, 0, 0)),
                  row(cone((x - 0.45, 0.05, 0.0), 0.3, 0.42, AVOID, sides=4), 3, (0.45, 0, 0)),
                  row(cone((x - 0.45, 0.05, 0.45), 0.3, 0.42, AVOID, sides=4), 3, (0.45, 0, 0))]
    return parts


def mine(_):
    spike = {"size": (0.22, 0.26, 0.22), "colour": AVOID_2, "sides": 5, "smooth": 0}
    return [ball((0, 0.65, 0), 0.8, AVOID, sides=10, glow=0.25),
            ball((0, 0.72, 0), (0.84, 0.2, 0.84), AVOID_2, sides=10, glow=0.8),
            part("Cone", (0, 1.12, 0), **spike), part("Cone", (0.47, 0.65, 0), rotation=[0, 0, -90], mirror=True,
                                                      **spike),
            part("Cone", (0, 0.65, -0.47), rotation=[-90, 0, 0], **spike)]


def wall(levels):
    """The face of a lane that begins higher up, without a way to get there."""
    height = LEVEL * levels
    arrow = [(-0.5, 0), (0.5, 0), (0.5, 0.16), (-0.5, 0.16)]
    return [box((0, 0, 0.1), (1.52, height - 0.05, 0.2), AVOID, bottomColour="#b8233d"),
            row(prism(arrow, (0, 0.5, -0.01), 0.05, AVOID_2), levels * 2, (0, 0.9, 0))]


def collider(shape, density, **place):
    return {"name": density.lower() + "colliders", **place, "components": [
        shape, {"type": "ObstacleCollision", "m_collisionType": density}]}


def box_collider(lanes, bottom, top, density):
    width = (max(lanes) - min(lanes)) * WIDTH + 1.2
    middle = [(max(lanes) + min(lanes)) / 2 * WIDTH, (bottom + top) / 2, 0]
    return collider({"type": "BoxCollider", "trigger": True, "centre": middle, "size": [width, top - bottom, THICK]},
                    density)


def ball_collider(bottom, top, density):
    """Lies along the way. A box as thick would catch with its corners who jumps over a ball or leaves its lane."""
    shape = {"type": "CapsuleCollider", "trigger": True, "radius": (top - bottom) / 2, "height": THICK + 0.1}
    return collider(shape, density, position=[0, (bottom + top) / 2, 0], rotation=[90, 0, 0])


# type: look, height from and to, what running into it means. Placements for which it is made.
KINDS = {
    "Block": (block, 0, 2.7, "Hard", ["Single", "DoubleLeft", "DoubleRight", "DoubleSides"]),
    "Low": (low, 0, 0.5, "Soft", ["Single", "DoubleLeft", "DoubleRight", "Triple"]),
    "Medium": (lambda lanes: bar(lanes, 1.0, 1.7), 1.0, 1.7, "Soft", ["Single", "Triple"]),
    "High": (lambda lanes: bar(lanes, 1.0, 2.9, True), 1.0, 2.9, "Hard", ["Single", "DoubleLeft", "DoubleRight", "Triple"]),
    "Trap": (trap, 0, 0.4, "Soft", ["Single"]),
    "Mine": (mine, 0.3, 1, "Soft", ["Single"]),
    "HeightGapBlocker": (lambda lanes: wall(2), 0, 4, "Hard", ["Single"]),
    "HalfHeightGapBlocker": (lambda lanes: wall(1), 0, 2, "Hard", ["Single"]),
}


def obstacle(output, folder, prefix, kind, placement, mesh, colliders, fields=None):
    title = f"{prefix} {kind}" + ("" if placement == "Single" else " " + placement)
    root = {"name": title, "components": [
        {"type": "TrackObstacle", "m_type": kind, "m_placement": placement, **(fields or {})},
        {"type": "MeshRenderer", "mesh": output.mesh(f"{folder}/{title}", mesh)},
        {"type": "TrackMovable", "enabled": False}, {"type": "SpeedDescriptor"}]}
    if colliders:
        root["children"] = colliders
    return output.template(f"{folder}/{title}", root)


def zone_obstacles(output, zone):
    """The shared kinds, and the decorations in the zone's own colours: the track asks for those by itself."""
    folder, names = f"zones/{zone.name}/obstacles", []
    for kind, (look, bottom, top, density, placements) in KINDS.items():
        for placement in placements:
            lanes = WIDE[placement]
            pairs = [[lane] for lane in lanes] if placement == "DoubleSides" else [lanes]
            colliders = [ball_collider(bottom, top, density) if look is mine else
                         box_collider(pair, bottom, top, density) for pair in pairs]
            for i, child in enumerate(colliders[1:], 2):
                child["name"] += f" {i}"
            names.append(obstacle(output, folder, zone.name, kind, placement, look(lanes), colliders))
    plank = row(box((0, 0, 0.2), (1.3, 0.06, 0.25), zone.warn), 3, (0, 0, 0.5))
    joint = [plank, box((-0.7, 0, 0.7), (0.14, 0.5, 0.14), zone.post, mirror=True)]
    edge = [box((0, -0.3, -0.08), (1.5, 0.32, 0.16), zone.warn),
            box((-0.72, 0, -0.2), (0.12, 0.4, 0.12), zone.post, mirror=True)]
    for kind, mesh in (("DecorationNormalToRail", joint), ("DecorationRailToNormal", joint),
                       ("DecorationNormalEndFall", edge)):
        names.append(obstacle(output, folder, zone.name, kind, "Single", mesh, []))
    return names
