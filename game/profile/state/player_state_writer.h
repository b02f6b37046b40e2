// Every change of the profile happens inside a writer scope:
//
//     WithPlayerStateWriter("Claim Inbox Item", [&](PlayerStateWriter& writer) {
//         writer.PlayerState().AddRings(100);
//     });
//
// Closing turns all that changed since the last recorded state into one transaction and saves. The scope is closed on
// every way out; a failure of the body still records what was changed, then goes on to the caller.
#pragma once
#include "game/profile/state/player_state.h"
#include "game/vaz/messages/player_state_messages.h"

namespace Krell {

using EditablePlayerState = PlayerState::EditablePlayerState;

// What both kinds of writer hand out. Opening one before the first load throws: there is nothing to change yet.
class OpenPlayerState {
public:
    OpenPlayerState(const OpenPlayerState&) = delete;
    EditablePlayerState& PlayerState() { return m_view; }

private:
    EditablePlayerState m_view;

public:
    const int InitialFreeGarnetRingCount = m_view.GetGarnetRingsFree();
    const int InitialPurchasedGarnetRingCount = m_view.GetGarnetRingsPurchased();
    const int InitialGoldRingCount = m_view.GetGoldRings();

protected:
    OpenPlayerState();
    ~OpenPlayerState() = default;
};

class PlayerStateWriter : public OpenPlayerState {
public:
    explicit PlayerStateWriter(std::string description);
    // Closes at the end of its scope, too. A failure is only logged then: WithPlayerStateWriter tells its caller.
    ~PlayerStateWriter();
    void Close();

    // Some writer is open. Whoever must not start work of their own inside another's waits while this is true.
    static bool TransationActive();

    const std::string& TransactionDescription() const { return m_description; }

    // Sent to the server with the transaction; the last one attached counts.
    void AttachIAPData(VJVazTypes::IAPTransactionInfo data) { IapData = std::move(data); }
    void AttachHiScoreData(VJVazTypes::HiScoreReport data) { HiScoreData = std::move(data); }
    void AttachEventScoreData(VJVazTypes::EventScoreReport data) { EventScoreData = std::move(data); }
    void AttachMessageClaim(VJVazTypes::MessageClaim data) { MessageClaim = data; }
    void MarkAsMigrationWriter() { m_isMigrationWriter = true; }
    bool IsMigrationWriter() const { return m_isMigrationWriter; }

    std::optional<VJVazTypes::IAPTransactionInfo> IapData;
    std::optional<VJVazTypes::HiScoreReport> HiScoreData;
    std::optional<VJVazTypes::EventScoreReport> EventScoreData;
    std::optional<VJVazTypes::MessageClaim> MessageClaim;

private:
    std::string m_description;
    bool m_isMigrationWriter = false, m_closed = false;
};

// Hands out the same view and records nothing: its changes travel with the next recorded transaction. For settings and
// bookkeeping.
class NonCriticalPlayerStateWriter : public OpenPlayerState {
public:
    ~NonCriticalPlayerStateWriter();
};

void WithPlayerStateWriter(std::string description, const std::function<void(PlayerStateWriter&)>& body);

} // namespace Krell
