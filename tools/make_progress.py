#!/usr/bin/env python3
"""Writes what a player works towards: missions, the ladder of levels, features, and the characters' abilities.

    tools/make_progress.py            # writes content/scenes/s_missions.json and content/resources/run/Abilities.template.json
    tools/make_progress.py --check    # only tells whether they are what it makes
    tools/make_progress.py --table    # prints missions and levels, with the runs and days that they take

docs/progress.md tells the arithmetic. Every number of it stands here, once.
"""
import math
import re
import sys

from mission_pictures import picture_of
from output import ROOT, finish, layout

# --- the balance -----------------------------------------------------------------------------------------------------

RUNS_A_DAY = 10
XP_FOR_A_RUN = 120       # for each run that a mission takes; two missions go on at a time
GARNETS_FOR_A_RUN = 4    # the same, of a mission that pays garnet rings
LEVELS = 51              # the first one is there from the start
FIRST_LEVEL, LAST_LEVEL = 250, 6000  # experience that the second and the last level take
EVOLVED = (300, 800, 2500)  # experience for a character or companion that evolves, evolves again, reaches his last level
ONE_RUN = (0.4, 1.3)     # the share of a usual run that the first and the last mission of a chain ask for in one run
MANY_RUNS = (1.5, 6)     # the same for missions over several runs: so many usual runs
ABILITY_LEVELS = 15      # an ability's factor on the first of them stands in CHARACTERS
# What each level adds, by what the ability counts: robots and combos make up less of a score than metres.
ABILITY_STEP = {"DistanceCovered": 0.1, "Combo": 0.2, "EnemiesDestroyed": 0.2}

# Criterion: its kind, what is counted, and what a usual run brings of it: about what somebody brings home who sees and
# swipes like a person, in runs of two minutes (tests/game/career.h plays them). Of robots, near misses
# and combos somebody who is asked for them brings somewhat more.
CRITERIA = {
    "distance": ("CriteriaDistance", "DistanceRun_Run", 2500),
    "collect_rings": ("CriteriaCollectRings", "RingsCollected_Run", 450),
    "bank_rings": ("CriteriaBankRings", "RingsBanked_Run", 350),
    "score": ("CriteriaScore", None, 19000),
    "enemies": ("CriteriaDestroyEnemy", "EnemiesDestroyed_Run", 3),
    "bees": ("CriteriaDestroyBee", "BeeDestroyed_Run", 0.2),
    "crabs": ("CriteriaDestroyCrab", "CrabDestroyed_Run", 2),
    "rolliks": ("CriteriaDestroyRollik", "RollikDestroyed_Run", 0.2),
    "lunges": ("CriteriaUseLunge", "UsedLunge_Run", 3),
    "lunge_distance": ("CriteriaLungeDistance", "LungeDistance_Run", 500),
    "revives": ("CriteriaUseRevive", "UsedRevive_Run", 0.5),
    "lanes": ("CriteriaChangeLanes", "ChangedLane_Run", 22),
    "swaps": ("CriteriaSwapCharacters", "SwappedCharacters_Run", 1),
    "sprites": ("CriteriaUseSprite", "UsedSprite_Run", 1.5),
    "consumable_sprites": ("CriteriaUseConsumableSprite", "UsedConsumableSprite_Run", 0.3),
    "durable_sprites": ("CriteriaUseDurableSprite", "UsedDurableSprite_Run", 1.5),
    "jumps": ("CriteriaJump", "JumpedInTheAir_Run", 9),
    "jump_obstacles": ("CriteriaJumpObstacle", "JumpedObstacle_Run", 4),
    "jump_enemies": ("CriteriaJumpEnemy", "JumpedEnemy_Run", 2),
    "rolls": ("CriteriaRoll", "UsedRoll_Run", 2.5),
    "roll_distance": ("CriteriaRollDistance", "RollDistance_Run", 90),
    "drop_rings": ("CriteriaDropRings", "DroppedRings_Run", 3),
    "springs": ("CriteriaUsedSpring", "UsedSpring_Run", 2),
    "orbs": ("CriteriaCollectOrbs", "OrbsCollected_Run", 70),
    "powerups": ("CriteriaUsedPowerup", "CollectedPowerup_Run", 2),
    "lungepads": ("CriteriaUsedLungepad", "UsedLungepad_Run", 1.7),
    "hoops": ("CriteriaEnteredHoop", "EnteredHoop_Run", 0.8),
    "combo": ("CriteriaComboLength", None, 2.4),
    "grapnels": ("CriteriaUseGrapnel", "UsedGrapnel_Run", 0.5),
    "grapnel_distance": ("CriteriaGrapnelDistance", "GrapnelDistance_Run", 60),
    "rail_distance": ("CriteriaRailDistance", "RailGrindDistance_Run", 280),
    "near_misses": ("CriteriaNearMiss", "NearMiss_Run", 0.5),
    "lunge_smashes": ("CriteriaSmashObjectsDuringLunge", "SmashedObjectsDuringLunge_Run", 2),
    "magnets": ("CriteriaUseMagnet", "CollectedMagnet_Run", 0.5),
    "doublers": ("CriteriaUseX2Multiplier", "CollectedScoreDoubler_Run", 0.5),
    "shields": ("CriteriaUseShield", "CollectedShield_Run", 0.4),
    "magnet_rings": ("CriteriaCollectRingsWithMagnet", "RingsCollectedWithMagnet_Run", 120),
    "no_damage": ("CriteriaAvoidDamageDistance", "DamageAvoidedDistance_Run", 1000),
    "evolved_sprites": ("CriteriaUseEvolvedSprite", "UsedEvolvedSprite_Run", 0.8),
    "combo_sum": ("CriteriaAccumulateCombo", "ComboAccumulation_Run", 9),
    "mines": ("CriteriaDestroyMines", "MinesDestroyed_Run", 0.1),
    "character_level": ("CriteriaCharacterLevel", None, 1),
    "vorbald": ("CriteriaHitVorbald", "VorbaldHit_Run", 0),
}

