// ValueConverters: components that compute a value for bindings. A binding to "Output" computes it anew at each read.
#pragma once
#include "engine/objects/callback_list.h"
#include "game/ui/property_reference.h"

namespace Krell {

template<class T> class ValueConverter : public Component {
public:
    const T& Output() { return m_output = Calculate(); }

protected:
    virtual T Calculate() = 0;
    T m_output{}; // the last one computed
};

// Counts from one number to another, in real time.
class IntCounter : public ValueConverter<int64_t> {
    TYPE(IntCounter)
public:
    void StartCounter();    // from the time reached so far: reset it first to count again
    void ContinueCounter(); // anew, from where the last count ended
    void ResetCounter();
    void SkipCounter() { m_skip = true; } // to the end, in the next frame

protected:
    int64_t Calculate() override;

private:
    Routine Count();
    void CheckMidValue(int64_t& before, std::optional<int64_t>& reached);

    int64_t m_defaultStartValue = 0, m_defaultEndValue = 100; // where the references are not set
    PropertyReference m_startValue, m_endValue, m_midValue;
    float m_counterDuration = 1;
    CallbackList m_onFinished, m_onMidValueReached;
    CallbackList m_onCounted; // before m_onFinished, when a change was seen: neither skipped from the start nor none
    float m_time = 0;
    bool m_skip = false;
    int64_t m_outputAtEnd = 0;
    RoutineHandle m_count;
};

// Follows a number: when that changes, it runs to the new one within a moment of real time.
class RunningNumber : public ValueConverter<int64_t> {
    TYPE(RunningNumber)
public:
    void OnDisable() override { m_target.reset(); } // what it missed has been counted elsewhere

protected:
    int64_t Calculate() override;

private:
    PropertyReference m_numberInput;
    float m_duration = 0.7f;
    float m_wait = 0; // before it grows, while a box opens that holds the rest
    std::optional<int64_t> m_target; // none before the first read, which shows the number as it is
    int64_t m_start = 0;
    double m_began = 0;
};

// A number as text, with the separators of the language.
class NumberFormatter : public ValueConverter<std::string> {
    TYPE(NumberFormatter)
protected:
    std::string Calculate() override;

private:
    PropertyReference m_numberInput;
    int32_t m_decimalPlaces = 0;
    std::optional<std::string> m_cachedString;
    int64_t m_cachedValue = 0;
};

} // namespace Krell
