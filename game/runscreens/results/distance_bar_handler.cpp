#include "game/runscreens/results/distance_bar_handler.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/inventory/distance_prize_manager.h"
#include "game/profile/inventory/prize_manager.h"
#include "game/profile/progression/player_stats.h"
#include "game/profile/state/player_state.h"
#include "game/runner/team/team.h"
#include "game/views/run_view.h"

namespace Krell {

DESCRIBE(DistanceBarHandler, Component)
{
    MEMBERS(m_slot, m_counterDuration, m_progressBar, m_progressTarget, m_progressValue, m_onFinished, m_onPrize,
            StartCounter, SkipCounter)
    READONLY(IsCounting, IsCounting)
    READONLY(PastLastThresold, PastLastThresold)
    READONLY(HasPrizeAhead, HasPrizeAhead)
    READONLY(PrizeImage, PrizeImage)
    READONLY(Character, Character)
    READONLY(Face, Face)
    READONLY(HasCharacter, HasCharacter)
}

// An event may have brought runners of its own.
static CharacterDefines::Type InSlot(int slot)
{
    auto profile = PlayerState::Instance();
    if (*EventsController::m_eventRunEnded) return RunView::Current().GetCharacterInSlot(slot);
    return profile ? profile->GetCharacterSlot(slot) : CharacterDefines::Type::None;
}
static bool HasRun(CharacterDefines::Type character)
{
    auto team = Team::Instance();
    for (int slot = 0; team && slot < Team::NumSlots; ++slot)
        if (team->GetCharacterType(slot) == character) return true;
    return false;
}
static int Kilometres(float metres) { return int(metres) / DistanceBarHandler::m_kToKiometers; }

CharacterDefines::Type DistanceBarHandler::Character() const { return InSlot(m_slot); }
Asset<Picture> DistanceBarHandler::Face() const { return CharacterDefines::GetIcon(Character()); }

void DistanceBarHandler::OnEnable()
{
    m_character = InSlot(m_slot);
    m_isCounting = false;
    auto stats = PlayerStats::Instance();
    if (m_character == CharacterDefines::Type::None || !m_progressBar.IsValid() || !stats) return;
    int run = int(stats->GetStatForCharacter(PlayerStat::DistanceRun_Run, m_character));
    int total = int(stats->GetStatForCharacter(PlayerStat::DistanceRun_TotalProfile, m_character));
    m_startDistance = total - run;
    m_currentDistance = float(m_startDistance);
    m_targetDistance = HasRun(m_character) ? total : m_startDistance;
    FindLevel();
    ShowValues();
}

void DistanceBarHandler::FindLevel()
{
    auto prizes = DistancePrizeManager::Instance();
    int distance = Kilometres(m_currentDistance);
    m_barStartFrom = prizes ? prizes->CalcNextDistancePrizeLevelStart(distance) * m_kToKiometers : 0;
    m_nextDistanceThreshold = prizes ? prizes->CalcNextDistancePrizeLevel(distance) * m_kToKiometers : 0;
    auto prize = prizes ? prizes->GetDistancePrizeForTarget(m_nextDistanceThreshold / m_kToKiometers) : nullptr;
    m_prizeImage = prize ? PrizeManager::ProductIdToPrizeImage(prize->ProductID()) : nullptr;
    m_progressIncrement = float(m_nextDistanceThreshold - m_barStartFrom) / std::max(m_counterDuration, 0.01f);
}

void DistanceBarHandler::OnFrame()
{
    if (m_character == CharacterDefines::Type::None || !m_progressBar.IsValid()) return;
    if (m_isCounting) Count();
    ShowValues();
}

void DistanceBarHandler::Count()
{
    m_currentDistance += std::trunc(m_progressIncrement * Time::Delta());
    if (m_currentDistance >= float(m_targetDistance) || PastLastThresold()) return Finish();
    if (m_currentDistance >= float(m_nextDistanceThreshold)) GoOn();
}
void DistanceBarHandler::GoOn()
{
    int before = m_nextDistanceThreshold;
    FindLevel();
    if (m_nextDistanceThreshold != before) m_onPrize.Fire();
}
void DistanceBarHandler::SkipCounter()
{
    if (m_character != CharacterDefines::Type::None && m_progressBar.IsValid()) Finish();
}
void DistanceBarHandler::Finish()
{
    m_currentDistance = float(m_targetDistance);
    m_isCounting = false;
    GoOn();
    m_onFinished.Fire();
}

void DistanceBarHandler::ShowValues() const
{
    std::string value, target;
    if (!PastLastThresold()) {
        value = engine::ToText(m_currentDistance / m_kToKiometers, "F1", NumberSigns()).value_or("");
        target = TextOf(LanguageStringIdentifier::LABEL_DISTANCE_TARGET, m_nextDistanceThreshold / m_kToKiometers);
    }
    int length = m_nextDistanceThreshold - m_barStartFrom;
    m_progressBar.Set(length > 0 ? (m_currentDistance - float(m_barStartFrom)) / float(length) : 1.f);
    if (m_progressTarget.IsValid()) m_progressTarget.Set(target);
    if (m_progressValue.IsValid()) m_progressValue.Set(value);
}

} // namespace Krell
