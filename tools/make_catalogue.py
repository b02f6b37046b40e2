#!/usr/bin/env python3
"""Writes the catalogue of all that the game sells and gives away: content/scenes/s_vendor.json.

    tools/make_catalogue.py [--check]

One line a product: what it grants and what it costs. Prices are in rings of the named kind; the n-th price is that of the
n-th purchase, level, slot or row; -1 marks one that can't be bought. docs/store.md tells who asks for which product.
A/B tests may change all that is sold."""
from output import finish, layout

GOLD, GARNET = "GoldRings", "GarnetRings"


def product(id, category, items=(), currency=GARNET, costs=(), **more):
    component = {"type": "VendorProduct", "m_id": id, "m_productCategory": category}
    if items:
        component["m_items"] = [{"m_inventoryId": item, "m_quantity": quantity} for item, quantity in items]
    if costs:
        component["m_cost"] = [{"m_type": currency, "m_cost": cost} for cost in costs]
    is_sold = costs or "m_appStoreId" in more
    return {"name": id, "components": [component | more] + [{"type": "ABTesting"}] * bool(is_sold)}


def reward(id, category, item, quantity=1):
    return product(id, category, [(item, quantity)])


def rising(first, last, count, step):
    """Prices that rise evenly in proportion, rounded to the step."""
    factor = (last / first) ** (1 / (count - 1))
    return [round(first * factor**i / step) * step for i in range(count)]


def evolving(product, costs):
    """Steps to a new age cost garnet rings: those who have none give other companions."""
    for index, cost in costs.items():
        product["components"][0]["m_cost"][index] = {"m_type": GARNET, "m_cost": cost}
    return product


def gold_pack(id, size, rings, cost):
    return product(id, "GoldRing", [(GOLD, rings)], costs=[cost], m_considerWhenShortOfFunds=True,
                   m_storeImage=f"UI/store/gold_{size}", m_storeDescription=f"STORE_GOLD_BUNDLE_{size}")


def offer(product, text):
    """Sold in the dialog of special offers alone, so it never fills a gap."""
    product["components"][0] |= {"m_considerWhenShortOfFunds": False, "m_storeDescription": text}
    return product


def money_pack(id, size, rings, dollars):
    return product(id, "GarnetRing", [(GARNET, rings)], m_productType="InAppPurchase", m_appStoreId=id.lower(),
                   m_fixedUSDCost=dollars, m_considerWhenShortOfFunds=True,
                   m_storeImage=f"UI/store/garnet_{size}", m_storeDescription=f"STORE_GRN_BUNDLE_{size}")


def vip(id, dollars):
    return product(id, "VIP", [("VIPMode", 720)], m_productType="InAppPurchase", m_appStoreId=id.lower(),
                   m_fixedUSDCost=dollars, m_storeImage="UI/pictures/boost", m_storeDescription="STORE_VIP_PACK")


CHARACTERS = {"Jorrin": 20, "Korvo": 30, "Lira": 60, "Brund": 90, "Wrenna": 120, "Ossik": 160, "Graff": 200}
BOXES = ["SilverBox", "GoldBox", "SpriteBox", "GarnetBox", "DailyBox", "DistanceBox", "FacebookBox", "CharacterOssikBox"]

