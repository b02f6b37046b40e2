// What the game server says of the player's friends. So far only their table of scores.
#pragma once
#include "game/vaz/messages/event_messages.h"

namespace VJVazTypes {

struct GetFriendLeaderboardResponse {
    int32_t Status = 0;
    std::optional<std::vector<EventLeaderboardEntry>> Entries; // the player and his friends
    VAZ_FIELDS(FIELD(status, Status) && FIELD(entries, Entries))
};

} // namespace VJVazTypes
