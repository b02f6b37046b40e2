#include "game/menus/feature_unlock_text.h"
#include "game/foundation/text_of.h"
#include "game/profile/progression/feature_unlock_manager.h"

namespace Krell {

DESCRIBE(FormatFeatureUnlockString, Component) { MEMBERS(m_targetString, m_sourceStringID, m_featureName) }

void FormatFeatureUnlockString::OnEnable()
{
    auto features = FeatureUnlockManager::Instance();
    if (features && m_targetString)
        m_targetString->text = TextOf(m_sourceStringID, features->GetFeatureUnlockLevelByName(m_featureName) + 1);
}

} // namespace Krell
