// TrackPiece: one lane of a segment: its shape, its height and the path that leads along it.
//
// The same class describes the wish of a template segment and the pieces of a zone among which one is chosen for it. Of
// a wish only type, lane, level and the rail and beam flags count.
#pragma once
#include "game/track/splines/base_spline.h"

namespace Krell {

class TrackPiece : public Component {
    TYPE(TrackPiece)
public:
    static constexpr float Width = 1.6f; // from lane to lane
    static constexpr int kLanes = 3;
    enum class Lane { Left, Middle, Right, Any };
    enum class Type {
        Straight,
        Gap,
        Up,
        Down,
        TurnLeft,
        TurnRight,
        Tunnel,
        HalfUp,
        HalfDown,
        TurnLeft2,
        TurnRight2,
        DownLeft,
        DownRight,
        SteepUp,
        SteepHalfUp,
        SteepDown,
        SteepHalfDown,
        Empty
    };

    static int LevelChange(Type pieceType); // in levels, from its start to its end
    static bool IsSlope(Type pieceType, bool onlyUp = false);
    static bool IsTurn(Type pieceType);
    bool IsCommon() const; // belongs to no zone

    // From the track pool that is named like the piece's object. None when there is no such pool.
    static Ref<TrackPiece> SpawnPieceLike(const TrackPiece& piece);
    void Despawn();
    LightweightTransform GetEndOfPiece() const; // in the world; all zero without a spline

    std::string m_ID;
    Type m_type = Type::Straight;
    Lane m_lane = Lane::Any; // of a zone's piece: where it fits; of a placed one: where it lies
    int m_level = 0;         // where it starts: 0 ground, 1 and 2 raised, -1 lowered
    bool m_isRail = false, m_isGrapnel = false;
    // Made to stand over lower ground, on the second level, or as a way between levels.
    bool m_isOnlyOverGround = false, m_isOnlySecondLevel = false, m_isTransitionGround = false;
    Ref<BaseSpline> m_spline; // the first one on or below the object when not given

    void OnCreate() override;
};
ENUM(TrackPiece::Lane, Left, Middle, Right, Any)
ENUM(TrackPiece::Type, Straight, Gap, Up, Down, TurnLeft, TurnRight, Tunnel, HalfUp, HalfDown, TurnLeft2, TurnRight2,
     DownLeft, DownRight, SteepUp, SteepHalfUp, SteepDown, SteepHalfDown, Empty)

} // namespace Krell
