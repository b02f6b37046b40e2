#!/usr/bin/env python3
"""Writes the catalogue of companions: content/scenes/s_sprites.json.

    tools/make_companions.py [--check]

One line a companion. Its abilities' names and texts are SPRITE_NAME_… and SPRITE_ABILITY_… in content/texts; its pictures
are drawn by tools/make_pictures.py. Companions are known by name and id in profiles and on the server: never change or
reuse either. To take one out of the game, give it enabled=False."""
import json

from make_progress import EVOLVED
from output import finish

LEVELS = 15


def grow(first, last, digits=2):
    """A value for each level."""
    return [round(first + (last - first) * level / (LEVELS - 1), digits) for level in range(LEVELS)]


# How a value is told: the text that says it, and the number in that text.
def percent(value):
    return "LABEL_PROGRESS_PERCENTAGE", f"{value * 100:.0f}"


def points(value):
    return "LABEL_PROGRESS_PERCENTAGE", f"{value:g}"


def seconds(value):
    return "LABEL_SPRITE_COUNTDOWN_S", f"{value:g}"


def times(value):
    return "LABEL_PRIZE_MULTIPLIER", f"{value:g}"


def plus(value):
    return "TEXT_PLUS", f"{value:g}"


def faster(value):
    return "LABEL_PROGRESS_PERCENTAGE", f"{(value - 1) * 100:.0f}"


def sections(value):
    return "TEXT_METRES", f"{value * 21.4:.0f}"  # of the beam's track, which the runner passes faster than it counts


def count(value):
    return "None", str(value)


# Text key: id, ability, values for each level, how a value is told, primary colour, secondary colour.
DURABLE = {
    "BANK_DROPPED_RINGS": (1, "BankDroppedRingsBehaviour", grow(0.16, 1), percent, "#d9894f", "#ffe08a"),
    "GRAPNEL_DURATION": (2, "GrapnelDurationBehaviour", [1 + level for level in range(LEVELS)], sections,
                         "#58c7c0", "#e8fff8"),
    "GRAPNEL_FREQUENCY": (3, "GrapnelChanceBehaviour", [5 + level for level in range(LEVELS)], points, "#3f9fb5", "#ffd36b"),
    "LUNGE_DURATION": (4, "LungeDurationBehaviour", grow(0.5, 1.9, 1), seconds, "#8fd8ff", "#ffffff"),
    "LUNGE_FILL": (5, "LungeBarFillBehaviour", grow(1.1, 1.8), faster, "#ff9052", "#fff1c9"),
    "MAGNET_DURATION": (6, "RingMagnetDurationBehaviour", grow(2, 30, 0), seconds, "#b9d63e", "#f2f2f7"),
    "MAGNET_FREQUENCY": (7, "RingMagnetChanceBehaviour", grow(5, 19, 0), points, "#f0559c", "#ffe3f1"),
    "MULTIPLIER_DURATION": (8, "TwoTimesMultiplierDurationBehaviour", grow(1, 15, 0), seconds, "#a77bf3", "#fff07a"),
    "MULTIPLIER_FREQUENCY": (9, "TwoTimesMultiplierChanceBehaviour", grow(5, 19, 0), points, "#7d7bf5", "#c9f7ff"),
    "SHIELD_DURATION": (10, "ShieldDurationBehaviour", grow(2, 23, 1), seconds, "#63b95b", "#d7f2a0"),
    "SHIELD_FREQUENCY": (11, "ShieldChanceBehaviour", grow(5, 19, 0), points, "#b98548", "#9fdd7a"),
}
# Text key: id, rank, ability, value, how it is told, colours. What has no value has an empty text.
CONSUMABLE = {
    "BANK_DROPPED_RINGS_10": (20, 0, "BankDroppedRingsBehaviour", 0.1, percent, "#e0a061", "#fff0b0"),
    "BANK_DROPPED_RINGS_30": (21, 1, "BankDroppedRingsBehaviour", 0.3, percent, "#b0623f", "#ffd25c"),
    "COMBO_WINDOW_1S": (22, 0, "ComboWindowBehaviour", 1, seconds, "#7fd0f0", "#fdfdfd"),
    "COMBO_WINDOW_2S": (23, 1, "ComboWindowBehaviour", 2, seconds, "#4f8fe0", "#fdf3c0"),
    "COMBO_WINDOW_3S": (24, 2, "ComboWindowBehaviour", 3, seconds, "#7a4fc9", "#ffc94f"),
    "DOUBLE_RINGS": (25, 0, "RingMultiplierBehaviour", 2, times, "#ffcf4a", "#fff6cf"),
    "TRIPLE_RINGS": (26, 1, "RingMultiplierBehaviour", 3, times, "#ffab3d", "#e6fbff"),
    "QUAD_RINGS": (27, 2, "RingMultiplierBehaviour", 4, times, "#ff7f3f", "#fff38a"),
    "EXTRA_REVIVE": (28, 0, "FreeReviveBehaviour", 1, count, "#8be36f", "#f7ffe0"),
    "EXTRA_REVIVE_X2": (29, 1, "FreeReviveBehaviour", 2, count, "#35c98f", "#fff0a8"),
    "EXTRA_REVIVE_X3": (30, 2, "FreeReviveBehaviour", 3, count, "#ff5a3c", "#ffd23c"),
    "HEADSTART_DURATION": (31, 0, "HeadStartBehaviour", None, None, "#ffe14d", "#ff9b3d"),
    "INCREASE_GLOBAL_MULTIPLIER_1": (32, 0, "GlobalMultiplierBehaviour", 0.5, plus, "#6fc3ff", "#ffffff"),
    "INCREASE_GLOBAL_MULTIPLIER_2": (33, 1, "GlobalMultiplierBehaviour", 1, plus, "#5577ee", "#c6f5ff"),
    "INCREASE_GLOBAL_MULTIPLIER_3": (34, 2, "GlobalMultiplierBehaviour", 1.5, plus, "#a0563f", "#ffcf70"),
    "MAX_POWERUP_FREQ": (35, 1, "IncreasePowerupChancesMax", None, None, "#ff8fb7", "#8fe3ff"),
    # Only event runs have a boss.
    "BOSS_DOUBLER": (36, 1, "BossDamageMultiplier", 2, times, "#c94f4f", "#ffe0a0"),
}
DISABLED = {"BOSS_DOUBLER"}
TUTORIAL = {"MAGNET_DURATION", "DOUBLE_RINGS"}
RARE = {"EXTRA_REVIVE": 0.5, "HEADSTART_DURATION": 0.7}  # weights among their kind; 1 for all others
RANK_COSTS = [500, 1500, 4000]  # gold rings
TEEN_RECIPE = [{"m_type": "Consumable", "m_level": 0}, {"m_type": "Durable", "m_level": 1}]  # whom an evolution takes
DURABLE_COST = 15               # garnet rings


