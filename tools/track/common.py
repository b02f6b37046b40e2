"""What every zone shares: tunnel, rails and beam. Nothing else may stand in a tunnel, for the zone changes inside."""
import math

from .pieces import arch, LANES, LENGTH, STRAIGHT, WIDTH, Pieces
from shapes import Faces, box, part, row

STONE, STONE_2, JOINT, LAMP, LAMP_2 = "#565a80", "#4d5177", "#33365a", "#8ff3ff", "#ffd36b"
ROCK, ROCK_2 = "#77809f", "#666f90"
RAIL, RAIL_GLOW, STRUT = "#e9eef7", "#6fe7ff", "#5e6f96"


def vault():
    """Seen from inside only, in rings of two shades; lamps run by overhead."""
    faces, inner = Faces(), arch(3.9, 6.2)
    inner[0], inner[-1] = (-3.9, -0.25), (3.9, -0.25)  # into the floor, or the sky shines through
    for i in range(12):
        a, b = i * 2.5, (i + 1) * 2.5
        for n, (p, q) in enumerate(zip(inner, inner[1:])):
            colour = (STONE, STONE_2)[(i + n) % 2]
            faces.quad((*q, a), (*q, b), (*p, b), (*p, a), colour)
    rib = [(x * 0.97, y * 0.985) for x, y in inner]
    lamps = Faces()
    for z in range(5, LENGTH + 1, 10):
        for p, q, r, s in zip(rib, rib[1:], inner, inner[1:]):
            lamps.quad((*q, z - 0.5), (*q, z), (*p, z), (*p, z - 0.5), LAMP)
            lamps.quad((*s, z - 0.5), (*q, z - 0.5), (*p, z - 0.5), (*r, z - 0.5), LAMP)
    return [faces.part(), lamps.part(glow=1)]


def portal():
    """The rock around the vault. Both are dug when the runner turns there: it hides behind the mouth that he has seen all along."""
    faces, inner, outer = Faces(), arch(3.9, 6.2), arch(4.9, 8)
    for n, (p, q, r, s) in enumerate(zip(inner, inner[1:], outer, outer[1:])):
        colour = (ROCK, ROCK_2)[n % 2]
        faces.quad((*r, 0.6), (*s, 0.6), (*q, 0), (*p, 0), colour)
        faces.quad((*r, LENGTH), (*s, LENGTH), (*s, 0.6), (*r, 0.6), colour)
    return [faces.part()]


def tunnel_floor():
    return [row(box((0, -0.3, 2.5), (WIDTH - 0.06, 0.3, 4.94), "#767c98"), 3, (0, 0, 10)),
            row(box((0, -0.3, 7.5), (WIDTH - 0.06, 0.3, 4.94), "#6b718d"), 3, (0, 0, 10)),
            box((0, -0.5, LENGTH / 2), (WIDTH, 0.3, LENGTH), JOINT)]


def kerb(side):
    return [box((side * 1.6, -0.3, LENGTH / 2), (1.6, 0.32, LENGTH), JOINT),
            row(box((side * 0.95, 0, 2.5), (0.1, 0.1, 3), LAMP_2, glow=1), 6, (0, 0, 5))]


def rail():
    bracket = box((0, -0.62, 2.5), (0.14, 0.5, 0.5), STRUT)
    return [box((0, -0.14, LENGTH / 2), (0.22, 0.14, LENGTH), RAIL),
            box((-0.15, -0.2, LENGTH / 2), (0.05, 0.1, LENGTH), RAIL_GLOW, glow=0.8, mirror=True),
            row(bracket, 6, (0, 0, 5)), row(box((0, -0.66, 2.5), (0.9, 0.1, 0.34), STRUT), 6, (0, 0, 5))]


def beam():
    """Thin, for the camera may come near."""
    ring = part("Torus", (0, 0, 2.5), (0.34, 0.5, 0.34), "#fff3b0", rotation=[90, 0, 0], radius=0.07, sides=8, glow=1)
    return [part("Cylinder", (0, 0, LENGTH / 2), (0.07, LENGTH, 0.07), "#9dfff0", rotation=[90, 0, 0], sides=5, glow=1),
            row(ring, 12, (0, 0, 2.5))]


def common_pieces(output):
    pieces = Pieces(output, "zones/Common/pieces", "Common")
    for side, lane in zip((-1, 0, 1), LANES):
        mesh = tunnel_floor() + (kerb(side) if side else vault() + portal())
        pieces.add(f"Tunnel {lane}", {"m_type": "Tunnel", "m_lane": lane}, STRAIGHT, mesh)
    pieces.add("Empty", {"m_type": "Empty"}, STRAIGHT, None)
    pieces.add("Rail", {"m_type": "Straight", "m_isRail": True}, STRAIGHT, rail())
    pieces.add("Beam", {"m_type": "Straight", "m_isGrapnel": True}, STRAIGHT, beam())
    return pieces.names
