// What passes between the device and the game server about friends: who they are, adding and removing them, their
// scores, the player's name, and notifications to others.
#pragma once
#include "game/vaz/messages/event_messages.h"

namespace VJVazTypes {

// A friend of the player on a social network.
struct FriendEntry {
    enum FriendType { Facebook, Gamecenter };

    int32_t Type = 0;
    OptionalText FriendId; // over there
    VAZ_FIELDS(FIELD(type, Type) && FIELD(friendId, FriendId))
};

struct UpdateFriendsRequest {
    int64_t FriendListsHash = 0; // not computed
    std::optional<std::vector<FriendEntry>> SocialFriends;
    VAZ_FIELDS(FIELD(friendListsHash, FriendListsHash) && FIELD(socialFriends, SocialFriends))
};

// A friend who has an account on the game server.
struct ActiveFriend {
    int64_t PlayerId = 0;
    OptionalText FacebookId, GamecenterId; // where he is known from
    int32_t Type = 0;                      // 1: added by his code
    VAZ_FIELDS(FIELD(playerId, PlayerId) && OPTIONAL(facebookId, FacebookId) && OPTIONAL(gamecenterId, GamecenterId) &&
               FIELD(type, Type))
};

struct UpdateFriendsResponse {
    int32_t Status = 0;
    std::optional<std::vector<ActiveFriend>> ActiveFriends;
    VAZ_FIELDS(FIELD(status, Status) && FIELD(activeFriends, ActiveFriends))
};

struct CustomFriendRequest {
    enum FriendAction { Add = 1, Remove = 2 };

    int32_t Action = 0;
    OptionalText FriendCode; // to add
    int64_t FriendId = 0;    // to remove
    VAZ_FIELDS(FIELD(action, Action) && FIELD(friendCode, FriendCode) && FIELD(friendId, FriendId))
};

struct CustomFriendResponse {
    enum FriendResultCode { OK = 1, NotFound = 2, FriendsLimitReached = 3, FriendAlreadyInList = 4 };

    int32_t Status = 0, Result = 0;
    std::optional<std::vector<ActiveFriend>> ActiveFriends; // all of them, when they have changed
    VAZ_FIELDS(FIELD(status, Status) && FIELD(result, Result) && OPTIONAL(activeFriends, ActiveFriends))
};

struct GetFriendLeaderboardResponse {
    int32_t Status = 0;
    std::optional<std::vector<EventLeaderboardEntry>> Entries; // the player and his friends
    VAZ_FIELDS(FIELD(status, Status) && FIELD(entries, Entries))
};

struct CheckNameRequest {
    OptionalText Name;
    VAZ_FIELDS(FIELD(name, Name))
};

struct CheckNameResponse {
    enum CheckFlags { Accepted = 0, Exists = 1, Profanity = 2 };

    int32_t Status = 0, Result = 0; // both flags may be set
    VAZ_FIELDS(FIELD(status, Status) && FIELD(result, Result))
};

struct PostNotificationMessage {
    std::optional<std::vector<int64_t>> RecipientIds;
    OptionalText Message; // in the sender's language
    VAZ_FIELDS(FIELD(recipientIds, RecipientIds) && FIELD(message, Message))
};

struct PostNotificationRequest {
    OptionalText BuildType;
    std::optional<std::vector<PostNotificationMessage>> Messages;
    OptionalText Launch; // what the notification opens
    VAZ_FIELDS(OPTIONAL(buildType, BuildType) && FIELD(messages, Messages) && OPTIONAL(launch, Launch))
};

// Nobody sends this one.
struct PostTrackInviteRequest {
    OptionalText InvitedId;
    int64_t Timestamp = 0, Marker = 0;
    VAZ_FIELDS(FIELD(invitedId, InvitedId) && FIELD(timestamp, Timestamp) && FIELD(marker, Marker))
};

} // namespace VJVazTypes
