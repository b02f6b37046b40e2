#include "game/track/track.h"
#include "engine/maths/scalar.h"
#include "game/track/object_kinds.h"
#include "game/track/reset_to_origin.h"
#include "game/track/track_resources_manager.h"
#include "game/track/track_section.h"
#include <charconv>

namespace Krell {

DESCRIBE(Track, Component) { MEMBERS(m_trackType, m_startDecorator, m_endDecorator) }

static Ref<SceneObject> MakeDecorator(const Asset<Template>& source, SceneObject& parent)
{
    if (!source) return nullptr;
    SceneObject& decorator = Copy(source, &parent);
    decorator.SetActive(false);
    return &decorator;
}

void Track::OnCreate()
{
    m_start = MakeDecorator(m_startDecorator, Owner());
    m_end = MakeDecorator(m_endDecorator, Owner());
}

// --- segments --------------------------------------------------------------------------------------------------------

int Track::IndexOf(const Ref<TrackSegment>& segment) const
{
    auto found = segment ? std::ranges::find(m_segments, segment) : m_segments.end();
    return found == m_segments.end() ? -1 : int(found - m_segments.begin());
}

Ref<TrackSegment> Track::GetNextSegment(const Ref<TrackSegment>& currentSegment) const
{
    size_t next = size_t(IndexOf(currentSegment) + 1);
    return next < m_segments.size() ? m_segments[next] : nullptr;
}

Ref<TrackSegment> Track::GetPreviousSegment(const Ref<TrackSegment>& currentSegment) const
{
    int index = IndexOf(currentSegment);
    return index > 0 ? m_segments[size_t(index - 1)] : nullptr;
}

Ref<TrackSegment> Track::FindNearestSegment(Vector3 position) const
{
    Ref<TrackSegment> nearest;
    float best = std::numeric_limits<float>::infinity();
    for (auto& segment : m_segments) {
        float distance = (segment->Owner().Position() - position).SquaredLength();
        if (distance < best) {
            best = distance;
            nearest = segment;
        }
    }
    return nearest;
}

// --- growing ---------------------------------------------------------------------------------------------------------

static Ref<SceneObject> SpawnFromTrackPool(std::string_view name)
{
    auto pools = TrackResourcesManager::TrackPools();
    auto pool = pools ? pools->GetPool(name) : std::nullopt;
    auto object = pool ? pools->Spawn(*pool) : nullptr;
    if (!object) throw std::runtime_error("The track pools need a pool \"" + std::string(name) + "\" that can grow");
    return object;
}

void Track::StartSection(std::string_view name, TrackPiece::Lane lane)
{
    auto object = SpawnFromTrackPool("PooledSection");
    object->SetParent(&Owner(), false);
    PlaceAtEnd(*object, lane);
    m_newName.assign("Section: ").append(name);
    object->SetName(m_newName);
    auto section = object->Get<TrackSection>();
    section->OnSpawn();
    m_sections.push_back(section);
}

// Heights are the business of the pieces: segments all stand at the track's own.
void Track::PlaceAtEnd(SceneObject& object, TrackPiece::Lane lane) const
{
    if (m_segments.empty()) return object.SetPositionAndRotation(Owner().Position(), Owner().Rotation());
    auto& end = m_segments.back()->EndPoint(lane);
    object.SetPositionAndRotation({end.m_location.x, Owner().Position().y, end.m_location.z}, end.m_orientation);
}

Ref<TrackSegment> Track::SpawnSegment(const TemplateSection& section, const TemplateSegment& source)
{
    auto object = SpawnFromTrackPool("PooledSegment");
    object->SetParent(&Owner(), false);
    object->SetLocalPosition({});
    object->SetLocalRotation({});

    // "12-Rings-EasyRings" for a segment "Rings-2" of the section "EasyRings".
    char number[16];
    auto end = std::to_chars(number, std::end(number), m_trackLength).ptr;
    std::string_view segmentName = source.Owner().Name();
    m_newName.assign(number, end).append("-").append(segmentName.substr(0, segmentName.find('-')));
    m_newName.append("-").append(section.Owner().Name());
    object->SetName(m_newName);

    auto segment = object->Get<TrackSegment>();
    segment->SegmentNumber = m_trackLength;
    segment->Section = m_sections.back();
    m_sections.back()->m_segments.push_back(segment);
    return segment;
}

Routine Track::CreateNextSegmentLike(Ref<TemplateSection> section, Ref<TemplateSegment> source, TrackPiece::Lane lane,
                                     bool restrictGaps, bool blocking)
{
    if (m_sections.empty()) StartSection(section->Owner().Name(), lane);
    auto segment = SpawnSegment(*section, *source);
    auto previous = GetLastSegment();
    PlaceAtEnd(segment->Owner(), lane);
    if (m_segments.empty() && m_start) {
        m_start->SetPosition(segment->Owner().Position());
        m_start->SetActive(true);
    }
    co_await segment->SetSegmentLike(source, restrictGaps, blocking);
    if (GetLastSegment() != previous) { // a tunnel was cut short meanwhile
        PlaceAtEnd(segment->Owner(), lane);
        segment->GenerateEndPoints();
    }
    if (m_end) {
        m_end->SetPosition(segment->EndPoint(TrackPiece::Lane::Middle).m_location);
        m_end->SetActive(true);
    }
    m_segments.push_back(segment);
    ++m_trackLength;
    if (m_trackType == Type::Main) co_await AddDecorations(segment, blocking);

    auto built = segment->Section;
    if (!built) co_return;
    ObjectKind::ForEach([&](const ObjectKind& kind) { kind.OnSegmentBuilt(segment->m_objects, *built); });
    built->OnSegmentsMoved();
}

// --- decorations where the track changes its height, or becomes a rail -----------------------------------------------

Routine Track::AddDecorations(Ref<TrackSegment> segment, bool blocking)
{
    for (int lane = 0; lane < TrackSegment::LanesPerSegment; ++lane) {
        auto previous = GetPreviousSegment(segment);
        if (!previous) co_return;
        if (AddDecoration(*previous, *segment, lane) && !blocking) co_await StepOrFrozenFrame();
    }
}

bool Track::AddDecoration(TrackSegment& previous, TrackSegment& segment, int laneIndex)
{
    using enum TrackObstacle::Type;
    auto lane = TrackPiece::Lane(laneIndex);
    auto difference = segment.DiffLevelWithPrevious(previous, laneIndex);
    if (!difference) return false;
    auto before = previous.GetPiece(lane), piece = segment.GetPiece(lane);
    auto add = [&](TrackSegment& where, TrackObstacle::Type type, Vector3 place, const TrackPiece& like) {
        return bool(where.AddObstacleByParametersOnRuntime(type, TrackObstacle::Placement::Single, lane, place, like));
    };
    if (*difference > 0 && !before->m_isRail)
        return add(previous, DecorationNormalEndFall, previous.Owner().PointToLocal(previous.EndPoint(lane).m_location),
                   *before);
    if (before->m_isRail == piece->m_isRail) return false;
    return add(segment, before->m_isRail ? DecorationRailToNormal : DecorationNormalToRail,
               piece->Owner().LocalPosition(), *piece);
}

// --- shrinking -------------------------------------------------------------------------------------------------------

void Track::DespawnSegmentAtIndex(int index)
{
    auto segment = m_segments.at(size_t(index));
    if (auto section = segment->Section) {
        std::erase(section->m_segments, segment);
        if (section->m_segments.empty()) {
            section->OnDespawn();
            std::erase(m_sections, section);
            TrackResourcesManager::TrackPools()->Despawn(&section->Owner());
        }
    }
    segment->Despawn();
    m_segments.erase(m_segments.begin() + index);
    if (index == 0 && m_start) m_start->SetActive(false);
    if (m_segments.empty() && m_end) m_end->SetActive(false);
}

void Track::Clear()
{
    while (!m_segments.empty()) DespawnSegmentAtIndex(0);
    m_trackLength = 0;
}

void Track::MoveBy(const Matrix4& reset)
{
    for (auto& decorator : {m_start, m_end})
        if (decorator) Krell::MoveBy(reset, *decorator);
    for (auto& segment : m_segments) {
        Krell::MoveBy(reset, segment->Owner());
        segment->GenerateEndPoints();
    }
    for (auto& section : m_sections) {
        Krell::MoveBy(reset, section->Owner());
        section->OnSegmentsMoved();
    }
}

void Track::DespawnEverythingBeforeTunnel()
{
    while (!m_segments.empty() && m_segments.front()->m_type != TrackSegment::Type::Tunnel) DespawnSegmentAtIndex(0);
}

void Track::RemoveTunnelSegmentsUntil(int remaining, const Ref<TrackSegment>& startSegment)
{
    remaining += std::max(IndexOf(startSegment), 0);
    int last = int(m_segments.size()) - 1;
    if (last + 1 < remaining) return;
    for (int i = last; i >= 0 && m_segments[size_t(i)]->m_type == TrackSegment::Type::Tunnel; --i) {
        DespawnSegmentAtIndex(i);
        if (i < remaining) return;
    }
}

// --- what is near ----------------------------------------------------------------------------------------------------

std::array<Ref<TrackSegment>, 3> Track::Around(const Ref<TrackSegment>& segment) const
{
    return {GetPreviousSegment(segment), segment, GetNextSegment(segment)};
}

namespace {
struct Nearness {
    Vector3 from;
    float distance;
    TrackPiece::Lane lane;
    bool inFront, inBack;

