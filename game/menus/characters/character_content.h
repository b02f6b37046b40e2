// CharacterSpecificContent: shows one of several objects, the one of its character.
//
// So far without extra objects, and a slot's content does not yet take its character from the team by itself.
#pragma once
#include "game/foundation/character_defines.h"

namespace Krell {

class CharacterSpecificContent : public Component {
    TYPE(CharacterSpecificContent)
public:
    CharacterDefines::Type GetCharacter() const { return m_character; }
    void SetCharacter(CharacterDefines::Type character);
    virtual void RefreshContent();
    void Lock(bool locked); // shows or hides what lies over a locked character

private:
    std::vector<Ref<SceneObject>> m_characterContent; // by character, the first for none
    Ref<SceneObject> m_characterContentLocked;
    CharacterDefines::Type m_character{};
};

class CharacterSlotSpecificContent : public CharacterSpecificContent {
    TYPE(CharacterSlotSpecificContent)
public:
    int Slot() const { return m_slot; }

private:
    int m_slot = 0; // in the team, 0 to 2
};

} // namespace Krell
