// The statistics that PlayerStats counts, and which of them each kind of count goes to.
//
// A statistic's name is its kind and its period, for some with a character before: "Korvo_DistanceRun_Run". Profiles
// and saved state hold the names, content holds the numbers: add new ones at the end and rename none.
#pragma once
#include "game/foundation/character_defines.h"
#include "game/foundation/long_enumerations.h"

namespace Krell {

// clang-format off
#define PLAYER_STATS \
    RealMoneyPurchases_TotalProfile, NumberOfRuns_Session, NumberOfRuns_TotalProfile, RingsCollected_Run, \
    RingsCollected_Session, RingsCollected_TotalDevice, RingsCollected_TotalProfile, RingsBanked_Run, \
    RingsBanked_Session, RingsBanked_TotalDevice, RingsBanked_TotalProfile, DistanceRun_Run, \
    DistanceRun_Session, DistanceRun_TotalDevice, DistanceRun_TotalProfile, Jorrin_DistanceRun_Run, \
    Jorrin_DistanceRun_Session, Jorrin_DistanceRun_TotalDevice, Jorrin_DistanceRun_TotalProfile, \
    Korvo_DistanceRun_Run, Korvo_DistanceRun_Session, Korvo_DistanceRun_TotalDevice, \
    Korvo_DistanceRun_TotalProfile, Brund_DistanceRun_Run, Brund_DistanceRun_Session, \
    Brund_DistanceRun_TotalDevice, Brund_DistanceRun_TotalProfile, Lira_DistanceRun_Run, \
    Lira_DistanceRun_Session, Lira_DistanceRun_TotalDevice, Lira_DistanceRun_TotalProfile, \
    Wrenna_DistanceRun_Run, Wrenna_DistanceRun_Session, Wrenna_DistanceRun_TotalDevice, \
    Wrenna_DistanceRun_TotalProfile, TimeRun_Stage, TimeRun_Run, TimeRun_TotalProfile, GRNCollected_Run, \
    GRNCollected_Session, GRNCollected_TotalDevice, GRNCollected_TotalProfile, \
    CharactersUnlocked_TotalProfile, CharactersFullyUpgraded_TotalProfile, SpritesUnlocked_TotalProfile, \
    SpritesEvolved_TotalProfile, SpritesFullyEvolved_TotalProfile, DailyEventPlayed_TotalProfile, \
    ProgressEventPlayed_TotalProfile, MissionsCompleted_TotalProfile, EnemiesDestroyed_Run, BeeDestroyed_Run, \
    CrabDestroyed_Run, RollikDestroyed_Run, UsedLunge_Run, Jorrin_UsedLunge_Run, Korvo_UsedLunge_Run, \
    Brund_UsedLunge_Run, Lira_UsedLunge_Run, Wrenna_UsedLunge_Run, LungeDistance_Run, Deaths_Run, \
    Jorrin_Deaths_Run, Korvo_Deaths_Run, Brund_Deaths_Run, Lira_Deaths_Run, Wrenna_Deaths_Run, UsedRevive_Run, \
    UsedRevive_Session, UsedRevive_TotalDevice, UsedRevive_TotalProfile, ChangedLane_Run, \
    SwappedCharacters_Run, SwappedCharacters_Session, SwappedCharacters_TotalDevice, \
    SwappedCharacters_TotalProfile, UsedSprite_TotalProfile, UsedDurableSprite_TotalProfile, \
    UsedConsumableSprite_TotalProfile, JumpedInTheAir_Run, JumpedObstacle_Run, JumpedEnemy_Run, UsedRoll_Run, \
    RollDistance_Run, DroppedRings_Run, UsedSpring_Run, RankingEventPlayed_TotalProfile, \
    GlobalEventPlayed_TotalProfile, OrbsCollected_Run, CollectedPowerup_Run, UsedLungepad_Run, \
    EnteredHoop_Run, UsedGrapnel_Run, GrapnelDistance_Run, RailGrindDistance_Run, NearMiss_Run, Stages_Run, \
    Jorrin_Stages_Run, Korvo_Stages_Run, Brund_Stages_Run, Lira_Stages_Run, Wrenna_Stages_Run, Junctions_Run, \
    PaidRevive_Stage, PaidRevive_Run, GRNSpentReviving_Stage, GRNSpentReviving_Run, \
    FreeCharacterAbilityRevive_Stage, FreeCharacterAbilityRevive_Run, FreeSpriteRevive_Stage, \
    FreeSpriteRevive_Run, FreeVIPRevive_Stage, FreeVIPRevive_Run, FreeVideoRevive_Stage, FreeVideoRevive_Run, \
    MissionSkipped_TotalProfile, DistanceRun_Stage, RingsCollected_Stage, RingsBanked_Stage, \
    GRNCollected_Stage, OrbsCollected_Stage, Deaths_Stage, UsedRevive_Stage, UsedLunge_Stage, \
    SmashedObjectsDuringLunge_Stage, UsedGrapnel_Stage, CollectedMagnet_Stage, CollectedMagnet_Run, \
    CollectedShield_Stage, CollectedShield_Run, CollectedScoreDoubler_Stage, CollectedScoreDoubler_Run, \
    RingsCollectedWithMagnet_Stage, DamageAvoidedDistance_Run, UsedEvolvedSprite_Run, \
    NumSessions_TotalProfile, TimeGameOpen_Session, TimeGameOpen_TotalProfile, TimeRun_Session, \
    HeadStartUsed_Run, HeadStartUsed_Stage, HeadStartUsed_TotalProfile, FinalLungeUsed_Run, \
    FinalLungeUsed_Stage, FinalLungeUsed_TotalProfile, GRNCollected_BetweenRevives, \
    RingsBundleSmallCollected_Run, RingsBundleSmallCollected_Stage, RingsBundleSmallCollected_TotalProfile, \
    RingsBundleBigCollected_Run, RingsBundleBigCollected_Stage, RingsBundleBigCollected_TotalProfile, \
    RingsMissedAprox_Run, RingsMissedAprox_Stage, RingsMissedAprox_TotalProfile, GRNMissedAprox_Run, \
    GRNMissedAprox_Stage, GRNMissedAprox_TotalProfile, RailGrindDistanceGround_Run, \
    RailGrindDistanceRails_Run, FramesDrawnRunning_Run, ComboAccumulation_Run, InboxVisit_Session, \
    RateUsDialogShown_TotalProfile, Ossik_DistanceRun_Run, Ossik_DistanceRun_Session, \
    Ossik_DistanceRun_TotalDevice, Ossik_DistanceRun_TotalProfile, Ossik_UsedLunge_Run, Ossik_Deaths_Run, \
    Ossik_Stages_Run, MinesDestroyed_Run, BossHit_Run, BossHit_Session, BossHit_TotalProfile, VorbaldHit_Run, \
    VorbaldHit_Session, VorbaldHit_TotalProfile, RealMoneyPurchases_Session, SmashedObjectsDuringLunge_Run, \
    SmashedObjectsDuringLunge_TotalProfile, RingsCollectedWithMagnet_Run, \
    RingsCollectedWithMagnet_TotalProfile, UsedConsumableSprite_Run, UsedSprite_Run, UsedDurableSprite_Run, \
    TurboChargeRewarded_Session, TurboChargeRewarded_TotalProfile, Graff_DistanceRun_Run, \
    Graff_DistanceRun_Session, Graff_DistanceRun_TotalDevice, Graff_DistanceRun_TotalProfile, \
    Graff_UsedLunge_Run, Graff_Deaths_Run, Graff_Stages_Run

// The kinds are the names of PLAYER_STATS without character and period. A statistic whose kind
// isn't listed here doesn't compile, whereas a kind that no statistic uses merely gets empty
// groups. A kind must not contain an underscore, because the name is cut at its first and last
// one: "Big_Deaths_Run" would be read as the kind Deaths with a character called Big. Names are
// compared whole, so RingsCollected and RingsCollectedWithMagnet don't get in each other's way.
#define GENERIC_STATS \
    RealMoneyPurchases, NumberOfRuns, RingsCollected, RingsBanked, DistanceRun, TimeRun, GRNCollected, \
    CharactersUnlocked, CharactersFullyUpgraded, SpritesUnlocked, SpritesEvolved, SpritesFullyEvolved, \
    DailyEventPlayed, ProgressEventPlayed, MissionsCompleted, EnemiesDestroyed, BeeDestroyed, CrabDestroyed, \
    RollikDestroyed, UsedLunge, LungeDistance, Deaths, UsedRevive, ChangedLane, SwappedCharacters, UsedSprite, \
    UsedDurableSprite, UsedConsumableSprite, JumpedInTheAir, JumpedObstacle, JumpedEnemy, UsedRoll, \
    RollDistance, DroppedRings, UsedSpring, RankingEventPlayed, GlobalEventPlayed, OrbsCollected, \
    CollectedPowerup, UsedLungepad, EnteredHoop, UsedGrapnel, GrapnelDistance, RailGrindDistance, NearMiss, \
    Stages, Junctions, PaidRevive, GRNSpentReviving, FreeCharacterAbilityRevive, FreeSpriteRevive, \
    FreeVIPRevive, FreeVideoRevive, MissionSkipped, SmashedObjectsDuringLunge, CollectedMagnet, \
    CollectedScoreDoubler, CollectedShield, RingsCollectedWithMagnet, DamageAvoidedDistance, \
    UsedEvolvedSprite, NumSessions, TimeGameOpen, HeadStartUsed, FinalLungeUsed, RingsBundleSmallCollected, \
    RingsBundleBigCollected, RingsMissedAprox, GRNMissedAprox, RailGrindDistanceGround, \
    RailGrindDistanceRails, FramesDrawnRunning, ComboAccumulation, InboxVisit, RateUsDialogShown, \
    MinesDestroyed, BossHit, VorbaldHit, TurboChargeRewarded
// clang-format on

// The class PlayerStats names these two Stat and GenericStat.
enum class PlayerStat : int32_t { PLAYER_STATS };
// The enumerators have no values of their own, so they run from 0 without gaps and equal the
// positions of the names in the table's list of kinds. The lookup multiplies this number to find a
// group and doesn't check it, so only values of this enumeration may be passed. One kind usually
// covers several statistics: DistanceRun (4) stands for the five without a character, for Run,
// Session, TotalDevice, TotalProfile and Stage.
enum class GenericPlayerStat : int32_t { GENERIC_STATS };

// When a statistic starts again from 0.
enum class StatPeriod : uint8_t { Stage, Run, Session, BetweenRevives, TotalDevice, TotalProfile };
// A new period has to be entered in the enumeration, in this line and in kPeriods of the table's
// source, at the same place in each. The number is used directly as a group's key: Stage is 0 and
// TotalProfile 5. A value that kPeriods lacks would read beyond the groups' bounds. A period may
// hold very little; BetweenRevives has GRNCollected_BetweenRevives alone.
ENUM(StatPeriod, Stage, Run, Session, BetweenRevives, TotalDevice, TotalProfile)

struct PlayerStatTable {
// Drops the name and leaves +1, so that a list of three names becomes +1 +1 +1, which is 3. The
// counts below thus follow the lists by themselves when a name is added.
#define ONE_MORE_(name) +1
    // Statistics are numbered from 0 to Count - 1, which lets the table run over them with a plain
    // index and cast it to PlayerStat. The table's arrays have this size, and its group positions
    // are held in 16 bits, so Count has to stay below 65536.
    static constexpr int Count = FOR_EACH(ONE_MORE_, PLAYER_STATS);
    // Together with the number of characters this sets how many groups there are by kind. With
    // eight places for characters, the first of which means none, each further kind adds eight
    // groups, most of which may be empty.
    static constexpr int GenericCount = FOR_EACH(ONE_MORE_, GENERIC_STATS);
#undef ONE_MORE_

    // All lists are in order of the statistics' numbers.
    static std::span<const PlayerStat> Of(StatPeriod period);
    // What a count of this kind goes to, whoever runs; and what it goes to besides while that character runs.
    static std::span<const PlayerStat> Of(GenericPlayerStat kind);
    // The list never overlaps with the one for the kind alone, because a statistic belongs to
    // exactly one group; whoever counts has to go through both. For UsedLunge the kind alone gives
    // UsedLunge_Run and UsedLunge_Stage, and with Jorrin this gives Jorrin_UsedLunge_Run. The
    // result is empty for a number that names no character in the table, and for kinds that aren't
    // kept by character, such as RingsCollected.
    static std::span<const PlayerStat> Of(GenericPlayerStat kind, CharacterDefines::Type character);
};

} // namespace Krell
