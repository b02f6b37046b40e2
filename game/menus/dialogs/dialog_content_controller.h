// DialogContentController: switches a dialog between several contents by name, and remembers which event it is about.
#pragma once
#include "engine/objects/callback_list.h"
#include "engine/render/picture.h"
#include "game/namespaces.h"

namespace Krell {

class Event;

class DialogContentController : public Component {
    TYPE(DialogContentController)
public:
    struct DialogContent {
        std::string m_contentName;
        CallbackList m_showContent, m_hideContent;
    };

    void SetContent(const std::string& name, std::shared_ptr<Event> event);
    const std::shared_ptr<Event>& CurrentEvent() const { return m_currentEvent; }
    // For data binding.
    std::string EventTitle() const;
    std::string EventGoal() const;
    Asset<Picture> EventImage() const;
    void OnEnable() override;

private:
    std::string m_contentToShow = "ossik";
    bool m_updateContentOnActivation = false; // shows that each time it is switched on
    std::vector<DialogContent> m_contentList;
    CallbackList m_failSafeClosePage; // there is no such content
    std::shared_ptr<Event> m_currentEvent;
};
RECORD(DialogContentController::DialogContent, m_contentName, m_showContent, m_hideContent)

} // namespace Krell
