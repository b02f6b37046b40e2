"""What stands beside the track, in pieces of several segments. Nothing may stand within 12 units of the middle: that is
where tunnels are dug when the runner has chosen one."""
KINDS = {"Straight": 120, "TurnLeft": 120, "TurnRight": 120, "Fork": 120, "Start": 180}


def zone_scenery(output, zone):
    names = []
    for kind, length in KINDS.items():
        for variant in range(1, zone.scenic_variants[kind] + 1):
            title = f"{zone.name} Scenery {kind} {variant}"
            file = f"zones/{zone.name}/scenery/{title}"
            floor, things = zone.scenery(kind, length, variant)

            # Devices without dense scenery keep what is on the layer of the floor.
            def layer(name, parts, where):
                renderer = {"type": "MeshRenderer", "mesh": output.mesh(f"{file} {name}", parts), "castsShadow": False}
                return {"name": name, "layer": where,
                        "components": [renderer, {"type": "BoundsExtender", "m_boundsExtension": [100, 150, 0]}]}
            children = [layer("Floor", floor, "ScenicFloor"), layer("Things", things, "Default")]
            names.append(output.template(file,
                                         {"name": title, "components": [{"type": "ScenicSegment", "m_type": kind}],
                                          "children": children}))
    return names
