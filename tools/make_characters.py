#!/usr/bin/env python3
"""Makes the runners: a full and a light one for each character, and what menus show of him. See docs/runners.md.

    tools/make_characters.py            # writes what has changed
    tools/make_characters.py --check    # only tells whether anything has
"""
from characters.animator import animator
from characters.bodies import body
from characters.gaits import gaits
from characters.motions import motions
from characters.people import PEOPLE
from characters.runner import information, no_information, runner, shared
from output import Output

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
    output.finish(OWNED)


if __name__ == "__main__":
    main()
