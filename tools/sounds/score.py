"""Reads music written as text, in sections of eight bars; fewer bars are repeated. A | stands between two bars, and the
signs of a bar share it evenly:

    C to B     notes from the middle C up, c to b above them; ' and , an octave further; = _ ^ natural, flat, sharp
    1 2 3 ...  one voice of the chord of that moment        x all its voices, X loud
    .          holds on                                     - is silent
"""
import random
import re
import struct
from collections import namedtuple

STEPS = {"C": 0, "D": 2, "E": 4, "F": 5, "G": 7, "A": 9, "B": 11}
KINDS = {"": (0, 4, 7), "m": (0, 3, 7), "7": (0, 4, 7, 10), "m7": (0, 3, 7, 10), "maj7": (0, 4, 7, 11),
         "6": (0, 4, 7, 9), "m6": (0, 3, 7, 9), "sus": (0, 5, 7)}
Note = namedtuple("Note", "beat length pitch force")  # length in beats; 60 is the middle C; force from 1 to 127


def chords(text):
    """Of names like D, Em7 or D/F#, for each beat: the bass and the tones, from 0 (C) to 11."""
    beats = []
    for bar in text.split("|"):
        for name in bar.split():
            root, kind, bass = re.fullmatch(r"([A-G][#b]?)([a-z0-9]*)/?(.*)", name).groups()
            root, bass = (STEPS[n[0]] + n.count("#") - n.count("b") for n in (root, bass or root))
            beats += [(bass, [(root + step) % 12 for step in KINDS[kind]])] * (4 // len(bar.split()))
    return beats


def close(low):
    """Voices within the octave above `low`: from chord to chord they hardly move, which sounds calm."""
    return lambda bass, tones: sorted(low + (tone - low) % 12 for tone in tones)


def deep(low):
    """Voices of a bass: 1 the chord's lowest tone, 2 the octave above, 5 its fifth or what comes near."""
    return lambda bass, tones: [root := low + (bass - low) % 12, root + 12,
                                *sorted(root + (tone - root) % 12 for tone in tones)]


def power(low):
    """Root, fifth and octave: thirds turn to noise on a distorted guitar."""
    return lambda bass, tones: [root := low + (tones[0] - low) % 12, root + 7, root + 12]


def read(text):
    """What sounds in eight bars: beat, length, sign."""
    found = []
    for number, bar in enumerate((text.split("|") * 8)[:8]):
        signs = re.findall(r"[=_^]?[A-Ga-g][',]?|\S", bar)
        for place, sign in enumerate(signs):
            if sign == ".":
                found[-1][1] += 4 / len(signs)
            else:
                found.append([4 * (number + place / len(signs)), 4 / len(signs), sign])
    return [one for one in found if one[2] != "-"]


def held(found, harmony):
    """A chord that is held while the harmony goes on is struck anew."""
    for beat, length, sign in found:
        change = next((b for b in range(int(beat) + 1, int(beat + length)) if harmony[b] != harmony[int(beat)]), None)
        if sign in "xX123456789" and change:
            yield from ([beat, change - beat, sign], [change, beat + length - change, sign])
        else:
            yield beat, length, sign


def pitch(sign, sharps):
    letter = sign.strip("=_^',")
    altered = sign.count("^") - sign.count("_") if sign[0] in "=_^" else letter.upper() in sharps
    return 60 + STEPS[letter.upper()] + altered + 12 * (letter.islower() + sign.count("'") - sign.count(","))


def play(texts, harmony, sharps, voices):
    """One text a section. Nobody plays like a clock: beats are stressed, sixteenths late, and all differs a little."""
    chance, notes = random.Random(5), []
    for section, text in enumerate(texts):
        for beat, length, sign in held(read(text), harmony[section]):
            if sign in "xX123456789":
                tones = voices(*harmony[section][int(beat)])
                tones = [tones[int(sign) - 1]] if sign.isdigit() else tones
            else:
                tones = [pitch(sign, sharps)]
            force = 85 + 20 * (sign == "X") + (8 if beat % 2 == 0 else -8 if beat % 1 else 0) + chance.gauss(0, 4)
            start = 32 * section + beat + 0.025 * (beat * 4 % 2 == 1) + chance.gauss(0, 0.008)
            notes += [Note(max(0, start + 0.02 * i), length, tone, force) for i, tone in enumerate(tones)]
    return notes


def midi(notes, tempo, program, drums, end):
    """The bytes of a MIDI file. `program` counts from 0; `end` is the beat up to which the sampler has to go on."""
    channel, events = 9 if drums else 0, []
    for note in notes:  # each ends a little early, lest it should silence the next one of its pitch
        events.append((note.beat, 1, bytes([0x90 | channel, note.pitch, min(127, round(note.force))])))
        events.append((note.beat + note.length - 0.06, 0, bytes([0x80 | channel, note.pitch, 0])))
    track, now = b"\0\xff\x51\x03" + round(60e6 / tempo).to_bytes(3, "big") + bytes([0, 0xc0 | channel, program]), 0
    for beat, _, event in sorted(events) + [(end, 0, b"\xff\x2f\0")]:
        wait, now = round(beat * 480) - now, round(beat * 480)
        track += bytes([wait >> shift & 127 | 128 for shift in (21, 14, 7)] + [wait & 127]) + event
    return b"MThd" + struct.pack(">IHHH", 6, 0, 1, 480) + b"MTrk" + struct.pack(">I", len(track)) + track
