"""The looks of the zones. Each names its colours and says what lies beside the track.

`deck`: the two shades of the track. `verge`: the strip beside the outer lanes, in variants that take turns. `scenery`:
floor and things of one large piece; see scenery.py for its kinds.
"""
from random import Random

from bend import bend_animation
from landscape import Land, clouds, dome, ground, ridge, skybox
from light import lighting
from pieces import LENGTH
from shapes import ball, box, cone, lathe, part, post, prism, row, use


def bank(side, top, foot, outline=((0.82, -1.4), (3.2, -2.6), (2.5, -0.06), (0.82, -0.06))):
    """The strip of ground that the track lies on, open towards the lanes."""
    points = [(side * x, y) for x, y in outline]
    return prism(points if side > 0 else points[::-1], (0, 0, LENGTH / 2), LENGTH, top, bottomColour=foot)


class Zone:
    """What zones have in common. `things`: small models for scenery, by name."""
    verges = ("A", "B")
    scenic_variants = {"Straight": 3, "Start": 1, "Fork": 1, "TurnLeft": 1, "TurnRight": 1}

    def make(self, output):
        """Everything that its sets refer to."""
        self.things = {name: output.mesh(f"zones/{self.name}/things/{name}", parts) for name, parts in self.models().items()}
        self.zone_lighting = self.light(output)
        self.zone_skybox = skybox(output, self.name, self.sky(), self.sky_low)
        self.bend = bend_animation(output, self.name)

    def pick(self, *names):
        return [self.things[name] for name in names]