# --- missions --------------------------------------------------------------------------------------------------------
# "TEXT criterion", in the order in which they come. Texts that say "in one run" make missions of one run; behind a | stands
# a condition: another criterion that must stay at a value (=), or must have reached it (>).

CHAIN_A = """
RUN_DISTANCE distance                       USE_POWERUP_SINGLE powerups
ROLLING rolls                               RUN_DISTANCE_SINGLE_RUN distance
JUMP_OBSTACLES jump_obstacles               CHANGE_LANES_SINGLE_RUN lanes
SINGLE_LUNGE lunges                         JUMPING_SINGLE_RUN jumps
SPRITE_FTUE sprites                         JUMP_ON_SPRINGS springs
SCORE_SINGLE_RUN score                      ROLLING_DISTANCE roll_distance
SWAP_CHARACTERS swaps                       RUN_STAY_IN_LANE distance|lanes=0
USE_LUNGEPADS lungepads                     RUN_DISTANCE_WITH_SPRITE distance|sprites>1
NEAR_MISS_SINGLE_RUN near_misses            DISTANCE_SINGLE_RUN distance
GRAPNEL_DISTANCE grapnel_distance           USE_SPRITES sprites
ROLL_SINGLE_RUN rolls                       RAIL_GRIND_DISTANCE rail_distance
RUN_DISTANCE_UPGRADED_CHAR distance|character_level>2  JUMPING_OBSTACLES_SINGLE_RUN jump_obstacles
AVOID_DAMAGE_DISTANCE_SINGLE_RUN no_damage  LUNGE_DISTANCE lunge_distance
USE_GRAPNEL grapnels                        USE_LUNGE_SINGLE_RUN lunges
JUMP_ENEMY jump_enemies                     SCORE_POINTS_WITH_SPRITE score|sprites>1
JUMPING jumps                               USE_DURABLE_SPRITES durable_sprites
LUNGE_DISTANCE_WITH_SPRITE lunge_distance|sprites>1  ROLLING_SINGLE_RUN roll_distance
CHANGE_LANES lanes                          GRAPNEL_DISTANCE_WITH_SPRITE grapnel_distance|sprites>1
JUMP_ON_SPRINGS_SINGLE_RUN springs          NEAR_MISS near_misses
USE_LUNGEPADS_SINGLE_RUN lungepads          RAIL_GRIND_DISTANCE_SINGLE_RUN rail_distance
AVOID_DAMAGE_DISTANCE no_damage             SCORE_POINTS_SINGLE_RUN_WITH_SPRITE score|sprites>1
SWAP_CHARACTERS swaps                       GRAPNEL_DISTANCE_SINGLE_RUN grapnel_distance
RUN_DISTANCE_USE_EVOLVED_SPRITES distance|evolved_sprites>1  LUNGE_DISTANCE_SINGLE_RUN lunge_distance
JUMPING_ENEMIES_SINGLE_RUN jump_enemies     LUNGE_DISTANCE_WITH_EVOLVED_SPRITE lunge_distance|evolved_sprites>1
USE_GRAPNEL_SINGLE_RUN grapnels             SWAP_CHARACTERS swaps
"""
CHAIN_B = """
COLLECT_RINGS collect_rings                 DESTROY_ENEMIES enemies
USE_MAGNET_SINGLE magnets                   COMBO_LENGTH_SINGLE_RUN combo
BANK_RINGS bank_rings                       COLLECT_ORBS_SINGLE_RUN orbs
DESTROY_CRABS crabs                         SINGLE_REVIVE revives
COLLECT_RINGS_SINGLE_RUN collect_rings      USE_POWERUPS powerups
ENTER_HOOPS hoops                           USE_SPRITES_ONCE sprites
PEAK_COMBO combo                            DESTROY_ROLLIKS rolliks
SCORE_POINTS score                          DROP_RINGS drop_rings
DESTROY_ENEMIES_SINGLE_RUN enemies          SMASH_OBJECTS_DURING_LUNGE lunge_smashes
COLLECT_RINGS_WITH_SPRITE collect_rings|sprites>1  USE_SHIELD shields
BANK_RINGS_SINGLE_RUN bank_rings            DESTROY_BEES bees
COLLECT_RINGS_WITH_MAGNET magnet_rings      USE_DURABLE_SPRITE durable_sprites
COMBO_LENGTH_SINGLE_RUN_02 combo            COLLECT_ORBS orbs
USE_X2_MULTIPLIER doublers                  SCORE_NO_RINGS score|collect_rings=0
USE_LUNGE lunges                            COMBO_LENGTH combo_sum
USE_CONSUMABLE_SPRITE consumable_sprites    DESTROY_CRABS_SINGLE_RUN crabs
USE_REVIVE revives                          ENTER_HOOPS_SINGLE_RUN hoops
USE_MAGNET magnets                          COMBO_LENGTH_SINGLE_RUN_03 combo
DESTROY_MINES mines                         COLLECT_RINGS_SINGLE_RUN_WITH_SPRITE collect_rings|sprites>1
DESTROY_ROLLIKS_SINGLE_RUN rolliks          USE_CONSUMABLE_SPRITES consumable_sprites
SMASH_OBJECTS_DURING_LUNGE_SINGLE_RUN lunge_smashes  DROP_RINGS_SINGLE_RUN drop_rings
USE_POWERUPS_SINGLE_RUN powerups            USE_REVIVE_WITH_SPRITE revives|sprites>1
SCORE_POINTS_SINGLE_RUN score               DESTROY_BEES_SINGLE_RUN bees
USE_SHIELD_SINGLE_RUN shields               USE_EVOLVED_SPRITES evolved_sprites
USE_X2_MULTIPLIER_SINGLE_RUN doublers       DESTROY_MINES_SINGLE_RUN mines
USE_MAGNET_SINGLE_RUN magnets               SCORE_POINTS_WITH_EVOLVED_SPRITE score|evolved_sprites>1
USE_REVIVE_SINGLE_RUN revives               COMBO_LENGTH_SINGLE_RUN_04 combo
"""
# What a usual run brings of it while the condition holds.
UNDER_CONDITION = {"RUN_STAY_IN_LANE": 300, "SCORE_NO_RINGS": 800}
# Never reached: bosses come in event runs, which count no missions; nothing counts runs of a character; and the second tunnel
# of a run holds slow players for weeks.
UNREACHABLE = {"RUN_HIT_VORBALD", "RUN_UPGRADED_CHAR", "CHANGE_CHARACTERS_SINGLE_RUN", "SWAP_CHARACTERS_SINGLE_RUN"}
# Besides those that say so. A hit sets the distance without one back to 0, so it can't add up over runs.
ALWAYS_ONE_RUN = {"RUN_STAY_IN_LANE", "PEAK_COMBO", "SCORE_NO_RINGS", "AVOID_DAMAGE_DISTANCE"}

