// What the tutorial does with profiles: new ones, loaded ones, and those of older versions.
#include "game/foundation/event_dispatch.h"
#include "game/foundation/platform.h"
#include "game/profile/progression/feature_unlock_manager.h"
#include "game/profile/progression/progress_ladder_manager.h"
#include "game/runscreens/ftue/ftue_manager.h"
#include "game/settings.h"

namespace Krell {

using enum TutorialView::Phase;

static int Mask(std::initializer_list<TutorialView::Phase> phases)
{
    int mask = 0;
    for (auto phase : phases) mask |= int(phase);
    return mask;
}

int FTUEManager::InitialPhases() const
{
    constexpr int lessons = 0x7f00000;
    return int(m_intialActiveFTUEPhases) & (Settings::Text("lessons") == "off" ? ~lessons : ~0);
}

void FTUEManager::Event_PlayerStateCreated(PlayerStateWriter* writer)
{
    auto& profile = writer->PlayerState();
    profile.SetActiveFTUEPhases(InitialPhases());
    profile.AddFreeGarnetRings(m_intialGarnetRingBalance);
    profile.AddRings(m_initialGoldRingBalance);
    // Events and the turbo charger need the server and the store, which the kids' edition has not.
    profile.SetCompletedFTUEPhases(Platform::IsVuzuzeVadirivi() ? Mask({FTUE_Events, FTUE_TurboCharger}) : 0);
    m_pendingCompletedPhases = 0;
}

// --- a profile was loaded --------------------------------------------------------------------------------------------

void FTUEManager::Event_PlayerStateLoadComplete(PlayerState* profile)
{
    Announce(true);
    ClearPendingTelemetryEvents();
    StartNewPhases(*profile);
    UnlockEvents(*profile);
    PassOverSprites(*profile);
}

// An update may have brought new lessons.
void FTUEManager::StartNewPhases(const PlayerState& profile)
{
    int missing = InitialPhases() & ~(profile->CompletedFTUEPhases | profile->ActiveFTUEPhases);
    if (missing)
        WithPlayerStateWriter("FTUE activate new phases",
                              [&](PlayerStateWriter& writer) { ActivatePhases(missing, writer); });
}

static bool IsUntouched(const PlayerState& profile, TutorialView::Phase phase)
{
    return !((profile->ActiveFTUEPhases | profile->CompletedFTUEPhases) & int(phase));
}
static int UnlockLevelOf(std::string_view feature)
{
    auto features = FeatureUnlockManager::Instance();
    return features ? features->GetFeatureUnlockLevelByName(feature) : -1;
}
static int SeenLevel(const PlayerState& profile)
{
    return ProgressLadderManager::GetLevelForXp(profile->ProgressLadderAnimatedXPAmount);
}

void FTUEManager::UnlockEvents(const PlayerState& profile)
{
    int level = UnlockLevelOf("Events");
    if (IsUntouched(profile, FTUE_Events) && level != -1 && level <= SeenLevel(profile))
        WithPlayerStateWriter("FTUE Locked Events Fix",
                              [&](PlayerStateWriter& writer) { ActivatePhases(int(FTUE_Events), writer); });
}

// Who had companions before there were lessons about them needs none. Without such a feature nobody does.
void FTUEManager::PassOverSprites(const PlayerState& profile)
{
    if (!IsUntouched(profile, FTUE_Sprite_Get_First_Drop) || !FeatureUnlockManager::Instance() ||
        UnlockLevelOf("Sprites") > SeenLevel(profile))
        return;
    WithPlayerStateWriter("FTUE Locked Sprites Fix", [&](PlayerStateWriter& writer) {
        writer.PlayerState().SetCompletedFTUEPhases(profile->CompletedFTUEPhases |
                                                    Mask({FTUE_Sprite_Get_First_Drop, FTUE_Sprite_Equip_First_sprite,
                                                          FTUE_Run_With_Sprite, FTUE_Sprite_Get_Second_Drop}));
    });
}

// --- older profiles --------------------------------------------------------------------------------------------------

void FTUEManager::Event_PlayerStateMigrated(PlayerStateWriter* writer, PlayerState* profile, int version)
{
    auto& stored = writer->PlayerState();
    int active = stored.Instance()->ActiveFTUEPhases;
    if (version == 3) MigrateFromFlags(*writer, *profile);
    if (version == 4) {
        active &= ~(0x200 | 0x400 | 0x800); // the turbo charger and two that are gone
        if (active & int(FTUE_Run_With_Sprite))
            active = (active & ~int(FTUE_Run_With_Sprite)) | int(FTUE_Sprite_Get_Second_Drop);
        stored.SetActiveFTUEPhases(active);
    }
    if (version == 6 && (*profile)->FTUEMission > 1) {
        int done = Mask({FTUE_Inbox_First_Prize, FTUE_Run_With_Second_Character, FTUE_Character_Purchase});
        stored.SetActiveFTUEPhases((*profile)->ActiveFTUEPhases & ~done);
        stored.SetCompletedFTUEPhases((*profile)->CompletedFTUEPhases | done);
    }
}

// Before there were phases, each lesson had a flag of its own.
void FTUEManager::MigrateFromFlags(PlayerStateWriter& writer, const PlayerState& profile)
{
    bool isOver = std::ranges::any_of(profile->FTUEState, [](auto& entry) { return entry.first == "FTUE_Final"; });
    writer.PlayerState().SetActiveFTUEPhases(isOver ? 0 : int(m_intialActiveFTUEPhases));
    writer.PlayerState().SetCompletedFTUEPhases(isOver ? 0x5001ff
                                                       : 0); // all up to the events, the run and the junction
    if (!isOver && profile->GameplayTutorialComplete && profile->FTUEMission >= 1) ReplayProgress(writer, profile);
}

void FTUEManager::ReplayProgress(PlayerStateWriter& writer, const PlayerState& profile)
{
    auto complete = [&](std::initializer_list<Phase> phases) {
        for (auto phase : phases) CompletePhaseImmediately(phase, writer);
    };
    complete({FTUE_Start, Tutorial_Gameplay});
    if (profile->FTUEMission == 1) {
        int jorrin = 1 << CharacterDefines::GetCharacterID(CharacterDefines::Type::Jorrin);
        if (profile->CharacterUnlocks & ~jorrin)
            complete({FTUE_Inbox_First_Prize, FTUE_Character_Purchase});
        else if (profile.GetGarnetRings() >= LowestCharacterCost)
            complete({FTUE_Inbox_First_Prize});
        return;
    }
    complete({FTUE_Inbox_First_Prize, FTUE_Character_Purchase, FTUE_Run_With_Second_Character, Tutorial_Junction});
    if (profile->FTUEMission == 2) {
        if (profile->SpriteInventoryState.empty()) return;
        complete({FTUE_Sprite_Get_First_Drop});
        if (std::ranges::any_of(profile->SpriteSlots, [](int index) { return index != -1; }))
            complete({FTUE_Sprite_Equip_First_sprite});
        return;
    }
    complete({FTUE_Sprite_Get_First_Drop, FTUE_Sprite_Equip_First_sprite, FTUE_Run_With_Sprite});
    if (profile->BrundTutorialComplete) complete({Tutorial_Brund});
    if (profile->GrapnelTutorialComplete) complete({Tutorial_Grapnel});
}

} // namespace Krell
