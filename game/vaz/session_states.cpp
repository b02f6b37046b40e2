#include "game/vaz/session_states.h"
#include <algorithm>

namespace Krell {

using enum SynchState;

template<class... S> static constexpr unsigned Any(S... states) { return ((1u << int(states)) | ...); }

static constexpr unsigned kSynchronising =
    Any(SyncKeepAliveInProgress, SyncPlayerStateInProgress, SyncFriendsInProgress);
static constexpr unsigned kLoggingIn = Any(Login, LoginPendingAccountChange);

static constexpr struct Transition {
    unsigned from;
    SessionStep step;
    SynchState to;
} kTable[] = {
    {Any(Idle), SessionStep::StartLogin, Login},
    {Any(Login), SessionStep::FindOtherPlayer, LoginPendingAccountChange},
    {kLoggingIn, SessionStep::Succeed, Idle},
    {kLoggingIn, SessionStep::Fail, InErrorLogin},
    {kLoggingIn, SessionStep::BeRefused, InErrorLogin},
    {Any(Login), SessionStep::BeOutdated, Terminated},

    {Any(Idle), SessionStep::StartKeepAlive, SyncKeepAliveInProgress},
    {Any(Idle, InConflict), SessionStep::StartProfile, SyncPlayerStateInProgress},
    {Any(Idle), SessionStep::StartFriends, SyncFriendsInProgress},
    {kSynchronising, SessionStep::Succeed, Idle},
    {kSynchronising, SessionStep::Fail, InError},
    {kSynchronising, SessionStep::BeRefused, InErrorLogin},

    {Any(SyncPlayerStateInProgress), SessionStep::Conflict, InConflict},
    {Any(InConflict), SessionStep::Resolve, Idle},
    {Any(InError, InErrorLogin), SessionStep::TryAgain, Idle},
};

SynchState After(SynchState state, SessionStep step)
{
    for (auto& row : kTable)
        if (row.from & Any(state) && row.step == step) return row.to;
    throw std::logic_error("The server's session can't " + std::string(NameOf(step)) + " in the state " +
                           std::string(NameOf(state)) + ": see the table in session_states.cpp");
}

bool IsUnderWay(SynchState state) { return (kLoggingIn | kSynchronising) & Any(state); }

} // namespace Krell
