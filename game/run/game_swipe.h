// GameSwipe: on the overlay that covers the menu when a run was asked for. Its animation says when nothing of the menu
// is seen any more; only then the run is loaded. Meanwhile it shows who will run, and where.
#pragma once
#include "engine/objects/component.h"
#include "game/foundation/character_defines.h"

namespace Krell {

class GameSwipe : public Component {
    TYPE(GameSwipe)
public:
    void TriggerLoading();      // the menu is covered
    void TriggerStartRunning(); // the animation has ended

    CharacterDefines::Type Slot0Character() const { return InSlot(0); }
    CharacterDefines::Type Slot1Character() const { return InSlot(1); }
    CharacterDefines::Type Slot2Character() const { return InSlot(2); }
    std::string ZoneID() const;
    static bool IsForNewcomer();                    // for him the run waits a little longer
    bool HasTip() const { return IsForNewcomer(); } // to others it would only flash by

private:
    static CharacterDefines::Type InSlot(int slot);
};

} // namespace Krell
