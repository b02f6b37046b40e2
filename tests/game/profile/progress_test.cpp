// What runs are worth afterwards: missions, experience and the ladder, through kills and restarts.
#include "game/foundation/event_dispatch.h"
#include "game/foundation/property_store.h"
#include "game/profile/inventory/inbox_manager.h"
#include "game/profile/progression/mission_manager.h"
#include "game/profile/progression/player_stats.h"
#include "game/profile/progression/progress_ladder_manager.h"
#include "game/profile/progression/session_tracker.h"
#include "game/profile/state/player_state_manager.h"
#include "game/views/flow_view.h"
#include "game/views/run_view.h"
#include "tests/engine/game_loop.h"

namespace Krell {
namespace {

using GenericStat = PlayerStats::GenericStat;

constexpr const char* kScene = R"({"objects": [
 {"name": "Ladder", "components": [
  {"type": "FeatureUnlockManager"},
  {"type": "ProgressLadderManager", "m_progressLadderItemList": [
   {"m_xpThreshold": 0}, {"m_xpThreshold": 100, "m_levelRewardList": [
     {"m_rewardType": "MultiplierUpgrade", "m_rewardQuantity": 1.5},
     {"m_rewardType": "PrizeBox", "m_rewardIdentifier": "GoldBox"}]},
   {"m_xpThreshold": 150}, {"m_xpThreshold": 250}]}]},
 {"name": "Missions", "components": [{"type": "MissionManager", "m_criteria": [
  {"m_key": "distance", "m_type": "CriteriaDistance", "m_playerStat": "DistanceRun_Run"},
  {"m_key": "bank_rings", "m_type": "CriteriaBankRings", "m_playerStat": "RingsBanked_Run"},
  {"m_key": "enemies", "m_type": "CriteriaDestroyEnemy", "m_playerStat": "EnemiesDestroyed_Run"},
  {"m_key": "lanes", "m_type": "CriteriaChangeLanes", "m_playerStat": "ChangedLane_Run"}]}]},
 {"name": "A0", "components": [
  {"type": "Mission", "m_NumericalTarget": 2000, "m_InOneRun": false, "m_primaryCriteria": "CriteriaDistance"},
  {"type": "Reward", "m_productId": "XP", "m_integer": 200}, {"type": "Reward", "m_productId": "GoldRing", "m_integer": 50}]},
 {"name": "A1", "components": [
  {"type": "Mission", "m_ID": 1, "m_NumericalTarget": 20, "m_primaryCriteria": "CriteriaBankRings"}]},
 {"name": "B0", "components": [
  {"type": "Mission", "m_IsChainA": false, "m_NumericalTarget": 500, "m_primaryCriteria": "CriteriaDistance",
   "m_secondaryCriteria": "CriteriaChangeLanes", "m_secondaryFunction": "MustBeEqualToSecondaryCriteria"}]},
 {"name": "B1", "components": [
  {"type": "Mission", "m_ID": 1, "m_IsChainA": false, "m_NumericalTarget": 100, "m_InOneRun": false,
   "m_primaryCriteria": "CriteriaDistance",
   "m_secondaryCriteria": "CriteriaDestroyEnemy", "m_secondaryFunction": "MustBeAtLeastSecondaryCriteria",
   "m_secondaryTarget": 3}]}]})";

class Hears : public Component {
    TYPE(Hears)
public:
    int missions = 0;

private:
    void Event_ShowMissionCompleted(Mission*) { ++missions; }
};
DESCRIBE(Hears, Component) { PRIVATE_MEMBERS(Event_ShowMissionCompleted) }

