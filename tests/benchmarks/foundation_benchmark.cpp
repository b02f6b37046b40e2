// Events, the start of the game, and saving. Files go to memory, so that the disk's flush is left out.
#include "engine/objects/objects.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/property_store.h"
#include "game/profile/state/player_state_manager.h"
#include "tests/benchmarks/game_in_memory.h"
#include "tests/engine/allocation_count.h"
#include <benchmark/benchmark.h>

namespace Krell {
namespace {

class BenchmarkHearer : public Component {
    TYPE(BenchmarkHearer)
public:
    void Event_Benchmark() { ++s_count; }
    static inline int s_count = 0;
};
DESCRIBE(BenchmarkHearer, Component) { MEMBERS(Event_Benchmark) }

void RaiseAnEventWithTenListeners(benchmark::State& state)
{
    Engine engine({.seed = 1});
    auto& object = SceneObject::Create("hearers");
    for (int i = 0; i < 10; ++i) QXEventDispatch::RegisterInterest("Benchmark", &object.Add<BenchmarkHearer>());
    QXEventDispatch::GenerateEvent("Benchmark");
    size_t allocations = AllocationCount();
    for (auto _ : state) QXEventDispatch::GenerateEvent("Benchmark");
    state.counters["allocations"] = double(AllocationCount() - allocations);
}
BENCHMARK(RaiseAnEventWithTenListeners);

void StartTheGame(benchmark::State& state)
{
    for (auto _ : state) {
        MemoryFolder folder;
        Game game(folder);
    }
}
BENCHMARK(StartTheGame)->Unit(benchmark::kMillisecond);

class BenchmarkOwner : public Component {
    TYPE(BenchmarkOwner)
public:
    void Event_OnPropertyStoreSave(QXPropertyList* list)
    {
        for (int i = 0; i < 1000; ++i) list->AddProperty(names[size_t(i)], i);
    }
    std::vector<std::string> names;
};
DESCRIBE(BenchmarkOwner, Component) { MEMBERS(Event_OnPropertyStoreSave) }

void SaveAThousandProperties(benchmark::State& state)
{
    MemoryFolder folder;
    EngineOptions options;
    options.persistent = folder.path;
    Engine engine(std::move(options));
    auto& owner = SceneObject::Create("owner").Add<BenchmarkOwner>();
    for (int i = 0; i < 1000; ++i) owner.names.push_back("ServerDispatch_Outbox" + ToText(i) + "_MessageData");
    QXEventDispatch::RegisterInterest(QXPropertyStore::PropertyStore_SaveEvent, &owner);
    QXPropertyStore::SetKey("benchmarks-13");
    for (auto _ : state) QXPropertyStore::Save();
}
BENCHMARK(SaveAThousandProperties)->Unit(benchmark::kMicrosecond);

// A player who has been there for a year: companions, inbox, counters, and a list of changes that no server took.
void CloseAWriterAfterAYear(benchmark::State& state)
{
    MemoryFolder folder;
    Game game(folder);
    for (int day = 0; day < 365; ++day) {
        game.engine.Step(1 / 60.0);
        WithPlayerStateWriter("day " + ToText(day), [&](PlayerStateWriter& writer) {
            auto& profile = writer.PlayerState();
            profile.AddRings(500);
            profile.AddToInventory("Item" + ToText(day % 40), 1);
            profile.LogFTUEActionTriggered("action " + ToText(day % 100));
            profile.SetDialogManagerProperty("dialog " + ToText(day % 50), ToText(day));
            profile.RecordClaimedMessage(day);
            if (day % 5 == 0) profile.AddToInbox({.ProductId = "GoldBox", .RewardInteger = 1, .MessageID = -day});
            if (day % 20 == 0) writer.AttachHiScoreData({day * 1000, VJVazTypes::PlayerSnapshot{1, 2}});
        });
    }
    for (auto _ : state) {
        game.engine.Step(1 / 60.0); // the counters move with every frame
        WithPlayerStateWriter("ring", [](PlayerStateWriter& writer) { writer.PlayerState().AddRings(1); });
    }
    state.counters["pairs"] = double(PlayerStateManager::Instance()->CurrentDictionary().getDictionary().size());
    state.counters["pending"] = double(PlayerStateManager::Instance()->PlayerStateDataTransactions().size());
    state.counters["fileBytes"] = double(std::filesystem::file_size(folder.path / "save"));
}
BENCHMARK(CloseAWriterAfterAYear)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Krell
