// Session<T>: static state that is made on first use and reset when the engine shuts down, newest first. For every
// instance pointer, static list and cached identifier: a second engine in the same process starts as in a fresh one.
//
//     static Session<std::vector<Ref<Door>>> s_doors;
//     static Session<int> s_next([] { return 1; });
//     s_doors->push_back(door);
#pragma once
#include <new>
#include <stdexcept>
#include <utility>

namespace engine {

class SessionBase {
public:
    static void ResetAll()
    {
        while (SessionBase* state = s_first) {
            s_first = state->m_next;
            state->m_next = nullptr;
            state->Destroy();
        }
    }

protected:
    constexpr SessionBase() = default;
    SessionBase(const SessionBase&) = delete; // s_a = s_b = none would tie the list into a knot
    ~SessionBase() = default;
    virtual void Destroy() = 0;
    [[noreturn]] static void Refuse()
    {
        throw std::logic_error(
            "A Session is used by what is destroyed with it. Keep that in a Session of its own, made "
            "later: it ends earlier.");
    }
    void Enlist()
    {
        m_next = s_first;
        s_first = this;
    }

private:
    SessionBase* m_next = nullptr;
    static inline constinit SessionBase* s_first = nullptr;
};

template<class T> class Session final : SessionBase {
public:
    constexpr Session() : m_make([] { return T(); }) {}
    constexpr explicit Session(T (*make)()) : m_make(make) {}
    constexpr ~Session() {}
    T& operator*()
    {
        if (!m_made) [[unlikely]]
            Make();
        return m_value;
    }
    T* operator->() { return &**this; }
    bool IsMade() const { return m_made; } // asked without making it
    Session& operator=(T value)
    {
        **this = std::move(value);
        return *this;
    }

private:
    void Make()
    {
        if (m_ending) Refuse();
        new (&m_value) T(m_make());
        m_made = true;
        Enlist();
    }
    void Destroy() override
    {
        m_made = false;
        m_ending = true;
        m_value.~T();
        m_ending = false;
    }

    T (*m_make)();
    bool m_made = false, m_ending = false;
    union {
        T m_value;
    };
};

} // namespace engine
