#include "game/menus/characters/carousel.h"
#include "engine/device/device.h"
#include "tests/engine/ui/page.h"

namespace Velox::UI {
namespace {

// Five elements of 100 units in a view of 1000, so each has 240 to itself and the strip is 1200 long.
class CarouselTest : public testing::Test {
protected:
    static std::string Scene(const std::string& fields)
    {
        std::string children, names;
        const char* characters[] = {"Jorrin", "Korvo", "Brund", "Lira", "Wrenna"};
        for (auto* name : characters) {
            children +=
                std::string(children.empty() ? "" : ", ") + R"({ "name": ")" + name +
                R"(", "rect": { "size": [100, 100] }, "components": [ { "type": "Image" } ], "children": [ { "name": "Button", "components": [
                            { "type": "CharacterSelectionButton", "m_character": ")" +
                name + R"(" } ] } ] })";
            names += std::string(names.empty() ? "\"" : ", \"") + name + "\"";
        }
        return R"({ "name": "Strip", "rect": { "size": [1000, 200] }, "components": [ { "type": "Image" },
            { "type": "Carousel", "DecellerationRate": 30, "CarouselElements": [ )" +
               names + " ]" + fields + R"( } ], "children": [ )" + children + " ] }";
    }
    static std::string Places(Page& page)
    {
        std::string all;
        for (int i = 0; auto element = page.Get<Carousel>("Strip").GetElement(i); ++i)
            all += std::to_string(int(std::round(element->Position().x))) + " ";
        return all;
    }
};

TEST_F(CarouselTest, FollowsTheFingerRunsOnAndGoesRound)
{
    Page page(Scene(""));
    EXPECT_EQ(Places(page), "0 240 480 720 960 ");
    EXPECT_FALSE(page.Get<Carousel>("Strip").GetElement(-1));

    Input::Feed(TouchEvent{0, {500, 500}, TouchPhase::Began});
    page.Frames(1);
    for (float x : {530.f, 560.f, 590.f}) { // at an even speed
        Input::Feed(TouchEvent{0, {x, 500}, TouchPhase::Moved});
        page.Frames(1);
    }
    EXPECT_EQ(Places(page), "90 330 570 810 1050 ");
    Input::Feed(TouchEvent{0, {680, 500}, TouchPhase::Moved});
    page.Frames(1);
    EXPECT_EQ(Places(page), "180 420 660 900 -60 ");
    Input::Feed(TouchEvent{0, {680, 500}, TouchPhase::Ended});
    page.Frames(1);
    EXPECT_EQ(Places(page), "270 510 750 990 30 ");
    page.Frames(1);
    EXPECT_EQ(Places(page), "330 570 810 1050 90 ");
    page.Frames(5);
    EXPECT_EQ(Places(page), "360 600 840 1080 120 "); // 90 + 60 + 30
}

TEST_F(CarouselTest, GlidesToTheCharacter)
{
    Page page(Scene(""));
    auto& carousel = page.Get<Carousel>("Strip");
    carousel.OnCharacterSlotChanged(CharacterDefines::Type::Lira); // nothing without a selection clip
    page.Frames(3);
    EXPECT_EQ(Places(page), "0 240 480 720 960 ");
    carousel.CenterOnCharacter(CharacterDefines::Type::Lira);
    page.Frames(5);
    EXPECT_EQ(Places(page), "1090 130 370 610 850 ");
    page.Frames(8);
    EXPECT_EQ(Places(page), "980 20 260 500 740 ");
    carousel.CenterOnCharacter(CharacterDefines::Type::Lira); // there already: a later drag is free
    page.Touch({{500, 500}, {600, 500}});
    page.Frames(10);
    EXPECT_NE(carousel.GetElement(3)->Position().x, 500);
}

TEST_F(CarouselTest, KeepsWhoIsLookedAtWhenTheWindowChanges)
{
    Page page(Scene(""));
    auto& carousel = page.Get<Carousel>("Strip");
    carousel.CenterOnCharacter(CharacterDefines::Type::Lira);
    page.Frames(20);
    page.Touch({{500, 500}, {420, 500}}); // on to the next one
    page.Frames(60);
    auto middle = [&] {
        int nearest = 0;
        for (int i = 0; i < 5; ++i)
            if (std::abs(carousel.GetElement(i)->Position().x - carousel.Owner().Position().x) <
                std::abs(carousel.GetElement(nearest)->Position().x - carousel.Owner().Position().x))
                nearest = i;
        return nearest;
    };
    int before = middle();
    EXPECT_NE(before, 3);
    for (int width : {1400, 700, 1000}) {
        auto facts = engine::Device();
        facts.screenWidth = width;
        engine::SetDevice(facts);
        page.Frames(20);
        EXPECT_EQ(middle(), before) << width;
    }
}

TEST_F(CarouselTest, PlaysTheClipsOfItsElements)
{
    Page page(Scene(R"(, "SelectionAnimation": "grow", "DeSelectionAnimation": "shrink")"));
    page.ExpectError("grow"); // the clips are written only now
    page.ExpectError("shrink");
    page.content.Write(
        "resources/grow.clip.json",
        R"({ "tracks": [ { "target": "", "member": "scale", "keys": [[0, [1, 1, 1]], [0.1, [2, 2, 2]]] } ] })");
    page.content.Write(
        "resources/shrink.clip.json",
        R"({ "tracks": [ { "target": "", "member": "scale", "keys": [[0, [2, 2, 2]], [0.1, [1, 1, 1]]] } ] })");
    Scenes::Unload("page");
    page.Frames(1);
    Scenes::Load("page");
    page.Frames(2);
    auto& carousel = page.Get<Carousel>("Strip");
    carousel.OnCharacterSlotChanged(CharacterDefines::Type::Korvo);
    page.Frames(20);
    EXPECT_EQ(carousel.GetElement(1)->Position().x, 500);
    EXPECT_EQ(carousel.GetElement(1)->LocalScale().x, 2);
    carousel.SetCarouselElementSelected(carousel.GetElement(2)->FindChild("Button"));
    page.Frames(20);
    EXPECT_EQ(carousel.GetElement(1)->LocalScale().x, 1);
    EXPECT_EQ(carousel.GetElement(2)->Position().x, 500);
}

} // namespace
} // namespace Velox::UI
