"""Who runs, and in which colours."""
from dataclasses import dataclass


@dataclass(frozen=True)
class Person:
    name: str
    light: str  # of his panels, from top to bottom
    dark: str
    outfit: str
    trousers: str
    accent: str
    hair: str
    skin: str
    unlocks_at_level: int

    @property
    def folder(self):
        return f"Characters/Character{self.name}"

    @property
    def scene(self):
        return f"{self.folder}/s_character_{self.name.lower()}"


PEOPLE = [
    Person("Jorrin", "#8fd0ff", "#3c7fd6", "#3f8fe8", "#27407a", "#ffb03d", "#2c2340", "#f3c39b", 0),
    Person("Korvo", "#ffc46b", "#e8851a", "#f0932b", "#5a3a22", "#fff0c0", "#6b3a18", "#e9b78a", 0),
    Person("Brund", "#ff9aa6", "#d93a5c", "#d8405a", "#4a2030", "#ffd24a", "#7a2018", "#d9a07a", 6),
    Person("Lira", "#ffb3da", "#dd66a1", "#f07ab8", "#6a3a78", "#fff3a8", "#f2c14e", "#f8d3b0", 3),
    Person("Wrenna", "#c3e88d", "#6aa336", "#7cbb45", "#3a5a2a", "#ffe08a", "#3a2416", "#b97a50", 10),
    Person("Ossik", "#9de8dd", "#2a9c9a", "#2fb3ac", "#1f4a5a", "#ffcf6a", "#e8e4dc", "#c98d62", 15),
    Person("Graff", "#cdb3ff", "#7d55d8", "#8a63e0", "#3a2a6a", "#9affd0", "#1c1c28", "#8a5a3c", 20),
]
