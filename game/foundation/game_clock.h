// QXTime: the game's clock, in UTC. It starts from the device's time, takes the server's when there is one, and stands
// still within a frame and while the application is paused. Every rule that depends on the calendar reads it.
//
// The device's date may be wrong. Until IsTimeKnown it decides what is shown, but nothing is changed, ended for good or
// left out on its word, and what lies ahead counts as just begun. The kids' edition never learns more than that.
//
// TimeDelta: frame times for what must go on while the game is paused or slowed.
#pragma once
#include "engine/app/time.h"
#include "game/namespaces.h"

namespace Krell {

class QXTime : public Component {
    TYPE(QXTime)
public:
    struct QXDateTime {
        DateTime CurrentTime;
        bool IsTrustedTime = true;
    };
    static constexpr const char* QXDateTimeStringFormat = "dd/MM/yyyy HH:mm";
    static constexpr const char* QXDateStringFormat = "dd/MM/yyyy";
    static constexpr int64_t EpochOffsetMS = 62135596800000; // from the year 1 to 1970

    static QXDateTime GetCurrentTime();
    static int64_t GetUnixTimestampMilliseconds();
    // From the server layer: the server's time after each login or keep-alive, or 0 and false after a failed login.
    static void UpdateTimeFromTrustedSource(int64_t milliseconds, bool valid);
    static bool IsTrustedTime() { return true; }
    static bool ServerContacted(); // also by a login that failed
    static bool IsTimeKnown() { return Correction().has_value(); }
    static std::optional<TimeSpan> Correction(); // what the server's first time in this session added to the device's
    static Ref<QXTime> Instance();

    void OnCreate() override;
    void OnFrame() override;
    void OnFocus(bool focused) override;
};

RECORD(QXTime::QXDateTime, CurrentTime, IsTrustedTime)

class TimeDelta : public Component {
    TYPE(TimeDelta)
public:
    static float Delta() { return Time::Delta(); }
    static float Fixed() { return Time::Step(); }
    static float Independent(); // real time × the system's scale, at most 0.1 s

    void OnStart() override;
    void OnFrame() override;
};

} // namespace Krell
