#include "game/vaz/server_dispatch.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/platform.h"
#include "game/ui/general_information_helper.h"
#include "game/views/flow_view.h"

namespace Krell {

bool ServerDispatch::EnsureConnectionNotifyUser(std::function<void()> confirmed)
{
    if (IsOnline()) return true;
    auto& flow = FlowView::Current();
    if (Platform::IsVuzuzeVadirivi() || flow.IsRunIniting() || flow.IsRunInProgress()) return false;
    GeneralInformationProperties notice;
    notice.m_titleID =
        IsServerContactable() ? LanguageStringIdentifier::NO_SERVER_TITLE : LanguageStringIdentifier::NO_INTERNET_TITLE;
    notice.m_informationLabelID = LanguageStringIdentifier::NO_INTERNET_BODY;
    notice.m_positiveButtonLabelID = LanguageStringIdentifier::ACTION_OK;
    notice.m_negativeButtonEnabled = notice.m_closeButtonEnabled = false;
    notice.m_confirmationCallback = std::move(confirmed);
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(std::move(notice), true);
    return false;
}

} // namespace Krell
