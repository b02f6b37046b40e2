#include "game/run/presentation/character_shadow.h"
#include "engine/render/camera.h"
#include "game/runner/track_runner.h"

namespace Krell {

DESCRIBE(CharacterShadow, Component)
{
    PRIVATE_MEMBERS(m_shadowBias, m_character)
    STATES(m_renderShadow)
}

void CharacterShadow::OnStart()
{
    for (auto& renderer : Owner().GetAllBelow<Renderer>()) m_renderers.push_back(renderer);
    for (auto& projector : Owner().GetAllBelow<Projector>()) m_renderers.push_back(projector);
}

void CharacterShadow::Show(bool visible)
{
    if (std::exchange(m_renderShadow, visible) == visible) return;
    for (auto& renderer : m_renderers)
        if (renderer) renderer->SetEnabled(visible);
}

void CharacterShadow::OnAfterFrame()
{
    auto* track = m_character ? m_character->TrackRunner() : nullptr;
    auto camera = Camera::Main();
    if (!track || !camera) return;
    Show(!track->IsGap() && !m_character->Hibernate);
    auto& model = m_character->m_renderableSceneObject;
    Vector3 place = model ? model->Position() : m_character->CurrentPosition();
    place.y = m_character->LanePosition().y;
    Vector3 way = camera->Owner().Position() - place;
    if (way.Length() > 0.00001f) place += way.Normalised() * m_shadowBias;
    Owner().SetPositionAndRotation(place, track->Orientation);
}

} // namespace Krell
