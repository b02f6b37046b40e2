// The dialogs around an event's run: EventEnterDialog waits until the server has entered the player, and starts the
// run; EventQuitConfirmationDialog asks before a run is given up; LeagueRankingDialog tells the player's new rank.
#pragma once
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/ui/gui_group.h"

namespace Krell {

class Event;

class EventEnterDialog : public DialogPage {
    TYPE(EventEnterDialog)
public:
    static void SetEvent(std::shared_ptr<Event> event);             // before the page opens
    static void EventCommence(std::shared_ptr<Event> currentEvent); // pays the tickets and runs
    void UserCancelled();

    void OnCreate() override;
    void OnFrame() override;

private:
    void Event_EnterEventResponse(int status) { m_answer = status; }
    void Take(int status);
    std::optional<int> m_answer; // may come before the page stands
};

class EventQuitConfirmationDialog : public DialogPage {
    TYPE(EventQuitConfirmationDialog)
public:
    void Show(const Value& parameters = {}) override; // std::function<void()>: what "yes" does
    void Action_Yes();

private:
    std::function<void()> m_positiveCallback;
};

// The message is gone from the inbox by the time its dialog opens.
struct LeaguePromotion {
    std::string text;
    int newRank = 0;
};

class LeagueRankingDialog : public DialogPage {
    TYPE(LeagueRankingDialog)
public:
    void Show(const Value& parameters = {}) override; // a LeaguePromotion

private:
    Ref<Image> m_rankIcon;
    Ref<Text> m_infoText;
};

} // namespace Krell
