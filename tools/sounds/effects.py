"""The sounds of running, picking up and pressing: short recipes of a few ingredients.

What is touched is a `thud`, air and dust are a `swish`, what is won is a `bell`. Rising pitch says yes, falling no.
"""
import numpy as np

from .synth import RATE, band, filtered, glide, levelled, mixed, room, shaped, tone

SCALE = [587.3, 659.3, 740, 880, 987.8, 1174.7, 1318.5, 1480]  # D E F# A B D E F#: they suit every chord of the music


def thud(start, end, length):
    """A string or a skin; its pitch falls or rises at once."""
    return shaped(np.tanh(1.5 * tone(glide(start, end, length, 0.4), [1, 0.5, 0.3, 0.2, 0.1], 5)), length / 3)


def swish(start, end, length, seed, rise=0.002):
    """Noise around a pitch that glides: slow noise carried by a sine."""
    noise = np.random.default_rng(seed).standard_normal(round(length * RATE))
    slow = filtered(noise, lambda hertz: np.exp(-(3 * hertz / start) ** 2))
    return shaped(slow / slow.std() * tone(glide(start, end, length)), length / 3, rise)


def bell(pitch, fall=0.16):
    """A ring of metal: its overtones are no multiples of the ground tone, and die sooner."""
    return mixed(*(level * shaped(tone(glide(pitch * ratio, pitch * ratio, 0.5)), fall / ratio ** 0.6)
                   for ratio, level in ((1, 1), (2, 0.4), (2.76, 0.4), (5.4, 0.15))))


def clink(pitch):
    """A ring that is picked up: its octave answers at once, so that it shines over the music without being loud."""
    return mixed(bell(pitch, 0.11), (0.03, 0.7 * bell(2 * pitch, 0.1)))


def pluck(pitch, fall=0.12):
    """Soft and round, like the marimba of the music."""
    return shaped(tone(glide(pitch, pitch, 4 * fall), [1, 0.15, 0.05, 0.2], 12), fall, 0.004)


def bubble(pitch):
    """An orb: it slips up into its note."""
    return mixed(shaped(tone(glide(pitch * 0.6, pitch, 0.35, 0.3), [1, 0.3]), 0.09, 0.006), 0.25 * bell(2 * pitch, 0.08))


def chain(voice, steps, gap):
    """Notes of the scale after one another; negative ones lie an octave below, from the top down."""
    pitches = [SCALE[step] if step >= 0 else SCALE[step % 5] / 2 for step in steps]
    return mixed(*((gap * i, voice(pitch)) for i, pitch in enumerate(pitches)))


def chord(voice, steps):
    return chain(voice, steps, 0.012)


def siren(start, end, length, wobbles, depth):
    """A glide that wobbles so many times on its way."""
    path = glide(start, end, length)
    return shaped(tone(path * (1 + depth * np.sin(np.linspace(0, 2 * np.pi * wobbles, len(path)))), [1, 0.5, 0.35, 0.2, 0.1]),
                  length / 2.5, 0.01)


def ha(pitch, seed):
    """A laugh's syllable: a rough throat behind a mouth that gives 700 to 1300 hertz."""
    throat = tone(glide(pitch * 1.15, pitch * 0.85, 0.17), [1 / (1 + n / 6) for n in range(12)])
    breath = np.random.default_rng(seed).standard_normal(len(throat)) * 0.8
    return shaped(np.pad(filtered(throat + breath, band(700, 1300)), (0, 200)), 0.07, 0.015)


# --- what goes on and on: `seconds` long, and its end joins its beginning ------------------------------------------------

def noise(seconds, low, high, seed):
    sound = filtered(np.random.default_rng(seed).standard_normal(round(seconds * RATE)), band(low, high))
    return sound / sound.std()


def wave(seconds, times):
    """Swings from 0 to 1 and back so many times."""
    return 0.5 - 0.5 * np.cos(np.linspace(0, 2 * np.pi * times, round(seconds * RATE), endpoint=False))


def hum(seconds, pitch, colour):
    """A steady tone, tuned so that whole waves fit."""
    pitch = round(pitch * seconds) / seconds
    return tone(np.full(round(seconds * RATE), pitch), colour)


def ring_of(seconds, *sounds):
    """Sounds that last past the end are heard at the beginning."""
    whole = np.zeros(round(seconds * RATE))
    for wait, sound in sounds:
        np.add.at(whole, (round(wait * RATE) + np.arange(len(sound))) % len(whole), sound)
    return whole


