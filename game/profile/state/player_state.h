// PlayerState: everything that travels with the player's account. Anybody reads it through PlayerState::Instance();
// nothing changes it but the editable view that an open writer hands out (player_state_writer.h).
//
// Loading or downloading a profile replaces the whole object: never keep a reference across either.
#pragma once
#include "game/foundation/character_defines.h"
#include "game/platform/notification_type.h"
#include "game/profile/companions/sprite_definition.h"
#include "game/profile/inventory/inbox_item.h"
#include "game/profile/state/flat_value.h"
#include "game/profile/state/friend_request.h"

namespace VJVazTypes {
// Needed only for the reference parameter of SetBestScore, so this declaration is enough here.
struct PlayerSnapshot;
}

namespace Krell {

class SpriteInstance;
class PlayerStateDictionary;

// One entry of CharacterStates. GetCharacterState hands out copies, so a level changed on such a
// copy must go back through SetCharacterState of the editable view to count.
struct CharacterState {
    int32_t UpgradableLevel = 0;
    FLAT_RECORD(UpgradableLevel)
    void IncreaseUpgradeLevel() { UpgradableLevel = Saturate<int32_t>(int64_t(UpgradableLevel) + 1); }
    // The step is computed in 64 bits, since running past the end of an int32_t is undefined;
    // Saturate brings the result back into range. At 2147483647 a step up makes 2147483648, which
    // is stored as 2147483647. The floor is the smallest int32_t, not 0, so level 0 goes down to
    // -1.
    void DecreaseUpgradeLevel() { UpgradableLevel = Saturate<int32_t>(int64_t(UpgradableLevel) - 1); }
    void SetUpgradeLevel(int32_t level) { UpgradableLevel = level; }
};

// One companion of SpriteInventoryState. Slots refer to companions by their index in that vector
// (see GetSpriteInventoryIndexInSlot), so reordering it without setting the slots anew would put
// other companions in them. SetSpriteInventory takes both at once.
struct PackedSpriteState {
    SpriteDefinition Sprite;
    int32_t PackedData = 0; // the companion's state
    FLAT_RECORD(Sprite, PackedData)
};

// Three entries; a stored profile of a later version may bring more.
class SlotArray : public std::vector<int32_t> {
public:
    using ArrayElement = int32_t;
    // The entries start at 0, so the slot members of a new ProfileValues hold three zeros even
    // before anything is read into them.
    SlotArray() : std::vector<int32_t>(3) {}
    // For writing: makes room up to the index and fills the gap with 0. Index 4 in an array of
    // three gives five entries, the new ones at 0. Growth may move the storage, so the reference
    // is good only until the array grows again. A negative slot must be ruled out before the call:
    // -1 as size_t makes index + 1 wrap to 0.
    int32_t& Grown(size_t index)
    {
        if (index >= size()) resize(index + 1);
        return (*this)[index];
    }
};

// std::less<> lets find take a std::string_view without building a std::string. The alias also
// keeps commas out of the member list: std::map<std::string, T> written there would be split into
// two macro arguments.
template<class T> using ProfileMap = std::map<std::string, T, std::less<>>;

// The one list of what the profile holds, in the order of its flat form. From it come the members, the flat form and
// the developers' menu. RETIRED members are still read from old profiles, for migration, and never written.
// What isn't listed is a later version's, and is kept for ever: so retire a line, never delete it.
//   X(type, name)
#define PLAYER_STATE_MEMBERS(X, RETIRED)                                                                               \
    X(int32_t, ProfileAPIVersion)                                                                                      \
    X(int32_t, ProfileDevelopmentVersion)                                                                              \
    X(DateTime, FirstPlayedDate)                                                                                       \
    X(int32_t, XP)                                                                                                     \
    X(int32_t, ProgressLadderAnimatedXPAmount)                                                                         \
    X(int32_t, ProgressLadderFirstXPAmount)                                                                            \
    X(float, GlobalMultiplier)                                                                                         \
    X(int32_t, Rings)                                                                                                  \
    X(int32_t, GarnetRingsFree)                                                                                        \
    X(int32_t, GarnetRingsPurchased)                                                                                   \
    X(int32_t, Tickets)                                                                                                \
    X(DateTime, LastTicketRefresh)                                                                                     \
    X(DateTime, LastWatchedTicketAd)                                                                                   \
    X(int32_t, NumTicketAdsUsed)                                                                                       \
    X(QXTime::QXDateTime, LastSpriteDropRefresh)                                                                       \
    X(ProfileMap<CharacterState>, CharacterStates)                                                                     \
    X(ProfileMap<int64_t>, Stats)                                                                                      \
    X(DateTime, VipSubscriptionDate)                                                                                   \
    X(int32_t, VipDurationHours)                                                                                       \
    X(int32_t, VipPurchases)                                                                                           \
    X(int32_t, FTUEMission)                                                                                            \
    X(int32_t, ChainAMission)                                                                                          \
    X(int32_t, ChainBMission)                                                                                          \
    X(int32_t, ChainAMissionProgress)                                                                                  \
    X(int32_t, ChainBMissionProgress)                                                                                  \
    X(SlotArray, CharacterSlots)                                                                                       \
    X(SlotArray, SpriteSlots)                                                                                          \
    X(SlotArray, SpriteSlotUnlocks)                                                                                    \
    X(QXTime::QXDateTime, LastClaimDate)                                                                               \
    X(int32_t, LastClaimedDay)                                                                                         \
    X(int32_t, CharacterUnlocks)                                                                                       \
    X(int64_t, BestScore)                                                                                              \
    X(int64_t, BestScoreSnapShotPlayerData1)                                                                           \
    X(int64_t, BestScoreSnapShotPlayerData2)                                                                           \
    X(int32_t, NumUnlockedSpriteInventorySlots)                                                                        \
    X(std::vector<PackedSpriteState>, SpriteInventoryState)                                                            \
    X(std::vector<int32_t>, EnteredEvents)                                                                             \
    X(DateTime, FirstEventPlayTime)                                                                                    \
    X(ProfileMap<int32_t>, Inventory)                                                                                  \
    X(std::vector<InboxItem>, LocalInboxItems)                                                                         \
    X(int64_t, NextInboxId)                                                                                            \
    X(std::vector<int64_t>, ClaimedRemoteInboxItems)                                                                   \
    X(int32_t, ChainAMissionRuns)                                                                                      \
    X(int32_t, ChainBMissionRuns)                                                                                      \
    X(std::vector<std::string>, FTUEActionsTriggered)                                                                  \
    X(std::vector<PendingFriendRequest>, FriendsRequests)                                                              \
    X(int32_t, NotificationsEnabledFlags)                                                                              \
    X(bool, InGameNotificationPromptShown)                                                                             \
    X(bool, DeviceNotificationPromptShown)                                                                             \
    X(ProfileMap<float>, AchievementProgress)                                                                          \
    X(float, MusicVolume)                                                                                              \
    X(float, SFXVolume)                                                                                                \
    X(QXTime::QXDateTime, LastDaySpawnedGRN)                                                                           \
    X(int32_t, NumGRNCollectedToday)                                                                                   \
    X(int32_t, PlayersAge)                                                                                             \
    X(int32_t, PlayersAgeRangeMin)                                                                                     \
    X(int32_t, PlayersAgeRangeMax)                                                                                     \
    X(QXTime::QXDateTime, PlayersAgeDateSet)                                                                           \
    X(DateTime, CurrentVipUpsellEventDate)                                                                             \
    X(int32_t, CurrentVipUpsellEventCounter)                                                                           \
    X(DateTime, CurrentVipUpsellDailyDate)                                                                             \
    X(int32_t, CurrentVipUpsellDailyCounter)                                                                           \
    X(int32_t, DemoViewedCount)                                                                                        \
    X(QXTime::QXDateTime, LastDemoViewedDate)                                                                          \
    X(bool, AppRated)                                                                                                  \
    X(std::optional<std::string>, AppRatedVersion)                                                                     \
    X(int32_t, CompletedFTUEPhases)                                                                                    \
    X(int32_t, ActiveFTUEPhases)                                                                                       \
    X(bool, FacebookLoginRewarded)                                                                                     \
    X(ProfileMap<std::string>, DialogManager)                                                                          \
    X(int32_t, TargettedOfferImpressionID)                                                                             \
    X(int32_t, TargettedOfferPurchaseID)                                                                               \
    X(std::optional<std::string>, CurrentTargettedOffer)                                                               \
    X(ProfileMap<int32_t>, TargettedOfferImpressionHistory)                                                            \
    X(ProfileMap<int32_t>, TargettedOfferPurchaseHistory)                                                              \
    X(bool, ShowStorePricesMigrationDialog)                                                                            \
    X(QXTime::QXDateTime, TurboChargeAquiredTime)                                                                      \
    X(float, TurboChargeAdditionalMultiplier)                                                                          \
    X(bool, IsEmailRegistrationRewarded)                                                                               \
    X(bool, IsEmailRegistrationSubscribed)                                                                             \
    RETIRED(ProfileMap<int32_t>, FTUEState)                                                                            \
    RETIRED(int32_t, GrapnelTutorialComplete)                                                                          \
    RETIRED(int32_t, JunctionTutorialComplete)                                                                         \
    RETIRED(int32_t, GameplayTutorialComplete)                                                                         \
    RETIRED(bool, BrundTutorialComplete)                                                                               \
    RETIRED(bool, SpriteNotificationEnabled)                                                                           \
    RETIRED(bool, TicketNotificationEnabled)                                                                           \
    RETIRED(bool, NewEventNotificationEnabled)                                                                         \
    RETIRED(bool, EventNearlyOverNotificationEnabled)                                                                  \
    RETIRED(bool, EventOverNotificationEnabled)                                                                        \
    RETIRED(bool, PlayReminderNotificationEnabled)                                                                     \
    RETIRED(bool, FriendsNotificationEnabled)                                                                          \
    RETIRED(bool, SeenEventNearlyOverPopup)                                                                            \
    RETIRED(bool, SeenTicketsOverPopup)                                                                                \
    RETIRED(bool, SeenEventRewardPopup)                                                                                \
    RETIRED(ProfileMap<bool>, NotificationsEnabled)

// A member's name is also its key in the flat form, so renaming one cuts it off from the values
// already stored: they would count as a later version's, and the renamed member would keep its
// start value. Changing a type carries a like risk, as text that doesn't fit the member is passed
// over on loading.
struct ProfileValues {
// The braces give numbers and flags a defined start: X(int32_t, XP) becomes int32_t XP{}, hence 0.
// Maps and vectors start empty, optionals without a value. A member that no stored pair names
// keeps this start value, but for the two version numbers that ToPlayerState presets.
#define MEMBER_DECLARATION_(type, name) type name{};
    // The same macro serves both kinds, so retired members exist too and can be filled from an old
    // profile. The kinds part only in PlayerStateDictionary::FromPlayerState, which writes the
    // live ones.
    PLAYER_STATE_MEMBERS(MEMBER_DECLARATION_, MEMBER_DECLARATION_)
#undef MEMBER_DECLARATION_
};

// Wraps one ProfileValues and gives outside code const access to it, while the editable view and
// PlayerStateDictionary reach the data itself. Since a load puts another object in its place,
// fetch Instance() anew for each piece of work instead of storing the pointer.
class PlayerState : public Object {
    TYPE(PlayerState)
public:
    // Raising it changes more than what is written: PlayerStateDictionary::ToPlayerState also
    // presets ProfileAPIVersion with it when the flat form has contents, so a profile that lacks
    // the number is taken for one of this format.
    static constexpr int PriceAdjustmentAPIVersion = 8; // the profile format that this game writes

