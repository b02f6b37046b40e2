// What a run says while it runs.
#include "engine/ui/text.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/combo.h"
#include "game/run/lungeing.h"
#include "game/run/scoring.h"
#include "game/runscreens/hud/gameplay_hud.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_registry.h"
#include "game/ui/property_reference.h"
#include "tests/game/runner/run_start.h"

namespace Krell {
namespace {

using Page = OverlayPageIdentifier;

Ref<OverlayPage> Overlay(Page page) { return GuiPageRegistry::GetGuiPageIfLoaded<OverlayPage>(int32_t(page)); }
std::string TextOf(Page page, std::string_view path) // of the widget there
{
    auto object = Overlay(page)->Owner().FindChild(path);
    return object && object->Get<Text>() ? object->Get<Text>()->text : "there is no " + std::string(path);
}

TEST(HudTest, TellsHowTheRunGoes)
{
    RunStart run;
    run.SteerByItself();
    run.loop.Frames(2);
    auto& stats = *PlayerStats::Instance();
    auto distance = [&](int metres) {
        stats.ResetStat(PlayerStat::DistanceRun_Run);
        stats.IncreaseStatBy(GenericPlayerStat::DistanceRun, metres);
        run.loop.Frames(1);
        return TextOf(Page::ingameHUD, "Content/Distance");
    };
    EXPECT_EQ(distance(9990).substr(0, 4), "9,99"); // perhaps a metre more
    EXPECT_EQ(distance(10990), "10 km");

    WithPlayerStateWriter("Test", [](PlayerStateWriter& writer) { writer.PlayerState().SetGlobalMultiplier(3.5f); });
    run.Runner().SetScoreDoublerMode(true);
    run.loop.Frames(2);
    EXPECT_EQ(TextOf(Page::ingameHUD, "Content/Multiplier/Value"), "×7");
    EXPECT_TRUE(Overlay(Page::ingameHUD)->Owner().FindChild("Content/Power-ups/Double score")->IsActive());
    EXPECT_FALSE(Overlay(Page::ingameHUD)->Owner().FindChild("Content/Power-ups/Shield")->IsActive());
}

// A lunge that is cut short, or a full meter that is emptied, tells nobody.
TEST(HudTest, TheMeterGlowsOnlyForALunge)
{
    RunStart run;
    run.SteerByItself();
    auto& lunge = *Lungeing::Instance();
    auto glows = [&] {
        run.loop.Frames(5);
        return Overlay(Page::ingameHUD)->Owner().FindChild("Content/Lunge/Power")->IsActive();
    };
    lunge.RequestInstantLunge();
    EXPECT_TRUE(glows());
    lunge.ResetState();
    EXPECT_FALSE(glows());
    lunge.FillLungeMeter();
    EXPECT_TRUE(glows());
    lunge.DepleteLungeMeter();
    EXPECT_FALSE(glows());
    EXPECT_GT(lunge.IncreaseCharge(10), 0) << "it fills anew";
}

TEST(HudTest, HitsAddUpInOneLabelWithinAMoment)
{
    RunStart run;
    run.SteerByItself();
    auto label = [](int number) {
        return TextOf(Page::ingame_floating_score, "Content/Score " + std::to_string(number) + "/Words");
    };
    auto smash = [] {
        return Scoring::Instance()->AddSpecificScoreBeforeMultipliers(ScoreCriteria::EnemiesDestroyed, 1, 50);
    };
    int first = smash();
    first += smash();
    EXPECT_EQ(label(2), std::to_string(first)); // the first one is the last of the round
    run.loop.Frames(130);
    int second = smash();
    EXPECT_EQ(label(3), std::to_string(second));
    EXPECT_EQ(label(2), std::to_string(first));
    run.loop.Frames(2);
    EXPECT_TRUE(OverlaySystem::Instance().IsOpen(Page::combo));
}

TEST(HudTest, BankedRingsShowTheirMultiplier)
{
    struct Case {
        int stages, rings;
        const char *before, *total, *previous, *used;
    };
    RunStart run;
    for (auto& [stages, rings, before, total, previous, used] :
         {Case{1, 12, "12", "12", "×1", "×1"}, Case{4, 30, "30", "120", "×3", "×4"},
          Case{7, 10, "10", "50", "×5", "×5"}}) {
        SCOPED_TRACE(stages);
        auto& stats = *PlayerStats::Instance();
        stats.ResetStat(PlayerStat::Stages_Run);
        stats.IncreaseStatBy(GenericPlayerStat::Stages, stages);
        Scoring::Instance()->ResetCurrentHeldRings();
        Scoring::Instance()->AddScore(ScoreCriteria::RingsCollected, float(rings));
        QXEventDispatch::GenerateEvent("StartBankRings");
        run.loop.Frames(2);
        EXPECT_EQ(TextOf(Page::ingame_ringsbanked, "Content/Card/Before"), before);
        EXPECT_EQ(TextOf(Page::ingame_ringsbanked, "Content/Card/Total"), total);
        EXPECT_EQ(TextOf(Page::ingame_ringsbanked, "Content/Card/Multiplier/Old"), previous);
        EXPECT_EQ(TextOf(Page::ingame_ringsbanked, "Content/Card/Multiplier/New"), used);
        ASSERT_TRUE(run.Until([] { return !OverlaySystem::Instance().IsOpen(Page::ingame_ringsbanked); }, 5));
        run.loop.Frames(20);
    }
}

} // namespace
} // namespace Krell