def name_of(key):
    """MAGNET_DURATION: MagnetDuration."""
    return "".join(part.capitalize() for part in key.split("_"))


def sprite(kind, key, id, colours, **more):
    component = {"type": kind, "m_uniqueId": id, "m_sortWeighting": id, "m_effectTemplate": "companions/Companion",
                 "m_primaryColour": colours[0], "m_secondaryColour": colours[1],
                 "NameStringIdentifier": f"SPRITE_NAME_{key}", "AbilityStringIdentifier": f"SPRITE_ABILITY_{key}"}
    if key in DISABLED:
        component["m_isEnabledInGame"] = False
    if key in TUTORIAL:
        component["m_IsFTUESprite"] = True
    if key in RARE:
        component["DropRate"] = RARE[key]
    return component | more


def durable(key, id, ability, values, tell, *colours):
    texts, numbers = zip(*map(tell, values))
    pictures = {f"m_{size}Image{age}": f"UI/companions/{name_of(key)}{age}"
                for size in ("display", "button") for age in ("Child", "Teen", "Adult")}
    return {"name": name_of(key), "components": [
        sprite("DurableSprite", key, id, colours, m_cost=DURABLE_COST, m_costGarnetRings=True, m_firstEvolveAwardedXP=EVOLVED[0],
               m_secondEvolveAwardedXP=EVOLVED[1], m_maxLevelAwardedXP=EVOLVED[2], m_teenEvolveRecipe=TEEN_RECIPE, **pictures),
        {"type": ability, "m_behaviourValues": {"m_durableLevelFactors": values, "m_consumableFactor": values[0]}},
        {"type": "SpriteUIData", "m_effectText": texts[0], "m_durableEffectStrings": numbers}]}


def consumable(key, id, rank, ability, value, tell, *colours):
    behaviour = {"type": ability}
    if ability == "FreeReviveBehaviour":
        behaviour["m_numRevives"] = value
    elif value is not None:
        behaviour["m_behaviourValues"] = {"m_durableLevelFactors": [value] * LEVELS, "m_consumableFactor": value}
    picture = f"UI/companions/{name_of(key)}"
    parts = [sprite("ConsumableSprite", key, id, colours, m_SpriteRank=rank, m_cost=RANK_COSTS[rank],
                    m_displayImage=picture, m_buttonImage=picture), behaviour]
    if tell:
        text, number = tell(value)
        parts.append({"type": "SpriteUIData", "m_effectText": text, "m_consumableEffectString": number})
    return {"name": name_of(key), "components": parts}


def scene():
    companions = [durable(key, *line) for key, line in DURABLE.items()]
    companions += [consumable(key, *line) for key, line in CONSUMABLE.items()]
    ids = [child["components"][0]["m_uniqueId"] for child in companions]
    assert len(set(ids)) == len(ids), "two companions have one id"
    return {"note": "Written by tools/make_companions.py", "objects": [
        {"name": "SpriteDatabase", "components": [
            {"type": "SpriteDatabase"},
            {"type": "SpriteSellPrices", "m_durableSellPrices": [100 + 100 * level for level in range(LEVELS)],
             "m_consumableSellPrices": [50, 150, 400]}], "children": companions},
        {"name": "SpriteInventory", "components": [
            {"type": "SpriteInventory", "m_DurableSpriteLevelProbabilities": [85, 12, 3] + [0] * (LEVELS - 3)},
            {"type": "SpriteDropManager", "m_priceThresholdsInMinutes": [0, 2, 5]}]}]}


finish({"scenes/s_sprites.json": json.dumps(scene(), indent=1, ensure_ascii=False) + "\n"})
