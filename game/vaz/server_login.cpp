// Logging in, and the switch to another player's profile.
#include "game/foundation/event_dispatch.h"
#include "game/foundation/game_clock.h"
#include "game/foundation/property_store.h"
#include "game/foundation/time_display.h"
#include "game/foundation/waiting.h"
#include "game/platform/analytics/game_analytics_collector.h"
#include "game/platform/device_utils.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/friends/leaderboard_controller.h"
#include "game/profile/state/player_state_manager.h"
#include "game/profile/state/profile_copies.h"
#include "game/store/vendor.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/vaz/request/login.h"
#include "game/vaz/request/requests.h"
#include "game/vaz/server_dispatch.h"
#include "game/vaz/server_dispatch_events.h"
#include "game/vaz/server_dispatch_friends.h"
#include "game/vaz/server_dispatch_messages.h"

namespace Krell {

using namespace VJVazTypes;

// --- the wish --------------------------------------------------------------------------------------------------------

static std::string IdOn(WQSocialNetworkType network, const std::string& otherwise)
{
    auto user = WQPluginSocial::LocalUser(network);
    return user && !user->id.empty() ? user->id : otherwise;
}

void ServerDispatch::RequestLogin()
{
    LoginEntry entry{IdOn(WQSocialNetworkType::Facebook, m_lastUsed.m_fbID),
                     IdOn(WQSocialNetworkType::GameCenter, m_lastUsed.m_gcID)};
    if (!CheckDuplicateLoginRequest(entry)) m_pendingLoginRequest = std::move(entry);
}
bool ServerDispatch::CheckDuplicateLoginRequest(const LoginEntry& entry) const
{
    return m_processingLoginRequest ? m_processingLoginRequest == entry : m_loggedInAs == entry;
}
bool ServerDispatch::LoginEntry::Continues(const LoginEntry& earlier) const
{
    auto isKept = [](auto& now, auto& then) { return then.empty() || now == then; };
    return isKept(m_fbID, earlier.m_fbID) && isKept(m_gcID, earlier.m_gcID);
}
void ServerDispatch::LoginEntry::Confirm(const LoginEntry& names)
{
    if (!names.m_fbID.empty()) m_fbID = names.m_fbID;
    if (!names.m_gcID.empty()) m_gcID = names.m_gcID;
}
void ServerDispatch::LoginEntry::Suspect(const LoginEntry& names)
{
    auto add = [](auto& name, auto& other) {
        if (!other.empty() && name != other) name = name.empty() ? other : "?";
    };
    add(m_fbID, names.m_fbID);
    add(m_gcID, names.m_gcID);
}
void ServerDispatch::Logout() { VJVaz::SetAuthenticationToken(std::nullopt); }
void ServerDispatch::BeginAnew()
{
    m_processingLoginRequest = m_loggedInAs = std::nullopt;
    if (IsInError()) Step(SessionStep::TryAgain);
    RequestLogin();
}

void ServerDispatch::Event_InitialGameLoadComplete()
{
    RequestLogin();
    WQPluginSocial::InitialAutoLogin();
}

// --- the request -----------------------------------------------------------------------------------------------------

void ServerDispatch::StartLogin()
{
    // What is pending belongs to the player whose profile this is: after another one's login it would be gone. So it is
    // posted first, and he logs in once more if he has to.
    auto profiles = PlayerStateManager::Instance();
    bool isAnother = *LastUsedPlayerID != -1 && m_pendingLoginRequest != m_lastUsed;
    bool comesFirst = isAnother && profiles && profiles->HasTransactionsPending();
    if (comesFirst && IsServerOnline() && m_loggedInAs) {
        DoPostPlayerState();
        return;
    }
    m_processingLoginRequest = comesFirst ? m_lastUsed : std::exchange(m_pendingLoginRequest, std::nullopt);
    ++m_loginNumber;
    LoginPendingAccountChange = false; // one that is still waiting for the player is overtaken
    Step(SessionStep::StartLogin);
    Guarded([this] { DoLoginProcess(); });
}

// Who isn't signed in with a network has no name there: an empty one would be that of all others who aren't.
static OptionalText Known(const std::string& id) { return id.empty() ? std::nullopt : OptionalText(id); }

void ServerDispatch::DoLoginProcess()
{
    QXEventDispatch::GenerateEvent("VJNETLoginStarted");
    // Saved before the server hears them: should its answer get lost, the next player isn't taken for this one.
    auto before = m_mayBeKnownAs;
    if (m_processingLoginRequest->Continues(m_lastUsed)) m_mayBeKnownAs.Suspect(*m_processingLoginRequest);
    if (m_mayBeKnownAs != before) QXPropertyStore::Save();
    namespace Utils = QXPlugin::Utils;
    LoginRequest request;
    request.DeviceId = Utils::GetDeviceId();
    request.DeviceIdBackup = Utils::GetDeviceIdBackup();
    request.FacebookId = Known(m_processingLoginRequest->m_fbID);
    request.GamecenterId = Known(m_processingLoginRequest->m_gcID);
    request.OldDeviceId = m_lastUsedDeviceID.empty() ? request.DeviceId : m_lastUsedDeviceID;
    request.OldFacebookId = Known(m_lastUsed.m_fbID);
    request.OldGamecenterId = Known(m_lastUsed.m_gcID);
    request.OldPlayerId = *LastUsedPlayerID;
    request.Version = VJVaz::Version;
    request.SessionsSince = m_sessionsSinceLastLogin;
    request.Platform = GetPlatform();
    request.Locale = Utils::GetDeviceLocale();
    request.DeviceOS = Utils::GetDeviceOS();
    request.ClientVersion = VersionIdentifiers::Version();
    request.ClientBuild = VersionIdentifiers::BundleVersion();
    request.ClientCode = Utils::GetClientCode();
    StartRoutine(VJVazLogin::send(std::move(request), Answer(&ServerDispatch::LoginCallback)));
}

// --- the answer ------------------------------------------------------------------------------------------------------

void ServerDispatch::LoginCallback(int status, const LoginResponse* answer)
{
    m_serverBusy = status == VJVaz::Status::ServerBusy;
    ShouldPromptFacebook = answer && answer->AccountOptionsCount > 1;
    if (!answer) {
        QXTime::UpdateTimeFromTrustedSource(0, false);
        return HandleServerErrorState(status);
    }
    UpdateTokenStamp();
    QXTime::UpdateTimeFromTrustedSource(answer->ServerTime, true); // what follows asks what is over
    m_sessionsSinceLastLogin = 0;
    m_connectedThisSession = true;
    m_loggedInAs = std::exchange(m_processingLoginRequest, std::nullopt);
    VJVaz::UseClientCompression = answer->UseClientCompression;
    bool isOther = SetLoginPlayerData(answer->PlayerId, *answer->FriendCode, *answer->PlayerName);
    if (auto events = ServerDispatchEvents::Instance())
        events->OnLogin(answer->EventsHash.value_or(""), answer->PlayerRank);
    VJVazLogin::OnResponse->Fire(*answer);
    CohortID = *answer->CohortData;
    RequestSocialFriends();
    if (!WQPluginSocial::Me()) TellSocialFriends(); // no network will: those added by their code come with the answer
    FollowProfile(*answer, isOther);
    if (auto messages = ServerDispatchMessages::Instance()) messages->OnLogin(*answer); // whose they are is known now
    TakeSettings(*answer);
}

void ServerDispatch::UpdateTokenStamp() { m_lastTokenStamp = Time::DeviceUtc(); }

// True: this device holds another player's profile. A login after a failed switch names the same player again, and his
// profile still isn't here: so the last one whose login ended well counts.
bool ServerDispatch::SetLoginPlayerData(int64_t playerId, const std::string& friendCode, const std::string& name)
{
    if (playerId != *LocalPlayerID) {
        LocalPlayerID = playerId;
        FriendCode = friendCode;
        CustomName = name;
        if (auto friends = ServerDispatchFriends::Instance()) friends->ForgetPlayer();
        if (auto messages = ServerDispatchMessages::Instance()) messages->ForgetPlayer();
    }
    return playerId != *LastUsedPlayerID;
}

void ServerDispatch::FollowProfile(const LoginResponse& answer, bool isOther)
{
    int version = answer.PlayerStateVersion; // 0: the server has no copy
    bool isFirst = *LastUsedPlayerID == -1;  // login of this device
    // Nobody else has signed in, and yet he has another number: the server was restored from a backup that is older
    // than this player. It has just made him anew, or did so for another phone of his, which only a network's name can
    // prove.
    auto names = m_loggedInAs.value_or(m_lastUsed);
    bool isSame = names == m_lastUsed, isNew = answer.IsNewAccount && version == 0;
    bool isForgotten = isSame ? isNew || names != LoginEntry() : isNew && names.Continues(m_mayBeKnownAs);
    if (isOther && !isFirst && !isForgotten) {
        Step(SessionStep::FindOtherPlayer);
        StartRoutine(HandlePendingAccountChange(version == 0));
        return;
    }
    if (isFirst)
        PlayerStateFetchRequired = m_primePromptForFoundAccount = version != 0;
    else {
        if (isOther) PlayerStateManager::Instance()->ForgetVersion(), m_confirmed.clear();
        CompareVersions(version, answer.PlayerStateMarker);
    }
    OnQBLoggedIn(&answer, true);
}

void ServerDispatch::CompareVersions(int version, int64_t marker)
{
    auto& profiles = *PlayerStateManager::Instance();
    // After a backup another device leads to the number that was ours, by other changes: it has done so, or may before
    // the next request. Where not all changes are counted, that number is needed to compare the copies.
    auto known = m_confirmed.find(version);
    bool isOurs = known == m_confirmed.end() || known->second == marker;
    int own = profiles.GetInitialStateVersion();
    if ((version <= own && !isOurs) || (version < own && profiles.IsBaseCounted())) profiles.ForgetVersion();
    NoteConfirmed(version, marker);
    auto post = std::exchange(m_lastPost, {}); // its fate is known now
    bool isSame = version == profiles.GetInitialStateVersion();
    bool hasArrived = profiles.HasTransactionsPending() && marker == post.marker && post.count > 0;
    bool isPostDue = profiles.HasTransactionsPending() && profiles.HasProgressPending(); // it will bring the copy, too
    PlayerStateFetchRequired = !isSame && !hasArrived && !isPostDue;
    if (!isSame && hasArrived) ConfirmLate(post.count, version);
}

// The oldest changes have arrived, and only the answer hasn't: it would have named the events that got a score.
void ServerDispatch::ConfirmLate(int count, int version)
{
    auto& profiles = *PlayerStateManager::Instance();
    std::vector<int> scored;
    for (auto& change : profiles.GetPlayerStateDataTransactions(count))
        if (change.EventScore) scored.push_back(change.EventScore->EventId);
    profiles.OnSeverTransactionUploadComplete(count, version);
    if (auto events = ServerDispatchEvents::Instance()) events->OnScoresPosted(scored);
}

// Later versions than this one are those that a backup has taken back. The number that this device's profile bears
// stays known: another device may lead to it, too.
void ServerDispatch::NoteConfirmed(int version, int64_t marker)
{
    constexpr size_t kMost = 100;
    int own = PlayerStateManager::Instance()->GetInitialStateVersion();
    std::erase_if(m_confirmed, [=](auto& known) { return known.first >= version && known.first != own; });
    m_confirmed[version] = marker;
    if (m_confirmed.size() > kMost) m_confirmed.erase(m_confirmed.begin());
}

void ServerDispatch::OnQBLoggedIn(const LoginResponse* answer, bool success)
{
    s_isOnline = success;
    QXEventDispatch::GenerateEvent("VJNETLoginComplete", success);
    if (!success) return;
    if (answer && answer->IsNewAccount && *LastUsedPlayerID == -1) GameAnalyticsCollector::NewPlayerEvent();
    if (auto friends = ServerDispatchFriends::Instance()) friends->OnLogin();
    m_lastUsedDeviceID = QXPlugin::Utils::GetDeviceId();
    m_lastUsed = m_loggedInAs.value_or(m_lastUsed);
    auto former = std::exchange(*LastUsedPlayerID, *LocalPlayerID);
    if (former != -1 && former != *LocalPlayerID) m_mayBeKnownAs = {};
    m_mayBeKnownAs.Confirm(m_lastUsed);
    m_pushTokenSent = m_purchasesRestored = false;
    m_serverSyncTimer = ServerSyncWaitTime; // at once
    Step(SessionStep::Succeed);
}

void ServerDispatch::TakeSettings(const LoginResponse& answer)
{
    if (answer.Mopub) {
        m_phoneAdUnit = answer.Mopub->Phone.value_or("");
        m_tabletAdUnit = answer.Mopub->Tablet.value_or("");
        CheckAdUnits();
    }
    auto& hash = *answer.LiveStringsHash;
    if (hash == (m_liveStrings ? m_liveStrings->Hash() : "")) return;
    if (hash.empty())
        SetLiveStrings({});
    else
        FetchLiveStrings();
}

// --- another player --------------------------------------------------------------------------------------------------

// His copy is fetched, and the player is told on a page where nothing can get lost. A login that begins meanwhile
// settles it all anew.
Routine ServerDispatch::HandlePendingAccountChange(bool newAccount)
{
    unsigned login = m_loginNumber;
    LoginPendingAccountChange = true;
    auto copy = std::make_shared<std::optional<GetPlayerStateResponse>>();
    if (!newAccount) {
        auto take = [this, copy](int status, const GetPlayerStateResponse* answer) {
            if (answer)
                *copy = *answer;
            else
                HandleServerErrorState(status);
        };
        Routine fetch = QBVazGetPlayerState::send(std::move(take));
        co_await std::move(fetch);
    }
    {
        Waiting waiting("the landing page, to tell of another player", Waiting::For::Player);
        auto mayGoOn = [this, login] { return login != m_loginNumber || CanShowDialog(); };
        co_await Until(mayGoOn);
    }
    if (login != m_loginNumber) co_return;
    Guarded([&] { ChangeAccount(*copy ? &**copy : nullptr, newAccount); });
    LoginPendingAccountChange = false;
}

// Beside ten times as many runs he wouldn't miss what he has played here, but what he has paid for. Where one device
// has played both games, siblings share it, or he has answered already: by their counts one game would pass for an
// older state of the other, and be lost.
static bool WouldMissWhatIsHere(const PlayerStateDictionary& copy)
{
    auto& here = PlayerStateManager::Instance()->CurrentDictionary();
    return !ProfileCopies::HaveMet(here, copy) &&
           (Vendor::HasEverPaid() || ProfileCopies::RunsIn(here) * 10 > ProfileCopies::RunsIn(copy));
}

void ServerDispatch::ChangeAccount(const GetPlayerStateResponse* copy, bool newAccount)
{
    auto& profiles = *PlayerStateManager::Instance();
    auto state = PlayerStateDictionary::FromPlayerStateDataDictionary(copy ? copy->CurrentPlayerState : std::nullopt);
    // Who signs in where nobody ever has was most likely the one who played here, and couldn't come back to that game.
    // So it stays, the next request brings his copy once more, and he is asked which of the two he keeps.
    auto names = m_loggedInAs.value_or(m_lastUsed);
    bool isFirstName = m_lastUsed == LoginEntry() && names != m_lastUsed && names.Continues(m_mayBeKnownAs);
    bool isAsked = copy && isFirstName && WouldMissWhatIsHere(state);
    if (isAsked) {
        profiles.ForgetVersion();
        PlayerStateFetchRequired = true;
    } else
        DialogSystem::Instance().ShowPage(DialogPageIdentifier::account_changed);
    OnQBLoggedIn(nullptr, copy || newAccount);
    if (!copy && !newAccount) return; // the profile stays, and the next login tries again
    m_lastPost = {}, m_confirmed = {};
    if (newAccount) {
        profiles.ResetPlayerState();
        GameAnalyticsCollector::NewPlayerEvent();
        return;
    }
    if (auto events = EventsController::Instance()) events->ForgetPlayer();
    if (auto leaderboards = LeaderboardController::Instance()) leaderboards->ForgetPlayer();
    if (!isAsked) profiles.OnDownloadedNewState(std::move(state), copy->StateVersion);
}

} // namespace Krell
