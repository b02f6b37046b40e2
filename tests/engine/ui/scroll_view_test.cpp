// Scrolling by finger and from code.
#include "tests/engine/ui/page.h"

namespace engine {
namespace {

struct ScrollViewTest : testing::Test {
    // A view of 400 x 400 in the middle; a content of 1400 units that hangs from its top, with a button at the upper
    // end.
    Page page{
        R"({ "name": "View", "rect": { "size": [400, 400] }, "components": [ { "type": "Image" }, { "type": "ScrollView", "content": "Content" } ],
        "children": [ { "name": "Content", "rect": { "anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0.5, 1], "size": [0, 1400] }, "children": [
            { "name": "Button", "rect": { "anchor": [0.5, 1], "pivot": [0.5, 1], "size": [400, 300] }, "components": [ { "type": "Image" }, { "type": "Button" } ] } ] } ] })"};
    ScrollView& view = page.Get<ScrollView>("View");
    float Offset() { return page.Object("View/Content").GetRect()->AnchoredPosition().y; }
};

TEST_F(ScrollViewTest, PositionsRunFromTheBottomToTheTop)
{
    std::vector<Vector2> told;
    auto hear = view.onChanged.Add([&](const Value& position) { told.push_back(*position.As<Vector2>()); });
    EXPECT_EQ(view.Position(), Vector2(0, 1));
    view.SetVerticalPosition(0.25f);
    page.Frames(2);
    EXPECT_FLOAT_EQ(Offset(), 750);
    ASSERT_EQ(told.size(), 1u);
    EXPECT_FLOAT_EQ(told[0].y, 0.25f);
    page.Object("View/Content").GetRect()->SetExtent(1, 300); // fits now: back to the top, and stays there
    page.Frames(120);
    EXPECT_NEAR(Offset(), 0, 0.01f);
    view.SetVerticalPosition(0);
    EXPECT_EQ(view.Position(), Vector2(0, 1));
}

TEST_F(ScrollViewTest, FollowsTheFingerCoastsAndSpringsBack)
{
    int clicks = 0;
    auto hear = page.Get<Button>("View/Content/Button").onClick.Add([&] { ++clicks; });
    page.Touch({{500, 600}, {500, 604}});
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(Offset(), 0);
    page.Touch({{500, 450}, {500, 500}, {500, 550}, {500, 600}});
    float released = Offset();
    EXPECT_GT(released, 149);
    page.Frames(30);
    EXPECT_GT(Offset(), released + 20); // still on its way
    Input::Feed(TouchEvent{0, {500, 500}, TouchPhase::Began});
    page.Frames(1);
    float held = Offset();
    page.Frames(30);
    EXPECT_EQ(Offset(), held); // a finger stops it
    Input::Feed(TouchEvent{0, {500, 500}, TouchPhase::Ended});
    page.Frames(1);

    view.SetVerticalPosition(1);
    Time::SetScale(0); // lists scroll while the game is paused
    Input::Feed(TouchEvent{0, {500, 650}, TouchPhase::Began});
    page.Frames(1);
    Input::Feed(TouchEvent{0, {500, 350}, TouchPhase::Moved});
    page.Frames(1);
    EXPECT_LT(Offset(), -90); // pulled beyond the end, ever heavier
    EXPECT_GT(Offset(), -200);
    Input::Feed(TouchEvent{0, {500, 350}, TouchPhase::Ended});
    page.Frames(120);
    EXPECT_NEAR(Offset(), 0, 0.01f);
    EXPECT_EQ(clicks, 1);
}

TEST_F(ScrollViewTest, TheWheelTurnsWhatLiesUnderTheMouse)
{
    Pointers::Scroll({500, 500}, 1); // is at its top
    EXPECT_EQ(Offset(), 0);
    Pointers::Scroll({100, 500}, -1); // beside it
    EXPECT_EQ(Offset(), 0);
    Pointers::Scroll({500, 500}, -2);
    EXPECT_FLOAT_EQ(Offset(), 100);
    Pointers::Scroll({500, 500}, -100);
    EXPECT_FLOAT_EQ(Offset(), 1000);
    page.Frames(30);
    EXPECT_FLOAT_EQ(Offset(), 1000);
}

TEST_F(ScrollViewTest, WhatIsOutsideTheViewIsNeitherDrawnNorHit)
{
    for (auto& batch : page.Output().batches) EXPECT_LE(batch.clip.YMax(), 1000);
    EXPECT_EQ(page.Output().batches.back().clip, Rect(300, 300, 400, 400));
    view.SetVerticalPosition(0.9f); // the button reaches 100 units above the view
    page.Frames(1);
    EXPECT_TRUE(Pointers::WidgetAt({500, 699}));
    EXPECT_FALSE(Pointers::Hit({500, 750}));
}

} // namespace
} // namespace engine
