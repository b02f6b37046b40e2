/*
 * Ties the markers on the track to the boss's list of mine positions: Spawn adds a marker and
 * OnDisable takes it out again.
 */
#include "game/run/boss/boss_mine.h"
#include "game/run/boss/boss_loader.h"

namespace Krell {

DESCRIBE(BossMine, Component) { PRIVATE_MEMBERS(m_type) }

static const ObjectKindOf<BossMine> s_mineKind({.spawn = &BossMine::Spawn, .isDangerous = true, .liesOnSpline = true});

Ref<BossMine> BossMine::Spawn(BossMine& source, const ObjectPlacement& placement)
{
    auto mine = placement.SpawnLike(source, "BossMine");
    if (!mine) return nullptr;
    // The marker is put in its place before the boss hears of it, so that he never sees it at a
    // passing position.
    mine->Owner().SetLocalPosition(source.Owner().LocalPosition());
    mine->Owner().SetLocalRotation(source.Owner().LocalRotation());
    if (auto boss = CurrentBoss()) boss->AddMinePosition(*mine);
    return mine;
}

TrackPiece::Lane BossMine::Lane() const
{
    auto object = Get<TrackObject>();
    return object ? object->m_lane : TrackPiece::Lane::Middle;
}

void BossMine::OnDisable()
{
    if (auto boss = CurrentBoss()) boss->RemoveMinePosition(*this);
}

} // namespace Krell
