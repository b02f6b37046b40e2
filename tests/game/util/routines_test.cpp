// Functions run later, update publishers and fibers.
#include "game/core/qx_coroutine.h"
#include "game/core/update_publisher.h"
#include "game/util/coroutine_scheduler.h"
#include "game/util/coroutine_utils.h"
#include "tests/engine/game_loop.h"

namespace Ostrel {
namespace {

class Subscriber : public Object, public IUpdateSubscriber {
    TYPE(Subscriber)
public:
    void OnEachFrame(float delta) override { calls.push_back(delta); }
    std::vector<float> calls;
};
DESCRIBE(Subscriber) {}

struct RoutineUtilitiesTest : testing::Test {
    RoutineUtilitiesTest() { SceneObject::Create("utils").Add<CoroutineUtils>(); }
    std::function<void()> Note(const std::string& what)
    {
        return [this, what] { story.push_back(what + " " + std::to_string(Time::Frame() - start)); };
    }
    GameLoop loop;
    std::vector<std::string> story;
    uint64_t start = 0;
};

TEST_F(RoutineUtilitiesTest, EachFunctionRunsWhenItSays)
{
    using CU = CoroutineUtils;
    int left = 3;
    auto some = [&left] { return left-- > 0; };
    CU::OnFrameEnd(Note("frame end"));
    CU::OnPhysicsStep(Note("step"));
    CU::WaitNumberOfFrames(Note("no frames"), 0);
    CU::OnNextFrame(Note("next"));
    CU::WaitForUI(Note("ui"));
    CU::Predicate(Note("while"), some);
    CU::OnPredicateActive(Note("until"), [] { return Time::Frame() >= 3; });
    CU::Delay(Note("delay"), 0.25f);
    auto interval = CU::Interval(Note("interval"), 0.2f);
    CU::PredicateActiveInterval([] { return Time::Frame() < 2; }, Note("late interval"),
                                [] { return Time::Frame() < 5; }, 0.2f);
    loop.Frames(6, 0.1);
    CU::StopUtilCoroutine(interval);
    EXPECT_FALSE(interval);
    loop.Frames(6, 0.1);
    EXPECT_EQ(story, (std::vector<std::string>{"no frames 0", "while 0", "interval 0", "step 1", "next 1", "while 1",
                                               "frame end 1", "ui 2", "while 2", "interval 2", "until 3", "delay 3",
                                               "interval 4", "late interval 4", "interval 6"}));
}

static Routine WaitBoth(std::vector<std::string>* story)
{
    co_await CoroutineUtils::WaitForSeconds(0);
    co_await CoroutineUtils::WaitForRealSeconds(0);
    story->push_back("no wait");
    co_await CoroutineUtils::WaitForRealSeconds(0.25f);
    story->push_back("real");
    co_await CoroutineUtils::WaitForSeconds(0.25f);
    story->push_back("scaled");
}

TEST_F(RoutineUtilitiesTest, NestedWaitsKnowScaledFromRealTime)
{
    QXCoroutine::Instance()->StartRoutine(WaitBoth(&story));
    EXPECT_EQ(story.size(), 1u);
    Time::SetScale(0);
    loop.Frames(10, 0.1);
    EXPECT_EQ(story.size(), 2u);
    Time::SetScale(1);
    loop.Frames(4, 0.1);
    EXPECT_EQ(story.back(), "scaled");

    auto host = QXCoroutine::Instance();
    Destroy(host->Owner());
    loop.Frames(1);
    EXPECT_TRUE(QXCoroutine::Instance()) << "made again";
}

TEST_F(RoutineUtilitiesTest, SubscribersAreCalledAtTheirOwnRate)
{
    Subscriber subscriber;
    UpdatePublisherDeltaTime publisher;
    using Type = UpdatePublisherDeltaTime::UpdateType;
    auto frame = [this](double seconds) {
        loop.Frames(1, seconds);
        ProcessManager::ProcessSystemAction(SystemAction::Update);
    };
    auto handle = publisher.SubscribeToUpdate(0.5f, Type::UnscaledDeltaTime, &subscriber, true);
    EXPECT_THROW(publisher.SubscribeToUpdate(1, Type::DeltaTime, &subscriber), std::invalid_argument);
    for (int i = 0; i < 4; ++i) frame(0.2);
    EXPECT_EQ(subscriber.calls, (std::vector<float>{0, 0.5f}));
    frame(1.2); // 0.3 + 1.2
    EXPECT_EQ(subscriber.calls, (std::vector<float>{0, 0.5f, 0.5f, 0.5f, 0.5f}));
    EXPECT_TRUE(publisher.UnsubscribeFromUpdate(handle));
    EXPECT_FALSE(publisher.UnsubscribeFromUpdate(handle));
    EXPECT_FALSE(publisher.SubscribeToUpdate(0, Type::DeltaTime, &subscriber).m_subscriber);
    loop.ExpectError("the rate must be above 0");
}

TEST_F(RoutineUtilitiesTest, ALoopEndsByItsConditionOrItsTime)
{
    using Loop = CoroutineLoopWrapper;
    bool goOn = true;
    int timeouts = 0;
    auto condition = [&goOn] { return goOn; };
    auto timeout = [&timeouts] { ++timeouts; };
    auto timed = std::make_shared<Loop>(condition, 1.f, Loop::UpdateType::Delta, timeout);
    loop.Frames(1, 0.4);
    int steps = 1;
    while (timed->MoveNext()) ++steps;
    EXPECT_EQ(steps, 4);
    EXPECT_EQ(timeouts, 1);
    timed->Reset();
    goOn = false;
    EXPECT_FALSE(timed->MoveNext());
    EXPECT_EQ(timeouts, 1);
    EXPECT_THROW(Loop(condition, 1, Loop::UpdateType(4)), std::out_of_range);
}

static GeneratedFiber Count(std::vector<std::string>* story, std::string name)
{
    story->push_back(name + " starts");
    co_yield nullptr;
    story->push_back(name + " after a frame");
    co_yield 2.5f;
    story->push_back(name + " after 2.5");
}
static GeneratedFiber Follow(std::vector<std::string>* story, CoroutineNodeRef other)
{
    co_yield other;
    story->push_back("followed");
    co_yield std::string("nonsense");
}

TEST_F(RoutineUtilitiesTest, ASchedulerOfItsOwnStepsFibers)
{
    CoroutineScheduler scheduler;
    auto count = scheduler.StartCoroutine(Count(&story, "a"));
    scheduler.StartCoroutine(Follow(&story, count));
    EXPECT_TRUE(story.empty()) << "nothing runs inside the call";
    scheduler.UpdateAllCoroutines(10, 1);
    scheduler.UpdateAllCoroutines(10, 1);
    EXPECT_EQ(story.size(), 1u);
    scheduler.UpdateAllCoroutines(12, 1);
    scheduler.UpdateAllCoroutines(13, 3.4f);
    EXPECT_EQ(story.back(), "a after a frame");
    scheduler.UpdateAllCoroutines(14, 3.5f);
    EXPECT_TRUE(count->m_finished);
    EXPECT_THROW(scheduler.UpdateAllCoroutines(15, 4), std::invalid_argument);
    EXPECT_EQ(story.back(), "followed");
    scheduler.UpdateAllCoroutines(16, 4);
    EXPECT_FALSE(scheduler.HasCoroutines());
}

} // namespace
} // namespace Ostrel
