// TeamSnapshot: the team behind a score, packed into two words for leaderboards.
#pragma once
#include "game/foundation/character_defines.h"
#include "game/vaz/messages/player_state_messages.h"

namespace Krell {

class TeamSnapshot {
public:
    void SnapshotCurrentTeam();
    VJVazTypes::PlayerSnapshot toServerSnapshot() const;
    static TeamSnapshot fromServerSnapshot(const VJVazTypes::PlayerSnapshot& packed); // a new one for other versions

    CharacterDefines::Type CharacterForSlot(int slot) const { return m_characterSlot.at(size_t(slot)); }
    int CharacterLevelForSlot(int slot) const { return m_characterSlotLevel.at(size_t(slot)); }
    int SpriteForSlot(int slot) const { return m_spriteSlot.at(size_t(slot)); } // the companion's id; 0: none
    int SpriteLevelForSlot(int slot) const { return m_spriteSlotLevel.at(size_t(slot)); }
    bool HasVip() const { return m_hasVIP; }
    float XPLevelFloat() const { return m_level; } // with its progress in tenths
    int XPLevel() const { return int(m_level); }
    int XP() const; // that the level and its progress stand for
    float GlobalMultiplier() const;

    std::array<CharacterDefines::Type, 3> m_characterSlot{};
    std::array<int, 3> m_characterSlotLevel{}, m_spriteSlot{}, m_spriteSlotLevel{};
    bool m_hasVIP = false;
    float m_level = 1;
};

} // namespace Krell
