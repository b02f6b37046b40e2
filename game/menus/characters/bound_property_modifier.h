// BoundPropertyModifier: base of widgets that look different for each character. The character is that of the
// information above the widget; without one, the team's in the slot that the widget stands in.
//
// Whoever changes what a screen shows sends "OnCharacterChange" to it, without or with the character.
#pragma once
#include "engine/ui/image.h"
#include "game/profile/characters/character_information.h"
#include "game/ui/property_binding.h"

namespace Krell {

class BoundPropertyModifier : public Component {
    TYPE(BoundPropertyModifier)
public:
    int Slot() const { return m_slot; } // -1: in none
    void UpdateLane();                  // finds the slot
    virtual void OnCharacterChange();
    virtual void OnCharacterChange(CharacterDefines::Type character) = 0;

    void OnCreate() override;
    void OnEnable() override;

private:
    int m_slot = -1;
    Ref<Velox::Player::TeamSwapCharacterInformation> m_characterInfo;
};

// Moves, turns and sizes the own rectangle.
class BoundImageOffsets : public BoundPropertyModifier {
    TYPE(BoundImageOffsets)
public:
    struct PropertyOffset {
        CharacterDefines::Type m_character{}; // for the reader of the file; the place in the list counts
        float m_xPosition = 0, m_yPosition = 0, m_rotation = 0, m_xScale = 0, m_yScale = 0;
        float m_xAnchorMin = 0, m_xAnchorMax = 0, m_yAnchorMin = 0, m_yAnchorMax = 0;
        float m_xPivot = 0, m_yPivot = 0, m_width = 0, m_height = 0;
    };
    using BoundPropertyModifier::OnCharacterChange;
    void OnCharacterChange(CharacterDefines::Type character) override;

private:
    PropertyOffset m_defaultValues;
    std::vector<PropertyOffset> m_offsets = std::vector<PropertyOffset>(8); // by character, added to the defaults
};
RECORD(BoundImageOffsets::PropertyOffset, m_character, m_xPosition, m_yPosition, m_rotation, m_xScale, m_yScale,
       m_xAnchorMin, m_xAnchorMax, m_yAnchorMin, m_yAnchorMax, m_xPivot, m_yPivot, m_width, m_height)

// Shows a picture of its own for some characters, and what the binding beside it brings for the others.
class BoundImageReplacement : public BoundPropertyModifier {
    TYPE(BoundImageReplacement)
public:
    struct ImageReplacement {
        CharacterDefines::Type m_character{}; // as above
        Asset<Picture> m_sprite;
    };
    using BoundPropertyModifier::OnCharacterChange;
    void OnCharacterChange(CharacterDefines::Type character) override;

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { EnableBinding(); }

private:
    void EnableBinding();
    std::vector<ImageReplacement> m_replacementImages = std::vector<ImageReplacement>(8); // by character
    Ref<PropertyBinding> m_propertyBinding; // this and the next: those on the own object when not set
    Ref<Image> m_image;
};
RECORD(BoundImageReplacement::ImageReplacement, m_character, m_sprite)

} // namespace Krell
