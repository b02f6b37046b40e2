// Opens the dialog for questions and messages.
#pragma once
#include "game/menus/dialogs/dialog_general_information.h"
#include "game/ui/page_systems.h"

namespace Krell {

struct DialogGeneralInformationHelper {
    using DisplayProperties = DialogGeneralInformation::DisplayProperties;

    // At once, or right after the current dialog. Messages wait for each other: none takes another's place.
    static void OpenDialogGeneralInformation(DisplayProperties properties, bool enqueue)
    {
        auto& dialogs = DialogSystem::Instance();
        if (enqueue)
            dialogs.EnqueuePageAfterCurrent(DialogPageIdentifier::general_information, std::move(properties));
        else
            dialogs.AddOneMore(int32_t(DialogPageIdentifier::general_information), std::move(properties));
    }
    // A message with one button.
    static void DisplayOkDialog(LanguageStringIdentifier title, LanguageStringIdentifier body, bool showCloseButton)
    {
        DisplayProperties properties;
        properties.m_titleID = title;
        properties.m_informationLabelID = body;
        properties.m_positiveButtonLabelID = LanguageStringIdentifier::ACTION_OK;
        properties.m_negativeButtonEnabled = false;
        properties.m_closeButtonEnabled = showCloseButton;
        OpenDialogGeneralInformation(std::move(properties), false);
    }
};

} // namespace Krell
