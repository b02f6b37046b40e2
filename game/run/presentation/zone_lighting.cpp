#include "game/run/presentation/zone_lighting.h"
#include "engine/app/time.h"
#include "engine/maths/scalar.h"
#include "engine/objects/template.h"
#include "engine/render/camera.h"
#include "engine/render/render_settings.h"
#include "game/foundation/event_dispatch.h"
#include "game/run/presentation/global_bend_shader.h"
#include "game/runner/team/team.h"
#include "game/track/track_resources_manager.h"

namespace Krell {

DESCRIBE(ZoneLighting, Component)
{
    MEMBERS(m_environmentalEffect, m_clouds, m_lightingData)
    PRIVATE_MEMBERS(Event_StartRunning)
}
DESCRIBE(LightingManager, SingletonComponent)
{
    MEMBERS(m_tunnelLight)
    PRIVATE_MEMBERS(Event_StartRunning, Event_TeamSwapCharacterSelected, Event_EnterTunnel)
}

// --- one set ---------------------------------------------------------------------------------------------------------

// Shared by all sets: one that comes into force replaces them.
static Session<Ref<SceneObject>> s_currentEffectObject, s_currentCloudsObject;
static Session<std::optional<ZoneLighting::Sunlight>> s_shining; // just now

void ZoneLighting::OnCreate()
{
    m_sun = GetBelow<Sun>(true);
    if (m_sun) m_sunlight = {m_sun->colour, m_sun->Owner().Rotation()};
}

void ZoneLighting::Activate()
{
    QXEventDispatch::RegisterInterest("StartRunning", this, QXEventDispatch::Priority::Lowest);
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
    for (auto* current : {&*s_currentEffectObject, &*s_currentCloudsObject}) {
        Destroy(*current);
        *current = nullptr;
    }
    m_areCloudsPlaced = false;
}

void ZoneLighting::OnFrame()
{
    if (m_environmentalEffect && !*s_currentEffectObject)
        if (auto camera = Camera::Main()) // none before a run
            *s_currentEffectObject = &Copy(m_environmentalEffect, &camera->Owner());
    if (!m_areCloudsPlaced && m_clouds) PlaceClouds();
}
void ZoneLighting::PlaceClouds()
{
    auto team = Velox::Player::Team::Instance();
    auto runner = team ? team->CurrentCharacter() : nullptr;
    if (!runner) return;
    if (!*s_currentCloudsObject) {
        *s_currentCloudsObject = &Copy(m_clouds);
        SetCloudsActive(false);
    }
    auto& clouds = **s_currentCloudsObject;
    clouds.SetParent(&runner->Owner(), false);
    clouds.SetLocalPosition({});
    clouds.SetLocalRotation({});
    m_areCloudsPlaced = true;
}
void ZoneLighting::SetCloudsActive(bool active)
{
    if (*s_currentCloudsObject) (*s_currentCloudsObject)->SetActive(active);
}

void ZoneLighting::Event_StartRunning()
{
    if (!*s_currentCloudsObject) m_areCloudsPlaced = false; // they went with the last runner
}

// Arrives at exactly the wanted value.
template<class T> static T Blend(const T& from, const T& to, float share)
{
    return share < 1 ? Lerp(from, to, share) : to;
}

void ZoneLighting::ShineAfter(const Sunlight& last, float share)
{
    if (!m_sun) return;
    m_sun->colour = Blend(last.colour, m_sunlight.colour, share);
    m_sun->Owner().SetRotation(Slerp(last.rotation, m_sunlight.rotation, share));
    *s_shining = {m_sun->colour, m_sun->Owner().Rotation()};
}

Routine ZoneLighting::TransitionLighting(LightingData to)
{
    Sunlight last = s_shining->value_or(m_sunlight);
    ShineAfter(last, 0);
    auto& rendering = Rendering();
    Colour ambient = rendering.ambientLight, fog = rendering.fogColour;
    auto bend = GlobalBendShader::Instance();
    float start = bend ? bend->FogStartDistance : 0, fade = bend ? bend->FogFadeDistance : 0;
    for (float passed = 0; passed <= 1;) {
        co_await NextFrame();
        passed += to.m_transitionLerpTime > 0 ? Time::Delta() / to.m_transitionLerpTime : 2;
        float share = std::min(passed, 1.f);
        rendering.ambientLight = Blend(ambient, to.m_ambientLightColor, share);
        rendering.fogColour = Blend(fog, to.m_fogLightColor, share);
        ShineAfter(last, share);
        if (auto camera = Camera::Main()) camera->background = rendering.fogColour;
        if (!bend) continue;
        bend->FogColour = rendering.fogColour;
        bend->FogStartDistance = Blend(start, to.m_fogStartDistance, share);
        bend->FogFadeDistance = Blend(fade, to.m_fogFadeDistance, share);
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

void LightingManager::SwitchOff(const Ref<ZoneLighting>& set)
{
    if (set) set->Owner().SetActive(false);
}
void LightingManager::SetCloudsActive(bool active)
{
    auto manager = Instance();
    if (manager && manager->m_currentLight) manager->m_currentLight->SetCloudsActive(active);
}

void LightingManager::ChangeLighting(bool toZone)
{
    auto &on = toZone ? m_zone : m_tunnel, &off = toZone ? m_tunnel : m_zone;
    SwitchOff(off);
    m_currentLight = on;
    if (!on) return;
    on->Owner().SetActive(true);
    on->Activate();
}

} // namespace Krell
