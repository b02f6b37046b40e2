// The runners' tuning: six sets, authored once in the scene for everybody and once more on those who differ.
//
// A character looks for an override among its own objects and takes the default set otherwise. It keeps a hold on the
// set, not a copy: to change a default changes it for all who share it.
//
//     m_parameters = ParametersOf<CharacterParameters>(Owner());
//     float length = m_parameters->m_lungeDuration;
#pragma once
#include "engine/maths/curve.h"
#include "engine/objects/template.h"
#include "engine/physics/body.h"
#include "game/core/scene_singleton.h"
#include "game/foundation/long_enumerations.h"
#include "game/runner/character/movement_parameters.h"
#include "game/runner/namespaces.h"

namespace Velox::Player {

struct CharacterParameters {
    bool m_debugInvincible = false; // for development: neither hits nor gaps do any harm
    OverlayPageIdentifier m_grapnelTutorialPage{};
    float m_variableGapProportionOfTotalJumpDistance = 0.75f;
    bool m_fallUnderTrack = false; // lanes far above may be passed under; counts only in the default set
    float m_lungeingChargePerRing = 10;
    float m_lungeDuration = 5; // seconds, as all that follow with Duration, Time or Length
    float m_lungeingSpeedMultiplier = 1.3f;
    float m_lungeEndClearDistance = 30, m_afterReviveClearDistance = 30;
    float m_smashModeDuration = 10, m_magnetModeDuration = 10, m_shieldModeDuration = 10;
    float m_shieldBreakTime = 0.25f; // what a hit leaves of the shield at most
    float m_scoreDoublerModeDuration = 10;
    std::vector<int> m_reviveCosts{1, 2, 4};
    int m_numAdRevives = 1; // in a run
    float m_cooldownTimeBetweenNearMisses = 0;
    Interpolation m_rigidbodyInterpolation = Interpolation::Interpolate;
};
RECORD(CharacterParameters, m_debugInvincible, m_grapnelTutorialPage, m_variableGapProportionOfTotalJumpDistance,
       m_fallUnderTrack, m_lungeingChargePerRing, m_lungeDuration, m_lungeingSpeedMultiplier, m_lungeEndClearDistance,
       m_afterReviveClearDistance, m_smashModeDuration, m_magnetModeDuration, m_shieldModeDuration, m_shieldBreakTime,
       m_scoreDoublerModeDuration, m_reviveCosts, m_numAdRevives, m_cooldownTimeBetweenNearMisses,
       m_rigidbodyInterpolation)

struct AnimationControllerParameters {
    Curve m_leanCurve;                   // over the progress of a lane change
    Curve m_gradientAnimationMultiplier; // of the running speed, over the pitch of the track: 0 to 360 degrees
    float m_reviveFromGapAnimationLength = 3.8f;
    float m_reviveFromGroundAnimationLength = 2.43f;
};
RECORD(AnimationControllerParameters, m_leanCurve, m_gradientAnimationMultiplier, m_reviveFromGapAnimationLength,
       m_reviveFromGroundAnimationLength)

// How team mates come running beside the one who runs.
struct CharacterSwapControllerParameters {
    float m_fallBackDistance = 20;         // behind their place, where they come from and go to
    Curve m_leavingCurve, m_arrivingCurve; // 0 to 1 over the time that it takes
    Vector3 m_swapOffsetFromCenterLane;    // of the right one, from the middle lane
    float m_characterSwapTime = 2;
};
RECORD(CharacterSwapControllerParameters, m_fallBackDistance, m_leavingCurve, m_arrivingCurve,
       m_swapOffsetFromCenterLane, m_characterSwapTime)

struct GrapnelControllerParameters {
    float m_grapnelSpeedMultiplier = 1.4f;
    float m_grapnelHangingDistance = 3, m_grapnelHangingBehindDistance = 3; // from the point on the beam
    int m_grapnelMinLength = 5;                                             // segments
    int m_grapnelExtraLengthPerLevel = 1;
    float m_grapnelLaunchTime = 1;                 // of the jump up to the beam
    float m_grapnelLaunchPull = 1;                 // after which most of the way to the hanging place is done
    float m_grapnelLaunchWhipLengthDragFactor = 1; // speed lost for each unit that is left of that way
    float m_grapnelTiltSensitivity = 1.5f;
    float m_grapnelMaxAngle = 60; // degrees, at full tilt
    float m_grapnelUserPull = 1;
    float m_grapnelCharacterRotationFactor = 1, m_grapnelCharacterRotationSmoothing = 0.1f;
    float m_grapnelMagnetRange = 10, m_grapnelMagnetAttractionTime = 0.4f;
    float m_grapnelAirResistance = 0.4f;
    Asset<Template> m_grapnelWhipModel; // stretched along z, with a child "grapnel_mesh"
};
RECORD(GrapnelControllerParameters, m_grapnelSpeedMultiplier, m_grapnelHangingDistance, m_grapnelHangingBehindDistance,
       m_grapnelMinLength, m_grapnelExtraLengthPerLevel, m_grapnelLaunchTime, m_grapnelLaunchPull,
       m_grapnelLaunchWhipLengthDragFactor, m_grapnelTiltSensitivity, m_grapnelMaxAngle, m_grapnelUserPull,
       m_grapnelCharacterRotationFactor, m_grapnelCharacterRotationSmoothing, m_grapnelMagnetRange,
       m_grapnelMagnetAttractionTime, m_grapnelAirResistance, m_grapnelWhipModel)

class CharacterDefaultParameters : public SceneSingleton<CharacterDefaultParameters> {
    TYPE(CharacterDefaultParameters)
public:
    void OnCreate() override;

