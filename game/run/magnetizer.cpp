#include "game/run/magnetizer.h"
#include "game/foundation/event_dispatch.h"
#include "game/run/lungeing.h"
#include "game/run/objects/ring_streak.h"
#include "game/runner/team/team.h"

namespace Krell {

DESCRIBE(Magnetizer, SingletonComponent)
{
    PRIVATE_MEMBERS(m_magnetDistance, m_magnetTimeToReach, m_characterSetups, Event_StartRunning, Event_EndRunning,
                    Event_OnRevive, Event_OnLungeActivated, Event_OnLungeEnded, Event_EnterTunnel, Event_ExitTunnel,
                    Event_OnMagnetActivated, Event_OnMagnetEnded)
    ORDER(10) // behind the runners, before the streaks
}

void Magnetizer::OnCreate()
{
    SceneSingleton::OnCreate();
    for (auto* event : {"StartRunning", "EndRunning", "OnRevive", "OnLungeActivated", "OnLungeEnded", "EnterTunnel",
                        "ExitTunnel", "OnMagnetActivated", "OnMagnetEnded"})
        QXEventDispatch::RegisterInterest(event, this);
}

void Magnetizer::SetSetupActive(bool active)
{
    int setup = FindSetup(m_characterSetups, RunView::Current().GetCharacterInSlot(1));
    if (setup >= 0) m_characterSetups[size_t(setup)].m_active = active && m_characterSetups[size_t(setup)].m_enabled;
}
void Magnetizer::SwitchOff()
{
    for (auto& setup : m_characterSetups) setup.m_active = false;
    m_activeAsPowerup = false;
}
void Magnetizer::Event_EnterTunnel()
{
    if (Lungeing::IsUnderWay()) SetSetupActive(false);
}
void Magnetizer::Event_ExitTunnel()
{
    if (Lungeing::IsUnderWay()) SetSetupActive(true);
}
void Magnetizer::Event_OnMagnetActivated(MagneticObject kind)
{
    m_activeAsPowerup = true;
    m_magnetizerMagneticObjects = kind;
}

void Magnetizer::OnFrame()
{
    auto team = Velox::Player::Team::Instance();
    auto runner = team ? team->CurrentCharacter() : nullptr;
    if (!runner) return;
    auto draw = &LightWeightRingStreak::MagnetizeRingsAtDistanceFromCharacter;
    Vector3 place = runner->CurrentPosition();
    if (m_activeAsPowerup) draw(place, m_magnetDistance, m_magnetTimeToReach, m_magnetizerMagneticObjects);
    int setup = FindSetup(m_characterSetups, team->CurrentCharacterType());
    if (setup < 0 || !m_characterSetups[size_t(setup)].m_active) return;
    auto& s = m_characterSetups[size_t(setup)];
    draw(place, s.m_atractionDistance, s.m_atractionTimeToReachCharacter, s.m_magneticObjects);
}

bool Magnetizer::GetName(CharacterDefines::Type character, std::string& name) const
{
    int setup = FindSetup(m_characterSetups, character, true);
    return setup >= 0 && m_characterSetups[size_t(setup)].GetName(name);
}
void Magnetizer::UpdateStrings(const QXLanguageStrings& strings)
{
    for (auto& setup : m_characterSetups) setup.UpdateString(strings, false);
}

} // namespace Krell
