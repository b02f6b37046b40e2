#include "engine/bridge/stand_in.h"
#include "tests/engine/game_loop.h"

namespace engine {
namespace {

// clang-format off
const NativeStandIn s_radio("test.Radio", {
    {"Tune", [](float frequency, std::optional<std::string> name) {
        // A null argument arrives as an empty optional and becomes "none".
        return name.value_or("none") + (frequency > 100 ? "+" : "-");
    }},
    {"Stations", [](std::vector<std::string> names) { return int32_t(names.size()); }},
    {"Off", [] {}},
    {"Break", []() -> bool { throw std::runtime_error("no battery"); }},
});
// clang-format on

class Listener : public Component {
    TYPE(Listener)
public:
    void OnSong(const std::string& title) { heard.push_back(title); }
    void OnSilence() { heard.push_back("silence"); }
    std::vector<std::string> heard;
};
// Messages find methods by the names given here, so OnNews, which is not among them, ends as an
// error.
DESCRIBE(Listener, Component) { MEMBERS(OnSong, OnSilence) }

struct BridgeTest : testing::Test {
    GameLoop loop;
};

TEST_F(BridgeTest, StandInsAnswerAndFailuresAreBridgeErrors)
{
    auto radio = Bridge::Class("test.Radio");
    EXPECT_EQ(radio.Call<std::string>("Tune", 101.5f, nullptr), "none+");
    EXPECT_EQ(radio.Call<std::string>("Tune", 99.5f, "Krell"), "Krell-");
    EXPECT_EQ(radio.Call<int32_t>("Stations", std::vector<std::string>{"a", "b"}), 2);
    radio.Call("Off");

    EXPECT_THROW(Bridge::Class("test.Television"), BridgeError);
    EXPECT_THROW(NativeClass().Call("Off"), BridgeError);
    EXPECT_THROW(radio.Call("Louder"), BridgeError) << "no such method";
    EXPECT_THROW(radio.Call("Off", true), BridgeError) << "too many arguments";
    // 100 is an int and is not converted to the float that Tune takes, so callers must pass the
    // exact type.
    EXPECT_THROW(radio.Call("Tune", 100, "a whole number is no float"), BridgeError);
    EXPECT_THROW(radio.Call<bool>("Stations", std::vector<std::string>()), BridgeError) << "another result";
    EXPECT_THROW(radio.Call("Break"), BridgeError);
    EXPECT_EQ(Bridge::Calls().front().ToText(), "test.Radio.Tune(101.5, null)");
    // Four answered and six failing uses of Call make ten; looking up test.Television is not one
    // of them.
    EXPECT_EQ(Bridge::Calls().size(), 10u) << "failed calls are recorded, too";

    // A reply takes the place of the lambda that throws, and need not have its bool result.
    Bridge::Reply("test.Radio", "Break", 7);
    EXPECT_EQ(radio.Call<int32_t>("Break"), 7);
    Bridge::Script("test.Radio", "Break", nullptr);
    EXPECT_THROW(radio.Call("Break"), BridgeError);
}

TEST_F(BridgeTest, MessagesArriveInOrderInTheNextFrameOnTheFirstActiveObject)
{
    // Two objects share the name Set. The inactive one is made first, so a search that ignored the
    // active state would pick the wrong one.
    auto& room = SceneObject::Create("Room");
    auto& off = SceneObject::Create("Set", &room);
    off.Add<Listener>();
    off.SetActive(false);
    auto& listener = SceneObject::Create("Set", &room).Add<Listener>();
    Bridge::Post("Set", "OnSong", "one");
    // Posting works from another thread too; joining it here fixes the order of the messages.
    std::thread([] { Bridge::Post("Set", "OnSong", "two"); }).join();
    // OnSilence takes no parameter, so the value sent along is dropped.
    Bridge::Post("Set", "OnSilence", "ignored");
    Bridge::Post("Set", "OnNews");
    Bridge::Post("Nobody", "OnSong");
    // Post only queues, even on the thread that runs the frames.
    EXPECT_TRUE(listener.heard.empty());
    loop.Frames(1);
    EXPECT_EQ(listener.heard, (std::vector<std::string>{"one", "two", "silence"}));
    loop.ExpectError("Set.OnNews");
    loop.ExpectError("Nobody.OnSong (no such object)");
}

} // namespace
} // namespace engine