// One start of the game on a folder that outlives it, as far as progress is concerned. Destroyed, it is killed.
struct ProgressStart {
    explicit ProgressStart(const TemporaryFolder& folder, const char* content = nullptr) : loop(Options(folder, content))
    {
        auto& object = SceneObject::Create("managers");
        for (auto* type : {"PlayerStateManager", "PlayerStats", "CharacterUnLocks", "PrizeManager", "InboxManager"})
            object.Add(type);
        if (!content) loop.content.Write("scenes/s_missions.json", kScene);
        Scenes::Load("s_missions");
        loop.Frames(2);
        QXPropertyStore::SetKey("three-lanes-7");
        QXPropertyStore::Load();
    }
    static EngineOptions Options(const TemporaryFolder& folder, const char* content)
    {
        EngineOptions options;
        if (content) options.content = std::filesystem::absolute(content);
        options.persistent = folder.Path();
        options.settings = {{"edition", "kids"},
                            {"savePlaceholderPassphrase", "not-yet-the-passphrase"},
                            {"saveVector", "0123456789abcdef"}};
        return options;
    }
    MissionManager& Missions() { return *MissionManager::Instance(); }
    const ProfileValues& Profile() { return PlayerState::Instance()->Values(); }
    void BeginRun()
    {
        QXEventDispatch::GenerateEvent("ResetRunning"); // the track has been built anew
        Missions().StartMissions();
        QXEventDispatch::GenerateEvent("StartRunning");
    }
    void Count(GenericStat kind, int64_t amount)
    {
        PlayerStats::Instance()->IncreaseStatBy(kind, amount);
        loop.Frames(1);
    }
    void EndRun()
    {
        WithPlayerStateWriter("Run", [this](PlayerStateWriter& writer) { Missions().EndMissions(writer); });
        Missions().PrepareForResults();
    }
    GameLoop loop;
};

struct ProgressTest : testing::Test {
    TemporaryFolder folder;
};

TEST_F(ProgressTest, AMissionAddsUpOverRunsAndKills)
{
    for (int way : {1200, 500}) {
        ProgressStart start(folder);
        start.BeginRun();
        start.Count(GenericStat::DistanceRun, way);
        start.EndRun();
    }
    ProgressStart start(folder);
    auto& hears = SceneObject::Create("hears").Add<Hears>();
    QXEventDispatch::RegisterInterest("ShowMissionCompleted", &hears);
    EXPECT_EQ(start.Profile().ChainAMissionProgress, 1700);
    EXPECT_EQ(start.Profile().ChainAMissionRuns, 2);
    start.BeginRun();
    start.Count(GenericStat::TimeRun, 1000);
    start.Count(GenericStat::DistanceRun, 300);
    start.loop.Frames(170);
    EXPECT_EQ(hears.missions, 0) << "nobody reads in the first four seconds";
    start.loop.Frames(20);
    EXPECT_EQ(hears.missions, 1);
    auto transactions = PlayerStateManager::Instance()->PlayerStateDataTransactions().size();
    start.EndRun();
    EXPECT_EQ(PlayerStateManager::Instance()->PlayerStateDataTransactions().size(), transactions + 1);
    EXPECT_EQ(start.Profile().ChainAMission, 1);
    EXPECT_EQ(start.Profile().ChainAMissionProgress, 0);
    ASSERT_EQ(start.Profile().LocalInboxItems.size(), 2u);
    EXPECT_EQ(start.Profile().LocalInboxItems[0].ProductId, "XP");

    // The next one is reached by the rings that the end of the run banks; and a run goes on without the pages after it.
    start.BeginRun();
    PlayerStats::Instance()->IncreaseStatBy(GenericStat::RingsBanked, 20);
    start.EndRun();
    EXPECT_EQ(start.Profile().ChainAMission, 0) << "the chain begins anew";
    start.BeginRun();
    EXPECT_EQ(start.Missions().GetCurrentMission(true)->CalculateProgress(), 0);
}

