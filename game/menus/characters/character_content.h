// CharacterSpecificContent: shows the object of its character. Who has none gets his card, UI/Runners/NAME.
// CharacterSlotSpecificContent: that of whoever stands in a slot of the team; it looks anew each time it is enabled.
#pragma once
#include "engine/render/picture.h"
#include "game/foundation/character_defines.h"

namespace Krell {

class CharacterSpecificContent : public Component {
    TYPE(CharacterSpecificContent)
public:
    CharacterDefines::Type GetCharacter() const { return m_character; }
    void SetCharacter(CharacterDefines::Type character);
    Ref<SceneObject> GetCharacterContent() const; // none for None
    virtual void RefreshContent();
    void Lock(bool locked); // shows or hides what lies over a locked character

private:
    void MakeCard();

    std::vector<Ref<SceneObject>> m_characterContent; // by character, the first for none
    Ref<SceneObject> m_characterContentLocked;
    std::vector<CharacterDefines::Type> m_extraContentTypes; // whose are the extra objects; as many as they are
    std::vector<Ref<SceneObject>> m_extraContentObjects;
    CharacterDefines::Type m_character{};
};

class CharacterSlotSpecificContent : public CharacterSpecificContent {
    TYPE(CharacterSlotSpecificContent)
public:
    int Slot() const { return m_slot; }
    void Refresh() { SetFromCharacterToLoad(); }
    void SetFromCharacterToLoad();
    Asset<Picture> GetCharacterImage() const; // none without content
    bool ValidCharacterSelected() const { return bool(GetCharacterContent()); }

    void OnEnable() override { SetFromCharacterToLoad(); }

private:
    int m_slot = 0;                     // in the team, 0 to 2
    bool m_characterSelectSlot = false; // of the team that is being put together, not of the saved one
};

} // namespace Krell
