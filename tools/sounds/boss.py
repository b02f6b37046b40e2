"""Vorbald: a villain's march with a swagger, who trips over his own half tones. A A' B A", 32 bars in B minor."""
from .band import (BRASS, CLAP, COWBELL, CRASH, DRUMS, HAT, KICK, LOW_TOM, PICCOLO, PICKED_BASS, ROUGH_GUITAR, SAW, SNARE,
                   STRINGS, TROMBONE, TRUMPET, TUBA, XYLOPHONE, Part)
from .score import chords, close, deep, power

TEMPO = 150
SHARPS = "FC"

MARCH = "Bm | Bm | G | F#m | Bm | Bm | "
HARMONY = [chords(MARCH + "Em | F#"), chords(MARCH + "Em F# | Bm"),
           chords("G | A | Bm | Bm | G | A | Em | F#"), chords(MARCH + "Em F# | Bm F#")]

# Down by half tones, then the fist on the table.
A = "f.=f.e.d.|B.B.B.--|d.cd..g.|f...c.--|f.=f.e.d.|B.d.f.--|g.ge..b.|^a...f.--"
A_LOW = "D.D.C.B,.|F.F.F.--|B.AB..d.|c...A.--|D.D.C.B,.|F.B.d.--|B.BG..e.|c...^A.--"
ANSWER = "f.=f.e.d.|B.B.B.--|d.cd..g.|f...c.--|f.=f.e.d.|B.d.f.b.|g.e.^a.f.|b.b.b.--"
ANSWER_LOW = "D.D.C.B,.|F.F.F.--|B.AB..d.|c...A.--|D.D.C.B,.|F.B.d.f.|B.G.f.^A.|d.f.f.--"
B = "b.....g.|a.....e.|f.......|d...f...|b.....g.|a.....c'.|b...g...|^a......."
B_LOW = "g.....d.|e.....c.|d.......|B...d...|g.....d.|e.....a.|g...e...|f......."
LAST = "f.=f.e.d.|B.B.B.--|d.cd..g.|f...c.--|f.=f.e.d.|B.d.f.b.|g.e.^a.f.|b.b.^a.f."
LAST_LOW = "D.D.C.B,.|F.F.F.--|B.AB..d.|c...A.--|D.D.C.B,.|F.B.d.f.|B.G.f.^A.|d.d.c.^A."
LAUGH = "-|------------b^a=af|-|-|-|------------b^a=af|-|-"

STOMP = "X-X-X-XX|X-X-X-X-"
PARTS = [
    Part(DRUMS, -20, KICK, [STOMP, STOMP, "X--xX--x", "X-X-X-XX|X-XXX-XX"], room=0, low=110),
    Part(PICKED_BASS, -19, deep(38), ["1-1-1-15|1-1-5-1-", "1-1-1-15|1-1-5-12", "11111111", "1-111-111-111-15"], room=0, low=70, yields=0.2),
    Part(DRUMS, -20, SNARE, ["--X---X-", "--X---Xx|--X--xXX", "-X-X|-X-X|-X-X|--X---XX|-X-X|-X-X|XxXxXxXx|XXXXXXXX",
                              "--X---Xx|--X--xXX"]),
    Part(DRUMS, -25, LOW_TOM, ["X---X-xx", "X---X-xx", "-", "X---X-xx"], 0.3, 0.3, 90),
    Part(DRUMS, -27, HAT, ["x-x-x-x-", "xxxxxxxx", "xxxxxxxx", "xxxxxxxxxxxxxxxx"], 0.1, -0.3),
    Part(DRUMS, -28, COWBELL, ["-", "X-X-X-X-", "-", "X-X-X-X-"], 0.2, 0.35),
    Part(DRUMS, -25, CLAP, ["-", "-", "-X-X", "-X-X"], 0.4),
    Part(DRUMS, -24, CRASH, ["X|-|-|-|-|-|-|-", "X|-|-|-|-|-|-|-", "X|-|-|-|X|-|-|-", "X|-|-|-|X|-|-|-"], 0.3, 0.2),
    Part(ROUGH_GUITAR, -23, power(47), ["x-x-x-xx|x-x-x-x-", "x-x-x-xx|x-x-x-x-", "x", "x-x-x-xx|x-x-x-x-"], 0.1, 0.35),
    Part(TUBA, -23, deep(38), ["1---5---", "1---5---", "-", "1---5---"], 0.3, -0.1, 60),
    Part(STRINGS, -24, close(59), ["-", "x-x-x-x-", "xxxxxxxx", "xxxxxxxx"], 0.3, -0.3),
    Part(TROMBONE, -18, None, [A, "-", "-", "-"], 0.3, 0.05),
    Part(TRUMPET, -18, None, ["-", ANSWER, B, LAST], 0.3, 0.05),
    Part(BRASS, -22, None, [A_LOW, ANSWER_LOW, B_LOW, LAST_LOW], 0.3, -0.15),
    Part(SAW, -25, None, ["-", "-", B, LAST], 0.3, 0.3),
    Part(XYLOPHONE, -23, None, [LAUGH, LAUGH, "-", "-"], 0.3, -0.35),
    Part(PICCOLO, -27, None, ["-", "-", "-", LAST], 0.4, 0.3),
]
