#!/usr/bin/env python3
"""Makes the villain: his flying throne, his mines, how they move and what they do. Numbers of the fight: tools/boss/fight.py.

    tools/make_boss.py            # writes what has changed
    tools/make_boss.py --check    # only tells whether anything has
"""
import sys
from pathlib import Path

for folder in ("track", "boss"):
    sys.path.insert(0, str(Path(__file__).resolve().parent / folder))
sys.dont_write_bytecode = True

from fight import boss  # noqa: E402
from mines import mines  # noqa: E402
from motions import motions  # noqa: E402
from output import Output  # noqa: E402
from vorbald import model  # noqa: E402

OWNED = ["resources/Boss"]


def main():
    output = Output()
    model(output)
    motions(output)
    mines(output)
    boss(output)
    if "--check" not in sys.argv:
        return output.save(OWNED)
    stale = sorted(sum(output.stale(OWNED), []))
    for path in stale[:10]:
        print(f"content/{path} is not what tools/make_boss.py makes: run it, and change that in place of the file")
    sys.exit(bool(stale))


if __name__ == "__main__":
    main()
