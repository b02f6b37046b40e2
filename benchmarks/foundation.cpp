// Events, the start of the game, and saving.
#include "benchmarks/figures.h"
#include "engine/driver/loopback_server.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/property_store.h"
#include "game/platform/analytics/game_analytics_collector.h"
#include "game/profile/state/player_state_manager.h"
#include "game/vaz/server_dispatch.h"
#include "tests/engine/allocation_count.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

using namespace benchmarks;

// The listener of both event benchmarks. It counts the bells it hears, and fills the list with
// 1,000 properties whenever the store saves.
class Clerk : public Component {
    TYPE(Clerk)
public:
    void Event_Bell() { ++s_rings; }
    void Event_OnPropertyStoreSave(QXPropertyList* list)
    {
        for (int i = 0; i < 1000; ++i) list->AddProperty("Property" + std::to_string(i), i);
    }
    // Static, so that all ten clerks add to one count. It is not reset between runs of the
    // benchmark; only zero or not zero matters.
    static inline int s_rings = 0;
};
DESCRIBE(Clerk, Component) { MEMBERS(Event_Bell, Event_OnPropertyStoreSave) }

void RaiseEvent(benchmark::State& state)
{
    GameLoop loop;
    for (int i = 0; i < 10; ++i) QXEventDispatch::RegisterInterest("Bell", &SceneObject::Create("clerk").Add<Clerk>());
    // The first raising happens before the count is taken, so whatever is allocated once for this
    // event stays out of the figure.
    QXEventDispatch::GenerateEvent("Bell");
    size_t before = AllocationCount();
    for (auto _ : state) QXEventDispatch::GenerateEvent("Bell");
    Figure(state, "allocations", double(AllocationCount() - before), 0);
    // Without this check an event that reached nobody would pass as a very fast one.
    if (!Clerk::s_rings) state.SkipWithError("nobody heard it");
    Limit(state, 500);
}
BENCHMARK(RaiseEvent)->Name("raising an event with ten listeners");

// Made, written as JSON and handed to the network.
void TellAnalytics(benchmark::State& state)
{
    // Declared before the game, so it is destroyed after it and is there for as long as the game
    // may send. Every request gets the same answer, an empty JSON object of two bytes.
    LoopbackServer receiver([](const std::string&) { return "HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\n{}"; });
    GameStart game({}, [&](EngineOptions& options) {
        options.settings["edition"] = "store";
        options.settings["analyticsHost"] = receiver.Address("");
    });
    game.UntilMenu("landing");
    ServerDispatch::LastUsedPlayerID = 7;
    game.loop.Frames(60);
    for (auto _ : state) {
        GameAnalyticsCollector::ButtonPressedEvent("bell");
        // The frame after each event runs with the clock stopped. Only the call itself counts, not
        // the rest of the game's frame.
        state.PauseTiming();
        game.loop.Frames(1);
        state.ResumeTiming();
    }
    if (!receiver.connections) state.SkipWithError("nobody heard it");
    Limit(state, 20'000);
}
// The count is fixed, which also fixes the untimed frames at 500.
BENCHMARK(TellAnalytics)->Name("telling analytics of an event")->Iterations(500);

void SaveProperties(benchmark::State& state)
{
    EngineOptions options;
    options.settings = {{"savePlaceholderPassphrase", "not-yet-the-passphrase"}, {"saveVector", "0123456789abcdef"}};
    GameLoop loop(std::move(options));
    QXPropertyStore::SetKey("three-lanes-7");
    QXPropertyStore::Load();
    // The clerk supplies the properties anew in each save, so an iteration covers collecting them
    // as well as storing them.
    QXEventDispatch::RegisterInterest(QXPropertyStore::PropertyStore_SaveEvent,
                                      &SceneObject::Create("clerk").Add<Clerk>());
    for (auto _ : state) QXPropertyStore::Save();
    Limit(state, 1e6);
}
BENCHMARK(SaveProperties)->Name("saving 1,000 properties");

void Boot(benchmark::State& state)
{
    // The game is destroyed at the end of the body, so an iteration holds the shutdown as well as
    // the start.
    for (auto _ : state) {
        GameStart game;
        game.UntilMenu("landing");
    }
    Limit(state, 1e9);
}
BENCHMARK(Boot)->Name("boot to the first page")->Unit(benchmark::kNanosecond);

// A player who has been there for a year: companions, inbox, counters, and a list of changes that no server took.
void CloseWriter(benchmark::State& state)
{
    GameStart game;
    game.UntilMenu("landing");
    // The remainders bound the different names: 40 items, 100 actions and 50 dialogs, which later
    // days touch again. Claimed messages and scores differ on every day.
    for (int day = 0; day < 365; ++day) {
        game.loop.Frames(1);
        WithPlayerStateWriter("day " + ToText(day), [&](PlayerStateWriter& writer) {
            auto& profile = writer.PlayerState();
            profile.AddRings(500);
            profile.AddToInventory("Item" + ToText(day % 40), 1);
            profile.LogFTUEActionTriggered("action " + ToText(day % 100));
            profile.SetDialogManagerProperty("dialog " + ToText(day % 50), ToText(day));
            profile.RecordClaimedMessage(day);
            // Every fifth day from day 0 gives 73 messages. The day makes each MessageID
            // different, so none can be taken for a repeat of another.
            if (day % 5 == 0) profile.AddToInbox({.ProductId = "GoldBox", .RewardInteger = 1, .MessageID = -day});
            writer.AttachHiScoreData({day * 1000, VJVazTypes::PlayerSnapshot{1, 2}});
        });
    }
    for (auto _ : state) {
        game.loop.Frames(1); // the counters move with every frame
        WithPlayerStateWriter("ring", [](PlayerStateWriter& writer) { writer.PlayerState().AddRings(1); });
    }
    // It has no limit and cannot fail the run. It tells how large the profile was that the time
    // belongs to.
    Figure(state, "values in the profile",
           double(PlayerStateManager::Instance()->CurrentDictionary().getDictionary().size()));
    Limit(state, 2e6);
}
BENCHMARK(CloseWriter)->Name("closing a profile writer after a year of play");

} // namespace
} // namespace Krell
