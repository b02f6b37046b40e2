// What the game's own parts cost.
#include "benchmarks/figures.h"
#include "engine/app/frame.h"
#include "engine/objects/world.h"
#include "engine/ui/canvas_tree.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/property_store.h"
#include "game/profile/inventory/character_unlocks.h"
#include "game/profile/progression/player_stats.h"
#include "game/track/tracks_manager.h"
#include "game/ui/widgets/recycling_list.h"
#include "tests/engine/allocation_count.h"
#include "tests/engine/ui/page.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

using namespace benchmarks;

// --- events and saved state ------------------------------------------------------------------------------------------

class Clerk : public Component {
    TYPE(Clerk)
public:
    // Counting is all it does, so the time measured is nearly all the dispatch's own.
    void Event_Bell() { ++s_rings; }
    void Event_OnPropertyStoreSave(QXPropertyList* list)
    {
        // Names run from Property0 to Property999, all different, so the list really holds 1,000
        // entries.
        for (int i = 0; i < 1000; ++i) list->AddProperty("Property" + std::to_string(i), i);
    }
    // Shared by every clerk, because the benchmark keeps no pointer to the ones it creates.
    static inline int s_rings = 0;
};
DESCRIBE(Clerk, Component) { MEMBERS(Event_Bell, Event_OnPropertyStoreSave) }

void RaiseEvent(benchmark::State& state)
{
    GameLoop loop;
    for (int i = 0; i < 10; ++i) QXEventDispatch::RegisterInterest("Bell", &SceneObject::Create("clerk").Add<Clerk>());
    QXEventDispatch::GenerateEvent("Bell");
    // Taken after one raising, so only the repeated case is held to no allocations.
    size_t before = AllocationCount();
    for (auto _ : state) QXEventDispatch::GenerateEvent("Bell");
    Figure(state, "allocations", double(AllocationCount() - before), 0);
    if (!Clerk::s_rings) state.SkipWithError("nobody heard it");
    Limit(state, 500);
}
BENCHMARK(RaiseEvent)->Name("raising an event with ten listeners");

void SaveProperties(benchmark::State& state)
{
    EngineOptions options;
    options.settings = {{"savePlaceholderPassphrase", "not-yet-the-passphrase"}, {"saveVector", "0123456789abcdef"}};
    GameLoop loop(std::move(options));
    QXPropertyStore::SetKey("three-lanes-7");
    QXPropertyStore::Load();
    // The clerk has to be registered before the first timed save, or that save would lack its
    // 1,000 properties.
    QXEventDispatch::RegisterInterest(QXPropertyStore::PropertyStore_SaveEvent,
                                      &SceneObject::Create("clerk").Add<Clerk>());
    for (auto _ : state) QXPropertyStore::Save();
    Limit(state, 1e6);
}
BENCHMARK(SaveProperties)->Name("saving 1,000 properties");

// --- the whole game --------------------------------------------------------------------------------------------------

void Boot(benchmark::State& state)
{
    for (auto _ : state) {
        GameStart game;
        game.UntilMenu("landing");
    }
    Limit(state, 1e9);
}
BENCHMARK(Boot)->Name("boot to the first page")->Unit(benchmark::kNanosecond);

// Every count that is kept, every character, a full inbox and inventory, on 365 days.
void PlayAYear(SimulatedClock& clock)
{
    WithPlayerStateWriter("everybody", [](PlayerStateWriter& writer) {
        // The members are listed from the enum itself, so a character added to it later takes part
        // without a change here.
        for (auto& member : EnumOf<CharacterDefines::Type>().Members())
            writer.PlayerState().SetCharacterState(CharacterDefines::Type(member.value), {10});
    });
    DateTime day = clock.Utc();
    for (int i = 0; i < 365; ++i) {
        // The clock moves on by 86,400 seconds, one day, before that day's changes, so anything
        // that reads the date sees 365 different ones.
        clock.SetUtc(day = day + TimeSpan::FromSeconds(86400));
        // Each statistic grows by 100 on the first day and by 464 on the last, 102,930 in all.
        for (auto& kind : EnumOf<PlayerStats::GenericStat>().Members())
            PlayerStats::Instance()->IncreaseStatBy(PlayerStats::GenericStat(kind.value), 100 + i);
        WithPlayerStateWriter("a day", [&](PlayerStateWriter& writer) {
            auto& profile = writer.PlayerState();
            profile.AddRings(1000);
            profile.SetDialogManagerProperty("seen" + std::to_string(i % 50), "2026-01-31");
            profile.AddToInventory("Thing" + std::to_string(i % 100), 1);
            // Days 0, 7 and so on up to 364 put 53 presents into the inbox.
            if (i % 7 == 0) profile.AddToInbox({.DescriptionString = "A present", .RewardInteger = 3});
        });
    }
}

