// The name by which a companion is known everywhere: its kind and its own name.
#pragma once
#include "game/profile/state/flat_value.h"

namespace Krell {

struct SpriteDefines {
    enum class SpriteType : int32_t { None = -1, Durable = 0, Consumable = 1 };
};
ENUM(SpriteDefines::SpriteType, None, Durable, Consumable)

struct SpriteDefinition {
    SpriteDefines::SpriteType Type = SpriteDefines::SpriteType::Durable;
    std::optional<std::string> Name;
    FLAT_RECORD(Type, Name)
    bool operator==(const SpriteDefinition&) const = default;
};

} // namespace Krell
