#include "game/menus/prompts/rate_us.h"
#include "engine/app/time.h"
#include "engine/device/actions.h"
#include "engine/device/device.h"
#include "game/profile/progression/player_stats.h"
#include "game/profile/state/player_state_writer.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/util/time_utils.h"
#include "game/vaz/server_dispatch.h"

namespace Krell {

DESCRIBE(RateUs, SingletonComponent) { MEMBERS(m_storeURL_GooglePlay, m_storeURL_iTunes, m_numberOfRunsBeforeAsking) }

static constexpr const char* kLater = "DialogTimeLastShown_rate_us"; // as saved
static constexpr double kDaysUntilAskedAgain = 7;

// A date that lies far ahead comes from a clock that was wrong: it must not silence the question for years.
static bool IsPutOff(const PlayerState& profile)
{
    auto entry = profile->DialogManager.find(kLater);
    DateTime day;
    return entry != profile->DialogManager.end() && TimeUtils::DateTimeFromString(entry->second, day) &&
           std::abs((Time::DeviceLocal() - day).TotalDays()) < kDaysUntilAskedAgain;
}

bool RateUs::TryShowRateUsDialog()
{
    auto profile = PlayerState::Instance();
    auto stats = PlayerStats::Instance();
    if (!profile || (*profile)->AppRated || IsPutOff(*profile) || !stats) return false;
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
void RateUs::UserRequest_RateLater()
{
    auto now = TimeUtils::DateTimeToStringInvariant(Time::DeviceLocal());
    WithPlayerStateWriter(
        "RateLater", [&](PlayerStateWriter& writer) { writer.PlayerState().SetDialogManagerProperty(kLater, now); });
}

} // namespace Krell
