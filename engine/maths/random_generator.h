// A small seeded source of numbers. Two with one seed give the same numbers on every machine.
#pragma once
#include <cstdint>

namespace engine {

class RandomGenerator {
public:
    explicit RandomGenerator(uint64_t seed = 1) : m_state(seed) {}

    uint64_t Next()
    {
        uint64_t z = m_state += 0x9e3779b97f4a7c15u;
        z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9u;
        z = (z ^ (z >> 27)) * 0x94d049bb133111ebu;
        return z ^ (z >> 31);
    }
    // Uniform; the maximum is excluded. Works over the whole 32-bit range; an empty range gives the minimum.
    int32_t Int(int32_t min, int32_t maxExcluded)
    {
        if (maxExcluded <= min) return min;
        uint64_t range = uint64_t(int64_t(maxExcluded) - min);
        return int32_t(min + int64_t(((Next() >> 32) * range) >> 32));
    }
    // Uniform; both ends can come.
    float Float(float min, float max) { return float(min + (double(max) - min) * (double(Next() >> 40) / 0xffffff)); }

    uint64_t State() const { return m_state; } // a cheap checksum of everything drawn so far
    void SetState(uint64_t state) { m_state = state; }

private:
    uint64_t m_state;
};

} // namespace engine
