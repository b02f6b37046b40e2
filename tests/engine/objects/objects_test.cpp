// The life of scene objects: order of hooks, copies, destruction.
#include "tests/engine/game_loop.h"

namespace engine {
namespace {

std::vector<std::string> s_story;

// Tells each of its hooks; `does` says what else happens in which of them.
class Teller : public Component {
    TYPE(Teller)
public:
    void OnCreate() override { Tell("create"); }
    void OnEnable() override { Tell("enable"); }
    void OnStart() override { Tell("start"); }
    void OnStep() override { Tell("step"); }
    void OnFrame() override { Tell("frame"); }
    void OnAfterFrame() override { Tell("after"); }
    void OnDisable() override { Tell("disable"); }
    void OnDestroy() override { Tell("destroy"); }
    void Tell(const std::string& what)
    {
        s_story.push_back(Owner().Name() + " " + what);
        if (does) does(*this, what);
    }
    static inline std::function<void(Teller&, const std::string&)> does;

    Ref<SceneObject> m_near, m_far;
    std::vector<Ref<Teller>> m_friends;
    int m_value = 0, m_state = 0;
};
DESCRIBE(Teller, Component)
{
    MEMBERS(m_near, m_far, m_friends, m_value)
    STATES(m_state)
}

struct ObjectsTest : testing::Test {
    ObjectsTest()
    {
        s_story.clear();
        Teller::does = nullptr;
    }
    ~ObjectsTest() override { Teller::does = nullptr; }
    std::vector<std::string> Story() { return std::exchange(s_story, {}); }
    using Lines = std::vector<std::string>;
};

TEST_F(ObjectsTest, ATreeComesAliveAsAWholeAndGoesWithAllReachable)
{
    GameLoop loop;
    auto& parent = SceneObject::Create("parent");
    parent.SetActive(false);
    parent.Add<Teller>();
    SceneObject::Create("child", &parent).Add<Teller>();
    EXPECT_EQ(Story(), Lines());

    parent.SetActive(true);
    EXPECT_EQ(Story(), (Lines{"parent create", "child create", "parent enable", "child enable"}));
    loop.Frames(1);
    EXPECT_EQ(Story(), (Lines{"parent start", "child start", "parent step", "child step", "parent frame", "child frame",
                              "parent after", "child after"}));

    Ref<SceneObject> child = parent.Child(0);
    Teller::does = [&](Teller& teller, const std::string& what) {
        if (what == "frame" && teller.Owner().Name() == "parent") {
            Destroy(parent);
            Destroy(parent);
            EXPECT_TRUE(child) << "nothing changes before the end of the frame";
        }
        if (what == "destroy") {
            EXPECT_TRUE(child) << "the whole tree can be reached from the destroy hooks";
        }
    };
    loop.Frames(1);
    EXPECT_EQ(Story(), (Lines{"parent step", "child step", "parent frame", "child frame", "parent after", "child after",
                              "parent disable", "child disable", "parent destroy", "child destroy"}));
    EXPECT_FALSE(child);
    EXPECT_THROW(child->Name(), NoneError);
}

TEST_F(ObjectsTest, AHookMaySwitchOffWhatIsStillToCome)
{
    GameLoop loop;
    auto& object = SceneObject::Create("a");
    object.SetActive(false);
    object.Add<Teller>();
    object.Add<Teller>();
    int creations = 0;
    Teller::does = [&](Teller& teller, const std::string& what) {
        if (what == "create" && ++creations == 1) teller.Owner().SetActive(false);
    };
    object.SetActive(true);
    EXPECT_EQ(Story(), Lines{"a create"}) << "neither enabled nor started, and the second is not even created";
    object.SetActive(true);
    EXPECT_EQ(Story(), (Lines{"a create", "a enable", "a enable"}));

    auto& own = SceneObject::Create("b");
    Teller::does = [](Teller& teller, const std::string& what) {
        if (what == "create") teller.SetEnabled(false);
    };
    own.Add<Teller>();
    loop.Frames(1);
    EXPECT_EQ(std::count(s_story.begin(), s_story.end(), "b enable"), 0);
}

TEST_F(ObjectsTest, ACopyPointsIntoItselfAndKeepsWhatLiesOutside)
{
    GameLoop loop;
    auto& outside = SceneObject::Create("outside");
    auto& source = SceneObject::Create("source");
    auto& child = SceneObject::Create("child", &source);
    auto& teller = source.Add<Teller>();
    auto& other = child.Add<Teller>();
    teller.m_near = &child;
    teller.m_far = &outside;
    teller.m_friends = {&other, &teller};
    teller.m_value = teller.m_state = 5;

    auto& copy = Copy(teller);
    EXPECT_EQ(copy.Owner().Name(), "source(Clone)");
    EXPECT_EQ(copy.m_near, copy.Owner().Child(0));
    EXPECT_EQ(copy.m_far, &outside);
    EXPECT_EQ(copy.m_friends[0], copy.Owner().Child(0)->Get<Teller>());
    EXPECT_EQ(copy.m_friends[1], &copy);
    EXPECT_EQ(copy.m_value, 5);
    EXPECT_EQ(copy.m_state, 0) << "only declared fields are copied";
}

TEST_F(ObjectsTest, AFailingHookEndsOnlyItself)
{
    GameLoop loop;
    for (auto* name : {"a", "b", "c"}) SceneObject::Create(name).Add<Teller>();
    loop.Frames(1);
    Story();
    Teller::does = [](Teller& teller, const std::string& what) {
        if (what == "frame" && teller.Owner().Name() == "b") {
            Ref<SceneObject> none;
            none->SetName("x");
        }
    };
    loop.Frames(1, 0.001);
    loop.ExpectError("Ref<engine::SceneObject>");
    EXPECT_EQ(Story(), (Lines{"a frame", "b frame", "c frame", "a after", "b after", "c after"}));
}

TEST_F(ObjectsTest, WhatIsGoingCannotBeSwitchedOnAgain)
{
    GameLoop loop;
    auto& object = SceneObject::Create("a");
    auto& component = SceneObject::Create("b").Add<Teller>();
    object.Add<Teller>();
    loop.Frames(1);
    Teller::does = [](Teller& teller, const std::string& what) {
        if (what != "disable") return;
        teller.SetEnabled(true);
        teller.Owner().SetActive(true);
    };
    Destroy(object);
    Destroy(component);
    loop.Frames(1);
    Story();
    loop.Frames(2);
    EXPECT_EQ(Story(), Lines());
}

TEST_F(ObjectsTest, IdsHaveTheSameOrderInEachEngine)
{
    std::string orders[3];
    for (auto& order : orders) {
        GameLoop loop;
        std::map<uint64_t, std::string> byId;
        for (int i = 0; i < 60; ++i) {
            auto& object = SceneObject::Create(std::to_string(i));
            byId[object.Id()] = object.Name();
            if (i % 3 == 0) Destroy(object);
            if (i % 7 == 0) loop.Frames(1);
        }
        for (auto& [id, name] : byId) order += name + " ";
    }
    EXPECT_EQ(orders[1], orders[0]);
    EXPECT_EQ(orders[2], orders[0]);
}

TEST_F(ObjectsTest, PlacementFollowsParents)
{
    GameLoop loop;
    auto& parent = SceneObject::Create("parent");
    auto& child = SceneObject::Create("child", &parent);
    child.SetLocalPosition({0, 0, 1});
    EXPECT_TRUE(IsNear(child.Position(), {0, 0, 1}));
    parent.SetEulerAngles({0, 90, 0});
    EXPECT_TRUE(IsNear(child.Position(), {1, 0, 0})) << "a positive turn about +y carries +z towards +x";
    parent.SetPosition({5, 0, 0});
    child.SetParent(nullptr);
    EXPECT_TRUE(IsNear(child.LocalPosition(), {6, 0, 0}));
    child.SetParent(&parent, false);
    EXPECT_TRUE(IsNear(child.LocalPosition(), {6, 0, 0}));
}

} // namespace
} // namespace engine
