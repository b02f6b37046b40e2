// Platform: what this edition of the game has and has not. Every feature of only some editions asks it first.
//
// The edition is the setting "edition", fixed for the whole run: "kids" (the shipped one) or "store".
#pragma once
#include "game/namespaces.h"

namespace OstrelProject {

class Platform {
public:
    enum class PlatformFlag { Android = 1, iOS = 2, Vuzuze = 4, VuzuzeVadirivi = 8 };

    static bool IsVuzuzeVadirivi(); // the kids' edition
    static bool AreAdvertsEnabled() { return !IsVuzuzeVadirivi(); }
    static bool IsStoreEnabled() { return !IsVuzuzeVadirivi(); }
    static bool IsOfferWallEnabled() { return !IsVuzuzeVadirivi(); }
    static bool AreNotificationsEnabled() { return !IsVuzuzeVadirivi(); }
    static bool IsKrellBoostEnabled() { return !IsVuzuzeVadirivi(); }
    static bool AreAchievementsEnabled() { return !IsVuzuzeVadirivi(); }
    static bool HasPlatformFlag(PlatformFlag mask); // whether a mask in content names this edition
};

ENUM(Platform::PlatformFlag, Android, iOS, Vuzuze, VuzuzeVadirivi)

} // namespace OstrelProject

namespace Krell {
using OstrelProject::Platform;
}