COMMON = [
    # given by runs, missions, boxes and days
    reward("GoldRing", "GoldRing", GOLD),
    reward("GarnetRing", "GarnetRing", GARNET),
    reward("GRN_One", "GarnetRing", GARNET),
    reward("XP", "XP", "XP"),
    reward("DoubleRings", "GoldRing", GOLD),
    reward("TurboCharge", "InGameProduct", "TurboCharge"),
    *[reward(box, "PrizeBox", "PrizeBox") for box in BOXES],
    # in and around a run
    product("Revive", "InGameProduct", costs=[1, 2, 4, -1]),
    product("Revive_UsedFreeRevive", "InGameProduct", costs=[1, 2, 4, -1]),
    # A mission that takes so many runs. Cheaper than what missions pay, and nobody would run any more.
    product("SkipMission1", "InGameProduct", costs=[6, 7, 8]),
    *[product(f"SkipMission{runs}", "InGameProduct", costs=[4 * runs, 5 * runs, 6 * runs]) for runs in range(2, 7)],
    product("Ticket", "InGameProduct", [("Tickets", 1)], costs=[1]),
    # characters
    *[product("Character" + name, "Character", [(name, 1)], costs=[cost]) for name, cost in CHARACTERS.items()],
    product("CharacterUpgrade", "InGameProduct", currency=GOLD, costs=rising(400, 20000, 14, 50)),
    # companions
    reward("Sprite", "Sprite", "Sprite"),
    reward("SpecificSprite", "Sprite", "SpecificSprite"),
    reward("DurableSprite", "Sprite", "Sprite"),
    reward("ConsumeableSprite", "Sprite", "Sprite"),
    product("SpriteDrop", "Sprite", [("Sprite", 1)], costs=[1, 2, 3]),
    evolving(product("SpriteUpgrade", "InGameProduct", currency=GOLD, costs=rising(300, 15000, 14, 50)), {4: 5, 9: 20}),
    product("SpriteRosterSlot", "InGameProduct", costs=[5, 15, 40]),
    product("SpriteInventoryRow", "InGameProduct", costs=[3, 6, 10, 15, 20, 25, 30, 40]),
    # rings for rings
    gold_pack("RingPackS", 1, 1000, 5),
    gold_pack("RingPackM", 2, 5000, 20),
    gold_pack("RingPackL", 3, 20000, 70),
    gold_pack("RingPackXL", 4, 100000, 300),
    offer(gold_pack("GoldOfferM", 2, 6000, 20), "STORE_GRN_OFFER_2"),
    offer(gold_pack("GoldOfferL", 3, 26000, 70), "STORE_GRN_OFFER_5"),
    # Rings for money. The shipped edition sells none, but names them when somebody is short.
    money_pack("GarnetPackS", 1, 25, 1.99),
    money_pack("GarnetPackM", 2, 80, 4.99),
    money_pack("GarnetPackL", 3, 250, 12.99),
    money_pack("GarnetPackXL", 4, 1000, 39.99),
]
STORE_ONLY = [
    vip("VIPModePaid", 4.99),
    vip("VIPModePaidFirstTime", 1.99),
    offer(money_pack("GarnetOfferM", 2, 96, 4.99), "STORE_GRN_OFFER_1"),
    offer(money_pack("GarnetOfferL", 3, 325, 12.99), "STORE_GRN_OFFER_3"),
    product("OfferwallBox", "GarnetRing", [(GARNET, 1)], m_productType="Offerwall",
            m_storeImage="UI/pictures/garnet_ring"),
]

# The discount is how much more one gets for the same price than in the smallest pack, in percent: as in the ring store.
OFFERS = [{"ProductId": "GoldOfferM", "Discount": 50}, {"ProductId": "GoldOfferL", "Discount": 85},
          {"ProductId": "GarnetOfferM", "Discount": 53}, {"ProductId": "GarnetOfferL", "Discount": 99}]

scene = {"note": "Made by tools/make_catalogue.py: change that, not this.", "objects": [{
    "name": "Vendor",
    "components": [
        {"type": "Vendor", "m_standardCurrency": "StandardCurrency", "m_vadiriviCurrency": "VadiriviCurrency"},
        {"type": "Currency"},
        {"type": "VipManager"},
        {"type": "DailyVipUpsellManager", "m_firstVipUpsellCount": 1},
        {"type": "TargettedOfferManager", "m_availableOffers": OFFERS, "m_impressionHistoryID": 1, "m_purchaseHistoryID": 1},
        {"type": "ABTesting"},
    ],
    "children": [{"name": "StandardCurrency", "children": COMMON + STORE_ONLY},
                 {"name": "VadiriviCurrency", "children": COMMON}],
}]}


def is_product(value):
    return "VendorProduct" in str(value.get("components", "")[:1] if isinstance(value, dict) else "")


finish({"scenes/s_vendor.json": layout(scene, is_product) + "\n"})
