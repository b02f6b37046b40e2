"""Light, fog and sky."""


def lighting(output, file, title, ambient, fog, sun, rotation, start=60, fade=140, effect=None):
    """`rotation`: of the sun, degrees; it shines along its +z."""
    fields = {"m_lightingData": [{"m_ambientLightColor": ambient, "m_fogLightColor": fog, "m_fogStartDistance": start,
                                  "m_fogFadeDistance": fade}]}
    if effect:
        fields["m_environmentalEffect"] = effect
    return output.template(file, {"name": title, "components": [{"type": "ZoneLighting", **fields}], "children": [
        {"name": "Sun", "rotation": rotation, "components": [{"type": "Sun", "colour": sun}]}]})


def tunnel_lighting(output):
    return lighting(output, "zones/Common/Tunnel Lighting", "Tunnel Lighting", "#9a9cc4", "#2a2d52", "#d6ccff",
                    [70, 0, 0], 20, 110)
