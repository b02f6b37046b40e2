// Ref<T>: a weak, checked handle to an Object, or to an interface that an Object implements.
//
// Empty, or its target destroyed: it tests as none, equals none and every other none, and using it throws NoneError.
// Keep a Ref wherever something is remembered across a call that can destroy, a frame or a co_await; plain pointers
// and references are for the statement at hand.
#pragma once
#include <cstddef>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>

namespace engine {

class Object;

// A handle was used that refers to nothing. The guard around hooks and routines ends that one call and logs it.
class NoneError : public std::logic_error {
public:
    explicit NoneError(std::string_view type)
        : std::logic_error("A handle to none was used: Ref<" + std::string(type) + ">. Test the Ref before using it.")
    {
    }
};

namespace detail {
// One number a slot. Even: alive. Odd: destroyed, the memory still valid to the end of the frame.
inline constexpr uint32_t kMaxObjects = 1u << 21;
inline uint32_t g_generation[kMaxObjects]; // zero pages until touched; slot 0 stands for none
uint32_t AcquireSlot();
void ReleaseSlot(uint32_t slot);
void OrderSlots(); // an engine begins: from here on Ids follow each other as in a fresh process

template<class T> constexpr std::string_view CompilerName()
{
    std::string_view name = __PRETTY_FUNCTION__;
    name.remove_prefix(name.find("T = ") + 4);
    return name.substr(0, name.find_first_of(";]"));
}
template<class T> [[noreturn, gnu::noinline, gnu::cold]] void ThrowNone() { throw NoneError(CompilerName<T>()); }
} // namespace detail

template<class T> class Ref {
public:
    using Target = T;

    constexpr Ref() = default;
    constexpr Ref(std::nullptr_t) {}
    Ref(T* object)
    {
        if (!object) return;
        m_pointer = object;
        if constexpr (requires { object->ObjectSlot(); })
            m_slot = object->ObjectSlot();
        else
            m_slot = SlotOfInterface(object);
        m_generation = detail::g_generation[m_slot] & ~1u;
    }
    template<class U>
        requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
    Ref(const Ref<U>& other) : m_pointer(other.m_pointer), m_slot(other.m_slot), m_generation(other.m_generation)
    {
    }

    T* Get() const { return detail::g_generation[m_slot] == m_generation ? m_pointer : nullptr; }
    // Also answers for what was destroyed earlier in this frame, as a delivery under way may need.
    T* GetEvenIfDestroyed() const
    {
        return (detail::g_generation[m_slot] & ~1u) == m_generation ? m_pointer : nullptr;
    }
    T* operator->() const { return &**this; }
    T& operator*() const
    {
        T* object = Get();
        if (!object) [[unlikely]]
            detail::ThrowNone<T>();
        return *object;
    }
    explicit operator bool() const { return Get() != nullptr; }

    // The same target as a more derived class or another interface; none when it is not one.
    template<class U> Ref<U> As() const { return Ref<U>(dynamic_cast<U*>(Get())); }

    // Unique in the process and valid after destruction: for maps, removal from lists, a stable order.
    uint64_t Id() const { return uint64_t(m_generation) << 32 | m_slot; }

    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, std::nullptr_t) { return a.Get() == nullptr; }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

private:
    template<class> friend class Ref;
    static uint32_t SlotOfInterface(const T* object);

    T* m_pointer = nullptr;
    uint32_t m_slot = 0, m_generation = 0;
};

// Compares by identity, so that an entry can be found again after its target was destroyed.
struct SameId {
    template<class A, class B> bool operator()(const A& a, const B& b) const { return a.Id() == b.Id(); }
};
struct HashId {
    template<class T> size_t operator()(const Ref<T>& ref) const { return std::hash<uint64_t>()(ref.Id()); }
};

} // namespace engine
