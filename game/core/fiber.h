// Fiber: a routine that its owner steps by hand, apart from the engine's scheduler.
//
//     GeneratedFiber Blink(Ref<Lamp> lamp)          // parameters by value, as for Routine
//     {
//         lamp->On();
//         co_yield 0.5f;                            // what it waits for is up to whoever steps it
//         lamp->Off();
//     }
//
// IFiber is the interface; a class can implement it without a coroutine.
#pragma once
#include "game/namespaces.h"

namespace Ostrel {

class IFiber {
public:
    virtual ~IFiber() = default;
    virtual bool MoveNext() = 0;              // runs to the next yield; false when it has ended
    virtual const Value& Current() const = 0; // what was yielded last; none for nothing
    virtual void Reset() { throw std::logic_error("A fiber runs once: make a new one."); }
};

class GeneratedFiber : public IFiber {
public:
    struct promise_type {
        Value current;
        std::exception_ptr failure;
        GeneratedFiber get_return_object() { return GeneratedFiber(Handle::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        template<class T> std::suspend_always yield_value(T value)
        {
            current = Value(value);
            return {};
        }
        void return_void() {}
        void unhandled_exception() { failure = std::current_exception(); }
    };
    using Handle = std::coroutine_handle<promise_type>;

    GeneratedFiber(GeneratedFiber&& other) noexcept : m_handle(std::exchange(other.m_handle, {})) {}
    ~GeneratedFiber() override
    {
        if (m_handle) m_handle.destroy();
    }
    bool MoveNext() override
    {
        if (m_handle.done()) return false;
        m_handle.resume();
        if (auto failure = std::exchange(m_handle.promise().failure, nullptr)) std::rethrow_exception(failure);
        return !m_handle.done();
    }
    const Value& Current() const override { return m_handle.promise().current; }

private:
    explicit GeneratedFiber(Handle handle) : m_handle(handle) {}
    Handle m_handle;
};

// Steps it once a frame on the engine's scheduler, whatever it yields.
inline Routine StepEachFrame(std::shared_ptr<IFiber> fiber)
{
    while (fiber->MoveNext()) co_await NextFrame();
}

} // namespace Ostrel
