"""The numbers of the fight, and the boss as a run loads him."""
from .mines import burst, sound
from .vorbald import FOLDER

SPEEDS = [(20, 23), (23, 26), (26, 28), (28, 30), (30, 32)]  # units a second: a little more than in other runs
SECONDS = 45                                                 # for each of them


def straight(end=1):
    return {"keys": [[0, 0], [1, end]]}


def boss(output):
    flight = {"m_firingDuration": 1, "m_stagingYOffset": 1.6, "m_fallToGroundDuration": 0.5, "m_timeToDodgeMine": 1,
              "m_firingRotations": [0, 1, 0], "m_rotationTime": 1.4,
              "m_rotationCurve": straight(), "m_rotationCurve2": {"keys": [[0, 0], [0.5, 0.9], [1, 1]]},
              "m_queueOffset": [0, 0.9, 2.2], "m_queueOffsetSmoothing": 0.15}
    effects = {
        "m_mineFiringEffects": ("Firing", sound("Sound", "mine_fire_1"), burst("Sparks", "#ffd060", 14)),
        "m_bossTakesHitEffects": ("Hit", sound("Sound", "boss_hit_1"),
                                  burst("Sparks", "#ffb040", 24, speed={"min": 6, "max": 15}, size={"min": 0.8, "max": 1.8},
                                        material="effects/Glint")),
        "m_playerTakesHitEffects": ("Gloating", sound("Sound", "boss_laugh_1", 0.8), None),
        "m_onIntroStartEffects": ("Arrival", sound("Sound", "whip_2"),
                                  burst("Sparks", "#d08aff", 30, speed={"min": 6, "max": 12}, size={"min": 1, "max": 2})),
        "m_introEffects": ("Taunt", sound("Sound", "boss_laugh_1"), None),
        "m_outroEffects": ("Defeat", sound("Sound", "explosion_1"), burst("Sparks", "#ff8040", 40, size={"min": 1, "max": 3})),
    }
    fields, children = {"m_animationDriveSFXSource": "Effects/Voice:AudioSource"}, [
        {"name": "Voice", "components": [{"type": "AudioSource", "output": "sfxVolume"}]}]
    for field, (name, heard, seen) in effects.items():
        fields[field] = {"m_soundEffect": f"Effects/{name}/Sound:AudioSource"}
        if seen:
            fields[field]["m_particleEffect"] = f"Effects/{name}/Sparks:ParticleSystem"
        children.append({"name": name, "children": [part for part in (heard, seen) if part]})
    output.template(f"{FOLDER}/s_boss_Vorbald", {
        "name": "Vorbald", "tag": "Boss", "components": [
            {"type": "Body", "interpolation": "Interpolate"},
            {"type": "BossController"},
            {"type": "BossVorbaldBehaviour", "m_vorbaldRenderable": "Model", "m_offsetFromTrack": [0, 3.8, 0],
             "m_splineOffsetFromCharacter": 13, "m_movementSpeed": 10, "m_introStartOffset": [-10, 7, -6],
             "m_introTauntOffset": [-1.5, 3.4, 10], "m_introInitialPause": 2},
            # Softer than the class's own numbers, with which he would shake for half a minute.
            {"type": "BossMovementController", "m_pullFactor": 1, "m_airResistance": 0.25},
            {"type": "BossVorbaldWeaponController", "m_permanentMineObjectTemplate": f"{FOLDER}/mine_permanent",
             "m_interactableMineObjectTemplate": f"{FOLDER}/mine_interactable",
             "m_mineEmittingBone": "Model/Figure/Cannon/Muzzle", "m_flight": flight},
            {"type": "BossVorbaldAnimationController", "m_animator": "Model:Animator"},
            {"type": "BossVorbaldEffectsController", **fields},
            {"type": "CutsceneConfiguration", "m_modelRoot": "Model", "m_cutscenePfxRoot": "Model/Figure"},
            {"type": "SpeedDescriptor", "m_speeds": [
                {"m_ProgressCurve": straight(), "m_minSpeed": low, "m_MaxSpeed": high, "m_Duration": SECONDS}
                for low, high in SPEEDS]}],
        "children": [{"name": "Model", "template": f"{FOLDER}/model"}, {"name": "Effects", "children": children},
                     {"name": "Music", "template": "run/BossMusic"}]})
