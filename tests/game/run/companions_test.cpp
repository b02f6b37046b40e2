// Companions from the profile into a run and back, with the catalogue that ships.
#include "engine/bridge/bridge.h"
#include "engine/input/input.h"
#include "game/profile/companions/sprite_database.h"
#include "game/profile/companions/sprite_drop_manager.h"
#include "game/profile/progression/counting.h"
#include "game/profile/progression/end_run.h"
#include "game/run/combo.h"
#include "game/run/companions/sprite_effects.h"
#include "game/run/lungeing.h"
#include "game/run/pause_system.h"
#include "game/run/power_up_manager.h"
#include "game/run/scoring.h"
#include "game/vaz/team_snapshot.h"
#include "tests/game/runner/run_start.h"
#include <set>

namespace Krell {
namespace {

using SpriteType = SpriteDefines::SpriteType;
using Companions = std::vector<SpriteDefinition>;

SpriteInventory& Inventory() { return *SpriteInventory::Instance(); }
SpriteDefinition Durable(const char* name) { return SpriteDefinition::Create(SpriteType::Durable, name); }
SpriteDefinition Consumable(const char* name) { return SpriteDefinition::Create(SpriteType::Consumable, name); }

// The player owns these and takes them along, in the order of the slots.
void Equip(const Companions& companions, int level = 0)
{
    WithPlayerStateWriter("Test", [&](PlayerStateWriter& writer) {
        Inventory().ClearInventory(writer);
        for (auto& one : companions)
            Inventory().Add(one.Type == SpriteType::Durable ? Inventory().CreateSpriteInstance(one, {level})
                                                            : Inventory().CreateSpriteInstance(one),
                            writer);
        Inventory().SetSpriteSlots(std::array{0, 1, 2}, writer);
    });
}

struct CompanionRun : GameStart {
    explicit CompanionRun(const Companions& companions, int level = 0)
    {
        UntilMenu("landing");
        SaveTeam({CharacterDefines::Type::None, CharacterDefines::Type::Jorrin});
        Equip(companions, level);
        GameFlow::Instance()->StartFreeRun();
        Until([] { return GameFlow::Instance()->RunInProgress(); }, 30);
    }
    void UntilRunning()
    {
        Until([] { return RunStart::Movement().CurrentState() != RunStart::Intro; });
        loop.Frames(2);
    }
    void SteerByItself() { SceneObject::Create("Autopilot").Add<Autopilot>(); }
};

// --- each ability, in a run ------------------------------------------------------------------------------------------

using Measure = float (*)(CompanionRun&);

float CollectTenRings(CompanionRun&)
{
    Scoring::Instance()->AddScore(ScoreCriteria::RingsCollected, 10);
    return float(Scoring::Instance()->CurrentHeldRings());
}
float LoseHundredRings(CompanionRun&) // what is banked of them
{
    Scoring::Instance()->AddScore(ScoreCriteria::RingsCollected, 100);
    RunStart::Runner().TakeSoftHit(false);
    return float(Counted(PlayerStat::RingsBanked_Run));
}
float ScoreOfAnEnemy(CompanionRun&)
{
    int64_t before = Scoring::Instance()->GetTotalScoreFromCriteria(ScoreCriteria::EnemiesDestroyed);
    Scoring::Instance()->AddScore(ScoreCriteria::EnemiesDestroyed, 1);
    return float(Scoring::Instance()->GetTotalScoreFromCriteria(ScoreCriteria::EnemiesDestroyed) - before);
}
float ComboLasts(CompanionRun& run)
{
    bool ended = false;
    auto end = Krell::Combo::Instance()->OnComboEnd.Add([&] { ended = true; });
    Scoring::Instance()->AddScore(ScoreCriteria::EnemiesDestroyed, 1);
    int frames = 0;
    for (; !ended && frames < 600; ++frames) run.loop.Frames(1);
    return float(frames) / 60;
}
float RevivesOfFourDeaths(CompanionRun& run)
{
    for (int death = 0; death < 4 && DialogSystem::Instance().Empty(); ++death) {
        RunStart::Movement().TriggerDeathState(false);
        run.loop.Frames(300);
    }
    return float(Counted(PlayerStat::FreeSpriteRevive_Run));
}
float BeamLength(CompanionRun&)
{
    int length = RunStart::Runner().CalcGrapnelTrackLength();
    EXPECT_EQ(RunnerView::s_beamDefaults->length(), length) << "the first one lies there before he comes";
    return float(length);
}
template<PowerUp::Type kind> float Share(CompanionRun& run) // of a hundred placements
{
    if (kind == PowerUp::Type::Grapnel) { // no beams so early in a run
        run.SteerByItself();
        run.Until([] { return TracksManager::Instance()->CanSpawnGrapnel(); }, 120);
    }
    auto& placement = SceneObject::Create("Placement").Add<PowerUp>();
    int count = 0;
    for (int i = 0; i < 40'000; ++i) count += PowerUpManager::Instance()->PickRandomPowerUp(true, placement) == kind;
    return float(count) / 400;
}
float TenOfLunge(CompanionRun&)
{
    Lungeing::Instance()->DepleteLungeMeter();
    return Lungeing::Instance()->IncreaseCharge(10);
}
float LungeDrain(CompanionRun& run) // how long a full meter lasts
{
    Lungeing::Instance()->FillLungeMeter();
    Lungeing::Instance()->RequestLunge();
    run.Until([] { return Lungeing::Instance()->IsLungeing(); });
    run.loop.Frames(2);
    float before = Lungeing::Instance()->GetChargeProgress();
    run.loop.Frames(30);
    return 0.5f / (before - Lungeing::Instance()->GetChargeProgress());
}
float IsLungeing(CompanionRun& run)
{
    return run.Until([] { return Lungeing::Instance()->IsLungeing(); }, 5);
}
float Lasts(CompanionRun& run, bool (Character::*isOn)() const)
{
    run.SteerByItself();
    int frames = 0;
    for (; (RunStart::Runner().*isOn)() && frames < 3600; ++frames) {
        RunStart::Runner().ClearPlaceablesAfterRevive(); // a hit would end it
        for (auto& another : Objects::FindAll<PowerUp>()) another->Collect(); // it would begin anew
        run.loop.Frames(1);
    }
    return float(frames) / 60;
}
float MagnetLasts(CompanionRun& run)
{
    RunStart::Runner().SetMagnetMode(true, Magnetizer::MagneticObject::Rings);
    return Lasts(run, &Character::IsInMagnetMode);
}
float ShieldLasts(CompanionRun& run)
{
    RunStart::Runner().SetShieldMode(true);
    return Lasts(run, &Character::IsInShieldMode);
}
float DoublerLasts(CompanionRun& run)
{
    RunStart::Runner().SetScoreDoublerMode(true);
    return Lasts(run, &Character::IsInScoreDoublerMode);
}

// Three at a time, the durable ones at their last level. Without any of them: 10 rings, none banked, 100 points, 1 s of
// combo, no revive, a beam of 5, chances of 10, 10 of charge, a lunge of 5 s, modes of 10 s.
TEST(CompanionsTest, EveryAbilityThatShipsActsInARun)
{
    using enum PowerUp::Type;
    struct Case {
        SpriteDefinition companion;
        Measure measure;
        float expected, tolerance = 0.1f;
    };
    const std::vector<Case> runs[] = {
        {{Consumable("DoubleRings"), CollectTenRings, 20},
         {Consumable("ComboWindow1s"), ComboLasts, 2},
         {Consumable("ExtraRevive"), RevivesOfFourDeaths, 1}},
        {{Consumable("TripleRings"), CollectTenRings, 30},
         {Consumable("ComboWindow2s"), ComboLasts, 3},
         {Consumable("ExtraReviveX2"), RevivesOfFourDeaths, 2}},
        {{Consumable("QuadRings"), CollectTenRings, 40},
         {Consumable("ComboWindow3s"), ComboLasts, 4},
         {Consumable("ExtraReviveX3"), RevivesOfFourDeaths, 3}},
        {{Durable("GrapnelDuration"), BeamLength, 20},
         {Durable("BankDroppedRings"), LoseHundredRings, 100},
         {Durable("GrapnelFrequency"), Share<Grapnel>, 29, 1}},
        {{Consumable("IncreaseGlobalMultiplier1"), ScoreOfAnEnemy, 150},
         {Durable("LungeFill"), TenOfLunge, 18},
         {Consumable("BankDroppedRings10"), LoseHundredRings, 10}},
        {{Consumable("IncreaseGlobalMultiplier2"), ScoreOfAnEnemy, 200},
         {Durable("LungeDuration"), LungeDrain, 6.9f},
         {Consumable("BankDroppedRings30"), LoseHundredRings, 30}},
        {{Consumable("IncreaseGlobalMultiplier3"), ScoreOfAnEnemy, 250},
         {Durable("MultiplierFrequency"), Share<ScoreDoubler>, 29, 1},
         {Durable("MagnetDuration"), MagnetLasts, 40}},
        {{Durable("MagnetFrequency"), Share<Magnet>, 29, 1},
         {Durable("ShieldDuration"), ShieldLasts, 33},
         {Durable("MultiplierDuration"), DoublerLasts, 25}},
        {{Durable("ShieldFrequency"), Share<Shield>, 29, 1}, {Consumable("HeadstartDuration"), IsLungeing, 1}},
        {{Consumable("MaxPowerupFreq"), Share<Magnet>, 25, 1}},
    };
    std::set<std::string> shown;
    for (auto& cases : runs) {
        Companions companions;
        for (auto& one : cases) companions.push_back(one.companion);
        CompanionRun run(companions, 14);
        run.UntilRunning();
        for (auto& one : cases) {
            shown.insert(*one.companion.Name);
            EXPECT_NEAR(one.measure(run), one.expected, one.tolerance) << *one.companion.Name;
        }
    }
    GameStart game;
    game.loop.Frames(30);
    for (auto& companion : SpriteDatabase::Instance()->GetAllEnabledSprites())
        EXPECT_TRUE(shown.contains(*companion.Name)) << *companion.Name << " has not been tried";
}

// --- around the run --------------------------------------------------------------------------------------------------

TEST(CompanionsTest, FlyAtTheirPlacesAndGoWithTheResults)
{
    CompanionRun run({Durable("ShieldDuration"), Consumable("DoubleRings"), Durable("MagnetDuration")}, 7);
    auto& inventory = Inventory();
    EXPECT_EQ(inventory.GetNumSprites(), 2) << "what serves one run has left the inventory";
    EXPECT_FALSE(inventory.GetSpriteInSlot(1));
    Ref<SpriteInstance> shield = inventory.GetRunningSpriteInSlot(0), rings = inventory.GetRunningSpriteInSlot(1);
    EXPECT_TRUE(rings->IsActive());
    EXPECT_EQ(Counted(PlayerStat::UsedSprite_Run), 3);
    EXPECT_EQ(Counted(PlayerStat::UsedConsumableSprite_Run), 1);
    EXPECT_EQ(Counted(PlayerStat::UsedEvolvedSprite_Run), 2);

    TeamSnapshot team;
    team.SnapshotCurrentTeam();
    EXPECT_EQ(team.m_spriteSlot, (std::array{10, 25, 6}));
    EXPECT_EQ(team.m_spriteSlotLevel, (std::array{7, 0, 7}));

    run.UntilRunning();
    auto distance = [](auto& companion, auto& place) {
        return (companion->Instance()->Position() - place->Position()).Length();
    };
    for (int frame = 0; frame < 60; ++frame) {
        run.loop.Frames(1);
        ASSERT_NEAR(distance(shield, RunStart::Runner().m_spriteTargetRight), 0, 0.001);
        ASSERT_NEAR(distance(rings, RunStart::Runner().m_spriteTargetLeft), 0, 0.001);
    }
    auto effect = shield->Instance()->FindChild("Acting");
    EXPECT_FALSE(effect->IsActive());
    RunStart::Runner().SetShieldMode(true);
    EXPECT_TRUE(effect->IsActive());
    EXPECT_TRUE(shield->Instance()->FindChild("Body/Teen")->IsActive());

    RunStart::Runner().KillPlayer();
    ASSERT_TRUE(run.UntilMenu("results"));
    run.loop.Frames(10);
    EXPECT_FALSE(shield->Instance());
    EXPECT_FALSE(shield->IsActive());
    EXPECT_TRUE(rings) << "the results still show it";
}

TEST(CompanionsTest, WhoTheyHelpUpIsSteeredByTheLastSwipeOfTheCountdown)
{
    CompanionRun run({Consumable("ExtraRevive")});
    run.UntilRunning();
    RunStart::Movement().ForceDeath();
    auto& pause = *PauseSystem::Instance();
    ASSERT_TRUE(run.Until([&] { return pause.IsUnpausing(); }));
    run.loop.Frames(int(pause.UnpauseDuration() * 60) - 9);
    Input::Feed(Key::Up, true);
    Input::Feed(Key::Up, false);
    ASSERT_TRUE(run.Until([&] { return !pause.IsUnpausing(); }));
    run.loop.Frames(5);
    EXPECT_TRUE(RunStart::Movement().IsJumping());
}

TEST(CompanionsTest, AreReportedAlsoWhenTheRunHasUsedThemUp)
{
    GameStart game({}, [](EngineOptions& options) { options.settings["edition"] = "store"; });
    game.UntilMenu("landing");
    Equip({Durable("ShieldDuration"), Consumable("DoubleRings")});
    GameFlow::Instance()->StartFreeRun();
    game.Until([] { return GameFlow::Instance()->RunInProgress(); }, 30);
    EndRun("Test", "Death");
    std::string report;
    for (auto& call : Bridge::Calls())
        if (auto text = call.ToText(); Contains(text, "tq_pve_runend")) report = text;
    for (auto* companion : {"shieldduration", "doublerings"}) EXPECT_TRUE(Contains(report, companion)) << report;
}

// Every other run has one that is used up by it.
TEST(CompanionsTest, ChangeTheTrackOfTheirOwnRun)
{
    GameStart game({}, [](EngineOptions& options) { options.seed = 5; });
    game.UntilMenu("landing");
    SaveTeam({CharacterDefines::Type::None, CharacterDefines::Type::Jorrin});
    size_t powerUps[2] = {}; // on the track as a run begins
    for (int run = 0; run < 20; ++run) {
        bool isLucky = run % 2;
        if (isLucky) Equip({Consumable("MaxPowerupFreq")});
        GameFlow::Instance()->StartFreeRun();
        game.Until([] { return GameFlow::Instance()->RunInProgress(); }, 30);
        powerUps[isLucky] += Objects::FindAll<PowerUp>().size();
        EXPECT_EQ(Scoring::Instance()->GetStartingTeamSnapshot().SpriteForSlot(0) != 0, isLucky);
        EndRun("Test", "Death");
        game.UntilMenu("results");
    }
    // By and large two and a half times as many.
    EXPECT_GT(double(powerUps[true]), 1.5 * double(powerUps[false]));
}

} // namespace
} // namespace Krell
