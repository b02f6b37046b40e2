// TemplateGroups: the lists that track sections come in. A group's name is also the resource name of its list:
// "Track/Main".
#pragma once
#include "game/namespaces.h"

namespace Velox::Templates {
REFLECTED_NAMESPACE("Velox.Templates")

struct TemplateGroups {
    enum class Group {
        Main,
        Boss,
        Grapnel,
        Rails,
        Junctions,
        OssikEvent,
        WrennaEvent,
        KorvoEvent,
        LiraEvent,
        BrundEvent
    };

    static const std::vector<std::string>& GroupNames(); // by value
    static const std::string& GetNameForGroup(Group group) { return GroupNames().at(size_t(group)); }
    // In any letter case. False and Main for an unknown name.
    static bool TryGetGroupForParameter(std::string_view parameter, Group& group);
};
ENUM(TemplateGroups::Group, Main, Boss, Grapnel, Rails, Junctions, OssikEvent, WrennaEvent, KorvoEvent, LiraEvent,
     BrundEvent)

} // namespace Velox::Templates

namespace Krell {
using Velox::Templates::TemplateGroups;
}
