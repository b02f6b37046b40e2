"""The two kinds of mines. Red ones only hurt; blue ones, like all that one rolls at, can be knocked back."""
import math

from shapes import ball, cone, part, prism
from .vorbald import DARK, FOLDER, HOT, PALE

RED, BLUE = "#f0304a", "#2a9bff"


def spikes(colour):
    """All around: two rings and the poles."""
    made = []
    for tilt, count, start in ((90, 6, 0), (40, 5, 20), (140, 5, 50)):
        for i in range(count):
            turn = math.radians(start + 360 * i / count)
            flat, up = math.sin(math.radians(tilt)), math.cos(math.radians(tilt))
            made.append(part("Cone", (0.62 * flat * math.sin(turn), 0.62 * up, 0.62 * flat * math.cos(turn)),
                             (0.2, 0.36, 0.2), colour, rotation=[tilt, math.degrees(turn), 0], sides=4, smooth=0))
    return made


LOOKS = {
    "permanent": [ball((0, 0, 0), 1.05, RED, sides=8, bottomColour="#8a1238"), *spikes(PALE),
                  part("Cylinder", (0, 0, 0), (1.12, 0.16, 1.12), DARK, sides=8, smooth=0),
                  ball((0, 0.4, 0), 0.4, HOT, sides=6, glow=1)],
    "interactable": [ball((0, 0, 0), 1.05, BLUE, sides=10, glow=0.35, bottomColour="#1c4fd0"),
                     part("Torus", (0, 0, 0), (1.5, 1.5, 1.5), "#ffffff", radius=0.07, sides=16, glow=0.8),
                     part("Torus", (0, 0, 0), (1.3, 1.3, 1.3), "#ffffff", rotation=[90, 0, 0], radius=0.05, sides=16, glow=0.8),
                     prism([(-0.3, -0.12), (0, 0.2), (0.3, -0.12), (0.3, 0.1), (0, 0.42), (-0.3, 0.1)], (0, 0, -0.46), 0.2,
                           "#ffffff", glow=1)],
}


def burst(name, colour, count, **more):
    """In the air that moves along: at the runner's pace anything else would be gone at once."""
    system = {"type": "ParticleSystem", "burst": count, "rate": 0, "duration": 0.1, "lifetime": {"min": 0.25, "max": 0.5},
              "speed": {"min": 3, "max": 8}, "size": {"min": 0.4, "max": 0.9}, "spread": 180, "startColour": colour,
              "endColour": "#ffffff00", "endSize": 0.4, "material": "effects/Glow", **more}
    return {"name": name, "components": [system]}


def fixed(value):
    return {"min": value, "max": value}


def explosion(name):
    """Far ahead, before a boss as wide as the track: large, or nobody sees that he has hit him."""
    def spread(part_name, material, seconds, size, colour, grown):
        return burst(part_name, colour, 1, material=f"effects/{material}", lifetime=fixed(seconds), speed=fixed(0),
                     size=fixed(size), endSize=grown)
    made = spread(name, "Flash", 0.2, 8, "#ffffffc0", 1.3)
    made["children"] = [
        spread("Wave", "Halo", 0.35, 2, "#ffffff", 5), spread("Second wave", "Halo", 0.45, 1.2, "#2ac4ff", 5.5),
        burst("Stars", "#ffd23d", 16, material="effects/Glint", lifetime={"min": 0.3, "max": 0.55}, endColour="#ffffff80",
              speed={"min": 7, "max": 13}, size={"min": 1, "max": 2}, drag=3, spin=160)]
    return made


def sound(name, clip, volume=1):
    return {"name": name, "components": [{"type": "AudioSource", "clip": f"sounds/{clip}", "output": "sfxVolume",
                                          "volume": volume}]}


def mines(output):
    output.asset(f"{FOLDER}/Target", "Material", {"shader": "Unlit", "blend": "Transparent"})
    output.mesh(f"{FOLDER}/Target", [
        part("Disc", (0, 0, 0), (1.5, 1, 1.5), "#ffffff60", sides=20),
        part("Torus", (0, 0, 0), (1.7, 0.2, 1.7), "#ffffffe0", radius=0.06, sides=20)])
    for kind, look in LOOKS.items():
        fields = {"m_collider": ":SphereCollider", "m_renderableSceneObject": "Model", "m_shadow": "Shadow:MeshRenderer",
                  "ShadowZOffset": 0.06, "m_shadowScaleCurve": {"keys": [[0, 0.2], [1, 1]]},
                  "m_onLower": {"m_soundEffect": "Falling:AudioSource"},
                  "m_onLand": {"m_particleEffect": "Landing:ParticleSystem"},
                  "m_onExpire": {"m_particleEffect": "Landing:ParticleSystem"}}
        controller = "BossPermanentMineController"
        children = [
            {"name": "Model", "position": [0, 0.6, 0], "components": [
                {"type": "MeshRenderer", "mesh": output.mesh(f"{FOLDER}/mine {kind}", look)}]},
            {"name": "Shadow", "components": [{"type": "MeshRenderer", "mesh": f"{FOLDER}/Target", "material": f"{FOLDER}/Target",
                                               "colour": BLUE if kind == "interactable" else RED,
                                               "castsShadow": False}]},
            burst("Landing", "#ffd08aff", 10), sound("Falling", "whip_1", 0.5)]  # two often fall at once
        if kind == "interactable":
            controller = "BossInteractableMineController"
            fields |= {"m_returnSpeed": 60, "m_returnArcHeight": 2, "m_distanceFromBossToExplode": 1.5,
                       "m_explosionEffects": {"m_particleEffect": "Explosion:ParticleSystem"}}
            children.append(explosion("Explosion"))
        else:
            fields["m_burstEffects"] = {"m_particleEffect": "Burst:ParticleSystem"}
            children.append({"name": "Burst", "template": "effects/smash"})
        output.template(f"{FOLDER}/mine_{kind}", {
            "name": f"Mine {kind}", "components": [
                {"type": "SphereCollider", "trigger": True, "enabled": False, "centre": [0, 0.6, 0], "radius": 0.75},
                {"type": controller, **fields}], "children": children})
