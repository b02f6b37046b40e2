"""Before the run: a sunny afternoon with nothing to hurry for. A A' B A", 32 bars.

It plays with the coast's motif (a note twice, a leap up, half the way back), so that the first zone sounds familiar.
"""
from .band import (CLAVES, DEEP_BASS, DRUMS, FLUTE, GLOCKENSPIEL, HAT, KICK, NYLON_GUITAR, PIANO, SHAKER, SNARE, STICK,
                   STRINGS, TRIANGLE, VIBRAPHONE, Part)
from .score import chords, close, deep

TEMPO = 120
SHARPS = "FC"

LAZY = "D6 | Bm7 | Em7 | A7 | D6 | "
HARMONY = [chords(LAZY + "F#m7 Bm7 | G6 | A7"), chords(LAZY + "G6 Gm6 | D/F# Em7 | D"),
           chords("G6 | A/G | F#m7 | Bm7 | Em7 | F#m7 | G | A"), chords(LAZY + "G6 Gm6 | D/F# A7 | D")]

A = "A.Ad..B.|A.F.....|G.GB...A|G.E...--|A.Ad..f.|e.c.d.B.|d.dB...A|G...A.c."
ANSWER = "A.Ad..B.|A.F.....|G.GB...A|G.E...--|A.Ad..f.|e.d._B.d.|A...G.E.|D.....--"
B = "B.....d.|e...c...|A.....c.|d...B...|G.....B.|c...A...|B..d..g.|e.......|"
LAST = "A.Ad..B.|A.F...a.|g.gb...a|g.e...--|A.Ad..f.|e.d._B.d.|f...e.c.|d.....--"
LAST_LOW = "F.FA..F.|F.D...f.|e.eg...e|e.c...--|F.FA..d.|B.B.G.G.|A...G.E.|F.....--"

SWAY = "x..x..x.|x..x--x-"
PARTS = [
    Part(DRUMS, -22, KICK, ["X--xX---", "X--xX--x", "X-------", "X--xX--x"], room=0, low=60),
    Part(DEEP_BASS, -20, deep(38), ["1..5..1.|1..1..2.", "1..5..1.|1..1..2.", "1......5", "1..5..1.|1-11..2."], room=0, low=40),
    Part(DRUMS, -26, STICK, ["--X---X-", "--X---X-", "-", "--X---X-"], 0.3, 0.15),
    Part(DRUMS, -27, SNARE, ["-|-|-|-|-|-|-|------xx", "-|-|-|-|-|-|-|--x-x-XX", "-|-|-|-|-|-|-|x-x-xxXX", "-"], 0.2),
    Part(DRUMS, -28, SHAKER, ["x-xxx-xx", "xxXxxxXxxxXxxxXx", "x-x-x-x-", "xxXxxxXxxxXxxxXx"], 0.1, -0.4),
    Part(DRUMS, -29, HAT, ["-", "-x-x-x-x", "-", "-x-x-x-x"], 0.1, 0.3),
    Part(DRUMS, -28, CLAVES, ["-", "-", "X--X--X---X-X---", "-"], 0.4, -0.3),
    Part(DRUMS, -30, TRIANGLE, ["X|-|-|-", "-", "--X-", "X|-|-|-"], 0.4, 0.4),
    Part(NYLON_GUITAR, -21, close(55), [SWAY, SWAY, "1-2-3-2-", "x..x..x.|x-xx--x-"], 0.2, 0.3),
    Part(PIANO, -23, close(60), ["x", "x..x....", "x..x..x.", "x..x...."], 0.25, -0.3),
    Part(STRINGS, -27, close(57), ["-", "-", "x", "x"], 0.3),
    Part(VIBRAPHONE, -18, None, [A, ANSWER, "-", LAST], 0.25, -0.05),
    Part(FLUTE, -19, None, ["-", "-", B, LAST_LOW], 0.35, 0.1),
    Part(GLOCKENSPIEL, -27, close(74), ["-", "-", "---1---2", "-"], 0.4, 0.4),
]
