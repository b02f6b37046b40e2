#!/usr/bin/env python3
"""Makes the villain: his flying throne, his mines, how they move and what they do. Numbers of the fight: tools/boss/fight.py.

    tools/make_boss.py            # writes what has changed
    tools/make_boss.py --check    # only tells whether anything has
"""
from boss.fight import boss
from boss.mines import mines
from boss.motions import motions
from boss.vorbald import model
from output import Output

OWNED = ["resources/Boss"]


def main():
    output = Output()
    model(output)
    motions(output)
    mines(output)
    boss(output)
    output.finish(OWNED)


if __name__ == "__main__":
    main()