void CloseWriter(benchmark::State& state)
{
    // Set from within the options callback below, which hands the clock itself to the game. The
    // pointer is only borrowed and is good for as long as the game keeps that clock.
    SimulatedClock* clock = nullptr;
    GameStart game({}, [&](EngineOptions& options) {
        auto own = std::make_unique<SimulatedClock>(DateTime(2026, 1, 31, 12, 0, 0, DateTime::Kind::Utc));
        // The address must be taken before the move, which leaves own empty but the clock where it
        // is.
        clock = own.get();
        options.clock = std::move(own);
    });
    game.UntilMenu("landing");
    PlayAYear(*clock);
    // One ring is the smallest change, so the time is mostly that of closing a writer on a large
    // profile.
    for (auto _ : state)
        WithPlayerStateWriter("a ring", [](PlayerStateWriter& writer) { writer.PlayerState().AddRings(1); });
    Limit(state, 2e6);
}
BENCHMARK(CloseWriter)->Name("closing a profile writer after a year of play");

// --- pages -----------------------------------------------------------------------------------------------------------

// All layouts settle anew and every mesh is built anew; the rest of the frame is counted, too.
void LayOut(benchmark::State& state, GameLoop& loop)
{
    size_t graphics = 0;
    // Found once, outside the timed loop, so the search is not counted. The list serves every
    // iteration and so relies on the page keeping its graphics.
    auto all = Objects::FindAll<Graphic>();
    for (auto _ : state) {
        for (auto& graphic : all) graphic->MarkDirty();
        // Raising both versions makes what was worked out for the old ones count as outdated.
        // Marking the graphics alone would bring about the meshes but not the layouts.
        ++World::Get().canvasVersion;
        ++World::Get().rectVersion;
        // A step of zero time does the work of a frame without moving animations on, so each
        // iteration lays out the same page.
        loop.engine->Step(0);
    }
    for (auto* tree : CanvasTree::All()) graphics += tree->Nodes().size();
    Figure(state, "places on the canvas", double(graphics));
    Limit(state, 1e6);
}

void LayOutCharacters(benchmark::State& state)
{
    GameStart game;
    game.UntilMenu("landing");
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::characterselect);
    game.UntilMenu("characterselect");
    // Sixty frames let the page come to rest after it has been reached.
    game.loop.Frames(60);
    LayOut(state, game.loop);
}
BENCHMARK(LayOutCharacters)->Name("frame that lays out the characters' page anew");

// A row of the list: it writes its number into the Text beside it, which is the work done whenever
// a row is used for another entry.
class Entry : public Ostrel::UI::QXRecyclingScrollRectElement<int> {
    TYPE(Entry)
public:
    void Initialise(const int& entry) override { Get<Text>()->text = std::to_string(entry); }
};
DESCRIBE(Entry, Ostrel::UI::QXRecyclingElement) {}
class Entries : public Ostrel::UI::QXVerticalRecyclingScrollRect<Entry, int> {
    TYPE(Entries)
};
DESCRIBE(Entries, Ostrel::UI::QXVerticalRecyclingList) {}

