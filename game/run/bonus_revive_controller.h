// BonusReviveController: the characters that come back by themselves some times in each run.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/run/ability_setup.h"

namespace Krell {

class BonusReviveController : public SceneSingleton<BonusReviveController> {
    TYPE(BonusReviveController)
public:
    struct BonusReviveCharacterSetup : AbilitySetup {
        int m_bonusRevives = 0; // in a run
        int m_currentRevives = 0;
        void Reset() { m_currentRevives = m_bonusRevives; }
        bool CanUseRevive() const { return m_enabled && m_currentRevives > 0; }
        bool UseRevive();
    };

    void Reset(CharacterDefines::Type character); // for a new run
    bool CanUseCharacterBonusRevive(CharacterDefines::Type character) const;
    bool UseCharacterBonusRevive(CharacterDefines::Type character); // takes one; false when there is none
    bool GetName(CharacterDefines::Type character, std::string& name) const;
    void UpdateStrings(const QXLanguageStrings& strings);

private:
    std::vector<BonusReviveCharacterSetup> m_characterSetups; // the first row of a character counts
};
RECORD(BonusReviveController::BonusReviveCharacterSetup, m_enabled, m_character, m_abilityNameStringID, m_bonusRevives)

} // namespace Krell
