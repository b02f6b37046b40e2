#include "game/services/ab_testing.h"
#include "engine/base/format.h"
#include "engine/base/text.h"
#include "engine/json/json.h"
#include "game/core/output.h"
#include "game/foundation/game_clock.h"

namespace Krell {

DESCRIBE(ABTesting, Component) { MEMBERS(m_objectIdentifier, m_propertiesToExpose) }
DESCRIBE(ABSceneObjectDestroyer, Component) { MEMBERS(m_destroySceneObject) }

static Session<std::vector<Ref<ABTesting>>> s_objects;
static Session<ABTesting::Overrides> s_overrides;
static Session<Signal<>> s_applied;

Signal<>& ABTesting::OnOverridesApplied() { return *s_applied; }

template<class L, class F> static auto FindIn(const L& list, F&& fits) -> const typename L::value_type*
{
    auto found = std::ranges::find_if(list, fits);
    return found == list.end() ? nullptr : &*found;
}
const ABTesting::PropertyOverride* ABTesting::ABComponent::FindProperty(std::string_view path) const
{
    return FindIn(m_properties, [=](auto& one) { return one.m_property == path; });
}
const ABTesting::ABComponent* ABTesting::ABObject::FindComponent(std::string_view type, int32_t index) const
{
    return FindIn(m_components,
                  [=](auto& one) { return one.m_componentType == type && one.m_componentIndex == index; });
}

// --- the registry ----------------------------------------------------------------------------------------------------

static const ABTesting::ABObject* OverridesOf(const std::string& identifier)
{
    return *s_overrides ? FindIn(**s_overrides, [&](auto& one) { return one.m_objectIdentifier == identifier; })
                        : nullptr;
}

void ABTesting::Identify()
{
    if (m_objectIdentifier.empty()) m_objectIdentifier = ReplaceAll(Owner().Path(), "/", "_");
}
void ABTesting::Register()
{
    Identify();
    if (auto* object = OverridesOf(m_objectIdentifier)) Apply(*object);
    s_objects->push_back(this);
}
void ABTesting::OnDestroy()
{
    std::erase_if(*s_objects, [this](auto& one) { return !one || one == this; });
}
void ABTesting::RegisterABTests(const std::vector<Ref<Component>>& components)
{
    for (auto& component : components)
        if (auto test = component ? component->Get<ABTesting>() : nullptr) test->Register();
}

std::optional<DateTime> ABTesting::SetOverrides(Overrides overrides)
{
    *s_overrides = std::move(overrides);
    return *s_overrides ? ApplyAllOverrides() : std::nullopt;
}
std::optional<DateTime> ABTesting::ApplyAllOverrides()
{
    if (*s_overrides)
        for (auto& test : std::vector(*s_objects)) // what is written may make and destroy others
            if (auto* object = test ? OverridesOf(test->m_objectIdentifier) : nullptr) test->Apply(*object);
    s_applied->Fire();
    return GetSoonestExpiryTime();
}
std::optional<DateTime> ABTesting::GetSoonestExpiryTime()
{
    std::optional<DateTime> soonest;
    auto now = QXTime::GetCurrentTime().CurrentTime;
    if (*s_overrides)
        for (auto& object : **s_overrides)
            for (auto& component : object.m_components)
                for (auto& [path, value, end, expired] : component.m_properties)
                    if (end && *end > now && (!soonest || *end < *soonest)) soonest = end;
    return soonest;
}

// --- writing ---------------------------------------------------------------------------------------------------------

namespace {

struct Segment {
    std::string_view name;
    std::optional<int32_t> index; // "name[index]"
};
Segment Read(std::string_view text, std::string_view path)
{
    auto open = text.find('[');
    if (open == text.npos) return {text, {}};
    auto index = text.ends_with(']') ? Parse<int32_t>(text.substr(open + 1, text.size() - open - 2)) : std::nullopt;
    if (!index) throw std::invalid_argument("No place in a list: " + std::string(path));
    return {text.substr(0, open), index};
}

bool IsList(const ValueType& type) { return type.kind == Kind::List || type.kind == Kind::Array; }
// Lists of flags keep them as bytes.
bool IsFlag(const ValueType& type, bool isInList)
{
    return type.kind == Kind::Bool || (isInList && type.kind == Kind::Integer && type.size == 1 && !type.isSigned);
}
bool IsInt32(const ValueType& type) { return type.kind == Kind::Integer && type.size == 4 && type.isSigned; }
bool IsSupported(const ValueType& type, bool isInList)
{
    return type.kind == Kind::Text || type.kind == Kind::Float || type.kind == Kind::Enumeration || IsInt32(type) ||
           IsFlag(type, isInList);
}

template<class T> T Number(const ABTesting::Text& text)
{
    if (!text) return T();
    auto value = Parse<T>(*text);
    if (!value) throw std::invalid_argument("'" + *text + "' is no such value");
    return *value;
}
void Assign(const ValueType& type, void* at, const ABTesting::Text& text)
{
    if (type.kind == Kind::Text)
        *static_cast<std::string*>(at) = text.value_or("");
    else if (type.kind == Kind::Float && type.size == sizeof(float))
        *static_cast<float*>(at) = Number<float>(text);
    else if (type.kind == Kind::Float)
        *static_cast<double*>(at) = Number<double>(text);
    else if (IsInt32(type))
        *static_cast<int32_t*>(at) = Number<int32_t>(text);
    else if (type.kind == Kind::Enumeration) {
        auto value = Number<int64_t>(text);
        if (type.enumInfo() && !type.enumInfo()->Parse(ToText(value))) throw std::out_of_range("It has no such value");
        std::memcpy(at, &value, type.size);
    } else
        *static_cast<bool*>(at) = Number<bool>(text);
}

// One override on its way through an object's fields.
struct Write {
    const std::string& path;
    const ABTesting::Text& value;
    const std::string& owner;

