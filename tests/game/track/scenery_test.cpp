// Scenery beside the main track: when the next piece is due, which one it is, and that it can be seen.
#include "engine/render/mesh_renderer.h"
#include "game/track/scenic_generator.h"
#include "tests/game/track/track_world.h"

namespace Krell {
namespace {

struct SceneryTest : testing::Test, TrackWorld {
    // Three straight looks, one of each other kind.
    SceneryTest()
    {
        StandardZone();
        std::vector<Json> scenics;
        auto add = [&](const std::string& name, std::string_view type) {
            scenics.push_back(Template(
                name, {Component("ScenicSegment", {{"m_type", type}}), Component("MeshRenderer", {{"mesh", "Cube"}})}));
        };
        for (auto& member : EnumOf<ScenicSegment::Type>().Members())
            add("Beside" + std::string(member.name), member.name);
        for (auto* name : {"Cliffs", "Woods"}) add(name, "Straight");
        for (std::string variant : {"", "_low", "_ultralow"})
            Write("zones/Zone1_scenic_data" + variant + ".asset",
                  {{"type", "TrackResourcesScenicData"}, {"m_zoneScenics", scenics}});
    }
    void Begin()
    {
        Start();
        scenery = &SceneObject::Create("Scenery").Add<ScenicGenerator>();
    }
    // The type of what a new segment brought along, or nothing.
    std::string Grow()
    {
        constexpr int kVisible = 12;
        auto segment = Build();
        size_t count = scenery->Placed().size();
        auto last = count ? scenery->Placed().back() : nullptr;
        scenery->StartRoutine(scenery->TryBuildScenic(segment, generator->LastSection(), kVisible, true));
        loop.Frames(2);
        auto& placed = scenery->Placed();
        if (placed.empty() || (placed.back() == last && placed.size() == count)) return "";
        EXPECT_TRUE(IsNear(placed.back()->Owner().Position(), segment->Owner().Position()));
        return std::string(NameOf(placed.back()->m_type));
    }
    static std::string Look(const Ref<ScenicSegment>& piece)
    {
        std::string name = piece->Owner().Name();
        return name.substr(0, name.find(' '));
    }
    Ref<ScenicGenerator> scenery;
};

TEST_F(SceneryTest, CoversTheTrackAndStaysVisible)
{
    Begin();
    std::set<uint64_t> objects;
    for (int number = 0; number < 62; ++number) {
        std::string expected = number == 0 ? "Start" : number >= 6 && (number - 6) % 4 == 0 ? "Straight" : "";
        EXPECT_EQ(Grow(), expected) << "at segment " << number;
        int covered = 0;
        for (auto& piece : scenery->Placed()) {
            covered += piece->NumSegmentsCovered();
            objects.insert(piece.Id());
            EXPECT_TRUE(piece->Get<MeshRenderer>()->IsActiveAndEnabled()) << Look(piece) << " is dark";
        }
        EXPECT_LE(covered, 12 + 6 + 4);
        EXPECT_GE(covered, std::min(number, 14));
    }
    EXPECT_LE(objects.size(), 8u) << "the piece that is left behind becomes the next one";
}

struct SceneryAtJunctionTest : SceneryTest, testing::WithParamInterface<std::pair<std::string, std::string>> {};

TEST_P(SceneryAtJunctionTest, IsMadeForIt)
{
    auto [fork, expected] = GetParam();
    List("Main", {Section("Junction", Json::object(), {{.fields = {{"m_type", fork}}}})});
    Begin();
    for (int number = 0; number < 6; ++number) Grow();
    EXPECT_EQ(Grow(), expected);
}
INSTANTIATE_TEST_SUITE_P(All, SceneryAtJunctionTest,
                         testing::Values(std::pair("ForkLeft", "TurnLeft"), std::pair("ForkRight", "TurnRight"),
                                         std::pair("ForkSplit", "Fork"), std::pair("Fork3", "Fork")));

TEST_F(SceneryTest, NoLookFollowsItself)
{
    Begin();
    std::string last;
    std::map<std::string, int> seen;
    for (int i = 0; i < 60; ++i) {
        auto piece = scenery->GetNextScenicSegment(ScenicSegment::Type::Straight);
        EXPECT_NE(Look(piece), last);
        ++seen[last = Look(piece)];
        scenery->DespawnScenic(piece);
    }
    for (auto& [name, count] : seen) EXPECT_EQ(count, 20) << name << ": each once before any comes again";
    EXPECT_EQ(seen.size(), 3u);
}

} // namespace
} // namespace Krell
