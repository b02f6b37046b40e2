#include "engine/app/time_state.h"
#include <algorithm>
#include <chrono>
#include <ctime>
#include <sys/types.h>

namespace engine {

TimeState& TimeState::Get()
{
    static TimeState state;
    return state;
}

void TimeState::Begin(std::unique_ptr<Clock> source)
{
    *this = TimeState();
    clock = std::move(source);
    realStart = clock->Real();
}

void TimeState::BeginFrame(double seconds)
{
    ++frame;
    clock->Advance(seconds);
    unscaled = seconds;
    smooth = frame == 1 ? seconds : smooth + (seconds - smooth) * 0.2;
    // After a hitch the live game goes on a little slower instead of making up for it in one avalanche of steps.
    constexpr double kLongestDelta = 0.25;
    delta = seconds * scale;
    if (clock->IsLive()) delta = std::min(delta, kLongestDelta);
    elapsed += delta;
}

namespace Time {
static TimeState& State() { return TimeState::Get(); }

float Delta() { return State().inStep ? State().step : float(State().delta); }
float UnscaledDelta() { return float(State().unscaled); }
float SmoothDelta() { return float(State().smooth); }
uint64_t Frame() { return State().frame; }
double Elapsed() { return State().elapsed; }
double Real() { return State().clock ? State().clock->Real() - State().realStart : 0; }
float Scale() { return State().scale; }
void SetScale(float scale) { State().scale = std::max(0.f, scale); }
float Step() { return State().step; }
void SetStep(float seconds)
{
    if (seconds > 0) State().step = seconds;
}
bool InStep() { return State().inStep; }
int TargetFrameRate() { return State().targetRate; }
void SetTargetFrameRate(int frames) { State().targetRate = frames; }
DateTime DeviceUtc() { return State().clock->Utc(); }
TimeSpan UtcOffset(DateTime utc) { return State().clock->UtcOffset(utc); }
DateTime DeviceLocal()
{
    DateTime utc = DeviceUtc();
    return (utc + UtcOffset(utc)).WithKind(DateTime::Kind::Local);
}
} // namespace Time

// --- clocks ----------------------------------------------------------------------------------------------------------

void SimulatedClock::Advance(double seconds)
{
    m_real += seconds;
    m_utc = m_utc + TimeSpan::FromSeconds(seconds);
}

namespace {
class SystemClock final : public Clock {
public:
    double Real() override
    {
        timespec now; // unlike the steady clock of the library it goes on while the machine sleeps
        clock_gettime(CLOCK_BOOTTIME, &now);
        return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
    }
    DateTime Utc() override
    {
        timespec now;
        clock_gettime(CLOCK_REALTIME, &now);
        return DateTime::FromUnixSeconds(now.tv_sec) + TimeSpan(int64_t(now.tv_nsec / 100));
    }
    TimeSpan UtcOffset(DateTime utc) override
    {
        time_t seconds = time_t((utc.Ticks() - DateTime::kUnixTicks) / TimeSpan::kTicksPerSecond);
        tm local{};
        localtime_r(&seconds, &local);
        return TimeSpan::FromSeconds(double(local.tm_gmtoff));
    }
    void Advance(double) override {}
    bool IsLive() const override { return true; }
};
} // namespace

std::unique_ptr<Clock> MakeSystemClock() { return std::make_unique<SystemClock>(); }

} // namespace engine
