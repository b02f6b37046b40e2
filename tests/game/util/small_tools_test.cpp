// Curve runner, tweens, smoothing, visitor, cached texts.
#include "engine/files/files.h"
#include "game/foundation/cached_text.h"
#include "game/foundation/language.h"
#include "game/track/speed_graph_examiner.h"
#include "game/util/axis_smoothing.h"
#include "game/util/curve_runner.h"
#include "game/util/tweens.h"
#include "game/util/visitor.h"
#include "tests/engine/game_loop.h"

namespace Krell {
namespace {

struct SmallToolsTest : testing::Test {
    GameLoop loop;
};

TEST_F(SmallToolsTest, ACurveRunnerPlaysAndTurnsBack)
{
    Curve curve({{0, 0.2f}, {0.5f, 0.8f}});
    CurveRunner jump(curve, 0, 1);
    EXPECT_EQ(curve.Keys()[0].value, 0) << "everybody who holds the curve sees the exact ends";
    EXPECT_EQ(curve.Keys()[1].value, 1);
    loop.Frames(1, 0.2);
    jump.Update();
    EXPECT_FLOAT_EQ(jump.Progress(), 0.4f);
    jump.Invert();
    EXPECT_FLOAT_EQ(jump.GetTime(), 0.3f);
    jump.Update();
    EXPECT_TRUE(jump.Finished());
    EXPECT_EQ(jump.Evaluate(), 1);
    EXPECT_TRUE(CurveRunner().Finished());
}

TEST_F(SmallToolsTest, TweensStartAndEndWhereTheyShould)
{
    for (auto& member : EnumOf<Tweens::Method>().Members())
        for (bool steep : {false, true}) {
            SCOPED_TRACE(std::string(member.name) + (steep ? ", steep" : ""));
            auto method = Tweens::Method(member.value);
            EXPECT_NEAR(Tweens::Sample(method, -2, steep), 0, 1e-6);
            EXPECT_NEAR(Tweens::Sample(method, 3, steep), 1, 1e-6);
        }
    EXPECT_NEAR(Tweens::Sample(Tweens::Method::EaseInOut, 0.25f), 0.25f - 1 / 6.2831855f, 1e-6);
    EXPECT_NEAR(Tweens::BounceLogic(0.363635f), Tweens::BounceLogic(0.363637f), 1e-4);
}

TEST_F(SmallToolsTest, SmoothingTurnsTheShortWayAndRestsWithTime)
{
    namespace Smooth = Velox::Utils::Vector3Extensions;
    Vector3 velocity(1, 1, 1);
    loop.Frames(1, 0);
    EXPECT_EQ(Smooth::SmoothDampIndependentAxis({1, 2, 3}, {}, velocity, Vector3::One()), Vector3(1, 2, 3));
    EXPECT_EQ(velocity, Vector3(1, 1, 1));
    loop.Frames(1, 0.1);
    Smooth::SmoothDampIndependentAxis({}, {}, velocity, Vector3::One());
    EXPECT_LT(velocity.x, 1) << "an axis that has arrived comes to rest";
    velocity = {};
    EXPECT_GT(Smooth::SmoothDampAngleIndependentAxis({350, 0, 0}, {10, 0, 0}, velocity, Vector3::One()).x, 350);
}

struct Coin : Visitable {
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
    int taken = 0;
};
struct GoldenCoin : Coin {
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

TEST_F(SmallToolsTest, AVisitorAsksTheExactClassOnly)
{
    Visitor visitor;
    visitor.AddVisitor<Coin>([](Coin& ring, Visitor&) { ++ring.taken; });
    EXPECT_THROW(visitor.AddVisitor<Coin>([](Coin&, Visitor&) {}), std::invalid_argument);
    Coin ring;
    GoldenCoin golden;
    for (Visitable* item : std::initializer_list<Visitable*>{&ring, &golden}) item->Accept(visitor);
    EXPECT_EQ(ring.taken, 1);
    EXPECT_EQ(golden.taken, 0);
}

TEST_F(SmallToolsTest, TextsAreMadeAnewOnlyForNewNumbers)
{
    CachedStringFormatIntTwoArgs share("{0} of {1:N0}", NumberStyle{.group = " "});
    const std::string& text = share.GetString(3, 1000);
    EXPECT_EQ(text, "3 of 1 000");
    const char* characters = text.data();
    EXPECT_EQ(share.GetString(3, 1000).data(), characters);
    EXPECT_EQ(share.GetString(4, 1000), "4 of 1 000");

    CachedFormattedInt rings;
    EXPECT_EQ(rings.GetString(1234567), "1,234,567") << "without a language";
    EXPECT_EQ(rings.GetString("X", 255), "FF");
    EXPECT_EQ(rings.GetString(255), "FF") << "the form stays";
    EXPECT_EQ(rings.GetString("n0", 255), "255");
    EXPECT_EQ(CachedFloat().GetString(0.5f), "0.5");
}

TEST_F(SmallToolsTest, TheSpeedOfARunFollowsItsLevels)
{
    loop.content.Write("scenes/run.json", R"({"objects": [{"name": "Run", "components": [
        {"type": "SpeedDescriptor", "m_speeds": [
            {"m_ProgressCurve": {"keys": [[0, 0], [1, 1]]}, "m_minSpeed": 10, "m_MaxSpeed": 20, "m_Duration": 1},
            {"m_ProgressCurve": {"keys": [[0, 0], [1, 1]], "after": "extend"}, "m_minSpeed": 20, "m_MaxSpeed": 30, "m_Duration": 0.2}]},
        {"type": "SpeedGraphExaminer", "m_speedDescriptor": ":SpeedDescriptor"}]}]})");
    Scenes::Load("run");
    loop.Frames(1);
    auto run = Objects::FindFirst<Velox::Utils::SpeedDescriptor>();
    Objects::FindFirst<SpeedGraphExaminer>()->LogOutGraph();
    EXPECT_EQ(Files::ReadText(Files::Persistent() / "SpeedGraphLog.csv"), "Time,Speed\n0,10\n0.5,15\n1,20\n");

    float local;
    run->IncreaseProgress(1.5f);
    EXPECT_EQ(run->GetProgressLevel(local), 1) << "the last level has no end";
    EXPECT_FLOAT_EQ(local, 0.5f);
    EXPECT_FLOAT_EQ(run->GetSpeed(), 45);
    run->SetProgressToLevel(0, false);
    EXPECT_FLOAT_EQ(run->GetProgress(), 0.5f);
    run->SetProgressToLevel(1, true);
    EXPECT_FLOAT_EQ(run->GetProgress(), 1);
}

} // namespace
} // namespace Krell
