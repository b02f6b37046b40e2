// What the dialog about one character shows: who he is, what he can do, and the ladder of his levels.
//
// CharacterSelectedInfo computes it all for the character that it is told; the data outlive its scene.
// CharacterSelectedInfoDisplay stands in the dialog, CharacterSelectedInfoAbilityLevel in each row of the ladder.
#pragma once
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "game/core/scene_singleton.h"
#include "game/foundation/character_defines.h"
#include "game/foundation/language_string_identifier.h"
#include "game/menus/characters/character_content.h"

namespace Krell {

// The character that was told last. For bindings, and for the buttons beside them.
class SelectedCharacterData {
public:
    using Character = CharacterDefines::Type;
    struct AbilityLevelInfo { // the colours of a row
        Colour m_backgroundGradientStart, m_backgroundGradientEnd, m_lvlColor, m_textColor, m_valueGradientStart,
            m_valueGradientEnd;
    };
    struct Data {
        Character s_character = Character::Jorrin;
        Localisation::LanguageStringIdentifier s_name = Localisation::LanguageStringIdentifier::NAME_JORRIN;
        std::string s_nameString = "Name", s_abilityShortDescription = "Ability Description", s_abilityLongDescription,
                    s_scoreBonusShortDescription, s_scoreBonusLongDescription;
        std::vector<std::string> s_scoreBonusValues;           // by level
        std::vector<AbilityLevelInfo> s_abilitiesLevelsValues; // by level
        int s_nextLevel = 0;
        bool s_nextLevelSpecial = false;
        std::string s_purchaseCharacterCost = "0", s_upgradeAbilityCost = "0";
    };
    static const Data& Shown();

    Character Type() const { return Shown().s_character; }
    Localisation::LanguageStringIdentifier Name() const { return Shown().s_name; }
    std::string NameString() const { return Shown().s_nameString; }
    std::string AbilityShortDescription() const { return Shown().s_abilityShortDescription; }
    std::string AbilityLongDescription() const { return Shown().s_abilityLongDescription; }
    std::string ScoreBonusShortDescription() const { return Shown().s_scoreBonusShortDescription; }
    std::string ScoreBonusLongDescription() const { return Shown().s_scoreBonusLongDescription; }
    std::string UnlockRequirement() const; // "Reach level 7"
    std::vector<std::string> ScoreBonusValueLevels() const { return Shown().s_scoreBonusValues; }
    std::vector<AbilityLevelInfo> AbilitiesLevelsInfo() const { return Shown().s_abilitiesLevelsValues; }
    int NextLevel() const { return Shown().s_nextLevel; }
    bool NextLevelSpecial() const { return Shown().s_nextLevelSpecial; }
    std::string PurchaseCharacterCost() const { return Shown().s_purchaseCharacterCost; }
    std::string UpgradeAbilityCost() const { return Shown().s_upgradeAbilityCost; }
    std::string NextLevelScoreBonusValue() const; // empty at the last level
    int SelectedCharacterLevel() const;

    void PurchaseCharacter();
    void UpgradeAbilityLevel();
    void DialogShutdown(); // shows whom the team page has selected again
};
RECORD(SelectedCharacterData::AbilityLevelInfo, m_backgroundGradientStart, m_backgroundGradientEnd, m_lvlColor,
       m_textColor, m_valueGradientStart, m_valueGradientEnd)

class CharacterSelectedInfo : public SceneSingleton<CharacterSelectedInfo>, public SelectedCharacterData {
    TYPE(CharacterSelectedInfo)
public:
    void SelectedCharacter(Character character); // ignored while the dialog is open: what it shows stays
    static std::string XPvalue(int level);       // that reaching the level brings; empty for none

private:
    void ShowLevels(Data& data) const;
    AbilityLevelInfo ColoursOf(int row, int level, bool special) const;

    std::vector<int> m_specialLevels; // at which the character evolves

    static constexpr Colour Black{0, 0, 0};
    Colour m_abilityGradientNormalStart = Black, m_abilityGradientNormalEnd = Black, m_abilityColorLevelNormal = Black,
           m_abilityColorTextNormal = Black, m_abilityGradientValueNormalStart = Black,
           m_abilityGradientValueNormalEnd = Black;
    Colour m_abilityGradientSpecialStart = Black, m_abilityGradientSpecialEnd = Black,
           m_abilityColorLevelSpecial = Black, m_abilityColorTextSpecial = Black,
           m_abilityGradientValueSpecialStart = Black, m_abilityGradientValueSpecialEnd = Black;
    Colour m_abilityGradientOwnedStart = Black, m_abilityGradientOwnedEnd = Black, m_abilityColorLevelOwned = Black,
           m_abilityColorTextOwned = Black, m_abilityGradientValueOwnedStart = Black,
           m_abilityGradientValueOwnedEnd = Black;
    Colour m_abilityGradientCurrentStart = Black, m_abilityGradientCurrentEnd = Black,
           m_abilityColorLevelCurrent = Black, m_abilityColorTextCurrent = Black,
           m_abilityGradientValueCurrentStart = Black, m_abilityGradientValueCurrentEnd = Black;
    Colour m_abilityGradientNextStart = Black, m_abilityGradientNextEnd = Black, m_abilityColorLevelNext = Black,
           m_abilityColorTextNext = Black, m_abilityGradientValueNextStart = Black,
           m_abilityGradientValueNextEnd = Black;
};

class CharacterSelectedInfoDisplay : public Component, public SelectedCharacterData {
    TYPE(CharacterSelectedInfoDisplay)
public:
    void OnEnable() override;

private:
    void ShowButtons();
    Routine ScrollToLevel();
    int Rings() const; // what levels are paid with
    Ref<CharacterSpecificContent> m_portrait;
    Ref<SceneObject> m_purchaseCharacterButton, m_abilityUpgradeButton, m_nextLevelInfo, m_grnBalanceInfo;
    Ref<Text> m_grnBalanceAmount;
    Ref<ScrollView> m_scroll; // of the ladder
};

class CharacterSelectedInfoAbilityLevel : public Component {
    TYPE(CharacterSelectedInfoAbilityLevel)
private:
    using Row = CharacterSelectedInfo::AbilityLevelInfo;
    Row Colours() const; // black for a row beyond the character's levels
    int Level() const { return m_level + 1; }
    std::string ScoreBonusShortDescription() const
    {
        return CharacterSelectedInfo::Shown().s_scoreBonusShortDescription;
    }
    Colour AbilitiesLevelsBackgroundGradientStart() const { return Colours().m_backgroundGradientStart; }
    Colour AbilitiesLevelsBackgroundGradientEnd() const { return Colours().m_backgroundGradientEnd; }
    Colour AbilitiesLevelsColor() const { return Colours().m_lvlColor; }
    Colour AbilitiesLevelsColorText() const { return Colours().m_textColor; }
    Colour AbilitiesLevelsValueGradientStart() const { return Colours().m_valueGradientStart; }
    Colour AbilitiesLevelsValueGradientEnd() const { return Colours().m_valueGradientEnd; }
    std::string ScoreBonusValue() const;
    std::string XPBonusValue() const { return CharacterSelectedInfo::XPvalue(m_level); }
    bool HasXPBonus() const { return !XPBonusValue().empty(); }
    int m_level = 0; // from 0
};

} // namespace Krell
