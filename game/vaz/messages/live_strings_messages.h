// Texts that the game server replaces.
#pragma once
#include "game/vaz/messages/object_map.h"

namespace VJVazTypes {

struct LiveStringEntry {
    std::optional<std::string> K, V; // the string's name and its text
    VAZ_FIELDS(FIELD(k, K) && FIELD(v, V))
};

struct GetLiveStringsResponse {
    int32_t Status = 0;
    std::optional<std::string> Hash; // the server's, of this set
    std::optional<std::vector<LiveStringEntry>> Entries;
    VAZ_FIELDS(FIELD(status, Status) && FIELD(hash, Hash) && FIELD(entries, Entries))
};

} // namespace VJVazTypes
