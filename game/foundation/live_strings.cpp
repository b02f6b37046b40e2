/*
 * Keeps one server response and finds its texts by the CRC of their names. The lookup holds places
 * in the response's entries, so both are replaced together; a set read from save data goes through
 * the same loading.
 */
#include "game/foundation/live_strings.h"
#include "game/core/crc32.h"

namespace Ostrel::Localisation {

using VJVazTypes::GetLiveStringsResponse;

void QXLiveStrings::LoadFromServerData(std::optional<GetLiveStringsResponse> response)
{
    m_entriesLookup.clear();
    m_currentData.reset();
    if (!response || !response->Entries) return;
    m_currentData = std::move(response);
    auto& entries = *m_currentData->Entries;
    for (size_t i = 0; i < entries.size(); ++i) m_entriesLookup[QXCRC32::Generate(entries[i].K.value_or(""))] = i;
}

const VJVazTypes::LiveStringEntry* QXLiveStrings::Find(uint32_t identifierCRC) const
{
    auto entry = m_entriesLookup.find(identifierCRC);
    return entry == m_entriesLookup.end() ? nullptr : &(*m_currentData->Entries)[entry->second];
}

std::optional<std::string> QXLiveStrings::GetString(std::string_view identifier) const
{
    return GetString(identifier, QXCRC32::Generate(identifier));
}
std::optional<std::string> QXLiveStrings::GetString(std::string_view identifier, uint32_t identifierCRC) const
{
    auto* entry = Find(identifierCRC);
    // The CRC only finds the candidate; the name decides. An entry without a text gives none, like
    // a missing entry.
    return entry && entry->K == identifier ? entry->V : std::nullopt;
}
std::optional<std::string> QXLiveStrings::GetString(uint32_t identifierCRC) const
{
    auto* entry = Find(identifierCRC);
    return entry ? entry->V : std::nullopt;
}

bool QXLiveStrings::LoadFromSaveData(std::string_view jsonData)
{
    auto map = Krell::QXVazJSONSerializer::DecodeMap(jsonData);
    // Text that can't be decoded also drops the set held before, since loading nothing clears it,
    // and the result is false.
    LoadFromServerData(map ? Krell::FromObject<GetLiveStringsResponse>(*map) : std::nullopt);
    return IsValid();
}
std::optional<std::string> QXLiveStrings::SaveToSaveData() const
{
    auto map = m_currentData ? Krell::ToObject(*m_currentData) : nullptr;
    return map ? std::optional(Krell::QXVazJSONSerializer::Encode(map)) : std::nullopt;
}

} // namespace Ostrel::Localisation
