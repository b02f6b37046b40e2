// Callback: a function to be called back that can be found again by value, which std::function can't.
//
//     Callback<int> onHit(this, &Door::OnHit);     // equal to every other callback of this door and this function
//     Callback<int> onMiss(&LogMiss);              // a free function
//     Callback<int> once([count](int n) { ... });  // equal to its copies alone: keep one to remove it by
//     Callback<int> named(kCounter, [](int) {});   // equal to every other callback under this number
//
// The callback doesn't keep its object alive. Once that is destroyed, calling does nothing.
#pragma once
#include "engine/reflect/object.h"
#include <array>
#include <bit>
#include <concepts>
#include <functional>
#include <memory>

namespace engine {

template<class... A> class Callback {
    using Function = std::function<void(A...)>;

public:
    Callback() = default; // none: tests as false, must not be called
    Callback(std::nullptr_t) {}
    Callback(void (*function)(A...)) : m_call(function ? &CallFree : nullptr), m_code{uintptr_t(function)} {}

    template<class T, class R, class C> Callback(T* target, R (C::*method)(A...)) { Bind<C>(target, method); }
    template<class T, class R, class C> Callback(T* target, R (C::*method)(A...) const) { Bind<C>(target, method); }

    template<class F>
    requires(std::is_class_v<F>&& std::invocable<F&, A...> && !std::is_base_of_v<Callback, F>) Callback(F function)
        : m_call(&CallShared), m_function(std::make_shared<Function>(std::move(function)))
    {
        m_code[0] = uintptr_t(m_function.get());
    }
    Callback(uint64_t identity, Function function)
        : m_call(&CallShared), m_code{identity, 1}, m_function(std::make_shared<Function>(std::move(function)))
    {}

    void operator()(A... arguments) const { m_call(*this, arguments...); }
    explicit operator bool() const { return m_call; }
    friend bool operator==(const Callback& a, const Callback& b)
    {
        return a.m_call == b.m_call && a.m_code == b.m_code && a.m_target.Id() == b.m_target.Id();
    }

    const Ref<const Object>& Target() const { return m_target; } // none unless made of an object and its function
    uintptr_t Code() const { return m_code[0]; }                 // tells functions apart, for messages

private:
    template<class C, class M> void Bind(const C* target, M method)
    {
        static_assert(sizeof method == sizeof m_code);
        m_call = [](const Callback& self, A... arguments) {
            if (self.m_target)
                (const_cast<C*>(static_cast<const C*>(self.m_self))->*std::bit_cast<M>(self.m_code))(arguments...);
        };
        m_code = std::bit_cast<Words>(method);
        m_self = target;
        auto* object = dynamic_cast<const Object*>(target);
        if (target && !object)
            throw std::invalid_argument("A Callback needs an Object as its target: derive the class from it.");
        m_target = object;
    }
    static void CallFree(const Callback& self, A... arguments)
    {
        reinterpret_cast<void (*)(A...)>(self.m_code[0])(arguments...);
    }
    static void CallShared(const Callback& self, A... arguments) { (*self.m_function)(arguments...); }

    using Words = std::array<uintptr_t, 2>;
    void (*m_call)(const Callback&, A...) = nullptr;
    Words m_code{};               // which function: its address, or the number under which it is known
    const void* m_self = nullptr; // the target as the class that has the function
    Ref<const Object> m_target;
    std::shared_ptr<Function> m_function;
};

} // namespace engine
