/*
 * Hooks each button to its click, runs its action and then redoes the labels of all buttons under
 * the same root, since one action can change what another button reports.
 */
#include "game/devtools/debugmenu/debug_button.h"

namespace Velox::DebugMenu {

DESCRIBE(DebugButton, Component) { MEMBERS(ButtonText, Click, UpdateButtonText, RedoButtonText) }
DESCRIBE(DebugToggle, DebugButton) { MEMBERS(Toggle) }

void DebugButton::OnCreate()
{
    if (auto button = Get<Button>()) button->onClick.Add(*this, &DebugButton::Click);
    RedoButtonText();
}

void DebugButton::Click()
{
    Act();
    UpdateButtonText();
}

void DebugButton::UpdateButtonText()
{
    for (auto& button : Owner().Root().GetAllBelow<DebugButton>(true)) button->RedoButtonText();
}

void DebugButton::RedoButtonText()
{
    // An empty current text leaves ButtonText as set, so buttons with a fixed label keep it.
    if (auto text = CurrentText(); !text.empty()) ButtonText = text;
    auto label = Owner().GetBelow<Text>(true);
    if (label && !ButtonText.empty()) label->text = ButtonText;
}

} // namespace Velox::DebugMenu
