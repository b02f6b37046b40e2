// Connection: what ties a listener to what it listens to. Owning: once it is cut or destroyed, no call comes any more.
#pragma once
#include <functional>
#include <utility>

namespace engine {

class [[nodiscard]] Connection {
public:
    Connection() = default;
    explicit Connection(std::function<void()> cut) : m_cut(std::move(cut)) {}
    Connection(Connection&& other) noexcept : m_cut(std::exchange(other.m_cut, nullptr)) {}
    Connection& operator=(Connection&& other) noexcept
    {
        Cut();
        m_cut = std::exchange(other.m_cut, nullptr);
        return *this;
    }
    ~Connection() { Cut(); }

    void Cut()
    {
        if (auto cut = std::exchange(m_cut, nullptr)) cut();
    }
    // The listener stays for as long as there is somebody to listen to.
    void Keep() { m_cut = nullptr; }
    explicit operator bool() const { return bool(m_cut); }

private:
    std::function<void()> m_cut;
};

} // namespace engine
