// PlayerStateManager: keeps the profile. The base is the last state that the server confirmed; with the pending
// transactions applied in order it gives the current state. All of it is written whenever the saved state is.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/foundation/property_list.h"
#include "game/profile/state/player_state_dictionary.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell {

class PlayerStateManager : public SceneSingleton<PlayerStateManager> {
    TYPE(PlayerStateManager)
public:
    using Transaction = VJVazTypes::PlayerStateDataTransaction;
    static constexpr std::string_view StateCreationTransactionName = "StateCreationTransactionName";
    static constexpr std::string_view StateMigrationTransactionName = "StateMigrationTransactionName";

    // --- recording
    void PostTransaction(PlayerStateWriter& writer);
    static std::optional<Transaction> GenerateTransaction(std::string description, const PlayerStateDictionary& from,
                                                          const PlayerStateDictionary& to, bool createIfNoDiff);
    // --- reading
    const PlayerStateDictionary& CurrentDictionary() const { return m_current; }
    const std::optional<PlayerStateDictionary>& ConflictDictionary() const { return m_conflict; }
    bool IsInConflict() const { return m_conflict.has_value(); }
    bool HasTransactionsPending() const; // a fresh profile goes up only together with the first real change
    bool HasProgressPending() const;     // something that he would miss, not just the game's own book-keeping
    bool IsScorePending(int eventId) const;
    std::vector<Transaction> PlayerStateDataTransactions() const { return GetPlayerStateDataTransactions(INT32_MAX); }
    std::vector<Transaction> GetPlayerStateDataTransactions(int max) const;
    int GetInitialStateVersion() const { return m_baseVersion; }

    // --- for the server's session
    void OnSeverTransactionUploadComplete(int count, int newBaseVersion);
    bool IsBaseCounted() const;
    void ForgetVersion() { m_baseVersion = -1; } // the server counts anew: whatever it has differs from the base
    void OnConflict(PlayerStateDictionary state, int version);
    void DropConflict() { m_conflict.reset(); } // there is none after all
    // In a conflict: how many of the oldest transactions the server's copy has already. Their answer was lost, and
    // another device has gone on from them.
    int CountArrived() const;
    // Drops the pending transactions, but not what was paid with money: that comes on top, pending again with its
    // record.
    void OnDownloadedNewState(PlayerStateDictionary state, int version);
    // In a conflict: the server is empty or has just the base, or its copy lacks something of this device's and has
    // nothing else to offer.
    bool HoldsMoreThanServer() const;
    void ResolveConflictAcceptLocalVersion();
    void ResolveConflictAcceptServerVersion();
    bool AutoResolveConflict(); // false: the player has something to lose here, and decides

    // --- resets
    void ResetPlayerState(); // for a new account; what was paid with money comes along here, too
    void DebugClearEntirePlayerState() { StartRoutine(ScheduleReset()); }
    void ApplicationQuit();
    static Signal<>& OnProfileWiped(); // a damaged or unwanted profile has just given way to a new one

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnPause(bool paused) override;
    void OnDestroy() override;

private:
    struct Pending {
        Transaction transaction;
        std::string text; // as it is saved; made when first needed
    };
    void Event_OnPropertyStoreSave(QXPropertyList* list);
    void Event_OnPropertyStoreLoad(QXPropertyList* list);
    bool LoadPending(const QXPropertyList& list);
    // By another profile. `own`: the one that was here, if both are the same player's.
    void Replace(const std::function<void()>& replace, const PlayerState* own = nullptr);
    void TakeState(PlayerStateDictionary state, int version);
    static std::string FindFault(const QXPropertyList& list);
    void MergePending();
    bool HasServerForgotten() const; // in a conflict: something that it had confirmed
    static Transaction MergeInto(PlayerStateDictionary& state, std::span<const Pending> neighbours);
    Routine ScheduleReset();

    PlayerStateDictionary m_current, m_base;
    bool m_isCounted = false;       // m_current: see profile_copies.h
    std::vector<Pending> m_pending; // oldest first
    std::string m_baseText;         // of m_base as it is saved; empty when it has to be made anew
    int m_baseVersion = 0;
    bool m_isReplacing = false;
    std::optional<PlayerStateDictionary> m_conflict;
    int m_conflictVersion = 0;
    bool m_areBothCounted = false; // m_base and m_conflict
    Connection m_quit;
};

} // namespace Krell
