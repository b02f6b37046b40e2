#include "game/profile/inventory/character_unlock_costs_binding.h"

namespace Krell {

DESCRIBE(CharacterUnlockCostsBinding, Component)
{
    MEMBERS(PurchaseCost, LevelUnlockedAt, PurchaseGroupEnable, m_charImage, m_defaultMaterial, m_greyscaleMaterial)
    PROPERTY(IsLocked, GetIsLocked, SetIsLocked)
}

void CharacterUnlockCostsBinding::SetIsLocked(bool locked)
{
    m_isLocked = locked;
    if (m_charImage) m_charImage->material = locked ? m_greyscaleMaterial : m_defaultMaterial;
}

} // namespace Krell
