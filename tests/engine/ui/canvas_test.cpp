// Layout, meshes and output of the canvas; and that a quiet page costs next to nothing.
#include "engine/device/device.h"
#include "engine/render/camera.h"
#include "tests/engine/allocation_count.h"
#include "tests/engine/ui/page.h"

namespace engine {
namespace {

// "x y width height" of each child, measured from the lower left corner of the screen.
std::string Places(Page& page, const std::string& path)
{
    std::string all;
    for (auto& child : page.Object(path).Children()) {
        auto corners = child->GetRect()->WorldCorners();
        char text[80];
        snprintf(text, sizeof text, "%s%g %g %g %g", all.empty() ? "" : " | ", std::round(corners[0].x),
                 std::round(corners[0].y), std::round(corners[2].x - corners[0].x),
                 std::round(corners[2].y - corners[0].y));
        all += text;
    }
    return all;
}

TEST(CanvasTest, LayoutsPlaceTheirChildren)
{
    struct Case {
        const char *layout, *places;
    };
    // A box of 400 x 400 in the middle of the screen, with children of 100 x 50, 50 x 100 and one that is switched off.
    const Case cases[] = {
        {R"("type": "RowLayout", "spacing": 10)", "300 650 100 50 | 410 600 50 100"},
        {R"("type": "RowLayout", "alignment": "BottomRight", "padding": { "right": 20, "bottom": 30 })",
         "530 330 100 50 | 630 330 50 100"},
        {R"("type": "RowLayout", "share": true, "stretch": true, "spacing": 20)", "300 300 190 400 | 510 300 190 400"},
        {R"("type": "RowLayout", "grow": "A")", "300 650 350 50 | 650 600 50 100"},
        {R"("type": "ColumnLayout", "alignment": "Centre", "spacing": 10)", "450 530 100 50 | 475 420 50 100"},
        {R"("type": "ColumnLayout", "fitWidth": true, "fitHeight": true, "padding": { "left": 5, "right": 5, "top": 5, "bottom": 5 })",
         "450 525 100 50 | 450 425 50 100"},
        {R"("type": "GridLayout", "cellSize": [150, 60], "spacing": [10, 10])", "300 640 150 60 | 460 640 150 60"},
        {R"("type": "GridLayout", "cellSize": [150, 60], "columns": 1, "alignment": "Bottom")",
         "425 360 150 60 | 425 300 150 60"},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.layout);
        Page page(std::string(R"({ "name": "Box", "rect": { "size": [400, 400] }, "components": [ { )") + c.layout +
                  R"( } ],
            "children": [ { "name": "A", "rect": { "size": [100, 50] } }, { "name": "B", "rect": { "pivot": [0, 0], "size": [50, 100] } },
                          { "name": "Off", "active": false, "rect": {} } ] })");
        page.Object("Box/Off").GetRect()->SetAnchors({0, 0}, {0, 0});
        auto places = Places(page, "Box");
        EXPECT_EQ(places.substr(0, places.rfind(" | ")), c.places);
    }
}

TEST(CanvasTest, RowsGrowWithTheirTextsWithinOneFrame)
{
    Page page(
        R"({ "name": "List", "rect": { "size": [400, 0] }, "components": [ { "type": "ColumnLayout", "fitHeight": true, "stretch": true } ],
      "children": [ { "name": "Row", "rect": {}, "components": [ { "type": "RowLayout", "fitHeight": true, "grow": "Words" } ], "children": [
          { "name": "Icon", "rect": { "size": [100, 20] } },
          { "name": "Words", "rect": {}, "components": [ { "type": "Text", "size": 20, "wrap": true, "fitHeight": true, "text": "short" } ] } ] } ] })");
    auto& words = *page.Object("List/Row/Words").GetRect();
    float line = words.Height();
    EXPECT_FLOAT_EQ(words.Width(), 300);
    page.Get<Text>("List/Row/Words").text = "words that need more than a single line of three hundred units";
    page.Frames(1);
    EXPECT_NEAR(page.Object("List").GetRect()->Height(), line * 3, 0.1f);
    EXPECT_FLOAT_EQ(page.Object("List").GetRect()->Height(), words.Height());
}

