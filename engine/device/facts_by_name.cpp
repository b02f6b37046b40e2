#include "engine/device/facts_by_name.h"
#include "engine/json/json.h"
#include "engine/reflect/declare.h"
#include <nlohmann/json.hpp>

namespace engine {

RECORD(DeviceFacts, model, platform, operatingSystem, memoryMegabytes, shaderLevel, processors, graphicsVersion,
       language, region, screenWidth, screenHeight, orientation, hasKeyboard, dpi, safeTop, safeBottom, safeLeft,
       safeRight, packageId, version, buildNumber)

void SetFact(DeviceFacts& facts, const std::string& name, const std::string& value)
{
    auto& type = TypeOf<DeviceFacts>();
    auto* field = type.FindField(name);
    if (!field) {
        std::string known;
        for (auto* other : type.Fields()) known += " " + std::string(other->name);
        throw std::invalid_argument("A device has no \"" + name + "\". It has:" + known);
    }
    // A version such as 1.5 is a text although it looks like a number.
    Json json = field->type->kind == Kind::Text ? Json(value) : ParseJson(value).value_or(value);
    std::string reason;
    if (!FromJsonText(Json{{name, json}}.dump(-1, ' ', false, Json::error_handler_t::replace), facts, &reason))
        throw std::invalid_argument("A device can't have that " + reason);
}

} // namespace engine
