/*
 * Works out the texts, costs and level ladder of one character and feeds them to the dialog
 * through bound properties. SelectedCharacter fills one shared static record, which the dialog,
 * the rows of its ladder and the bindings then read through Shown. It has to run before the dialog
 * opens, because it does nothing while the dialog is open. On being enabled the dialog sets its
 * portrait, colours and buttons from that record and scrolls the ladder a frame later. Buying and
 * upgrading act on the character in the record and are passed on to CharacterUnLocks and the team
 * page.
 */
#include "game/menus/characters/character_selected_info.h"
#include "game/foundation/language.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/menus/characters/character_select_page.h"
#include "game/menus/characters/character_widgets.h"
#include "game/profile/characters/character_ability_levels.h"
#include "game/profile/characters/character_information.h"
#include "game/profile/characters/character_unlocks.h"
#include "game/profile/progression/progress_ladder_manager.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"

namespace Krell {

using Velox::UI::Content::CharacterSelectPage;

// The properties and actions that come from SelectedCharacterData, kept in one list because two of
// the classes below derive from it and describe them alike. A getter added to that base has to be
// added here to be bound in both.
#define SELECTED_CHARACTER                                                                                             \
    READONLY(NameString, NameString)                                                                                   \
    READONLY(AbilityShortDescription, AbilityShortDescription)                                                         \
    READONLY(AbilityLongDescription, AbilityLongDescription)                                                           \
    READONLY(ScoreBonusLongDescription, ScoreBonusLongDescription)                                                     \
    READONLY(UnlockRequirement, UnlockRequirement)                                                                     \
    READONLY(ScoreBonusShortDescription, ScoreBonusShortDescription)                                                   \
    READONLY(ScoreBonusValueLevels, ScoreBonusValueLevels)                                                             \
    READONLY(PurchaseCharacterCost, PurchaseCharacterCost)                                                             \
    READONLY(UpgradeAbilityCost, UpgradeAbilityCost)                                                                   \
    READONLY(NextLevelScoreBonusValue, NextLevelScoreBonusValue)                                                       \
    READONLY(SelectedCharacterLevel, SelectedCharacterLevel)                                                           \
    MEMBERS(PurchaseCharacter, UpgradeAbilityLevel, DialogShutdown)

DESCRIBE(CharacterSelectedInfo, SingletonComponent)
{
    SELECTED_CHARACTER
    READONLY(Type, Type)
    READONLY(Name, Name)
    READONLY(AbilitiesLevelsInfo, AbilitiesLevelsInfo)
    READONLY(NextLevel, NextLevel)
    READONLY(NextLevelSpecial, NextLevelSpecial)
    MEMBERS(m_specialLevels)
    MEMBERS(m_abilityGradientNormalStart, m_abilityGradientNormalEnd, m_abilityColorLevelNormal,
            m_abilityColorTextNormal, m_abilityGradientValueNormalStart, m_abilityGradientValueNormalEnd)
    MEMBERS(m_abilityGradientSpecialStart, m_abilityGradientSpecialEnd, m_abilityColorLevelSpecial,
            m_abilityColorTextSpecial, m_abilityGradientValueSpecialStart, m_abilityGradientValueSpecialEnd)
    MEMBERS(m_abilityGradientOwnedStart, m_abilityGradientOwnedEnd, m_abilityColorLevelOwned, m_abilityColorTextOwned,
            m_abilityGradientValueOwnedStart, m_abilityGradientValueOwnedEnd)
    MEMBERS(m_abilityGradientCurrentStart, m_abilityGradientCurrentEnd, m_abilityColorLevelCurrent,
            m_abilityColorTextCurrent, m_abilityGradientValueCurrentStart, m_abilityGradientValueCurrentEnd)
    MEMBERS(m_abilityGradientNextStart, m_abilityGradientNextEnd, m_abilityColorLevelNext, m_abilityColorTextNext,
            m_abilityGradientValueNextStart, m_abilityGradientValueNextEnd)
}
DESCRIBE(CharacterSelectedInfoDisplay, Component)
{
    SELECTED_CHARACTER
    MEMBERS(m_portrait, m_purchaseCharacterButton, m_abilityUpgradeButton, m_nextLevelInfo, m_grnBalanceInfo,
            m_grnBalanceAmount, m_scroll)
    READONLY(Rings, Rings)
}
// A row doesn't derive from SelectedCharacterData. It reads the shared record through the static
// Shown and needs only its own m_level to find its entry.
DESCRIBE(CharacterSelectedInfoAbilityLevel, Component)
{
    MEMBERS(m_level)
    READONLY(Level, Level)
    READONLY(ScoreBonusShortDescription, ScoreBonusShortDescription)
    READONLY(ScoreBonusValue, ScoreBonusValue)
    READONLY(XPBonusValue, XPBonusValue)
    READONLY(HasXPBonus, HasXPBonus)
    READONLY(AbilitiesLevelsBackgroundGradientStart, AbilitiesLevelsBackgroundGradientStart)
    READONLY(AbilitiesLevelsBackgroundGradientEnd, AbilitiesLevelsBackgroundGradientEnd)
    READONLY(AbilitiesLevelsColor, AbilitiesLevelsColor)
    READONLY(AbilitiesLevelsColorText, AbilitiesLevelsColorText)
    READONLY(AbilitiesLevelsValueGradientStart, AbilitiesLevelsValueGradientStart)
    READONLY(AbilitiesLevelsValueGradientEnd, AbilitiesLevelsValueGradientEnd)
}

// --- the character ---------------------------------------------------------------------------------------------------

static Session<SelectedCharacterData::Data> s_data;
const SelectedCharacterData::Data& SelectedCharacterData::Shown() { return *s_data; }

// The next level is an index into the bonus texts, which has one entry per level. With 10 levels
// and the character at level 4, s_nextLevel is 5 and the sixth text is returned; at level 9 it is
// 10, past the end, and the result is empty. ShowButtons takes that empty text to mean that there
// is no next level.
std::string SelectedCharacterData::NextLevelScoreBonusValue() const
{
    auto& data = Shown();
    auto next = size_t(data.s_nextLevel);
    // The sign is tested first, since a negative index turned into size_t would be a huge number.
    return data.s_nextLevel >= 0 && next < data.s_scoreBonusValues.size() ? data.s_scoreBonusValues[next] : "";
}
// Asked afresh at each call, unlike the texts and s_nextLevel, which stay as SelectedCharacter
// last computed them.
int SelectedCharacterData::SelectedCharacterLevel() const
{
    auto abilities = CharacterAbilityLevels::Instance();
    return abilities ? abilities->GetUpgradableLevel(Shown().s_character) : 0;
}

std::string SelectedCharacterData::UnlockRequirement() const
{
    auto record = CharacterDefines::GetCharacterInfo(Shown().s_character);
    // Levels are stored from 0 and shown from 1, so a stored 6 reads as level 7.
    return record ? TextOf(LanguageStringIdentifier::CHARACTER_UNLOCK_REQUIREMENTS, record->m_unlocksAtLevel + 1) : "";
}

void SelectedCharacterData::PurchaseCharacter()
{
    if (auto unlocks = CharacterUnLocks::Instance()) unlocks->PurchaseCharacter(Shown().s_character, true);
}
void SelectedCharacterData::UpgradeAbilityLevel()
{
    // The character is passed along because the page's own UpgradeAbilityLevel would take whoever
    // stands in the selected place, who need not be the one in the dialog.
    if (auto page = CharacterSelectPage::Instance()) page->UpgradeAbilityLevelOf(Shown().s_character);
}
void SelectedCharacterData::DialogShutdown()
{
    if (auto page = CharacterSelectPage::Instance()) page->UpdateCharacterSelected();
}

// --- computing it ----------------------------------------------------------------------------------------------------

static bool DialogIsOpen()
{
    auto& dialogs = DialogSystem::Instance();
    auto info = int32_t(DialogPageIdentifier::character_select_info);
    // A dialog that is still on its way in counts as open already, so its data can't change
    // between the request and its appearance.
    if (dialogs.NextPageID() == info) return true;
    auto page = dialogs.CurrentPage();
    // While closing, the page counts as open until it is hidden, so the texts don't change in view
    // of the player. Without a page to ask, it still counts as open.
    bool isGone = dialogs.CurrentState() == DialogSystem::State::ClosingPage && page && page->IsHidden();
    return dialogs.CurrentPageID() == info && !isGone;
}

void CharacterSelectedInfo::SelectedCharacter(Character character)
{
    // Buying and upgrading use the character in the record, so changing it under an open dialog
    // would also change whom the buttons act on.
    if (DialogIsOpen()) return;
    auto& data = *s_data;
    data.s_character = character;
    // Reset here because ShowLevels only ever sets it to true.
    data.s_nextLevelSpecial = false;
    // For None only the character and the flag change; the texts, costs and levels of the one
    // before stay in the record.
    if (character == Character::None) return;
    auto abilities = CharacterAbilityLevels::Instance();
    data.s_name = CharacterDefines::GetLocalisedName(character);
    data.s_nameString = TextOf(data.s_name);
    data.s_abilityShortDescription = TextOf(CharacterDefines::GetLocalisedSignatureAbility(character, true, false));
    data.s_abilityLongDescription = TextOf(CharacterDefines::GetLocalisedSignatureAbility(character, false, true));
    data.s_scoreBonusLongDescription =
        TextOf(CharacterDefines::GetLocalisedScoreBonusDescription(character, false, true));
    if (abilities) {
        data.s_scoreBonusShortDescription = TextOf(abilities->GetUpgradableMultiplierNameShortStringId(character));
        ShowLevels(data);
    }
    // The component on the same object gets the new character first, and only then are the objects
    // below told, so that a listener that asks it finds the new one. Without that component no
    // message is sent.
    if (auto record = Get<Velox::Player::TeamSwapCharacterInformation>()) {
        record->UpdateCharacter(character);
        const Value changed(character);
        SendBelow(Owner(), "OnCharacterChange", {&changed, 1});
    }
    // Only the cost that applies is written: the price for a locked character, the upgrade for an
    // unlocked one who can still rise. The other keeps its earlier text, and ShowButtons picks the
    // buttons by the same two conditions.
    if (!CharacterUnLocks::GetIsUnlocked(character))
        data.s_purchaseCharacterCost = std::to_string(CharacterUnLocks::GetCharacterCost(character));
    else if (abilities && abilities->CanUpgrade(character))
        data.s_upgradeAbilityCost = std::to_string(abilities->CalcNextAbilityLevelCost(character));
}

// Fills the two lists side by side, one entry per level, so that an index into either is the level
// itself, from 0. The caller has checked that CharacterAbilityLevels exists.
void CharacterSelectedInfo::ShowLevels(Data& data) const
{
    auto abilities = CharacterAbilityLevels::Instance();
    int level = abilities->GetUpgradableLevel(data.s_character),
        count = abilities->GetNumUpgradeLevels(data.s_character);
    // At the last level this equals count, so no row matches it below and s_nextLevelSpecial stays
    // false.
    data.s_nextLevel = level + 1;
    // The rows are appended, so without clearing, those of the previous character would stay in
    // front and shift every index.
    data.s_scoreBonusValues.clear();
    data.s_abilitiesLevelsValues.clear();
    for (int row = 0; row < count; ++row) {
        float multiplier = abilities->DataOf(data.s_character).GetScoreMultiplierAtLevel(row);
        bool special = std::ranges::find(m_specialLevels, row) != m_specialLevels.end();
        if (special && row == data.s_nextLevel) data.s_nextLevelSpecial = true;
        data.s_scoreBonusValues.push_back(BonusText(multiplier));
        data.s_abilitiesLevelsValues.push_back(ColoursOf(row, level, special));
    }
}

// The values fill AbilityLevelInfo by position, so their order must be that of its fields. All six
// are colours, and a swapped pair would still compile.
#define PALETTE(kind)                                                                                                  \
    AbilityLevelInfo                                                                                                   \
    {                                                                                                                  \
        m_abilityGradient##kind##Start, m_abilityGradient##kind##End, m_abilityColorLevel##kind,                       \
            m_abilityColorText##kind, m_abilityGradientValue##kind##Start, m_abilityGradientValue##kind##End           \
    }
// The place relative to the current level comes before being special. At level 3 with 6 as a
// special level, rows 0 to 2 are Owned, 3 is Current, 4 is Next, 6 is Special and the others are
// Normal.
CharacterSelectedInfo::AbilityLevelInfo CharacterSelectedInfo::ColoursOf(int row, int level, bool special) const
{
    auto colours = row < level        ? PALETTE(Owned)
                   : row == level     ? PALETTE(Current)
                   : row == level + 1 ? PALETTE(Next)
                   : special          ? PALETTE(Special)
                                      : PALETTE(Normal);
    // A special level keeps its own colours for the value even when the rest of the row is Owned,
    // Current or Next.
    if (special) {
        colours.m_valueGradientStart = m_abilityGradientValueSpecialStart;
        colours.m_valueGradientEnd = m_abilityGradientValueSpecialEnd;
    }
    return colours;
}

// Three levels can bring XP: the two ability-locked levels and the character's last one, which is
// 9 when there are 10. They are tested in that order, so a last level that is also one of the
// first two gets the amount of that one. The text is empty once the player has all XP, and
// HasXPBonus relies on that.
std::string CharacterSelectedInfo::XPvalue(int level)
{
    auto ladder = ProgressLadderManager::Instance();
    auto abilities = CharacterAbilityLevels::Instance();
    if (!ladder || !abilities || ProgressLadderManager::HasMaxXP()) return "";
    if (level == abilities->FirstAbilityLockedLevel()) return NumberText(ladder->CharacterFirstEvolveXP());
    if (level == abilities->SecondAbilityLockedLevel()) return NumberText(ladder->CharacterSecondEvolveXP());
    bool isLast = level + 1 == abilities->GetNumUpgradeLevels(Shown().s_character);
    return isLast ? NumberText(ladder->CharacterFinalEvolveXP()) : "";
}

// --- the dialog ------------------------------------------------------------------------------------------------------

void CharacterSelectedInfoDisplay::OnEnable()
{
    auto character = Type();
    StartRoutine(ScrollToLevel());
    if (m_portrait) m_portrait->SetCharacter(character);
    for (auto& gradient : Owner().GetAllBelow<Velox::UI::TeamColouriserGradient>(true)) gradient->Colourise(character);
    ShowButtons();
}

// Turns the level into a position from 1 at level 0 down to 0 at the last one: with 11 levels,
// level 5 gives 1 - 5/10 = 0.5.
Routine CharacterSelectedInfoDisplay::ScrollToLevel()
{
    if (!m_scroll) co_return;
    co_await NextFrame(); // until then the ladder has no height
    int levels = int(Shown().s_scoreBonusValues.size());
    // A ladder of one level would divide by zero, so it and an empty one take position 1.
    m_scroll->SetVerticalPosition(levels > 1 ? 1 - float(SelectedCharacterLevel()) / float(levels - 1) : 1);
}

int CharacterSelectedInfoDisplay::Rings() const
{
    auto profile = PlayerState::Instance();
    return profile ? profile->Values().Rings : 0;
}

// A locked character gets the purchase button, an unlocked one the upgrade button as long as
// CanUpgrade allows it. Each object is optional and is skipped when it isn't set.
void CharacterSelectedInfoDisplay::ShowButtons()
{
    auto character = Type();
    auto abilities = CharacterAbilityLevels::Instance();
    auto profile = PlayerState::Instance();
    bool unlocked = CharacterUnLocks::GetIsUnlocked(character);
    if (auto unlocks = CharacterUnLocks::Instance(); unlocks && !unlocked) { // what the panel below asks about
        unlocks->CurrentPurchaseCharacter = character;
        unlocks->CurrentCharacterCost = CharacterUnLocks::GetCharacterCost(character);
    }
    if (m_purchaseCharacterButton) m_purchaseCharacterButton->SetActive(!unlocked);
    if (m_abilityUpgradeButton)
        m_abilityUpgradeButton->SetActive(unlocked && abilities && abilities->CanUpgrade(character));
    if (m_grnBalanceAmount && profile) m_grnBalanceAmount->text = NumberText(profile->GetGarnetRings());

    // A locked character has no next level to show while there is a purchase button; in a layout
    // without that button it is shown for him as well.
    bool hasNext = !NextLevelScoreBonusValue().empty() && (!m_purchaseCharacterButton || unlocked);
    // At most one of the two panels is active: this one before an ordinary level, the balance
    // before a special one.
    if (m_nextLevelInfo) m_nextLevelInfo->SetActive(hasNext && !NextLevelSpecial());
    if (m_grnBalanceInfo) m_grnBalanceInfo->SetActive(hasNext && NextLevelSpecial());
}

// The row number is set on the component and the character's number of levels varies, so the index
// is checked before use. The list is also empty until a character has been told.
CharacterSelectedInfoAbilityLevel::Row CharacterSelectedInfoAbilityLevel::Colours() const
{
    auto& rows = CharacterSelectedInfo::Shown().s_abilitiesLevelsValues;
    Colour black(0, 0, 0);
    return m_level >= 0 && size_t(m_level) < rows.size() ? rows[size_t(m_level)]
                                                         : Row{black, black, black, black, black, black};
}
// Checked in the same way as the colours; a row beyond the last level has an empty text.
std::string CharacterSelectedInfoAbilityLevel::ScoreBonusValue() const
{
    auto& values = CharacterSelectedInfo::Shown().s_scoreBonusValues;
    return m_level >= 0 && size_t(m_level) < values.size() ? values[size_t(m_level)] : "";
}

} // namespace Krell
