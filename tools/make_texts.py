#!/usr/bin/env python3
"""Makes the string tables and the identifiers of all texts from content/texts.

en.txt holds every text, one a line: NAME = text ("\\n" is a line break, "#" at the start of a line a comment). The other
files have the same form and hold what their language writes in another way: fr.txt, de.txt ..., and en_US.txt and
pt_BR.txt only what differs from en.txt and pt.txt. What a language lacks comes from English.

The results are checked in. Run this after every change of a text; --check only tells whether they are up to date.
--missing [LANGUAGE] lists what still has to be translated, with the English text, ready to be copied into the file.
"""
import difflib
import json
import pathlib
import re
import string
import sys

ROOT = pathlib.Path(__file__).resolve().parent.parent
TEXTS = ROOT / "content/texts"
TABLES = ROOT / "content/resources/Language Strings"
IDENTIFIERS = ROOT / "game/foundation/language_string_identifiers.inc"

# The game's name of each language, and the file that it goes on from.
LANGUAGES = {
    "en": ("English_UK", None), "en_US": ("English_US", "en"), "fr": ("French", "en"), "it": ("Italian", "en"),
    "de": ("German", "en"), "es": ("Spanish", "en"), "pt": ("Portuguese", "en"), "pt_BR": ("Portuguese_Brazil", "pt"),
    "ru": ("Russian", "en"), "ja": ("Japanese", "en"), "ko": ("Korean", "en"), "zh": ("Chinese_Simplified", "en"),
}
NOT_SHOWN = "# --- not shown yet"  # the heading in en.txt behind which nothing needs a translation
SIGNS = re.compile(r".*(_URL(_DEV)?|_COUNT)")  # no language writes these in its own way

faults = []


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
        fields = {field for _, field, _, _ in string.Formatter().parse(text) if field is not None}
    except ValueError:
        fields = {""}
    if bad := [field for field in fields if not field.isdigit()]:
        faults.append(f"{place}: a placeholder is a number in braces, not {{{bad[0]}}}")
    return fields


def read(language, english):
    """The texts of one file; `english` holds the placeholders of every text, or is empty for en.txt itself."""
    file = TEXTS / f"{language}.txt"
    texts = {}
    for number, line in enumerate(file.read_text(encoding="utf-8").splitlines(), 1):
        if not line.strip() or line.startswith("#"):
            continue
        place = f"{file.relative_to(ROOT)}:{number}"
        match = re.fullmatch(r"([A-Z][A-Z0-9_]*) = (.*\S)", line)
        if not match:
            faults.append(f"{place}: expected NAME = text, or # before a comment")
            continue
        name, text = match[1], match[2].replace("\\n", "\n")
        if name in texts:
            faults.append(f"{place}: {name} has a text already: remove one of them")
        fields = arguments(text, place)
        if english and name not in english:
            near = difflib.get_close_matches(name, english, 1)
            faults.append(f"{place}: en.txt has no text {name}" + (f": do you mean {near[0]}?" if near else ": remove it"))
        elif english and fields != english[name]:
            wanted = " ".join(f"{{{field}}}" for field in sorted(english[name])) or "no placeholder"
            faults.append(f"{place}: {name} needs {wanted}, as in en.txt")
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


def check_countries(language, texts):
    """A country is found by its name."""
    seen = {}
    for name, text in texts.items():
        if re.fullmatch(r"LABEL_COUNTRY_SELECTION_\d+", name) and seen.setdefault(text, name) != name:
            faults.append(f"content/texts/{language}.txt: {name} and {seen[text]} are both \"{text}\": change one of them")


def missing(own, languages):
    """What each language doesn't write itself, but for what nothing shows."""
    shown = (TEXTS / "en.txt").read_text(encoding="utf-8").split(NOT_SHOWN)[0]
    for language in languages:
        parent = LANGUAGES[language][1]
        has = own[language] | (own[parent] if parent not in (None, "en") else {})
        lines = [line for line in shown.splitlines()
                 if (name := line.split(" = ")[0]) in own["en"] and name not in has and not SIGNS.fullmatch(name)]
        print(f"# {language}.txt lacks {len(lines)} texts")
        if len(languages) == 1:
            print("\n".join(lines))


def main():
    own = {"en": read("en", {})}
    english = {name: arguments(text, name) for name, text in own["en"].items()}
    own |= {language: read(language, english) for language in LANGUAGES if language != "en"}
    whole = {}
    for language, (_, parent) in LANGUAGES.items():
        whole[language] = (whole[parent] if parent else {}) | own[language]
        check_countries(language, whole[language])
    if faults:
        sys.exit("\n".join(faults))

    if "--missing" in sys.argv:
        chosen = sys.argv[sys.argv.index("--missing") + 1:]
        if unknown := [language for language in chosen if language not in LANGUAGES]:
            sys.exit(f"{unknown[0]} is none of the languages: {', '.join(LANGUAGES)}")
        return missing(own, chosen or [language for language in LANGUAGES if not language.startswith("en")])

    results = {TABLES / f"Texts_{name}.template.json": table(whole[language]) for language, (name, _) in LANGUAGES.items()}
    results[IDENTIFIERS] = identifiers(own["en"])
    old = [file for file, text in results.items() if not file.exists() or file.read_text(encoding="utf-8") != text]
    if "--check" in sys.argv:
        if old:
            sys.exit("Not up to date, run tools/make_texts.py: " + ", ".join(str(f.relative_to(ROOT)) for f in old))
        return
    for file in old:
        file.parent.mkdir(parents=True, exist_ok=True)
        file.write_text(results[file], encoding="utf-8")


main()
