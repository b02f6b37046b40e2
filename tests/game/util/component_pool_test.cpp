// Pools of components with their manager.
#include "engine/input/input.h"
#include "game/util/component_pool.h"
#include "tests/engine/game_loop.h"

namespace Ostrel {
namespace {

class Ring : public Component {
    TYPE(Ring)
};
DESCRIBE(Ring, Component) {}
class RingPool : public TemplatePool<Ring> {
    TYPE(RingPool)
};
DESCRIBE(RingPool, TemplatePoolBase) {}

struct ComponentPoolTest : testing::Test {
    RingPool& Make(int count)
    {
        auto root = std::make_unique<SceneObject>();
        root->Add<Ring>();
        auto type = Asset<TemplatePoolType>::Make();
        type->SetName("Rings");
        auto& object = SceneObject::Create("RingPool");
        object.SetActive(false);
        auto& pool = object.Add<RingPool>();
        auto set = [&](const char* field, const auto& value) {
            auto* place = pool.GetType().FindField(field)->At(static_cast<Object*>(&pool));
            *static_cast<std::decay_t<decltype(value)>*>(place) = value;
        };
        set("m_template", Asset<Template>::Make(std::move(root)));
        set("m_objectPoolType", type);
        set("m_maxObjects", count);
        object.SetActive(true);
        return pool;
    }
    GameLoop loop;
};

TEST_F(ComponentPoolTest, LendsEachInstanceOnce)
{
    auto& pool = Make(120);
    EXPECT_EQ(pool.Owner().FindChild("Rings_InactiveObjects")->ChildCount(), 3);
    EXPECT_EQ(pool.Owner().FindChild("Rings_ActiveObjects/Rings_ActiveObjects_2")->ChildCount(), 0);
    auto first = pool.SpawnInstance({1, 2, 3}, {}, {2, 2, 2}, 0.5f);
    EXPECT_EQ(first.Index, 119);
    EXPECT_EQ(first.Instance->Owner().Position(), Vector3(1, 2, 3));
    EXPECT_EQ(first.Instance->Owner().LocalScale(), Vector3(1, 1, 1));
    EXPECT_TRUE(first.Instance->Owner().IsActive());

    pool.DespawnInstance(first);
    pool.DespawnInstance(first); // ignored
    EXPECT_TRUE(first.Instance->Owner().IsActive()) << "to the end of the frame";
    EXPECT_EQ(pool.SpawnInstance({}, {}).Index, 119);
    EXPECT_EQ(pool.SpawnInstance({}, {}).Index, 118);
    pool.DespawnInstance(first);
    loop.Frames(1);
    EXPECT_FALSE(first.Instance->Owner().IsActive());

    while (pool.HasFreeInstance()) pool.SpawnInstance({}, {});
    auto none = pool.SpawnInstance({}, {});
    EXPECT_FALSE(none.Instance);
    pool.DespawnInstance(none); // its index names an instance that somebody else uses
    EXPECT_FALSE(pool.HasFreeInstance());
    EXPECT_EQ(pool.MaxUsedObjects(), 120);

    Ref<Ring> left = first.Instance;
    left->Owner().SetParent(nullptr); // somebody has taken it away
    Destroy(pool.Owner());
    loop.Frames(1);
    EXPECT_FALSE(left);
}

TEST_F(ComponentPoolTest, TheManagerReportsEveryPool)
{
    auto& pool = Make(20);
    auto& manager = SceneObject::Create("manager").Add<TemplatePoolManager>(); // after the pool
    EXPECT_EQ(manager.GetPoolByType(pool.ObjectPoolType()).Get(), &pool);
    for (int i = 0; i < 12; ++i) pool.DespawnInstance(pool.SpawnInstance({}, {}));
    for (int i = 0; i < 5; ++i) pool.SpawnInstance({}, {});
    Input::Feed(Key::F8, true);
    loop.Frames(1);
    EXPECT_EQ(manager.Info(), "Rings - RingPool - 5/20 - 25% - MaxUsed 5 \n");
    Destroy(pool.Owner());
    loop.Frames(2);
    EXPECT_EQ(manager.Info(), "");
}

} // namespace
} // namespace Ostrel
