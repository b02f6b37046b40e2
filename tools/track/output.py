"""Writes content files: the same input always gives the same bytes, and what is no longer made is deleted."""
import json
from pathlib import Path

ROOT = Path(__file__).resolve().parent.parent.parent / "content"
RESOURCES = ROOT / "resources"
WIDTH = 120


def number(value):
    if isinstance(value, float):
        value = round(value, 7)
        if value == int(value):
            return int(value)
    return value


def tidy(value):
    if isinstance(value, dict):
        return {key: tidy(item) for key, item in value.items()}
    if isinstance(value, (list, tuple)):
        return [tidy(item) for item in value]
    return number(value)


def layout(value, indent=0, used=0):
    """On one line when it fits, else an entry a line; lists of plain numbers are filled up like text."""
    flat = json.dumps(value, ensure_ascii=False)
    if len(flat) + indent + used <= WIDTH or not isinstance(value, (dict, list)) or not value:
        return flat
    pad = " " * (indent + 1)
    if isinstance(value, dict):
        parts = []
        for key, item in value.items():
            name = json.dumps(key) + ": "
            parts.append(pad + name + layout(item, indent + 1, len(name)))
        return "{\n" + ",\n".join(parts) + "\n" + " " * indent + "}"
    if all(isinstance(item, (int, float, str)) for item in value):
        lines, line = [], ""
        for i, item in enumerate(value):
            word = json.dumps(item) + (", " if i + 1 < len(value) else "")
            if len(pad) + len(line) + len(word) > WIDTH:
                lines.append(pad + line.rstrip())
                line = ""
            line += word
        return "[\n" + "\n".join(lines + [pad + line]) + "\n" + " " * indent + "]"
    return "[\n" + ",\n".join(pad + layout(item, indent + 1) for item in value) + "\n" + " " * indent + "]"


class Output:
    """Collects files by path below content/, then writes those that changed."""

    def __init__(self):
        self.files = {}

    def write(self, path, value):
        if path in self.files:
            raise ValueError(f"{path} is made twice")
        self.files[path] = layout(tidy(value)) + "\n"

    def template(self, name, root):
        self.write(f"resources/{name}.template.json", {"objects": [root]})
        return name

    def mesh(self, name, parts):
        self.write(f"resources/{name}.mesh.json", {"parts": parts})
        return name

    def asset(self, name, kind, fields):
        self.write(f"resources/{name}.asset.json", {"type": kind, **fields})
        return name

    def stale(self, owned):
        """Files that save would write, and those that it would delete."""
        changed = [path for path,
                   text in self.files.items() if not (ROOT / path).exists() or (ROOT / path).read_text() != text]
        there = (file.relative_to(ROOT).as_posix() for folder in owned
                 for file in sorted((ROOT / folder).rglob("*.json")))
        return changed, [path for path in there if path not in self.files]

    def save(self, owned):
        """`owned`: folders below content/ in which nothing but these files lives."""
        changed, left_over = self.stale(owned)
        for path in left_over:
            (ROOT / path).unlink()
        for path in changed:
            (ROOT / path).parent.mkdir(parents=True, exist_ok=True)
            (ROOT / path).write_text(self.files[path])
