// ButtonReporter: tells analytics that a button was pressed, under the name that content gives it.
#pragma once
#include "game/platform/analytics/project_enums.h"

namespace OstrelProject {

class ButtonReporter : public engine::Component {
    TYPE(ButtonReporter)
public:
    void Action_ReportClick() { Report(); }
    void Report() const;

private:
    ButtonAnalyticsID m_buttonAnalyticsID{};
};

} // namespace OstrelProject
