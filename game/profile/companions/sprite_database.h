// SpriteDatabase: the catalogue of companions, collected from the objects below it.
//
// So far it is empty, and loaded as soon as it exists.
#pragma once
#include "game/core/scene_singleton.h"

namespace Krell {

class SpriteDatabase : public SceneSingleton<SpriteDatabase> {
    TYPE(SpriteDatabase)
public:
    bool IsLoaded() const { return m_isLoaded; }
    void OnCreate() override;

private:
    bool m_isLoaded = false;
};

} // namespace Krell
