// Opens the dialog for questions and messages.
#pragma once
#include "game/foundation/language.h"
#include "game/foundation/language_string_identifier.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"

namespace Krell {

// What the dialog is opened with. Texts that are None stay empty.
struct GeneralInformationProperties {
    std::function<void()> m_confirmationCallback, m_declineCallback;
    LanguageStringIdentifier m_titleID{}, m_negativeButtonLabelID{}, m_positiveButtonLabelID{}, m_informationLabelID{},
        m_confirmationLabelID{};
    std::string m_information; // in place of m_informationLabelID, for what names a price
    bool m_buttonsEnabled = true, m_negativeButtonEnabled = true, m_closeButtonEnabled = true;
};

struct DialogGeneralInformationHelper {
    using DisplayProperties = GeneralInformationProperties;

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
