#include "game/vaz/server_dispatch.h"
#include "game/foundation/language_string_identifier.h"
#include "game/ui/general_information_helper.h"
#include "game/views/flow_view.h"

namespace Krell {

DESCRIBE(ServerDispatch, SingletonComponent) {}

void ServerDispatch::OnCreate()
{
    SceneSingleton::OnCreate();
    if (Instance() == this) SetCurrent(this);
}

bool ServerDispatch::EnsureConnectionNotifyUser(std::function<void()> confirmed)
{
    auto connection = GetConnectionState();
    if (connection == ConnectionState::Connected) return true;
    auto& flow = FlowView::Current();
    if (connection == ConnectionState::Disabled || flow.IsRunIniting() || flow.IsRunInProgress()) return false;
    using enum LanguageStringIdentifier;
    GeneralInformationProperties notice;
    notice.m_titleID = connection == ConnectionState::Connecting   ? NO_SERVER_TITLE
                       : connection == ConnectionState::ServerBusy ? SERVER_BUSY_TITLE
                                                                   : NO_INTERNET_TITLE;
    notice.m_informationLabelID = NO_INTERNET_BODY;
    notice.m_positiveButtonLabelID = ACTION_OK;
    notice.m_negativeButtonEnabled = notice.m_closeButtonEnabled = false;
    notice.m_confirmationCallback = std::move(confirmed);
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(std::move(notice), true);
    return false;
}

} // namespace Krell
