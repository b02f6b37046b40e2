/*
 * Counts the revives that each character has left. Reset fills the count from the row's
 * m_bonusRevives, and UseCharacterBonusRevive takes from it. Until the first Reset the count is 0,
 * so no revive is granted.
 */
#include "game/run/bonus_revive_controller.h"

namespace Krell {

DESCRIBE(BonusReviveController, SingletonComponent) { MEMBERS(m_characterSetups) }

bool BonusReviveController::BonusReviveCharacterSetup::UseRevive()
{
    // With m_bonusRevives at 2, two calls after a Reset succeed and the third returns false, so
    // the count never drops below 0 here.
    if (!CanUseRevive()) return false;
    --m_currentRevives;
    return true;
}

void BonusReviveController::Reset(CharacterDefines::Type character)
{
    int setup = FindSetup(m_characterSetups, character);
    if (setup >= 0) m_characterSetups[size_t(setup)].Reset();
}

bool BonusReviveController::CanUseCharacterBonusRevive(CharacterDefines::Type character) const
{
    // Disabled rows are found too, so a disabled first row means no revive even if a later row is
    // enabled.
    int setup = FindSetup(m_characterSetups, character);
    return setup >= 0 && m_characterSetups[size_t(setup)].CanUseRevive();
}

bool BonusReviveController::UseCharacterBonusRevive(CharacterDefines::Type character)
{
    int setup = FindSetup(m_characterSetups, character);
    return setup >= 0 && m_characterSetups[size_t(setup)].UseRevive();
}

bool BonusReviveController::GetName(CharacterDefines::Type character, std::string& name) const
{
    int setup = FindSetup(m_characterSetups, character);
    return setup >= 0 && m_characterSetups[size_t(setup)].GetName(name);
}

void BonusReviveController::UpdateStrings(const QXLanguageStrings& strings)
{
    for (auto& setup : m_characterSetups) setup.UpdateString(strings, true);
}

} // namespace Krell
