// What passes between the device and the game server about the session: the login and what it sets up, signs of life,
// and small services on the way.
//
// A renewed AuthenticationToken replaces the session's: VJVaz sees to it.
#pragma once
#include "game/vaz/messages/player_state_messages.h"

namespace VJVazTypes {

// --- the login -------------------------------------------------------------------------------------------------------

struct FirstResponse {
    int32_t Status = 0, Version = 0;
    int64_t Hshake = 0; // the challenge
    VAZ_FIELDS(FIELD(status, Status) && FIELD(version, Version) && FIELD(hshake, Hshake))
};

struct LoginRequest {
    int64_t Hshake = 0; // the answer to the challenge: VJVazLogin puts it in
    OptionalText DeviceId, DeviceIdBackup, FacebookId, GamecenterId;
    OptionalText OldDeviceId, OldFacebookId, OldGamecenterId, RecoveryToken; // old: of the last login that succeeded
    int64_t OldPlayerId = 0;                                                 // -1: there was none
    OptionalText DeviceOS, Platform, Locale;
    int32_t Version = 0;       // the protocol's
    int32_t SessionsSince = 0; // sessions of the game since the last login
    OptionalText ClientVersion, ClientBuild, ClientCode;
    VAZ_FIELDS(FIELD(hshake, Hshake) && FIELD(deviceId, DeviceId) && FIELD(deviceIdBackup, DeviceIdBackup) &&
               OPTIONAL(facebookId, FacebookId) && OPTIONAL(gamecenterId, GamecenterId) &&
               OPTIONAL(oldDeviceId, OldDeviceId) && OPTIONAL(oldFacebookId, OldFacebookId) &&
               OPTIONAL(oldGamecenterId, OldGamecenterId) && OPTIONAL(recoveryToken, RecoveryToken) &&
               OPTIONAL(oldPlayerId, OldPlayerId) && FIELD(deviceOS, DeviceOS) && FIELD(platform, Platform) &&
               FIELD(locale, Locale) && FIELD(version, Version) && FIELD(sessionsSince, SessionsSince) &&
               FIELD(clientVersion, ClientVersion) && FIELD(clientBuild, ClientBuild) && FIELD(clientCode, ClientCode))
};

// The names under which adverts are asked for. Two empty ones: the player has paid for having none.
struct AdUnitSetup {
    OptionalText Phone, Tablet;
    VAZ_FIELDS(FIELD(phone, Phone) && FIELD(tablet, Tablet))
};

struct LoginResponse {
    int32_t Status = 0;
    bool IsNewAccount = false;
    int32_t PlayerStateVersion = 0; // of the server's copy of the profile; 0: it has none
    int64_t PlayerStateMarker = 0;  // of the last post that it took
    int64_t LatestMessageId = 0;
    int32_t LatestMessageCount = 0;
    bool AccountIsExactMatch = false;
    int32_t AccountOptionsCount = 0; // accounts that fit what was sent
    OptionalText AssetsVersions;
    int32_t PlayerRank = 0, ServerVersionCreated = 0;
    int64_t PlayerId = 0, CohortId = 0, FriendListsHash = 0, Dob = 0;
    OptionalText CohortData;                  // the test group of the player
    OptionalText EventsHash, LiveStringsHash; // of the current sets: another than ours, and they are fetched anew
    OptionalText UrlBundle, UrlAB;            // UrlAB: where the files of the test groups lie
    OptionalText AuthenticationToken;
    int64_t ServerTime = 0; // milliseconds since 1970
    bool UseClientCompression = false;
    OptionalText FriendCode, PlayerName;
    std::optional<AdUnitSetup> Mopub;
    std::optional<std::vector<PlayerStateDataPair>> CustomParams; // switches: "offerWallEnable", "true"
    VAZ_FIELDS(FIELD(status, Status) && FIELD(isNewAccount, IsNewAccount) &&
               FIELD(playerStateVersion, PlayerStateVersion) && FIELD(playerStateMarker, PlayerStateMarker) &&
               FIELD(latestMessageId, LatestMessageId) && FIELD(latestMessageCount, LatestMessageCount) &&
               FIELD(accountIsExactMatch, AccountIsExactMatch) && FIELD(accountOptionsCount, AccountOptionsCount) &&
               FIELD(assetsVersions, AssetsVersions) && FIELD(playerRank, PlayerRank) &&
               FIELD(serverVersionCreated, ServerVersionCreated) && FIELD(playerId, PlayerId) &&
               FIELD(cohortId, CohortId) && FIELD(friendListsHash, FriendListsHash) && FIELD(dob, Dob) &&
               FIELD(cohortData, CohortData) && FIELD(eventsHash, EventsHash) &&
               FIELD(liveStringsHash, LiveStringsHash) && FIELD(urlBundle, UrlBundle) && FIELD(urlAB, UrlAB) &&
               FIELD(authenticationToken, AuthenticationToken) && FIELD(serverTime, ServerTime) &&
               FIELD(useClientCompression, UseClientCompression) && FIELD(friendCode, FriendCode) &&
               FIELD(playerName, PlayerName) && OPTIONAL(mopub, Mopub) && FIELD(customParams, CustomParams))
};

// Nobody sends these two.
struct LogoutRequest {
    OptionalText DeviceId, FacebookId, GamecenterId;
    VAZ_FIELDS(FIELD(deviceId, DeviceId) && OPTIONAL(facebookId, FacebookId) && OPTIONAL(gamecenterId, GamecenterId))
};
struct LogoutResponse {
    int32_t Status = 0;
    OptionalText DeviceId, FacebookId, GamecenterId;
    VAZ_FIELDS(FIELD(status, Status) && FIELD(deviceId, DeviceId) && OPTIONAL(facebookId, FacebookId) &&
               OPTIONAL(gamecenterId, GamecenterId))
};

// --- signs of life ---------------------------------------------------------------------------------------------------

struct KeepAliveRequest {
    int32_t SessionsSince = 0; // sessions of the game since the last login or sign of life
    bool CheckForEventRewards = false;
    VAZ_FIELDS(FIELD(sessionsSince, SessionsSince) && FIELD(checkForEventRewards, CheckForEventRewards))
};

struct KeepAliveResponse {
    int32_t Status = 0;
    int64_t LastMessageId = 0, ServerTime = 0;
    int32_t PlayerRank = 0;
    OptionalText AssetsVersions, AuthenticationToken, EventsHash;
    VAZ_FIELDS(FIELD(status, Status) && FIELD(lastMessageId, LastMessageId) && FIELD(serverTime, ServerTime) &&
               FIELD(playerRank, PlayerRank) && FIELD(assetsVersions, AssetsVersions) &&
               FIELD(authenticationToken, AuthenticationToken) && FIELD(eventsHash, EventsHash))
};

// --- small services --------------------------------------------------------------------------------------------------

// The address to which notifications go; an empty one when he wants no more.
struct PostPnsTokenRequest {
    enum OS { iOS = 1, Android = 2, Kindle = 4 };

