// The registry as a whole: what is declared must be consistent for every type at once.
#include "engine/json/json.h"
#include "tests/engine/game_loop.h"
#include <set>

namespace engine {
namespace {

enum class Colours : int { None = 0, Red = 1, Green = 2, Blue = 4, White = 7, Minus = -1 };
// Listed out of order on purpose, so that the sorting by unsigned value below has something to do.
ENUM(Colours, None, Blue, Red, Green, White, Minus)

TEST(EnumerationTest, NamesAndValues)
{
    auto& info = EnumOf<Colours>();
    // Names are joined as flags: Red 1 and Blue 4 make 5.
    EXPECT_EQ(info.Parse("Red, Blue"), 5);
    EXPECT_EQ(info.Parse(" 6 "), 6);
    EXPECT_EQ(info.Parse("red"), std::nullopt);
    EXPECT_EQ(info.Parse(""), std::nullopt);
    // 5 has no name of its own and is split into its flags; 8 shares no bit with a member and
    // stays a number.
    EXPECT_EQ(info.ToText(5), "Red, Blue");
    EXPECT_EQ(info.ToText(8), "8");
    std::vector<std::string_view> names;
    for (auto* member : info.ByUnsignedValue()) names.push_back(member->name);
    // As an unsigned number -1 is the largest, so Minus comes last.
    EXPECT_EQ(names, (std::vector<std::string_view>{"None", "Red", "Green", "Blue", "White", "Minus"}));
}

class Speaker : public Object {
    TYPE(Speaker)
public:
    std::string heard;
    void Hear(const std::string& text, int times) { heard = text + std::to_string(times); }
    void Hear(Ref<Speaker> other) { heard = other ? "somebody" : "nobody"; }
    void Read(const std::string& text) { heard = text; }
    int Answer() { return 42; }
    void Own() {}
};
DESCRIBE(Speaker)
{
    // Hear has two overloads, so its bare name is ambiguous and the signature has to pick one.
    OVERLOAD(Hear, void(const std::string&, int))
    OVERLOAD(Hear, void(Ref<Speaker>))
    MEMBERS(Read)
    READONLY(Reply, Answer)
    PRIVATE_MEMBERS(Own)
}
class LoudSpeaker : public Speaker {
    TYPE(LoudSpeaker)
};
// Declares nothing itself, so whatever the test finds through this type comes from Speaker.
DESCRIBE(LoudSpeaker, Speaker) {}

TEST(RegistryTest, CallsByNameConvertOnlyWhatLosesNothing)
{
    LoudSpeaker speaker;
    auto& type = speaker.GetType();
    Value two[] = {"x", 3};
    EXPECT_EQ(type.FindMethod("Hear", 2)->Call(speaker, two), CallResult::Ok);
    EXPECT_EQ(speaker.heard, "x3");
    // 3.f is a whole number, yet a float isn't accepted where an int is wanted.
    Value wrong[] = {"x", 3.f};
    EXPECT_EQ(type.FindMethod("Hear", 2)->Call(speaker, wrong), CallResult::WrongArgument);
    Value one[] = {Value(&speaker)};
    EXPECT_EQ(type.FindMethod("Hear", 1)->Call(speaker, one), CallResult::Ok);
    EXPECT_EQ(speaker.heard, "somebody") << "an object fits its base class";
    // An empty Value stands for no object. It fits the Ref of Hear, but not the string of Read.
    Value none[1];
    EXPECT_EQ(type.FindMethod("Hear", 1)->Call(speaker, none), CallResult::Ok);
    EXPECT_EQ(speaker.heard, "nobody") << "none fits any reference";
    EXPECT_EQ(type.FindMethod("Read", 1)->Call(speaker, none), CallResult::WrongArgument) << "a text is no reference";
    // Reply has no variable behind it: reading the field calls Answer.
    EXPECT_EQ(type.FindField("Reply")->Get(speaker), Value(42));
    EXPECT_EQ(type.FindMethod("Own"), nullptr) << "private to the base";
    EXPECT_NE(TypeOf<Speaker>().FindMethod("Own"), nullptr);
}

TEST(RegistryTest, EveryTypeIsSound)
{
    GameLoop loop;
    // With an empty registry the loop below would check nothing and still pass.
    ASSERT_GT(Types::All().size(), 10u);
    for (auto* type : Types::All()) {
        SCOPED_TRACE(type->FullName());
        EXPECT_EQ(Types::Find(type->FullName()), type);
        std::set<std::string_view> names;
        // The second half of what insert returns is false when the name was there already.
        for (auto* field : type->Fields()) EXPECT_TRUE(names.insert(field->name).second) << field->name << " twice";
        // Types without a create function can't be made here, so only their names are checked.
        if (!type->create) continue;
        // The second object is made while the first still lives, so a type has to bear two at
        // once.
        std::unique_ptr<Object> object(type->create()), again(type->create());
        // A class that doesn't override GetType would answer with its base here.
        EXPECT_EQ(&object->GetType(), type);
    }
}

} // namespace
} // namespace engine
