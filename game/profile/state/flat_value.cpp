#include "game/profile/state/flat_value.h"

namespace Krell::Flat {

constexpr uint64_t kTicksMask = (uint64_t(1) << 62) - 1;

std::string DateToText(DateTime date)
{
    int64_t ticks = date.Ticks();
    if (date.GetKind() == DateTime::Kind::Local) {
        ticks -= Time::UtcOffset(Time::ToUtc(date)).Ticks();
        if (ticks < 0) ticks += int64_t(kTicksMask) + 1;
    }
    return ToText(int64_t((uint64_t(ticks) & kTicksMask) | uint64_t(date.GetKind()) << 62));
}

std::optional<DateTime> DateFromText(std::string_view text)
{
    auto bits = Parse<int64_t>(text);
    if (!bits) return std::nullopt;
    int64_t ticks = int64_t(uint64_t(*bits) & kTicksMask);
    auto kind = DateTime::Kind(uint64_t(*bits) >> 62 & 3);
    if (int(kind) == 3) kind = DateTime::Kind::Local; // a local date whose hour comes twice
    if (kind == DateTime::Kind::Local) {
        constexpr int64_t kDay = TimeSpan::kTicksPerDay;
        if (ticks > int64_t(kTicksMask) - kDay) ticks -= int64_t(kTicksMask) + 1; // just before the first of all days
        DateTime utc(std::clamp<int64_t>(ticks, 0, DateTime::kMaxTicks), DateTime::Kind::Utc);
        ticks += Time::UtcOffset(utc).Ticks();
    }
    if (ticks < 0 || ticks > DateTime::kMaxTicks) return std::nullopt;
    return DateTime(ticks, kind);
}

Step Step::Take(std::string_view path)
{
    Step step;
    // A dot within brackets belongs to the index.
    size_t open = path.find('['), dot = path.find('.');
    size_t close = open == path.npos ? path.npos : path.find(']', open);
    if (dot != path.npos && close != path.npos && open < dot && dot < close) dot = path.find('.', close);
    std::string_view head = path.substr(0, dot);
    step.rest = dot == path.npos ? std::string_view() : path.substr(dot + 1);
    if (open < head.size() && close < head.size()) step.index = head.substr(open + 1, close - open - 1);
    step.name = head.substr(0, open);
    return step;
}

std::optional<int> ParseIndex(std::string_view text, int mostElements)
{
    if (text.empty() || text.find_first_not_of("0123456789") != text.npos) return std::nullopt;
    auto index = Parse<int32_t>(text);
    return index && *index < mostElements ? index : std::nullopt;
}

} // namespace Krell::Flat
