#include "game/menus/dialogs/age_dialogs.h"
#include "engine/input/input.h"
#include "game/core/output.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language_string_identifier.h"
#include "game/platform/compliance/age_limit_manager.h"
#include "game/profile/state/player_state_writer.h"
#include "game/ui/general_information_helper.h"

namespace Krell {

DESCRIBE(AgeGateDialog, DialogPage)
{
    MEMBERS(OnNumericalButtonPressed, OnClearButtonPressed, OnConfirmPressed)
    READONLY(FromOptionsMenu, FromOptionsMenu)
    READONLY(AgeEntryDisplay, AgeEntryDisplay)
    READONLY(AgeEntryValid, AgeEntryValid)
    READONLY(NumericButtonsEnabled, NumericButtonsEnabled)
    READONLY(ConfirmButtonEnabled, AgeEntryValid)
    READONLY(ClearButtonEnables, AgeEntryValid)
}
DESCRIBE(AgeRangeGateDialog, DialogPage)
{
    MEMBERS(ResetDialog, ResetAgeRange, OnRangeButtonPressed, OnConfirmPressed)
    READONLY(ConfirmButtonEnabled, ConfirmButtonEnabled)
}

void AgeGateDialog::Show(const Value& parameters)
{
    auto* fromOptions = parameters.As<bool>();
    m_fromOptionsMenu = fromOptions && *fromOptions;
    OnClearButtonPressed();
    DialogPage::Show(parameters);
}

void AgeGateDialog::OnNumericalButtonPressed(const std::string& input)
{
    if (NumericButtonsEnabled() && !(m_entry.empty() && input == "0")) m_entry += input;
}

void AgeGateDialog::OnFrame()
{
    if (!IsShowing()) return;
    for (char typed : Input::Typed())
        if (typed >= '0' && typed <= '9')
            OnNumericalButtonPressed({typed});
        else if (typed == '\b' && !m_entry.empty())
            m_entry.pop_back();
    if (Input::WentDown(Key::Enter)) OnConfirmPressed();
}

void AgeGateDialog::OnConfirmPressed()
{
    if (!AgeEntryValid() || !IsShowing()) return;
    Close();
    WithPlayerStateWriter("setting players age", [&](PlayerStateWriter& writer) {
        writer.PlayerState().SetPlayersAge(Parse<int>(m_entry).value_or(0));
        QXEventDispatch::GenerateEvent("PlayersAgeSet", &writer);
    });
    if (!m_fromOptionsMenu) return;
    GeneralInformationProperties notice;
    notice.m_informationLabelID = LanguageStringIdentifier::LABEL_AGE_CHANGE_RESTART;
    notice.m_positiveButtonLabelID = LanguageStringIdentifier::ACTION_OK;
    notice.m_negativeButtonEnabled = notice.m_closeButtonEnabled = false;
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(std::move(notice), true);
}

void AgeRangeGateDialog::OnCreate()
{
    DialogPage::OnCreate();
    if (auto buttons = GetNamedReference("Buttons")) m_ButtonsToggleGroup = buttons->Get<ToggleGroup>();
}

void AgeRangeGateDialog::Show(const Value& parameters)
{
    ResetDialog();
    DialogPage::Show(parameters);
}

void AgeRangeGateDialog::ResetDialog()
{
    ResetAgeRange();
    if (m_ButtonsToggleGroup) m_ButtonsToggleGroup->AllOff();
}
void AgeRangeGateDialog::ResetAgeRange() { m_ageRangeMin = m_ageRangeMax = m_currentRangeSelected = -1; }

void AgeRangeGateDialog::OnRangeButtonPressed(int rangeType)
{
    if (rangeType == m_currentRangeSelected) return;
    if (m_ButtonsToggleGroup && !m_ButtonsToggleGroup->AnyOn()) return ResetAgeRange();
    if (AgeLimitManager::GetAgeRange(rangeType, m_ageRangeMin, m_ageRangeMax)) {
        m_currentRangeSelected = rangeType;
        return;
    }
    ResetDialog();
    QXOutput::LogError("Range type " + ToText(rangeType) + " doesn't exist in our ranges!");
}

void AgeRangeGateDialog::OnConfirmPressed()
{
    if (!ConfirmButtonEnabled() || !IsShowing()) return;
    Close();
    WithPlayerStateWriter("setting players age range", [&](PlayerStateWriter& writer) {
        writer.PlayerState().SetPlayersAgeRange(m_ageRangeMin, m_ageRangeMax);
        QXEventDispatch::GenerateEvent("PlayersAgeRangeSet", &writer);
    });
}

} // namespace Krell
