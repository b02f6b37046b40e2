#pragma once
#include <string>
#include <string_view>

namespace Krell::UrlUtils {

// An address as a download takes it: what may not stand in an address is escaped. When it holds both a blank and a "+",
// each "+" in its path was meant as one and becomes %2B. What is no absolute address comes back unchanged.
std::string GetEscaped(std::string_view url);

} // namespace Krell::UrlUtils
