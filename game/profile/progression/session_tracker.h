// SessionTracker: numbers the player's sessions. The number is a statistic of the profile, so it travels with the
// account; a copy on the device repairs an account whose count fell behind.
//
// A session goes on over a pause of up to half an hour. None begins before a login has told whose profile this is, and
// so which number it has. The kids' edition, which has no server, does without: its sessions begin all the same, though
// never during a run.
#pragma once
#include "game/core/process_manager.h"
#include "game/foundation/property_list.h"
#include "game/profile/state/player_state.h"

namespace Krell {

class PlayerStateWriter;

class SessionTracker : public Object, public ISystem {
    TYPE(SessionTracker)
public:
    static constexpr std::string_view BackupSessionID = "BackupSessionID",
                                      SessionStartedTimestamp = "SessionStartedTimestamp",
                                      SessionSuspendedTimestamp = "SessionSuspendedTimestamp";
    static constexpr int UnknownActiveTime = -1, LowestValidSessionID = 1;
    static constexpr int64_t InactiveGracePeriodSeconds = 60, MaxInactiveSessionTimeMinutes = 30;

    SessionTracker();
    ~SessionTracker() override;
    static SessionTracker& Instance();

    int SessionID = 0; // of the current session; 0 before the first one

    void ApplicationPause(bool paused);
    void ApplicationQuit() {}

private:
    void TakeSessionID();
    void CheckForNewSession();
    void StartNewSession();
    void EndSession() const;
    void Event_VJNETLoginComplete(bool success);
    void Event_EndRunning(PlayerStateWriter* writer, const std::string& reason);
    void Event_PlayerStateLoadComplete(PlayerState* profile);
    void Event_OnPropertyStoreLoad(QXPropertyList* list);
    void Event_OnPropertyStoreSave(QXPropertyList* list);

    bool m_sessionIDInitialised = false; // taken from the profile
    bool m_loginAttempted = false;
    bool m_isOver = false; // and a new session begins once the run has ended
    int m_backupSessionID = 0;
    // Milliseconds since 1970.
    int64_t m_sessionStartTimestamp = 0, m_sessionSuspendedTimestamp = 0, m_totalMillisecondsSpentInactive = 0;
};

} // namespace Krell
