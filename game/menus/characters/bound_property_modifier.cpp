#include "game/menus/characters/bound_property_modifier.h"
#include "game/menus/characters/character_content.h"
#include "game/menus/characters/team_swap_information.h"

namespace Krell {

DESCRIBE(BoundPropertyModifier, Component)
{
    OVERLOAD(OnCharacterChange, void())
    OVERLOAD(OnCharacterChange, void(CharacterDefines::Type))
    READONLY(Slot, Slot)
}
DESCRIBE(BoundImageOffsets, BoundPropertyModifier) { MEMBERS(m_defaultValues, m_offsets) }
DESCRIBE(BoundImageReplacement, BoundPropertyModifier) { MEMBERS(m_replacementImages, m_propertyBinding, m_image) }

// --- the character ---------------------------------------------------------------------------------------------------

void BoundPropertyModifier::OnCreate()
{
    m_characterInfo = GetAbove<Velox::Player::TeamSwapCharacterInformation>();
    UpdateLane();
}
void BoundPropertyModifier::UpdateLane()
{
    if (auto content = GetAbove<CharacterSlotSpecificContent>()) m_slot = content->Slot();
}
void BoundPropertyModifier::OnEnable() { OnCharacterChange(); }

void BoundPropertyModifier::OnCharacterChange()
{
    UpdateLane();
    if (m_characterInfo) {
        OnCharacterChange(m_characterInfo->m_character);
        return;
    }
    auto team = GetAbove<TeamSwapInformation>();
    if (!team) return;
    switch (m_slot) {
    case 0: OnCharacterChange(team->Slot0_Character()); return;
    case 1: OnCharacterChange(team->Slot1_Character()); return;
    case 2: OnCharacterChange(team->Slot2_Character()); return;
    default: OnCharacterChange(team->Selected_Character());
    }
}

// --- widgets ---------------------------------------------------------------------------------------------------------

void BoundImageOffsets::OnCharacterChange(CharacterDefines::Type character)
{
    auto* rect = Owner().GetRect();
    if (!rect) return;
    static const PropertyOffset none;
    const PropertyOffset &from = m_defaultValues,
                         &add = size_t(character) < m_offsets.size() ? m_offsets[size_t(character)] : none;
    auto sum = [&](float PropertyOffset::*x, float PropertyOffset::*y) {
        return Vector2(from.*x + add.*x, from.*y + add.*y);
    };
    using O = PropertyOffset;
    Vector2 scale = sum(&O::m_xScale, &O::m_yScale);
    Vector3 angles = Owner().LocalEulerAngles();
    rect->SetAnchoredPosition(sum(&O::m_xPosition, &O::m_yPosition));
    Owner().SetLocalEulerAngles({angles.x, angles.y, from.m_rotation + add.m_rotation});
    Owner().SetLocalScale({scale.x, scale.y, 1});
    rect->SetPivot(sum(&O::m_xPivot, &O::m_yPivot));
    rect->SetAnchors(sum(&O::m_xAnchorMin, &O::m_yAnchorMin), sum(&O::m_xAnchorMax, &O::m_yAnchorMax));
    rect->SetSize(sum(&O::m_width, &O::m_height));
}

void BoundImageReplacement::EnableBinding()
{
    if (m_propertyBinding) m_propertyBinding->SetEnabled(true);
}
void BoundImageReplacement::OnCreate()
{
    BoundPropertyModifier::OnCreate();
    if (!m_propertyBinding) m_propertyBinding = Get<PropertyBinding>();
    if (!m_image) m_image = Get<Image>();
    EnableBinding();
}
void BoundImageReplacement::OnEnable()
{
    EnableBinding();
    BoundPropertyModifier::OnEnable();
}

void BoundImageReplacement::OnCharacterChange(CharacterDefines::Type character)
{
    size_t place = size_t(character);
    if (place < m_replacementImages.size() && m_replacementImages[place].m_sprite) {
        if (m_propertyBinding) m_propertyBinding->SetEnabled(false);
        if (m_image) m_image->picture = m_replacementImages[place].m_sprite;
        return;
    }
    EnableBinding();
    if (m_propertyBinding) m_propertyBinding->UpdateTarget();
}

} // namespace Krell
