// TunnelMouth: on a piece that leads to a tunnel. The tunnel itself is built only when the runner turns there; until
// then its mouth is seen from afar, dark inside.
#pragma once
#include "engine/objects/component.h"
#include "game/namespaces.h"

namespace Krell {

class TunnelMouth : public Component {
    TYPE(TunnelMouth)
public:
    void OnEnable() override; // pieces come back from their pool
    void OnFrame() override;
    void Open() { m_isOpen = true; } // the tunnel is there

private:
    void Show(float share);
    Ref<SceneObject> m_darkness; // fades; its material lets light through
    float m_share = 1;           // of it that is left
    bool m_isOpen = false;
};

} // namespace Krell
