// Drives all routines. The frame loop calls RunFrame, RunStep and RunEndOfFrame; everybody else uses routine.h.
#pragma once
#include "engine/routines/routine.h"
#include <deque>

namespace engine {

class Scheduler {
public:
    static Scheduler& Get();

    RoutineHandle Start(Object& host, Routine routine);
    void Stop(RoutineHandle handle);
    void StopAll(const Object& host);
    void StopOwnedBy(const Object& owner); // wherever they are hosted
    void StopEverything();
    bool IsRunning(RoutineHandle handle) const { return Find(handle) != nullptr; }

    void RunFrame();
    void RunStep();
    void RunEndOfFrame();

    size_t Count() const { return m_count; }
    std::vector<Routines::Description> Describe() const;

private:
    friend Routine::promise_type;
    struct Task {
        Routine root{Routine::Handle()};
        Routine::Handle leaf;
        Ref<Object> host;
        Object* hostObject = nullptr; // valid while the task lives: a dying host ends its routines first
        uint32_t index = 0, generation = 1;
        uint32_t next = 0, previous = 0; // in the host's list; index + 1
        uint64_t sequence = 0;           // order of starting
        uint32_t waitNumber = 0;         // tells a live queue entry from a stale one
        Wait wait{Wait::Frame};
        std::source_location place;
        uint64_t since = 0;
        RoutineHandle joined;
        std::vector<RoutineHandle> waiters;
        bool joinResult = false;
        bool live = false, suspended = false, running = false, stop = false;
        RoutineHandle Handle() const { return {index, generation}; }
    };
    struct Entry {
        uint64_t sequence;
        uint32_t index, generation, waitNumber;
    };
    struct Timer {
        double due;
        Entry entry;
        bool operator<(const Timer& other) const { return due > other.due; } // the heap's top is due first
    };

    const Task* Find(RoutineHandle handle) const
    {
        return handle.index < m_tasks.size() && m_tasks[handle.index].generation == handle.generation &&
                       m_tasks[handle.index].live
                   ? &m_tasks[handle.index]
                   : nullptr;
    }
    Task* Find(RoutineHandle handle) { return const_cast<Task*>(std::as_const(*this).Find(handle)); }
    Task* Find(const Entry& entry);
    void NoteOwner(const Routine::promise_type& promise, const Task& task);
    void Run(Task& task);
    void End(Task& task, bool stopped);
    void Resume(Task& task);
    void Suspend(Task& task, Wait&& wait, std::source_location place);
    void RunQueue(std::vector<Entry>& queue);
    void PopTimers(std::vector<Timer>& timers, double now);
    void RunReady();

    std::deque<Task> m_tasks;
    std::vector<uint32_t> m_free;
    std::vector<Entry> m_frame, m_conditions, m_step, m_stepOrFrozen, m_end;
    std::vector<Timer> m_scaled, m_real;
    std::vector<Entry> m_ready; // of the pass under way
    std::vector<RoutineHandle> m_woken;
    uint64_t m_sequence = 0;
    size_t m_count = 0;
    int m_depth = 0;
};

} // namespace engine
