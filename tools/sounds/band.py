"""Plays the parts of a piece and mixes them. Nobody has to turn knobs by ear: each part is brought to the loudness that
the piece asks for, so an instrument can be exchanged without upsetting the rest."""
import subprocess
import tempfile
from typing import NamedTuple

import numpy as np

from .score import midi, play
from .synth import RATE, balanced, band, filtered, levelled, room

FONT = "/usr/share/sounds/sf2/FluidR3_GM.sf2"
# Programs of the sound font. Leave out 14, 28, 47, 78 and 116: they are out of tune by up to half a semitone.
PIANO, CELESTA, GLOCKENSPIEL, MUSIC_BOX, VIBRAPHONE, MARIMBA, XYLOPHONE = 4, 8, 9, 10, 11, 12, 13
NYLON_GUITAR, STEEL_GUITAR, CLEAN_GUITAR, ROUGH_GUITAR = 24, 25, 27, 30
DEEP_BASS, SOFT_BASS, PICKED_BASS, BASS = 32, 33, 34, 38
PLUCKED_STRINGS, HARP, STRINGS, CHOIR = 45, 46, 48, 52
TRUMPET, TROMBONE, TUBA, HORN, BRASS = 56, 57, 58, 60, 61
OBOE, BASSOON, CLARINET, PICCOLO, FLUTE, PAN_FLUTE, OCARINA = 68, 70, 71, 72, 73, 75, 79
SAW, PAD, BANJO, KALIMBA, STEEL_DRUM, DRUMS = 81, 89, 105, 108, 114, -1
KICK, STICK, SNARE, CLAP, LOW_TOM, HAT, OPEN_HAT, TOM, CRASH = 36, 37, 40, 39, 41, 42, 46, 47, 49
RIDE, TAMBOURINE, COWBELL, CONGA, CLAVES, BLOCK, TRIANGLE, SHAKER, SLEIGH_BELL = 51, 54, 56, 63, 75, 76, 81, 82, 83

class Part(NamedTuple):
    instrument: int       # a program of the sound font, counted from 0, or DRUMS
    loudness: float       # LUFS while it plays, beside the other parts
    voices: object        # what 1, 2, x play: see score.py; for DRUMS one of them
    texts: list           # one a section
    room: float = 0.25    # how much of it comes back from the walls
    side: float = 0.0     # -1 left, 1 right
    low: float = 250      # hertz; what lies lower is left to bass and kick
    yields: float = 0.0   # how far it steps back at each kick


def lay(ring, place, sound):
    """What lasts past the end of the ring is heard at its beginning."""
    for start in range(0, sound.shape[-1], ring.shape[-1]):
        piece = sound[..., start:start + ring.shape[-1]]
        ring[..., (round(place) + np.arange(piece.shape[-1])) % ring.shape[-1]] += piece


def sampled(notes, program, tempo, end):
    with tempfile.NamedTemporaryFile(suffix=".mid") as file:
        file.write(midi(notes, tempo, max(0, program), program == DRUMS, end))
        file.flush()
        sound = subprocess.run(["fluidsynth", "-niq", "-R0", "-C0", "-g0.5", f"-r{RATE}", "-Traw", "-Ofloat", "-F-",
                                FONT, file.name], check=True, capture_output=True).stdout
    return np.frombuffer(sound, "<f4").reshape(-1, 2).T


def mix(piece):
    """The whole loop. All that happens to it goes round its end, so it has no seam."""
    beat = 60 * RATE / piece.TEMPO
    assert beat == int(beat), "Choose a tempo whose beat has whole samples: 112, 120, 126, 135, 140, 144, 147 or 150"
    whole, hall = np.zeros((2, 2, int(beat) * 32 * len(piece.HARMONY)))
    pump = np.zeros(whole.shape[1])
    for part in piece.PARTS:
        voices = part.voices if callable(part.voices) else lambda bass, tones: [part.voices]
        notes, ring = play(part.texts, piece.HARMONY, piece.SHARPS, voices), np.zeros_like(whole)
        lay(ring, 0, sampled(notes, part.instrument, piece.TEMPO, ring.shape[1] / beat + 8))
        for note in notes if part.voices == KICK else []:
            lay(pump, note.beat * beat, np.exp(-np.arange(beat) / beat * 6))
        ring = levelled(filtered(ring, band(part.low, 14000)), part.loudness) * (1 - part.yields * np.minimum(pump, 1))
        ring *= [[1 - part.side], [1 + part.side]]
        whole += ring
        hall += ring * part.room
    return levelled(balanced(whole + room(hall)), -20)
