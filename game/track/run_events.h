// What happens in a run is told to everybody, also when one of them fails: that is logged, and the run goes on.
//
//     TellRun("ChangeZone");
#pragma once
#include "game/foundation/event_dispatch.h"

namespace Krell {

template<class... A> void TellRun(std::string_view event, const A&... arguments)
{
    const std::array<Value, sizeof...(A)> values{Value(arguments)...};
    QXEventDispatch::GenerateEventForAll(event, values);
}

} // namespace Krell
