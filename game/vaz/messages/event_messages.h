// What the game server says of timed events: their definitions, their live state, and the answer to entering one.
#pragma once
#include "game/vaz/messages/player_state_messages.h"

namespace VJVazTypes {

struct EventParamPair {
    OptionalText Key, Value;
    VAZ_FIELDS(FIELD(key, Key) && FIELD(value, Value))
};

// One product of a reward tier.
struct RewardDef {
    OptionalText ProductId;
    int32_t Quantity = 0;
    VAZ_FIELDS(FIELD(productId, ProductId) && FIELD(quantity, Quantity))
};

struct EventRewardDef {
    int32_t Threshold = 0; // the progress it needs, or the last rank that gets it
    std::optional<std::vector<RewardDef>> RewardList;
    VAZ_FIELDS(FIELD(threshold, Threshold) && FIELD(rewardList, RewardList))
};

struct EventDef {
    enum EventState { Inactive, Open, Closed };
    enum EventType { Progress, Ranking, Daily, Global };

    int32_t EventId = 0, DisplaySlot = 0;
    OptionalText Title, Info, BannerImage; // title and info: a text, or the name of one
    int32_t State = 0, Cost = 0, RequiredXP = 0;
    OptionalText RequiredCharacter, SpecialLineUp; // names, separated by commas; empty for none
    std::optional<std::vector<EventParamPair>> Params;
    int64_t StartTimeUTC = 0, EndTimeUTC = 0; // milliseconds since 1970
    int64_t GlobalProgressTarget = 0;
    int32_t RankUpThreshold = 0, Type = 0;
    OptionalText ScoringStat;                                            // the key of the criterion that counts
    std::optional<std::vector<EventRewardDef>> Rewards, ProgressRewards; // by rank, by progress
    VAZ_FIELDS(FIELD(eventId, EventId) && FIELD(displaySlot, DisplaySlot) && FIELD(title, Title) && FIELD(info, Info) &&
               FIELD(bannerImage, BannerImage) && FIELD(state, State) && FIELD(cost, Cost) &&
               FIELD(requiredXP, RequiredXP) && FIELD(requiredCharacter, RequiredCharacter) &&
               FIELD(specialLineUp, SpecialLineUp) && FIELD(params, Params) && FIELD(startTimeUTC, StartTimeUTC) &&
               FIELD(endTimeUTC, EndTimeUTC) && FIELD(globalProgressTarget, GlobalProgressTarget) &&
               FIELD(rankUpThreshold, RankUpThreshold) && FIELD(type, Type) && FIELD(scoringStat, ScoringStat) &&
               FIELD(rewards, Rewards) && FIELD(progressRewards, ProgressRewards))
};

struct EventsFetchResponse {
    int32_t Status = 0;
    OptionalText EventsHash; // the identity of this list
    std::optional<std::vector<EventDef>> Events;
    VAZ_FIELDS(FIELD(status, Status) && FIELD(eventsHash, EventsHash) && FIELD(events, Events))
};

// One row of an event's leaderboard, or of the friends'.
struct EventLeaderboardEntry {
    int64_t Score = 0, PlayerId = 0;
    OptionalText Name;
    int32_t PlayerRating = 0;
    std::optional<PlayerSnapshot> Snapshot; // the team that made the score
    VAZ_FIELDS(FIELD(score, Score) && FIELD(playerId, PlayerId) && FIELD(name, Name) &&
               FIELD(playerRating, PlayerRating) && FIELD(snapshot, Snapshot))
};

// A global event's players from this score on, best segment first.
struct EventSegmentEntry {
    int64_t Score = 0, Percent = 0; // of all players, those above included
    OptionalText Name;
    VAZ_FIELDS(FIELD(score, Score) && FIELD(percent, Percent) && FIELD(name, Name))
};

struct EventDataRequest {
    std::optional<std::vector<int32_t>> Events;
    VAZ_FIELDS(FIELD(events, Events))
};

struct EventData {
    int32_t EventId = 0, EventState = 0, RankUpThreshold = 0;
    int64_t EventProgress = 0;                                        // this player's
    int64_t EventGlobalProgress = 0, EventGlobalProgressVelocity = 0; // everybody's, and how much it grows in an hour
    std::optional<std::vector<EventLeaderboardEntry>> Entries;
    std::optional<std::vector<EventSegmentEntry>> Segments;
    VAZ_FIELDS(FIELD(eventId, EventId) && FIELD(eventState, EventState) && FIELD(rankUpThreshold, RankUpThreshold) &&
               FIELD(eventProgress, EventProgress) && FIELD(eventGlobalProgress, EventGlobalProgress) &&
               FIELD(eventGlobalProgressVelocity, EventGlobalProgressVelocity) && OPTIONAL(entries, Entries) &&
               OPTIONAL(segments, Segments))
};

struct EventDataResponse {
    int32_t Status = 0;
    std::optional<std::vector<EventData>> EventDatas;
    VAZ_FIELDS(FIELD(status, Status) && FIELD(eventDatas, EventDatas))
};

struct EventEnterRequest {
    int32_t EventId = 0;
    VAZ_FIELDS(FIELD(eventId, EventId))
};

struct EventEnterResponse {
    enum EnterType { Entered, EventNotOpen, EventNotFound, OtherError };

    int32_t Status = 0, EnterStatus = 0;
    std::optional<VJVazTypes::EventData> EventData;
    VAZ_FIELDS(FIELD(status, Status) && FIELD(enterStatus, EnterStatus) && OPTIONAL(eventData, EventData))
};

} // namespace VJVazTypes
