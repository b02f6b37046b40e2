#!/usr/bin/env python3
"""Makes the runners: a full and a light one for each character, and what menus show of him. See docs/runners.md.

    tools/make_characters.py            # writes what has changed
    tools/make_characters.py --check    # only tells whether anything has
"""
import sys
from pathlib import Path

for folder in ("track", "characters"):
    sys.path.insert(0, str(Path(__file__).resolve().parent / folder))
sys.dont_write_bytecode = True

from animator import animator  # noqa: E402
from bodies import body  # noqa: E402
from gaits import gaits  # noqa: E402
from motions import motions  # noqa: E402
from output import Output  # noqa: E402
from people import PEOPLE  # noqa: E402
from runner import information, no_information, runner, shared  # noqa: E402

OWNED = ["resources/Characters"]


def main():
    output = Output()
    motions(output)
    shared(output)
    no_information(output)
    for person in PEOPLE:
        body(output, person)
        gaits(output, person)
        animator(output, person)
        runner(output, person)
        information(output, person)
    if "--check" not in sys.argv:
        return output.save(OWNED)
    stale = sorted(sum(output.stale(OWNED), []))
    for path in stale[:10]:
        print(f"content/{path} is not what tools/make_characters.py makes: run it, and change that in place of the file")
    sys.exit(bool(stale))


if __name__ == "__main__":
    main()
