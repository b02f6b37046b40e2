"""The woods in their valentine's dress: the same tunes, danced slowly by other instruments."""
from .band import (CHOIR, CLAP, DEEP_BASS, DRUMS, FLUTE, GLOCKENSPIEL, HARP, KICK, NYLON_GUITAR, OBOE, PIANO, SHAKER, STICK,
                   STRINGS, TRIANGLE, VIBRAPHONE, Part)
from .score import close, deep
from .woods import A, ANSWER, B, B_LOW, HARMONY, LAST, LAST_LOW, SHARPS  # noqa: F401

TEMPO = 112

BOSSA = "x..x..x.|-x..x.x-"
PARTS = [
    Part(DRUMS, -21, KICK, ["X--xX--x", "X--xX--x", "X---X---", "X--xX--x"], room=0, low=60),
    Part(DRUMS, -25, STICK, ["X--X--X---X--X--", "X--X--X---X--X--", "-", "X--X--X---X--X--"], 0.3, -0.2),
    Part(DRUMS, -27, SHAKER, ["x-xxx-xxx-xxx-xx", "xxXxxxXxxxXxxxXx", "x-x-x-x-", "xxXxxxXxxxXxxxXx"], 0.1, 0.4),
    Part(DRUMS, -27, CLAP, ["-", "-X-X", "-", "-X-X"], 0.4),
    Part(DRUMS, -29, TRIANGLE, ["--X-", "--X-", "X|-", "--X-"], 0.5, -0.4),
    Part(DEEP_BASS, -20, deep(38), ["1..51..5", "1..51..2", "1......5", "1..51..2"], room=0, low=40),
    Part(NYLON_GUITAR, -21, close(57), [BOSSA, BOSSA, "1-2-3-2-", BOSSA], 0.25, 0.3),
    Part(PIANO, -22, close(62), ["x", "x..x....", "x", "x..x...."], 0.3, -0.3),
    Part(HARP, -24, close(66), ["-", "-", "1-2-3-2-1-2-3-2-", "1---2---3---2---"], 0.4, 0.45),
    Part(STRINGS, -23, close(57), ["-", "x", "x", "x"], 0.4),
    Part(CHOIR, -28, close(62), ["-", "-", "x", "x"], 0.5),
    Part(VIBRAPHONE, -18, None, [A, "-", "-", LAST], 0.35, 0.05),
    Part(FLUTE, -18, None, ["-", ANSWER, "-", LAST], 0.35, 0.05),
    Part(OBOE, -19, None, ["-", "-", B, LAST_LOW], 0.35, -0.15),
    Part(GLOCKENSPIEL, -28, None, ["-", "-", B_LOW, "-"], 0.5, 0.35),
]
