#include "game/run/abilities/bonus_ability_object.h"
#include "game/run/ability_setup.h"

namespace Krell {

DESCRIBE(BonusAbilityObject, Component)
{
    MEMBERS(m_affectsCharacterType, m_unlocked, m_abilityNameStringID, m_abilityNameShortStringID, m_abilityValuePrefix)
}
DESCRIBE(ComboCountMultiplier, BonusAbilityObject)
{
    MEMBERS(m_affectsScoreModifier)
    PRIVATE_MEMBERS(m_multiplier)
}
DESCRIBE(ProtectionAbility, BonusAbilityObject) { PRIVATE_MEMBERS(m_protectsAgainst) }

void BonusAbilityObject::UpdateStrings(const QXLanguageStrings& strings)
{
    m_abilityName = AbilitySetup::Resolve(m_abilityNameStringID, strings, true);
    m_abilityNameShort = AbilitySetup::Resolve(m_abilityNameShortStringID, strings, true);
}

} // namespace Krell
