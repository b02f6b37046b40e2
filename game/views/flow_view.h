// FlowView: which run is under way, for whoever stands below the run: analytics, events, missions. GameFlow provides
// it.
#pragma once
#include "engine/app/guid.h"
#include "engine/app/session.h"
#include "game/namespaces.h"

namespace VJVazTypes {
struct PlayerSnapshot;
}

namespace Krell {

enum class RunType { FreeRun, Mission, Event };
ENUM(RunType, FreeRun, Mission, Event)

class FlowView {
public:
    struct RunState {
        Guid RaceId;
        Krell::RunType RunType{};
    };
    static const FlowView& Current();           // one without any run while there is no other
    static bool Exists();                       // there is another: the game has been loaded
    static void SetCurrent(Ref<FlowView> flow); // of a class derived from Object
    static bool IsBehindMenus() { return Exists() && !Current().IsRunInProgress(); } // whoever runs there, nobody plays

    virtual bool IsRunIniting() const { return false; }    // asked for, not begun
    virtual bool IsRunInProgress() const { return false; } // from just after "StartRunning" to the end of "EndRunning"
    virtual const RunState* GetCurrentRunState() const { return nullptr; } // none outside runs
    // Of the run in progress, or the last one.
    virtual int64_t GetCurrentScore() const { return 0; }
    virtual int GetLongestCombo() const { return 0; }
    virtual int GetHeldRings() const { return 0; }              // not banked yet
    virtual VJVazTypes::PlayerSnapshot GetStartingTeam() const; // as it stood at the run's start

protected:
    ~FlowView() = default;
};

} // namespace Krell
