// CountdownStart: when something began that lasts for a while, or that is waited for. The profile keeps the moment, its
// owner one of these beside it, for the device's date may have been wrong then:
//
//     profile.SetDoorOpened(m_doorOpened.Note());
//     if (auto opened = m_doorOpened.Correct(profile->DoorOpened)) ... // once a frame: store this one instead
//     bool isOpen = m_doorOpened.Elapsed(profile->DoorOpened) < kHour;
//
// Once the time is known, what was noted before moves with it. What lies ahead even then has just begun.
#pragma once
#include "game/foundation/game_clock.h"

namespace Krell {

class CountdownStart {
public:
    using Moment = QXTime::QXDateTime;

    Moment Note(Moment moment = QXTime::GetCurrentTime()); // as it is to be stored
    std::optional<Moment> Correct(Moment stored);
    TimeSpan Elapsed(const Moment& stored) const;

private:
    std::optional<DateTime> m_untimed; // the one that was noted in this session, by the device's date
    std::optional<DateTime> m_seen;    // when the stored one was found to lie ahead, and nobody knew the time
};

} // namespace Krell
