#pragma once
#include "engine/base/text.h"
#include <stdexcept>

namespace Krell {

// The fields of a plug-in's message, each on a line of its own. A message that lacks some ends here: the bridge tells
// the log.
inline std::vector<std::string> MessageLines(const std::string& message, size_t count)
{
    auto lines = Split(message, "\n");
    if (lines.size() < count)
        throw std::invalid_argument("It has " + ToText(lines.size()) + " lines, not " + ToText(count));
    return {lines.begin(), lines.end()};
}

} // namespace Krell
