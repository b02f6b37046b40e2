// BossMine: marks where a boss throws a mine.
//
// So far it only marks the place.
#pragma once
#include "game/track/object_kinds.h"
#include "game/util/visitor.h"

namespace Krell {

class BossMine : public Component, public Visitable {
    TYPE(BossMine)
public:
    enum class MineType { Permanent, Interactable };
    static Ref<BossMine> Spawn(BossMine& source, const ObjectPlacement& placement);
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
    MineType m_type = MineType::Permanent;
};
ENUM(BossMine::MineType, Permanent, Interactable)

} // namespace Krell
