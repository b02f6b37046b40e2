"""The looks of the zones. Each names its colours and says what lies beside the track.

`deck`: the two shades of the track. `verge`: the strip beside the outer lanes, in variants that take turns. `scenery`:
floor and things of one large piece; see scenery.py for its kinds.
"""
import math
from random import Random

from .bend import bend_animation
from .landscape import Land, around, clouds, dome, ground, ridge, skybox
from .light import lighting
from .pieces import LENGTH, WIDTH
from shapes import Faces, ball, box, cone, lathe, part, post, prism, row, use


def bank(side, top, foot, outline=((0.82, -1.4), (3.2, -2.6), (2.5, -0.06), (0.82, -0.06))):
    """The strip of ground that the track lies on, open towards the lanes."""
    points = [(side * x, y) for x, y in outline]
    return prism(points if side > 0 else points[::-1], (0, 0, LENGTH / 2), LENGTH, top, bottomColour=foot)


class Zone:
    """What zones have in common. `things`: small models for scenery, by name."""
    verges = ("A", "B")
    grain = "slabs"  # of the deck, up close; or "boards"
    scenic_variants = {"Straight": 3, "Start": 1, "Fork": 1, "TurnLeft": 1, "TurnRight": 1}

    def make(self, output):
        """Everything that its sets refer to."""
        self.things = {name: output.mesh(f"zones/{self.name}/things/{name}", parts) for name,
                       parts in self.models().items()}
        self.zone_lighting = self.light(output)
        self.zone_skybox = skybox(output, self.name, self.sky(), self.sky_low, self.lights())
        self.bend = bend_animation(output, self.name)

    def lights(self):
        return []

    def weather(self, output, **flakes):
        """What drifts by around the camera."""
        drifting = {"type": "ParticleSystem", "loop": True, "playOnEnable": True, "inWorld": True, "spread": 180,
                    "lifetime": {"min": 2, "max": 3}, "speed": {"min": 0, "max": 0.4}, "area": [26, 9, 50], **flakes}
        return output.template(f"zones/{self.name}/Weather", {"name": f"{self.name} Weather", "children": [
            {"name": "Drifting", "position": [0, 5, 34], "components": [drifting]}]})

    def start(self):
        """Where runs begin: the track comes from behind, and leads through an arch. No tunnel ever starts here."""
        pieces = f"zones/{self.name}/pieces"
        back = [use(f"{pieces}/Deck Straight", (x, 0, -LENGTH)) for x in (-WIDTH, 0, WIDTH)]
        back += [use(f"{pieces}/Verge {lane} A", (x, 0, -LENGTH)) for lane, x in (("Left", -WIDTH), ("Right", WIDTH))]
        flags = [prism([(-0.3, 0), (0, -0.55), (0.3, 0)], (x, 6.55, 13.8), 0.06, colour)
                 for x, colour in zip((-2.6, -1.95, -1.3, -0.65, 0, 0.65, 1.3, 1.95, 2.6),
                                      (self.warn, self.post, self.sash) * 3)]
        return back + flags + [post((3.15, -0.6, 14), 0.36, 8.2, self.post, mirror=True),
                               ball((3.15, 7.75, 14), 0.5, self.warn, mirror=True),
                               box((0, 6.55, 14), (6.4, 0.7, 0.34), self.sash), box((0, 6.75, 13.96), (5.6, 0.3, 0.34),
                                                                                    self.post)]

    def pick(self, *names):
        return [self.things[name] for name in names]


