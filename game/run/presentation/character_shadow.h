// CharacterShadow: keeps a runner's projected shadow on the track below him, and hides it above gaps. It stands on the
// shadow's object.
#pragma once
#include "engine/render/mesh_renderer.h"
#include "game/runner/character/character.h"

namespace Krell {

class CharacterShadow : public Component {
    TYPE(CharacterShadow)
public:
    void OnStart() override;
    void OnAfterFrame() override;

private:
    void Show(bool visible);

    float m_shadowBias = 0.1f; // towards the camera, so that the ground doesn't swallow it
    Ref<Character> m_character;
    bool m_renderShadow = true;
    std::vector<Ref<Component>> m_renderers; // all that is seen of it
};

} // namespace Krell
