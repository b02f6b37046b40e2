// QXPropertyList: the saved values of the game, in order, each under the hash of its lower-cased name and held as text.
// Names that differ only in case are the same property; names are not stored in the file.
#pragma once
#include "engine/base/number.h"
#include "game/core/property_text.h"
#include "game/namespaces.h"
#include <unordered_map>

namespace Krell {

class QXPropertyList : public Object {
    TYPE(QXPropertyList)
public:
    using Property = SavedProperty;
    std::vector<Property> Properties;
    void Reindex(); // after filling Properties by hand

    // --- reading. A missing property gives the default. So does a text that is no such value, with an error in the
    // log: one bad number must not keep the game from starting.
    const Property* GetProperty(std::string_view propertyName) const;
    const Property* GetProperty(uint32_t propertyNameCRC) const;
    bool PropertyValid(std::string_view propertyName) const { return GetProperty(propertyName); }
    std::optional<std::string> AsString(std::string_view propertyName) const;
    int32_t AsInt(std::string_view propertyName) const { return As<int32_t>(propertyName); }
    int64_t AsLong(std::string_view propertyName) const { return As<int64_t>(propertyName); }
    uint64_t AsULong(std::string_view propertyName) const { return As<uint64_t>(propertyName); }
    float AsFloat(std::string_view propertyName) const { return As<float>(propertyName); }
    double AsDouble(std::string_view propertyName) const { return As<double>(propertyName); }
    bool AsBool(std::string_view propertyName) const { return As<bool>(propertyName); }

    // --- writing. Adds at the end, or overwrites in place.
    void AddProperty(std::string_view propertyName, const std::string& text) { Set(propertyName, text); }
    void AddProperty(std::string_view propertyName, const char* text) { Set(propertyName, text); }
    void AddProperty(std::string_view propertyName, const std::optional<std::string>& text) // none changes nothing
    {
        if (text) Set(propertyName, *text);
    }
    template<class T>
        requires std::is_arithmetic_v<T>
    void AddProperty(std::string_view propertyName, T value)
    {
        Set(propertyName, ToText(value));
    }
    template<DescribedEnum E> void AddProperty(std::string_view propertyName, E value)
    {
        Set(propertyName, EnumOf<E>().ToText(int64_t(value)));
    }
    // By hash: 0 marks the absence of a property and does nothing.
    void AddProperty(std::optional<std::string> propertyName, uint32_t propertyNameCRC, std::string value);
    bool RemoveProperty(std::string_view propertyName);

    static uint32_t HashOf(std::string_view propertyName);

private:
    void Set(std::string_view propertyName, std::string value);
    template<class T> T As(std::string_view propertyName) const
    {
        auto* property = GetProperty(propertyName);
        if (!property) return T();
        auto value = Parse<T>(property->m_value);
        if (!value) ReportUnreadable(propertyName);
        return value.value_or(T());
    }
    static void ReportUnreadable(std::string_view propertyName);

    // Where each hash stands, of the first so many properties.
    mutable std::unordered_map<uint32_t, size_t> m_places;
    mutable size_t m_indexed = 0;
};

} // namespace Krell