class Zone1(Zone):
    """Morning over a sea of green islands."""
    name = "Zone1"
    music = "music/coast"
    deck, side, edge, warn, post = ("#d9b283", "#d1a878"), "#8a5c43", "#c2946a", "#ff7f32", "#f4ead8"
    hole, sash = "#3f2a2a", "#e8604c"
    grain = "boards"
    water = -5
    sea = ["#1f9fb4", "#219fb2", "#259fb5", "#2aa8ba", "#1b97ae", "#2fb0be"]
    land = ["#e6cf98", "#e0c58a", "#7fbf52", "#6fb14c", "#5ca247", "#a98b68"]
    sky_low = "#7fb2e5"

    def light(self, output):
        petals = self.weather(output, rate=70, size={"min": 0.1, "max": 0.18}, startColour="#ffc2d4",
                              acceleration=[0.6, -0.5, 0])
        return lighting(output, "zones/Zone1/Lighting", "Zone1 Lighting", "#93a9d6", "#c5e4ee", "#fff0cc",
                        [42, -40, 0], 70, 190, petals)

    def sky(self):
        return [*dome([(-30, "#c5e4ee00"), (0, "#c5e4ee00"), (8, "#9fd6f2"), (22, "#4fa9e6"), (90, "#1f6fc4")]),
                ridge(4, "#6f9fc0", 12, 44), ridge(9, "#5b93b0", 6, 20, 340),
                clouds(5, "#eaf6fb", 9, 26, 44, 410),
                clouds(2, "#ffffff", 11, 34, 54), clouds(3, "#8acbf0", 14, 92, 170, 415)]

    def models(self):
        trunk = post((0, 0, 0), 0.3, 1.6, "#8b5e3f")
        leaves = {"bottomColour": "#3c8a4a"}
        return {
            "Tree": [trunk, ball((0, 2.5, 0), (2.3, 2.1, 2.3), "#7cc654", sides=7, **leaves),
                     ball((0.5, 3.5, 0.2), (1.5, 1.4, 1.5), "#8fd45e", sides=6, bottomColour="#5bad52")],
            "Poplar": [trunk,
                       lathe([(0, 0), (0.8, 0.9), (0.65, 2.6), (0, 5.2)], (0, 1.0, 0), "#63b257", sides=6,
                             bottomColour="#357d49")],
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
                         *[part("Cube", (0, 5.6, -1.5), (0.16, 7.6, 0.08), "#8b5e3f", rotation=[0, 0, a])
                           for a in (20, 110)],
                         *[self.sail(a) for a in (20, 110, 200, 290)]],
            "Lighthouse": [lathe([(1.5, -0.6), (1.25, 2), (0, 2)], (0, 0, 0), "#fffaf0", sides=10),
                           lathe([(1.25, 2), (1.05, 4), (0, 4)], (0, 0, 0), "#e8604c", sides=10),
                           lathe([(1.05, 4), (0.85, 6), (0, 6)], (0, 0, 0), "#fffaf0", sides=10),
                           lathe([(0.85, 6), (0.7, 7.6), (0, 7.6)], (0, 0, 0), "#e8604c", sides=10),
                           post((0, 7.6, 0), 2.0, 0.2, "#5b4a4a", sides=10), post((0, 7.8, 0), 1.0, 1.0, "#ffe9a0",
                                                                                  sides=8, glow=1),
                           cone((0, 8.8, 0), 1.6, 0.9, "#5b4a4a", sides=8)],
            "Boat": [prism([(-0.7, 0.6), (-0.45, 0), (0.45, 0), (0.7, 0.6)], (0, -0.2, 0), 3, "#c9463f"),
                     post((0, 0.3, 0), 0.12, 4.2, "#8b5e3f"),
                     {"positions": [[0, 0.9, -0.1], [0, 4.4, -0.1], [0, 0.9, -1.9], [0, 0.9, 0.2], [0, 3.8, 0.2],
                                    [0, 0.9, 1.6]],
                      "triangles": [0, 1, 2, 0, 2, 1, 3, 4, 5, 3, 5,
                                    4], "colours": ["#fffdf5"] * 2 + ["#ffd9a0"] * 2, "smooth": 0}],
        }

    @staticmethod
    def sail(angle):
        return prism([(0.08, 0.9), (0.95, 0.9), (0.95, 3.7), (0.08, 3.7)], (0, 5.6, -1.5), 0.05, "#fffdf5",
                     rotation=[0, 0, angle])

    def verge(self, side, variant):
        x = lambda value: side * value
        parts = [bank(side, "#79bb50", "#b5905f"), box((x(0.93), -0.3, 15), (0.2, 0.36, 30), "#f2e6cf")]
        if variant == "A":
            lamp = [post((x(1.7), -0.1, 2.5), 0.13, 2.3, "#f4ead8"),
                    box((x(1.7), 2.15, 2.5), (0.36, 0.4, 0.36), "#ffe6a3", glow=0.7),
                    prism([(0, 0), (x(0.75), 0.2), (0, 0.42)][::side], (x(1.76), 1.45, 2.5), 0.05, "#e8604c")]
            parts += [row(item, 3, (0, 0, 10)) for item in lamp]
            parts += [row(ball((x(1.9), 0.08, 7), (0.95, 0.75, 0.95), "#7cc654", bottomColour="#3c8a4a"), 3, (x(0.1), 0, 10)),
                      row(ball((x(1.62), 0.02, 7.5), (0.6, 0.5, 0.6), "#94d862", bottomColour="#4f9c4a"), 3, (x(0.1), 0, 10))]
        else:
            parts += [row(post((x(2.1), -0.1, 1.25), 0.1, 0.75, "#f4ead8"), 12, (0, 0, 2.5)),
                      box((x(2.1), 0.42, 15), (0.07, 0.1, 30), "#f4ead8")]
            for i, colour in enumerate(("#ff6f91", "#ffcf3f", "#ffffff")):
                for aside, along in ((1.42, 0), (1.66, 0.18), (1.5, 0.42)):
                    at = (x(aside), -0.06, 3 + i * 2.5 + along)
                    tulip = [cone(at, 0.14, 0.34, "#4f9c4a", sides=4),
                             lathe([(0.05, 0), (0.15, 0.1), (0.17, 0.28), (0.04, 0.2)], (at[0], 0.2, at[2]), colour, sides=5)]
                    parts += [row(item, 4, (0, 0, 7.5)) for item in tulip]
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
                land = Land(f"{seed} {side} {z}", side, z, end, random.uniform(12.5, 17), random.uniform(38, 64),
                            self.water - 0.7, high, self.land)
                floor.append(land.part())
                things += land.scatter(self.pick("Tree", "Tree", "Poplar"), 15, lowest=0.4)
                things += land.scatter(self.pick("Bush", "Rock"), 8, lowest=0.25)
                things += land.scatter(self.pick("House"), 2, 0.9, 1.1, lowest=0.45, farthest=0.5)
                things += land.scatter(self.pick("Windmill", "Lighthouse"), 1, 1, 1.2, lowest=0.55)
                z = end + random.uniform(6, 16)
            things.append(use(self.things["Boat"], (side * random.uniform(22, 60), self.water + 0.1, length - 12),
                              rotation=[0, random.uniform(0, 360), 0]))
            far = Land(f"{seed} far {side}", side, 10, length - 10, 85, 150, self.water - 0.7, random.uniform(10, 24),
                       self.land, cell=14)
            floor.append(far.part())
        return floor, things + (self.start() if kind == "Start" else [])


