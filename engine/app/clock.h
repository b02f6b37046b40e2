// Where all clocks come from. Nothing else in the engine or the game reads the system's time.
#pragma once
#include "engine/base/date_time.h"
#include <memory>

namespace engine {

class Clock {
public:
    virtual ~Clock() = default;
    virtual double Real() = 0; // seconds, monotonic, counts sleep
    virtual DateTime Utc() = 0;
    virtual TimeSpan UtcOffset(DateTime utc) = 0;
    // A frame of the given length begins. A simulated clock moves here and nowhere else.
    virtual void Advance(double seconds) = 0;
    virtual bool IsLive() const = 0;
};

class SimulatedClock final : public Clock {
public:
    explicit SimulatedClock(DateTime utc, TimeSpan offset = {}) : m_utc(utc), m_offset(offset) {}
    double Real() override { return m_real; }
    DateTime Utc() override { return m_utc + TimeSpan::FromSeconds(m_real - m_utcRead); }
    TimeSpan UtcOffset(DateTime) override { return m_offset; }
    void Advance(double seconds) override { m_real += seconds; }
    bool IsLive() const override { return false; }

    void SetUtc(DateTime utc)
    {
        m_utc = utc;
        m_utcRead = m_real;
    }
    void SetOffset(TimeSpan offset) { m_offset = offset; }

private:
    double m_real = 0;
    DateTime m_utc;       // as set
    double m_utcRead = 0; // when it was
    TimeSpan m_offset;
};

std::unique_ptr<Clock> MakeSystemClock();

std::optional<TimeSpan> ParseUtcOffset(std::string_view text); // "+02:00"

} // namespace engine
