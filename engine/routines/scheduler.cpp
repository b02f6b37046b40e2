/*
 * Keeps running routines as tasks in reusable slots and resumes them in the order they were
 * started. A wait leaves an entry in the queue of its kind; each pass gathers the entries that are
 * due, looks up their tasks and resumes these until they wait again or end. Entries and handles
 * carry the generation of the slot, entries also the number of the wait, so whatever outlives its
 * routine or its wait is simply no longer found. Nested routines share one task, whose leaf is the
 * innermost frame, the one to resume next.
 */
#include "engine/routines/scheduler.h"
#include "engine/app/time.h"
#include "engine/log/guard.h"
#include "engine/objects/describe.h"
#include <cstdlib>

namespace engine {

Scheduler& Scheduler::Get()
{
    static Scheduler scheduler;
    return scheduler;
}

// Slots count their generations from 1, so a handle with 0 reads as none without asking the
// scheduler.
RoutineHandle::operator bool() const { return generation && Scheduler::Get().IsRunning(*this); }

// --- what a routine can wait for -------------------------------------------------------------------------------------

void Routine::promise_type::Final::await_suspend(Handle ended) noexcept
{
    auto& promise = ended.promise();
    // The loop in Resume goes on with the parent, whose await_resume rethrows a failure of the
    // child. The outermost routine has no parent: the leaf becomes empty, and that is how Resume
    // knows the end.
    promise.scheduler->m_tasks[promise.task].leaf = promise.parent;
}

Routine::promise_type::Suspend Routine::promise_type::await_transform(Wait wait, std::source_location place)
{
    scheduler->Suspend(scheduler->m_tasks[task], std::move(wait), place);
    return {};
}
Routine::promise_type::Suspend Routine::promise_type::await_transform(Completion completion, std::source_location place)
{
    auto done = [completion] { return completion.IsDone(); };
    // A flag that is already set does not suspend at all; otherwise it is asked for once a frame
    // like any condition.
    return await_transform(Until(done), place);
}
Routine::promise_type::Joined Routine::promise_type::await_transform(RoutineHandle other, std::source_location place)
{
    auto& me = scheduler->m_tasks[task];
    // Stands when there is nothing to wait for: an empty handle, a routine that has ended already,
    // or this very one, which could never wake itself. The loop in Resume then goes straight on.
    me.joinResult = true;
    me.place = place;
    if (auto* target = scheduler->Find(other); target && target != &me) {
        // No queue holds this wait. Only End of the target wakes us, by this list.
        target->waiters.push_back(me.Handle());
        me.joined = other;
        me.suspended = true;
        me.since = Time::Frame();
        ++me.waitNumber;
    }
    return {scheduler, task};
}
bool Routine::promise_type::Joined::await_resume() noexcept { return scheduler->m_tasks[task].joinResult; }

Routine::promise_type::Nested Routine::promise_type::await_transform(Routine child, std::source_location)
{
    auto& promise = child.m_handle.promise();
    promise.scheduler = scheduler;
    promise.task = task;
    promise.parent = Handle::from_promise(*this);
    auto& me = scheduler->m_tasks[task];
    scheduler->NoteOwner(promise, me);
    // The task is not marked as suspended, so the loop in Resume starts the child at once, in the
    // same step. The handle is read before the move below empties child; from then on the child's
    // frame belongs to the awaiter inside the parent's frame.
    me.leaf = child.m_handle;
    return {std::move(child)};
}

#ifdef __SANITIZE_ADDRESS__
// Each frame by itself, or the sanitizer would not see who uses one that has ended.
void* Routine::promise_type::operator new(size_t size) { return std::malloc(size); }
void Routine::promise_type::operator delete(void* at, size_t) { std::free(at); }
#else
// Frames of one size class are kept for the next routine of that size. Main thread only, as all routines.
namespace {
constexpr size_t kClassBytes = 64, kClasses = 64;
struct FreeFrame {
    FreeFrame* next;
};
FreeFrame* s_frames[kClasses];
} // namespace

void* Routine::promise_type::operator new(size_t size)
{
    // Rounds up to whole classes: 100 bytes give slot 2, a block of 128. Up to 4032 bytes come
    // from the lists, anything larger straight from the heap. The delete below has to reckon the
    // same way, or a block would land in the list of another size.
    size_t slot = (size + kClassBytes - 1) / kClassBytes;
    if (slot >= kClasses) return ::operator new(size);
    if (FreeFrame* frame = s_frames[slot]) {
        s_frames[slot] = frame->next;
        return frame;
    }
    return ::operator new(slot * kClassBytes);
}
void Routine::promise_type::operator delete(void* at, size_t size)
{
    size_t slot = (size + kClassBytes - 1) / kClassBytes;
    if (slot >= kClasses) return ::operator delete(at);
    // The link is written into the dead frame itself, so the lists need no memory of their own.
    // Kept blocks are not given back to the heap.
    auto* frame = static_cast<FreeFrame*>(at);
    frame->next = s_frames[slot];
    s_frames[slot] = frame;
}
#endif

// --- start, run, end -------------------------------------------------------------------------------------------------

// An owner that is not the host has to end the routine when it dies: see Object::MarkDestroyed.
void Scheduler::NoteOwner(const Routine::promise_type& promise, const Task& task)
{
    // Without an owner there is nothing to watch, and an owner that is also the host ends the
    // routine through its own list.
    if (!promise.owner.Id() || promise.owner.Id() == task.host.Id()) return;
    if (auto* owner = promise.owner.Get()) owner->m_ownsElsewhere = true;
}

RoutineHandle Scheduler::Start(Object& host, Routine routine)
{
    if (m_free.empty()) {
        m_free.push_back(uint32_t(m_tasks.size()));
        // In a deque the tasks stay where they are when it grows. Resume holds a reference to its
        // task while the routine may start others.
        m_tasks.emplace_back().index = m_free.back();
    }
    Task& task = m_tasks[m_free.back()];
    m_free.pop_back();
    task.root = std::move(routine);
    task.leaf = task.root.m_handle;
    auto& promise = task.leaf.promise();
    // Both must be set before the first step, since every co_await reaches its task through them.
    promise.scheduler = this;
    promise.task = task.index;
    task.host = &host;
    task.hostObject = &host;
    task.live = true;
    task.stop = task.suspended = task.running = false;
    task.sequence = ++m_sequence;
    task.place = promise.place;
    NoteOwner(promise, task);
    // Goes in at the head of the host's list. Links are index + 1, so that 0 can mean none.
    task.previous = 0;
    task.next = host.m_firstRoutine;
    if (task.next) m_tasks[task.next - 1].previous = task.index + 1;
    host.m_firstRoutine = task.index + 1;
    ++m_count;
    // Taken before the first step: if the routine ends inside it, the slot has moved on to the
    // next generation, and a handle made afterwards would fit whichever routine comes next.
    auto handle = task.Handle();
    Run(task);
    return handle;
}

void Scheduler::Run(Task& task)
{
    ++m_depth;
    Resume(task);
    // Those who waited for a routine that has just ended go on in the same step, from here: a long chain of them needs
    // no stack.
    if (m_depth == 1) {
        // By index, because waiters that end here wake others and the vector grows under the loop.
        // A routine started from inside another runs at depth 2 and leaves the woken ones to the
        // outermost call.
        for (size_t i = 0; i < m_woken.size(); ++i)
            if (Task* waiter = Find(m_woken[i])) Resume(*waiter);
        m_woken.clear();
    }
    --m_depth;
}

void Scheduler::Resume(Task& task)
{
    task.suspended = false;
    task.running = true;
    while (task.leaf && !task.suspended && !task.stop) task.leaf.resume();
    task.running = false;
    // A routine that was told to stop but reached its end without another wait counts as ended,
    // not as stopped.
    if (!task.leaf || task.stop) End(task, task.leaf != nullptr);
}

void Scheduler::End(Task& task, bool stopped)
{
    task.running = true; // destructors of locals may call Stop on this very routine
    if (task.previous)
        m_tasks[task.previous - 1].next = task.next;
    else if (task.host) // it may have gone in its own routine
        task.hostObject->m_firstRoutine = task.next;
    if (task.next) m_tasks[task.next - 1].previous = task.previous;
    // The failure lives in the promise, so it is fetched before the frame is destroyed.
    auto failure = stopped ? std::exception_ptr() : task.root.m_handle.promise().failure;
    auto host = task.host;
    {
        Routine dying = std::move(task.root);
        task.root = Routine(Routine::Handle());
        // Inner routines live in their parents' frames: destroying the outermost ends them first.
    }
    task.wait.condition = nullptr;
    task.leaf = {};
    task.live = task.running = false;
    // From here on old handles and queue entries find nothing. It comes after the locals are gone,
    // so a Stop from their destructors still finds the task, sees it running and only sets the
    // flag.
    ++task.generation;
    ++task.waitNumber;
    --m_count;
    for (auto handle : task.waiters) {
        Task* waiter = Find(handle);
        if (!waiter) continue;
        waiter->joinResult = !stopped;
        if (stopped)
            Suspend(*waiter, NextFrame(), waiter->place); // not inside the call that stopped it
        else
            m_woken.push_back(handle);
    }
    task.waiters.clear();
    task.host = nullptr;
    task.hostObject = nullptr;
    // The slot is free only now: what the destructors above start cannot take it while it is being
    // cleared. The failure is published last, when the task is no longer touched.
    m_free.push_back(task.index);
    if (failure) PublishException(failure, "a routine of " + DescribeObject(host.Get()));
}

void Scheduler::Stop(RoutineHandle handle)
{
    Task* task = Find(handle);
    if (!task) return;
    task->stop = true;
    // The frame of a running routine is still on the stack and must not be destroyed under it.
    if (!task->running) End(*task, true); // otherwise it ends at its next wait
}

void Scheduler::StopAll(const Object& host)
{
    // First the list, then the stopping: what ends may start others on the same host, and these live.
    std::vector<RoutineHandle> all;
    for (uint32_t at = host.m_firstRoutine; at; at = m_tasks[at - 1].next) all.push_back(m_tasks[at - 1].Handle());
    for (auto handle : all) Stop(handle);
}

void Scheduler::StopOwnedBy(const Object& owner)
{
    for (size_t i = 0; i < m_tasks.size(); ++i) {
        if (!m_tasks[i].live) continue;
        // From the innermost frame outwards, as any routine of the chain may belong to the owner.
        // One match ends the whole chain, and the walk must break off, because its frames may be
        // gone after Stop.
        for (auto frame = m_tasks[i].leaf; frame; frame = frame.promise().parent)
            if (frame.promise().owner.Id() == owner.Id()) {
                Stop(m_tasks[i].Handle());
                break;
            }
    }
}

void Scheduler::StopEverything()
{
    // Destructors of locals may start new routines, hence several rounds; the limit keeps two that
    // start each other from going on for ever.
    for (int round = 0; round < 100 && m_count; ++round)
        for (size_t i = 0; i < m_tasks.size(); ++i)
            if (m_tasks[i].live) Stop(m_tasks[i].Handle());
    m_frame.clear();
    m_conditions.clear();
    m_step.clear();
    m_stepOrFrozen.clear();
    m_end.clear();
    m_scaled.clear();
    m_real.clear();
    m_woken.clear();
}

// --- waiting ---------------------------------------------------------------------------------------------------------

void Scheduler::Suspend(Task& task, Wait&& wait, std::source_location place)
{
    task.place = place;
    task.since = Time::Frame();
    task.joined = {};
    ++task.waitNumber;
    // A condition that holds already lets the routine go on without a pause. If it throws here,
    // the exception comes out of the co_await, inside the routine; a failure at a later asking, in
    // RunReady, stops the routine instead.
    if (wait.kind == Wait::Condition && !task.stop && wait.condition()) {
        task.suspended = false;
        return;
    }
    task.suspended = true;
    task.wait = std::move(wait);
    Entry entry{task.sequence, task.index, task.generation, task.waitNumber};
    auto push = [&](std::vector<Timer>& timers, double now) {
        // Turns the length into the moment it is due: 0.5 asked for at 10 becomes 10.5. Negative
        // lengths count as 0.
        task.wait.seconds = std::max(0.0, task.wait.seconds) + now;
        timers.push_back({task.wait.seconds, entry});
        std::push_heap(timers.begin(), timers.end());
    };
    switch (task.wait.kind) {
    case Wait::Frame: m_frame.push_back(entry); break;
    case Wait::Condition: m_conditions.push_back(entry); break;
    case Wait::Scaled: push(m_scaled, Time::Elapsed()); break;
    case Wait::Real: push(m_real, Time::Real()); break;
    case Wait::Step: m_step.push_back(entry); break;
    case Wait::StepOrFrozen: m_stepOrFrozen.push_back(entry); break;
    case Wait::End: m_end.push_back(entry); break;
    }
}

Scheduler::Task* Scheduler::Find(const Entry& entry)
{
    Task* task = Find(RoutineHandle{entry.index, entry.generation});
    // The same routine may have gone on and be waiting for something else by now; its older entry
    // must not wake it.
    return task && task->waitNumber == entry.waitNumber ? task : nullptr;
}

void Scheduler::PopTimers(std::vector<Timer>& timers, double now)
{
    // Ten frames of 0.1 add up to 0.9999999999999999, which has to count as 1, or the wait would
    // last a frame longer.
    constexpr double kTolerance = 1e-6; // sums of frame times fall short of round numbers by less
    std::vector<Timer> early;
    while (!timers.empty() && timers.front().due <= now + kTolerance) {
        std::pop_heap(timers.begin(), timers.end());
        Timer timer = timers.back();
        timers.pop_back();
        Task* task = Find(timer.entry);
        if (!task) continue;
        if (task->since < Time::Frame())
            m_ready.push_back(timer.entry);
        else
            early.push_back(timer); // asked for in this frame: lasts at least until the next
    }
    // Put back only after the loop, which would otherwise take them out again without end.
    for (auto& timer : early) {
        timers.push_back(timer);
        std::push_heap(timers.begin(), timers.end());
    }
}

void Scheduler::RunReady()
{
    auto earlier = [](const Entry& a, const Entry& b) { return a.sequence < b.sequence; };
    // The entries come from several queues; sorting by sequence makes the start order hold across
    // all of them.
    if (!std::is_sorted(m_ready.begin(), m_ready.end(), earlier)) std::sort(m_ready.begin(), m_ready.end(), earlier);
    for (size_t i = 0; i < m_ready.size(); ++i) {
        Task* task = Find(m_ready[i]);
        if (!task) continue;
        if (task->wait.kind == Wait::Condition) {
            bool holds = false;
            task->running = true; // a condition may stop its own routine and must outlive its call
            if (!Guard("the condition of a routine", [&] { holds = task->wait.condition(); })) task->stop = true;
            task->running = false;
            if (task->stop) {
                End(*task, true);
                continue;
            }
            if (!holds) {
                // The same entry serves again, as the wait has not changed. It goes into the list
                // for the next frame, not into the pass under way.
                m_conditions.push_back(m_ready[i]);
                continue;
            }
        }
        Run(*task);
    }
    m_ready.clear();
}

void Scheduler::RunFrame()
{
    // m_ready is empty between passes, so this hands over all conditions and leaves an empty list
    // for those that do not hold yet.
    std::swap(m_ready, m_conditions);
    size_t keep = 0;
    for (auto& entry : m_frame) {
        Task* task = Find(entry);
        if (!task) continue;
        // Asked for in this very frame, it stays for a later one. The entries kept are moved to
        // the front of the same vector.
        if (task->since < Time::Frame())
            m_ready.push_back(entry);
        else
            m_frame[keep++] = entry;
    }
    m_frame.resize(keep);
    PopTimers(m_scaled, Time::Elapsed());
    PopTimers(m_real, Time::Real());
    // At scale 0 these waits go along with the frame; those for a plain physics step stay in their
    // queue.
    if (Time::Scale() == 0) {
        m_ready.insert(m_ready.end(), m_stepOrFrozen.begin(), m_stepOrFrozen.end());
        m_stepOrFrozen.clear();
    }
    RunReady();
}

void Scheduler::RunQueue(std::vector<Entry>& queue)
{
    // Only gathers; RunReady does the running. As the queue is emptied first, a routine that waits
    // for the same thing again gets its turn in the next pass, not in this one.
    m_ready.insert(m_ready.end(), queue.begin(), queue.end());
    queue.clear();
}
void Scheduler::RunStep()
{
    RunQueue(m_step);
    RunQueue(m_stepOrFrozen);
    RunReady();
}
void Scheduler::RunEndOfFrame()
{
    RunQueue(m_end);
    RunReady();
}

// --- for everybody else ----------------------------------------------------------------------------------------------

// "Gate::Open" from what the compiler calls it: "void ns::Gate::Open(ns::Gate::Open(int)::_ZN…Frame*)".
static std::string ShortName(std::string_view function)
{
    function = function.substr(0, function.find('('));
    if (auto blank = function.rfind(' '); blank != function.npos) function.remove_prefix(blank + 1);
    // Keeps the last two parts: "ns::Gate::Open" becomes "Gate::Open", while "ns::Open" stays
    // whole.
    if (auto last = function.rfind("::"); last != function.npos && last > 0)
        if (auto before = function.rfind("::", last - 1); before != function.npos) function.remove_prefix(before + 2);
    return std::string(function);
}

std::vector<Routines::Description> Scheduler::Describe() const
{
    // Indexed by Wait::Kind, so the order has to follow that enum.
    static constexpr const char* kinds[] = {"the next frame", "scaled time", "real time", "a condition",
                                            "a physics step", "a physics step or frozen frame", "the end of the frame"};
    std::vector<const Task*> live;
    for (auto& task : m_tasks)
        if (task.live) live.push_back(&task);
    // Slots are used again, so their order says nothing about which routine started first.
    std::sort(live.begin(), live.end(), [](auto* a, auto* b) { return a->sequence < b->sequence; });
    std::vector<Routines::Description> result;
    for (auto* task : live) {
        std::string file = task->place.file_name();
        if (auto slash = file.rfind('/'); slash != file.npos) file.erase(0, slash + 1);
        result.push_back({ShortName(task->place.function_name()), Find(task->joined) ? "another routine" : kinds[task->wait.kind],
                          DescribeObject(task->host.Get()), task->since, int(task->place.line()), file});
    }
    return result;
}

namespace Routines {
RoutineHandle Start(Object& host, Routine routine) { return Scheduler::Get().Start(host, std::move(routine)); }
void Stop(RoutineHandle handle) { Scheduler::Get().Stop(handle); }
void StopAll(const Object& host) { Scheduler::Get().StopAll(host); }
size_t Count() { return Scheduler::Get().Count(); }
std::vector<Description> Describe() { return Scheduler::Get().Describe(); }
} // namespace Routines

} // namespace engine
