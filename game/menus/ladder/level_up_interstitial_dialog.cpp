/*
 * Shows one record of what a level has brought and leads on from there. OnShow takes the record
 * from the ladder, SetInterstitialData chooses and fills the layout, and OnClosed decides whether
 * the multiplier page follows. For a feature or a character the OK button also gets a handler,
 * which goes through the linker to the page concerned. s_isMultiplierHigher outlives the single
 * dialog: it is set when a record with a multiplier closes and is used up after the last record,
 * unless a "show me" clears it before.
 */
#include "game/menus/ladder/level_up_interstitial_dialog.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/localised_text.h"
#include "game/menus/characters/carousel.h"
#include "game/menus/characters/character_selected_info.h"
#include "game/profile/progression/progress_ladder_manager.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/ui/parts.h"

namespace Krell {

DESCRIBE(LevelUpInterstitialDialogLinker, Component) { MEMBERS(OnFeatureShowMe, OnCharacterShowMe) }
DESCRIBE(LevelUpInterstitialDialog, SingletonComponent)
{
    MEMBERS(characterTemplate, spriteTemplate, eventTemplate, prizeboxTemplate, multiplierTemplate, comboTemplate,
            okButton, levelText, characterName, mainTextForCharacters, secondTextForCharacters, prizeTypeText,
            multiplierText, prizeTypeComboText, multiplierComboText, imageForCharacters, prizeTypeImage,
            prizeTypeComboImage, interstitialActionTrigger, OnShow, OnClosed)
}

static engine::Session<bool> s_isMultiplierHigher; // and its page has still to come

using RewardKind = InterstitialRewardType;

// A record without a picture leaves the image as it is instead of blanking it.
static void Show(const Ref<Image>& image, const Asset<Picture>& picture)
{
    if (image && picture) image->picture = picture;
}

// --- the record ------------------------------------------------------------------------------------------------------

void LevelUpInterstitialDialog::OnShow(const Value&)
{
    if (auto ladder = ProgressLadderManager::Instance()) SetInterstitialData(ladder->DeQueueInterstitialInfo());
}

void LevelUpInterstitialDialog::SetInterstitialData(const std::optional<IntersititialRewardDisplayInfo>& info)
{
    // Without a record the texts, the layout and the button's handlers stay, and m_currentInfo
    // isn't set, so that closing a dialog whose last record is done with has no effect.
    if (!info) return;
    if (okButton) { // the last record's way may not have been taken
        okButton->onClick.Remove(*this, &LevelUpInterstitialDialog::OnCharacterShowMe);
        okButton->onClick.Remove(*this, &LevelUpInterstitialDialog::OnFeatureShowMe);
    }
    // Kept for OnClosed, which needs the kind and the multiplier's text once more.
    m_currentInfo = info;
    // Levels count from 0 in the record and from 1 on screen: level 4 is shown as 5.
    Write(levelText, ToText(info->level + 1));
    using enum LanguageStringIdentifier;
    // The label has to agree with the handlers: of all kinds, just these two add one to the button
    // below.
    SetOkLabel(info->type == RewardKind::Feature || info->type == RewardKind::Character ? ACTION_SHOW_ME : ACTION_OK);
    switch (info->type) {
    case RewardKind::Feature: return ShowFeature(*info);
    case RewardKind::Character: return ShowCharacter(*info);
    case RewardKind::PrizeBox:
        ShowOnly(prizeboxTemplate);
        Write(prizeTypeText, info->prizeboxText);
        return Show(prizeTypeImage, info->characterPrizeboxImage);
    case RewardKind::MultiplierUpgrade:
        ShowOnly(multiplierTemplate);
        return Write(multiplierText, info->multiplierText);
    case RewardKind::Combo:
        ShowOnly(comboTemplate);
        Write(prizeTypeComboText, info->prizeboxText);
        Write(multiplierComboText, info->multiplierText);
        return Show(prizeTypeComboImage, info->characterPrizeboxImage);
    }
}

void LevelUpInterstitialDialog::ShowOnly(const Ref<SceneObject>& layout)
{
    // One pass switches the wanted layout on and the others off. If the wanted one isn't assigned,
    // all the others still go off, and none is shown.
    for (auto& one :
         {characterTemplate, spriteTemplate, eventTemplate, prizeboxTemplate, multiplierTemplate, comboTemplate})
        if (one) one->SetActive(one == layout);
}

void LevelUpInterstitialDialog::ShowFeature(const IntersititialRewardDisplayInfo& info)
{
    // An event is known by nothing but this text in characterName; with any other text the record
    // gets the sprite layout.
    ShowOnly(info.characterName == "Events" ? eventTemplate : spriteTemplate);
    // The click handler takes no arguments, so the target waits here until the button is pressed.
    showMeTargetPage = info.showMeTargetPage;
    if (okButton) okButton->onClick.Add(*this, &LevelUpInterstitialDialog::OnFeatureShowMe);
}

void LevelUpInterstitialDialog::ShowCharacter(const IntersititialRewardDisplayInfo& info)
{
    ShowOnly(characterTemplate);
    // Read by OnCharacterShowMe when the button is pressed, as the handler itself is told nothing.
    characterToSelect = info.characterType;
    Write(characterName, info.characterName);
    Write(mainTextForCharacters, info.characterShortAbility);
    Write(secondTextForCharacters, info.characterLongAbility);
    Show(imageForCharacters, info.characterPrizeboxImage);
    if (okButton) okButton->onClick.Add(*this, &LevelUpInterstitialDialog::OnCharacterShowMe);
}

void LevelUpInterstitialDialog::SetOkLabel(Localisation::LanguageStringIdentifier text)
{
    if (auto label = okButton ? okButton->Owner().GetBelow<QXLocalisedString>(true) : nullptr) label->SetStringID(text);
}

// --- where it leads --------------------------------------------------------------------------------------------------

void LevelUpInterstitialDialog::OnCharacterShowMe()
{
    *s_isMultiplierHigher = false; // that page would be in the way
    // The handler takes itself off, so that one record leads on once. If the button is never
    // pressed, the next record removes it.
    okButton->onClick.Remove(*this, &LevelUpInterstitialDialog::OnCharacterShowMe);
    if (interstitialActionTrigger) interstitialActionTrigger->OnCharacterShowMe(characterToSelect);
}
void LevelUpInterstitialDialog::OnFeatureShowMe()
{
    *s_isMultiplierHigher = false; // that page would be in the way
    okButton->onClick.Remove(*this, &LevelUpInterstitialDialog::OnFeatureShowMe);
    if (interstitialActionTrigger) interstitialActionTrigger->OnFeatureShowMe(showMeTargetPage);
}

// After the level's last dialog: below one nobody would see it. "Show me", told a moment later, goes before it.
static Routine ShowHigherMultiplier()
{
    co_await NextFrame();
    auto profile = PlayerState::Instance();
    // The flag is cleared even if there is no profile, so one upgrade can't open the page a second
    // time later on.
    if (!std::exchange(*s_isMultiplierHigher, false) || !profile) co_return;
    MenuSystem::Instance().MoveToPageWithData(MenuPageIdentifier::multiplierup, false,
                                              Value((*profile)->ProgressLadderAnimatedXPAmount));
}

void LevelUpInterstitialDialog::OnClosed()
{
    // Taking the record out makes a second call without a new record do nothing.
    auto info = std::exchange(m_currentInfo, std::nullopt);
    auto ladder = ProgressLadderManager::Instance();
    if (!info || !ladder) return;
    // A combo counts only if it brings a multiplier's text. Say a multiplier upgrade and then a
    // prize box are waiting: closing the first sets the flag, but the queue isn't empty yet;
    // closing the second starts the routine, which opens the page.
    if (info->type == RewardKind::MultiplierUpgrade ||
        (info->type == RewardKind::Combo && !info->multiplierText.empty()))
        *s_isMultiplierHigher = true;
    // Run by the ladder manager, so that the routine doesn't depend on the dialog that is just
    // closing.
    if (!ladder->HasInterstitialInfo()) ladder->StartRoutine(ShowHigherMultiplier());
}

void LevelUpInterstitialDialogLinker::OnFeatureShowMe(MenuPageIdentifier targetPage)
{
    MenuSystem::Instance().MoveToPage(targetPage, true);
}

// The page comes some frames later, and shows the runner of its own place first.
static Routine SwitchAndShowSelectedCharacter(CharacterDefines::Type character)
{
    // Without this frame the check for an open page could still be answered by the page that is
    // being left.
    co_await NextFrame();
    auto isThere = [] { return MenuSystem::Instance().IsOpen(); };
    co_await Until(isThere);
    auto page = MenuSystem::Instance().CurrentPage();
    // If another page has come up meanwhile, nothing is selected and no dialog is queued.
    if (!page || page->IdentifierValue() != int32_t(MenuPageIdentifier::characterselect)) co_return;
    CharacterSelectedInfo::Instance()->SelectedCharacter(character);
    if (auto carousel = page->Owner().GetBelow<Velox::UI::Carousel>()) carousel->CenterOnCharacter(character);
    DialogSystem::Instance().EnqueuePageAfterCurrent(DialogPageIdentifier::character_select_info);
}

void LevelUpInterstitialDialogLinker::OnCharacterShowMe(CharacterDefines::Type characterToSelect)
{
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::characterselect, true);
    // This dialog is about to close: the routine lives on with what outlasts all pages.
    if (auto info = CharacterSelectedInfo::Instance())
        info->StartRoutine(SwitchAndShowSelectedCharacter(characterToSelect));
}

} // namespace Krell
