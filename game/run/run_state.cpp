#include "game/run/run_state.h"
#include "engine/app/frame.h"
#include "engine/app/session.h"
#include "game/foundation/event_dispatch.h"

namespace Krell {

namespace {
// Listens for as long as the engine runs.
class RunWatcher : public Object {
    TYPE(RunWatcher)
public:
    bool running = false, inTunnel = false;
    void Event_StartRunning() { running = true; }
    void Event_EndRunning(const Value&, const Value&) { running = inTunnel = false; }
    void Event_EnterTunnel() { inTunnel = true; }
    void Event_ExitTunnel() { inTunnel = false; }
};
DESCRIBE(RunWatcher) { MEMBERS(Event_StartRunning, Event_EndRunning, Event_EnterTunnel, Event_ExitTunnel) }

Session<std::unique_ptr<RunWatcher>> s_watcher;
} // namespace

static void WatchRuns()
{
    *s_watcher = std::make_unique<RunWatcher>();
    for (auto* event : {"StartRunning", "EndRunning", "EnterTunnel", "ExitTunnel"})
        QXEventDispatch::RegisterInterest(event, s_watcher->get(), QXEventDispatch::Priority::Highest);
}
static const EnginePart s_part("run state", &WatchRuns, nullptr);

bool RunState::IsRunning() { return *s_watcher && (*s_watcher)->running; }
bool RunState::IsInTunnel() { return *s_watcher && (*s_watcher)->inTunnel; }

} // namespace Krell
