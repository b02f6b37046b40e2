#include "game/runner/character/invincibility.h"

namespace Velox::Player::Components {

void Invincibility::Initialise(const SceneObject& character)
{
    m_parameters = ParametersOf<InvincibilityParameters>(character);
    if (m_playerMesh) m_renderers = m_playerMesh->GetAllBelow<Renderer>(true);
}

void Invincibility::SetInvincible(bool invincible)
{
    if (invincible)
        m_invincible = true;
    else
        Reset();
}

void Invincibility::Reset()
{
    m_invincibleTimer = m_flashTimer = 0;
    JustRespawned = m_invincible = m_playerHidden = false;
    Show(true);
}

void Invincibility::Update(float timeDelta)
{
    if (!m_invincible) return;
    m_invincibleTimer += timeDelta;
    if (m_invincibleTimer >= m_parameters->m_invincibleTimer) return Reset();
    m_flashTimer += timeDelta;
    if (timeDelta <= 0 && m_playerHidden) m_flashTimer = FlashLength; // a paused run shows him
    if (m_flashTimer < FlashLength) return;
    m_flashTimer = 0;
    m_playerHidden = !m_playerHidden;
    Show(!m_playerHidden);
}

void Invincibility::Show(bool visible)
{
    for (auto& renderer : m_renderers)
        if (renderer) renderer->SetEnabled(visible);
}

} // namespace Velox::Player::Components
