// RunExperience: what a run has brought in experience, shown once the results have counted the rest. Until then the bar
// stands still:
//
//     run ends → held → the last counter is through: Fly → m_onFly, whose stars call Arrive → the bar fills
//
// Leaving the results earlier lets it go as well.
#pragma once
#include "engine/objects/callback_list.h"
#include "game/ui/gui_group.h"

namespace Krell {

class RunExperience : public Component {
    TYPE(RunExperience)
public:
    void Fly();
    void Arrive();
    std::string Gained() const; // "+250"; empty for nothing
    bool IsNewLevel() const;    // the bar is full: the ladder is next

    void OnCreate() override;
    void OnDestroy() override;

private:
    void Event_EndRunning(const Value&, const Value&);
    void Event_MenuSystemPageClosing(GuiPage* page);
    void Event_StartRunning() { Arrive(); }
    int Waiting() const; // what the bar hasn't shown
    CallbackList m_onFly;
    bool m_holds = false;
    int m_gained = 0;
};

} // namespace Krell
