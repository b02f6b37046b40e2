// What the player is given: from boxes, for days and distances, and the tickets that come back by themselves.
#include "game/profile/inventory/daily_login_bonus_manager.h"
#include "game/profile/inventory/distance_prize_manager.h"
#include "game/profile/inventory/inbox_manager.h"
#include "game/profile/inventory/prize_box_manager.h"
#include "game/profile/inventory/prize_manager.h"
#include "game/profile/inventory/ticket_manager.h"
#include "game/profile/progression/player_stats.h"
#include "game/profile/progression/progress_ladder_manager.h"
#include "game/profile/state/player_state_manager.h"
#include "game/store/vendor.h"
#include "game/views/tutorial_view.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

using LessonPhase = TutorialView::Phase;

void ChangeProfile(const std::function<void(EditablePlayerState&)>& change)
{
    WithPlayerStateWriter("test", [&](PlayerStateWriter& writer) { change(writer.PlayerState()); });
}

TEST(PrizesTest, EachBoxOfTheCatalogueGivesWhatThePlayerCanHave)
{
    GameStart game;
    game.UntilMenu("landing");
    auto boxes = PrizeBoxManager::Instance();
    auto prizes = PrizeManager::Instance();
    auto& profile = *PlayerState::Instance();
    int opened = 0;
    for (auto& product : Vendor::Instance()->Products()) {
        if (product->Category() != VendorProduct::ProductCategory::PrizeBox) continue;
        SCOPED_TRACE(product->ProductID());
        ++opened;
        ASSERT_TRUE(boxes->GetPrizeBoxByName(ToUpper(product->ProductID())));
        EXPECT_TRUE(PrizeManager::ProductIdToPrizeImage(product->ProductID()));
        EXPECT_FALSE(PrizeManager::ProductIdToPrizeText(product->ProductID()).empty());
        prizes->ResetPrizeLog();
        int tickets = profile->Tickets;
        size_t companions = profile->SpriteInventoryState.size();
        ChangeProfile([](auto& view) { view.SetCompletedFTUEPhases(0); });
        WithPlayerStateWriter("test", [&](PlayerStateWriter& writer) {
            prizes->AwardPrizeType(product->ProductID(), 30, AnalyticsReason::Debug, writer, false);
        });
        EXPECT_GT(prizes->PrizeLog().size(), 30u); // the box, and something out of each
        EXPECT_EQ(profile->Tickets, tickets);
        EXPECT_EQ(profile->SpriteInventoryState.size(), companions); // the player doesn't know them yet
    }
    EXPECT_GE(opened, 7);
}

TEST(PrizesTest, ABoxWithACharacterGivesItOnce)
{
    GameStart game;
    game.UntilMenu("landing");
    auto boxes = PrizeBoxManager::Instance();
    auto box = boxes->GetPrizeBoxByName("CharacterOssikBox");
    WithPlayerStateWriter("test", [&](PlayerStateWriter& writer) {
        boxes->AwardPrizeBox("CharacterOssikBox", AnalyticsReason::Debug, writer, 3, false);
    });
    EXPECT_FALSE(Vendor::Instance()->AreAllItemsRewardable("CharacterOssik"));
    EXPECT_EQ(PlayerStats::Instance()->GetStat(PlayerStat::CharactersUnlocked_TotalProfile), 1);
    EXPECT_EQ(boxes->GetPrizeBoxByName("CharacterOssikBox"), box->BackupBox());
    EXPECT_EQ(boxes->GetPrizeBoxName("CharacterOssikBox"), boxes->GetPrizeBoxName("GoldBox"));
}

TEST(PrizesTest, ExperienceBeyondTheTopIsGivenInGold)
{
    GameStart game;
    game.UntilMenu("landing");
    auto& profile = *PlayerState::Instance();
    int most = ProgressLadderManager::GetMaxXP();
    for (int missing : {50, 0}) {
        ChangeProfile([&](auto& view) { view.SetXP(most - missing); });
        int rings = profile->Rings;
        WithPlayerStateWriter("test", [](PlayerStateWriter& writer) {
            PrizeManager::Instance()->AwardPrizeType(Vendor::ProductNames::XPProductName, 50, AnalyticsReason::Debug,
                                                     writer, false);
        });
        EXPECT_EQ(profile->XP, most);
        EXPECT_EQ(profile->Rings - rings, 50 - missing);
    }
}

