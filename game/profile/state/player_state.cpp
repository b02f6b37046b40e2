#include "game/profile/state/player_state.h"
#include "engine/app/session.h"
#include "game/core/output.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/platform.h"
#include "game/platform/compliance/age_limit_manager.h"
#include "game/profile/progression/progress_ladder_manager.h"
#include "game/profile/state/player_state_dictionary.h"
#include "game/profile/state/player_state_manager.h"
#include "game/util/bit_flags32.h"

namespace Krell {

DESCRIBE(PlayerState)
{
#define READABLE_(type, name) d.AddPart(#name, &PlayerState::m_values, &ProfileValues::name);
#define NOT_READABLE_(type, name)
    PLAYER_STATE_MEMBERS(READABLE_, NOT_READABLE_)
#undef NOT_READABLE_
#undef READABLE_
    MEMBERS(GetGarnetRings, GetXPLevel)
}

static Session<std::shared_ptr<PlayerState>> s_instance;

std::shared_ptr<PlayerState> PlayerState::Instance() { return *s_instance; }

// --- building --------------------------------------------------------------------------------------------------------

bool PlayerState::Submit(const PlayerStateDictionary& flat)
{
    auto profile = std::make_shared<PlayerState>();
    flat.ToPlayerState(*profile);
    s_instance = profile;
    if (profile->m_values.ProfileAPIVersion == 0)
        Create(*profile);
    else
        Migrate(*profile);
    FindAgeRange(*profile);
    // One that fails must not keep the others without a profile.
    const Value loaded[] = {profile.get()};
    QXEventDispatch::GenerateEventForAll("PlayerStatePreLoadCompleteCheck", loaded);
    QXEventDispatch::GenerateEventForAll("PlayerStateLoadComplete", loaded);
    return profile->m_values.ProfileDevelopmentVersion == 1;
}

void PlayerState::Create(PlayerState& profile)
{
    auto create = [&](PlayerStateWriter& writer) {
        QXEventDispatch::GenerateEvent("PlayerStateCreated", &writer);
        profile.SetFirstPlayedDate();
        profile.m_values.ProfileAPIVersion = PriceAdjustmentAPIVersion;
        profile.m_values.ProfileDevelopmentVersion = 1;
    };
    WithPlayerStateWriter(std::string(PlayerStateManager::StateCreationTransactionName), create);
}

void PlayerState::Migrate(PlayerState& profile)
{
    int version = std::max(profile.m_values.ProfileAPIVersion, 1);
    auto migrate = [&](PlayerStateWriter& writer) {
        writer.MarkAsMigrationWriter();
        QXEventDispatch::GenerateEvent("PlayerStateMigrated", &writer, &profile, version + 1);
        if (version == 7 && !Platform::IsVuzuzeVadirivi()) profile.MigrateStorePriceChanges();
        profile.m_values.ProfileAPIVersion = version + 1;
    };
    for (; version < PriceAdjustmentAPIVersion; ++version)
        WithPlayerStateWriter(std::string(PlayerStateManager::StateMigrationTransactionName), migrate);
}

void PlayerState::MigrateStorePriceChanges()
{
    m_values.GarnetRingsPurchased = Saturate<int32_t>(int64_t(m_values.GarnetRingsPurchased) * 8);
    m_values.GarnetRingsFree = Saturate<int32_t>(int64_t(m_values.GarnetRingsFree) * 6);
    m_values.ShowStorePricesMigrationDialog = true;
}

void PlayerState::FindAgeRange(PlayerState& profile)
{
    auto& values = profile.m_values;
    if (values.PlayersAge < 1 || values.PlayersAgeRangeMin >= 0 || values.PlayersAgeRangeMax >= 0) return;
    int min = -1, max = -1;
    if (!AgeLimitManager::ConvertPlayerAgeToRange(values.PlayersAge, min, max))
        QXOutput::LogError("We could not convert player's age " + ToText(values.PlayersAge) + "!");
    WithPlayerStateWriter("setting players age range", [&](PlayerStateWriter& writer) {
        writer.PlayerState().SetPlayersAgeRange(min, max);
        QXEventDispatch::GenerateEvent("PlayersAgeRangeSet", &writer);
    });
}

// --- reading ---------------------------------------------------------------------------------------------------------

static std::string_view NameOfCharacter(CharacterDefines::Type type) { return NameOf(type); }

int32_t PlayerState::GetGarnetRings() const
{
    return Saturate<int32_t>(int64_t(m_values.GarnetRingsFree) + m_values.GarnetRingsPurchased);
}
int PlayerState::GetXPLevel() const { return ProgressLadderManager::GetLevelForXp(m_values.XP); }

CharacterState PlayerState::GetCharacterState(CharacterDefines::Type type) const
{
    auto state = m_values.CharacterStates.find(NameOfCharacter(type));
    return state == m_values.CharacterStates.end() ? CharacterState() : state->second;
}
CharacterDefines::Type PlayerState::GetCharacterSlot(int slot) const
{
    using enum CharacterDefines::Type;
    auto known = [&slots = m_values.CharacterSlots](int place) {
        auto type = place < 0 || place >= int(slots.size()) ? None : CharacterDefines::Type(slots[size_t(place)]);
        return NameOfCharacter(type).empty() ? None : type;
    };
    // A later version may know more characters. If one of them leads there, the next one does here.
    constexpr int leader = 1;
    int next = known(0) != None ? 0 : 2;
    if (known(leader) != None || (slot != leader && slot != next)) return known(slot);
    return slot == leader ? known(next) : None;
}
int PlayerState::GetSpriteInventoryIndexInSlot(int slot) const
{
    auto& slots = m_values.SpriteSlots;
    return slot >= 0 && slot < int(slots.size()) ? slots[size_t(slot)] : -1;
}
int PlayerState::GetSlotForSpriteInventoryIndex(int index) const
{
    auto& slots = m_values.SpriteSlots;
    auto slot = std::find(slots.begin(), slots.end(), index);
    return slot == slots.end() ? -1 : int(slot - slots.begin());
}
bool PlayerState::GetSpriteSlotUnlocked(int slot) const
{
    auto& unlocks = m_values.SpriteSlotUnlocks;
    return slot >= 0 && slot < int(unlocks.size()) && unlocks[size_t(slot)] > 0;
}
int PlayerState::GetInventoryCount(std::string_view id) const
{
    auto count = m_values.Inventory.find(id);
    return count == m_values.Inventory.end() ? 0 : count->second;
}
bool PlayerState::IsNotificationEnabled(NotificationType type) const
{
    return BitFlags32(m_values.NotificationsEnabledFlags).IsIndexSet(int(type));
}
void PlayerState::SetFirstPlayedDate()
{
    if (m_values.FirstPlayedDate == DateTime::Min()) m_values.FirstPlayedDate = QXTime::GetCurrentTime().CurrentTime;
}

// --- editing ---------------------------------------------------------------------------------------------------------

using View = PlayerState::EditablePlayerState;

void View::AddRings(int count) { Add(V().Rings, count); }
void View::AddFreeGarnetRings(int count) { Add(V().GarnetRingsFree, count); }
void View::AddPurchasedGarnetRings(int count) { Add(V().GarnetRingsPurchased, count); }
void View::SpendGarnetRings(int count)
{
    int taken = std::min(count, V().GarnetRingsFree);
    Add(V().GarnetRingsFree, -int64_t(taken));
    if (count > taken) Add(V().GarnetRingsPurchased, -(int64_t(count) - taken));
}

void View::AddXP(int count)
{
    int32_t most = std::max(V().XP, ProgressLadderManager::GetMaxXP()); // a later version's ladder may be longer
    V().XP = int32_t(std::clamp<int64_t>(int64_t(V().XP) + count, 0, most));
}
void View::SetXP(int xp) { V().XP = std::min(xp, ProgressLadderManager::GetMaxXP()); }

void View::AddTickets(int count) { Add(V().Tickets, count); }
void View::SetWatchedLastTicketRefresh(DateTime date)
{
    if (V().NumTicketAdsUsed == 0) V().LastWatchedTicketAd = date;
    Add(V().NumTicketAdsUsed, 1);
}
void View::ResetWatchedLastTicketRefresh(DateTime date)
{
    V().NumTicketAdsUsed = 0;
    V().LastWatchedTicketAd = date;
}

void View::SetCharacterState(CharacterDefines::Type type, CharacterState state)
{
    Entry(V().CharacterStates, NameOfCharacter(type)) = state;
}
void View::SetCharacterSlots(std::span<const CharacterDefines::Type> types)
{
    bool isOther = false; // from what the player sees: else everybody stays in his place
    for (size_t i = 0; i < types.size(); ++i) isOther |= Instance().GetCharacterSlot(int(i)) != types[i];
    if (!isOther) return;
    auto& slots = V().CharacterSlots;
    auto before = slots;
    for (size_t i = 0; i < 3 && i < types.size(); ++i) slots[i] = int32_t(types[i]);
    // Whom only a later version knows stays in the team as long as there is an empty place.
    for (size_t i = 0; i < 3 && i < types.size(); ++i) {
        if (!NameOfCharacter(CharacterDefines::Type(before[i])).empty()) continue;
        auto own = slots.begin() + ptrdiff_t(i), end = slots.begin() + 3;
        auto place = *own == 0 ? own : std::find(slots.begin(), end, 0);
        if (place != end) *place = before[i];
    }
}

void View::SetSpriteInventory(std::vector<PackedSpriteState> instances, std::span<const int> slots)
{
    V().SpriteInventoryState = std::move(instances);
    int count = int(V().SpriteInventoryState.size());
    for (size_t i = 0; i < slots.size() && i < V().SpriteSlots.size(); ++i)
        V().SpriteSlots[i] = slots[i] < count ? slots[i] : -1;
}
void View::SetSpriteSlotUnlocked(int slot, bool unlocked)
{
    if (slot >= 0 && slot < int(V().SpriteSlotUnlocks.size())) V().SpriteSlotUnlocks[size_t(slot)] = unlocked;
}

void View::SetChainAMission(int index)
{
    V().ChainAMission = index;
    V().ChainAMissionProgress = V().ChainAMissionRuns = 0;
}
void View::SetChainBMission(int index)
{
    V().ChainBMission = index;
    V().ChainBMissionProgress = V().ChainBMissionRuns = 0;
}

void View::SetLastClaimDetails(int day, QXTime::QXDateTime time)
{
    V().LastClaimedDay = day;
    V().LastClaimDate = time;
}
void View::SetBestScore(int64_t score, const VJVazTypes::PlayerSnapshot& snapshot)
{
    V().BestScore = score;
    V().BestScoreSnapShotPlayerData1 = snapshot.PlayerData1;
    V().BestScoreSnapShotPlayerData2 = snapshot.PlayerData2;
}
void View::AddEnteredEvent(int id)
{
    auto& events = V().EnteredEvents;
    if (std::find(events.begin(), events.end(), id) == events.end()) events.push_back(id);
}
void View::RemoveEnteredEvent(int id)
{
    auto& events = V().EnteredEvents;
    if (auto event = std::find(events.begin(), events.end(), id); event != events.end()) events.erase(event);
}

bool View::LogFTUEActionTriggered(std::string_view name)
{
    auto& actions = V().FTUEActionsTriggered;
    if (std::find(actions.begin(), actions.end(), name) != actions.end()) return false;
    actions.emplace_back(name);
    return true;
}

void View::AddToInventory(std::string_view id, int count) { Add(Entry(V().Inventory, id), count); }
void View::RemoveFromInbox(int index) { V().LocalInboxItems.erase(V().LocalInboxItems.begin() + index); }
void View::RemoveClaimedMessage(int index)
{
    V().ClaimedRemoteInboxItems.erase(V().ClaimedRemoteInboxItems.begin() + index);
}

void View::SetNotificationEnabled(NotificationType type, bool on)
{
    BitFlags32 flags(V().NotificationsEnabledFlags);
    flags.SetIndex(int(type), on);
    V().NotificationsEnabledFlags = flags.ToInt();
}

void View::SetPlayersAge(int age)
{
    V().PlayersAge = age;
    SetPlayersAgeRange(age, age);
}
void View::SetPlayersAgeRange(int min, int max)
{
    V().PlayersAgeRangeMin = min;
    V().PlayersAgeRangeMax = max;
    V().PlayersAgeDateSet = QXTime::GetCurrentTime();
}

void View::ResetVipUpsellEventDate(DateTime date)
{
    V().CurrentVipUpsellEventDate = date;
    V().CurrentVipUpsellEventCounter = 0;
}
void View::ResetVipUpsellDailyDate(DateTime date)
{
    V().CurrentVipUpsellDailyDate = date;
    V().CurrentVipUpsellDailyCounter = 0;
}

void View::SetAppRated(std::string version)
{
    V().AppRated = true;
    V().AppRatedVersion = std::move(version);
}
void View::SetDialogManagerProperty(const std::optional<std::string>& key, const std::optional<std::string>& value)
{
    if (key) Entry(V().DialogManager, *key) = value.value_or("");
}
void View::SetTurboCharger(QXTime::QXDateTime time, float additionalModifier)
{
    V().TurboChargeAquiredTime = time;
    V().TurboChargeAdditionalMultiplier = additionalModifier;
}

void View::ChangeFriendRequestStatus(std::string_view friendCode, FriendRequestStatus status)
{
    auto& requests = V().FriendsRequests;
    auto request = std::find_if(requests.begin(), requests.end(), [&](auto& r) { return r.FriendCode == friendCode; });
    if (request == requests.end()) return;
    if (status == FriendRequestStatus::Accepted || status == FriendRequestStatus::Deleted)
        requests.erase(request);
    else
        *request = {0, std::string(friendCode), status};
}

} // namespace Krell