# The tutorial's missions: text, criterion, target, in one run, the phase that ends with it, rewards. The first one pays
# what is missing for the second runner.
TUTORIAL = [
    ("RUN_DISTANCE_SINGLE_RUN", "distance", 200, True, "FTUE_Start", [("XP", 250), ("GarnetRing", 25)]),
    ("BANK_RINGS", "bank_rings", 20, False, "FTUE_Start", [("XP", 150), ("SilverBox", 1)]),
    ("SWAP_CHARACTERS_ONCE", "swaps", 1, True, "FTUE_Run_With_Second_Character", [("XP", 150), ("GoldBox", 1)]),
]


def nice(number):
    """The nearest number that a player would call round."""
    if number < 10:
        return max(1, round(number))
    step = next(step for step in (1, 5, 10, 50, 100, 500, 1000, 5000, 10000) if number < step * 40)
    return round(number / step) * step


def texts():
    lines = (ROOT / "texts/en.txt").read_text()
    return dict(re.findall(r"^MISSION_(\w+) = (.*)$", lines, re.M))


def in_one_run(text):
    return "SINGLE_RUN" in text or text in ALWAYS_ONE_RUN


def share(ends, progress):
    return ends[0] + (ends[1] - ends[0]) * progress


def runs_for(target, usual, single):
    """Most runs are short and a few long: one that brings the usual amount comes every third time."""
    return min(6, math.exp(min(target / usual, 3)) if single and target > 1 else max(1, target / usual))


