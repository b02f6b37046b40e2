#include "game/track/template_groups.h"
#include "engine/base/text.h"

namespace Velox::Templates {

const std::vector<std::string>& TemplateGroups::GroupNames()
{
    static const auto names = [] {
        std::vector<std::string> names;
        for (auto& member : EnumOf<Group>().Members()) names.emplace_back(member.name);
        return names;
    }();
    return names;
}

bool TemplateGroups::TryGetGroupForParameter(std::string_view parameter, Group& group)
{
    auto& names = GroupNames();
    auto found =
        std::find_if(names.begin(), names.end(), [&](auto& name) { return EqualIgnoringCase(name, parameter); });
    group = found == names.end() ? Group::Main : Group(found - names.begin());
    return found != names.end();
}

} // namespace Velox::Templates
