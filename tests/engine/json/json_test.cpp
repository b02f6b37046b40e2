#include "engine/json/json.h"
#include "engine/maths/vector.h"
#include "engine/reflect/declare.h"
#include <ctime>
#include <gmock/gmock.h>

namespace engine {
namespace {

enum class Size : uint8_t { Small = 1, Large = 200 };
ENUM(Size, Small, Large)
struct Parcel {
    std::string to = "nobody";
    float weight = 0.1f;
    int16_t stamps = 2;
    Size size = Size::Small;
    Vector2 place;
    std::vector<int> days;
};
RECORD(Parcel, to, weight, stamps, size, place, days)

TEST(JsonTest, RecordsAreWrittenInOrderAndReadBack)
{
    Parcel parcel{"Ann", 0.1f, -3, Size::Large, {1, 2.5f}, {4, 5}};
    auto text = ToJsonText(parcel);
    EXPECT_EQ(text, R"({"to":"Ann","weight":0.1,"stamps":-3,"size":200,"place":{"x":1.0,"y":2.5},"days":[4,5]})");
    Parcel back;
    ASSERT_TRUE(FromJsonText(text, back));
    EXPECT_EQ(ToJsonText(back), text);
    ASSERT_TRUE(FromJsonText(R"({"from": "Bob", "stamps": 9})", back)) << "unknown keys are ignored";
    EXPECT_EQ(back.stamps, 9);
    EXPECT_EQ(back.to, "Ann") << "absent ones leave the field as it was";

    parcel.to = "A\xff";
    EXPECT_THAT(ToJsonText(parcel), testing::StartsWith("{\"to\":\"A\xEF\xBF\xBD\"")) << "not UTF-8";
}

TEST(JsonTest, WhatDoesNotFitChangesNothing)
{
    const Parcel before;
    auto deep = std::string(600, '[') + std::string(600, ']');
    for (auto& text : std::vector<std::string>{
             R"({"to": "Ann", "stamps": 40000})", R"({"to": "Ann", "stamps": 1.5})", R"({"to": "Ann", "stamps": "1"})",
             R"({"to": "Ann", "size": 300})", R"({"to": "Ann", "size": -1})", R"({"to": "Ann", "weight": 1e39})",
             R"({"to": "Ann", "days": [1, "2"]})", R"({"to": "Ann", "to": "Bob"})", R"({"to": "Ann"} 1)",
             R"({"to": "Ann")", R"(["Ann"])", R"()", R"({"to": "Ann", "more": )" + deep + "}"}) {
        Parcel parcel;
        std::string reason;
        EXPECT_FALSE(FromJsonText(text, parcel, &reason)) << text;
        EXPECT_NE(reason, "") << text;
        EXPECT_EQ(ToJsonText(parcel), ToJsonText(before)) << text;
    }
}

TEST(JsonTest, ALongListTakesNoLongerThanItsTextIsLong)
{
    std::string list = "[";
    for (int i = 0; i < 300'000; ++i) list += "{},";
    list.back() = ']';
    auto start = std::clock(); // the processor's time: the machine may be busy
    EXPECT_EQ(ParseJson(list)->size(), 300'000u);
    EXPECT_LT(std::clock() - start, 5 * CLOCKS_PER_SEC);
}

} // namespace
} // namespace engine
