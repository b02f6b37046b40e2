#!/usr/bin/env python3
"""Finds mistakes in the sources that compile and then fail in silence. Each message names the cure."""
import re
import sys
from pathlib import Path

ROOT = Path(__file__).resolve().parents[2]
HANDLERS = {"Event", "Enter", "Update", "AfterUpdate", "Exit", "Action"}  # what stands before the _
OPERATION = re.compile(r'\bRegisterExtendedMethod\("(\w+)"\)')  # a further one of a state machine
CLOCKS = re.compile(r"\b(system_clock|steady_clock|high_resolution_clock|gettimeofday|clock_gettime|std::time)\b")
FOREIGN = re.compile(r"\b(SDL_\w+|std::rand|srand|random_device|mt19937\w*)\b")
# The folders of game/ from the ground up. Those on one line may include each other; nobody includes what is above.
FLOORS = [
    "core util vaz/messages",
    "machines foundation gameservices",
    "platform views",
    "ui",
    "profile store vaz",
    "track",
    "run runner",
    "runscreens menus newsletter crosspromo devtools services",
    "boot",
]
EVENT_LIST = "game/util/event_names.inc"
problems = []


def sources(*folders):
    for folder in folders:
        yield from sorted(path for path in (ROOT / folder).rglob("*") if path.suffix in (".h", ".cpp", ".inc"))


def blank_comments(text):
    """Comments and texts become blanks, so that places and line numbers stay."""
    pattern = r'R"(\w*)\(.*?\)\1"|"(?:\\.|[^"\\\n])*"|//[^\n]*|/\*.*?\*/'
    return re.sub(pattern, lambda m: re.sub(r"[^\n]", " ", m.group()), text, flags=re.S)


def report(path, text, at, what):
    problems.append(f"{path.relative_to(ROOT)}:{text.count(chr(10), 0, at) + 1}: {what}")


def block(text, at):
    """The text from the next opening brace to the one that closes it."""
    start = text.index("{", at)
    depth = 0
    for i in range(start, len(text)):
        depth += {"{": 1, "}": -1}.get(text[i], 0)
        if depth == 0:
            return start, text[start:i]
    return start, text[start:]


def check_handlers(texts):
    """Events, states and actions reach their functions by name: one that is not declared is never called."""
    prefixes = HANDLERS.union(*(OPERATION.findall(path.read_text()) for path in texts))
    handler = re.compile(r"\b(?:(\w+)::)?((?:%s)_\w+)\s*\(" % "|".join(sorted(prefixes)))
    declared, defined = set(), {}
    for path, text in texts.items():
        for m in re.finditer(r"^(?:DESCRIBE|EXTEND)\((\w+)", text, re.M):
            declared |= {(m.group(1), word) for word in re.findall(r"\w+", block(text, m.end())[1])}
        classes = []
        for m in re.finditer(r"\b(?:class|struct)\s+(\w+)[^;{}()]*\{", text):
            start, body = block(text, m.start())
            classes.append((start, start + len(body), m.group(1)))
        for m in handler.finditer(text):
            around = [c for c in classes if c[0] < m.start() < c[1]]
            owner = m.group(1) or (max(around)[2] if around else None)
            before = text[: m.start()].rstrip()
            # A return type stands before a definition and a declaration, not before a call.
            if owner and re.search(r"[\w>&*]$", before) and not re.search(r"\b(return|co_await|else)$", before):
                defined.setdefault((owner, m.group(2)), (path, text, m.start()))
            if owner and re.match(r"[^;{]*\boverride\b", text[m.end() :]):
                declared.add((owner, m.group(2)))  # reached through the base class
    for (owner, name), (path, text, at) in defined.items():
        if (owner, name) not in declared:
            report(path, text, at, f"{owner}::{name} is called by name: list it in MEMBERS(...) of DESCRIBE({owner}, ...)")


def check_words(texts):
    for path, text in texts.items():
        top, second = path.relative_to(ROOT).parts[:2]
        if (top, second) not in (("engine", "app"), ("engine", "threads")):
            for m in CLOCKS.finditer(text):
                report(path, text, m.start(), f"{m.group()} runs on in simulated time: use engine/app/time.h")
        if top == "game":
            for m in FOREIGN.finditer(text):
                report(path, text, m.start(), f"{m.group()} has no place in game/: the engine offers it")
        raw = path.read_text()
        for m in re.finditer(r'#include "(game|app|engine/driver)/', raw):
            if top == "engine" and second != "driver" or top == "game" and m.group(1) != "game":
                report(path, raw, m.start(), f"{top}/ must not know {m.group(1)}/")


def floor_of(name):
    """The floor on which a file of game/ stands, and its folder; what lies beside the folders is on the ground."""
    folder = "vaz/messages" if name.startswith("game/vaz/messages/") else name.split("/")[1]
    if "." in folder:
        return 0, "game"
    floors = [i for i, floor in enumerate(FLOORS) if folder in floor.split()]
    return (floors[0] if floors else None), folder