    bool Has(const TrackPlaceable& placeable, float& squaredDistance) const
    {
        Vector3 way = placeable.Owner().Position() - from;
        squaredDistance = way.SquaredLength();
        return squaredDistance <= distance * distance && (way.z >= 0 ? inFront : inBack) &&
               (lane == TrackPiece::Lane::Any || placeable.m_lane == lane);
    }
};
} // namespace

void Track::GetObjectsNear(const Ref<TrackSegment>& currentSegment, Vector3 charPosition, float distance,
                           TrackPiece::Lane lane, bool inFront, bool inBack,
                           std::vector<Ref<TrackObject>>& objects) const
{
    Nearness near{charPosition, distance, lane, inFront, inBack};
    float squared;
    objects.clear();
    for (auto& segment : Around(currentSegment))
        if (segment)
            for (auto& object : segment->m_objects)
                if (object && near.Has(*object, squared)) objects.push_back(object);
}

void Track::GetObstaclesNear(const Ref<TrackSegment>& currentSegment, Vector3 charPosition, float distance,
                             TrackPiece::Lane lane, bool inFront, bool inBack,
                             std::vector<Ref<TrackObstacle>>& obstacles) const
{
    Nearness near{charPosition, distance, lane, inFront, inBack};
    float squared;
    obstacles.clear();
    for (auto& segment : Around(currentSegment))
        if (segment)
            for (auto& obstacle : segment->m_obstacles)
                if (obstacle && near.Has(*obstacle, squared)) obstacles.push_back(obstacle);
}

Ref<TrackObject> Track::GetNearestObject(const Ref<TrackSegment>& currentSegment, Vector3 charPosition, float distance,
                                         TrackPiece::Lane lane, bool inFront, bool inBack) const
{
    Nearness near{charPosition, distance, lane, inFront, inBack};
    float best = std::numeric_limits<float>::infinity(), squared;
    Ref<TrackObject> nearest;
    for (auto& segment : Around(currentSegment))
        if (segment)
            for (auto& object : segment->m_objects)
                if (object && near.Has(*object, squared) && squared < best) {
                    best = squared;
                    nearest = object;
                }
    return nearest;
}

// Degrees between two directions; 0 when either is hardly any.
static float AngleBetween(Vector3 a, Vector3 b)
{
    float lengths = a.Length() * b.Length();
    if (lengths < 1e-15f) return 0;
    return std::acos(std::clamp(Dot(a, b) / lengths, -1.f, 1.f)) * kDegrees;
}

Ref<TrackObstacle> Track::GetNearestObstacleInArc(const Ref<TrackSegment>& currentSegment, Vector3 charPosition,
                                                  Vector3 arcDir, float arcAngle, float distance, TrackPiece::Lane lane,
                                                  BitFlags32 typeFlags, float& closestDistance) const
{
    float best = std::numeric_limits<float>::max();
    bool anyDirection = arcDir.SquaredLength() < 1e-10f;
    Ref<TrackObstacle> nearest;
    for (auto& segment : Around(currentSegment)) {
        if (!segment) continue;
        for (auto& obstacle : segment->m_obstacles) {
            if (!obstacle || !obstacle->IsActiveAndEnabled() || !typeFlags.IsIndexSet(int(obstacle->m_type)) ||
                !obstacle->BlocksLane(lane))
                continue;
            Vector3 way = obstacle->Owner().Position() - charPosition;
            float level = way.x * way.x + way.z * way.z;
            if (level > distance * distance || level >= best) continue;
            if (!anyDirection && AngleBetween(arcDir, way) > arcAngle) continue;
            best = level;
            nearest = obstacle;
        }
    }
    closestDistance = std::sqrt(best);
    return nearest;
}

// --- hiding ----------------------------------------------------------------------------------------------------------

void Track::BanishPlaceablesAround(const Ref<TrackSegment>& segment, Vector3 position, float distance, bool inFront,
                                   bool inBack, TrackPiece::Lane lane)
{
    using enum TrackObstacle::Type;
    Nearness near{position, distance, TrackPiece::Lane::Any, inFront, inBack}, nearInLane = near;
    nearInLane.lane = lane;
    float squared;
    for (auto& around : Around(segment)) {
        if (!around) continue;
        for (auto& object : around->m_objects)
            if (object && object->Kind() && object->Kind()->isDangerous && nearInLane.Has(*object, squared))
                object->Banish();
        for (auto& obstacle : around->m_obstacles) {
            bool stays =
                obstacle && (obstacle->m_type == HeightGapBlocker || obstacle->m_type == HalfHeightGapBlocker ||
                             TrackObstacle::WayPastKind(obstacle->m_type) == TrackObstacle::WayPast::Through);
            if (obstacle && !stays && obstacle->BlocksLane(lane) && near.Has(*obstacle, squared)) obstacle->Banish();
        }
    }
}

void Track::HideObjectsWhenLungeing(bool revealing)
{
    for (auto& segment : m_segments)
        for (auto& object : segment->m_objects)
            if (object && object->KindComponent() && object->Kind()->IsHiddenWhileLunging(*object->KindComponent()))
                object->Owner().SetActive(revealing);
}

} // namespace Krell