    // The current profile; none before the first load.
    static std::shared_ptr<PlayerState> Instance();

    // Builds the profile from its flat form, creates or migrates it, makes it current and announces it. False when its
    // development marker asks for a wipe.
    static bool Submit(const PlayerStateDictionary& flat);
    void MigrateStorePriceChanges();

    // --- reading. Every member of the list by its name.
    const ProfileValues* operator->() const { return &m_values; }
    // The reference points into this object and doesn't keep it alive: hold the shared_ptr from
    // Instance() for as long as you read through it.
    const ProfileValues& Values() const { return m_values; }
    int32_t GetGarnetRings() const; // both pools
    int GetXPLevel() const;

    CharacterState GetCharacterState(CharacterDefines::Type type) const; // level 0 when never stored
    CharacterDefines::Type GetCharacterSlot(int slot) const;             // None beyond the team
    int GetSpriteInventoryIndexInSlot(int slot) const;                   // -1: nothing
    int GetSlotForSpriteInventoryIndex(int index) const;
    bool GetSpriteSlotUnlocked(int slot) const;
    int GetInventoryCount(std::string_view id) const;
    bool IsNotificationEnabled(NotificationType type) const;
    bool IsPushNotificationEnabled() const { return IsNotificationEnabled(NotificationType::PushNotifications); }
    void SetFirstPlayedDate(); // once, by creation

