#!/usr/bin/env python3
"""Makes the string tables and the identifiers of all texts from content/texts.

en.txt holds every text, one a line: NAME = text ("\\n" is a line break, "#" at the start of a line a comment).
en_US.txt holds only the texts that American English writes in another way.

The results are checked in. Run this after every change of a text; --check only tells whether they are up to date.
"""
import json
import pathlib
import re
import string
import sys

ROOT = pathlib.Path(__file__).resolve().parent.parent
TEXTS = ROOT / "content/texts"
TABLES = ROOT / "content/resources/Language Strings"
IDENTIFIERS = ROOT / "game/foundation/language_string_identifiers.inc"


def name_hash(name):
    """QXCRC32::GenerateInt."""
    crc = 0xFFFFFFFF
    for byte in name.upper().encode("ascii"):
        crc ^= byte
        for _ in range(8):
            crc = crc >> 1 ^ (0xEDB88320 if crc & 1 else 0)
    return crc - (1 << 32) if crc >> 31 else crc


def arguments(text, place):
    """The numbers of the text's placeholders."""
    try:
        return {field for _, field, _, _ in string.Formatter().parse(text) if field is not None}
    except ValueError as error:
        sys.exit(f"{place}: {error}")


def read(file):
    texts = {}
    for number, line in enumerate(file.read_text(encoding="utf-8").splitlines(), 1):
        if not line.strip() or line.startswith("#"):
            continue
        place = f"{file.relative_to(ROOT)}:{number}"
        match = re.fullmatch(r"([A-Z][A-Z0-9_]*) = (.*\S)", line)
        if not match:
            sys.exit(f"{place}: expected NAME = text")
        name, text = match[1], match[2].replace("\\n", "\n")
        if name in texts:
            sys.exit(f"{place}: {name} has a text already")
        if bad := [field for field in arguments(text, place) if not field.isdigit()]:
            sys.exit(f"{place}: a placeholder is a number in braces, not {{{bad[0]}}}")
        texts[name] = text
    return texts


def identifiers(names):
    by_hash = {0: "None"}
    lines = ["// Made by tools/make_texts.py from content/texts/en.txt."]
    for name in names:
        value = name_hash(name)
        if value in by_hash:
            sys.exit(f"{name} and {by_hash[value]} have the same hash: rename one of them")
        by_hash[value] = name
        lines.append(f"LANGUAGE_STRING({name}, {value})")
    return "\n".join(lines) + "\n"


def table(texts):
    strings = {"type": "QXStrings", "m_identifiers": list(texts), "m_contents": list(texts.values())}
    file = {"objects": [{"name": "Texts", "components": [strings]}]}
    return json.dumps(file, ensure_ascii=False, indent=1) + "\n"


def main():
    british, changes = read(TEXTS / "en.txt"), read(TEXTS / "en_US.txt")
    for name, text in changes.items():
        if name not in british:
            sys.exit(f"en_US.txt: en.txt has no text {name}")
        if arguments(text, name) != arguments(british[name], name):
            sys.exit(f"en_US.txt: {name} has other placeholders than in en.txt")

    results = {
        IDENTIFIERS: identifiers(british),
        TABLES / "Texts_English_UK.template.json": table(british),
        TABLES / "Texts_English_US.template.json": table(british | changes),
    }
    old = [file for file, text in results.items() if not file.exists() or file.read_text(encoding="utf-8") != text]
    if "--check" in sys.argv:
        if old:
            sys.exit("Not up to date, run tools/make_texts.py: " + ", ".join(str(f.relative_to(ROOT)) for f in old))
        return
    for file in old:
        file.parent.mkdir(parents=True, exist_ok=True)
        file.write_text(results[file], encoding="utf-8")


main()
