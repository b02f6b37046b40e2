// SpriteDatabase: the catalogue of companions, collected from the objects below it.
//
// So far it is empty, and loaded as soon as it exists.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/companions/sprite_definition.h"

namespace Krell {

// A companion as the catalogue describes it.
class Sprite : public Component {
    TYPE(Sprite)
public:
    const SpriteDefinition& Definition() const { return m_definition; }

private:
    SpriteDefinition m_definition;
};

class SpriteDatabase : public SceneSingleton<SpriteDatabase> {
    TYPE(SpriteDatabase)
public:
    bool IsLoaded() const { return m_isLoaded; }
    Ref<Sprite> GetSpriteByUniqueId(int) const { return nullptr; }
    void OnCreate() override;

private:
    bool m_isLoaded = false;
};

} // namespace Krell
