// What is heard and done when something happens, as content has it.
#pragma once
#include "game/foundation/event_dispatch.h"
#include "game/run/presentation/common_audio.h"
#include "game/views/score_criteria.h"

namespace Krell {

// At named events, while it is switched on.
class EventCues : public Component, public QXEventDispatch::AnyEventListener {
    TYPE(EventCues)
public:
    struct Cue {
        std::string event;
        CommonAudio::AudioType sound = CommonAudio::AudioType::None;
        CallbackList calls;
    };
    void OnEnable() override;
    void OnEvent(std::string_view eventName) override;
    void OnDisable() override { QXEventDispatch::UnregisterAllInterests(this); }

private:
    std::vector<Cue> m_cues;
};
RECORD(EventCues::Cue, event, sound, calls)

// When something scores, and when a combo grows or breaks; while it is switched on.
class ScoreCues : public Component {
    TYPE(ScoreCues)
public:
    struct Cue {
        ScoreCriteria criteria{};
        CommonAudio::AudioType sound = CommonAudio::AudioType::None;
        CallbackList calls;
    };
    void OnEnable() override;
    void OnDisable() override;

private:
    void ScoreAdded(ScoreCriteria criteria, float quantity);
    std::vector<Cue> m_cues;
    bool m_tellsOfCombos = false;
    Connection m_scoreAdded, m_comboLevel, m_comboEnd;
};
RECORD(ScoreCues::Cue, criteria, sound, calls)

} // namespace Krell
