// The property list of the library's own store: like the game's QXPropertyList, with a default for every read.
#pragma once
#include "engine/base/number.h"
#include "game/core/property_text.h"
#include "game/namespaces.h"

namespace Ostrel {

class QXPropertyList {
public:
    using Property = SavedProperty;
    std::vector<Property> Properties; // in the order in which they were first added or read

    const Property* GetProperty(std::string_view name) const;
    const Property* GetProperty(uint32_t nameCRC) const;
    bool PropertyValid(std::string_view name) const { return GetProperty(name); }

    // A missing property gives the default. So does a text that is no such value, with an error in the log.
    std::string AsString(std::string_view name, std::string defaultValue = {}) const
    {
        auto* property = GetProperty(name);
        return property ? property->m_value : defaultValue;
    }
    int32_t AsInt(std::string_view name, int32_t defaultValue = 0) const { return As(name, defaultValue); }
    uint32_t AsUInt(std::string_view name, uint32_t defaultValue = 0) const { return As(name, defaultValue); }
    int64_t AsLong(std::string_view name, int64_t defaultValue = 0) const { return As(name, defaultValue); }
    uint64_t AsULong(std::string_view name, uint64_t defaultValue = 0) const { return As(name, defaultValue); }
    float AsFloat(std::string_view name, float defaultValue = 0) const { return As(name, defaultValue); }
    double AsDouble(std::string_view name, double defaultValue = 0) const { return As(name, defaultValue); }
    bool AsBool(std::string_view name, bool defaultValue = false) const { return As(name, defaultValue); }
    template<DescribedEnum E> E AsEnum(std::string_view name, E defaultValue) const
    {
        auto* property = GetProperty(name);
        auto number = property ? EnumOf<E>().Parse(property->m_value) : std::nullopt;
        return number ? E(*number) : defaultValue;
    }

    // Adds at the end, or overwrites in place. No name, or the hash 0, does nothing.
    void AddProperty(std::string_view name, std::string value);
    void AddProperty(std::string_view name, const char* value) { AddProperty(name, std::string(value)); }
    template<class T>
    requires std::is_arithmetic_v<T>
    void AddProperty(std::string_view name, T value) { AddProperty(name, ToText(value)); }
    void AddProperty(std::optional<std::string> name, uint32_t nameCRC, std::string value);
    // Properties read from a file have no name until somebody gives them theirs; true when there is such a property.
    bool AssociateNameWithProperty(std::string_view name);
    bool RemoveProperty(std::string_view name);
    bool RemoveProperty(uint32_t nameCRC);

private:
    Property* Find(uint32_t nameCRC);
    template<class T> T As(std::string_view name, T defaultValue) const
    {
        auto* property = GetProperty(name);
        if (!property) return defaultValue;
        std::optional<T> value;
        if constexpr (std::is_floating_point_v<T>)
            value = Parse<T>(SafeParseDecimal(name, property->m_value));
        else
            value = Parse<T>(property->m_value);
        if (!value) ReportUnreadable(name);
        return value.value_or(defaultValue);
    }
    // Old versions wrote numbers as the device's language has them.
    static std::string SafeParseDecimal(std::string_view name, std::string value);
    static void ReportUnreadable(std::string_view name);
};

} // namespace Ostrel
