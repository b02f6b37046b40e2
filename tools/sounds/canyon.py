"""The violet canyon at dusk: a gallop below a wide, lonely tune. A A' B A", 32 bars in B minor.

The tune leaps by fifths, as one calls across a valley; in the pauses the guitar answers.
"""
from .band import (BANJO, BASS, CLAP, CLEAN_GUITAR, CRASH, DRUMS, HAT, HORN, KICK, LOW_TOM, OCARINA, PAN_FLUTE, SNARE,
                   STEEL_GUITAR, STRINGS, TAMBOURINE, TOM, TRUMPET, Part)
from .score import chords, close, deep

TEMPO = 135
SHARPS = "FC"

RIDE_OUT = "Bm | Bm/A | G | A | Bm | D/F# | "
HARMONY = [chords(RIDE_OUT + "Em7 | F#m"), chords(RIDE_OUT + "Em7 F#m | Bm"),
           chords("G | A | F#m | Bm | G | A | Bm | Bm/A"), chords(RIDE_OUT + "Em7 F#m | Bm A")]

A = "B...f..e|d...B...|B..cd..g|e.....--|B...f..b|a...f...|g...e.d.|c...A..."
ANSWER = "B...f..e|d...B...|B..cd..g|e...c.e.|f...b..a|f...d...|e.g.f.c.|B.....--"
B = "d.....g.|e.....a.|c.....f.|d.......|B...d.g.|c...e.a.|b.......|......--"
B_LOW = "B.....d.|c.....e.|A.....c.|B.......|G...B.d.|A...c.e.|f.......|......--"
LAST = "B...f..e|d...f...|d..gb..g|a...e.a.|f...b..a|f...d.f.|g.e.f.c.|B...A.--"
LAST_LOW = "F...d..B|B...d...|B..dg..d|e...c.e.|d...f..f|d...A.d.|e.B.c.A.|F...E.--"
CALL = "-|-|-|----A.c.|-|-|-|----f.c."
CALL_BACK = "-|-|-|----A.c.|-|-|-|----f.d."

GALLOP = "X-xxX-xxX-xxX-xx"
PARTS = [
    Part(DRUMS, -20, KICK, ["X--xX--x", "X--xX-Xx", "X-------|X--x----", "X--xX-Xx"], room=0, low=90),
    Part(BASS, -19, deep(38), ["1-111-111-111-15", "1-111-111-111-25", "1.......", "1-112-111-112-15"], room=0, low=50, yields=0.3),
    Part(DRUMS, -21, SNARE, ["-X-X|-X-X|-X-X|--X---Xx", "-X-X|-X-X|-X-X|--X--xXX", "-|-|-|-|-X-X|-X-X|XxXxXxXx|XXXXXXXX",
                              "--X---Xx|--X--xXx"]),
    Part(DRUMS, -24, TOM, ["-|-|-|------xx", "-|-|-|-----xxx", "X--x--x-|X--x--xx", "-|-|-|-----xxx"], 0.3, -0.3, 80),
    Part(DRUMS, -25, LOW_TOM, ["X---X---", "X---X---", "X---X-X-", "X---X---"], 0.3, 0.3, 90),
    Part(DRUMS, -26, TAMBOURINE, ["-", "-x-x-x-x", "-", "xxXxxxXxxxXxxxXx"], 0.2, 0.4),
    Part(DRUMS, -27, HAT, ["x-xxx-xxx-xxx-xx", "x-xxx-xxx-xxx-xx", "x-x-x-x-", "x-xxx-xxx-xxx-xx"], 0.1, -0.2),
    Part(DRUMS, -24, CLAP, ["-", "-X-X", "-", "-X-X"], 0.4),
    Part(DRUMS, -24, CRASH, ["X|-|-|-|-|-|-|-", "-", "X|-|-|-|-|-|-|-", "X|-|-|-|X|-|-|-"], 0.3, 0.2),
    Part(STEEL_GUITAR, -22, close(54), [GALLOP, GALLOP, "x", GALLOP], 0.15, 0.35, yields=0.2),
    Part(BANJO, -25, close(62), ["-", "1-231-321-231-32", "-", "1-231-321-231-32"], 0.2, -0.45),
    Part(CLEAN_GUITAR, -22, close(62), ["-", "-", "1-2-3-2-1-2-3-2-", "-"], 0.45, -0.3),
    Part(CLEAN_GUITAR, -21, None, [CALL, CALL_BACK, "-", "-"], 0.5, -0.35),
    Part(STRINGS, -24, close(54), ["-", "x", "x", "x"], 0.3, yields=0.2),
    Part(OCARINA, -18, None, [A, "-", "-", "-"], 0.45, 0.05),
    Part(TRUMPET, -18, None, ["-", ANSWER, "-", LAST], 0.4, 0.05),
    Part(PAN_FLUTE, -18, None, ["-", "-", B, "-"], 0.5, -0.05),
    Part(HORN, -22, None, ["-", "-", B_LOW, LAST_LOW], 0.4, -0.2),
]