def rewards(index, runs):
    """Experience for the runs that it takes, and each time something else. The missions' page shows the last one first."""
    more = [("GarnetRing", max(5, nice(GARNETS_FOR_A_RUN * runs))), ("SilverBox", 1), ("GoldRing", nice(100 * runs)), ("GoldBox", 1)][index % 4]
    return [("XP", nice(XP_FOR_A_RUN * runs)), more]


def mission_object(name, fields, prizes):
    return {"name": name, "components": [{"type": "Mission", **fields}] +
            [{"type": "Reward", "m_productId": product, "m_integer": quantity} for product, quantity in prizes]}


def chain(letter, table):
    entries = re.findall(r"(\S+) (\S+)", table)
    wordings = texts()
    for index, (text, goal) in enumerate(entries):
        criterion, *condition = re.split(r"\|(\w+)([=>])(\d+)", goal)[:4]
        progress = index / (len(entries) - 1)
        usual = UNDER_CONDITION.get(text, CRITERIA[criterion][2])
        single = in_one_run(text)
        # A text with a number speaks of several.
        target = max(2, nice(usual * share(ONE_RUN if single else MANY_RUNS, progress))) if "{0}" in wordings[text] else 1
        runs = runs_for(target, usual, single)
        fields = {"m_ID": index, "m_IsChainA": letter == "A", "m_descriptionId": "MISSION_" + text,
                  "m_primaryCriteria": CRITERIA[criterion][0], "m_NumericalTarget": target, "m_InOneRun": single,
                  "m_skipProductID": f"SkipMission{math.ceil(runs)}"}
        if condition:
            function = {"=": "MustBeEqualToSecondaryCriteria", ">": "MustBeAtLeastSecondaryCriteria"}[condition[1]]
            fields |= {"m_secondaryCriteria": CRITERIA[condition[0]][0], "m_secondaryFunction": function,
                       "m_secondaryTarget": int(condition[2])}
        yield runs, mission_object(f"{letter}{index:02} {text.lower()}", fields, rewards(index, runs))


