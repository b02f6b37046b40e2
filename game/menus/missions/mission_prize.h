// MissionPrize: the missions' page. Its boxes show one after the other what has become of their missions; then the
// player may go on.
#pragma once
#include "game/menus/missions/mission_box.h"

namespace Krell {

class MissionPrize : public Component {
    TYPE(MissionPrize)
public:
    enum class State { Inactive, WaitForBoxes, WaitForFlip, WaitForFlipMidPoint, WaitForButtonPress, WaitForPrize };
    void ScreenActive(); // each time the page is shown
    State CurrentState() const { return m_state; }
    void OnFrame() override;

private:
    using MissionBox = Velox::UI::Content::MissionBox;
    bool AreBoxesFinished(); // starts the next one that isn't under way
    void ShowLevel();

    CallbackList m_onShowNextButton;
    PropertyReference m_xpTextLevel;
    int m_level = 0; // as shown there
    std::vector<Ref<MissionBox>> m_missionBoxes;
    State m_state = State::Inactive;
};
ENUM(MissionPrize::State, Inactive, WaitForBoxes, WaitForFlip, WaitForFlipMidPoint, WaitForButtonPress, WaitForPrize)

} // namespace Krell
