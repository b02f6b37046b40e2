// PlayerStateDictionary: the profile as flat text pairs. It is the profile's only stored and transmitted form; what was
// recorded is always a difference between two of these.
#pragma once
#include "game/profile/state/player_state.h"
#include "game/vaz/messages/player_state_messages.h"

namespace Krell {

class PlayerStateDictionary {
public:
    using Pairs = std::map<std::string, std::string>;

    static PlayerStateDictionary FromPlayerState(const PlayerState& profile);
    // Into a freshly made profile. Pairs that don't fit it are left out, with one line in the log.
    void ToPlayerState(PlayerState& profile) const;

    // Members that this version doesn't know belong to a later one, which the player has on another device. They stay
    // as they are there, whatever is recorded here.
    void TakeStrangersOf(const PlayerStateDictionary& other);

    static PlayerStateDictionary GetDifference_Additions(const PlayerStateDictionary& from,
                                                         const PlayerStateDictionary& to);
    static PlayerStateDictionary GetDifference_Removals(const PlayerStateDictionary& from,
                                                        const PlayerStateDictionary& to);
    static PlayerStateDictionary GetDifference_Edits(const PlayerStateDictionary& from,
                                                     const PlayerStateDictionary& to);
    void ApplyTransaction(const VJVazTypes::PlayerStateDataTransaction& transaction);

    VJVazTypes::PlayerStateDataPairArray ToPlayerStateDataDictionary() const;
    static PlayerStateDictionary
    FromPlayerStateDataDictionary(const std::optional<VJVazTypes::PlayerStateDataPairArray>& pairs);

    std::string ExtractData(std::string_view key) const; // "" when missing
    bool HasContents() const { return !m_pairs.empty(); }
    const Pairs& getDictionary() const { return m_pairs; }
    Pairs& Edit() { return m_pairs; }

private:
    Pairs m_pairs;
};

} // namespace Krell
