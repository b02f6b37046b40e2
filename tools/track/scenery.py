"""What stands beside the track, in pieces of several segments. Nothing may stand within 12 units of the middle: that is
where tunnels are dug when the runner has chosen one."""
KINDS = {"Straight": 120, "TurnLeft": 120, "TurnRight": 120, "Fork": 120, "Start": 180}


def zone_scenery(output, zone):
    names = []
    for kind, length in KINDS.items():
        for variant in range(zone.scenic_variants[kind]):
            title = f"{zone.name} Scenery {kind} {variant + 1}"
            file = f"zones/{zone.name}/scenery/{title}"
            children = [{"name": "Floor", "layer": "ScenicFloor", "components": [
                {"type": "MeshRenderer", "mesh": output.mesh(file, zone.scenery(kind, length, variant)), "castsShadow": False}]}]
            root = {"name": title, "components": [{"type": "ScenicSegment", "m_type": kind}], "children": children}
            names.append(output.template(file, root))
    return names
