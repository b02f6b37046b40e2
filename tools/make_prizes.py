#!/usr/bin/env python3
"""Writes all prizes that lie in boxes, on distances and on the days of the bonus calendar:
content/scenes/s_prizes.json and s_daily_login_bonuses.json.

    tools/make_prizes.py [--check]      --check only tells whether the scenes are up to date

Both ways it prints what a box is worth on average. What missions and levels give stands with them; docs/progress.md tells
how it all adds up. Products are those of tools/make_catalogue.py. The shipped edition has no events: no tickets here."""
from output import finish, layout



def gold(count):
    return "GoldRing", count


def garnet(count):
    return "GarnetRing", count


COMPANION = "Sprite", 1

# Product: name, picture, backup, and the outcomes with their weights. A box with companions has an outcome without, for
# players who can't have any yet.
BOXES = {
    "DistanceBox": ("LABEL_BRONZE_PRIZE", "bronze_box", None, [
        (50, gold(80)), (30, gold(40), garnet(1)), (20, garnet(2))]),
    "SilverBox": ("LABEL_SILVER_PRIZE", "silver_box", None, [
        (45, gold(200)), (35, gold(100), garnet(1)), (20, garnet(3))]),
    "GoldBox": ("LABEL_GOLD_PRIZE", "gold_box", None, [
        (40, gold(500), garnet(1)), (35, gold(200), garnet(3)), (25, garnet(5))]),
    "GarnetBox": ("LABEL_RUBY_PRIZE", "garnet_box", None, [
        (60, garnet(8)), (30, garnet(12)), (10, garnet(25))]),
    "SpriteBox": ("LABEL_SPRITE_PRIZE", "companion_box", None, [
        (85, COMPANION), (15, gold(300), garnet(2))]),
    "DailyBox": ("LABEL_PLATINUM_PRIZE", "platinum_box", None, [
        (40, gold(1000), garnet(5)), (35, COMPANION, garnet(6)), (25, gold(500), garnet(12))]),
    # The page that offers it names its first prize beforehand: there is no other.
    "FacebookBox": ("LABEL_FACEBOOK_PRIZE", "friendship_box", None, [(1, garnet(10))]),
    "CharacterOssikBox": ("LABEL_JACKPOT_PRIZE", "runner_box", "GoldBox", [
        (60, ("CharacterOssik", 1), gold(500)), (40, ("CharacterOssik", 1), garnet(5))]),
    # Prizes that are no boxes: only a name and a picture.
    "GoldRing": ("LABEL_MEDIUMGOLDRINGS_PRIZE", "gold_ring", None, []),
    "GarnetRing": ("LABEL_SMALLGARNETRINGS_PRIZE", "garnet_ring", None, []),
    "XP": ("LABEL_XP_PRIZE", "experience", None, []),
}

# From so many kilometres of a run on.
DISTANCES = {1: ("DistanceBox", 1), 2: ("SilverBox", 1), 5: ("GoldBox", 1), 10: ("GarnetBox", 1), 15: ("SpriteBox", 1),
             20: ("DailyBox", 1)}

DAYS = [[gold(200)], [garnet(2)], [("SilverBox", 1)], [gold(500)], [garnet(4)], [("SpriteBox", 1)], [("GoldBox", 1)],
        [("DailyBox", 1)]]


def reward(prize):
    return {"type": "Reward", "m_productId": prize[0], "m_integer": prize[1]}


def box(product, name, picture, backup, outcomes):
    component = {"type": "PrizeBox", "m_productId": product, "m_stringID": name, "m_BoxSprite": f"UI/pictures/{picture}"}
    if backup:
        component["m_backupBox"] = f"../{backup}"
    return {"name": product, "components": [component], "children": [
        {"name": f"Outcome {i}", "components": [{"type": "PrizeBoxContents", "m_Probability": weight}, *map(reward, prizes)]}
        for i, (weight, *prizes) in enumerate(outcomes, 1)]}


def prizes():
    distances = {"type": "DistancePrizeManager", "m_distanceThresholds": list(DISTANCES),
                 "m_distancePrizes": [f"{km} km" for km in DISTANCES]}
    return [
        {"name": "Prizes", "components": [{"type": "PrizeManager"}, {"type": "InboxManager"}]},
        {"name": "Boxes", "components": [{"type": "PrizeBoxManager"}, {"type": "PrizeBoxManagerLoader"}],
         "children": [box(product, *rest) for product, rest in BOXES.items()]},
        {"name": "Distances", "components": [distances],
         "children": [{"name": f"{km} km", "components": [reward(prize)]} for km, prize in DISTANCES.items()]}]


def days():
    return [{"name": "Daily Bonus", "components": [{"type": "DailyLoginBonusManager"}], "children": [
        {"name": f"Day_{i}", "components": [{"type": "DailyLoginBonus"}, *map(reward, prizes)]}
        for i, prizes in enumerate(DAYS, 1)]}]


def worth():
    for product, (_, _, _, outcomes) in BOXES.items():
        total = sum(outcome[0] for outcome in outcomes)
        average = {}
        for weight, *content in outcomes:
            for name, count in content:
                average[name] = average.get(name, 0) + count * weight / total
        if outcomes:
            print(f"{product:18}", ", ".join(f"{count:.3g} {name}" for name, count in average.items()))


def text(objects):
    """An object without children is one line."""
    scene = {"note": "Made by tools/make_prizes.py: change that, not this.", "objects": objects}
    return layout(scene, whole=lambda value: isinstance(value, dict) and "children" not in str(value)) + "\n"


worth()
finish({"scenes/s_prizes.json": text(prizes()), "scenes/s_daily_login_bonuses.json": text(days())})
