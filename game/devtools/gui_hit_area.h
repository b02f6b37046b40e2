// Takes the fingers that touch a developers' window, so that they press nothing of the game behind it and don't move
// the runner. Stands on the topmost canvas and is hit only where controls are shown.
#pragma once
#include "engine/ui/graphic.h"
#include "game/namespaces.h"

namespace Krell {

class GuiHitArea : public HitArea {
    TYPE(GuiHitArea)
public:
    bool IsHit(Vector2 point) const override;
    void OnPointerDown(PointerEvent& event) override;
    void OnInput() override;

private:
    bool m_everywhere = false; // also beside the controls
    std::vector<int> m_fingers;
};

} // namespace Krell
