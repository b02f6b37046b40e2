// LungeAttackController: while some characters lunge, enemies around them die, and all they smash pays rings.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/run/ability_setup.h"

namespace Krell {

class LungeAttackController : public SceneSingleton<LungeAttackController> {
    TYPE(LungeAttackController)
public:
    struct LungeAttackCharacterSetup : AbilitySetup {
        float m_affectDistance = 15;
        int m_rings_per_enemy = 5, m_rings_per_obstacle = 5;
        bool m_active = false; // he lunges
    };

    bool GetCurrentCharacterSetupID(int& setup) const; // false when the runner has no lunge attack
    bool IsActiveForCharacter(int setup) const;
    void AddEnemyScore(int setup, int killed);
    void AddObstacleScore(int setup, int killed);
    bool GetName(CharacterDefines::Type character, std::string& name) const;
    void UpdateStrings(const QXLanguageStrings& strings);

    void OnCreate() override;
    void OnFrame() override;

private:
    void SetActive(bool active);
    void Event_StartRunning() { SetActive(false); }
    void Event_EndRunning(const Value&, const Value&) { SetActive(false); }
    void Event_OnLungeActivated() { SetActive(true); }
    void Event_OnLungeEnded() { SetActive(false); }
    void Event_TeamSwapCharacterSelected();

    std::vector<LungeAttackCharacterSetup> m_characterSetups;
};
RECORD(LungeAttackController::LungeAttackCharacterSetup, m_enabled, m_character, m_abilityNameStringID, m_affectDistance,
       m_rings_per_enemy, m_rings_per_obstacle)

} // namespace Krell
