#include "engine/app/time_state.h"
#include "engine/maths/vector.h"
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
float StepShare() { return Clamp01(float(State().sinceStep / State().step)); }
int64_t HostNanoseconds()
{
    return std::chrono::duration_cast<std::chrono::nanoseconds>(std::chrono::steady_clock::now().time_since_epoch()).count();
}
int TargetFrameRate() { return State().targetRate; }
void SetTargetFrameRate(int frames) { State().targetRate = frames; }
DateTime DeviceUtc() { return State().clock->Utc(); }
TimeSpan UtcOffset(DateTime utc) { return State().clock->UtcOffset(utc); }
DateTime DeviceLocal() { return ToLocal(DeviceUtc()); }

// Near the first and the last year, where there is no room for the offset, the result stays at the edge.
static DateTime Moved(DateTime date, TimeSpan offset, DateTime::Kind kind)
{
    return DateTime(std::clamp(date.Ticks() + offset.Ticks(), int64_t(0), DateTime::kMaxTicks), kind);
}
DateTime ToUtc(DateTime date)
{
    constexpr auto kUtc = DateTime::Kind::Utc;
    if (date.GetKind() == kUtc) return date;
    // The offset is known for an instant in UTC, which is what we are looking for: the second look is right unless the
    // clocks are put back just then and the hour comes twice.
    DateTime guess = Moved(date, -UtcOffset(date.WithKind(kUtc)), kUtc);
    return Moved(date, -UtcOffset(guess), kUtc);
}
DateTime ToLocal(DateTime date)
{
    if (date.GetKind() == DateTime::Kind::Local) return date;
    return Moved(date, UtcOffset(date.WithKind(DateTime::Kind::Utc)), DateTime::Kind::Local);
}
} // namespace Time

// --- clocks ----------------------------------------------------------------------------------------------------------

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

std::optional<TimeSpan> ParseUtcOffset(std::string_view text)
{
    if (text.empty() || (text[0] != '+' && text[0] != '-')) return std::nullopt;
    // Any moment will do: what counts is how far the offset moves it.
    auto moved = DateTime::Parse("2000-06-15T12:00:00" + std::string(text));
    return moved ? std::optional(DateTime(2000, 6, 15, 12) - *moved) : std::nullopt;
}

} // namespace engine
