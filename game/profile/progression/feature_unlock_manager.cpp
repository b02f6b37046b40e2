#include "game/profile/progression/feature_unlock_manager.h"

namespace Krell {

DESCRIBE(FeatureUnlockManager, SingletonComponent) { MEMBERS(m_FeatureList) }

const UnlockableFeature* FeatureUnlockManager::GetFeatureUnlockForLevel(int level) const
{
    auto found = std::ranges::find_if(
        m_FeatureList, [=](auto& feature) { return feature.m_unlockLevel == level && feature.IsPresent(); });
    return found == m_FeatureList.end() ? nullptr : &*found;
}

bool FeatureUnlockManager::TriggerUnlockForLevel(PlayerStateWriter& writer, int level)
{
    auto* feature = GetFeatureUnlockForLevel(level);
    return feature && TutorialView::Current().ActivatePhase(writer, feature->m_FTUEPhaseToTrigger);
}

bool FeatureUnlockManager::CheckFeatureUnlockStatus(const UnlockableFeature& feature)
{
    auto& tutorial = TutorialView::Current();
    return feature.IsPresent() && (tutorial.IsPhaseActive(feature.m_FTUEPhaseToTrigger) ||
                                   tutorial.IsPhaseComplete(feature.m_FTUEPhaseToTrigger));
}
bool FeatureUnlockManager::CheckFeatureUnlockStatus(int level) const
{
    auto* feature = GetFeatureUnlockForLevel(level);
    return feature && CheckFeatureUnlockStatus(*feature);
}

int FeatureUnlockManager::FeatureUnlockedLevel(TextId identifier) const
{
    auto found = std::ranges::find(m_FeatureList, identifier, &UnlockableFeature::m_localisationId);
    return found != m_FeatureList.end() && found->IsPresent() ? found->m_unlockLevel : INT_MAX;
}
int FeatureUnlockManager::GetFeatureUnlockLevelByName(std::string_view name) const
{
    auto found = std::ranges::find_if(m_FeatureList, [=](auto& feature) { return feature.m_name == name; });
    return found != m_FeatureList.end() && found->IsPresent() ? found->m_unlockLevel : -1;
}

} // namespace Krell
