"""The snowy woods: tiptoe, sleigh bells, and a C sharp above G that makes it glitter. A A' B A", 32 bars."""
from .band import (BASSOON, CELESTA, CLARINET, DRUMS, FLUTE, GLOCKENSPIEL, HARP, KICK, MUSIC_BOX, PLUCKED_STRINGS, SHAKER,
                   SLEIGH_BELL, SNARE, SOFT_BASS, STICK, STRINGS, TAMBOURINE, TRIANGLE, Part)
from .score import chords, close, deep

TEMPO = 126
SHARPS = "FC"

TIPTOE = "G | A/G | Bm/F# | A | Em7 | F#m7 | "
HARMONY = [chords(TIPTOE + "Bm | A"), chords(TIPTOE + "G A | G"),
           chords("Em7 | G | D/F# | A | Em7 | G | A | A"), chords(TIPTOE + "G A | G D/F#")]

# A hop on one note, then up: each bar climbs a step above the one before.
A = "d.dB...c|e.ec...d|f.fd...e|a...e.c.|g.ge...f|a.af...e|f.d.B.d.|c.e.A.--"
ANSWER = "d.dB...c|e.ec...d|f.fd...e|a...e.c.|g.ge...f|a.af...e|d.g.e.c.|d.B.G.--"
B = "B.....G.|d.....B.|A.....F.|e...c...|B.....e.|d.....g.|e...c...|e......."
B_LOW = "G.....E.|B.....G.|F.....D.|c...A...|G.....B.|B.....d.|c...A...|c......."
LAST = "d.dB...c|e.ec...d|f.fd...e|a...e.c.|g.ge...f|a.af...e|d.g.e.a.|g.d.f.a."
LAST_LOW = "B.BG...A|c.cA...B|d.dB...c|e...c.A.|e.eB...d|c.cA...c|B.d.c.e.|d.B.d.f."

SLEIGH = "X-x-X-x-X-x-X-x-"
PARTS = [
    Part(DRUMS, -21, KICK, ["X---X---", "X--xX---", "X-------", "X--xX--x"], room=0, low=60),
    Part(DRUMS, -25, SLEIGH_BELL, [SLEIGH, SLEIGH, "X-x-", "XxxxXxxxXxxxXxxx"], 0.2, 0.25),
    Part(DRUMS, -25, STICK, ["--X---X-", "--X---X-", "-", "--X---X-"], 0.3, -0.2),
    Part(DRUMS, -24, SNARE, ["-", "-|-|-|------xx", "-|-|-|-|-|-|x-x-x-x-|xxxxXXXX", "-X-X|-X-X|-X-X|--X--xXx"], 0.3),
    Part(DRUMS, -28, TAMBOURINE, ["-", "-", "-", "-x-x-x-x"], 0.2, 0.4),
    Part(DRUMS, -28, SHAKER, ["-", "x-xxx-xxx-xxx-xx", "-", "x-xxx-xxx-xxx-xx"], 0.1, -0.4),
    Part(DRUMS, -28, TRIANGLE, ["X|-|-|-", "X|-|-|-", "X|-", "X|-|-|-"], 0.5, 0.4),
    Part(SOFT_BASS, -20, deep(38), ["1-------5-------", "1---5-1-5---1-2-", "1......5", "1---2-1-5---1-25"], room=0, low=40),
    Part(BASSOON, -22, deep(50), ["1---5---", "1-1-5-1-", "-", "1-1-5-1-"], 0.3, 0.25),
    Part(PLUCKED_STRINGS, -20, close(59), ["--x---x-", "--x---x-", "-", "--x---xx"], 0.35, -0.3),
    Part(HARP, -23, close(62), ["-", "-", "1-2-3-2-1-2-3-2-", "-"], 0.4, 0.35),
    Part(STRINGS, -25, close(57), ["-", "x", "x", "x"], 0.4),
    Part(CELESTA, -18, None, [A, ANSWER, "-", LAST], 0.35, 0.05),
    Part(MUSIC_BOX, -25, close(74), ["-", "1-3-2-3-", "---1---2---3---2", "1-3-2-3-"], 0.4, -0.5),
    Part(FLUTE, -20, None, ["-", ANSWER, "-", LAST], 0.35, -0.1),
    Part(CLARINET, -18, None, ["-", "-", B, LAST_LOW], 0.35, -0.1),
    Part(GLOCKENSPIEL, -27, None, ["-", "-", B_LOW, LAST], 0.5, 0.3),
]
