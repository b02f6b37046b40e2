"""Ground, water and sky: large low shapes, each triangle in one colour."""
import math
from random import Random

from shapes import Faces, use

FREE = 12.5  # no land nearer to the middle of the track
REACH = 260  # how far the ground goes to each side; fog hides its end


def ground(length, height, colours, seed, step=15):
    """Flat, in many small changes of shade: they run by and tell the speed."""
    faces, random = Faces(), Random(seed)
    columns = [0, 6, 14, 26, 45, 80, 140, REACH]
    xs = [-x for x in columns[:0:-1]] + columns
    rows = round(length / step)
    # Corners are moved a little, but not along the seams to the next piece.
    points = [[(x + random.uniform(-0.2, 0.2) * min(abs(x), 20), height,
                (i + (random.uniform(-0.3, 0.3) if 0 < i < rows else 0)) * step)
               for x in xs] for i in range(rows + 1)]
    points[-1] = [(p[0], height, length) for p in points[0]]
    for near, far in zip(points, points[1:]):
        for n in range(len(xs) - 1):
            colour = random.choice(colours)
            if random.random() < 0.5:
                faces.triangle(near[n], far[n], far[n + 1], colour)
                faces.triangle(near[n], far[n + 1], near[n + 1], random.choice(colours))
            else:
                faces.triangle(near[n], far[n], near[n + 1], colour)
                faces.triangle(far[n], far[n + 1], near[n + 1], random.choice(colours))
    # Below the seam to the next piece, or the sky would shine through it as a thin line. As many corners as above: the
    # track's bend moves corners only.
    for left, right in zip(points[0], points[0][1:]):
        near, far, low = length - 0.5, length + 0.5, height - 0.15
        faces.quad((left[0], low, near), (left[0], low, far), (right[0], low, far), (right[0], low, near), colours[0])
    return faces.part()


class Land:
    """An island or hill beside the track. `side`: -1 left, 1 right; `start`, `end`: along the track."""

    def __init__(self, seed, side, start, end, inner, outer, base, top, colours, cell=6, rough=0.25):
        """`colours`: from the shore to the top; the last one is that of steep faces."""
        self.random = Random(seed)
        self.side, self.start, self.end, self.inner, self.outer = side, start, end, max(inner, FREE), outer
        self.base, self.top, self.colours, self.rough = base, top, colours, rough
        self.rows = max(3, round((end - start) / cell))
        self.columns = max(3, round((outer - self.inner) / cell))
        self.points = [[self.point(i, n) for n in range(self.columns + 1)] for i in range(self.rows + 1)]

    def point(self, i, n):
        u, v = n / self.columns, i / self.rows  # from the track outwards; along it
        edge = min(u * 1.6, 1) * min(4 * v, 4 * (1 - v), 1) * min((1 - u) * 3, 1)
        rise = edge ** 0.7 * (0.35 + 0.65 * math.sin(math.pi * min(u * 1.1, 1)))
        inside = 0 < i < self.rows and 0 < n < self.columns
        jitter = (lambda size: self.random.uniform(-size, size)) if inside else (lambda size: 0)
        y = self.base + (self.top - self.base) * max(rise * (1 + jitter(self.rough)), 0) if inside else self.base
        x = self.inner + (u + jitter(0.3 / self.columns)) * (self.outer - self.inner)
        return (self.side * x, y, self.start + (v + jitter(0.3 / self.rows)) * (self.end - self.start))

    def colour(self, *corners):
        ys = [p[1] for p in corners]
        flat = max(math.dist((a[0], a[2]), (b[0], b[2])) for a in corners for b in corners)
        if (max(ys) - min(ys)) / flat > 0.75:
            return self.colours[-1]
        share = (sum(ys) / 3 - self.base) / max(self.top - self.base, 0.1)
        return self.colours[min(int(share * 1.15 * (len(self.colours) - 1)), len(self.colours) - 2)]

    def part(self):
        faces = Faces()
        for near, far in zip(self.points, self.points[1:]):
            for n in range(self.columns):
                a, b, c, d = near[n], far[n], far[n + 1], near[n + 1]
                if self.side < 0:
                    a, b, c, d = d, c, b, a
                faces.triangle(a, b, c, self.colour(a, b, c))
                faces.triangle(a, c, d, self.colour(a, c, d))
        return faces.part()

    def spot(self, lowest=0.2, nearest=0.0, farthest=0.7):
        """A place on it, at least that share of its height up, that part of the way outwards."""
        for _ in range(60):
            i = self.random.randrange(1, self.rows)
            n = self.random.randrange(1, self.columns)
            if not nearest <= n / self.columns <= farthest:
                continue
            x, y, z = self.points[i][n]
            if y - self.base >= lowest * (self.top - self.base) and abs(x) > FREE + 1.5:
                return x, y - 0.15, z
        return None

    def scatter(self, meshes, count, smallest=0.8, largest=1.25, **where):
        parts, taken = [], []
        for _ in range(count):
            at = self.spot(**where)
            if at and all(math.dist(at, other) > 1.5 for other in taken):
                taken.append(at)
                size = self.random.uniform(smallest, largest)
                parts.append(use(self.random.choice(meshes), at, scale=[size, size, size],
                                 rotation=[0, self.random.randrange(0, 360, 15), 0]))
        return parts


