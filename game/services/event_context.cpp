#include "game/services/event_context.h"
#include "engine/base/text.h"
#include "engine/device/device.h"
#include "game/core/json_serializer.h"
#include "game/foundation/game_clock.h"
#include "game/foundation/language.h"
#include "game/foundation/time_display.h"
#include "game/menus/ladder/xp_progress_manager.h"
#include "game/profile/progression/progress_ladder_manager.h"
#include "game/profile/progression/session_tracker.h"
#include "game/views/server_view.h"

namespace Krell {

void IEventContext::FillSession(JSONHashtable& session) const
{
    Fill(session, "account_id", AccountID, "session_id", SessionID, "evtm", EVTM, "client_time", ClientTime, "gid", GID,
         "client_version", ClientVersion, "event_idx", EventIDX, "environment", Environment, "install_date",
         InstallDate, "player_level", PlayerLevel);
}
void IEventContext::FillDeviceInfo(JSONHashtable& deviceInfo) const
{
    Fill(deviceInfo, "platform", Platform, "country", Country, "language", Language, "device_type", DeviceType);
}

namespace EventContextDataProvider {

// What stays as it is while the game runs.
struct Constants {
    std::string platform, country, language, deviceType;
};
static Session<Constants> s_constants([] {
    auto language = QXLanguage::State();
    return Constants{Device().platform, ToLower(Localisation::QXLanguageState::GetCurrentCountry().value_or("")),
                     std::string(language ? NameOf(language->CurrentLanguage()) : ""), Device().model};
});
static Session<std::optional<std::string>> s_accountID;
static Session<std::string> s_installDate([] {
    auto profile = PlayerState::Instance();
    auto date = profile ? (*profile)->FirstPlayedDate : DateTime::Min();
    return date == DateTime::Min() ? "" : date.ToText("yyyy-MM-dd");
});

std::optional<std::string> AccountID()
{
    if (!*s_accountID && IsEventContextLateDataReady()) s_accountID = ToText(ServerView::SafeLocalPlayerID());
    return *s_accountID;
}
std::string SessionID() { return ToText(SessionTracker::Instance().SessionID); }
int64_t EVTM() { return QXTime::IsTrustedTime() ? QXTime::GetUnixTimestampMilliseconds() : 0; }
std::string ClientTime()
{
    std::string quoted = JSONSerializer::Encode(Time::DeviceLocal()).value_or("\"\"");
    return quoted.substr(1, quoted.size() - 2);
}
std::string GID()
{
    auto* settings = Analytics::GetAnalyticsSettings();
    return settings ? settings->GameID() : "";
}
std::string ClientVersion() { return VersionIdentifiers::Version(); }
int EventIDX() { return Analytics::GetEventIndex(); }
std::string Environment()
{
    auto* settings = Analytics::GetAnalyticsSettings();
    return settings ? settings->Environment() : "";
}
const std::string& InstallDate() { return *s_installDate; }
int PlayerLevel()
{
    auto progress = XPProgressManager::Instance();
    int experience = progress ? int(progress->ProgressBarCurrentExperience()) : 0;
    return std::min(ProgressLadderManager::GetLevelForXp(experience) + 1, ProgressLadderManager::GetMaxXpLevel());
}
const std::string& Platform() { return s_constants->platform; }
const std::string& Country() { return s_constants->country; }
const std::string& Language() { return s_constants->language; }
const std::string& DeviceType() { return s_constants->deviceType; }

void SetEventContext(IEventContext& payload)
{
    payload.AccountID = AccountID();
    payload.SessionID = SessionID();
    payload.EVTM = EVTM();
    payload.ClientTime = ClientTime();
    payload.GID = GID();
    payload.ClientVersion = ClientVersion();
    payload.EventIDX = EventIDX();
    payload.Environment = Environment();
    payload.InstallDate = InstallDate();
    payload.PlayerLevel = PlayerLevel();
    payload.Platform = Platform();
    payload.Country = Country();
    payload.Language = Language();
    payload.DeviceType = DeviceType();
}
bool IsEventContextLateDataReady() { return ServerView::SafeLocalPlayerID() > 0; }
void SetEventContextLateData(IEventContext& payload) { payload.AccountID = AccountID(); }

} // namespace EventContextDataProvider

} // namespace Krell