LOOPS = {
    "grind_loop": lambda: noise(1.5, 1400, 2600, 1) * (0.5 + 0.5 * wave(1.5, 21)) + 0.5 * noise(1.5, 500, 900, 2)
    + 0.5 * hum(1.5, 1174.7, [1, 0, 0.3]) * wave(1.5, 21),
    "beam_loop": lambda: hum(2, 293.7, [1, 0.6, 0.4, 0.3, 0.2]) * (0.6 + 0.4 * wave(2, 12))
    + 0.5 * hum(2, 440, [1, 0.3]) * wave(2, 5) + 0.25 * noise(2, 900, 2500, 3),
    "lunge_loop": lambda: noise(2, 500, 1800, 4) * (0.6 + 0.4 * wave(2, 7)) + 0.5 * hum(2, 146.8, [1, 0.8, 0.6, 0.5, 0.4])
    * (0.5 + 0.5 * wave(2, 32)),
    "magnet_loop": lambda: hum(1, 220, [1, 0.5, 0.5, 0.2]) * wave(1, 8) + 0.3 * hum(1, 880, [1]) * wave(1, 4),
    "counter_loop": lambda: ring_of(0.5, *((i / 12 + 0.003, (1, 0.7, 0.85)[i % 3] * pluck(SCALE[3], 0.02)) for i in range(6))),
}

