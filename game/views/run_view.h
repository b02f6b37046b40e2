// RunView: all that lower floors know of the run around it: the team, a boss, a lunge. The run's side provides it.
#pragma once
#include "engine/app/session.h"
#include "game/foundation/character_defines.h"

namespace Krell {

class RunView {
public:
    static const RunView& Current();          // one that answers like an empty run while there is no other
    static void SetCurrent(Ref<RunView> run); // of a class derived from Object

    virtual bool IsLungeing() const { return false; }
    virtual bool IsBossLoaded() const { return false; }
    // Junctions need somebody to change to.
    virtual int GetLoadedTeamSize() const { return 1; }
    virtual CharacterDefines::Type GetPendingRunner() const { return CharacterDefines::Type::None; } // who opens the next run
    virtual CharacterDefines::Type GetCharacterInSlot(int) const { return CharacterDefines::Type::None; }
    CharacterDefines::Type GetCurrentCharacter() const { return GetCharacterInSlot(1); } // who runs

protected:
    ~RunView() = default;
};

} // namespace Krell
