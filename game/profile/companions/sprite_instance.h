// SpriteInstance: a companion that the player owns.
//
// So far what a run asks of the three that come along.
#pragma once
#include "engine/render/picture.h"
#include "game/profile/companions/sprite_definition.h"

namespace Krell {

class SpriteBehaviour;

class SpriteInstance : public Object {
    TYPE(SpriteInstance)
public:
    SpriteDefines::SpriteType Type() const { return m_type; }
    virtual SpriteDefinition Definition() const { return {m_type, {}}; }
    virtual int GetAbstractLevel() const { return 0; } // from 0
    virtual Asset<Picture> DisplayImage() const { return nullptr; }
    virtual Colour PrimaryColour() const { return {}; }
    Ref<SpriteBehaviour> Behaviour() const { return m_parentBehaviour; } // its ability

    bool IsActive() const { return m_behaviourActive; }
    void SetEffectActive(bool active); // what is seen of it while its ability acts

protected:
    SpriteDefines::SpriteType m_type = SpriteDefines::SpriteType::None;
    Ref<SpriteBehaviour> m_parentBehaviour;
    Ref<SceneObject> m_inGameActiveEffect; // none outside runs
    bool m_behaviourActive = false;
};

} // namespace Krell
