// A timed event. So far only what others ask of one.
#pragma once
#include "engine/app/session.h"
#include "game/profile/events/event_definition.h"
#include "game/views/event_view.h"
#include <memory>

namespace Krell {

class Event : public EventView {
public:
    explicit Event(EventDefinition definition = {}) : m_definition(std::move(definition)) {}
    int EventId() const { return m_definition.Id; }
    bool HasSpecialBoss() const override { return !m_definition.SpecialBoss().empty(); }

    EventDefinition m_definition;
    std::string m_latestReward; // its id; empty: none yet
};

// EventsController: so far only which event's run has just ended. Nobody sets it yet.
struct EventsController {
    static inline engine::Session<std::shared_ptr<Event>> m_eventRunEnded;
};

} // namespace Krell