    CharacterParameters m_characterParameters;
    MainTrackMovementControllerParameters m_mainTrackMovementControllerParameters;
    AnimationControllerParameters m_animationControllerParameters;
    CharacterSwapControllerParameters m_characterSwapControllerParameters;
    GrapnelControllerParameters m_grapnelControllerParameters;
    InvincibilityParameters m_invincibilityParameters;
    Ref<SceneObject> m_characterCollidables; // carries the colliders of characters without their own
};

class CharacterParametersOverride : public Component {
    TYPE(CharacterParametersOverride)
public:
    CharacterParameters m_characterParameters;
};
class MainTrackMovementControllerParametersOverride : public Component {
    TYPE(MainTrackMovementControllerParametersOverride)
public:
    MainTrackMovementControllerParameters m_mainTrackMovementParameters;
};
class AnimationControllerParametersOverride : public Component {
    TYPE(AnimationControllerParametersOverride)
public:
    AnimationControllerParameters m_animationParameters;
};
class CharacterSwapControllerParametersOverride : public Component {
    TYPE(CharacterSwapControllerParametersOverride)
public:
    CharacterSwapControllerParameters m_characterSwapParameters;
};
class GrapnelControllerParametersOverride : public Component {
    TYPE(GrapnelControllerParametersOverride)
public:
    GrapnelControllerParameters m_grapnelParameters;
};
class InvincibilityParametersOverride : public Component {
    TYPE(InvincibilityParametersOverride)
public:
    InvincibilityParameters m_invincibilityParameters;
};

// A hold on the set that counts for a character. It throws when used after its owner is gone.
template<class T> class ParametersOf {
public:
    ParametersOf() = default;
    explicit ParametersOf(const SceneObject& character); // for each of the six sets

    const T* operator->() const { return &**this; }
    const T& operator*() const
    {
        (void)*m_keeper;
        return *m_set;
    }
    explicit operator bool() const { return bool(m_keeper); }

private:
    Ref<Component> m_keeper;
    const T* m_set = nullptr;
};

} // namespace Velox::Player

namespace Krell {
using Velox::Player::CharacterDefaultParameters;
using Velox::Player::CharacterParameters;
}
