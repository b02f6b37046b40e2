/*
 * Derives the edition from one setting, where anything but "store" means the kids' one, and tests
 * platform masks against it.
 */
#include "game/foundation/platform.h"
#include "engine/app/session.h"
#include "game/settings.h"

namespace OstrelProject {

bool Platform::IsVuzuzeVadirivi()
{
    static engine::Session<bool> s_kids([] { return Krell::Settings::Text("edition", "kids") != "store"; });
    return *s_kids;
}

bool Platform::HasPlatformFlag(PlatformFlag mask)
{
    auto own = IsVuzuzeVadirivi() ? PlatformFlag::VuzuzeVadirivi : PlatformFlag::Android;
    // Mask 9 names both editions, mask 6 neither.
    return int(mask) & int(own);
}

} // namespace OstrelProject
