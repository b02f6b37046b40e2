#include "engine/render/quality.h"
#include "engine/app/session.h"
#include <algorithm>

namespace engine::Quality {

const std::vector<std::string>& Levels()
{
    static const std::vector<std::string> levels{"MobileLo", "MobileMed", "MobileHi"};
    return levels;
}
static Session<std::string> s_current([] { return Levels().back(); });
const std::string& Current() { return *s_current; }
bool Select(std::string_view name)
{
    if (std::find(Levels().begin(), Levels().end(), name) == Levels().end()) return false;
    s_current = std::string(name);
    return true;
}

} // namespace engine::Quality
