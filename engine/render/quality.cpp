#include "engine/render/quality.h"
#include "engine/app/session.h"
#include <algorithm>

namespace engine::Quality {

static Session<std::vector<std::string>> s_levels([] { return std::vector<std::string>{"Low", "Medium", "High"}; });
static Session<std::string> s_current([] { return Levels().back(); });

const std::vector<std::string>& Levels() { return *s_levels; }
void SetLevels(std::vector<std::string> names)
{
    s_levels = std::move(names);
    s_current = Levels().back();
}
const std::string& Current() { return *s_current; }
bool Select(std::string_view name)
{
    if (std::find(Levels().begin(), Levels().end(), name) == Levels().end()) return false;
    s_current = std::string(name);
    return true;
}

} // namespace engine::Quality
