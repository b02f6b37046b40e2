/*
 * Lets the player put together a team of three and buy or upgrade its characters. Show copies the
 * saved slots into m_characterSlots; taps and purchases change that copy through
 * UpdateCharacterSlots, and SaveTeam writes it back. m_characterSlotAtStart holds the team as last
 * loaded or saved, for comparing and for undoing. After a change of the team OnTeamChanged brings
 * slots, carousel, buttons and texts up to date, while a change of the selected slot goes through
 * CurrentCharacterSlotChanged.
 */
#include "game/menus/characters/character_select_page.h"
#include "engine/app/session.h"
#include "engine/base/format.h"
#include "game/foundation/language.h"
#include "game/foundation/language_string_identifier.h"
#include "game/menus/characters/character_selected_info.h"
#include "game/menus/characters/character_widgets.h"
#include "game/menus/characters/team_swap_information.h"
#include "game/menus/product_price_helper.h"
#include "game/profile/characters/character_ability_levels.h"
#include "game/profile/characters/character_information.h"
#include "game/profile/characters/character_unlocks.h"
#include "game/profile/state/player_state_writer.h"
#include "game/runner/team/character_loader.h"
#include "game/runscreens/ftue/ftue_ui.h"
#include "game/ui/confirmed_purchase_helper.h"
#include "game/ui/page_systems.h"
#include "game/ui/parts.h"
#include "game/views/tutorial_view.h"
#include <climits>

