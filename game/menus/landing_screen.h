// LandingScreen: tells the page where the team is put together which place was tapped, and how many events are new.
#pragma once
#include "engine/ui/widget.h"
#include "game/ui/property_reference.h"

namespace Krell {

class LandingScreen : public Component {
    TYPE(LandingScreen)
public:
    void OnCharacterLeftClicked();
    void OnCharacterCentreClicked();
    void OnCharacterRightClicked();
    void RefreshEventsNotification(); // when the page shows
    void OnCreate() override;

private:
    Ref<Button> m_characterSelectLeft, m_characterSelectCentre, m_characterSelectRight;
    PropertyReference m_eventNotification, m_eventCount; // whether there are new ones, and how many
    Connection m_eventsChanged;
};

} // namespace Krell
