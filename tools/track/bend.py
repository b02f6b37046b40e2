"""How the world bends: clips that move the offsets of GlobalBendShader to and fro. In units aside and up, 100 ahead."""


def clip(output, name, seconds, keys):
    """`keys`: (aside, up), evenly spread over the time; it ends where it begins, so that any clip may follow."""
    times = [seconds * i / len(keys) for i in range(len(keys) + 1)]
    rounds = list(keys) + [keys[0]]
    tracks = [{"target": ":GlobalBendShader", "member": member,
               "keys": [[t, key[i], 0, 0] for t, key in zip(times, rounds)]}
              for i, member in enumerate(("HorizontalOffset", "VerticalOffset"))]
    output.write(f"resources/{name}.clip.json", {"length": seconds, "tracks": tracks})
    return name


REST = (0, -4)


def bend_clips(output, zone):
    """Some for every difficulty."""
    folder = f"zones/{zone}/bend"
    return [clip(output, f"{folder}/wave_X", 24, [REST, (-7, -6), (0, -8), (7, -5)]),
            clip(output, f"{folder}/left_X", 16, [REST, (-10, -6), (-6, -2)]),
            clip(output, f"{folder}/right_X", 16, [REST, (10, -6), (6, -2)])]


def bend_animation(output, zone):
    clips = {"type": "ClipPlayer", "clips": bend_clips(output, zone)}
    return output.template(f"zones/{zone}/bend/Bend", {"name": f"{zone} Bend", "components": [clips]})
