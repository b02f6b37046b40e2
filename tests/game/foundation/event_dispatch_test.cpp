#include "game/foundation/event_dispatch.h"
#include "tests/engine/game_loop.h"

namespace Krell {
namespace {

using QXEventDispatch::GenerateEvent;
using QXEventDispatch::Priority;
using Lines = std::vector<std::string>;

class Hearer : public Component {
    TYPE(Hearer)
public:
    void Event_Plain() { Heard("plain"); }
    void Event_One(int value) { Heard("one " + std::to_string(value)); }
    void Event_Pair(int, const std::string&) { Heard("pair"); }
    void Event_Deep(int level)
    {
        if (level > 0) GenerateEvent("Deep", level - 1);
        Heard("level " + std::to_string(level));
    }
    void Heard(const std::string& what)
    {
        s_story.push_back(Owner().Name() + " " + what);
        if (does) does();
    }
    std::function<void()> does;
    static inline Lines s_story;
};
DESCRIBE(Hearer, Component) { MEMBERS(Event_Plain, Event_One, Event_Pair, Event_Deep) }

struct EventTest : testing::Test {
    EventTest() { Hearer::s_story.clear(); }
    Hearer& Make(const char* name) { return SceneObject::Create(name).Add<Hearer>(); }
    Lines Story() { return std::exchange(Hearer::s_story, {}); }
    GameLoop loop;
};

TEST_F(EventTest, ReachesListenersByPriority)
{
    QXEventDispatch::RegisterInterest("Plain", &Make("lowest"), Priority::Lowest);
    auto& normal = Make("normal");
    QXEventDispatch::RegisterInterest("Plain", &normal);
    QXEventDispatch::RegisterInterest("Plain", &Make("highest"), Priority::Highest);
    QXEventDispatch::RegisterInterest("Plain", &normal, Priority::Highest); // already there: the first priority stays
    GenerateEvent("Plain");
    EXPECT_EQ(Story(), (Lines{"highest plain", "normal plain", "lowest plain"}));
    GenerateEvent("Nobody");
}

TEST_F(EventTest, ChangesCountFromTheNextRaise)
{
    auto &first = Make("first"), &second = Make("second"), &late = Make("late");
    QXEventDispatch::RegisterInterest("Plain", &first, Priority::High);
    QXEventDispatch::RegisterInterest("Plain", &second);
    first.does = [&late, leaving = Ref(&second)] { // runs again in later raises, when that one has gone
        QXEventDispatch::UnregisterAllInterests(leaving.Get());
        if (leaving) Destroy(*leaving);
        QXEventDispatch::RegisterInterest("Plain", &late);
    };
    GenerateEvent("Plain");
    EXPECT_EQ(Story(), (Lines{"first plain", "second plain"}));
    loop.Frames(1);
    GenerateEvent("Plain");
    EXPECT_EQ(Story(), (Lines{"first plain", "late plain"}));

    QXEventDispatch::UnregisterInterest("Plain", &late);
    QXEventDispatch::RegisterInterest("Plain", &late);
    GenerateEvent("Plain");
    EXPECT_EQ(Story(), (Lines{"first plain", "late plain"})) << "withdrawn and registered again: it never left";
    DestroyNow(first); // without withdrawing
    GenerateEvent("Plain");
    EXPECT_EQ(Story(), Lines{"late plain"});
}

TEST_F(EventTest, ArgumentsMustFitInNumberAndType)
{
    auto& hearer = Make("a");
    QXEventDispatch::RegisterInterest("One", &hearer);
    QXEventDispatch::RegisterInterest("Pair", &hearer);
    GenerateEvent("One", 5);
    GenerateEvent("One", 5, std::string("too many"));
    GenerateEvent("Pair", 1, "text");
    EXPECT_EQ(Story(), (Lines{"a one 5", "a pair"}));
    EXPECT_THROW(GenerateEvent("One", 5.f), std::invalid_argument);
}

TEST_F(EventTest, FiveRaisesInsideOneAnotherWorkAndTheSixthFails)
{
    QXEventDispatch::RegisterInterest("Deep", &Make("a"));
    GenerateEvent("Deep", 4);
    EXPECT_EQ(Story(), (Lines{"a level 0", "a level 1", "a level 2", "a level 3", "a level 4"}));
    EXPECT_THROW(GenerateEvent("Deep", 5), std::logic_error);
    GenerateEvent("Deep", 0);
    EXPECT_EQ(Story(), Lines{"a level 0"});
}

} // namespace
} // namespace Krell
