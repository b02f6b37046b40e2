"""The runners themselves: what all have, and what makes each of them who he is."""
from .bodies import PLACES


def shared(output):
    """A runner without a body, and the same with everything that only the one who runs needs."""
    output.asset("Characters/Shield", "Material", {"shader": "Lit", "blend": "Transparent", "colour": "#8fd8ff55"})
    output.asset("Characters/Beam", "Material", {"shader": "Unlit", "blend": "Additive"})
    output.template("Characters/Whip", {"name": "Whip", "active": False, "children": [
        {"name": "grapnel_mesh", "position": [0, 0, 1], "scale": [0.06, 0.06, 2], "components": [
            {"type": "MeshRenderer", "mesh": "Cube", "material": "Characters/Beam", "castsShadow": False}]}]})
    output.template("Characters/SideRunner", {"name": "Runner", "tag": "CharacterRoot", "components": [
        {"type": "Body"}, {"type": "Character", "m_shadow": "Shadow"}, {"type": "CharacterSwapController"}],
        "children": [{"name": "Shadow", "position": [0, 0.05, 0], "components": [
            {"type": "Projector"}, {"type": "CharacterShadow", "m_character": "..:Character"}]}]})
    output.template("Characters/Runner", {
        "name": "Runner", "template": "Characters/SideRunner",
        "set": {":Character": {"m_shieldObject": "Shield", "m_nearMissDetector": "Near misses", "m_jumpDetector": "Jumps",
                               "m_spriteTargetCenter": "Companion behind", "m_spriteTargetLeft": "Companion left",
                               "m_spriteTargetRight": "Companion right"}},
        "children": [
            {"name": "Shield", "active": False, "position": [0, 0.95, 0], "scale": [1.7, 2.1, 1.7], "components": [
                {"type": "MeshRenderer", "mesh": "Sphere", "material": "Characters/Shield", "castsShadow": False}]},
            {"name": "Near misses", "components": [
                {"type": "BoxCollider"},
                {"type": "NearMissController", "m_sizeRunning": [1.8, 2, 1.5], "m_sizeRolling": [1.8, 0.9, 1.5]}]},
            {"name": "Jumps", "active": False, "components": [
                {"type": "SphereCollider", "radius": 0.6}, {"type": "JumpDetectionController"}]},
            {"name": "Effects", "template": "effects/Runner"},
            {"name": "Companion behind", "position": [0, 2.7, -0.9]},
            {"name": "Companion left", "position": [-0.9, 1.8, -0.6]},
            {"name": "Companion right", "position": [0.9, 1.8, -0.6]}]})


def runner(output, person):
    def variant(name, template, places):
        fields = {"m_characterDefineType": person.name, "m_grapnelWhipColour": person.light,
                  "m_renderableSceneObject": "Body", "m_invincibility": {"m_playerMesh": "Body"},
                  "m_animationController": {"m_animator": ["Body:Animator"]}, **places}
        output.template(name, {"name": person.name, "template": template, "set": {":Character": fields},
                               "children": [{"name": "Body", "template": f"{person.folder}/body"}]})
    variant(person.scene, "Characters/Runner", {field: f"Body/{place}" for field, place in PLACES.items()})
    variant(f"{person.scene}_SideRunner", "Characters/SideRunner", {})


def ladder_colours(person):
    """Of the level at which he joins, by how far the player has come: the badge's edge and inside, then his own card."""
    badges = {"Complete": ("$good", "$goodText"), "Active": ("$mainLip", "$main"), "NotStarted": (person.dark, "$quiet")}
    return [{"state": state, "colours": {
        "m_cornerEdgeColour": edge, "m_cornerInnerColour": inner, "m_backgroundFadeStart": "#ffffff",
        "m_backgroundFadeEnd": person.light, "m_borderColour": person.dark, "m_keyImageTint": "#ffffff"}}
        for state, (edge, inner) in badges.items()]


def information(output, person):
    name = person.name.upper()
    texts = {"m_name": f"NAME_{name}", "m_abilityDescription": f"SIGNATURE_ABILITY_{name}",
             "m_abilityShortDescription": f"SIGNATURE_ABILITY_{name}_SHORT",
             "m_abilityLongDescription": f"SIGNATURE_ABILITY_{name}_LONG",
             "m_abilityUpgradeDescription": f"LABEL_{name}_UPGRADE_DESC",
             "m_scoreBonusDescription": f"SCORE_MULTIPLIER_{name}", "m_scoreBonusShortDescription": f"SCORE_MULTIPLIER_{name}_SHORT",
             "m_scoreBonusLongDescription": f"SCORE_MULTIPLIER_{name}_LONG", "m_scoreMultiplierType": f"SCORE_MULTIPLIER_{name}"}
    picture = f"UI/pictures/{person.name.lower()}"
    output.template(f"{person.scene}_info", {"name": f"About {person.name}", "components": [
        {"type": "TeamSwapCharacterInformation", "m_character": person.name, "m_gradientStart": person.light,
         "m_gradientEnd": person.dark, "m_characterAccentColor": person.accent, "m_panelBaseColour": person.dark,
         "m_junctionImage": picture, "m_characterButtonImage": picture, "m_themedImageType": f"CharacterPose{person.name}",
         "m_themedCharacterImage": picture, "m_unlocksAtLevel": person.unlocks_at_level, **texts,
         "m_progressLaddderPanelColours": ladder_colours(person)}]})


def no_information(output):
    output.template("Characters/None_info", {"name": "About nobody", "components": [
        {"type": "TeamSwapCharacterInformation", "m_gradientStart": "#d8dde6", "m_gradientEnd": "#9aa4b5",
         "m_characterAccentColor": "#ffffff", "m_panelBaseColour": "#9aa4b5", "m_name": "LABEL_EMPTY_CHARACTER_SLOT"}]})
