// Marks for FIELD_MARK that tell an authoring tool how to show a field. Nothing reads them while the game runs.
#pragma once
#include "game/namespaces.h"

namespace Krell {

inline constexpr std::string_view ReadOnlyAttribute = "ReadOnly";                   // shown, not edited
inline constexpr std::string_view ResourceReferenceAttribute = "ResourceReference"; // a resource, chosen by its name

namespace detail {
template<class E> std::string_view EnumMark(std::string_view mark)
{
    static const std::string text = std::string(mark) + ":" + std::string(EnumOf<E>().Name());
    return text;
}
} // namespace detail

// An integer or BitFlags32 edited as a mask of the enumeration's values.
template<DescribedEnum E> std::string_view BitMaskAttribute() { return detail::EnumMark<E>("BitMask"); }
// The same, as a set of its members by index.
template<DescribedEnum E> std::string_view BitMaskNonFlagsAttribute() { return detail::EnumMark<E>("BitMaskNonFlags"); }
inline constexpr std::string_view HashEnumAttribute = "HashEnum"; // an enumeration whose values are hashes

} // namespace Krell
