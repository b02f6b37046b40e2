#include "game/menus/dialogs/change_name_dialog.h"
#include "engine/app/time.h"
#include "engine/base/text.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language_string_identifier.h"
#include "game/platform/social/social_plugin.h"
#include "game/ui/general_information_helper.h"
#include "game/vaz/server_dispatch.h"
#include "game/vaz/server_dispatch_friends.h"

namespace Krell {

DESCRIBE(ChangeNameDialog, DialogPage)
{
    MEMBERS(m_userName, m_nameInput, EndEditing, SetName)
    READONLY(IsIdle, IsIdle)
    PRIVATE_MEMBERS(Event_ChangeNameResponse)
}

static constexpr float kLongestWait = 8; // seconds

void ChangeNameDialog::OnCreate()
{
    DialogPage::OnCreate();
    QXEventDispatch::RegisterInterest("ChangeNameResponse", this);
}

static std::string CurrentName()
{
    auto& custom = *ServerDispatch::CustomName;
    if (!custom.empty() && custom != "-") return custom;
    auto me = WQPluginSocial::Me();
    return me ? me->name : "";
}

void ChangeNameDialog::Show(const Value& parameters)
{
    DialogPage::Show(parameters);
    m_changeName = CurrentName();
    if (m_userName) m_userName->text = m_changeName;
    if (m_nameInput) {
        m_nameInput->SetText(m_changeName);
        m_nameInput->Activate();
    }
    m_status = 0;
    m_result = -1;
}

void ChangeNameDialog::EndEditing(const std::string& newName)
{
    if (!m_nameInput || m_nameInput->WasCancelled()) return;
    if (IsBlank(newName)) return m_nameInput->SetText(m_changeName);
    m_changeName = Trim(newName);
    if (m_userName) m_userName->text = m_changeName;
}

void ChangeNameDialog::SetName()
{
    if (m_status) return;
    if (m_changeName.empty() || m_changeName == *ServerDispatch::CustomName) return Close();
    m_status = 1;
    m_result = -1;
    m_waitingTime = 0;
    auto friends = ServerDispatchFriends::Instance();
    if (friends) friends->RequestChangeName(m_changeName);
}

void ChangeNameDialog::Event_ChangeNameResponse(const VJVazTypes::CheckNameResponse* response)
{
    if (response)
        m_result = response->Result;
    else
        m_waitingTime = kLongestWait + 1; // nobody will answer any more
}

void ChangeNameDialog::OnFrame()
{
    if (!m_status) return;
    m_waitingTime += Time::Delta();
    if (m_result < 0 && m_waitingTime <= kLongestWait) return;
    m_status = 0;
    TellOutcome(m_result < 0);
}

void ChangeNameDialog::TellOutcome(bool timedOut)
{
    using enum LanguageStringIdentifier;
    DialogSystem::Instance().CloseCurrentPage();
    if (m_result == VJVazTypes::CheckNameResponse::Accepted)
        QXEventDispatch::GenerateEvent("LeaderboardFriendRequestChanged", std::string(), true); // the list shows it
    bool isRejected = m_result > 0;
    DialogGeneralInformationHelper::DisplayProperties message;
    message.m_titleID = isRejected ? LABEL_NAME_REJECTED : LABEL_CHANGE_NAME;
    message.m_informationLabelID =
        isRejected ? (m_result == VJVazTypes::CheckNameResponse::Exists ? LABEL_NAME_EXISTS : LABEL_NAME_PROFANITY)
        : timedOut ? IAP_ERROR_NO_INTERNET_INFO
                   : ACTION_DONE;
    message.m_positiveButtonLabelID = ACTION_OK;
    message.m_negativeButtonEnabled = message.m_closeButtonEnabled = false;
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(message, isRejected);
}

} // namespace Krell
