#include "game/vaz/server_dispatch.h"
#include "engine/base/format.h"
#include "engine/base/text.h"
#include "engine/device/device.h"
#include "engine/log/guard.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/game_clock.h"
#include "game/foundation/language.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/platform.h"
#include "game/foundation/property_store.h"
#include "game/foundation/time_display.h"
#include "game/platform/compliance/legal_plugin.h"
#include "game/platform/device_utils.h"
#include "game/platform/notification_scheduler.h"
#include "game/profile/state/player_state_manager.h"
#include "game/settings.h"
#include "game/store/ads/krell_ad_settings.h"
#include "game/store/ads/offerwall.h"
#include "game/store/vendor.h"
#include "game/ui/general_information_helper.h"
#include "game/ui/page_identifiers.h"
#include "game/vaz/messages/friend_messages.h"
#include "game/vaz/messages/session_messages.h"
#include "game/vaz/request/requests.h"
#include "game/vaz/server_dispatch_events.h"
#include "game/vaz/server_dispatch_friends.h"
#include "game/vaz/server_dispatch_messages.h"
#include "game/views/flow_view.h"

namespace Krell {

using Localisation::QXLiveStrings;
using namespace VJVazTypes;

DESCRIBE(ServerDispatch, SingletonComponent)
{
    PRIVATE_MEMBERS(Event_InitialGameLoadComplete, Event_OnSocialLoginComplete, Event_OnSocialLogoutSuccess,
                    Event_OnSocialGetFriends, Event_OnPropertyStoreSave, Event_OnPropertyStoreLoad)
}
DESCRIBE(ServerSessionDriver, Component) {}

void ServerDispatch::OnCreate()
{
    SceneSingleton::OnCreate();
    if (Instance() != this) return;
    SetCurrent(this);
    VJVaz::InitLogJSON();
    m_phoneAdUnit = Settings::Text("phoneAdvertUnit");
    m_tabletAdUnit = Settings::Text("tabletAdvertUnit");
    *VJVaz::OnRefused = [self = Ref(this)] {
        if (self) self->CheckSession();
    };
    for (auto* event : {"InitialGameLoadComplete", "OnSocialLoginComplete", "OnSocialLogoutSuccess",
                        "OnSocialGetFriends", "OnPropertyStoreSave", "OnPropertyStoreLoad"})
        QXEventDispatch::RegisterInterest(event, this);
}
void ServerSessionDriver::OnFrame()
{
    auto server = ServerDispatch::Instance();
    if (server && !Platform::IsVuzuzeVadirivi()) server->Update();
}

// --- questions -------------------------------------------------------------------------------------------------------

ServerView::ConnectionState ServerDispatch::Connection() const
{
    using enum ConnectionState;
    if (IsInError()) return m_serverBusy ? ServerBusy : Connecting;
    if (!m_connectedThisSession) return Connecting;
    return m_synchState == SynchState::Terminated ? WrongVersion : Connected;
}
bool ServerDispatch::IsInError() const
{
    return m_synchState == SynchState::InError || m_synchState == SynchState::InErrorLogin;
}

bool ServerDispatch::EnsureConnectionNotifyUser(std::function<void()> confirmed)
{
    using enum LanguageStringIdentifier;
    using enum ConnectionState;
    auto connection = GetConnectionState();
    if (connection == Connected) return true;
    auto& flow = FlowView::Current();
    if (connection == Disabled || !FlowView::Exists() || flow.IsRunIniting() || flow.IsRunInProgress()) return false;
    GeneralInformationProperties notice;
    notice.m_titleID = connection == Connecting   ? NO_SERVER_TITLE
                       : connection == ServerBusy ? SERVER_BUSY_TITLE
                                                  : NO_INTERNET_TITLE;
    bool isWallClosed =
        ProcessManager::IsSystemValid<TapjoyOfferwallManager>() && OfferwallConfiguration::HardKillSwitch();
    notice.m_informationLabelID = isWallClosed ? NO_INTERNET_BODY_OFFER_WALL : NO_INTERNET_BODY;
    notice.m_positiveButtonLabelID = ACTION_OK;
    notice.m_negativeButtonEnabled = notice.m_closeButtonEnabled = false;
    notice.m_confirmationCallback = std::move(confirmed);
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(std::move(notice), true);
    return false;
}

bool ServerDispatch::IsServerBusy() { return NotNull() && Instance()->m_serverBusy; }
int ServerDispatch::PostedTransactions() { return NotNull() ? Instance()->m_lastPost.count : 0; }
bool ServerDispatch::IsOtherProfileDue()
{
    return *LoginPendingAccountChange || (*PlayerStateFetchRequired && IsServerOnline()) ||
           (NotNull() && Instance()->m_synchState == SynchState::InConflict);
}

std::string ServerDispatch::GetDebugStatusString()
{
    auto server = Instance();
    if (!server) return "Server Dispatch Not Loaded";
    std::string state(NameOf(server->m_synchState));
    if (server->IsInError()) state += ToText(server->GetErrorTimeout() - server->SecondsSinceError());
    auto profiles = PlayerStateManager::Instance();
    return Format("{0} - pid:{1} T:{2}", state, *LocalPlayerID,
                  profiles ? profiles->PlayerStateDataTransactions().size() : 0);
}

// Nothing is under way either that another profile would disturb.
bool ServerDispatch::CanShowDialog()
{
    auto& flow = FlowView::Current();
    auto& menus = MenuSystem::Instance();
    int32_t page = menus.CurrentPageID();
    return FlowView::Exists() && !flow.IsRunIniting() && !flow.IsRunInProgress() && DialogSystem::Instance().Empty() &&
           menus.IsOpen() &&
           (page == int32_t(MenuPageIdentifier::landing) || page == int32_t(MenuPageIdentifier::splash));
}

// --- each frame ------------------------------------------------------------------------------------------------------

void ServerDispatch::SetSynchState(SynchState state)
{
    m_synchState = state;
    VJVaz::LogJSON("Synch State", NameOf(state));
}

void ServerDispatch::Update()
{
    switch (m_synchState) {
    case SynchState::Idle: return UpdateIdle();
    case SynchState::InConflict: return UpdateInConflict();
    case SynchState::InError:
    case SynchState::InErrorLogin: return UpdateInError();
    default: return; // somebody will answer, or nothing can be done
    }
}

void ServerDispatch::UpdateIdle()
{
    if (FlowView::Current().IsRunInProgress()) return;
    if (m_pendingLoginRequest && LungeLegalPlugin::AccessGranted())
        StartLogin();
    else if (IsServerOnline())
        KeepInTouch();
    m_serverSyncTimer += TimeDelta::Independent();
}

void ServerDispatch::KeepInTouch()
{
    if (m_promptForFoundAccount && CanShowDialog()) {
        m_promptForFoundAccount = false;
        DialogSystem::Instance().ShowPage(DialogPageIdentifier::account_found);
    }
    auto age = Time::DeviceUtc() - m_lastTokenStamp;
    if (age > TimeToLoginExpire || age < TimeSpan()) // or the clock was put back: nobody knows
        BeginAnew();
    else if (m_forceKeepAlive || age > TimeToKeepAlive)
        DoKeepAlive();
    else if (m_serverSyncTimer >= ServerSyncWaitTime) {
        m_serverSyncTimer = 0;
        Synchronise();
    }
}

// One request that changes the session at a time.
void ServerDispatch::Synchronise()
{
    SendPushToken();
    auto friends = ServerDispatchFriends::Instance();
    if (friends) friends->SendNextRequest();
    if (UpdateSyncPlayerState()) return;
    if (auto update = friends ? friends->TakeUpdate() : std::nullopt) DoUpdateFriends(*update);
    if (auto messages = ServerDispatchMessages::Instance()) {
        messages->DoPostMessage();
        messages->DoDeleteMessage();
    }
    auto vendor = Vendor::Instance();
    if (vendor && !std::exchange(m_purchasesRestored, true)) vendor->RestorePurchases();
}

// --- signs of life ---------------------------------------------------------------------------------------------------

// A server that has forgotten the session refuses the sign of life, too, and that leads to a login. Not at once again,
// as some endpoint may refuse whatever it is asked.
void ServerDispatch::CheckSession()
{
    constexpr double kSeconds = 60;
    if (m_lastCheck && Time::Real() - *m_lastCheck < kSeconds) return;
    m_lastCheck = Time::Real();
    m_forceKeepAlive = true;
}

void ServerDispatch::DoKeepAlive()
{
    m_forceKeepAlive = false;
    Step(SessionStep::StartKeepAlive);
    StartRoutine(VJVazKeepAlive::send({m_sessionsSinceLastLogin, false}, Answer(&ServerDispatch::KeepAliveCallback)));
}

void ServerDispatch::KeepAliveCallback(int status, const KeepAliveResponse* answer)
{
    if (status != VJVaz::Status::OK) return HandleServerErrorState(status);
    m_sessionsSinceLastLogin = 0;
    QXTime::UpdateTimeFromTrustedSource(answer->ServerTime, true);
    if (auto messages = ServerDispatchMessages::Instance()) messages->OnKeepAlive(*answer);
    if (auto events = ServerDispatchEvents::Instance())
        events->OnKeepAlive(answer->EventsHash.value_or(""), answer->PlayerRank);
    UpdateTokenStamp();
    Step(SessionStep::Succeed);
}

// --- errors ----------------------------------------------------------------------------------------------------------

static constexpr int kErrorTimeouts[] = {5, 30, 60, 120}, kServerBusyTimeout = 300, kErrorFreeReset = 120; // seconds

int ServerDispatch::SecondsSinceError() const { return int(Time::Real() - m_lastErrorTime.value_or(-1e6)); }
int ServerDispatch::GetErrorTimeout() const
{
    return m_serverBusy ? kServerBusyTimeout : kErrorTimeouts[std::min<size_t>(size_t(m_errorIndex), 3)];
}

void ServerDispatch::CountError()
{
    m_errorIndex = SecondsSinceError() > kErrorFreeReset ? 0 : m_errorIndex + 1;
    m_lastErrorTime = Time::Real();
}

void ServerDispatch::HandleServerErrorState(int status)
{
    CountError();
    VJVaz::LogJSON("Error", ToText(status));
    bool isLogin = m_synchState == SynchState::Login;
    if (isLogin) Guard("who hears of a failed login", [this] { OnQBLoggedIn(nullptr, false); });
    if (isLogin && status == VJVaz::Status::UnsupportedVersion) {
        Step(SessionStep::BeOutdated);
        StartRoutine(AskForUpdate());
    } else
        Step(status == QXVazHTTPStatus::AuthorizationRequired ? SessionStep::BeRefused : SessionStep::Fail);
}

// Wherever the player is; but a run that has begun meanwhile goes on to its end.
Routine ServerDispatch::AskForUpdate()
{
    co_await Until([] { return !FlowView::Current().IsRunIniting() && !FlowView::Current().IsRunInProgress(); });
    DialogSystem::Instance().ShowPage(DialogPageIdentifier::update_game);
}

void ServerDispatch::Guarded(const std::function<void()>& take)
{
    if (Guard("the answer of the game's server", take) || !IsUnderWay(m_synchState)) return;
    CountError();
    s_isOnline = false;
    Step(SessionStep::BeRefused);
}

void ServerDispatch::UpdateInError()
{
    if (SecondsSinceError() >= GetErrorTimeout()) BeginAnew();
}

// --- notifications ---------------------------------------------------------------------------------------------------

void ServerDispatch::SendPushToken()
{
    if (m_pushTokenSent || !IsServerOnline() || !NotificationManager::IsDevicePushNotificationTokenAvailable()) return;
    m_pushTokenSent = true;
    DoPostPNSToken(NotificationManager::GetDevicePushNotificationToken()); // an empty one: he wants no more
}
void ServerDispatch::DoPostPNSToken(const std::string& token)
{
    PostPnsTokenRequest request;
    request.DeviceToken = token;
    request.DeviceId = QXPlugin::Utils::GetDeviceId();
    request.AppId = VersionIdentifiers::Version();
    request.Os = PostPnsTokenRequest::Android;
    request.OsVersion = QXPlugin::Utils::GetDeviceOS();
    request.Language = QXPlugin::Utils::GetDeviceLanguageCode();
    StartRoutine(VJVazPostPNSToken::send(request, [](int, auto*) {}));
}

void ServerDispatch::DoPostNotification(std::vector<PostNotificationMessage> messages,
                                        std::optional<std::string> launch)
{
    if (auto self = Instance())
        self->StartRoutine(
            VJVazPostNotification::send({{}, std::move(messages), std::move(launch)}, [](int, auto*) {}));
}

// --- friends ---------------------------------------------------------------------------------------------------------

void ServerDispatch::RequestSocialFriends()
{
    for (auto network : {WQSocialNetworkType::Facebook, WQSocialNetworkType::GameCenter})
        if (WQPluginSocial::LocalLoggedIn(network)) WQPluginSocial::RequestFriendsList(network);
}

void ServerDispatch::TellSocialFriends()
{
    auto friends = ServerDispatchFriends::Instance();
    if (friends && WQPluginSocial::IsFriendsComplete()) friends->UpdateFriends(*WQPluginSocial::Friends);
}

void ServerDispatch::DoUpdateFriends(const UpdateFriendsRequest& update)
{
    Step(SessionStep::StartFriends);
    auto friends = ServerDispatchFriends::Instance();
    unsigned question = friends ? friends->AskForFriends() : 0;
    StartRoutine(VJVazUpdateFriends::send(update, [=, this](int status, const UpdateFriendsResponse* answer) {
        Guarded([&] { UpdateFriendsCallback(status, answer, update, question); });
    }));
}

void ServerDispatch::UpdateFriendsCallback(int status, const UpdateFriendsResponse* answer,
                                           const UpdateFriendsRequest& update, unsigned question)
{
    auto friends = ServerDispatchFriends::Instance();
    if (answer) {
        if (friends) friends->TakeFriends(answer->ActiveFriends, question);
        return Step(SessionStep::Succeed);
    }
    // Only when it can't have arrived: an answer that can't be read would break the session again and again.
    if (friends && status == QXVazInterfaceStatus::HTTPError) friends->GiveBackUpdate(update);
    HandleServerErrorState(status);
}

void ServerDispatch::Event_OnSocialLoginComplete()
{
    if (auto friends = ServerDispatchFriends::Instance()) friends->UpdateAgain();
    RequestSocialFriends();
    TellSocialFriends();
    RequestLogin();
}
void ServerDispatch::Event_OnSocialGetFriends(const Value&) { TellSocialFriends(); }
void ServerDispatch::Event_OnSocialLogoutSuccess(const Value&)
{
    if (auto friends = ServerDispatchFriends::Instance()) friends->OnSocialLogout();
}

// --- what the server sets: texts and adverts -------------------------------------------------------------------------

void ServerDispatch::FetchLiveStrings()
{
    StartRoutine(VJVazGetLiveStrings::send([this](int, const GetLiveStringsResponse* answer) {
        if (!answer) return;
        QXLiveStrings texts;
        texts.LoadFromServerData(*answer);
        SetLiveStrings(texts);
    }));
}

void ServerDispatch::SetLiveStrings(const QXLiveStrings& texts)
{
    m_liveStrings = texts.IsValid() ? std::make_shared<QXLiveStrings>(texts) : nullptr;
    if (auto strings = QXLanguage::Strings()) strings->SetLiveStrings(m_liveStrings);
}

// Two empty units are the server's word that the player has paid for having no adverts. Who has just done so knows.
void ServerDispatch::CheckAdUnits()
{
    if (!m_phoneAdUnit.empty() || !m_tabletAdUnit.empty() || *KrellAdSettings::HasUserPaid ||
        Vendor::HasRealMoneyPurchaseBeenMadeThisSession())
        return;
    KrellAdSettings::HasUserPaid = true;
    QXEventDispatch::GenerateEvent("OnRemoveAdsUpdated");
}

// --- the saved state -------------------------------------------------------------------------------------------------

void ServerDispatch::Event_OnPropertyStoreSave(QXPropertyList* list)
{
    list->AddProperty("ServerDispatch_LastUsedPlayerID", *LastUsedPlayerID);
    list->AddProperty("ServerDispatch_LastUsedDeviceID", m_lastUsedDeviceID);
    list->AddProperty("ServerDispatch_LastUsedFBID", m_lastUsed.m_fbID);
    list->AddProperty("ServerDispatch_LastUsedGCID", m_lastUsed.m_gcID);
    list->AddProperty("ServerDispatch_MayBeFBID", m_mayBeKnownAs.m_fbID);
    list->AddProperty("ServerDispatch_MayBeGCID", m_mayBeKnownAs.m_gcID);
    list->AddProperty("ServerDispatch_CohortData", *CohortID);
    list->AddProperty("ServerDispatch_SessionsSinceLastLogin", m_sessionsSinceLastLogin);
    list->AddProperty("ServerDispatch_LastPostPlayerStateHash", m_lastPost.marker);
    list->AddProperty("ServerDispatch_LastPostPlayerStateTranactionCount", m_lastPost.count);
    std::string confirmed;
    for (auto [version, marker] : m_confirmed) confirmed += ToText(version) + " " + ToText(marker) + " ";
    list->AddProperty("ServerDispatch_Confirmed", confirmed);
    if (!FriendCode->empty()) list->AddProperty("ServerDispatch_FriendCode", *FriendCode);
    if (!CustomName->empty()) list->AddProperty("ServerDispatch_CustomName", *CustomName);
    // Who has paid sees no adverts at the next start either, whether the server knows of it or not.
    bool hasPaid = Vendor::HasEverPaid();
    list->AddProperty("ServerDispatch_PhoneAdUnit", hasPaid ? "" : m_phoneAdUnit);
    list->AddProperty("ServerDispatch_TabletAdUnit", hasPaid ? "" : m_tabletAdUnit);
    if (m_liveStrings) list->AddProperty("ServerDispatch_LiveStrings", m_liveStrings->SaveToSaveData());
}

void ServerDispatch::Event_OnPropertyStoreLoad(QXPropertyList* list)
{
    if (*LoginPendingAccountChange) return; // the new player's, just told by the server
    auto read = [list](const char* name, auto& value) {
        auto text = list->AsString(name);
        using T = std::decay_t<decltype(value)>;
        if constexpr (std::is_same_v<T, std::string>)
            value = text.value_or(value);
        else if (text)
            value = Parse<T>(*text).value_or(value);
    };
    read("ServerDispatch_LastUsedPlayerID", *LastUsedPlayerID);
    read("ServerDispatch_LastUsedDeviceID", m_lastUsedDeviceID);
    read("ServerDispatch_LastUsedFBID", m_lastUsed.m_fbID);
    read("ServerDispatch_LastUsedGCID", m_lastUsed.m_gcID);
    m_mayBeKnownAs = m_lastUsed;
    read("ServerDispatch_MayBeFBID", m_mayBeKnownAs.m_fbID);
    read("ServerDispatch_MayBeGCID", m_mayBeKnownAs.m_gcID);
    read("ServerDispatch_CohortData", *CohortID);
    if (list->PropertyValid("ServerDispatch_SessionsSinceLastLogin"))
        m_sessionsSinceLastLogin = list->AsInt("ServerDispatch_SessionsSinceLastLogin") + 1;
    // Of a profile that is reset nothing is under way any more.
    if (QXPropertyStore::CurrentState() == QXPropertyStore::State::Reset) m_lastPost = {}, m_confirmed = {};
    read("ServerDispatch_LastPostPlayerStateHash", m_lastPost.marker);
    read("ServerDispatch_LastPostPlayerStateTranactionCount", m_lastPost.count);
    if (auto confirmed = list->AsString("ServerDispatch_Confirmed")) {
        m_confirmed.clear();
        auto numbers = Split(*confirmed, " ", Empty::Drop);
        for (size_t i = 0; i + 1 < numbers.size(); i += 2)
            m_confirmed[Parse<int>(numbers[i]).value_or(-1)] = Parse<int64_t>(numbers[i + 1]).value_or(-1);
    }
    read("ServerDispatch_FriendCode", *FriendCode);
    read("ServerDispatch_CustomName", *CustomName);
    read("ServerDispatch_PhoneAdUnit", m_phoneAdUnit);
    read("ServerDispatch_TabletAdUnit", m_tabletAdUnit);
    CheckAdUnits();
    QXLiveStrings texts;
    if (auto saved = list->AsString("ServerDispatch_LiveStrings")) texts.LoadFromSaveData(*saved);
    SetLiveStrings(texts);
}

} // namespace Krell
