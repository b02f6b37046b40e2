#include "game/devtools/profiler_names.h"

namespace Krell {

// Markers begin with the part of the engine that they are about, and a dot.
static std::string NameOfMarker(std::string_view member)
{
    for (std::string_view part : {"Profiler", "Gfx", "GC", "UnsafeUtility", "JobHandle", "Semaphore", "Physics"})
        if (member.starts_with(part)) return std::string(part) + "." + std::string(member.substr(part.size()));
    return member.starts_with("UpdateScript") ? "Update." + std::string(member.substr(6)) : std::string(member);
}

// Counters are words: a capital begins one, unless it stands among capitals.
static std::string NameOfCounter(std::string_view member)
{
    auto isCapital = [&](size_t i) { return member[i] >= 'A' && member[i] <= 'Z'; };
    std::string name;
    for (size_t i = 0; i < member.size(); ++i) {
        bool wordBegins = i && isCapital(i) && (!isCapital(i - 1) || (i + 1 < member.size() && !isCapital(i + 1)));
        bool keptWhole = name == "Set" || name == "Animation"; // SetPass, AnimationClip
        if (wordBegins && !keptWhole) name += ' ';
        name += member[i];
    }
    return name;
}

std::string QXProfilerMarkerConverter::GetName(QXProfilerMarker marker)
{
    auto member = marker == QXProfilerMarker::None ? std::string_view() : NameOf(marker);
    return int(marker) < 700 ? NameOfMarker(member) : NameOfCounter(member);
}

} // namespace Krell
