// QXCRC32: the hash behind the identifiers of pages, localised strings, settings and saved properties. The register is
// not inverted at the end, so the standard CRC-32 is its complement.
#pragma once
#include "engine/base/bytes.h"
#include <string_view>

namespace Ostrel {

class QXCRC32 {
public:
    static constexpr uint32_t Polynomial = 0xEDB88320, CRCSeed = 0xFFFFFFFF, TableSize = 256;
    enum class Case { Upper, Lower, AsIs }; // mapped alike on every device before hashing

    // Only the low byte of each UTF-16 unit counts. No text gives 0.
    static uint32_t Generate(std::string_view text, Case mapping = Case::Upper);
    static uint32_t Generate(engine::ByteView bytes);
    // The same bits as a signed number.
    static int32_t GenerateInt(std::string_view text, Case mapping = Case::Upper)
    {
        return int32_t(Generate(text, mapping));
    }
};

} // namespace Ostrel
