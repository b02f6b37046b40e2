#include "game/services/event_context.h"
#include "engine/base/text.h"
#include "engine/device/device.h"
#include "game/core/json_serializer.h"
#include "game/foundation/game_clock.h"
#include "game/foundation/language.h"
#include "game/foundation/time_display.h"
#include "game/profile/progression/progress_ladder_manager.h"
#include "game/profile/progression/session_tracker.h"
#include "game/views/server_view.h"

namespace Krell::EventContextDataProvider {

namespace {

// What stays as it is while the game runs.
struct Constants {
    std::string platform, country, language, deviceType;
};
Session<Constants> s_constants([] {
    auto language = QXLanguage::State();
    return Constants{Device().platform, ToLower(Localisation::QXLanguageState::GetCurrentCountry().value_or("")),
                     std::string(language ? NameOf(language->CurrentLanguage()) : ""), Device().model};
});
Session<std::optional<std::string>> s_accountID, s_installDate;

// Also after a change of account: the first one counts.
const std::optional<std::string>& KnownAccount()
{
    if (!*s_accountID && IsEventContextLateDataReady()) s_accountID = ToText(ServerView::SafeLocalPlayerID());
    return *s_accountID;
}
std::string FirstPlayed()
{
    auto profile = PlayerState::Instance();
    auto date = profile ? (*profile)->FirstPlayedDate : DateTime::Min();
    return date == DateTime::Min() ? "" : date.ToText("yyyy-MM-dd");
}
int Level()
{
    auto profile = PlayerState::Instance();
    return std::min(profile ? profile->GetXPLevel() + 1 : 1, ProgressLadderManager::GetMaxXpLevel());
}
std::string LocalTime() // with its distance from UTC
{
    std::string quoted = JSONSerializer::Encode(Time::DeviceLocal()).value_or("\"\"");
    return quoted.substr(1, quoted.size() - 2);
}

} // namespace

void SetEventContext(IEventContext& context)
{
    if (!*s_installDate) s_installDate = FirstPlayed();
    context.AccountID = KnownAccount();
    context.SessionID = ToText(SessionTracker::Instance().SessionID);
    context.EVTM = QXTime::IsTrustedTime() ? QXTime::GetUnixTimestampMilliseconds() : 0;
    context.ClientTime = LocalTime();
    if (auto* settings = Analytics::GetAnalyticsSettings()) {
        context.GID = settings->GameID();
        context.Environment = settings->Environment();
    }
    context.ClientVersion = VersionIdentifiers::Version();
    context.EventIDX = Analytics::GetEventIndex();
    context.InstallDate = **s_installDate;
    context.PlayerLevel = Level();
    auto& constants = *s_constants;
    context.Platform = constants.platform;
    context.Country = constants.country;
    context.Language = constants.language;
    context.DeviceType = constants.deviceType;
}

bool IsEventContextLateDataReady() { return ServerView::SafeLocalPlayerID() > 0; }
void SetEventContextLateData(IEventContext& context) { context.AccountID = KnownAccount(); }

void FillSession(const IEventContext& context, JSONHashtable& session)
{
    Fill(session, "account_id", context.AccountID, "session_id", context.SessionID, "evtm", context.EVTM, "client_time",
         context.ClientTime, "gid", context.GID, "client_version", context.ClientVersion, "event_idx", context.EventIDX,
         "environment", context.Environment, "install_date", context.InstallDate, "player_level", context.PlayerLevel);
}
void FillDeviceInfo(const IEventContext& context, JSONHashtable& deviceInfo)
{
    Fill(deviceInfo, "platform", context.Platform, "country", context.Country, "language", context.Language,
         "device_type", context.DeviceType);
}

} // namespace Krell::EventContextDataProvider
