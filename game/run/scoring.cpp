#include "game/run/scoring.h"
#include "game/foundation/event_dispatch.h"

namespace Krell {

DESCRIBE(Scoring, SingletonComponent) { MEMBERS(Event_PlayerStateCreated) }

void Scoring::OnStart() { QXEventDispatch::RegisterInterest("PlayerStateCreated", this); }
void Scoring::OnDestroy()
{
    QXEventDispatch::UnregisterAllInterests(this);
    SceneSingleton::OnDestroy();
}

void Scoring::Event_PlayerStateCreated(PlayerStateWriter* writer)
{
    writer->PlayerState().SetGlobalMultiplier(1);
}

} // namespace Krell
