"""The looks of the four zones."""
from light import lighting
from shapes import ball, box, cone, post, row


class Zone1:
    """Morning over a sea with islands."""
    name = "Zone1"
    deck, side, edge, warn, post = ("#f6e7c8", "#efd7a9"), "#b07a55", "#c99b6b", "#ff8a3c", "#ffffff"
    verges = ("A", "B")

    def verge(self, side, variant):
        return [box((side * 1.5, -0.6, 15), (1.4, 0.55, 30), "#7fcf6a"),
                row(post((side * 1.2, -0.05, 5), 0.12, 1.0, self.post), 3, (0, 0, 10))]

    def scenery(self, kind, length, variant):
        return [box((0, -7, length / 2), (400, 1, length), "#35b7c6")]

    def lighting(self, output):
        return lighting(output, "zones/Zone1/Lighting", "Zone1 Lighting", "#b4c6e8", "#bfe6f2", "#fff0d0", [46, -38, 0])

    scenic_variants = {"Straight": 1, "Start": 1, "Fork": 1, "TurnLeft": 1, "TurnRight": 1}


ZONES = [Zone1()]
