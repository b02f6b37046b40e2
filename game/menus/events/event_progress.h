// EventProgress: the bar towards an event's prizes, each with its marker. EventPrizebox: one of these prizes. Both are
// about the event that the page "Events_Info" shows, or whose run is under way or ended last.
#pragma once
#include "engine/objects/template.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/foundation/localised_text.h"
#include "game/profile/events/event.h"
#include "game/ui/property_reference.h"

namespace Krell {

class EventProgress : public Component {
    TYPE(EventProgress)
public:
    void Refresh();
    int NumEventProgressRewards() const; // of the event that it is about
    void OnEnable() override;
    void OnFrame() override;

    // How full the bar is, from 0 to 1. Each prize owns an equal part of it.
    static float RewardProgress(const Event& event);

private:
    void ShowMarkers(const std::shared_ptr<Event>& event);
    void ShowPercentage(const Event& event);

    Ref<Image> m_progress;
    Ref<Text> m_labelText, m_percentageText;
    Ref<SceneObject> m_percentage, m_completed, m_inProgressCircle, m_completedCircle;
    Ref<SceneObject> m_dailyIcon, m_progressIcon, m_globalIcon;
    Asset<Template> m_rewardProgressMarkerTemplate; // with the children "Complete Fill" and "In Progress Fill"
    Ref<SceneObject> m_rewardProgressMarkerParent;
    std::vector<Ref<SceneObject>> m_rewardProgressMarkers;
    float m_reached = 0; // up to where the bar fills
    std::shared_ptr<Event> m_lastEventProcessed;
};

class EventPrizebox : public Component {
    TYPE(EventPrizebox)
public:
    void SetPrize(int index); // negative: the last one
    int Prize() const { return m_prizeIdx; }
    void Setup();

    void OnEnable() override;
    void OnFrame() override;

private:
    int m_prizeIdx = -1;
    Ref<SceneObject> m_locked, m_unlocked, m_boxTag;
    Ref<Image> m_fill;
    PropertyReference m_prizeImage, m_prizeText;
    Ref<QXLocalisedString> m_percentage;
    Ref<Text> m_progress, m_inProgressNumber, m_completedNumber, m_rewardNumber;
    bool m_refreshed = false; // since it was switched on
    float m_reached = 0;
};

} // namespace Krell
