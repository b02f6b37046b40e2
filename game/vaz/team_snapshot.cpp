#include "game/vaz/team_snapshot.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/profile/progression/progress_ladder_manager.h"
#include "game/profile/state/player_state.h"
#include "game/store/vip_manager.h"
#include "game/views/run_view.h"
#include <cmath>

namespace Krell {

namespace {

// The fields in their order. One that would pass the end of its word begins the next.
enum SnapshotField {
    FormatVersion,
    VipFlag,
    Flags,
    Level,
    CharacterSlot,
    CharacterSlotLevel = 7,
    SpriteSlot = 10,
    SpriteSlotLevel = 13
};
constexpr int Widths[] = {3, 1, 4, 12, 6, 6, 6, 6, 6, 6, 8, 8, 8, 5, 5, 5};

struct Words {
    uint64_t data[2] = {};
    struct Place {
        int word = 0, shift = 0;
        uint64_t mask = 0;
    };
    static Place Find(int field)
    {
        int word = 0, shift = 0;
        for (int i = 0;; shift += Widths[i++]) {
            if (shift + Widths[i] > 64) ++word, shift = 0;
            if (i == field) return {word, shift, (uint64_t(1) << Widths[i]) - 1};
        }
    }
    void Write(int field, int value)
    {
        auto place = Find(field);
        data[place.word] |= (uint64_t(value) & place.mask) << place.shift;
    }
    int Read(int field) const
    {
        auto place = Find(field);
        return int(data[place.word] >> place.shift & place.mask);
    }
};

} // namespace

using Ladder = ProgressLadderManager;
static int StartOfLevel(int level) { return level > 0 ? Ladder::GetXpForLevel(level - 1) : 0; }

static float LevelWithTenths(int xp)
{
    int level = Ladder::GetLevelForXp(xp), start = StartOfLevel(level), length = Ladder::GetXpForLevel(level) - start;
    double progress = length > 0 ? double(std::clamp(xp - start, 0, length - 1)) / length : 0;
    return float(level + std::floor(progress * 10) / 10);
}
int TeamSnapshot::XP() const
{
    int level = XPLevel(), start = StartOfLevel(level);
    return start + int((m_level - float(level)) * float(Ladder::GetXpForLevel(level) - start));
}

float TeamSnapshot::GlobalMultiplier() const { return Ladder::GetGlobalMultiplierForLevel(XPLevel()); }

void TeamSnapshot::SnapshotCurrentTeam()
{
    auto profile = PlayerState::Instance();
    auto vip = VipManager::Instance();
    m_hasVIP = vip && vip->IsVip();
    if (!profile) return;
    m_level = std::max(1.f, LevelWithTenths((*profile)->XP));
    for (int slot = 0; slot < 3; ++slot) {
        auto type = m_characterSlot[size_t(slot)] = RunView::Current().GetCharacterInSlot(slot);
        m_characterSlotLevel[size_t(slot)] =
            type == CharacterDefines::Type::None ? 0 : profile->GetCharacterState(type).UpgradableLevel;
    }
    auto inventory = SpriteInventory::Instance();
    for (int slot = 0; inventory && slot < SpriteDefines::MaxLoadedSprites; ++slot) {
        auto companion = inventory->GetSpriteInSlot(slot);
        if (!companion) companion = inventory->GetRunningSpriteInSlot(slot); // used up by this run
        if (!companion) continue;
        m_spriteSlot[size_t(slot)] = companion->Parent()->UniqueId();
        m_spriteSlotLevel[size_t(slot)] = companion->GetAbstractLevel();
    }
}

VJVazTypes::PlayerSnapshot TeamSnapshot::toServerSnapshot() const
{
    Words words;
    words.Write(FormatVersion, 1);
    words.Write(VipFlag, m_hasVIP);
    words.Write(Level, int(std::nearbyint((m_level - 1) * 10)));
    for (int slot = 0; slot < 3; ++slot) {
        words.Write(CharacterSlot + slot, int(CharacterForSlot(slot)));
        words.Write(CharacterSlotLevel + slot, CharacterLevelForSlot(slot));
        words.Write(SpriteSlot + slot, SpriteForSlot(slot));
        words.Write(SpriteSlotLevel + slot, SpriteLevelForSlot(slot));
    }
    return {int64_t(words.data[0]), int64_t(words.data[1])};
}

TeamSnapshot TeamSnapshot::fromServerSnapshot(const VJVazTypes::PlayerSnapshot& packed)
{
    TeamSnapshot team;
    Words words{{uint64_t(packed.PlayerData1), uint64_t(packed.PlayerData2)}};
    if (words.Read(FormatVersion) != 1) return team;
    team.m_hasVIP = words.Read(VipFlag);
    team.m_level = float(words.Read(Level)) / 10 + 1;
    for (size_t slot = 0; slot < 3; ++slot) {
        int i = int(slot);
        auto type = CharacterDefines::Type(words.Read(CharacterSlot + i));
        team.m_characterSlot[slot] = NameOf(type).empty() ? CharacterDefines::Type::None : type; // not in this version
        team.m_characterSlotLevel[slot] = words.Read(CharacterSlotLevel + i);
        team.m_spriteSlot[slot] = words.Read(SpriteSlot + i);
        team.m_spriteSlotLevel[slot] = words.Read(SpriteSlotLevel + i);
    }
    return team;
}

} // namespace Krell