class Zone2(Zone):
    """Dusk in a canyon: dark stone, glowing lamps and crystals, a river of embers far below."""
    name = "Zone2"
    music = "music/canyon"
    deck, side, edge, warn, post = ("#bd93a8", "#a97f9a"), "#4a2f55", "#7f5a82", "#ffb03a", "#e7c7ff"
    hole, sash = "#1b0f26", "#7df5e6"
    bottom = -11
    embers = ["#4a2343", "#52264a", "#451f3e", "#7c3046", "#5a2a4d", "#c8503c"]
    land = ["#6e3550", "#8c4156", "#a94f58", "#c26558", "#d8805c", "#7d3a55"]
    sky_low = "#b86a86"

    def light(self, output):
        embers = self.weather(output, rate=110, size={"min": 0.16, "max": 0.32}, startColour="#ffb04a",
                              acceleration=[0.5, 1.6, 0], material="effects/Glow")
        return lighting(output, "zones/Zone2/Lighting", "Zone2 Lighting", "#9a7fc0", "#e3967c", "#ffc08a", [24, 28, 0],
                        60, 190, embers)

    def sky(self):
        disc = part("Disc", (-62, 44, 400), (50, 1, 50), "#fff0b8", rotation=[-90, 0, 0], sides=24)
        halo = part("Disc", (-62, 44, 404), (68, 1, 68), "#ffb98a", rotation=[-90, 0, 0], sides=24)
        return [*dome([(-30, "#e3967c00"), (0, "#e3967c00"), (6, "#f39a7c"), (14, "#c9698f"), (26, "#6f4694"),
                       (90, "#2c2560")]),
                halo, disc, ridge(14, "#b3687a", 20, 66), ridge(19, "#96566f", 8, 30, 340),
                clouds(12, "#ffb489", 14, 34, 62, 390), clouds(15, "#d9789a", 12, 70, 170, 395)]

    def models(self):
        crystal = [(0, -0.4), (0.42, 0.2), (0.3, 1.5), (0, 2.1)]
        return {
            "Crystal": [lathe(crystal, (0, 0, 0), "#7df5e6", sides=5, glow=0.75, bottomColour="#2aa6b8"),
                        lathe(crystal, (0.6, 0, 0.2), "#a6fff2", sides=5, glow=0.75, rotation=[0, 30, -24],
                              scale=[0.7, 0.7, 0.7], bottomColour="#2aa6b8"),
                        lathe(crystal, (-0.5, 0, 0.1), "#68dce0", sides=5, glow=0.75, rotation=[0, 70, 28],
                              scale=[0.55, 0.55, 0.55], bottomColour="#2aa6b8")],
            "Cactus": [post((0, 0, 0), 0.6, 3.2, "#4d8a6c", sides=7, bottomColour="#30604f"),
                       ball((0, 3.2, 0), 0.6, "#5a9c78", sides=7),
                       post((0.75, 1.3, 0), 0.4, 1.3, "#4d8a6c", sides=6), box((0.4, 1.25, 0), (0.8, 0.35, 0.35),
                                                                               "#438062"),
                       post((-0.7, 0.9, 0), 0.36, 1.0, "#4d8a6c", sides=6), box((-0.36, 0.85, 0), (0.7, 0.3, 0.3),
                                                                                "#438062")],
            "Boulder": [ball((0, 0.3, 0), (2.0, 1.6, 1.7), "#a85a5c", sides=5, bottomColour="#5e2f49")],
            "Stack": self.stack((("#b85a57", 3.4, 2.6), ("#cf7258", 2.9, 2.2), ("#a14c58", 3.2, 1.6),
                                 ("#d98861", 2.5, 2.4), ("#b85a57", 3.0, 1.2))),
            "Tower": self.stack((("#8c4156", 5.2, 5), ("#b85a57", 4.4, 4), ("#cf7258", 4.8, 3), ("#a14c58", 3.9, 4),
                                 ("#d98861", 4.4, 2), ("#c26558", 3.4, 1.5))),
            "Tent": [cone((0, -0.2, 0), 3.6, 3.0, "#f3c36b", sides=6, bottomColour="#c4604a"),
                     box((0, 0, -1.35), (0.8, 1.3, 0.5), "#3a2147"),
                     box((0, 0.4, -1.55), (0.36, 0.4, 0.2), "#ffd76e", glow=1)],
        }

    @staticmethod
    def stack(layers):
        """A pillar of worn rock."""
        parts, y = [], -1.0
        for i, (colour, width, height) in enumerate(layers):
            parts.append(part("Cylinder", (0.15 * (i % 3 - 1), y + height / 2, 0.12 * (i % 2)),
                              (width, height, width * 0.9), colour,
                              sides=7, smooth=0, taper=0.9, rotation=[0, 25 * i, 0]))
            y += height
        return parts

    def verge(self, side, variant):
        x = lambda value: side * value
        parts = [bank(side, "#8f4a58", "#4b2444"), box((x(0.93), -0.3, 15), (0.16, 0.34, 30), "#4b3358"),
                 row(box((x(0.93), 0.04, 2.5), (0.08, 0.05, 3.4), "#ffb03a", glow=1), 6, (0, 0, 5))]
        if variant == "A":
            lamp = [post((x(1.75), -0.1, 2.5), 0.16, 2.0, "#3a2147"),
                    part("Cube", (x(1.45), 1.92, 2.5), (0.75, 0.1, 0.1), "#3a2147"),
                    lathe([(0.1, 0), (0.22, 0.2), (0.16, 0.46), (0, 0.5)], (x(1.2), 1.32, 2.5), "#ffe08a", sides=6,
                          glow=1, bottomColour="#ff8f2e"),
                    cone((x(1.2), 1.74, 2.5), 0.56, 0.2, "#3a2147"), post((x(1.2), 1.25, 2.5), 0.26, 0.09, "#3a2147")]
            parts += [row(item, 3, (0, 0, 10)) for item in lamp]
            parts += [row(lathe([(0, -0.2), (0.2, 0.1), (0.14, 0.6), (0, 0.9)], (x(1.9), 0, 7.4), "#7df5e6", sides=5,
                                glow=0.7), 3, (0, 0, 10)),
                      row(lathe([(0, -0.2), (0.14, 0.1), (0.1, 0.4), (0, 0.6)], (x(1.6), 0, 7.0), "#a6fff2", sides=5,
                                glow=0.7), 3, (0, 0, 10))]
        else:
            parts += [row(ball((x(1.8), 0.0, 2), (0.9, 0.8, 1.1), "#a85a5c", sides=5, bottomColour="#5e2f49"), 5,
                          (0, 0, 6.2), turn=[0, 0, 0]),
                      row(cone((x(1.5), -0.05, 4.6), 0.5, 0.8, "#c26558", sides=4), 5, (0, 0, 5.6))]
        return parts

    def scenery(self, kind, length, variant):
        seed = f"Zone2 {kind} {variant}"
        random = Random(seed)
        floor, things = [ground(length, self.bottom, self.embers, seed)], []
        for side in (-1, 1):
            z = 3
            while z < length - 30:
                end = min(z + random.uniform(34, 56), length - 3)
                land = Land(f"{seed} {side} {z}", side, z, end, random.uniform(12.5, 16), random.uniform(34, 54),
                            self.bottom - 0.5,
                            random.uniform(0, 9), self.land, rough=0.4)
                floor.append(land.part())
                things += land.scatter(self.pick("Stack"), 4, 0.8, 1.5, lowest=0.3)
                things += land.scatter(self.pick("Crystal", "Crystal", "Boulder", "Cactus"), 12, 0.9, 1.6, lowest=0.35)
                things += land.scatter(self.pick("Tent"), 1, 0.9, 1.1, lowest=0.5, farthest=0.5)
                z = end + random.uniform(3, 10)
            far = Land(f"{seed} far {side}", side, 6, length - 6, 66, 140, self.bottom - 0.5, random.uniform(10, 26),
                       self.land, cell=12, rough=0.45)
            floor.append(far.part())
            things += far.scatter(self.pick("Tower"), 7, 1.0, 2.2, lowest=0.2, farthest=0.6)
        return floor, things + (self.start() if kind == "Start" else [])


