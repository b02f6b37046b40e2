// CurveRunner: plays a designer's curve over time: a jump, a lane change, a move of the camera.
//
// Its length is the time of the curve's last key. Owners may write m_currentTime: m_endTime makes it finished.
#pragma once
#include "engine/app/time.h"
#include "engine/maths/curve.h"

namespace Krell {

class CurveRunner {
public:
    CurveRunner() = default; // of no curve: finished
    explicit CurveRunner(engine::Curve pattern)
        : m_pattern(std::move(pattern)), m_oneOverEndTime(1 / m_pattern.EndTime()), m_endTime(m_pattern.EndTime())
    {}
    // Makes the curve end, and begin, with exact values: for everybody who holds it.
    CurveRunner(engine::Curve pattern, float clampEndFrameValue) : CurveRunner(std::move(pattern))
    {
        m_pattern.SetValue(m_pattern.Keys().size() - 1, clampEndFrameValue);
    }
    CurveRunner(engine::Curve pattern, float clampStartFrameValue, float clampEndFrameValue)
        : CurveRunner(std::move(pattern), clampEndFrameValue)
    {
        m_pattern.SetValue(0, clampStartFrameValue);
    }

    void Reset(float startTime = 0) { m_currentTime = startTime; }
    void Update() { m_currentTime += engine::Time::Delta(); }
    float Evaluate() const { return m_pattern.Evaluate(m_currentTime); }
    void Invert() { m_currentTime = m_endTime - m_currentTime; } // goes back from the mirrored point
    void ResetToValue(float value);                              // on from there, along a curve that only rises

    bool Finished() const { return m_currentTime >= m_endTime; }
    float Progress() const { return m_currentTime * m_oneOverEndTime; } // not clamped
    float GetTime() const { return m_currentTime; }
    float GetDuration() const { return m_endTime; }

    engine::Curve m_pattern;
    float m_currentTime = 0; // seconds
    float m_oneOverEndTime = 0, m_endTime = 0;
};

inline void CurveRunner::ResetToValue(float value)
{
    float from = 0, to = m_endTime;
    for (int i = 0; i < 16; ++i) {
        float middle = (from + to) / 2;
        (m_pattern.Evaluate(middle) < value ? from : to) = middle;
    }
    m_currentTime = to;
}

} // namespace Krell