TEST_F(ProgressTest, Conditions)
{
    ProgressStart start(folder);
    start.BeginRun();
    auto mission = start.Missions().GetCurrentMission(false);
    start.Count(GenericStat::DistanceRun, 400);
    EXPECT_EQ(mission->CalculateProgress(), 400);
    start.Count(GenericStat::ChangedLane, 1);
    EXPECT_EQ(mission->CalculateProgress(), 0);
    start.Count(GenericStat::DistanceRun, 500);
    EXPECT_TRUE(mission->IsComplete());
    start.EndRun();
    start.Missions().ProcessEndRun(MissionManager::BothChains);

    start.BeginRun();
    mission = start.Missions().GetCurrentMission(false);
    for (int enemy = 0; enemy < 3; ++enemy) {
        start.Count(GenericStat::DistanceRun, 50);
        EXPECT_EQ(mission->CalculateProgress(), 0);
        start.Count(GenericStat::EnemiesDestroyed, 1);
    }
    start.Count(GenericStat::DistanceRun, 60);
    EXPECT_EQ(mission->CalculateProgress(), 60) << "only what comes after the third";
    start.EndRun();

    start.BeginRun();
    start.Count(GenericStat::DistanceRun, 30);
    EXPECT_EQ(mission->CalculateProgress(), 60) << "the next run has to meet the condition, too";
}

// The answer to the purchase may come when the missions' page has gone.
TEST_F(ProgressTest, ASkippedMissionPaysOnce)
{
    ProgressStart start(folder);
    auto mission = start.Missions().GetCurrentMission(true);
    mission->SetComplete(true);
    start.Missions().Skipped(*mission);
    start.Missions().StoreCompletedMissionProgress(nullptr);
    auto letters = start.Profile().LocalInboxItems.size();
    start.BeginRun();
    start.loop.Frames(1);
    start.EndRun();
    EXPECT_EQ(start.Profile().ChainAMission, 1);
    EXPECT_EQ(start.Profile().LocalInboxItems.size(), letters);
}

TEST_F(ProgressTest, AProfileThatArrivesInMidRunBringsItsOwnMissions)
{
    ProgressStart start(folder);
    auto& profiles = *PlayerStateManager::Instance();
    auto other = profiles.CurrentDictionary();
    other.Edit()["ChainAMission"] = "1";
    start.BeginRun();
    profiles.OnDownloadedNewState(other, 1);
    start.EndRun();
    start.BeginRun();
    start.Count(GenericStat::DistanceRun, 5000); // enough for the mission of before
    start.EndRun();
    EXPECT_EQ(start.Profile().ChainAMission, 1);
}

TEST_F(ProgressTest, AnOlderCopyOfTheProfileHasItsMissionsStillToDo)
{
    ProgressStart start(folder);
    start.BeginRun();
    start.Count(GenericStat::DistanceRun, 700);
    start.EndRun();
    auto older = PlayerStateManager::Instance()->CurrentDictionary();
    auto mission = start.Missions().GetCurrentMission(true);
    start.BeginRun();
    start.Count(GenericStat::DistanceRun, 2000);
    start.EndRun();
    EXPECT_TRUE(mission->IsComplete());
    PlayerStateManager::Instance()->OnDownloadedNewState(older, 1);
    EXPECT_EQ(start.Missions().GetCurrentMission(true), mission);
    EXPECT_FALSE(mission->IsComplete());
    EXPECT_EQ(mission->CalculateProgress(), 700);
}

TEST_F(ProgressTest, LevelsPayOnceInOneTransaction)
{
    ProgressStart start(folder);
    auto ladder = ProgressLadderManager::Instance();
    for (auto [xp, level] : {std::pair(0, 0), {99, 0}, {100, 1}, {499, 2}, {500, 3}})
        EXPECT_EQ(ladder->GetLevelForXp(xp), level) << xp;
    EXPECT_EQ(ladder->GetXpForLevel(7), 500);
    WithPlayerStateWriter("XP", [](PlayerStateWriter& writer) { writer.PlayerState().AddXP(100000); });
    EXPECT_EQ(start.Profile().XP, 500);

    ladder->ProgressLevelAchieved(100, 0, 1);
    start.loop.ExpectError("no scene for the page"); // there are no screens here
    EXPECT_EQ(start.Profile().LocalInboxItems.size(), 1u);
    EXPECT_EQ(start.Profile().GlobalMultiplier, 1.5f);
    EXPECT_EQ(start.Profile().ProgressLadderAnimatedXPAmount, 100);
    auto last = PlayerStateManager::Instance()->PlayerStateDataTransactions().back();
    EXPECT_EQ(last.TransactionName, "Progress Ladder Level Up");
    auto info = ladder->DeQueueInterstitialInfo();
    ASSERT_TRUE(info);
    EXPECT_EQ(info->type, InterstitialRewardType::Combo);
    EXPECT_FALSE(ladder->DeQueueInterstitialInfo()) << "box and multiplier are told together";
}

