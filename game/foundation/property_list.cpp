/*
 * Finds, adds and removes saved values by the hash of their names. The list itself is the truth;
 * m_places is only an index that lookups bring up to date. It notices growth and shrinking by size
 * alone, so whoever replaces or moves entries must call Reindex.
 */
#include "game/foundation/property_list.h"
#include "game/core/crc32.h"
#include "game/core/output.h"

namespace Krell {

DESCRIBE(QXPropertyList) {}

uint32_t QXPropertyList::HashOf(std::string_view name) { return QXCRC32::Generate(name, QXCRC32::Case::Lower); }

// The pointer leads into the vector and is good only until an entry is added or removed.
const QXPropertyList::Property* QXPropertyList::GetProperty(uint32_t hash) const
{
    if (hash == 0) return nullptr;
    if (Properties.size() < m_indexed) { // emptied or cut
        m_places.clear();
        m_indexed = 0;
    }
    // try_emplace keeps the first place of a hash that occurs twice.
    for (; m_indexed < Properties.size(); ++m_indexed) m_places.try_emplace(Properties[m_indexed].m_nameCRC, m_indexed);
    auto place = m_places.find(hash);
    return place == m_places.end() ? nullptr : &Properties[place->second];
}
void QXPropertyList::Reindex()
{
    m_places.clear();
    m_indexed = 0;
}
const QXPropertyList::Property* QXPropertyList::GetProperty(std::string_view name) const
{
    return GetProperty(HashOf(name));
}

std::optional<std::string> QXPropertyList::AsString(std::string_view name) const
{
    auto* property = GetProperty(name);
    return property ? std::optional(property->m_value) : std::nullopt;
}

void QXPropertyList::ReportUnreadable(std::string_view name)
{
    // The value itself may be anything the player or a server wrote: it stays out of the log.
    QXOutput::LogError("The saved property \"" + std::string(name) + "\" can't be read as what it should be");
}

void QXPropertyList::Set(std::string_view name, std::string value)
{
    AddProperty(std::string(name), HashOf(name), std::move(value));
}

void QXPropertyList::AddProperty(std::optional<std::string> name, uint32_t hash, std::string value)
{
    if (hash == 0) return;
    // The cast only takes back the const that GetProperty adds; the list itself isn't const here.
    if (auto* known = const_cast<Property*>(GetProperty(hash))) {
        if (!known->m_name) known->m_name = std::move(name);
        known->m_value = std::move(value);
    } else
        Properties.push_back({std::move(name), hash, std::move(value)});
}

bool QXPropertyList::RemoveProperty(std::string_view name)
{
    auto* property = GetProperty(name);
    if (!property) return false;
    Properties.erase(Properties.begin() + (property - Properties.data()));
    // Entries behind the erased one move down by one, so their indexed places are wrong: with the
    // second of four gone, 2 and 3 become 1 and 2.
    Reindex();
    return true;
}

} // namespace Krell
