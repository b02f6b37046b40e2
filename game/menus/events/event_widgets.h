// Small things about timed events that dialogs and other pages place: a way to the event's page, its time, its kind.
#pragma once
#include "engine/animation/animator.h"
#include "engine/ui/text.h"
#include "engine/ui/widget.h"
#include "game/menus/dialogs/dialog_content_controller.h"
#include "game/profile/events/events_controller.h"
#include "game/ui/property_reference.h"

namespace Krell {

// Leads from a dialog to the event that it is about, by the first button below it.
class EventDialogUIButton : public Component {
    TYPE(EventDialogUIButton)
public:
    void ShowEventInfo();
    void OnStart() override;

private:
    Ref<Button> m_button;
    Ref<DialogContentController> m_contentController;
    std::shared_ptr<Event> m_event;
};

// How long the event still goes on, or how long it lasts altogether.
class EventDialogUITimer : public Component {
    TYPE(EventDialogUITimer)
public:
    void OnStart() override;
    void OnEnable() override;
    void OnFrame() override;

private:
    void ShowDuration();
    Ref<Text> m_timeLeftLabelText;
    bool m_isLabelDuration = false;
    Ref<DialogContentController> m_contentController;
    std::shared_ptr<Event> m_event;
};

// The event of the last run, in few words.
class EventBox : public Component {
    TYPE(EventBox)
public:
    void OnEnable() override;

private:
    std::string m_resetAnimationName = "event_reset_box"; // a state of the animator beside it
    Ref<SceneObject> m_iconDaily, m_iconProgress, m_iconGlobal, m_iconRanking;
    Ref<Text> m_textDesc;
};

// What the overlay "event_pop_up" says: that there is little time left, or none.
class EventPopUp : public Component {
    TYPE(EventPopUp)
public:
    static void ShowNext(EventPopUpType type) { EventsController::m_nextPopUp = type; }
    void Setup(); // when the overlay opens

private:
    PropertyReference m_hurryUp, m_timesUp;
};

} // namespace Krell
