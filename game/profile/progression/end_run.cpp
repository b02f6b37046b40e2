#include "game/profile/progression/end_run.h"
#include "game/foundation/event_dispatch.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell {

void EndRun(std::string description, std::string reason)
{
    WithPlayerStateWriter(std::move(description), [&](PlayerStateWriter& writer) {
        const Value values[] = {Value(&writer), Value(reason)};
        std::exception_ptr failure;
        QXEventDispatch::GenerateEventOneByOne("EndRunning", values, [&](Object&, const std::function<void()>& call) {
            try {
                call();
            } catch (...) {
                if (!failure) failure = std::current_exception();
            }
        });
        if (failure) std::rethrow_exception(failure);
    });
}

} // namespace Krell
