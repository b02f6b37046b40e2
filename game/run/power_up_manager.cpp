#include "game/run/power_up_manager.h"
#include "engine/app/random.h"
#include "game/foundation/event_dispatch.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/profile/progression/counting.h"
#include "game/profile/progression/player_stats.h"
#include "game/store/vendor.h"
#include "game/track/tracks_manager.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(PowerUpManager, SingletonComponent)
{
    PRIVATE_MEMBERS(m_basePowerUpChancePercent, m_grnBaseChancePercent, m_ringsBigBundleChancePercent,
                    m_ringsSmallBundleChancePercent, m_grnMaxPerRun, m_grnMaxPerSession, m_grnMaxPerDay,
                    Event_PlayerStateLoadComplete, Event_ResetRunning, Event_StartRunning, Event_OnPlayerDeath,
                    Event_EndRunning)
    READONLY(GRNCollectedToday, GRNCollectedToday)
}

void PowerUpManager::OnCreate()
{
    SceneSingleton::OnCreate();
    m_lastDaySpawnedGRN = QXTime::GetCurrentTime();
    if (auto profile = PlayerState::Instance()) Event_PlayerStateLoadComplete(profile.get());
}
void PowerUpManager::OnStart()
{
    using enum QXEventDispatch::Priority;
    for (auto* event : {"ResetRunning", "StartRunning", "EndRunning"}) QXEventDispatch::RegisterInterest(event, this);
    for (auto* event : {"PlayerStateLoadComplete", "OnPlayerDeath"})
        QXEventDispatch::RegisterInterest(event, this, Highest);
}

// --- chances ---------------------------------------------------------------------------------------------------------

struct Chance {
    PowerUp::Type type;
    float percent;
};
static std::optional<PowerUp::Type> Draw(std::span<const Chance> chances)
{
    float drawn = Random::Float(0, 100), sum = 0;
    for (auto& [type, percent] : chances)
        if (drawn < (sum += percent)) return type;
    return {};
}

// What a companion with that ability adds.
template<class T, class Number> static float Extra(Number (T::*amount)(const SpriteInstance&, bool) const)
{
    Ref<SpriteInstance> companion;
    auto ability = SpriteInventory::GetEquippedBehaviour<T>(companion);
    return ability ? float(((*ability).*amount)(*companion, false)) : 0;
}

std::optional<PowerUp::Type> PowerUpManager::PickRandomPowerUp(bool isMainTrack, const PowerUp& placement) const
{
    using enum PowerUp::Type;
    auto tracks = TracksManager::Instance();
    bool allowsGrapnel =
        isMainTrack && tracks && tracks->CanSpawnGrapnel() && !TutorialView::Current().ShowJunctionTutorial();
    float base = m_basePowerUpChancePercent;
    Chance chances[] = {{Grapnel, allowsGrapnel ? base + Extra(&GrapnelChanceBehaviour::GetExtraChance) : 0},
                        {Magnet, base + Extra(&RingMagnetChanceBehaviour::GetExtraChance)},
                        {Shield, base + Extra(&ShieldChanceBehaviour::GetExtraChance)},
                        {ScoreDoubler, base + Extra(&TwoTimesMultiplierChanceBehaviour::GetFrequencyFactor)}};
    bool isRandom = placement.m_powerUpType == RandomPowerUp;
    const bool included[] = {placement.m_randomIncludesGrapnel, placement.m_randomIncludesMagnet,
                             placement.m_randomIncludesShield, placement.m_randomIncludesScoreDoubler};
    if (isRandom)
        for (size_t i = 0; i < std::size(chances); ++i)
            if (!included[i]) chances[i].percent = 0;

    Ref<SpriteInstance> companion;
    if (SpriteInventory::GetEquippedBehaviour<IncreasePowerupChancesMax>(companion)) {
        if (!isRandom) return placement.m_powerUpType;
        auto kinds = std::ranges::count(included, true); // the beam counts even where it can't come up
        for (auto& chance : chances)
            if (chance.percent != 0) chance.percent = 100 / float(kinds);
    }
    return Draw(chances);
}

std::optional<PowerUp::Type> PowerUpManager::PickGRNOrBundles()
{
    CheckChangeDay();
    const Chance chances[] = {{PowerUp::Type::GarnetRing, IsGRNCapReached() ? 0 : m_grnBaseChancePercent},
                              {PowerUp::Type::RingsLarge, m_ringsBigBundleChancePercent},
                              {PowerUp::Type::RingsSmall, m_ringsSmallBundleChancePercent}};
    return Draw(chances);
}

bool PowerUpManager::CanSpawnNoRandomPowerUp(PowerUp::Type type, bool isMainTrack, const PowerUp& placement)
{
    using enum PowerUp::Type;
    bool isBundle = type == RingsSmall || type == RingsLarge || type == RandomGRNorRingBundles || type == GarnetRing;
    return (isBundle ? PickGRNOrBundles() : PickRandomPowerUp(isMainTrack, placement)) == type;
}

// --- premium rings ---------------------------------------------------------------------------------------------------

bool PowerUpManager::IsGRNCapReached() const
{
    return Counted(PlayerStat::GRNCollected_Run) + m_numGRNSOnTrack >= m_grnMaxPerRun ||
           Counted(PlayerStat::GRNCollected_Session) + m_numGRNSOnTrack >= m_grnMaxPerSession ||
           m_numGRNCollectedToday + m_numGRNSOnTrack >= m_grnMaxPerDay;
}

void PowerUpManager::GRNCollected()
{
    if (auto stats = PlayerStats::Instance()) stats->IncreaseStatBy(GenericPlayerStat::GRNCollected, 1);
    ++m_numGRNCollectedToday;
}

void PowerUpManager::CheckChangeDay()
{
    auto now = QXTime::GetCurrentTime();
    if (!now.IsTrustedTime) return;
    auto passed = now.CurrentTime - m_lastDaySpawnedGRN.CurrentTime; // below zero: the clock has been put back since
    bool isSameDay = passed < TimeSpan::FromDays(1) && -passed < TimeSpan::FromDays(1);
    if (m_lastDaySpawnedGRN.IsTrustedTime && isSameDay) return;
    m_lastDaySpawnedGRN = now;
    m_numGRNCollectedToday = 0;
}

void PowerUpManager::BankGarnetRings(PlayerStateWriter& writer)
{
    int64_t collected = Counted(PlayerStat::GRNCollected_Run);
    RewardContext found("GarnetRing", int(collected - m_grnGrantedThisRun), AnalyticsReason::CollectedInRun);
    auto vendor = Vendor::Instance();
    if (vendor && found.Quantity > 0 && vendor->RewardContent(found, writer)) m_grnGrantedThisRun = collected;
    writer.PlayerState().SetLastDataSpawnedGRN(m_lastDaySpawnedGRN);
    writer.PlayerState().setNumGRNCollectedToday(m_numGRNCollectedToday);
}

void PowerUpManager::Event_PlayerStateLoadComplete(PlayerState* profile)
{
    m_lastDaySpawnedGRN = profile->Values().LastDaySpawnedGRN;
    m_numGRNCollectedToday = profile->Values().NumGRNCollectedToday;
}
void PowerUpManager::Event_StartRunning()
{
    m_grnGrantedThisRun = 0;
    CheckChangeDay();
}
void PowerUpManager::Event_OnPlayerDeath(PlayerStateWriter* writer) { BankGarnetRings(*writer); }
// A run may end without a death, or with rings that were collected after it.
void PowerUpManager::Event_EndRunning(PlayerStateWriter* writer, const std::string&)
{
    if (writer) BankGarnetRings(*writer);
}

} // namespace Krell
