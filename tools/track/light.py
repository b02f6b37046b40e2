"""Light, fog and sky."""
from shapes import blend


def clouds(output, file, colour):
    """They drift by below a runner who is high up, on rails or on the beam."""
    def bank(name, place, area, rate, size):
        return {"name": name, "position": place, "rotation": [0, 180, 0], "components": [
            {"type": "ParticleSystem", "rate": rate, "loop": True, "playOnEnable": True, "spread": 2, "area": area,
             "lifetime": {"min": 2.6, "max": 3.4}, "speed": {"min": 22, "max": 30}, "size": size,
             "angle": {"min": 0, "max": 360}, "startColour": colour + "c0", "endColour": "#ffffff20", "endSize": 1.3,
             "material": "zones/Common/Cloud"}]}
    return output.template(file, {"name": "Clouds", "children": [
        bank("Below", [0, -9, 62], [46, 3, 16], 12, {"min": 7, "max": 13}),
        bank("Beside", [0, -3, 70], [70, 5, 16], 5, {"min": 4, "max": 8})]})


def lighting(output, file, title, ambient, fog, sun, rotation, start=60, fade=140, effect=None,
             sky_clouds=True):
    """`rotation`: of the sun, degrees; it shines along its +z."""
    fields = {"m_lightingData": [{"m_ambientLightColor": ambient, "m_fogLightColor": fog, "m_fogStartDistance": start,
                                  "m_fogFadeDistance": fade}]}
    if effect:
        fields["m_environmentalEffect"] = effect
    if sky_clouds:
        fields["m_clouds"] = clouds(output, file.replace("Lighting", "Clouds"), blend(fog, "#ffffff", 0.6))
    return output.template(file, {"name": title, "components": [{"type": "ZoneLighting", **fields}], "children": [
        {"name": "Sun", "rotation": rotation, "components": [{"type": "Sun", "colour": sun}]}]})


def tunnel_lighting(output):
    return lighting(output, "zones/Common/Tunnel Lighting", "Tunnel Lighting", "#9a9cc4", "#2a2d52", "#d6ccff",
                    [70, 0, 0], 20, 110, sky_clouds=False)