namespace Velox::UI::Content {

// The value itself is not needed; its initialiser registers the callback during static
// initialisation. The page is looked up at each call, so the callback also works while there is
// none and then answers None.
static const bool s_providesCharacters = [] {
    Velox::Player::TeamSwapCharacterInformation::SetSelectedInMenus([] {
        auto page = CharacterSelectPage::Instance();
        return page ? page->CurrentlySelectedCharacter() : CharacterDefines::Type::None;
    });
    return true;
}();

DESCRIBE(CharacterSelectPage, MenuPage)
{
    MEMBERS(m_selectionMarks, m_characterName, m_coreAbilityName, m_characterUpgradableAbilityName,
            m_characterUpgradableAbilityNameShort, m_characterUpgradableAbilityValue,
            m_characterUpgradableAbilityValuePrefix, m_characterNextLevelBenefit, m_characterPurchaseCost)
    MEMBERS(m_abilityLevelDisplay, m_purchaseCharacterInteraction, m_purchaseCharacterButton, m_purchaseCharacterCost,
            m_abilityUpgradeButton, m_abilityUpgradeCost, m_abilityEvolveButton, m_abilityUpgradeInteractive,
            m_showRunnersButton, m_infoButtonInteraction)
    MEMBERS(SubAbility1ColourProperty, SubAbility2ColourProperty, SubAbility1LockedColour, SubAbility1UnLockedColour,
            SubAbility2LockedColour, SubAbility2UnLockedColour, m_charBorderColourUnselected, m_charBorderColourInTeam)
    MEMBERS(m_onShowCharacter, m_onFilledSlotSelected, m_onEmptySlotSelected)
    MEMBERS(CurrentCharacterSlotChanged, AddToCurrentSlot, PurchaseCharacter, UpgradeAbilityLevel, UnpurchasedCharacter,
            AnySelectedCharacterIsLocked, DialogGeneralInformationConfirm, SaveTeamFromDoneButton,
            UpdateCharacterSelected, OnShowRunnersButtonClicked)
    READONLY(SelectedCharacterLevel, SelectedCharacterLevel)
}

using SelectMode = CharacterSelectPage::SelectMode;
static Session<Ref<CharacterSelectPage>> s_characterSelectPage;
static Session<SelectMode> s_screenSelectMode([] { return SelectMode::CharacterCentre; });
static Session<SelectMode> s_lastScreenSelectMode([] { return SelectMode::CharacterCentre; });
Ref<CharacterSelectPage> CharacterSelectPage::Instance() { return *s_characterSelectPage; }
SelectMode CharacterSelectPage::ScreenSelectMode() { return *s_screenSelectMode; }
void CharacterSelectPage::SetScreenSelectMode(SelectMode mode) { s_screenSelectMode = mode; }

void CharacterSelectPage::OnCreate()
{
    MenuPage::OnCreate();
    s_characterSelectPage = Ref<CharacterSelectPage>(this);
    if (m_showRunnersButton) m_showRunnersButton->onClick.Add(*this, &CharacterSelectPage::OnShowRunnersButtonClicked);
    // UpdatePurchaseState comes first because it puts the newcomer into the team that SaveTeam
    // then writes. The save goes through the writer that the purchase hands over instead of
    // opening another.
    m_purchased = CharacterUnLocks::OnPurchased().Add([this](Character character, PlayerStateWriter& writer) {
        UpdatePurchaseState(character);
        if (TutorialView::Current().IsFTUEActive()) SaveTeam(&writer);
    });
}

void CharacterSelectPage::Show(const Value& parameters)
{
    MenuPage::Show(parameters);
    // Gathered at the first showing and kept. The stable sort leaves contents of the same slot in
    // the order in which they were found.
    if (m_characterSlotSpecificContent.empty()) {
        m_characterSlotSpecificContent = Owner().GetAllBelow<CharacterSlotSpecificContent>(true);
        std::ranges::stable_sort(m_characterSlotSpecificContent, {}, [](auto& content) { return content->Slot(); });
        m_carousel = Owner().GetBelow<Carousel>(true);
    }
    if (auto loader = Velox::Player::CharacterLoader::Instance()) loader->SetupDefault();
    // The copy has to be filled before the steps below, since slot contents can take their
    // character from the page instead of the profile. Without a profile the team from before
    // stays.
    if (auto profile = PlayerState::Instance())
        for (int slot = 0; slot < 3; ++slot) m_characterSlots[size_t(slot)] = profile->GetCharacterSlot(slot);
    m_characterSlotAtStart = m_characterSlots;
    m_onShowCharacter.Fire();
    // Returns at once if this slot is already the selected one, so the steps below cannot rely on
    // it having refreshed anything.
    CurrentCharacterSlotChanged(int(ScreenSelectMode()));
    ShowWhoIsOwned();
    // Comes after ShowWhoIsOwned because WhomToShow depends on who is unlocked.
    if (m_carousel) m_carousel->CenterOnCharacter(WhomToShow());
    OnTeamChanged();
    UpdateSlotInformation();
}

void CharacterSelectPage::ShowWhoIsOwned()
{
    // Comes first, so that the prices and locks are drawn from the state it leaves behind.
    CharacterUnLocks::TakeFreeOnes();
    if (!m_carousel) return;
    m_carousel->UpdatePurchaseStatus();
    m_carousel->UpdateLockedStatus();
}

void CharacterSelectPage::Hide()
{
    MenuPage::Hide();
    SaveTeamFromDoneButton();
}

// The game may end here, and the page never be left.
void CharacterSelectPage::OnPause(bool paused)
{
    // SaveTeam makes the two teams equal, so a second pause without a change writes nothing.
    if (paused && m_characterSlots != m_characterSlotAtStart) SaveTeamFromDoneButton();
}

// --- the team --------------------------------------------------------------------------------------------------------

void CharacterSelectPage::SaveTeamFromDoneButton()
{
    WithPlayerStateWriter("SaveTeamFromDoneButton", [this](PlayerStateWriter& writer) { SaveTeam(&writer); });
}
void CharacterSelectPage::SaveTeam(PlayerStateWriter* writer)
{
    m_characterSlotAtStart = m_characterSlots;
    // Without a writer the method opens one and calls itself with it, so the slots are written in
    // one place and the second call ends there.
    if (writer)
        writer->PlayerState().SetCharacterSlots(m_characterSlots);
    else
        WithPlayerStateWriter("SaveCharacterSlots", [this](PlayerStateWriter& own) { SaveTeam(&own); });
}

void CharacterSelectPage::DialogGeneralInformationConfirm()
{
    // Has to happen before the page is left, because Hide saves whatever m_characterSlots holds.
    m_characterSlots = m_characterSlotAtStart;
    OnTeamChanged();
    if (auto back = Objects::FindFirst<OpenPreviousMenuPage>()) back->OpenPage();
}

bool CharacterSelectPage::InTeam(Character character, int& slot) const
{
    // The slot is written only when the character is found; otherwise the caller's variable keeps
    // its value. Asking for None finds the first empty place.
    auto at = std::ranges::find(m_characterSlots, character);
    if (at == m_characterSlots.end()) return false;
    slot = int(at - m_characterSlots.begin());
    return true;
}
bool CharacterSelectPage::AnySelectedCharacterIsLocked() const
{
    return !std::ranges::all_of(m_characterSlots, &CharacterUnLocks::GetIsUnlocked);
}

void CharacterSelectPage::AddToCurrentSlot(Character character)
{
    // False means that the team is as before. Ownership and slot information are refreshed either
    // way.
    if (UpdateCharacterSlots(character)) OnTeamChanged();
    ShowWhoIsOwned();
    UpdateSlotInformation();
}

// Whoever stood in the selected place changes places with the newcomer, moves on to an empty one, or leaves.
bool CharacterSelectPage::UpdateCharacterSlots(Character character)
{
    auto& selected = m_characterSlots[size_t(m_currentCharacterSlot)];
    // With A, B, C and the first place selected, choosing C gives C, B, A. Nothing changes if the
    // character already stands in the selected place, or if that place is empty: a member does not
    // move into a gap.
    if (int slot; InTeam(character, slot)) {
        if (slot == m_currentCharacterSlot || selected == Character::None) return false;
        std::swap(selected, m_characterSlots[size_t(slot)]);
        return true;
    }
    // With A, none, C and the first place selected, D gives D, A, C. In a full team A, B, C it
    // gives D, B, C, and A is out. The old occupant has to be moved before the selected place is
    // overwritten.
    for (auto& other : m_characterSlots)
        if (&other != &selected && other == Character::None) {
            other = selected;
            break;
        }
    selected = character;
    return true;
}

void CharacterSelectPage::OnTeamChanged()
{
    // The contents fetch their characters themselves, so m_characterSlots must be final before
    // this method is called.
    for (auto& content : m_characterSlotSpecificContent)
        if (content) content->SetFromCharacterToLoad();
    for (int slot = 0; slot < 3; ++slot) TeamSwapInformation::UpdateTeam(slot, GetCharacterInSlot(slot));
    TeamSwapInformation::SelectedSlot(m_currentCharacterSlot);
    ShowAbilityLevel();
    RefreshUpgradeAbilityButton();
    UpdateBannerGradients();
    UpdateCarouselBorders();
    UpdateCharacterSelected();
    // Sent last, so that receivers find the page's own displays up to date.
    SendBelow(Owner(), "OnCharacterChange");
}

void CharacterSelectPage::CurrentCharacterSlotChanged(int slot)
{
    // Choosing the selected slot again has no effect, so nothing is recentred or sent twice.
    if (slot == m_currentCharacterSlot) return;
    m_currentCharacterSlot = slot;
    // Show reads this mode to pick its slot, so the next showing starts here unless the mode is
    // set anew. The values of SelectMode serve as slot numbers.
    SetScreenSelectMode(SelectMode(slot));
    if (m_carousel) m_carousel->CenterOnCharacter(WhomToShow());
    ShowAbilityLevel();
    RefreshUpgradeAbilityButton();
    UpdateSlotInformation();
    TellTeamView();
    SendBelow(Owner(), "OnCharacterChange");
    UpdateCharacterSelected();
}

// An empty place asks for somebody who is free, or for the cheapest one on sale.
CharacterDefines::Type CharacterSelectPage::WhomToShow() const
{
    if (CurrentlySelectedCharacter() != Character::None) return CurrentlySelectedCharacter();
    // The fallback if the search below finds nobody, or cannot be made without a profile.
    Character best = GetCharacterInSlot(1);
    auto profile = PlayerState::Instance();
    // The lesson's finger points beside the first runner.
    if (!profile || TutorialView::Current().IsPhaseActive(TutorialView::Phase::FTUE_Character_Purchase)) return best;
    // Starts at the top so that the first candidate beats it. InTeam needs somewhere to write the
    // slot, but the search does not use it.
    int price = INT_MAX, slot;
    for (auto& member : EnumOf<Character>().Members()) {
        auto character = Character(member.value);
        auto info = CharacterDefines::GetCharacterInfo(character);
        bool unlocked = CharacterUnLocks::GetIsUnlocked(character);
        // Passed over are those without a record, those already in the team, and those still
        // locked whose level the player has not reached.
        if (!info || InTeam(character, slot) || (!unlocked && info->m_unlocksAtLevel > profile->GetXPLevel())) continue;
        int cost = unlocked ? 0 : CharacterUnLocks::GetCharacterCost(character);
        // An unlocked character costs 0 and so beats each one that has a price; between 500 and
        // 300 the 300 wins. At equal cost the first in the enumeration stays, and a negative cost
        // rules a character out.
        if (cost >= 0 && cost < price) price = cost, best = character;
    }
    return best;
}

void CharacterSelectPage::TellTeamView() const
{
    TeamSwapInformation::UpdateTeam(m_currentCharacterSlot, CurrentlySelectedCharacter());
    TeamSwapInformation::SelectedSlot(m_currentCharacterSlot);
}

// --- buying ----------------------------------------------------------------------------------------------------------

void CharacterSelectPage::PurchaseCharacter()
{
    // The team view learns of the selected slot and its character before the purchase starts.
    TellTeamView();
    if (auto unlocks = CharacterUnLocks::Instance()) unlocks->PurchaseCharacter(CurrentlySelectedCharacter(), true);
}

void CharacterSelectPage::UpdatePurchaseState(Character character)
{
    ShowWhoIsOwned();
    // If the character bought already stood in the selected slot, this returns false and
    // OnTeamChanged is not run. That is why the button and the slot information are refreshed
    // separately below.
    if (UpdateCharacterSlots(character)) OnTeamChanged();
    if (m_carousel) m_carousel->CenterOnCharacter(character);
    RefreshUpgradeAbilityButton();
    UpdateSlotInformation();
    ConfirmedPurchaseProperties properties;
    properties.m_character = character;
    properties.m_characterSpriteLabelID = CharacterDefines::GetLocalisedName(character);
    DialogConfirmedPurchaseHelper::GetCharacterAbilityStrings(character, properties);
    DialogConfirmedPurchaseHelper::OpenDialogConfirmedPurchase(std::move(properties));
}

int CharacterSelectPage::SelectedCharacterLevel() const
{
    auto abilities = CharacterAbilityLevels::Instance();
    return abilities ? abilities->GetUpgradableLevel(CurrentlySelectedCharacter()) : 0;
}

void CharacterSelectPage::UpgradeAbilityLevelOf(Character character)
{
    auto abilities = CharacterAbilityLevels::Instance();
    if (!abilities) return;
    TellTeamView();
    // The exchange stores the current frame and returns the one of the last call, so a second call
    // within the same frame ends here, before another upgrade is asked for.
    if (std::exchange(m_upgradedIn, Time::Frame()) == Time::Frame()) return; // nobody has seen the next price yet
    // The confirmation may come when the page is gone; the reference is tested before it is used.
    abilities->UpgradeAbility(character, character, [self = Ref(this)] {
        if (self) self->UpgradeConfirmed();
    });
}
void CharacterSelectPage::UpgradeConfirmed()
{
    OnTeamChanged();
    UpdateSlotInformation();
}

void CharacterSelectPage::GetEvolvePoint(int& point) const
{
    auto abilities = CharacterAbilityLevels::Instance();
    if (!abilities) return;
    // With a first locked level of 5, level 6 is the evolve point, and neither 5 nor 7 is. If
    // nothing matches, point keeps the caller's value, so callers have to initialise it.
    if (SelectedCharacterLevel() == abilities->FirstAbilityLockedLevel() + 1) point = 1;
    if (SelectedCharacterLevel() == abilities->SecondAbilityLockedLevel() + 1) point = 2;
}

// --- what is shown ---------------------------------------------------------------------------------------------------

void CharacterSelectPage::UpdateSlotInformation() const
{
    for (size_t i = 0; i < m_selectionMarks.size(); ++i)
        if (m_selectionMarks[i]) m_selectionMarks[i]->SetActive(int(i) == m_currentCharacterSlot);
    (CurrentlySelectedCharacter() == Character::None ? m_onEmptySlotSelected : m_onFilledSlotSelected).Fire();
    UpdateBannerGradients(); // also of what has just appeared
}

void CharacterSelectPage::UpdateCharacterSelected() const
{
    if (auto info = CharacterSelectedInfo::Instance()) info->SelectedCharacter(CurrentlySelectedCharacter());
}

void CharacterSelectPage::OnShowRunnersButtonClicked()
{
    // Has to be copied before the next line overwrites the mode.
    s_lastScreenSelectMode = ScreenSelectMode();
    SetScreenSelectMode(SelectMode(m_currentCharacterSlot));
}

void CharacterSelectPage::ShowAbilityLevel() const
{
    auto abilities = CharacterAbilityLevels::Instance();
    int level = SelectedCharacterLevel(),
        levels = abilities ? abilities->GetNumUpgradeLevels(CurrentlySelectedCharacter()) : 0;
    // The lamps count in rounds of five: with 16 levels, level 0 lights one, level 3 four, level 4
    // none and level 5 one again. The last level, 15, lights all five, and a character without
    // levels lights none.
    int lit = level < levels - 1 ? (level + 1) % 5 : levels > 0 ? 5 : 0;
    for (size_t i = 0; i < m_abilityLevelDisplay.size(); ++i)
        if (m_abilityLevelDisplay[i].IsValid()) m_abilityLevelDisplay[i].Set(int(i) < lit);
    // Level 5 still gets the locked colour and level 6 the other; for the second ability the step
    // lies between 10 and 11.
    if (SubAbility1ColourProperty.IsValid())
        SubAbility1ColourProperty.Set(level >= 6 ? SubAbility1UnLockedColour : SubAbility1LockedColour);
    if (SubAbility2ColourProperty.IsValid())
        SubAbility2ColourProperty.Set(level >= 11 ? SubAbility2UnLockedColour : SubAbility2LockedColour);
}

void CharacterSelectPage::RefreshUpgradeAbilityButton()
{
    ShowButtons(CurrentlySelectedCharacter());
    ShowTexts(CurrentlySelectedCharacter());
}

// The widget that shows the price stands below the one that knows it.
static Ref<ProductPriceHelper> PriceAbove(const PropertyReference& cost)
{
    auto widget = cost.TargetObject();
    auto parent = widget ? widget->Parent() : nullptr;
    return parent ? parent->Get<ProductPriceHelper>() : nullptr;
}
static void UpdateTutorial(const Ref<Button>& button)
{
    if (auto highlight = button ? button->GetBelow<FTUEUIComponent>(true) : nullptr) highlight->UpdateActivation();
}

void CharacterSelectPage::ShowButtons(Character character) const
{
    bool unlocked = CharacterUnLocks::GetIsUnlocked(character);
    auto abilities = CharacterAbilityLevels::Instance();
    // A locked character cannot be upgraded, whatever CanUpgrade would answer.
    bool canUpgrade = unlocked && abilities && abilities->CanUpgrade(character);
    Write(m_purchaseCharacterButton, !unlocked);
    Write(m_purchaseCharacterInteraction, !unlocked);
    Write(m_abilityEvolveButton, false);
    Write(m_abilityUpgradeButton, canUpgrade);
    // An unlocked character needs the upgrade price, a locked one the purchase price. At the
    // highest level the price is hidden and not refreshed.
    if (unlocked) {
        if (m_abilityUpgradeInteractive) m_abilityUpgradeInteractive->interactable = canUpgrade;
        if (auto cost = m_abilityUpgradeCost.TargetObject()) cost->SetActive(canUpgrade);
        if (auto price = PriceAbove(m_abilityUpgradeCost); price && canUpgrade) price->RefreshFields();
        UpdateTutorial(m_abilityUpgradeInteractive);
    } else if (auto price = PriceAbove(m_purchaseCharacterCost)) {
        // The product has to be set before the refresh, or the fields would be filled for the
        // character shown before.
        price->SetProductID(CharacterDefines::GetProductName(character));
        price->RefreshFields();
    }
    if (m_infoButtonInteraction) m_infoButtonInteraction->interactable = character != Character::None;
    UpdateTutorial(m_infoButtonInteraction);
}

void CharacterSelectPage::ShowTexts(Character character)
{
    auto abilities = CharacterAbilityLevels::Instance();
    auto strings = QXLanguage::Strings();
    // Without either of them the texts of the last character stay as they are.
    if (!abilities || !strings) return;
    m_characterName = strings->GetString(CharacterDefines::GetLocalisedName(character)).value_or("");
    // Cleared on failure, so that the ability of the character shown before does not remain.
    if (!abilities->GetSignatureAbilityName(character, m_coreAbilityName)) m_coreAbilityName.clear();
    abilities->GetScoreMultiplierPercentage(character, m_characterUpgradableAbilityName);
    if (character != Character::None)
        abilities->GetUpgradableMultiplierNameShort(character, m_characterUpgradableAbilityNameShort);
    abilities->GetUpgradableMultiplierValue(character, m_characterUpgradableAbilityValue);
    abilities->GetUpgradableMultiplierValuePrefix(character, m_characterUpgradableAbilityValuePrefix);
    // Stays empty for a character that cannot be upgraded.
    m_characterNextLevelBenefit.clear();
    if (abilities->CanUpgrade(character)) {
        float next = 1;
        abilities->GetNextUpgradableMultiplierValue(character, next);
        auto format = strings->GetString(LanguageStringIdentifier::SCORE_MULTIPLIER_NEXT_PERCENTAGE).value_or("");
        // Turns a factor into a rounded percentage: 1.15 gives about 15.5 after the half is added,
        // and the cast cuts that to 15. Without the half, a float slightly below 1.15 would come
        // out as 14. If next is left at 1, the result is 0.
        m_characterNextLevelBenefit = Format(format, int((next - 1) * 100 + 0.5f));
    }
    m_characterPurchaseCost = std::to_string(CharacterUnLocks::GetCharacterCost(character));
}

void CharacterSelectPage::UpdateBannerGradients() const
{
    for (auto& gradient : Owner().GetAllBelow<TeamColouriserGradient>())
        gradient->Colourise(CurrentlySelectedCharacter());
}

void CharacterSelectPage::UpdateCarouselBorders() const
{
    for (int i = 0; m_carousel && i < m_carousel->NumElements(); ++i) {
        auto element = m_carousel->GetElement(i);
        if (!element) continue;
        auto character = element->GetBelow<CharacterSelectionButton>(true);
        int slot;
        // An element without a character button counts as outside the team and gets the unselected
        // colour. The two reports can be made on each pass, since the button ignores a state it
        // already has.
        bool inTeam = character && InTeam(character->GetCharacter(), slot);
        if (character && inTeam) character->OnTeamAdded();
        if (character && !inTeam) character->OnTeamRemoved();
        if (auto button = element->GetBelow<Button>(true))
            button->normalColour = inTeam ? m_charBorderColourInTeam : m_charBorderColourUnselected;
    }
}

} // namespace Velox::UI::Content
