// The game's own sections and zones fit together: whatever a section asks for, every zone has. What is missing would
// only be left out in a run, and nobody might notice.
#include "engine/content/resources.h"
#include "engine/render/mesh_renderer.h"
#include "game/boot/setup.h"
#include "game/track/object_kinds.h"
#include "game/track/scenic_segment.h"
#include "game/track/splines/light_weight_spline.h"
#include "game/track/track_resources_manager.h"
#include "tests/engine/game_loop.h"
#include <set>

namespace Krell {
namespace {

using PieceType = TrackPiece::Type;

struct Looks { // of a zone with the common set, or of the common set alone
    std::string name;
    std::vector<Ref<TrackPiece>> pieces;
    std::vector<Ref<TrackObstacle>> obstacles;
    std::set<std::string> names;

    void Add(const std::string& zone)
    {
        auto zoneData = Resources::Load<TrackResourcesZoneData>("zones/" + zone + "_data");
        auto trackData = Resources::Load<TrackResourcesTrackData>("zones/" + zone + "_tracks_data");
        EXPECT_TRUE(zoneData && trackData) << zone << " lacks its data";
        if (trackData) Take(trackData->m_zonePieces, pieces);
        if (zoneData) Take(zoneData->m_zoneObstacles, obstacles);
        for (auto& piece : pieces)
            EXPECT_TRUE(piece->GetBelow<BaseSpline>(true)) << piece->Owner().Name() << " leads nowhere";
    }
    bool Has(const TrackPiece& wanted, PieceType type, int lane) const
    {
        return std::ranges::any_of(pieces, [&](auto& piece) {
            return piece->m_type == type && piece->m_isRail == wanted.m_isRail &&
                   piece->m_isGrapnel == wanted.m_isGrapnel &&
                   (piece->m_lane == TrackPiece::Lane::Any || int(piece->m_lane) == lane);
        });
    }
    bool Has(TrackObstacle::Type type, TrackObstacle::Placement placement, TrackPiece::Lane lane) const
    {
        return std::ranges::any_of(obstacles, [&](auto& obstacle) {
            return obstacle->m_type == type && obstacle->m_placement == placement &&
                   (obstacle->m_lane == TrackPiece::Lane::Any || obstacle->m_lane == lane);
        });
    }

private:
    template<class T> void Take(const std::vector<Asset<Template>>& templates, std::vector<Ref<T>>& parts)
    {
        for (auto& source : templates) {
            auto part = source ? source->Get<T>() : nullptr;
            ASSERT_TRUE(part) << name
                              << " has a template without its component: " << (source ? source->Name() : "none");
            EXPECT_TRUE(names.insert(source->Root().Name()).second)
                << name << " has two \"" << source->Root().Name() << '"';
            parts.push_back(part);
        }
    }
};

struct TrackContentTest : testing::Test {
    GameLoop loop{[] {
        auto options = GameOptions(std::filesystem::absolute("content"));
        options.firstScene.clear();
        return options;
    }()};

