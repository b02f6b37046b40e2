#include "game/profile/inventory/daily_login_bonus_manager.h"
#include "game/foundation/event_dispatch.h"

namespace Krell {

DESCRIBE(DailyLoginBonusManager, SingletonComponent) { MEMBERS(Event_PlayerStateCreated) }

void DailyLoginBonusManager::OnStart() { QXEventDispatch::RegisterInterest("PlayerStateCreated", this); }
void DailyLoginBonusManager::OnDestroy()
{
    QXEventDispatch::UnregisterAllInterests(this);
    SceneSingleton::OnDestroy();
}

void DailyLoginBonusManager::Event_PlayerStateCreated(PlayerStateWriter* writer)
{
    // A day ago, so that the first one can be claimed at once.
    auto time = QXTime::GetCurrentTime();
    time.CurrentTime -= TimeSpan::FromDays(1);
    writer->PlayerState().SetLastClaimDetails(0, time);
}

} // namespace Krell
