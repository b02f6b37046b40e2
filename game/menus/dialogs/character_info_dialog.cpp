#include "game/menus/dialogs/character_info_dialog.h"

namespace Krell {

DESCRIBE(CharacterInfoDialog, DialogPage)
{
    MEMBERS(m_onJorrinDialog, m_onKorvoDialog, m_onBrundDialog, m_onLiraDialog, m_onWrennaDialog, SetUpDialog)
}

void CharacterInfoDialog::SetUpDialog(CharacterDefines::Type character)
{
    using enum CharacterDefines::Type;
    m_character = character;
    switch (character) {
    case Jorrin: return m_onJorrinDialog.Fire();
    case Korvo: return m_onKorvoDialog.Fire();
    case Brund: return m_onBrundDialog.Fire();
    case Lira: return m_onLiraDialog.Fire();
    case Wrenna: return m_onWrennaDialog.Fire();
    default: return;
    }
}

} // namespace Krell
