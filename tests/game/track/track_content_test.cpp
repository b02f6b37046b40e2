// The game's own sections and zones fit together: whatever a section asks for, every zone has. What is missing would
// only be left out in a run, and nobody might notice.
#include "engine/content/resources.h"
#include "game/setup.h"
#include "game/track/object_kinds.h"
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
            EXPECT_TRUE(looks.Has(obstacle->m_type, obstacle->m_placement, obstacle->m_lane))
                << where << "no " << NameOf(obstacle->m_type) << ", " << NameOf(obstacle->m_placement) << " for "
                << object->Name();
        }
    }
};

TEST_F(TrackContentTest, EveryZoneHasWhatTheSectionsAskFor)
{
    auto main = TemplateSectionList::Load(TemplateGroups::Group::Main);
    if (!main) GTEST_SKIP() << "there are no sections yet";

    Looks common{"the common set"};
    common.Add("Common");
    std::vector<Looks> zones;
    std::set<std::string> zoneNames(TrackResourcesManager::NormalZones().begin(),
                                    TrackResourcesManager::NormalZones().end());
    for (auto& name : zoneNames) {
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

    float hardest = 1;
    auto sections = main->Sections();
    for (auto& section : sections) hardest = std::max(hardest, section->m_difficultyMax);
    for (float difficulty = 1; difficulty <= hardest; ++difficulty) {
        int normal = 0, exits = 0;
        for (auto& section : sections)
            if (section->IsForDifficulty(difficulty)) {
                exits += section->m_isTunnelExit;
                normal += !section->m_isTunnelExit && !section->m_isGroundRails;
            }
        EXPECT_GE(normal, 2) << "sections at difficulty " << difficulty;
        EXPECT_GE(exits, 1) << "tunnel exits at difficulty " << difficulty;
    }
    loop.errors.clear(); // told above, more kindly
}

} // namespace
} // namespace Krell
