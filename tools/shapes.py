"""Parts of mesh files (docs/drawing.md), made short to write. Lengths are units; +z is the way of the runner."""
import math


def blend(first, second, share):
    """A colour between two, "#rrggbb"."""
    pairs = zip(bytes.fromhex(first[1:7]), bytes.fromhex(second[1:7]))
    return "#" + "".join(f"{round(a + (b - a) * share):02x}" for a, b in pairs)


def part(shape, at, size, colour, **more):
    return {"shape": shape, "position": list(at), "scale": list(size), "colour": colour, **more}


def box(at, size, colour, **more):
    """`at`: the middle of its bottom."""
    return part("Cube", (at[0], at[1] + size[1] / 2, at[2]), size, colour, **more)


def post(at, width, height, colour, sides=6, **more):
    return part("Cylinder", (at[0], at[1] + height / 2, at[2]), (width, height, width), colour, sides=sides, smooth=0,
                **more)


def cone(at, width, height, colour, sides=6, **more):
    return part("Cone", (at[0], at[1] + height / 2, at[2]), (width, height, width), colour, sides=sides, smooth=0,
                **more)


def ball(at, width, colour, sides=8, **more):
    """`at`: its middle."""
    size = width if isinstance(width, (list, tuple)) else (width, width, width)
    return part("Sphere", at, size, colour, sides=sides, smooth=0, **more)


def prism(outline, at, depth, colour, **more):
    """The outline (x, y), against the clock as seen by the runner; `at`: its middle along z."""
    return part("Outline", at, more.pop("scale", (1, 1, depth)), colour, outline=[list(p) for p in outline], smooth=0,
                **more)


def lathe(outline, at, colour, sides=8, **more):
    return part("Lathe", at, more.pop("scale", (1, 1, 1)), colour, outline=[list(p) for p in outline], sides=sides,
                smooth=0, **more)


def use(mesh, at=(0, 0, 0), **more):
    return {"mesh": mesh, "position": list(at), **more}


def row(item, count, step, **more):
    return item | {"copies": count, "step": list(step)} | more


class Faces:
    """Triangles one by one, each flat and in its own colour."""

    def __init__(self):
        self.positions, self.triangles, self.colours, self.numbers = [], [], [], {}

    def corner(self, point):
        point = tuple(round(value, 3) + 0.0 for value in point)
        if point not in self.numbers:
            self.numbers[point] = len(self.positions)
            self.positions.append(list(point))
        return self.numbers[point]

    def triangle(self, a, b, c, colour):
        """Clockwise as seen from the front."""
        corners = [self.corner(p) for p in (a, b, c)]
        if len(set(corners)) == 3:
            self.triangles += corners
            self.colours.append(colour)

    def quad(self, a, b, c, d, colour):
        self.triangle(a, b, c, colour)
        self.triangle(a, c, d, colour)

    def part(self, **more):
        return {"positions": self.positions, "triangles": self.triangles, "colours": self.colours, "smooth": 0, **more}


def sweep(path, start, end, outline, colours, steps=1, bottom=None):
    """Draws the outline along the path, from left below over the top to right below.

    `colours`: one for each side of the outline. `bottom`: height at which the two ends of the outline stay, whatever
    the path does.
    """
    faces, last = Faces(), None
    for i in range(steps + 1):
        point, aside, _ = path.at(start + (end - start) * i / steps)
        length = math.hypot(aside, 1)
        ring = []
        for n, (x, y) in enumerate(outline):
            fixed = bottom is not None and n in (0, len(outline) - 1)
            ring.append((point[0] + x / length, bottom if fixed else point[1] + y, point[2] - x * aside / length))
        if last:
            for n, colour in enumerate(colours):
                faces.quad(last[n], ring[n], ring[n + 1], last[n + 1], colour)
        last = ring
    return faces
