// The states of the session with the game's server, and all that leads from one to another: the table stands in
// session_states.cpp.
#pragma once
#include "game/namespaces.h"

namespace Krell {

enum class SynchState {
    Idle,                      // logged in, or about to log in
    Login,                     // a request is under way from here on ...
    LoginPendingAccountChange, // the login has found another player than this device's last one
    SyncKeepAliveInProgress,
    SyncPlayerStateInProgress, // the profile goes to the server or comes from it
    SyncFriendsInProgress,     // ... to here
    InConflict,                // device and server hold different profiles: the player chooses
    InError,                   // a request has failed: a new login follows
    InErrorLogin,              // the login itself has, or the server knows us no more
    Terminated                 // the game is too old for the server
};
ENUM(SynchState, Idle, Login, LoginPendingAccountChange, SyncKeepAliveInProgress, SyncPlayerStateInProgress,
     SyncFriendsInProgress, InConflict, InError, InErrorLogin, Terminated)

enum class SessionStep {
    StartLogin,
    StartKeepAlive,
    StartProfile,
    StartFriends,
    FindOtherPlayer,
    Succeed,
    Conflict,
    Resolve,
    Fail,
    BeRefused, // the server doesn't know the session
    BeOutdated,
    TryAgain
};
ENUM(SessionStep, StartLogin, StartKeepAlive, StartProfile, StartFriends, FindOtherPlayer, Succeed, Conflict, Resolve,
     Fail, BeRefused, BeOutdated, TryAgain)

// Throws when the step makes no sense in that state.
SynchState After(SynchState state, SessionStep step);

bool IsUnderWay(SynchState state); // a request is

} // namespace Krell
