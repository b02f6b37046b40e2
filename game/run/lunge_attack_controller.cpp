#include "game/run/lunge_attack_controller.h"
#include "game/foundation/event_dispatch.h"
#include "game/run/lungeing.h"
#include "game/run/objects/enemy.h"
#include "game/run/scoring.h"
#include "game/runner/character/character.h"
#include "game/runner/team/team.h"
#include "game/views/run_view.h"

namespace Krell {

DESCRIBE(LungeAttackController, SingletonComponent)
{
    MEMBERS(m_characterSetups)
    PRIVATE_MEMBERS(Event_StartRunning, Event_EndRunning, Event_OnLungeActivated, Event_OnLungeEnded,
                    Event_TeamSwapCharacterSelected)
}

void LungeAttackController::OnCreate()
{
    SceneSingleton::OnCreate();
    for (auto* event : {"StartRunning", "EndRunning", "OnLungeActivated", "OnLungeEnded", "TeamSwapCharacterSelected"})
        QXEventDispatch::RegisterInterest(event, this);
}

bool LungeAttackController::GetCurrentCharacterSetupID(int& setup) const
{
    setup = FindSetup(m_characterSetups, RunView::Current().GetCharacterInSlot(1));
    return setup >= 0;
}
bool LungeAttackController::IsActiveForCharacter(int setup) const
{
    auto& entry = m_characterSetups.at(size_t(setup));
    return entry.m_enabled && entry.m_active;
}
// Whoever takes over in a tunnel lunges on.
void LungeAttackController::Event_TeamSwapCharacterSelected() { SetActive(Lungeing::IsUnderWay()); }
void LungeAttackController::SetActive(bool active)
{
    for (auto& entry : m_characterSetups) entry.m_active = false; // also of who was swapped out in the middle of it
    int setup;
    if (!active || !GetCurrentCharacterSetupID(setup)) return;
    auto& entry = m_characterSetups[size_t(setup)];
    entry.m_active = entry.m_enabled;
}

static void BookRings(int rings)
{
    if (auto scoring = Scoring::Instance()) scoring->AddScore(ScoreCriteria::RingsCollected, float(rings));
}
void LungeAttackController::AddEnemyScore(int setup, int killed)
{
    BookRings(killed * m_characterSetups.at(size_t(setup)).m_rings_per_enemy);
}
void LungeAttackController::OnFrame()
{
    int setup;
    auto team = Velox::Player::Team::Instance();
    auto runner = team ? team->CurrentCharacter() : nullptr;
    if (!runner || !GetCurrentCharacterSetupID(setup) || !IsActiveForCharacter(setup)) return;
    int killed = Enemy::KillOverDistance(runner->CurrentPosition(), m_characterSetups[size_t(setup)].m_affectDistance);
    AddEnemyScore(setup, killed);
    if (killed > 0) runner->m_animationController.TriggerSmashModeKill();
}
void LungeAttackController::AddObstacleScore(int setup, int killed)
{
    BookRings(killed * m_characterSetups.at(size_t(setup)).m_rings_per_obstacle);
}

bool LungeAttackController::GetName(CharacterDefines::Type character, std::string& name) const
{
    int setup = FindSetup(m_characterSetups, character, true);
    return setup >= 0 && m_characterSetups[size_t(setup)].GetName(name);
}
void LungeAttackController::UpdateStrings(const QXLanguageStrings& strings)
{
    for (auto& setup : m_characterSetups) setup.UpdateString(strings, false);
}

} // namespace Krell
