/*
 * Shows the player's own code and turns a typed one into a friend request. OnCreate hooks
 * ValidateToUpper into the input field, so that letters are brought to capitals there.
 * AddFriendCode trims the text, closes the dialog and drops an entry that was cancelled or is
 * empty. What remains is stored with FriendRequestManager and, if adding friends is possible just
 * then, also sent at once.
 */
#include "game/menus/dialogs/player_code_dialog.h"
#include "engine/base/text.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/profile/friends/friend_request_manager.h"
#include "game/ui/general_information_helper.h"
#include "game/util/string_extensions.h"
#include "game/vaz/server_dispatch.h"
#include "game/vaz/server_dispatch_friends.h"

namespace Krell {

DESCRIBE(PlayerCodeDialog, DialogPage)
{
    MEMBERS(m_userCode, m_friendCodeText, m_friendCodeInput, AddFriendCode, Cancel)
    READONLY(HasOwnCode, HasOwnCode)
    READONLY(Help, Help)
}

void PlayerCodeDialog::OnCreate()
{
    DialogPage::OnCreate();
    if (m_friendCodeInput) m_friendCodeInput->validate = ValidateToUpper;
}

char32_t PlayerCodeDialog::ValidateToUpper(char32_t character)
{
    // Converted before the tests, since the ranges below cover ASCII only: 'k' becomes 'K', '7'
    // stays, '-' gives 0.
    character = StringExtensions::ToHalfWidth(character);
    if (character >= 'a' && character <= 'z') return character - 'a' + 'A';
    return (character >= 'A' && character <= 'Z') || (character >= '0' && character <= '9') ? character : 0;
}

bool PlayerCodeDialog::HasOwnCode() const { return !ServerDispatch::FriendCode->empty(); }
std::string PlayerCodeDialog::Help() const
{
    using enum LanguageStringIdentifier;
    return TextOf(HasOwnCode() ? LABEL_LEADERBOARD_CODE_HELP : LABEL_ENTER_FRIEND_CODE);
}

void PlayerCodeDialog::Show(const Value& parameters)
{
    DialogPage::Show(parameters);
    if (m_userCode) m_userCode->text = *ServerDispatch::FriendCode;
    // A cancel from an earlier showing must not drop the next code.
    m_cancel = false;
    if (m_friendCodeInput) m_friendCodeInput->Activate();
}

void PlayerCodeDialog::Cancel()
{
    m_cancel = true;
    Close();
}
bool PlayerCodeDialog::IsCancelled() const
{
    return m_cancel || (m_friendCodeInput && m_friendCodeInput->WasCancelled());
}

// The request is remembered in any case: without a connection it is sent later.
void PlayerCodeDialog::AddFriendCode()
{
    // Read before closing; the cancel check comes afterwards, so that a cancelled entry closes the
    // dialog as well.
    std::string code(Trim(m_friendCodeInput ? m_friendCodeInput->GetText() : ""));
    Close();
    if (IsCancelled() || code.empty()) return;
    // The player's own code is answered with an explanation and does not become a request.
    if (code == *ServerDispatch::FriendCode)
        return DialogGeneralInformationHelper::DisplayOkDialog(
            LanguageStringIdentifier::LABEL_YOUR_CODE, LanguageStringIdentifier::LABEL_LEADERBOARD_CODE_HELP, false);
    if (auto requests = FriendRequestManager::Instance()) requests->AddRequest(code);
    if (auto friends = ServerDispatchFriends::Instance(); friends && friends->IsAddFriendAvailable())
        friends->RequestAddCustomFriend(code);
}

} // namespace Krell
