// Curve: a designer's function of time, cubic between its keys.
//
// A Curve is a handle: copies share their keys, so that a value written through one is seen by everybody who holds the
// curve. One without keys tests as none and reads as 0 everywhere.
#pragma once
#include <cstdint>
#include <limits>
#include <memory>
#include <span>
#include <vector>

namespace engine {

class Curve {
public:
    static constexpr float kStraight =
        std::numeric_limits<float>::quiet_NaN(); // the slope of the line between two keys

    struct Key {
        float time = 0, value = 0;
        float inSlope = kStraight, outSlope = kStraight; // on arriving at the key and on leaving it
    };
    enum class End : uint8_t {
        Clamp,  // holds the value of the outermost key
        Repeat, // starts again
        Extend, // goes on in a straight line, with the slope it has inside at the outermost key
    };

    Curve() = default;
    // Keys that are out of order are sorted by time.
    explicit Curve(std::vector<Key> keys, End before = End::Clamp, End after = End::Clamp);

    explicit operator bool() const { return m_data && !m_data->keys.empty(); }
    float Evaluate(float time) const;

    std::span<const Key> Keys() const { return m_data ? std::span<const Key>(m_data->keys) : std::span<const Key>(); }
    float EndTime() const { return *this ? m_data->keys.back().time : 0; } // of the last key: the length of most moves
    End Before() const { return m_data ? m_data->before : End::Clamp; }
    End After() const { return m_data ? m_data->after : End::Clamp; }
    void SetValue(size_t key, float value); // std::out_of_range when there is no such key

    friend bool operator==(const Curve& a, const Curve& b); // the same keys and ends

private:
    struct Data {
        std::vector<Key> keys;
        End before, after;
    };
    std::shared_ptr<Data> m_data;
};

} // namespace engine
