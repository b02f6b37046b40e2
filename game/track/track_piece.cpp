#include "game/track/track_piece.h"
#include "game/track/track_resources_manager.h"

namespace Krell {

DESCRIBE(TrackPiece, Component)
{
    MEMBERS(m_ID, m_type, m_lane, m_level, m_isRail, m_isGrapnel, m_isOnlyOverGround, m_isOnlySecondLevel,
            m_isTransitionGround, m_spline)
}

int TrackPiece::LevelChange(Type pieceType)
{
    switch (pieceType) {
    case Type::Up:
    case Type::SteepUp: return 2;
    case Type::HalfUp:
    case Type::SteepHalfUp: return 1;
    case Type::HalfDown:
    case Type::SteepHalfDown: return -1;
    case Type::Down:
    case Type::SteepDown: return -2;
    default: return 0;
    }
}

bool TrackPiece::IsSlope(Type pieceType, bool onlyUp)
{
    int change = LevelChange(pieceType);
    return change > 0 || (change < 0 && !onlyUp);
}

bool TrackPiece::IsTurn(Type pieceType)
{
    return pieceType == Type::TurnLeft || pieceType == Type::TurnRight || pieceType == Type::TurnLeft2 ||
           pieceType == Type::TurnRight2;
}

bool TrackPiece::IsCommon() const { return m_type == Type::Tunnel || m_type == Type::Empty || m_isRail || m_isGrapnel; }

void TrackPiece::OnCreate()
{
    if (!m_spline) m_spline = GetBelow<BaseSpline>(true);
}

Ref<TrackPiece> TrackPiece::SpawnPieceLike(const TrackPiece& piece)
{
    auto object = TrackResourcesManager::Spawn(piece.Owner());
    return object ? object->Get<TrackPiece>() : nullptr;
}

void TrackPiece::Despawn()
{
    if (auto pools = TrackResourcesManager::TrackPools()) pools->Despawn(&Owner());
}

LightweightTransform TrackPiece::GetEndOfPiece() const
{
    return m_spline ? m_spline->GetTailKnot() : LightweightTransform();
}

} // namespace Krell
