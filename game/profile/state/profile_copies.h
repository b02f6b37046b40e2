// Two copies of one player's profile, on two devices or on one and the server: what would he miss if one of them took
// the other's place?
//
// The server's versions don't tell it: a backup takes them back, and another device may go on from there. So each
// device counts, in the profile itself, how often it has changed what the player would miss. A copy holds all that
// another one does if none of its counts is lower.
#pragma once
#include "game/profile/state/player_state_dictionary.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell::ProfileCopies {

// `now` has come from `before`: has it anything that he would miss there?
bool HasProgress(const PlayerStateDictionary& before, const PlayerStateDictionary& now);

// To be called before a change is recorded. If `before` isn't counted itself, give an empty one: then all that is there
// now is new.
void CountChange(const PlayerStateDictionary& before, PlayerStateDictionary& now, PlayerStateWriter& writer);
// False: a version of the game has changed it that doesn't count, or the server itself. Takes too long for each frame.
bool IsCounted(const PlayerStateDictionary& copy);
bool Includes(const PlayerStateDictionary& all, const PlayerStateDictionary& part); // by their counts
// A device counts in both: they are two states of one game, or people who share it have played both.
bool HaveMet(const PlayerStateDictionary& one, const PlayerStateDictionary& other);
int64_t OwnCount(const PlayerStateDictionary& copy); // this device's latest change in it; 0: none
int64_t RunsIn(const PlayerStateDictionary& copy);   // on all his devices
// The current profile has taken the place of `other`: no device asks for what only that one held.
void Settle(const PlayerStateDictionary& other);

} // namespace Krell::ProfileCopies
