// Lists that show many entries by few elements, and the number that is chosen by dragging.
#include "game/ui/widgets/recycling_list.h"
#include "game/ui/widgets/scroll_list.h"
#include "tests/engine/allocation_count.h"
#include "tests/engine/ui/page.h"

namespace Ostrel::UI {
namespace {

class Row : public QXRecyclingScrollRectElement<int> {
    TYPE(Row)
public:
    void Initialise(const int& entry) override
    {
        EXPECT_LT(entry, s_count) << "there is no such entry any more";
        m_entry = entry;
    }
    static inline int s_count = 0; // of entries; each is its own number
    void OnScroll() override { ++m_scrolls; }
    int m_entry = -1, m_scrolls = 0;
};
DESCRIBE(Row, QXRecyclingElement) {}

class Rows : public QXVerticalRecyclingScrollRect<Row, int> {
    TYPE(Rows)
public:
    using QXRecyclingScrollRect::PositionChanged;
};
DESCRIBE(Rows, QXVerticalRecyclingList) {}

// A view of 600 units over elements of 50: 12 are seen, 14 are made.
class ListTest : public testing::Test {
protected:
    ListTest()
    {
        page.content.Write(
            "resources/Row.template.json",
            R"({ "objects": [ { "name": "Row", "rect": { "anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0.5, 1], "size": [0, 50] },
                                "components": [ { "type": "Row" }, { "type": "Image" } ] } ] })");
        page.content.Write(
            "scenes/list.json",
            R"({ "objects": [ { "name": "Root", "components": [ { "type": "Canvas" }, { "type": "RayCaster" } ], "children": [
            { "name": "List", "rect": { "size": [400, 600] },
              "components": [ { "type": "Image" }, { "type": "ScrollView", "content": "Content", "elastic": false }, { "type": "Rows", "m_listEntryTemplate": "Row" } ],
              "children": [ { "name": "Content", "rect": { "anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0.5, 1], "size": [0, 10] } } ] } ] } ] })");
        Scenes::Load("list");
        page.Frames(1);
        rows = Objects::FindFirst<Rows>();
        view = rows->Get<ScrollView>();
    }
    void Fill(int count, bool reset = false)
    {
        std::vector<int> entries;
        for (int i = 0; i < count; ++i) entries.push_back(i);
        Row::s_count = count;
        rows->SetEntries(entries, reset);
    }
    // "first-last" of the entries shown, when each stands where it belongs.
    std::string Shown()
    {
        std::vector<int> entries;
        for (auto& row : rows->Objects()) {
            int entry = row.As<Row>()->m_entry;
            entries.push_back(entry);
            EXPECT_FLOAT_EQ(row->RectTransform()->AnchoredPosition().y, -50.f * float(entry));
        }
        if (entries.empty()) return "";
        std::sort(entries.begin(), entries.end());
        for (size_t i = 1; i < entries.size(); ++i) EXPECT_EQ(entries[i], entries[i - 1] + 1);
        EXPECT_EQ(entries[0], rows->IndexOfFirstEntry());
        return std::to_string(entries.front()) + "-" + std::to_string(entries.back());
    }
    Page page{""};
    Ref<Rows> rows;
    Ref<ScrollView> view;
};

TEST_F(ListTest, ShowsTheEntriesInView)
{
    page.Frames(3);
    EXPECT_EQ(Shown(), ""); // without entries
    Fill(195);
    EXPECT_EQ(Shown(), "0-13");
    EXPECT_FLOAT_EQ(view->content->GetRect()->Height(), 196 * 50); // one place more than entries

    struct Case {
        float position; // 1 is the top
        const char* shown;
    };
    for (Case c :
         {Case{0.99f, "1-14"}, {0.98f, "3-16"}, {0.5f, "91-104"}, {0.505f, "90-103"}, {0, "181-194"}, {1, "0-13"}}) {
        view->SetVerticalPosition(c.position);
        page.Frames(1);
        EXPECT_EQ(Shown(), c.shown) << c.position;
    }
}

TEST_F(ListTest, FollowsItsEntriesAndItsSize)
{
    Fill(195);
    page.Frames(3);
    view->SetVerticalPosition(0);
    page.Frames(1);
    Fill(100); // the view stays at the bottom
    EXPECT_EQ(Shown(), "86-99");
    view->SetVerticalPosition(0);
    page.Frames(1);

    rows->Owner().GetRect()->SetSize({400, 800});
    rows->MarkDirty();
    page.Frames(3);
    EXPECT_EQ(Shown(), "82-99"); // more before the first, none beyond the last

    Fill(5); // fewer than elements: back to the top
    page.Frames(1);
    EXPECT_EQ(Shown(), "0-4");
    EXPECT_FLOAT_EQ(view->Position().y, 1);
    EXPECT_EQ(view->content->ChildCount(), 5);

    Fill(0);
    rows->RefreshView();
    EXPECT_EQ(Shown(), "");
    Fill(30);
    EXPECT_EQ(Shown(), "0-17");
    rows->Clear();
    page.Frames(1);
    EXPECT_EQ(view->content->ChildCount(), 0);
}

// A search that finds nothing, and then something.
TEST_F(ListTest, MayBeEmptiedWhereverItStands)
{
    for (bool isSettled : {true, false}) {
        Fill(195);
        page.Frames(3);
        view->SetVerticalPosition(0);
        page.Frames(1);
        EXPECT_EQ(Shown(), "181-194");
        Fill(0);
        if (isSettled) page.Frames(3);
        rows->MarkDirty();
        Fill(20);
        Shown(); // each an entry that there is
        page.Frames(3);
        view->SetVerticalPosition(1);
        page.Frames(1);
        EXPECT_EQ(Shown(), "0-13");
    }
}

TEST_F(ListTest, ScrollsThousandsWithoutAskingForMemory)
{
    Fill(10000);
    page.Frames(3);
    auto scroll = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            view->SetVerticalPosition(view->Position().y - 0.0007f); // seven rows
            page.Frames(1);
        }
    };
    scroll(20);
    size_t before = AllocationCount();
    scroll(200);
    EXPECT_EQ(AllocationCount(), before);
    EXPECT_GT(rows->IndexOfFirstEntry(), 1500);
}

