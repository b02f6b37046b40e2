// Listener lists, layered values, pools and the small generic types.
#include "game/core/fast_action.h"
#include "game/core/generics.h"
#include "game/core/stackable_data.h"
#include "game/util/object_pool.h"
#include "tests/engine/game_loop.h"
#include <thread>

namespace Ostrel {
namespace {

// Notes each call in a story that all listeners share, so that the order between them can be
// checked. Being static it outlasts a test, and those that use it clear it first.
class Listener : public Object {
    TYPE(Listener)
public:
    explicit Listener(std::string name = {}) : name(std::move(name)) {}
    void Hear(int n) { story.push_back(name + std::to_string(n)); }
    static void Overhear(int n) { story.push_back("free" + std::to_string(n)); }
    std::string name;
    static inline std::vector<std::string> story;
};
DESCRIBE(Listener) {}

using Story = std::vector<std::string>;

TEST(FastAction, CallsInOrderAndFindsListenersByValue)
{
    Listener::story.clear();
    Listener a("a"), b("b");
    Callback<int> hearA(&a, &Listener::Hear), hearB(&b, &Listener::Hear);
    FastAction<int> list;
    list.Invoke(0);
    EXPECT_TRUE(list + Callback<int>() == nullptr);
    list += hearA;
    list += hearB;
    // Equal to hearA by object and method, though made separately. A plain callback may stand in
    // the list twice; the UniqueAction in the next line is left out, because b is there already.
    list += Callback<int>(&a, &Listener::Hear);
    list += FastAction<int>::UniqueAction{hearB};
    list += &Listener::Overhear;
    list.Invoke(1);
    EXPECT_EQ(std::exchange(Listener::story, {}), (Story{"a1", "b1", "a1", "free1"}));

    // Takes away the first of the two equal entries. From a, b, a, free that leaves b, a once the
    // free function has gone too, hence b2 before a2.
    list -= hearA;
    list -= Callback<int>(&Listener::Overhear);
    list.Invoke(2);
    EXPECT_EQ(std::exchange(Listener::story, {}), (Story{"b2", "a2"}));
    list -= hearB;
    // Nothing is left to remove, and the list stays as it is.
    list -= hearB;
    EXPECT_EQ(list.GetInvocationListCount(), 1);
    list -= hearA;
    EXPECT_TRUE(list == nullptr);
    EXPECT_TRUE(FastAction<int>::Create() - hearA == nullptr);
}

TEST(FastAction, ChangesCountAtOnceAlsoWhileItCalls)
{
    Listener::story.clear();
    Listener a("a"), b("b");
    auto gone = std::make_unique<Listener>("gone");
    FastAction<int> list;
    // Declared before it is assigned, so that the lambda can name the callback that it removes.
    Callback<int> once;
    once = [&](int n) {
        Listener::Overhear(n);
        list -= once;
        list += Callback<int>(&b, &Listener::Hear);
    };
    list += once;
    list += Callback<int>(&a, &Listener::Hear); // passed over when the one before leaves
    list += Callback<int>(gone.get(), &Listener::Hear);
    gone.reset();
    // The list is once, a, gone. The first removes itself and appends b, which makes a, gone, b;
    // the call goes on at the second place, finds the dead listener silent, and ends with b. So a
    // is heard only in the second call.
    list.Invoke(1);
    list.Invoke(2);
    EXPECT_EQ(Listener::story, (Story{"free1", "b1", "a2", "b2"}));
}

struct StackableDataTest : testing::Test {
    using Operation = StackableData::RetrievalOperation;
    // The operation stays set for this type under number 1 after the call. ResolvesAcrossItsLayers
    // therefore puts Latest back before it goes on.
    template<class T> T Resolve(Operation operation)
    {
        data.SetRetrievalOperation<T>(1, operation);
        return data.Get<T>(1);
    }
    StackableData data;
    GameLoop loop;
};

TEST_F(StackableDataTest, ResolvesAcrossItsLayers)
{
    // The base 2 with the layers 3 and 4 gives 4 for the latest, 9 for the sum and 24 for the
    // product. A logical operation on an int throws.
    data.SetBaseValue(1, 2);
    auto older = data.AddOverride(1, 3);
    auto newer = data.AddOverride(1, 4);
    EXPECT_EQ(data.Get<int>(1), 4);
    EXPECT_EQ(Resolve<int>(Operation::Base), 2);
    EXPECT_EQ(Resolve<int>(Operation::Addition), 9);
    EXPECT_EQ(Resolve<int>(Operation::Multiply), 24);
    EXPECT_THROW(Resolve<int>(Operation::LogicalOr), std::logic_error);
    EXPECT_EQ(Resolve<int>(Operation::Latest), 4);
    EXPECT_EQ(data.GetStack<int>(1), (std::vector{2, 3, 4}));

    data.AddOverride(older, 1, 5); // keeps its place below the newer one
    EXPECT_EQ(data.Get<int>(1), 4);
    data.RemoveOverrides(newer);
    // With false as its last argument TryGet gives the value worked out earlier, still 4 although
    // that layer is gone. Get works it out again and finds 5.
    int stale = 0;
    EXPECT_TRUE(data.TryGet(1, stale, false));
    EXPECT_EQ(stale, 4);
    EXPECT_EQ(data.Get<int>(1), 5);

    EXPECT_FALSE(data.Get<bool>(1)) << "a bool under the same number is another value";
    // A layer holds one value for a number, whatever its type. The bool takes the place of the int
    // 5, so the int falls back to its base 2.
    data.AddOverride(older, 1, true);
    EXPECT_TRUE(data.Get<bool>(1));
    EXPECT_EQ(data.Get<int>(1), 2);

    data.SetBaseValue(2, Vector3(1, 2, 3), Operation::Multiply);
    data.AddOverride(2, Vector3(2, 2, 2));
    EXPECT_EQ(data.Get<Vector3>(2), Vector3(2, 4, 6));
}

TEST_F(StackableDataTest, TellsWhatChangedAndRefusesOldHandles)
{
    std::vector<int> changed;
    auto connection = data.OnDataUpdated.Add([&](int id) { changed.push_back(id); });
    auto layer = data.AddOverride(7, 1.5f);
    data.AddOverride(layer, 8, std::string("x"));
    data.ClearOverrides(layer);
    EXPECT_FALSE(data.HasData(7));
    data.AddOverride(layer, 7, 2.f);
    data.RemoveOverrides(layer);
    // Two additions tell 7 and 8, the clearing tells both again, and then 7 is added and removed.
    // A layer that is cleared can still be used, one that is removed cannot.
    EXPECT_EQ(changed, (std::vector{7, 8, 7, 8, 7, 7}));

    data.CreateOverride(); // takes the removed one's place, not its handle
    data.AddOverride(layer, 7, 3.f);
    loop.ExpectError("Attempting to update StackableDataContainer that has not been created yet");
    data.ClearOverrides(layer);
    loop.ExpectError("Attempting to clear StackableDataContainer that has not been created yet");
    EXPECT_FALSE(data.HasData(7));
}

TEST(ObjectPool, NeverHandsOneObjectToTwoUsers)
{
    struct Coin {
        int owner = 0;
    };
    using Pool = ObjectPool<Coin>;
    Pool::Despawn(nullptr);
    EXPECT_THROW(Pool::Spawn(), std::logic_error) << "there is no pool yet";
    // Four threads hold up to two coins each, so as many as eight can be out although the pool
    // starts with five.
    Pool::InitialisePool(5);
    std::vector<std::thread> threads;
    std::atomic<int> clashes = 0;
    for (int owner = 1; owner <= 4; ++owner)
        threads.emplace_back([owner, &clashes] {
            for (int i = 0; i < 2000; ++i) {
                Coin *a = Pool::Spawn(), *b = Pool::Spawn();
                a->owner = b->owner = owner;
                Pool::Despawn(a);
                Pool::Despawn(i % 2 ? nullptr : b);
                // In odd rounds b is still held here, and another number in it would mean that a
                // second thread had got the same coin. In even rounds it has been given back and
                // must not be looked at.
                clashes += i % 2 && b->owner != owner;
                if (i % 2) Pool::Despawn(b);
            }
        });
    // The counts are final only when all threads have ended.
    for (auto& thread : threads) thread.join();
    EXPECT_EQ(clashes, 0);
    EXPECT_EQ(Pool::UsedObjectCount(), 0);

    Coin* coin = Pool::Spawn();
    Coin foreign;
    // A coin that is not from the pool must not get into it.
    Pool::Despawn(&foreign);
    Pool::Despawn(coin);
    Pool::Despawn(coin); // a second time: ignored
    // Had the second Despawn put the coin in twice, these two calls could hand out the same one.
    EXPECT_NE(Pool::Spawn(), Pool::Spawn());
    // Also takes back the two coins just spawned, which nobody kept.
    Pool::DespawnEntirePool();
    EXPECT_EQ(Pool::UsedObjectCount(), 0);
}

TEST(Generics, HoldersAndDefaults)
{
    struct Picture : RefCounter<std::string> {
        void OnFirstAcquire() override { m_reference = "loaded " + std::to_string(++loads); }
        void OnLastRelease() override { m_reference.clear(); }
        int loads = 0;
    } picture;
    EXPECT_EQ(picture.Acquire(), "loaded 1");
    picture.Acquire();
    picture.Release();
    EXPECT_EQ(picture.loads, 1);
    picture.Release();
    // One release more than there were acquisitions. The count must stay at 0, or the next Acquire
    // would not load again and end at 1.
    picture.Release();
    EXPECT_EQ(picture.Acquire(), "loaded 2");
    EXPECT_EQ(picture.RefCount(), 1);

    Generics::ReadOnlyWrapper<int> list;
    // Taken before the list is filled, and it shows the later changes, as it is a reference and no
    // copy.
    auto& view = list.ReadOnlyCollection();
    list.AddRange(std::vector{3, 1});
    list.AddUnique(3);
    // There is no index 2, nor a -1 in the next line; both calls leave the list alone, and Get
    // answers with the default.
    list.RemoveAt(2);
    list.Set(-1, 9);
    EXPECT_EQ(view, (std::vector{3, 1}));
    EXPECT_EQ(list.Get(2), 0);

    DictionaryWithDefault<std::string, int> map;
    map.Add("a", 1);
    // Reading a missing key gives the default without adding it, so the count stays 1.
    EXPECT_EQ(map["b"], 0);
    EXPECT_EQ(map.Count(), 1);
    EXPECT_THROW(map.Add("a", 2), std::invalid_argument);
    // Added against the alphabet, so that the order of adding can be told from a sorted one. After
    // e has gone, d with 5 comes before c with 6.
    for (auto* key : {"e", "d", "c", "b"}) map.Set(key, 5);
    EXPECT_TRUE(map.Remove("e") && !map.Remove("e"));
    map.Set("c", 6);
    EXPECT_EQ(map.FindValue([](int value) { return value > 4; }), 5) << "d, the first that was added";
    EXPECT_EQ(map["c"], 6);
    EXPECT_EQ((&Generics::Pair<int, bool>::Instance(1, true)), (&Generics::Pair<int, bool>::Instance(2, false)));
}

} // namespace
} // namespace Ostrel
