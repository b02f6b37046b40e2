"""Writes the content files of the make scripts: the same input always gives the same bytes."""
import json
import sys
from pathlib import Path

ROOT = Path(__file__).resolve().parents[1] / "content"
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


def layout(value, whole=lambda value: False, indent=0, used=0):
    """On one line when it fits or is to stay `whole`, else an entry a line; lists of plain numbers are filled up like text."""
    flat = json.dumps(value, ensure_ascii=False)
    if len(flat) + indent + used <= WIDTH or not isinstance(value, (dict, list)) or not value or whole(value):
        return flat
    pad = " " * (indent + 1)
    if isinstance(value, dict):
        parts = []
        for key, item in value.items():
            name = json.dumps(key) + ": "
            parts.append(pad + name + layout(item, whole, indent + 1, len(name)))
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
    return "[\n" + ",\n".join(pad + layout(item, whole, indent + 1) for item in value) + "\n" + " " * indent + "]"


def finish(files, owned=()):
    """Ends a script: writes those of its files (path below content/: text) that have changed and deletes others from the
    folders that it owns. With --check it only tells which, and fails if there are any."""
    changed = [path for path, text in files.items() if not (ROOT / path).exists() or (ROOT / path).read_text("utf-8") != text]
    there = [file.relative_to(ROOT).as_posix() for folder in owned for file in sorted((ROOT / folder).rglob("*.json"))]
    left_over = [path for path in there if path not in files]
    if "--check" in sys.argv:
        for path in sorted(changed + left_over)[:10]:
            print(f"content/{path} is not what tools/{Path(sys.argv[0]).name} makes: run it, and change that in place of the file")
        sys.exit(bool(changed or left_over))
    for path in left_over:
        (ROOT / path).unlink()
    for path in changed:
        (ROOT / path).parent.mkdir(parents=True, exist_ok=True)
        (ROOT / path).write_text(files[path], "utf-8")


class Output:
    """Collects files by path below content/."""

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

    def finish(self, owned):
        finish(self.files, owned)
