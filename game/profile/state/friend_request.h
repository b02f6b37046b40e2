// A friend request under way, kept in the profile.
#pragma once
#include "game/profile/state/flat_value.h"

namespace Krell {

enum class FriendRequestStatus : int32_t { Pending, Sent, Accepted, Error_Limit, Error_NotFound, Deleted };
ENUM(FriendRequestStatus, Pending, Sent, Accepted, Error_Limit, Error_NotFound, Deleted)

struct PendingFriendRequest {
    int64_t RequestId = 0; // local ones are negative
    std::optional<std::string> FriendCode;
    FriendRequestStatus RequestCurrentStatus = FriendRequestStatus::Pending;
    FLAT_RECORD(RequestId, FriendCode, RequestCurrentStatus)
};

} // namespace Krell
