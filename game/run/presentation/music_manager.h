// MusicManager: the music of menus and runs.
//
// So far it only exists, which is what the volume settings wait for.
#pragma once
#include "game/core/scene_singleton.h"

namespace Krell {

class MusicManager : public SceneSingleton<MusicManager> {
    TYPE(MusicManager)
};

} // namespace Krell
