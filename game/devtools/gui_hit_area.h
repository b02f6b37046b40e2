// Takes the fingers that touch a developers' window, so that they press nothing of the game behind it. Stands on the
// topmost canvas and is hit only where controls are shown.
#pragma once
#include "engine/ui/graphic.h"
#include "game/namespaces.h"

namespace Krell {

class GuiHitArea : public HitArea {
    TYPE(GuiHitArea)
public:
    bool IsHit(Vector2 point) const override;
};

} // namespace Krell