TEST(CanvasTest, FitsTheScreenByItsScaler)
{
    struct Case {
        CanvasScaler::Mode mode;
        float match, scale;
    };
    const Case cases[] = {{CanvasScaler::Mode::MatchWidthOrHeight, 0, 2},
                          {CanvasScaler::Mode::MatchWidthOrHeight, 1, 0.5f},
                          {CanvasScaler::Mode::MatchWidthOrHeight, 0.5f, 1},
                          {CanvasScaler::Mode::Expand, 0, 0.5f},
                          {CanvasScaler::Mode::Shrink, 0, 2}};
    Page page(R"({ "name": "Full", "rect": { "anchorMin": [0, 0], "anchorMax": [1, 1] } })");
    auto& scaler = Objects::FindObject("/Page")->Add<CanvasScaler>();
    scaler.referenceResolution = {500, 2000};
    for (auto& c : cases) {
        scaler.mode = c.mode;
        scaler.match = c.match;
        page.Frames(1);
        EXPECT_NEAR(page.Object("Full").GetRect()->Width(), 1000 / c.scale, 0.01f);
        EXPECT_NEAR(page.Object("Full").GetRect()->WorldCorners()[2].y, 1000, 0.01f); // whatever the scale
    }
}

// With a camera a window of another size but the same shape leaves every object where it is.
TEST(CanvasTest, FollowsAWindowThatKeepsItsShape)
{
    Page page(R"({ "name": "Dot", "rect": { "anchorMin": [1, 1], "anchorMax": [1, 1], "size": [10, 10] }, "components": [ { "type": "Image" } ] })");
    auto canvas = Objects::FindObject("/Page")->Get<Canvas>();
    canvas->Owner().Add<CanvasScaler>().referenceResolution = {1000, 1000};
    canvas->camera = &SceneObject::Create("Camera").Add<Camera>();
    page.Frames(2);
    for (int size : {1000, 500, 2000}) {
        auto facts = Device();
        facts.screenWidth = facts.screenHeight = size;
        SetDevice(facts);
        page.Frames(1);
        page.Output();
        Vector2 corner = CanvasTree::All().front()->Nodes().back().ToPixels({0, 0, 0});
        EXPECT_NEAR(corner.x, size, 1);
        EXPECT_NEAR(corner.y, size, 1);
    }
}

int s_modified = 0;
class Lift : public MeshEffect {
    TYPE(Lift)
public:
    void ModifyMesh(UiTriangles& triangles) override
    {
        ++s_modified;
        for (auto& vertex : triangles) vertex.position.y += 5;
    }
};
DESCRIBE(Lift, MeshEffect) {}

TEST(CanvasTest, RebuildsWhatChangedAndNothingElse)
{
    Page page(R"(
      { "name": "Panel", "rect": { "size": [200, 200] }, "components": [ { "type": "CanvasGroup" }, { "type": "Image", "radius": 20, "border": 4 } ],
        "children": [ { "name": "Words", "rect": {}, "components": [ { "type": "Text", "text": "Hello", "fitWidth": true }, { "type": "Shadow" } ] },
                      { "name": "Plain", "rect": { "size": [10, 10] }, "components": [ { "type": "Image", "colour": "#ff0000" }, { "type": "Lift" } ] } ] })");
    auto out = [&]() -> const CanvasOutput& { return page.Output(); }; // put together when it is read
    auto& plain = page.Get<Image>("Panel/Plain");
    EXPECT_EQ(out().vertices.back().colour, Colour32(255, 0, 0));
    EXPECT_FLOAT_EQ(out().vertices.back().position.y, 500); // lower edge, lifted

    s_modified = 0;
    auto version = out().version;
    page.Frames(3);
    size_t before = AllocationCount();
    page.Frames(10);
    EXPECT_EQ(AllocationCount(), before);
    EXPECT_EQ(out().version, version);

    // A fading group draws anew and rebuilds no mesh.
    page.Get<CanvasGroup>("Panel").alpha = 0.5f;
    page.Frames(1);
    EXPECT_EQ(out().version, version + 1);
    EXPECT_EQ(out().vertices.back().colour, Colour32(255, 0, 0, 128));
    EXPECT_EQ(s_modified, 0);
    EXPECT_TRUE(plain.GetType().FindField("colour")->Set(plain, Value(Colour(0, 1, 0)))); // as a binding writes it
    page.Frames(1);
    EXPECT_EQ(out().vertices.back().colour, Colour32(0, 255, 0, 128));
    EXPECT_EQ(s_modified, 1);
    page.Get<Lift>("Panel/Plain").SetEnabled(false);
    page.Frames(1);
    EXPECT_FLOAT_EQ(out().vertices.back().position.y, 495);

    page.Get<CanvasGroup>("Panel").alpha = 0;
    page.Frames(1);
    EXPECT_TRUE(out().vertices.empty());
}

