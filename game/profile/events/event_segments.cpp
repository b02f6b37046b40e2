#include "game/profile/events/event_segments.h"
#include "game/foundation/property_list.h"
#include "game/profile/events/event_limits.h"
#include "game/vaz/messages/event_messages.h"

namespace Krell {

int64_t EventSegments::GetMinScore(int index) const
{
    return index >= 0 && index < GetNumEntries() ? m_segments[size_t(index)].minScore : 0;
}
float EventSegments::GetPercentage(int index) const
{
    return index >= 0 && index < GetNumEntries() ? m_segments[size_t(index)].percentage : 100;
}

int EventSegments::CalcSegment(int64_t score) const
{
    auto reached = std::ranges::find_if(m_segments, [=](auto& segment) { return score >= segment.minScore; });
    return int(reached - m_segments.begin());
}

static float Standing(double percentage) { return float(std::clamp(percentage, 1.0, 100.0)); }

float EventSegments::CalcPercentage(int64_t score) const
{
    if (IsEmpty()) return 100;
    int segment = CalcSegment(score);
    // Beyond the list these are 0 and 100: the end of the table.
    double lower = double(GetMinScore(segment)), lowerPercentage = GetPercentage(segment);
    double upper, upperPercentage;
    if (segment > 0) {
        upper = double(GetMinScore(segment - 1));
        upperPercentage = GetPercentage(segment - 1);
    } else { // above the best segment's beginning it goes on as steeply as from the second to the first
        double step = GetPercentage(1) - lowerPercentage;
        if (step == 0) return Standing(lowerPercentage);
        upper = lowerPercentage * (lower - double(GetMinScore(1))) / step + lower;
        upperPercentage = 1;
    }
    if (upper == lower) return Standing(lowerPercentage);
    double share = (double(score) - lower) / (upper - lower);
    return Standing(lowerPercentage + (upperPercentage - lowerPercentage) * share);
}

EventSegments EventSegments::CreateFromServerData(const std::vector<VJVazTypes::EventSegmentEntry>& from)
{
    EventSegments segments;
    for (auto& entry : EventLimits::First(from, EventLimits::Tiers))
        segments.m_segments.push_back({float(entry.Percent), entry.Score});
    return segments;
}

void EventSegments::OnPropertyStoreSave(const EventSegments& segments, QXPropertyList& list, const std::string& prefix)
{
    list.AddProperty(prefix + "Event_SegmentsSize", segments.GetNumEntries());
    for (int i = 0; i < segments.GetNumEntries(); ++i) {
        list.AddProperty(prefix + "Event_SegmentMinScore" + ToText(i), segments.GetMinScore(i));
        list.AddProperty(prefix + "Event_SegmentPercentage" + ToText(i), segments.GetPercentage(i));
    }
}
EventSegments EventSegments::OnPropertyStoreLoad(const QXPropertyList& list, const std::string& prefix)
{
    EventSegments segments;
    int count = std::clamp(list.AsInt(prefix + "Event_SegmentsSize"), 0, EventLimits::Tiers);
    for (int i = 0; i < count; ++i)
        segments.m_segments.push_back({list.AsFloat(prefix + "Event_SegmentPercentage" + ToText(i)),
                                       list.AsLong(prefix + "Event_SegmentMinScore" + ToText(i))});
    return segments;
}

} // namespace Krell