def check_floors(texts):
    for path in texts:
        name = str(path.relative_to(ROOT))
        if not name.startswith("game/"):
            continue
        own, folder = floor_of(name)
        if own is None:
            problems.append(f"{name}: game/{folder}/ has no floor yet: give it one in FLOORS of tools/checks/check_sources.py")
            continue
        raw = path.read_text()
        for m in re.finditer(r'^#include "(game/[^"]+)"', raw, re.M):
            other, above = floor_of(m.group(1))
            if other is not None and other > own:
                report(path, raw, m.start(), f"{m.group(1)} stands above {folder}/: ask through an interface in game/views/ "
                       f"or the event bus, or move this file up (README.md tells the order)")


def check_events(texts):
    """A misspelt event is raised for nobody, and a misspelt handler is never called."""
    known = set(re.findall(r"^EVENT\((\w+)\)", (ROOT / EVENT_LIST).read_text(), re.M))
    for path, text in texts.items():
        if path.relative_to(ROOT).parts[0] != "game" or path.name == "names.h":
            continue
        used = [(m.start(), m.group(1)) for m in re.finditer(r"\bEvent_(\w+)", text)]
        raw = path.read_text()
        for m in re.finditer(r"\b(?:GenerateEvent|(?:Unr|R)egisterInterest)\(([^,;]*)", text):
            start, end = m.span(1)
            if re.fullmatch(r"\w+", m.group(1)):  # the variable of a loop over names?
                loops = list(re.finditer(r"\bfor \([^;:]*\b%s : \{([^}]*)\}" % m.group(1), text[:start]))
                if not loops:
                    continue
                start, end = loops[-1].span(1)
            used += [(start + n.start(), n.group(1)) for n in re.finditer(r'"(\w+)"', raw[start:end])]
        for at, name in sorted(set(used)):
            if name not in known:
                report(path, text, at, f"no event is called {name}. If it isn't misspelt, add the line EVENT({name}) to "
                       f"{EVENT_LIST}")


def check_interests(texts):
    """Whoever answers an event but never asked for it is never told."""
    asked, answers, bases = set(), [], {}
    for path, text in texts.items():
        raw = path.read_text()
        bases |= dict(re.findall(r"\b(?:class|struct) (\w+)(?: final)? : public (\w+)", text))
        functions = [(m.start(), m.group(1)) for m in re.finditer(r"^(?:\w[^\n;()]*[ *&])?(\w+)::\w+\(", text, re.M)]
        inside = None
        for m in re.finditer(r"\bRegisterInterest\(([^,;]*)", text):
            start, end = m.span(1)
            if re.fullmatch(r"\w+", m.group(1)):  # the variable of a loop: over these names, or over some of this file
                loop = list(re.finditer(r"\bfor \([^;:]*\b%s\s*:\s*(\{[^}]*|)" % m.group(1), text[:start]))[-1]
                start, end = loop.span(1) if loop.group(1) else (0, len(raw))
            names = re.findall(r'"(\w+)"|::(?:PropertyStore_)?(\w+)', raw[start:end])
            owner = max([f for f in functions if f[0] < m.start()], default=(0, ""))[1]
            asked |= {(owner, re.sub(r"^(Save|Load)Event$", r"OnPropertyStore\1", name or other)) for name, other in names}
        for m in re.finditer(r"^(?:class|struct) (\w+)[^;{}()]*\{|\bvoid Event_(\w+)\(", text, re.M):
            inside = m.group(1) or inside
            if m.group(2):
                answers.append((path, text, m.start(), inside, m.group(2)))
    for path, text, at, inside, name in answers:
        owner = inside
        while owner and (owner, name) not in asked:
            owner = bases.get(owner)
        if not owner:
            report(path, text, at, f"{inside} never hears {name}: "
                   f'QXEventDispatch::RegisterInterest("{name}", this)')


def declarations(text):
    """(place, text, what ends it) of all that stands in a namespace, outside of classes and functions."""
    text = re.sub(r"^[ \t]*#.*(?:\\\n.*)*|'(?:\\.|[^'\\\n])'", lambda m: re.sub(r"[^\n]", " ", m.group()), text, flags=re.M)
    braces, parentheses, start, spaces = 0, 0, 0, []
    for m in re.finditer(r"[{}();]", text):
        mark, before = m.group(), text[start : m.start()]
        if mark in "()":
            parentheses += 1 if mark == "(" else -1
            continue
        if braces or parentheses and mark != ";":
            braces += {"{": 1, "}": -1, ";": 0}[mark]
            if braces or parentheses:
                continue
        elif space := mark == "{" and re.search(r"\bnamespace\b([\w:\s]*)$", before):
            spaces.append(space.group(1).strip())
        elif mark == "}":
            spaces.pop()
        else:
            if before.strip():
                yield start + len(before) - len(before.lstrip()), "::".join(filter(None, spaces)), " ".join(before.split()), mark
            braces += mark == "{"
        start = m.end()


