// EventLimits: how much of what the server or a saved file says of events is taken. Far more than any event needs; the
// rest is left out, so that no answer can fill memory, the saved file or a frame.
#pragma once
#include "engine/base/date_time.h"
#include "engine/base/text.h"
#include <algorithm>
#include <optional>
#include <span>

namespace Krell::EventLimits {

inline constexpr int Events = 64, Tiers = 50, Prizes = 10, Parameters = 50, Rows = 500, Messages = 1000, Letters = 1000;

template<class T> std::span<const T> First(const std::vector<T>& list, int most)
{
    return std::span(list).first(std::min(list.size(), size_t(most)));
}
template<class T> std::span<const T> First(const std::optional<std::vector<T>>& list, int most)
{
    return list ? First(*list, most) : std::span<const T>();
}
inline std::string Short(const std::optional<std::string>& text)
{
    return text ? std::string(engine::Utf16Part(*text, 0, size_t(Letters))) : "";
}

// Of scores: at the end of the numbers it stands still.
inline int64_t Sum(int64_t a, int64_t b)
{
    int64_t sum;
    if (!__builtin_add_overflow(a, b, &sum)) return sum;
    return a < 0 ? std::numeric_limits<int64_t>::min() : std::numeric_limits<int64_t>::max();
}

// Within these years every rule of events can add and subtract its hours.
inline engine::DateTime Date(engine::DateTime date)
{
    using engine::DateTime;
    static const DateTime earliest(DateTime::kUnixTicks, DateTime::Kind::Utc), latest(9000, 1, 1);
    return std::clamp(date, earliest, latest).WithKind(DateTime::Kind::Utc);
}
inline engine::DateTime DateOfUnixTime(int64_t milliseconds)
{
    using engine::DateTime;
    static const int64_t latest = (DateTime(9000, 1, 1).Ticks() - DateTime::kUnixTicks) / 10'000;
    return Date(DateTime::FromUnixMilliseconds(std::clamp<int64_t>(milliseconds, 0, latest)));
}

} // namespace Krell::EventLimits
