#include "game/run/boss/boss_mine.h"
#include "game/run/boss/boss_mine_controllers.h"

namespace Krell {

DESCRIBE(BossMineController, Component) {}
DESCRIBE(BossInteractableMineController, BossMineController) {}
DESCRIBE(BossPermanentMineController, BossMineController) {}
DESCRIBE(BossMine, Component) { MEMBERS(m_type) }

static const ObjectKindOf<BossMine> s_kind({.spawn = &BossMine::Spawn, .isDangerous = true, .liesOnSpline = true});

Ref<BossMine> BossMine::Spawn(BossMine& source, const ObjectPlacement& placement)
{
    return placement.SpawnLike(source, "BossMine");
}

} // namespace Krell
