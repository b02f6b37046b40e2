// QXLiveStrings: one set of replacement texts from the server. While attached to the string table they take precedence
// over its texts.
#pragma once
#include "game/vaz/messages/live_strings_messages.h"

namespace Ostrel::Localisation {

class QXLiveStrings {
public:
    std::string Hash() const { return m_currentData ? m_currentData->Hash.value_or("") : ""; }
    bool IsValid() const { return m_currentData.has_value(); }

    // By name: the entry must have exactly this name, so that two names of one hash are never taken for each other.
    std::optional<std::string> GetString(std::string_view identifier) const;
    std::optional<std::string> GetString(std::string_view identifier, uint32_t identifierCRC) const;
    std::optional<std::string> GetString(uint32_t identifierCRC) const; // whatever its name

    void LoadFromServerData(std::optional<VJVazTypes::GetLiveStringsResponse> response);
    bool LoadFromSaveData(std::string_view jsonData);
    std::optional<std::string> SaveToSaveData() const;

private:
    const VJVazTypes::LiveStringEntry* Find(uint32_t identifierCRC) const;
    std::unordered_map<uint32_t, size_t> m_entriesLookup; // of the current data; a later entry of one hash wins
    std::optional<VJVazTypes::GetLiveStringsResponse> m_currentData;
};

} // namespace Ostrel::Localisation