    OptionalText BuildType, DeviceId, DeviceToken;
    OptionalText AppId; // the game's version
    int32_t Os = 0;
    OptionalText OsVersion, Language;
    VAZ_FIELDS(OPTIONAL(buildType, BuildType) && FIELD(deviceId, DeviceId) && FIELD(deviceToken, DeviceToken) &&
               FIELD(appId, AppId) && FIELD(os, Os) && FIELD(osVersion, OsVersion) && FIELD(language, Language))
};

// An answer that says no more than that the request has arrived.
struct RenewedTokenResponse {
    int32_t Status = 0;
    OptionalText AuthenticationToken;
    VAZ_FIELDS(FIELD(status, Status) && FIELD(authenticationToken, AuthenticationToken))
};
using PostPnsTokenResponse = RenewedTokenResponse;
using RedeemPromocodeResponse = RenewedTokenResponse;
using PostDOBCurrencyResponse = RenewedTokenResponse;
using PostMessageResponse = RenewedTokenResponse;
using PostNotificationResponse = RenewedTokenResponse;

struct PostDOBCurrencyRequest {
    int64_t DateOfBirth = 0, DateCurrencyStart = 0, DateCurrencyEnd = 0;
    VAZ_FIELDS(FIELD(dateOfBirth, DateOfBirth) && FIELD(dateCurrencyStart, DateCurrencyStart) &&
               FIELD(dateCurrencyEnd, DateCurrencyEnd))
};

struct PostExceptionRequest {
    OptionalText Message, CallStack;
    int64_t Timestamp = 0;
    OptionalText DeviceId, DeviceType, DeviceOS, BuildVersion;
    VAZ_FIELDS(FIELD(message, Message) && FIELD(callStack, CallStack) && FIELD(timestamp, Timestamp) &&
               FIELD(deviceId, DeviceId) && FIELD(deviceType, DeviceType) && FIELD(deviceOS, DeviceOS) &&
               OPTIONAL(buildVersion, BuildVersion))
};

// To a report of an error or an invitation.
struct PostTrackResponse {
    int32_t Status = 0;
    int64_t TrackId = 0;
    OptionalText AuthenticationToken;
    VAZ_FIELDS(FIELD(status, Status) && FIELD(trackId, TrackId) && FIELD(authenticationToken, AuthenticationToken))
};

} // namespace VJVazTypes
