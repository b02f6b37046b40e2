/*
 * Supplies the time that drives timed callbacks and limited loops. The publisher's frame update
 * hands each subscription to AdvanceUpdateInfo, which adds the chosen frame time to its timer. The
 * loop's constructor picks a clock once, and MoveNext counts the remaining time down with it.
 */
#include "game/core/update_publisher.h"

namespace Ostrel {

DESCRIBE(UpdatePublisherDeltaTime, ISystem) {}

void UpdatePublisherDeltaTime::AdvanceUpdateInfo(UpdateType updateType, UpdateInfo& info)
{
    // Indexed by the enum's value, so the order must match DeltaTimeUpdate.
    static constexpr float (*m_updateTypeLookup[])() = {&Time::Delta, &Time::SmoothDelta, &Time::UnscaledDelta};
    info.OnEachFrame(m_updateTypeLookup[int(updateType)]());
}

static float UnscaledStep() { return Time::Scale() > 0 ? Time::Step() / Time::Scale() : Time::Step(); }

CoroutineLoopWrapper::CoroutineLoopWrapper(std::function<bool()> loopCondition, float timeoutSeconds,
                                           UpdateType updateType, std::function<void()> timeoutCallback,
                                           const std::function<void()>& startCallback)
    : m_loopCondition(std::move(loopCondition)), m_timeoutCallback(std::move(timeoutCallback)),
      m_timeoutSeconds(timeoutSeconds), m_timerSeconds(timeoutSeconds)
{
    switch (updateType) {
    case UpdateType::Delta: m_timeUpdate = &Time::Delta; break;
    case UpdateType::UnscaledDelta: m_timeUpdate = &Time::UnscaledDelta; break;
    case UpdateType::FixedDelta: m_timeUpdate = &Time::Step; break;
    case UpdateType::FixedUnscaledDelta: m_timeUpdate = &UnscaledStep; break;
    default: throw std::out_of_range("updateType " + ToText(int(updateType)) + ": Provided TimeType is not handled.");
    }
    if (startCallback) startCallback();
}

bool CoroutineLoopWrapper::MoveNext()
{
    // Checked before the condition: with a timeout of 0 the first call runs the callback and ends
    // without asking the condition.
    if (m_timerSeconds <= 0) {
        if (m_timeoutCallback) m_timeoutCallback();
        return false;
    }
    m_timerSeconds -= m_timeUpdate();
    return m_loopCondition();
}

} // namespace Ostrel
