// Guid: an identifier that nobody else has. Drawn from the game's own source of chance, so that a run can be repeated:
// never a key or a token.
#pragma once
#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

struct Guid {
    std::array<uint8_t, 16> bytes{}; // in the order in which the text shows them

    static Guid New();
    static std::optional<Guid> Parse(std::string_view text); // 8-4-4-4-12 digits, in any case
    std::string ToText() const;                              // in lower case
    int32_t Hash() const;
    auto operator<=>(const Guid&) const = default;
};

} // namespace engine
