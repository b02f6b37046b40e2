// What a runner, the box around it and the sphere below it hear of things on their way, step by step.
#include "engine/content/resources.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "tests/engine/allocation_count.h"
#include "tests/engine/game_loop.h"

namespace engine {
namespace {

std::string s_heard;

class ContactEar : public Component {
    TYPE(ContactEar)
public:
    void OnContactBegin(Collider& other) override { Note(other, '+'); }
    void OnContactEnd(Collider& other) override { Note(other, '-'); }
    std::function<void(Collider&)> m_reaction;

private:
    void Note(Collider& other, char sign)
    {
        s_heard += (s_heard.empty() ? "" : " ") + Owner().Name() + sign;
        if (other.Owner().Name() != "Crab") s_heard += other.Owner().Name();
        if (m_reaction) m_reaction(other);
    }
};
DESCRIBE(ContactEar, Component) {}

class ContactsTest : public testing::Test {
protected:
    ContactsTest()
    {
        s_heard.clear();
        runner.Add<Body>();
        AddTo<CapsuleCollider>(runner).radius = 0.4f;
        AddTo<BoxCollider>(box).size = {4, 2, 1};
        AddTo<SphereCollider>(sphere).radius = 1;
        sphere.SetPosition({0, -3, 0}); // the runner is in the air
        crab.Add<BoxCollider>();
        crab.SetPosition({0, 0, 50});
        loop.Frames(1);
    }
    template<class C> C& AddTo(SceneObject& object)
    {
        object.Add<ContactEar>();
        return object.Add<C>();
    }
    // One step, then what was heard in it.
    std::string Step(Vector3 crabAt)
    {
        crab.SetPosition(crabAt);
        loop.Frames(1);
        return std::exchange(s_heard, {});
    }

