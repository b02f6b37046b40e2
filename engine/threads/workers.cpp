#include "engine/threads/workers.h"
#include "engine/app/frame.h"
#include "engine/log/guard.h"
#include <condition_variable>
#include <csignal>
#include <deque>
#include <list>
#include <mutex>
#include <thread>

namespace engine {

namespace {
struct Work {
    std::string name;
    std::function<void()> run;
};
struct Pool {
    std::mutex mutex;
    std::condition_variable changed;
    std::deque<Work> waiting;
    std::vector<std::thread> threads;
    size_t idle = 0;
    std::list<std::function<void()>> cancels;
    bool ending = false;

    ~Pool() // a program without an engine may have used them
    {
        {
            std::lock_guard lock(mutex);
            ending = true;
        }
        changed.notify_all();
        for (auto& thread : threads) thread.join();
    }
};
Pool s_pool;

void Labour()
{
    std::unique_lock lock(s_pool.mutex);
    for (;;) {
        ++s_pool.idle;
        s_pool.changed.wait(lock, [] { return s_pool.ending || !s_pool.waiting.empty(); });
        --s_pool.idle;
        if (s_pool.waiting.empty()) return;
        {
            Work work = std::move(s_pool.waiting.front());
            s_pool.waiting.pop_front();
            lock.unlock();
            Guard("worker " + work.name, work.run);
        } // what it held goes before the lock is taken again
        lock.lock();
    }
}

void End()
{
    std::unique_lock lock(s_pool.mutex);
    s_pool.ending = true;
    s_pool.changed.notify_all();
    for (auto& cancel : s_pool.cancels) cancel(); // under the lock, so that none is cut meanwhile
    while (!s_pool.threads.empty()) {             // work that ends may start more
        auto threads = std::exchange(s_pool.threads, {});
        lock.unlock();
        for (auto& thread : threads) thread.join();
        lock.lock();
    }
    s_pool.ending = false;
}

// Ends before everything else: what workers use has to be there until they have gone.
const EnginePart s_part(
    "workers", [] { std::signal(SIGPIPE, SIG_IGN); }, &End, 1000);
} // namespace

void Workers::Run(std::string name, std::function<void()> work)
{
    std::lock_guard lock(s_pool.mutex);
    s_pool.waiting.push_back({std::move(name), std::move(work)});
    if (s_pool.waiting.size() > s_pool.idle || s_pool.ending) s_pool.threads.emplace_back(&Labour);
    s_pool.changed.notify_one();
}

Connection Workers::OnQuit(std::function<void()> cancel)
{
    std::lock_guard lock(s_pool.mutex);
    if (s_pool.ending) cancel();
    auto place = s_pool.cancels.insert(s_pool.cancels.end(), std::move(cancel));
    return Connection([place] {
        std::lock_guard lock(s_pool.mutex);
        s_pool.cancels.erase(place);
    });
}

} // namespace engine