class Zone4(Zone):
    """A frozen lake between snowy woods, under northern lights."""
    name = "Zone4"
    music = "music/woods"
    deck, side, edge, warn, post = ("#bacee3", "#aec6dc"), "#5b7fa6", "#9dbad6", "#ff8a2e", "#5a4a52"
    hole, sash = "#1f3557", "#e8504c"
    bottom = -4.5
    ice = ["#7fb4cf", "#86bbd4", "#79aeca", "#8fc3da", "#a2d0e2", "#74a9c6"]
    land = ["#d3e6f2", "#e6f1f9", "#f2f8fc", "#ffffff", "#f7fbff", "#93adc8"]
    sky_low = "#5a86c0"
    needles, needles_low, snow, roof, wall, glow = "#3f8f8a", "#22585f", "#f6fbff", "#f4f9fd", "#a15a48", "#ffd36b"
    mountain, hill = "#7f9dc6", "#5f83b0"
    shine = 88  # of 255
    aurora = ("#7dffd0", "#6fd8ff", "#a99bff")
    flakes = "#ffffff"

    def light(self, output):
        return lighting(output, f"zones/{self.name}/Lighting", f"{self.name} Lighting", "#90a6dc", "#b9d3ee",
                        "#ffe3c2", [30, -32, 0], 50, 170, self.snowfall(output))

    def snowfall(self, output):
        return self.weather(output, rate=240, size={"min": 0.13, "max": 0.28}, startColour=self.flakes,
                            acceleration=[0.3, -1.2, 0])

    def sky(self):
        return [*dome([(-30, "#b9d3ee00"), (0, "#b9d3ee00"), (6, "#93b8e4"), (14, "#5784c8"), (26, "#30529e"),
                       (90, "#1c2f6c")]),
                ridge(24, self.mountain, 24, 78), ridge(29, self.hill, 10, 32, 340), clouds(22, "#dfeafb", 10, 28, 52)]

    def lights(self):
        """Curtains of light that hang from the sky, brightest at their hems."""
        random, parts = Random(7), []
        for n, colour in enumerate(self.aurora):
            last, middle, foot = None, -0.55 + n * 0.6, 60 + 16 * n
            for i in range(31):
                share = i / 30
                fade = math.sin(math.pi * share)
                at = middle + (share - 0.5) * 1.5 + 0.05 * math.sin(i * 0.9 + n)
                bottom = foot + 13 * math.sin(share * 5 + 2 * n)
                top = bottom + 12 + fade * random.uniform(38, 62)
                here = (around(405 + n, at, bottom), around(405 + n, at, top))
                if last:
                    faces = Faces()
                    faces.quad(last[0], last[1], here[1], here[0], "#ffffff")
                    faces.quad(last[0], here[0], here[1], last[1], "#ffffff")
                    parts.append(faces.part(colour=colour + "00",
                                            bottomColour=colour + f"{round(fade * self.shine):02x}"))
                last = here
        return parts

    def models(self):
        tiers = [part("Cone", (0, y, 0), (w, h, w), self.needles, sides=7, smooth=0, bottomColour=self.needles_low)
                 for y, w, h in ((1.6, 2.6, 2.0), (2.8, 2.1, 1.8), (3.9, 1.5, 1.6))]
        caps = [part("Cone", (0, y, 0), (w, h, w), self.snow, sides=7, smooth=0) for y, w,
                h in ((2.2, 1.62, 1.1), (3.3, 1.3, 1.0), (4.4, 0.95, 0.9))]
        return {
            "Pine": [post((0, -0.2, 0), 0.36, 1.2, "#6b4a44"), *tiers, *caps],
            "Sapling": [part("Cone", (0, 0.9, 0), (1.3, 1.8, 1.3), self.needles, sides=6, smooth=0,
                             bottomColour=self.needles_low),
                        part("Cone", (0, 1.35, 0), (0.85, 1.1, 0.85), self.snow, sides=6, smooth=0)],
            "Drift": [ball((0, 0, 0), (2.4, 1.0, 1.8), self.snow, sides=7)],
            "Cabin": [box((0, -0.6, 0), (3.2, 2.6, 3.6), self.wall, bottomColour="#7c4238"),
                      prism([(-2.2, 0), (2.2, 0), (0, 2.0)], (0, 1.9, 0), 4.3, self.roof), box((0.9, 2.6, 0.9),
                                                                                               (0.5, 1.5, 0.5),
                                                                                               "#7c6a70"),
                      box((-1.63, 0.5, 0.8), (0.06, 0.8, 0.7), self.glow, glow=1, mirror=True), box((-1.63, 0.5, -0.8),
                                                                                                    (0.06, 0.8, 0.7),
                                                                                                    self.glow, glow=1,
                                                                                                    mirror=True),
                      box((0.7, 0.5, -1.83), (0.7, 0.8, 0.06), self.glow, glow=1), box((-0.6, -0.1, -1.83),
                                                                                       (0.8, 1.5, 0.06), "#5a3a3a")],
            "Spire": [lathe([(1.1, -0.6), (0.9, 1.5), (0, 5.5)], (0, 0, 0), "#bfe9f7", sides=5, bottomColour="#6fb0d0"),
                      lathe([(0.7, -0.6), (0.55, 1), (0, 3.2)], (1.1, 0, 0.4), "#d4f2fb", sides=5,
                            bottomColour="#6fb0d0", rotation=[0, 20, -8])],
            "Snowman": [ball((0, 0.5, 0), 1.3, self.snow), ball((0, 1.4, 0), 0.95, self.snow),
                        ball((0, 2.1, 0), 0.65, self.snow),
                        cone((0, 2.3, 0), 0.6, 0.7, "#e8504c"), part("Cone", (0, 2.1, -0.42), (0.14, 0.4, 0.14),
                                                                     "#ff9a3d", rotation=[-90, 0, 0], sides=5)],
        }

    def lantern(self, x):
        return [post((x(1.75), -0.1, 2.5), 0.14, 1.9, self.post),
                box((x(1.75), 1.75, 2.5), (0.38, 0.46, 0.38), self.glow, glow=1),
                cone((x(1.75), 2.2, 2.5), 0.7, 0.34, self.snow, sides=4)]

    def verge(self, side, variant):
        x = lambda value: side * value
        parts = [bank(side, self.land[2], self.land[-1]),
                 box((x(0.95), -0.3, 15), (0.24, 0.42, 30), self.snow, bottomColour=self.land[-1])]
        parts += [row(item, 3, (0, 0, 10)) for item in self.lantern(x)] if variant == "A" else []
        tree = [part("Cone", (x(1.85), 0.55, 7), (0.95, 1.3, 0.95), self.needles, sides=6, smooth=0,
                     bottomColour=self.needles_low),
                part("Cone", (x(1.85), 0.9, 7), (0.6, 0.75, 0.6), self.snow, sides=6, smooth=0)]
        if variant == "A":
            parts += [row(item, 3, (0, 0, 10)) for item in tree]
        else:
            parts += [row(ball((x(1.8), -0.05, 2), (1.0, 0.7, 1.5), self.snow, sides=6), 6, (0, 0, 5)),
                      row(post((x(1.35), -0.1, 4.5), 0.08, 0.9, "#e8504c"), 6, (0, 0, 5))]
        return parts

    def scenery(self, kind, length, variant):
        seed = f"Zone4 {kind} {variant}"  # the same shapes for all that take after it
        random = Random(seed)
        floor, things = [ground(length, self.bottom, self.ice, seed)], []
        for side in (-1, 1):
            z = 2
            while z < length - 30:
                end = min(z + random.uniform(44, 70), length - 2)
                land = Land(f"{seed} {side} {z}", side, z, end, random.uniform(12.5, 15), random.uniform(44, 66),
                            self.bottom - 0.5,
                            random.uniform(1, 7), self.land, rough=0.2)
                floor.append(land.part())
                things += land.scatter(self.pick("Pine"), 20, 0.8, 1.5, lowest=0.35)
                things += land.scatter(self.pick("Sapling", "Drift"), 10, lowest=0.25)
                things += land.scatter(self.pick("Cabin"), 2, 0.9, 1.1, lowest=0.4, farthest=0.5)
                things += land.scatter(self.pick("Spire", "Snowman"), 2, lowest=0.3, farthest=0.4)
                z = end + random.uniform(5, 12)
            far = Land(f"{seed} far {side}", side, 6, length - 6, 78, 150, self.bottom - 0.5, random.uniform(14, 32),
                       self.land, cell=13, rough=0.35)
            floor.append(far.part())
            things += far.scatter(self.pick("Pine"), 14, 1.6, 2.6, lowest=0.1, farthest=0.5)
        return floor, things + (self.start() if kind == "Start" else [])