# --- the sky ---------------------------------------------------------------------------------------------------------
def around(distance, angle, y):
    """A point at that distance, clockwise from straight ahead."""
    return distance * math.sin(angle), y, distance * math.cos(angle)


def dome(bands, radius=520, sides=24):
    """`bands`: (degrees above the horizon, colour), from below up; colours run into each other. Where one ends in 00,
    the fog's colour shows."""
    parts = []
    for (low, below), (high, above) in zip(bands, bands[1:]):
        faces = Faces()
        rings = [[around(radius * math.cos(up), 2 * math.pi * i / sides, radius * math.sin(up))
                  for i in range(sides + 1)]
                 for up in (math.radians(low), math.radians(high))]
        for i in range(sides):
            faces.quad(rings[0][i], rings[1][i], rings[1][i + 1], rings[0][i + 1], "#ffffff")
        parts.append(faces.part(colour=above, bottomColour=below))
    return parts


def ridge(seed, colour, low, high, distance=380, peaks=26, foot=-12):
    """Mountains all around that rise out of the haze, lit from the left. Heights in units at that distance. They are no
    clearer than what comes up before them, or that would look like ghosts."""
    random, faces = Random(seed), Faces()
    tops = [(2 * math.pi * (i + random.uniform(-0.3, 0.3)) / peaks, random.uniform(low, high),
             random.uniform(0.7, 1.5)) for i in range(peaks)]
    steps = 180

    def height(i):
        angle = 2 * math.pi * (i % steps) / steps
        best = 0
        for top, size, width in tops:
            off = abs((angle - top + math.pi) % (2 * math.pi) - math.pi) / (width * size / distance * 1.5)
            best = max(best, size * (1 - off ** 0.85))
        return best + (random_steps[i % steps] if best > 0 else 0)
    random_steps = [random.uniform(-0.03, 0.03) * high for _ in range(steps)]
    for i in range(steps):
        a, b = 2 * math.pi * i / steps, 2 * math.pi * (i + 1) / steps
        left, right = height(i), height(i + 1)
        faces.quad(around(distance, a, foot), around(distance, a, left), around(distance, b, right),
                   around(distance, b, foot),
                   "#ffffff" if right > left else "#dcdce8")
    return faces.part(colour=colour + "a0", bottomColour=colour + "00")


def clouds(seed, colour, count, low, high, distance=400, alpha="ff"):
    """Flat heaps of cloud: a few discs side by side, their undersides level. White ones belong below 55: higher up the
    score is read before them."""
    faces, random = Faces(), Random(seed)
    for _ in range(count):
        middle, height = random.uniform(0, 2 * math.pi), random.uniform(low, high)
        width = random.uniform(30, 70)
        for puff in range(random.randrange(3, 6)):
            shift, size = random.uniform(-0.5, 0.5) * width, random.uniform(0.25, 0.5) * width
            points = []
            for i in range(9):
                angle = math.pi * i / 8
                x, y = shift + size * math.cos(angle), height + size * 0.55 * math.sin(angle)
                points.append(around(distance, middle - x / distance, y))
            for a, b in zip(points[1:], points[2:]):
                faces.triangle(points[0], a, b, colour + alpha)
                faces.triangle(points[0], b, a, colour + alpha)
    return faces.part()


def skybox(output, zone, parts, low_colour, shine=()):
    """Turns with the bend of the track; see SkyboxController. `shine`: parts that only brighten what is behind them."""
    folder = f"zones/{zone}/sky"
    output.asset(f"{folder}/Low", "Material", {"shader": "Sky", "colour": low_colour})
    mesh = output.mesh(f"{folder}/Backdrop", parts)
    model = {"name": "Model", "components": [{"type": "MeshRenderer", "mesh": mesh, "material": "zones/Common/Backdrop",
                                              "castsShadow": False}]}
    if shine:
        model["children"] = [{"name": "Shine", "components": [{
            "type": "MeshRenderer", "mesh": output.mesh(f"{folder}/Shine",
                                                        list(shine)), "material": "zones/Common/Shine",
            "castsShadow": False}]}]
    return output.template(f"{folder}/Skybox", {
        "name": f"{zone} Skybox", "layer": "skybox",
        "components": [{"type": "SkyboxController", "m_lowSkyboxMaterial": f"{folder}/Low",
                        "m_verticalRotator": "Rotator",
                        "m_model": "Rotator/Model", "m_verticalRotationStrength": 0.3,
                         "m_heightBasedRotationStrength": 0.05}],
        "children": [{"name": "Rotator", "children": [model]}]})
