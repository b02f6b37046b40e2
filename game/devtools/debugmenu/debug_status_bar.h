// What the developers' status bar asks for its lines. The HUD enters itself as soon as it is there.
#pragma once
#include "engine/app/session.h"
#include "engine/reflect/ref.h"
#include "game/namespaces.h"

namespace Krell {

class GameplayHud;

struct DebugStatusBar {
    inline static Session<Ref<GameplayHud>> s_gameplayHUD;
};

} // namespace Krell