# --- what happens once --------------------------------------------------------------------------------------------------
# Name: variations, loudness, share of the room, recipe for number n, whose pitch is `up` times the usual one. What
# comes often is soft. The name is that of a type of CommonAudio, written another way; but see NOT_COMMON.
NOT_COMMON = "ring", "orb"
EFFECTS = {
    "ring": (8, -27.5, 0.25, lambda n, up: clink(SCALE[n])),
    "orb": (8, -27, 0.25, lambda n, up: bubble(SCALE[n])),
    # menus
    "button_positive": (2, -21, 0.1, lambda n, up: mixed(pluck(SCALE[2 + n], 0.05), (0.05, pluck(SCALE[4 + n], 0.09)))),
    "button_negative": (2, -21, 0.1, lambda n, up: mixed(pluck(SCALE[3] * up, 0.05), (0.06, pluck(SCALE[0] * up, 0.1)))),
    "page_open": (2, -25, 0.2, lambda n, up: mixed(swish(900 * up, 3400, 0.3, n, 0.12), (0.12, 0.4 * pluck(SCALE[3])))),
    "page_close": (2, -25, 0.2, lambda n, up: mixed(swish(3000 * up, 800, 0.28, n, 0.05), 0.4 * pluck(SCALE[1]))),
    "swipe_in": (1, -23, 0.3, lambda n, up: mixed(swish(500, 4200, 0.8, n, 0.4), (0.35, swish(3800, 600, 0.7, n + 1, 0.1)))),
    "select": (2, -21, 0.2, lambda n, up: mixed(pluck(SCALE[3] * up), (0.04, 0.4 * bell(SCALE[5] * up, 0.08)))),
    "toggle": (1, -22, 0.1, lambda n, up: mixed(thud(900, 700, 0.06), (0.05, thud(1300, 1200, 0.08)))),
    "counter": (3, -26, 0.1, lambda n, up: pluck(SCALE[3 + n], 0.03)),
    "claim": (2, -20, 0.3, lambda n, up: mixed(chain(bell, [2 + n, 3 + n, 5 + n], 0.07), 0.2 * swish(2000, 5000, 0.25, n, 0.1))),
    "box_open": (1, -19, 0.35, lambda n, up: mixed(
        thud(180, 240, 0.2), (0.1, 0.5 * swish(700, 4500, 0.5, 5, 0.25)), (0.25, chain(bell, [0, 2, 3, 5, 7], 0.06)))),
    "prize": (2, -19, 0.35, lambda n, up: mixed(chain(pluck, [0, 2, 3], 0.09), (0.27, chord(bell, [2 + n, 3 + n, 5 + n])))),
    "purchase": (1, -20, 0.3, lambda n, up: mixed(
        thud(300, 260, 0.08), (0.08, chord(bell, [5, 7])), (0.2, 0.4 * chain(bell, [6, 7, 5, 6, 7], 0.04)))),
    "level_up": (2, -18, 0.35, lambda n, up: mixed(
        *((0.09 * i, thud(SCALE[i + n] / 2, SCALE[i + n] / 2, 0.5)) for i in (0, 2, 3, 5)[n:]),
        *((0.4, 0.5 * thud(pitch / 2, pitch / 2, 1)) for pitch in SCALE[:6:2]), (0.4, 0.4 * bell(SCALE[5], 0.3)))),
    # The coast's motif: a note twice, a leap up.
    "mission_done": (1, -18, 0.35, lambda n, up: mixed(
        chain(pluck, [3, 3], 0.12), (0.24, chord(bell, [5, 2, 0])), (0.24, 0.5 * thud(293.7, 293.7, 0.8)))),
    "unlock": (1, -18, 0.4, lambda n, up: mixed(
        0.5 * swish(500, 5000, 0.9, 8, 0.6), (0.5, chord(bell, [0, 2, 3, 5])), (0.5, 0.6 * thud(293.7, 293.7, 1)))),
    "high_score": (1, -18, 0.4, lambda n, up: mixed(
        chain(pluck, [3, 3, 3, 5], 0.11), (0.44, chain(bell, [4, 5, 6, 7], 0.08)), (0.76, chord(bell, [7, 5, 3])),
        (0.76, 0.6 * thud(293.7, 293.7, 1.2)))),
    # the course of a run
    "countdown": (1, -20, 0.2, lambda n, up: mixed(pluck(SCALE[0], 0.14), 0.4 * thud(293.7, 293.7, 0.2))),
    "go": (1, -20, 0.3, lambda n, up: mixed(chord(pluck, [5, 3, 0]), 0.6 * thud(587.3, 587.3, 0.5), 0.3 * bell(SCALE[7], 0.25))),
    "pause": (1, -21, 0.2, lambda n, up: chain(pluck, [4, 2, 0], 0.07)),
    "resume": (1, -21, 0.2, lambda n, up: chain(pluck, [0, 2, 4], 0.07)),
    "rings_banked": (1, -19, 0.35, lambda n, up: mixed(chain(bell, [0, 1, 2, 3, 4, 5, 6, 7], 0.05), (0.4, chord(bell, [5, 7])))),
    "tunnel": (1, -20, 0.6, lambda n, up: mixed(swish(1800, 350, 1, 3, 0.2), 0.6 * thud(160, 90, 0.6))),
    "combo_up": (1, -20, 0.3, lambda n, up: mixed(chain(pluck, [0, 3], 0.06), (0.12, bell(SCALE[5], 0.14)))),
    "combo_lost": (1, -22, 0.3, lambda n, up: mixed(thud(440, 415, 0.18), (0.13, thud(349, 300, 0.35)))),
    "power_up": (2, -19, 0.3, lambda n, up: mixed(
        siren(300 * up, 1200 * up, 0.4, 0, 0), (0.22, chain(bell, [3 + n, 5 + n], 0.06)))),
    "death": (2, -18, 0.35, lambda n, up: mixed(
        thud(240, 60, 0.4), swish(3000, 500, 0.4, n), (0.12, 0.7 * siren(620 * up, 160, 0.9, 4, 0.08)))),
    "revive": (1, -18, 0.4, lambda n, up: mixed(
        siren(200, 900, 0.7, 6, 0.05), 0.5 * swish(600, 4500, 0.8, 2, 0.5), (0.35, chain(bell, [0, 3, 5, 7], 0.07)))),
    # the runner
    "jump": (3, -23, 0.2, lambda n, up: mixed(thud(260 * up, 660 * up, 0.28), 0.5 * swish(1500, 5000, 0.28, n, 0.06))),
    "land": (3, -24, 0.15, lambda n, up: mixed(thud(260 * up, 80, 0.2), 0.6 * swish(3500 * up, 900, 0.2, n))),
    # Quick and always there: it gives the run its rhythm, and may only be missed when it is gone.
    "step": (4, -31, 0.1, lambda n, up: mixed(thud((250, 215, 240, 205)[n], 110, 0.07), 0.5 * swish(2300 * up, 1200, 0.07, n))),
    "lane_change": (3, -26, 0.15, lambda n, up: swish(1400 * up, 3200 * up, 0.2, n, 0.06)),
    "roll": (2, -23, 0.15, lambda n, up: mixed(
        *((0.12 * i, (1 - 0.2 * i) * swish(1300 * up, 3800 * up, 0.22, 3 * n + i, 0.07)) for i in range(3)))),
    "slam": (3, -18, 0.3, lambda n, up: mixed(
        thud(340 * up, 55, 0.45), 0.7 * swish(2600 * up, 400, 0.45, n), (0.02, 0.4 * thud(900 * up, 200, 0.15)))),
    "lunge": (2, -18, 0.3, lambda n, up: mixed(
        siren(140 * up, 560 * up, 0.7, 9, 0.04), 0.8 * swish(700, 4800, 0.7, n, 0.15), 0.6 * thud(300, 90, 0.3))),
    "lunge_ready": (1, -20, 0.3, lambda n, up: chain(bubble, [3, 5, 7], 0.08)),
    "spring": (2, -20, 0.2, lambda n, up: shaped(tone(
        glide(170 * up, 560 * up, 0.45) * (1 + 0.14 * np.sin(np.arange(19845) / 370)), [1, 0.6, 0.4, 0.3, 0.2]), 0.2)),
    "lunge_pad": (2, -20, 0.25, lambda n, up: mixed(siren(330 * up, 1320 * up, 0.3, 5, 0.06), 0.6 * swish(1200, 5200, 0.4, n, 0.05))),
    "hoop": (2, -20, 0.35, lambda n, up: mixed(0.6 * swish(1000, 3500, 0.35, n, 0.1), chord(bell, [3 + n, 5 + n]))),
    "near_miss": (3, -20, 0.2, lambda n, up: mixed(swish(4200 * up, 1100 * up, 0.35, n, 0.07), (0.08, 0.35 * pluck(SCALE[5])))),
    "stumble": (2, -20, 0.2, lambda n, up: mixed(
        thud(300 * up, 110, 0.18), (0.1, thud(240 * up, 80, 0.2)), 0.5 * swish(2600, 900, 0.25, n))),
    "whip": (2, -20, 0.3, lambda n, up: mixed(swish(800, 5000, 0.22, n, 0.16), (0.16, 0.7 * thud(2200 * up, 400, 0.1)),
                                              (0.16, 0.6 * siren(300, 450, 0.3, 6, 0.05)))),
    "ring_loss": (2, -18, 0.25, lambda n, up: mixed(
        *((0.05 * i, (1 - 0.08 * i) * bell(SCALE[(7 - i + i % 2 * (n + 2)) % 8], 0.09)) for i in range(8)))),
    "magnet": (1, -20, 0.25, lambda n, up: mixed(siren(180, 520, 0.6, 10, 0.1), (0.3, 0.4 * bell(SCALE[3])))),
    "shield": (1, -20, 0.35, lambda n, up: mixed(chain(lambda pitch: bell(2 * pitch, 0.2), [0, 2, 3], 0.07), 0.6 * siren(290, 590, 0.5, 2, 0.02))),
    "shield_break": (1, -19, 0.35, lambda n, up: mixed(
        0.7 * swish(5200, 1800, 0.35, 4), *((0.04 * i, 0.5 * bell(pitch, 0.05)) for i, pitch in enumerate((2900, 2300, 2600, 1900, 1500))),
        0.7 * thud(300, 120, 0.25))),
    "double_score": (1, -20, 0.3, lambda n, up: mixed(chord(bell, [0, 3]), (0.14, chord(bell, [3, 5])))),
    # whom he meets
    "smash": (3, -19, 0.3, lambda n, up: mixed(
        thud(320, 60, 0.25), swish(4200 * up, 900, 0.35, n), (0.09, 0.4 * thud(1900 * up, 250, 0.25)),
        *(0.3 * thud(pitch * up, pitch * up, 0.3) for pitch in (467, 743, 1130, 1710)))),
    "break": (3, -20, 0.25, lambda n, up: mixed(
        thud(240 * up, 70, 0.25), *((0.03 * i, 0.6 * thud(pitch * up, pitch * 0.7, 0.1)) for i, pitch in enumerate((520, 830, 610, 950))),
        0.8 * swish(2400 * up, 700, 0.35, n))),
    "mine_fire": (2, -20, 0.25, lambda n, up: mixed(thud(120 * up, 420 * up, 0.25), 0.6 * swish(900, 2600, 0.3, n, 0.03))),
    "explosion": (2, -18, 0.4, lambda n, up: mixed(
        thud(260 * up, 60, 0.7), swish(1500 * up, 250, 0.9, n), 0.6 * swish(4200, 900, 0.4, n + 4))),
    "boss_hit": (2, -18, 0.3, lambda n, up: mixed(
        thud(380 * up, 90, 0.35), *(0.5 * thud(pitch * up, pitch * up, 0.6) for pitch in (311, 466, 709, 1163)), 0.5 * swish(3600, 1200, 0.3, n))),
    "boss_laugh": (1, -18, 0.35, lambda n, up: mixed(
        *((0.2 * i, (1 - 0.08 * i) * ha(pitch, i)) for i, pitch in enumerate((233, 220, 207, 196, 175))))),
}


def effect(name, n):
    """As loud as its recipe says where it is loudest."""
    _, level, share, recipe = EFFECTS[name]
    sound = np.pad(recipe(n, (1, 1.06, 0.95)[n % 3]), (0, RATE // 4))
    return levelled(shaped(sound + share * room(sound, 0.35), np.inf, 0.001, 0.15), level, loudest=True)


def loop(name):
    return levelled(LOOPS[name](), -25, loudest=True)