TEST(PrizesTest, DistancesLeadFromOnePrizeToTheNext)
{
    GameStart game;
    game.UntilMenu("landing");
    auto prizes = DistancePrizeManager::Instance();
    struct {
        int distance, next, start;
    } cases[] = {{0, 1, 0}, {1, 2, 1}, {3, 5, 2}, {5, 10, 5}, {20, 0, 0}, {900, 0, 0}};
    for (auto& c : cases) {
        EXPECT_EQ(prizes->CalcNextDistancePrizeLevel(c.distance), c.next) << c.distance;
        EXPECT_EQ(prizes->CalcNextDistancePrizeLevelStart(c.distance), c.start) << c.distance;
    }
    EXPECT_EQ(prizes->GetPrizesForTotalDistance(1, 5).size(), 3u);
    EXPECT_FALSE(prizes->GetDistancePrizeForTarget(3));
}

// --- days

struct DailyBonusTest : testing::Test {
    // One start of the game on that day. True when there was a bonus, and claims it twice.
    bool ClaimOn(DateTime day)
    {
        GameStart game(folder.Path(), [&](auto& options) { options.clock = std::make_unique<SimulatedClock>(day); });
        game.UntilMenu("landing");
        auto calendar = DailyLoginBonusManager::Instance();
        ChangeProfile(
            [](auto& view) { view.SetCompletedFTUEPhases(int(LessonPhase::FTUE_Run_With_Second_Character)); });
        if (!calendar->TryShowDailyLoginBonusScreen()) return false;
        auto& profile = *PlayerState::Instance();
        claimedDay = profile->LastClaimedDay + 1;
        auto products = *calendar->GetRewardProductIdsForDay(claimedDay);
        size_t waiting = profile->LocalInboxItems.size();
        calendar->ClaimBonuses();
        calendar->ClaimBonuses();
        EXPECT_EQ(profile->LocalInboxItems.size(), waiting + products.size());
        EXPECT_EQ(profile->LocalInboxItems.back().ProductId, products.back());
        return true;
    }
    TemporaryFolder folder;
    int claimedDay = 0;
};

TEST_F(DailyBonusTest, EachDayWithAStartIsTheNextOneOfTheCalendar)
{
    DateTime day(2026, 12, 28, 23, 50, 0, DateTime::Kind::Utc);
    for (int expected : {1, 2, 3, 4, 5, 6, 7, 8, 1}) {
        EXPECT_TRUE(ClaimOn(day));
        EXPECT_EQ(claimedDay, expected);
        if (expected == 3) {
            EXPECT_FALSE(ClaimOn(day.AddMinutes(5)));
            day = day.AddDays(3); // nobody played meanwhile
        }
        day = day.AddDays(1);
    }
}

// A later version on the player's other device may have more days than the eight here.
TEST(DailyBonusOfTwoVersionsTest, ALongerCalendarKeepsItsPlace)
{
    GameStart game;
    game.UntilMenu("landing");
    auto calendar = DailyLoginBonusManager::Instance();
    auto& profile = *PlayerState::Instance();
    ChangeProfile([](auto& view) { view.SetLastClaimDetails(8 + 3, {}); });
    calendar->Debug_FakeLoginYesterday();
    EXPECT_EQ(calendar->GetClaimStatus(nullptr, 4), DailyLoginBonusManager::ClaimStatus::unlocked_claim);
    size_t waiting = profile->LocalInboxItems.size();
    calendar->ClaimBonuses();
    EXPECT_EQ(profile->LocalInboxItems.size(), waiting + calendar->GetRewardProductIdsForDay(4)->size());
    EXPECT_EQ(profile->LastClaimedDay, 8 + 4);
}

TEST(DailyBonusPastMidnightTest, AProfileLoadedAnewKnowsWhatWasClaimed)
{
    DateTime evening(2026, 12, 28, 23, 59, 30, DateTime::Kind::Utc);
    GameStart game({}, [&](auto& options) { options.clock = std::make_unique<SimulatedClock>(evening); });
    game.UntilMenu("landing");
    auto calendar = DailyLoginBonusManager::Instance();
    game.loop.Frames(60, 1);
    calendar->ClaimBonuses();
    auto& profiles = *PlayerStateManager::Instance();
    profiles.OnDownloadedNewState(profiles.CurrentDictionary(), 1);
    EXPECT_FALSE(calendar->IsBonusOpen());
}

// --- tickets

struct TicketsTest : testing::Test {
    TicketsTest() { game.UntilMenu("landing"); }
    SimulatedClock* clock = nullptr;
    GameStart game{{}, [this](EngineOptions& options) {
                       auto own =
                           std::make_unique<SimulatedClock>(DateTime(2026, 12, 28, 12, 0, 0, DateTime::Kind::Utc));
                       clock = own.get();
                       options.clock = std::move(own);
                   }};
};

