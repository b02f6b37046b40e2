#include "game/profile/companions/sprite_database.h"

namespace Krell {

DESCRIBE(Sprite, Component) {}
DESCRIBE(SpriteDatabase, SingletonComponent) {}

void SpriteDatabase::OnCreate()
{
    SceneSingleton::OnCreate();
    m_isLoaded = true;
}

} // namespace Krell
