#include "game/foundation/game_clock.h"
#include "engine/app/session.h"
#include "engine/base/number.h"
#include "game/core/output.h"
#include "game/foundation/time_scaler.h"
#include "game/util/time_utils.h"

namespace Krell {

// --- the clock -------------------------------------------------------------------------------------------------------

DESCRIBE(QXTime, Component) {}

namespace {
struct Reading {
    DateTime time = Time::DeviceUtc();
    double taken = Time::Real();
};
} // namespace
static Session<Reading> s_now;
static Session<bool> s_serverContacted;
static Session<std::optional<TimeSpan>> s_correction;
static Session<Ref<QXTime>> s_instance;

// Real time counts absences and the machine's sleep: after a night the game must not live in yesterday.
static void CatchUp()
{
    double now = Time::Real();
    double seconds = now - std::exchange(s_now->taken, now);
    s_now->time += TimeSpan(int64_t(seconds * TimeSpan::kTicksPerSecond)); // rather behind the device's than ahead
}

QXTime::QXDateTime QXTime::GetCurrentTime() { return {s_now->time, true}; }
int64_t QXTime::GetUnixTimestampMilliseconds()
{
    return s_now->time.Ticks() / TimeSpan::kTicksPerMillisecond - EpochOffsetMS;
}
bool QXTime::ServerContacted() { return *s_serverContacted; }
std::optional<TimeSpan> QXTime::Correction() { return *s_correction; }
Ref<QXTime> QXTime::Instance() { return *s_instance; }

void QXTime::UpdateTimeFromTrustedSource(int64_t milliseconds, bool valid)
{
    s_serverContacted = true;
    if (!valid) return;
    DateTime time;
    constexpr int kFirstYear = 2023; // the game is younger: a server that says less has lost its own time
    constexpr int kLastYear = 9000;  // the clock goes on from here, and dates end with the year 9999
    if (!TimeUtils::TryGetFromUnixTime(milliseconds, time) || time.Year() < kFirstYear || time.Year() > kLastYear) {
        QXOutput::LogError("The server's time is no date: " + ToText(milliseconds));
        return;
    }
    CatchUp();
    if (!*s_correction) *s_correction = time - s_now->time;
    s_now->time = time;
}

void QXTime::OnCreate() { s_instance = Ref<QXTime>(this); }
void QXTime::OnFrame() { CatchUp(); }
void QXTime::OnFocus(bool focused)
{
    if (focused) CatchUp(); // before anybody measures how long it was
}

// --- the delta -------------------------------------------------------------------------------------------------------

DESCRIBE(TimeDelta, Component) {}

static Session<float> s_timeDelta;
static Session<double> s_previousTime;

float TimeDelta::Independent() { return *s_timeDelta; }

void TimeDelta::OnStart()
{
    s_timeDelta = 0;
    s_previousTime = Time::Real();
}

void TimeDelta::OnFrame()
{
    constexpr float kMaximumTimeStep = 0.1f;
    double now = Time::Real();
    s_timeDelta = std::clamp(float(now - *s_previousTime) * TimeScaler::System(), 0.f, kMaximumTimeStep);
    s_previousTime = now;
}

} // namespace Krell
