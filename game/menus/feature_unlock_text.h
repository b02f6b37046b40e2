// FormatFeatureUnlockString: says at which level a part of the game opens.
#pragma once
#include "engine/ui/text.h"
#include "game/foundation/long_enumerations.h"

namespace Krell {

class FormatFeatureUnlockString : public Component {
    TYPE(FormatFeatureUnlockString)
public:
    void OnEnable() override;

private:
    Ref<Text> m_targetString;
    Localisation::LanguageStringIdentifier m_sourceStringID{}; // {0}: the level as players count it
    std::string m_featureName;                                 // as FeatureUnlockManager has it: "Sprites"
};

} // namespace Krell
