// TunnelMouth: on a piece that leads to a tunnel. The tunnel itself is built only when the runner turns there; until then
// its mouth is seen from afar, dark inside.
#pragma once
#include "engine/objects/component.h"
#include "game/namespaces.h"

namespace Krell {

class TunnelMouth : public Component {
    TYPE(TunnelMouth)
public:
    void OnEnable() override { SetDark(true); } // pieces come back from their pool
    void Open() { SetDark(false); }             // the tunnel is there

private:
    void SetDark(bool isDark);
    Ref<SceneObject> m_darkness;
};

} // namespace Krell