    GameLoop loop;
    SceneObject& runner = SceneObject::Create("runner");
    SceneObject& box = SceneObject::Create("box", &runner);
    SceneObject& sphere = SceneObject::Create("sphere", &runner);
    SceneObject& crab = SceneObject::Create("Crab");
};

constexpr Vector3 kAway{0, 0, 50}, kBeside{1.8f, 0, 0}, kBelow{0, -3, 0}, kInside{0, 0, 0};

TEST_F(ContactsTest, BeginAndEnd)
{
    auto& collider = *crab.Get<BoxCollider>();
    struct {
        const char* what;
        Vector3 first;
        std::function<void()> between;
        Vector3 second;
        std::string begins, afterwards;
    } cases[] = {
        {"passes beside", kBeside, [] {}, kAway, "box+", "box-"},
        {"is jumped over", kBelow, [] {}, kAway, "sphere+", "sphere-"},
        {"is run through", kInside, [] {}, kAway, "runner+ box+", "runner- box-"},
        {"stays", kInside, [] {}, kInside, "runner+ box+", ""},
        {"changes its place", kBeside, [] {}, kBelow, "box+", "box- sphere+"},
        {"is killed while jumped over", kBelow, [&] { crab.SetActive(false); }, kAway, "sphere+", ""},
        {"is switched off", kInside, [&] { collider.SetEnabled(false); }, kInside, "runner+ box+", ""},
        {"is switched on inside", kInside, [&] { collider.SetEnabled(true); }, kInside, "", "runner+ box+"},
        {"goes to the pool and comes back", kBelow,
         [&] {
             crab.SetActive(false);
             crab.SetActive(true);
         },
         kBelow, "sphere+", "sphere+"},
        {"comes back elsewhere", kBelow,
         [&] {
             crab.SetActive(false);
             crab.SetActive(true);
         },
         kBeside, "sphere+", "box+"},
        {"grows", kAway, [&] { collider.size.z = 200; }, kAway, "", "runner+ box+"},
    };
    for (auto& c : cases) {
        collider.SetEnabled(std::string(c.what) != "is switched on inside");
        EXPECT_EQ(Step(c.first), c.begins) << c.what;
        c.between();
        EXPECT_EQ(Step(c.second), c.afterwards) << c.what;
        crab.SetActive(false);
        crab.SetActive(true);
        collider.SetEnabled(true);
        collider.size = {1, 1, 1};
        Step(kAway);
    }
}

TEST_F(ContactsTest, WhatAHandlerSwitchesOffIsNotToldAnyMore)
{
    runner.Get<ContactEar>()->m_reaction = [](Collider& other) { other.SetEnabled(false); };
    EXPECT_EQ(Step(kInside), "runner+");
    crab.Get<BoxCollider>()->SetEnabled(true);
    runner.Get<ContactEar>()->m_reaction = [](Collider& other) { DestroyNow(other.Owner()); };
    loop.Frames(2);
    EXPECT_EQ(s_heard, "runner+");
}

TEST_F(ContactsTest, ListenersThatAreOffHearNothing)
{
    box.Get<ContactEar>()->SetEnabled(false);
    EXPECT_EQ(Step(kBeside), "");
    box.Get<ContactEar>()->SetEnabled(true);
    EXPECT_EQ(Step(kBeside), "") << "the pair has not changed";
    EXPECT_EQ(Step(kAway), "box-");
}

TEST_F(ContactsTest, BodiesMoveAtTheEndOfAStepAndAreShownBetween)
{
    Body& body = *runner.Get<Body>();
    body.Move({0, 0, 3});
    EXPECT_EQ(body.Position(), Vector3());
    loop.Frames(1);
    EXPECT_EQ(body.Position(), Vector3(0, 0, 3));
    EXPECT_EQ(runner.Position(), Vector3(0, 0, 3));

    body.interpolation = Interpolation::Interpolate;
    body.Move({0, 0, 4});
    loop.Frames(1, 1.25 / 60); // a step and a quarter
    EXPECT_NEAR(runner.Position().z, 3.25f, 1e-3f);
    EXPECT_EQ(body.Position(), Vector3(0, 0, 4));
    RayHit hit[16];
    EXPECT_EQ(Physics::CastRay({{0, 0.5f, -10}}, hit), 3u); // box, runner, crab: where the body is
    EXPECT_NEAR(hit[0].distance, 13.5f, 1e-4f);
    EXPECT_EQ(hit[2].collider, crab.Get<Collider>());

    body.interpolation = Interpolation::Extrapolate;
    loop.Frames(1, 0);
    EXPECT_NEAR(runner.Position().z, 4.25f, 1e-3f);

    body.Move({0, 0, 9});
    runner.SetPosition({0, 0, 1}); // counts at once and drops the request
    EXPECT_EQ(body.Position(), Vector3(0, 0, 1));
    loop.Frames(2, 1 / 60.);
    EXPECT_EQ(runner.Position(), Vector3(0, 0, 1));
    EXPECT_EQ(body.Position(), Vector3(0, 0, 1));
}

TEST_F(ContactsTest, ABodyMovesWithTheWorldWithoutLosingItsStep)
{
    Body& body = *runner.Get<Body>();
    body.interpolation = Interpolation::Interpolate;
    body.Move({0, 0, 4});
    loop.Frames(1, 1.25 / 60);
    body.Move({0, 0, 8});
    body.MoveBy(Matrix4::Translation({0, 0, -100}));
    EXPECT_FLOAT_EQ(body.Position().z, -96);
    EXPECT_FLOAT_EQ(runner.Position().z, -99) << "still a quarter of the way";
    loop.Frames(1, 1 / 60.);
    EXPECT_FLOAT_EQ(body.Position().z, -92) << "what was asked for comes along";
}

TEST_F(ContactsTest, ContentChecksFindTriggersThatWouldBeJumpedOver)
{
    auto scene = [this](const char* name, const char* scale) {
        loop.content.Write(std::string("scenes/") + name + ".json",
                           std::string(R"({ "objects": [{ "name": "Gate", "scale": [1, 1, )") + scale +
                               R"(], "components": [{ "type": "BoxCollider", "trigger": true }] }] })");
    };
    scene("thin", "1.4");
    scene("thick", "1.6");
    auto problems = Content::Check();
    ASSERT_EQ(problems.size(), 1u);
    EXPECT_NE(problems[0].find("thin.json Gate"), std::string::npos) << problems[0];
}

TEST_F(ContactsTest, SettledStepsAskForNoMemory)
{
    for (int i = 0; i < 300; ++i) {
        auto& rock = SceneObject::Create("");
        rock.Add<BoxCollider>();
        rock.SetPosition({0, 0, float(i % 30) * 2});
    }
    std::vector<size_t> counts;
    size_t met = 0;
    runner.Get<ContactEar>()->m_reaction = [&](Collider&) { ++met; };
    for (int round = 0; round < 3; ++round) {
        size_t before = AllocationCount();
        for (int i = 0; i < 60; ++i) {
            s_heard.clear();
            runner.Get<Body>()->Move({0, 0, float(i)});
            loop.Frames(1);
        }
        counts.push_back(AllocationCount() - before);
    }
    EXPECT_GE(met, 1000u);
    EXPECT_EQ(counts[2], 0u);
}

} // namespace
} // namespace engine
