// The front end, a whole frame at a time, without the drawing itself.
#include "benchmarks/figures.h"
#include "engine/device/device.h"
#include "engine/ui/canvas_tree.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/widgets/recycling_list.h"
#include "tests/engine/allocation_count.h"
#include "tests/engine/ui/page.h"
#include "tests/game/game_start.h"

namespace Krell {
namespace {

using namespace benchmarks;

// The page that takes the longest to lay out.
struct Characters : GameStart {
    // By way of the landing page, as that must be there before the menu can move on. The 200
    // frames afterwards let the page come to rest, so that a benchmark starts with neither
    // transition nor loading under way.
    Characters()
    {
        UntilMenu("landing");
        MenuSystem::Instance().MoveToPage(MenuPageIdentifier::characterselect);
        UntilMenu("characterselect");
        loop.Frames(200);
    }
};

void RestingPage(benchmark::State& state)
{
    Characters game;
    size_t before = AllocationCount();
    // Nothing is touched between the frames, so this is what a page costs by merely being open.
    for (auto _ : state) game.loop.engine->Step(1 / 60.0);
    // Not none at all: an event comes now and then, the end of a sign-in for example.
    Figure(state, "allocations in 1,000 frames", 1000 * double(AllocationCount() - before) / state.iterations(), 1);
    Limit(state, 1e6);
}
BENCHMARK(RestingPage)->Name("frame on the fullest page");

// With a new size of the screen all that is seen is laid out; the meshes are built anew in any case.
void LayOutPage(benchmark::State& state)
{
    Characters game;
    auto graphics = Objects::FindAll<Graphic>();
    for (auto _ : state) {
        auto device = Device();
        // Flips the lowest bit, so a width of 1920 becomes 1921 and then 1920 again. Every frame
        // sees a changed size, yet the page never drifts away from its real one.
        device.screenWidth ^= 1;
        SetDevice(device);
        // The new size reaches what depends on it; marking each graphic makes sure that those it
        // leaves alone are rebuilt as well.
        for (auto& graphic : graphics) graphic->MarkDirty();
        game.loop.engine->Step(1 / 60.0);
    }
    // Counted after the timed loop, so walking the trees costs the figure nothing. It shows how
    // much was laid out.
    size_t places = 0;
    for (auto* tree : CanvasTree::All()) places += tree->Nodes().size();
    Figure(state, "places on the canvas", double(places));
    Limit(state, 1e6);
}
BENCHMARK(LayOutPage)->Name("frame that lays out the fullest page anew");

class Entry : public Ostrel::UI::QXRecyclingScrollRectElement<int> {
    TYPE(Entry)
public:
    // Called for a row each time it takes over an entry, so its cost recurs about seven times in a
    // frame of ScrollList.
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
    // The template has to be written before the scene is loaded, because the list there names it
    // as its m_listEntryTemplate.
    page.content.Write("resources/Entry.template.json",
                       R"({ "objects": [ { "name": "Entry", "rect": { "size": [400, 50] },
                           "components": [ { "type": "Entry" }, { "type": "Text" } ] } ] })");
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
    // The same step serves the warm-up and the measurement, and both go on with one frame counter,
    // so the measured part starts exactly where the round begins again.
    auto scroll = [&] {
        int place = ++frame % 2800; // seven entries a frame, down and up again
        view->SetVerticalPosition(1 - 0.0007f * float(place < 1400 ? place : 2800 - place));
        page.engine->Step(1 / 60.0);
    };
    for (int i = 0; i < 2800; ++i) scroll();
    // From here on rows should only be used again, never made: the limit of 0 fails the run for
    // one allocation in any frame.
    size_t before = AllocationCount();
    for (auto _ : state) scroll();
    Figure(state, "allocations", double(AllocationCount() - before), 0);
    Limit(state, 1e6);
}
BENCHMARK(ScrollList)->Name("frame that scrolls a list of 10,000 entries");

void OpenDialog(benchmark::State& state)
{
    GameStart game;
    game.UntilMenu("landing");
    auto settle = [&] {
        // At least five frames pass even if no transition has begun yet, otherwise the wait could
        // end before it starts. After that it lasts as long as the transition does.
        for (int i = 0; i < 5 || DialogSystem::Instance().IsTransitioning(); ++i) game.loop.engine->Step(1 / 60.0);
    };
    auto objects = [&] { // when overlays have gone, too
        game.loop.Frames(60);
        return double(Objects::Count());
    };
    auto once = [&] {
        DialogSystem::Instance().ShowPage(DialogPageIdentifier::rate_us);
        settle();
        DialogSystem::Instance().CloseCurrentPage();
        settle();
    };
    // The first opening may create things that are kept for later ones. Done before the count, it
    // keeps them from looking like a leak.
    once();
    double before = objects();
    for (auto _ : state) once();
    // Even one object more after 1,000 rounds fails the run. No time limit is set, so the table
    // has no line for the time.
    Figure(state, "objects left behind", objects() - before, 0);
}
BENCHMARK(OpenDialog)->Name("opening and closing a page 1,000 times")->Iterations(1000);

} // namespace
} // namespace Krell
