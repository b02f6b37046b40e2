#include "game/devtools/debugmenu/debug_button.h"
#include "engine/ui/text.h"
#include "engine/ui/widget.h"

namespace Velox::DebugMenu {

DESCRIBE(DebugButton, Component) { MEMBERS(ButtonText, Click, UpdateButtonText) }
DESCRIBE(DebugToggle, DebugButton) { MEMBERS(Toggle) }

void DebugButton::OnCreate()
{
    if (auto button = Get<Button>()) button->onClick.Add(*this, &DebugButton::Click);
    UpdateButtonText();
}

void DebugButton::Click()
{
    Act();
    for (auto& button : Owner().Root().GetAllBelow<DebugButton>(true)) button->UpdateButtonText();
}

void DebugButton::UpdateButtonText()
{
    if (auto text = CurrentText(); !text.empty()) ButtonText = text;
    auto label = Owner().GetBelow<Text>(true);
    if (label && !ButtonText.empty()) label->text = ButtonText;
}

} // namespace Velox::DebugMenu
