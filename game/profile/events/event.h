// A timed event. So far only what others ask of one.
#pragma once
#include "engine/app/session.h"
#include "engine/base/number.h"
#include "game/profile/events/event_definition.h"
#include "game/views/event_view.h"
#include <memory>

namespace Krell {

class Event : public EventView {
public:
    explicit Event(EventDefinition definition = {}) : m_definition(std::move(definition)) {}
    int EventId() const { return m_definition.Id; }
    int Cost() const { return m_definition.Cost; } // in tickets
    bool HasSpecialBoss() const override { return !m_definition.SpecialBoss().empty(); }

    EventDefinition m_definition;
    std::string m_latestReward; // its id; empty: none yet
};

// EventsController: so far only which event's run has just ended. Nobody sets it yet.
struct EventsController {
    static std::string GetEventRankString(int rank)
    {
        return engine::ToText(rank + 1);
    } // from 0; no league has a name yet
    static inline engine::Session<std::shared_ptr<Event>> m_eventRunEnded;
};

} // namespace Krell
