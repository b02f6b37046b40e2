#include "game/run/game_swipe.h"
#include "game/profile/events/events_controller.h"
#include "game/profile/progression/counting.h"
#include "game/profile/state/player_state.h"
#include "game/run/game_flow.h"
#include "game/track/track_resources_manager.h"

namespace Krell {

DESCRIBE(GameSwipe, Component)
{
    MEMBERS(TriggerLoading, TriggerStartRunning)
    READONLY(Slot0Character, Slot0Character)
    READONLY(Slot1Character, Slot1Character)
    READONLY(Slot2Character, Slot2Character)
    READONLY(ZoneID, ZoneID)
    READONLY(HasTip, HasTip)
}

void GameSwipe::TriggerLoading()
{
    if (auto flow = GameFlow::Instance()) flow->OnGameSwipeComplete();
}
void GameSwipe::TriggerStartRunning()
{
    if (auto flow = GameFlow::Instance()) flow->OnGameSwipeRemoved();
}

// An event's own team is chosen only behind this page.
CharacterDefines::Type GameSwipe::InSlot(int slot)
{
    auto events = EventsController::Instance();
    auto event = events ? events->GetEnrolledEvent() : nullptr;
    if (event && event->m_definition.HasSpecialLineUp()) return event->m_definition.SpecialLineUp()[size_t(slot)];
    auto profile = PlayerState::Instance();
    return profile ? profile->GetCharacterSlot(slot) : CharacterDefines::Type::None;
}
bool GameSwipe::IsForNewcomer() { return Counted(PlayerStat::NumberOfRuns_TotalProfile) < 5; }
std::string GameSwipe::ZoneID() const
{
    auto resources = TrackResourcesManager::Instance();
    return resources ? resources->CurrentZoneID() : "";
}

} // namespace Krell