    void Report(std::string_view message, const std::string& what) const
    {
        QXOutput::LogError(Format(message, what, path, owner));
    }
    // True when a field had the name, whatever came of it.
    bool Into(const TypeInfo& type, void* self, std::string_view rest) const
    {
        auto dot = rest.find('.');
        auto segment = Read(rest.substr(0, dot), path);
        bool isApplied = false;
        for (auto* field : type.Fields()) {
            if (field->name != segment.name || !field->IsStored()) continue;
            if (dot == rest.npos)
                isApplied = true, Leaf(*field->type, field->At(self), segment.index);
            else
                isApplied |= Branch(*field->type, field->At(self), segment.index, rest.substr(dot + 1));
        }
        return isApplied;
    }
    bool Branch(const ValueType& type, void* at, std::optional<int32_t> index, std::string_view rest) const
    {
        if (!index) return type.kind == Kind::Record && Into(*type.target(), at, rest);
        if (!IsList(type) || type.element()->kind != Kind::Record) return false;
        if (*index < 0 || size_t(*index) >= type.count(at)) {
            QXOutput::LogError(Format("Field index out of bounds {0} on {1}", path, owner));
            return false;
        }
        return Into(*type.element()->target(), type.at(at, size_t(*index)), rest);
    }
    void Leaf(const ValueType& type, void* at, std::optional<int32_t> index) const
    {
        bool isInList = IsList(type);
        auto& target = isInList ? *type.element() : type;
        if (!IsSupported(target, isInList))
            return Report("Property type {0} not supported for {1} on {2}", std::string(type.name));
        if (isInList) {
            size_t place = size_t(index.value_or(-1));
            bool isThere = index && *index >= 0 && *index <= ABTesting::kMaxIndex &&
                           (place < type.count(at) || type.resize(at, place + 1));
            if (!isThere) return Report("Array index {0} out of range for {1} on {2}", ToText(index.value_or(-1)));
            at = type.at(at, place);
        }
        try {
            Assign(target, at, value);
        } catch (const std::exception& error) {
            QXOutput::LogError(Format("EXCEPTION: {0}, while trying to modify {1} type, for {2} on {3}", error.what(),
                                      std::string(target.name), path, owner));
        }
    }
};

} // namespace

Component* ABTesting::FindComponent(const ABComponent& wanted)
{
    int32_t index = 0;
    for (auto& component : Owner().Components())
        if (component.get() != this && component->GetType().Name() == wanted.m_componentType &&
            index++ == wanted.m_componentIndex)
            return component.get();
    auto* type = Types::Find(wanted.m_componentType);
    if (type && type->create && type->Is(Component::StaticType())) return &Owner().Add(*type);
    QXOutput::LogError("An A/B test names a component that doesn't exist: " + wanted.m_componentType);
    return nullptr;
}

void ABTesting::Apply(const ABObject& object)
{
    bool isApplied = false;
    auto now = QXTime::GetCurrentTime().CurrentTime;
    for (auto& wanted : object.m_components) {
        auto* component = FindComponent(wanted);
        if (!component) continue;
        for (auto& [path, value, end, expired] : wanted.m_properties) {
            try {
                Write write{path, end && *end <= now ? expired : value, Owner().Name()};
                isApplied |= write.Into(component->GetType(), static_cast<Object*>(component), path);
            } catch (const std::exception& error) {
                QXOutput::LogError(error.what());
            }
        }
    }
    if (isApplied) Send(Owner(), "OnABOverrideSet");
}

// --- reading ---------------------------------------------------------------------------------------------------------

static std::string TextOf(const ValueType& type, const void* at)
{
    if (type.kind == Kind::Text) return *static_cast<const std::string*>(at);
    if (type.kind == Kind::Float)
        return type.size == sizeof(float) ? ToText(*static_cast<const float*>(at))
                                          : ToText(*static_cast<const double*>(at));
    if (type.kind == Kind::Enumeration || IsInt32(type)) return ToText(LoadInteger(type, at));
    return ToText(*static_cast<const bool*>(at));
}

static void Walk(const TypeInfo& type, void* self, const std::string& scope, ABTesting::ABComponent& found)
{
    auto note = [&](const ValueType& valueType, const void* at, const std::string& path) {
        auto text = TextOf(valueType, at);
        found.m_properties.push_back({path, text, {}, text});
    };
    for (auto* field : type.Fields()) {
        if (!field->IsStored()) continue;
        auto& valueType = *field->type;
        auto path = scope + std::string(field->name);
        void* at = field->At(self);
        if (valueType.kind == Kind::Record) Walk(*valueType.target(), at, path + ".", found);
        if (IsSupported(valueType, false)) note(valueType, at, path);
        if (!IsList(valueType)) continue;
        auto& element = *valueType.element();
        for (size_t i = 0; i < valueType.count(at); ++i) {
            auto place = path + "[" + ToText(i) + "]";
            if (element.kind == Kind::Record) Walk(*element.target(), valueType.at(at, i), place + ".", found);
            if (IsSupported(element, true)) note(element, valueType.at(at, i), place);
        }
    }
}

ABTesting::ABObject ABTesting::SnapshotAllFields()
{
    Identify();
    ABObject object{m_objectIdentifier, {}};
    std::map<std::string_view, int32_t> seen;
    for (auto& component : Owner().Components()) {
        if (component.get() == this) continue;
        auto& type = component->GetType();
        auto& found = object.m_components.emplace_back(ABComponent{std::string(type.Name()), seen[type.Name()]++, {}});
        Walk(type, static_cast<Object*>(component.get()), "", found);
    }
    return object;
}

} // namespace Krell
