/*
 * Switches objects on and off so that the one belonging to m_character is shown, and makes it from
 * a template when the list has none. SetCharacter leads to RefreshContent, which calls MakeCard
 * before it switches. The slot variant takes its character either from the team page or from the
 * saved profile and then goes the same way.
 */
#include "game/menus/characters/character_content.h"
#include "engine/content/resources.h"
#include "engine/ui/image.h"
#include "game/core/output.h"
#include "game/menus/characters/character_select_page.h"
#include "game/profile/state/player_state.h"

namespace Krell {

DESCRIBE(CharacterSpecificContent, Component)
{
    MEMBERS(m_characterContent, m_characterContentLocked, m_extraContentTypes, m_extraContentObjects)
    PROPERTY(Character, GetCharacter, SetCharacter)
}
DESCRIBE(CharacterSlotSpecificContent, CharacterSpecificContent)
{
    MEMBERS(m_slot, m_characterSelectSlot, Refresh)
    READONLY(ValidCharacterSelected, ValidCharacterSelected)
}

void CharacterSpecificContent::SetCharacter(CharacterDefines::Type character)
{
    m_character = character;
    RefreshContent();
}

Ref<SceneObject> CharacterSpecificContent::GetCharacterContent() const
{
    auto place = size_t(m_character);
    // Place 0 belongs to None and is never handed out; a character beyond the end of the list gets
    // null.
    return place > 0 && place < m_characterContent.size() ? m_characterContent[place] : nullptr;
}

void CharacterSpecificContent::RefreshContent()
{
    // Has to come first, so that a new card is in the list when the loop switches it on.
    MakeCard();
    for (size_t i = 0; i < m_characterContent.size(); ++i)
        if (m_characterContent[i]) m_characterContent[i]->SetActive(i == size_t(m_character));
    // Types and objects are paired by index; with unequal lengths the extra objects stay as they
    // are.
    if (m_extraContentTypes.size() != m_extraContentObjects.size()) return;
    for (size_t i = 0; i < m_extraContentObjects.size(); ++i)
        if (m_extraContentObjects[i]) m_extraContentObjects[i]->SetActive(m_extraContentTypes[i] == m_character);
}

void CharacterSpecificContent::MakeCard()
{
    if (m_character == CharacterDefines::Type::None || GetCharacterContent()) return;
    auto card = Resources::Load<Template>("UI/Runners/" + std::string(NameOf(m_character)));
    if (!card) return;
    // Grows the list but never shrinks it: character 7 in a list of three makes it eight long,
    // with empty places in between. The card stays there and is used again the next time.
    m_characterContent.resize(std::max(m_characterContent.size(), size_t(m_character) + 1));
    m_characterContent[size_t(m_character)] = &Copy(card, &Owner());
}

void CharacterSpecificContent::Lock(bool locked)
{
    if (m_characterContentLocked) m_characterContentLocked->SetActive(locked);
}

void CharacterSlotSpecificContent::SetFromCharacterToLoad()
{
    auto page = Velox::UI::Content::CharacterSelectPage::Instance();
    auto profile = PlayerState::Instance();
    // Only the source that is needed has to exist. Without it the character shown before remains.
    if (m_characterSelectSlot ? !page : !profile) {
        QXOutput::LogError(std::string(m_characterSelectSlot ? "CharacterSelectPage" : "PlayerState") +
                           ".Instance is null. Cannot SetFromCharacterToLoad");
        return;
    }
    SetCharacter(m_characterSelectSlot ? page->GetCharacterInSlot(m_slot) : profile->GetCharacterSlot(m_slot));
}

Asset<Picture> CharacterSlotSpecificContent::GetCharacterImage() const
{
    auto content = GetCharacterContent();
    auto image = content ? content->Get<Image>() : nullptr;
    return image ? image->picture : nullptr;
}

} // namespace Krell
