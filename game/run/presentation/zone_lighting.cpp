#include "game/run/presentation/zone_lighting.h"
#include "engine/app/time.h"
#include "engine/maths/scalar.h"
#include "engine/objects/template.h"
#include "engine/render/camera.h"
#include "engine/render/render_settings.h"
#include "game/foundation/event_dispatch.h"
#include "game/run/presentation/global_bend_shader.h"
#include "game/track/track_resources_manager.h"

namespace Krell {

DESCRIBE(ZoneLighting, Component) { MEMBERS(m_environmentalEffect, m_lightingData) }
DESCRIBE(LightingManager, SingletonComponent)
{
    MEMBERS(m_tunnelLight)
    PRIVATE_MEMBERS(Event_StartRunning, Event_TeamSwapCharacterSelected, Event_EnterTunnel)
}

// --- one set ---------------------------------------------------------------------------------------------------------

static Session<Ref<SceneObject>> s_currentEffect;

void ZoneLighting::Activate()
{
    if (auto* lighting = FindMostSuitableLighting()) StartRoutine(TransitionLighting(*lighting));
    ChangeEffect();
}

const ZoneLighting::LightingData* ZoneLighting::FindMostSuitableLighting() const
{
    int device = int(SupportedDevices::getCurrentDeviceType());
    auto found =
        std::ranges::find_if(m_lightingData, [&](auto& data) { return data.m_supportedDevices.IsIndexSet(device); });
    return found == m_lightingData.end() ? nullptr : &*found;
}

void ZoneLighting::ChangeEffect()
{
    Destroy(*s_currentEffect);
    s_currentEffect = nullptr;
    auto camera = Camera::Main();
    if (m_environmentalEffect && camera) s_currentEffect = &Copy(m_environmentalEffect, &camera->Owner());
}

Routine ZoneLighting::TransitionLighting(LightingData to)
{
    auto& rendering = Rendering();
    Colour ambient = rendering.ambientLight, fog = rendering.fogColour;
    auto bend = GlobalBendShader::Instance();
    float start = bend ? bend->FogStartDistance : 0, fade = bend ? bend->FogFadeDistance : 0;
    for (float passed = 0; passed <= 1;) {
        co_await NextFrame();
        passed += to.m_transitionLerpTime > 0 ? Time::Delta() / to.m_transitionLerpTime : 2;
        float share = std::min(passed, 1.f);
        rendering.ambientLight = Lerp(ambient, to.m_ambientLightColor, share);
        rendering.fogColour = Lerp(fog, to.m_fogLightColor, share);
        if (auto camera = Camera::Main()) camera->background = rendering.fogColour;
        if (!bend) continue;
        bend->FogColour = rendering.fogColour;
        bend->FogStartDistance = Lerp(start, to.m_fogStartDistance, share);
        bend->FogFadeDistance = Lerp(fade, to.m_fogFadeDistance, share);
    }
}

// --- both ------------------------------------------------------------------------------------------------------------

void LightingManager::OnStart()
{
    for (auto* event : {"StartRunning", "EnterTunnel", "TeamSwapCharacterSelected"})
        QXEventDispatch::RegisterInterest(event, this);
    m_tunnel = MakeCopy(m_tunnelLight);
    m_zoneLoaded = TrackResourcesManager::OnZoneLoaded([this](auto& zone) { LoadZoneLighting(zone.m_zoneLighting); });
}

void LightingManager::OnDestroy()
{
    QXEventDispatch::UnregisterAllInterests(this);
    SceneSingleton::OnDestroy();
}

Ref<ZoneLighting> LightingManager::MakeCopy(const Asset<Template>& lighting)
{
    if (!lighting) return nullptr;
    SceneObject& copy = Copy(lighting, &Owner());
    copy.SetActive(false);
    return copy.Get<ZoneLighting>();
}

void LightingManager::LoadZoneLighting(const Asset<Template>& lighting)
{
    if (m_zone) Destroy(m_zone->Owner());
    m_zone = MakeCopy(lighting);
}

void LightingManager::ChangeLighting(bool toZone)
{
    auto &on = toZone ? m_zone : m_tunnel, &off = toZone ? m_tunnel : m_zone;
    if (off) off->Owner().SetActive(false);
    m_currentLight = on;
    if (!on) return;
    on->Owner().SetActive(true);
    on->Activate();
}

} // namespace Krell
