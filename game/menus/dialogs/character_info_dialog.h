// CharacterInfoDialog: tells about one character; the scene has a layout for each.
#pragma once
#include "game/foundation/character_defines.h"
#include "game/ui/gui_group.h"

namespace Krell {

class CharacterInfoDialog : public DialogPage {
    TYPE(CharacterInfoDialog)
public:
    void SetUpDialog(CharacterDefines::Type character);

private:
    CharacterDefines::Type m_character{};
    CallbackList m_onJorrinDialog, m_onKorvoDialog, m_onBrundDialog, m_onLiraDialog, m_onWrennaDialog;
};

} // namespace Krell
