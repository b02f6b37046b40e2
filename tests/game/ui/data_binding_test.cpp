// Bindings between members, the values computed on the way, and widgets that follow a character.
#include "engine/content/resources.h"
#include "game/menus/characters/bound_property_modifier.h"
#include "game/menus/characters/team_swap_information.h"
#include "game/ui/widgets/value_converters.h"
#include "tests/engine/ui/page.h"
#include <gmock/gmock.h>

namespace Krell {
namespace {

class Shop : public Component {
    TYPE(Shop)
public:
    const std::string& Title() const { return m_title; }
    void SetTitle(std::string title)
    {
        m_title = std::move(title);
        ++m_written;
    }
    int Broken() const { throw std::runtime_error("there is no profile"); }
    void Finished() { ++m_finished; }
    void Middle() { ++m_middles; }

    std::string m_title = "Rings";
    int m_count = 7, m_written = 0, m_finished = 0, m_middles = 0;
    float m_share = 0.5f;
    bool m_isOpen = false;
    int64_t m_price = 0;
    std::optional<Colour> m_colour;
    Ref<Shop> m_other;
};
DESCRIBE(Shop, Component)
{
    MEMBERS(m_count, m_share, m_isOpen, m_price, m_colour, m_other, Finished, Middle)
    PROPERTY(Title, Title, SetTitle)
    READONLY(Broken, Broken)
}

TEST(DataBinding, ConvertsWhatItWrites)
{
    Page page(R"({ "name": "Shop", "components": [ { "type": "Shop" } ] })");
    auto& shop = page.Get<Shop>("Shop");
    struct Case {
        const char* member;
        Value value;
        const char* becomes;
        const char* error = nullptr;
    };
    const Case cases[] = {
        {"m_count", "42", "42"},
        {"m_count", "4x", "42", "Unable to convert text to int"},
        {"m_count", 2.5f, "2"},
        {"m_count", 3.5f, "4"},
        {"m_count", std::numeric_limits<float>::infinity(), "-2147483648"},
        {"m_count", int64_t(1), "-2147483648", "Unable to convert long int to int"},
        {"m_count", nullptr, "0"},
        {"m_share", "0.25", "0.25"},
        {"m_share", 1, "0.25", "Unable to convert int to float"},
        {"Title", 0.5f, "0.5"},
        {"Title", nullptr, "null"},
        {"m_colour", Colour(1, 0, 0), R"({"r":1.0,"g":0.0,"b":0.0,"a":1.0})"},
        {"m_other", Value(&shop), "Shop"},
        {"m_other", Value(&shop.Owner()), "Shop", "Unable to convert Object to Shop"},
        {"m_other", nullptr, "null"},
        {"Broken", 3, "null"},
        {"active", "True", "True", "Unable to convert text to bool"},
        {"active", false, "False"},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(std::string(c.member) + " <- " + ToText(c.value));
        PropertyReference member(&shop, c.member);
        member.Set(c.value);
        EXPECT_EQ(ToText(member.Get()), c.becomes);
        if (c.error) page.ExpectError(c.error);
    }
    EXPECT_FALSE(shop.Owner().IsActive());
}

TEST(DataBinding, CopiesWhatHasChanged)
{
    Page page(R"({ "name": "Shop", "components": [ { "type": "Shop" } ] },
        { "name": "Label", "rect": {}, "components": [ { "type": "Text" },
            { "type": "PropertyBinding", "source": "/Page/Shop:Shop.Title", "target": ":Text.text" } ] },
        { "name": "Back", "components": [
            { "type": "PropertyBinding", "source": "/Page/Shop:Shop.Title", "target": "../Label:Text.text", "direction": "BiDirectional" },
            { "type": "PropertyBinding", "source": "/Page/Shop:Shop.m_count", "target": "../Label:Text.text", "direction": "BiDirectional" } ] },
        { "name": "Wrong", "components": [
            { "type": "PropertyBinding", "source": "/Page/Shop:Shop.Titel", "target": "../Label:Text.text" } ] })");
    page.ExpectError("Nothing can be bound to \"Titel\" of Shop on \"Page/Shop\" (it has:");
    auto& shop = page.Get<Shop>("Shop");
    auto& text = page.Get<Text>("Label").text;
    EXPECT_EQ(text, "Rings");

    page.Object("Back").SetActive(false);
    text = "changed by hand"; // stays: the source is as it was
    page.Frames(2);
    EXPECT_EQ(text, "changed by hand");
    page.Get<PropertyBinding>("Label").SetEnabled(false);
    page.Get<PropertyBinding>("Label").SetEnabled(true);
    page.Frames(1);
    EXPECT_EQ(text, "Rings");

    page.Object("Back").SetActive(true);
    page.Get<PropertyBinding>("Label").SetEnabled(false);
    page.Frames(1);
    text = "Stars";
    page.Frames(1);
    EXPECT_EQ(shop.m_title, "Stars");
    shop.m_title = "Rings again";
    page.Frames(1);
    EXPECT_EQ(text, "Rings again");

    // A copy of the tree is bound to its own parts.
    auto& copy = Copy(page.Object("Label"), Objects::FindObject("/Page").Get());
    copy.Get<PropertyBinding>()->SetEnabled(true);
    page.Frames(1);
    EXPECT_EQ(copy.Get<PropertyBinding>()->target.TargetObject(), &copy);
}

TEST(DataBinding, WhatIsSwitchedOnInAFrameIsSeenWithItsValues)
{
    Page page(R"({ "name": "Shop", "components": [ { "type": "Shop" },
            { "type": "PropertyBinding", "source": ":Shop.m_isOpen", "target": "/Page/Label.active" } ] },
        { "name": "Label", "active": false, "components": [
            { "type": "PropertyBinding", "source": "/Page/Shop:Shop.m_isOpen", "target": "Title.active" } ],
          "children": [ { "name": "Title", "active": false, "rect": {}, "components": [ { "type": "Text", "text": "?" },
            { "type": "PropertyBinding", "source": "/Page/Shop:Shop.Title", "target": ":Text.text" } ] } ] })");
    auto& shop = page.Get<Shop>("Shop");
    auto& label = *page.Object("Label").FindChild("Title");
    for (auto* title : {"Rings", "Stars"}) { // for the first time, and again
        shop.m_title = title;
        shop.m_isOpen = true;
        page.Frames(1);
        EXPECT_TRUE(label.IsActive());
        EXPECT_EQ(label.Get<Text>()->text, title);
        shop.m_isOpen = false;
        page.Frames(1);
    }
}

