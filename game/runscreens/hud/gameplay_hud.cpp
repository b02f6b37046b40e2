#include "game/runscreens/hud/gameplay_hud.h"
#include "game/run/lungeing.h"
#include "game/run/pause_system.h"
#include "game/run/scoring.h"
#include "game/ui/page_systems.h"

namespace Krell {

DESCRIBE(GameplayHud, Component)
{
    MEMBERS(Pause)
    READONLY(CurrentScore, CurrentScore)
    READONLY(HeldRings, HeldRings)
    READONLY(LungeCharge, LungeCharge)
}

void GameplayHud::Pause()
{
    auto pause = PauseSystem::Instance();
    if (pause && !DialogSystem::Instance().IsPageOpen(DialogPageIdentifier::revive)) pause->RequestPause(true);
}

int64_t GameplayHud::CurrentScore() const { return Scoring::NotNull() ? Scoring::Instance()->GetTotalScore() : 0; }
int GameplayHud::HeldRings() const { return Scoring::NotNull() ? Scoring::Instance()->CurrentHeldRings() : 0; }
float GameplayHud::LungeCharge() const { return Lungeing::NotNull() ? Lungeing::Instance()->GetChargeProgress() : 0; }

} // namespace Krell
