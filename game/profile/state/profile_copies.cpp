#include "game/profile/state/profile_copies.h"
#include "engine/app/time.h"
#include "engine/base/number.h"
#include "game/core/crc32.h"
#include "game/foundation/platform.h"
#include "game/platform/device_utils.h"

namespace Krell {

// Written without anybody playing: how long the game was open, tickets that came with time, letters without a gift,
// what was advertised or asked. A change of the volume is no reason to give up another device's profile either.
// The checksum below hangs on this list: a version with another one takes a copy for uncounted until it has changed it.
static bool IsBookKeeping(std::string_view entry)
{
    constexpr std::string_view beginnings[] = {"ActiveFTUEPhases",        // they begin by themselves
                                               "ClaimedRemoteInboxItems", // what they held stands elsewhere
                                               "CurrentTargettedOffer",
                                               "CurrentVipUpsell",
                                               "DeviceNotificationPromptShown",
                                               "DialogManager",
                                               "FriendsRequests.Item.Request", // the server knows how they stand
                                               "InGameNotificationPromptShown",
                                               "LastSpriteDropRefresh",
                                               "LastTicketRefresh",
                                               "LastWatchedTicketAd",
                                               "LocalInboxItems",
                                               "MusicVolume",
                                               "NextInboxId",
                                               "NumTicketAdsUsed=0",
                                               "SFXVolume",
                                               "Stats.Item[Changes", // the counts below
                                               "Stats.Item[NumSessions_",
                                               "Stats.Item[RateUsDialogShown_",
                                               "Stats.Item[TimeGameOpen_",
                                               "TargettedOfferImpression",
                                               "TargettedOfferPurchaseID",
                                               "Tickets"};
    return std::ranges::any_of(beginnings, [=](auto beginning) { return entry.starts_with(beginning); }) &&
           !entry.starts_with("LocalInboxItems.Item.ProductId");
}

// What only `copy` has, sorted and without its place in a list: a letter that goes moves the gifts behind it.
static std::vector<std::string> PossessionsOnlyIn(const PlayerStateDictionary& copy, const PlayerStateDictionary& other)
{
    std::vector<std::pair<std::string, std::string>> pairs;
    std::ranges::set_difference(copy.getDictionary(), other.getDictionary(), std::back_inserter(pairs));
    std::vector<std::string> possessions;
    for (auto& [key, value] : pairs) {
        auto place = key.find("Item[");
        bool isInList = place != key.npos && isdigit(uint8_t(key[place + 5]));
        auto entry = (isInList ? key.substr(0, place + 4) + key.substr(key.find(']', place) + 1) : key) + "=" + value;
        if (!IsBookKeeping(entry)) possessions.push_back(std::move(entry));
    }
    std::ranges::sort(possessions);
    return possessions;
}

bool ProfileCopies::HasProgress(const PlayerStateDictionary& before, const PlayerStateDictionary& now)
{
    return !std::ranges::includes(PossessionsOnlyIn(before, now), PossessionsOnlyIn(now, before));
}

// --- the counts ------------------------------------------------------------------------------------------------------

// They stand among the statistics, which every version of the game carries along. Beside them is a checksum of all that
// was there at the last count.
static const std::string kChangesOf = "Changes_", kChecksum = "ChangesChecksum"; // a device follows the first
static const std::string kCounts = "Stats.Item[" + kChangesOf;                   // how the keys of all counts begin
static std::string KeyOf(const std::string& stat) { return "Stats.Item[" + stat + "]"; }

static int64_t CountIn(const PlayerStateDictionary& copy, const std::string& key)
{
    auto count = Parse<int64_t>(copy.ExtractData(key)).value_or(0);
    return count < DateTime::Max().Ticks() ? count : 0; // damaged
}
static std::string OwnStat() { return kChangesOf + ToText(QXCRC32::Generate(QXPlugin::Utils::GetDeviceIdBackup())); }
int64_t ProfileCopies::OwnCount(const PlayerStateDictionary& copy) { return CountIn(copy, KeyOf(OwnStat())); }
int64_t ProfileCopies::RunsIn(const PlayerStateDictionary& copy)
{
    return CountIn(copy, KeyOf("NumberOfRuns_TotalProfile"));
}
static uint32_t ChecksumOf(const std::vector<std::string>& possessions)
{
    uint32_t sum = 0;
    for (auto& possession : possessions) sum += QXCRC32::Generate(possession, QXCRC32::Case::AsIs);
    return sum;
}

void ProfileCopies::CountChange(const PlayerStateDictionary& before, PlayerStateDictionary& now,
                                PlayerStateWriter& writer)
{
    if (Platform::IsVuzuzeVadirivi()) return; // it meets no other copy, and names no device
    auto gone = PossessionsOnlyIn(before, now), come = PossessionsOnlyIn(now, before);
    bool areTicketsGiven = writer.MessageClaim && CountIn(now, "Tickets") > CountIn(before, "Tickets");
    if (gone == come && !areTicketsGiven) return; // others come with time
    auto set = [&](const std::string& stat, int64_t value) {
        writer.PlayerState().SetStat(stat, value);
        now.Edit()[KeyOf(stat)] = ToText(value);
    };
    auto checksum = Parse<uint32_t>(before.ExtractData(KeyOf(kChecksum))).value_or(0);
    // By the clock: a device that has lost its latest files must not give the same count to other changes. Once the
    // clock has been ahead, the counts stay ahead of it: then it gives the size of the step.
    constexpr int64_t kMostStep = 1'000'003; // 0.1 s; a prime, as some clocks tell no more than milliseconds
    int64_t ticks = Time::DeviceUtc().Ticks();
    // What has only gone is used up or over, as an event that he entered: nobody would miss that.
    if (areTicketsGiven || !std::ranges::includes(gone, come))
        set(OwnStat(), std::max(OwnCount(now) + 1 + ticks % kMostStep, ticks));
    set(kChecksum, checksum + ChecksumOf(come) - ChecksumOf(gone));
}

bool ProfileCopies::IsCounted(const PlayerStateDictionary& copy)
{
    return !copy.HasContents() || copy.ExtractData(KeyOf(kChecksum)) == ToText(ChecksumOf(PossessionsOnlyIn(copy, {})));
}

bool ProfileCopies::Includes(const PlayerStateDictionary& all, const PlayerStateDictionary& part)
{
    return std::ranges::all_of(part.getDictionary(), [&](auto& pair) {
        return !pair.first.starts_with(kCounts) || CountIn(all, pair.first) >= CountIn(part, pair.first);
    });
}

bool ProfileCopies::HaveMet(const PlayerStateDictionary& one, const PlayerStateDictionary& other)
{
    return std::ranges::any_of(one.getDictionary(), [&](auto& pair) {
        return pair.first.starts_with(kCounts) && CountIn(one, pair.first) > 0 && CountIn(other, pair.first) > 0;
    });
}

void ProfileCopies::Settle(const PlayerStateDictionary& other)
{
    PlayerState settled;
    other.ToPlayerState(settled);
    WithPlayerStateWriter("Changes of another copy", [&](PlayerStateWriter& writer) {
        auto own = writer.PlayerState().Instance()->Stats;
        for (auto& [stat, count] : settled->Stats)
            if (stat.starts_with(kChangesOf) && count > own[stat]) writer.PlayerState().SetStat(stat, count);
    });
}

} // namespace Krell
