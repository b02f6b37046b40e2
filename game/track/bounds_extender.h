// BoundsExtender: widens the bounds of a scenery mesh, so that it is not left out when the world's bend moves it into
// view.
#pragma once
#include "engine/render/mesh.h"
#include "game/namespaces.h"

namespace Krell {

class BoundsExtender : public Component {
    TYPE(BoundsExtender)
public:
    void ExtendBounds(std::vector<Mesh*>& handled); // each mesh once
    Vector3 m_boundsExtension;                      // total growth along each axis
};

} // namespace Krell
