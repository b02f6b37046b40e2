#include "game/track/track_obstacle.h"
#include "game/profile/progression/player_stats.h"
#include "game/track/track_resources_manager.h"

namespace Krell {

DESCRIBE(TrackObstacle, TrackPlaceable)
{
    MEMBERS(m_type, m_placement, m_isOnlyOverGround, m_isOnlySecondLevel, m_isTransitionGround)
}

#pragma GCC diagnostic error "-Wswitch" // a kind without a line here would count as something to run around
TrackObstacle::WayPast TrackObstacle::WayPastKind(Type type)
{
    switch (type) {
    case Type::Low:
    case Type::Trap:
    case Type::Mine: return WayPast::Over;
    case Type::Medium:
    case Type::High: return WayPast::Under;
    case Type::Block:
    case Type::HeightGapBlocker:
    case Type::HalfHeightGapBlocker: return WayPast::Around;
    case Type::DecorationNormalToRail:
    case Type::DecorationRailToNormal:
    case Type::DecorationNormalEndFall: return WayPast::Through;
    }
    throw std::logic_error("no such obstacle");
}

BitFlags32 TrackObstacle::KindsPassed(WayPast wayPast)
{
    BitFlags32 kinds;
    for (auto& member : EnumOf<Type>().Members())
        if (WayPastKind(Type(member.value)) == wayPast) kinds.SetIndex(int(member.value), true);
    return kinds;
}

Ref<TrackObstacle> TrackObstacle::SpawnAndPlaceObstacleLike(const TrackObstacle& variant, SceneObject& parent,
                                                            Vector3 localPosition, Quaternion localRotation)
{
    auto object = TrackResourcesManager::Spawn(variant.Owner());
    if (!object) return nullptr;
    object->SetParent(&parent, false);
    object->SetLocalPosition(localPosition);
    object->SetLocalRotation(localRotation);
    auto obstacle = object->Get<TrackObstacle>();
    if (obstacle) ++obstacle->m_spawnCount;
    return obstacle;
}

void TrackObstacle::Despawn()
{
    TrackPlaceable::Despawn();
    if (auto pools = TrackResourcesManager::TrackPools()) pools->Despawn(&Owner());
}

bool TrackObstacle::BlocksLane(TrackPiece::Lane lane) const
{
    using enum TrackPiece::Lane;
    if (lane == Any) return true;
    switch (m_placement) {
    case Placement::Single: return m_lane == lane;
    case Placement::DoubleLeft: return lane != Right;
    case Placement::DoubleRight: return lane != Left;
    case Placement::DoubleSides: return lane != Middle;
    case Placement::Triple: return true;
    }
    return false;
}

static void (*s_onKilled)(TrackObstacle& obstacle, bool giveScore) = nullptr;
void TrackObstacle::SetKillListener(void (*onKilled)(TrackObstacle&, bool)) { s_onKilled = onKilled; }

void TrackObstacle::Kill(bool giveScore)
{
    Banish();
    if (m_type == Type::Mine)
        if (auto stats = PlayerStats::Instance()) stats->IncreaseStatBy(GenericPlayerStat::MinesDestroyed, 1);
    if (s_onKilled) s_onKilled(*this, giveScore);
}

} // namespace Krell
