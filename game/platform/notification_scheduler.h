// NotificationScheduler: plans what the device reminds the player of. The kids' edition has no notifications; the others
// have no device that shows them yet.
#pragma once

namespace Krell {

struct NotificationScheduler {
    static void OnKrellBoostTimeAltered() {}
};

} // namespace Krell
