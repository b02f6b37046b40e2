// Routine: a function that goes on over several frames. It reads like a story:
//
//     Routine Door::Open()
//     {
//         co_await Seconds(0.5);                              // scaled time
//         auto away = [this] { return m_guests == 0; };       // name a lambda that captures before the co_await
//         co_await Until(away);
//         co_await Swing(90);                                 // another routine; its failure reaches us
//         bool ended = co_await m_music;                      // a handle; false when it was stopped
//     }
//     m_task = StartRoutine(Open());                          // hosted on this component
//
// The first step runs inside the starting call. A routine ends with its host and with the object whose member function
// it is; its locals are destroyed, the lines after the wait never run. After each co_await the world has changed: read
// your Refs again.
//
// g++ 12 destroys two kinds of temporaries twice when they stand in a statement with co_await: capturing lambdas and
// braced aggregates that hold anything with a destructor. Name them on the line before. No `co_await (c ? F() : G())`.
#pragma once
#include "engine/reflect/object.h"
#include <atomic>
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <source_location>
#include <string>
#include <utility>
#include <vector>

namespace engine {

// Reads as none once the routine has ended, also when it ended inside the starting call. Stopping an ended one is
// harmless.
struct RoutineHandle {
    uint32_t index = 0, generation = 0;
    explicit operator bool() const;
    friend bool operator==(RoutineHandle a, RoutineHandle b)
    {
        return (a.index == b.index && a.generation == b.generation) || (!a && !b);
    }
};

struct [[nodiscard]] Wait {
    enum Kind : uint8_t { Frame, Scaled, Real, Condition, Step, StepOrFrozen, End };
    // Constructors on purpose: see above on braced aggregates.
    explicit Wait(Kind kind, double seconds = 0) : kind(kind), seconds(seconds) {}
    Wait(Kind kind, std::function<bool()> condition) : kind(kind), condition(std::move(condition)) {}
    Kind kind;
    double seconds = 0;
    std::function<bool()> condition;
};
inline Wait NextFrame() { return Wait(Wait::Frame); }          // the routine phase of a later frame
inline Wait EndOfFrame() { return Wait(Wait::End); }           // after drawing; in this frame when asked before
inline Wait PhysicsStep() { return Wait(Wait::Step); }         // stands still while the time scale is 0
inline Wait StepOrFrozenFrame() { return Wait(Wait::StepOrFrozen); } // next step, or any frame at time scale 0
inline Wait Seconds(double n) { return Wait(Wait::Scaled, n); } // scaled time, at least one frame
inline Wait RealSeconds(double n) { return Wait(Wait::Real, n); }
template<class F> Wait Until(F&& condition) // asks at once, then once a frame
{
    static_assert(std::is_lvalue_reference_v<F> || std::is_trivially_destructible_v<F>,
                  "g++ 12 destroys this lambda twice: name it first (auto done = [text] {...}; co_await Until(done);)");
    return Wait(Wait::Condition, std::function<bool()>(std::forward<F>(condition)));
}

// Something that ends elsewhere, on any thread: a download, a release of assets. Copies share one flag.
class Completion {
public:
    void Finish() const { m_done->store(true, std::memory_order_release); }
    bool IsDone() const { return m_done->load(std::memory_order_acquire); }

private:
    std::shared_ptr<std::atomic<bool>> m_done = std::make_shared<std::atomic<bool>>(false);
};

class Scheduler;

class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;
    Routine(Routine&& other) noexcept : m_handle(std::exchange(other.m_handle, {})) {}
    Routine& operator=(Routine&& other) noexcept
    {
        std::swap(m_handle, other.m_handle);
        return *this;
    }
    ~Routine()
    {
        if (m_handle) m_handle.destroy();
    }

private:
    friend Scheduler;
    friend promise_type;
    explicit Routine(Handle handle) : m_handle(handle) {}
    Handle m_handle;
};

