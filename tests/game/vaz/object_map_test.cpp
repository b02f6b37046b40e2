// The protocol's text form, and what it forgives.
#include "game/vaz/messages/player_state_messages.h"
#include <gtest/gtest.h>

namespace Krell {
namespace {

using namespace QXVazJSONSerializer;

TEST(VazJsonTest, ReadsWhatPeersWriteAndWritesItInOneForm)
{
    std::pair<const char*, const char*> cases[] = {
        {R"( {"b":"x","a":1,"c":[1,2]} )", R"({"a":1,"b":"x","c":[1, 2]})"},
        {R"({,"a":1 "b":2,})", R"({"a":1,"b":2})"},
        {R"([1 2,,3])", "[1, 2, 3]"},
        {R"({"n":2.50,"m":1e3,"l":123456789012345678901})", R"({"l":"123456789012345678901","m":1000,"n":2.5})"},
        {R"("\u00e9\ud83d\ude00\/\t\q.")", R"("\u00e9\ud83d\ude00/\t.")"},
        {"\"\xC3\xA9\xF0\x9F\x98\x80\"", R"("\u00e9\ud83d\ude00")"},
        {R"("\ud83d alone")", R"("\ud83d alone")"},
        {R"({"a":null} and more)", R"({"a":null})"},
    };
    for (auto& [text, expected] : cases) {
        // Starts with the opposite of what is expected, here and below, so Decode has to set it
        // itself.
        bool success = false;
        EXPECT_EQ(Encode(Decode(text, success)), expected) << text;
        EXPECT_TRUE(success) << text;
    }
    for (auto* text : {"", "{\"a\":", "{\"a\" 1}", "[1,", "\"open", "\"\\u12", "}", "{\"a\":tru}"}) {
        bool success = true;
        Decode(text, success);
        EXPECT_FALSE(success) << text;
    }
    std::string deep(100000, '[');
    bool success = true;
    Decode(deep, success);
    EXPECT_FALSE(success) << "hostile nesting ends in an error, not in a crash";
    // An array gives an empty map, while other values and broken texts give null: callers must
    // tell the two apart.
    EXPECT_TRUE(DecodeMap("[1]")->members.empty());
    for (auto* text : {"5", "null", "", "\"open", "{\"a\":"}) EXPECT_EQ(DecodeMap(text), nullptr) << text;
}

// The defaults matter: a field that still has its own after reading was left alone. The full mask
// would show a detour through a signed 32-bit number as -1.
struct Settings {
    uint8_t level = 3;
    uint32_t mask = 0xFFFFFFFF;
    std::vector<std::string> names{"a"};
    bool on = true;
};
RECORD(Settings, level, mask, names, on)

TEST(VazJsonTest, DeclaredRecordsTakeWhatFits)
{
    Settings settings;
    EXPECT_EQ(Encode(FromRecord(TypeOf<Settings>(), &settings)),
              R"({"level":3,"mask":4294967295,"names":["a"],"on":true})");
    bool success;
    // 256 is one above what uint8_t holds. The field keeps its 3 instead of wrapping to 0, the
    // unknown "other" is passed over, and the call still succeeds. A list is replaced, not
    // extended.
    auto tree = Decode(R"({"level":256,"mask":7,"names":["b","c"],"other":1})", success);
    EXPECT_TRUE(PopulateObject(ValueTypeOf<Settings>(), &settings, tree));
    EXPECT_EQ(settings.level, 3) << "256 does not fit";
    EXPECT_EQ(settings.mask, 7u);
    EXPECT_EQ(settings.names, (std::vector<std::string>{"b", "c"}));
}

TEST(VazJsonTest, MessagesNeedTheirRequiredFields)
{
    using namespace VJVazTypes;
    PlayerStateDataTransaction transaction;
    transaction.TransactionName = "Closing Game";
    // Gives each of the three lists one empty pair.
    transaction.Additions = transaction.Removals = transaction.Updates = PlayerStateDataPairArray{.PlayerStateData = {{}}};
    auto object = ToObject(transaction);
    ASSERT_TRUE(object);
    EXPECT_EQ(object->members.size(), 9u) << "no key for an attachment that isn't there";
    // The lowest 64-bit number has no positive counterpart, so a reader that takes the digits
    // first and negates them later would overflow.
    transaction.HiScore = {7, PlayerSnapshot{INT64_MIN, 2}};
    auto back = FromObject<PlayerStateDataTransaction>(*DecodeMap(Encode(ToObject(transaction))));
    ASSERT_TRUE(back);
    EXPECT_EQ(back->HiScore->Snapshot->PlayerData1, INT64_MIN);
    // The attachment now exists but lacks its required texts, which makes the whole message fail,
    // not just this part.
    transaction.IapInfo.emplace();
    EXPECT_FALSE(ToObject(transaction)) << "a purchase without its texts can't be written";

    struct {
        const char* text;
        // A required field must be there and not null, while the optional "events" may be null.
        // 4.5 passes as a version, but 9000000000 is beyond 32 bits and fails. One wrong element
        // in a list refuses the whole message.
        bool reads;
    } cases[] = {{R"({"status":0,"stateVersion":3,"newMessage":false})", true},
                 {R"({"status":0,"stateVersion":3})", false},
                 {R"({"status":0,"stateVersion":4.5,"newMessage":true,"events":null})", true},
                 {R"({"status":0,"stateVersion":9000000000,"newMessage":true})", false},
                 {R"({"status":0,"stateVersion":3,"newMessage":null})", false},
                 {R"({"status":0,"stateVersion":3,"newMessage":true,"events":[1,"x"]})", false}};
    for (auto& c : cases)
        EXPECT_EQ(FromObject<PostPlayerStateResponse>(*DecodeMap(c.text)).has_value(), c.reads) << c.text;
}

} // namespace
} // namespace Krell
