// BossMine: marks where a boss throws a mine. Without a boss nothing happens there.
#pragma once
#include "game/track/object_kinds.h"
#include "game/util/visitor.h"

namespace Krell {

class BossMine : public Component, public Visitable {
    TYPE(BossMine)
public:
    enum class MineType { Permanent, Interactable }; // one that only hurts; one that can be knocked back

    static Ref<BossMine> Spawn(BossMine& source, const ObjectPlacement& placement);
    MineType Type() const { return m_type; }
    TrackPiece::Lane Lane() const;
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
    void OnDisable() override; // its segment goes: the boss forgets it

private:
    MineType m_type = MineType::Permanent;
};
ENUM(BossMine::MineType, Permanent, Interactable)

} // namespace Krell