// A run in which everything happens that a mission asks for.
class Everything final : public Object, public FlowView, public RunView {
    TYPE(Everything)
public:
    int64_t GetCurrentScore() const override { return score; }
    int GetLongestCombo() const override { return combo; }
    CharacterDefines::Type GetCharacterInSlot(int) const override { return CharacterDefines::Type::Jorrin; }
    int64_t score = 0;
    int combo = 0;
    void Reach(MissionCriteria::CriteriaType kind, int amount)
    {
        auto& criterion = *MissionManager::Instance()->FindMissionCriteriaByType(kind);
        if (kind == MissionCriteria::CriteriaType::CriteriaScore) score += amount;
        if (kind == MissionCriteria::CriteriaType::CriteriaComboLength) combo = std::max(combo, amount);
        if (!criterion.m_usePlayerStat) return;
        std::string name(NameOf(criterion.m_playerStat));
        PlayerStats::Instance()->IncreaseStatBy(*ValueOf<GenericStat>(name.substr(0, name.find('_'))), amount);
    }
};
DESCRIBE(Everything, Object) {}

// All missions that ship, one after the other and round again: each can be completed and pays, and a long life neither
// grows the save nor changes with a restart.
TEST_F(ProgressTest, TheShippedMissionsGoRound)
{
    std::map<std::string, std::string, std::less<>> before;
    uintmax_t early = 0, late = 0; // the largest save of each half of a life
    {
        ProgressStart start(folder, "content");
        Everything run;
        FlowView::SetCurrent(&run);
        RunView::SetCurrent(&run);
        WithPlayerStateWriter("level", [](PlayerStateWriter& writer) {
            writer.PlayerState().SetCharacterState(CharacterDefines::Type::Jorrin, {3});
        });
        int completed, total, paid = 0;
        start.Missions().GetOverallMissionProgress(completed, total);
        EXPECT_GE(total, 100);
        for (int round = 0; round < total; ++round) {
            run.score = run.combo = 0;
            start.BeginRun();
            for (bool chainA : {true, false}) {
                auto mission = start.Missions().GetCurrentMission(chainA);
                if (!mission) continue;
                if (mission->SecondaryFunction() == Mission::SecondaryCriteriaFunction::MustBeAtLeastSecondaryCriteria)
                    run.Reach(mission->SecondaryCriteria(), mission->SecondaryTarget());
                mission->CalculateProgress();
                run.Reach(mission->PrimaryCriteria(), mission->NumericalTarget());
                EXPECT_GE(mission->CalculateProgress(), mission->NumericalTarget()) << mission->Owner().Name();
            }
            start.EndRun();
            start.Missions().ProcessEndRun(MissionManager::BothChains);
            WithPlayerStateWriter("Claim", [&](PlayerStateWriter& writer) {
                for (; !start.Profile().LocalInboxItems.empty(); ++paid) writer.PlayerState().RemoveFromInbox(0);
            });
            auto& largest = round < total / 2 ? early : late;
            largest = std::max(largest, std::filesystem::file_size(folder.Path() / "save"));
        }
        EXPECT_GE(paid, 2 * total);
        EXPECT_LT(late, early * 11 / 10);
        for (auto& [key, value] : PlayerStateManager::Instance()->CurrentDictionary().getDictionary()) before[key] = value;
    }
    ProgressStart start(folder, "content");
    for (auto& [key, value] : PlayerStateManager::Instance()->CurrentDictionary().getDictionary())
        if (key.find("TimeGameOpen") == key.npos) { EXPECT_EQ(before[key], value) << key; }
}

} // namespace
} // namespace Krell
