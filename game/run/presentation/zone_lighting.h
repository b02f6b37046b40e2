// ZoneLighting: the light, the fog, the weather and the clouds of a zone or of its tunnels. It stands on a template;
// lamps of the scene (a Sun) may hang below it and shine while the set is in force.
//
// LightingManager keeps one for the zone and one for tunnels, and blends from one to the other.
#pragma once
#include "engine/maths/colour.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/scene_singleton.h"
#include "game/foundation/device_classes.h"
#include "game/util/bit_flags32.h"

namespace Krell {

class ZoneLighting : public Component {
    TYPE(ZoneLighting)
public:
    struct LightingData {
        BitFlags32 m_supportedDevices = BitFlags32::AllSelectedNonFlags<SupportedDevices::Type>();
        Colour m_ambientLightColor, m_fogLightColor;
        float m_transitionLerpTime = 1; // seconds
        float m_fogStartDistance = 60, m_fogFadeDistance = 140;
    };

    struct Sunlight {
        Colour colour;
        Quaternion rotation;
    };

    void Activate();                                      // its object has to be active
    const LightingData* FindMostSuitableLighting() const; // for this device
    static void SetCloudsActive(bool active);

    void OnCreate() override;
    void OnFrame() override;

private:
    Routine TransitionLighting(LightingData to);
    void ShineAfter(const Sunlight& last, float share); // 1: as its own sun does
    void ChangeEffect();
    void PlaceClouds();
    void Event_StartRunning();

    Asset<Template> m_environmentalEffect; // carried by the main camera: snow, sparks
    Asset<Template> m_clouds;              // carried by the runner, seen while he is high up
    bool m_areCloudsPlaced = true;
    Ref<Sun> m_sun;
    Sunlight m_sunlight; // as authored
    std::vector<LightingData> m_lightingData;
};
RECORD(ZoneLighting::LightingData, m_supportedDevices, m_ambientLightColor, m_fogLightColor, m_transitionLerpTime,
       m_fogStartDistance, m_fogFadeDistance)

class LightingManager : public SceneSingleton<LightingManager> {
    TYPE(LightingManager)
public:
    void ChangeLighting(bool toZone); // else to the tunnel's
    void UnloadZoneLighting() const { SwitchOff(m_zone); }
    void UnloadTunnelLighting() const { SwitchOff(m_tunnel); }
    static void SetCloudsActive(bool active); // around a runner who is high up

    void OnStart() override;

private:
    void LoadZoneLighting(const Asset<Template>& lighting);
    Ref<ZoneLighting> MakeCopy(const Asset<Template>& lighting);
    static void SwitchOff(const Ref<ZoneLighting>& set);
    void Event_StartRunning() { ChangeLighting(true); }
    void Event_TeamSwapCharacterSelected() { ChangeLighting(true); }
    void Event_EnterTunnel() { ChangeLighting(false); }

    Asset<Template> m_tunnelLight;
    Ref<ZoneLighting> m_tunnel, m_zone, m_currentLight;
    Connection m_zoneLoaded;
};

} // namespace Krell