TEST_F(ListTest, TellsWhatTheSceneLacks)
{
    page.content.Write("scenes/broken.json",
                       R"({ "objects": [ { "name": "Root", "components": [ { "type": "Rows" } ] } ] })");
    Scenes::Load("broken");
    page.Frames(3);
    page.ExpectError("The list on \"Root\" needs a ScrollView with a content.");
}

TEST(ScrollListTest, ChoosesANumberByDragging)
{
    Page page(R"({ "name": "Number", "rect": { "size": [100, 100] },
        "components": [ { "type": "Image" }, { "type": "ExtendedButton" }, { "type": "ScrollList", "m_inactive": "Value", "m_scroller": "Values", "m_buttons": [ "Values/A", "Values/B", "Values/C" ] } ],
        "children": [ { "name": "Value", "rect": {}, "components": [ { "type": "Text", "rayTarget": false } ] },
            { "name": "Values", "rect": {}, "children": [ { "name": "A", "rect": {}, "components": [ { "type": "Text", "rayTarget": false } ] },
              { "name": "B", "rect": {}, "components": [ { "type": "Text", "rayTarget": false } ] }, { "name": "C", "rect": {}, "components": [ { "type": "Text", "rayTarget": false } ] } ] } ] })");
    auto& list = page.Get<Velox::UI::ScrollList>("Number");
    auto shown = [&] {
        std::string all = page.Get<Text>("Number/Value").text + ":";
        for (auto* name : {"A", "B", "C"}) all += " " + page.Get<Text>(std::string("Number/Values/") + name).text;
        return all;
    };
    EXPECT_EQ(shown(), "--: -- -- --");
    list.SetDataLimits(1, 10);
    EXPECT_EQ(shown(), "--:  1 2");
    Input::Feed(TouchEvent{0, {500, 500}, TouchPhase::Began});
    page.Frames(1);
    Input::Feed(TouchEvent{0, {500, 579}, TouchPhase::Moved}); // 79 pixels up: 3.95
    page.Frames(1);
    EXPECT_EQ(shown(), "4: 3 4 5");
    EXPECT_TRUE(page.Object("Number/Values").IsActive());
    Input::Feed(TouchEvent{0, {500, 990}, TouchPhase::Moved});
    page.Frames(1);
    EXPECT_EQ(shown(), "10: 9 10 ");
    Input::Feed(TouchEvent{0, {500, 990}, TouchPhase::Ended});
    page.Frames(2);
    EXPECT_FALSE(page.Object("Number/Values").IsActive());
    EXPECT_EQ(list.CurrentValue(), 10);
}

} // namespace
} // namespace Ostrel::UI
