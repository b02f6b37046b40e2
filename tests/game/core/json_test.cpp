// Pooled JSON values, their text, and declared types from and to it.
#include "engine/json/json.h"
#include "game/core/json_serializer.h"
#include "tests/engine/game_loop.h"
#include <ctime>

namespace Ostrel {
namespace {

template<class T> std::string TextOf(const T& value)
{
    std::string text;
    EXPECT_TRUE(value->Encode(text));
    return text;
}

TEST(JsonObject, WritesNumbersWithAtMostFourDecimals)
{
    // Rounding comes first and trailing zeros go afterwards: 1.99996 becomes 2.0000 and then 2.
    // The sign outlives the digits, so -0.00001 gives -0. NaN has no form in JSON and is written
    // as null.
    std::pair<double, const char*> cases[] = {
        {3.14159, "3.1416"}, {2.5, "2.5"},   {0.05, "0.05"},   {0.00005, "0.0001"}, {0.00001, "0"}, {100, "100"},
        {-1.5, "-1.5"},      {1.99996, "2"}, {-0.00001, "-0"}, {1e20, "1.0e+20"},   {NAN, "null"},
    };
    for (auto& [number, text] : cases) EXPECT_EQ(TextOf(JSONDouble::Create(number)), text);
    EXPECT_EQ(TextOf(JSONLong::Create(INT64_MIN)), "-9223372036854775808");
}

TEST(JsonObject, ATableKeepsItsOrderAndItsKinds)
{
    auto table = JSONHashtable::Create();
    EXPECT_EQ(TextOf(table), "{}");
    table->Add("a", 5);
    table->Add("b", "text");
    // A second number under the same key replaces the first and keeps its place: a stays ahead of
    // b, now with 7.
    table->Add("a", uint32_t(7));
    EXPECT_THROW(table->Add("a", "text"), std::logic_error);
    EXPECT_THROW(table->Add("b", JSONBool::Create(true)), std::invalid_argument);
    table->Add("b", std::vector{1.5f, 2.f});
    table->Add("c", nullptr);
    table->Add("d", std::vector<std::string>{"x"});
    // An empty optional text is written as the word null in quotes, unlike nullptr above, which
    // gives the bare null.
    table->Add("e", std::optional<std::string>());
    EXPECT_EQ(TextOf(table), R"({"a":7, "b":[1.5, 2], "c":null, "d":["x"], "e":"null"})");
    EXPECT_EQ(TextOf(table->Clone()), TextOf(table));

    auto large = JSONHashtable::Create(); // beyond the room it begins with
    for (int i = 0; i < 1000; ++i) large->Add("key" + std::to_string(i), i);
    for (int i = 0; i < 1000; ++i) ASSERT_EQ(large->GetInt("key" + std::to_string(i)), i);
}

TEST(JsonObject, AnyTextSurvivesAStrictReader)
{
    std::string awkward = "a \"quote\", a \\ and\na line\x01, caf\u00E9 \U0001F600";
    auto table = JSONHashtable::Create();
    table->Add(awkward, awkward);
    auto strict = ParseJson(TextOf(table));
    ASSERT_TRUE(strict);
    EXPECT_EQ((*strict)[awkward], awkward);
    EXPECT_EQ(JSONSerializer::Decode<JSONHashtable>(TextOf(table))->GetString(awkward), awkward);

    auto ascii = JSONSerializer::Encode(awkward);
    EXPECT_NE(ascii->find(R"(caf\u00e9 \ud83d\ude00)"), std::string::npos) << *ascii;
    EXPECT_EQ(ParseJson(*ascii)->get<std::string>(), awkward);
    EXPECT_EQ(static_cast<JSONString&>(*JSONSerializer::Decode(*ascii)).Value, awkward);
}

TEST(JsonObject, ConvertsOnlyWhatIsMeant)
{
    auto table = JSONSerializer::Decode<JSONHashtable>(
        R"({"wide":4294967297, "three":3, "half":0.5, "yes":"yes", "upper":" TRUE ", "text":"12"})");
    // 4294967297 is 2^32 + 1, and GetInt keeps the low 32 bits: 1.
    EXPECT_EQ(table->GetInt("wide"), 1);
    EXPECT_EQ(table->GetLong("wide"), 4294967297);
    EXPECT_EQ(table->GetFloat("three"), 3.f);
    // 0.5 is not whole and "12" is a text, so both fall back to the given default instead of being
    // converted.
    EXPECT_EQ(table->GetInt("half", -1), -1);
    EXPECT_EQ(table->GetInt("text", -1), -1);
    EXPECT_EQ(table->GetString("three", "none"), "none");
    bool value = true;
    EXPECT_FALSE(table->TryGetBool("yes", value));
    // A failed TryGetBool overwrites the variable: it was true before the call.
    EXPECT_FALSE(value);
    EXPECT_TRUE(table->GetBool("upper"));
}

// The text as it is written again; "none" without and "failed" with a failure.
std::string Again(std::string_view text)
{
    // Needed beside the value because the text null is read with success and yet gives no object.
    bool success;
    auto value = JSONSerializer::Decode(text, success);
    if (!success) return "failed";
    return value ? TextOf(value) : "none";
}

TEST(JsonParser, TakesAsLongAsTheTextIsLong)
{
    std::string text = "[";
    // Three characters a table make a text of about 300,000. Scanning the rest of it for each
    // table would look at some 15 thousand million characters instead.
    for (int i = 0; i < 100'000; ++i) text += "{},";
    text += "{\"a\":1}]";
    auto start = std::clock(); // the processor's time: the machine may be busy
    EXPECT_TRUE(JSONSerializer::Decode(text));
    EXPECT_LT(std::clock() - start, 5 * CLOCKS_PER_SEC) << "looked at the rest of the text for each table";
}

TEST(JsonParser, ForgivesWhatItCan)
{
    int before = ObjectPool<JSONArray>::UsedObjectCount() + ObjectPool<JSONHashtable>::UsedObjectCount();
    std::string deep(512, '['), tooDeep(100'000, '[');
    // Missing and doubled commas, letters after a number and the unknown escape \q are passed
    // over, and a minus behind a number counts: 5- is -5. What can't be taken as a number stays
    // text, such as 1.2.3 or 12345678901234567890, which exceeds the signed 64-bit range. Broken
    // escapes, open ends and a missing colon fail, and so does the repeated key a, whose table
    // would have to become a number.
    std::pair<std::string, std::string> cases[] = {
        {R"({"a":1 "b":2})", R"({"a":1, "b":2})"},
        {"[1,,2,]", "[1, 2]"},
        {"12abc", "12"},
        {" 1.5 ", "1.5"},
        {"[1e3, 1200e-2, 5-, 1.5-]", "[1000, 12, -5, -1.5]"},
        {"[1e-1, 1.2.3, -, 12345678901234567890]", R"(["1e-1", "1.2.3", "-", "12345678901234567890"])"},
        {R"("a\qb\u0041\/")", R"("abA/")"},
        {"null", "none"},
        {"[null, true, false]", "[null, true, false]"},
        {R"("\u00zz")", "failed"},
        {R"("open)", "failed"},
        {"", "failed"},
        {"[1, 2", "failed"},
        {R"({"a" 1})", "failed"},
        {R"({"a":{"b":[1, {}]}, "a":2})", "failed"},
        {R"({"a":[1, 2], "b":?})", "failed"},
        {deep + std::string(512, ']'), deep + std::string(512, ']')},
        {tooDeep, "failed"},
    };
    for (auto& [text, again] : cases) EXPECT_EQ(Again(text), again) << text.substr(0, 100);
    // Again has dropped its values by now, so a surplus can only be objects left behind while
    // parsing.
    int after = ObjectPool<JSONArray>::UsedObjectCount() + ObjectPool<JSONHashtable>::UsedObjectCount();
    EXPECT_EQ(after, before) << "what was built before a failure has to go back to its pool";
}

// --- declared types -------------------------------------------------------------------------------------------------

enum class Mood { Calm, Wild };
ENUM(Mood, Calm, Wild)

struct Toy {
    std::string name;
    int price = 1;
    bool operator==(const Toy&) const = default;
};
RECORD(Toy, name, price)

class Pet : public AssetObject {
    TYPE(Pet)
public:
    int GetLegs() const { return 4; }
    std::string name;
    Mood mood = Mood::Calm;
    std::vector<Toy> toys;
    std::map<std::string, double> sizes;
    std::optional<uint8_t> age;
    Asset<Pet> friendly;
    std::shared_ptr<IJsonObject> rest;
    int secret = 3;
};
// MEMBERS are read, and written in this order. secret stands under STATES and does not show up in
// the written text; Legs, which has only a getter, is written last.
DESCRIBE(Pet, AssetObject)
{
    MEMBERS(name, mood, toys, sizes, age, friendly, rest)
    STATES(secret)
    READONLY(Legs, GetLegs)
}
class Cat : public Pet {
    TYPE(Cat)
public:
    int lives = 9;
};
DESCRIBE(Cat, Pet) { MEMBERS(lives) }

struct JsonSerializerTest : testing::Test {
    GameLoop loop;
};

TEST_F(JsonSerializerTest, FillsDeclaredClassesAndWritesThem)
{
    // typeOf picks the class to create, so asking for a Pet gives a Cat. The key unknown has no
    // member and is skipped.
    auto pet = JSONSerializer::Decode<Pet>(R"({"typeOf":"Cat", "lives":7, "name":"Tom", "mood":"Wild", "unknown":0,
        "toys":[{"name":"ball"}, {"price":5}], "sizes":{"tail":0.25}, "age":3, "friendly":{"name":"Kim"}, "rest":[1, "x"]})");
    ASSERT_TRUE(pet);
    auto* cat = dynamic_cast<Cat*>(pet.get());
    ASSERT_TRUE(cat);
    EXPECT_EQ(cat->lives, 7);
    EXPECT_EQ(cat->toys, (std::vector<Toy>{{"ball", 1}, {"", 5}}));
    EXPECT_EQ(cat->friendly->name, "Kim");

    // Small enough to vanish with four decimals: JSONDouble would write 0, whereas a declared
    // double keeps its digits as 1.0e-05.
    cat->sizes["tail"] = 1e-5;
    cat->friendly = nullptr;
    EXPECT_EQ(*JSONSerializer::Encode(*cat),
              R"({"name":"Tom", "mood":"Wild", "toys":[{"name":"ball", "price":1}, {"name":"", "price":5}], )"
              R"("sizes":{"TokenDictionaryKey":"TokenDictionaryValue", "tail":1.0e-05}, "age":3, "friendly":null, )"
              R"("rest":[1, "x"], "lives":7, "Name":"", "Legs":4})");
    // The marker entry written at the head of sizes has a text for its value and must not come
    // back as a size.
    EXPECT_EQ(JSONSerializer::Decode<Pet>(*JSONSerializer::Encode(*cat))->sizes, cat->sizes);

    // pet gives its object up to a member of that same object, so pet is empty from here on and
    // cat is the way to reach it.
    cat->friendly = Asset<Pet>(std::shared_ptr<Pet>(pet.release()));
    EXPECT_FALSE(JSONSerializer::Encode(*cat)) << "its own friend: the text would have no end";
    // Ends the object's ownership of itself; cat must not be used after this.
    cat->friendly = nullptr;
}

struct Spot {
    Vector3 place;
    Colour colour;
    DateTime since;
    std::map<int, int> visits;
    double far = 0;
};
RECORD(Spot, place, colour, since, visits, far)

TEST_F(JsonSerializerTest, ReadsWhatItWrites)
{
    // Values at the edges: more than four decimals, a very small float, a negative map key, which
    // JSON can only hold as text, and a double far above the 64-bit integers.
    Spot spot{{1, 2.12345f, 3e-5f}, {0.5f, 0.25f, 0, 1}, DateTime(2026, 1, 31), {{4, 5}, {-6, 7}}, 123456789012345678901.0};
    auto text = *JSONSerializer::Encode(spot);
    auto again = JSONSerializer::Decode<Spot>(text);
    ASSERT_TRUE(again);
    EXPECT_EQ(*JSONSerializer::Encode(*again), text);
    EXPECT_EQ(again->visits, spot.visits);
    EXPECT_EQ(again->far, spot.far);
}

TEST_F(JsonSerializerTest, ReadsPlainValuesOrSaysWhyNot)
{
    using Texts = std::map<std::string, std::string>;
    Texts texts{{"a", "1"}};
    auto again = JSONSerializer::Decode<Texts>(*JSONSerializer::Encode(texts));
    EXPECT_EQ(again->size(), 2u) << "the marker is an entry like any other";
    EXPECT_EQ((*again)["a"], "1");
    EXPECT_EQ(JSONSerializer::Decode<std::vector<int>>("[1, 2]"), (std::vector{1, 2}));

    // null is valid JSON but holds no int, which reports one error; the text "x" below fails in
    // the conversion and reports two.
    EXPECT_FALSE(JSONSerializer::Decode<int>("null"));
    loop.ExpectError("Failed to decode json: null");
    EXPECT_FALSE(JSONSerializer::Decode<int>("\"x\""));
    loop.ExpectError("Couldn't read JSON");
    loop.ExpectError("Failed to decode json: \"x\"");
    EXPECT_FALSE(JSONSerializer::Decode<JSONHashtable>("[1]"));
    loop.ExpectError("Failed to decode json: [1]");
    // An unknown enum name costs only its own member: the Pet is still returned, with its mood at
    // the default.
    EXPECT_EQ(JSONSerializer::Decode<Pet>(R"({"mood":"Sleepy"})")->mood, Mood::Calm);
    loop.ExpectError("\"Sleepy\" is no Mood");
    loop.ExpectError("Couldn't read JSON");

    // Unlike the map of texts above, a map of Value is written without the marker entry, and an
    // empty Value becomes null.
    std::map<std::string, Value> table{{"n", 1}, {"t", "x"}, {"z", {}}};
    EXPECT_EQ(*JSONSerializer::Encode(table), R"({"n":1, "t":"x", "z":null})");
    EXPECT_EQ(*JSONSerializer::Encode(DateTime(2026, 3, 4, 5, 6, 7, DateTime::Kind::Utc)),
              "\"2026-03-04T05:06:07.0000000Z\"");
}

} // namespace
} // namespace Ostrel
