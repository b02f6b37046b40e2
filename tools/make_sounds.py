#!/usr/bin/python3
"""Makes the music and the sounds of the game and measures what came out. See docs/sounds.md.

    tools/make_sounds.py               # all of them
    tools/make_sounds.py coast jump    # only these
"""
import json
import re
import subprocess
import sys
from concurrent.futures import ProcessPoolExecutor
from importlib import import_module
from pathlib import Path

import numpy as np
from sounds.band import mix
from sounds.effects import EFFECTS, LOOPS, NOT_COMMON, effect, loop
from sounds.synth import RATE, loudness, save

RESOURCES = Path(__file__).resolve().parent.parent / "content" / "resources"
PIECES = "menu", "coast", "canyon", "woods", "valentines", "junction", "boss"
MEGABYTES = 12  # for all sounds together

#           title       music          loop          effect
LIMITS = [("seconds", (20, 70), (0.4, 4), (0.1, 3)),
          ("KiB", (0, 1200), (0, 60), (0, 40)),
          ("LUFS", (-20.5, -19.5), (-32, -17), (-32, -16)),
          ("peak", (-20, -1), (-40, -1), (-40, -1)),
          ("%<60Hz", (0, 5), (0, 1), (0, 1)),
          ("%>6kHz", (0, 8), (0, 10), (0, 15)),
          ("jump", (0, 4), (0, 4), (0, 0)),       # from the last sample to the first, in usual steps
          ("colour", (0, 20), (0, 20), (0, 0))]   # by how many decibels the octaves change there


def seam(sound, place):
    """How the sound goes on there: the jump, beside what is usual, and by how many decibels its octaves change."""
    near = np.roll(sound, 4096 - place, axis=1)[:, :8192]
    power = np.abs(np.fft.rfft(near.mean(0).reshape(2, 4096) * np.hanning(4096))) ** 2
    before, after = 10 * np.log10(np.add.reduceat(power, 2 ** np.arange(2, 11), axis=1) + 1e-9)
    return np.abs(near[:, 4096] - near[:, 4095]).mean() / np.abs(np.diff(sound)).mean(), np.abs(after - before).mean()


def measure(path, kind):
    """Of the packed file, as the game gets it; music as a whole, effects where they are loudest."""
    result = subprocess.run(["ffmpeg", "-nostats", "-i", path, "-af", "ebur128=peak=true", "-f", "f32le", "-"],
                            check=True, capture_output=True)
    report = result.stderr.decode()
    level, peak = (float(re.findall(key + r" +(\S+) [Ld]", report)[-1]) for key in ("I:", "Peak:"))
    sound = np.frombuffer(result.stdout, "<f4").reshape(-1, 2 if "stereo" in report else 1).T
    power = np.cumsum((np.abs(np.fft.rfft(sound)) ** 2).sum(0))
    low, high = (100 * power[int(hertz * sound.shape[1] / RATE)] / power[-1] for hertz in (60, 6000))
    level = level if kind == "music" else loudness(sound, loudest=True)
    return [sound.shape[1] / RATE, path.stat().st_size / 1024, level, peak, low, 100 - high,
            *(seam(sound, 0) if kind != "effect" else (0, 0))]


def make(job):
    name, number, kind = job
    if kind == "music":
        path, sound = RESOURCES / "music" / f"{name}.ogg", mix(import_module(f"sounds.{name}"))
    elif kind == "loop":
        path, sound = RESOURCES / "sounds" / f"{name}.ogg", loop(name)
    else:
        path, sound = RESOURCES / "sounds" / f"{name}_{number + 1}.ogg", effect(name, number)
    path.parent.mkdir(exist_ok=True)
    save(path, sound)
    return path.stem, kind, measure(path, kind)


def common_sounds():
    """Tells CommonAudio which files belong to which of its types: near_miss_1 and near_miss_2 to NearMiss."""
    sounds = [{"type": name.title().replace("_", ""), "clips": [f"sounds/{name}_{n + 1}" for n in range(count)]}
              for name, (count, *_) in EFFECTS.items() if name not in NOT_COMMON]
    lines = ",\n".join("   " + json.dumps(sound) for sound in sounds)
    (RESOURCES / "sounds" / "Common.template.json").write_text(f"""{{ "objects": [ {{ "name": "Sounds", "components": [
 {{ "type": "CommonAudio", "m_audio": [
{lines} ] }},
 {{ "type": "zrTemplatePool", "m_poolProperties": [
  {{ "m_poolName": "AudioSource", "m_template": "Track/objects/AudioSource", "m_initialSize": 10, "m_behaviour": "ExpandIfFull" }} ] }} ] }} ] }}
""")


def main(wanted):
    jobs = [(name, 0, "music") for name in PIECES] + [(name, 0, "loop") for name in LOOPS]
    jobs += [(name, n, "effect") for name in EFFECTS for n in range(EFFECTS[name][0])]
    faults = []
    print(" " * 16, *(f"{title:>8}" for title, *_ in LIMITS))
    with ProcessPoolExecutor() as workers:
        for name, kind, row in workers.map(make, [job for job in jobs if not wanted or job[0] in wanted]):
            print(f"{name:16}", *(f"{figure:8.1f}" for figure in row))
            for figure, (title, *limits) in zip(row, LIMITS):
                low, high = limits[("music", "loop", "effect").index(kind)]
                if not low <= figure <= high:
                    faults.append(f"{name}: {title} is {figure:.1f}, not {low} to {high}")
    common_sounds()
    size = sum(path.stat().st_size for path in RESOURCES.rglob("*.ogg")) / 1e6
    print(f"{size:.1f} MB in all")
    if size > MEGABYTES:
        faults.append(f"All sounds together have {size:.1f} MB, more than {MEGABYTES}")
    print(*faults, sep="\n")
    return bool(faults)


if __name__ == "__main__":
    sys.exit(main(sys.argv[1:]))