def tutorial():
    for index, (text, criterion, target, single, phase, prizes) in enumerate(TUTORIAL):
        made = mission_object(f"Tutorial{index} {text.lower()}", {
            "m_ID": index, "m_IsFTUEMission": True, "m_descriptionId": "MISSION_" + text,
            "m_primaryCriteria": CRITERIA[criterion][0], "m_NumericalTarget": target, "m_InOneRun": single,
            "m_completeFTUEPhaseOnCompletion": phase, "m_OnComplete": ":FTUEActionTelemetryEvent"}, prizes)
        made["components"].append({"type": "FTUEActionTelemetryEvent", "m_StepID": f"mission_{index}",
                                   "m_StepName": text.lower(), "m_requiresFTUEToBeActive": False})
        yield made


# What an event that counts a criterion asks for when the server doesn't say it: a mission's text.
OBJECTIVES = {
    "distance": "RUN_DISTANCE", "score": "SCORE_POINTS", "enemies": "DESTROY_ENEMIES", "bees": "DESTROY_BEES",
    "crabs": "DESTROY_CRABS", "rolliks": "DESTROY_ROLLIKS", "mines": "DESTROY_MINES", "lunges": "USE_LUNGE",
    "revives": "USE_REVIVE", "lanes": "CHANGE_LANES", "swaps": "SWAP_CHARACTERS", "sprites": "USE_SPRITES",
    "consumable_sprites": "USE_CONSUMABLE_SPRITES", "durable_sprites": "USE_DURABLE_SPRITES",
    "evolved_sprites": "USE_EVOLVED_SPRITES", "jumps": "JUMPING", "jump_obstacles": "JUMP_OBSTACLES",
    "jump_enemies": "JUMP_ENEMY", "rolls": "ROLLING", "roll_distance": "ROLLING_DISTANCE", "springs": "JUMP_ON_SPRINGS",
    "orbs": "COLLECT_ORBS", "powerups": "USE_POWERUPS", "lungepads": "USE_LUNGEPADS", "hoops": "ENTER_HOOPS",
    "combo": "PEAK_COMBO", "combo_sum": "COMBO_LENGTH", "grapnels": "USE_GRAPNEL", "rail_distance": "RAIL_GRIND_DISTANCE",
    "near_misses": "NEAR_MISS", "lunge_smashes": "SMASH_OBJECTS_DURING_LUNGE", "magnets": "USE_MAGNET",
    "doublers": "USE_X2_MULTIPLIER", "shields": "USE_SHIELD", "magnet_rings": "COLLECT_RINGS_WITH_MAGNET",
    "no_damage": "AVOID_DAMAGE_DISTANCE", "vorbald": "RUN_HIT_VORBALD", "character_level": None,
}


def criteria():
    for key, (kind, stat, _) in sorted(CRITERIA.items()):
        text = OBJECTIVES.get(key, key.upper())
        yield {"m_key": key, "m_type": kind, "m_image": picture_of(key)} | (
            {"m_playerStat": stat} if stat else {"m_usePlayerStat": False}) | (
            {"m_infoText": "MISSION_" + text} if text else {})


# --- the ladder ------------------------------------------------------------------------------------------------------
# Characters open at the levels that tools/characters/people.py names; they and the features appear by themselves.

