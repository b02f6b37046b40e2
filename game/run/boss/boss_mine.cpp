#include "game/run/boss/boss_mine.h"

namespace Krell {

DESCRIBE(BossMine, Component) { MEMBERS(m_type) }

static const ObjectKindOf<BossMine> s_kind({.spawn = &BossMine::Spawn, .isDangerous = true, .liesOnSpline = true});

Ref<BossMine> BossMine::Spawn(BossMine& source, const ObjectPlacement& placement)
{
    return placement.SpawnLike(source, "BossMine");
}

} // namespace Krell
