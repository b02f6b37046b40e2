// Colours as they are written in content: not premultiplied, 0 to 1.
#pragma once
#include <cstdint>
#include <optional>
#include <string_view>

namespace engine {

// Components are not held to 0 to 1: sums and products may leave that range until they become a
// Colour32.
struct Colour {
    float r = 1, g = 1, b = 1, a = 1;
    constexpr Colour() = default;
    constexpr Colour(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}
    constexpr bool operator==(const Colour&) const = default;
    constexpr Colour operator*(Colour o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr Colour operator*(float f) const { return {r * f, g * f, b * f, a * f}; }
    constexpr Colour operator+(Colour o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
    static std::optional<Colour> Parse(std::string_view text); // "#rrggbb", "#rrggbbaa"
};
// A t outside 0 to 1 gives one of the ends, so the result never goes beyond a or b.
constexpr Colour Lerp(Colour a, Colour b, float t)
{
    t = t < 0 ? 0 : t > 1 ? 1 : t;
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}

struct Colour32 {
    uint8_t r = 255, g = 255, b = 255, a = 255;
    constexpr Colour32() = default;
    constexpr Colour32(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255) : r(r), g(g), b(b), a(a) {}
    constexpr Colour32(Colour c) : r(Byte(c.r)), g(Byte(c.g)), b(Byte(c.b)), a(Byte(c.a)) {}
    constexpr operator Colour() const { return {r / 255.f, g / 255.f, b / 255.f, a / 255.f}; }
    constexpr bool operator==(const Colour32&) const = default;

private:
    // Adding a half rounds to the nearest step: 0.5 gives 127.5 + 0.5 = 128. Without it the cast
    // would cut downwards, and a byte turned into a Colour and back could come out one lower.
    // Values outside the range are caught first, as they would not fit the cast.
    static constexpr uint8_t Byte(float f) { return f <= 0 ? 0 : f >= 1 ? 255 : uint8_t(f * 255 + 0.5f); }
};

} // namespace engine
