#include "game/services/rate_us.h"
#include "engine/device/actions.h"
#include "engine/device/device.h"
#include "game/profile/progression/player_stats.h"
#include "game/profile/state/player_state_writer.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/vaz/server_dispatch.h"

namespace Krell {

DESCRIBE(RateUs, SingletonComponent) { MEMBERS(m_storeURL_GooglePlay, m_storeURL_iTunes, m_numberOfRunsBeforeAsking) }

bool RateUs::TryShowRateUsDialog()
{
    auto profile = PlayerState::Instance();
    auto stats = PlayerStats::Instance();
    if (m_rateLater || !profile || (*profile)->AppRated || !stats) return false;
    if (stats->GetStat(PlayerStat::NumberOfRuns_Session) < m_numberOfRunsBeforeAsking || !ServerDispatch::IsOnline())
        return false;
    stats->IncreaseStatBy(GenericPlayerStat::RateUsDialogShown, 1);
    DialogSystem::Instance().EnqueuePage(DialogPageIdentifier::rate_us);
    return true;
}

static void UserRated(const std::string& version)
{
    WithPlayerStateWriter("SetAppRated", [&](PlayerStateWriter& writer) { writer.PlayerState().SetAppRated(version); });
}
void RateUs::UserRequest_Rate()
{
    UserRated(Device().version);
    OpenLink(StoreURL());
}
void RateUs::UserRequest_DontRate() { UserRated(""); }

} // namespace Krell
