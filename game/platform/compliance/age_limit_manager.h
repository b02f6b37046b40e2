// AgeLimitManager: which features the player's age closes to him, and the ranges in which ages are told. In the kids'
// edition every one is closed.
//
// The profile knows the age, so the source stands on a higher floor: game/services/age_limit_manager.cpp.
#pragma once
#include "game/core/scene_singleton.h"

namespace Krell {

class PlayerState;
class PlayerStateWriter;

enum class FeatureAgeRangeGated {
    None = 0,
    InterstitialAdverts_NOT_IN_USE = 2,
    RewardedAdverts_NOT_IN_USE = 4,
    Social = 8,
    Notifications = 16
};
ENUM(FeatureAgeRangeGated, None, InterstitialAdverts_NOT_IN_USE, RewardedAdverts_NOT_IN_USE, Social, Notifications)

struct FeatureRestriction {
    FeatureAgeRangeGated m_feature{};
    bool m_defaultBlockValue = false; // closed to those under age
    bool m_enableRestriction = true;  // his age counts at all
};
RECORD(FeatureRestriction, m_feature, m_defaultBlockValue, m_enableRestriction)

class AgeLimitFeatureRestriction : public Component {
    TYPE(AgeLimitFeatureRestriction)
public:
    bool IsFeatureControlled(FeatureAgeRangeGated feature) const;
    bool IsFeatureBlocked(FeatureAgeRangeGated feature) const;

    std::vector<FeatureRestriction> m_featureRestrictionOverrideList; // the first one of a feature counts
};

class AgeLimitManager : public SceneSingleton<AgeLimitManager> {
    TYPE(AgeLimitManager)
public:
    static bool IsFeatureBlocked(FeatureAgeRangeGated feature);
    static bool AgeSet(); // true as long as there is no profile, as below
    static bool AgeRangeSet();
    static std::string_view AgeRangeLabel(); // "16-25"; empty when he gave his exact age

    // The range that holds the age; false, and -1 for both ends, when there is none.
    static bool ConvertPlayerAgeToRange(int age, int& min, int& max);
    static bool GetAgeRange(int index, int& min, int& max);

    void OnStart() override;

private:
    void UpdateFeatureStatusInNative();
    void Event_LegalAccessGranted();
    void Event_PlayerStateLoadComplete(PlayerState*);
    Ref<AgeLimitFeatureRestriction> m_featureRestriction;
};

// Hides its object while a feature is closed.
class AgeLimit : public Component {
    TYPE(AgeLimit)
public:
    void OnCreate() override;
    void OnEnable() override;

private:
    void Event_PlayersAgeRangeSet(PlayerStateWriter*) { OnEnable(); }
    FeatureAgeRangeGated m_featureAgeRangeGated{};
};

} // namespace Krell
