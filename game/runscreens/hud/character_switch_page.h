// CharacterSwitchPage: in the tunnel the player touches the runner who goes on. Who doesn't choose in time is chosen
// for.
#pragma once
#include "game/ui/gui_group.h"

namespace Krell {

class CharacterSwitchPage : public OverlayPage {
    TYPE(CharacterSwitchPage)
public:
    void SelectCharacterInLane(int lane); // 0 left, 1 middle, 2 right
    bool HasSwappedNobody() const;        // in this run

    void Show(const Value& parameters = {}) override;
    void Hide() override;
    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    Routine ListenToTeam();
    Routine ChooseWhenTimeIsUp();
    void CloseAfterSwap() { Close(); }

    CallbackList m_onCharacterSelected;
    CallbackList m_on2SlotSelection, m_on3SlotSelection; // shown for a team of that size
    CallbackList m_onFTUESelectionTimeOut, m_on2SlotSelectionTimeOut, m_on3SlotSelectionTimeOut;
    float m_autoSelectTime = 10;    // seconds
    Ref<SceneObject> m_middleArrow; // each shows the key that chooses; of two runners this one is on the right
    double m_seenSince = 0;
    bool m_selectionMade = false;
};

} // namespace Krell
