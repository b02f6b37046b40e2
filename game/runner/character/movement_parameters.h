// The tuning of a runner's moves, and of the time in which nothing hurts him. See character_parameters.h for who shares
// what. Curves run over seconds unless said otherwise; their length is that of the move.
#pragma once
#include "game/runner/namespaces.h"
#include "game/track/speed_descriptor.h"

namespace Velox::Player {

struct MainTrackMovementControllerParameters {
    Curve m_laneChangeRatio;          // 0 to 1 across
    float m_fallingAcceleration = 50; // units/s²
    Curve m_jumpingHeight;            // 0 to 1 of m_jumpHeight; the rise only, what follows is a fall
    Curve m_slamSpeed;                // downwards, units/s
    Curve m_rollingSpeedMultiplier;
    float m_rollUnderAssistTime = 1; // how far ahead a roll looks for what it still has to pass under
    float m_rollEnemyInvulnerabilityGraceTime = 1;
    Curve m_lungepaddingSpeedMultiplier;
    Curve m_postEventAcceleration;                 // 0 to 1, from the intro's speed to the full one
    float m_laneChangeAcceptableHightLimit = 0.2f; // that a target lane may lie above him
    float m_jumpHeight = 2;
    Curve m_jumpGradientMultiplier;
    float m_deathReboundZVelocity = 0; // along his own forward, units/s
    Curve m_deathReboundVelocityY;
    float m_deathTripZVelocitySpeedMultiplier = 0.5f;
    Curve m_deathTripVelocityY;
    float m_deathFallTime = 2;            // before a revive is offered
    bool m_replaceTripWithSofthit = true; // a hard hit in the air that misses the head only costs rings
    Curve m_laneChangeRatioRails;
    float m_groundIntersectionTolerance = 1; // below the track that still counts as on it, but not over a gap
    Curve m_railsLaneChangeJumpHeight;       // over the progress of the change, 0 to 1
    float m_railsSpeedMultiplier = 1;
    float m_jumpToRailsArcHeightAboveRails = 4, m_jumpToRailsGravityMultiplier = 10; // of 9.8 units/s²
    float m_springJumpArcHeight = 15, m_springJumpGravityMultiplier = 5;
    float m_lungeFixedJumpGravityMultiplier = 5;
    float m_minTimeBetweenRollStreaks = 1;
    int m_numRollsPerRollStreak = 3;
    float m_introSpeedMultiplier = 0.5f;
    float m_deathLyingOnTrackDelay = 1;
    Curve m_animatedReviveHorizontalMovement; // from where he died to the track, over 0 to 1
    Utils::SpeedDescriptor::SpeedHolder m_speedMultiplierOnRevive;
    float m_swipeMemory = 0.2f; // seconds for which a jump or roll that comes a little too early is kept
};
RECORD(MainTrackMovementControllerParameters, m_laneChangeRatio, m_fallingAcceleration, m_jumpingHeight, m_slamSpeed,
       m_rollingSpeedMultiplier, m_rollUnderAssistTime, m_rollEnemyInvulnerabilityGraceTime,
       m_lungepaddingSpeedMultiplier, m_postEventAcceleration, m_laneChangeAcceptableHightLimit, m_jumpHeight,
       m_jumpGradientMultiplier, m_deathReboundZVelocity, m_deathReboundVelocityY, m_deathTripZVelocitySpeedMultiplier,
       m_deathTripVelocityY, m_deathFallTime, m_replaceTripWithSofthit, m_laneChangeRatioRails,
       m_groundIntersectionTolerance, m_railsLaneChangeJumpHeight, m_railsSpeedMultiplier,
       m_jumpToRailsArcHeightAboveRails, m_jumpToRailsGravityMultiplier, m_springJumpArcHeight,
       m_springJumpGravityMultiplier, m_lungeFixedJumpGravityMultiplier, m_minTimeBetweenRollStreaks,
       m_numRollsPerRollStreak, m_introSpeedMultiplier, m_deathLyingOnTrackDelay, m_animatedReviveHorizontalMovement,
       m_speedMultiplierOnRevive, m_swipeMemory)

struct InvincibilityParameters {
    float m_invincibleTimer = 4; // seconds after a stumble or a revive
};
RECORD(InvincibilityParameters, m_invincibleTimer)

} // namespace Velox::Player
