// ServerDispatch: the session with the game's server. It logs in, gives signs of life, keeps the profile in step with
// the server's copy, and begins anew by itself whenever something fails. ServerSessionDriver calls Update each frame;
// what leads from one state to another stands in session_states.cpp.
//
// The kids' edition has no session: nothing is ever sent. Whoever asks for something hears at once that there is no
// connection.
//
// Its functions stand in server_dispatch.cpp, those of the login in server_login.cpp, those of the profile in
// profile_sync.cpp.
#pragma once
#include "engine/base/date_time.h"
#include "game/core/scene_singleton.h"
#include "game/foundation/long_enumerations.h"
#include "game/vaz/session_states.h"
#include "game/views/server_view.h"

namespace Ostrel::Localisation {
class QXLiveStrings;
}

namespace VJVazTypes {
struct GetPlayerStateResponse;
struct KeepAliveResponse;
struct LoginResponse;
struct PlayerStateDataPairArray;
struct PostNotificationMessage;
struct PostPlayerStateRequest;
struct PostPlayerStateResponse;
struct UpdateFriendsRequest;
struct UpdateFriendsResponse;
}

namespace Krell {

class QXPropertyList;

class ServerDispatch : public SceneSingleton<ServerDispatch>, public ServerView {
    TYPE(ServerDispatch)
public:
    using SynchState = Krell::SynchState;
    static constexpr float ServerSyncWaitTime = 5;                                    // seconds
    static constexpr TimeSpan TimeToKeepAlive{0, 40, 0}, TimeToLoginExpire{0, 55, 0}; // of a session's token

    // --- questions; more of them in ServerView
    // Whether there is a connection. If not, the player is told why, and `confirmed` is called when he has read it;
    // never during a run, nor in the edition that has no server.
    static bool EnsureConnectionNotifyUser(std::function<void()> confirmed = nullptr);
    static bool IsServerBusy();      // it has said so itself
    static int PostedTransactions(); // the oldest ones, sent already: nobody knows yet whether they arrived
    // Another device has played. Its profile is about to replace this one, or the player will be asked which to keep.
    static bool IsOtherProfileDue();
    static bool CanShowDialog(); // the player is home, and nothing else wants his attention
    static std::string GetDebugStatusString();
    static inline Session<int64_t> LocalPlayerID{[] { return int64_t(-1); }};       // who is logged in; -1: nobody yet
    static inline Session<int64_t> LastUsedPlayerID{[] { return int64_t(-1); }};    // whose profile this device holds
    static inline Session<std::string> FriendCode;                                  // by which others add him
    static inline Session<std::string> CustomName{[] { return std::string("-"); }}; // "-": he chose none
    static inline Session<std::string> CohortID;          // the group of players for whom something is tried out
    static inline Session<bool> ShouldPromptFacebook;     // the login fits more than one player
    static inline Session<bool> PlayerStateFetchRequired; // another profile is about to be asked for
    // The login has found another player, whose profile will take the place of this one: nothing can be sold meanwhile.
    static inline Session<bool> LoginPendingAccountChange;
    static inline Session<bool> DebugAutoSelectDeviceInConflict; // the next conflict keeps the device's copy

    SynchState GetSynchState() const { return m_synchState; }
    int GetErrorTimeout() const; // seconds from the last error to the next login

    // --- wishes
    void RequestLogin(); // under the names by which the social networks know the player
    void BeginAnew();    // also when he is logged in
    void StartLogin();   // the one that was asked for: Update does it as soon as the law allows it
    void Logout();
    void RequestSocialFriends();
    void TriggerRestorePurchases() { m_purchasesRestored = true; } // they needn't be, until the next login
    static void RegisterSession()                                  // another one since the last login
    {
        if (NotNull()) ++Instance()->m_sessionsSinceLastLogin;
    }
    void FetchLiveStrings();
    static void DoPostNotification(std::vector<VJVazTypes::PostNotificationMessage> messages,
                                   std::optional<std::string> launch = {}); // what opening one leads to

    // --- each frame, one of these
    void Update();
    void UpdateIdle();
    void UpdateInError();
    void UpdateInConflict();

    void OnCreate() override;

private:
    struct LoginEntry {
        std::string m_fbID, m_gcID; // on the social networks; may be empty
        bool operator==(const LoginEntry&) const = default;
        bool Continues(const LoginEntry& earlier) const; // he may have signed in with one more since
        void Confirm(const LoginEntry& names);           // empty ones tell nothing
        void Suspect(const LoginEntry& names);           // a second one for the same network makes it nobody's
    };
    struct Post {            // of changes to the profile
        int64_t marker = -1; // by which the server knows it; -1: none is outstanding
        int count = 0;
    };

    // --- for ServerView
    ConnectionState Connection() const override;
    bool IsInError() const override;
    int64_t PlayerID() const override { return *LocalPlayerID >= 0 ? *LocalPlayerID : *LastUsedPlayerID; }
    void WantKeepAlive() override { m_forceKeepAlive = true; }
    void WantPushToken() override { m_pushTokenSent = false; }