HEART = [(0, -0.5), (0.5, 0.05), (0.48, 0.36), (0.25, 0.5), (0, 0.3), (-0.25, 0.5), (-0.48, 0.36), (-0.5, 0.05)]


class Zone4Valentines(Zone4):
    """The same woods in rose, hung with hearts."""
    name = "Zone4_valentines"
    music = "music/valentines"
    # Road and ice are lilac: on rose, Lira could hardly be seen.
    deck, side, edge, warn, post = ("#d0cef2", "#c7c4ec"), "#7f5a9c", "#a99bd8", "#8a4be0", "#8a4b6e"
    hole, sash = "#4a1d3f", "#ff5d8f"
    ice = ["#d2a3d0", "#d8abd5", "#cb9acb", "#deb7da", "#e7c6e3", "#c38fc4"]
    land = ["#f7d3e0", "#fbe0e9", "#ffeaf1", "#fff4f8", "#ffeef4", "#d391b1"]
    sky_low = "#d98ac0"
    needles, needles_low, snow, roof, wall, glow = "#d8568c", "#8a2f68", "#fff3f7", "#fff0f5", "#b04a72", "#ffe08a"
    mountain, hill = "#b878b8", "#a45f9f"
    shine = 26
    aurora = ("#ffb3d9", "#ffd0a8", "#e9a6ff")
    flakes = "#ffc2da"

    def light(self, output):
        return lighting(output, f"zones/{self.name}/Lighting", f"{self.name} Lighting", "#b99ad6", "#ffcfdc",
                        "#ffe0c8", [30, -32, 0], 50, 170, self.snowfall(output))

    def sky(self):
        return [*dome([(-30, "#ffcfdc00"), (0, "#ffcfdc00"), (6, "#ffb9cf"), (14, "#e58cc2"), (26, "#a45fb4"),
                       (90, "#55388c")]),
                ridge(24, self.mountain, 24, 78), ridge(29, self.hill, 10, 32, 340), clouds(22, "#fff0f4", 12, 28, 54)]

    def models(self):
        balloon = [prism([(x * 3, y * 3) for x, y in HEART], (0, 6, 0), 1.3, "#ff5d8f", bottomColour="#d42f6c"),
                   post((0, 0, 0), 0.06, 4.6, "#fff0f5", sides=4)]
        return super().models() | {"Spire": balloon}

    def lantern(self, x):
        return [post((x(1.75), -0.1, 2.5), 0.12, 1.8, "#fff0f5"),
                # Red is kept for what is to be avoided.
                prism([(u * 0.8, v * 0.8) for u, v in HEART], (x(1.75), 2.0, 2.5), 0.22, "#a86bff", glow=0.5)]


ZONES = [Zone1(), Zone2(), Zone4(), Zone4Valentines()]
