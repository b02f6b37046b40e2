#include "engine/threads/queue.h"
#include "engine/threads/workers.h"
#include "tests/engine/game_loop.h"
#include <barrier>

namespace engine {
namespace {

TEST(ThreadsTest, TheQueueKeepsTheOrderOfEachWriter)
{
    constexpr int kWriters = 4, kEach = 20'000;
    Queue<std::unique_ptr<std::pair<int, int>>> queue;
    std::vector<std::thread> writers;
    for (int writer = 0; writer < kWriters; ++writer)
        writers.emplace_back([&, writer] {
            for (int i = 0; i < kEach; ++i) queue.Push(std::make_unique<std::pair<int, int>>(writer, i));
        });
    int next[kWriters] = {};
    for (int taken = 0; taken < kWriters * kEach;)
        if (auto entry = queue.Pop()) {
            EXPECT_EQ((*entry)->second, next[(*entry)->first]++);
            ++taken;
        }
    for (auto& writer : writers) writer.join();
    EXPECT_FALSE(queue.Pop());
}

TEST(ThreadsTest, WorkNeverWaitsForOtherWorkAndTheEndWaitsForAll)
{
    std::atomic<int> done = 0;
    {
        GameLoop loop;
        auto meeting = std::make_shared<std::barrier<>>(20); // passes only when all run at the same time
        for (int i = 0; i < 20; ++i)
            Workers::Run("guest", [&, meeting] {
                meeting->arrive_and_wait();
                ++done;
            });
        while (done < 20) std::this_thread::yield();
        Workers::Run("bad", [] { throw std::runtime_error("no luck"); });
        Workers::Run("last", [&] {
            Workers::Run("very last", [&] { ++done; });
            ++done;
        });
        while (loop.errors.empty()) {
            loop.Frames(1);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        loop.ExpectError("no luck In worker bad");
    }
    EXPECT_EQ(done, 22);
}

} // namespace
} // namespace engine