TEST(DataBinding, ContentNamesMembersThatExist)
{
    Page page(R"({ "name": "Label", "components": [
        { "type": "PropertyBinding", "source": ":PropertyBinding.nothing", "target": ".active" } ] })");
    page.ExpectError("Nothing can be bound to \"nothing\"");
    EXPECT_THAT(Content::Check(),
                testing::ElementsAre(testing::HasSubstr("page.json Page/Label: Nothing can be bound")));
}

// What the counter shows frame by frame, at ten frames a second.
std::string Count(Page& page, IntCounter& counter, int frames)
{
    std::string shown;
    for (int i = 0; i < frames; ++i) {
        if (i) page.Frames(1, 0.1);
        shown += std::to_string(counter.Output()) + " ";
    }
    return shown;
}

TEST(DataBinding, CountsToTheExactEnd)
{
    Page page(R"({ "name": "Shop", "components": [ { "type": "TimeDelta" }, { "type": "Shop" },
        { "type": "IntCounter", "m_midValue": ":Shop.m_count",
          "m_onFinished": [ { "target": ":Shop", "call": "Finished" } ], "m_onMidValueReached": [ { "target": ":Shop", "call": "Middle" } ] } ] })");
    auto& shop = page.Get<Shop>("Shop");
    auto& counter = page.Get<IntCounter>("Shop");
    shop.m_count = 50;
    page.Frames(1, 0.1);
    counter.StartCounter();
    EXPECT_EQ(Count(page, counter, 10), "10 20 30 40 50 60 70 80 90 100 ");
    EXPECT_EQ(shop.m_finished, 0);
    page.Frames(1, 0.1);
    EXPECT_EQ(shop.m_finished, 1);
    EXPECT_EQ(shop.m_middles, 1);

    PropertyReference(&shop, "m_price").Set(int64_t(123456789));
    auto* end = static_cast<PropertyReference*>(
        IntCounter::StaticType().FindField("m_endValue")->At(static_cast<Object*>(&counter)));
    end->Set(&shop, "m_price");
    counter.ContinueCounter();
    EXPECT_EQ(Count(page, counter, 2), "12345769 24691438 ");
    counter.SkipCounter();
    page.Frames(1, 0.1);
    EXPECT_EQ(counter.Output(), 123456789);
    page.Frames(1, 0.1);
    EXPECT_EQ(shop.m_finished, 2);
}

TEST(DataBinding, WidgetsFollowTheirCharacter)
{
    using Type = CharacterDefines::Type;
    Page page(R"({ "name": "Team", "components": [ { "type": "TeamSwapInformation" } ], "children": [
      { "name": "Slot", "components": [ { "type": "CharacterSlotSpecificContent", "m_slot": 2 } ], "children": [
        { "name": "Face", "rect": {}, "components": [ { "type": "Shop" }, { "type": "Image" },
            { "type": "BoundImageReplacement", "m_replacementImages": [ {}, {}, {} ] },
            { "type": "PropertyBinding", "source": ":Shop.m_colour", "target": ":Image.colour" },
            { "type": "BoundImageOffsets", "m_defaultValues": { "m_xScale": 1, "m_yScale": 1, "m_width": 100 },
              "m_offsets": [ {}, {}, { "m_width": 20, "m_rotation": 90 } ] } ] } ] } ] })");
    auto& face = page.Object("Team/Slot/Face");
    page.Get<Shop>("Team/Slot/Face").m_colour = Colour(1, 0, 0);
    auto& images = *static_cast<std::vector<BoundImageReplacement::ImageReplacement>*>(
        BoundImageReplacement::StaticType()
            .FindField("m_replacementImages")
            ->At(static_cast<Object*>(face.Get<BoundImageReplacement>().Get())));
    images[2].m_sprite = Asset<Picture>::Make();

    page.ExpectError("PlayerState.Instance is null");
    auto& record = SceneObject::Create("Record").Add<Velox::Player::TeamSwapCharacterInformation>();
    record.m_character = Type::Korvo;
    TeamSwapInformation::UpdateTeam(2, &record);
    SendBelow(*Objects::FindObject("/Page"), "OnCharacterChange");
    EXPECT_EQ(face.GetRect()->Size(), Vector2(120, 0));
    EXPECT_NEAR(face.LocalEulerAngles().z, 90, 0.01f);
    EXPECT_EQ(face.Get<Image>()->picture, images[2].m_sprite);
    EXPECT_FALSE(face.Get<PropertyBinding>()->IsEnabled());

    record.m_character = Type::Graff;
    SendBelow(*Objects::FindObject("/Page"), "OnCharacterChange");
    EXPECT_EQ(face.GetRect()->Size(), Vector2(100, 0));
    EXPECT_EQ(face.Get<Image>()->colour, Colour(1, 0, 0)); // bound again, at once
}

} // namespace
} // namespace Krell
