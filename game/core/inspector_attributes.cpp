#include "game/core/inspector_attributes.h"
#include "engine/json/json.h"
#include <nlohmann/json.hpp>
#include <set>

namespace Ostrel {

std::string_view InspectorAttribute::Mark() const
{
    static std::set<std::string> marks; // of declarations: there are never more
    return *marks.insert(ToText()).first;
}

std::string InspectorConditionalAttribute::ToText(std::string_view name) const
{
    std::string text = std::string(name) + "(";
    for (auto& [field, value] : ConditionalFields) {
        if (text.back() != '(') text += ", ";
        text += field + "=" + (value.IsNone() ? "null" : WriteJson(*value.Type(), value.Data()).dump());
    }
    return text + ")";
}

} // namespace Ostrel