    // --- the session
    void Step(SessionStep step) { SetSynchState(After(m_synchState, step)); }
    void SetSynchState(SynchState state);
    // Hands an answer on. Whoever hears of it may fail: the session goes on all the same.
    template<class... A> auto Answer(void (ServerDispatch::*take)(A...))
    {
        return [this, take](A... answer) { Guarded([&] { (this->*take)(answer...); }); };
    }
    void Guarded(const std::function<void()>& take);
    void KeepInTouch();
    void Synchronise();
    void DoKeepAlive();
    void CheckSession(); // it may have been forgotten
    void KeepAliveCallback(int status, const VJVazTypes::KeepAliveResponse* answer);
    int SecondsSinceError() const;
    void CountError();
    void HandleServerErrorState(int status);
    static Routine AskForUpdate();
    void SendPushToken();
    void DoPostPNSToken(const std::string& token);
    void TellSocialFriends();
    void DoUpdateFriends(const VJVazTypes::UpdateFriendsRequest& update);
    void UpdateFriendsCallback(int status, const VJVazTypes::UpdateFriendsResponse* answer,
                               const VJVazTypes::UpdateFriendsRequest& update, unsigned question);
    void SetLiveStrings(const Localisation::QXLiveStrings& texts); // without any: the game's own
    void CheckAdUnits();

    // --- the login
    bool CheckDuplicateLoginRequest(const LoginEntry& entry) const;
    void DoLoginProcess();
    void UpdateTokenStamp();
    void LoginCallback(int status, const VJVazTypes::LoginResponse* answer);
    bool SetLoginPlayerData(int64_t playerId, const std::string& friendCode, const std::string& name);
    void FollowProfile(const VJVazTypes::LoginResponse& answer, bool isOther);
    void CompareVersions(int version, int64_t marker);
    void ConfirmLate(int count, int version);
    void NoteConfirmed(int version, int64_t marker);
    void OnQBLoggedIn(const VJVazTypes::LoginResponse* answer, bool success);
    void TakeSettings(const VJVazTypes::LoginResponse& answer);
    Routine HandlePendingAccountChange(bool newAccount);
    void ChangeAccount(const VJVazTypes::GetPlayerStateResponse* copy, bool newAccount);

    // --- the profile
    bool UpdateSyncPlayerState(); // true: a request is under way
    bool DoPostPlayerState();
    bool DoGetPlayerState();
    static int64_t GenerateUniqueID();
    void PostPlayerStateCallback(int status, const VJVazTypes::PostPlayerStateResponse* answer,
                                 const VJVazTypes::PostPlayerStateRequest& request);
    void GetPlayerStateCallback(int status, const VJVazTypes::GetPlayerStateResponse* answer);
    void TakeServerCopy(const VJVazTypes::GetPlayerStateResponse& answer, bool isFound);
    void BeginConflict(const std::optional<VJVazTypes::PlayerStateDataPairArray>& copy, int version);

    void Event_InitialGameLoadComplete();
    void Event_OnSocialLoginComplete();
    void Event_OnSocialLogoutSuccess(const Value& user);
    void Event_OnSocialGetFriends(const Value& friends);
    void Event_OnPropertyStoreSave(QXPropertyList* list);
    void Event_OnPropertyStoreLoad(QXPropertyList* list);

    SynchState m_synchState{};
    float m_serverSyncTimer = 0;                        // seconds since the last synchronisation
    std::optional<double> m_lastErrorTime, m_lastCheck; // real
    int m_errorIndex = 0;                               // errors in a row, from 0
    bool m_serverBusy = false, m_connectedThisSession = false;

    std::optional<LoginEntry> m_pendingLoginRequest, m_processingLoginRequest, m_loggedInAs;
    unsigned m_loginNumber = 0; // of the newest one
    DateTime m_lastTokenStamp;
    bool m_forceKeepAlive = false, m_pushTokenSent = false, m_purchasesRestored = false;
    std::string m_lastUsedDeviceID;
    LoginEntry m_lastUsed, m_mayBeKnownAs; // the latter also by logins whose answers never came
    int m_sessionsSinceLastLogin = 1;

    Post m_lastPost;
    // Versions of the server's copy, each with the marker of the post that led to it; -1: nobody has told it yet.
    std::map<int, int64_t> m_confirmed;
    bool m_primePromptForFoundAccount = false, m_promptForFoundAccount = false; // after the next fetch; now

    std::string m_phoneAdUnit, m_tabletAdUnit;
    std::shared_ptr<const Localisation::QXLiveStrings> m_liveStrings;
};

// Lets the session go on. Stands in s_common.
class ServerSessionDriver : public Component {
    TYPE(ServerSessionDriver)
public:
    void OnFrame() override;
};

} // namespace Krell