def parameter_types(text):
    """Of a function's parameters, without names and defaults."""
    text, parts, depth, start = re.sub(r"\s*=[^,]*", "", text), [], 0, 0
    for i, mark in enumerate(text + ","):
        depth += {"<": 1, "(": 1, ">": -1, ")": -1}.get(mark, 0)
        if mark == "," and not depth:
            parts.append(re.sub(r"(?<=[\w>&*])([ &*]+)\w+$", r"\1", text[start:i].strip()).strip())
            start = i + 1
    return parts


def own_names(text, enumerations):
    """What a source declares for itself: (place, name, what makes two of a name agree)."""
    for at, space, head, mark in declarations(text):
        if m := re.match(r"using enum [\w:]*?(\w+)$", head):
            yield from ((at, f"{space}::{name}", m.group(1)) for name in enumerations.get(m.group(1), ["None"]))
        elif m := re.match(r"using (\w+) = (?:\w+::)*(.*)", head):
            yield at, f"{space}::{m.group(1)}", m.group(2)
        elif re.match(r"(using )?namespace\b", head):
            continue
        elif m := re.search(r"\b(?:struct|class|union|enum)(?: class)? (\w+)(?: final)?(?: :.*)?$", head):
            if mark == "{":
                yield at, f"{space}::{m.group(1)}", None
        elif m := re.search(r"[\w>&*\]] ?\b(?<!:)(\w+) ?(\(.*\)[^()]*|=.*|\[.*|)$", re.sub(r"^template<.*?> ", "", head)):
            name, rest = m.groups()
            if not rest.startswith("(") or re.match(r"s_|k[A-Z]", name):
                yield at, f"{space}::{name}", None
            elif mark == "{":  # functions of a name agree unless they take the same
                yield at, f"{space}::{name}", parameter_types(rest[1 : rest.rindex(")")])


def check_groups():
    """Builds from scratch compile files of a folder together (CMakeLists.txt): there they share one namespace."""
    enumerations, of_engine, offered = {}, set(), set()
    for path, text in texts.items():
        if path.suffix == ".h":
            for m in re.finditer(r"\benum class (\w+)[^;{]*\{([^}]*)\}", text):
                enumerations[m.group(1)] = re.findall(r"(\w+)\s*(?:=[^,]*)?(?:,|$)", m.group(2).strip())
            of_engine |= {name for _, name, _ in own_names(text, {})}
            offered |= {m.group(1) for _, _, head, mark in declarations(text) if (m := re.search(r"(\w+)\(", head)) and mark == ";"}
    seen = {}
    for path in sources("engine", "game", "tests"):
        if path.suffix != ".cpp":
            continue
        parts = path.relative_to(ROOT).parts
        text = texts.get(path) or blank_comments(path.read_text())
        for at, name, kind in own_names(text, enumerations):
            others = seen.setdefault((parts[: 3 if parts[0] == "tests" else 2], name), [])
            for other, its in others:
                agree = kind != its if isinstance(kind, list) and isinstance(its, list) else kind == its and kind
                if other != path and not agree:
                    report(path, text, at, f"{name.split('::')[-1]} stands in {other.relative_to(ROOT)}, too, and the two are "
                           "compiled together when everything is built anew: rename one of them")
                    break
            others.append((path, kind))
            space, _, name = name.rpartition("::")
            if space in ("Krell", "Ostrel", "Velox") and f"engine::{name}" in of_engine and name not in offered:
                report(path, text, at, f"{name} hides that of engine/ from the files that are compiled together with this one "
                       "when everything is built anew: rename it")


def check_file_lists():
    for path in sources("engine", "game", "app", "tests"):
        if path.suffix != ".cpp":
            continue
        folder = path.parent
        while not (folder / "CMakeLists.txt").exists():
            folder = folder.parent
        commands = re.sub(r"set_source_files_properties[^)]*", "", (folder / "CMakeLists.txt").read_text())
        listed = re.findall(r"[\w./-]+\.cpp", commands)
        if str(path.relative_to(folder)) not in listed:
            name = (folder / "CMakeLists.txt").relative_to(ROOT)
            problems.append(f"{path.relative_to(ROOT)}: is never compiled: list it in {name}")


texts = {path: blank_comments(path.read_text()) for path in sources("engine", "game", "app")}
check_handlers(texts)
check_words(texts)
check_floors(texts)
check_events(texts)
check_interests(texts)
check_groups()
check_file_lists()
print("\n".join(problems) or "The sources are in order.")
sys.exit(bool(problems))
