/*
 * Fires the show callbacks of the content with the asked name and the hide callbacks of those with
 * other names. The event handed over with the name is kept for the three bound getters, which give
 * empty values while there is none.
 */
#include "game/menus/dialogs/dialog_content_controller.h"
#include "game/profile/events/event.h"

namespace Krell {

DESCRIBE(DialogContentController, Component)
{
    MEMBERS(m_contentToShow, m_updateContentOnActivation, m_contentList, m_failSafeClosePage)
    READONLY(EventTitle, EventTitle)
    READONLY(EventGoal, EventGoal)
    READONLY(EventImage, EventImage)
}

std::string DialogContentController::EventTitle() const { return m_currentEvent ? m_currentEvent->Title() : ""; }
std::string DialogContentController::EventGoal() const { return m_currentEvent ? m_currentEvent->Info() : ""; }
Asset<Picture> DialogContentController::EventImage() const
{
    return m_currentEvent ? m_currentEvent->Image() : nullptr;
}

void DialogContentController::OnEnable()
{
    if (m_updateContentOnActivation) SetContent(m_contentToShow, nullptr);
}

// An empty name changes nothing, not even the event. Hiding runs within the loop, so the show
// callbacks come last; with no match, the page closer fires instead.
void DialogContentController::SetContent(const std::string& name, std::shared_ptr<Event> event)
{
    if (name.empty()) return;
    m_currentEvent = std::move(event);
    const DialogContent* found = nullptr;
    for (auto& content : m_contentList) {
        if (content.m_contentName == name)
            found = &content;
        else
            content.m_hideContent.Fire();
    }
    (found ? found->m_showContent : m_failSafeClosePage).Fire();
}

} // namespace Krell
