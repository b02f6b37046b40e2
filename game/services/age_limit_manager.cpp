/*
 * Sorts players into age ranges and decides from the range which features are closed to them.
 * Whether a feature is blocked depends on the platform, the restriction list the manager points to
 * and the range stored in the player state, asked in that order. Objects with an AgeLimit show or
 * hide themselves by that answer. The native side is told it feature by feature once legal access
 * is granted, and again when a player state loads after that.
 */
#include "game/platform/compliance/age_limit_manager.h"
#include "engine/bridge/bridge.h"
#include "game/core/output.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/platform.h"
#include "game/platform/compliance/legal_plugin.h"
#include "game/platform/native/native_classes.h"
#include "game/platform/social/social_plugin.h"
#include "game/profile/state/player_state_writer.h"
#include <climits>

namespace Krell {

DESCRIBE(AgeLimitFeatureRestriction, Component) { MEMBERS(m_featureRestrictionOverrideList) }
DESCRIBE(AgeLimitManager, SingletonComponent)
{
    MEMBERS(m_featureRestriction)
    PRIVATE_MEMBERS(Event_LegalAccessGranted, Event_PlayerStateLoadComplete)
}
DESCRIBE(AgeLimit, Component)
{
    MEMBERS(m_featureAgeRangeGated)
    PRIVATE_MEMBERS(Event_PlayersAgeRangeSet)
}

// --- ranges ----------------------------------------------------------------------------------------------------------

static constexpr struct {
    // Both ends belong to the range, and the ranges follow each other without a gap from 2 up.
    int min, max;
    std::string_view label;
} s_ranges[] = {{2, 6, "2-6"},     {7, 12, "7-12"},   {13, 15, "13-15"},
                {16, 25, "16-25"}, {26, 40, "26-40"}, {41, INT_MAX, "40+"}}; // the last one has always been called so

bool AgeLimitManager::GetAgeRange(int index, int& min, int& max)
{
    bool exists = index >= 0 && index < int(std::size(s_ranges));
    // An index outside the table writes -1 into both, which ConvertPlayerAgeToRange relies on to
    // see that nothing fitted.
    min = exists ? s_ranges[index].min : -1;
    max = exists ? s_ranges[index].max : -1;
    return exists;
}

bool AgeLimitManager::ConvertPlayerAgeToRange(int age, int& min, int& max)
{
    // Age 14 passes 2-6 and 7-12 and stops at 13-15. Age 1 fits none: the index runs to 6, where
    // GetAgeRange writes -1 and ends the loop.
    int index = 0;
    while (GetAgeRange(index, min, max) && (age < min || age > max)) ++index;
    return min != -1;
}

bool AgeLimitManager::AgeSet()
{
    auto profile = PlayerState::Instance();
    // Without a profile the age counts as set, so nobody is asked before there is a place to keep
    // the answer.
    return !profile || (*profile)->PlayersAge > 0;
}
bool AgeLimitManager::AgeRangeSet()
{
    auto profile = PlayerState::Instance();
    return !profile || ((*profile)->PlayersAgeRangeMin > 0 && (*profile)->PlayersAgeRangeMax > 0);
}
std::string_view AgeLimitManager::AgeRangeLabel()
{
    auto profile = PlayerState::Instance();
    // The lower end alone picks the label, so no two ranges may begin at the same age. The profile
    // is tested first because AgeRangeSet is also true without one.
    for (auto& range : s_ranges)
        if (profile && AgeRangeSet() && range.min == (*profile)->PlayersAgeRangeMin) return range.label;
    return "";
}

// --- features --------------------------------------------------------------------------------------------------------

static const FeatureRestriction* Find(const std::vector<FeatureRestriction>& list, FeatureAgeRangeGated feature)
{
    auto found = std::ranges::find(list, feature, &FeatureRestriction::m_feature);
    // None is never found, even if the list has an entry for it. The pointer leads into the list
    // itself and holds only while that stays unchanged.
    return feature == FeatureAgeRangeGated::None || found == list.end() ? nullptr : &*found;
}
bool AgeLimitFeatureRestriction::IsFeatureControlled(FeatureAgeRangeGated feature) const
{
    auto* restriction = Find(m_featureRestrictionOverrideList, feature);
    return restriction && restriction->m_enableRestriction;
}
bool AgeLimitFeatureRestriction::IsFeatureBlocked(FeatureAgeRangeGated feature) const
{
    auto* restriction = Find(m_featureRestrictionOverrideList, feature);
    // A feature that isn't listed is blocked here, but the manager asks IsFeatureControlled first
    // and so leaves it open.
    return !restriction || (LungeLegalPlugin::RestrictedAgeMode() && restriction->m_defaultBlockValue);
}

bool AgeLimitManager::IsFeatureBlocked(FeatureAgeRangeGated feature)
{
    if (Platform::IsVuzuzeVadirivi()) return true;
    auto manager = Instance();
    auto restriction = manager ? manager->m_featureRestriction : nullptr;
    if (!restriction || !restriction->IsFeatureControlled(feature)) return false;
    // A controlled feature stays closed until the range is known; only then does the restricted
    // age mode decide.
    return !AgeRangeSet() || restriction->IsFeatureBlocked(feature);
}

void AgeLimitManager::OnStart()
{
    for (auto* event : {"LegalAccessGranted", "PlayerStateLoadComplete"})
        QXEventDispatch::RegisterInterest(event, this);
}
void AgeLimitManager::Event_PlayerStateLoadComplete(PlayerState*)
{
    // Covers a profile that loads after access was granted. When access comes later,
    // Event_LegalAccessGranted sends the status itself.
    if (AgeRangeSet() && LungeLegalPlugin::AccessGranted()) UpdateFeatureStatusInNative();
}
void AgeLimitManager::Event_LegalAccessGranted()
{
    if (IsFeatureBlocked(FeatureAgeRangeGated::Social) && WQPluginSocial::IsSocialLoggedIn()) WQPluginSocial::Logout();
    UpdateFeatureStatusInNative();
}

void AgeLimitManager::UpdateFeatureStatusInNative()
{
    if (!m_featureRestriction) return;
    for (auto& [feature, blocks, counts] : m_featureRestriction->m_featureRestrictionOverrideList) {
        if (feature == FeatureAgeRangeGated::None) continue;
        // Caught inside the loop, so one failed call doesn't keep the other features from being
        // reported.
        try {
            Bridge::Class(kActivityGame)
                .Call("UpdateAgeGatedServiceStatus", NameOf(feature), IsFeatureBlocked(feature));
        } catch (const BridgeError& error) {
            QXOutput::LogError(std::string("FeatureStatusUpdate - Failed - ") + error.what());
        }
    }
}

// --- what is hidden --------------------------------------------------------------------------------------------------

// Already here: an object that is hidden at once never starts.
void AgeLimit::OnCreate() { QXEventDispatch::RegisterInterest("PlayersAgeRangeSet", this); }
void AgeLimit::OnEnable() { Owner().SetActive(!AgeLimitManager::IsFeatureBlocked(m_featureAgeRangeGated)); }

} // namespace Krell
