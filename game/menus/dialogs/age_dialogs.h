// The dialogs that ask for the player's age: by its digits, or by a range of years.
#pragma once
#include "engine/ui/widget.h"
#include "game/ui/gui_group.h"

namespace Krell {

class AgeGateDialog : public DialogPage {
    TYPE(AgeGateDialog)
public:
    const std::string& AgeEntryDisplay() const { return m_entry; }
    bool AgeEntryValid() const { return !m_entry.empty(); }
    bool FromOptionsMenu() const { return m_fromOptionsMenu; } // then it may be closed without an answer
    bool NumericButtonsEnabled() const { return m_entry.size() < 2; }

    void Show(const Value& parameters = {}) override; // true: the player came from the settings
    void OnNumericalButtonPressed(const std::string& input);
    void OnClearButtonPressed() { m_entry.clear(); }
    void OnConfirmPressed();
    void OnFrame() override; // a keyboard's digits, Backspace and Enter do, too

private:
    std::string m_entry;
    bool m_fromOptionsMenu = false;
};

class AgeRangeGateDialog : public DialogPage {
    TYPE(AgeRangeGateDialog)
public:
    bool ConfirmButtonEnabled() const { return m_currentRangeSelected >= 0; }

    void Show(const Value& parameters = {}) override;
    void ResetDialog();
    void ResetAgeRange();
    void OnRangeButtonPressed(int rangeType);
    void OnConfirmPressed();

    void OnCreate() override;

private:
    Ref<ToggleGroup> m_ButtonsToggleGroup;
    int m_ageRangeMin = -1, m_ageRangeMax = -1, m_currentRangeSelected = -1;
};

} // namespace Krell
