"""What is seen of a runner: joints that an Animator moves, and a mesh on each of them, all drawn in one go.

A body is the template "body" in the character's folder. Below it runner.py looks for the objects of PLACES. All bodies
have the same joints, so that one clip fits everybody; their size is that of "Figure". looks.py has what makes each of
them who he is.
"""
from .looks import look, part

CHEST = "Lean/Figure/Hips/Chest"
PLACES = {"m_headBone": "Forehead", "m_handBone": f"{CHEST}/Right arm/Forearm/Hand",
          "m_skeletonRoot": "Middle"}
THIGH, SHIN, ANKLE = 0.37, 0.34, 0.09  # lengths, and how high the ankle is above the ground
HIPS = THIGH + SHIN + ANKLE
HEAD = 1.12  # friendly ones are a little too big


def body(output, person):
    parts, trailing = look(person)
    joints = []  # of the one renderer

    def mesh(joint, name):
        if parts.get(name):
            joints.append({"joint": joint, "mesh": output.mesh(f"{person.folder}/{name}", parts[name])})

    def leg(side, x):
        path = f"Lean/Figure/Hips/{side} thigh"
        for joint, name in ((path, "Thigh"), (f"{path}/Shin", "Shin"), (f"{path}/Shin/Foot", "Foot")):
            joints.append({"joint": joint, "mesh": f"{person.folder}/{name}"})
        return {"name": f"{side} thigh", "position": [x, 0, 0], "children": [
            {"name": "Shin", "position": [0, -THIGH, 0], "children": [{"name": "Foot", "position": [0, -SHIN, 0]}]}]}

    def arm(side, x):
        path = f"{CHEST}/{side} arm"
        for joint, name in ((path, "Arm"), (f"{path}/Forearm", "Forearm")):
            joints.append({"joint": joint, "mesh": f"{person.folder}/{name}"})
        return {"name": f"{side} arm", "position": [x, 0.34, 0], "children": [
            {"name": "Forearm", "position": [0, -0.27, 0], "children": [{"name": "Hand", "position": [0, -0.3, 0]}]}]}

    for name in ("Thigh", "Shin", "Foot", "Arm", "Forearm"):
        output.mesh(f"{person.folder}/{name}", parts[name])
    mesh("Lean/Figure/Hips", "Hips")
    mesh(CHEST, "Chest")
    mesh(f"{CHEST}/Neck/Look", "Head")
    shoulder = 0.2 * person.width + 0.055 * person.limbs
    below = {"Chest": [arm("Left", -shoulder), arm("Right", shoulder)], "Look": [], "Hips": []}
    for chain in trailing:
        below[chain.on].append(strand(output, person, chain, joints,
                                      {"Chest": CHEST, "Look": f"{CHEST}/Neck/Look", "Hips": "Lean/Figure/Hips"}[chain.on]))
    joints.append({"joint": "Lean/Figure/Ball", "mesh": output.mesh(f"{person.folder}/Ball", ball(person))})
    hips = {"name": "Hips", "position": [0, HIPS, 0], "children": [
        leg("Left", -0.11 * person.width), leg("Right", 0.11 * person.width),
        {"name": "Chest", "position": [0, 0.12, 0], "children": below["Chest"] + [
            {"name": "Neck", "position": [0, 0.42, 0], "children": [{"name": "Look", "scale": [HEAD] * 3, "children": below["Look"]}]}]}]
        + below["Hips"]}
    output.template(f"{person.folder}/body", {
        "name": "Body", "components": [
            {"type": "Animator", "controller": f"{person.folder}/runner"},
            {"type": "CharacterAnimationEvents", "m_ballObject": "Lean/Figure/Ball", "m_skeletonObject": "Lean/Figure/Hips"},
            {"type": "JointedRenderer", "parts": joints}],
        "children": [
            {"name": "Forehead", "position": [0, 1.56, 0]}, {"name": "Middle", "position": [0, 0.9, 0]},
            {"name": "Lean", "children": [{"name": "Figure", "scale": [person.size] * 3, "children": [
                hips, {"name": "Ball", "active": False, "position": [0, 0.44, 0]}]}]}]})


def strand(output, person, chain, joints, path):
    """Hair, ribbons and scarves: links that hang one below the other and lag behind."""
    names = [chain.name if i == 0 else f"{chain.name} {i + 1}" for i in range(len(chain.links))]
    made = None
    for i in reversed(range(len(names))):
        made = {"name": names[i], "position": [0, -chain.length, 0] if i else chain.position, "components": [
            {"type": "Trailing", "m_body": "/Body", "m_length": chain.length * person.size,
             "m_stiffness": chain.stiffness, "m_lightness": chain.lightness}], **({"children": [made]} if made else {})}
        joints.append({"joint": path + "/" + "/".join(names[:i + 1]),
                       "mesh": output.mesh(f"{person.folder}/{names[i]}", chain.links[i])})
    if chain.rotation:
        made["rotation"] = chain.rotation
    return made


def ball(person):
    """Head over heels, curled up so tightly that he is one round thing."""
    w = min(person.width, 1.3)
    return [
        part("Sphere", [0, 0, 0], [0.66 * w, 0.82, 0.82], person.outfit, bottomColour=person.shade, sides=10),
        part("Torus", [0, 0, 0], [0.87, 0.7, 0.87], person.accent, rotation=[0, 0, 90], radius=0.05, sides=14),
        {"mesh": f"{person.folder}/Head", "position": [0, 0.05, 0.1], "rotation": [74, 0, 0], "scale": [0.8] * 3},
        part("RoundedBox", [0.11, -0.16, 0.2], [0.16, 0.42, 0.2], person.trousers, rotation=[-35, 0, 0], mirror=True,
             radius=0.2, sides=1),
        part("RoundedBox", [0.12, -0.33, 0.1], [0.17, 0.13, 0.32], person.accent, rotation=[20, 0, 0], mirror=True,
             radius=0.2, sides=1)]
