// FeatureUnlockManager: parts of the game that open at a level of the ladder. A feature is open once the tutorial's phase
// that introduces it is active or complete.
#pragma once
#include "engine/render/picture.h"
#include "game/core/scene_singleton.h"
#include "game/foundation/language.h"
#include "game/foundation/long_enumerations.h"
#include "game/foundation/platform.h"
#include "game/profile/state/player_state_writer.h"
#include "game/views/tutorial_view.h"

namespace Krell {

struct UnlockableFeature {
    using TextId = Localisation::LanguageStringIdentifier;

    std::string m_name; // as the code knows it: "Sprites", "Events"
    int m_unlockLevel = 0;
    TutorialView::Phase m_FTUEPhaseToTrigger{};
    Asset<Picture> m_image;
    TextId m_localisationId{};
    MenuPageIdentifier m_showMeTargetPage{}; // where the level's dialog leads
    Colour m_keyImageSilhouetteTint{0, 0, 0, 1};
    Platform::PlatformFlag m_excludePlatforms{}; // the feature doesn't exist there

    bool IsPresent() const { return !Platform::HasPlatformFlag(m_excludePlatforms); }
};
RECORD(UnlockableFeature, m_name, m_unlockLevel, m_FTUEPhaseToTrigger, m_image, m_localisationId, m_showMeTargetPage,
       m_keyImageSilhouetteTint, m_excludePlatforms)

class FeatureUnlockManager : public SceneSingleton<FeatureUnlockManager> {
    TYPE(FeatureUnlockManager)
public:
    using TextId = UnlockableFeature::TextId;

    const UnlockableFeature* GetFeatureUnlockForLevel(int level) const; // the first one; none
    bool TriggerUnlockForLevel(PlayerStateWriter& writer, int level);   // true: it has just opened
    static bool CheckFeatureUnlockStatus(const UnlockableFeature& feature);
    bool CheckFeatureUnlockStatus(int level) const;
    bool CheckFeatureUnlockStatus(int level, TextId identifier) const { return level >= FeatureUnlockedLevel(identifier); }
    // Both look at the first one of that text or name only.
    int FeatureUnlockedLevel(TextId identifier) const;          // the largest int: never
    int GetFeatureUnlockLevelByName(std::string_view name) const; // -1: never

private:
    std::vector<UnlockableFeature> m_FeatureList;
};

} // namespace Krell
