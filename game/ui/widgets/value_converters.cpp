/*
 * Computes values that bindings read through Output: a number counting between two others, one
 * that runs after its source, and a number as text. IntCounter needs StartCounter, whose routine
 * advances the time that Calculate turns into a number. RunningNumber has no routine and works
 * from the clock at each read, so it only notices a change when it is read.
 */
#include "game/ui/widgets/value_converters.h"
#include "game/foundation/game_clock.h"
#include "game/foundation/language.h"

namespace Krell {

DESCRIBE(IntCounter, Component)
{
    MEMBERS(m_defaultStartValue, m_startValue, m_defaultEndValue, m_endValue, m_midValue, m_counterDuration,
            m_onFinished, m_onMidValueReached, m_onCounted, StartCounter, ContinueCounter, ResetCounter, SkipCounter)
    READONLY(Output, Output)
}
DESCRIBE(RunningNumber, Component)
{
    MEMBERS(m_numberInput, m_duration, m_wait)
    READONLY(Output, Output)
}
DESCRIBE(NumberFormatter, Component)
{
    MEMBERS(m_numberInput, m_decimalPlaces)
    READONLY(Output, Output)
}

// --- counting --------------------------------------------------------------------------------------------------------

int64_t IntCounter::Calculate()
{
    int64_t start = m_startValue.IsValid() ? ToInt64(m_startValue.Get()) : m_defaultStartValue;
    int64_t end = m_endValue.IsValid() ? ToInt64(m_endValue.Get()) : m_defaultEndValue;
    if (m_time >= m_counterDuration) return end; // exactly, however large it is
    double now = double(start) + (double(end) - double(start)) * Clamp01(m_time / m_counterDuration);
    // Converting a double outside the range of int64_t is undefined, and the upper bound is the
    // largest double below 2^63. From 10 to 20, a quarter of the time gives 12.5, which rounds to
    // the even 12 in the default mode.
    return int64_t(std::clamp(std::nearbyint(now), -0x1p63, 0x1.fffffffffffffp62));
}

void IntCounter::StartCounter()
{
    Routines::Stop(m_count); // two counts at once would run at double speed
    m_count = StartRoutine(Count());
}

Routine IntCounter::Count()
{
    int64_t first = Output(), before = first;
    std::optional<int64_t> reached;
    // Noted before the loop uses up m_skip: a count that was skipped beforehand or had no time
    // left does not fire m_onCounted.
    bool counts = m_time < m_counterDuration && !m_skip;
    while (m_time < m_counterDuration) {
        // The time lands exactly on the duration, where Calculate returns the end value itself.
        m_time = std::exchange(m_skip, false) ? m_counterDuration
                                              : std::min(m_time + TimeDelta::Independent(), m_counterDuration);
        CheckMidValue(before, reached);
        co_await NextFrame();
    }
    m_outputAtEnd = Output();
    if (counts && m_outputAtEnd != first) m_onCounted.Fire();
    m_onFinished.Fire();
}

// The middle may move on when it is reached, to the next level for example; each one is told once.
void IntCounter::CheckMidValue(int64_t& before, std::optional<int64_t>& reached)
{
    if (!m_midValue.IsValid()) return;
    int64_t middle = ToInt64(m_midValue.Get()), now = Output();
    // Tells when the step from before to now lands on the middle or passes it upwards: 40 to 60
    // passes 50. The last one told is kept because a count that rests on the middle would meet the
    // condition again in the next frame.
    if (middle >= before && now >= middle && reached != middle) {
        reached = middle;
        m_onMidValueReached.Fire();
    }
    before = now;
}

void IntCounter::ResetCounter()
{
    m_time = 0;
    m_skip = false;
}

void IntCounter::ContinueCounter()
{
    // A valid reference would take precedence over the default value set next.
    m_startValue.Clear();
    m_defaultStartValue = m_outputAtEnd;
    ResetCounter();
    StartCounter();
}

// --- texts -----------------------------------------------------------------------------------------------------------

int64_t RunningNumber::Calculate()
{
    int64_t number = m_numberInput.IsValid() ? ToInt64(m_numberInput.Get()) : 0;
    if (!m_target) {
        m_target = number;
        // Pretends that a run has just ended, so the first read returns the number at once.
        m_began = Time::Real() - m_duration;
    }
    if (*m_target != number) {
        // The last output, not the old target: a change in the middle of a run goes on from the
        // number on show.
        m_start = m_output;
        m_target = number;
        m_began = Time::Real() + (number > m_start ? m_wait : 0);
    }
    // The share still to run, held at 1 while the wait lasts. It is squared, so the number starts
    // fast and slows down: from 0 to 100, half the time gives 100 - 25 = 75.
    double left = std::min(1.0, 1 - (Time::Real() - m_began) / m_duration);
    return left <= 0 ? number : number - int64_t((double(number) - double(m_start)) * left * left);
}

std::string NumberFormatter::Calculate()
{
    if (!m_numberInput.IsValid()) return "";
    Value input = m_numberInput.Get();
    int64_t number = ToInt64(input);
    // Output is computed at each read, so the text is only formatted again when the number
    // differs.
    if (!m_cachedString || m_cachedValue != number) {
        auto language = QXLanguage::Utilities();
        m_cachedString = language ? language->FormatNumber(number, m_decimalPlaces) : ToText(input);
        m_cachedValue = number;
    }
    return *m_cachedString;
}

} // namespace Krell
