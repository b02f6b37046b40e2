/*
 * Keeps a stored starting moment usable when the device's date was wrong, by shifting it once the
 * time is known or restarting it if it lies ahead.
 */
#include "game/foundation/countdown_start.h"
#include "game/foundation/platform.h"

namespace Krell {

CountdownStart::Moment CountdownStart::Note(Moment moment)
{
    m_seen.reset();
    m_untimed = QXTime::IsTimeKnown() ? std::nullopt : std::optional(moment.CurrentTime);
    return moment;
}

std::optional<CountdownStart::Moment> CountdownStart::Correct(Moment stored)
{
    auto now = QXTime::GetCurrentTime();
    auto correction = QXTime::Correction();
    // Another profile, which may have come meanwhile, has a moment of its own.
    bool isMoved = correction && std::exchange(m_untimed, std::nullopt) == stored.CurrentTime;
    // Happens once: the exchange has emptied m_untimed, so later frames don't add the correction
    // again.
    if (isMoved) stored.CurrentTime += *correction;
    bool isAhead = stored.CurrentTime > now.CurrentTime;
    if (isAhead && (correction || Platform::IsVuzuzeVadirivi())) return now;
    if (isMoved) return stored;
    // Keeps the first sighting. With 15:00 stored and first seen at 12:00, Elapsed() gives 10
    // minutes at 12:10, not a negative span.
    m_seen = isAhead ? m_seen.value_or(now.CurrentTime) : std::optional<DateTime>();
    return std::nullopt;
}

TimeSpan CountdownStart::Elapsed(const Moment& stored) const
{
    auto begin = QXTime::IsTimeKnown() ? stored.CurrentTime : m_seen.value_or(stored.CurrentTime);
    return QXTime::GetCurrentTime().CurrentTime - begin;
}

} // namespace Krell
