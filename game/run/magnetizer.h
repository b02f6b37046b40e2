// Magnetizer: draws rings and orbs to the runner, while he has picked up a magnet, and while some characters lunge.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/run/ability_setup.h"

namespace Krell {

class Magnetizer : public SceneSingleton<Magnetizer> {
    TYPE(Magnetizer)
public:
    enum class MagneticObject { Rings, All }; // gold rings only; whatever a magnet can draw
    struct MagnetizerCharacterSetup : AbilitySetup {
        MagneticObject m_magneticObjects = MagneticObject::Rings;
        float m_atractionTimeToReachCharacter = 0.5f, m_atractionDistance = 15;
        bool m_active = false; // he lunges
    };

    bool GetName(CharacterDefines::Type character, std::string& name) const; // of the ability; false without it
    void UpdateStrings(const QXLanguageStrings& strings);

    void OnCreate() override;
    void OnFrame() override;

private:
    void SetSetupActive(bool active);
    void SwitchOff();
    void Event_StartRunning() { SwitchOff(); }
    void Event_EndRunning(const Value&, const Value&) { SwitchOff(); }
    void Event_OnRevive() { SwitchOff(); }
    void Event_OnLungeActivated() { SetSetupActive(true); }
    void Event_OnLungeEnded() { SetSetupActive(false); }
    void Event_EnterTunnel();
    void Event_ExitTunnel();
    void Event_OnMagnetActivated(MagneticObject kind);
    void Event_OnMagnetEnded() { m_activeAsPowerup = false; }

    float m_magnetDistance = 15, m_magnetTimeToReach = 0.5f; // of the power-up
    std::vector<MagnetizerCharacterSetup> m_characterSetups;
    bool m_activeAsPowerup = false;
    MagneticObject m_magnetizerMagneticObjects = MagneticObject::Rings; // what the power-up draws
};
ENUM(Magnetizer::MagneticObject, Rings, All)
RECORD(Magnetizer::MagnetizerCharacterSetup, m_enabled, m_character, m_abilityNameStringID, m_magneticObjects,
       m_atractionTimeToReachCharacter, m_atractionDistance)

} // namespace Krell
