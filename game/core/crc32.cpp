#include "game/core/crc32.h"
#include "engine/base/text.h"

namespace Ostrel {

uint32_t QXCRC32::GenerateUnicode(std::string_view text, Case mapping)
{
    std::string mapped(text);
    if (mapping == Case::Upper) mapped = engine::ToUpper(text);
    if (mapping == Case::Lower) mapped = engine::ToLower(text);
    uint32_t hash = CRCSeed;
    for (char16_t unit : engine::ToUtf16(mapped)) hash = Add(hash, unit);
    return hash;
}

} // namespace Ostrel
