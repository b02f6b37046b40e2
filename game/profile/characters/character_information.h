// How a character presents himself: his colours, pictures and texts, for the swap page, the menus and the results.
// There is one record for each type, kept by CharacterInformationController; screens carry records of their own that
// copy it.
//
// A record on a screen shows the runner of the run, or the character selected in the menus. After each change it sends
// "OnCharacterChange" with the type to everything below it.
#pragma once
#include "engine/render/picture.h"
#include "game/core/scene_singleton.h"
#include "game/foundation/character_defines.h"
#include "game/foundation/long_enumerations.h"
#include "game/profile/progression/progress_ladder_colours.h"
#include "game/profile/themes/ui_theme.h"

namespace Velox::Player {

namespace Components {

class TeamSwapCharacterInformation : public Component {
    TYPE(TeamSwapCharacterInformation)
public:
    using Type = CharacterDefines::Type;
    using Text = Ostrel::Localisation::LanguageStringIdentifier;

    int GetLevel() const; // of the character, from 1
    void UpdateValues(const TeamSwapCharacterInformation& other);
    void UpdateCharacter(Type type); // to the kept record of that type
    void UpdateLocalisedStrings(Type type);
    static void SetSelectedInMenus(Type (*selected)()); // for the whole process

    void OnEnable() override;

    Colour m_gradientStart, m_gradientEnd, m_characterAccentColor, m_panelBaseColour;
    Asset<Picture> m_junctionImage, m_backgroundImage, m_characterButtonImage;
    Asset<Picture> m_themedCharacterImage; // that of m_themedImageType in the current theme
    ThemedImageType m_themedImageType{};
    int m_unlocksAtLevel = 0; // of the player
    // Of the level at which he joins; empty: those of all levels. Spelt as content has them.
    std::vector<Krell::ProgressLadderPanelSet> m_progressLaddderPanelColours;
    std::vector<Krell::ProgressLadderRewardSet> m_progressLaddderRewardColours;
    Type m_character{};
    Text m_name{}, m_abilityDescription{}, m_abilityShortDescription{}, m_abilityLongDescription{};
    Text m_abilityUpgradeDescription{}, m_scoreBonusDescription{}, m_scoreBonusShortDescription{};
    Text m_scoreBonusLongDescription{}, m_scoreMultiplierType{};
    bool m_usedInGame = true; // shows who runs, else who is selected in the menus
};

} // namespace Components
using Components::TeamSwapCharacterInformation;

class CharacterInformationController : public SceneSingleton<CharacterInformationController> {
    TYPE(CharacterInformationController)
public:
    // None for a type without a record.
    Ref<TeamSwapCharacterInformation> GetTeamSwapCharacterInformation(CharacterDefines::Type type) const;

    void OnCreate() override;

private:
    Ref<TeamSwapCharacterInformation> Load(CharacterDefines::Type type);
    void SetCharacterImage(TeamSwapCharacterInformation& record, const UITheme& theme) const;

    Asset<Picture> m_noneCharacterImage;                                      // of an empty slot
    std::vector<Ref<TeamSwapCharacterInformation>> m_characterInfoDictionary; // by type
    Connection m_newTheme;
};

} // namespace Velox::Player
