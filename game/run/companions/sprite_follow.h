// SpriteFollow: keeps a companion at its place beside the runner who runs.
#pragma once
#include "game/runner/character/character.h"

namespace Krell {

class SpriteFollow : public Component {
    TYPE(SpriteFollow)
public:
    enum class Target { Center, Left, Right, Max };
    void SetTarget(Target target); // none while nobody runs
    void ResetTransform();         // right to its place

    void OnStart() override;
    void OnFrame() override;

private:
    void Retarget();
    void Event_StartRunning() { ResetTransform(); }
    void Event_ResetRunning() {}
    void Event_TeamSwapCharacterSelected() { Retarget(); }

    Target m_target = Target::Center;
    Ref<Character> m_characterTarget;
    Ref<SceneObject> m_spriteTarget;
};
ENUM(SpriteFollow::Target, Center, Left, Right, Max)

} // namespace Krell
