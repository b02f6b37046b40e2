// MissionCriteria: one thing of play that can be measured, for missions and timed events. The table of all of them
// stands in MissionManager.
#pragma once
#include "engine/render/picture.h"
#include "game/foundation/language.h"
#include "game/foundation/long_enumerations.h"

namespace Krell {

// clang-format off
#define MISSION_CRITERIA \
    CriteriaDistance, CriteriaCollectRings, CriteriaBankRings, CriteriaScore, CriteriaDestroyEnemy, \
    CriteriaDestroyBee, CriteriaDestroyCrab, CriteriaDestroyRollik, CriteriaUseLunge, CriteriaLungeDistance, \
    CriteriaUseRevive, CriteriaChangeLanes, CriteriaSwapCharacters, CriteriaUseSprite, \
    CriteriaUseConsumableSprite, CriteriaUseDurableSprite, CriteriaJump, CriteriaJumpObstacle, CriteriaJumpEnemy, \
    CriteriaRoll, CriteriaRollDistance, CriteriaDropRings, CriteriaUsedSpring, CriteriaCollectOrbs, \
    CriteriaUsedPowerup, CriteriaUsedLungepad, CriteriaEnteredHoop, CriteriaComboLength, CriteriaUseGrapnel, \
    CriteriaGrapnelDistance, CriteriaRailDistance, CriteriaNearMiss, CriteriaSmashObjectsDuringLunge, \
    CriteriaUseMagnet, CriteriaUseX2Multiplier, CriteriaUseShield, CriteriaCollectRingsWithMagnet, \
    CriteriaAvoidDamageDistance, CriteriaUseEvolvedSprite, CriteriaAccumulateCombo, CriteriaDestroyMines, \
    CriteriaCharacterLevel, CriteriaHitVorbald
// clang-format on

class MissionCriteria {
public:
    // Missions name a criterion by its kind, events by its key.
    enum class CriteriaType { MISSION_CRITERIA };

    MissionCriteria();
    int64_t GetProgress() const;         // as it stands
    int64_t GetStartingProgress() const; // where a measurement begins
    // Progress is the best value seen, not a sum of differences.
    bool IsPeakCriteria() const { return m_type == CriteriaType::CriteriaComboLength; }
    int CompareTo(const MissionCriteria& other) const { return m_key.compare(other.m_key); }

    // Empty while there is no table of texts.
    std::string InfoText() const;
    std::string GoalText() const;

    std::string m_key; // unique; server and saved events know the criterion by it
    Asset<Picture> m_image;
    LanguageStringIdentifier m_infoText{}, m_goalText{};
    CriteriaType m_type{};
    PlayerStat m_playerStat;     // at first the distance of a run
    bool m_usePlayerStat = true; // else score, combo and the runner's level have values of their own
};
ENUM(MissionCriteria::CriteriaType, MISSION_CRITERIA)
RECORD(MissionCriteria, m_key, m_image, m_infoText, m_goalText, m_type, m_playerStat, m_usePlayerStat)

} // namespace Krell
