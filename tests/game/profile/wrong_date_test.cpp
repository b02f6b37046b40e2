// A phone's date may be wrong: after an empty battery, or because somebody plays with it. The server knows the time, once
// it is reached.
#include "app/played_server.h"
#include "game/profile/companions/sprite_drop_manager.h"
#include "game/profile/events/event.h"
#include "game/profile/events/events_controller.h"
#include "game/run/turbo_charger.h"
#include "game/store/vip_manager.h"
#include "game/vaz/server_dispatch.h"
#include "tests/game/game_start.h"
#include "tests/game/store/app_store_answers.h"

namespace Krell {
namespace {

const DateTime kNoon(2027, 6, 1, 12, 0, 0, DateTime::Kind::Utc);

struct Player {
    TemporaryFolder folder;
    Standin::World world;
    DateTime time = kNoon;

    // One start of the game by a phone whose date is wrong by so many days. `offline` comes before the login.
    void Plays(double daysWrong, bool isOnline, const std::function<void(GameStart&)>& offline,
               const std::function<void(GameStart&)>& online = nullptr)
    {
        SimulatedClock* clock = nullptr;
        GameStart game(folder.Path(), [&](EngineOptions& options) {
            options.settings["edition"] = "store";
            auto wrong = std::make_unique<SimulatedClock>(time.AddDays(daysWrong));
            clock = wrong.get();
            options.clock = std::move(wrong);
        });
        game.UntilMenu("landing");
        if (offline) offline(game);
        if (!isOnline) return;
        clock->SetUtc(time); // the played server tells the time by it
        PlayedServer server;
        if (!world.accounts.empty()) server.world = world;
        server.StartEvents();
        game.Until([] { return ServerDispatch::IsServerOnline(); }, 60);
        game.loop.Frames(300);
        if (online) online(game);
        world = server.world;
    }
};

double BoostDays() { return VipManager::Instance()->GetRemainingVIPTimeInSeconds() / 86400.0; }

TEST(WrongDateTest, TakesNothingOfAPaidBoost)
{
    struct {
        const char* what;
        double oldPeriod; // began so many days ago; 0: there is none
        double wrong;     // by so many days when he pays, before the login
        bool isKilled;    // before the login
        double left;
    } cases[] = {
        {"the date is right", 0, 0, false, 30},
        {"an empty battery", 0, -20'000, false, 30},
        {"ahead", 0, 60, false, 30},
        {"killed, a battery", 0, -60, true, 30},
        {"killed, ahead", 0, 60, true, 30},
        {"prolonged, behind", 10, -60, false, 50},
        {"prolonged, ahead", 10, 60, true, 50},
        {"the old one was over", 100, -90, false, 30},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.what);
        Player player;
        auto pay = [&](GameStart& game) {
            ProvideContent("vipmodepaid", c.what + ToText(player.time.Ticks()));
            game.loop.Frames(2);
            EXPECT_TRUE(VipManager::Instance()->IsVip()) << "he has paid, whatever the date";
        };
        if (c.oldPeriod > 0) {
            player.time = kNoon.AddDays(-c.oldPeriod);
            player.Plays(0, true, nullptr, pay);
            player.time = kNoon;
        }
        player.Plays(c.wrong, !c.isKilled, pay);
        for (double wrong : {-60.0, 60.0, 0.0})
            for (bool isOnline : {false, true})
                player.Plays(wrong, isOnline, nullptr, [&](GameStart&) { EXPECT_NEAR(BoostDays(), c.left, 0.1); });
    }
}

TEST(WrongDateTest, APaidBoostBeginsOnceThoughTheGameIsKilledAfterTheLogin)
{
    Player player;
    player.Plays(-60, false, [](GameStart& game) {
        ProvideContent("vipmodepaid", "1");
        game.loop.Frames(2);
    });
    auto copy = [](const TemporaryFolder& from, const TemporaryFolder& to) {
        std::filesystem::remove_all(to.Path());
        std::filesystem::copy(from.Path(), to.Path(), std::filesystem::copy_options::recursive);
    };
    TemporaryFolder killed;
    for (double days : {0.0, 10.0, 20.0}) {
        player.time = kNoon.AddDays(days);
        player.Plays(0, true, nullptr, [&](GameStart&) {
            EXPECT_NEAR(BoostDays(), 30 - days, 0.1);
            copy(player.folder, killed);
        });
        copy(killed, player.folder);
    }
}

TEST(WrongDateTest, ShortensNoWaitForACompanion)
{
    Player player;
    auto wait = [] { return SpriteDropManager::Instance()->GetTimeUntilNextSpriteDrop().TotalSeconds(); };
    player.Plays(0, true, nullptr, nullptr);
    for (double wrong : {-1.0, 1.0, -1.0})
        player.Plays(wrong, true, nullptr, [&](GameStart&) { EXPECT_GT(wait(), 400) << wrong; });
    // Without a connection it ends all the same, and the next one isn't a gift of the server's time.
    auto takeOne = [&](GameStart& game) {
        game.loop.Frames(430, 1);
        auto drops = SpriteDropManager::Instance();
        EXPECT_TRUE(drops->IsSpriteDropReady());
        WithPlayerStateWriter("Test", [&](PlayerStateWriter& writer) { drops->SetupNewSpriteDrop(writer); });
    };
    player.Plays(-1, true, takeOne, [&](GameStart&) { EXPECT_GT(wait(), 400); });
}

TEST(WrongDateTest, ShortensNoTurboCharge)
{
    auto left = [] { return TurboCharger::Instance()->GetRemainingTurboChargeTime().TotalMinutes(); };
    for (double wrong : {0.0, -60.0, 60.0}) {
        SCOPED_TRACE(wrong);
        Player player;
        auto watch = [&](GameStart&) {
            WithPlayerStateWriter("Test",
                                  [](PlayerStateWriter& writer) { TurboCharger::Instance()->Reward(true, writer); });
        };
        player.Plays(wrong, true, watch, [&](GameStart&) { EXPECT_NEAR(left(), 60, 1); });
        player.Plays(-1, false, [&](GameStart&) { EXPECT_NEAR(left(), 60, 1) << "nobody knows better"; });
    }
}

TEST(WrongDateTest, EndsNoEvent)
{
    Player player;
    auto countRunning = [](GameStart&) {
        auto isRunning = [](auto& event) {
            return event->HasStarted() && !event->HasFinished() && !event->HasExpired();
        };
        EXPECT_EQ(std::ranges::count_if(EventsController::Instance()->GetVisibleEvents(), isRunning), 4);
    };
    player.Plays(3, true, nullptr, countRunning);
    player.Plays(3, false, [](GameStart& game) { game.loop.Frames(300); });
    for (double wrong : {0.0, 3.0}) player.Plays(wrong, true, nullptr, countRunning);
}

} // namespace
} // namespace Krell
