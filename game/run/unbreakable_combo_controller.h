// UnbreakableComboController: the characters whose combo survives a hit.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/run/ability_setup.h"

namespace Krell {

class UnbreakableComboController : public SceneSingleton<UnbreakableComboController> {
    TYPE(UnbreakableComboController)
public:
    bool CharacterHasUnbreakableCombo(CharacterDefines::Type character) const;
    bool GetName(CharacterDefines::Type character, std::string& name) const; // of the ability; false without it
    void UpdateStrings(const QXLanguageStrings& strings);

private:
    std::vector<AbilitySetup> m_characterSetups;
};

} // namespace Krell
