#include "game/track/speed_graph_examiner.h"
#include "engine/base/number.h"
#include "engine/files/files.h"
#include "game/core/output.h"

namespace Krell {

DESCRIBE(SpeedGraphExaminer, Component) { MEMBERS(m_speedDescriptor, LogOutGraph) }

void SpeedGraphExaminer::LogOutGraph()
{
    if (!m_speedDescriptor) return;
    std::string lines = "Time,Speed\n";
    float end = m_speedDescriptor->GetMaxProgress();
    for (float t = 0; t <= end; t += 0.5f)
        lines += ToText(t) + "," + ToText(m_speedDescriptor->GetSpeedAtProgress(t)) + "\n";
    std::string reason;
    if (!Files::WriteAtomic(Files::Persistent() / "SpeedGraphLog.csv", lines, &reason)) QXOutput::LogError(reason);
}

} // namespace Krell
