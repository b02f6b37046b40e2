#include "game/menus/front_end.h"
#include "game/menus/dialogs/general_information_helper.h"

namespace Krell {

DESCRIBE(FrontEnd, SingletonComponent) {}

void FrontEnd::OnCreate()
{
    SceneSingleton::OnCreate();
    if (Instance() == this) FrontEndView::SetCurrent(this);
}

void FrontEnd::AskToReconnect(std::function<void()> tryAgain)
{
    using Text = LanguageStringIdentifier;
    DialogGeneralInformation::DisplayProperties properties;
    properties.m_titleID = Text::NO_INTERNET_TITLE;
    properties.m_informationLabelID = Text::NO_INTERNET_END_RUN;
    properties.m_positiveButtonLabelID = Text::LABEL_FTUE_TRY_AGAIN;
    properties.m_negativeButtonLabelID = Text::ACTION_SKIP;
    properties.m_confirmationCallback = std::move(tryAgain);
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(std::move(properties), false);
}

} // namespace Krell
