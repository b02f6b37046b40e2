// What the game tells analytics. GameAnalyticsCollector makes and fills these; the keys are the receiver's.
#pragma once
#include "game/services/event_context.h"

namespace Krell {

// Writes both overrides for an event: its name, and its details as alternating keys and values. It
// needs at least one pair, because an empty list would leave a dangling comma in the call to Fill.
#define DETAIL(name, ...)                                                                                              \
    std::string_view EventName() const override { return name; }                                                       \
    void FillEventDetail(JSONHashtable& detail) const override { Fill(detail, __VA_ARGS__); }

// --- the player

struct NewPlayer final : EventContext<NewPlayer> {
    // Has no details to send, so it gives its name by hand instead of through DETAIL.
    std::string_view EventName() const override { return "new_player"; }
};
// The session number is sent here and in SessionEnded, so the two ends of one session can be
// matched.
struct SessionStarted final : EventContext<SessionStarted> {
    int SessionNumber = 0, Age = 0, DeviceMemorySize = 0; // megabytes
    std::string OSVersion;
    DETAIL("session_started", "session_number", SessionNumber, "os_version", OSVersion, "age", Age,
           "device_memory_size", DeviceMemorySize)
};
struct SessionEnded final : EventContext<SessionEnded> {
    int SessionNumber = 0;
    // 64 bits wide, unlike the session number; the unit is up to whoever fills it in.
    int64_t SessionLength = 0;
    DETAIL("session_ended", "session_number", SessionNumber, "session_length", SessionLength)
};
struct FTUE final : EventContext<FTUE> {
    // Plain strings that start empty, so the compiler can't tell a step from a race if they are
    // filled in the wrong order.
    std::string Type, Name, StepID, RaceID;
    DETAIL("ftue", "type", Type, "name", Name, "step_id", StepID, "race_id", RaceID)
};
struct UnlockCharacter final : EventContext<UnlockCharacter> {
    std::string Character, Reason;
    DETAIL("unlock_character", "character", Character, "reason", Reason)
};

// --- runs

struct RunStart final : EventContext<RunStart> {
    std::string RaceID, RunMode, Mission1, Mission2, Zone;
    std::string CharacterSlot1, CharacterSlot2, CharacterSlot3, SpriteSlot1, SpriteSlot2, SpriteSlot3;
    // Starting at -1 keeps an unfilled slot apart from a real level 0. The sprite levels below
    // follow the same rule.
    int CharacterLevel1 = -1, CharacterLevel2 = -1, CharacterLevel3 = -1; // -1: nobody
    int SpriteLevel1 = -1, SpriteLevel2 = -1, SpriteLevel3 = -1;
    float BaseMultiplier = 0;
    // Keys and values are paired by position alone. CharacterLevel1 and CharacterLevel2 are both
    // int, so swapping them would compile and report the wrong slot. A new field must be added
    // here as well, or it is never sent.
    DETAIL("run_start", "race_id", RaceID, "run_mode", RunMode, "character_slot_1", CharacterSlot1, "character_slot_2",
           CharacterSlot2, "character_slot_3", CharacterSlot3, "character_level_1", CharacterLevel1,
           "character_level_2", CharacterLevel2, "character_level_3", CharacterLevel3, "base_multiplier",
           BaseMultiplier, "sprite_slot_1", SpriteSlot1, "sprite_slot_2", SpriteSlot2, "sprite_slot_3", SpriteSlot3,
           "sprite_level_1", SpriteLevel1, "sprite_level_2", SpriteLevel2, "sprite_level_3", SpriteLevel3, "mission_1",
           Mission1, "mission_2", Mission2, "zone", Zone)
};
struct EventRunStart final : EventContext<EventRunStart> {
    std::string RaceID, EventTitle, EventID, EventPrize, EventMethod;
    // Start, end and goal have 64 bits, while the remaining time and the tokens below are plain
    // int and end at about 2.1 billion.
    int64_t EventStart = 0, EventEnd = 0, EventGoal = 0;
    int EventTimeRemaining = 0, EventTokensTotal = 0;
    DETAIL("event_run_start", "race_id", RaceID, "event_title", EventTitle, "event_id", EventID, "event_start",
           EventStart, "event_end", EventEnd, "event_time_remaining", EventTimeRemaining, "event_prize", EventPrize,
           "event_method", EventMethod, "event_tokens_total", EventTokensTotal, "event_goal", EventGoal)
};

// --- what is given, spent and bought

template<class T> struct ResourceEvent : EventContext<T> {
    // Shared by giving and spending, so both events carry the same four keys and differ only in
    // their names.
    std::string Resource, Reason;
    int Quantity = 0;
    // Wider than Quantity, so a balance can grow past what an int holds.
    int64_t TotalQuantity = 0;
    // Written out rather than made with DETAIL, which would also fix the event name; that is left
    // to the derived events.
    void FillEventDetail(JSONHashtable& detail) const override
    {
        Fill(detail, "resource", Resource, "reason", Reason, "quantity", Quantity, "total_quantity", TotalQuantity);
    }
};
// Passes itself as T, so EventContext gets the final event type and not the shared base.
struct ResourceGiven final : ResourceEvent<ResourceGiven> {
    std::string_view EventName() const override { return "resource_given"; }
};
// Nothing here sets a sign: the event name alone says that Quantity was spent.
struct ResourceUsed final : ResourceEvent<ResourceUsed> {
    std::string_view EventName() const override { return "resource_used"; }
};
struct IAPComplete final : EventContext<IAPComplete> {
    std::string Item, ItemType, TransactionID, TransactionSource;
    // A float keeps about seven significant digits, enough for a single price but not for adding
    // up many.
    float UsdCost = 0;
    DETAIL("iap_complete", "item", Item, "item_type", ItemType, "transaction_id", TransactionID, "transaction_source",
           TransactionSource, "usd_cost", UsdCost)
};

// --- pages and adverts

struct ButtonPressed final : EventContext<ButtonPressed> {
    std::string ButtonName;
    DETAIL("button_pressed", "button_name", ButtonName)
};
struct InterstitialShown final : EventContext<InterstitialShown> {
    std::string Name, Menu;
    DETAIL("interstitial_shown", "name", Name, "menu", Menu)
};
struct AdFullscreenImpression final : EventContext<AdFullscreenImpression> {
    // The precision is sent as text beside the revenue; it doesn't round or change the number.
    std::string AdType, AdReward, Placement, AdRevenuePrecision, AdNetwork;
    // A double, so very small amounts for a single impression keep their digits.
    double AdRevenue = 0;
    bool IsCrossPromo = false;
    DETAIL("ad_fullscreen_impression", "ad_type", AdType, "ad_reward", AdReward, "placement", Placement, "ad_revenue",
           AdRevenue, "ad_revenue_precision", AdRevenuePrecision, "is_cross_promo", IsCrossPromo, "ad_network",
           AdNetwork)
};
// Carries the same placement, revenue and network keys as the fullscreen event, but no type,
// reward or cross-promotion flag.
struct AdBannerImpression final : EventContext<AdBannerImpression> {
    std::string Placement, AdRevenuePrecision, AdNetwork;
    double AdRevenue = 0;
    DETAIL("ad_banner_impression", "placement", Placement, "ad_revenue", AdRevenue, "ad_revenue_precision",
           AdRevenuePrecision, "ad_network", AdNetwork)
};

#undef DETAIL

} // namespace Krell
