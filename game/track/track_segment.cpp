/*
 * Assembles a segment from a template, pieces first, then obstacles, then objects, and takes it
 * apart again on despawning. Pieces and obstacles are drawn by PickVariant, which prefers variants
 * whose flags equal what GroundNeeded works out; objects are made by their ObjectKind. End points
 * rest on the placed pieces and on the ends stored for empty lanes, so they are computed after the
 * pieces and need computing again after a move. The remaining code answers questions about lanes
 * and entrances, and banishes or hands over what stands on the segment.
 */
#include "game/track/track_segment.h"
#include "engine/app/random.h"
#include "game/track/object_kinds.h"
#include "game/track/runner_view.h"
#include "game/track/track_movable.h"
#include "game/track/track_section.h"
#include "game/track/tracks_manager.h"
#include <set>

namespace Krell {

DESCRIBE(TrackSegment, Component) { STATES(SegmentNumber, m_type, m_suppressScoring) }

using PieceType = TrackPiece::Type;

// --- choosing among a zone's looks -----------------------------------------------------------------------------------

namespace {
// What a piece or obstacle has to be made for, by the height at which it will stand.
struct Ground {
    // No flag set is a need like any other: an unflagged variant matches it exactly, a flagged one
    // does not.
    bool overGround = false, secondLevel = false, transition = false;
    bool operator==(const Ground&) const = default;
};
template<class T> Ground GroundOf(const T& variant)
{
    // Filled by position, so the order has to follow the fields of Ground.
    return {variant.m_isOnlyOverGround, variant.m_isOnlySecondLevel, variant.m_isTransitionGround};
}

Ground GroundNeeded(const TrackPiece& piece)
{
    PieceType type = piece.m_type;
    bool steepOrFullUp = type == PieceType::Up || type == PieceType::SteepUp;
    bool steepOrFullDown = type == PieceType::Down || type == PieceType::SteepDown;
    bool up = TrackPiece::IsSlope(type, true);
    Ground need;
    // The level is where the piece starts, and a slope is judged by where it leads. From level 0 a
    // full or steep rise asks for secondLevel, a gentler one for overGround. On level 1 a full or
    // steep fall asks for transition, a rise for secondLevel, anything else for overGround.
    need.transition = (piece.m_level == -1 && steepOrFullUp) || (piece.m_level == 1 && steepOrFullDown);
    need.secondLevel = piece.m_level == 2 || (piece.m_level == 1 && up) || (piece.m_level == 0 && steepOrFullUp);
    need.overGround = (piece.m_level == 0 && up && !steepOrFullUp) || (piece.m_level == 1 && !up && !steepOrFullDown);
    return need;
}

Ground GroundNeeded(TrackObstacle::Type type, const TrackPiece& piece)
{
    using enum TrackObstacle::Type;
    bool steepOrFullUp = piece.m_type == PieceType::Up || piece.m_type == PieceType::SteepUp;
    bool steepOrFullDown = piece.m_type == PieceType::Down || piece.m_type == PieceType::SteepDown;
    bool joinsRail = type == DecorationNormalToRail || type == DecorationRailToNormal;
    Ground need;
    // HeightGapBlocker is not among the level 1 types below, so there transition is its only flag.
    need.transition = piece.m_level == 1 && type == HeightGapBlocker;
    switch (piece.m_level) {
    case -1: need.overGround = steepOrFullUp && !joinsRail; break;
    case 0: need.overGround = TrackPiece::IsSlope(piece.m_type, true) && !joinsRail; break;
    case 1:
        need.overGround =
            type == HalfHeightGapBlocker || joinsRail || (type == DecorationNormalEndFall && !steepOrFullDown);
        break;
    case 2:
        need.overGround = type == HalfHeightGapBlocker;
        // On level 2 exactly one of the two flags is set.
        need.secondLevel = !need.overGround;
        break;
    }
    return need;
}

// One by chance of those made for that ground, or of all that fit when there are none.
template<class T, class F> const T* PickVariant(const std::vector<Ref<T>>& variants, const Ground& need, F&& fits)
{
    // Counts first, then draws, then walks to the drawn one. With five that fit, two of them
    // exact, the number is 0 or 1 and counts down over the exact two alone; with no exact one it
    // ranges over the five. This needs fits to answer alike in both passes.
    int fitting = 0, perfect = 0;
    for (auto& variant : variants)
        if (fits(*variant)) {
            ++fitting;
            perfect += GroundOf(*variant) == need;
        }
    if (!fitting) return nullptr;
    int number = Random::Int(0, perfect ? perfect : fitting);
    // The countdown stands last in the condition so that variants which are no candidates do not
    // use it up.
    for (auto& variant : variants)
        if (fits(*variant) && (!perfect || GroundOf(*variant) == need) && number-- == 0) return variant.Get();
    return nullptr;
}

// Content that lacks something is told of once, not with every segment.
void ReportOnce(const Object& about, const std::string& problem)
{
    // The key is the object, not the text: once something was told about an object, a different
    // problem with it is not logged.
    static Session<std::set<uint64_t>> s_told;
    if (s_told->insert(Ref<const Object>(&about).Id()).second) Log::Error(problem);
}

std::string PathOf(const Component& part) { return "\"" + part.Owner().Path() + "\""; }
} // namespace

// --- building --------------------------------------------------------------------------------------------------------

Routine TrackSegment::SetSegmentLike(Ref<TemplateSegment> source, bool restrictGaps, bool blocking)
{
    // The waits go on while game time is frozen: a team swap freezes it until the track is ready.
    for (int lane = 0; lane < LanesPerSegment; ++lane) {
        // A lane left empty here gets its end from FindEndsOfEmptyLanes.
        if (!source->m_pieces[size_t(lane)]) continue;
        PlacePiece(*source, lane, restrictGaps);
        if (!blocking) co_await StepOrFrozenFrame();
    }
    // The order matters: FindEndsOfEmptyLanes treats VariableGap by m_type, and GenerateEndPoints
    // reads both the pieces and the ends found for empty lanes.
    m_type = source->m_type;
    FindEndsOfEmptyLanes(*source);
    GenerateEndPoints();
    for (size_t i = 0; i < source->m_obstacles.size(); ++i) {
        auto wanted = source->m_obstacles[i] ? source->m_obstacles[i]->Get<TrackObstacle>() : nullptr;
        if (!wanted) continue;
        PlaceObstacle(*source, *wanted);
        if (!blocking) co_await StepOrFrozenFrame();
    }
    for (size_t i = 0; i < source->m_objects.size(); ++i) {
        if (!source->m_objects[i]) continue;
        PlaceObject(*source, *source->m_objects[i]);
        if (!blocking) co_await StepOrFrozenFrame();
    }
    // Set last, so during a build with waits these do not yet speak for the new template.
    m_goingToTunnel = source->m_goingToTunnels;
    m_suppressScoring = source->m_suppressScoring;
}

void TrackSegment::PlacePiece(const TemplateSegment& source, int lane, bool restrictGaps)
{
    auto& wanted = *source.m_pieces[size_t(lane)];
    // Only the type searched for changes; the ground is still judged from the template's own
    // piece.
    PieceType type = restrictGaps && wanted.m_type == PieceType::Gap ? PieceType::Straight : wanted.m_type;
    auto fits = [&](const TrackPiece& piece) {
        return piece.m_type == type && piece.m_isRail == wanted.m_isRail && piece.m_isGrapnel == wanted.m_isGrapnel &&
               (piece.m_lane == TrackPiece::Lane::Any || int(piece.m_lane) == lane);
    };
    auto* variant = PickVariant(TrackResourcesManager::Instance()->Pieces(), GroundNeeded(wanted), fits);
    auto piece = variant ? TrackPiece::SpawnPieceLike(*variant) : nullptr;
    if (!piece) {
        ReportOnce(wanted, "The zone has no " + std::string(NameOf(type)) + " piece for " + PathOf(wanted));
        // The lane gets no piece, so GenerateEndPoints falls back on the end stored for empty
        // lanes.
        return;
    }
    // The parent comes first, since the position and rotation that follow are relative to the
    // segment.
    piece->Owner().SetParent(&Owner(), false);
    piece->Owner().SetLocalPosition(wanted.Owner().LocalPosition());
    piece->Owner().SetLocalRotation(wanted.Owner().LocalRotation());
    // A variant made for any lane takes on the lane it now stands in, and the template's level,
    // which DiffLevelWithPrevious compares.
    piece->m_lane = TrackPiece::Lane(lane);
    piece->m_level = wanted.m_level;
    if (piece->m_spline) piece->m_spline->RecalulatePositions();
    m_pieces[size_t(lane)] = piece;
}

void TrackSegment::PlaceObstacle(const TemplateSegment& source, const TrackObstacle& wanted)
{
    // The piece is looked up in the template, not in this segment, so an obstacle can still be
    // placed where PlacePiece found nothing suitable.
    auto piece = wanted.m_lane == TrackPiece::Lane::Any ? nullptr : source.GetPiece(wanted.m_lane);
    if (!piece) return ReportOnce(wanted, "The obstacle " + PathOf(wanted) + " stands on no lane that has a piece");
    auto obstacle = AddObstacle(wanted.m_type, wanted.m_placement, wanted.m_lane, wanted.Owner().LocalPosition(),
                                wanted.Owner().LocalRotation(), *piece);
    if (!obstacle) return;
    // Movability and lane come from the template's obstacle, not from the variant drawn.
    // AddObstacle leaves them to its caller because at runtime there is no such obstacle to copy
    // from.
    obstacle->CopyMovability(wanted.Get<TrackMovable>().Get());
    obstacle->SetLaneLike(wanted);
}

Ref<TrackObstacle> TrackSegment::AddObstacle(TrackObstacle::Type type, TrackObstacle::Placement placement,
                                             TrackPiece::Lane lane, Vector3 localPosition, Quaternion localRotation,
                                             const TrackPiece& templatePiece)
{
    // Type and placement must match exactly, while a variant for any lane fits each of them. The
    // template piece plays no part here: it only tells the ground, and names the place in the
    // report.
    auto fits = [&](const TrackObstacle& obstacle) {
        return obstacle.m_type == type && obstacle.m_placement == placement &&
               (obstacle.m_lane == TrackPiece::Lane::Any || obstacle.m_lane == lane);
    };
    auto* variant =
        PickVariant(TrackResourcesManager::Instance()->Obstacles(), GroundNeeded(type, templatePiece), fits);
    auto obstacle =
        variant ? TrackObstacle::SpawnAndPlaceObstacleLike(*variant, Owner(), localPosition, localRotation) : nullptr;
    if (!obstacle) {
        ReportOnce(templatePiece, "The zone has no " + std::string(NameOf(type)) + " obstacle (" +
                                      std::string(NameOf(placement)) + ", lane " + std::string(NameOf(lane)) +
                                      ") as needed on " + PathOf(templatePiece));
        return nullptr;
    }
    m_obstacles.push_back(obstacle);
    return obstacle;
}

Ref<TrackObstacle> TrackSegment::AddObstacleByParametersOnRuntime(TrackObstacle::Type type,
                                                                  TrackObstacle::Placement placement,
                                                                  TrackPiece::Lane lane, Vector3 localPosition,
                                                                  const TrackPiece& templatePiece)
{
    return AddObstacle(type, placement, lane, localPosition, {}, templatePiece);
}

void TrackSegment::PlaceObject(const TemplateSegment& source, SceneObject& wanted)
{
    Component* plan = nullptr;
    auto* kind = ObjectKind::Of(wanted, &plan);
    auto pools = TrackResourcesManager::ObjectPools();
    if (!kind || !pools) return;
    auto* entrance = dynamic_cast<const SideTrackEntrance*>(plan);
    auto manager = TracksManager::Instance();
    // An entrance to the rails is left out while the manager refuses rails; without a manager it
    // is placed.
    if (entrance && entrance->LeadsTo() == Track::Type::Rails && manager && !manager->CanSpawnRail()) return;

    auto track = GetTrack();
    bool isMainTrack = track && track->m_trackType == Track::Type::Main;
    // Section goes to the kind here, so it has to be set before the segment is built.
    ObjectPlacement placement{*pools, *this, Section, isMainTrack};
    Component* made = kind->Spawn(*plan, placement);
    if (!made) return;
    // What counts for the flag is the object made, not the plan. An entrance without a destination
    // is taken as leading to the main track and sets nothing.
    entrance = dynamic_cast<const SideTrackEntrance*>(made);
    if (entrance && entrance->LeadsTo().value_or(Track::Type::Main) != Track::Type::Main && manager)
        manager->SetRailOrGrapnelHasSpawnedThisSegmentFlag();
    // Something made without a TrackObject does not enter m_objects, so Despawn and the placeable
    // methods pass it by.
    if (auto object = made->Get<TrackObject>()) FinishObject(source, wanted, *object);
}

void TrackSegment::FinishObject(const TemplateSegment& source, SceneObject& wanted, TrackObject& object)
{
    constexpr float kBelowRunner = 0.75f;
    auto plan = wanted.Get<TrackObject>();
    m_objects.push_back(&object);
    SceneObject& made = object.Owner();
    made.SetParent(&Owner(), false);
    made.SetLocalPosition(wanted.LocalPosition());
    object.m_grapnelAngle = plan ? plan->m_grapnelAngle : 0;
    // On an Energy segment the template's rotation is not copied; the object gets an angle the
    // runner can reach and a hanging position instead. If he can swing to 60, a planned 75 becomes
    // 60 and -75 becomes -60. Without a runner the angle stays as planned and the shared default
    // distance is used.
    if (source.m_type == Type::Energy) {
        auto runner = RunnerView::Current();
        if (runner) {
            float most = runner->GrapnelMaxAngle();
            object.m_grapnelAngle = std::clamp(object.m_grapnelAngle, -most, most);
        }
        float distance = runner ? runner->GrapnelHangingDistance() : RunnerView::s_beamDefaults->hangingDistance;
        object.UpdateHangPosition(distance + kBelowRunner);
    } else
        made.SetLocalRotation(wanted.LocalRotation());
    object.CopyMovability(wanted.Get<TrackMovable>().Get());
    if (plan) object.SetLaneLike(*plan);
}

// --- where the next segment begins -----------------------------------------------------------------------------------

void TrackSegment::FindEndsOfEmptyLanes(const TemplateSegment& source)
{
    // Filled for each lane, though GenerateEndPoints reads only those without a piece.
    for (size_t lane = 0; lane < m_pieces.size(); ++lane)
        m_emptyLaneEnds[lane] = {source.m_endPositions[lane], source.m_endRotations[lane]};
    if (m_type != Type::VariableGap) return;
    auto runner = RunnerView::Current();
    // At speed 10, a jump of 0.8 and a proportion of 0.5 the gap is 4 long. Without a runner it is
    // 0, and the next segment begins level with this one.
    float length = runner ? runner->CurrentBaseSpeed() * runner->JumpTimeLength() *
                                runner->VariableGapProportionOfTotalJumpDistance()
                          : 0;
    // GenerateEndPoints multiplies the segment's rotation back in, which cancels this inverse. The
    // segment must therefore already be turned as it will lie when this runs.
    Quaternion level = Owner().Rotation().Inverse(); // the far side lies straight ahead in the world
    // Lanes 0, 1 and 2 lie at minus one, zero and plus one piece width.
    for (int lane = 0; lane < LanesPerSegment; ++lane)
        m_emptyLaneEnds[size_t(lane)] = {level * Vector3(TrackPiece::Width * float(lane - 1), 0, length), level};
}

void TrackSegment::GenerateEndPoints()
{
    for (size_t lane = 0; lane < m_pieces.size(); ++lane) {
        if (auto& piece = m_pieces[lane]) {
            // The segment may have moved since the last call, so the spline is brought up to date
            // before the piece is asked for its end.
            if (piece->m_spline) piece->m_spline->RecalulatePositions();
            m_endPoints[lane] = piece->GetEndOfPiece();
        } else {
            auto& end = m_emptyLaneEnds[lane];
            m_endPoints[lane] = {Owner().PointToWorld(end.m_location), Owner().Rotation() * end.m_orientation};
        }
    }
}

// --- leaving ---------------------------------------------------------------------------------------------------------

void TrackSegment::Despawn()
{
    for (auto& piece : m_pieces) {
        if (piece) piece->Despawn();
        piece = nullptr;
    }
    auto clear = [](auto& placeables) {
        // Each entry leaves the list before its Despawn runs, so the loop holds no iterator or
        // reference into the list that a change made meanwhile could invalidate.
        while (!placeables.empty()) {
            auto last = placeables.back();
            placeables.pop_back();
            if (last) last->Despawn();
        }
    };
    clear(m_obstacles);
    clear(m_objects);
    Section = nullptr;
    // The segment's own object goes last, after its parts have been despawned.
    if (auto pools = TrackResourcesManager::TrackPools()) pools->Despawn(&Owner());
}

// --- questions -------------------------------------------------------------------------------------------------------

Ref<Track> TrackSegment::GetTrack() const
{
    auto parent = Owner().Parent();
    return parent ? parent->GetAbove<Track>() : nullptr;
}

Ref<TrackPiece> TrackSegment::FindNearestPiece(Vector3 position) const
{
    Ref<TrackPiece> nearest;
    float best = std::numeric_limits<float>::infinity();
    for (auto& piece : m_pieces) {
        if (!piece) continue;
        // Squared distances order the same way and spare the root. They are taken to the piece's
        // origin, and on a tie the lower lane wins.
        float distance = (piece->Owner().Position() - position).SquaredLength();
        if (distance < best) {
            best = distance;
            nearest = piece;
        }
    }
    return nearest;
}

std::optional<int> TrackSegment::DiffLevelWithPrevious(const TrackSegment& previous, int laneIndex) const
{
    // at() throws for an index outside 0 to 2, a negative one included.
    auto before = previous.m_pieces.at(size_t(laneIndex)), piece = m_pieces.at(size_t(laneIndex));
    if (!before || !piece) return std::nullopt;
    // If the previous piece starts on level 0 and rises by one, and this one starts on level 0,
    // the result is 1: a drop of one level.
    return before->m_level + TrackPiece::LevelChange(before->m_type) - piece->m_level;
}

Ref<TrackObject> TrackSegment::FindEntranceTo(Track::Type track) const
{
    for (auto& object : m_objects) {
        auto* entrance = object ? dynamic_cast<SideTrackEntrance*>(object->KindComponent().Get()) : nullptr;
        // An entrance without a destination matches no track.
        if (entrance && entrance->LeadsTo() == track) return object;
    }
    return nullptr;
}

// --- what stands on it -----------------------------------------------------------------------------------------------

template<class F> static void ForEachPlaceable(const TrackSegment& segment, F&& visit)
{
    // visit must not add to or remove from the two lists, as these loops are still running over
    // them.
    for (auto& obstacle : segment.m_obstacles)
        if (obstacle) visit(*obstacle);
    for (auto& object : segment.m_objects)
        if (object) visit(*object);
}

void TrackSegment::DeactivatePlaceables()
{
    ForEachPlaceable(*this, [](TrackPlaceable& placeable) { placeable.Banish(); });
}

void TrackSegment::RemovePlaceables(float restrictionsStart, float restrictionsEnd)
{
    Vector3 forward = Owner().Forward();
    ForEachPlaceable(*this, [&](TrackPlaceable& placeable) {
        // Only the distance along the forward axis counts, not the offset to the side. Both limits
        // are exclusive: between 10 and 20, something at 10 stays and something at 10.5 goes.
        float along = Dot(placeable.Owner().Position(), forward);
        if (along > restrictionsStart && along < restrictionsEnd) placeable.Banish();
    });
}

template<class T> static bool MoveEntry(std::vector<Ref<T>>& from, std::vector<Ref<T>>& to, TrackPlaceable& placeable)
{
    // The cast is unchecked, so the caller must have made sure of the type, as TransferPlaceable
    // does.
    auto found = std::ranges::find(from, static_cast<T*>(&placeable));
    if (found == from.end()) return false;
    // Appending may move the storage that found points into, so from and to must be different
    // lists.
    to.push_back(*found);
    from.erase(found);
    return true;
}

void TrackSegment::TransferPlaceable(TrackSegment& from, TrackSegment& to, TrackPlaceable& placeable)
{
    bool moved = dynamic_cast<TrackObject*>(&placeable)     ? MoveEntry(from.m_objects, to.m_objects, placeable)
                 : dynamic_cast<TrackObstacle*>(&placeable) ? MoveEntry(from.m_obstacles, to.m_obstacles, placeable)
                                                            : true; // what only runs along is in no list
    // A piece or obstacle list that did not contain the placeable leaves its parent unchanged too.
    if (moved) placeable.Owner().SetParent(&to.Owner());
}

} // namespace Krell