TEST_F(TicketsTest, TheyComeBackOneByOneUpToTheLimit)
{
    auto& profile = *PlayerState::Instance();
    struct {
        int tickets;
        double passed;
        int then;
        double rest; // towards the next one
    } cases[] = {{5, 1000, 7, 160},  {5, 420, 5, 420}, {5, 420.5, 6, 0.5},
                 {10, 100, 10, 100}, {10, 430, 8, 10}, {5, -400, 5, -400}, {5, -500, 5, 0}};
    for (auto& c : cases) {
        DateTime now = Time::DeviceLocal();
        ChangeProfile([&](auto& view) {
            view.SetTickets(c.tickets);
            view.SetLastTicketRefresh(now);
        });
        clock->SetUtc(clock->Utc().AddSeconds(c.passed));
        game.loop.Frames(1, 0);
        EXPECT_EQ(profile->Tickets, c.then) << c.passed;
        EXPECT_NEAR((Time::DeviceLocal() - profile->LastTicketRefresh).TotalSeconds(), c.rest, 0.01) << c.passed;
    }
    ChangeProfile([](auto& view) { view.SetTickets(6); });
    EXPECT_EQ(TicketManager::Instance()->CalcRefillCost(), 2 * TicketManager::Instance()->BuyTicketCost());
}

TEST_F(TicketsTest, AnotherTimeZoneTakesNoneAndGivesNone)
{
    auto tickets = TicketManager::Instance();
    game.loop.Frames(1);
    ChangeProfile([](auto& view) {
        view.SetTickets(1);
        view.SetLastTicketRefresh(Time::DeviceLocal());
    });
    WithPlayerStateWriter("test", [&](PlayerStateWriter& writer) { tickets->WatchedAdvert(writer); });
    for (int hours : {-17, 9, 0}) { // a flight to the west, and further on
        clock->SetUtc(clock->Utc().AddSeconds(421));
        clock->SetOffset(TimeSpan(hours, 0, 0));
        int before = (*PlayerState::Instance())->Tickets;
        game.loop.Frames(1, 0);
        EXPECT_EQ((*PlayerState::Instance())->Tickets, before + 1) << hours;
        EXPECT_FALSE(tickets->IsAllowedToWatchAdvert()) << hours;
    }
}

// Local times are stored as those of Greenwich.
TEST(TicketsOfTheWorldTest, AStartTakesNoneAndGivesNone)
{
    for (int hours : {9, -8}) {
        TemporaryFolder folder;
        for (bool isFirst : {true, false}) {
            GameStart game(folder.Path(), [&](EngineOptions& options) {
                auto clock = std::make_unique<SimulatedClock>(DateTime(2026, 12, 28, 12, 0, 0, DateTime::Kind::Utc));
                clock->SetOffset(TimeSpan(hours, 0, 0));
                options.clock = std::move(clock);
            });
            game.UntilMenu("landing");
            auto& profile = *PlayerState::Instance();
            if (isFirst) ChangeProfile([](auto& view) { view.SetLastTicketRefresh(Time::DeviceLocal()); });
            EXPECT_EQ(profile->Tickets, 1) << hours;
            EXPECT_LT(std::abs((Time::DeviceLocal() - profile->LastTicketRefresh).TotalSeconds()), 60) << hours;
        }
    }
}

TEST_F(TicketsTest, OneAdvertADay)
{
    auto tickets = TicketManager::Instance();
    EXPECT_TRUE(tickets->IsAllowedToWatchAdvert());
    WithPlayerStateWriter("test", [&](PlayerStateWriter& writer) { tickets->WatchedAdvert(writer); });
    for (auto [hours, allowed] : {std::pair(23.9, false), std::pair(0.2, true)}) {
        clock->SetUtc(clock->Utc().AddHours(hours));
        game.loop.Frames(1);
        EXPECT_EQ(tickets->IsAllowedToWatchAdvert(), allowed) << hours;
    }
    WithPlayerStateWriter("test", [&](PlayerStateWriter& writer) { tickets->WatchedAdvert(writer); });
    clock->SetUtc(clock->Utc().AddDays(-365)); // the date was wrong
    game.loop.Frames(1);
    EXPECT_TRUE(tickets->IsAllowedToWatchAdvert());
}

} // namespace
} // namespace Krell
