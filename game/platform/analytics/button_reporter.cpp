/*
 * Turns the button's identifier into its text and passes that to the game's collector; content
 * reaches it through the described Action_ReportClick.
 */
#include "game/platform/analytics/button_reporter.h"
#include "game/platform/analytics/game_analytics_collector.h"

namespace OstrelProject {

DESCRIBE(ButtonReporter, engine::Component) { MEMBERS(m_buttonAnalyticsID, Action_ReportClick) }

void ButtonReporter::Report() const
{
    Krell::GameAnalyticsCollector::ButtonPressedEvent(OstrelEnumExtensions::GetString(m_buttonAnalyticsID));
}

} // namespace OstrelProject