    class EditablePlayerState;

private:
    // FromPlayerState reads m_values directly and ToPlayerState fills it member by member. The
    // editable view needs no such line, because a nested class may use the private members of the
    // class around it.
    friend class PlayerStateDictionary;
    // Static, and handed the profile, because Submit creates or migrates it before making it
    // current: at that point Instance() would still give the previous one, or none on the first
    // load. The code must therefore work on its argument.
    static void Create(PlayerState& profile);
    static void Migrate(PlayerState& profile);
    static void FindAgeRange(PlayerState& profile);
    ProfileValues m_values;
};

// The editable view of the profile that was current when it was made. Changes count at once; nothing is checked unless
// said here. Sums that would not fit stop at the largest value.
class PlayerState::EditablePlayerState {
public:
    // The profile must not be null, as the view dereferences it at each use; so there is nothing
    // to edit before the first load. The view shares ownership: when another profile becomes
    // current, the old object stays alive and changes go on landing in it, where
    // PlayerState::Instance() no longer shows them. Make a new view after a load.
    explicit EditablePlayerState(std::shared_ptr<PlayerState> profile) : m_profile(std::move(profile)) {}
    // Unlike the static PlayerState::Instance(), this gives the profile that the view was made
    // for, current or not.
    PlayerState& Instance() const { return *m_profile; }