void ScrollList(benchmark::State& state)
{
    Page page("");
    page.content.Write("resources/Entry.template.json",
                       R"({ "objects": [ { "name": "Entry", "rect": { "size": [400, 50] },
                           "components": [ { "type": "Entry" }, { "type": "Text" } ] } ] })");
    // The view is 600 high and an entry 50, so about twelve are seen at once. The content is
    // anchored to the top and gets its height from the list.
    page.content.Write("scenes/list.json", R"({ "objects": [ { "name": "Root", "components": [ { "type": "Canvas" } ],
        "children": [ { "name": "List", "rect": { "size": [400, 600] }, "components": [
            { "type": "ScrollView", "content": "Content", "elastic": false },
            { "type": "Entries", "m_listEntryTemplate": "Entry" } ],
          "children": [ { "name": "Content", "rect": { "anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0.5, 1] } } ] } ] } ] })");
    Scenes::Load("list");
    page.Frames(1);
    auto list = Objects::FindFirst<Entries>();
    std::vector<int> numbers(10000);
    for (int i = 0; i < 10000; ++i) numbers[size_t(i)] = i;
    list->SetEntries(numbers, true);
    auto view = list->Get<ScrollView>();
    int frame = 0;
    auto scroll = [&] {
        int place = ++frame % 2800; // seven entries a frame, down and up again
        // 10,000 entries of 50 less the view of 600 leave 499,400 to scroll, and 0.0007 of that is
        // about 350, seven entries. The position falls from 1 to 0.02 at place 1400 and then rises
        // again.
        view->SetVerticalPosition(1 - 0.0007f * float(place < 1400 ? place : 2800 - place));
        page.engine->Step(1 / 60.0);
    };
    // One full round, down and up, comes before the count. The measured frames then repeat places
    // that were already visited, with rows and texts already made.
    for (int i = 0; i < 2800; ++i) scroll();
    size_t before = AllocationCount();
    for (auto _ : state) scroll();
    Figure(state, "allocations", double(AllocationCount() - before), 0);
    Limit(state, 1e6);
}
BENCHMARK(ScrollList)->Name("frame that scrolls a list of 10,000 entries");

// --- the track -------------------------------------------------------------------------------------------------------

// By this processor's time, or a neighbour's work would count as ours.
int64_t ThreadNanoseconds()
{
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return now.tv_sec * 1'000'000'000 + now.tv_nsec;
}
// Off until the warm-up of Ride is over, so the other benchmarks of this program pay only for a
// test of this flag in each step.
bool s_timesSteps = false; // asking the time costs more than an empty frame
int64_t s_stepBegun = 0, s_longestStep = 0;
void BeginStep()
{
    if (s_timesSteps) s_stepBegun = ThreadNanoseconds();
}
// Keeps the longest span since the matching BeginStep, not a sum or a mean: one slow step is what
// would be felt.
void EndStep()
{
    if (s_timesSteps) s_longestStep = std::max(s_longestStep, ThreadNanoseconds() - s_stepBegun);
}
// The pair encloses a physics step, from the step phase to the phase of the routines that follow
// it.
const FramePart s_stepParts[] = {{Phase::Step, "a benchmark", &BeginStep, -2'000'000},
                                 {Phase::StepRoutines, "a benchmark", &EndStep, 2'000'000}};

// Each tunnel leads to another zone, which is read from files and whose pools grow for some segments. Settled are
// frames when nothing has been made for ten seconds. Even then a list may become longer than it ever was, now and then.
void Ride(benchmark::State& state)
{
    GameStart game({}, [](EngineOptions& options) { options.firstScene = "s_ride"; });
    // 60 minutes of 60 seconds of 60 frames are 216,000 frames. A quarter of that, 54,000, is
    // ridden first and not measured.
    constexpr int kHour = 60 * 60 * 60;
    game.loop.Frames(kHour / 4);
    s_timesSteps = true;
    int64_t longestFrame = 0;
    double settled = 0, asking = 0;
    int quiet = 0;
    for (auto _ : state)
        for (int i = 0; i < kHour; ++i) {
            size_t before = AllocationCount(), objects = Objects::Count();
            int64_t begun = ThreadNanoseconds();
            game.loop.engine->Step(1 / 60.0);
            longestFrame = std::max(longestFrame, ThreadNanoseconds() - begun);
            bool isLoading = TracksManager::Instance()->IsLoading();
            // Loading, or any change in the number of objects, starts the count again. At 60
            // frames a second, 600 quiet frames are the ten seconds.
            quiet = isLoading || Objects::Count() != objects ? 0 : quiet + 1;
            if (quiet < 600) continue;
            ++settled;
            // Adds one for a frame that allocated at all, however often it did so. Three such
            // frames among 150,000 settled ones give 0.02 in 1,000.
            asking += AllocationCount() != before;
        }
    s_timesSteps = false;
    Figure(state, "longest physics step ns", double(s_longestStep), 1e6);
    Figure(state, "longest frame, reading a zone ns", double(longestFrame));
    Figure(state, "allocating frames in 1,000 settled ones", asking * 1000 / settled, 1);
    // 3,600 seconds of play divided by 200 allow 18 seconds of processor time for the hour.
    Limit(state, 3600e9 / 200);
}
// A single iteration is already 216,000 frames, so the library must not choose a count of its own.
BENCHMARK(Ride)->Name("an hour of track")->Iterations(1);

} // namespace
} // namespace Krell
