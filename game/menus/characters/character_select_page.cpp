#include "game/menus/characters/character_select_page.h"
#include "engine/app/session.h"
#include "game/menus/characters/team_swap_information.h"
#include "game/profile/state/player_state_writer.h"
#include "game/ui/confirmed_purchase_helper.h"
#include "game/views/tutorial_view.h"
#include "game/profile/characters/character_information.h"
#include "game/profile/characters/character_unlocks.h"

namespace Velox::UI::Content {

static const bool s_provided = [] {
    Velox::Player::TeamSwapCharacterInformation::SetSelectedInMenus([] {
        auto page = CharacterSelectPage::Instance();
        return page ? page->CurrentlySelectedCharacter() : CharacterDefines::Type::None;
    });
    return true;
}();

DESCRIBE(CharacterSelectPage, MenuPage)
{
    MEMBERS(m_selectionMarks, m_selectedContent, m_onFilledSlotSelected, m_onEmptySlotSelected,
            CurrentCharacterSlotChanged, AddToCurrentSlot)
}

static Session<Ref<CharacterSelectPage>> s_instance;
static Session<CharacterSelectPage::SelectMode> s_screenSelectMode([] {
    return CharacterSelectPage::SelectMode::CharacterCentre;
});
Ref<CharacterSelectPage> CharacterSelectPage::Instance() { return *s_instance; }
CharacterSelectPage::SelectMode CharacterSelectPage::ScreenSelectMode() { return *s_screenSelectMode; }
void CharacterSelectPage::SetScreenSelectMode(SelectMode mode) { s_screenSelectMode = mode; }

void CharacterSelectPage::OnCreate()
{
    MenuPage::OnCreate();
    s_instance = Ref<CharacterSelectPage>(this);
    m_purchased = CharacterUnLocks::OnPurchased().Add([this](Character character, PlayerStateWriter& writer) {
        UpdatePurchaseState(character);
        if (TutorialView::Current().IsFTUEActive()) SaveTeam(&writer);
    });
}

void CharacterSelectPage::Show(const Value& parameters)
{
    MenuPage::Show(parameters);
    if (m_characterSlotSpecificContent.empty()) {
        m_characterSlotSpecificContent = Owner().GetAllBelow<CharacterSlotSpecificContent>(true);
        m_carousel = Owner().GetBelow<Carousel>(true);
        std::stable_sort(m_characterSlotSpecificContent.begin(), m_characterSlotSpecificContent.end(),
                         [](auto& a, auto& b) { return a->Slot() < b->Slot(); });
    }
    if (auto profile = PlayerState::Instance())
        for (int slot = 0; slot < 3; ++slot) m_characterSlots[size_t(slot)] = profile->GetCharacterSlot(slot);
    m_currentCharacterSlot = int(ScreenSelectMode());
    if (m_carousel) {
        m_carousel->UpdatePurchaseStatus();
        m_carousel->UpdateLockedStatus();
        m_carousel->CenterOnCharacter(CurrentlySelectedCharacter() == Character::None ? GetCharacterInSlot(1)
                                                                                      : CurrentlySelectedCharacter());
    }
    OnTeamChanged();
    ShowSelection();
}

void CharacterSelectPage::Hide()
{
    MenuPage::Hide();
    SaveTeamFromDoneButton();
}

void CharacterSelectPage::SaveTeamFromDoneButton()
{
    WithPlayerStateWriter("SaveTeamFromDoneButton", [this](PlayerStateWriter& writer) { SaveTeam(&writer); });
}
void CharacterSelectPage::SaveTeam(PlayerStateWriter* writer)
{
    if (writer)
        writer->PlayerState().SetCharacterSlots(m_characterSlots);
    else
        WithPlayerStateWriter("SaveCharacterSlots", [this](PlayerStateWriter& own) { SaveTeam(&own); });
}

void CharacterSelectPage::UpdatePurchaseState(Character character)
{
    if (m_carousel) {
        m_carousel->UpdatePurchaseStatus();
        m_carousel->UpdateLockedStatus();
    }
    AddToCurrentSlot(character);
    ConfirmedPurchaseProperties properties;
    properties.m_character = character;
    properties.m_characterSpriteLabelID = CharacterDefines::GetLocalisedName(character);
    DialogConfirmedPurchaseHelper::GetCharacterAbilityStrings(character, properties);
    DialogConfirmedPurchaseHelper::OpenDialogConfirmedPurchase(std::move(properties));
}

// --- the team --------------------------------------------------------------------------------------------------------

bool CharacterSelectPage::InTeam(Character character, int& slot) const
{
    auto at = std::find(m_characterSlots.begin(), m_characterSlots.end(), character);
    if (at == m_characterSlots.end()) return false;
    slot = int(at - m_characterSlots.begin());
    return true;
}

void CharacterSelectPage::AddToCurrentSlot(Character character)
{
    if (UpdateCharacterSlots(character)) OnTeamChanged();
    ShowSelection();
}

// Whoever stood in the selected place changes places with the newcomer, moves on to an empty one, or leaves.
bool CharacterSelectPage::UpdateCharacterSlots(Character character)
{
    auto& selected = m_characterSlots[size_t(m_currentCharacterSlot)];
    if (int slot; InTeam(character, slot)) {
        if (slot == m_currentCharacterSlot || selected == Character::None) return false;
        std::swap(selected, m_characterSlots[size_t(slot)]);
        return true;
    }
    for (auto& other : m_characterSlots)
        if (&other != &selected && other == Character::None) {
            other = selected;
            break;
        }
    selected = character;
    return true;
}

void CharacterSelectPage::CurrentCharacterSlotChanged(int slot)
{
    if (slot == m_currentCharacterSlot) return;
    m_currentCharacterSlot = slot;
    SetScreenSelectMode(SelectMode(slot));
    if (m_carousel) m_carousel->CenterOnCharacter(CurrentlySelectedCharacter());
    ShowSelection();
}

// --- what is shown ---------------------------------------------------------------------------------------------------

void CharacterSelectPage::OnTeamChanged()
{
    for (auto& content : m_characterSlotSpecificContent)
        if (content) content->SetCharacter(GetCharacterInSlot(content->Slot()));
    for (int slot = 0; slot < 3; ++slot) TeamSwapInformation::UpdateTeam(slot, GetCharacterInSlot(slot));
    MarkTeamInCarousel();
}

void CharacterSelectPage::MarkTeamInCarousel() const
{
    for (int i = 0; m_carousel && i < m_carousel->NumElements(); ++i) {
        auto element = m_carousel->GetElement(i);
        auto button = element ? element->GetBelow<CharacterSelectionButton>(true) : nullptr;
        if (!button) continue;
        if (int slot; InTeam(button->GetCharacter(), slot))
            button->OnTeamAdded();
        else
            button->OnTeamRemoved();
    }
}

void CharacterSelectPage::ShowSelection()
{
    for (size_t i = 0; i < m_selectionMarks.size(); ++i)
        if (m_selectionMarks[i]) m_selectionMarks[i]->SetActive(int(i) == m_currentCharacterSlot);
    if (m_selectedContent) m_selectedContent->SetCharacter(CurrentlySelectedCharacter());
    TeamSwapInformation::SelectedSlot(m_currentCharacterSlot);
    SendBelow(Owner(), "OnCharacterChange");
    (CurrentlySelectedCharacter() == Character::None ? m_onEmptySlotSelected : m_onFilledSlotSelected).Fire();
}

} // namespace Velox::UI::Content
