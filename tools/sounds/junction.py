"""Below the ground, where the next runner takes over: hardly a tune, a pulse that grows. 16 bars."""
from .band import (BASS, CLAP, DRUMS, HAT, KALIMBA, KICK, LOW_TOM, MARIMBA, PAD, SHAKER, SNARE, STRINGS, VIBRAPHONE, Part)
from .score import chords, close, deep

TEMPO = 140
SHARPS = "FC"

HARMONY = [chords("Bm7 | Bm7 | G6 | G6 | Em7 | Em7 | A | A"), chords("Bm7 | Bm7 | G6 | G6 | Em7 | G | A | A")]

DROPS = "f...--d.|----d...|d...--B.|----g...|e...--d.|----B...|e...--c.|----a.e."
RISE = "f.dBf.dB|f.dBf.dB|g.dBg.dB|g.dBg.eB|g.eBg.eB|g.dBg.dB|a.eca.ec|a.ecaaaa"
PARTS = [
    Part(DRUMS, -20, KICK, ["X---X---", "X-X-X-X-|X-X-X-X-|X-X-X-X-|X-X-X-XX"], room=0.2, low=110),
    Part(BASS, -19, deep(38), ["1.......|--1.--1.", "1-1-1-1-|1-1-1-2-"], room=0.1, low=70, yields=0.5),
    Part(DRUMS, -25, LOW_TOM, ["------xx|-", "--X---Xx"], 0.6, 0.3, 60),
    Part(DRUMS, -27, HAT, ["x-x-x-x-", "xxxxxxxxxxxxxxxx"], 0.4, -0.3),
    Part(DRUMS, -28, SHAKER, ["-", "x-xxx-xxx-xxx-xx"], 0.3, 0.4),
    Part(DRUMS, -24, CLAP, ["-", "-X-X"], 0.7),
    Part(DRUMS, -24, SNARE, ["-", "-|-|-|-|-|-|x-x-x-x-|xxxxxxXX"], 0.5),
    Part(PAD, -22, close(54), ["x", "x"], 0.4),
    Part(STRINGS, -26, close(66), ["-", "x"], 0.5),
    Part(MARIMBA, -19, close(59), ["1-2-3-2-1-3-2-3-", "1-2-3-2-1-3-2-3-"], 0.4, -0.3),
    Part(KALIMBA, -22, close(71), ["-", "--1---2---3---2-"], 0.5, 0.4),
    Part(VIBRAPHONE, -19, None, [DROPS, RISE], 0.7, 0.1),
]
