#include "engine/reflect/type.h"
#include "engine/reflect/declare.h"
#include <mutex>

namespace engine {

DESCRIBE(AssetObject) { READONLY(Name, Name) }

const TypeInfo& ObjectType()
{
    static const TypeInfo type = [] {
        TypeInfo t;
        t.Name(ReflectedNamespace, "Object");
        return t;
    }();
    return type;
}

namespace {
constexpr int kFieldKey = 99, kAnyCount = 98; // beyond every number of parameters

uint64_t Key(std::string_view name, uint64_t kind)
{
    uint64_t hash = 0xcbf29ce484222325u ^ kind;
    for (unsigned char c : name) hash = (hash ^ c) * 0x100000001b3u;
    return hash;
}
} // namespace

Value Field::Get(Object& object) const
{
    if (IsStored()) {
        if (type->kind == Kind::Reference) return Value(type->getObject(At(&object)));
        return Value(*type, At(&object));
    }
    Value result;
    getter->Call(object, {}, &result);
    return result;
}

bool Field::Set(Object& object, const Value& value) const
{
    if (IsStored() && !setter) return AssignValue(*type, At(&object), value);
    return !setter || setter->Call(object, {&value, 1}) == CallResult::Ok;
}

void RemapRecord(const TypeInfo& type, void* at, const ObjectMap& map)
{
    for (auto* field : type.Fields())
        if (field->type->remap) field->type->remap(field->At(at), map);
}

bool AssignValue(const ValueType& type, void* at, const Value& value)
{
    if (type.kind == Kind::Reference || type.kind == Kind::Asset) {
        if (!value.IsNone() && !value.Type()->getObject) return false;
        return type.setObject(at, value.AsObject());
    }
    if (value.Type() != &type) return false;
    type.assign(at, value.Data());
    return true;
}

void TypeInfo::Name(std::string_view space, std::string_view name)
{
    m_fullName = std::string(space) + (space.empty() ? "" : ".");
    // A class inside a class is written Outer::Inner in the declaration and Outer+Inner in its full name.
    for (size_t i = 0; i < name.size(); ++i) {
        if (name.substr(i, 2) == "::") {
            m_fullName += '+';
            ++i;
        } else
            m_fullName += name[i];
    }
    auto last = name.rfind("::");
    m_name = last == name.npos ? name : name.substr(last + 2);
}

Field& TypeInfo::AddField(Field field)
{
    field.owner = this;
    return m_fields.emplace_back(field);
}

Method& TypeInfo::AddMethod(Method method)
{
    for (auto& known : m_methods)
        if (known.name == method.name && known.Count() == method.Count()) return known;
    return m_methods.emplace_back(method);
}

void TypeInfo::AddProperty(std::string_view name, std::string_view getter, std::string_view setter)
{
    Field field{name, nullptr, Field::Property};
    for (auto& method : m_methods) {
        if (method.name == getter && method.Count() == 0) field.getter = &method;
        if (!setter.empty() && method.name == setter && method.Count() == 1) field.setter = &method;
    }
    if (!field.getter || (!setter.empty() && !field.setter))
        throw std::logic_error(m_fullName + "." + std::string(name) +
                               ": a property needs a getter without and a setter with one parameter");
    field.type = field.getter->result();
    AddField(field);
}

void TypeInfo::AddWriter(std::string_view name, std::string_view setter)
{
    for (auto& field : m_fields)
        for (auto& method : m_methods)
            if (field.name == name && method.name == setter && method.Count() == 1) {
                field.setter = &method;
                return;
            }
    throw std::logic_error(m_fullName + "." + std::string(name) + ": a field and a function with one parameter expected");
}

void TypeInfo::MarkField(std::string_view name, std::string_view mark)
{
    for (auto& field : m_fields)
        if (field.name == name) {
            field.mark = mark;
            return;
        }
    throw std::logic_error(m_fullName + " has no field " + std::string(name) + " to mark");
}

void TypeInfo::Finish()
{
    m_lineage = {this, &ObjectType()};
    m_allFields.clear();
    m_index.clear();
    auto put = [&](uint64_t key, const void* member, std::string_view name) {
        for (auto& entry : m_index)
            if (entry.key == key && entry.name == name) {
                entry.member = member;
                return;
            }
        m_index.push_back({key, member, name});
    };
    for (auto* base : m_bases) {
        for (auto* type : base->m_lineage)
            if (std::find(m_lineage.begin(), m_lineage.end(), type) == m_lineage.end()) m_lineage.push_back(type);
        if (std::find(m_lineage.begin(), m_lineage.end(), base) == m_lineage.end()) m_lineage.push_back(base);
        m_allFields.insert(m_allFields.end(), base->m_allFields.begin(), base->m_allFields.end());
        for (auto& entry : base->m_index) {
            auto* method = static_cast<const Method*>(entry.member);
            if (entry.key == Key(entry.name, kFieldKey) || !method->own) m_index.push_back(entry);
        }
    }
    for (auto& field : m_fields) {
        m_allFields.push_back(&field);
        put(Key(field.name, kFieldKey), &field, field.name);
    }
    for (auto method = m_methods.rbegin(); method != m_methods.rend(); ++method) {
        put(Key(method->name, method->Count()), &*method, method->name);
        put(Key(method->name, kAnyCount), &*method, method->name);
    }
    std::stable_sort(m_index.begin(), m_index.end(), [](auto& a, auto& b) { return a.key < b.key; });
}

const void* TypeInfo::Find(uint64_t key, std::string_view name) const
{
    auto entry = std::lower_bound(m_index.begin(), m_index.end(), key, [](auto& e, uint64_t k) { return e.key < k; });
    for (; entry != m_index.end() && entry->key == key; ++entry)
        if (entry->name == name) return entry->member;
    return nullptr;
}
const Field* TypeInfo::FindField(std::string_view name) const
{
    return static_cast<const Field*>(Find(Key(name, kFieldKey), name));
}
const Method* TypeInfo::FindMethod(std::string_view name, int parameters) const
{
    return static_cast<const Method*>(Find(Key(name, parameters), name));
}
const Method* TypeInfo::FindMethod(std::string_view name) const
{
    return static_cast<const Method*>(Find(Key(name, kAnyCount), name));
}

bool TypeInfo::HasMark(std::string_view mark) const
{
    return std::find(m_marks.begin(), m_marks.end(), mark) != m_marks.end();
}

namespace Types {
namespace {
struct Registry {
    std::vector<const TypeInfo*> all;
    std::unordered_map<std::string_view, const TypeInfo*> byName; // a short name that several share leads to none
};
Registry s_registry;
std::once_flag s_built;
} // namespace

static void BuildOnce()
{
    std::vector<TypeInfo*> types;
    for (auto* r = detail::Registration::first; r; r = r->next) types.push_back(&r->get());
    for (auto* e = detail::Extension::first; e; e = e->next) e->add();
    // Extensions may have added to bases: those with the shorter line of ancestors first.
    auto& all = s_registry.all;
    all.assign(types.begin(), types.end());
    std::sort(all.begin(), all.end(), [](auto* a, auto* b) { return a->FullName() < b->FullName(); });
    std::vector<TypeInfo*> order = types;
    std::function<void(TypeInfo*)> finish = [&](TypeInfo* type) {
        auto at = std::find(order.begin(), order.end(), type);
        if (at == order.end()) return;
        order.erase(at);
        for (auto* base : type->Bases()) finish(const_cast<TypeInfo*>(base));
        type->Finish();
    };
    if (detail::Extension::first)
        while (!order.empty()) finish(order.back());

    for (auto* type : all) {
        if (!s_registry.byName.emplace(type->FullName(), type).second)
            throw std::logic_error("Two types are registered as " + type->FullName());
    }
    for (auto* type : all) {
        if (type->Name() == type->FullName()) continue;
        auto [entry, added] = s_registry.byName.emplace(type->Name(), type);
        if (!added && entry->second && entry->second->FullName() != type->Name()) entry->second = nullptr;
    }
}
void Build() { std::call_once(s_built, BuildOnce); }

const TypeInfo* Find(std::string_view name)
{
    Build();
    auto entry = s_registry.byName.find(name);
    return entry == s_registry.byName.end() ? nullptr : entry->second;
}
std::span<const TypeInfo* const> All()
{
    Build();
    return s_registry.all;
}
std::vector<const TypeInfo*> DerivedFrom(const TypeInfo& base)
{
    std::vector<const TypeInfo*> result;
    for (auto* type : All())
        if (type != &base && type->Is(base)) result.push_back(type);
    return result;
}
std::unique_ptr<Object> Make(std::string_view name)
{
    auto* type = Find(name);
    return std::unique_ptr<Object>(type && type->create ? type->create() : nullptr);
}
} // namespace Types
} // namespace engine
