// The profile on its way to the server and back, and what happens when both have changed it.
//
// PlayerStateManager keeps the changes that the server doesn't know yet. The oldest are posted; once the answer is
// there they become part of the base. While nobody knows whether a post has arrived, `m_lastPost` remembers it, also on
// the device: the next login tells.
#include "engine/base/number.h"
#include "engine/device/device.h"
#include "game/core/crc32.h"
#include "game/foundation/game_clock.h"
#include "game/foundation/property_store.h"
#include "game/profile/state/player_state_manager.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/vaz/request/requests.h"
#include "game/vaz/server_dispatch.h"
#include "game/vaz/server_dispatch_events.h"
#include "game/vaz/server_dispatch_messages.h"

namespace Krell {

using namespace VJVazTypes;

bool ServerDispatch::UpdateSyncPlayerState()
{
    return *PlayerStateFetchRequired ? DoGetPlayerState() : DoPostPlayerState();
}

// --- to the server ---------------------------------------------------------------------------------------------------

// Another one for each post; never -1, which means none, or 0, which is that of a server that got none.
int64_t ServerDispatch::GenerateUniqueID()
{
    auto hash =
        int32_t(QXCRC32::Generate(VJVaz::AuthenticationToken().value_or("") + ToText(Time::DeviceUtc().Ticks())));
    return hash == -1 || hash == 0 ? 1 : hash;
}

bool ServerDispatch::DoPostPlayerState()
{
    constexpr int maxTransactionsToSendWIFI = 50, maxTransactionsToSendNonWIFI = 10;
    auto profiles = PlayerStateManager::Instance();
    if (!profiles || !profiles->HasTransactionsPending()) return false;
    Step(SessionStep::StartProfile);
    bool isLocal = Device().reachability == Reachability::Local;
    PostPlayerStateRequest request;
    request.RequestMarker = GenerateUniqueID();
    request.BaseStateVersion = profiles->GetInitialStateVersion();
    request.TransactionList =
        profiles->GetPlayerStateDataTransactions(isLocal ? maxTransactionsToSendWIFI : maxTransactionsToSendNonWIFI);
    request.LastFetchedMessageId = ServerDispatchMessages::LastFetchedMessageId();
    m_lastPost = {request.RequestMarker, int(request.TransactionList->size())};
    QXPropertyStore::Save(); // the game may be killed before the answer comes
    StartRoutine(QBVazPostPlayerState::send(std::move(request), Answer(&ServerDispatch::PostPlayerStateCallback)));
    return true;
}

void ServerDispatch::PostPlayerStateCallback(int status, const PostPlayerStateResponse* answer,
                                             const PostPlayerStateRequest& request)
{
    m_serverSyncTimer = 0;
    bool isConflict = status == VJVaz::Status::PlayerStateConflict;
    if (!answer || (status != VJVaz::Status::OK && !isConflict)) return HandleServerErrorState(status);
    auto& profiles = *PlayerStateManager::Instance();
    auto post = std::exchange(m_lastPost, {});
    if (isConflict) {
        Step(SessionStep::Conflict);
        return BeginConflict(answer->CurrentPlayerState, answer->StateVersion);
    }
    // Another marker: the profile was wiped meanwhile, and what is pending now is not what was sent.
    if (post.marker == request.RequestMarker) {
        NoteConfirmed(answer->StateVersion, request.RequestMarker);
        profiles.OnSeverTransactionUploadComplete(post.count, answer->StateVersion);
    }
    Step(SessionStep::Succeed);
    if (answer->NewMessage) ServerDispatchMessages::RefreshMessageInbox();
    auto events = ServerDispatchEvents::Instance();
    if (events && answer->Events) events->OnScoresPosted(*answer->Events);
}

// --- from the server -------------------------------------------------------------------------------------------------

bool ServerDispatch::DoGetPlayerState()
{
    Step(SessionStep::StartProfile);
    StartRoutine(QBVazGetPlayerState::send(Answer(&ServerDispatch::GetPlayerStateCallback)));
    return true;
}

void ServerDispatch::GetPlayerStateCallback(int status, const GetPlayerStateResponse* answer)
{
    PlayerStateFetchRequired = false;
    m_serverSyncTimer = 0;
    bool isFound = std::exchange(m_primePromptForFoundAccount, false);
    auto& profiles = *PlayerStateManager::Instance();
    profiles.DropConflict(); // one without the server's copy was the reason to ask
    if (!answer) return HandleServerErrorState(status);
    if (answer->StateVersion == profiles.GetInitialStateVersion())
        Step(SessionStep::Succeed);
    else
        TakeServerCopy(*answer, isFound);
}

void ServerDispatch::TakeServerCopy(const GetPlayerStateResponse& answer, bool isFound)
{
    auto& profiles = *PlayerStateManager::Instance();
    BeginConflict(answer.CurrentPlayerState, answer.StateVersion);
    if (profiles.HoldsMoreThanServer()) {
        profiles.ResolveConflictAcceptLocalVersion();
        Step(SessionStep::Succeed);
    } else if (profiles.HasProgressPending() || !CanShowDialog()) {
        m_primePromptForFoundAccount = isFound;
        Step(SessionStep::Conflict);
    } else {
        Step(SessionStep::Succeed);
        profiles.ResolveConflictAcceptServerVersion();
        m_promptForFoundAccount |= isFound;
    }
}

// --- a conflict ------------------------------------------------------------------------------------------------------

void ServerDispatch::BeginConflict(const std::optional<PlayerStateDataPairArray>& copy, int version)
{
    auto& profiles = *PlayerStateManager::Instance();
    profiles.OnConflict(PlayerStateDictionary::FromPlayerStateDataDictionary(copy), version);
    // A conflict doesn't tell the marker. The next login does, and fetches the copy once more to be sure.
    if (!m_confirmed.contains(version)) NoteConfirmed(version, -1);
    if (int arrived = profiles.CountArrived()) ConfirmLate(arrived, -1); // which version had just that isn't known
}

// The server's copy waits until the player is home: pages and runs go on with what they know, or one would sell what
// another shows.
void ServerDispatch::UpdateInConflict()
{
    auto& profiles = *PlayerStateManager::Instance();
    m_serverSyncTimer += TimeDelta::Independent();
    bool isWished = std::exchange(*DebugAutoSelectDeviceInConflict, false);
    if (!isWished && profiles.IsInConflict() && !profiles.ConflictDictionary()->HasContents()) {
        DoGetPlayerState(); // the server has only said that there is one
        return;
    }
    if (isWished || profiles.HoldsMoreThanServer()) {
        profiles.ResolveConflictAcceptLocalVersion();
        if (isWished) m_serverSyncTimer = ServerSyncWaitTime; // else a server that never agrees is flooded
    } else if (CanShowDialog()) {
        if (profiles.AutoResolveConflict()) {
            m_promptForFoundAccount = m_primePromptForFoundAccount;
            PlayerStateFetchRequired = m_serverSyncTimer >= ServerSyncWaitTime; // he may have played on meanwhile
        } else
            DialogSystem::Instance().ShowPage(DialogPageIdentifier::cloud_conflict);
    }
    if (profiles.IsInConflict()) return;
    m_primePromptForFoundAccount = false;
    Step(SessionStep::Resolve);
}

} // namespace Krell
