// LungeLegalPlugin: asks for the player's legal access to the game.
//
// So far access is granted at once, as the kids' edition does.
#pragma once
#include "game/core/scene_singleton.h"

namespace Krell {

class LungeLegalPlugin : public SceneSingleton<LungeLegalPlugin> {
    TYPE(LungeLegalPlugin)
public:
    static bool AccessGranted() { return true; }
    static bool RestrictedAgeMode() { return false; }
    void RequestComplianceManagerAccess(); // the answer is the event "LegalAccessGranted"
    void DeleteConsentData() {}            // none is kept
private:
    Routine Grant();
};

} // namespace Krell
