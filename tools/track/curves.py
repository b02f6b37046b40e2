"""The paths of lane pieces: knots with control points, lengths and length tables, as LightWeightSpline reads them."""
import math

CHORDS, DIVISIONS = 1024, 128


def bezier(controls, t):
    a, b, c, d = controls
    u = 1 - t
    return tuple(u * u * u * a[i] + 3 * u * u * t * b[i] + 3 * u * t * t * c[i] + t * t * t * d[i] for i in range(3))


def measure(controls):
    """The length, and a table: entry i is the parameter at which i/128 of the length lie behind."""
    points = [bezier(controls, i / CHORDS) for i in range(CHORDS + 1)]
    behind = [0.0]
    for a, b in zip(points, points[1:]):
        behind.append(behind[-1] + math.dist(a, b))
    table, chord = [0.0], 0
    for i in range(1, DIVISIONS):
        wanted = behind[-1] * i / DIVISIONS
        while chord < CHORDS - 1 and behind[chord + 1] < wanted:
            chord += 1
        size = behind[chord + 1] - behind[chord]
        table.append((chord + (wanted - behind[chord]) / size) / CHORDS)
    return behind[-1], table + [1.0]


class Path:
    """Level at each knot and looking along +z, so that any piece can follow any other.

    `points`: (x, y, z) of the knots. `gaps`: numbers of the knots at which a gap begins.
    """

    def __init__(self, points, gaps=()):
        self.points, self.gaps = points, gaps
        self.reach = [(b[2] - a[2]) / 3 for a, b in zip(points, points[1:])]
        self.curves = [((a), (a[0], a[1], a[2] + r), (b[0], b[1], b[2] - r), (b))
                       for a, b, r in zip(points, points[1:], self.reach)]

    def at(self, z):
        """The point of the path at that distance ahead, and its slopes to the side and up."""
        for curve in self.curves:
            if z <= curve[3][2] + 1e-6:
                break
        # With control points at thirds z grows evenly with the parameter.
        t = min(max((z - curve[0][2]) / (curve[3][2] - curve[0][2]), 0), 1)
        step = 1e-3
        a, b = bezier(curve, max(t - step, 0)), bezier(curve, min(t + step, 1))
        return bezier(curve, t), (b[0] - a[0]) / (b[2] - a[2]), (b[1] - a[1]) / (b[2] - a[2])

    def component(self):
        knots, total = [], 0
        for i, point in enumerate(self.points):
            knot = {"m_localtransform": {"position": point}}
            if i in self.gaps:
                knot["m_type"] = "Gap"
            if i > 0:
                knot["m_controlPointPrev"] = [0, 0, -self.reach[i - 1]]
            if i < len(self.reach):
                length, table = measure(self.curves[i])
                total += length
                knot |= {"m_controlPointNext": [0, 0, self.reach[i]], "m_length": length, "m_tLut": table}
            knots.append(knot)
        return {"type": "LightWeightSpline", "m_knots": knots, "m_totalLength": total}