    static std::set<std::string> Zones(const std::string& another = "")
    {
        std::set<std::string> names(TrackResourcesManager::NormalZones().begin(),
                                    TrackResourcesManager::NormalZones().end());
        if (!another.empty()) names.insert(another);
        return names;
    }
    static void Check(const TemplateSegment& segment, const Looks& looks)
    {
        std::string where = segment.Owner().Path() + " in " + looks.name + ": ";
        for (int lane = 0; lane < 3; ++lane) {
            auto wanted = segment.m_pieces[size_t(lane)];
            if (!wanted) continue;
            EXPECT_TRUE(looks.Has(*wanted, wanted->m_type, lane))
                << where << "no " << NameOf(wanted->m_type) << " for lane " << lane;
            if (wanted->m_type == PieceType::Gap) {
                EXPECT_TRUE(looks.Has(*wanted, PieceType::Straight, lane)) << where << "nothing that closes the gap";
            }
        }
        for (auto& object : segment.m_obstacles) {
            auto obstacle = object ? object->Get<TrackObstacle>() : nullptr;
            ASSERT_TRUE(obstacle) << where << "an obstacle without TrackObstacle";
            bool stands = obstacle->m_lane != TrackPiece::Lane::Any && segment.GetPiece(obstacle->m_lane);
            EXPECT_TRUE(stands) << where << object->Name() << " stands on no piece";
            using enum TrackObstacle::WayPast;
            auto wayPast = TrackObstacle::WayPastKind(obstacle->m_type);
            bool isOnRail = stands && segment.GetPiece(obstacle->m_lane)->m_isRail;
            EXPECT_FALSE(isOnRail && (wayPast == Around || wayPast == Under))
                << where << "on rails he would glide through " << object->Name();
            EXPECT_TRUE(looks.Has(obstacle->m_type, obstacle->m_placement, obstacle->m_lane))
                << where << "no " << NameOf(obstacle->m_type) << ", " << NameOf(obstacle->m_placement) << " for "
                << object->Name();
        }
    }
};

// Each list has something to build at every difficulty that the speed levels lead to.
void CheckDifficulties(const Asset<TemplateSectionList>& main)
{
    struct Need {
        TemplateGroups::Group group;
        const char* what;
        int least;
        bool (*counts)(const TemplateSection&);
    };
    using enum TemplateGroups::Group;
    auto isNormal = [](const TemplateSection& section) { return !section.m_isTunnelExit && !section.m_isGroundRails; };
    const Need needs[] = {
        {Main, "ordinary sections", 2, isNormal},
        {Main, "tunnel exits", 1, [](const TemplateSection& section) { return section.m_isTunnelExit; }},
        {Main, "ground rails", 1, [](const TemplateSection& section) { return section.m_isGroundRails; }},
        {Boss, "ordinary sections", 1, isNormal},
        {Rails, "ordinary sections", 1, isNormal},
        {Grapnel, "ordinary sections", 1, isNormal},
        {Junctions, "forks that always change the zone", 1,
         [](const TemplateSection& section) { return section.ContainsJuntion() == TrackSegment::Type::ForkSplit; }},
        {Junctions, "other forks", 1,
         [](const TemplateSection& section) { return section.ContainsJuntion() != TrackSegment::Type::ForkSplit; }}};
    float hardest = 1;
    for (auto& section : main->Sections()) hardest = std::max(hardest, section->m_difficultyMax);
    for (auto& need : needs) {
        auto list = TemplateSectionList::Load(need.group);
        ASSERT_TRUE(list) << "there is no list " << NameOf(need.group);
        for (float difficulty = 1; difficulty <= hardest; ++difficulty) {
            int count = 0;
            for (auto& section : list->Sections())
                count += section->IsForDifficulty(difficulty) && need.counts(*section);
            EXPECT_GE(count, need.least) << need.what << " in " << NameOf(need.group) << " at difficulty "
                                         << difficulty;
        }
    }
}

TEST_F(TrackContentTest, EveryZoneHasWhatTheSectionsAskFor)
{
    auto main = TemplateSectionList::Load(TemplateGroups::Group::Main);
    if (!main) GTEST_SKIP() << "there are no sections yet";

    Looks common{"the common set"};
    common.Add("Common");
    std::vector<Looks> zones;
    for (auto& name : Zones()) {
        zones.push_back(common);
        zones.back().name = name;
        zones.back().Add(name);
        using enum TrackObstacle::Type;
        for (auto type : {DecorationNormalToRail, DecorationRailToNormal, DecorationNormalEndFall})
            for (auto lane : {TrackPiece::Lane::Left, TrackPiece::Lane::Middle, TrackPiece::Lane::Right})
                EXPECT_TRUE(zones.back().Has(type, TrackObstacle::Placement::Single, lane))
                    << name << " lacks " << NameOf(type);
    }

    for (auto& member : EnumOf<TemplateGroups::Group>().Members()) {
        auto list = TemplateSectionList::Load(TemplateGroups::Group(member.value));
        if (!list) continue;
        for (auto& section : list->Sections())
            for (auto& segment : section->m_templateSegments) {
                bool joins =
                    segment->GetPiece(TrackPiece::Lane::Middle) || segment->m_type == TrackSegment::Type::VariableGap;
                EXPECT_TRUE(joins) << segment->Owner().Path() << ": the next segment has no middle lane to join";
                for (auto& object : segment->m_objects)
                    EXPECT_TRUE(object && object->Get<TrackObject>() && ObjectKind::Of(*object))
                        << segment->Owner().Path() << ": an object of no kind, or without a TrackObject";
                // The tunnel outlives its zone.
                if (segment->m_type == TrackSegment::Type::Tunnel)
                    Check(*segment, common);
                else
                    for (auto& zone : zones) Check(*segment, zone);
            }
    }

    CheckDifficulties(main);
    loop.errors.clear(); // told above, more kindly
}

// Behind the last crate of another section he would see it half a second before it.
TEST_F(TrackContentTest, NothingLuresIntoAGapThatACrateMayHide)
{
    for (auto& section : TemplateSectionList::Load(TemplateGroups::Group::Main)->Sections()) {
        auto first = section->Segment(0);
        for (auto& object : first->m_objects) {
            auto lane = object->Get<TrackObject>()->m_lane;
            auto piece = lane == TrackPiece::Lane::Any ? nullptr : first->GetPiece(lane);
            EXPECT_FALSE(piece && piece->m_type == PieceType::Gap)
                << section->Owner().Name() << " begins with a gap, and with " << object->Name() << " in its lane";
        }
    }
}

// The paths of all pieces: measured, as long as a segment, and level at their ends, so that any can follow any.
TEST_F(TrackContentTest, LanesJoin)
{
    for (auto& name : Zones("Common")) {
        Looks looks{name};
        looks.Add(name);
        for (auto& piece : looks.pieces) {
            std::string where = name + ": " + piece->Owner().Name();
            auto spline = piece->Get<LightWeightSpline>();
            ASSERT_TRUE(spline && spline->KnotCount() >= 2) << where << " has no path";
            spline->RecalulatePositions();
            auto end = spline->GetKnotTransform(spline->KnotCount() - 1);
            Vector3 way = piece->m_isGrapnel || piece->m_isRail
                              ? Vector3()
                              : Vector3(0, 2.f * float(TrackPiece::LevelChange(piece->m_type)), 0);
            EXPECT_FLOAT_EQ(end.m_location.y, way.y) << where << " ends at a height that its type does not promise";
            EXPECT_FLOAT_EQ(end.m_location.z, 30) << where;
            EXPECT_TRUE(IsNear(end.m_orientation * Vector3(0, 0, 1), {0, 0, 1})) << where << " ends askew";
            for (int i = 0; i + 1 < spline->KnotCount(); ++i) {
                std::vector<float> table;
                float length = Bezier::MeasureCurve(spline->GetBezierControlsForKnots(i, i + 1), table);
                auto& knot = spline->m_knots[size_t(i)];
                EXPECT_NEAR(knot.m_length, length, 0.01f) << where << ", knot " << i;
                ASSERT_EQ(knot.m_tLut.size(), table.size()) << where << ", knot " << i << ": the length table";
                for (size_t entry = 0; entry < table.size(); ++entry)
                    ASSERT_NEAR(knot.m_tLut[entry], table[entry], 0.002f)
                        << where << ", knot " << i << ", entry " << entry;
            }
        }
    }
}

// Scenery of every kind for every device, and none where tunnels are dug.
TEST_F(TrackContentTest, SceneryLeavesRoomForTunnels)
{
    constexpr float kFree = 12;
    for (auto& name : Zones())
        for (std::string variant : {"", "_low", "_ultralow"}) {
            EXPECT_TRUE(Resources::Load<TrackResourcesZoneData>("zones/" + name + "_data" + variant))
                << name << variant;
            auto data = Resources::Load<TrackResourcesScenicData>("zones/" + name + "_scenic_data" + variant);
            ASSERT_TRUE(data) << name << variant << " has no scenery";
            std::set<ScenicSegment::Type> types;
            for (auto& source : data->m_zoneScenics) {
                auto scenic = source ? source->Get<ScenicSegment>() : nullptr;
                ASSERT_TRUE(scenic) << name << ": scenery without a ScenicSegment";
                types.insert(scenic->m_type);
                if (!variant.empty() || scenic->m_type == ScenicSegment::Type::Start) continue; // no fork is that near
                for (auto& renderer : source->Root().GetAllBelow<MeshRenderer>(true))
                    for (auto corner : renderer->mesh->positions) {
                        Vector3 at = renderer->Owner().PointToWorld(corner);
                        ASSERT_FALSE(at.y > -2 && std::abs(at.x) < kFree)
                            << source->Name() << ": " << renderer->Owner().Name() << " stands " << at.x
                            << " beside the middle";
                    }
            }
            EXPECT_EQ(types.size(), ScenicSegment::kTypes) << name << variant << " lacks a kind of scenery";
        }
}

} // namespace
} // namespace Krell