FEATURES = [
    {"m_name": "Sprites", "m_unlockLevel": 2, "m_FTUEPhaseToTrigger": "FTUE_Sprite_Get_First_Drop",
     "m_localisationId": "FEATURE_UNLOCK_SPRITES", "m_showMeTargetPage": "sprite_select",
     "m_image": "UI/companions/DoubleRings", "m_keyImageSilhouetteTint": "#4a6c94"},
    {"m_name": "Events", "m_unlockLevel": 4, "m_FTUEPhaseToTrigger": "FTUE_Events",
     "m_localisationId": "FEATURE_UNLOCK_EVENTS", "m_showMeTargetPage": "events", "m_excludePlatforms": "VuzuzeVadirivi",
     "m_image": "UI/pictures/ticket", "m_keyImageSilhouetteTint": "#4a6c94"},
]
BOXES = ["SilverBox", "GoldBox", "SilverBox", "SpriteBox", "GoldBox"]  # in turn, from level 1


def thresholds():
    growth = (LAST_LEVEL / FIRST_LEVEL) ** (1 / (LEVELS - 2))
    return [0] + [round(FIRST_LEVEL * growth**i / 10) * 10 for i in range(LEVELS - 1)]


def level(index, threshold):
    prizes = []
    if index == 1 or index % 5 == 0 and index:
        prizes.append({"m_rewardType": "MultiplierUpgrade", "m_rewardQuantity": 1.5 + 0.5 * (index // 5)})
    if index:
        prizes.append({"m_rewardType": "PrizeBox", "m_rewardIdentifier": BOXES[(index - 1) % len(BOXES)],
                       "m_rewardQuantity": 1 + index // 25})
    return {"m_xpThreshold": threshold, "m_levelRewardList": prizes}


# How a row of the ladder looks: passed, being filled, still ahead. Colours: the badge's edge and inside, the card from top to
# bottom, its border; a reward's edge and inside; the badge's number.
ROW_COLOURS = {
    "Complete": (("$good", "$goodText"), ("#f1faee", "#e0f3da", "#8fcf84"), ("#a9dba0", "#ffffff"), "#ffffff"),
    "Active": (("$mainLip", "$main"), ("#fffdf4", "#fff3cd", "$main"), ("$main", "#ffffff"), "$onMain"),
    "NotStarted": (("$quietLip", "$quiet"), ("$paper", "$paperLow", "$line"), ("$line", "$ground"), "$inkSoft"),
}


def row_colours():
    """The ladder's master colours, in three lists by state."""
    panels, rewards, texts = [], [], []
    for state, ((edge, inner), (top, bottom, border), (reward, ground), text) in ROW_COLOURS.items():
        panels.append({"state": state, "colours": {
            "m_cornerEdgeColour": edge, "m_cornerInnerColour": inner, "m_backgroundFadeStart": top, "m_backgroundFadeEnd": bottom,
            "m_borderColour": border, "m_keyImageTint": "#ffffff"}})
        rewards.append({"state": state, "colours": {"m_edgeColour": reward, "m_innerColour": ground, "m_prizeBoxTint": "#ffffff"}})
        texts.append({"state": state, "colours": {"m_TextColour": text}})
    return {"type": "ProgressLadderMasterColours", "m_defaultPanelColours": panels, "m_defaultRewardColours": rewards,
            "m_defaultTextColours": texts}


# --- the characters' abilities ---------------------------------------------------------------------------------------

KINDS = {"DistanceCovered": "DISTANCE", "Combo": "COMBO", "EnemiesDestroyed": "ENEMIES"}
# What his score grows by, and its factor on the first level. Jorrin is free, and his magnet brings a tenth of his score: who
# is bought may not bring less. Korvo gets up again instead, and Wrenna turns robots into rings.
CHARACTERS = {"Jorrin": ("DistanceCovered", 1.1), "Korvo": ("Combo", 1.1), "Brund": ("EnemiesDestroyed", 3.8),
              "Lira": ("Combo", 2.8), "Wrenna": ("DistanceCovered", 1.1), "Ossik": ("DistanceCovered", 1.7),
              "Graff": ("EnemiesDestroyed", 2.5)}


def abilities():
    yield {"type": "CharacterAbilityLevels", "m_characterUpgradeProductIDs": "CharacterUpgrade"}
    for name, (kind, first) in CHARACTERS.items():
        yield {"type": "ScoreMultiplier", "m_affectsCharacterType": name, "m_affectsScoreModifier": kind,
               "m_abilityNameStringID": f"SCORE_MULTIPLIER_{name.upper()}",
               "m_abilityNameShortStringID": f"SCORE_MULTIPLIER_SHORT_{KINDS[kind]}",
               "m_abilityMultiplierStringID": f"SCORE_MULTIPLIER_PERCENTAGE_{KINDS[kind]}", "m_abilityValuePrefix": "x",
               "m_multiplierValues": [round(first + ABILITY_STEP[kind] * i, 2) for i in range(ABILITY_LEVELS)]}


# --- output ----------------------------------------------------------------------------------------------------------

def check_texts():
    used = set(re.findall(r"(\S+) \S+", CHAIN_A + CHAIN_B)) | {entry[0] for entry in TUTORIAL}
    known = set(texts()) - UNREACHABLE
    if used != known:
        sys.exit(f"No mission for {sorted(known - used)}; no text for {sorted(used - known)}")


def check_places(missions):
    """Profiles hold positions in the chains: a mission that moves would take over the progress of another one."""
    places = {name[:3]: name for name in (entry["name"] for entry in missions)}
    for name in re.findall(r'"name": "([AB]\d\d \w+)"', (ROOT / "scenes/s_missions.json").read_text()):
        if places.get(name[:3]) != name:
            sys.exit(f"{name} has to stay where it is, as profiles hold its place: add new missions at the end of a chain")


def table(chains, levels):
    for missions in chains:
        total = 0
        for runs, entry in missions:
            total += runs
            fields = entry["components"][0]
            print(f"{entry['name']:52}{fields['m_NumericalTarget']:8}  {runs:5.1f} runs, {total:5.0f} in all")
    xp = 0
    for index, needed in enumerate(levels):
        xp += needed
        print(f"level {index + 1:3}{needed:6} XP{xp:8} in all, day {1 + xp / (2 * XP_FOR_A_RUN * RUNS_A_DAY):.1f}")


def main():
    check_texts()
    chains = [list(chain("A", CHAIN_A)), list(chain("B", CHAIN_B))]
    check_places(entry for missions in chains for _, entry in missions)
    levels = thresholds()
    if "--table" in sys.argv:
        return table(chains, levels)
    note = "Made by tools/make_progress.py: change that, not this."
    missions = {"note": note, "objects": [
        {"name": "Ladder", "components": [
            {"type": "FeatureUnlockManager", "m_FeatureList": FEATURES},
            {"type": "ProgressLadderManager", "m_masterColours": ":ProgressLadderMasterColours",
             "m_characterFirstEvolveXP": EVOLVED[0], "m_characterSecondEvolveXP": EVOLVED[1], "m_characterFinalEvolveXP": EVOLVED[2],
             "m_progressLadderItemList": [level(*entry) for entry in enumerate(levels)]},
            row_colours(), {"type": "XPProgressManager"}]},
        {"name": "Missions", "components": [{"type": "MissionManager", "m_criteria": list(criteria())}]},
        *tutorial(), *[entry for missions in chains for _, entry in missions]]}
    everybody = {"objects": [{"name": "Abilities", "note": note, "components": list(abilities())}]}
    finish({"scenes/s_missions.json": layout(missions) + "\n",
            "resources/run/Abilities.template.json": layout(everybody) + "\n"})


if __name__ == "__main__":
    main()
