// The name by which a companion is known everywhere: its kind and its own name.
#pragma once
#include "game/profile/state/flat_value.h"

namespace Krell {

struct SpriteDefines {
    enum class SpriteType : int32_t { None = -1, Durable = 0, Consumable = 1 }; // Consumable: used up by one run
    static constexpr int MaxLoadedSprites = 3;                                  // places beside a runner
};
ENUM(SpriteDefines::SpriteType, None, Durable, Consumable)

struct SpriteDefinition {
    SpriteDefines::SpriteType Type = SpriteDefines::SpriteType::Durable;
    std::optional<std::string> Name;
    FLAT_RECORD(Type, Name)
    bool operator==(const SpriteDefinition&) const = default;

    static SpriteDefinition Create(SpriteDefines::SpriteType type, std::string name) { return {type, std::move(name)}; }
    static SpriteDefinition CreateEmpty() { return {SpriteDefines::SpriteType::None, ""}; }
    void Reset() { *this = CreateEmpty(); }
    bool IsValid() const { return Type != SpriteDefines::SpriteType::None; }
};

} // namespace Krell

template<> struct std::hash<Krell::SpriteDefinition> {
    size_t operator()(const Krell::SpriteDefinition& sprite) const
    {
        return (17 * 23 + size_t(int64_t(sprite.Type))) * 23 + std::hash<std::string_view>()(sprite.Name.value_or(""));
    }
};
