// Invincibility: some seconds after a stumble or a revive in which nothing hurts the runner. He flickers meanwhile.
#pragma once
#include "engine/render/mesh_renderer.h"
#include "game/runner/character/character_parameters.h"
#include "game/runner/namespaces.h"

namespace Velox::Player::Components {

class Invincibility {
public:
    static constexpr float FlashLength = 0.1f; // seconds that he is seen, and not seen

    void Initialise(const SceneObject& character);
    void Reset();
    void Update(float timeDelta); // each frame

    bool Invincible() const { return m_invincible; }
    void SetInvincible(bool invincible); // one that runs goes on as it is

    bool JustRespawned = false; // meanwhile he jumps over gaps by himself

    Ref<SceneObject> m_playerMesh; // authored: all that is drawn below it flickers

private:
    void Show(bool visible);

    std::vector<Ref<Renderer>> m_renderers;
    ParametersOf<InvincibilityParameters> m_parameters;
    float m_invincibleTimer = 0, m_flashTimer = 0;
    bool m_invincible = false, m_playerHidden = false;
};
RECORD(Invincibility, m_playerMesh)

} // namespace Velox::Player::Components
