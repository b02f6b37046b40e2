#include "engine/driver/members.h"
#include "engine/base/number.h"

namespace engine {

// --- objects ---------------------------------------------------------------------------------------------------------

static Ref<SceneObject> FindBelow(SceneObject& object, std::string_view first, std::string_view rest, bool inactiveToo)
{
    if (!inactiveToo && !object.IsActive()) return nullptr;
    if (object.Name() == first) {
        auto found = rest.empty() ? Ref<SceneObject>(&object) : object.FindChild(rest);
        if (found && (inactiveToo || found->IsActive())) return found;
    }
    for (auto& child : object.Children())
        if (auto found = FindBelow(*child, first, rest, inactiveToo)) return found;
    return nullptr;
}

Ref<SceneObject> FindObjectByPath(std::string_view path)
{
    if (path.starts_with('/')) path.remove_prefix(1);
    auto slash = std::min(path.find('/'), path.size());
    auto rest = path.substr(std::min(slash + 1, path.size()));
    for (bool inactiveToo : {false, true})
        for (auto& scene : Scenes::All())
            for (auto& root : scene->Roots())
                if (auto found = FindBelow(*root, path.substr(0, slash), rest, inactiveToo)) return found;
    return nullptr;
}

static Ref<Component> FindComponent(SceneObject& object, std::string_view type)
{
    int number = 1;
    if (auto mark = type.find('#'); mark != type.npos) {
        number = Parse<int32_t>(type.substr(mark + 1)).value_or(0);
        type = type.substr(0, mark);
    }
    auto* wanted = Types::Find(type);
    if (!wanted) throw CommandError("There is no type " + std::string(type));
    for (auto& component : object.Components())
        if (component->GetType().Is(*wanted) && --number == 0) return component.get();
    std::string has;
    for (auto& component : object.Components()) has += " " + std::string(component->GetType().Name());
    throw CommandError(object.Path() + " has no " + std::string(type) + ". It has:" + has);
}

// --- members ---------------------------------------------------------------------------------------------------------

static Value ReadOf(Object& object, std::string_view name)
{
    auto& type = object.GetType();
    if (auto* field = type.FindField(name)) return field->Get(object);
    auto* method = type.FindMethod(name, 0);
    if (method && method->result) {
        Value result;
        method->Call(object, {}, &result);
        return result;
    }
    std::string has;
    for (auto* field : type.Fields()) has += " " + std::string(field->name);
    throw CommandError(std::string(type.Name()) + " has no member \"" + std::string(name) + "\". It has:" + has);
}

static const void* ElementOf(const ValueType& type, const void* at, std::string_view name, const ValueType*& element)
{
    if (type.kind == Kind::Record) {
        if (auto* field = type.target()->FindField(name); field && field->IsStored()) {
            element = field->type;
            return field->At(at);
        }
    } else if (type.kind == Kind::List || type.kind == Kind::Array || type.kind == Kind::Optional) {
        auto index = Parse<int32_t>(name);
        element = type.element();
        if (index && *index >= 0 && size_t(*index) < type.count(at)) return type.at(const_cast<void*>(at), *index);
    } else if (type.kind == Kind::Map) {
        struct Context {
            const ValueType& type;
            std::string_view wanted;
            const void* found;
        } context{type, name, nullptr};
        element = type.element();
        type.forEach(at, &context, [](void* c, const void* key, void* value) {
            auto& context = *static_cast<Context*>(c);
            Json shown = Show(*context.type.key(), key);
            if ((shown.is_string() ? shown.get<std::string>() : shown.dump()) == context.wanted) context.found = value;
        });
        if (context.found) return context.found;
    }
    throw CommandError("There is no \"" + std::string(name) + "\" in " + Show(type, at).dump().substr(0, 500));
}

static Json Follow(Object& object, std::string_view members)
{
    Value value(&object);
    const ValueType* type = value.Type();
    const void* at = value.Data();
    while (!members.empty()) {
        auto dot = std::min(members.find('.'), members.size());
        auto name = members.substr(0, dot);
        members.remove_prefix(std::min(dot + 1, members.size()));
        if (!type) throw CommandError("There is none to read \"" + std::string(name) + "\" from.");
        if (type->getObject) {
            Object* next = type->getObject(at);
            if (!next) throw CommandError("There is none to read \"" + std::string(name) + "\" from.");
            value = ReadOf(*next, name);
            type = value.Type();
            at = value.Data();
        } else
            at = ElementOf(*type, at, name, type);
    }
    return type ? Show(*type, at) : Json();
}

// "Full.Type.Name.member": the longest beginning that is a type or something that the game knows by name.
static Json ReadFromType(Driver& driver, std::string_view path)
{
    for (auto dot = path.rfind('.'); dot != path.npos && dot > 0; dot = path.rfind('.', dot - 1)) {
        auto name = path.substr(0, dot), members = path.substr(dot + 1);
        if (driver.findMore)
            if (auto* object = driver.findMore(name)) return Follow(*object, members);
        auto* type = Types::Find(name);
        if (!type) continue;
        for (bool inactiveToo : {false, true})
            for (auto& component : Objects::FindAll<Component>(inactiveToo))
                if (component->GetType().Is(*type)) return Follow(*component, members);
        throw CommandError("Nobody in the scenes is a " + std::string(name));
    }
    throw CommandError("Nothing is called " + std::string(path));
}

Json ReadMember(Driver& driver, std::string_view path)
{
    driver.GetEngine();
    if (auto colon = path.find(':'); colon != path.npos) {
        auto object = FindObjectByPath(path.substr(0, colon));
        if (!object) throw CommandError("There is no object " + std::string(path.substr(0, colon)));
        auto rest = path.substr(colon + 1);
        auto dot = std::min(rest.find('.'), rest.size());
        while (dot < rest.size() && !Types::Find(rest.substr(0, std::min(dot, rest.find('#')))))
            dot = std::min(rest.find('.', dot + 1), rest.size());
        return Follow(*FindComponent(*object, rest.substr(0, dot)), rest.substr(std::min(dot + 1, rest.size())));
    }
    for (auto dot = path.rfind('.'); dot != path.npos && dot > 0; dot = path.rfind('.', dot - 1))
        if (auto object = FindObjectByPath(path.substr(0, dot))) return Follow(*object, path.substr(dot + 1));
    return ReadFromType(driver, path);
}

} // namespace engine
