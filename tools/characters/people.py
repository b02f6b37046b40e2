"""Who runs: his colours, his build, and how he runs."""
from dataclasses import dataclass


@dataclass(frozen=True)
class Gait:
    tempo: float = 1  # steps a second, as a share of the ordinary
    bounce: float = 0.08  # how far he rises between two steps
    lean: float = 12  # degrees forward; twice that when he sprints
    arms: float = 48  # how far they swing
    apart: float = 10  # how far they are held from the body
    elbow: float = 80
    sway: float = 5  # of hips and shoulders
    trailing: bool = False  # in a sprint he leaves his arms behind


@dataclass(frozen=True)
class Person:
    name: str
    light: str  # of his panels, from top to bottom
    dark: str
    outfit: str
    shade: str  # the lower end of his outfit
    trousers: str
    accent: str
    hair: str
    skin: str
    unlocks_at_level: int
    size: float  # as a share of the ordinary
    width: float
    limbs: float  # how thick they are
    gait: Gait

    @property
    def folder(self):
        return f"Characters/Character{self.name}"

    @property
    def scene(self):
        return f"{self.folder}/s_character_{self.name.lower()}"


PEOPLE = [
    Person("Jorrin", "#8fd0ff", "#3c7fd6", "#2f7be0", "#1a4fa8", "#24345f", "#ff8a2b", "#2c4080", "#f2b98c", 0,
           1, 0.95, 1, Gait(lean=14, trailing=True)),
    Person("Korvo", "#ffc46b", "#e8851a", "#f7a928", "#d0700a", "#7b3f12", "#fff1d6", "#4a2816", "#c98656", 0,
           0.92, 1.3, 1.2, Gait(bounce=0.05, lean=16, arms=40, apart=20, elbow=100, sway=8)),
    Person("Brund", "#ff9aa6", "#d93a5c", "#ee3b62", "#a80b3f", "#5a2030", "#ffd9a0", "#a8281f", "#f0b28a", 6,
           1.14, 1.55, 1.6, Gait(tempo=0.84, bounce=0.05, lean=10, arms=42, apart=30, elbow=70, sway=11)),
    Person("Lira", "#ffb3da", "#dd66a1", "#f58cc5", "#c24a90", "#7a3a78", "#ffe27a", "#e667ab", "#8d5a3b", 3,
           0.9, 0.8, 0.82, Gait(bounce=0.15, lean=6, arms=36, apart=34, elbow=35, sway=6)),
    Person("Wrenna", "#c3e88d", "#6aa336", "#7cbb45", "#3a6a17", "#4a5a2a", "#f7e6b0", "#f0902c", "#f7cba4", 10,
           0.96, 0.92, 0.95, Gait(tempo=1.08, bounce=0.1, arms=58, apart=12)),
    Person("Ossik", "#9de8dd", "#2a9c9a", "#27b3ad", "#0b6a70", "#2b3d55", "#f4f4f4", "#0b5559", "#d9a273", 15,
           0.93, 1, 1, Gait(tempo=1.2, bounce=0.04, lean=5, arms=28, apart=6, elbow=105, sway=3)),
    Person("Graff", "#cdb3ff", "#7d55d8", "#8d63e6", "#4e2aa6", "#2b2452", "#ffe14d", "#a05cff", "#b97a4c", 20,
           1.06, 0.95, 0.95, Gait(tempo=0.94, bounce=0.11, lean=9, arms=66, apart=16, elbow=60, sway=10)),
]