    int32_t GetGarnetRingsFree() const { return V().GarnetRingsFree; }
    int32_t GetGarnetRingsPurchased() const { return V().GarnetRingsPurchased; }
    int32_t GetGoldRings() const { return V().Rings; }

    // --- currencies
    void AddRings(int count);
    void AddFreeGarnetRings(int count);
    void AddPurchasedGarnetRings(int count);
    void SpendGarnetRings(int count); // the free pool first; callers check the price
    // --- XP and ladder
    void AddXP(int count); // between 0 and the ladder's total
    void SetXP(int xp);    // at most the ladder's total
    // Neither this setter nor the next looks at XP or at the ladder's total, in contrast to AddXP
    // and SetXP; the caller keeps the numbers in step.
    void SetProgressLadderAnimatedXPAmount(int xp) { V().ProgressLadderAnimatedXPAmount = xp; }
    void SetProgressLadderFirstXPAmount(int xp) { V().ProgressLadderFirstXPAmount = xp; }
    void SetGlobalMultiplier(float amount) { V().GlobalMultiplier = amount; }
    // --- tickets
    void AddTickets(int count);
    // Replaces the balance and leaves LastTicketRefresh as it is; a caller that refreshes the
    // tickets sets the date separately.
    void SetTickets(int count) { V().Tickets = count; }
    void SetLastTicketRefresh(DateTime date) { V().LastTicketRefresh = date; }
    void SetLastWatchedTicketAd(DateTime date) { V().LastWatchedTicketAd = date; }
    void SetWatchedLastTicketRefresh(DateTime date); // counts an advert; the first one opens the window
    void ResetWatchedLastTicketRefresh(DateTime date);
    // --- characters
    void SetCharacterState(CharacterDefines::Type type, CharacterState state);
    void SetCharacterSlots(std::span<const CharacterDefines::Type> types);
    // The mask replaces the old one whole, so adding an unlock means passing the present
    // CharacterUnlocks with one more bit set. With 5 stored, passing 2 leaves 2; passing 7 keeps
    // the old bits and adds the new one.
    void SetCharacterUnlocks(int mask) { V().CharacterUnlocks = mask; }
    // --- companions
    void SetSpriteInventory(std::vector<PackedSpriteState> instances, std::span<const int> slots);
    void SetNumUnlockedSpriteInventorySlots(int count) { V().NumUnlockedSpriteInventorySlots = count; }
    // Relative, where the setter above is absolute: with 20 slots unlocked, a count of 5 gives 25.
    // A negative count takes slots away.
    void UnlockSpriteInventorySlots(int count) { Add(V().NumUnlockedSpriteInventorySlots, count); }
    void SetSpriteSlotUnlocked(int slot, bool unlocked);
    void SetLastSpriteDropRefresh(QXTime::QXDateTime time) { V().LastSpriteDropRefresh = time; }
    // --- missions. A new mission of a chain starts without progress and runs.
    void SetFTUEMission(int index) { V().FTUEMission = index; }
    void SetChainAMission(int index);
    void SetChainBMission(int index);
    // When a mission and its progress are set together, call this after SetChainAMission: the
    // mission setter starts the chain's progress afresh, so the reverse order would lose the
    // number. The same holds for chain B.
    void SetChainAMissionProgress(int progress) { V().ChainAMissionProgress = progress; }
    void SetChainBMissionProgress(int progress) { V().ChainBMissionProgress = progress; }
    void IncChainAMissionRuns() { Add(V().ChainAMissionRuns, 1); }
    void IncChainBMissionRuns() { Add(V().ChainBMissionRuns, 1); }
    // --- daily bonus, scores, events
    void SetLastClaimDetails(int day, QXTime::QXDateTime time);
    void SetBestScore(int64_t score, const VJVazTypes::PlayerSnapshot& snapshot);
    void AddEnteredEvent(int id);
    void RemoveEnteredEvent(int id);
    void SetFirstEventPlayTime(DateTime date) { V().FirstEventPlayTime = date; }
    // --- tutorial
    bool LogFTUEActionTriggered(std::string_view name); // true the first time
    // Replaces the whole mask, as SetCharacterUnlocks does. Completed and active phases are
    // separate masks: marking a phase completed here doesn't clear its bit in ActiveFTUEPhases, so
    // a caller that moves a phase on sets both.
    void SetCompletedFTUEPhases(int mask) { V().CompletedFTUEPhases = mask; }
    void SetActiveFTUEPhases(int mask) { V().ActiveFTUEPhases = mask; }
    // --- inventory and inbox
    void AddToInventory(std::string_view id, int count);
    // Neither reads nor advances NextInboxId: whoever numbers an item by it must also call
    // IncrementNextInboxId, or the next item would get the same number.
    void AddToInbox(InboxItem item) { V().LocalInboxItems.push_back(std::move(item)); }
    // An index is only good until the next removal. To remove several items, look each one up
    // again instead of collecting the indexes beforehand.
    void RemoveFromInbox(int index);
    // A plain increment, since Add works on int32_t; steps of one don't bring a 64-bit counter to
    // its end in practice.
    void IncrementNextInboxId() { ++V().NextInboxId; }
    // Appends without looking for the id, so recording it twice stores it twice; a caller that
    // wants it once checks ClaimedRemoteInboxItems first.
    void RecordClaimedMessage(int64_t id) { V().ClaimedRemoteInboxItems.push_back(id); }
    void RemoveClaimedMessage(int index);
    // --- premium rings found in runs
    void SetLastDataSpawnedGRN(QXTime::QXDateTime time) { V().LastDaySpawnedGRN = time; }
    void setNumGRNCollectedToday(int count) { V().NumGRNCollectedToday = count; }
    // --- statistics and achievements
    void SetStat(std::string_view key, int64_t value) { Entry(V().Stats, key) = value; }
    void SetAchievementProgress(std::string_view name, float progress)
    {
        // Creates the entry on the first report and overwrites it afterwards, even with a lower
        // value: 0.5 after 0.8 leaves 0.5. A caller that wants to keep the best progress compares
        // first.
        Entry(V().AchievementProgress, name) = progress;
    }
    // --- settings and notifications
    void SetMusicVolume(float volume) { V().MusicVolume = volume; }
    void SetSFXVolume(float volume) { V().SFXVolume = volume; }
    void SetNotificationEnabled(NotificationType type, bool on);
    void SetInGameNotificationPromptShown(bool shown) { V().InGameNotificationPromptShown = shown; }
    void SetDeviceNotificationPromptShown(bool shown) { V().DeviceNotificationPromptShown = shown; }
    // --- age
    void SetPlayersAge(int age);
    void SetPlayersAgeRange(int min, int max);
    // --- VIP
    void SetVipSubscriptionDate(DateTime date) { V().VipSubscriptionDate = date; }
    // Replaces the length and doesn't add to it; a caller that extends a subscription passes the
    // sum.
    void SetVipDurationHours(int hours) { V().VipDurationHours = hours; }
    void IncrementVipPurchases() { Add(V().VipPurchases, 1); }
    void ResetVipUpsellEventDate(DateTime date);
    void ResetVipUpsellDailyDate(DateTime date);
    void IncrementVipUpsellEventCounter() { Add(V().CurrentVipUpsellEventCounter, 1); }
    void IncrementVipUpsellDailyCounter() { Add(V().CurrentVipUpsellDailyCounter, 1); }
    // --- demo views
    void IncreaseDemoViewedCount() { Add(V().DemoViewedCount, 1); }
    // Leaves LastDemoViewedDate alone. Count and date are changed by separate calls, so recording
    // one view takes both IncreaseDemoViewedCount and UpdateLastDemoViewedDateToUtcNow.
    void ResetDemoViewedCount() { V().DemoViewedCount = 0; }
    void UpdateLastDemoViewedDateToUtcNow() { V().LastDemoViewedDate = QXTime::GetCurrentTime(); }
    // --- other flags
    void SetAppRated(std::string version);
    // One way: this view has no call that takes the mark back.
    void MarkFacebookLoginRewardAsReceived() { V().FacebookLoginRewarded = true; }
    void SetShowStorePricesMigrationDialog(bool show) { V().ShowStorePricesMigrationDialog = show; }
    void SetEmailRegistrationRewarded(bool rewarded) { V().IsEmailRegistrationRewarded = rewarded; }
    void SetEmailRegistrationSubscribed(bool subscribed) { V().IsEmailRegistrationSubscribed = subscribed; }
    void SetDialogManagerProperty(const std::optional<std::string>& key, const std::optional<std::string>& value);
    // --- targeted offers
    void SetTargettedOfferImpressionID(int id) { V().TargettedOfferImpressionID = id; }
    void SetTargettedOfferPurchaseID(int id) { V().TargettedOfferPurchaseID = id; }
    // std::nullopt means that no offer is current. The ids and the two histories aren't touched,
    // so ending an offer keeps the counts gathered for it.
    void SetCurrentTargettedOffer(std::optional<std::string> product)
    {
        V().CurrentTargettedOffer = std::move(product);
    }
    void IncreaseTargettedOfferImpressionHistory(std::string_view key)
    {
        // A key not seen before is created at 0 by Entry and so becomes 1 here. Add keeps a count
        // that has reached 2147483647 from wrapping to a negative one.
        Add(Entry(V().TargettedOfferImpressionHistory, key), 1);
    }
    void IncreaseTargettedOfferPurchaseHistory(std::string_view key)
    {
        Add(Entry(V().TargettedOfferPurchaseHistory, key), 1);
    }
    void ResetTargettedOfferImpressionHistory() { V().TargettedOfferImpressionHistory.clear(); }
    void ResetTargettedOfferPurchaseHistory() { V().TargettedOfferPurchaseHistory.clear(); }
    // --- turbo charger
    void SetTurboCharger(QXTime::QXDateTime time, float additionalModifier);
    // --- friend requests
    void AddFriendRequest(PendingFriendRequest request) { V().FriendsRequests.push_back(std::move(request)); }
    void ChangeFriendRequestStatus(std::string_view friendCode, FriendRequestStatus status);

private:
    // The inline methods reach the data through this, for reading and changing alike. It is const
    // yet returns a changeable reference, since the view's constness covers the pointer and not
    // the profile behind it; that also lets the const getters use it.
    ProfileValues& V() const { return m_profile->m_values; }
    // The count is 64 bits wide so that the sum is too, and Saturate sees the true result before
    // it is narrowed: 2147483640 + 100 makes 2147483740 and is stored as 2147483647. With a 32-bit
    // count the addition itself could overflow first. A negative count subtracts, with no stop at
    // 0.
    static void Add(int32_t& to, int64_t count) { to = Saturate<int32_t>(to + count); }
    // Finds the entry or creates it with a value-initialised T, which is 0 for numbers. Don't use
    // it just to look, as that would add the key to the profile. operator[] wants the map's own
    // key type, hence the std::string. The reference stays good while other keys are added, as a
    // std::map doesn't move its entries.
    template<class T> static T& Entry(ProfileMap<T>& map, std::string_view key) { return map[std::string(key)]; }
    std::shared_ptr<PlayerState> m_profile;
};

} // namespace Krell
