// Which section comes next, over thousands of them.
#include "engine/content/resources.h"
#include "tests/game/track/track_world.h"

namespace Krell {
namespace {

struct GeneratorWorld : TrackWorld {
    GeneratorWorld() { StandardZone(); }
    // One segment and no lanes: a section a step.
    Json Quick(const std::string& name, float from, float to, const std::string& themes = "",
               Fields fields = Json::object(), size_t segments = 1)
    {
        fields["m_difficultyMin"] = from;
        fields["m_difficultyMax"] = to;
        if (!themes.empty()) fields["m_themes"] = themes;
        return Section(name, fields, std::vector<Plan>(segments, Plan{.lanes = {"", "", ""}}));
    }
    std::string Next()
    {
        Build();
        while (mainTrack->m_segments.size() > 3) generator->DespawnFirstSegment();
        return generator->LastSection() ? generator->LastSection()->Owner().Name() : "none";
    }
    std::string Next(int count)
    {
        std::string names;
        for (int i = 0; i < count; ++i) names += Next() + " ";
        return names;
    }
    Ref<TemplateSection> Find(const std::string& name)
    {
        return Resources::Load<engine::Template>("Track/Sections/" + name)->Get<TemplateSection>();
    }
};
struct TrackGeneratorTest : testing::Test, GeneratorWorld {};

TEST_F(TrackGeneratorTest, SectionsFitTheDifficultyAndComeBackOnlyWhenTheOthersHaveBeenUsed)
{
    std::vector<Json> sections{Quick("Exit", 1, 4, "Orbs", {{"m_isTunnelExit", true}}),
                               Quick("GroundRails", 1, 4, "Orbs", {{"m_isGroundRails", true}})};
    std::string themes[] = {"Rings", "Enemies", "Rings, Enemies"};
    for (int i = 0; i < 12; ++i)
        sections.push_back(Quick("S" + std::to_string(i), float(1 + i % 3), float(2 + i % 3), themes[i % 3]));
    List("Main", sections);
    Start();
    generator->Reset(false);
    std::map<std::string, int> counts;
    for (int difficulty : {1, 2, 3, 4, 2}) {
        TrackGenerator::ChangeDifficulty(float(difficulty));
        Next(2); // the present section ends first
        std::string before;
        for (int i = 0; i < 2000; ++i) {
            std::string name = Next();
            auto section = generator->LastSection();
            ASSERT_TRUE(section && section->IsForDifficulty(float(difficulty))) << name;
            ASSERT_FALSE(section->m_isTunnelExit || section->m_isGroundRails);
            ++counts[name];
        }
    }
    EXPECT_EQ(counts.size(), 12u);
    for (auto& [name, count] : counts) EXPECT_GT(count, 300) << name << " is as good as the others";
}

TEST_F(TrackGeneratorTest, WithoutAThemeNothingRepeatsBeforeAllHaveBeenUsed)
{
    std::vector<Json> sections;
    for (int i = 0; i < 8; ++i) sections.push_back(Quick("S" + std::to_string(i), 1, 1));
    List("Main", sections);
    Start();
    generator->Reset(false);
    for (int round = 0; round < 200; ++round) {
        std::set<std::string> seen;
        for (int i = 0; i < 8; ++i) seen.insert(Next());
        ASSERT_EQ(seen.size(), 8u);
    }
}

TEST_F(TrackGeneratorTest, OtherModesInterruptAndReturn)
{
    List("Main", {Quick("Long", 1, 1, "", Json::object(), 3)});
    for (std::string name : {"A", "B", "C"}) Quick(name, 1, 1);
    Quick("Two", 1, 1, "", Json::object(), 2);
    Start();
    generator->Reset(false);
    EXPECT_EQ(Next(1), "Long ");
    generator->SetGenerationToSpecific(Find("Two"), 2, true, true, false);
    EXPECT_EQ(Next(6), "Two Two Two Two Long Long ");
    EXPECT_EQ(generator->LastSegment(), Find("Long")->Segment(2)) << "went on where it was interrupted";
    Next(1);
    generator->SetGenerationToSpecific(Find("A"), 1, true, true, true);
    EXPECT_EQ(Next(2), "A Long ");
    EXPECT_EQ(generator->LastSegment(), Find("Long")->Segment(0)) << "began anew";
    generator->SetGenerationToSpecific(Find("A"), 1, false, true, false);
    EXPECT_EQ(Next(3), "Long Long A ") << "waits for the section's end";
    generator->SetGenerationToOrdered({Find("A"), Find("Two"), Find("C")}, true, true);
    EXPECT_EQ(Next(6), "A Two Two C A Two ");
    generator->SetGenerationToNormal(false);
    EXPECT_EQ(Next(2), "Two Long ");
}

// The team swap asks for the way out at any time, also while a piece of the tunnel is being built.
TEST(TunnelTest, LeadsOutWhateverExitsThereAre)
{
    for (std::string exit : {"Exit", ""})
        for (bool whileBuilding : {true, false}) {
            GeneratorWorld world;
            std::vector<Json> sections{world.Quick("Normal", 1, 3)};
            if (!exit.empty()) sections.push_back(world.Quick(exit, 2, 3, "", {{"m_isTunnelExit", true}}));
            world.List("Main", sections);
            world.Section("Tunnel", Json::object(), {{}});
            world.Start();
            world.generator->Reset(false);
            world.generator->SetGenerationToSpecific(world.Find("Tunnel"), 0, true, true, false);
            EXPECT_EQ(world.Next(4), "Tunnel Tunnel Tunnel Tunnel ");
            if (whileBuilding) world.BeginToBuild();
            world.loop.Frames(1);
            world.generator->GenerateTunnelExit();
            world.loop.ExpectError("no tunnel exit at difficulty 1");
            world.loop.Frames(10);
            std::string tunnel = exit.empty() && !whileBuilding ? "Tunnel " : ""; // the present section ends first
            EXPECT_EQ(world.Next(3).substr(0, 13),
                      (tunnel + (exit.empty() ? "" : "Exit ") + "Normal Normal ").substr(0, 13));
        }
}

TEST_F(TrackGeneratorTest, ADifficultyWithoutSectionsKeepsThePreviousOnes)
{
    List("Main", {Quick("Easy", 1, 1), Quick("Hard", 3, 3)});
    Start();
    generator->Reset(false);
    Next(1);
    TrackGenerator::ChangeDifficulty(2);
    EXPECT_EQ(Next(3), "Easy Easy Easy ");
    TrackGenerator::ChangeDifficulty(3);
    EXPECT_EQ(Next(3), "Hard Hard Hard ");
    loop.ExpectError("cannot find any templates at difficulty 2 even with IgnoredUsed.");
    loop.errors.clear();
}

} // namespace
} // namespace Krell