// Starts and stops by hand; objects have StartRoutine. The host must exist: code without an object of its own uses one
// that is kept across loads.
namespace Routines {
RoutineHandle Start(Object& host, Routine routine);
void Stop(RoutineHandle handle);
void StopAll(const Object& host);
size_t Count();

struct Description {
    std::string function, wait, host; // "OpenDoor", "Seconds(0.5)", "Door/Hinge:Door"
    uint64_t since = 0;               // frame number
    int line = 0;                     // of the wait
    std::string file;
};
// What every routine waits for: printed when something hangs.
std::vector<Description> Describe();
} // namespace Routines

namespace detail {
// By the pointers: inside a lambda its own class is not complete, and the cure shall stand in the compiler's message.
template<class T> constexpr bool kIsObject = std::is_convertible_v<std::remove_cvref_t<T>*, const Object*>;
} // namespace detail

struct Routine::promise_type {
    promise_type() = default;
    // A member function's own object comes first: the routine ends with it.
    template<class First, class... Rest> explicit promise_type(First& self, Rest&...)
    {
        if constexpr (detail::kIsObject<First>) owner = Ref<const Object>(&self);
    }

    Scheduler* scheduler = nullptr;
    uint32_t task = 0;
    Handle parent;
    Ref<const Object> owner;
    std::exception_ptr failure;
    std::source_location place = std::source_location::current();

    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    struct Final {
        bool await_ready() noexcept { return false; }
        void await_suspend(Handle ended) noexcept;
        void await_resume() noexcept {}
    };
    Final final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() noexcept { failure = std::current_exception(); }

    // Every wait really suspends: the loop in the scheduler decides what runs next, so that a stopped routine never
    // runs on and a long chain needs no stack.
    struct Suspend {
        bool await_ready() noexcept { return false; }
        void await_suspend(Handle) noexcept {}
        void await_resume() noexcept {}
    };
    struct Joined {
        Scheduler* scheduler;
        uint32_t task;
        bool await_ready() noexcept { return false; }
        void await_suspend(Handle) noexcept {}
        bool await_resume() noexcept; // false: it was stopped
    };
    struct Nested {
        Routine child;
        bool await_ready() noexcept { return false; }
        void await_suspend(Handle) noexcept {}
        void await_resume()
        {
            if (auto failure = child.m_handle.promise().failure) std::rethrow_exception(failure);
        }
    };
    Suspend await_transform(Wait wait, std::source_location place = std::source_location::current());
    Suspend await_transform(Completion completion, std::source_location place = std::source_location::current());
    Joined await_transform(RoutineHandle other, std::source_location place = std::source_location::current());
    Nested await_transform(Routine child, std::source_location place = std::source_location::current());
    // Anything else that knows how to be waited for: a web request, an animation.
    template<class T>
        requires requires(const T& t) { { t.Waiting() } -> std::same_as<Wait>; }
    Suspend await_transform(const T& t, std::source_location place = std::source_location::current())
    {
        return await_transform(t.Waiting(), place);
    }

    static void* operator new(size_t size); // from free lists by size: some routines start nested ones for hours
    static void operator delete(void* at, size_t size);
};

} // namespace engine

// A routine outlives the call that made it, so it takes values. Only the first parameter may be a reference: the object
// whose member function it is. The same test refuses lambdas, whose captures would die before the routine.
namespace engine::detail {
template<class... A> struct RoutineParameters : std::true_type {};
template<class First, class... Rest> struct RoutineParameters<First, Rest...> {
    static constexpr bool value =
        (!std::is_reference_v<First> || kIsObject<First>) && (!std::is_reference_v<Rest> && ...);
};
} // namespace engine::detail
template<class... A> struct std::coroutine_traits<engine::Routine, A...> {
    static_assert(engine::detail::RoutineParameters<A...>::value,
                  "a routine takes its parameters by value, is no lambda, and is a member only of classes derived from Object");
    using promise_type = engine::Routine::promise_type;
};