class Zone1(Zone):
    """Morning over a sea of green islands."""
    name = "Zone1"
    deck, side, edge, warn, post = ("#d9b283", "#cba070"), "#7d543f", "#b98a61", "#ff7f32", "#f4ead8"
    water = -5
    sea = ["#1f9fb4", "#219fb2", "#259fb5", "#2aa8ba", "#1b97ae", "#2fb0be"]
    land = ["#e6cf98", "#e0c58a", "#7fbf52", "#6fb14c", "#5ca247", "#a98b68"]
    sky_low = "#7fb2e5"

    def light(self, output):
        return lighting(output, "zones/Zone1/Lighting", "Zone1 Lighting", "#93a9d6", "#c5e4ee", "#fff0cc", [42, -40, 0], 70, 190)

    def sky(self):
        return [dome([(-30, "#c5e4ee00"), (0, "#c5e4ee00"), (10, "#a5d5ee"), (35, "#5caee2"), (90, "#2f83cf")]),
                ridge(4, "#6f9fc0", 12, 44), ridge(9, "#5b93b0", 6, 20, 340),
                clouds(2, "#ffffff", 16, 46, 130), clouds(5, "#eaf6fb", 12, 30, 60, 410)]

    def models(self):
        trunk = post((0, 0, 0), 0.3, 1.6, "#8b5e3f")
        leaves = {"bottomColour": "#3c8a4a"}
        return {
            "Tree": [trunk, ball((0, 2.5, 0), (2.3, 2.1, 2.3), "#7cc654", sides=7, **leaves),
                     ball((0.5, 3.5, 0.2), (1.5, 1.4, 1.5), "#8fd45e", sides=6, bottomColour="#5bad52")],
            "Poplar": [trunk, lathe([(0, 0), (0.8, 0.9), (0.65, 2.6), (0, 5.2)], (0, 1.0, 0), "#63b257", sides=6, bottomColour="#357d49")],
            "Bush": [ball((0, 0.3, 0), (1.3, 1.0, 1.2), "#6dbb50", sides=6, **leaves),
                     ball((0.7, 0.2, 0.2), (0.9, 0.7, 0.9), "#82c95a", sides=6, **leaves)],
            "Rock": [ball((0, 0.2, 0), (1.7, 1.2, 1.4), "#b9a58c", sides=5, bottomColour="#8c7763")],
            "House": [box((0, -0.6, 0), (3, 2.9, 3.6), "#fbf3e4", bottomColour="#e8d8c0"),
                      prism([(-1.9, 0), (1.9, 0), (0, 1.7)], (0, 2.3, 0), 4.1, "#e8604c", bottomColour="#c9463f"),
                      box((-1.52, 0.3, 0.7), (0.05, 0.8, 0.7), "#4f8fb3", mirror=True),
                      box((-1.52, 0, -0.8), (0.05, 1.4, 0.8), "#8b5e3f", mirror=True),
                      box((0.8, 2.7, 1), (0.5, 1.4, 0.5), "#f1e4d0")],
            "Windmill": [lathe([(1.7, -0.6), (1.1, 6), (0, 6)], (0, 0, 0), "#fdf6e8", sides=8, bottomColour="#e3d3ba"),
                         cone((0, 5.9, 0), 2.8, 1.6, "#e8604c", sides=8), ball((0, 5.6, -1.35), 0.5, "#8b5e3f"),
                         *[part("Cube", (0, 5.6, -1.5), (0.16, 7.6, 0.08), "#8b5e3f", rotation=[0, 0, a]) for a in (20, 110)],
                         *[part("Cube", (0, 5.6, -1.46), (0, 0, 0), "#ffffff") for _ in ()],
                         *[self.sail(a) for a in (20, 110, 200, 290)]],
            "Lighthouse": [lathe([(1.5, -0.6), (1.25, 2), (0, 2)], (0, 0, 0), "#fffaf0", sides=10),
                           lathe([(1.25, 2), (1.05, 4), (0, 4)], (0, 0, 0), "#e8604c", sides=10),
                           lathe([(1.05, 4), (0.85, 6), (0, 6)], (0, 0, 0), "#fffaf0", sides=10),
                           lathe([(0.85, 6), (0.7, 7.6), (0, 7.6)], (0, 0, 0), "#e8604c", sides=10),
                           post((0, 7.6, 0), 2.0, 0.2, "#5b4a4a", sides=10), post((0, 7.8, 0), 1.0, 1.0, "#ffe9a0", sides=8, glow=1),
                           cone((0, 8.8, 0), 1.6, 0.9, "#5b4a4a", sides=8)],
            "Boat": [prism([(-0.7, 0.6), (-0.45, 0), (0.45, 0), (0.7, 0.6)], (0, -0.2, 0), 3, "#c9463f"),
                     post((0, 0.3, 0), 0.12, 4.2, "#8b5e3f"),
                     {"positions": [[0, 0.9, -0.1], [0, 4.4, -0.1], [0, 0.9, -1.9], [0, 0.9, 0.2], [0, 3.8, 0.2], [0, 0.9, 1.6]],
                      "triangles": [0, 1, 2, 0, 2, 1, 3, 4, 5, 3, 5, 4], "colours": ["#fffdf5"] * 2 + ["#ffd9a0"] * 2, "smooth": 0}],
        }

    @staticmethod
    def sail(angle):
        return prism([(0.08, 0.9), (0.95, 0.9), (0.95, 3.7), (0.08, 3.7)], (0, 5.6, -1.5), 0.05, "#fffdf5", rotation=[0, 0, angle])

    def verge(self, side, variant):
        x = lambda value: side * value
        parts = [bank(side, "#79bb50", "#b5905f"), box((x(0.93), -0.3, 15), (0.2, 0.36, 30), "#f2e6cf")]
        if variant == "A":
            lamp = [post((x(1.7), -0.1, 2.5), 0.13, 2.3, "#f4ead8"), box((x(1.7), 2.15, 2.5), (0.36, 0.4, 0.36), "#ffe6a3", glow=0.7),
                    prism([(0, 0), (x(0.75), 0.2), (0, 0.42)][::side], (x(1.76), 1.45, 2.5), 0.05, "#e8604c")]
            parts += [row(item, 3, (0, 0, 10)) for item in lamp]
            parts += [row(ball((x(1.9), 0.05, 7), (0.9, 0.7, 0.9), "#66b04c", sides=6), 3, (x(0.1), 0, 10), shrink=0.97)]
        else:
            parts += [row(post((x(2.1), -0.1, 1.25), 0.1, 0.75, "#f4ead8"), 12, (0, 0, 2.5)),
                      box((x(2.1), 0.42, 15), (0.07, 0.1, 30), "#f4ead8")]
            parts += [row(ball((x(1.5), 0.08, 4 + i * 2.2), 0.28, colour, sides=5), 4, (0, 0, 7.5))
                      for i, colour in enumerate(("#ff8fa3", "#ffd95e", "#ffffff"))]
        return parts

    def scenery(self, kind, length, variant):
        seed = f"Zone1 {kind} {variant}"
        random = Random(seed)
        floor, things = [ground(length, self.water, self.sea, seed)], []
        for side in (-1, 1):
            z = random.uniform(4, 14)
            while z < length - 40:
                end = min(z + random.uniform(38, 62), length - 4)
                high = random.uniform(1, 7)
                land = Land(f"{seed} {side} {z}", side, z, end, random.uniform(12.5, 17), random.uniform(38, 64), self.water - 0.7, high, self.land)
                floor.append(land.part())
                things += land.scatter(self.pick("Tree", "Tree", "Poplar"), 15, lowest=0.4)
                things += land.scatter(self.pick("Bush", "Rock"), 8, lowest=0.25)
                things += land.scatter(self.pick("House"), 2, 0.9, 1.1, lowest=0.45, farthest=0.5)
                things += land.scatter(self.pick("Windmill", "Lighthouse"), 1, 1, 1.2, lowest=0.55)
                z = end + random.uniform(6, 16)
            things.append(use(self.things["Boat"], (side * random.uniform(22, 60), self.water + 0.1, length - 12), rotation=[0, random.uniform(0, 360), 0]))
            far = Land(f"{seed} far {side}", side, 10, length - 10, 85, 150, self.water - 0.7, random.uniform(10, 24), self.land, cell=14)
            floor.append(far.part())
        return floor, things


ZONES = [Zone1()]
