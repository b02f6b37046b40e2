// LandingScreen: tells the page where the team is put together which place was tapped.
//
// So far without the count of new events.
#pragma once
#include "engine/ui/widget.h"
#include "game/namespaces.h"

namespace Krell {

class LandingScreen : public Component {
    TYPE(LandingScreen)
public:
    void OnCharacterLeftClicked();
    void OnCharacterCentreClicked();
    void OnCharacterRightClicked();
    void OnCreate() override;

private:
    Ref<Button> m_characterSelectLeft, m_characterSelectCentre, m_characterSelectRight;
};

} // namespace Krell
