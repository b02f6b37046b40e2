// The records that carry profile changes between the device and the game server. A transaction is saved on the device
// in exactly the form in which the server gets it.
#pragma once
#include "game/vaz/messages/object_map.h"

namespace VJVazTypes {
using namespace Krell;
using OptionalText = std::optional<std::string>; // may be absent, which a required field must not be

// One flattened profile entry.
struct PlayerStateDataPair {
    OptionalText K, V;
    VAZ_FIELDS(FIELD(k, K) && FIELD(v, V))
};

struct PlayerStateDataPairArray {
    std::optional<std::vector<PlayerStateDataPair>> PlayerStateData;
    VAZ_FIELDS(OPTIONAL(playerStateData, PlayerStateData))
};

// A player's team for leaderboards, packed into two words.
struct PlayerSnapshot {
    int64_t PlayerData1 = 0, PlayerData2 = 0;
    VAZ_FIELDS(FIELD(playerData1, PlayerData1) && FIELD(playerData2, PlayerData2))
};

// One purchase with real money, as the app store told it.
struct IAPTransactionInfo {
    OptionalText IapPrice, IapCurrency, DeviceId, Device;
    int64_t PurchaseTimestamp = 0;
    OptionalText Platform, TransactionId, ProductId, Receipt, Signature, UserData, ClientVersion, Locale, OsVersion;
    VAZ_FIELDS(FIELD(iapPrice, IapPrice) && FIELD(iapCurrency, IapCurrency) && FIELD(deviceId, DeviceId) &&
               FIELD(device, Device) && FIELD(purchaseTimestamp, PurchaseTimestamp) && FIELD(platform, Platform) &&
               FIELD(transactionId, TransactionId) && FIELD(productId, ProductId) && FIELD(receipt, Receipt) &&
               FIELD(signature, Signature) && FIELD(userData, UserData) && FIELD(clientVersion, ClientVersion) &&
               FIELD(locale, Locale) && FIELD(osVersion, OsVersion))
};

struct EventScoreReport {
    int32_t EventId = 0;
    int64_t Score = 0;
    std::optional<PlayerSnapshot> Snapshot;
    VAZ_FIELDS(FIELD(eventId, EventId) && FIELD(score, Score) && FIELD(snapshot, Snapshot))
};

struct HiScoreReport {
    int64_t Score = 0;
    std::optional<PlayerSnapshot> Snapshot;
    VAZ_FIELDS(FIELD(score, Score) && FIELD(snapshot, Snapshot))
};

struct MessageClaim {
    int64_t MessageId = 0;
    VAZ_FIELDS(FIELD(messageId, MessageId))
};

// One recorded change of the profile.
struct PlayerStateDataTransaction {
    OptionalText TransactionName;
    std::optional<PlayerStateDataPairArray> Additions, Removals, Updates; // before and after the change
    int64_t Checksum = 0;                                                 // not computed
    int32_t GarnetRingsFreeDelta = 0, GarnetRingsPurchasedDelta = 0, GoldRingsDelta = 0;
    int32_t ConflictLocalBaseVersion = -1;
    std::optional<IAPTransactionInfo> IapInfo;
    std::optional<EventScoreReport> EventScore;
    std::optional<HiScoreReport> HiScore;
    std::optional<VJVazTypes::MessageClaim> MessageClaim;
    VAZ_FIELDS(FIELD(transactionName, TransactionName) && FIELD(additions, Additions) && FIELD(removals, Removals) &&
               FIELD(updates, Updates) && FIELD(checksum, Checksum) &&
               FIELD(garnetRingsFreeDelta, GarnetRingsFreeDelta) &&
               FIELD(garnetRingsPurchasedDelta, GarnetRingsPurchasedDelta) && FIELD(goldRingsDelta, GoldRingsDelta) &&
               FIELD(conflictLocalBaseVersion, ConflictLocalBaseVersion) && OPTIONAL(iapInfo, IapInfo) &&
               OPTIONAL(eventScore, EventScore) && OPTIONAL(hiScore, HiScore) && OPTIONAL(messageClaim, MessageClaim))
};

struct PostPlayerStateRequest {
    int64_t RequestMarker = 0;
    int32_t BaseStateVersion = 0;
    std::optional<std::vector<PlayerStateDataTransaction>> TransactionList;
    int64_t LastFetchedMessageId = 0;
    VAZ_FIELDS(FIELD(requestMarker, RequestMarker) && FIELD(baseStateVersion, BaseStateVersion) &&
               FIELD(transactionList, TransactionList) && FIELD(lastFetchedMessageId, LastFetchedMessageId))
};

struct PostPlayerStateResponse {
    int32_t Status = 0, StateVersion = 0; // 0 applied, 4 conflict
    std::optional<PlayerStateDataPairArray> CurrentPlayerState;
    std::optional<std::vector<int32_t>> Events;
    bool NewMessage = false;
    VAZ_FIELDS(FIELD(status, Status) && FIELD(stateVersion, StateVersion) &&
               OPTIONAL(currentPlayerState, CurrentPlayerState) && OPTIONAL(events, Events) &&
               FIELD(newMessage, NewMessage))
};

struct GetPlayerStateResponse {
    int32_t Status = 0, StateVersion = 0;
    std::optional<PlayerStateDataPairArray> CurrentPlayerState;
    VAZ_FIELDS(FIELD(status, Status) && FIELD(stateVersion, StateVersion) &&
               FIELD(currentPlayerState, CurrentPlayerState))
};

// A summary of one copy of the profile for a conflict; defined by the protocol, carried by no message.
struct ConflictInfo {
    int32_t Xp = 0;
    int64_t PrimaryCurrency = 0, SecondaryCurrency = 0;
    OptionalText DeviceName;
    int64_t LastPlayed = 0;
    VAZ_FIELDS(FIELD(xp, Xp) && FIELD(primaryCurrency, PrimaryCurrency) &&
               FIELD(secondaryCurrency, SecondaryCurrency) && FIELD(deviceName, DeviceName) &&
               FIELD(lastPlayed, LastPlayed))
};

} // namespace VJVazTypes
