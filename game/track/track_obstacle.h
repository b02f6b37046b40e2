// TrackObstacle: what a runner must jump, duck or avoid, and the decorations where the track changes its height.
//
// A template's obstacle names type, placement and lane. The zone's obstacles are the looks among which one is drawn.
#pragma once
#include "game/track/track_placeable.h"
#include "game/util/bit_flags32.h"

namespace Krell {

class TrackObstacle : public TrackPlaceable {
    TYPE(TrackObstacle)
public:
    // Names of the children that carry its colliders: to run into the first is the end, into the others a stumble.
    static constexpr std::string_view HardCollidersObjectName = "hardcolliders";
    static constexpr std::string_view SoftCollidersObjectName = "softcolliders";

    enum class Type {
        Block,
        Low,
        Medium,
        High,
        Trap,
        HeightGapBlocker,
        HalfHeightGapBlocker,
        Mine,
        DecorationNormalToRail,
        DecorationRailToNormal,
        DecorationNormalEndFall
    };
    enum class WayPast { Through, Over, Under, Around };
    static WayPast WayPastKind(Type type);
    static BitFlags32 KindsPassed(WayPast wayPast); // as a search on the track takes them

    enum class Placement { Single, DoubleLeft, DoubleRight, DoubleSides, Triple }; // the lanes it takes up

    // From the track pool named like the variant's object. None when there is no such pool.
    static Ref<TrackObstacle> SpawnAndPlaceObstacleLike(const TrackObstacle& variant, SceneObject& parent,
                                                        Vector3 localPosition, Quaternion localRotation);
    void Despawn() override;
    int SpawnCount() const { return m_spawnCount; } // another one: its object stands for another obstacle now
    bool BlocksLane(TrackPiece::Lane lane) const;   // Any: every obstacle does

    void Kill(bool giveScore); // by the runner
    // What the run's rules add to it: score and the counts of a lunge. For the whole process.
    static void SetKillListener(void (*onKilled)(TrackObstacle& obstacle, bool giveScore));

    Type m_type = Type::Block;
    Placement m_placement = Placement::Single;
    // As for TrackPiece.
    bool m_isOnlyOverGround = false, m_isOnlySecondLevel = false, m_isTransitionGround = false;

protected:
    bool LiesOnSpline() const override { return m_type == Type::Low || m_type == Type::Trap; }

private:
    int m_spawnCount = 0;
};
ENUM(TrackObstacle::Type, Block, Low, Medium, High, Trap, HeightGapBlocker, HalfHeightGapBlocker, Mine,
     DecorationNormalToRail, DecorationRailToNormal, DecorationNormalEndFall)
ENUM(TrackObstacle::Placement, Single, DoubleLeft, DoubleRight, DoubleSides, Triple)

} // namespace Krell
