#include "game/foundation/template_pool.h"
#include "engine/app/random.h"
#include "tests/engine/game_loop.h"
#include <map>

namespace Krell {
namespace {

using Pool = zrTemplatePool;
using Behaviour = Pool::PoolProperties::Behaviour;

struct PoolTest : testing::Test {
    GameLoop loop;
    Pool& pool = SceneObject::Create("pools").Add<Pool>();

    Pool::PoolIdentifier Add(int initial, int maximum, int behaviour = 0, int cullSize = 0, float cullDelay = 0)
    {
        auto root = std::make_unique<SceneObject>();
        root->SetName("piece");
        Pool::PoolProperties properties;
        properties.m_poolName = "Pieces";
        properties.m_template = Asset<Template>::Make(std::move(root));
        properties.m_initialSize = initial;
        properties.m_maximumSize = maximum;
        properties.m_behaviour = Behaviour(behaviour);
        properties.m_cullSize = cullSize;
        properties.m_cullDelay = cullDelay;
        return pool.AddPool(properties);
    }
};

TEST_F(PoolTest, AFullPoolRefusesGrowsOrCycles)
{
    auto fixed = Add(2, 2), growing = Add(2, 2, int(Behaviour::ExpandIfFull)), cycling = Add(2, 2, int(Behaviour::CycleUsed));
    for (auto id : {fixed, growing, cycling}) {
        auto first = pool.Spawn(id);
        loop.Frames(1);
        auto second = pool.Spawn(id);
        EXPECT_TRUE(first->IsActive() && first != second);
        auto third = pool.Spawn(id);
        if (id == fixed) { EXPECT_FALSE(third); }
        if (id == growing) { EXPECT_TRUE(third && third != first && third != second); }
        if (id == cycling) { EXPECT_EQ(third, first); }
        if (id == cycling) {
            EXPECT_EQ(pool.Spawn(id), second) << "in the same frame: the next oldest";
        }
    }
    for (int i = 0; i < 500; ++i) DestroyNow(*pool.Spawn(growing));
    EXPECT_LT(pool.InstanceCount(growing), 10) << "those that others destroyed count as in use for ever";
    EXPECT_EQ(pool.GetPool("pIECES"), fixed);
}

TEST_F(PoolTest, ADelayedDespawnIsCancelledBySpawningAgain)
{
    auto id = Add(1, 1, int(Behaviour::CycleUsed));
    auto object = pool.Spawn(id);
    pool.Despawn(object, 1);
    loop.Frames(5, 0.1);
    EXPECT_EQ(pool.Spawn(id), object);
    loop.Frames(20, 0.1);
    EXPECT_EQ(pool.GetState(object), Pool::SpawnState::Spawned);
    pool.Despawn(object, 1);
    loop.Frames(12, 0.1);
    EXPECT_EQ(pool.GetState(object), Pool::SpawnState::Despawned);
    EXPECT_FALSE(object->IsActive());

    // Its next user gives it a delay of his own while the last one's still runs.
    pool.Spawn(id);
    pool.Despawn(object, 1);
    loop.Frames(5, 0.1);
    pool.Spawn(id);
    pool.Despawn(object, 2);
    loop.Frames(15, 0.1);
    EXPECT_EQ(pool.GetState(object), Pool::SpawnState::Spawned);
    loop.Frames(10, 0.1);
    EXPECT_EQ(pool.GetState(object), Pool::SpawnState::Despawned);
}

TEST_F(PoolTest, CullingSparesWhatIsInUse)
{
    auto id = Add(5, 5, int(Behaviour::AutomaticCulling), 2);
    std::vector<Ref<SceneObject>> all;
    for (int i = 0; i < 5; ++i) all.push_back(pool.Spawn(id));
    auto other = Add(5, 5);
    EXPECT_FALSE(pool.Despawn(other, all[0])) << "of another pool";
    for (int i : {1, 2, 3}) pool.Despawn(all[size_t(i)]);
    EXPECT_EQ(pool.InstanceCount(id), 2) << "three free ones are culled as soon as only two are in use";
    EXPECT_TRUE(pool.Despawn(all[4]));
    EXPECT_EQ(pool.GetState(all[1]), Pool::SpawnState::Unknown);
}

// Random spawns, delayed despawns, culls, deletions and destruction from outside: nobody may ever share an instance.
TEST_F(PoolTest, NoInstanceIsEverHeldTwice)
{
    std::vector<Pool::PoolIdentifier> ids;
    std::map<uint64_t, Ref<SceneObject>> held;
    for (int frame = 0; frame < 100000; ++frame) {
        if (ids.size() < 3) ids.push_back(Add(2, 6, int(Behaviour::AutomaticCulling), 2, frame % 2 ? 0.05f : 0));
        switch (Random::Int(0, 12)) {
        case 0: case 1: case 2: case 3: case 4:
            if (auto object = pool.Spawn(*Random::Pick(ids))) {
                EXPECT_TRUE(held.emplace(object.Id(), object).second) << "handed out twice";
            }
            break;
        case 5: case 6: case 7: case 8: case 9:
            if (!held.empty()) {
                auto at = std::next(held.begin(), Random::Int(0, int(held.size())));
                pool.Despawn(at->second, Random::Int(0, 2) ? 0.05f : 0);
                held.erase(at);
            }
            break;
        case 10:
            if (!held.empty()) {
                DestroyNow(*held.begin()->second);
                held.erase(held.begin());
            }
            break;
        case 11:
            if (Random::Int(0, 20) == 0) {
                auto gone = ids.begin() + Random::Int(0, int(ids.size()));
                pool.DeletePool(*gone);
                ids.erase(gone);
                std::erase_if(held, [&](auto& h) { return pool.GetState(h.second) == Pool::SpawnState::Unknown; });
            }
            break;
        }
        loop.Frames(1);
    }
}

} // namespace
} // namespace Krell