TEST(CanvasTest, APictureThatCameWhileNobodyLookedHasItsOwnShape)
{
    Page page(
        R"({ "name": "Photo", "rect": { "size": [100, 100] }, "components": [ { "type": "Image", "keepShape": true } ] })");
    auto& image = page.Get<Image>("Photo");
    for (int width : {2, 1, 2, 1}) {
        image.picture = nullptr; // the next one gets its memory
        image.picture = Picture::FromRgba(Bytes(8, 255), width, 2 / width);
        image.Owner().SetActive(true);
        page.Frames(1);
        EXPECT_EQ(image.Bounds().Size(), width == 2 ? Vector2(100, 50) : Vector2(50, 100));
        image.Owner().SetActive(false);
        page.Frames(1);
    }
}

TEST(CanvasTest, TextsThatMayShrinkStayInTheirRoomHoweverLongTheyAre)
{
    Page page(R"({ "name": "Words", "rect": { "size": [300, 60] }, "components": [ { "type": "Text", "size": 30, "smallestSize": 20 } ] })");
    auto& text = page.Get<Text>("Words");
    auto lettersSeen = [&] { return page.Output().vertices.size() / 6; };
    struct Case {
        std::string text;
        bool wrap;
        size_t least, most; // letters
    } cases[] = {
        {"It fits", false, 6, 6},
        {std::string(5000, 'm'), false, 10, 30},
        {std::string(5000, 'm'), true, 20, 60},
        {"Two\n\n\n\n\nlines", true, 4, 4}, // the first one and "…"
        {"One\n\n\n\n\n\n", true, 3, 3},
        {"1234567890123456789012345678901234567890 m", false, 41, 41}, // all of it: fewer digits would tell a lie
    };
    for (auto& [words, wrap, least, most] : cases) {
        text.text = words;
        text.wrap = wrap;
        page.Frames(1);
        EXPECT_GE(lettersSeen(), least) << words.substr(0, 9) << wrap;
        EXPECT_LE(lettersSeen(), most) << words.substr(0, 9) << wrap;
        for (auto& vertex : page.Output().vertices) {
            ASSERT_NEAR(vertex.position.x, 500, 155) << words.substr(0, 9) << wrap;
            ASSERT_NEAR(vertex.position.y, 500, 35) << words.substr(0, 9) << wrap;
        }
    }
}

TEST(CanvasTest, NoWordOfAFewLinesIsLeftAlone)
{
    Page page(R"({ "name": "Words", "rect": { "size": [400, 200] }, "components": [ { "type": "Text", "size": 30, "wrap": true } ] })");
    for (auto [words, below] : {std::pair("How far can you run today, my friend?", 15), {"Incomprehensibilities go on, he says", 11}}) {
        page.Get<Text>("Words").text = words;
        page.Frames(1);
        int seen = 0; // letters of the second line
        auto& vertices = page.Output().vertices;
        for (size_t i = 0; i < vertices.size(); i += 6)
            seen += std::all_of(&vertices[i], &vertices[i] + 6, [](auto& vertex) { return vertex.position.y < 500; });
        EXPECT_EQ(seen, below) << words;
    }
}

int s_told = 0;
class Watcher : public Component {
    TYPE(Watcher)
public:
    void OnRectChanged() override { ++s_told; }
};
DESCRIBE(Watcher, Component) {}

TEST(CanvasTest, TellsOfChangedSizesOnce)
{
    s_told = 0;
    Page page(R"({ "name": "Outer", "rect": { "size": [200, 200] }, "children": [
        { "name": "Inner", "rect": { "anchorMin": [0, 0], "anchorMax": [1, 1] }, "components": [ { "type": "Watcher" }, { "type": "Watcher" } ] } ] })");
    EXPECT_EQ(s_told, 2); // its first size
    page.Object("Outer").GetRect()->SetAnchoredPosition({10, 10});
    page.Frames(2);
    EXPECT_EQ(s_told, 2);
    page.Object("Outer").GetRect()->SetSize({300, 200});
    page.Frames(2);
    EXPECT_EQ(s_told, 4);
}

} // namespace
} // namespace engine
