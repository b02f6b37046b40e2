#include "game/menus/characters/team_swap_information.h"
#include "engine/app/session.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/text_of.h"
#include "game/profile/characters/character_ability_levels.h"
#include "game/run/scoring.h"
#include "game/run/stage_score_multiplier.h"
#include "game/runner/team/team.h"
#include "game/views/team_display.h"

namespace Krell {

using Velox::Player::CharacterInformationController;

#define EVERY_SLOT(name)                                                                                               \
    READONLY(Slot0_##name, name<0>)                                                                                    \
    READONLY(Slot1_##name, name<1>) READONLY(Slot2_##name, name<2>)
#define EVERY_SLOT_AND_SELECTED(name) EVERY_SLOT(name) READONLY(Selected_##name, name<Selected>)

DESCRIBE(TeamSwapInformation, Component)
{
    EVERY_SLOT_AND_SELECTED(Name)
    EVERY_SLOT_AND_SELECTED(AbilityShortDescription)
    EVERY_SLOT_AND_SELECTED(AbilityLongDescription)
    EVERY_SLOT_AND_SELECTED(ScoreBonusShortDescription)
    EVERY_SLOT_AND_SELECTED(ScoreBonusLongDescription)
    EVERY_SLOT_AND_SELECTED(GradientStart)
    EVERY_SLOT_AND_SELECTED(GradientEndColor)
    EVERY_SLOT_AND_SELECTED(CharacterAccentColor)
    EVERY_SLOT_AND_SELECTED(Image)
    EVERY_SLOT_AND_SELECTED(Character)
    EVERY_SLOT_AND_SELECTED(Level)
    EVERY_SLOT(CharacterImage)
    EVERY_SLOT(MultiplierType)
    EVERY_SLOT(MultiplierValue)
    EVERY_SLOT(ScoreContribution)
    READONLY(Slot0_Active, Active<0>) // the centre always has somebody
    READONLY(Slot2_Active, Active<2>)
    READONLY(Selected_Background, Background<Selected>)
    READONLY(StageScoreMultiplierName, StageScoreMultiplierName)
    READONLY(StageScoreMultiplierValue, StageScoreMultiplierValue)
    MEMBERS(Event_EnterTunnel)
}

static const bool s_providesInformation = [] {
    ShowInTeam = [](int slot, CharacterDefines::Type character) { TeamSwapInformation::UpdateTeam(slot, character); };
    return true;
}();

// --- the entries -----------------------------------------------------------------------------------------------------

static Session<std::array<Ref<TeamSwapInformation::Record>, 3>> s_chars;
static Session<int> s_selectedSlot;

void TeamSwapInformation::UpdateTeam(int slot, Type character)
{
    if (auto records = CharacterInformationController::Instance())
        UpdateTeam(slot, records->GetTeamSwapCharacterInformation(character));
}
void TeamSwapInformation::UpdateTeam(int slot, Ref<Record> record) { s_chars->at(size_t(slot)) = record; }
void TeamSwapInformation::SelectedSlot(int slot) { s_selectedSlot = slot; }
bool TeamSwapInformation::IsInitialised() { return Entry(0) && Entry(1) && Entry(2); }
Ref<TeamSwapInformation::Record> TeamSwapInformation::Entry(int slot)
{
    return s_chars->at(size_t(slot == Selected ? *s_selectedSlot : slot));
}

void TeamSwapInformation::OnStart()
{
    QXEventDispatch::RegisterInterest("EnterTunnel", this);
    if (!Entry(0)) StartRoutine(WaitOnTeam());
}

Routine TeamSwapInformation::WaitOnTeam()
{
    co_await Until([] { return bool(PlayerState::Instance()); });
    for (int slot = 0; slot < 3; ++slot) UpdateTeam(slot, PlayerState::Instance()->GetCharacterSlot(slot));
    SendBelow(Owner(), "OnCharacterChange");
}

// Swaps change who runs in which lane. A team of two stands on the left and in the centre here.
void TeamSwapInformation::Event_EnterTunnel()
{
    auto team = Velox::Player::Team::Instance();
    if (!team) return;
    bool leftIsEmpty = team->GetCharacterType(0) == Type::None;
    for (int lane = 0; lane < 3; ++lane)
        if (auto type = team->GetCharacterType(lane); type != Type::None)
            UpdateTeam(lane == 2 && leftIsEmpty ? 0 : lane, type);
}

// --- what they show --------------------------------------------------------------------------------------------------

std::string TeamSwapInformation::MultiplierOf(int slot)
{
    auto entry = Entry(slot);
    auto abilities = CharacterAbilityLevels::Instance();
    if (!entry || !abilities) return BonusText(1);
    float value = 0;
    abilities->GetUpgradableMultiplierValue(entry->m_character, value);
    return BonusText(value);
}
int64_t TeamSwapInformation::ScoreOf(int slot)
{
    auto entry = Entry(slot);
    auto scoring = Scoring::Instance();
    return entry && scoring ? scoring->GetCharacterScore(entry->m_character) : 0;
}
TeamSwapInformation::Text TeamSwapInformation::StageScoreMultiplierName() const
{
    auto stage = StageScoreMultiplier::Instance();
    return stage ? stage->GetNextCriteriaStringIdentifier() : Text::None;
}
float TeamSwapInformation::StageScoreMultiplierValue() const
{
    auto stage = StageScoreMultiplier::Instance();
    return stage ? stage->GetNextMultiplierValue() : 0;
}

} // namespace Krell
