#include "game/views/ftue_action_telemetry_event.h"

namespace Krell {

DESCRIBE(FTUEActionTelemetryEvent, Component)
{
    MEMBERS(m_StepID, m_StepName, m_EventPriority, m_OnlyTriggerOnce, m_requiresFTUEToBeActive, m_PhasesToSendOn,
            TriggerFTUEActionTelemetryEvent)
}

} // namespace Krell
