/*
 * Keeps properties in a vector and finds them by a linear search for the hash of their name. Calls
 * that take a name hash it first, so access by name and by hash ends in the same lookup. The
 * stored name is optional and plays no part in the search.
 */
#include "game/core/library_property_list.h"
#include "engine/base/text.h"
#include "game/core/crc32.h"
#include "game/core/output.h"
#include "game/util/string_extensions.h"

namespace Ostrel {

namespace {
uint32_t HashOf(std::string_view name) { return QXCRC32::Generate(name, QXCRC32::Case::Lower); }
} // namespace

const QXPropertyList::Property* QXPropertyList::GetProperty(uint32_t nameCRC) const
{
    // The hash 0 never matches, and AddProperty refuses it for the same reason: such an entry
    // could not be found again.
    if (nameCRC == 0) return nullptr;
    for (auto& property : Properties)
        if (property.m_nameCRC == nameCRC) return &property;
    return nullptr;
}
const QXPropertyList::Property* QXPropertyList::GetProperty(std::string_view name) const
{
    return GetProperty(HashOf(name));
}
QXPropertyList::Property* QXPropertyList::Find(uint32_t nameCRC) { return const_cast<Property*>(GetProperty(nameCRC)); }

void QXPropertyList::AddProperty(std::string_view name, std::string value)
{
    AddProperty(std::string(name), HashOf(name), std::move(value));
}
void QXPropertyList::AddProperty(std::optional<std::string> name, uint32_t nameCRC, std::string value)
{
    if (nameCRC == 0) return;
    if (auto* known = Find(nameCRC)) {
        // A name that is already there stays; only an entry without one takes the new name.
        if (!known->m_name) known->m_name = std::move(name);
        known->m_value = std::move(value);
    } else
        Properties.push_back({std::move(name), nameCRC, std::move(value)});
}
bool QXPropertyList::AssociateNameWithProperty(std::string_view name)
{
    auto* property = Find(HashOf(name));
    if (property) property->m_name = name;
    return property;
}
bool QXPropertyList::RemoveProperty(std::string_view name) { return RemoveProperty(HashOf(name)); }
bool QXPropertyList::RemoveProperty(uint32_t nameCRC)
{
    auto* property = Find(nameCRC);
    // Erasing keeps the order of the rest but moves later entries down, so pointers from
    // GetProperty to this entry or later ones must not be used afterwards.
    if (property) Properties.erase(Properties.begin() + (property - Properties.data()));
    return property;
}

std::string QXPropertyList::SafeParseDecimal(std::string_view name, std::string value)
{
    // Only the first kind of separator found is replaced: "1,5" becomes "1.5". The stored text
    // stays as it is, so the next read logs the error again.
    for (auto separator : {",", "/"})
        if (value.find(separator) != value.npos) {
            QXOutput::LogError("Property Name: " + std::string(name) + " Value: " + value +
                               " was not saved using the InvariantCulture, replacing ',' with '.'");
            value = ReplaceAll(value, separator, ".");
            break;
        }
    return Krell::StringExtensions::MakeAlphanumeric(value, ".+-");
}
void QXPropertyList::ReportUnreadable(std::string_view name)
{
    QXOutput::LogError("The saved property \"" + std::string(name) + "\" can't be read as what it should be");
}

} // namespace Ostrel
