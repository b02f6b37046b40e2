// PlayerCodeDialog: shows the player's own code, and takes that of somebody who is to become a friend.
#pragma once
#include "engine/ui/text_field.h"
#include "game/ui/gui_group.h"

namespace Krell {

class PlayerCodeDialog : public DialogPage {
    TYPE(PlayerCodeDialog)
public:
    void AddFriendCode();
    void Cancel();
    bool IsCancelled() const;
    bool HasOwnCode() const; // the server gives it
    std::string Help() const;
    static char32_t ValidateToUpper(char32_t character); // codes have capitals and digits; 0 for everything else

    void Show(const Value& parameters = {}) override;
    void OnCreate() override;

private:
    Ref<Text> m_userCode, m_friendCodeText;
    Ref<TextField> m_friendCodeInput;
    bool m_cancel = false;
};

} // namespace Krell
