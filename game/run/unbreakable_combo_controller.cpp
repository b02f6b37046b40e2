#include "game/run/unbreakable_combo_controller.h"

namespace Krell {

DESCRIBE(UnbreakableComboController, SingletonComponent) { MEMBERS(m_characterSetups) }

bool UnbreakableComboController::CharacterHasUnbreakableCombo(CharacterDefines::Type character) const
{
    return FindSetup(m_characterSetups, character, true) >= 0;
}

bool UnbreakableComboController::GetName(CharacterDefines::Type character, std::string& name) const
{
    int setup = FindSetup(m_characterSetups, character, true);
    return setup >= 0 && m_characterSetups[size_t(setup)].GetName(name);
}

void UnbreakableComboController::UpdateStrings(const QXLanguageStrings& strings)
{
    for (auto& setup : m_characterSetups) setup.UpdateString(strings, false);
}

} // namespace Krell
