#include "engine/json/show.h"
#include "engine/objects/describe.h"
#include <nlohmann/json.hpp>

namespace engine {

static Json ShowFields(const TypeInfo& type, const void* record)
{
    Json json = Json::object();
    for (auto* field : type.Fields())
        if (field->IsStored()) json[std::string(field->name)] = Show(*field->type, field->At(record));
    return json;
}

Json Show(const ValueType& type, const void* value)
{
    void* place = const_cast<void*>(value);
    switch (type.kind) {
    case Kind::Enumeration: {
        auto* names = type.enumInfo();
        int64_t number = WriteJson(type, value).get<int64_t>();
        auto* member = names ? names->Find(number) : nullptr;
        return member ? Json(std::string(member->name)) : Json(number);
    }
    case Kind::Reference: {
        auto* object = type.getObject(value);
        return object ? Json(DescribeObject(object)) : Json();
    }
    case Kind::Record: return ShowFields(*type.target(), value);
    case Kind::Optional: return type.count(value) ? Show(*type.element(), type.at(place, 0)) : Json();
    case Kind::List:
    case Kind::Array: {
        Json list = Json::array();
        for (size_t i = 0; i < type.count(value); ++i) list.push_back(Show(*type.element(), type.at(place, i)));
        return list;
    }
    case Kind::Map: {
        std::pair<const ValueType&, Json> context{type, Json::object()};
        type.forEach(value, &context, [](void* c, const void* key, void* element) {
            auto& [type, json] = *static_cast<decltype(context)*>(c);
            Json name = Show(*type.key(), key);
            json[name.is_string() ? name.get<std::string>() : name.dump()] = Show(*type.element(), element);
        });
        return context.second;
    }
    case Kind::Pointer: return std::string(type.name); // an address would differ from run to run
    default: return WriteJson(type, value);
    }
}

std::string Show(const Value& value)
{
    if (value.IsNone()) return "none";
    return Show(*value.Type(), value.Data()).dump(-1, ' ', false, Json::error_handler_t::replace);
}

} // namespace engine
