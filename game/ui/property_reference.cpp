#include "game/ui/property_reference.h"
#include "engine/base/date_time.h"
#include "engine/content/resources.h"
#include "game/core/output.h"
#include "game/util/convert_value.h"
#include <nlohmann/json.hpp>

namespace Krell {

namespace {

const JsonForm s_form(&ValueTypeOf<PropertyReference>(), &PropertyReference::Read, &PropertyReference::Write);

std::string TypeName(const ValueType& type)
{
    if (type.kind == Kind::Text) return "text";
    if (type.target) return std::string(type.target()->Name());
    return std::string(type.name);
}

// Whether a handle of that type may hold the value's object.
bool TakesObject(const ValueType& type, const Value& value)
{
    if (!type.setObject || (!value.IsNone() && !value.Type()->getObject)) return false;
    alignas(std::max_align_t) char room[sizeof(Ref<Object>) + sizeof(Asset<AssetObject>)];
    type.construct(room);
    bool fits = type.setObject(room, value.AsObject());
    type.destroy(room);
    return fits;
}

template<class T> bool ParseInto(Value& value)
{
    auto parsed = Parse<T>(*value.As<std::string>());
    if (parsed) value = *parsed;
    return parsed.has_value();
}

Value DefaultOf(const ValueType& type)
{
    std::vector<std::max_align_t> room(type.size / sizeof(std::max_align_t) + 1);
    type.construct(room.data());
    Value value(type, room.data());
    type.destroy(room.data());
    return value;
}

int32_t RoundToInt(float number)
{
    float rounded = std::nearbyint(number);
    return rounded >= -0x1p31f && rounded < 0x1p31f ? int32_t(rounded) : INT32_MIN; // as for infinite ones
}

} // namespace

// --- values ----------------------------------------------------------------------------------------------------------

std::string ToText(const Value& value)
{
    if (value.IsNone()) return "null";
    auto& type = *value.Type();
    switch (type.kind) {
    case Kind::Text: return *value.As<std::string>();
    case Kind::Bool: return engine::ToText(*value.As<bool>());
    case Kind::Float:
        return type.size == sizeof(float) ? engine::ToText(*value.As<float>()) : engine::ToText(*value.As<double>());
    case Kind::Integer:
        return type.isSigned ? engine::ToText(LoadInteger(type, value.Data()))
                             : engine::ToText(uint64_t(LoadInteger(type, value.Data())));
    case Kind::Enumeration:
        if (auto* members = type.enumInfo()) return members->ToText(LoadInteger(type, value.Data()));
        return engine::ToText(LoadInteger(type, value.Data()));
    case Kind::Reference:
    case Kind::Asset: {
        auto* object = value.AsObject();
        if (auto* asset = dynamic_cast<AssetObject*>(object)) return asset->Name();
        if (auto* scene = dynamic_cast<SceneObject*>(object)) return scene->Name();
        return object ? std::string(object->GetType().Name()) : "null";
    }
    default: break;
    }
    if (auto* date = value.As<DateTime>()) return date->ToText();
    return WriteJson(type, value.Data()).dump();
}

int64_t ToInt64(const Value& value)
{
    if (value.IsNone()) return 0;
    auto& type = *value.Type();
    switch (type.kind) {
    case Kind::Bool: return *value.As<bool>();
    case Kind::Integer:
    case Kind::Enumeration: return LoadInteger(type, value.Data());
    case Kind::Text: return Parse<int64_t>(*value.As<std::string>()).value_or(0);
    case Kind::Float: {
        double number = std::nearbyint(type.size == sizeof(float) ? *value.As<float>() : *value.As<double>());
        return number >= -0x1p63 && number < 0x1p63 ? int64_t(number) : 0;
    }
    default: return 0;
    }
}

bool PropertyReference::Convert(Value& value, const ValueType& to)
{
    if (value.Type() == &to || TakesObject(to, value)) return true;
    if (to.kind == Kind::Text) {
        value = ToText(value);
        return true;
    }
    if (value.IsNone()) return false;
    bool fromText = value.Type()->kind == Kind::Text;
    if (&to == &ValueTypeOf<int32_t>()) {
        if (auto* number = value.As<float>()) {
            value = RoundToInt(*number);
            return true;
        }
        return fromText && ParseInto<int32_t>(value);
    }
    return &to == &ValueTypeOf<float>() && fromText && ParseInto<float>(value);
}

bool PropertyReference::Convert(const ValueType& from, const ValueType& to)
{
    return &from == &to || to.kind == Kind::Text || (from.target && to.target && from.target()->Is(*to.target()));
}

// --- the member ------------------------------------------------------------------------------------------------------

void PropertyReference::Set(Object* target, std::string name)
{
    m_target = target;
    m_name = std::move(name);
    Reset();
}

Ref<SceneObject> PropertyReference::TargetObject() const
{
    if (auto* component = dynamic_cast<Component*>(m_target.Get())) return &component->Owner();
    return m_target.As<SceneObject>();
}

bool PropertyReference::IsEnabled() const
{
    auto* component = dynamic_cast<Component*>(m_target.Get());
    return component ? component->IsEnabled() : bool(m_target);
}

void PropertyReference::FindMember() const
{
    m_field = m_target->GetType().FindField(m_name);
    m_kind = m_field ? MemberKind::Field : m_name == "active" ? MemberKind::Active : MemberKind::Missing;
}

bool PropertyReference::Resolve() const
{
    if (!IsValid()) return false;
    if (m_kind == MemberKind::Unknown) {
        FindMember();
        if (m_kind == MemberKind::Missing) QXOutput::LogError(Problem(), m_target.Get());
    }
    return m_kind != MemberKind::Missing;
}

std::string PropertyReference::Problem() const
{
    if (!IsValid()) return "";
    FindMember();
    if (m_kind != MemberKind::Missing) return "";
    std::string known;
    for (auto* field : m_target->GetType().Fields()) known += (known.empty() ? "" : ", ") + std::string(field->name);
    auto object = TargetObject();
    return "Nothing can be bound to \"" + m_name + "\" of " + std::string(m_target->GetType().Name()) +
           (object ? " on \"" + object->Path() + "\"" : "") + " (it has: " + known + ")";
}

const ValueType* PropertyReference::GetPropertyType() const
{
    if (!Resolve()) return nullptr;
    if (m_kind == MemberKind::Active) return &ValueTypeOf<bool>();
    auto* type = m_field->type;
    return type && type->kind == Kind::Optional ? type->element() : type;
}

Value PropertyReference::Get() const
{
    if (!Resolve()) return {};
    if (m_kind == MemberKind::Active) return TargetObject() && TargetObject()->IsActiveSelf();
    try {
        if (m_field->type->kind != Kind::Optional) return m_field->Get(*m_target);
        Value value = m_field->Get(*m_target);
        if (value.IsNone()) return {};
        auto& type = *value.Type();
        return type.count(value.Data()) ? Value(*type.element(), type.at(const_cast<void*>(value.Data()), 0)) : Value();
    } catch (const std::exception&) {
        return {}; // a screen's getter may lack what it reads from: the widget shows nothing then
    }
}

bool PropertyReference::StillHolds(const Value& value) const
{
    if (value.IsNone() || !Resolve() || m_kind != MemberKind::Field || !m_field->IsStored()) return false;
    auto& type = *m_field->type;
    return value.Type() == &type && !type.getObject && type.equal && type.equal(m_field->At(m_target.Get()), value.Data());
}

bool PropertyReference::Set(const Value& value) const
{
    auto* type = GetPropertyType();
    if (!type) return false;
    Value converted = value;
    bool fits = Convert(converted, *type);
    if (!fits && !value.IsNone())
        QXOutput::LogError("Unable to convert " + TypeName(*value.Type()) + " to " + TypeName(*type), m_target.Get());
    if (m_kind == MemberKind::Active) {
        if (fits) TargetObject()->SetActive(*converted.As<bool>());
        return false;
    }
    if (fits) return WriteField(converted);
    if (value.IsNone()) WriteField(DefaultOf(*type)); // a number can't be none
    return false;
}

bool PropertyReference::WriteField(const Value& value) const
{
    try {
        if (m_field->type->kind != Kind::Optional) return m_field->IsWritable() && m_field->Set(*m_target, value);
        if (!m_field->IsStored()) return false;
        auto& type = *m_field->type;
        void* optional = m_field->At(m_target.Get());
        type.resize(optional, 1);
        return AssignValue(*type.element(), type.at(optional, 0), value);
    } catch (const std::exception&) {
        return false; // what the screen's setter lacks is not the widget's affair
    }
}

std::string PropertyReference::ToString() const
{
    if (!m_target) return "";
    return std::string(m_target->GetType().Name()) + "." + (m_name.empty() ? "[property]" : m_name);
}

// --- content ---------------------------------------------------------------------------------------------------------

void PropertyReference::RemapObjects(const ObjectMap& map)
{
    if (auto* copy = m_target ? map.Find(m_target.Get()) : nullptr) m_target = copy;
}

bool PropertyReference::Read(JsonReader& reader, void* at, const Json& json, const std::string& path)
{
    auto& reference = *static_cast<PropertyReference*>(at);
    if (json.is_null()) {
        reference.Clear();
        return true;
    }
    std::string text = json.is_string() ? json.get<std::string>() : "";
    auto dot = text.rfind('.');
    if (dot == text.npos) {
        reader.Report(path, "expects a member by its path, as in \"/Shop:ShopPage.Title\" or \"Badge.active\"");
        return false;
    }
    reference.Set(nullptr, text.substr(dot + 1));
    return reader.ReadReference(ValueTypeOf<Ref<Object>>(), &reference.m_target, text.substr(0, dot), path);
}

Json PropertyReference::Write(const void* at) { return static_cast<const PropertyReference*>(at)->ToString(); }

// Every reference in content names a member that is there.
static void CheckReferences(const ValueType& type, void* at, const std::function<void(const std::string&)>& report)
{
    if (&type == &ValueTypeOf<PropertyReference>()) {
        auto problem = static_cast<PropertyReference*>(at)->Problem();
        if (!problem.empty()) report(problem);
    } else if (type.kind == Kind::Record) {
        for (auto* field : type.target()->Fields()) CheckReferences(*field->type, field->At(at), report);
    } else if (type.element && type.count && type.at) {
        for (size_t i = 0; i < type.count(at); ++i) CheckReferences(*type.element(), type.at(at, i), report);
    }
}
static void CheckTree(const SceneObject& object, const ContentCheck::Report& report)
{
    for (auto& component : object.Components())
        for (auto* field : component->GetType().Fields())
            if (field->use == Field::Authored)
                CheckReferences(*field->type, field->At(static_cast<Object*>(component.get())),
                                [&](const std::string& problem) { report(object, problem); });
    for (auto& child : object.Children()) CheckTree(*child, report);
}
static const ContentCheck s_check(&CheckTree);

} // namespace Krell
