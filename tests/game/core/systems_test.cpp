// The system registry and scene singletons.
#include "engine/app/main_thread.h"
#include "game/core/scene_singleton.h"
#include "tests/engine/allocation_count.h"
#include "tests/engine/game_loop.h"

namespace Ostrel {
namespace {

// A system with nothing but a counter. Tests can make several of one type and see how the registry
// treats rivals for the same name.
class Clockwork : public Object, public ISystem {
    TYPE(Clockwork)
public:
    int ticks = 0;
};
DESCRIBE(Clockwork, ISystem) {}

class Keeper : public SceneSingleton<Keeper> {
    TYPE(Keeper)
};
DESCRIBE(Keeper, SingletonComponent) {}

struct SystemsTest : testing::Test {
    GameLoop loop;
};

TEST_F(SystemsTest, AHandleFollowsItsName)
{
    std::vector<std::string> story;
    // The handle exists before any system of its type does, and asking again gives an equal one.
    // It can therefore be taken early and kept while systems come and go.
    auto handle = ProcessManager::GetSystemRef<Clockwork>();
    EXPECT_EQ(ProcessManager::GetSystemRef<Clockwork>(), handle);
    auto started = handle->OnSystemStartup.Add([&](Ref<Clockwork>) { story.push_back("start"); });
    auto ended = handle->OnSystemShutdown.Add([&](Ref<Clockwork>) { story.push_back("end"); });
    // With no system registered the call is put off until one is. It runs once, after the startup
    // callbacks, and isn't repeated for the next system.
    handle->InvokeOnValid([&](Ref<Clockwork>) { story.push_back("queued"); });
    // GetSystem throws if there is no system of the type.
    EXPECT_THROW(ProcessManager::GetSystem<Clockwork>(), std::runtime_error);

    Clockwork one, two;
    auto& entry = ProcessManager::RegisterSystem(Ref<ISystem>(&one));
    EXPECT_EQ(&ProcessManager::RegisterSystem(Ref<ISystem>(&one)), &entry) << "twice the same: nothing happens";
    EXPECT_EQ(handle->GetSafe(), &one);
    // The name is still held by the first object, so another object of the same type is refused
    // until that one is unregistered.
    EXPECT_THROW(ProcessManager::RegisterSystem(Ref<ISystem>(&two)), std::logic_error);
    ProcessManager::UnregisterSystem(Ref<ISystem>(&one));
    ProcessManager::RegisterSystem(Ref<ISystem>(&two));
    EXPECT_EQ(story, (std::vector<std::string>{"start", "queued", "end", "start"}));
}

TEST_F(SystemsTest, ActionsReachWhoeverSubscribedBeforeTheFiring)
{
    Clockwork one, two;
    Ref<ISystem> first = &one, second = &two;
    ProcessManager::SubscribeToAction(first, SystemAction::Update, [&](Object*) { one.ticks += 100; });
    // A system has one callback for each action, so this replaces the one above. Had both run, the
    // two passes would give 202 ticks instead of 2.
    ProcessManager::SubscribeToAction(first, SystemAction::Update, [&](Object*) {
        ++one.ticks;
        // Taking out another subscriber in the middle of a pass counts from the next pass on,
        // which is why the second system ticks exactly once.
        ProcessManager::UnsubscribeFromAction(second, SystemAction::Update);
    });
    ProcessManager::SubscribeToAction(second, SystemAction::Update, [&](Object*) { ++two.ticks; });
    ProcessManager::ProcessSystemAction(SystemAction::Update);
    ProcessManager::ProcessSystemAction(SystemAction::Update);
    EXPECT_EQ(one.ticks, 2) << "the later callback took the place of the earlier";
    EXPECT_EQ(two.ticks, 1) << "removed during the pass it still ran in it";
    // The passes before this one have already dealt with the changed subscriptions, so the count
    // covers a plain pass.
    size_t before = AllocationCount();
    ProcessManager::ProcessSystemAction(SystemAction::Update);
    EXPECT_EQ(AllocationCount(), before) << "it runs in every frame";
}

// Calls the registry from its own destructor, which runs while the game loop is being taken down.
class Farewell : public Clockwork {
    TYPE(Farewell)
public:
    ~Farewell() override
    {
        ProcessManager::UnsubscribeFromAction(Ref<ISystem>(this), SystemAction::Update);
        ++s_heard;
        EXPECT_FALSE(ProcessManager::GetSystemSafe<Keeper>());
    }
    // Static, because the object is gone by the time the test reads the count.
    static inline int s_heard = 0;
};
DESCRIBE(Farewell, Clockwork) {}

// No fixture here: the loop has to end inside the test, at the inner brace, so that the destructor
// has run before the check.
TEST(Systems, ThoseThatTheRegistryMadeMayUseItToTheEnd)
{
    {
        GameLoop loop;
        ProcessManager::GetSystemAutoCreate<Farewell>();
    }
    EXPECT_EQ(Farewell::s_heard, 1);
}

TEST_F(SystemsTest, TheFirstSingletonStaysAndItsSceneCanComeBack)
{
    loop.content.Write("scenes/hall.json", R"({"objects": [{"name": "Keeper", "components": [{"type": "Keeper"}]}]})");
    Scenes::Load("hall");
    loop.Frames(1);
    auto first = Keeper::Instance();
    ASSERT_TRUE(first);
    auto& rival = SceneObject::Create("rival");
    // This reference turns empty when the object is destroyed, so it can be checked afterwards.
    Ref<SceneObject> gone = &rival;
    // The second instance loses: its whole object is destroyed with it, and the first stays the
    // instance.
    rival.Add<Keeper>();
    loop.ExpectError("Duplicate singletons found of type: Ostrel.Keeper,\nExisting object: Keeper");
    loop.ExpectError("Destroying New Object: rival");
    loop.Frames(1);
    EXPECT_FALSE(gone);
    EXPECT_EQ(Keeper::Instance(), first);

    // Unloaded and loaded again within one frame: never a frame without the manager, never a duplicate.
    MainThread::Post([] {
        Scenes::Unload("hall");
        Scenes::Load("hall");
        EXPECT_TRUE(Keeper::NotNull()) << "works to the end of the frame";
    });
    loop.Frames(1);
    // The old instance went with the end of that frame, and the one from the reloaded scene
    // arrives in the next.
    EXPECT_TRUE(Keeper::IsNull() && !first);
    loop.Frames(1);
    EXPECT_TRUE(Keeper::NotNull());
    EXPECT_EQ(ProcessManager::GetSystem<Keeper>(), Keeper::Instance());
}

} // namespace
} // namespace Ostrel
