// Zones: which one is loaded in the end, whatever was asked for, and what is left of it afterwards.
#include "engine/content/resources.h"
#include "tests/game/track/track_world.h"

namespace Krell {
namespace {

struct ZoneTest : testing::Test, TrackWorld {
    Ref<TrackResourcesManager> manager;
    ZoneTest()
    {
        for (auto zone : {"Zone1", "Zone2", "Party"}) StandardZone(zone);
        Start();
        loop.errors.clear(); // three of the normal zones are missing
        manager = TrackResourcesManager::Instance();
    }
    int TrackObjects() // with all that the pools hold
    {
        return TrackResourcesManager::TrackPools()->Owner().ChildCount();
    }
};

TEST_F(ZoneTest, ZonesThatCannotBeLoadedArePassedOver)
{
    struct Case {
        std::vector<std::string> zones;
        int index;
        std::string loaded;
    };
    const Case cases[] = {
        {{"Party", "Zone2"}, 1, "Zone2"},
        {{"Zone2", "Party", "Nowhere"}, 2, "Zone2"},
        {{"../zones/Party", "Zone 2", "", "Party"}, 0, "Party"},
        {{"../zones/Party"}, 7, "Zone1"}, // of the normal list
        {{}, 0, "Zone1"},
    };
    for (auto& c : cases) {
        manager->StartRoutine(manager->LoadZone(c.index, c.zones));
        loop.Frames(20);
        EXPECT_TRUE(TrackResourcesManager::IsLoaded());
        EXPECT_EQ(manager->CurrentZoneID(), c.loaded);
        EXPECT_EQ(std::erase_if(loop.errors,
                                [](auto& error) { return error.find("the next one takes its place") == error.npos; }),
                  0u);
    }
    EXPECT_FALSE(loop.errors.empty());
    loop.errors.clear();
    EXPECT_EQ(manager->GetNextZone(), 1);
    manager->RebaseZone(0, {"Party", "Zone1"});
    EXPECT_EQ(manager->CurrentZoneIndex(), 1);
    EXPECT_EQ(manager->GetNextZone(), 0);
}

// A track reset may ask for a zone while another change is under way.
TEST_F(ZoneTest, OneLoadAtATimeAndNothingIsLeftBehind)
{
    manager->StartRoutine(manager->LoadZone(0, {"Party"}));
    loop.Frames(20);
    int objects = TrackObjects();
    std::string told;
    auto connection = TrackResourcesManager::OnZoneLoaded(
        [&](const TrackResourcesZoneData&) { told += manager->CurrentZoneID() + " "; });
    for (int round = 0; round < 5; ++round) {
        manager->StartRoutine(manager->UnLoadZone());
        loop.Frames(round);
        manager->StartRoutine(manager->LoadZone(0, {"Zone2"}));
        manager->StartRoutine(manager->UnLoadZone());
        manager->StartRoutine(manager->LoadZone(0, {"Party"}));
        loop.Frames(40);
        EXPECT_EQ(manager->CurrentZoneID(), "Party");
        EXPECT_EQ(TrackObjects(), objects);
    }
    EXPECT_EQ(told, "Party Zone2 Party Zone2 Party Zone2 Party Zone2 Party Zone2 Party ");
    manager->StartRoutine(manager->UnLoadZone());
    loop.Frames(10);
    EXPECT_FALSE(TrackResourcesManager::IsLoaded());
    EXPECT_FALSE(Resources::Load<TrackResourcesZoneData>("zones/Nowhere"));
    EXPECT_TRUE(manager->Pieces().empty());
}

TEST_F(ZoneTest, PoolsBeginWithWhatASegmentOrTwoWillNeed)
{
    using P = TrackPiece::Type;
    using O = TrackObstacle::Type;
    auto piece = Objects::FindFirst<TrackPiece>(true);
    auto obstacle = Objects::FindFirst<TrackObstacle>(true);
    ASSERT_TRUE(piece && obstacle);
    struct PieceCase {
        P type;
        TrackPiece::Lane lane;
        bool secondLevel;
        int size;
    };
    for (auto& c : {PieceCase{P::Tunnel, TrackPiece::Lane::Any, false, 27},
                    {P::Up, TrackPiece::Lane::Any, true, 6},
                    {P::TurnLeft, TrackPiece::Lane::Left, true, 1},
                    {P::Gap, TrackPiece::Lane::Left, false, 8}}) {
        piece->m_type = c.type;
        piece->m_lane = c.lane;
        piece->m_isOnlySecondLevel = c.secondLevel;
        EXPECT_EQ(TrackResourcesManager::GuessPoolSize(*piece), c.size) << NameOf(c.type);
    }
    struct ObstacleCase {
        O type;
        TrackPiece::Lane lane;
        int size;
    };
    for (auto& c : {ObstacleCase{O::Trap, TrackPiece::Lane::Left, 9}, {O::High, TrackPiece::Lane::Any, 8}}) {
        obstacle->m_type = c.type;
        obstacle->m_lane = c.lane;
        EXPECT_EQ(TrackResourcesManager::GuessPoolSize(*obstacle), c.size) << NameOf(c.type);
    }
}

} // namespace
} // namespace Krell
